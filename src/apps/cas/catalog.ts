/*
 * Builds the records by which the shell's catalog knows this app and its commands: one for the
 * app, then one derived from each command's spec. The sample line of a command takes the same path
 * as a filled-in form: values, then a request, then the text of that request.
 */
import { COMMANDS, otherNames } from '../../domain/cas-commands/catalog.ts'
import { requestToCommandText } from '../../domain/cas-commands/command-text.ts'
import type { CasCommandSpec } from '../../domain/cas-commands/spec.ts'
import type { CatalogRecord } from '../../shell/catalog/sources.ts'
import { buildCatalogRequest } from './commands/requests.ts'

/** The fields of a request as a signature names them. */
const ARGUMENTS: Record<string, string> = {
  expr: 'expresión',
  var: 'variable',
  order: 'orden',
  lower: 'desde',
  upper: 'hasta',
  point: 'punto',
  dir: 'lado',
  ics: 'condiciones',
  kind: 'tipo',
  r: 'r',
}

/**
 * The list is built while the module loads, so `ARGUMENTS` must stand above it; `recordOf` may
 * stand below because function declarations are hoisted.
 */
export default [
  {
    kind: 'app',
    functions: 'all',
    description:
      'Cuaderno de álgebra: deriva, integra, resuelve ecuaciones y matrices con letras, y explica cada paso.',
    aliases: [
      'álgebra',
      'simbólico',
      'pasos',
      'derivar',
      'integrar',
      'resolver',
      'ecuaciones',
      'ecuación de segundo grado',
      'cuaderno',
    ],
  },
  ...COMMANDS.map(recordOf),
] satisfies CatalogRecord[]

function recordOf(command: CasCommandSpec): CatalogRecord {
  const { name, label, fields, examples, hint, english, topic, allInExpr } = command
  const [category = '', sub = ''] = topic.split('/')
  // A field that the first example leaves out keeps its preset. A command with fields but no
  // example would throw here, on load.
  const values = Object.fromEntries(
    fields.map(({ key, value = '' }) => [key, examples[0]!.values[key] ?? value]),
  )
  // A key without an entry in `ARGUMENTS` appears as it is.
  const args = allInExpr ? 'datos' : fields.map(({ key }) => ARGUMENTS[key] ?? key).join(', ')
  return {
    name,
    kind: 'comando',
    category,
    sub,
    signature: command.op === 'define' ? 'Define f(x) = expresión' : `${name}(${args})`,
    description: hint ? `${label}. ${hint}` : `${label}.`,
    example: requestToCommandText(buildCatalogRequest(command, values)),
    // For what stands there already. The engine finds the variable.
    latex:
      command.op === 'define'
        ? '\\operatorname{Define}f\\left(x\\right)='
        : `\\operatorname{${name}}\\left(#0\\right)`,
    aliases: [...otherNames(command), ...(english ? [english] : [])],
  }
}
