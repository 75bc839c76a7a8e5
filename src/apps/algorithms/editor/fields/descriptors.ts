/*
 * Describes the editable fields of a program as objects that the editor can open without knowing
 * the block behind them. A math field hands over the expression itself, a text field reads and
 * writes through `get` and `set`, and a choice changes its owner through `choose`. They hold
 * references to the block or program they were made from, so they serve only while that object is
 * part of the program. None of them records history: the editor wraps the writing in a change.
 */
import { isReservedName } from '../../language/names.ts'
import { parseSignature } from '../../language/signature.ts'
import type { AlgorithmBlock, ExpressionField, FieldRole, ReturnTypeId } from '../../program/blocks.ts'
import { MAX_DOC_LENGTH } from '../../program/normalize.ts'
import {
  type AlgorithmProgram,
  isIdentifier,
  notANameMessage,
  parameterName,
  readParameters,
  type TestValues,
} from '../../program/program.ts'
import { RETURN_TYPES } from '../../program/return-types.ts'
import { renameFunction } from '../../text/rename-calls.ts'

/** What the editor needs to show and to change one field of a row. */
export type FieldDescriptor = MathDescriptor | TextDescriptor | ChoiceDescriptor

interface Written {
  label: string
  /** The placeholder. */
  ph: string
  short?: boolean
}

export interface MathDescriptor extends Written {
  kind: 'math'
  obj: ExpressionField
  que: FieldRole
  /** 1.000 is a thousand. */
  isWhole?: boolean
}

export interface TextDescriptor extends Written {
  kind: 'text'
  mono?: boolean
  /** A number, a text in quotes or a set, and no name or sentence. */
  holdsValue?: boolean
  /** Stands before the field. */
  prefix?: string
  get(): string
  /** Gives the reason for a refusal, or null. */
  set(text: string): string | null
}

export interface ChoiceDescriptor {
  kind: 'choice'
  label: string
  /**
   * `current` is worked out when the descriptor is built and does not follow later changes.
   */
  options: { label: string; current: boolean; choose(): void }[]
}

/** Those of a block's head row. */
export function blockFields(block: AlgorithmBlock, program: AlgorithmProgram): FieldDescriptor[] {
  switch (block.t) {
    case 'linea':
      return [math(block, 'linea', 'Renglón', 'escribe: S := S + 1/k² · o una palabra (si, para…) y tab')]
    case 'si':
      return [conditionField(block.ramas[0]!, 'Condición del si')]
    case 'segun':
      return [math(block, 'valor', 'Lo que se mira', 'lo que se mira: dia, nota…')]
    case 'para':
      // The step has a field only when the block has one. Without it both bounds count as whole,
      // so 1.000 reads as a thousand there; with a step they lose that reading.
      return [
        nameField(block, 'var', 'Variable que cuenta', 'k', newNameProblem),
        { ...number(block.desde, 'Desde', '1'), isWhole: !block.paso },
        { ...number(block.hasta, 'Hasta', '10'), isWhole: !block.paso },
        ...(block.paso ? [number(block.paso, 'Paso', '1')] : []),
      ]
    case 'paracada':
      return [
        nameField(block, 'var', 'Nombre de cada elemento', 'x', newNameProblem),
        math(block.en, 'en', 'En', 'un vector [1, 2, 3], un rango 1..10 o un "texto"'),
      ]
    case 'mientras':
      return [math(block, 'cond', 'Condición del mientras', 'condición: x > 0')]
    case 'veces':
      return [{ ...number(block, 'Cuántas veces', '5'), isWhole: true }]
    case 'devolver':
      return [math(block, 'valor', 'Valor que devuelve', 'el valor: S, x², "texto"')]
    case 'mostrar':
      return [math(block, 'valor', 'Lo que se muestra', 'x, una cuenta, o "texto con {x}"')]
    case 'nota':
      // Borrows the reading and writing of a name field, but its check accepts anything, an empty
      // note included. The text is still trimmed.
      return [
        {
          ...nameField(block, 'texto', 'Nota', 'comentario (no se ejecuta)', () => null),
          mono: false,
          short: false,
        },
      ]
    case 'funcion':
      return [
        {
          ...nameField(block, 'nombre', 'Nombre de la función auxiliar', 'g', newNameProblem),
          // Replaces the plain assignment of `nameField`, since a rename needs the whole program
          // and not just this block.
          set(text) {
            const problem = newNameProblem(text.trim())
            if (!problem) renameFunction(program, block, text.trim())
            return problem
          },
        },
        parametersField(block, 'Parámetros de la función auxiliar'),
        returnTypeField(block),
      ]
    // Kinds without a field on their head row end here, such as «repetir», whose condition has its
    // own row.
    default:
      return []
  }
}

export const conditionField = (obj: ExpressionField, label: string) =>
  math(obj, 'cond', label, 'condición: x ≥ 0')
export const caseField = (obj: ExpressionField) => math(obj, 'caso', 'Valor del caso', '1, 2 · 1..5 · ≥ 90')

/** `nameProblem` tells why the library would not take a name. */
export function headFields(
  holder: { prog: AlgorithmProgram; prueba: TestValues },
  nameProblem: (name: string) => string | null,
): FieldDescriptor[] {
  const { prog } = holder
  // An empty name is refused here, before the library is asked.
  const problem = (name: string) => (name ? nameProblem(name) : 'El programa necesita un nombre.')
  const parameters = parametersField(prog, 'Parámetros del programa')
  return [
    nameField(prog, 'nombre', 'Nombre del programa', 'nombre', problem),
    {
      ...parameters,
      set(text) {
        // Must be read before `set`, which replaces `prog.params`. After a refusal the names
        // before and after are equal, so no value moves.
        const before = prog.params.map(parameterName)
        const refusal = parameters.set(text)
        holder.prueba = renamedValues(holder.prueba, before, prog.params.map(parameterName))
        return refusal
      },
    },
    returnTypeField(prog),
  ]
}

/** A parameter with a new name keeps its value: it stands in the place of one that is gone. */
function renamedValues(values: TestValues, before: string[], after: string[]): TestValues {
  // From (b, h) to (base, h), `base` is new and stands where `b` has gone, so it takes the value
  // of `b`. From (b, h) to (h, b) both names survive, and each keeps its own value.
  const renamed = after.flatMap((name, at) => {
    const old = before[at]
    const isRenamed = old !== undefined && !before.includes(name) && !after.includes(old)
    return isRenamed && Object.hasOwn(values, old) ? [[name, values[old]!]] : []
  })
  // Values of names that are gone stay in the record, so a parameter that is removed and later
  // added again can find its old value.
  return { ...values, ...Object.fromEntries(renamed) }
}

export const docField = (program: AlgorithmProgram): TextDescriptor => ({
  kind: 'text',
  label: 'Descripción: qué hace este programa',
  ph: '¿qué hace esta función? (sale como ayuda y en Python)',
  get: () => program.doc ?? '',
  set(text) {
    const doc = text.replace(/\s+/g, ' ').trim()
    // Measured after line breaks and runs of spaces have shrunk to single spaces.
    if (doc.length > MAX_DOC_LENGTH)
      return `La descripción es muy larga: como mucho ${MAX_DOC_LENGTH} letras.`
    if (doc) program.doc = doc
    else delete program.doc
    return null
  },
})

/** One for each parameter. They are bound to the holder, as its record of values is replaced at every save. */
export function testValueFields(holder: { prog: AlgorithmProgram; prueba: TestValues }): TextDescriptor[] {
  // `parseSignature` throws on parameters that it cannot read, so such a program offers no test
  // values.
  if (signatureProblem(holder.prog.params)) return []
  return parseSignature(holder.prog.params).params.map(({ name, kind, def, kwOnly }) => {
    // The kind of parameter is tested before its default. A plain `n` with default 3 gets «Un
    // valor para n (vacío: 3)».
    const [label, ph] =
      kind === 'rest'
        ? [`Valores de *${name}, separados por comas`, `*${name}: 1, 2, 3`]
        : kind === 'kw'
          ? [`Argumentos con nombre para **${name}: paso = 0.5`, `**${name}: a = 1`]
          : def
            ? [`Un valor para ${name} (vacío: ${def})`, `${name} = ${def}`]
            : [`Un valor para ${name}`, name]
    return {
      kind: 'text',
      label,
      ph,
      short: true,
      mono: true,
      holdsValue: true,
      prefix: kwOnly ? `${name} =` : undefined,
      // Looks only at the record's own keys, so a parameter called `constructor` does not pick up
      // an inherited member. One without a value shows as empty.
      get: () => (Object.hasOwn(holder.prueba, name) ? holder.prueba[name]! : ''),
      set(text) {
        // Takes the text unchecked apart from trimming, and an empty one is stored as such.
        holder.prueba = { ...holder.prueba, [name]: text.trim() }
        return null
      },
    }
  })
}

export const returnTypeField = (owner: { tipo: ReturnTypeId }): ChoiceDescriptor => ({
  kind: 'choice',
  label: 'Tipo de retorno',
  options: Object.entries(RETURN_TYPES).map(([id, { label }]) => ({
    label,
    current: owner.tipo === id,
    choose() {
      // `Object.entries` gives its keys as plain strings, hence the cast.
      owner.tipo = id as ReturnTypeId
    },
  })),
})

const math = (obj: ExpressionField, que: FieldRole, label: string, ph: string): MathDescriptor => ({
  kind: 'math',
  obj,
  que,
  label,
  ph,
})
const number = (obj: ExpressionField, label: string, ph: string) => ({
  ...math(obj, 'valor', label, ph),
  short: true,
})

function nameField<Key extends string>(
  owner: Record<Key, string>,
  key: Key,
  label: string,
  ph: string,
  problemOf: (name: string) => string | null,
): TextDescriptor {
  return {
    kind: 'text',
    label,
    ph,
    short: true,
    mono: true,
    get: () => owner[key],
    // Checks and stores the same trimmed text, and leaves the owner alone when there is a problem.
    set(text) {
      const problem = problemOf(text.trim())
      if (!problem) owner[key] = text.trim()
      return problem
    },
  }
}

const parametersField = (owner: { params: string[] }, label: string): TextDescriptor => ({
  kind: 'text',
  label,
  ph: 'parámetros',
  mono: true,
  get: () => owner.params.join(', '),
  set(text) {
    const params = readParameters(text)
    const problem =
      signatureProblem(params) ?? params.map((item) => newNameProblem(parameterName(item))).find(Boolean)
    // The list is replaced as a whole, and only when the signature parses and each name passes, so
    // one bad parameter leaves the old list in force.
    if (!problem) owner.params = params
    return problem ?? null
  },
})

function signatureProblem(params: string[]): string | null {
  // Parses only to learn whether it fails; the result is dropped and the error's message becomes
  // the refusal.
  try {
    parseSignature(params)
    return null
  } catch (error) {
    return (error as Error).message
  }
}

function newNameProblem(name: string): string | null {
  // The tests go from empty to malformed to reserved, so the message names the first thing wrong.
  // Null means that the name is accepted.
  if (!name) return 'Aquí hace falta un nombre.'
  if (!isIdentifier(name)) return notANameMessage(name)
  return isReservedName(name) ? `«${name}» es un nombre reservado: elige otro.` : null
}
