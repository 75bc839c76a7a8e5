import type { CasDefinition, CasRequest } from '../../engines/engine.ts'
import { isSameName } from '../../engines/text/defined-names.ts'

/** The definition that a `define` request makes. */
export function definitionOf({ name, params, body }: CasRequest): CasDefinition {
  return { name: String(name), params: (params ?? []) as string[], body: String(body) }
}

/** Another list, with what a `define` request gives in the place of what that name held. */
export function withDefinition(definitions: CasDefinition[], request: CasRequest): CasDefinition[] {
  const definition = definitionOf(request)
  const at = definitions.findIndex(({ name }) => isSameName(name, definition.name))
  return at < 0 ? [...definitions, definition] : definitions.with(at, definition)
}
