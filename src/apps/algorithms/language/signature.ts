/*
 * Turns the written parameters of a function into a signature, then matches the values of a call
 * against it to get the variables that the call starts with. Parsing goes left to right, and the
 * signature built so far decides what the next parameter may be. Binding fills positions first,
 * then names, then defaults, and last the two collecting lists. A badly written signature goes to
 * `fail`, while a call that does not fit throws a `BindingError`.
 */
import { AlgorithmError, fail } from './errors.ts'
import { checkParameterName, isReservedName } from './names.ts'
import { splitList } from './scanning.ts'
import { listValue, type Value, valueToText } from './values.ts'

export interface Parameter {
  name: string
  /** A plain parameter, the one that collects further values (*R), or the one that collects further names (**K). */
  kind: 'pos' | 'rest' | 'kw'
  /** The text of its default value. */
  def?: string
  /** Written after the rest parameter: it can only be given by name. */
  kwOnly: boolean
}

export interface Signature {
  params: Parameter[]
  /**
   * In written order, with the names of the collecting parameters among them.
   */
  names: string[]
  rest: string | null
  kw: string | null
  /** Whether a call may give more or fewer values than there are parameters. */
  free: boolean
}

/** Reads parameters written as in Python. */
export function parseSignature(written: readonly string[] | string): Signature {
  const signature: Signature = { params: [], names: [], rest: null, kw: null, free: false }
  for (const item of typeof written === 'string' ? splitList(written) : written) {
    if (!item.trim()) continue
    // The item is judged against the parameters before it, so it joins the signature only after
    // its checks.
    const param = readParameter(item.trim(), signature)
    checkParameterName(param.name)
    if (signature.names.includes(param.name)) fail(`El parámetro «${param.name}» está dos veces.`)
    signature.params.push(param)
    signature.names.push(param.name)
    // The kinds 'rest' and 'kw' are also the names of the fields that hold the collector's name.
    if (param.kind !== 'pos') signature[param.kind] = param.name
    signature.free ||= param.kind !== 'pos' || param.def !== undefined
  }
  return signature
}

/** A call that does not fit the signature. Its message names the called function already. */
export class BindingError extends AlgorithmError {}

/** The variables that a call starts with. `who` names the called function in messages. */
export function bindArguments(
  { params, names, rest, kw }: Signature,
  positional: Value[],
  named: ReadonlyMap<string, Value>,
  { who, evalDefault }: { who: string; evalDefault: (param: Parameter) => Value },
): Map<string, Value> {
  const plain = params.filter((param) => param.kind === 'pos')
  // With (a, b = 2, *R, c), the call (1, 2, 3, 4) gives a = 1, b = 2 and R = [3, 4]; c takes no
  // position and must be named.
  const inOrder = plain.filter((param) => !param.kwOnly)
  const most = inOrder.length
  if (positional.length > most && !rest) {
    const none = most ? '' : ' No lleva ninguno: se escribe con los paréntesis vacíos.'
    refuse(
      `${who} recibe como mucho ${most} ${most === 1 ? 'argumento' : 'argumentos'} y le diste ${positional.length}.${none}`,
    )
  }
  const bound = new Map(positional.slice(0, most).map((value, k) => [inOrder[k]!.name, value]))
  const others: string[] = []
  for (const [name, value] of named) {
    if (plain.some((param) => param.name === name)) {
      if (bound.has(name)) refuse(`«${name}» recibió dos valores: uno por su posición y otro por su nombre.`)
      bound.set(name, value)
    } else if (kw) {
      others.push(`${name} = ${valueToText(value)}`)
      // A reserved name, or that of a collecting parameter, stays as text in the list and becomes
      // no variable.
      if (!names.includes(name) && !isReservedName(name)) bound.set(name, value)
    } else {
      const list = plain.length
        ? ` Sus parámetros con nombre son: ${plain.map((param) => param.name).join(', ')}.`
        : ''
      refuse(`${who} no tiene ningún parámetro llamado «${name}».${list}`)
    }
  }
  for (const param of plain) {
    const { name, def, kwOnly } = param
    if (bound.has(name)) continue
    if (def === undefined) {
      refuse(
        `Falta el valor de «${name}»: ${who} ${kwOnly ? `lo pide por su nombre (${name} = …)` : 'lo necesita'}.`,
      )
    }
    // Defaults are worked out at each call, in signature order, and just for parameters still
    // without a value.
    bound.set(name, evalDefault(param))
  }
  // A collecting parameter without values gets an empty list, so its variable exists in the call.
  if (rest) bound.set(rest, listValue(positional.slice(most)))
  if (kw) bound.set(kw, listValue(others))
  return bound
}

function refuse(message: string): never {
  throw new BindingError(message)
}

function readParameter(item: string, { params, rest, kw }: Signature): Parameter {
  // Tested before the single star, which «**K» starts with too.
  if (item.startsWith('**')) {
    if (kw) fail('Solo puede haber un «**» en la firma.')
    return { name: item.slice(2).trim(), kind: 'kw', kwOnly: false }
  }
  if (item.startsWith('*')) {
    const name = item.slice(1).trim()
    if (rest) fail('Solo puede haber un «*» en la firma.')
    if (kw) fail(`«*${name}» va antes que «**${kw}».`)
    return { name, kind: 'rest', kwOnly: false }
  }
  // Cuts at the first = only: "b = x == 1" gives b and "x == 1". Without an = the default is
  // undefined; with nothing after it, an empty text.
  const [name = '', def] = item.split(/=(.*)/s).map((side) => side.trim())
  if (kw) fail(`«${name}» va antes que «**${kw}»: los argumentos con nombre sueltos van al final.`)
  if (def === '') fail(`Falta el valor por defecto de «${name}» (después del =).`)
  // After the rest parameter the order of defaults is free, since those values come by name.
  if (!def && !rest && params.some((param) => param.def)) {
    fail(
      `«${name}» no tiene valor por defecto y va detrás de uno que sí: los que tienen valor por defecto van al final (como en Python).`,
    )
  }
  return { name, kind: 'pos', ...(def && { def }), kwOnly: rest !== null }
}
