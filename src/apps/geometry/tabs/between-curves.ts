/*
 * Measures the region between two curves f and g: its area, the arc length of f, the surface that
 * f sweeps, the centroid and the volume by Pappus. A computation reads the form into a region and
 * an axis, measures them numerically and keeps the outcome in `drawn`, which the plane paints. The
 * numeric area and arc then go to the two symbolic searches as the values expected of an exact
 * form. Those searches run after the numeric part, so the table does not wait for them.
 */
import type { LineABC } from '../../../domain/geometry/lines.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import type { Integral } from '../../../engines/numeric/analysis/integral.ts'
import { findLandmarks } from '../../../engines/numeric/analysis/landmarks.ts'
import { exactOrDecimalLatex } from '../../../engines/numeric/format.ts'
import { isShownWhole, valueText } from '../../../engines/text/write-number.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import type { Output, Typesetter } from '../../../kit/frames/output.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  createCasPanel,
  type GetCas,
  type TgTab,
  tgCheckbox,
  tgLatex,
  tgNote,
  tgRow,
  tgSection,
  tgTable,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { boundsAround } from '../../../kit/plot/painters/conic.ts'
import { drawCurve } from '../../../kit/plot/painters/curve.ts'
import { drawLineABC } from '../../../kit/plot/painters/line.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { createToolPlane, drawDot, drawNamedDot, drawPath } from '../../../kit/plot/tool-plane.ts'
import { tex } from '../formulas.ts'
import { demand } from '../measures.ts'
import {
  areaPieces,
  ask,
  type ExactRegion,
  integratePiecesExact,
  limitText,
  NoExactForm,
} from '../regions/exact.ts'
import { alongCurve, integrateOver, pappusVolume, signedPieces } from '../regions/measures.ts'
import { endsOf, regionBetween, withMeetingEnds } from '../regions/region.ts'
import { outlineOf } from '../regions/revolution.ts'
import {
  exactLines,
  integralText,
  readConstant,
  readCurves,
  seekExact,
  spanText,
  writeIntegral,
} from '../screen/integrals.ts'
import { formUnder, verdict } from '../screen/sheet.ts'
import type { GeometryApi, GeometryState } from '../state.ts'

type Form = GeometryState['intg']

/**
 * An example sets both limits, `auto` and the axis as well as the curves, so a limit from the
 * previous form cannot slip into it. `auto` follows from a: without one it is true, while a: '0'
 * makes it false, since the text '0' is not empty. The spread comes last so that the given fields
 * win over the defaults.
 */
const example = (fields: Partial<Form>): Partial<Form> => ({
  a: '',
  b: '',
  auto: !fields.a,
  axis: 'ex',
  ...fields,
})

const EXAMPLES = [
  ['Área entre x² y x', example({ f: 'x', g: 'x^2' })],
  ['sen x y cos x', example({ f: 'sin(x)', g: 'cos(x)', a: '0', b: '2pi' })],
  ['Parábola y recta', example({ f: 'x + 2', g: 'x^2' })],
  ['Arco de y = x^(3/2)', example({ f: 'x^(3/2)', g: '0', a: '0', b: '4' })],
  ['Pappus con eje oblicuo', example({ f: 'x', g: 'x^2', axis: 'ob', m: '1', c: '-2' })],
] as const

const FORMULAS = [
  tex`\begin{aligned}A &= \int_a^b |f-g|\,dx\\ L &= \int_a^b \sqrt{1+f'(x)^2}\,dx\\ S &= 2\pi\int_a^b \rho(x)\sqrt{1+f'(x)^2}\,dx\end{aligned}`,
  tex`\begin{aligned}\bar x &= \frac{1}{A}\int_a^b x\,|f-g|\,dx\\ \bar y &= \frac{1}{2A}\int_a^b (f+g)\,|f-g|\,dx\\ V &= 2\pi\,d\,A\end{aligned}`,
]

/** Longer lists of intersections and of pieces are cut short. */
const MOST_LISTED = 24

export function createBetweenCurvesTab(api: GeometryApi): TgTab {
  const { intg } = api.state
  const [exactArea, exactArc] = [createCasPanel(), createCasPanel()]
  // Undefined until a computation has got through its measuring; the plane then has no bounds and
  // paints nothing.
  let drawn: (Input & { line: LineABC; centroid: Point | null }) | undefined

  const sheet = createSheet(api, intg, () => {
    // The old result goes first, because reading may stop on refused input and the plane would
    // otherwise go on painting a region that the form no longer describes.
    drawn = undefined
    exactArea.show()
    exactArc.show()
    const { settled, notes } = readTogether(intg, [])
    const [input, line] = [readRegion(settled), readAxis(settled)]
    const measures = measureRegion(input, line)
    drawn = { ...input, line, centroid: measures.centroid }
    seekExact(
      api,
      exactArea,
      (cas) => findExactArea(api, cas, input, measures.area.value),
      'Área exacta con SymPy…',
    )
    // The arc is passed as a whole Integral, not as a number like the area, since `findExactArc`
    // has to see whether there is a value at all.
    seekExact(api, exactArc, (cas) => findExactArc(api, cas, input, measures.arc), 'Longitud de arco exacta…')
    return { ...describeRegion(input, measures), notes }
  })

  const plane = createToolPlane({
    label: 'Región entre curvas',
    style: intg.style,
    onStyle: api.persist,
    equal: false,
    // A coarse outline is enough to fit the view; the fill below takes 400 steps to look smooth.
    bounds: () => drawn && boundsAround(outlineOf(drawn.region, 100)),
    draw(canvas, vp, colors, { width, labels }) {
      if (!drawn) return
      const { region, F, G, crossings, line, centroid } = drawn
      drawPath(canvas, vp, outlineOf(region, 400), { close: true, fill: withAlpha(colors.accent, 0.25) })
      for (const [i, { fn }] of [F, G].entries()) drawCurve(canvas, vp, fn, colors.series[i]!, width)
      // Both curves have the same height at a crossing, so F alone places the dot.
      for (const x of crossings) drawDot(canvas, vp, [x, region.F(x)], colors.bad, 4.5)
      drawLineABC(canvas, vp, line, colors.bad, { width: 1.4, dash: [8, 4] })
      const [color, name] = [colors.series[4], labels ? 'centroide' : '']
      if (centroid) drawNamedDot(canvas, vp, colors, [name, centroid], { color, ink: color, radius: 5 })
    },
  })

  const f = sheet.field('f', 'f(x)', { w: '150px' })
  const g = saidAs(sheet.field('g', 'g(x)', { w: '130px', placeholder: '0' }), { empty: '0' })
  const auto = saidAs(
    tgCheckbox('límites = intersecciones', intg.auto, (auto) => sheet.change({ auto })),
    { name: 'límites', value: () => (intg.auto ? 'intersecciones' : '') },
  )
  /**
   * Whoever writes a limit means that one, also where it says what stood there: sen x and cos x cross again and again. Without
   * limits, the curves' intersections are meant.
   */
  function limit(key: 'a' | 'b') {
    // Separates text that was typed from a mere commit of the field, so that `auto` changes for
    // written limits alone.
    let isWritten = false
    function take(text: string) {
      intg[key] = text
      // One written limit turns the automatic ends off, and emptying both turns them on again.
      // With a = '0' and b = '' the result is false, and `endsOf` gets an undefined right end.
      if (isWritten) intg.auto = !intg.a && !intg.b
      // Cleared before the focusout that follows a change, which would otherwise take the same
      // text a second time.
      isWritten = false
      auto.set(intg.auto)
      sheet.change()
    }
    const field = tgTextField(key, intg[key], take, { w: '56px', placeholder: 'corte' })
    field.addEventListener('input', () => {
      isWritten = true
    })
    // Browsers tell of no change where the same text was written again.
    const input = field.querySelector('input')!
    // Text that differs from the stored limit reaches `take` through the field itself, so this
    // handles equal text and nothing else.
    field.addEventListener('focusout', () => isWritten && input.value.trim() === intg[key] && take(intg[key]))
    return field
  }
  const [k, m, c] = [
    sheet.field('k', 'k', { w: '50px' }),
    sheet.field('m', 'm', { w: '50px' }),
    sheet.field('c', 'c', { w: '50px' }),
  ]
  const axes = optionsOf({
    ex: 'eje x',
    ey: 'eje y',
    hk: 'horizontal (y = k)',
    vk: 'vertical (x = k)',
    ob: 'oblicuo (y = m x + c)',
  })
  // k serves the two axes whose key ends in k, m and c the oblique one. Hidden fields keep their
  // text, and `readAxis` leaves it unread.
  const axis = sheet.select('axis', 'Eje (superficie y Pappus)', axes, () => {
    k.hidden = !intg.axis.endsWith('k')
    m.hidden = c.hidden = intg.axis !== 'ob'
  })
  saidAs(axis, { name: 'Giro' })

  return sheet.tab({
    form: formUnder(
      'Cálculo › aplicaciones de la integral › área, arco y centroides',
      tgRow(f, g),
      tgRow(limit('a'), limit('b'), auto),
      tgRow(axis, k, m, c),
      tgNote(
        'Con «límites = intersecciones» se usan la primera y la última intersección de f y g, buscadas desde a − 10 hasta b + 10.',
      ),
    ),
    views: [plane],
    exact: [exactArea, exactArc],
    menu: () => [sheet.choices('Ejemplos', EXAMPLES)],
  })
}

/**
 * The distance from the curve to the axis is |A·x + B·F(x) + C| as long as (A, B) has length one,
 * which `readAxis` ensures for horizontal and vertical axes: about y = 2 it is |F(x) − 2|. An
 * oblique axis would need a division by √(m² + 1), and its surface is null instead. An oblique
 * axis with m = 0 has A = 0 and counts as horizontal, where |c − F(x)| is again the true distance.
 */
function measureRegion({ region, F }: Input, line: LineABC) {
  const radius = (x: number) => Math.abs(line.A * x + line.B * region.F(x) + line.C)
  const isOblique = line.A && line.B
  return {
    ...pappusVolume(region, line),
    arc: alongCurve(region, F),
    surface: isOblique ? null : alongCurve(region, F, radius),
  }
}

function describeRegion(
  { region, crossings, isListWhole }: Input,
  { area, centroid, crosses, V, arc, surface }: ReturnType<typeof measureRegion>,
): Output {
  const pieces = signedPieces(region)
  const height = (x: number) => Math.abs(region.F(x) - region.G(x))
  // The list is cut before the mapping, so at most 24 integrals are computed however often the
  // curves cross. A piece is laid over the region so that its own ends win, and the integrand is
  // |F − G|, so parts where g lies above f add to the area instead of cancelling it.
  const values = pieces
    .slice(0, MOST_LISTED)
    .map((piece) => integralText(integrateOver({ ...region, ...piece }, height), 6))
  const listed = crossings.slice(0, MOST_LISTED).map((x) => `x = ${exactOrDecimalLatex(x, 6).latex}`)
  return {
    answer: (ctx) =>
      tgTable(
        ['Magnitud', 'Valor'],
        [
          [`Área ${spanText(region, 'x')}`, cell(ctx, area)],
          ['Longitud de arco de f', cell(ctx, arc)],
          ['Superficie al girar f', surface ? cell(ctx, surface) : 'eje oblicuo: no se calcula'],
          ['Centroide (x̄, ȳ)', centroid ? `(${centroid.map((x) => valueText(x, 6)).join(', ')})` : '—'],
          [
            'Volumen por Pappus 2π·d·A',
            crosses ? 'no aplica: el eje corta la región' : V ? cell(ctx, V) : '—',
          ],
        ],
      ),
    // That there are no intersections is said only after a complete search; an incomplete or
    // shortened list gets the warning instead, even when it is empty.
    details: (ctx) => [
      tgSection(
        'Intersecciones de f y g',
        listed.length > 0 && tgLatex(ctx, listed.join(',\\ '), true),
        !isListWhole || crossings.length > MOST_LISTED
          ? tgNote('Las curvas pueden coincidir en más puntos que no se listan.')
          : !listed.length && tgNote('Ninguna en el intervalo.'),
      ),
      pieces.length > 1 &&
        tgNote(
          `El área se parte en ${pieces.length} tramos donde f − g cambia de signo: ${values.join(' + ')}${pieces.length > MOST_LISTED ? ' + …' : '.'}`,
        ),
      tgSection(
        'Fórmulas',
        FORMULAS.map((latex) => tgLatex(ctx, latex, true)),
      ),
    ],
  }
}

/**
 * An integral without a value is shown as plain text. Otherwise an equals sign is kept for numbers
 * that the 8 digits show whole, and the rest get an approximation sign.
 */
function cell(ctx: Typesetter, integral: Integral) {
  const { text, latex: decimal } = writeIntegral(integral, 8)
  if (integral.kind !== 'value') return text
  const { latex, exact } = exactOrDecimalLatex(integral.value, 8)
  const isWhole = isShownWhole(integral.value, 8)
  // The recognised form is added only where it is written differently from the decimal, so that a
  // plain 2 does not read as 2 = 2.
  if (exact && latex !== decimal) return tgLatex(ctx, `${latex} ${isWhole ? '=' : '\\approx'} ${decimal}`)
  return tgLatex(ctx, isWhole ? decimal : `\\approx ${decimal}`)
}

/**
 * The verdict line is reached only if the integration resolves; a rejection passes on through the
 * callback to `seekExact`.
 */
async function findExactArea(api: GeometryApi, cas: GetCas, input: ExactRegion, expected: number) {
  const result = await integratePiecesExact(cas, areaPieces(input), 'x', expected)
  return [verdict('Área exacta (SymPy)', true), ...exactLines(api, 'A', result)]
}

async function findExactArc(api: GeometryApi, cas: GetCas, input: ExactRegion, arc: Integral) {
  try {
    // Thrown inside the try so that this refusal gets the same prefix as those from the symbolic
    // steps.
    if (arc.kind !== 'value') throw new NoExactForm('Sin valor numérico no se busca la forma exacta.')
    const [lo, hi] = [limitText(input, input.region.a), limitText(input, input.region.b)]
    // The derivative comes back as text and is wrapped in parentheses before it is squared. For
    // x^(3/2) the slope is 3·√x/2 and the integrand √(1 + 9x/4); without the parentheses the power
    // would bind to the last factor alone.
    const slope = await ask(cas, { op: 'diff', expr: input.F.casText, var: 'x' })
    const result = await integratePiecesExact(
      cas,
      [{ expr: `sqrt(1 + (${slope.text})^2)`, lo, hi }],
      'x',
      arc.value,
    )
    return [
      verdict('Longitud de arco (SymPy)', true),
      tgLatex(api.ctx, `f'(x) = ${slope.latex}`, true),
      ...exactLines(api, 'L', result),
      ...result.warnings.map(tgNote),
    ]
  } catch (error) {
    // The prefix tells which of the two searches gave up. Other errors go on unchanged, so that
    // they are not mistaken for an absent exact form.
    throw error instanceof NoExactForm ? new NoExactForm(`Longitud de arco. ${error.message}`) : error
  }
}

type Input = ReturnType<typeof readRegion>

function readRegion(form: Form) {
  const { F, G } = readCurves(form, 'x')
  const refusal = 'El intervalo [a, b] no es válido.'
  const [a, b] = [form.a, form.b].map((text) => (text ? readConstant(text, refusal) : undefined))
  const [left, right] = [a?.fn(), b?.fn()]
  // With `auto` on, the written limits do not bound the region but move the window of the search:
  // none gives [−10, 10], a = 3 alone gives [−7, 13], and a = 0 with b = 5 gives [−10, 15].
  const [from, to] = form.auto
    ? [(left ?? 0) - 10, (right ?? left ?? 0) + 10]
    : endsOf(F.fn, G.fn, left, right)
  // The comparison is false for NaN as well as for equal or reversed ends, so none of these reach
  // the search.
  demand(from < to, refusal)
  // The crossings are the zeros of F − G. A stretch where the curves coincide holds endlessly many
  // common points, so a single one is enough to call the list not whole.
  const { roots, zeroSpans, complete } = findLandmarks(F.fn, from, to, { minus: G.fn })
  const found = { F, G, crossings: roots, isListWhole: complete && !zeroSpans.length }
  if (!form.auto) {
    const region = regionBetween(F.fn, G.fn, from, to)
    return { ...found, a, b, region, crossings: withMeetingEnds(region, roots) }
  }
  // One intersection encloses nothing, so two are the least: x + 2 and x² meet at −1 and 2, which
  // gives the region [−1, 2].
  demand(
    roots.length > 1,
    'No hay dos intersecciones cerca: desactiva «límites = intersecciones» y da a y b.',
  )
  // The outermost intersections are the ends, which relies on ascending roots. For x and x³ they
  // are −1 and 1, with the crossing at 0 inside. a and b are left out, because here they were
  // hints for the search and not ends of the region.
  return { ...found, region: regionBetween(F.fn, G.fn, roots[0]!, roots.at(-1)!) }
}

/**
 * The axis is written as A·x + B·y + C = 0. y = x − 2 becomes { A: 1, B: −1, C: −2 }, and y = 2
 * becomes { A: 0, B: 1, C: −2 }. An empty k, m or c counts as 0, and the coordinate axes ignore k.
 */
function readAxis({ axis, k, m, c }: Form): LineABC {
  const read = (text: string) => readConstant(text || '0', 'k, m y c deben ser números.').fn()
  if (axis === 'ob') return { A: read(m), B: -1, C: read(c) }
  const C = axis.endsWith('k') ? -read(k) : 0
  return axis === 'ex' || axis === 'hk' ? { A: 0, B: 1, C } : { A: 1, B: 0, C }
}
