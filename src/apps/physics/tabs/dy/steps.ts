/*
 * Writes out the two conversions as LaTeX steps. Both networks arrive already worked out; only the
 * part common to the three quotients is calculated again, to be shown, so the formulas here must
 * stay in line with the functions that did the conversion.
 */
import { formatTexNumber, formatTexOperand } from '../../../../domain/physics/electricity/electric-values.ts'
import type { Delta, Wye } from '../../../../domain/physics/electricity/resistor-networks.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { alignedLatex } from '../../kit/format.ts'

export function deltaToWyeSteps(delta: Delta, wye: Wye): StepRecord[] {
  const sum = delta.ab + delta.bc + delta.ca
  // `one` and `other` must be the two sides that meet at the node. For a, with sides of 10, 20 and
  // 30, that is ab·ca/Σ = 10·30/60 = 5.
  const branch = (node: keyof Wye, one: keyof Delta, other: keyof Delta) =>
    alignedLatex(
      `R_${node} &= \\frac{R_{${one}}R_{${other}}}{\\Sigma} = \\frac{${times(delta[one], delta[other])}}{${formatTexNumber(sum)}}`,
      `&= ${ohms(wye[node])}`,
    )
  return [
    {
      title: 'Suma del triángulo',
      latex: alignedLatex(
        '\\Sigma &= R_{ab} + R_{bc} + R_{ca}',
        `&= ${Object.values(delta)
          .map((R) => formatTexNumber(R))
          .join(' + ')} = ${ohms(sum)}`,
      ),
      why: 'Es el denominador común de las tres.',
    },
    {
      title: 'Cada resistencia de la estrella',
      latex: branch('a', 'ab', 'ca'),
      why: 'Producto de las dos resistencias del triángulo que tocan el nudo a, dividido entre la suma.',
    },
    { title: '', latex: branch('b', 'ab', 'bc') },
    { title: '', latex: branch('c', 'bc', 'ca') },
  ]
}

export function wyeToDeltaSteps(delta: Delta, wye: Wye): StepRecord[] {
  const { a, b, c } = wye
  const products = a * b + b * c + c * a
  // `opposite` is the node missing from `nodes`. A star of 10, 20 and 40 has P = 200 + 800 + 400 =
  // 1400, so ab = 1400/40 = 35.
  const side = (nodes: keyof Delta, opposite: keyof Wye) =>
    `R_{${nodes}} = \\frac{P}{R_${opposite}} = \\frac{${formatTexNumber(products)}}{${formatTexNumber(wye[opposite])}} = ${ohms(delta[nodes])}`
  return [
    {
      title: 'Suma de los productos de la estrella',
      latex: alignedLatex(
        'P &= R_aR_b + R_bR_c + R_cR_a',
        `&= ${times(a, b)} + ${times(b, c)} + ${times(c, a)}`,
        `&= ${ohms(products)}^2`,
      ),
      why: 'Es el numerador común de las tres.',
    },
    {
      title: 'Cada resistencia del triángulo',
      latex: side('ab', 'c'),
      why: 'P dividido entre la resistencia de la estrella que va al nudo de enfrente.',
    },
    { title: '', latex: side('bc', 'a') },
    { title: '', latex: side('ca', 'b') },
  ]
}

/**
 * The unit comes last, which lets the sum of products append `^2` and read as square ohms.
 */
const ohms = (R: number) => `${formatTexNumber(R)}\\ \\Omega`
const times = (one: number, other: number) => `${formatTexOperand(one)}\\cdot ${formatTexOperand(other)}`
