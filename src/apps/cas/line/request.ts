import type { CasRequest } from '../../../engines/engine.ts'
import {
  normalizeCasText,
  parseCasCommand,
  parseDefinition,
  splitTopLevel,
} from '../../../engines/text/command-bridge.ts'
import { parseCatalogCommand } from '../commands/requests.ts'

/** What a line of the notebook asks of the engine: a definition, a command, a differential equation, or a value. */
export function requestFromText(text: string): CasRequest {
  const definition = parseDefinition(text)
  if (definition) return { op: 'define', ...definition }
  const clean = normalizeCasText(text)
  const command = parseCatalogCommand(clean) ?? parseCasCommand(clean)
  if (command) return command
  if (isOdeLine(clean)) return { op: 'dsolve', expr: clean }
  return isSystem(clean) ? { op: 'solve', expr: clean } : { op: 'evaluate', expr: text }
}

/** Whether one of the pieces between commas is a differential equation; conditions such as y'(0) = 1 do not count. */
function isOdeLine(text: string): boolean {
  return splitTopLevel(text).some((piece) => !CONDITION.test(piece) && looksLikeOde(piece))
}

/** Several equations or inequalities in one line can only mean that all of them shall hold. */
function isSystem(text: string): boolean {
  const pieces = splitTopLevel(text)
  return pieces.length > 1 && pieces.every((piece) => /^[^=<>]+(?:(?:[<>]=?|=)[^=<>]+)+$/.test(piece))
}

const CONDITION = /^[A-Za-z]'*\s*\([^()=]*\)\s*=/
const PRIMED = /(?<![A-Za-z_])[A-Za-z]'/
const LEIBNIZ = /(?<![A-Za-z])d(?:\^?\d+)?[A-Za-z]\/d[A-Za-z]/

function looksLikeOde(piece: string): boolean {
  if (PRIMED.test(piece)) return true
  const isDifferential = (name: string) => new RegExp(`(?<![A-Za-z_])${name}(?!\\w)`).test(piece)
  return piece.includes('=') && (LEIBNIZ.test(piece) || (isDifferential('dx') && isDifferential('dy')))
}
