/** Where angles are always in radians, a 30 or 360 may have lost its °: nobody measures 30 radians. */
import { readLine } from './grammar.ts'
import { trigFunctionNames } from './names.ts'
import { partsOf, type Tree } from './tree.ts'

/** Whether this is the numeral of an angle in degrees; 30.0 is meant as it stands. */
export function looksLikeDegrees(text: string): boolean {
  const [, digits = '0'] = /^\s*[-−]?(\d+)\s*$/.exec(text) ?? []
  return Number(digits) > 0 && Number(digits) % 15 === 0
}

/** The question about such a numeral. */
export const askDegrees = (numeral: string) =>
  `¿${numeral}° o ${numeral} radianes? Escribe ${numeral}°, o ${numeral}.0 si son radianes.`

/**
 * The letters that functions of angles take, in the engine's writing: the x of x·sin(x), of sin(2*x) and of sin(x/2), and not that
 * of sin(pi*x/12), which may be a time.
 */
export const anglesIn = (formula: string): string[] =>
  [...formula.matchAll(/(?:sin|cos|tan)\((?:\d+\*)?([A-Za-z]\w*)(?:\/\d+)?\)/g)].map(([, letter]) => letter!)

/** The first of those that functions of angles take in a formula. */
export function lostDegreesIn(text: string): string | undefined {
  try {
    return lostIn(readLine(text))
  } catch {
    // Whoever computes with it has words of his own, or says what is wrong.
    return undefined
  }
}

/** The 30 of sen(x + 30) and of x·sen 30. In sen 30x, and in cos(0,2(t − 30)), where t is a time, it is no angle. */
function lostIn(tree: Tree, isAngle = false): string | undefined {
  if (tree.kind === 'number') return isAngle && looksLikeDegrees(tree.digits) ? tree.digits : undefined
  const isSum = tree.kind === 'bracket' || (tree.kind === 'operation' && /^[-+]$/.test(tree.sign))
  const holdsAngle = tree.kind === 'call' ? trigFunctionNames.has(tree.name) : isAngle && isSum
  return partsOf(tree)
    .map((part) => lostIn(part, holdsAngle))
    .find(Boolean)
}
