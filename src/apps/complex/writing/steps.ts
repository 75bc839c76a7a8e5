import type { ComplexNumber } from '../../../engines/complex/number.ts'
import type { AngleUnit, StepRecord } from '../../../engines/engine.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { cleanComplex, nthRoots } from '../../../kit/complex/functions.ts'
import type { ComplexExprNode } from '../../../kit/complex/parser.ts'
import { formatAngleLatex, formatExactReal, isWholeReal } from './exact-real.ts'
import {
  binomialLatex,
  binomialSign,
  decimalLatex,
  equals,
  operand,
  polarLatex,
  polarSign,
  signed,
  trigLatex,
} from './forms.ts'

export const MAX_ROOT_INDEX = 24

export interface ComplexStepPlan {
  title?: string
  steps: StepRecord[]
  roots?: ComplexNumber[]
}

/** What there is to explain about the last operation of an expression: a division, a root or a power. */
export function chooseSteps(
  tree: ComplexExprNode,
  evaluate: (node: ComplexExprNode) => ComplexNumber,
  unit: AngleUnit,
): ComplexStepPlan {
  const numberAt = (node: ComplexExprNode) => cleanComplex(evaluate(node))
  function rootPlan(radicand: ComplexExprNode, index: ComplexNumber | number): ComplexStepPlan {
    const real = typeof index === 'number' ? index : index.im === 0 ? index.re : Number.NaN
    const n = Math.round(real)
    if (!(Math.abs(real - n) <= 1e-12 && n >= 2 && n <= MAX_ROOT_INDEX)) return { steps: [] }
    const z = numberAt(radicand)
    const title = `Raíces ${ROOT_NAMES[n - 2] ?? `de índice ${n}`} (De Moivre)`
    return { title, steps: rootSteps(z, n, unit), roots: nthRoots(z, n) }
  }

  if (tree.t === 'call' && tree.name === 'sqrt') return rootPlan(tree.args[0]!, 2)
  if (tree.t === 'call' && tree.name === 'nthRoot') return rootPlan(tree.args[0]!, numberAt(tree.args[1]!))
  if (tree.t !== 'bin') return { steps: [] }
  const [a, b] = [numberAt(tree.a), numberAt(tree.b)]
  // Beyond these sizes the products of the steps would overflow, or vanish.
  const isWritable = [a, b].every((z) => z.abs() === 0 || Math.abs(Math.log10(z.abs())) < 150)
  if (tree.op === '/' && b.im !== 0 && isWritable) {
    return { title: 'División por el conjugado', steps: divisionSteps(a, b) }
  }
  if (tree.op !== '^' || b.im !== 0 || !a.isFinite()) return { steps: [] }
  const n = b.re
  if (Number.isInteger(n) && Math.abs(n) >= 2 && Math.abs(n) <= 100 && tree.a.t !== 'const' && a.abs() > 0) {
    return { title: 'Potencia por De Moivre', steps: powerSteps(a, n, unit) }
  }
  return rootPlan(tree.a, 1 / n)
}

export function divisionSteps(a: ComplexNumber, b: ComplexNumber): StepRecord[] {
  const conjugate = decimalLatex(b.conj())
  const numerator = cleanComplex(a.mul(b.conj()))
  const denominator = b.re ** 2 + b.im ** 2
  const [top, bottom] = [decimalLatex(numerator), writeNumber(denominator).latex]
  const timesConjugate = (z: ComplexNumber) => {
    const factor = decimalLatex(z)
    return `${/^\d+$/.test(factor) ? `${factor}\\cdot` : `\\left(${factor}\\right)`}\\left(${conjugate}\\right)`
  }
  const square = (x: number) => `${operand(writeNumber(x).latex)}^{2}`
  return [
    {
      title: 'Multiplicar por el conjugado',
      latex: `\\frac{${decimalLatex(a)}}{${decimalLatex(b)}}\\cdot\\frac{${conjugate}}{${conjugate}}`,
      why: 'Multiplicar arriba y abajo por el conjugado del denominador lo vuelve real: (c+di)(c−di) = c² + d².',
    },
    { title: 'Numerador', latex: `${timesConjugate(a)} = ${top}` },
    {
      title: 'Denominador',
      latex: `${timesConjugate(b)} = ${square(b.re)} + ${square(Math.abs(b.im))} = ${bottom}`,
    },
    {
      title: 'Separar parte real e imaginaria',
      latex: `\\frac{${top}}{${bottom}} ${binomial(numerator.scale(1 / denominator))}`,
    },
  ]
}

function powerSteps(z: ComplexNumber, n: number, unit: AngleUnit): StepRecord[] {
  const [r, theta] = [z.abs(), z.arg()]
  const multiple = operand(`${n}\\theta`)
  return [
    { title: 'Forma polar', latex: `z ${polarSign(z, unit)} ${trigLatex(r, theta, unit)}` },
    {
      title: 'Fórmula de De Moivre',
      latex: `z^{${n}} = r^{${n}}\\left(\\cos ${multiple} + i\\sin ${multiple}\\right)`,
      why: 'Al multiplicar complejos los módulos se multiplican y los argumentos se suman.',
    },
    { title: 'Sustituir', latex: `z^{${n}} ${polarSign(z, unit)} ${trigLatex(r ** n, n * theta, unit)}` },
    { title: 'Forma binómica', latex: `z^{${n}} ${binomial(cleanComplex(z.powInt(n)))}` },
  ]
}

export function rootSteps(radicand: ComplexNumber, n: number, unit: AngleUnit): StepRecord[] {
  const z = cleanComplex(radicand)
  const [r, theta] = [z.abs(), z.arg()]
  if (r === 0) {
    const why =
      '0 no tiene argumento, y ningún otro número tiene una potencia nula: todas sus raíces coinciden.'
    return [{ title: 'Raíces de 0', latex: `w^{${n}} = 0 \\;\\Rightarrow\\; w = 0`, why }]
  }
  const size = formatExactReal(r ** (1 / n))
  const root = n === 2 ? '\\sqrt' : `\\sqrt[${n}]`
  const angle = `\\frac{\\theta + ${PERIODS[unit]}k}{${n}}`
  return [
    { title: 'Forma polar', latex: `z ${polarSign(z, unit)} ${polarLatex(z, unit)}` },
    {
      title: 'Fórmula de De Moivre para raíces',
      latex: `w_k = ${root}{r}\\left(\\cos${angle} + i\\sin${angle}\\right),\\quad k = 0, \\dots, ${n - 1}`,
      why:
        n > 1
          ? `Hay exactamente ${n} raíces distintas: todas con el mismo módulo, separadas por ${partOfTurn(n, unit)}.`
          : 'Con n = 1 hay una sola raíz: el propio z.',
    },
    {
      title: 'Módulo común',
      latex: `${root}{${formatExactReal(r)}} ${equals(isWholeReal(r ** (1 / n)))} ${size}`,
    },
    ...nthRoots(z, n).map((w, k) => ({
      title: `k = ${k}`,
      latex: `w_{${k}} ${polarSign(w, unit)} ${size}\\angle ${signed(formatAngleLatex((theta + 2 * Math.PI * k) / n, unit))} ${binomial(cleanComplex(w))}`,
    })),
  ]
}

const binomial = (w: ComplexNumber) => `${binomialSign(w)} ${binomialLatex(w)}`

const PERIODS = { rad: '2\\pi ', deg: '360^{\\circ}', grad: '400' }
const ROOT_NAMES = 'cuadradas cúbicas cuartas quintas sextas séptimas octavas novenas décimas'.split(' ')

/** 2π/n, as plain text. */
function partOfTurn(n: number, unit: AngleUnit): string {
  if (unit === 'deg') return `${writeNumber(360 / n).text}°`
  if (unit === 'grad') return `${writeNumber(400 / n).text} gon`
  return n === 2 ? 'π' : n % 2 ? `2π/${n}` : `π/${n / 2}`
}
