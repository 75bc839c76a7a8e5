/*
 * Reads a sequence as a formula in n or as a recurrence with given terms, computes its terms and
 * has the engine examine it. `choose` stores the mode, swaps fields and examples and calls `run`;
 * `run` gets rows and request from `readSequence`, shows table and dots at once and then starts
 * the engine. The engine's answer comes back through `output`, whose callback draws the limit with
 * the function that the latest drawing left in `showLimit`. Errors in reading clear table and
 * dots.
 */
import { readTogether } from '../../../../engines/tree/one-writer.ts'
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { formAndFigure, tgButton, tgFill, tgRow, tgSelect } from '../../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { CalcPlane } from '../../plane/plane.ts'
import { calcExamples, calcFields, calcTable, calcTextField, fillWith } from '../../tools/controls.ts'
import { formatCalcNumber } from '../../tools/numbers.ts'
import { createCalcOutput } from '../../tools/output.ts'
import { compileCalcFunction, engineNumber, readCount } from '../../tools/reading.ts'
import { runCalcLab } from '../../tools/requests.ts'
import type { CalcTabContext, CalcToolView } from '../../tools/tool.ts'
import { showDots } from './dots.ts'
import { iterateRecurrence, MOST_STEPS, readRecurrence, splitTerms, termsAsCalls } from './recurrence.ts'

const schema = saved.record({
  mode: saved.choice(['explicit', 'rec']),
  expr: '(2n+1)/n',
  rec: 'a(n) = a(n-1) + a(n-2)',
  ics: 'a(1)=1, a(2)=1',
  N: '20',
})
type State = saved.StateOf<typeof schema>
type Row = { k: number; a: number }

const MODES = optionsOf({ explicit: 'Explícita aₙ = f(n)', rec: 'Recurrente (Fibonacci…)' })

const EXPLICIT_EXAMPLES = [
  { label: '3n − 1', expr: '3n-1' },
  { label: '1/n', expr: '1/n' },
  { label: '(2n+1)/n', expr: '(2n+1)/n' },
  { label: '(−1)ⁿ', expr: '(-1)^n' },
  { label: '(−1)ⁿ/n', expr: '(-1)^n/n' },
  { label: '2·0,8ⁿ⁻¹', expr: '2*0.8^(n-1)' },
  { label: '√n', expr: 'sqrt(n)' },
  { label: 'sen(n)/n', expr: 'sin(n)/n' },
  { label: '(1+1/n)ⁿ', expr: '(1+1/n)^n' },
  { label: 'ⁿ√n', expr: 'n^(1/n)' },
]

const RECURRENT_EXAMPLES = [
  { label: 'Fibonacci', rec: 'a(n) = a(n-1) + a(n-2)', ics: 'a(1)=1, a(2)=1' },
  { label: 'Lucas', rec: 'a(n) = a(n-1) + a(n-2)', ics: 'a(1)=1, a(2)=3' },
  { label: 'aₙ = 2aₙ₋₁ + 1', rec: 'a(n) = 2a(n-1) + 1', ics: 'a(1)=1' },
  { label: 'aₙ = aₙ₋₁/2 + 3', rec: 'a(n) = a(n-1)/2 + 3', ics: 'a(1)=0' },
  { label: 'Tribonacci', rec: 'a(n) = a(n-1) + a(n-2) + a(n-3)', ics: 'a(1)=1, a(2)=1, a(3)=2' },
]

/** The first terms of a sequence, listed and drawn at once, and what the engine finds out about it. */
export function createSequenceTool(context: CalcTabContext): CalcToolView {
  const state = schema.restoreIn(context.store, 'seq')
  const plane = CalcPlane({ label: 'Términos de la sucesión', letters: ['n', 'aₙ'] })
  const [fields, examples, terms] = [calcFields(), h('div'), h('.calc-details')]
  const expr = calcTextField(context, state, 'expr', 'aₙ =', 'f', run)
  const rec = calcTextField(context, state, 'rec', 'recurrencia', 'f', run)
  const ics = calcTextField(context, state, 'ics', 'iniciales', 'f', run)
  // The table shows how many there are.
  const count = unsaid(calcTextField(context, state, 'N', 'términos', 'xs', run))
  const modes = unsaid(tgSelect('tipo', MODES, state.mode, choose))
  modes.querySelector('select')!.ariaLabel = 'Tipo de sucesión'
  let showLimit: ((limit: number) => void) | undefined
  const output = createCalcOutput(context.ctx, {
    // Only the result of an explicit sequence is read as a limit; `showLimit` is empty until a
    // first `run` has drawn dots.
    onResult: (result) => state.mode === 'explicit' && showLimit?.(engineNumber(result?.text)),
  })

  function choose(mode: State['mode']) {
    // Set before the call of `run` below, which reads the mode from `state`.
    state.mode = mode
    context.persist()
    tgFill(fields, mode === 'explicit' ? expr : [rec, ics], count)
    tgFill(
      examples,
      mode === 'explicit'
        ? calcExamples(context, EXPLICIT_EXAMPLES, fillWith({ expr }, run))
        : calcExamples(context, RECURRENT_EXAMPLES, fillWith({ rec, ics }, run)),
    )
    run()
  }

  function run() {
    const { mode, expr, rec, ics } = state
    const { count, remark } = readCount('términos', state.N, 20, 2, MOST_STEPS)
    // Only the texts of the current mode are read. `splitTerms` parts the given terms, so that the
    // comma in a(1)=1,5 is not taken for a separator.
    const { settled, notes } = readTogether(
      mode === 'explicit' ? { expr } : { rec, ics },
      [schema.defaults()],
      { ics: splitTerms },
    )
    try {
      const { rows, request } = readSequence({ ...state, ...settled }, count)
      tgFill(terms, termsTable(rows), state.mode === 'rec' && lastRatio(rows))
      // `showLimit` is set before the engine starts, so that the limit lands on the dots of these
      // rows.
      showLimit = showDots(plane, rows)
      output.run(context.getCas, (cas) => runCalcLab(cas, request), [...notes, ...remark])
    } catch (error) {
      tgFill(terms)
      plane.setExtra(null)
      output.fail((error as Error).message, undefined, notes)
    }
  }

  const button = tgButton('Calcular', run, { primary: true, title: 'Calcular (Enter)' })
  const el = formAndFigure({
    form: [modes, fields, tgRow(button), examples],
    answer: output.answer,
    figure: plane.el,
    isResult: true,
    details: h('.calc-details', {}, terms, output.details),
  })
  // Fills the fields for the first time and computes the restored sequence; the constants used by
  // `choose` and `run` must exist by now.
  choose(state.mode)
  return { el, run, planes: [plane] }
}

function readSequence({ mode, expr, rec, ics }: State, length: number) {
  if (mode === 'rec') {
    const recurrence = readRecurrence(rec, ics)
    // `length` is the last index here, not the number of rows: from a(0) to 20 there are 21.
    return {
      rows: iterateRecurrence(recurrence, length),
      request: { sub: 'recurrence', ...recurrence.request },
    }
  }
  // `termsAsCalls` writes a_{n-1} as a(n-1), so a recurrence typed as a formula is recognised in
  // either form and gets a hint before it is compiled.
  if (/a\(n[-+]/.test(termsAsCalls(expr).replaceAll(' ', '')))
    throw new Error('Es una recurrencia: escríbela con el tipo «Recurrente».')
  const { fn, casText } = compileCalcFunction(expr, ['n'])
  const rows = Array.from({ length }, (_, i) => ({ k: i + 1, a: fn(i + 1) }))
  return { rows, request: { sub: 'sequence', expr: casText } }
}

function termsTable(rows: Row[]): HTMLElement {
  const lines = rows.slice(0, 30).map(({ k, a }, i) => {
    const ratio = a === 0 ? Number.NaN : (rows[i + 1]?.a ?? Number.NaN) / a
    return [String(k), formatCalcNumber(a, 12), formatCalcNumber(ratio, 10)]
  })
  return calcTable(['n', 'aₙ', 'aₙ₊₁ / aₙ'], lines, 'Términos de la sucesión')
}

function lastRatio(rows: Row[]): HTMLElement | false {
  const ratio = rows.length > 2 ? rows.at(-1)!.a / rows.at(-2)!.a : Number.NaN
  // Twenty Fibonacci terms end in 6765/4181 ≈ 1.61803396, within 1e-6 of φ. A division by 0 is not
  // finite, and then no sentence is shown.
  const end = Math.abs(ratio - (1 + Math.sqrt(5)) / 2) < 1e-6 ? ' ≈ φ (número áureo).' : '.'
  return (
    Number.isFinite(ratio) && h('p', {}, `Último cociente aₙ₊₁/aₙ ≈ ${formatCalcNumber(ratio, 12)}${end}`)
  )
}
