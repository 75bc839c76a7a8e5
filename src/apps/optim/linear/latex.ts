/*
 * Writes a model and its standard form as LaTeX arrays. Both convert the names first and then pass
 * each row of coefficients through `sum`, so zero terms, signs and coefficients of 1 are treated
 * alike.
 */
import type { ExactFraction } from '../../../engines/exact/fraction.ts'
import { writeExpression } from './expression.ts'
import type { LpModel, Sign } from './model.ts'
import type { StandardForm } from './standard-form.ts'

export function lpModelToLatex({ sense, objName, vars, c, cons, sign, integer }: LpModel): string {
  const names = vars.map(variableLatex)
  const signed = (kind: Sign) => names.filter((_, j) => sign[j] === kind)
  const kinds: [string[], string][] = [
    [signed('pos'), ' \\ge 0'],
    [signed('neg'), ' \\le 0'],
    [signed('free'), '\\ \\text{libres}'],
    [names.filter((_, j) => integer[j]), ' \\in \\mathbb{Z}'],
  ]
  // A group without variables adds no note, so no stray comma or bare «≥ 0» appears.
  const notes = kinds.flatMap(([list, note]) => (list.length ? list.join(',') + note : []))
  const rows = cons.map(({ a, op, b }) => `${sum(a, names)} & ${RELATIONS[op]} & ${b.toLatex()}`)
  return array('l', [
    `\\text{${sense === 'max' ? 'Maximizar' : 'Minimizar'}}\\ ${variableLatex(objName)} = ${sum(c, names)}`,
    '\\text{sujeto a}',
    `\\quad ${array('rcl', rows)}`,
    `\\quad ${notes.join(',\\ ')}`,
  ])
}

export function standardFormToLatex({ cols, A, b, cmax, isMin }: StandardForm, objName: string): string {
  const names = cols.map(({ name }) => variableLatex(name))
  const artificials = names.filter((_, j) => cols[j]!.kind === 'a').join(',')
  // Stays '' when there are no artificial variables, and then adds nothing to the objective.
  const penalty = artificials && `\\ (\\text{+ penalización de } ${artificials})`
  const z = variableLatex(objName)
  return array('l', [
    `\\text{Max } ${isMin ? `(-${z})` : z} = ${sum(cmax, names)}${penalty}`,
    ...A.map((row, i) => `${sum(row, names)} = ${b[i]!.toLatex()}`),
    `${names.join(',')} \\ge 0`,
  ])
}

function variableLatex(name: string): string {
  // The first group is lazy, so all the final digits go to the index: x12 splits into x and 12,
  // s1* into s, 1 and *, and w'' into w and two primes.
  const [, word = '', index, marks] = /^(.+?)(\d*)('*|\*)$/.exec(name)!
  // An underscore must be escaped, or LaTeX would read it as a subscript.
  const stem = /^[a-z]$/i.test(word) ? word : `\\textit{${word.replaceAll('_', '\\_')}}`
  return `${stem}${index && `_{${index}}`}${marks === '*' ? '^{*}' : marks}`
}

const RELATIONS = { '<=': '\\le', '>=': '\\ge', '=': '=' }

const sum = (coefficients: ExactFraction[], names: string[]) =>
  writeExpression(coefficients, names, (size) => size.toLatex())

const array = (columns: string, rows: string[]) =>
  `\\begin{array}{${columns}}${rows.join('\\\\[2pt] ')}\\end{array}`
