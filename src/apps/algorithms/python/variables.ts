import { parseLoopDomain, splitAssignment } from '../language/scanning.ts'
import { type Parameter, parseSignature } from '../language/signature.ts'
import { type AlgorithmBlock, allBlocks, armsOf, blockParts, type ReturnTypeId } from '../program/blocks.ts'
import type { AlgorithmProgram, TestValues } from '../program/program.ts'
import { isStatement, ownBlocks } from '../run/analysis.ts'
import { type Kind, mergeKinds } from './fragment.ts'

export const RESULT_KINDS: Record<ReturnTypeId, Kind> = {
  '': '?',
  numero: 'num',
  entero: 'int',
  complejo: 'complex',
  texto: 'text',
  logico: 'bool',
  vector: 'list',
  matriz: 'matrix',
}

/** Its parameters; none when they cannot be read. */
export function parametersOf({ params }: { params: string[] }): Parameter[] {
  try {
    return parseSignature(params).params
  } catch {
    return []
  }
}

/** The functions that a program has, itself included, with the formulas that may be their result. */
export function definitionsOf(program: AlgorithmProgram) {
  const definitions = new Map<string, { params: Parameter[]; tipo: ReturnTypeId; results: string[] }>()
  const define = (source: AlgorithmProgram | AlgorithmBlock<'funcion'>) => {
    const last = source.cuerpo.findLast(isStatement)
    const results = ownBlocks(source.cuerpo).flatMap((block) =>
      block.t === 'devolver' || (block.t === 'linea' && block === last)
        ? (assignmentOf(block)?.name ?? block.txt)
        : [],
    )
    definitions.set(source.nombre, { params: parametersOf(source), tipo: source.tipo, results })
  }
  define(program)
  for (const block of allBlocks(program.cuerpo)) {
    const { name, params, expr = '' } = assignmentOf(block) ?? {}
    if (block.t === 'funcion') define(block)
    else if (name && params)
      definitions.set(name, { params: parametersOf({ params }), tipo: '', results: [expr] })
  }
  return definitions
}

/** Where the kind of a function's result is kept among those of the variables. */
export const resultKey = (name: string) => `${name}()`

export const learnKind = (kinds: Map<string, Kind>, name: string, kind: Kind) =>
  kinds.set(name, mergeKinds(kinds.get(name) ?? '?', kind))

/**
 * Fills in the rough kind of each variable. `kindOf` tells a formula's kind from those known so far, and `ofGiven` that
 * of a default or test value, in which the program's variables do not count.
 */
export function inferKinds(
  kinds: Map<string, Kind>,
  program: AlgorithmProgram,
  prueba: TestValues,
  { kindOf, ofGiven }: Record<'kindOf' | 'ofGiven', (text: string) => Kind>,
): void {
  const learn = (name: string, kind: Kind) => learnKind(kinds, name, kind)
  const learnParameters = (source: { params: string[] }, given: TestValues) => {
    for (const { name, kind, def } of parametersOf(source)) {
      const text = (Object.hasOwn(given, name) && given[name]) || def
      learn(name, kind === 'rest' ? 'list' : kind === 'kw' ? 'dict' : text ? ofGiven(text) : '?')
    }
  }
  const counter = (start: string, step = ''): Kind =>
    /num|complex/.test(kindOf(start)) || (step.trim() && kindOf(step) !== 'int') ? 'num' : 'int'
  const element = (text: string): Kind => {
    const domain = parseLoopDomain(text)
    if ('a' in domain) return counter(domain.a)
    if ('partes' in domain) return domain.partes.map(kindOf).reduce(mergeKinds)
    return /text|dict/.test(kindOf(text)) ? 'text' : '?'
  }

  learnParameters(program, prueba)
  // Kinds flow from one assignment to another in any order.
  for (let pass = 0; pass < 3; pass++) {
    for (const block of allBlocks(program.cuerpo)) {
      const { name, index, params, expr = '' } = assignmentOf(block) ?? {}
      if (name && !params) learn(name, index ? (index.length > 1 ? 'matrix' : 'list') : kindOf(expr))
      else if (block.t === 'para') learn(block.var, counter(block.desde.txt, block.paso?.txt))
      else if (block.t === 'paracada') learn(block.var, element(block.en.txt))
      else if (block.t === 'funcion') learnParameters(block, {})
      // Only for its calls, which tell of parameters.
      if (!name) formulasOf(block).forEach(kindOf)
    }
    for (const [name, { results }] of definitionsOf(program))
      for (const text of results) learn(resultKey(name), kindOf(text))
  }
}

const assignmentOf = (block: AlgorithmBlock) => (block.t === 'linea' ? splitAssignment(block.txt) : null)

/** The variable that a block gives a value. */
const givenBy = (block: AlgorithmBlock) => ('var' in block ? block.var : assignmentOf(block)?.name)

/** The names that Python takes for the locals of a body. */
export const localsOf = (body: AlgorithmBlock[]) =>
  new Set(ownBlocks(body).flatMap((block) => givenBy(block) ?? []))

/** The lists that some blocks change element by element. */
export const changedLists = (blocks: AlgorithmBlock[]) =>
  new Set(blocks.map(assignmentOf).flatMap((line) => (line?.index && line.name) || []))

/** The names that a body may read, or change an element of, before it has given them a value. */
export function readBeforeGiven(body: AlgorithmBlock[], namesIn: (text: string) => string[]): Set<string> {
  const early = new Set<string>()
  function follow(list: AlgorithmBlock[], before: string[]): string[] {
    const given = [...before]
    const read = (names: string[]) => names.map((name) => given.includes(name) || early.add(name))
    for (const block of list.filter(({ t }) => t !== 'funcion')) {
      const line = assignmentOf(block)
      if (line?.index) read([line.name!, ...line.index.flatMap(namesIn)])
      if (block.t !== 'repetir')
        read(
          (line ? [line.expr] : formulasOf(block))
            .flatMap(namesIn)
            .filter((name) => !line?.params?.includes(name)),
        )
      const inside = blockParts(block).map(({ list }) =>
        follow(list, 'var' in block ? [...given, block.var] : given),
      )
      const takesOne =
        (block.t === 'si' && block.sino) || (block.t === 'segun' && block.otro) || block.t === 'repetir'
      if (takesOne)
        given.push(
          ...inside[0]!.filter(
            (name) => !given.includes(name) && inside.every((names) => names.includes(name)),
          ),
        )
      if (block.t === 'repetir') read(namesIn(block.txt))
      if (line?.name) given.push(line.name)
    }
    return given
  }
  follow(body, [])
  return early
}

function formulasOf(block: AlgorithmBlock): string[] {
  if (block.t === 'para') return [block.desde.txt, block.hasta.txt, block.paso?.txt ?? '']
  if (block.t === 'paracada') return Object.values(parseLoopDomain(block.en.txt)).flat()
  const arms = armsOf(block).flatMap(({ txt }) => (block.t === 'si' ? txt : txt.split(/,|\.\.|[<>=≤≥≠]+/)))
  return 'txt' in block ? [block.txt, ...arms] : arms
}
