/*
 * Turns the state and the geometry of the tank into words, numbers and formulas: the probe's
 * reading, the summary cards, the note under the view, the worked steps and the table of fringes.
 * The physics comes from the interference module, and here it is rounded, signed and phrased. Two
 * conditions run through it all: a lead between the sources makes signs and the phase term
 * visible, and lack of coherence takes away whatever speaks of stable fringes.
 */
import {
  countInterferenceLines,
  locateScreenFringes,
  readInterferencePoint,
} from '../../../../domain/physics/waves/interference.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { alignedLatex, formatFixed, measureLatex, operandLatex } from '../../kit/format.ts'
import type { Point } from '../../kit/painters/lines.ts'
import { hasLead, phaseDegrees, type RippleTankState, separation, TANK } from './settings.ts'

/** To two decimals, and what rounds to nothing has no sign. */
export const cm = (value: number): string => formatFixed(Math.round(value * 100) / 100, 2)

/** "2", "−1½", "½". */
export function formatOrder(q: number): string {
  // Orders must be multiples of one half, since a remainder of any size is written as ½. For −1.5
  // the parts are "−", "1" and "½", and for 0.5 the zero is left out.
  const size = Math.abs(q)
  return `${q < 0 ? '−' : ''}${size === 0.5 ? '' : Math.floor(size)}${size % 1 ? '½' : ''}`
}

/** With a lead the order adds the signed difference of the paths, so that is the one shown. */
export const shownDifference = (state: RippleTankState, dr: number): number =>
  hasLead(state) ? dr : Math.abs(dr)

export function describeProbe(state: RippleTankState, probe: Point) {
  const { r1, r2, dr, q, tipo } = readInterferencePoint(state, ...probe)
  const [name, gap] = [hasLead(state) ? 'r₁ − r₂' : '|r₁ − r₂|', shownDifference(state, dr)]
  // The signed order is spelled out only with a lead. For Δr/λ = −1.5 and Δφ = 180° it is −1.5 +
  // 0.5 = −1.00.
  const order = hasLead(state)
    ? ` (con Δφ = ${phaseDegrees(state)}°, el orden es Δr/λ + Δφ/2π = ${cm(q)})`
    : ''
  // The point is only near its line, so q is taken to the order of that line: the nearest whole
  // number, or the half between two whole ones. 1.48 becomes 1½, and −1.52 has floor −2 and
  // becomes −1½.
  const verdicts = {
    constructiva: `constructiva: llegan en fase (orden ${formatOrder(Math.round(q))})`,
    destructiva: `destructiva: llegan en oposición (orden ${formatOrder(Math.floor(q) + 0.5)})`,
    intermedia: 'intermedia: ni en fase ni en oposición',
    incoherente: 'sin coherencia no hay franjas estables: lo que hoy es un nodo mañana es un vientre',
  }
  // Without coherence the geometric type no longer applies, and this one replacement changes both
  // the kind and the verdict.
  const kind = state.coh ? tipo : 'incoherente'
  const paths = `r₁ = ${cm(r1)} cm · r₂ = ${cm(r2)} cm · Δr = ${name} = ${cm(gap)} cm · Δr/λ = ${cm(gap / state.lam)}${order} → `
  return { paths, kind, verdict: verdicts[kind] }
}

export function cardsOf(
  state: RippleTankState,
): [label: string, value: string, detail: string, tone: string][] {
  const { lam, coh } = state
  const a = separation(state)
  // The count needs the separation, which the state does not store, so it is added here. The
  // counts are shown only for coherent sources.
  const { ventrales, nodales } = countInterferenceLines({ ...state, a })
  return [
    ['a/λ', cm(a / lam), a < lam ? 'fuentes más juntas que λ' : '', 'accent'],
    ['líneas ventrales', coh ? String(ventrales) : '—', coh ? 'constructivas' : 'sin franjas', 'warn'],
    ['líneas nodales', coh ? String(nodales) : '—', coh ? 'destructivas' : 'sin franjas', 'muted'],
    coh
      ? ['coherencia', 'fase fija', `Δφ = ${phaseDegrees(state)}°`, 'good']
      : ['coherencia', 'fase al azar', 'cambia cada 0,08 s', 'bad'],
  ]
}

export function viewNote({ coh, vista }: RippleTankState): string {
  // Coherence is tested first, so this note replaces those of both views.
  if (!coh)
    return 'Sin coherencia, la fase de F₂ salta al azar muchas veces por segundo. En cada instante hay crestas y valles, pero donde hoy hay un nodo mañana hay un vientre: la pantalla acumula ⟨ψ₁²⟩ + ⟨ψ₂²⟩ y las franjas SE BORRAN. Por eso dos bombillas no dan franjas.'
  if (vista === 'int')
    return 'Intensidad media ⟨ψ²⟩: brillante donde la interferencia es constructiva y negro en las líneas nodales. Es lo que registra la pantalla.'
  return 'Dorado = cresta, morado = valle. Sobre las líneas nodales (blancas, a trazos) el agua casi no se mueve; sobre las ventrales (doradas) oscila con el doble de amplitud. La pantalla integra ψ² en el tiempo: su curva converge a la teoría (punteada). Cambiar Δφ corre todo el patrón.'
}

export function rippleSteps(state: RippleTankState): StepRecord[] {
  const { f1, f2, lam, coh, atenua } = state
  const a = separation(state)
  // With the default sources a/λ = 7/2 = 3.5: the whole orders −3 to 3 give 7 ventral lines, and
  // ±½, ±1½ and ±2½ give 6 nodal ones. Order ±3½ falls on the axis outside the sources and is not
  // counted.
  const count = countInterferenceLines({ ...state, a })
  // Also decides below whether the closed formulas for the counts are written. They rest on orders
  // that are symmetric about 0, which a lead breaks, so then only the numbers appear.
  const lead = hasLead(state) ? ' - \\tfrac{\\Delta\\varphi}{2\\pi}' : ''
  const order = lead ? `\\left(m${lead}\\right)` : 'm'
  // The distance runs from the middle of the sources to the screen, 32 − 5 = 27 cm by default. The
  // gap is vertical and signed: it turns negative when F₂ is below F₁, and the order of the maxima
  // along y turns with it.
  const [distance, gap] = [TANK.x1 - (f1[0] + f2[0]) / 2, f2[1] - f1[1]]
  return [
    {
      title: 'Superposición',
      latex: alignedLatex(
        '\\psi &= A_1\\cos(\\omega t - kr_1)',
        '&\\quad + A_2\\cos(\\omega t - kr_2 + \\Delta\\varphi)',
        'k &= 2\\pi/\\lambda',
      ),
      why: `Cada fuente emite ondas circulares de la misma frecuencia; F₂ va adelantada Δφ = ${phaseDegrees(state)}°. ${atenua ? 'Con la caída 1/√r la energía de cada frente se reparte en un perímetro 2πr.' : 'Sin atenuación, A₁ = A₂.'}`,
    },
    {
      title: 'Intensidad media',
      latex: alignedLatex(
        'I \\propto \\langle\\psi^2\\rangle &= \\tfrac12\\left(A_1^2 + A_2^2 + 2A_1A_2\\cos\\delta\\right)',
        '\\delta &= k\\,\\Delta r + \\Delta\\varphi,\\quad \\Delta r = r_1 - r_2',
      ),
      why: coh
        ? 'El término cruzado decide: vale +2A₁A₂ donde las ondas llegan en fase y −2A₁A₂ donde llegan en oposición.'
        : 'Sin coherencia la fase relativa salta al azar y el término cruzado se promedia a CERO: I ∝ A₁² + A₂², sin franjas.',
    },
    {
      title: 'Constructiva (líneas ventrales)',
      latex: `\\Delta r = ${order}\\lambda,\\quad m = 0, \\pm1, \\pm2, \\dots`,
      why: 'Las dos crestas llegan juntas. Cada valor de Δr es una rama de hipérbola con focos en las fuentes (la de Δr = 0 es la mediatriz).',
    },
    {
      title: 'Destructiva (líneas nodales)',
      latex: `\\Delta r = \\left(m + \\tfrac12${lead}\\right)\\lambda`,
      why: 'Cresta con valle: el agua queda quieta (con amplitudes iguales, del todo).',
    },
    {
      title: 'Cuántas líneas',
      latex: alignedLatex(
        `&|\\Delta r| < a \\Rightarrow \\left|m${lead}\\right| < \\tfrac{a}{\\lambda} = ${measureLatex(a / lam, '', 6)}`,
        `&N_v = ${lead ? '' : '2\\lceil a/\\lambda \\rceil - 1 = '}${count.ventrales}`,
        `&N_n = ${lead ? '' : '2\\lceil a/\\lambda - \\tfrac12 \\rceil = '}${count.nodales}`,
      ),
      why: `Ningún punto está más cerca de una fuente que a distancia a de la otra: |r₁ − r₂| ≤ a = ${cm(a)} cm.${count.ejeVentral || count.ejeNodal ? ' Aquí a/λ cae justo en un orden: esa línea degenera en el eje, por fuera de las fuentes, y no se cuenta.' : ''}`,
    },
    {
      title: 'Máximos en la pantalla',
      latex: alignedLatex(
        `&y_m \\approx \\bar y + ${order}\\frac{\\lambda L}{a_\\perp}`,
        `&L = ${measureLatex(distance, 'cm')},\\quad a_\\perp = ${operandLatex(Math.round(gap * 100) / 100)}\\ \\text{cm}`,
      ),
      why: 'Aproximación de rendijas lejanas: vale si L ≫ a y |y − ȳ| ≪ L (ángulos pequeños, sen θ ≈ tan θ). En la cubeta la pantalla está CERCA: compara con el valor exacto, resuelto sobre Δr.',
    },
  ]
}

/** The bright fringes against the formula for far slits. */
export function fringeTable(state: RippleTankState) {
  const { f1, f2 } = state
  // The approximation divides by the vertical gap, so under 0.5 cm its value and its error give
  // way to a dash, and the exact place stays.
  const isLevel = Math.abs(f2[1] - f1[1]) < 0.5
  // With sources in step and one right above the other, order 0 hits the screen at their middle
  // height in both calculations. An error there would say nothing, so the row gets a dash.
  const isCentred = !hasLead(state) && Math.abs(f2[0] - f1[0]) < 1e-9
  const fringes = state.coh ? locateScreenFringes(state, TANK.x1, TANK.y0, TANK.y1) : []
  // The error arrives as a fraction, so 0.05 is written as 5 %. The cross follows valida.
  const rows = fringes.map(({ m, y, yAprox, error, valida }) => [
    formatOrder(m),
    `${cm(y)} cm`,
    isLevel ? '—' : `${cm(yAprox)} cm`,
    isLevel || (m === 0 && isCentred) ? '—' : `${formatFixed(100 * error, 1)} %${valida ? '' : ' ✗'}`,
  ])
  const note = isLevel
    ? 'Las fuentes están casi en horizontal: la fórmula de rendijas no sirve (a⊥ ≈ 0); solo vale el valor exacto.'
    : '✗ = error mayor del 5 %: ahí ya no vale la aproximación de ángulos pequeños.'
  // The formula that everybody knows holds for upright sources in step, one as high as the other is low.
  const isPlain = isCentred && Math.abs(f1[1] + f2[1]) < 0.01
  // The short formula leaves out the middle height and the lead, so it heads the column only when
  // both vanish.
  const headers = ['m', 'y exacto', isPlain ? 'y ≈ mλL/a' : 'y aproximado', 'error']
  return { headers, rows, note }
}
