/** Offers the operations of a canvas that a frame uses, and writes them down as SVG paths and texts. */
export class SvgCanvasContext {
  strokeStyle = '#000'
  fillStyle = '#000'
  lineWidth = 1
  lineCap = 'butt'
  lineJoin = 'miter'
  globalAlpha = 1
  font = '10px sans-serif'
  textAlign: CanvasTextAlign = 'start'
  textBaseline: CanvasTextBaseline = 'alphabetic'
  /**
   * Private for TypeScript only, unlike the # fields, so the copy made in save includes it.
   */
  private dash: number[] = []

  readonly #elements: string[] = []
  readonly #saved: object[] = []
  readonly #size: string
  #ruler?: CanvasRenderingContext2D
  #path = ''

  constructor(width: number, height: number) {
    const [w, h] = [Math.round(width), Math.round(height)]
    this.#size = `width="${w}" height="${h}" viewBox="0 0 ${w} ${h}"`
  }

  toSVG(): string {
    return `<svg xmlns="http://www.w3.org/2000/svg" ${this.#size}>\n${this.#elements.join('\n')}\n</svg>\n`
  }

  save() {
    // The spread takes the styles and the dash but no # field, so restore leaves the written
    // elements and the current path as they are.
    this.#saved.push({ ...this })
  }
  restore() {
    // Without a matching save, pop gives undefined, which Object.assign ignores.
    Object.assign(this, this.#saved.pop())
  }
  getTransform() {
    return { a: 1, d: 1, e: 0, f: 0 }
  }
  setLineDash(dash: number[]) {
    this.dash = [...dash]
  }

  beginPath() {
    this.#path = ''
  }
  moveTo(x: number, y: number) {
    this.#add('M', x, y)
  }
  lineTo(x: number, y: number) {
    // As on a canvas, a lineTo on an empty path only sets the starting point.
    this.#add(this.#path ? 'L' : 'M', x, y)
  }
  closePath() {
    if (this.#path) this.#add('Z')
  }
  rect(x: number, y: number, width: number, height: number) {
    this.moveTo(x, y)
    this.#add('H', x + width)
    this.#add('V', y + height)
    this.#add('H', x)
    this.closePath()
  }
  /** Clockwise, in pieces of less than half a turn: one SVG arc cannot be a whole circle. */
  arc(x: number, y: number, radius: number, from: number, to: number) {
    // A whole circle gives 2 / 0.99, rounded up to 3 pieces of 120 degrees each.
    const pieces = Math.max(1, Math.ceil((to - from) / (0.99 * Math.PI)))
    this.lineTo(x + radius * Math.cos(from), y + radius * Math.sin(from))
    for (let k = 1; k <= pieces; k++) {
      const angle = from + ((to - from) * k) / pieces
      this.#add('A', radius, radius, 0, 0, 1, x + radius * Math.cos(angle), y + radius * Math.sin(angle))
    }
  }

  fill() {
    // The path is kept, so a stroke after the fill writes it a second time, above the fill.
    if (this.#path) this.#emit('path', { d: this.#path, fill: this.fillStyle })
  }
  stroke() {
    if (!this.#path) return
    // A solid line gives an empty string here, and #emit leaves such attributes out.
    const dashes = this.dash.map(short).join(' ')
    this.#emit('path', {
      d: this.#path,
      ...this.#pen(),
      'stroke-linecap': this.lineCap,
      'stroke-dasharray': dashes,
    })
  }
  fillRect(x: number, y: number, width: number, height: number) {
    this.#emit('rect', { x, y, width, height, fill: this.fillStyle })
  }
  fillText(text: string, x: number, y: number) {
    this.#emit('text', { ...this.#lettering(x, y), fill: this.fillStyle }, text)
  }
  strokeText(text: string, x: number, y: number) {
    this.#emit('text', { ...this.#lettering(x, y), ...this.#pen() }, text)
  }
  measureText(text: string): TextMetrics {
    const { font, textAlign, textBaseline } = this
    // Widths come from a real canvas, made at the first measurement and kept; it takes over the
    // current font and alignment each time.
    this.#ruler ??= document.createElement('canvas').getContext('2d')!
    return Object.assign(this.#ruler, { font, textAlign, textBaseline }).measureText(text)
  }

  /** Like a canvas, it ignores what is not finite. */
  #add(command: string, ...numbers: number[]) {
    // One number that is not finite drops the whole command, and the path goes on from the point
    // before it.
    if (numbers.every(Number.isFinite)) this.#path += command + numbers.map(short).join(' ')
  }

  #pen() {
    return {
      fill: 'none',
      stroke: this.strokeStyle,
      'stroke-width': this.lineWidth,
      'stroke-linejoin': this.lineJoin,
    }
  }

  #lettering(x: number, y: number) {
    const anchor = ANCHORS[this.textAlign] ?? 'start'
    return {
      x,
      y,
      style: `font:${this.font}`,
      'text-anchor': anchor,
      'dominant-baseline': BASELINES[this.textBaseline] ?? 'alphabetic',
    }
  }

  #emit(tag: string, attributes: Record<string, string | number>, text = '') {
    // globalAlpha becomes an opacity attribute, left out at 1. Only empty strings are filtered, so
    // a number 0 stays.
    const written = Object.entries({ ...attributes, opacity: this.globalAlpha < 1 ? this.globalAlpha : '' })
      .filter(([, value]) => value !== '')
      .map(([name, value]) => ` ${name}="${typeof value === 'number' ? short(value) : escapeXml(value)}"`)
    this.#elements.push(`<${tag}${written.join('')}${text ? `>${escapeXml(text)}</${tag}>` : '/>'}`)
  }
}

/**
 * The alignments missing here, left and start, fall back to 'start' in #lettering.
 */
const ANCHORS: Partial<Record<CanvasTextAlign, string>> = { center: 'middle', right: 'end', end: 'end' }
const BASELINES: Partial<Record<CanvasTextBaseline, string>> = {
  top: 'hanging',
  hanging: 'hanging',
  middle: 'central',
  bottom: 'text-after-edge',
}

/**
 * Two decimals still keep apart the 0.01 px with which pathClampedPolylines draws a dot.
 */
const short = (value: number) => Math.round(value * 100) / 100
/**
 * Works in one pass, so the ampersands of the references it inserts are not escaped again.
 */
const escapeXml = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)
