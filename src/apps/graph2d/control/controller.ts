import { subscriptDigits } from '../../../engines/tree/scripts.ts'
import type { SavedState } from '../../../kit/frames/saved-state.ts'
import { Viewport } from '../../../kit/plot/viewport.ts'
import { createSliderPlayer, type GraphSlider, patchSlider, sliderSchema } from '../../../kit/sliders.ts'
import { EventBus } from '../../../shell/bus.ts'
import { logAxes } from '../geometry/log-axes.ts'
import type { GraphKind } from '../language/classify.ts'
import { GONE, type Lookup, SEVERAL } from '../language/user-functions.ts'
import { asListed, linesOf, pointsOf } from '../language/vector-line.ts'
import { byLabel, freshId, isLabelId, KINDS, mentionedLabels, nameIn } from '../objects/labels.ts'
import { PlotRuntime } from '../objects/runtime.ts'
import { BASE_STYLE, nextColor, type PlotStyle } from '../objects/style.ts'
import {
  type Graph2dSettings,
  type Graph2dState,
  isOfBearableLength,
  LIMITS,
  type PlotObject,
} from '../state.ts'

/** What has changed. Whoever listens reads the rest from the controller. */
interface GraphEvents {
  /** The lines, their looks, their notes or the selection. */
  list: undefined
  sliders: undefined
  settings: undefined
  /** The curves are other ones now: what was found about them no longer holds. */
  curves: undefined
  view: undefined
  /** Only what is drawn over the curves: the cursor, marks, a message. */
  markers: undefined
}

/** What one traces and asks about. */
const CURVES: GraphKind[] = ['function', 'parametric', 'polar']

/** Owns the lines, their sliders and the view. It knows no element. */
export class Graph2dController {
  readonly state: Graph2dState
  readonly vp = new Viewport()
  readonly player = createSliderPlayer({
    sliders: () => this.state.sliders,
    onMove: () => this.slidersMoved(),
  })
  /** In the order of the list. */
  rts: PlotRuntime[] = []
  /** While the view or a slider moves, curves are drawn coarsely and notes wait. */
  fast = false

  private readonly events = new EventBus<GraphEvents>()
  private labelled = new Map<string, PlotObject>()
  private selectedObject?: PlotObject
  private resting?: ReturnType<typeof setTimeout>

  constructor(private readonly saved: SavedState<Graph2dState>) {
    this.state = saved.state
    const { objects, view } = this.state
    this.vp.assign(view)
    objects.forEach((object, k) => {
      const isOwn = isLabelId(object.id) && objects.findIndex(({ id }) => id === object.id) === k
      if (!isOwn)
        object.id = freshId(new PlotRuntime(object, () => undefined).info?.kind ?? 'function', objects)
    })
    this.compile()
  }

  on(events: (keyof GraphEvents)[], listener: () => void) {
    for (const event of events) this.events.on(event, listener)
  }
  emit(...events: (keyof GraphEvents)[]) {
    for (const event of events) this.events.emit(event, undefined)
  }

  get settings() {
    return this.state.settings
  }
  get axes() {
    return logAxes(this.settings)
  }
  get drawn() {
    return this.rts.filter((rt) => rt.isDrawn)
  }
  get selected() {
    return this.rts.find(({ model }) => model === this.selectedObject)
  }
  labelOf({ model }: PlotRuntime): string {
    return [...this.labelled].find(([, object]) => object === model)?.[0] ?? model.id
  }
  /** Why a line is not called as it says: another one has its name. */
  nameNote(rt: PlotRuntime): string | undefined {
    const name = nameIn(rt.model.src)
    const label = this.labelOf(rt)
    return name && name !== label && this.labelled.has(name) && rt.info?.kind !== 'implicit'
      ? `«${name}» ya es otra línea: esta se llama «${label}».`
      : undefined
  }
  /** Lines of ours, in which a name that another line has gives way to a free letter. */
  withFreeNames(sources: readonly string[]): string[] {
    const used = this.state.objects.map(({ src }) => src).join('\n')
    let text = sources.join('\n')
    for (const source of sources) {
      const name = nameIn(source)
      const owner = name && this.labelled.get(name)
      if (!owner || withoutBlanks(owner.src) === withoutBlanks(source)) continue
      const free = [...'fghpqsuvw'].find((letter) => !letterIn(letter).test(`${used}\n${text}`))
      if (free) text = text.replace(letterIn(name), free)
    }
    return text.split('\n')
  }
  styleOf(rt?: PlotRuntime): PlotStyle {
    return { ...BASE_STYLE, ...this.state.defaults, ...rt?.model.style }
  }

  select(rt: PlotRuntime | undefined) {
    if (this.selectedObject === rt?.model) return
    this.selectedObject = rt?.model
    this.emit('list')
  }

  /** Adds a line, or selects the one that says the same. No `rt` when it was refused; it may have both. */
  addExpr(typed: string): { rt?: PlotRuntime; error?: string } {
    const points = pointsOf(typed).map((point) => this.addExpr(point))
    if (points.length) return points.find(({ error }) => error) ?? points.at(-1)!
    const { objects, defaults } = this.state
    const src = asListed(typed)
    const same = this.rts.find(({ model }) => withoutBlanks(model.src) === withoutBlanks(src))
    if (same) {
      if (!same.model.visible) this.toggleVisible(same)
      this.select(same)
      return { rt: same }
    }
    if (objects.length >= LIMITS.objects)
      return { error: `Caben hasta ${LIMITS.objects} expresiones: borra alguna.` }
    if (!isOfBearableLength(src)) return { error: 'La línea es demasiado larga.' }
    const color = defaults.color ?? nextColor(objects.map((object) => object.color))
    const model: PlotObject = { id: '', src, color, visible: true, style: {}, seeds: [] }
    const rt = new PlotRuntime(model, this.lookup)
    if (!rt.info) {
      const lines = linesOf(typed).map((line) => this.addExpr(line))
      return lines.find(({ error }) => error) ?? lines.at(-1) ?? { error: rt.error }
    }
    // y1 = 5x may be y1; in any other line, y1 is another one.
    const body = src.replace(/^\s*y[\d₀-₉]+(?:\(x\))?\s*=/, '')
    model.id = freshId(rt.info.kind, [...objects, { ...model, src: body }])
    if (!objects.length) this.beginView()
    objects.push(model)
    this.rts.push(rt)
    this.takeName(model, rt.info.kind)
    this.linesChanged()
    const added = this.rts.at(-1)!
    // What is asked next is about the new curve, not about the one that was looked at before.
    if (CURVES.includes(rt.info.kind) && !added.isAboutOthers) this.select(undefined)
    return { rt: added, error: rt.error }
  }

  /** `isAnother` says that the line was written anew, not corrected: solutions through chosen points were of the old equation. */
  edit({ model }: PlotRuntime, typed: string, isAnother = false) {
    if (isAnother) model.seeds = []
    const { objects } = this.state
    const src = asListed(typed)
    model.src = isOfBearableLength(src) ? src : `${src.slice(0, 2000)}…`
    const kind = new PlotRuntime(model, this.lookup).info?.kind
    const isOther = kind && KINDS[kind].letter !== model.id[0] && !this.isMentioned(model.id)
    // Without its own name, f(x) = x² must not become the y1 that another line is called.
    const called = this.labelled.get(model.id)
    const isTaken = !nameIn(model.src) && called && called !== model
    if (isOther || isTaken) model.id = freshId(kind ?? 'function', objects)
    this.takeName(model, kind)
    this.linesChanged()
  }

  /**
   * A line that names itself f is f from now on. An older f has a number instead, also in the lines about it: they stay what they
   * were. A line that names itself y1 takes that label from one that is only numbered so, unless another line uses it.
   */
  private takeName(model: PlotObject, kind: GraphKind | undefined) {
    const { objects } = this.state
    const name = nameIn(model.src)
    const older = this.rts.find((rt) => rt.model !== model && rt.model === this.labelled.get(name ?? ''))
    // f(x) = 3 is an equation where f is there already.
    if (name && older && nameIn(older.model.src) === name && kind && kind !== 'implicit') {
      const others = objects.filter((object) => object !== older.model)
      older.model.id = freshId(older.info?.kind ?? 'function', others)
      for (const rt of this.rts)
        if (rt === older || (rt.model !== model && rt.isAbout(name)))
          rt.model.src = rt.model.src.replace(letterIn(name), older.model.id)
    }
    const numbered = this.rts.find((rt) => rt.model.id === name && !nameIn(rt.model.src))
    if (name && numbered?.info && !this.isMentioned(name, model))
      numbered.model.id = freshId(numbered.info.kind, this.state.objects)
  }

  private isMentioned(label: string, except?: PlotObject) {
    return this.state.objects.some((one) => one !== except && mentionedLabels(one.src).includes(label))
  }

  remove(...rts: PlotRuntime[]) {
    this.state.objects = this.state.objects.filter((object) => !rts.some(({ model }) => model === object))
    if (!this.state.objects.length) {
      // The rows of the table were chosen for the graphs that are gone.
      this.state.table = { x0: null, dx: null }
      this.state.isViewOfGraphs = true
    }
    this.linesChanged()
  }

  private beginView() {
    if (!this.state.isViewOfGraphs) return
    this.setSettings({ logX: false, logY: false, piX: false })
    this.vp.assign(this.standardView())
    this.viewMoved()
  }

  /** Shows the record that the store holds now. */
  takeOver = () => {
    const id = this.selectedObject?.id
    this.player.stopAll()
    this.saved.takeOver()
    this.selectedObject = this.state.objects.find((object) => object.id === id)
    this.vp.assign(this.state.view ?? this.standardView())
    this.compile()
    this.emit('curves', 'list', 'sliders', 'settings')
  }

  toggleVisible({ model }: PlotRuntime) {
    model.visible = !model.visible
    this.changed('curves', 'list')
  }

  /** Of one object, or else the defaults; there no colour means that the palette goes round. */
  setStyle({ color, ...style }: Graph2dState['defaults'], rt?: PlotRuntime) {
    const { defaults } = this.state
    Object.assign(rt?.model.style ?? defaults, style)
    if (color) (rt?.model ?? defaults).color = color
    else if (!Object.keys(style).length) delete defaults.color
    this.changed('list')
  }

  setSeeds({ model }: PlotRuntime, seeds: [number, number][]) {
    model.seeds = seeds.slice(-LIMITS.seeds)
    this.changed('list')
  }

  setSettings(patch: Partial<Graph2dSettings>) {
    const { vp, settings } = this
    const { logX = settings.logX, logY = settings.logY } = patch
    const standard = this.standardView({ logX, logY })
    if (logX !== settings.logX) vp.assign({ cx: standard.cx, sx: standard.sx })
    if (logY !== settings.logY) vp.assign({ cy: standard.cy, sy: standard.sy })
    Object.assign(settings, patch)
    if ('logX' in patch || 'logY' in patch || 'piX' in patch) this.viewChosen()
    if ('logX' in patch || 'logY' in patch) this.emit('curves')
    this.changed('settings')
  }

  setTable(patch: Partial<Graph2dState['table']>) {
    Object.assign(this.state.table, patch)
    this.changed('settings')
  }

  /** Twenty units across with equal scales; four decades on a logarithmic axis. */
  standardView({ logX, logY }: Pick<Graph2dSettings, 'logX' | 'logY'> = this.settings) {
    const { width, height } = this.vp
    return {
      cx: Number(logX),
      cy: Number(logY),
      sx: width / (logX ? 4 : 20),
      sy: logY ? height / 4 : width / 20,
    }
  }

  setSlider(name: string, patch: Partial<GraphSlider>) {
    const { sliders } = this.state
    if (!sliders[name]) return
    sliders[name] = patchSlider(sliders[name], patch)
    this.slidersMoved()
  }

  keepDraft(text: string) {
    this.state.draft = text
    this.changed()
  }

  /** To be called after every change of `vp`. */
  viewMoved() {
    this.viewChosen()
    this.keepFast()
    this.changed('view')
  }

  private viewChosen() {
    this.state.isViewOfGraphs = this.state.objects.length > 0
  }

  /** Works on the curves for the length of a frame, coarse ones first; true when nothing is left to do. */
  advanceGeometry(fast = this.fast): boolean {
    const { vp, axes, drawn } = this
    const pass = (coarse: boolean, ms: number) => {
      const end = performance.now() + ms
      // Half of what is left for each, so that a wild line does not starve those after it.
      return drawn.map((rt) => rt.advance(vp, axes, coarse, (performance.now() + end) / 2)).every(Boolean)
    }
    const began = performance.now()
    const isCoarseDone = pass(true, 60)
    // What has taken a while is shown before it is refined.
    if (!fast && performance.now() - began > 4 && isCoarseDone) return false
    return fast ? isCoarseDone : pass(false, 20) && isCoarseDone
  }

  private readonly lookup: Lookup = (name) => {
    const src = this.labelled.get(name)?.src
    if (src !== undefined) return src
    if (this.state.functions.includes(name)) return GONE
    const isMotion = name === 'x' || name === 'y'
    const start = isMotion ? `${name}(t)=` : name
    const written = start.endsWith('=') ? this.state.objects.filter(({ src }) => beginsWith(src, start)) : []
    return written.length > 1 && !isMotion ? SEVERAL : written[0]?.src
  }

  private compile() {
    const { objects, sliders } = this.state
    this.labelled = byLabel(objects)
    this.rts = objects.map(
      (model) =>
        this.rts.find((rt) => rt.model === model && rt.isCurrent(this.lookup)) ??
        new PlotRuntime(model, this.lookup),
    )
    const mentions = (name: string) => objects.some(({ src }) => letterIn(name).test(src))
    const defined = this.rts.filter((rt) => rt.info?.kind === 'function').map((rt) => this.labelOf(rt))
    const functions = [
      ...new Set([...this.state.functions, ...defined.filter((name) => /^\p{L}$/u.test(name))]),
    ]
    this.state.functions = functions.filter(mentions)
    const used = new Set(this.rts.flatMap(({ info }) => info?.params ?? []))
    for (const name of used) sliders[name] ??= sliderSchema.defaults()
    // A line with a typing error does not tell which letters it uses.
    if (this.rts.every(({ info }) => info))
      for (const name in sliders) if (!used.has(name)) delete sliders[name]
    this.applySliders()
  }

  private applySliders(): boolean {
    const values = Object.fromEntries(
      Object.entries(this.state.sliders).map(([name, { value }]) => [name, value]),
    )
    return this.rts.map((rt) => rt.setValues(values)).includes(true)
  }

  private linesChanged() {
    this.compile()
    this.changed('curves', 'list', 'sliders')
  }

  private slidersMoved() {
    this.keepFast()
    if (this.applySliders()) this.emit('curves')
    this.changed('sliders')
  }

  private keepFast() {
    this.fast = true
    clearTimeout(this.resting)
    this.resting = setTimeout(() => {
      this.fast = false
      this.emit('list', 'sliders')
    }, 160)
  }

  private changed(...events: (keyof GraphEvents)[]) {
    if (events.includes('view') || events.includes('settings')) this.state.view = this.vp.toJSON()
    this.saved.persist()
    this.emit(...events)
  }
}

const beginsWith = (src: string, start: string) => withoutBlanks(src).startsWith(withoutBlanks(start))
const withoutBlanks = (text: string) => text.replace(/\s+/g, '')
/** f, and f_1 also where it is written f₁. */
function letterIn(name: string) {
  const written = name.replace(
    /_?(\d+)$/,
    (number, digits: string) => `(?:${number}|${subscriptDigits(digits)})`,
  )
  return new RegExp(`(?<!\\p{L})${written}(?![\\p{L}\\p{N}_])`, 'gu')
}
