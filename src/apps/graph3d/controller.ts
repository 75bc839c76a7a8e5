import { withLastBrackets } from '../../engines/text/brackets.ts'
import type { SavedState } from '../../kit/frames/saved-state.ts'
import {
  createSliderPlayer,
  type GraphSlider,
  letterSet,
  patchSlider,
  sliderSchema,
} from '../../kit/sliders.ts'
import type { AppContext } from '../../shell/apps/contract.ts'
import type { ExprPlot3dPayload } from '../../shell/bus.ts'
import { createSceneEngine, type SceneEngine } from './engine.ts'
import type { Example } from './gallery.ts'
import { ImplicitSurfaceWorker } from './implicit/client.ts'
import type { DragMode } from './scene/gestures.ts'
import { DEFAULT_VIEW } from './scene/orbit.ts'
import { createStage, type Stage } from './scene/stage.ts'
import { createOrbitViewer, type OrbitViewer } from './scene/viewer.ts'
import {
  type Graph3dItem,
  type Graph3dSettings,
  type Graph3dState,
  LONGEST_LINE,
  MOST_ITEMS,
  newItem,
  readBox,
  usualBox,
} from './state.ts'

type Change = 'list' | 'status' | 'sliders' | 'settings'

const PLAIN = { cmap: 'uniforme', opacity: 0.75 } as const
const SWITCHES = { proj: ['persp', 'ortho'], mode: ['3d', 'contour'], autoRotate: [false, true] } as const

/** All that can be done to the scene. Views read `state`, call these, and hear of the changes through `on`. */
export class Graph3dController {
  readonly state: Graph3dState
  readonly viewer: OrbitViewer
  readonly stage: Stage
  readonly engine: SceneEngine
  readonly player = createSliderPlayer({
    sliders: () => this.usedSliders(),
    onMove: () => this.followSliders(),
    sweepSeconds: 6,
  })
  private readonly listeners: [Change[], () => void][] = []
  private readonly restyled = new Set<Graph3dItem>()
  private frame = 0
  private isShown = false
  /** The sliders that were playing when the app was hidden. */
  private halted: string[] = []

  constructor(
    private readonly saved: SavedState<Graph3dState>,
    container: HTMLElement,
    readonly toast: AppContext['toast'],
    readonly undo: () => void,
  ) {
    const { state } = saved
    this.state = state
    this.viewer = createOrbitViewer(container, {
      view: state.view,
      onViewChange(view) {
        state.view = view
        saved.persist()
      },
    })
    this.stage = createStage(this.viewer, state.settings)
    this.engine = createSceneEngine(this.stage, {
      state,
      client: new ImplicitSurfaceWorker(),
      isPlaying: this.player.isPlaying,
      onStatus: () => this.emit('status'),
    })
  }

  on(changes: Change[], listener: () => void) {
    this.listeners.push([changes, listener])
  }

  /** Shows what was saved, once the views listen: step by step, for together the steps would hold the page. */
  async start() {
    const { proj, autoRotate } = this.state.settings
    this.setSettings({ proj, autoRotate })
    const surfaces = this.state.items.map((item) => () => {
      // By now another app's scene may have taken its place.
      if (this.state.items.includes(item)) this.engine.update(item)
    })
    for (const step of [() => this.fitSliders(), ...surfaces, () => this.listChanged()]) {
      await new Promise((resume) => setTimeout(resume))
      step()
    }
  }

  get selected(): Graph3dItem | undefined {
    return this.state.items.find(({ id }) => id === this.state.cur)
  }

  keepDraft(text: string) {
    this.state.draft = text
    this.saved.persist()
  }

  /** False when the line is refused, which a toast explains. One that cannot be read is taken, and says so itself. */
  add(typed: string, style: object = {}): boolean {
    const src = completed(typed)
    const { items } = this.state
    if (items.length >= MOST_ITEMS)
      return this.refuse(`Caben ${MOST_ITEMS} objetos: borra alguno para añadir otro.`)
    if (!this.fits(src)) return false
    const item = newItem(src, style, items)
    // The mesh of an implicit surface is every edge of every triangle.
    if (!('mesh' in style) && this.engine.descriptorOf(item)?.kind === 'implicit') item.mesh = false
    items.push(item)
    this.state.cur = item.id
    this.listChanged()
    return true
  }

  /** Adds a line that somebody has typed. Surfaces that meet are told apart by plain colours. */
  addTyped(src: string): boolean {
    const letter = letterSet(src, this.usedSliders())
    if (letter) {
      this.setSlider(letter.name, letter.patch)
      return true
    }
    const examples = this.state.items.filter((item) => item.isExample)
    const isLater = this.state.items.some((item) => !item.isExample && item.visible && this.isSurface(item))
    if (!this.add(src)) return false
    if (examples.length) this.remove(...examples)
    const item = this.selected!
    if (isLater && this.isSurface(item)) this.setStyle(item, PLAIN)
    this.leaveMapFor(item)
    return true
  }

  isSurface(item: Graph3dItem): boolean {
    const kind = this.engine.descriptorOf(item)?.kind
    return !!kind && !['curve', 'point', 'field'].includes(kind)
  }

  /** `isAnother` says that the line was written anew, not corrected. */
  edit(item: Graph3dItem, typed: string, isAnother: boolean) {
    const src = completed(typed)
    if (!this.fits(src)) return
    Object.assign(item, { src, isExample: false })
    const { items, settings } = this.state
    if (isAnother && items.length === 1 && settings.isSceneBox) {
      this.endScene()
      this.toast('La caja vuelve a ser la habitual: la otra era del objeto anterior.')
    }
    this.listChanged()
    this.leaveMapFor(item)
  }

  /** The contour map gives way to a new line that it cannot show: it would go on with another surface. */
  private leaveMapFor(item: Graph3dItem) {
    const isShown = this.state.settings.mode === '3d' || this.heightMap()?.item === item
    if (!isShown && this.engine.descriptorOf(item)) this.setSettings({ mode: '3d' })
  }

  remove(...gone: Graph3dItem[]) {
    const { state } = this
    state.items = state.items.filter((item) => !gone.includes(item))
    if (!this.selected) state.cur = state.items[0]?.id ?? null
    if (!state.items.length) this.endScene()
    this.listChanged()
  }

  /** The box that was chosen for objects goes with them. */
  private endScene() {
    if (this.state.settings.isSceneBox) this.setSettings({ box: usualBox(), isSceneBox: false })
  }

  /** Shows the record that the store holds now. */
  takeOver = () => {
    this.player.stopAll()
    this.saved.takeOver()
    this.viewer.setView(this.state.view)
    this.setSettings(structuredClone(this.state.settings))
    this.listChanged()
  }

  select(item: Graph3dItem) {
    this.state.cur = item.id
    this.changed('list')
  }

  setStyle(item: Graph3dItem, patch: Partial<Omit<Graph3dItem, 'id' | 'src'>>) {
    Object.assign(item, patch, { isExample: false })
    this.restyled.add(item)
    this.updateSoon()
    this.changed('list')
  }

  setSettings(patch: Partial<Graph3dSettings>) {
    const { items } = this.state
    const settings = Object.assign(this.state.settings, patch.box && { isSceneBox: items.length > 0 }, patch)
    const has = (...names: (keyof Graph3dSettings)[]) => names.some((name) => name in patch)
    if (has('proj')) this.viewer.setProjection(settings.proj)
    if (has('autoRotate')) this.viewer.setAutoRotate(settings.autoRotate)
    if (has('mode')) this.setShown(this.isShown)
    if (has('box', 'aspect', 'clip')) this.stage.layOut()
    else if (has('axes', 'grid', 'showBox', 'ticks')) this.stage.rebuildAxes()
    if (has('box', 'quality')) this.state.items.forEach(this.engine.update)
    this.changed('settings')
  }

  toggle(name: keyof typeof SWITCHES) {
    const [one, other] = SWITCHES[name]
    this.setSettings({ [name]: this.state.settings[name] === one ? other : one })
  }

  setDragMode(mode: DragMode) {
    this.viewer.setMode(mode)
    this.emit('settings')
  }

  /** The live records of the letters in use, in alphabetical order. */
  usedSliders(): Record<string, GraphSlider> {
    return Object.fromEntries(this.engine.usedParams().map((name) => [name, this.state.sliders[name]!]))
  }

  playingSliders(): string[] {
    return this.engine.usedParams().filter(this.player.isPlaying)
  }

  setSlider(name: string, patch: Partial<GraphSlider>) {
    this.state.sliders[name] = patchSlider(this.state.sliders[name]!, patch)
    this.updateSoon()
    this.changed('sliders')
  }

  toggleSlider(name: string) {
    this.player.toggle(name)
    this.emit('sliders')
  }

  /** False when the item is no solid of revolution. */
  sweep(item: Graph3dItem): boolean {
    if (!this.engine.animateRevolution(item)) return false
    this.setSettings({ mode: '3d' })
    return true
  }

  addExample({ lines }: Example) {
    // The arrows of a field need their colours.
    lines.every((line, at) => this.add(line, at && !line.startsWith('<') ? PLAIN : {}))
  }

  openExample(example: Example) {
    this.player.stopAll()
    this.remove(...this.state.items)
    this.setSettings({ box: structuredClone(example.box), isSceneBox: true })
    this.addExample(example)
    if (!this.heightMap()) this.setSettings({ mode: '3d' })
    this.viewer.setView(DEFAULT_VIEW)
  }

  /** Takes what another app sends. */
  receive(payload: ExprPlot3dPayload | undefined) {
    if (typeof payload?.expr !== 'string' || !payload.expr.trim()) return
    const { expr, clear, box: sent, ...style } = payload
    if (clear && this.state.items.length) {
      this.remove(...this.state.items)
      this.toast('La tecla «deshacer» devuelve la escena anterior.')
    }
    const box = readBox(sent)
    this.setSettings(box ? { box, isSceneBox: true, mode: '3d' } : { mode: '3d' })
    this.add(expr.trim(), style)
  }

  /** The surface z = f(x, y) that the contour map shows: the selected one, or else the first that is visible. */
  heightMap() {
    for (const item of [this.selected, ...this.state.items.filter(({ visible }) => visible)]) {
      const descriptor = item && this.engine.descriptorOf(item)
      if (item && descriptor?.kind === 'surface' && descriptor.data.axis === 'z')
        return { item, f: descriptor.data.f }
    }
  }

  /** Nothing moves while the app is hidden; it goes on when it is seen again. */
  setShown(isShown: boolean) {
    if (isShown !== this.isShown) {
      if (!isShown) this.halted = this.playingSliders()
      for (const name of this.halted) this.toggleSlider(name)
    }
    this.isShown = isShown
    this.viewer.setPaused(!isShown || this.state.settings.mode === 'contour')
  }

  private listChanged() {
    this.engine.prune()
    this.fitSliders()
    this.state.items.forEach(this.engine.update)
    this.changed('list')
  }

  /** A letter's value goes with its last line. */
  private fitSliders() {
    const { items, sliders } = this.state
    const used = this.engine.usedParams()
    for (const name of used) sliders[name] ??= sliderSchema.defaults()
    // A line with a typing error does not tell which letters it uses.
    if (items.every(this.engine.descriptorOf))
      for (const name in sliders) if (!used.includes(name)) delete sliders[name]
  }

  private followSliders() {
    this.state.items.forEach(this.engine.update)
    this.changed('sliders')
  }

  /** A dragged control tells of many changes in one frame. */
  private updateSoon() {
    this.frame ||= requestAnimationFrame(() => {
      this.frame = 0
      for (const item of this.state.items) {
        if (this.restyled.has(item)) this.engine.redraw(item)
        this.engine.update(item)
      }
      this.restyled.clear()
    })
  }

  private fits(src: string): boolean {
    return src.length <= LONGEST_LINE || this.refuse('La expresión es demasiado larga.')
  }

  private refuse(reason: string): false {
    this.toast(reason, 'error')
    return false
  }

  private changed(change: Change) {
    this.saved.persist()
    this.emit(change)
  }

  private emit(change: Change) {
    for (const [heard, listener] of this.listeners) if (heard.includes(change)) listener()
  }
}

/** With the last brackets of what stands before the ranges. */
const completed = (src: string) => src.replace(/^.*?(?=\s*;\s*\p{L}+\s*=|$)/su, withLastBrackets)
