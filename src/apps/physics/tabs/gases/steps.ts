import { isothermalWork } from '../../../../domain/physics/heat/ideal-gas.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { formatMeasure, alignedLatex as lines, measureLatex as num, operandLatex } from '../../kit/format.ts'
import type { Process } from './process.ts'

export function gasLawSteps(process: Process): StepRecord[] {
  const { law, s1, n } = process
  const lawSteps = law === 'boyle' ? boyleSteps : law === 'general' ? generalSteps : proportionalSteps
  return [
    kelvinStep(process),
    ...lawSteps(process),
    {
      title: 'Cantidad de gas (PV = nRT, en el SI)',
      latex: lines(
        'n &= \\frac{P_1V_1}{R\\,T_1}',
        `&= \\frac{${num(s1.P, 'Pa', DATA_DIGITS)}\\cdot ${num(s1.V, 'm³', DATA_DIGITS)}}{8{,}314\\,\\frac{\\mathrm J}{\\mathrm{mol\\,K}}\\cdot ${kelvin(s1.T)}}`,
        `&= ${num(n, 'mol')}`,
      ),
      why: 'Con R = 8,314 J/(mol·K) todo va en el SI: 1 atm = 101 325 Pa, 1 kPa = 1000 Pa y 1 L = 10⁻³ m³. n no cambia: el gas no entra ni sale.',
    },
  ]
}

function kelvinStep({ law, s1, s2, units: { T: unit } }: Process): StepRecord {
  const converted = ({ T }: typeof s1, at: number) => {
    const value = num(unit.of(T), '', DATA_DIGITS)
    const sum = {
      '°C': `${value} + 273{,}15 = `,
      '°F': `\\tfrac{5}{9}\\,(${value} - 32) + 273{,}15\\\\ &= `,
    }[unit.symbol]
    return `T_${at + 1} &= ${sum ?? ''}${kelvin(T)}`
  }
  return {
    title: 'La temperatura SIEMPRE en kelvin',
    latex: lines(...(law === 'boyle' ? [s1] : [s1, s2]).map(converted)),
    why:
      unit.symbol === 'K'
        ? 'Ya está en kelvin: la escala que empieza en el cero absoluto.'
        : 'Las leyes de los gases miden la temperatura desde el cero absoluto (−273,15 °C). En grados Celsius el 0 es solo el hielo fundiéndose: un cociente con °C da un resultado falso (y con 0 °C, una división entre cero).',
  }
}

function boyleSteps({ s1, s2, units: { P, V } }: Process): StepRecord[] {
  const change = trend(s1.V, s2.V)
  const product = (state: typeof s1) =>
    `${operandLatex(P.of(state.P), DATA_DIGITS)}\\cdot ${operandLatex(V.of(state.V), DATA_DIGITS)}`
  const constant = num(P.of(s1.P) * V.of(s1.V), `${P.symbol}·${V.symbol}`, 5)
  return [
    {
      title: 'Ley de Boyle-Mariotte (T y n constantes)',
      latex: lines('P_1V_1 &= P_2V_2', '\\Rightarrow\\ P_2 &= \\frac{P_1V_1}{V_2}'),
    },
    {
      title: 'Se sustituye',
      latex: lines(
        `P_2 &= \\frac{${P.latex(s1.P, DATA_DIGITS)}\\cdot ${V.latex(s1.V, DATA_DIGITS)}}{${V.latex(s2.V, DATA_DIGITS)}}`,
        `&= ${P.latex(s2.P)}`,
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

/** Charles and Gay-Lussac: the volume, or the pressure, goes as the absolute temperature. */
function proportionalSteps({ law, s1, s2, units }: Process): StepRecord[] {
  const [X, title, reasons] =
    law === 'charles'
      ? (['V', 'Ley de Charles (P y n constantes)', REASONS.charles] as const)
      : (['P', 'Ley de Gay-Lussac (V y n constantes)', REASONS.gaylussac] as const)
  const { T, [X]: unit } = units
  const wrong = formatMeasure((unit.of(s1[X]) * T.of(s2.T)) / T.of(s1.T), unit.symbol)
  const misleads = Math.abs(T.of(s1.T)) > 1e-9 && wrong !== unit.text(s2[X], 4)
  return [
    {
      title,
      latex: lines(
        `\\frac{${X}_1}{T_1} &= \\frac{${X}_2}{T_2}`,
        `\\Rightarrow\\ ${X}_2 &= ${X}_1\\,\\frac{T_2}{T_1}`,
      ),
    },
    {
      title: 'Se sustituye (en kelvin)',
      latex: lines(
        `${X}_2 &= ${unit.latex(s1[X], DATA_DIGITS)}\\cdot\\frac{${kelvin(s2.T)}}{${kelvin(s1.T)}}`,
        `&= ${unit.latex(s2[X])}`,
      ),
      why:
        reasons[trend(s1.T, s2.T)] +
        (misleads && T.symbol !== 'K' ? ` Con ${T.symbol} saldría ${wrong}: ¡falso!` : ''),
    },
  ]
}

function generalSteps({ s1, s2, units: { P, V } }: Process): StepRecord[] {
  return [
    {
      title: 'Ley general (n constante)',
      latex: lines(
        '\\frac{P_1V_1}{T_1} &= \\frac{P_2V_2}{T_2}',
        '\\Rightarrow\\ P_2 &= P_1\\,\\frac{V_1}{V_2}\\,\\frac{T_2}{T_1}',
      ),
    },
    {
      title: 'Se sustituye (en kelvin)',
      latex: lines(
        `P_2 &= ${P.latex(s1.P, DATA_DIGITS)}\\cdot\\frac{${V.latex(s1.V, DATA_DIGITS)}}{${V.latex(s2.V, DATA_DIGITS)}}`,
        `&\\quad\\cdot\\frac{${kelvin(s2.T)}}{${kelvin(s1.T)}}`,
        `&= ${P.latex(s2.P)}`,
      ),
      why: 'Junta las tres leyes: Boyle con el cociente de volúmenes y Gay-Lussac con el de temperaturas.',
    },
  ]
}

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
