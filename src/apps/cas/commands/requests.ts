import { casDialect } from '../../../domain/cas-commands/dialect.ts'
import { lettersIn, likeliestLetter } from '../../../domain/cas-commands/letters.ts'
import type { CasCommandSpec } from '../../../domain/cas-commands/spec.ts'
import type { CasRequest } from '../../../engines/engine.ts'
import { readLine } from '../../../engines/tree/grammar.ts'

/** What a filled-in form asks the engine; `invalid` says what is wrong with it. */
export function buildCatalogRequest(
  { op, fixed, fields }: CasCommandSpec,
  values: Readonly<Record<string, string>>,
): CasRequest & { invalid?: string } {
  const request: CasRequest & { invalid?: string } = { op, ...fixed }
  for (const { key, value: preset } of fields) {
    const value = values[key]?.trim()
    const isPreset = value === preset
    // The derivative of t² is 2t, not 0: a preset variable gives way to the one that is written, which the engine finds.
    if (value && key === 'var' && isPreset && !lettersOf(values.expr).includes(value)) continue
    if (value && key === 'head' && isPreset) request.head = `f(${likeliestLetter(lettersOf(values.body))})`
    else if (value) setField(request, key, value)
  }
  if (op !== 'define') return request
  const { head, ...rest } = request
  const [, name, params = ''] = /^([A-Za-z]\w*)\s*(?:\(([^()]*)\))?$/.exec(String(head ?? '')) ?? []
  if (!name) return { ...rest, invalid: 'Nombre no válido: usa f(x) o a.' }
  return { ...rest, name, params: params.split(',').flatMap((param) => param.trim() || []) }
}

const lettersOf = (text = '') => lettersIn(readLine(text, casDialect([], text)))

/** An order may be a letter that has a value. */
function setField(request: CasRequest, key: string, value: string) {
  request[key] = key === 'order' && Number(value) ? Number(value) : value
}
