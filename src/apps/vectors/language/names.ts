import { fromSubscript, subscriptDigits } from '../../../engines/text/scripts.ts'

const VECTOR_FUNCTIONS = [
  ...[
    'dot',
    'cross',
    'cross2',
    'det',
    'norm',
    'mag',
    'abs',
    'unit',
    'versor',
    'angle',
    'proj',
    'comp',
    'perp',
  ],
  ...[
    'triple',
    'mixto',
    'dist',
    'vec',
    'area',
    'sqrt',
    'sin',
    'cos',
    'tan',
    'asin',
    'acos',
    'atan',
    'ln',
    'exp',
  ],
] as const
export type FunctionName = (typeof VECTOR_FUNCTIONS)[number]

export const VECTOR_CONSTANTS = ['pi', 'π']

export const isFunctionName = (name: string): name is FunctionName =>
  VECTOR_FUNCTIONS.includes(name as FunctionName)

export const LETTER = '[A-Za-zα-ωΑ-Ω]'

/** F1 is shown as F₁. */
export const nameLabel = (name: string) => name.replace(/\d/g, subscriptDigits)
export const nameLabels = (names: readonly string[]) => names.map(nameLabel).join(', ')

export const normalizeObjectName = (typed: string) => fromSubscript(typed.trim()).replace(/_(?=\d)/, '')

/** What is wrong with a name for the object `ownId`, or for a new one; nothing when it may bear it. */
export function validateObjectName(
  typed: string,
  objects: readonly { id: string; name: string }[],
  ownId?: string,
): string | undefined {
  const name = normalizeObjectName(typed)
  if (!name) return 'Escribe un nombre.'
  if (!NAME.test(name)) {
    return `«${typed}» no vale: un nombre empieza por letras y puede terminar en cifras (u, F1, AB).`
  }
  if (name.length > 12) return 'El nombre es demasiado largo (máximo 12 caracteres).'
  if (isFunctionName(name) || VECTOR_CONSTANTS.includes(name)) {
    return `«${name}» es una función o constante reservada; elige otro nombre.`
  }
  if (objects.some((other) => other.name === name && other.id !== ownId))
    return `Ya hay un objeto llamado ${name}.`
}

const NAME = new RegExp(`^${LETTER}+\\d*$`)
