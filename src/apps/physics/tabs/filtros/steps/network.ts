/*
 * Explains an analysed basic network as a list of titled steps, each with aligned TeX and a
 * Spanish reason. The ideal textbook formula and its frequency come first, then what the source
 * and load resistances change, then the slopes. The builders are pure: they read figures already
 * computed in the NetworkAnalysis and do little arithmetic beyond ratios and unit changes. The
 * network id picks the formula and the frequency step, while the pole count and the terminations
 * decide which later steps appear.
 */
import { formatEngineering } from '../../../../../domain/physics/electricity/electric-values.ts'
import type { StepRecord } from '../../../../../engines/engine.ts'
import { isTerminated, type NetworkAnalysis, type NetworkFigures } from '../circuits/network-analysis.ts'
import type { NetworkId } from '../circuits/networks.ts'
import type { Polynomial } from '../designer/polynomials.ts'
import { TURN } from '../designer/transfer.ts'
import { formatDecibels, formatEdges, formatHertz } from '../numbers.ts'
import { farads, henries, hertz, level, lines, num, ohms, tex, texTerms } from './latex.ts'

/** From the textbook's formula to what the source and the load make of it. */
export function basicNetworkSteps(network: NetworkAnalysis): StepRecord[] {
  const { basico } = network
  const [formula, why, when] = BASIC_TRANSFER_FORMULAS[basico.id]
  // The order goes from ideal to real. The exact H(s) appears when the network is terminated. With
  // two or more poles the pole step follows whether or not there is a termination; a single-pole
  // network gets the loading step instead, and just when terminated, since otherwise its corner is
  // the ideal one already shown.
  return [
    {
      title: 'Función de transferencia (red ideal)',
      latex: lines(`H(s) &= ${formula}`, !!when && tex`&\text{${when}}`),
      why,
    },
    ...frequencySteps(basico),
    ...(isTerminated(basico.v) ? [exactStep(basico)] : []),
    ...(network.f.p.length > 1 ? [poleStep(network)] : isTerminated(basico.v) ? [loadingStep(network)] : []),
    slopeStep(network),
  ]
}

/**
 * Each entry is the TeX of H(s), the reason and, optionally, the condition under which that
 * formula holds, which is printed on a second row. The Record type makes a new NetworkId a type
 * error until it has an entry here.
 */
const BASIC_TRANSFER_FORMULAS: Record<NetworkId, [latex: string, why: string, when?: string]> = {
  rcLP: [
    tex`\frac{1}{1+sRC}`,
    'Es un divisor de tensión: el condensador es un circuito abierto a baja frecuencia y un cortocircuito a alta.',
  ],
  rcHP: [
    tex`\frac{sRC}{1+sRC}`,
    'El condensador en serie bloquea la continua y deja pasar los cambios rápidos.',
  ],
  rlLP: [tex`\frac{1}{1+sL/R}`, 'La bobina en serie se opone a los cambios rápidos de la corriente.'],
  rlHP: [tex`\frac{sL/R}{1+sL/R}`, 'A baja frecuencia la bobina es casi un cable a masa.'],
  lcLP: [
    tex`\frac{1}{1+s^2LC}`,
    'Dos elementos reactivos dan segundo orden. Sin resistencia, la salida se dispara en f₀.',
  ],
  lcHP: [
    tex`\frac{s^2LC}{1+s^2LC}`,
    'Es el dual del LC pasa bajos: la bobina y el condensador cambian de sitio.',
  ],
  piLP: [
    tex`\frac{1}{1+s^2LC_2}`,
    'C₁ queda en paralelo con la fuente ideal y no actúa. Con Rs, la Pi es de tercer orden.',
    'con Rs = 0 y sin carga',
  ],
  tLP: [
    tex`\frac{1}{1+s^2L_1C}`,
    'Sin carga no pasa corriente por L₂. Con RL, la T es de tercer orden.',
    'sin carga',
  ],
  piHP: [
    tex`\frac{s^2L_2C}{1+s^2L_2C}`,
    'L₁ queda en paralelo con la fuente ideal y no actúa.',
    'con Rs = 0 y sin carga',
  ],
  tHP: [tex`\frac{s^2LC_1}{1+s^2LC_1}`, 'Sin carga no pasa corriente por C₂.', 'sin carga'],
  rlcBP: [tex`\frac{sRC}{s^2LC+sRC+1}`, 'En resonancia L y C se cancelan y toda la tensión cae en R.'],
  rlcBR: [
    tex`\frac{s^2LC+1}{s^2LC+sRC+1}`,
    'La salida se toma en L + C, cuya impedancia se anula en resonancia.',
  ],
  twinT: [
    tex`\frac{s^2R^2C^2+1}{s^2R^2C^2+4sRC+1}`,
    'Son dos redes en T en paralelo (R–R con 2C a masa, C–C con R/2 a masa) cuyas corrientes se cancelan en f₀.',
  ],
}

/**
 * Picks the derivation by id: RC corner, RL corner, twin-T notch, and whatever is left is treated
 * as an LC resonance. The result row prints the precomputed ideal frequency instead of working it
 * out again, so the TeX derivation and that figure must describe the same formula.
 */
function frequencySteps({ id, v: { R, L, C }, formula }: NetworkFigures): StepRecord[] {
  const result = `&= ${hertz(formula)}`
  // Starts at the alignment mark with no left side, because the RC corner and the twin-T notch
  // share the expression and put f_c or f_0 in front of it.
  const ofRc = tex`&= \frac{1}{2\pi RC}\\[4pt] &= \frac{1}{2\pi\cdot ${ohms(R)}\cdot ${farads(C)}}`
  if (id === 'rcLP' || id === 'rcHP') {
    const why =
      'En fc la reactancia del condensador es igual a R: sale 1/√2 de lo que entra (−3,01 dB), desfasado 45°.'
    return [{ title: 'Frecuencia de corte', latex: lines(`f_c ${ofRc}`, result), why }]
  }
  if (id === 'rlLP' || id === 'rlHP') {
    const latex = lines(tex`f_c &= \frac{R}{2\pi L} = \frac{${ohms(R)}}{2\pi\cdot ${henries(L)}}`, result)
    return [{ title: 'Frecuencia de corte', latex, why: 'En fc la reactancia de la bobina es igual a R.' }]
  }
  if (id === 'twinT') {
    const why =
      'El Q de la doble T pasiva es fijo y bajo (0,25), así que la muesca es ancha. Para estrecharla hace falta realimentar con un op-amp.'
    return [{ title: 'Frecuencia de la muesca', latex: lines(`f_0 ${ofRc}`, result, 'Q &= 1/4'), why }]
  }
  const resonance = {
    latex: lines(
      tex`f_0 &= \frac{1}{2\pi\sqrt{LC}}`,
      tex`&= \frac{1}{2\pi\sqrt{${henries(L)}\cdot ${farads(C)}}}`,
      result,
    ),
    why: 'Es la frecuencia a la que las dos reactancias se igualan: ωL = 1/(ωC).',
  }
  // Computed after the RC, RL and twin-T cases have returned, so L and C are both real parts here.
  // With L = 10 mH, C = 1 µF and R = 10 Ω, Z0 is 100 Ω and Q is 10; f₀ ≈ 1592 Hz then gives B =
  // f₀·R/Z0 ≈ 159 Hz, the same as R/(2πL).
  const Z0 = Math.sqrt(L / C)
  if (id === 'rlcBP' || id === 'rlcBR') {
    return [
      { title: 'Frecuencia de resonancia', ...resonance },
      {
        title: 'Factor de calidad y ancho de banda',
        latex: lines(
          tex`Q &= \frac1R\sqrt{\frac LC} = ${num(Z0 / R)}`,
          tex`B &= \frac{f_0}{Q} = \frac{R}{2\pi L} = ${hertz((formula * R) / Z0)}`,
        ),
        why: 'Cuanto menor es R, más estrecha es la banda. √(L/C) es la impedancia característica.',
      },
    ]
  }
  return [
    { title: 'Frecuencia de resonancia (red ideal)', ...resonance },
    {
      title: 'Impedancia característica',
      latex: tex`Z_0 = \sqrt{\frac LC} = ${ohms(Z0)}`,
      why: 'Con una carga RL, el Q de la red LC es RL/Z₀: con RL = Z₀ casi no hay pico, y con RL ≫ Z₀ el pico crece.',
    },
  ]
}

/**
 * Numerator and denominator are both divided by den[0], which leaves H(s) unchanged and makes the
 * denominator's constant term 1. This needs a denominator with a nonzero constant term. The name N
 * or D goes on the first row alone; later rows start at the alignment mark. An infinite RL stands
 * for no load.
 */
function exactStep({ v: { Rs, RL }, transfer: { num: top, den } }: NetworkFigures): StepRecord {
  // A term in each line: with their powers of ten, two are too wide for a phone.
  const written = (name: string, p: Polynomial) =>
    texTerms(p.map((coefficient) => coefficient / den[0]!)).map(
      (term, row) => (row ? '&' : `${name} &=`) + term,
    )
  const load = RL < Infinity ? `la carga de ${formatEngineering(RL, 'Ω')}` : 'sin carga'
  return {
    title: 'Con Rs y RL: H(s) exacta',
    latex: lines('H(s) &= N/D', ...written('N', top), ...written('D', den)),
    why: `Con la fuente de ${formatEngineering(Rs, 'Ω')} y ${load}. Es la que se dibuja en todas las gráficas.`,
  }
}

/**
 * Covers the two RC networks; the RL ones take the fallback sentence in loadingStep, which speaks
 * of the coil.
 */
const SEEN_RESISTANCE: Partial<Record<NetworkId, string>> = {
  rcLP: 'El condensador ve R + Rs en paralelo con RL, y las resistencias forman un divisor con RL que baja la ganancia.',
  rcHP: 'El condensador ve R en paralelo con RL, más Rs en serie, y Rs forma con ellas un divisor que baja la ganancia.',
}

/**
 * Sets the loaded corner fref against the ideal one and turns the passband gain from decibels into
 * a ratio: g0 = −6.02 dB gives 10^(−0.301) ≈ 0.5.
 */
function loadingStep({ mk: { g0 }, basico: { id, fref, formula } }: NetworkAnalysis): StepRecord {
  return {
    title: 'Lo que cambia la carga',
    latex: lines(
      `f_c &= ${hertz(fref)}`,
      tex`&\quad(\text{antes } ${hertz(formula)})`,
      `|H| &= ${num(10 ** (g0 / 20))}`,
      tex`&\quad(${level(g0)})`,
    ),
    why: SEEN_RESISTANCE[id] ?? 'La resistencia que ve la bobina cambia con Rs y RL, y con ella el corte.',
  }
}

/**
 * A null Q means three real poles, and the cube root in the TeX relies on there being exactly
 * three. Otherwise Q above 0.5 means a complex pair, so Q is told through |p| and σ. At 0.5 or
 * below it is told through the coefficients: s² + 5s + 4 has poles at −1 and −4 and Q = √4/5 =
 * 0.4.
 */
function poleStep({ f, basico: { fref, pico, sinPerdidas, Q } }: NetworkAnalysis): StepRecord {
  const title = 'Polos de la red'
  if (Q === null) {
    // Sorted so that f₁ is the lowest corner. Corners at 1, 10 and 100 Hz have a geometric mean of
    // 10 Hz.
    const corners = f.p.map((pole) => pole.abs() / TURN).sort((one, other) => one - other)
    return {
      title,
      latex: lines(
        ...corners.map((corner, at) => tex`f_${at + 1} = |p_${at + 1}|/2\pi &= ${hertz(corner)}`),
        tex`f_0 = \sqrt[3]{f_1f_2f_3} &= ${hertz(fref)}`,
      ),
      why: 'Los tres polos son reales: nada resuena, y sin un par de polos no hay Q. f₀ es solo la media geométrica de sus frecuencias.',
    }
  }
  // Losslessness is tested first because it overrides any reading of Q. The limit 0.7072 sits just
  // above 1/√2 ≈ 0.70711, so a maximally flat response with a rounding error still counts as
  // having no peak.
  const why = sinPerdidas
    ? 'Polos sobre el eje jω: nada disipa energía y la oscilación no se apaga.'
    : Q <= 0.7072
      ? 'Q ≤ 0,707: sin pico; la respuesta al escalón no oscila (o apenas).'
      : pico
        ? 'Q > 0,707: hay pico de resonancia y el escalón sobrepasa.'
        : 'Q > 0,707: el escalón oscila, aunque la ganancia no llega a subir sobre la de la banda de paso.'
  // Real poles have no |p| in common: their figures are read from the denominator.
  const [w0, quality] =
    Q > 0.5 ? ['|p|', tex`\frac{|p|}{2|\sigma|}`] : [tex`\omega_0`, tex`\frac{\sqrt{a_0a_2}}{a_1}`]
  return {
    title,
    latex: lines(tex`f_0 &= \frac{${w0}}{2\pi} = ${hertz(fref)}`, `Q &= ${quality} = ${num(Q)}`),
    why,
  }
}

/**
 * The order is the number of poles. A low-pass falls 20 dB per decade for each pole, so two poles
 * print −40; a high-pass is counted by its zeros instead, since those set the rise below the
 * corner. Types other than low-pass, high-pass and band-pass end in the notch text.
 */
function slopeStep({ tipo, f, mk: { g0, f3 }, basico: { formula, gHigh } }: NetworkAnalysis): StepRecord {
  // A plus sign has to be added by hand, whereas a negative number brings its own minus.
  const slope = (dB: number, where = '') => tex`&{${dB > 0 ? '+' : ''}${dB}}\ \text{dB/década${where}}`
  const [title, order] = ['Orden y pendiente', `&n = ${f.p.length}`]
  const halfPower = `−3 dB en ${formatEdges(f3).join(' y ')}`
  if (tipo === 'lpf') {
    const why = 'Cada elemento reactivo que actúa añade un polo y 20 dB por década (6 dB por octava).'
    return { title, latex: lines(order, slope(-20 * f.p.length)), why }
  }
  if (tipo === 'hpf') {
    const why = 'Cada cero en el origen sube 20 dB por década, hasta que los polos lo frenan.'
    return { title, latex: lines(order, slope(20 * f.z.length, ' bajo el corte')), why }
  }
  if (tipo === 'bpf') {
    const [low, high] = f3
    // The bandwidth needs both half-power edges; when either is missing, null goes to the
    // formatter instead of a difference.
    const why = `Ganancia en f₀: ${formatDecibels(g0, 3)}; ${halfPower} (B = ${formatHertz(low && high ? high - low : null)}).`
    return { title, latex: lines(order, `${slope(20, ' antes de ')}f_0`, slope(-20, ' después')), why }
  }
  // A null gHigh means one level describes both sides of the notch. The remark about the load
  // needs at least 0.001 dB of gain or loss, so rounding noise does not trigger it.
  const far =
    gHigh === null
      ? `${formatDecibels(g0, 3)}${Math.abs(g0) >= 1e-3 ? ' (la carga la baja)' : ''}`
      : `${formatDecibels(g0, 3)} por debajo y ${formatDecibels(gHigh, 3)} por encima`
  return {
    title: 'Orden',
    latex: lines(order, tex`&z_{1,2} = \pm j\omega_0`),
    why: `La muesca cae a −∞ dB en f₀ = ${formatHertz(formula)}; ${halfPower}. Lejos de f₀ la ganancia es ${far}.`,
  }
}
