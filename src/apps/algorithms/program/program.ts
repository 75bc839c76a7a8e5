import { isName } from '../language/names.ts'
import { splitAssignment, splitList } from '../language/scanning.ts'
import { type AlgorithmBlock, allBlocks, type ReturnTypeId } from './blocks.ts'

export interface AlgorithmProgram {
  nombre: string
  /** As written: `x`, `v = 10 m/s`, `*R`, `**opciones`. */
  params: string[]
  /** Declared a function, though it may have no parameters. */
  funcion?: true
  doc?: string
  tipo: ReturnTypeId
  cuerpo: AlgorithmBlock[]
}

/** What was typed for each parameter in the «probar» row. */
export type TestValues = Record<string, string>

export interface ProgramNames {
  vars: string[]
  functions: string[]
}

/** Other programs call a callable one like a function, and use any other as a value. */
export const isCallable = (program: AlgorithmProgram): boolean =>
  program.funcion === true || program.params.length > 0

/** The name with its parameters, when it is called with some. */
export const programTitle = (program: AlgorithmProgram): string =>
  `${program.nombre || 'sin nombre'}${isCallable(program) ? `(${program.params.join(', ')})` : ''}`

export const isIdentifier = (text: string): boolean => isName(text) && !text.includes('′')

export const notANameMessage = (name: string): string =>
  `«${name}» no sirve como nombre: letras, cifras y _, sin empezar por cifra.`

/** Parameter texts from a list of them, or from one text with commas. */
export function readParameters(params: unknown): string[] {
  const items: unknown[] =
    typeof params === 'string' ? splitList(params) : Array.isArray(params) ? params : []
  return items.flatMap((item) => (typeof item === 'string' && item.trim()) || [])
}

/** Without its asterisks and its default. */
export const parameterName = (parameter: string): string => parameter.replace(/^\s*\*+|=.*$/gs, '').trim()

/** The names that a program defines, in the order in which it does. No name is in both lists. */
export function programNames(program: AlgorithmProgram): ProgramNames {
  const vars = program.params.map(parameterName)
  const functions = isCallable(program) ? [program.nombre] : []
  const define = (name: string, params?: string[]) => {
    if (params) functions.push(name)
    vars.push(...(params?.map(parameterName) ?? [name]))
  }
  for (const block of allBlocks(program.cuerpo)) {
    const assignment = block.t === 'linea' ? splitAssignment(block.txt) : null
    if (assignment?.name) define(assignment.name, assignment.params)
    else if (block.t === 'para' || block.t === 'paracada') define(block.var)
    else if (block.t === 'funcion') define(block.nombre, block.params)
  }
  const defined = new Set(functions.filter(Boolean))
  return { vars: [...new Set(vars)].filter((name) => name && !defined.has(name)), functions: [...defined] }
}
