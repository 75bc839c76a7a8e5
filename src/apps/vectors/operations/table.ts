/*
 * Holds the catalogue of vector operations and runs the one that a form selects. An entry tells
 * which form fields it reads, how to compute its result and, unless it is a test, how to write the
 * same thing in the command language. Running a form turns the fields listed in the entry from
 * text into vectors, numbers or points, using the environment of existing objects, and hands them
 * to the entry. The command text is built afterwards from the form and that result, so the
 * operation has to run first. Bad input ends in a VectorError with a message in Spanish.
 */
import type { AngleUnit } from '../../../engines/engine.ts'
import { VectorError } from '../algebra/error.ts'
import type { SurdNumber } from '../algebra/surd.ts'
import { evaluateScalarText, runVectorCommand } from '../language/command.ts'
import type { VectorEnv } from '../language/evaluate.ts'
import { linearCombination, scaleVector, vectorDifference, vectorSum } from './combinations.ts'
import {
  directionCosines,
  distanceBetween,
  unitVector,
  vectorAngle,
  vectorBetween,
  vectorNorm,
} from './measures.ts'
import { crossProduct, dotProduct, projection, tripleProduct } from './products.ts'
import { dependenceTest, relationTest } from './relations.ts'
import type { NamedVector, OperationResult } from './result.ts'

/**
 * These three lists of fields also decide how a field's text is read: as the name of a vector, as
 * a number or as a point.
 */
export const VECTOR_FIELDS = ['a', 'b', 'c'] as const
export const SCALAR_LABELS = { k: 'k', ka: 'α', kb: 'β' }
/**
 * The keys are the form's fields and the values are what the user sees: field P is called A in
 * messages and in results.
 */
export const POINT_LABELS = { P: 'A', Q: 'B' }

export type VectorField = (typeof VECTOR_FIELDS)[number]
export type ScalarField = keyof typeof SCALAR_LABELS
export type PointField = keyof typeof POINT_LABELS
/**
 * Derived from the keys of the catalogue, so a new entry there extends this type without further
 * edits.
 */
export type OperationId = keyof typeof OPERATIONS

/** An operation and what has been written for its operands: names of vectors, and texts of numbers and points. */
export type OperationForm = Fields & { id: OperationId }
/**
 * A form carries every field, whichever operation is chosen; the entry's args pick the ones that
 * count.
 */
type Fields = Record<VectorField | ScalarField | PointField, string> & { list: string[] }

/**
 * The same fields once they have been read. The type promises them all, but a run receives just
 * those in its args.
 */
type Operands = Record<VectorField | PointField, NamedVector> &
  Record<ScalarField, SurdNumber> & { list: NamedVector[] }

export interface VectorOperation {
  /** On its chip. */
  label: string
  title: string
  /** The fields of the form that it reads. */
  args: readonly (keyof Fields)[]
  /** What the drawing shows. */
  hint: string
  /** Its construction is worth seeing again. */
  anim?: boolean
  /**
   * A sentence saying that the operation belongs to space. Running an operation from this table
   * does not consult it.
   */
  only3d?: string
  /**
   * May use only the operands named in args; another one would be undefined at run time, and the
   * type would not reveal it.
   */
  run(operands: Operands, unit: AngleUnit): OperationResult
  /** The definition of an object that follows its result. */
  command?(form: Fields, result: OperationResult): string
}

/**
 * The satisfies clause at the end checks the entries and still keeps their literal keys; an
 * annotation with string keys would widen OperationId to string.
 */
const OPERATIONS = {
  sum: {
    label: 'u + v',
    title: 'Suma',
    args: ['a', 'b'],
    anim: true,
    hint: 'Triángulo (v a continuación de u) y paralelogramo.',
    run: ({ a, b }) => vectorSum(a, b),
    command: ({ a, b }) => `${a} + ${b}`,
  },
  diff: {
    label: 'u − v',
    title: 'Resta',
    args: ['a', 'b'],
    anim: true,
    hint: 'u + (−v) y el vector que une las puntas.',
    run: ({ a, b }) => vectorDifference(a, b),
    command: ({ a, b }) => `${a} - ${b}`,
  },
  scale: {
    label: 'k·u',
    title: 'Producto por un escalar',
    args: ['k', 'a'],
    anim: true,
    hint: 'Mueve k: alarga, acorta o invierte el vector.',
    run: ({ k, a }) => scaleVector(k, a),
    // The brackets keep the number a single factor: 1+2 times u must become (1+2)*u, not 1+2*u.
    command: ({ k, a }) => `(${k})*${a}`,
  },
  lincomb: {
    label: 'αu + βv',
    title: 'Combinación lineal',
    args: ['ka', 'a', 'kb', 'b'],
    anim: true,
    hint: 'αu y βv y su suma por el paralelogramo.',
    run: ({ ka, a, kb, b }) => linearCombination(ka, a, kb, b),
    // Both factors are bracketed, so a negative second one is written as (2)*u + (-3)*v.
    command: ({ ka, a, kb, b }) => `(${ka})*${a} + (${kb})*${b}`,
  },
  norm: {
    label: '|u|',
    title: 'Módulo',
    args: ['a'],
    hint: 'Las componentes son los catetos.',
    run: ({ a }) => vectorNorm(a),
    command: ({ a }) => `|${a}|`,
  },
  unit: {
    label: 'û',
    title: 'Vector unitario',
    args: ['a'],
    anim: true,
    hint: 'û sobre la circunferencia (esfera) unidad.',
    run: ({ a }) => unitVector(a),
    command: ({ a }) => `unit(${a})`,
  },
  angle: {
    label: 'θ',
    title: 'Ángulo entre vectores',
    args: ['a', 'b'],
    hint: 'El arco del ángulo.',
    run: ({ a, b }, unit) => vectorAngle(a, b, unit),
    command: ({ a, b }) => `angle(${a}, ${b})`,
  },
  dot: {
    label: 'u·v',
    title: 'Producto escalar',
    args: ['a', 'b'],
    anim: true,
    hint: 'La proyección de u sobre la recta de v.',
    run: ({ a, b }) => dotProduct(a, b),
    command: ({ a, b }) => `${a}·${b}`,
  },
  proj: {
    label: 'proj',
    title: 'Proyección',
    args: ['a', 'b'],
    anim: true,
    hint: 'Proyección (paralela) y parte perpendicular.',
    run: ({ a, b }) => projection(a, b),
    command: ({ a, b }) => `proj(${a}, ${b})`,
  },
  cross: {
    label: 'u × v',
    title: 'Producto vectorial',
    args: ['a', 'b'],
    anim: true,
    hint: 'u × v perpendicular y el paralelogramo sombreado.',
    run: ({ a, b }) => crossProduct(a, b),
    // The form alone cannot tell the dimension, so the result decides: a scalar value means the
    // plane product, which has its own function in the language.
    command: ({ a, b }, { value }) => `${value?.t === 's' ? 'cross2' : 'cross'}(${a}, ${b})`,
  },
  triple: {
    label: 'u·(v×w)',
    title: 'Producto mixto',
    args: ['a', 'b', 'c'],
    anim: true,
    only3d: 'El producto mixto es de ℝ³.',
    hint: 'El paralelepípedo que forman.',
    run: ({ a, b, c }) => tripleProduct(a, b, c),
    command: ({ a, b, c }) => `triple(${a}, ${b}, ${c})`,
  },
  relation: {
    label: '∥ ⟂',
    title: 'Paralelos o perpendiculares',
    args: ['a', 'b'],
    hint: 'La recta de v.',
    // There is no command here nor in the dependence test, because their answer is a verdict and
    // not a value that an object could hold.
    run: ({ a, b }, unit) => relationTest(a, b, unit),
  },
  dep: {
    label: 'dependencia',
    title: 'Dependencia lineal',
    args: ['list'],
    hint: 'Los vectores elegidos (en 3D, el plano si son coplanares).',
    run: ({ list }) => dependenceTest(list),
  },
  dircos: {
    label: 'cos α',
    title: 'Cosenos directores',
    args: ['a'],
    hint: 'Los ángulos con los ejes.',
    run: ({ a }, unit) => directionCosines(a, unit),
    // The components of the unit vector are the direction cosines, so that vector is the object
    // that stands for this result.
    command: ({ a }) => `unit(${a})`,
  },
  ab: {
    label: 'AB',
    title: 'Vector entre dos puntos',
    args: ['P', 'Q'],
    anim: true,
    hint: 'El vector de A a B.',
    run: ({ P, Q }) => vectorBetween(P, Q),
    // These are the texts of the form, not the labels A and B: (1, 2) and (4, 6) give vec((1, 2),
    // (4, 6)).
    command: ({ P, Q }) => `vec(${P}, ${Q})`,
  },
  dist: {
    label: 'd(A, B)',
    title: 'Distancia entre dos puntos',
    args: ['P', 'Q'],
    hint: 'El segmento AB.',
    run: ({ P, Q }) => distanceBetween(P, Q),
    command: ({ P, Q }) => `dist(${P}, ${Q})`,
  },
} satisfies Record<string, VectorOperation>

/**
 * The same object under the wider type, so optional members such as command can be read from an
 * entry picked by a variable id.
 */
export const VECTOR_OPERATIONS: Record<OperationId, VectorOperation> = OPERATIONS
/**
 * Keeps the order in which the entries are written above, so moving an entry moves its id.
 */
export const OPERATION_IDS = Object.keys(OPERATIONS) as OperationId[]

export const isVectorField = (field: string): field is VectorField =>
  VECTOR_FIELDS.includes(field as VectorField)
export const isScalarField = (field: string): field is ScalarField => field in SCALAR_LABELS

/** The names of the vectors that the form's operation works on. */
export const operandNames = (form: OperationForm): string[] =>
  VECTOR_OPERATIONS[form.id].args.flatMap((field) =>
    field === 'list' || isVectorField(field) ? form[field] : [],
  )

/**
 * Throws when an operand is missing or unreadable, as well as when the operation itself rejects
 * its operands.
 */
export function runVectorOperation(form: OperationForm, env: VectorEnv): OperationResult {
  const { args, run } = VECTOR_OPERATIONS[form.id]
  // Fields outside args are never read, so leftover text in them cannot stop the operation. The
  // first bad field in the order of args is the one reported.
  const operands = Object.fromEntries(args.map((field) => [field, readOperand(form, field, env)]))
  return run(operands as Operands, env.angle)
}

/** The operation in the command language; nothing for a test. */
export function operationCommandText(form: OperationForm, result: OperationResult, env: VectorEnv) {
  const { args, command } = VECTOR_OPERATIONS[form.id]
  // Between brackets, the decimal comma of a field would part two components.
  const numbers = args
    .filter(isScalarField)
    .map((field) => [field, evaluateScalarText(form[field], env).exprSrc])
  // The evaluated numbers are spread last and so replace the raw texts; names and points go
  // through as they were written. The outcome is undefined when the entry has no command.
  return command?.({ ...form, ...Object.fromEntries(numbers) }, result)
}

/**
 * Turns one field into the kind of operand that its name calls for. The list is handled first
 * because it is the one field that is not a string.
 */
function readOperand(form: OperationForm, field: keyof Fields, env: VectorEnv): Operands[keyof Operands] {
  if (field === 'list') {
    // Empty names are dropped before counting, so a list of blanks gets the same message as an
    // empty one.
    const names = form.list.filter(Boolean)
    if (!names.length)
      throw new VectorError('Selecciona los vectores (en la lista) para estudiar su dependencia.')
    return names.map((name) => namedVector(name, env))
  }
  const text = form[field].trim()
  if (isVectorField(field)) return namedVector(text, env)
  if (isScalarField(field)) {
    if (!text) throw new VectorError(`Escribe ${SCALAR_LABELS[field]}.`)
    return evaluateScalarText(text, env).number
  }
  // Only the two point fields are left at this stage.
  const name = POINT_LABELS[field]
  if (!text) throw new VectorError(`Escribe las coordenadas de ${name}, p. ej. (1, 2).`)
  // A point is evaluated as a line of the command language, so the kind of its value has to be
  // checked: a text that gives a number is rejected below.
  const { value } = runVectorCommand(text, env)
  if (value.t !== 'v') throw new VectorError(`${name} debe ser un punto, p. ej. (1, 2).`)
  // The operand is named by its label and not by the typed coordinates, so the steps can speak of
  // A and B.
  return { name, c: value.c }
}

/**
 * Tells three failures apart, each with its own message: no name chosen, a name that the
 * environment lacks, and a name that belongs to a number.
 */
function namedVector(name: string, env: VectorEnv): NamedVector {
  if (!name) throw new VectorError('Falta un vector: añádelo en la pestaña Vectores.')
  const value = env.get(name)
  if (!value) throw new VectorError(`«${name}» no existe.`)
  if (value.t !== 'v') throw new VectorError(`${name} es un número; aquí va un vector.`)
  return { name, c: value.c }
}
