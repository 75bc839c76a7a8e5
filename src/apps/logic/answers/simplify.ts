import { formulaToText, formulaVariables, parseSwitching } from '../../../domain/logic/formula.ts'
import {
  booleanText,
  type Implicant,
  implicantPattern,
  implicantTerm,
  minimizeBoolean,
  parseMintermList,
} from '../../../domain/logic/minimize.ts'
import { formulaMinterms } from '../../../domain/logic/truth.ts'
import type { ReadField } from '../../../kit/frames/controls.ts'
import { badge, card, fold, note, paragraphOf, warning } from '../../../kit/frames/kit/blocks.ts'
import type { LogicState } from '../state.ts'
import { minimizeSteps } from './minimize-steps.ts'
import { someOf, typeset } from './parts.ts'

export type Solution = ReturnType<typeof solveMinimization>

/** Books write both in one line: Σm(0, 2, 8) + d(5, 7). */
const FREE_TOO = /\s*\+\s*Σ?\s*d(?=\s*\()/

/** The rows that a function must hold in, those that are free, and its shortest expressions. */
export function solveMinimization({ simpMode, simpOnes, simpDcs }: LogicState, read: ReadField<LogicState>) {
  const formula = simpMode === 'formula' ? read('simpFormula', parseSwitching) : undefined
  const largest = formula ? 0 : Math.max(0, ...(`${simpOnes} ${simpDcs}`.match(/\d+/g) ?? []).map(Number))
  const named = formula ? formulaVariables(formula) : read('simpVars', (text) => readVariables(text, largest))
  const vars = formula ? named : enoughFor(largest, named)
  if (!vars.length) throw new Error('La fórmula no tiene variables.')
  if (vars.length > 10) throw new Error('Máximo 10 variables para simplificar.')
  const rowsOf = (text: string) => parseMintermList(text, vars.length)
  const [wanted = [], written = []] = formula
    ? [formulaMinterms(formula, vars)]
    : read('simpOnes', (text) => text.split(FREE_TOO).map(rowsOf))
  const free = [...new Set([...written, ...read('simpDcs', rowsOf)])].sort((one, other) => one - other)
  const ones = wanted.filter((row) => !free.includes(row))
  // Beside a formula that is meant, unless nothing is left of it.
  const both = formula && ones.length ? [] : wanted.filter((row) => free.includes(row))
  return { formula, named, vars, ones, free, both, ...minimizeBoolean(vars, ones, free) }
}

/** The fields after a tap on a cell of the map: 0 → 1 → X → 0. */
export function afterTap({ vars, ones, free }: Solution, row: number): Partial<LogicState> {
  const listed = (rows: number[], has: boolean) =>
    [...rows.filter((other) => other !== row), ...(has ? [row] : [])]
      .sort((one, other) => one - other)
      .join(', ')
  return {
    simpMode: 'minterms',
    simpVars: vars.join(', '),
    simpOnes: listed(ones, !ones.includes(row) && !free.includes(row)),
    simpDcs: listed(free, ones.includes(row)),
  }
}

/** A group of the map: its pattern, and the term that it gives. */
export function groupText(implicant: Implicant, { vars }: Solution, kind: 'sop' | 'pos'): string {
  const term = formulaToText(implicantTerm(implicant, vars, kind))
  const isSum = kind === 'pos' && implicant.mask < 2 ** vars.length - 1
  return `${implicantPattern(implicant, vars.length)}  →  ${isSum ? `(${term})` : term}`
}

/** Typesetting more terms than these would hold the page up. */
const MOST_TYPESET = 16

export function minimalForms(solution: Solution) {
  const { formula, named, vars, ones, free, both, sop } = solution
  const side = (kind: 'sop' | 'pos') => {
    const { implicants, formula, isMinimal } = solution[kind]
    return [
      paragraphOf('lg-boolean')(badge(kind.toUpperCase()), ` ${booleanText(implicants, vars, kind)}`),
      implicants.length <= MOST_TYPESET
        ? typeset(formula)
        : note(`${implicants.length} términos: demasiados para escribirlos con conectivos.`),
      !isMinimal &&
        warning(
          'La búsqueda se detuvo antes de terminar: esta expresión es correcta, pero puede no ser mínima.',
        ),
    ]
  }
  const rows = `Σm(${someOf(ones)})${free.length ? ` + d(${someOf(free)})` : ''} · variables ${vars.join(', ')}`
  return [
    vars.length > named.length &&
      note(`${named.join(', ')} no bastan para estos números: las variables son ${vars.join(', ')}.`),
    both.length > 0 &&
      warning(`Con valor 1 y también en «Indiferencias X»: ${someOf(both)}. Ahí manda la X.`),
    card('Expresión mínima', side('sop'), side('pos'), formula && note(rows)),
    fold('Quine-McCluskey paso a paso', () => minimizeSteps(sop.qm, vars.length, ones)),
  ]
}

const LETTERS = 'ABCDEFGHIJ'

/** The named ones, or those that a function with such a row has: the names may be of a smaller one. */
function enoughFor(largest: number, named: string[]): string[] {
  const needed = largest.toString(2).length
  return needed <= named.length || needed > LETTERS.length ? named : [...LETTERS.slice(0, needed)]
}

/** Letters written together, xyz, are as many variables: no table has a single one, and none fewer than its rows need. */
function readVariables(text: string, largest: number): string[] {
  if (/^\s*\d+\s*$/.test(text)) {
    if (Number(text) < 1 || Number(text) > 10) throw new Error('Entre 1 y 10 variables.')
    return [...LETTERS.slice(0, Number(text))]
  }
  const words = text.split(/[\s,;]+/).filter(Boolean)
  const isJoined = words.length === 1 || largest >= 2 ** words.length
  const letters = isJoined && /^(?:\p{L}[\d₀-₉]*)+$/u.test(words.join(''))
  const names = letters ? words.join('').match(/\p{L}[\d₀-₉]*/gu)! : words
  if (!names.length) throw new Error('Escribe las variables (A, B, C) o su número.')
  const odd = names.find((name) => !/^\p{L}[\p{L}\d₀-₉_]*$/u.test(name))
  if (odd) throw new Error(`«${odd}» no es una variable. Una fórmula se escribe en «Desde una fórmula».`)
  if (new Set(names).size < names.length) throw new Error('Hay variables repetidas.')
  if (names.length > 10) throw new Error('Máximo 10 variables.')
  return names
}
