/** What each section of the analysis says. */
import { readFormula } from '../../../engines/numeric/formula.ts'
import { isShownWhole } from '../../../engines/text/write-number.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { tgLatex, tgNote } from '../../../kit/frames/tool-frame.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { MACLAURIN_CATALOG } from '../approximation/maclaurin.ts'
import type { TaylorModel } from '../approximation/model.ts'
import { padeApproximant } from '../approximation/polynomial.ts'
import { degreeNeeded, MAX_DEGREE, type Remainder } from '../approximation/remainder.ts'
import { polynomialLatex, writeApprox } from '../numbers.ts'
import type { TaylorTabState } from '../state.ts'
import type { ExactForms, TaylorInfo } from './exact-forms.ts'

/**
 * The exact polynomial of the CAS is joined by an equals sign; without it, the computed
 * coefficients are shown as an approximation.
 */
export function polynomialText(
  ctx: AppContext,
  { c, a }: TaylorModel,
  { N }: TaylorTabState,
  info?: TaylorInfo,
): Children {
  return wrapping(ctx, `T_{${N}}(x) ${info ? `= ${info.poly}` : `\\approx ${polynomialLatex(c, a, N)}`}`)
}

export function generalTermText(
  ctx: AppContext,
  model: TaylorModel,
  t: TaylorTabState,
  forms: ExactForms,
): Children {
  // The catalogue goes before the CAS, and the note below names whichever of the two gave the sum.
  const entry = catalogEntry(model)
  const sum = entry?.term ?? forms.info?.sum
  if (sum) {
    // A function made of pieces gets ∼ instead of =, as its series need not equal it everywhere.
    return [
      tgLatex(ctx, `f(x) ${model.hasPieces ? '\\sim' : '='} ${sum}`, true),
      tgNote(
        entry ? 'Del catálogo de Maclaurin.' : 'Término general por series formales de potencias (SymPy).',
      ),
    ]
  }
  return tgNote(
    t.cas
      ? 'El CAS no encontró un término general cerrado (o aún calcula).'
      : 'Pulsa «Exacto (CAS)» para buscar el término general en forma cerrada.',
  )
}

export function convergenceText(ctx: AppContext, model: TaylorModel, info?: TaylorInfo): Children {
  const { a, c, R, hasPieces } = model
  const entry = catalogEntry(model)
  // R is cut to three digits before the ends are worked out, so radius and interval agree: 1.5708
  // about 0 gives 1.57 and (−1.57, 1.57). An R that is neither finite nor positive, such as NaN,
  // is reported as not estimated.
  const estimate = Number.isFinite(R)
    ? `Estimación numérica (con los ${c.length - 1} primeros coeficientes): R ≈ ${writeApprox(short(R)).text}; intervalo sombreado (${writeApprox(a - short(R)).text}, ${writeApprox(a + short(R)).text}).`
    : R > 0
      ? 'Estimación numérica: R = ∞ (la serie converge en todo ℝ).'
      : 'No se pudo estimar el radio numéricamente.'
  // A radius from the CAS takes the place of the catalogue's, while the numeric estimate is shown
  // in either case.
  return [
    ...(info?.radius
      ? exactRadius(ctx, info)
      : [entry && wrapping(ctx, `R = ${entry.R},\\quad I = ${entry.interval}`)]),
    tgNote(estimate),
    hasPieces &&
      tgNote('f está hecha de trozos: la serie solo la representa hasta el pico o el salto más cercano a a.'),
  ]
}

export function remainderText(
  ctx: AppContext,
  { N, a, interval }: TaylorTabState,
  { lagrange, error }: Remainder,
): Children {
  const next = N + 1
  const [from, to] = [Math.min(a, ...interval), Math.max(a, ...interval)]
  // ξ may lie between the centre and an interval without it.
  const reach =
    interval.includes(from) && interval.includes(to)
      ? 'I'
      : `[${writeApprox(from).latex};\\,${writeApprox(to).latex}]`
  // Sorted as a copy: the ends may stand in either order, and sorting in place would reorder the
  // state.
  const I = [...interval].sort((one, other) => one - other).map((end) => writeApprox(end).text)
  const errorText = `Error real máximo en I = [${I.join('; ')}]: ${writeApprox(error).text}`
  // Without a bound there is still a measured error, so the warning is followed by that alone.
  if (!lagrange) {
    return [
      h(
        'p.warning',
        {},
        `El teorema de Lagrange no se aplica: f no es derivable ${next} veces en todo I y hasta a.`,
      ),
      h('p', {}, errorText),
    ]
  }
  const [bound, M, d] = [lagrange.bound, lagrange.M, lagrange.dist].map((v) => writeApprox(v).latex)
  // An infinite bound gets no remark. The factor 1 + 1e-9 lets an error that equals the bound
  // except for rounding still pass as within it.
  const remark = !Number.isFinite(lagrange.bound)
    ? ''
    : error <= lagrange.bound * (1 + 1e-9)
      ? ' ≤ cota ✓'
      : ' (es el redondeo de la máquina, mayor que la cota)'
  return [
    wrapping(
      ctx,
      `R_{${N}}(x) = \\frac{f^{(${next})}(\\xi)}{${next}!}(x-a)^{${next}},\\allowbreak\\ \\ \\xi \\text{ entre } a \\text{ y } x`,
    ),
    wrapping(
      ctx,
      `|R_{${N}}(x)| \\le \\frac{M}{${next}!}\\,d^{${next}} ${isShownWhole(lagrange.bound, 6) ? '=' : '\\approx'} ${bound},`,
    ),
    wrapping(ctx, `M=\\max_{${reach}}|f^{(${next})}| \\approx ${M},\\ d=${d}`),
    h('p', {}, errorText + remark),
  ]
}

/**
 * `all` must not be empty, since its last entry tells two failures apart: if that degree has a
 * Lagrange bound, the bound exists but stays above ε; if not, it cannot be used on I.
 */
export function degreeText(all: Remainder[], { eps }: TaylorTabState) {
  const { byBound, byError } = degreeNeeded(all, eps)
  const bound =
    byBound !== null
      ? `Por la cota de Lagrange: n ≥ ${byBound}. `
      : all.at(-1)!.lagrange
        ? `La cota de Lagrange no baja de ε con n ≤ ${MAX_DEGREE}. `
        : 'La cota de Lagrange no sirve en I: no da un grado. '
  const error =
    byError === null
      ? `El error real no baja de ε con n ≤ ${MAX_DEGREE} (¿I sale del intervalo de convergencia?).`
      : `Por el error real: n ≥ ${byError}.`
  return h('p', {}, bound + error)
}

export function padeText(
  ctx: AppContext,
  { c, a }: TaylorModel,
  { pade: { on, L, M } }: TaylorTabState,
): Children {
  if (!on) return tgNote('Activa la casilla para superponer el aproximante racional.')
  const pade = padeApproximant(c, L, M)
  if (!pade) return tgNote('No se pudo construir el aproximante (sistema singular).')
  const quotient = `\\frac{${polynomialLatex(pade.p, a)}}{${polynomialLatex(pade.q, a)}}`
  // A decimal point anywhere in the quotient is taken as a sign of rounded coefficients and turns
  // = into ≈.
  return [
    tgLatex(ctx, `R_{[${L}/${M}]}(x) ${quotient.includes('.') ? '\\approx' : '='} ${quotient}`, true),
    tgNote('Coincide con la serie hasta el grado L+M y suele aproximar mejor cerca de los polos.'),
  ]
}

function exactRadius(ctx: AppContext, { radius, radiusMethod = '', ends }: TaylorInfo) {
  // The method may carry a formula after a colon and a space. The part before it is plain text,
  // the part after it is set as LaTeX; with no such separator `detail` is undefined and is left
  // out.
  const [method = '', detail] = radiusMethod.split(': ')
  // Null is an answer of its own: the end was examined but not decided.
  const word = (conv: boolean | null) =>
    conv === true ? 'converge' : conv === false ? 'diverge' : 'no decidido'
  // Each verdict is a group in braces, with the permitted line break between groups. Without
  // `ends` the result is undefined and the paragraph is dropped.
  const verdicts = ends
    ?.map(({ x, conv }) => `{x=${x}:\\ \\text{${word(conv)}}}`)
    .join('\\qquad\\allowbreak ')
  return [
    wrapping(ctx, `R = ${radius}`),
    h(
      'p.note',
      {},
      `Exacto (CAS), ${method.replace('\\mathbb{C}', 'ℂ')}`,
      detail && [': ', tgLatex(ctx, detail)],
    ),
    verdicts && h('p', {}, 'Extremos (Raabe/Gauss): ', tgLatex(ctx, verdicts)),
  ]
}

/** In the size of a displayed formula, but going on to the next line after a + or an =. */
const wrapping = (ctx: AppContext, latex: string) =>
  h('.tay-formula', {}, tgLatex(ctx, `\\displaystyle ${latex}`))

/** The digits that an estimate deserves. */
const short = (estimate: number) => Number(estimate.toPrecision(3))

/** However it was typed: sen x is sin(x). */
const catalogEntry = ({ a, formula }: TaylorModel) =>
  a === 0 ? MACLAURIN_CATALOG.find(({ expr }) => casTextOf(expr) === formula.casText) : undefined

/**
 * Puts a catalogue entry in the form in which the model keeps its formula, so that the two can be
 * compared as strings.
 */
function casTextOf(expr: string) {
  const formula = readFormula(expr)
  return formula.ok ? formula.casText : ''
}
