/*
 * Writes an expression tree back as text, for messages and names of operands. Each node has a
 * binding strength, and operand brackets a child that binds less than its place requires, so the
 * grouping survives being read again.
 */
import type { BinaryNode, VectorExprNode } from './parser.ts'

/** A text that reads back as the same expression. */
export function vectorExprSource(node: VectorExprNode): string {
  switch (node.k) {
    case 'num':
      return node.text
    case 'id':
      return node.name
    case 'tuple':
      return listSource(node.items)
    case 'call':
      if (node.name === 'factorial') return `${operand(node.items[0]!, ATOM)}!`
      return node.name + listSource(node.items)
    case 'abs':
      return `|${vectorExprSource(node.a)}|`
    case 'degrees':
      return `${operand(node.a, ATOM)}°`
    case 'neg':
      return `-${operand(node.a, SIGNED)}`
    case 'bin':
      return binarySource(node)
  }
}

const [SUM, PRODUCT, SIGNED, POWER, ATOM] = [0, 1, 2, 3, 4]

function binarySource({ op, a, b }: BinaryNode): string {
  if (op === '+' || op === '-') return `${operand(a, SUM)} ${op} ${operand(b, PRODUCT)}`
  // A power on either side is bracketed, as in 2^(3^2), but a negative exponent is not: 2^-3.
  if (op === '^') return `${operand(a, ATOM)}^${operand(b, b.k === 'neg' ? SIGNED : ATOM)}`
  const left = operand(a, PRODUCT)
  if (op) return left + op + operand(b, SIGNED)
  const right = operand(b, POWER)
  // Without brackets 2 beside 3 would read as 23, so it is written 2(3).
  if (/^[|\d.]/.test(right)) return `${left}(${right})`
  // A number may touch a name, as in 2u, unless the name starts with e: 2 e1 keeps its space,
  // since 2e1 is a number.
  const joinsSafely = right[0] === '(' || (/^-?[\d.]+$/.test(left) && !/^e/i.test(right))
  return left + (joinsSafely ? '' : ' ') + right
}

/** In brackets when it binds less than `least`. */
function operand(node: VectorExprNode, least: number): string {
  return binding(node) < least ? `(${vectorExprSource(node)})` : vectorExprSource(node)
}

function binding(node: VectorExprNode): number {
  if (node.k === 'degrees') return POWER
  if (node.k !== 'bin') return node.k === 'neg' ? SIGNED : ATOM
  return node.op === '+' || node.op === '-' ? SUM : node.op === '^' ? POWER : PRODUCT
}

const listSource = (items: VectorExprNode[]) => `(${items.map(vectorExprSource).join(', ')})`
