import type { Viewport } from '../../../kit/plot/viewport.ts'
import type { LogAxes } from '../geometry/log-axes.ts'
import type { Work } from '../geometry/polylines.ts'
import type { GraphLineClass } from '../language/classify.ts'
import type { Values } from '../language/formula.ts'
import { type MacroExpansion, readGraphLine } from '../language/macros.ts'
import type { Lookup } from '../language/user-functions.ts'
import type { PlotObject } from '../state.ts'
import { compileFigure, type Figure } from './figure.ts'
import { objectGeometry, type PlotGeometry } from './geometry.ts'
import { figureNote, type ObjectNote } from './notes.ts'
import { compileRegion, type RegionFigure } from './region.ts'

/** One line of the list, compiled. It lives until that line changes, or one that it uses. */
export class PlotRuntime {
  /** Null for a line that could not be classified. */
  readonly info: GraphLineClass | null = null
  /** Why nothing is drawn. */
  readonly error?: string
  /** How numbers such as 1.234 were read, where that is to be told. */
  readonly numerals: string[] = []
  /** Null with an error, and until the first `setValues`. */
  figure: Figure | RegionFigure | null = null
  /** The last that was finished: for a moment it may be that of an earlier view. */
  geometry: PlotGeometry = {}

  private readonly src: string
  /** What the lookup answered when the line was read. */
  private readonly uses = new Map<string, ReturnType<Lookup>>()
  private readonly makeFigure?: (values: Values) => Figure | RegionFigure
  private readonly macroNote?: string
  private readonly equation?: MacroExpansion['equation']
  private knownNote?: ObjectNote | null
  private values?: string
  private sliders: Values = {}
  private finished = { key: '', fast: true }
  private job?: { key: string; fast: boolean; work: Work<PlotGeometry> }

  /** Never throws: a failure is kept in `error`. */
  constructor(
    readonly model: PlotObject,
    lookup: Lookup,
  ) {
    this.src = model.src
    try {
      const { line, inliner, note, equation, strips, upright, numerals } = readGraphLine(model.src, (name) =>
        this.uses.set(name, lookup(name)).get(name),
      )
      this.numerals = numerals
      this.macroNote = note
      this.equation = equation
      if (line.kind === 'region') {
        const { params, figure } = compileRegion(line.parts.args, inliner, strips)
        this.info = { ...line, params }
        this.makeFigure = figure
      } else {
        this.info = line
        this.makeFigure = compileFigure(line, upright)
      }
    } catch (error) {
      this.error =
        error instanceof RangeError ? 'La expresión está demasiado anidada.' : (error as Error).message
    }
  }

  isCurrent(lookup: Lookup): boolean {
    return this.src === this.model.src && [...this.uses].every(([name, src]) => lookup(name) === src)
  }

  /** Takes the sliders' values; true when one of its own has changed. */
  setValues(values: Values): boolean {
    const own = String(this.info?.params.map((name) => values[name]))
    if (own === this.values) return false
    this.values = own
    this.sliders = values
    this.figure = this.makeFigure?.(values) ?? null
    this.knownNote = undefined
    return true
  }

  /** Whether it is about the line of that name, as a tangent is. A slider may be called the same. */
  isAbout(name: string): boolean {
    const src = this.uses.get(name)
    return typeof src === 'string' && src !== this.src && !this.info?.params.includes(name)
  }

  get isAboutOthers(): boolean {
    return [...this.uses.keys()].some((name) => this.isAbout(name))
  }

  get isField(): boolean {
    return this.figure?.kind === 'slopefield' || this.figure?.kind === 'vectorfield'
  }

  /** An area whose integral has turned out not to exist is not shaded. */
  get isDrawn(): boolean {
    return this.model.visible && !!this.figure && !(this.figure.kind === 'region' && this.knownNote?.warn)
  }

  /** Whether `note` answers without computing. */
  get hasNote(): boolean {
    return this.knownNote !== undefined || !!this.macroNote || this.isField
  }

  note(): ObjectNote | null {
    const own = this.ownNote()
    if (!this.figure || !this.numerals.length) return own
    return { text: [...this.numerals, ...(own ? [own.text] : [])].join(' · '), warn: true }
  }

  private ownNote(): ObjectNote | null {
    const { figure, info, macroNote } = this
    if (!figure) return null
    if (macroNote) return { text: macroNote }
    if (this.isField) {
      return this.model.seeds.length ? null : { text: 'Toca el plano para trazar una curva solución (RK4).' }
    }
    if (this.knownNote === undefined && this.equation) {
      const text = this.equation(this.sliders)
      this.knownNote = text ? { text } : null
    }
    if (this.knownNote === undefined)
      this.knownNote = figureNote(figure, info?.kind === 'polar' && !info.parts.auto)
    return this.knownNote
  }

  /**
   * Works on the geometry of a view until `deadline`; true when it is there. The next call goes on where this one
   * stopped, unless the view or a slider has changed. Fine geometry serves a coarse request, never the reverse.
   */
  advance(vp: Viewport, axes: LogAxes, fast: boolean, deadline: number): boolean {
    const key = [axes.key, vp.signature(), this.values, this.model.seeds].join(';')
    if (!this.figure || (this.finished.key === key && (fast || !this.finished.fast))) return true
    if (!this.finished.key.startsWith(axes.key)) this.geometry = {}
    // A coarse job is finished first: were the two to oust each other in every frame, a slow line would never appear.
    if (this.job?.key !== key || (fast && !this.job.fast)) {
      this.job = { key, fast, work: objectGeometry(this.figure, vp.clone(), axes, fast, this.model.seeds) }
    }
    do {
      const step = this.job.work.next()
      if (!step.done) continue
      this.geometry = step.value
      this.finished = { key, fast: this.job.fast }
      this.job = undefined
      return fast || !this.finished.fast
    } while (performance.now() < deadline)
    return false
  }
}
