import { eachFunction } from '../functions.ts'
import { FormulaError } from '../tree/formula-error.ts'
import { readLine } from '../tree/grammar.ts'
import { SUM } from '../tree/levels.ts'
import { trigFunctionNames } from '../tree/names.ts'
import { type Operation, type Tree, ungrouped } from '../tree/tree.ts'
import { type Spelling, writeText } from '../tree/write-text.ts'
import { type CalculusName, isCalculusSign } from './calculus-signs.ts'
import type { DefinedNames } from './defined-names.ts'
import { dialectOf } from './engine-text.ts'
import { readLatex } from './read-latex.ts'
import { ANSWERS } from './text-to-latex.ts'

/** What a formula field holds, in words: "x al cuadrado más 1". */
export const spokenFormula = (latex: string, own?: DefinedNames): string =>
  said(latex.replace(/[\\{}]/g, ' '), () =>
    readLatex(latex.replaceAll('\\placeholder{}', '\\mathrm{hueco}'), {
      ...dialectOf(latex, own),
      signs: TWOFOLD,
      isDraft: true,
    }),
  )

/** They are drawn in formulas that stand there to be read. */
const TWOFOLD = new Map([...'±∓'].map((sign) => [sign, SUM] as const))

/** A formula of the engines' in words: "5 por raíz de 2". */
export const inWords = (text: string): string =>
  SENTENCE.test(text) ? text : said(text, () => readLine(text.replaceAll('**', '^'), ANSWERS))
const SENTENCE = /\p{L}{2,} \p{L}{2,}/u

/** `text` is for what cannot be read as a formula. */
function said(text: string, read: () => Tree): string {
  let formula = text
  try {
    if (text.trim()) formula = writeText(read(), asRead)
  } catch (error) {
    if (!(error instanceof FormulaError)) throw error
  }
  return formula
    .replace(SIGN, (sign) => ` ${SIGNS.get(sign)} `)
    .replace(/(?<=^|[\s[{])\s+|\s+(?=[\]},;]|$)/g, '')
}

/**
 * As a teacher reads it aloud: what a function, a root or an exponent holds ends with its term, and brackets are said where it
 * goes on. So e^(2x) is "e elevado a 2 x", and e⁴·x "e elevado a 4 por x".
 */
const asRead: Spelling = (tree, write) => {
  const held = (part: Tree) => {
    const inside = ungrouped(part)
    return isTerm(inside) ? write(inside) : `(${write(inside)})`
  }
  const raised = (exponent: Tree) => {
    const inside = ungrouped(exponent)
    return (inside.kind === 'number' && POWERS[inside.digits]) || ` elevado a ${held(exponent)}`
  }
  switch (tree.kind) {
    case 'gap':
      return ''
    case 'text':
      return tree.text
    case 'number':
      return tree.digits.replace(/e\+?/i, ' por 10 elevado a ')
    case 'name':
      return NAMES.get(tree.name) ?? tree.name.replace('_', ' sub ')
    case 'angle':
      return tree.parts.map((part, at) => `${part} ${ANGLE_PARTS[at]}`).join(' ')
    case 'bracket':
      return BARS.has(tree.open) ? `${BARS.get(tree.open)} de ${held(tree.rows[0]![0]!)}` : undefined
    case 'call': {
      const { name, parts, power } = tree
      if (name === 'nthRoot') return write({ kind: 'operation', sign: '√', parts })
      if (isCalculusSign(tree)) return CALCULUS[tree.name](parts.map(held))
      const [of, base] = parts
      const hasBase = name === 'log' && of && base
      const list = hasBase || parts.length === 1 ? held(of!) : `(${parts.map(write).join(', ')})`
      return `${FUNCTIONS.get(name) ?? name}${hasBase ? ` en base ${held(base)}` : ''}${power ? raised(power) : ''} de ${list}`
    }
    case 'operation': {
      const [first, second] = tree.parts as [Tree, Tree?]
      if (tree.sign === '√') return `raíz ${second ? `de índice ${held(second)} ` : ''}de ${held(first)}`
      const isNumber = second && ungrouped(second).kind === 'number'
      if (tree.sign === '^' && isNumber && first.kind === 'call' && trigFunctionNames.has(first.name))
        return write({ ...first, power: second! })
      if (tree.sign === '∠') return `${held(first)}∠${held(second!)}`
      if (tree.sign === '^')
        return `${isWord(first) ? write(first) : `(${write(ungrouped(first))})`}${raised(second!)}`
      return isMultiple(tree) ? tree.parts.map(write).join(' ') : undefined
    }
  }
}

const isWord = (tree: Tree): boolean =>
  tree.kind === 'operation' ? tree.sign === '°' : /^(?:number|name|gap|text|angle)$/.test(tree.kind)
const isPower = (tree: Tree): tree is Operation =>
  tree.kind === 'operation' && tree.sign === '^' && isWord(tree.parts[0]!)

/** 2x, 3x² and xy, which are said without "por". */
const isMultiple = (tree: Tree): boolean => {
  if (tree.kind !== 'operation' || !/^[*·]?$/.test(tree.sign)) return false
  const [left, right] = tree.parts as [Tree, Tree]
  const isFactor = left.kind === 'number' || (!tree.sign && (left.kind === 'name' || isMultiple(left)))
  return isFactor && (right.kind === 'name' || (isPower(right) && right.parts[0]!.kind === 'name'))
}

const isTerm = (tree: Tree): boolean => {
  if (tree.kind === 'operation' && tree.sign === '-' && tree.parts.length === 1) return isTerm(tree.parts[0]!)
  return isWord(tree) || isPower(tree) || isMultiple(tree)
}

const POWERS: Readonly<Record<string, string>> = { 2: ' al cuadrado', 3: ' al cubo' }
const ANGLE_PARTS = ['grados', 'minutos', 'segundos']

/** Each with what is said for it. */
const words = (list: string): ReadonlyMap<string, string> =>
  new Map([...list.matchAll(/([^\s,]+) ([^,]+)/g)].map(([, sign = '', said = '']) => [sign, said]))

const NAMES = words('Infinity infinito, oo infinito')
const BARS = words('| valor absoluto, ‖ norma, ⌊ parte entera, ⌈ parte entera por exceso')
const FUNCTIONS = new Map([...eachFunction('said'), ['det', 'determinante']])
const SIGNS = words(
  `+ más, - menos, * por, / entre, ^ elevado a, ° grados, % por ciento, ! factorial, ' prima, ^T traspuesta,
  = igual a, := se define como, -> en, <= menor o igual que, >= mayor o igual que, < menor que, > mayor que,
  != distinto de, ≈ aproximadamente igual a, ∠ con ángulo, ± más menos, ∓ menos más,
  ( abre paréntesis, ) cierra paréntesis`,
)
const SIGN = /[:<>]=|!=|->|\^T|[-+*/^°%=<>≈!∠±∓()']/g

const SIDES: Readonly<Record<string, string>> = { '+': ' por la derecha', '-': ' por la izquierda' }
const CALCULUS: Readonly<Record<CalculusName, (parts: string[]) => string>> = {
  integrate: ([f, x, from, to]) =>
    `integral ${from ? `entre ${from} y ${to} ` : ''}de ${f} diferencial de ${x}`,
  summation: ([f, k, from, to]) => `suma desde ${k} igual a ${from} hasta ${to} de ${f}`,
  product: ([f, k, from, to]) => `producto desde ${k} igual a ${from} hasta ${to} de ${f}`,
  limit: ([f, x, to, side = '']) => `límite cuando ${x} tiende a ${to}${SIDES[side] ?? ''} de ${f}`,
  diff: ([f, x, times]) => `derivada ${times ? `de orden ${times} ` : ''}respecto a ${x} de ${f}`,
}
