import { readDegrees, readNumber } from '../../engines/typed/numbers.ts'

/** Something that is given by a few measures: a figure, a shaded area, a solid. */
export interface Measured<Result> {
  name: string
  params: readonly Param[]
  /** Throws the sentence that says why the measures give no such thing. */
  build(measures: Measures): Result
}

export type Param = readonly [key: string, label: string, initial: number]
export type Measures = Readonly<Record<string, number>>

/** A typed measure. The one called `ang` is in degrees, with their sign or without it. */
export const readMeasure = (key: string | undefined, text: string, readLength = readNumber) =>
  key === 'ang' ? readDegrees(text) : readLength(text)

/** Makes the entries of a catalogue. Their measures are positive, or else `refusal` is thrown. */
export const measuring =
  <Result>() =>
  <Key extends string>(
    name: string,
    labels: Readonly<Record<Key, readonly [label: string, initial: number]>>,
    build: (measures: Readonly<Record<Key, number>>) => Result,
    refusal = 'Las medidas deben ser números positivos.',
  ): Measured<Result> => ({
    name,
    params: (Object.keys(labels) as Key[]).map((key) => [key, ...labels[key]] as const),
    build(measures) {
      const values = (Object.keys(labels) as Key[]).map((key) => measures[key]!)
      const arePositive = values.every((value) => value > 0)
      demand(arePositive, refusal)
      const areComputable = values.every((value) => value > 1e-50 && value < 1e50)
      demand(areComputable, 'Hay medidas demasiado grandes o demasiado pequeñas.')
      return build(measures)
    },
  })

export function demand(condition: unknown, refusal: string): asserts condition {
  if (!condition) throw new Error(refusal)
}

export function demandSides(n: number, most: number): void {
  demand(
    Number.isInteger(n) && n >= 3 && n <= most,
    `El número de lados debe ser un entero entre 3 y ${most}.`,
  )
}

/** The regular polygon of n sides of length l. */
export function regularPolygon(n: number, l: number) {
  const apothem = l / (2 * Math.tan(Math.PI / n))
  return { apothem, radius: l / (2 * Math.sin(Math.PI / n)), area: (n * l * apothem) / 2 }
}
