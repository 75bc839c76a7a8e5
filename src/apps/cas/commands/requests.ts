import { variableIn } from '../../../domain/cas-commands/command-text.ts'
import type { CasCommandSpec } from '../../../domain/cas-commands/spec.ts'
import type { CasRequest } from '../../../engines/engine.ts'

/** What a filled-in form asks the engine; `invalid` says what is wrong with it. */
export function buildCatalogRequest(
  { op, fixed, fields }: CasCommandSpec,
  values: Readonly<Record<string, string>>,
): CasRequest & { invalid?: string } {
  const request: CasRequest & { invalid?: string } = { op, ...fixed }
  for (const { key, value: preset } of fields) {
    const value = values[key]?.trim()
    const isPreset = value === preset
    if (value && key === 'var' && isPreset) request.var = variableIn(values.expr, value)
    else if (value && key === 'head' && isPreset) request.head = `f(${variableIn(values.body, 'x')})`
    else if (value) setField(request, key, value)
  }
  if (op !== 'define') return request
  const { head, ...rest } = request
  const [, name, params = ''] = /^([A-Za-z]\w*)\s*(?:\(([^()]*)\))?$/.exec(String(head ?? '')) ?? []
  if (!name) return { ...rest, invalid: 'Nombre no válido: usa f(x) o a.' }
  return { ...rest, name, params: params.split(',').flatMap((param) => param.trim() || []) }
}

function setField(request: CasRequest, key: string, value: string) {
  request[key] = key === 'order' ? Number(value) : value
}
