import { freeVariables, type GasState, isothermalWork } from '../../../../domain/physics/heat/ideal-gas.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { formatMeasure, alignedLatex as lines, measureLatex as num, operandLatex } from '../../kit/format.ts'
import type { Process } from './process.ts'

export function gasLawSteps(process: Process): StepRecord[] {
  const { law, follows } = process
  const amount = idealGasStep(process)
  const steps = [...kelvinSteps(process), ...(law === 'boyle' ? boyleSteps : scalingSteps)(process)]
  // The amount of gas is a by-product; any other value is needed for what comes after it.
  return follows === 'n' ? [...steps, amount] : [amount, ...steps]
}

/** The value of the initial state that follows from the other three. */
function idealGasStep({ follows, s1, n, units }: Process): StepRecord {
  const { title, over, under } = IDEAL_GAS[follows]
  const values = {
    P: num(s1.P, 'Pa', DATA_DIGITS),
    V: num(s1.V, 'm³', DATA_DIGITS),
    T: kelvin(s1.T),
    n: num(n, 'mol', DATA_DIGITS),
    R: '8{,}314\\,\\frac{\\mathrm J}{\\mathrm{mol\\,K}}',
  }
  const symbols = { P: 'P_1', V: 'V_1', T: 'T_1', n: 'n', R: 'R' }
  const quotient = (texts: typeof values, times: string) =>
    `\\frac{${over.map((name) => texts[name]).join(times)}}{${under.map((name) => texts[name]).join(times)}}`
  return {
    title: `${title} (PV = nRT, en el SI)`,
    latex: lines(
      `${symbols[follows]} &= ${quotient(symbols, '\\,')}`,
      `&= ${quotient(values, '\\cdot ')}`,
      `&= ${follows === 'n' ? num(n, 'mol') : foundText(follows, s1[follows], units)}`,
    ),
    why: 'Con R = 8,314 J/(mol·K) todo va en el SI: 1 atm = 101 325 Pa, 1 kPa = 1000 Pa y 1 L = 10⁻³ m³. n no cambia: el gas no entra ni sale.',
  }
}

/** The temperatures that were given, from which the law starts. */
function kelvinSteps({ law, s1, s2, follows, result, units: { T: unit } }: Process): StepRecord[] {
  const given = [follows !== 'T' && s1, law !== 'boyle' && result !== 'T' && s2]
  const converted = ({ T }: typeof s1, at: number) => {
    const value = num(unit.of(T), '', DATA_DIGITS)
    const sum = {
      '°C': `${value} + 273{,}15 = `,
      '°F': `\\tfrac{5}{9}\\,(${value} - 32) + 273{,}15\\\\ &= `,
    }[unit.symbol]
    return `T_${at + 1} &= ${sum ?? ''}${kelvin(T)}`
  }
  if (!given.some(Boolean)) return []
  return [
    {
      title: 'La temperatura SIEMPRE en kelvin',
      latex: lines(...given.map((state, at) => state && converted(state, at))),
      why:
        unit.symbol === 'K'
          ? 'Ya está en kelvin: la escala que empieza en el cero absoluto.'
          : 'Las leyes de los gases miden la temperatura desde el cero absoluto (−273,15 °C). En grados Celsius el 0 es solo el hielo fundiéndose: un cociente con °C da un resultado falso (y con 0 °C, una división entre cero).',
    },
  ]
}

function boyleSteps({ s1, s2, result, units: { P, V } }: Process): StepRecord[] {
  const change = trend(s1.V, s2.V)
  const product = (state: typeof s1) =>
    `${operandLatex(P.of(state.P), DATA_DIGITS)}\\cdot ${operandLatex(V.of(state.V), DATA_DIGITS)}`
  const constant = num(P.of(s1.P) * V.of(s1.V), `${P.symbol}·${V.symbol}`, 5)
  const [X, found, given] =
    result === 'P'
      ? ['P', P.latex(s2.P), V.latex(s2.V, DATA_DIGITS)]
      : ['V', V.latex(s2.V), P.latex(s2.P, DATA_DIGITS)]
  return [
    {
      title: LAWS.boyle.title,
      latex: lines('P_1V_1 &= P_2V_2', `\\Rightarrow\\ ${X}_2 &= \\frac{P_1V_1}{${X === 'P' ? 'V' : 'P'}_2}`),
    },
    {
      title: 'Se sustituye',
      latex: lines(
        `${X}_2 &= \\frac{${P.latex(s1.P, DATA_DIGITS)}\\cdot ${V.latex(s1.V, DATA_DIGITS)}}{${given}}`,
        `&= ${found}`,
      ),
      why: REASONS.boyle[change],
    },
    {
      title: 'Comprobación: P·V no cambia',
      latex: lines(`P_1V_1 &= ${product(s1)} = ${constant}`, `P_2V_2 &= ${product(s2)} = ${constant}`),
    },
    {
      title: 'Trabajo hecho por el gas (área bajo la isoterma)',
      latex: lines(
        'W &= nRT\\ln\\frac{V_2}{V_1} = P_1V_1\\ln\\frac{V_2}{V_1}',
        `&= ${num(change === 'same' ? 0 : isothermalWork(s1, s2.V), 'J')}`,
      ),
      why: REASONS.work[change],
    },
  ]
}

/** The final value as the initial one times the quotients of what changes: P₂ = P₁ · V₁/V₂ · T₂/T₁. */
function scalingSteps(process: Process): StepRecord[] {
  const { law, s1, s2, result: X, units } = process
  const quotients = QUOTIENTS[X].filter(([Y]) => freeVariables(law).includes(Y))
  const value = (Y: keyof GasState, state: 1 | 2) => {
    const si = (state === 1 ? s1 : s2)[Y]
    return Y === 'T' ? kelvin(si) : units[Y].latex(si, DATA_DIGITS)
  }
  const symbols = quotients.map(([Y, over, under]) => `\\,\\frac{${Y}_${over}}{${Y}_${under}}`)
  const factors = quotients.map(([Y, over, under]) => `\\cdot\\frac{${value(Y, over)}}{${value(Y, under)}}`)
  const { title, scaled } = LAWS[law]
  const quotient = (state: 1 | 2) => `\\frac{${[...scaled].map((Y) => `${Y}_${state}`).join('')}}{T_${state}}`
  return [
    {
      title,
      latex: lines(`${quotient(1)} &= ${quotient(2)}`, `\\Rightarrow\\ ${X}_2 &= ${X}_1${symbols.join('')}`),
    },
    {
      title: 'Se sustituye (en kelvin)',
      latex: lines(
        `${X}_2 &= ${value(X, 1)}${factors.join('\\\\[4pt] &\\quad')}`,
        `&= ${foundText(X, s2[X], units)}`,
      ),
      why:
        law === 'general'
          ? 'Junta las tres leyes: Boyle con el cociente de volúmenes y Gay-Lussac con el de temperaturas.'
          : REASONS[law][trend(s1.T, s2.T)] + celsiusWarning(process),
    },
  ]
}

/** What comes out when the law of Charles or Gay-Lussac is worked in degrees. */
function celsiusWarning({ law, s1, s2, result, units }: Process): string {
  const Y = law === 'charles' ? 'V' : 'P'
  const [first, last] = [units.T.of(s1.T), units.T.of(s2.T)]
  const wrong = result === 'T' ? first * (s2[Y] / s1[Y]) : (units[Y].of(s1[Y]) * last) / first
  const text = formatMeasure(wrong, units[result].symbol)
  const misleads = Math.abs(first) > 1e-9 && text !== units[result].text(s2[result], 4)
  return misleads && units.T.symbol !== 'K' ? ` Con ${units.T.symbol} saldría ${text}: ¡falso!` : ''
}

/** A result in kelvin is given in the unit of the list too. */
function foundText(variable: keyof GasState, value: number, units: Process['units']): string {
  const text = units[variable].latex(value)
  return variable === 'T' && units.T.symbol !== 'K' ? `${num(value, 'K')} = ${text}` : text
}

const IDEAL_GAS = {
  n: { title: 'Cantidad de gas', over: ['P', 'V'], under: ['R', 'T'] },
  P: { title: 'Presión inicial', over: ['n', 'R', 'T'], under: ['V'] },
  V: { title: 'Volumen inicial', over: ['n', 'R', 'T'], under: ['P'] },
  T: { title: 'Temperatura inicial', over: ['P', 'V'], under: ['n', 'R'] },
} as const

/** With what grows as the absolute temperature. */
const LAWS = {
  boyle: { title: 'Ley de Boyle-Mariotte (T y n constantes)', scaled: 'PV' },
  charles: { title: 'Ley de Charles (P y n constantes)', scaled: 'V' },
  gaylussac: { title: 'Ley de Gay-Lussac (V y n constantes)', scaled: 'P' },
  general: { title: 'Ley general (n constante)', scaled: 'PV' },
}

const QUOTIENTS = {
  P: [
    ['V', 1, 2],
    ['T', 2, 1],
  ],
  V: [
    ['P', 1, 2],
    ['T', 2, 1],
  ],
  T: [
    ['P', 2, 1],
    ['V', 2, 1],
  ],
} as const

/** What is put into a formula has more digits than its result, so that working it by hand gives that result. */
const DATA_DIGITS = 6
const kelvin = (T: number) => num(T, 'K', DATA_DIGITS)
const trend = (from: number, to: number) =>
  Math.abs(to - from) <= 1e-9 * from ? 'same' : to > from ? 'up' : 'down'

const REASONS = {
  boyle: {
    down: 'Menos volumen y la misma temperatura: las moléculas chocan más a menudo con el émbolo y la presión sube.',
    up: 'Más volumen y la misma temperatura: los choques contra el émbolo se espacian y la presión baja.',
    same: 'El mismo volumen y la misma temperatura: la presión no cambia.',
  },
  work: {
    down: 'Negativo: al comprimirlo, es el émbolo el que hace trabajo sobre el gas (y el baño se lleva ese calor para que T no cambie).',
    up: 'Positivo: el gas empuja el émbolo y toma del baño el calor que gasta.',
    same: 'Nulo: el émbolo no se mueve.',
  },
  charles: {
    up: 'Al calentar, las moléculas van más rápido y el gas empuja el émbolo hasta que la presión vuelve a ser la de las pesas.',
    down: 'Al enfriar, las moléculas van más despacio y el émbolo baja hasta que la presión vuelve a ser la de las pesas.',
    same: 'La temperatura no cambia, y el volumen tampoco.',
  },
  gaylussac: {
    up: 'El émbolo está trabado: las moléculas más rápidas chocan más veces y más fuerte, y la presión sube.',
    down: 'El émbolo está trabado: las moléculas más lentas chocan menos veces y con menos fuerza, y la presión baja.',
    same: 'La temperatura no cambia, y la presión tampoco.',
  },
}
