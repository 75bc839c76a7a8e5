import { builtinFunctionNames } from '../../../engines/tree/names.ts'
import { fromSubscript } from '../../../engines/tree/scripts.ts'
import { isFunctionName, LETTER, normalizeObjectName, SPANISH_FUNCTIONS } from './names.ts'

type Objects = readonly { name: string }[]

/** The names in a text, also in one that cannot be read. */
export const namesIn = (text: string, objects: Objects): string[] =>
  [...fromSubscript(text).matchAll(TOKEN)].flatMap(([, word]) => (word ? namesOf(word, objects) : []))

/** The text with another name for an object, set apart from what it would run together with. */
export function renameInText(typed: string, from: string, to: string, objects: Objects): string {
  if (!namesIn(typed, objects).includes(from)) return typed
  const text = fromSubscript(typed)
  return text.replace(TOKEN, (whole, word, at) => {
    const names = word ? namesOf(word, objects) : []
    if (!names.includes(from)) return whole
    const [before, after] = [text[at - 1] ?? '', text[at + whole.length] ?? '']
    const renamed = names.map((name) => (name === from ? to : name)).join(' ')
    const joinsBefore = /^e/i.test(renamed) && /[\d.]/.test(before)
    return (joinsBefore ? ' ' : '') + renamed + (IS_LETTER.test(after) ? ' ' : '')
  })
}

/** A word is one name, or letters written together: tu is t·u. */
function namesOf(word: string, objects: Objects): string[] {
  const isNamed = (name: string) => objects.some((object) => object.name === name)
  const name = normalizeObjectName(word)
  const isWord =
    isNamed(name) || isFunctionName(name) || name in SPANISH_FUNCTIONS || builtinFunctionNames.has(name)
  return !isWord && [...word].every(isNamed) ? [...word] : [name]
}

const TOKEN = new RegExp(`(?:\\d+(?:\\.\\d*)?|\\.\\d+)(?:[eE][+-]?\\d+)?|(${LETTER}+(?:_?\\d+)?)`, 'gu')
const IS_LETTER = new RegExp(LETTER)
