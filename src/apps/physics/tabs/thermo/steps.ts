/*
 * Writes the worked conversion of one temperature as LaTeX steps with their reasons. First comes
 * the proportion between the fixed points, then the same with the datum put in, then one step for
 * each scale but the source. The temperature comes in Celsius whatever the source, so the datum
 * itself is worked out again by roundedIn.
 */
import { SCALE_IDS, type ScaleId, TemperatureScales } from '../../../../domain/physics/heat/temperature.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { alignedLatex as lines, measureLatex, operandLatex } from '../../kit/format.ts'
import { decimalsFor, roundedIn } from './readings.ts'

/** From the scale in which the temperature was given to all the others. */
export function conversionSteps(c: number, source: ScaleId): StepRecord[] {
  const value = (scale: ScaleId) => measureLatex(roundedIn(scale, c), '', 15)
  const result = (scale: ScaleId) =>
    `&= ${measureLatex(roundedIn(scale, c), TemperatureScales[scale].symbol, 15)}`
  const { a, b } = TemperatureScales[source]
  const zero = measureLatex(b, '', 15)
  // A scale reads a·C + b, so b is its ice point and 100·a its span up to boiling: Fahrenheit
  // gives (F − 32)/180. For Celsius b is 0 and the subtraction is left out.
  const fraction = (given: string) => `\\frac{${given}${b ? ` - ${zero}` : ''}}{${Math.round(100 * a)}}`
  // Degrees of Celsius size only need the zero moved; the others also take the factor 5/9.
  const toCelsius = (given: string) => (a === 1 ? `${given} - ${zero}` : `\\tfrac59\\,(${given} - ${zero})`)
  // All four are built, though the source's own is filtered out below. At 26.85 °C, F shows 48.33
  // + 32 = 80.33, and R starts from that F: 80.33 + 459.67 = 540.
  const conversions: Record<ScaleId, Omit<StepRecord, 'title'>> = {
    C: {
      latex: lines(`C &= ${toCelsius(source)}`, `&= ${toCelsius(value(source))}`, result('C')),
      why: source === 'F' ? 'Despejando C de la proporción: C = 100·(F − 32)/180.' : undefined,
    },
    F: {
      latex: lines(
        `F &= \\tfrac95\\,C + 32 = \\tfrac95\\cdot ${operandLatex(roundedIn('C', c), 15)} + 32`,
        `&= ${measureLatex(Number((1.8 * c).toFixed(decimalsFor(c))), '', 15)} + 32`,
        result('F'),
      ),
      why: 'Despejando F de la proporción: F − 32 = 180·C/100 = (9/5)·C.',
    },
    K: {
      latex: lines('K &= C + 273{,}15', `&= ${value('C')} + 273{,}15`, result('K')),
      why: 'El grado Celsius y el kelvin miden lo mismo: solo se corre el cero. Se dice «kelvin», no «grados kelvin».',
    },
    R: {
      latex: lines('R &= F + 459{,}67', `&= ${value('F')} + 459{,}67`, result('R')),
      why: 'Escala absoluta con grados del tamaño Fahrenheit (algunas ingenierías de habla inglesa).',
    },
  }
  return [
    {
      title: 'Proporción entre los puntos fijos',
      latex: lines('\\frac{C-0}{100-0} &= \\frac{F-32}{212-32}', '&= \\frac{K-273{,}15}{373{,}15-273{,}15}'),
      why: 'Del hielo que se funde al agua que hierve (a 1 atm) hay 100 divisiones en Celsius y en Kelvin, y 180 en Fahrenheit: la fracción recorrida es la misma en las tres.',
    },
    {
      title: 'Con el dato',
      latex: lines(
        `${fraction(source)} &= ${fraction(value(source))}`,
        `&= ${measureLatex(roundedIn('C', c) / 100, '', 10)}`,
      ),
      why: 'Fracción del intervalo hielo-ebullición: negativa por debajo del hielo, mayor que 1 por encima del agua hirviendo.',
    },
    ...SCALE_IDS.filter((scale) => scale !== source).map((scale) => ({
      title: TemperatureScales[scale].name,
      ...conversions[scale],
    })),
  ]
}
