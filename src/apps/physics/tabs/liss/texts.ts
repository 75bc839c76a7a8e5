/*
 * Writes the Spanish explanations of a Lissajous figure: a one-line description, the worked steps
 * in LaTeX and the notes. Each starts by classifying the ratio of the frequencies, and what can be
 * said about period, symmetry and closing depends on whether a fraction was found and how simple
 * it is. The drift of the phase comes in as a separate number, because the model holds only the
 * phase of one moment. Parts that do not apply become null or false and are filtered out at the
 * end.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import {
  classifyLissajousRatio,
  classifyOneToOne,
  findTangencies,
  isOpenLissajous,
  type LissajousModel,
  lissajousSymmetry,
} from '../../../../domain/physics/waves/lissajous.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { alignedLatex, formatFixed, formatMeasure, measureLatex } from '../../kit/format.ts'

/** `drift` is the speed of the phase in degrees a second, 0 when it stands. */
export function describeLissajous(model: LissajousModel, drift: number): string {
  const { caso, ratio, T, cerca } = classifyLissajousRatio(model.a, model.b, model.omega)
  // Stays nullish when no simple ratio is near, and the ?? in the sentences below then picks the
  // plain ending.
  const turning =
    cerca &&
    ` En la pantalla se ve la figura ${cerca.p}:${cerca.q} girar: su desfase avanza ${short(cerca.gradosPorSegundo)}°/s y vuelve a la misma forma cada ${short(cerca.Tforma)} s${drift ? `, más el desfase que deriva (${formatDecimal(drift)}°/s)` : ''}.`
  // The order of the cases matters: the later sentences need a ratio, and the one about drift is
  // meant for figures that close soon.
  if (!ratio)
    return `La razón no es una fracción de denominador hasta 100 000: la figura no se cierra (si es irracional, como √2, nunca).${turning ?? ' Con el tiempo llena el rectángulo 2A × 2B.'}`
  const lead = `ωx : ωy = ${ratio.p} : ${ratio.q}`
  if (caso === 'larga')
    return `${lead}: se cierra, pero tras T = ${short(T)} s.${turning ?? ' Antes de cerrarse va llenando el rectángulo 2A × 2B.'}`
  // The shape repeats each 360° / q of phase. For 3:2 drifting at 15°/s that is 180°, or 12 s. The
  // test on drift also keeps this from dividing by zero.
  if (drift)
    return `${lead} · con el desfase que deriva la figura no se queda cerrada: gira y vuelve a la misma forma cada ${short(360 / (ratio.q * drift))} s`
  return `${lead} · ${isOpenLissajous(model) ? 'curva abierta (ida y vuelta)' : 'figura cerrada'} · T = ${short(T)} s`
}

export function lissajousSteps(model: LissajousModel): StepRecord[] {
  const { A, B, a, b, delta, omega } = model
  const { ratio, T } = classifyLissajousRatio(a, b, omega)
  // A factor of 1 is left out, so the formula reads sen(ωt) without a leading 1.
  const factor = (value: number) => (value === 1 ? '' : `${tex(value)}\\,`)
  // The 0,5 in the last formula is written by hand and agrees with the omega of π that modelOf
  // sets; changing one requires changing the other.
  const motions = {
    title: 'Los dos MAS',
    latex: alignedLatex(
      `x &= ${factor(A)}${SEN}(${factor(a)}\\omega t + ${tex((delta * 180) / Math.PI)}^\\circ)`,
      `y &= ${factor(B)}${SEN}(${factor(b)}\\omega t)`,
      '\\omega &= 2\\pi\\cdot 0{,}5\\ \\text{rad/s}',
    ),
    why: 'x va al canal horizontal (CH1) y y al vertical (CH2); el punto (x, y) dibuja la figura.',
  }
  // Without a fraction there is no period and no count of touches to explain, so only the motions
  // are shown.
  if (!ratio) return [motions]

  const { p, q, s } = ratio
  // s is the common factor in a = p·s and b = q·s. It is a greatest common divisor only for whole
  // numbers: 4:2 gives s = 2 and T = 1 s, while 1,5:2 gives 3:4 with s = 0,5 and T = 4 s.
  const areWhole = Number.isInteger(a) && Number.isInteger(b)
  const touches = findTangencies(model)
  const steps = [
    motions,
    {
      title: 'Razón de frecuencias',
      latex: `\\frac{\\omega_x}{\\omega_y} = \\frac{a}{b} = \\frac{${tex(a, 8)}}{${tex(b, 8)}} = \\frac{${p}}{${q}}`,
      why: areWhole
        ? `Se simplifica dividiendo por mcd(a, b) = ${s}.`
        : 'Se escribe como fracción irreducible p/q.',
    },
    {
      title: 'Periodo de la figura',
      latex: `T = \\frac{2\\pi}{\\omega\\cdot ${areWhole ? '\\operatorname{mcd}(a, b)' : tex(s)}} = ${tex(T)}\\ \\text{s}`,
      why: `En ese tiempo x hace ${p} ${p === 1 ? 'oscilación' : 'oscilaciones'} e y hace ${q}: los dos vuelven a la vez a su inicio y la curva se cierra.`,
    },
    touches && {
      title: 'Leer la razón en la pantalla',
      latex: `\\frac{\\omega_x}{\\omega_y} = \\frac{n_{\\text{vertical}}}{n_{\\text{horizontal}}} = \\frac{${halvesLatex(touches.nVertical)}}{${halvesLatex(touches.nHorizontal)}} = \\frac{${p}}{${q}}`,
      why: 'x toca un borde VERTICAL (derecho o izquierdo) cada vez que llega a su máximo: tantas veces como oscila. Igual y con un borde HORIZONTAL. Ojo con la trampa: los toques con el borde horizontal, el que es paralelo al eje x, cuentan la frecuencia de y; si llamas n_x a esos toques, n_x : n_y = b : a, al revés.',
    },
    oneToOneStep(model),
  ]
  // The steps on touches and on the 1:1 case may be null; the order of the rest is the order of
  // the explanation.
  return steps.filter((step) => step !== null)
}

export function lissajousNotes(model: LissajousModel, drift: number): string[] {
  const { caso, ratio } = classifyLissajousRatio(model.a, model.b)
  const simple = caso === 'sencilla' && ratio
  // Only the note on drift uses this text, and it requires a speed above 0, so the quotient for a
  // standing phase is never shown.
  const returning = simple
    ? ` y vuelve a la misma forma cada ${formatMeasure(360 / (simple.q * drift), 's', 3)} (la forma ${simple.p}:${simple.q} se repite cada 360°/${simple.q} de desfase)`
    : ''
  const notes = [
    !ratio &&
      'Si a/b no es racional la curva no se cierra: con el tiempo llena todo el rectángulo 2A × 2B (es densa en él). Prueba con √2 : 1 y persistencia larga.',
    simple &&
      !drift &&
      isOpenLissajous(model) &&
      'Curva ABIERTA: el punto se detiene en las esquinas y vuelve por el mismo camino (es un polinomio de Chebyshev, como la parábola de 1:2). Por eso cada toque se ve una sola vez y las esquinas cuentan ½; la razón sigue siendo la misma.',
    simple && SYMMETRIES[lissajousSymmetry(simple.p, simple.q)],
    drift > 0 &&
      `Desfase que deriva: δ(t) = δ₀ + ${formatDecimal(drift)}°/s · t. Es como si ωx fuera un poco mayor que a·ω: x = A·sen((aω + Ω)t + δ₀) con Ω = ${formatMeasure((drift * Math.PI) / 180, 'rad/s', 3)}. La figura repasa todos los desfases${returning}: así se ve en un osciloscopio real cuando las frecuencias son casi, pero no exactamente, las de la razón.`,
  ]
  // Conditions that fail leave false or null in the list, so keeping the strings keeps just the
  // notes that apply.
  return notes.filter((note) => typeof note === 'string')
}

/** A count of touches: "3", "1½", "½". */
export const formatHalves = (count: number): string => `${Math.floor(count) || ''}${count % 1 ? '½' : ''}`

/** From 0.0 to 359.9. */
export const formatPhase = (degrees: number): string => formatFixed(roundPhase(degrees), 1)

/** As it is shown: to a tenth of a degree, below a whole turn. */
export const roundPhase = (degrees: number): number => (Math.round(degrees * 10) % 3600) / 10

function oneToOneStep(model: LissajousModel): StepRecord | null {
  const shape = classifyOneToOne(model)
  const title = 'Caso 1:1'
  // Other ratios have no such shape, and the caller drops the null.
  if (!shape) return null
  if (shape.tipo === 'recta')
    return {
      title,
      latex: `y = ${shape.pendiente < 0 ? '-' : ''}\\frac{B}{A}\\,x = ${tex(shape.pendiente)}\\,x`,
      why: 'Con δ = 0° o 180° las dos coordenadas son proporcionales: el punto va y viene por una recta.',
    }
  if (shape.tipo === 'circunferencia')
    return {
      title,
      latex: `x^2 + y^2 = A^2 = ${tex(model.A ** 2)}`,
      why: `Con A = B y δ = ±90° (cuadratura) sale una circunferencia, recorrida en sentido ${shape.sentido}.`,
    }
  // Eliminating t from the two motions gives this equation. At δ = ±90° the cosine is 0 and the
  // crossed term vanishes, which sets the axes of the ellipse along those of the screen.
  return {
    title,
    latex: `\\frac{x^2}{A^2} + \\frac{y^2}{B^2} - \\frac{2xy\\cos\\delta}{AB} = ${SEN}^2\\delta`,
    why: `En general, una elipse inclinada recorrida en sentido ${shape.sentido} (signo de sen δ). Con δ = ±90° y A ≠ B sus ejes son los de la pantalla.`,
  }
}

/**
 * An irreducible p/q never has both terms even, so these three cases are enough. For 2:1, half a
 * period turns y over and leaves x as it was, hence the symmetry about the horizontal axis.
 */
const SYMMETRIES = {
  central: 'Con p y q impares la figura es simétrica respecto del centro.',
  ejeX: 'Con p par y q impar la figura es simétrica respecto del eje horizontal.',
  ejeY: 'Con p impar y q par la figura es simétrica respecto del eje vertical.',
}
const SEN = '\\operatorname{sen}'
const short = (value: number) => formatDecimal(value, 4)
const tex = (value: number, digits = 4) => measureLatex(value, '', digits)
/**
 * LaTeX gets a real fraction in place of the ½ character, so 1½ becomes 1 followed by a small one
 * half.
 */
const halvesLatex = (count: number) => formatHalves(count).replace('½', '\\tfrac{1}{2}')
