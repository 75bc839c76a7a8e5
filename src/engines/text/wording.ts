import type { AngleUnit } from '../engine.ts'
import type { ErrorCode } from '../tree/formula-error.ts'

/** "1 fila", "12.345 filas", "2 veces". */
export const counted = (count: number, one: string, many = `${one}s`) =>
  `${count.toLocaleString('es-ES')} ${count === 1 ? one : many}`

export const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

/** What was thrown, as a text. */
export const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

/** An answer in the words of people, where the engines say true or False. */
export const withSpanishTruth = (answer: string): string => TRUTHS[answer.toLowerCase()] ?? answer
const TRUTHS: Record<string, string> = { true: 'verdadero', false: 'falso' }

/** The answer to a name without a value; advice may follow. */
export const undefinedVariable = (name: string) => `La variable «${name}» no está definida.`

/** What that error is about: a letter may be meant to stay one, a word was to be defined. */
export const undefinedCode = (name: string): ErrorCode =>
  /^[A-Za-z](?:\d+|_\w+)?$/.test(name) ? 'no-value' : 'no-definition'

/** Why a line cannot go on from x = 2 or x = −2. */
export const SEVERAL_VALUES =
  'La última respuesta tiene varios valores: escribe el que quieras en lugar de «ans».'

export const ANGLE_NAMES: Readonly<Record<AngleUnit, string>> = {
  rad: 'radianes',
  deg: 'grados',
  grad: 'gradianes',
}

/** What the keys of calculus write, each with the name of what it computes. */
export const CALCULUS_CALLS: ReadonlyMap<string, string> = new Map([
  ['diff', 'Las derivadas'],
  ['integrate', 'Las integrales'],
  ['limit', 'Los límites'],
  ['sum', 'Los sumatorios'],
])

const OTHER_WORDS: ReadonlyMap<string, string> = new Map([
  ['derivar', 'diff'],
  ['derivada', 'diff'],
  ['integrar', 'integrate'],
  ['integral', 'integrate'],
  ['int', 'integrate'],
  ['lim', 'limit'],
  ['limite', 'limit'],
  ['límite', 'limit'],
  ['sumatorio', 'sum'],
])

/** Why a reader without calculus does not take a function; undefined when calculus is not the reason. */
export const calculusElsewhere = (name: string): string | undefined => {
  const word = name.toLowerCase()
  const subject = CALCULUS_CALLS.get(OTHER_WORDS.get(word) ?? word)
  return subject && `${subject} no se calculan aquí, sino en la Calculadora y en el CAS.`
}

/** The same for a formula in LaTeX. A d/dx with nothing to derive may be a quotient. */
export function calculusInLatex(latex: string): string | undefined {
  const [, call] = CALCULUS_SIGNS.find(([sign]) => sign.test(latex)) ?? []
  return call && calculusElsewhere(call)
}

const CALCULUS_SIGNS: [sign: RegExp, call: string][] = [
  [/\\d?frac\{d\}\{d\w\}\s*(?:[\w(]|\\(?:left|frac|sqrt|sin|cos|tan|ln|log)(?![a-z]))/, 'diff'],
  [/\\int(?![a-z])/, 'integrate'],
  [/\\sum(?![a-z])/, 'sum'],
  [/\\lim(?![a-z])/, 'limit'],
]

/** Why a graph does not take Y = x², which would have a slider for its Y. */
export const capitalAxis = (axis: string) =>
  `Escribe ${axis} en minúscula: ${axis.toUpperCase()} es otra letra, con su deslizador.`

/** Why a reader does not take what a key writes for the calculator. */
export const functionElsewhere = (name: string, numbers: string): string =>
  calculusElsewhere(name) ?? `«${name}» no se calcula aquí con ${numbers}, sino en la Calculadora.`

/** Why a graph does not take T = aT + 5x. */
export const ownName = (name: string) =>
  `«${name}» está en los dos lados. El de la derecha necesita otro nombre, como ${name}_a.`
