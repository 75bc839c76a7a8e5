/*
 * Completes an arithmetic or geometric progression from typed data and shows formulas, steps, a
 * table and dots. The selects and the examples go through `choose`, which updates `state`, swaps
 * the fields and calls `run`; `run` reads the texts of the current mode, lets `solveFor` pick the
 * solver and draws answer, table and plane from one solution. Fields, selects and `run` share the
 * one `state`, where each mode keeps texts of its own. The solvers report bad data by throwing,
 * and `run` turns the message into the answer.
 */
import { wholeNumeral } from '../../../../engines/tree/number-marks.ts'
import { readNumber } from '../../../../engines/typed/numbers.ts'
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import { onlyLatest } from '../../../../kit/frames/only-latest.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import {
  formAndFigure,
  tgButton,
  tgError,
  tgFill,
  tgLatex,
  tgNote,
  tgRow,
  tgSection,
  tgSelect,
  tgSteps,
} from '../../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { CalcPlane } from '../../plane/plane.ts'
import { calcExamples, calcFields, calcTable, calcTextField, readTexts } from '../../tools/controls.ts'
import { formatCalcNumber } from '../../tools/numbers.ts'
import { readCount } from '../../tools/reading.ts'
import type { CalcTabContext, CalcToolView } from '../../tools/tool.ts'
import { showDots } from './dots.ts'
import { numberLatex, operand } from './progression-rules.ts'
import {
  interpolateMeans,
  type Kind,
  MOST_TERMS,
  type Progression,
  progressionFromTwoTerms,
  progressionTerms,
  solveArithmeticProgression,
  solveGeometricProgression,
} from './progressions.ts'

const schema = saved
  .record({
    kind: saved.choice<Kind>(['arit', 'geom']),
    mode: saved.choice(['know', 'two', 'interp']),
    vals: {
      know: { a1: '3', d: '2', r: '', n: '10', an: '', Sn: '' },
      two: { p: '2', u: '6', q: '5', v: '162', n: '8' },
      interp: { A: '2', B: '162', k: '3' },
    },
  })
  .after((stored) => {
    // A stored `know` may hold one text `step` for either kind; it goes to the field of the stored
    // kind and the other is emptied. So kind 'geom' with step '3/4' becomes d = '' and r = '3/4',
    // and without a `step` the record passes as it is.
    const { know, ...vals } = (stored.vals ?? {}) as Record<string, Record<string, unknown>>
    if (know?.step === undefined) return stored
    const [d, r] = stored.kind === 'geom' ? ['', know.step] : [know.step, '']
    return { ...stored, vals: { ...vals, know: { ...know, d, r } } }
  })
type State = saved.StateOf<typeof schema>
type Mode = State['mode']

const KINDS = optionsOf({ arit: 'Aritmética', geom: 'Geométrica' })
const MODES = optionsOf({ know: 'Tres de los cinco', two: 'Dos términos', interp: 'Interpolar medios' })

const CAPTIONS: Record<Mode, Record<string, string>> = {
  know: { a1: 'a₁', d: 'd', r: 'r', n: 'n', an: 'aₙ', Sn: 'Sₙ' },
  two: { p: 'lugar p', u: 'a(p)', q: 'lugar q', v: 'a(q)', n: 'términos' },
  interp: { A: 'primero A', B: 'último B', k: 'medios k' },
}

/** A difference is no ratio: what doesn't count in each kind. */
const OTHER_STEPS = { arit: 'r', geom: 'd' } as const

/** The texts that tell nothing of how the others are read. */
const apartIn = ({ vals: { know, two, interp }, mode, kind }: State) =>
  ({
    know: { n: know.n, [OTHER_STEPS[kind]]: know[OTHER_STEPS[kind]] },
    two: { p: two.p, q: two.q, n: two.n },
    interp: { k: interp.k },
  })[mode]

/** The texts are in the order of the mode's fields. */
const EXAMPLES: { label: string; kind: Kind; mode: Mode; texts: string[] }[] = [
  { label: 'a₄ = 11, a₁₀ = 29', kind: 'arit', mode: 'two', texts: ['4', '11', '10', '29', '20'] },
  { label: 'a₂ = 6, a₅ = 162', kind: 'geom', mode: 'two', texts: ['2', '6', '5', '162', '8'] },
  { label: 'pelota 12 m, r = 3/4', kind: 'geom', mode: 'know', texts: ['12', '3/4', '10', '', ''] },
  { label: 'teatro: 20 filas, 15 + 2k', kind: 'arit', mode: 'know', texts: ['15', '2', '20', '', ''] },
  { label: '4 medios entre 7 y 27', kind: 'arit', mode: 'interp', texts: ['7', '27', '4'] },
  { label: '3 medios entre 2 y 162', kind: 'geom', mode: 'interp', texts: ['2', '162', '3'] },
  { label: 'a₁ = 2, aₙ = 50, Sₙ = 338', kind: 'arit', mode: 'know', texts: ['2', '', '', '50', '338'] },
]

/** Completes an arithmetic or geometric progression, and lists and draws its terms and partial sums. */
export function createProgressionTool(context: CalcTabContext): CalcToolView {
  const { ctx } = context
  const state = schema.restoreIn(context.store, 'prog')
  const plane = CalcPlane({ label: 'Términos y sumas parciales', letters: ['k', ''] })
  const [fields, answer, details] = [calcFields(), h('.calc-answer'), h('.calc-details')]
  const kinds = tgSelect('tipo', KINDS, state.kind, (kind) => choose(kind, state.mode))
  const modes = unsaid(tgSelect('datos', MODES, state.mode, (mode) => choose(state.kind, mode)))
  kinds.querySelector('select')!.ariaLabel = 'Tipo de progresión'
  modes.querySelector('select')!.ariaLabel = 'Datos conocidos'

  const fieldsOf = (mode: Mode) =>
    Object.entries(CAPTIONS[mode]).map(([key, caption]) => {
      // The field is bound to this very object and `run` reads the texts from it again, so the
      // objects in `state.vals` must not be replaced by copies.
      const texts = state.vals[mode] as Record<string, string>
      return [key, calcTextField(context, texts, key, caption, 'xs', run)] as const
    })
  const given = { know: fieldsOf('know'), two: fieldsOf('two'), interp: fieldsOf('interp') }
  // Both `d` and `r` have a field in `know`, and the one that the kind doesn't use is left out
  // here, its text being kept. That leaves a₁, step, n, aₙ and Sₙ, five as in the examples; the
  // other modes have no such key and show all their fields.
  const shownIn = (kind: Kind, mode: Mode) =>
    given[mode].flatMap(([key, field]) => (key === OTHER_STEPS[kind] ? [] : field))
  onlyLatest(3, kinds, modes, ...given.know.map(([, field]) => field))

  function choose(kind: Kind, mode: Mode) {
    // The state changes first because `run` reads kind and mode from it. The selects are set as
    // well, since an example or the first call comes here without them.
    Object.assign(state, { kind, mode })
    kinds.set(kind)
    modes.set(mode)
    context.persist()
    tgFill(fields, shownIn(kind, mode))
    run()
  }

  function run() {
    const { settled, notes } = readTexts(state.vals[state.mode], apartIn(state))
    const remarks = notes.map(tgNote)
    try {
      const found = solveFor({ ...state, vals: { ...state.vals, [state.mode]: settled } })
      // The count is capped only for the list: a₁ = 1, d = 1, n = 1000 still reports S₁₀₀₀ =
      // 500500 but lists 200 rows.
      const rows = progressionTerms(state.kind, found.a1, found.step, Math.min(found.count, MOST_TERMS))
      const formulas = [generalTerm(state.kind, found), ...found.lines]
      const shown = formulas.map((latex) => h('.math', {}, tgLatex(ctx, `\\displaystyle ${latex}`)))
      const note = found.note ? [{ title: 'Nota', latex: wordsLatex(found.note) }] : []
      const other = found.note && h('p.warning', {}, found.note)
      tgFill(
        answer,
        h('.result', {}, shown, h('p', {}, behaviourOf(state.kind, found))),
        other,
        remarks,
        found.remark?.map(tgNote),
      )
      tgFill(details, tgSection('Pasos', tgSteps(ctx, [...found.steps, ...note])), termsTable(rows))
      showDots(plane, rows)
    } catch (error) {
      // The old steps, table and dots are removed, or they would stand beside an error they don't
      // belong to.
      tgFill(answer, tgError((error as Error).message), remarks)
      tgFill(details)
      plane.setExtra(null)
    }
  }

  const form = [
    calcFields(kinds, modes),
    tgNote('Deja vacíos los datos que no conoces. Admite fracciones (1/2) y expresiones (sqrt(2)).'),
    fields,
    tgRow(tgButton('Resolver', run, { primary: true, title: 'Resolver (Enter)' })),
    calcExamples(context, EXAMPLES, ({ kind, mode, texts }) => {
      // The fields are those of the example's own kind and mode, not of the current ones, so they
      // are filled before `choose` shows them and solves.
      for (const [at, field] of shownIn(kind, mode).entries()) field.set(texts[at]!)
      choose(kind, mode)
    }),
  ]
  // The first call fills the fields and solves the restored data. It has to follow the constants
  // above, which `choose` and `run` use.
  choose(state.kind, state.mode)
  const legend = ['aₖ', 'Sₖ'].map((name, at) =>
    h('span', {}, h('i', { style: `background: var(--plot-${at + 1})` }), name),
  )
  const figure = [plane.el, h('.legend', { 'aria-hidden': 'true' }, legend)]
  return { el: formAndFigure({ form, answer, figure, isResult: true, details }), run, planes: [plane] }
}

interface Solution extends Progression {
  /** How many terms to list, and what is to be said of that. */
  count: number
  remark?: string[]
  /** Further results. */
  lines: string[]
}

function solveFor({ kind, mode, vals }: State): Solution {
  if (mode === 'two') {
    const { p, u, q, v, n } = vals.two
    const found = progressionFromTwoTerms(kind, known(p), known(u), known(q), known(v))
    return { ...found, ...readCount('términos', n, 10, 2, MOST_TERMS), lines: [] }
  }
  if (mode === 'interp') {
    const { A, B, k } = vals.interp
    // Rounding comes before the check for a whole number in `interpolateMeans`: 2.6 means count as
    // 3, while 0.4 becomes 0 and is refused there.
    const found = interpolateMeans(kind, known(A), known(B), Math.round(known(k)))
    return { ...found, count: found.terms.length, lines: [] }
  }
  const found = solveKnown(kind, vals.know)
  const { n, an, Sn, Sinf } = found
  const lines = [`{a_{${n}} = ${numberLatex(an)}},\\quad\\allowbreak {S_{${n}} = ${numberLatex(Sn)}}`]
  return { ...found, count: n, lines: Sinf === null ? lines : [...lines, `S_\\infty = ${numberLatex(Sinf)}`] }
}

/** A first term and a step are a whole progression: its first terms are listed. */
function solveKnown(kind: Kind, { d, r, ...texts }: State['vals']['know']) {
  // Blank texts become undefined, which is how the solvers tell what is missing; only the `d` or
  // `r` of the kind is read, under the common name `step`.
  const given = Object.fromEntries(
    Object.entries({ ...texts, step: kind === 'arit' ? d : r }).map(([name, text]) => [
      name,
      datum(name === 'n' ? wholeNumeral(text) : text),
    ]),
  )
  const { a1, step, ...others } = given
  const isWhole = a1 !== undefined && step !== undefined
  // n = 10 is added only when n, aₙ and Sₙ are all blank: a₁ = 3, d = 2 then gives a₁₀ = 21 and
  // S₁₀ = 120.
  const data =
    isWhole && Object.values(others).every((one) => one === undefined) ? { a1, step, n: 10 } : given
  return kind === 'arit'
    ? { ...solveArithmeticProgression(data), Sinf: null }
    : solveGeometricProgression(data)
}

/** A sentence as a formula, with what it says in brackets on a line of its own. */
const wordsLatex = (text: string) =>
  `\\begin{aligned}&\\text{${text.replaceAll('−', '$$-$$').replace(' (', '}\\\\ &\\text{(')}}\\end{aligned}`

/**
 * Blank means not given and yields undefined; a text that can't be read as a number is an error
 * rather than a missing datum.
 */
function datum(text: string): number | undefined {
  if (!text.trim()) return undefined
  const value = readNumber(text)
  if (value === null) throw new Error(`Dato no numérico: ${text}`)
  return value
}

function known(text: string): number {
  const value = datum(text)
  if (value === undefined) throw new Error('Aquí hacen falta todos los datos.')
  return value
}

function generalTerm(kind: Kind, { a1, step }: Progression): string {
  if (kind === 'geom') return `a_n = ${numberLatex(a1)}\\cdot ${operand(step)}^{\\,n-1}`
  return `a_n = ${numberLatex(a1)} ${step < 0 ? '-' : '+'} ${numberLatex(Math.abs(step))}(n-1)`
}

function behaviourOf(kind: Kind, { a1, step }: Progression): string {
  // In a geometric progression a₂ − a₁ = a₁(r − 1), so the sign of a₁ turns the trend: −8, −4, −2
  // has r = 1/2 and rise 0.5, hence it grows. For r < 0 the trend is not used, as the terms
  // alternate.
  const rise = kind === 'arit' ? step : Math.sign(a1) * (step - 1)
  const trend = rise === 0 ? 'constante' : rise > 0 ? 'creciente' : 'decreciente'
  const name = kind === 'arit' ? 'Progresión aritmética' : 'Progresión geométrica'
  // Zero terms are constant and get no verdict on the series, whose rule by |r| needs a₁ ≠ 0.
  if (kind === 'arit' || a1 === 0) return `${name} ${trend}.`
  const series = Math.abs(step) < 1 ? '|r| < 1: la serie converge.' : '|r| ≥ 1: la serie diverge.'
  return `${name} ${step < 0 ? 'alternada' : trend}. ${series}`
}

function termsTable(rows: ReturnType<typeof progressionTerms>): HTMLElement {
  // The first 25 terms and the last one: 200 rows give 26 lines, and with up to 25 rows none is
  // repeated.
  const listed = rows.filter(({ k }) => k <= 25 || k === rows.length)
  const cells = listed.map(({ k, a, S }) => [String(k), formatCalcNumber(a, 10), formatCalcNumber(S, 10)])
  return calcTable(['k', 'aₖ', 'Sₖ'], cells, 'Tabla de términos y sumas parciales')
}
