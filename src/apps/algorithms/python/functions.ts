import type { AngleUnit } from '../../../engines/engine.ts'
import { translateRunError } from '../language/errors.ts'
import { type KnownNames, NO_NAMES } from '../language/names.ts'
import { outsideQuotes, wordPattern } from '../language/scanning.ts'
import { parseSignature } from '../language/signature.ts'
import { type AlgorithmBlock, allBlocks, armsOf } from '../program/blocks.ts'
import { type AlgorithmProgram, programNames, type TestValues } from '../program/program.ts'
import { RETURN_TYPES } from '../program/return-types.ts'
import { cardsOf, type Library, ownBlocks, ProgramAnalysis } from '../run/analysis.ts'
import { isPlainText } from './calls.ts'
import { translateExprText } from './expressions.ts'
import { fragment, type Kind, pythonName, type Translation } from './fragment.ts'
import { Listing } from './listing.ts'
import { StatementWriter } from './statements.ts'
import type { Need } from './support.ts'
import {
  changedLists,
  definitionsOf,
  inferKinds,
  learnKind,
  localsOf,
  parametersOf,
  RESULT_KINDS,
  readBeforeGiven,
  resultKey,
} from './variables.ts'

/** What the programs of one script share. */
export interface Script {
  angle: AngleUnit
  library: Library
  needs: Set<Need>
  notes: Set<string>
  /** Whether some function says its return type. */
  typed: boolean
}

type Source = AlgorithmProgram | AlgorithmBlock<'funcion'>

export const returns = ({ cuerpo }: Source) => ownBlocks(cuerpo).some(({ t }) => t === 'devolver')

/** One program as a Python function. */
export class ProgramTranslator {
  readonly out: Listing
  readonly analysis: ProgramAnalysis
  /** The other saved programs that it uses, in the order of first use. */
  readonly dependencies = new Set<string>()
  /** For test values, which see no variable. */
  readonly outside: Translation
  private readonly kinds = new Map<string, Kind>()
  private readonly changedLists: Set<string>

  constructor(
    private readonly program: AlgorithmProgram,
    name: string,
    private readonly script: Script,
    prueba: TestValues = {},
  ) {
    this.out = new Listing(script.notes)
    this.analysis = new ProgramAnalysis(program, script.angle, script.library)
    this.changedLists = changedLists(allBlocks(program.cuerpo))
    const context = this.context()
    this.outside = { ...context, names: NO_NAMES, variable: () => null, dictionary: null }
    inferKinds(this.kinds, program, prueba, {
      kindOf: (text) => translateExprText(text, quietly(context)).kind,
      ofGiven: (text) => translateExprText(text, quietly(this.outside)).kind,
    })
    this.dependencies.clear()
    this.define(program, name, context, new Set())
  }

  private context(): Translation {
    const { program, script, dependencies } = this
    const { names } = this.analysis
    const own = programNames(program)
    const definitions = definitionsOf(program)
    const saved = (name: string) => {
      dependencies.add(name)
      return RESULT_KINDS[script.library[name]!.tipo]
    }
    return {
      angle: script.angle,
      names,
      isComplex: usesComplexNumbers(program, names),
      dictionary: null,
      use: (need) => script.needs.add(need),
      note: (text) => this.out.note(text),
      variable: (name) => {
        if (own.vars.includes(name)) return fragment(pythonName(name), this.kinds.get(name))
        return names.vars.includes(name) ? fragment(`${pythonName(name)}()`, saved(name)) : null
      },
      resultOf: (name, args = []) => {
        if (!own.functions.includes(name)) return names.functions.includes(name) ? saved(name) : null
        const { params, tipo } = definitions.get(name)!
        // A parameter is of the kind of what the calls give it.
        for (const [k, { name: param, kind }] of params.entries())
          if (kind === 'pos' && args[k]) learnKind(this.kinds, param, args[k].kind)
        return tipo ? RESULT_KINDS[tipo] : (this.kinds.get(resultKey(name)) ?? '?')
      },
    }
  }

  /** `enclosing` holds the variables of the functions that this one stands in. */
  private define(source: Source, name: string, outer: Translation, enclosing: ReadonlySet<string>): void {
    const { out } = this
    const { cuerpo, doc, tipo } = source
    try {
      parseSignature(source.params)
    } catch (error) {
      out.note(`Parámetros${'t' in source ? ` de «${source.nombre}»` : ''}: ${translateRunError(error)}`)
    }
    const params = parametersOf(source)
    const given = params.map((param) => param.name)
    const locals = localsOf(cuerpo)
    const early = [...readBeforeGiven(cuerpo, (text) => variablesIn(text, outer))].filter(
      (used) => locals.has(used) && !given.includes(used),
    )
    // Python would take an outer variable that is assigned here for a local one without a value.
    const borrowed = new Map(
      early
        .filter((used) => enclosing.has(used))
        .map((used) => [used, `${outer.variable(used)?.text}_local`]),
    )
    const dictionary = params.find(({ kind }) => kind === 'kw')?.name
    const context: Translation = {
      ...outer,
      dictionary: dictionary ?? outer.dictionary,
      variable(used) {
        const known = outer.variable(used)
        const isLocal = given.includes(used) || locals.has(used)
        return known && isLocal ? { ...known, text: borrowed.get(used) ?? pythonName(used) } : known
      },
    }

    const opening: string[] = []
    const visible = outer.names.vars.filter(
      (used) => !given.includes(used) && ('t' in source || !programNames(this.program).vars.includes(used)),
    )
    const forDefaults: Translation = {
      ...outer,
      names: { ...outer.names, vars: visible },
      variable: (used) => (visible.includes(used) ? outer.variable(used) : null),
    }
    const heads = params.map(({ name, kind, def }) => {
      const python = pythonName(name)
      if (!def) return { pos: '', rest: '*', kw: '**' }[kind] + python
      const value = translateExprText(def, forDefaults)
      if (variablesIn(def, forDefaults).length) {
        opening.push(`${python} = ${value.text} if ${python} is None else ${python}`)
        return `${python}=None`
      }
      if (!isPlainText(value) && !/^-?[\d.]+$|^True$|^False$/.test(value.text)) {
        out.note(
          `El valor por defecto de «${name}» se calcula en cada llamada en la calculadora; en Python, una sola vez, al definir la función.`,
        )
      }
      return `${python}=${value.text}`
    })
    for (const list of new Set([...changedLists(ownBlocks(cuerpo)), ...borrowed.keys()])) {
      const local = context.variable(list)?.text
      const from = borrowed.has(list) ? outer.variable(list)?.text : given.includes(list) && local
      const isCopied = from && this.changedLists.has(list)
      if (isCopied) context.use('copy')
      const isTuple = params.some((param) => param.name === list && param.kind === 'rest')
      if (from)
        opening.push(`${local} = ${isTuple ? `list(${from})` : isCopied ? `copy.deepcopy(${from})` : from}`)
      else if (early.includes(list)) opening.push(`${local} = []`)
    }

    this.script.typed ||= !!tipo
    out.suite(
      `def ${pythonName(name)}(${heads.join(', ')})${tipo ? ` -> ${RETURN_TYPES[tipo].python}` : ''}`,
      () => {
        if (doc) out.statement(`"""${doc.replace(/[\\"]/g, '\\$&')}"""`)
        if (dictionary) {
          out.note(
            `En la calculadora cada argumento de **${dictionary} queda también como una variable suelta; en Python se lee del diccionario: ${dictionary}["paso"].`,
          )
        }
        for (const line of opening) out.statement(line)
        for (const card of cardsOf(cuerpo)) {
          out.separate()
          this.define(card, card.nombre || 'g', context, new Set([...enclosing, ...given, ...locals]))
          out.separate()
        }
        new StatementWriter(out, context, this.changedLists).body(cuerpo, { isTail: true })
        if (returns(source)) return
        out.note(
          'La calculadora devuelve el valor del último renglón que calculó algo; aquí no siempre se llega a un «return» (sin él, Python devuelve None): termina con «devolver».',
        )
      },
    )
  }
}

function usesComplexNumbers({ cuerpo }: AlgorithmProgram, { vars }: KnownNames): boolean {
  const texts = allBlocks(cuerpo).flatMap((block) => [
    'txt' in block ? block.txt : '',
    ...armsOf(block).map(({ txt }) => txt),
  ])
  const sign = new RegExp(
    wordPattern(`(?:re|im|arg|conj|cis|complex)(?=\\s*\\()${vars.includes('i') ? '' : '|\\d*i'}`),
    'u',
  )
  return texts.some((text) => sign.test(outsideQuotes(text)))
}

/** For translating only to learn something. */
const quietly = (context: Translation): Translation => ({ ...context, use() {}, note() {} })

function variablesIn(text: string, context: Translation): string[] {
  const names: string[] = []
  const variable = (name: string) => {
    const known = context.variable(name)
    if (known) names.push(name)
    return known
  }
  translateExprText(text, { ...quietly(context), variable })
  return names
}
