import { LEVELS, PRODUCT, SIGNED, SUM } from './levels.ts'
import { CLOSING, grouped, type Operation, type Tree, ungrouped } from './tree.ts'

/** How a reader of text wants a part spelt that has no plain spelling, or another one than here; undefined for all others. */
export type Spelling = (tree: Tree, write: (tree: Tree) => string) => string | undefined

const ATOM = 20

/** y(0) may be a value of y, a(x + 1) a call of a, and y(x)² the square of one: whoever reads on has names of its own. */
export const callsAsWritten: Spelling = (tree, write) => {
  if (tree.kind !== 'operation' || tree.sign) return undefined
  const [left, right] = tree.parts as [Tree, Tree]
  const isPower = right.kind === 'operation' && right.sign === '^'
  const argument = isPower ? right.parts[0]! : right
  // x|x| is a product.
  const inside = argument.kind === 'bracket' && /[([{]/.test(argument.open) && grouped(argument)
  const isCall = inside && (!isPower || inside.kind === 'name') && !isDifference(inside)
  return endsInLetter(left) && isCall ? write(left) + write(right) : undefined
}

/** Nobody takes a function of h1 − h2 or v + v_o. But f(x1 + h) is one. */
const isDifference = (tree: Tree): boolean =>
  tree.kind === 'operation' &&
  /^[-+]$/.test(tree.sign) &&
  tree.parts.some((part) => (part.kind === 'name' ? /^[^xta].*[\d_]/.test(part.name) : isDifference(part)))

const endsInLetter = (tree: Tree): boolean =>
  tree.kind === 'name'
    ? tree.name.length === 1 || tree.name === 'delta'
    : (isProduct(tree) || isNegative(tree)) && endsInLetter((tree as Operation).parts.at(-1)!)

/**
 * A tree as text with one reading for whoever reads on: every product has its sign, every argument its brackets, numbers have
 * decimal points and functions one name.
 */
export function writeText(tree: Tree, spelling: Spelling = () => undefined): string {
  const inside = (part: Tree, least: number) => (levelOf(part) < least ? `(${write(part)})` : write(part))
  const list = (parts: readonly Tree[]) => parts.map((part) => write(ungrouped(part))).join(', ')

  function write(part: Tree): string {
    const own = spelling(part, write)
    if (own !== undefined) return own
    switch (part.kind) {
      case 'number':
        return part.digits
      case 'angle':
        return `(${part.parts.map((digits, k) => (k ? `${digits}/${60 ** k}` : digits)).join('+')})°`
      case 'name':
        return part.name
      case 'text':
        return `"${part.text}"`
      case 'gap':
        return '□'
      case 'entry':
        return `${write(part.of)}[${list(part.places)}]`
      case 'bracket':
        return `${part.open}${part.rows.map((row) => row.map(write).join(', ')).join('; ')}${CLOSING[part.open] ?? ''}`
      case 'call':
        return called(part)
      case 'operation':
        return computed(part)
    }
  }

  function called({ name, parts, power, isOwn }: Tree & { kind: 'call' }): string {
    const [argument, index] = parts
    const base = index && ungrouped(index)
    const isDecimal = !isOwn && name === 'log' && (!base || (base.kind === 'number' && base.digits === '10'))
    const call = isDecimal && argument ? `log10(${list([argument])})` : `${name}(${list(parts)})`
    return power ? `(${call})^${inside(ungrouped(power), ATOM)}` : call
  }

  function computed(part: Tree & { kind: 'operation' }): string {
    const { sign, parts } = part
    const [first, second] = parts as [Tree, Tree?]
    if (sign === '√') {
      const index = second?.kind === 'number' ? second.digits : undefined
      if (!second) return `sqrt(${list([first])})`
      return index === '3' ? `cbrt(${list([first])})` : `nthRoot(${list(parts)})`
    }
    if (sign === '?') return `${inside(first, 2)} ? ${inside(second!, SUM)} : ${write(parts[2]!)}`
    if (!second) {
      if (sign === '-') return `-${inside(first, SIGNED)}`
      return sign === 'not'
        ? `not ${inside(first, 5)}`
        : `${inside(first, ATOM)}${sign === 'ᵀ' ? '^T' : sign}`
    }
    if (sign === '^' || sign === '.^')
      return `${inside(first, ATOM)}${sign}${inside(ungrouped(second), ATOM)}`
    // a_(n-1)
    if (sign === '_') return `${write(first)}_(${write(ungrouped(second))})`
    if (sign === '∠') return `${inside(first, ATOM)}∠${inside(second, ATOM)}`
    const level = LEVELS.get(sign || '*') ?? PRODUCT
    const between = SIGNS[sign] ?? (/^[a-z]/i.test(sign) || level < SUM ? ` ${sign} ` : sign)
    const left = inside(first, level)
    // 5! = 120 is not 5 ≠ 120.
    const isUnclear = left.endsWith('!') && between.startsWith('=')
    const right = isProduct(part) && isFactor(second) ? level : level + 1
    // Of 1/2% nobody can tell what it is.
    const isPercentage = between === '/' && second.kind === 'operation' && second.sign === '%'
    return `${left}${isUnclear ? ' ' : ''}${between}${inside(second, isPercentage ? ATOM : right)}`
  }

  return write(tree)
}

const SIGNS: Record<string, string> = {
  '': '*',
  '..': ':',
  '·': '*',
  '×': '*',
  '÷': '/',
  ':': '/',
  '=': '=',
  ':=': ':=',
}

/** 2·(a·b) and 2·(a/b) need no brackets. */
const isFactor = (tree: Tree) => isProduct(tree) || (tree.kind === 'operation' && tree.sign === '/')

const isNegative = (tree: Tree) => tree.kind === 'operation' && tree.sign === '-' && tree.parts.length === 1

const isProduct = (tree: Tree) => tree.kind === 'operation' && /^[*·×]?$/.test(tree.sign)

/** How tightly a written part holds together. */
function levelOf(tree: Tree): number {
  if (tree.kind === 'call') return tree.power ? ATOM - 1 : ATOM
  if (tree.kind !== 'operation' || tree.sign === '√') return ATOM
  if (tree.sign === '?') return 0
  if (tree.parts.length === 1) return tree.sign === '-' ? SIGNED : tree.sign === 'not' ? 4 : ATOM - 1
  return /^(?:\.?\^|∠|_)$/.test(tree.sign) ? ATOM - 1 : (LEVELS.get(tree.sign || '*') ?? PRODUCT)
}
