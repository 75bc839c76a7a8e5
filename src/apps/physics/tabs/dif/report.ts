/*
 * Writes what the tab says in words and numbers: a headline, a table, notes and worked steps in
 * LaTeX. `reportOf` picks a wavelength and hands it to the reporter of the current mode; some
 * reporters build on another one's result and replace parts of it. Most angles start as a sine,
 * usually from `firstSine`, and `landmark` turns it into a table row or says that the angle does
 * not exist. Settings mix nm, µm and m, while places on the screen come out in mm.
 */
import { rayleighDip } from '../../../../domain/physics/diffraction/factors.ts'
import { VISIBLE } from '../../../../domain/physics/diffraction/light.ts'
import {
  closestLinePair,
  gratingOrder,
  isMissingOrder,
  lupaRange,
  resolvingPower,
} from '../../../../domain/physics/diffraction/orders.ts'
import {
  gratingOf,
  isRound,
  lineIntensity,
  type Mode,
  placeOfSine,
  rayleighSeparation,
  representativeWavelength,
  sourceLines,
  sourceOf,
  youngPathDifference,
} from '../../../../domain/physics/diffraction/setup.ts'
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { alignedLatex, formatFixed, formatMeasure, measureLatex } from '../../kit/format.ts'
import { firstSine } from './marks.ts'
import type { DiffractionState } from './settings.ts'
import { rayleighVerdict, youngVerdict } from './verdicts.ts'

/** What is said beside the pattern. */
export interface Report {
  headline: string
  headers: string[]
  rows: string[][]
  notes: string[]
  steps: StepRecord[]
}

/**
 * The table holds for one wavelength. When the source has more, a note naming it goes before the
 * others; this changes the report's own array, so every reporter must return a fresh `notes`.
 */
export function reportOf(state: DiffractionState): Report {
  const nm = representativeWavelength(state)
  const report = REPORTS[state.mode](state, nm)
  if (state.mode !== 'spectro' && sourceOf(state) !== 'mono')
    report.notes.unshift(
      `Valores para λ = ${formatDecimal(nm, 6)} nm. Cada longitud de onda da su propio patrón, más ancho cuanto mayor es λ.`,
    )
  return report
}

type Reporter = (state: DiffractionState, nm: number) => Report

const slit: Reporter = (state, nm) => {
  // For 600 nm and a = 300 µm this is 600/(1000·300) = 0.002. At L = 1.5 m the first minimum falls
  // at 3 mm and the central maximum is 6 mm wide. The other minima are whole multiples of this
  // sine.
  const sine = firstSine(state, nm)
  return {
    headline: `Máximo central: 2y₁ = ${length(2 * placeOfSine(state, sine))}`,
    headers: LANDMARKS,
    rows: [1, 2, 3].map((m) => landmark(state, `Mínimo m = ±${m}`, m * sine)),
    notes: [
      'El máximo central es el doble de ancho que los demás; los secundarios solo llegan al 4,72 % y al 1,65 %.',
    ],
    steps: [
      {
        title: 'Intensidad',
        latex: alignedLatex(
          `\\frac{I}{I_0} &= ${squared(`${SEN}\\beta`, '\\beta')}`,
          `\\beta &= \\frac{\\pi a${SEN}\\theta}{\\lambda}`,
        ),
        why: 'Se suman, con su fase, las ondas que salen de cada punto de la rendija.',
      },
      ...angleSteps(
        state,
        nm,
        'Mínimos',
        'a',
        'a·sen θ = m·λ: cada mitad de la rendija anula a la otra. Cuanto más estrecha, más se abre la luz.',
      ),
    ],
  }
}

const rectangle: Reporter = (state, nm) => {
  // Each side has a sine of its own, so `firstSine`, which gives a single one, does not serve
  // here. The factor 1000 brings µm to nm.
  const [across, upwards] = [nm / (1000 * state.a), nm / (1000 * state.b)]
  return {
    headline: `Mancha central: ${length(2 * placeOfSine(state, across))} × ${length(2 * placeOfSine(state, upwards))}`,
    headers: LANDMARKS,
    rows: [1, 2].flatMap((m) => [
      landmark(state, `Mínimo horizontal m = ±${m}`, m * across),
      landmark(state, `Mínimo vertical m = ±${m}`, m * upwards),
    ]),
    notes: [
      'b·sen θᵧ = m·λ (alto b): el lado más corto da el patrón más ancho. La curva a trazos es el perfil vertical.',
    ],
    steps: [
      {
        title: 'Intensidad',
        latex: `\\frac{I}{I_0} = ${squared(`${SEN}\\beta_x`, '\\beta_x')}${squared(`${SEN}\\beta_y`, '\\beta_y')}`,
        why: 'El producto de dos rendijas cruzadas: βₓ = π·a·sen θₓ/λ y βᵧ = π·b·sen θᵧ/λ.',
      },
      ...angleSteps(state, nm, 'Mínimos horizontales', 'a', 'a·sen θₓ = m·λ (ancho a).'),
    ],
  }
}

/**
 * There is just one row because the dark rings, unlike the minima of a slit, do not stand at whole
 * multiples of the first.
 */
const circle: Reporter = (state, nm) => ({
  headline: `Disco de Airy: r₁ = ${length(placeOfSine(state, firstSine(state, nm)))}`,
  headers: LANDMARKS,
  rows: [landmark(state, 'Primer anillo oscuro (disco de Airy)', firstSine(state, nm))],
  notes: [
    'El disco central recoge el 84 % de la luz; el primer anillo brillante solo llega al 1,75 % del pico.',
  ],
  steps: [
    {
      title: 'Intensidad',
      latex: alignedLatex(
        `\\frac{I}{I_0} &= ${squared('2J_1(u)', 'u')}`,
        `u &= \\frac{\\pi D${SEN}\\theta}{\\lambda}`,
      ),
      why: 'J₁ es la función de Bessel de orden 1; su primer cero está en u = 3,8317 = 1,22·π.',
    },
    ...angleSteps(state, nm, 'Primer anillo oscuro', 'D', 'sen θ = 1,22·λ/D'),
  ],
})

/**
 * Each star makes the pattern of a round opening, so headers, rows and steps are taken from
 * `circle`, with the headline and notes replaced and the criterion added as the last step.
 */
const stars: Reporter = (state, nm) => {
  const disc = circle(state, nm)
  const dip = rayleighDip(state.sep)
  // `sep` is already a multiple of θ_R. The factor 1000 shows the angle in mrad.
  const criterion = {
    title: 'Criterio de Rayleigh',
    latex: `\\alpha = ${measureLatex(state.sep)}\\,\\theta_R = ${measureLatex(1000 * rayleighSeparation(state))}\\ \\text{mrad}`,
    why: 'θ_R es el ángulo del primer anillo oscuro. Con α = θ_R el centro de una imagen cae en el anillo de la otra: es la menor separación que se da por resuelta.',
  }
  return {
    ...disc,
    headline: `Estrellas ${rayleighVerdict(state).text}`,
    notes: [
      dip === null
        ? 'La suma tiene un solo pico: no hay valle.'
        : `El valle entre las dos baja al ${formatMeasure(100 * dip, '%', 3)} del pico.`,
      'Las estrellas son incoherentes: se suman sus intensidades, no sus amplitudes.',
    ],
    steps: [...disc.steps, criterion],
  }
}

/**
 * Serves two slits and gratings alike, and is the base of `young`. Here `sine` belongs to the
 * first maximum, not to a minimum, because `firstSine` divides by `d` when there are several
 * slits.
 */
const slits: Reporter = (state, nm) => {
  const sine = firstSine(state, nm)
  const { N } = gratingOf(state)
  const intensity = lineIntensity(state, nm)
  // The highest order whose sine stays below 1: a first sine of 0.3 gives ceil(3.33) − 1 = 3, and
  // 0.25 also gives 3, since the fourth would leave at exactly 90°. Nothing is left when the first
  // sine is 1 or more. The cap of 400 bounds the search for coarse spacings.
  const existing = Math.min(400, Math.ceil(1 / sine) - 1)
  // An order is missing when it falls on a minimum of the single slit: with d = 3a these are 3, 6,
  // 9 and so on.
  const missing = Array.from({ length: existing }, (_, k) => k + 1).filter((m) => isMissingOrder(state, m))
  // The fourth column needs its own heading, and orders that do not exist get a dash, as their
  // place has no intensity. For N = 2 the formula shows cos²φ, which equals the general quotient
  // because sen 2φ = 2·sen φ·cos φ.
  return {
    headline: `Entre máximos: Δy = ${length(placeOfSine(state, sine))}`,
    headers: [...LANDMARKS, 'I/I₀'],
    rows: [1, 2, 3].map((m) => [
      ...landmark(state, `Máximo m = ±${m}${isMissingOrder(state, m) ? ' (ausente)' : ''}`, m * sine),
      m * sine < 1 ? formatFixed(Math.round(1000 * intensity(placeOfSine(state, m * sine))) / 1000, 3) : '—',
    ]),
    notes: [
      missing.length
        ? `Órdenes ausentes: ${missing.slice(0, 4).join(', ')}${missing.length > 4 ? '…' : '.'} Cada uno coincide con un mínimo de la difracción de cada rendija.`
        : 'Ningún orden cae justo en un mínimo de la envolvente.',
      ...(N > 2
        ? [
            `Entre dos máximos principales hay N − 1 = ${N - 1} mínimos: con más rendijas los picos se afinan, sin moverse.`,
          ]
        : []),
    ],
    steps: [
      {
        title: 'Intensidad',
        latex: `\\frac{I}{I_0} = ${N === 2 ? '\\cos^2\\varphi' : squared(`${SEN} N\\varphi`, `N${SEN}\\varphi`)}${squared(`${SEN}\\beta`, '\\beta')}`,
        why: 'La interferencia entre rendijas (φ = π·d·sen θ/λ) por la difracción de cada una (β = π·a·sen θ/λ), que hace de envolvente.',
      },
      ...angleSteps(
        state,
        nm,
        'Máximos principales',
        'd',
        'd·sen θ = m·λ: los caminos desde rendijas vecinas difieren en un número entero de longitudes de onda.',
      ),
    ],
  }
}

/**
 * Adds the point P to the report of `slits`: its step and its note go first and the rest is kept.
 * P comes from `yP`, which the user moves.
 */
const young: Reporter = (state, nm) => {
  const report = slits(state, nm)
  // The path difference counted in wavelengths: m = 1.5 at 600 nm is shown as 900 nm.
  const m = youngPathDifference(state, state.yP)
  const atP = {
    title: 'Diferencia de camino en P',
    latex: alignedLatex(
      `\\Delta r &= r_2 - r_1 \\approx d${SEN}\\theta`,
      `&= ${measureLatex(m * nm, 'nm')} = ${measureLatex(m, '', 3)}\\,\\lambda`,
    ),
    why: `P está en y = ${length(state.yP)}. Un número entero de λ da un máximo; un número semientero, un mínimo.`,
  }
  // Includes the envelope of each slit, so even a point with a whole m can be well below 1.
  const brightness = formatFixed(Math.round(1000 * lineIntensity(state, nm)(state.yP)) / 1000, 3)
  return {
    ...report,
    headline: `P en y = ${length(state.yP)}: ${youngVerdict(state).text}`,
    notes: [`En P, contando la envolvente de cada rendija, I/I₀ = ${brightness}.`, ...report.notes],
    steps: [atP, ...report.steps],
  }
}

/**
 * Does without the wavelength it is offered and works with the closest pair of lines, since the
 * question here is whether those two can be told apart.
 */
const spectroscope: Reporter = (state) => {
  const { ms, Nsp, lpmm } = state
  const { nm } = closestLinePair(state)[0]!
  const isWhite = sourceOf(state) === 'blanca'
  const power = resolvingPower(state)
  // The `nm` of this function hides the outer one. An order that does not exist has no angle and
  // goes to the formatter as NaN.
  const angle = (nm: number, m: number) => formatMeasure(gratingOrder(state, nm, m)?.x ?? NaN, '°', 5)
  // Null when the chosen order does not exist; the last step of the grating equation is then left
  // out and the explanation changes.
  const aimed = gratingOrder(state, nm, ms)
  // Compares m·N with the λ/Δλ that the pair needs. For the sodium doublet with 600 lit slits, m =
  // 1 gives 600, too little, and m = 2 gives 1200, enough. Without a pair to compare, just the
  // product is stated.
  const verdict = power
    ? `${power.isResolved ? 'Resueltas' : 'No resueltas'}: m·N = ${power.given} ${power.isResolved ? '≥' : '<'} λ/Δλ = ${formatDecimal(power.needed, 5)}`
    : `Poder de resolución: m·N = ${ms * Nsp}`
  // A missing order takes precedence over the verdict, which would speak of lines that cannot be
  // seen. White light has no lines to list, so the table shows both ends of the visible range and
  // 550 nm. The period is 1e6/lpmm: 600 lines per mm give about 1666.7 nm.
  return {
    headline: lupaRange(state) ? verdict : `El orden ${ms} no existe con esta red (m·λ/d ≥ 1)`,
    headers: ['λ (nm)', 'm = 1', 'm = 2', 'm = 3'],
    rows: (isWhite ? [VISIBLE[0], 550, VISIBLE[1]] : sourceLines(state).map(({ nm }) => nm)).map((nm) => [
      formatDecimal(nm, 6),
      ...[1, 2, 3].map((m) => angle(nm, m)),
    ]),
    notes: isWhite
      ? [
          'El orden m muestra en θ la longitud de onda λ = d·sen θ/m. Los espectros, mucho más débiles que el orden 0, se dibujan realzados.',
        ]
      : [],
    steps: [
      {
        title: 'Periodo de la red',
        latex: `d = \\frac{1\\ \\text{mm}}{${lpmm}} = ${measureLatex(1e6 / lpmm, 'nm', 5)}`,
      },
      {
        title: 'Ecuación de la red',
        latex: alignedLatex(
          `${SEN}\\theta &= \\frac{m\\lambda}{d} = \\frac{${ms}\\cdot ${measureLatex(nm, '', 6)}}{${measureLatex(1e6 / lpmm, '', 5)}}`,
          `&= ${measureLatex((ms * nm * lpmm) / 1e6)}`,
          aimed !== null && `\\theta &= ${measureLatex(aimed.x, '°', 5)}`,
        ),
        why: aimed
          ? 'El rojo se desvía más que el violeta, al revés que en un prisma.'
          : 'Ningún ángulo de salida tiene un seno de 1 o más: ese orden no existe.',
      },
      {
        title: 'Poder de resolución',
        latex: alignedLatex(
          `mN &= ${ms}\\cdot ${Nsp} = ${ms * Nsp}`,
          power !== null &&
            `\\frac{\\lambda}{\\Delta\\lambda} &= \\frac{${measureLatex(power.mean, '', 6)}}{${measureLatex(power.gap, '', 5)}} = ${measureLatex(power.needed, '', 5)}`,
        ),
        why: 'Dos líneas se separan si m·N ≥ λ/Δλ: ayuda iluminar más rendijas o mirar un orden mayor.',
      },
    ],
  }
}

/**
 * The `Record` type demands an entry for every mode, so a new mode does not compile until it has a
 * reporter. The object must stay below the reporters, which it reads while the module loads.
 */
const REPORTS: Record<Mode, Reporter> = {
  single: slit,
  young,
  double: slits,
  grating: slits,
  rect: rectangle,
  circular: circle,
  rayleigh: stars,
  spectro: spectroscope,
}

/** From the opening's size to the first angle, and from that to the screen. */
function angleSteps(
  state: DiffractionState,
  nm: number,
  title: string,
  size: 'a' | 'd' | 'D',
  why: string,
): StepRecord[] {
  // `size` must name the dimension that `firstSine` divides by in this mode, or the fraction shown
  // would not give the result below it.
  const sine = firstSine(state, nm)
  // The rounded 1,22 is for display; the value of the sine uses the more exact `AIRY_ZERO`.
  const factor = isRound(state) ? '1{,}22\\,' : ''
  const latex = alignedLatex(
    `${SEN}\\theta_1 &= ${factor}\\frac{\\lambda}{${size}}`,
    `&= ${factor}\\frac{${measureLatex(nm, 'nm', 6)}}{${measureLatex(1000 * state[size], 'nm', 7)}}`,
    `&= ${measureLatex(sine)}`,
  )
  return [
    { title, latex, why },
    {
      title: 'En la pantalla',
      latex: alignedLatex(
        `y_1 &= L\\tan\\theta_1 = ${measureLatex(state.L, 'm')}\\cdot\\tan ${measureLatex((Math.asin(sine) * 180) / Math.PI, '°')}`,
        `&= ${measureLatex(placeOfSine(state, sine), 'mm')}`,
      ),
      why: 'Con ángulos pequeños tan θ ≈ sen θ, y basta multiplicar el seno por L.',
    },
  ]
}

/**
 * A sine of 0.5 gives 30°. From 1 upwards no light leaves at that angle, and the row says so while
 * keeping its three cells, which `LANDMARKS` heads.
 */
const landmark = (state: DiffractionState, name: string, sine: number) =>
  sine < 1
    ? [name, formatMeasure((Math.asin(sine) * 180) / Math.PI, '°'), length(placeOfSine(state, sine))]
    : [name, '—', 'no existe']

/**
 * Shared by several reports, so `slits` copies it to add a column.
 */
const LANDMARKS = ['', 'θ', 'y']
/**
 * The sine under its Spanish name, set upright like other operators in LaTeX.
 */
const SEN = '\\operatorname{sen}'
const length = (mm: number) => formatMeasure(mm, 'mm')
const squared = (over: string, under: string) => `\\left(\\frac{${over}}{${under}}\\right)^2`
