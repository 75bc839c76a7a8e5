import { statNumberLatex } from '../number-text.ts'
import { isBlank, readConf, readNumber, type Typed } from '../readers.ts'
import { zCritical } from './intervals.ts'
import type { ResultRow } from './test-result.ts'

/** How many data a mean or a proportion needs for a wanted precision. */

export interface SampleSizeResult {
  kind: 'size'
  name: string
  /** Rounded up. */
  n: number
  raw: number
  conf: number
  rows: ResultRow[]
  latex: string
  warnings: string[]
}

interface SizeInput {
  conf?: Typed
  /** The largest error that is allowed. */
  E: Typed
  /** The size of the population, for the finite-population correction. */
  N?: Typed
}

export function sampleSizeMean(input: SizeInput & { sigma: Typed }): SampleSizeResult {
  const conf = readConf(input.conf)
  const sigma = readNumber(input.sigma, 'σ', { min: 0, open: true })
  const E = readNumber(input.E, 'E (error máximo)', { min: 0, open: true })
  const z = zCritical(conf)
  const numbers = `\\frac{${statNumberLatex(z, 5)}\\cdot ${statNumberLatex(sigma)}}{${statNumberLatex(E)}}`
  return sizeResult(((z * sigma) / E) ** 2, input.N, {
    name: 'Tamaño de muestra para la media',
    conf,
    latex: `\\left(\\frac{z_{\\alpha/2}\\,\\sigma}{E}\\right)^2 = \\left(${numbers}\\right)^2`,
  })
}

/** Without an estimate of p, the size serves for any: that of p = 0.5. */
export function sampleSizeProportion(input: SizeInput & { p?: Typed }): SampleSizeResult {
  const conf = readConf(input.conf)
  const E = readNumber(input.E, 'E (error máximo)', { min: 0, max: 1, open: true })
  const p = isBlank(input.p) ? 0.5 : readNumber(input.p, 'p estimada', { min: 0, max: 1, open: true })
  const z = zCritical(conf)
  const numbers = `${statNumberLatex(z, 5)}^2\\cdot ${statNumberLatex(p)}\\cdot ${statNumberLatex(1 - p)}`
  return sizeResult((z * z * p * (1 - p)) / (E * E), input.N, {
    name: 'Tamaño de muestra para la proporción',
    conf,
    latex: `\\frac{z_{\\alpha/2}^2\\,p(1-p)}{E^2} = \\frac{${numbers}}{${statNumberLatex(E)}^2}`,
  })
}

function sizeResult(
  unlimited: number,
  population: Typed,
  { name, conf, latex }: Pick<SampleSizeResult, 'name' | 'conf' | 'latex'>,
): SampleSizeResult {
  const rows: ResultRow[] = [
    ['z crítico', zCritical(conf)],
    ['n sin redondear', unlimited],
  ]
  let raw = unlimited
  let worked = `n = ${latex}`
  if (!isBlank(population)) {
    const N = readNumber(population, 'N (población)', { integer: true, min: 1 })
    raw = unlimited / (1 + (unlimited - 1) / N)
    worked = `n_0 = ${latex} \\\\[10pt] n = \\frac{n_0}{1 + (n_0 - 1)/N} = ${statNumberLatex(raw)}`
    rows.push(['N (población)', N], ['n con corrección finita', raw])
  }
  // A hair above a whole number is rounding, not one more datum.
  const n = Math.ceil(raw - 1e-9 * Math.max(1, raw))
  rows.push(['n (redondeado hacia arriba)', n])
  return { kind: 'size', name, n, raw, conf, rows, latex: worked, warnings: [] }
}
