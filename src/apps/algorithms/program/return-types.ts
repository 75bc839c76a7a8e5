import { normalizeSearchText } from '../../../domain/quantities/search-text.ts'
import type { ReturnTypeId } from './blocks.ts'

/** What a program may promise to return. `spellings` are read besides the id, in any case and without accents. */
export const RETURN_TYPES: Record<ReturnTypeId, { label: string; spellings: string[]; python: string }> = {
  '': { label: 'cualquiera', spellings: ['cualquiera', 'ninguno'], python: '' },
  numero: { label: 'número', spellings: ['real', 'decimal', 'float'], python: 'float' },
  entero: { label: 'entero', spellings: ['int'], python: 'int' },
  complejo: { label: 'complejo', spellings: ['complex'], python: 'complex' },
  texto: { label: 'texto', spellings: ['cadena', 'str'], python: 'str' },
  logico: { label: 'lógico', spellings: ['booleano', 'bool'], python: 'bool' },
  vector: { label: 'vector', spellings: ['lista', 'list'], python: 'list' },
  matriz: { label: 'matriz', spellings: ['matrix'], python: 'list[list]' },
}

/** The type that a text names; null when it names none. */
export function readReturnType(text: string): ReturnTypeId | null {
  const word = normalizeSearchText(text.trim())
  const ids = Object.keys(RETURN_TYPES) as ReturnTypeId[]
  return ids.find((id) => id === word || RETURN_TYPES[id].spellings.includes(word)) ?? null
}
