/*
 * Lays out a program graph, draws it as SVG and lets the user pan, zoom, pick nodes and export the
 * picture. `render` takes a graph through `layoutFlowchart` and `drawFlowchart` into the `world`
 * group, while a failure only sets the note and leaves the drawing in place. Gestures, tool
 * buttons and keys end in `look`, which stores the camera and writes it as the transform of
 * `world`, so a redraw keeps the view. A fit that finds the stage without a size stays pending
 * until `onShow` or `fit` runs again with one.
 */
import { ARROWS } from '../keys.ts'
import '../../styles/flowchart.css'
import { FileDown } from 'lucide'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { ElementBuilder as h, svgElement } from '../../shell/ui/dom.ts'
import {
  type IconNode,
  iconButton,
  iconFit,
  iconImageExport,
  iconZoomIn,
  iconZoomOut,
} from '../../shell/ui/icons.ts'
import { downloadBlob, downloadText } from '../download.ts'
import { attachGestures } from '../plot/gestures.ts'
import { type Camera, fitted, revealing, zoomed } from './camera.ts'
import { drawFlowchart, type FlowDrawing, type FlowMarks } from './drawing.ts'
import { flowchartPng, flowchartSvg } from './files.ts'
import type { FlowFailure, FlowGraph, FlowNode } from './graph.ts'
import { type FlowLayout, layoutFlowchart } from './layout.ts'

/** A flowchart to pan and zoom, under a bar of tools. It fills the height that its host gives to `el`. */
export class FlowchartView<Node extends FlowNode = FlowNode> {
  readonly el: HTMLElement
  private readonly world = svgElement('g', {})
  /** What there is to know where nothing of the present program is drawn. */
  private readonly note = h('p.note', { role: 'status' })
  private readonly stage = h(
    '.flow-stage',
    {},
    this.note,
    svgElement('svg', { role: 'group', 'aria-label': 'Diagrama de flujo del programa' }, this.world),
  )
  private readonly selector = h('select.field', {
    'aria-label': 'Qué dibujar',
    title: 'Programa principal o una función',
  })
  private readonly status = h('span.flow-status', { role: 'status' })
  private readonly exports: HTMLButtonElement[]
  private layout?: FlowLayout<Node>
  private drawing?: FlowDrawing
  private camera: Camera = { scale: 1, tx: 0, ty: 0 }
  private marks: FlowMarks = {}
  private highlighted: string | null = null
  private name = 'diagrama'
  private drawnKey = ''
  private isFitPending = true

  constructor({
    onNodeClick,
    onScope,
  }: { onNodeClick(node: Node): void; onScope(name: string | null): void }) {
    const tools: [IconNode, string, () => unknown][] = [
      [iconZoomOut, 'Alejar', () => this.zoom(1 / ZOOM)],
      [iconZoomIn, 'Acercar', () => this.zoom(ZOOM)],
      [iconFit, 'Ajustar a la vista', () => this.fit()],
      [FileDown, 'Exportar SVG', () => this.exportSvg()],
      [iconImageExport, 'Exportar PNG', () => this.exportPng()],
    ]
    const buttons = tools.map(([icon, title, onclick]) => Object.assign(iconButton(icon, title), { onclick }))
    // The two export tools have to stay last in `tools`, and this has to come before `setNote`,
    // which goes through `exports` to disable them.
    this.exports = buttons.slice(-2)
    this.setNote(WAITING)
    this.el = h('.flow', {}, h('.flow-bar', {}, this.selector, this.status, buttons), this.stage)
    this.selector.hidden = true
    this.selector.onchange = () => onScope(this.selector.value || null)

    // Tells whether the target lay in a node of the present layout, so that the key handler knows
    // if the key was used.
    const activate = (target: EventTarget | null) => {
      const id = (target as Element | null)?.closest('.flow-node')?.getAttribute('data-id')
      const node = this.layout?.nodes.find((node) => node.id === id)
      if (node) onNodeClick(node)
      return Boolean(node)
    }
    attachGestures(this.stage, {
      pan: (dx, dy) => this.pan(dx, dy),
      zoom: (x, y, factor) => this.zoom(factor, x, y),
    })
    let pressed: { target: EventTarget | null; camera: Camera } | undefined
    this.stage.addEventListener('pointerdown', ({ target }) => {
      pressed = { target, camera: this.camera }
    })
    // The stage captures the pointer, so that a click does not tell what it began on.
    this.stage.addEventListener('click', ({ target, detail }) => {
      // `pressed` outlives its click, so `detail` decides: it is 0 for a click made by keyboard or
      // script, which has a target of its own. A pointer click counts for what was pressed, and
      // only if the camera has hardly moved since, or the end of a drag would open a node.
      if (!detail || !pressed) activate(target)
      else if (hardlyMoved(pressed.camera, this.camera)) activate(pressed.target)
    })
    this.stage.addEventListener('keydown', (event) => {
      if ((event.key === 'Enter' || event.key === ' ') && activate(event.target)) event.preventDefault()
    })
  }

  /** For another program: nothing of the last one is shown any longer. */
  clear(): void {
    this.selector.hidden = true
    // The camera, marks, highlight and `drawnKey` are kept: a next graph with the same name and
    // scope appears in the same view.
    this.layout = this.drawing = undefined
    this.world.replaceChildren()
    this.say('')
    this.setNote(WAITING)
  }

  /**
   * Pan and zoom stay as long as the name and the scope do. A failure is told, and the last drawing of the program stays in the
   * background: it can't be exported.
   */
  render(graph: FlowGraph<Node> | FlowFailure, { name }: { name?: string } = {}): void {
    if (name) this.name = name.replace(/\.py$/i, '')
    if ('error' in graph) {
      const fault = graph.line ? `Línea ${graph.line}: ${graph.error}` : graph.error
      // A note with text disables the exports. Layout, drawing and selector are left as they were.
      this.setNote(this.drawing ? `${fault} El dibujo es el de antes.` : fault, 'error')
      return
    }
    this.setNote('')
    const key = `${this.name}|${graph.scope ?? ''}`
    // A fit still pending from an earlier render is not lost when the key stays the same. Going
    // from `suma|` to `suma|area`, the main program to a function, asks for a new one.
    this.isFitPending ||= key !== this.drawnKey
    this.drawnKey = key
    this.layout = layoutFlowchart(graph)
    if (graph.truncated) this.say('Diagrama recortado (programa muy largo)', 'warn')
    else this.say(`${graph.nodes.length} bloques`)
    this.selector.replaceChildren(
      new Option(MAIN_SCOPE, ''),
      ...graph.functions.map(({ name }) => new Option(`función ${name}()`, name)),
    )
    // The new options have lost the old choice, so it is set after them. Setting it from code
    // fires no `change`, and `onScope` is not called.
    this.selector.value = graph.scope ?? ''
    this.selector.hidden = !graph.functions.length
    this.redraw()
    this.onShow()
  }

  /** With the colours of the present theme. */
  redraw(): void {
    if (!this.layout) return
    this.drawing = drawFlowchart(this.layout)
    // The drawing is built anew, so the highlight and marks, which may have been set before there
    // was any, are applied again.
    this.drawing.highlight(this.highlighted)
    this.drawing.mark(this.marks)
    this.world.replaceChildren(this.drawing.el)
  }

  setHighlight(id: string | null, reveal = true): void {
    this.highlighted = id
    this.drawing?.highlight(id)
    const node = reveal && this.layout?.nodes.find((node) => node.id === id)
    // A hidden stage has no width to reveal the node in; the highlight itself is kept all the
    // same.
    if (node && this.size().width) this.look(revealing(this.camera, node, this.size()))
  }

  setMarks(marks: FlowMarks | null): void {
    this.marks = marks ?? {}
    this.drawing?.mark(this.marks)
  }

  /** While the stage is hidden, it waits for `onShow`. */
  fit(): void {
    if (!this.layout?.width) return
    const size = this.size()
    // A stage without a size keeps the fit pending instead of computing a scale from zero.
    this.isFitPending = !size.width || !size.height
    if (!this.isFitPending) this.look(fitted(this.layout, size))
  }

  onShow(): void {
    if (this.isFitPending) this.fit()
  }

  exportSvg(): void {
    // Needs a graph rendered since the last `clear`. The button ensures that, being disabled while
    // the note has text; a direct caller has to see to it.
    downloadText(flowchartSvg(this.drawing!, this.layout!), `${this.name}-diagrama.svg`)
  }

  async exportPng(): Promise<void> {
    const picture = await flowchartPng(this.drawing!, this.layout!)
    if (picture) downloadBlob(picture, `${this.name}-diagrama.png`)
    else this.say('No se pudo crear la imagen.', 'error')
  }

  onKey({ id, action }: KeyEvent): boolean {
    const arrow = action && ARROWS[action]
    // The drawing moves against the arrow: 1 to the right shifts it by -40, which brings what lies
    // to the right into view.
    if (arrow) this.pan(-40 * arrow.right, -40 * arrow.down)
    else if (action === 'zoom-in' || id === '+') this.zoom(ZOOM)
    else if (action === 'zoom-out' || id === '-') this.zoom(1 / ZOOM)
    else if (action === 'enter' || id === '0') this.fit()
    else return false
    return true
  }

  private pan(dx: number, dy: number) {
    const { scale, tx, ty } = this.camera
    this.look({ scale, tx: tx + dx, ty: ty + dy })
  }

  /**
   * Without a point, the centre of the stage is taken. The fitted scale is worked out at each
   * call, as the stage may have changed size.
   */
  private zoom(factor: number, x = this.size().width / 2, y = this.size().height / 2) {
    if (this.layout) this.look(zoomed(this.camera, factor, x, y, fitted(this.layout, this.size()).scale))
  }

  private look(camera: Camera) {
    // The camera is replaced, not changed in place: `pressed` holds the old object to compare
    // with.
    this.camera = camera
    // Scaling applies first, so `tx` and `ty` are not scaled: with scale 2 and `tx` 10, x = 30
    // lands at 70.
    this.world.setAttribute('transform', `translate(${camera.tx} ${camera.ty}) scale(${camera.scale})`)
  }

  private size() {
    return { width: this.stage.clientWidth, height: this.stage.clientHeight }
  }

  private setNote(text: string, kind = '') {
    this.note.textContent = text
    this.note.dataset.kind = kind
    this.note.hidden = !text
    // The note is the one switch for the exports: any text disables them, an empty one enables
    // them.
    for (const button of this.exports) button.disabled = Boolean(text)
  }

  private say(text: string, kind = '') {
    this.status.textContent = this.status.title = text
    this.status.dataset.kind = kind
  }
}

const WAITING = 'Preparando el diagrama…'
const MAIN_SCOPE = 'Principal'
const ZOOM = 1.25
/**
 * A shift of (2, 3) is about 3.6 and still a click; (0, 4) is a drag, and so is any change of
 * scale.
 */
const hardlyMoved = (a: Camera, b: Camera) => a.scale === b.scale && Math.hypot(a.tx - b.tx, a.ty - b.ty) < 4
