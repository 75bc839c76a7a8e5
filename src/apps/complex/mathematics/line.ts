/*
 * Turns a line of LaTeX into a number, a pole or an equation to be solved elsewhere. The text is
 * read into a tree, split at its equals signs, and each side becomes an expression whose free
 * names are compared with the stored variables. One side is evaluated at once; two sides are
 * written out as a request for the algebra engine. Remarks on angles are made from the same tree,
 * and can also be had for a bare text.
 */
import { namesShownIn } from '../../../domain/cas-commands/names-shown.ts'
import type { ComplexNumber } from '../../../engines/complex/number.ts'
import type { AngleUnit, CasRequest } from '../../../engines/engine.ts'
import { doubtfulAngle } from '../../../engines/text/degree-signs.ts'
import { readLatex } from '../../../engines/text/read-latex.ts'
import { calculusInLatex } from '../../../engines/text/wording.ts'
import { readLine as readText } from '../../../engines/tree/grammar.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import type { Tree } from '../../../engines/tree/tree.ts'
import { writeText } from '../../../engines/tree/write-text.ts'
import { type ComplexEnvironment, compileComplexTree } from '../../../kit/complex/compile.ts'
import { cleanComplex } from '../../../kit/complex/functions.ts'
import {
  type ComplexExprNode,
  complexDialect,
  complexExpression,
  freeVariables,
  withoutHabits,
} from '../../../kit/complex/parser.ts'
import { toCasText } from '../writing/cas-text.ts'
import { type ComplexStepPlan, chooseSteps } from '../writing/steps.ts'

/** What a line of the calculator comes to, the numbers of the plane in it, and what is said of its angles. */
export type Line = { named: [name: string, z: ComplexNumber][]; angles: string[] } & (
  | { kind: 'value'; value: ComplexNumber; plan: ComplexStepPlan }
  | { kind: 'pole' }
  | { kind: 'equation'; request: CasRequest; isPolynomial: boolean }
)

/** Works out a line as far as can be done without the algebra engine. Throws the sentence to show. */
export function readLine(latex: string, env: ComplexEnvironment, angle: AngleUnit): Line {
  const calculus = calculusInLatex(latex)
  if (calculus) throw new Error(calculus)
  // Also when it has no value, z1 is a name and not z·1.
  const places = [...latex.matchAll(/z_?\{?(\d+)/g)].map(([, place]) => `z${place}`)
  // The list holds ans and the numbered names even when they have no value, so that they are
  // reported as undefined and not solved for.
  const vars = ['ans', ...env.keys(), ...places]
  // iz, jX and Az are products.
  const shown = new Map([...namesShownIn(latex)].filter(([word]) => !/^[ij]|^.z$/.test(word)))
  // The names that are left in shown stay whole: ZT is one name, written Z_T.
  const dialect = { ...complexDialect(vars), shown }
  const written = readLatex(withoutHabits(latex), dialect)
  const sides = sidesOf(written).map((side) => complexExpression(side, vars))
  if (sides.length > 2) throw new Error('Escribe una sola ecuación.')
  const names = new Set(sides.flatMap((side) => [...freeVariables(side)]))
  const unknowns = [...names].filter((name) => !env.has(name))
  const named = [...env].filter(([name]) => names.has(name) && name !== 'ans')
  // A single side needs a value for each name. In an equation z may stay unknown, but z^2=z3 is
  // refused for z3.
  const lacking = unknowns.find((name) => sides.length === 1 || vars.includes(name))
  if (lacking) {
    throw new Error(
      `Variable no definida: «${withGreekSigns(lacking)}». Disponibles: ${[...env.keys()].join(', ') || 'ninguna'}.`,
    )
  }
  // Takes any node, so that chooseSteps can work out parts of the tree with the same variables and
  // unit.
  const evaluate = (node: ComplexExprNode) => compileComplexTree(node, { angle })(env)
  const told = { named, angles: remarksOnAngles(written, angle) }

  if (sides.length === 2) {
    // The request carries neither variables nor unit, so toCasText is given both to write them
    // into the text.
    const expr = sides.map((side) => toCasText(side, env, angle)).join('=')
    // With two unknowns, as in az=3+i, the equation does not count as a polynomial one.
    const isPolynomial = unknowns.length === 1 && sides.every((side) => isPolynomialIn(unknowns[0]!, side))
    return { kind: 'equation', request: { op: 'solve', expr, domain: 'complex' }, isPolynomial, ...told }
  }
  const tree = sides[0]!
  const value = cleanComplex(evaluate(tree))
  // Comes before the test for a finite value, so that 0/0 gets its own sentence and is not told as
  // a pole.
  if (value.isNaN()) throw new Error('Resultado indefinido (0/0 o forma indeterminada).')
  return value.isFinite()
    ? { kind: 'value', value, plan: chooseSteps(tree, evaluate, angle), ...told }
    : { kind: 'pole', ...told }
}

/** What is said of 5∠45 in radians; of a line, or of the text of a field. */
export function remarksOnAngles(line: Tree | string, angle: AngleUnit): string[] {
  const tree = typeof line === 'string' ? readText(withoutHabits(line), complexDialect([])) : line
  return doubtfulAngle(writeText(tree), angle).map((remark) => `${remark}.`)
}

/**
 * Recursion flattens chains: z=1=2 gives three sides, which readLine refuses.
 */
const sidesOf = (tree: Tree): Tree[] =>
  tree.kind === 'operation' && tree.sign === '=' ? tree.parts.flatMap(sidesOf) : [tree]

/**
 * Judges by the form of the tree, without simplifying. A part free of the unknown passes whatever
 * it contains, so 2∠45° may be a coefficient, while sin(z) fails because it is neither a negation
 * nor a binary operation.
 */
function isPolynomialIn(unknown: string, node: ComplexExprNode): boolean {
  const isConstant = (part: ComplexExprNode) => !freeVariables(part).has(unknown)
  if (node.t === 'var' || isConstant(node)) return true
  if (node.t === 'neg') return isPolynomialIn(unknown, node.a)
  if (node.t !== 'bin' || !isPolynomialIn(unknown, node.a)) return false
  // The exponent must be a literal whole number: z^z1 fails even when z1 holds 2.
  if (node.op === '^') return node.b.t === 'num' && Number.isInteger(node.b.v)
  // The left operand has passed by now. z/2 is accepted and 1/z is not.
  return node.op === '/' ? isConstant(node.b) : isPolynomialIn(unknown, node.b)
}
