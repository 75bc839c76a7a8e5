import { eachFunction, type NumberFunctionName } from '../../../engines/functions.ts'
import { fromSubscript, subscriptDigits } from '../../../engines/tree/scripts.ts'

const words = <Word extends string>(...list: Word[]) => list

export const VECTOR_FUNCTIONS = words(
  ...words('dot', 'cross', 'cross2', 'det', 'norm', 'mag', 'unit', 'versor', 'angle', 'proj', 'comp', 'perp'),
  ...words('triple', 'mixto', 'dist', 'vec', 'area'),
)
const NUMBER_FUNCTIONS = words('abs', 'sqrt', 'sin', 'cos', 'tan', 'asin', 'acos', 'atan', 'ln', 'exp')
/** An object may bear one of these names, and then it is the object's. */
const YIELDING_FUNCTIONS = ['nthRoot', 'factorial', ...eachFunction('real').keys()] as NumberFunctionName[]

export type FunctionName = (
  | typeof VECTOR_FUNCTIONS
  | typeof NUMBER_FUNCTIONS
  | typeof YIELDING_FUNCTIONS
)[number]

/** Functions by the names that they have in class. */
export const SPANISH_FUNCTIONS: Partial<Record<string, FunctionName>> = {
  modulo: 'norm',
  norma: 'norm',
  unitario: 'unit',
  angulo: 'angle',
  ang: 'angle',
  proyeccion: 'proj',
  proy: 'proj',
  escalar: 'dot',
  vectorial: 'cross',
  distancia: 'dist',
  d: 'dist',
}

export const VECTOR_CONSTANTS = ['pi', 'π']

const isReserved = (name: string) =>
  [...VECTOR_FUNCTIONS, ...NUMBER_FUNCTIONS, ...VECTOR_CONSTANTS].some((word) => word === name)

export const isFunctionName = (name: string): name is FunctionName =>
  isReserved(name) ? !VECTOR_CONSTANTS.includes(name) : YIELDING_FUNCTIONS.some((word) => word === name)

/** Of a name; π never is. */
export const LETTER = '[A-Za-zα-ορ-ωΑ-Ω]'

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
  if (isReserved(name)) {
    return `«${name}» es una función o constante reservada; elige otro nombre.`
  }
  if (objects.some((other) => other.name === name && other.id !== ownId))
    return `Ya hay un objeto llamado ${name}.`
}

const NAME = new RegExp(`^${LETTER}+(?:\\d+[xyz]?)?$`)
