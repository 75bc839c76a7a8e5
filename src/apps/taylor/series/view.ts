/*
 * Studies one series Σ aₙ: it reads the general term, runs the convergence tests on it, and draws
 * and tabulates its terms and partial sums. The term, first index or drawing mode passes through
 * change into study, which reads the formula afresh and fills the verdict and the cards; a new
 * count of terms goes through setCount and redraws the sums alone. The closure variable series
 * links the steps: study sets it, and showSums and askSum read it. Exact answers arrive later, in
 * two panels that the engine fills.
 */
import { type Formula, readFormula } from '../../../engines/numeric/formula.ts'
import { readWhole } from '../../../engines/typed/numbers.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { shortcuts } from '../../../kit/frames/d-pad.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { nxTable } from '../../../kit/frames/numeric/numeric-parts.ts'
import {
  createCasPanel,
  formAndFigure,
  runCas,
  type TgApi,
  tgButton,
  tgError,
  tgExampleList,
  tgFill,
  tgLatex,
  tgNote,
  tgNumerals,
  tgRow,
  tgSection,
  tgSegmented,
  tgSlider,
  tgSteps,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { choicesMenu } from '../../../kit/menu.ts'
import { drawPoints, drawPolyline, finiteRange } from '../../../kit/plot/painters/data.ts'
import { nameCurve } from '../../../kit/plot/painters/notes.ts'
import { createPlotBox } from '../../../kit/plot/plot-box.ts'
import type { PlotCanvas } from '../../../kit/plot/plot-canvas.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { enterField } from '../../../shell/writing/field.ts'
import { firstUndefined, type PartialSums, partialSums, sequenceSummary } from '../convergence/sums.ts'
import { compileTerm, type Term } from '../convergence/term.ts'
import { convergenceTests } from '../convergence/tests.ts'
import { writeSeriesValue } from '../numbers.ts'
import { FARTHEST_START, MOST_TERMS, type TaylorAppState } from '../state.ts'
import { testCard, verdictLine } from './cards.ts'
import { SERIES_EXAMPLES } from './examples.ts'

const MODES = optionsOf({ serie: 'Serie', sucesion: 'Sucesión' })

/** The Series tab: the terms and partial sums of Σ aₙ, what each convergence test says, and the exact sum. */
export function createSeriesView({ ctx, state: { s }, persist, cas }: TgApi<TaylorAppState>) {
  // Null while the text can't be read, has an undefined term or contains x. The chart is then
  // empty and the details are hidden, so study must settle this before it calls askSum or
  // showSums.
  let series: { formula: Formula; term: Term } | null = null

  const chart = createPlotBox('Términos y sumas parciales')
  const [verdict, sum, cards, table] = [h('.tay-part'), h('.tay-formula'), h('.tay-tests'), h('div')]
  const [exact, interval] = [createCasPanel(), createCasPanel()]
  // An empty text gives false and changes nothing, so the last term stays in the state.
  const termField = tgTextField('aₙ =', s.expr, (expr) => expr !== '' && change({ expr }), {
    wide: true,
    title: 'Término general aₙ',
  })
  const startField = tgTextField('primer n =', s.n0, typeStart, {
    title: 'Primer índice n₀',
    placeholder: '1',
    w: '5.5em',
  })
  const examples = tgExampleList(choicesMenu('Ejemplos', SERIES_EXAMPLES, load))
  const modes = unsaid(tgSegmented('Qué se dibuja', MODES, s.mode, (mode) => change({ mode })))
  const countSlider = tgSlider('Términos', s.count, 2, MOST_TERMS, 1, setCount)
  // The press is remembered in s.cas, so from then on study asks for the exact sum by itself each
  // time the series changes.
  const exactButton = tgButton('Suma exacta (CAS)', () => {
    s.cas = true
    persist()
    askSum()
  })
  const details = h(
    '.tay-panel',
    {},
    countSlider,
    sum,
    tgRow(exactButton),
    exact.el,
    tgSection(
      'Criterios de convergencia',
      tgNote('Se aplican con números, a términos muy lejanos: orientan, no demuestran.'),
      cards,
    ),
    tgSection('Términos y sumas parciales', table),
  )

  // Stores the fields before studying, because study reads its input from s and takes no
  // arguments.
  function change(fields: Partial<typeof s>) {
    Object.assign(s, fields)
    persist()
    study()
  }

  // A blank text counts as 1, the same value that the placeholder shows. A text that is no whole
  // number within ±FARTHEST_START leaves the state alone and returns false after the message.
  function typeStart(text: string) {
    const n0 = readWhole(text || '1')
    if (n0 !== null && Number.isInteger(n0) && Math.abs(n0) <= FARTHEST_START) return change({ n0 })
    ctx.toast(`n₀ debe ser un entero entre −${FARTHEST_START} y ${FARTHEST_START}.`, 'error')
    return false
  }

  // Both fields are written first and one change carries both values, so the new term is not
  // studied with the old first index.
  function load({ expr, n0 }: { expr: string; n0: number }) {
    termField.set(expr)
    startField.set(String(n0))
    change({ expr, n0 })
  }

  // The arrow keys pass the count plus or minus one without looking at the limits, so the clamp is
  // here: 1001 becomes 1000 and 1 becomes 2. The slider is set again to follow the keys. The
  // convergence tests don't use the count, so they are not run again.
  function setCount(count: number) {
    s.count = Math.max(2, Math.min(MOST_TERMS, count))
    countSlider.set(s.count)
    persist()
    showSums()
  }

  function study() {
    // Cleared before anything can throw, so a failed reading leaves no earlier series behind for
    // the chart or the exact sum.
    series = null
    for (const panel of [exact, interval]) panel.show()
    try {
      const { formula, term } = readSeries(s.expr, s.n0)
      // With x in the term there is no single sum to study: series stays null, and the verdict
      // holds the panel for the interval of convergence instead.
      if (formula.uses.includes('x')) {
        tgFill(verdict, interval.el, tgNumerals(s.expr))
        askInterval(formula)
      } else {
        // Set ahead of askSum, whose request takes the formula from here.
        series = { formula, term }
        const results = convergenceTests(term, s.n0)
        tgFill(
          verdict,
          s.mode === 'serie' ? verdictLine(results) : sequenceLine(term, s.n0),
          tgNumerals(s.expr),
        )
        tgFill(cards, results.map(testCard))
        if (s.cas) askSum()
      }
    } catch (error) {
      // The errors thrown by readSeries end here as text in the verdict, tied to the field of the
      // term.
      tgFill(verdict, tgError((error as Error).message, termField))
    }
    details.hidden = !series
    showSums()
  }

  function showSums() {
    // Draws nothing, which wipes the curves of an earlier series.
    if (!series) return chart.plot.draw(() => {})
    const sums = partialSums(series.term, s.n0, s.count)
    const last = sums.n.at(-1)
    drawSums(chart.plot, sums, s.mode === 'serie')
    const total = writeSeriesValue(sums.S.at(-1)!).latex
    tgFill(sum, tgLatex(ctx, `S_{${last}} = \\sum_{n=${s.n0}}^{${last}} a_n \\approx ${total}`))
    const written = (value: number) => writeSeriesValue(value).text
    const rows = sums.n.map((n, i) => [n, written(sums.a[i]!), written(sums.S[i]!)])
    tgFill(table, nxTable(['n', 'aₙ', 'Sₙ'], rows, { maxRows: 16 }))
  }

  function askSum() {
    const request = {
      op: 'summation',
      expr: series?.formula.casText,
      var: 'n',
      lower: String(s.n0),
      upper: 'oo',
    }
    // A failed answer is handed back as it is; the lines for display are built from a good one.
    exact.run(cas, async (engine) => {
      const answer = await runCas(engine, request, 20_000)
      if (!answer.ok) return answer
      const { inputLatex, latex, numeric, text, warnings, steps } = answer
      // A sum that diverges, or one whose LaTeX opens with ≈, is no equality: it gets a space in
      // place of the equals sign and no decimal line. For an equality the decimal appears when it
      // differs from the text, so a sum of 2 is not written twice.
      const isEquality = text !== 'diverge' && !latex.startsWith('\\approx')
      return [
        tgLatex(ctx, `${inputLatex} ${isEquality ? '=' : '\\ '} ${latex}`, true),
        isEquality && numeric && numeric !== text && h('p.decimal', {}, numeric),
        ...warnings.map(tgNote),
        tgSteps(ctx, steps),
      ]
    })
  }

  /** Of a series in powers of x there are no terms to list before x has a value. */
  function askInterval({ casText: expr }: Formula) {
    interval.run(
      cas,
      async (engine) => {
        // The formula comes as an argument because series is null for this kind of input.
        const answer = await runCas(engine, { op: 'power_series', expr, lower: String(s.n0) }, 20_000)
        if (!answer.ok) return answer
        const { latex, warnings, steps } = answer
        return [
          h('p.verdict', {}, 'Serie de potencias. Converge si ', tgLatex(ctx, latex)),
          ...warnings.map(tgNote),
          tgSteps(ctx, steps),
        ]
      },
      'Buscando el intervalo de convergencia…',
    )
  }

  const focusInput = () => enterField(termField.control as HTMLInputElement)

  // Both go through setCount, which keeps the limits.
  const [more, fewer] = [() => setCount(s.count + 1), () => setCount(s.count - 1)]
  return {
    el: formAndFigure({
      form: [h('.tay-inputs', {}, termField, startField), tgRow(examples, modes)],
      answer: verdict,
      figure: chart.el,
      details,
    }),
    render: study,
    // The fields compute when they change; with this, Enter brings the verdict into view.
    compute() {},
    handleKey: shortcuts(chart.el, { up: more, right: more, down: fewer, left: fewer, enter: focusInput }),
    // Clears both panels when the tab is left; study fills them again on the next render.
    onHide() {
      for (const panel of [exact, interval]) panel.show()
    },
    load,
    focusInput,
  }
}

/** A series in powers of x has the terms that it has at x = ½. */
function readSeries(text: string, n0: number) {
  // The formula is returned with x still in it, for the interval question, while the term has to
  // be a function of n alone. Thus x^n/n is compiled as 0.5^n/n.
  const formula = readFormula(text, ['n', 'x'])
  if (!formula.ok) throw new Error(formula.error)
  const somewhere = readFormula(formula.graphTextWith({ x: 0.5 }), ['n'])
  const term = compileTerm((formula.uses.includes('x') && somewhere.ok ? somewhere : formula).tree)
  // A gap in the terms is refused here, before the tests and sums run over them. The message names
  // the first n that fails, so that the user can move the start past it.
  const missing = firstUndefined(term, n0)
  if (missing !== null)
    throw new Error(`aₙ = ${text} no está definido en n = ${missing}: cambia aₙ o el primer índice.`)
  return { formula, term }
}

/**
 * Describes the terms themselves, for the mode that doesn't add them up. Equal extremes mean a
 * constant sequence, whatever the summary says of its direction. Two neighbours far out are shown
 * because one value would hide an alternation: (−1)^n gives 1 at 10⁶ and −1 right after it.
 */
function sequenceLine(term: Term, n0: number): HTMLElement {
  const { monotone, min, max } = sequenceSummary(term, n0)
  const [least, most, far, next] = [min, max, term(1e6).value, term(1e6 + 1).value].map(
    (v) => writeSeriesValue(v).text,
  )
  return h(
    'p.verdict',
    {},
    h('b', {}, `Sucesión ${min === max ? 'constante' : monotone}`),
    ` en sus 1000 primeros términos, que van de ${least} a ${most}. Más lejos: a(10⁶) ≈ ${far}, a(10⁶ + 1) ≈ ${next}.`,
  )
}

function drawSums(plot: PlotCanvas, { n, a, S }: PartialSums, withSums: boolean) {
  // Zero is put in so that the axis stays in view, and the sums count only when they are drawn;
  // otherwise they would flatten the terms.
  const [lo, hi] = finiteRange([0, ...a, ...(withSums ? S : [])])
  // Leaves one index free on the left and a tenth of the height on top: a range from 0 to 1.6 is
  // fitted up to 1.76.
  plot.fit(n[0]! - 1, n.at(-1)!, lo, hi + 0.1 * (hi - lo), 0.08)
  plot.draw(
    (ctx, vp, colors) => {
      const [termColor, sumColor] = colors.series as [string, string]
      // Beyond 100 points the dots shrink so that they don't run together.
      const radius = n.length > 100 ? 1.3 : 2.8
      drawPoints(ctx, vp, n, a, termColor, radius)
      if (withSums) {
        drawPolyline(ctx, vp, n, S, sumColor, 1.2)
        drawPoints(ctx, vp, n, S, sumColor, radius)
      }
      // Turns a list into a function of x by taking the nearest index. With n starting at 1, x =
      // 3.4 reads values[2], the term for n = 3. Outside the list the answer is NaN, so there is
      // no curve to name there.
      const name = (text: string, values: ArrayLike<number>, color: string) =>
        nameCurve(ctx, vp, (x) => values[Math.round(x) - n[0]!] ?? Number.NaN, text, color)
      name('aₙ', a, termColor)
      if (withSums) name('Sₙ', S, sumColor)
    },
    { letters: ['n', ''] },
  )
}
