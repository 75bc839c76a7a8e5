import type { AngleUnit } from '../../../engines/engine.ts'
import { translateRunError } from '../language/errors.ts'
import { isName } from '../language/names.ts'
import { parseSignature } from '../language/signature.ts'
import { type AlgorithmProgram, isCallable, type TestValues } from '../program/program.ts'
import type { Library } from '../run/analysis.ts'
import { readTestValues } from '../run/test-values.ts'
import { translateExprText } from './expressions.ts'
import { pythonName, type Translation } from './fragment.ts'
import { ProgramTranslator, returns, type Script } from './functions.ts'
import { Listing } from './listing.ts'
import { IMPORTS, type Need, PREREQUISITES, SUPPORT_FUNCTIONS } from './support.ts'

/**
 * A program as a Python script that ends by calling it with its test values. `notes` say where Python behaves
 * otherwise; nothing in a program stops its translation.
 */
export function toPython(
  program: AlgorithmProgram,
  {
    angle = 'rad',
    library = {},
    prueba = {},
  }: { angle?: AngleUnit; library?: Library; prueba?: TestValues } = {},
): { code: string; notes: string[] } {
  const name = isName(program.nombre) ? program.nombre : 'programa'
  const everyProgram = isCallable(program) ? { ...library, [name]: program } : library
  const script: Script = { angle, library: everyProgram, needs: new Set(), notes: new Set(), typed: false }
  const main = new ProgramTranslator(program, name, script, prueba)
  const call = new Listing(script.notes)
  call.statement(
    callLine(program, pythonName(name), prueba, { ...main.outside, note: (text) => call.note(text) }),
  )

  const seen = new Set([name])
  const withDependencies = (translated: ProgramTranslator): string[] => [
    ...[...translated.dependencies].flatMap((other) =>
      seen.has(other)
        ? []
        : seen.add(other) && withDependencies(new ProgramTranslator(library[other]!, other, script)),
    ),
    translated.out.lines.join('\n'),
  ]
  const functions = withDependencies(main)

  const { needs } = script
  for (const need of needs) needs.add(PREREQUISITES[need] ?? need)
  const topNotes = new Set<string>()
  const head = new Listing(topNotes)
  const [error] = main.analysis.errores
  head.comment('Traducido de un algoritmo de Tavelo CAS (app «Algoritmos»).')
  if (error) head.note(`El programa tiene errores («${error.msg}»): esta traducción puede no funcionar.`)
  if (needs.has('normaliza')) {
    head.note(
      'En la calculadora "Lunes" = "lunes" (no distingue mayúsculas ni tildes): por eso aquí los textos se comparan con normaliza().',
    )
  }
  if (needs.has('unidades')) {
    head.note(
      'Python no tiene unidades: cada magnitud se escribió como su valor en el SI (m, kg, s…), y así salen los resultados.',
    )
  }
  if (script.typed) {
    head.note(
      'Las anotaciones «-> int», «-> str»… dicen el tipo de retorno, pero Python no lo comprueba al ejecutar (la calculadora sí).',
    )
  }
  head.flush()
  const needed = (table: Record<string, string>) =>
    Object.entries(table).flatMap(([need, text]) => (needs.has(need as Need) ? text : []))
  const groups = [
    [...head.lines, ...needed(IMPORTS)].join('\n'),
    ...needed(SUPPORT_FUNCTIONS),
    ...functions,
    call.lines.join('\n'),
  ]
  return {
    code: `${groups.map((group) => group.trimEnd()).join('\n\n\n')}\n`,
    notes: [...new Set([...topNotes, ...script.notes])],
  }
}

function callLine(program: AlgorithmProgram, name: string, prueba: TestValues, context: Translation): string {
  const instead = (reason: string) => `# print(${name}(…))  ← ${reason}`
  try {
    const read = readTestValues(
      parseSignature(program.params),
      prueba,
      (text) => translateExprText(text, context).text,
    )
    if ('missing' in read) return instead(`escribe un valor para «${read.missing}» en «probar»`)
    if ('gapBefore' in read)
      return instead(`para dar valores a *${read.gapBefore}, escribe en «probar» los parámetros de delante`)
    const call = `${name}(${[...read.args, ...[...read.named].map(([key, value]) => `${pythonName(key)}=${value}`)].join(', ')})`
    return returns(program) ? `print(${call})` : call
  } catch (error) {
    return instead(translateRunError(error))
  }
}
