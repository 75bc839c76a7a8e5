import type { AngleUnit } from '../../../engines/engine.ts'
import { settleFields } from '../../../engines/tree/number-marks.ts'
import { compileText } from '../language/compiler.ts'
import { fail, translateRunError } from '../language/errors.ts'
import { NAME, NO_NAMES } from '../language/names.ts'
import { splitList } from '../language/scanning.ts'
import { emptyScope } from '../language/scope.ts'
import { parseSignature, type Signature } from '../language/signature.ts'
import type { Value } from '../language/values.ts'
import type { AlgorithmProgram, TestValues } from '../program/program.ts'

export interface Arguments<T> {
  args: T[]
  named: Map<string, T>
  /** How the numbers were read. */
  notes: string[]
}

export type TestBinding = Arguments<Value> | { missing: string } | { argError: string }

/** The arguments that the texts typed in «probar» stand for. Never throws. */
export function bindTestValues(program: AlgorithmProgram, prueba: TestValues, angle: AngleUnit): TestBinding {
  let prefix = 'Parámetros: '
  try {
    const signature = parseSignature(program.params)
    prefix = ''
    const read = readTestValues(signature, prueba, (text, name) => {
      try {
        return compileText(text, { names: NO_NAMES, angle })(emptyScope())
      } catch (error) {
        return fail(`Valor de «${name}»: ${translateRunError(error)}`)
      }
    })
    if ('gapBefore' in read)
      fail(`Para dar valores a *${read.gapBefore}, escribe antes los parámetros de delante.`)
    return read
  } catch (error) {
    return { argError: prefix + translateRunError(error) }
  }
}

const namedItem = new RegExp(`^(${NAME})\\s*=(?!=)(.+)$`, 's')

/**
 * Sorts the test texts, whose numbers are read by one another, into a call. Once a parameter is left to its default, the later
 * ones go by name.
 */
export function readTestValues<T>(
  { params }: Signature,
  prueba: TestValues,
  read: (text: string, name: string) => T,
): Arguments<T> | { missing: string } | { gapBefore: string } {
  const { fields, notes } = settleFields(
    Object.fromEntries(
      params.map(({ name }) => [name, Object.hasOwn(prueba, name) ? prueba[name]!.trim() : '']),
    ),
  )
  const call: Arguments<T> = { args: [], named: new Map(), notes }
  let hasGap = false
  for (const { name, kind, def, kwOnly } of params) {
    const text = fields[name]!
    if (kind === 'rest') {
      if (text && hasGap) return { gapBefore: name }
      for (const item of splitList(text)) call.args.push(read(item, name))
    } else if (kind === 'kw') {
      for (const item of splitList(text)) {
        const [, key, value] =
          namedItem.exec(item) ?? fail(`En **${name} cada uno va con su nombre: paso = 0.5, color = 2.`)
        call.named.set(key!, read(value!, key!))
      }
    } else if (!text) {
      if (!def) return { missing: name }
      hasGap = true
    } else if (hasGap || kwOnly) call.named.set(name, read(text, name))
    else call.args.push(read(text, name))
  }
  return call
}
