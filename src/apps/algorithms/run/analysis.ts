/*
 * Reads a program whole before it runs, compiling its formulas and collecting errors and warnings
 * instead of stopping at the first. The constructor does this in an order that matters: it settles
 * the known names, builds the compiler options from them, reads the parameters and then the blocks
 * recursively, and last looks for letters that may be a unit or a constant. Results are kept by
 * block or arm id, and compiled formulas by their text as well. The exported functions at the end
 * look at blocks without changing them; the Python writer uses several of them.
 */
import type { AngleUnit } from '../../../engines/engine.ts'
import { constantAsLetter } from '../../../engines/text/constant-as-letter.ts'
import { type Guess, guessTexts } from '../../../engines/tree/number-marks.ts'
import { type CasePattern, parseCasePatterns } from '../language/case-patterns.ts'
import {
  type Code,
  type CompilerOptions,
  compileAssignment,
  compileLine,
  compileText,
} from '../language/compiler.ts'
import { fail, translateRunError } from '../language/errors.ts'
import {
  checkVariableName,
  isName,
  isReservedName,
  type KnownNames,
  OWN_FUNCTIONS,
} from '../language/names.ts'
import {
  type LoopDomain,
  outsideQuotes,
  parseLoopDomain,
  SINGLE_EQUALS,
  splitAssignment,
  topLevel,
  wordPattern,
} from '../language/scanning.ts'
import type { Scope } from '../language/scope.ts'
import { parseSignature, type Signature } from '../language/signature.ts'
import { doubtfulLetter, hasUnits } from '../language/unit-notation.ts'
import type { Value } from '../language/values.ts'
import { type AlgorithmBlock, allBlocks, armsOf, childLists } from '../program/blocks.ts'
import { BLOCK_KINDS } from '../program/kinds.ts'
import {
  type AlgorithmProgram,
  isCallable,
  notANameMessage,
  parameterName,
  programNames,
} from '../program/program.ts'

/** The other saved programs, by name. */
export type Library = Readonly<Record<string, AlgorithmProgram>>

/**
 * Errors and warnings share this shape; an «id» of null points to the program's own parameters.
 */
export interface Finding {
  msg: string
  /** The block, branch or case that it is about. */
  id: string | null
}

/** How a program or a card is called. */
export interface Callable {
  sig: Signature
  /** The code of each default value, by parameter. */
  defaults: Map<string, Code>
  /** The cards that stand in its body. */
  cards: AlgorithmBlock<'funcion'>[]
}

/** A program read whole before it runs: every formula is compiled once, and what cannot be read is known. */
export class ProgramAnalysis {
  readonly errores: Finding[] = []
  readonly avisos: Finding[] = []
  /** The program's own names and the library's. */
  readonly names: KnownNames
  readonly main: Callable
  readonly cards = new Map<string, Callable>()
  /** By renglón; `assigned` is the variable that it changes, and `defines` marks a one-line function. */
  readonly lines = new Map<
    string,
    { code: (scope: Scope) => Value | undefined; assigned?: string; defines?: boolean }
  >()
  readonly patterns = new Map<string, CasePattern[]>()
  readonly domains = new Map<string, LoopDomain>()
  private readonly codes = new Map<string, Code>()
  /**
   * The compiler options hold this same array, so it is emptied in place and never replaced; with
   * a new array the two would no longer share their guesses.
   */
  private readonly guesses: Guess[] = []
  private readonly options: CompilerOptions

  constructor(
    readonly program: AlgorithmProgram,
    angle: AngleUnit,
    library: Library,
  ) {
    const own = programNames(program)
    // The program's own variables win over library programs of the same name. Of the rest, a
    // callable program becomes a function and any other a variable, and the latter gives way to an
    // own function as well.
    const others = Object.keys(library).filter(
      (name) => !own.vars.includes(name) && !isReservedName(name) && !OWN_FUNCTIONS.includes(name),
    )
    const called = others.filter((name) => isCallable(library[name]!))
    const values = others.filter((name) => !called.includes(name) && !own.functions.includes(name))
    const names = { vars: [...own.vars, ...values], functions: [...own.functions, ...called] }
    // A variable counts here when the formula that first sets it uses its letter as a possible
    // unit, as V in «V := 12 V». The provisional names claim measures, because whether the program
    // has any is decided only afterwards, partly from this list.
    const ownUnits = writtenIn(program).flatMap(({ txt, first }) =>
      first && doubtfulLetter(txt, { ...names, measures: true })?.name === first ? first : [],
    )
    const measures = ownUnits.length > 0 || formulasOf(program).some((text) => hasUnits(text, names))
    this.names = { ...names, ownUnits, measures }
    const cardNames = allBlocks(program.cuerpo).flatMap((block) =>
      block.t === 'funcion' ? block.nombre : [],
    )
    this.options = {
      names: this.names,
      angle,
      blockFunctions: new Set([program.nombre, ...called, ...cardNames]),
      guesses: this.guesses,
    }
    // Needs «options», which must stand by now. Library values are visible in the program's
    // default values; the variables of its body are not.
    this.main = this.readCallable(program, null, values)
    this.readList(program.cuerpo, false)
    this.tellUnits()
    this.tellConstants()
  }

  code(text: string): Code {
    return this.codes.get(text) ?? this.compile(text)
  }

  /**
   * Does not consult the map: a formula repeated in two blocks is compiled for each, so an error
   * is reported at both. A text that fails is not stored.
   */
  private compile(text: string): Code {
    const code = compileText(text, this.options)
    this.codes.set(text, code)
    return code
  }

  /**
   * Turns a failure into a finding, so the steps that follow still run and one pass can report
   * several. Guesses are drained after each step, failed or not, so that they carry the id of the
   * block that caused them.
   */
  private attempt(id: string | null, read: () => unknown, prefix = ''): void {
    try {
      read()
    } catch (error) {
      this.errores.push({ id, msg: prefix + translateRunError(error) })
    }
    this.avisos.push(...guessTexts(this.guesses.splice(0)).map((msg) => ({ id, msg })))
  }

  /** Parameters are not visible in default values: in Ec(m, v = 10 m/s) the second m is the metre. */
  private readCallable(
    { params, cuerpo }: { params: string[]; cuerpo: AlgorithmBlock[] },
    id: string | null,
    visible: readonly string[],
  ): Callable {
    // Returned even when the reading fails, then with an empty signature or with only the default
    // values read so far.
    const callable: Callable = { sig: parseSignature([]), defaults: new Map(), cards: cardsOf(cuerpo) }
    const read = () => {
      callable.sig = parseSignature(params)
      const names = { ...this.names, vars: visible.filter((name) => !callable.sig.names.includes(name)) }
      for (const { name, def } of callable.sig.params) {
        // Compiled directly and not through «compile»: that map is keyed by text alone, and here
        // the same text can mean something else, as fewer variables are visible.
        if (def) callable.defaults.set(name, compileText(def, { ...this.options, names }))
      }
    }
    this.attempt(id, read, 'Parámetros: ')
    return callable
  }

  private readList(list: AlgorithmBlock[], inLoop: boolean): void {
    const running = list.filter(isStatement)
    const exit = running.findIndex(({ t }) => t === 'devolver' || t === 'romper' || t === 'continuar')
    // False without an exit and undefined when nothing follows it, so neither gives a warning.
    // Only the first unreachable block is named: in «mostrar», «devolver», a note and «romper», it
    // is the «romper».
    const after = exit >= 0 && running[exit + 1]
    if (after)
      this.avisos.push({
        id: after.id,
        msg: `Este bloque nunca se ejecuta: va detrás de «${running[exit]!.t}».`,
      })
    for (const block of list) {
      // The block and its arms are tried apart, so a bad condition in one arm does not hide the
      // errors of the next.
      this.attempt(block.id, () => this.readBlock(block, inLoop))
      for (const { id, txt } of armsOf(block)) {
        this.attempt(id, () =>
          block.t === 'si' ? this.required(txt, 'la condición') : this.readCase(id, txt),
        )
      }
      // A card's body starts outside any loop even when the card stands in one: its jumps cannot
      // act on a loop around the card.
      for (const body of childLists(block))
        this.readList(body, block.t !== 'funcion' && (inLoop || BLOCK_KINDS[block.t].ciclo))
    }
  }

  /** In a program with a mass m, "h := 20 m" is a length, and "20 m + 3m" is about that mass. */
  private tellUnits(): void {
    if (!this.names.measures || this.errores.length) return
    for (const { id, txt, first } of writtenIn(this.program)) {
      const { name, isUnit } = doubtfulLetter(txt, withoutVariable(this.names, first)) ?? {}
      if (name)
        this.avisos.push({
          id,
          msg: isUnit
            ? `Aquí «${name}» es la unidad, no tu variable: si querías la variable, escribe el producto con su signo: 2·${name}.`
            : `Aquí «${name}» es tu variable, no la unidad: si querías la unidad, dale otro nombre a la variable.`,
        })
    }
  }

  /** A program that forgets the e of v := e/t, or the i of C·(1 + i)^n, computes with the number. */
  private tellConstants(): void {
    const { vars } = this.names
    for (const { id, txt } of writtenIn(this.program)) {
      // Only the right side of an assignment counts, without its quoted texts, and a formula that
      // mentions none of the known variables raises no suspicion.
      const formula = outsideQuotes(splitAssignment(txt)?.expr ?? txt)
      const others = vars.filter((name) => new RegExp(wordPattern(name), 'u').test(formula))
      const letter = others.length ? constantAsLetter(formula, others) : undefined
      if (letter && !vars.includes(letter))
        this.avisos.push({
          id,
          msg: `Aquí «${letter}» es ${letter === 'e' ? 'el número 2.718…' : 'la unidad imaginaria'}: si es tu variable, dale antes su valor.`,
        })
    }
  }

  private required(text: string, what: string): void {
    if (!text.trim()) fail(`Falta ${what}.`)
    this.compile(text)
  }

  private readCase(id: string, text: string): void {
    const patterns = parseCasePatterns(text)
    this.patterns.set(id, patterns)
    for (const pattern of patterns) {
      const texts =
        pattern.tipo === 'rango' ? [pattern.a, pattern.b] : pattern.tipo === 'otro' ? [] : [pattern.txt]
      for (const txt of texts) this.compile(txt)
    }
  }

  private readBlock(block: AlgorithmBlock, inLoop: boolean): void {
    // Covers the loops that carry a variable. A bad name throws here, and the formulas of that
    // block are then not read.
    if ('var' in block) {
      if (!isName(block.var)) fail(notANameMessage(block.var))
      checkVariableName(block.var)
    }
    switch (block.t) {
      case 'linea':
        if (block.txt.trim()) this.readLine(block)
        break
      case 'segun':
        this.required(block.txt, 'lo que se mira (el valor del «según»)')
        break
      case 'para':
        this.required(block.desde.txt, 'el valor de «desde»')
        this.required(block.hasta.txt, 'el valor de «hasta»')
        if (block.paso?.txt.trim()) this.compile(block.paso.txt)
        break
      case 'paracada': {
        const domain = parseLoopDomain(block.en.txt)
        this.domains.set(block.id, domain)
        for (const text of Object.values(domain).flat()) this.required(text, 'lo que recorre el «para cada»')
        break
      }
      case 'mientras':
      case 'repetir':
        this.required(block.txt, block.t === 'repetir' ? 'la condición de «hasta que»' : 'la condición')
        break
      case 'veces':
      case 'mostrar':
      case 'devolver':
        this.required(
          block.txt,
          block.t === 'veces' ? 'el número de veces' : `el valor que hay que ${block.t}`,
        )
        break
      case 'romper':
      case 'continuar':
        if (!inLoop) fail(`«${block.t}» solo puede ir dentro de un ciclo.`)
        break
      case 'funcion':
        // The card is stored before its name is checked, so a reserved name does not leave it out
        // of the map.
        this.cards.set(block.id, this.readCallable(block, block.id, this.names.vars))
        if (isReservedName(block.nombre)) fail(`«${block.nombre}» es un nombre reservado: elige otro nombre.`)
    }
  }

  private readLine({ id, txt }: AlgorithmBlock<'linea'>): void {
    const assignment = splitAssignment(txt)
    if (assignment) {
      const code = compileAssignment(assignment, this.options)
      this.lines.set(id, assignment.params ? { code, defines: true } : { code, assigned: assignment.name })
    } else if (SINGLE_EQUALS.test(topLevel(txt))) {
      fail('«=» compara; para guardar un valor en una variable escribe «:=» (dos puntos e igual).')
    } else if (/^[^\s<]+\s*<\s*-/.test(topLevel(txt).trim())) {
      // Otherwise «x <- 5» would be read as x < -5. The test ignores blanks, so a line that holds
      // just «x < -5» is refused too.
      fail('«<-» compara con un número negativo; para guardar un valor en una variable escribe «:=».')
    } else this.lines.set(id, { code: compileLine(txt, this.options) })
  }
}

const withoutVariable = (names: KnownNames, variable?: string): KnownNames => ({
  ...names,
  vars: names.vars.filter((name) => name !== variable),
})

interface Written {
  /** Of the block, the branch or the case. */
  id: string
  txt: string
  /** The variable that gets its first value here: in V := 12 V there is no V yet, and it is the unit. */
  first?: string | undefined
}

/** The formulas of a program, but those of its parameters. */
function writtenIn({ params, cuerpo }: AlgorithmProgram): Written[] {
  // Grows in the order of the text, not of running, so «first» marks the first place in the
  // program that gives the variable a value. A card's parameters join when the card is met and
  // stay known after it.
  const known = new Set(params.map(parameterName))
  return allBlocks(cuerpo).flatMap((block) => {
    if (block.t === 'funcion') for (const param of block.params) known.add(parameterName(param))
    const name =
      'var' in block ? block.var : block.t === 'linea' ? splitAssignment(block.txt)?.name : undefined
    const first = name && !known.has(name) ? name : undefined
    if (first) known.add(first)
    return 'txt' in block ? [{ id: block.id, txt: block.txt, first }, ...armsOf(block)] : armsOf(block)
  })
}

const formulasOf = (program: AlgorithmProgram) => [
  ...program.params,
  ...writtenIn(program).map(({ txt }) => txt),
]

/** Whether a block does something when it is reached. */
export const isStatement = (block: AlgorithmBlock) =>
  block.t !== 'nota' && block.t !== 'funcion' && (block.t !== 'linea' || block.txt.trim() !== '')

/** The blocks of a body at any depth, without entering its cards. */
export const ownBlocks = (list: AlgorithmBlock[]): AlgorithmBlock[] =>
  list.flatMap((block) => (block.t === 'funcion' ? block : [block, ...childLists(block).flatMap(ownBlocks)]))

/**
 * Finds cards inside branches and loops, but not those inside another card, which «ownBlocks»
 * lists without entering.
 */
export const cardsOf = (list: AlgorithmBlock[]) => ownBlocks(list).filter((block) => block.t === 'funcion')

/** The variables that the renglones of a body change, in order. */
export function assignedNames(list: AlgorithmBlock[]): string[] {
  const assignments = ownBlocks(list).map((block) =>
    block.t === 'linea' ? splitAssignment(block.txt) : null,
  )
  // «v[1] := 0» counts as a change of v, a one-line function does not count, and a repeated name
  // is kept once, at its first place.
  return [...new Set(assignments.flatMap((line) => (line?.name && !line.params ? line.name : [])))]
}

/** The «romper» and «continuar» of a body that no loop inside it takes. */
export const jumpsOf = (list: AlgorithmBlock[]): ('romper' | 'continuar')[] =>
  list.flatMap((block) => {
    if (block.t === 'romper' || block.t === 'continuar') return block.t
    // A loop is not entered, because it takes the jumps of its own body: a «si» with «romper»
    // beside a «mientras» with «continuar» gives only «romper».
    return block.t === 'si' || block.t === 'segun' ? childLists(block).flatMap(jumpsOf) : []
  })
