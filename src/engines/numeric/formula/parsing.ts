/** From text to the expression library's tree, which is still unchecked. Both readers throw what is wrong. */

import type { MathNode } from 'mathjs'
import { CALCULUS_CALLS } from '../../text/wording.ts'
import type { Dialect } from '../../tree/grammar.ts'
import { greekNames, nameWritten, quantityNamed } from '../../tree/names.ts'
import { fromSubscript } from '../../tree/scripts.ts'
import { mathNumber } from '../library.ts'
import { preprocess } from '../preprocess.ts'

/** If(condition, value, other value), also in Spanish and as spreadsheets have it. */
export const CHOICE_NAMES = ['If', 'if', 'IF', 'Si', 'si', 'SI']

export function parseTyped(
  text: string,
  declared: string[],
  around: Pick<Dialect, 'written' | 'shown'> = {},
): MathNode {
  const functions = [...CHOICE_NAMES, 'Heaviside', 'erfc', ...CALCULUS_CALLS.keys()]
  return mathNumber.parse(
    preprocess(text, { vars: declared, functions, hasWholeParts: true, variables: declared, ...around }),
  )
}

/** The engine writes every product, so its text needs no preprocessor; its pairs become calls of `tuple`. */
export function parseAnswer(text: string): MathNode {
  return mathNumber.parse(text.replaceAll('**', '^').replace(/(?<=[(,] ?)\(/g, 'tuple('))
}

/** The engines' name of a letter or quantity, as people write it: theta for θ, mu0 for μ₀, DeltaT for ΔT. */
export const plainName = (name: string): string =>
  nameWritten(fromSubscript(name.trim()).replaceAll('µ', 'μ'))

/** Whether a name is one Latin or Greek letter, with or without an index, or that of a quantity, as pH and ΔT. */
export function isLetter(name: string): boolean {
  const stem = name.replace(/(\d+|_[A-Za-z\d]+)$/, '')
  return /^[A-Za-z]$/.test(stem) || GREEK.includes(stem) || !!quantityNamed(name)
}

const GREEK = [...new Set(greekNames.values())].filter((name) => name !== 'pi')
