/*
 * Prints the blocks of a program as indented Spanish pseudocode and reads such text back into
 * blocks. Printing recurses through the parts of each block and can note which lines it covers.
 * Reading first cuts the text into numbered lines with their indentation; `BlockReader` then
 * consumes them front to back, and indentation alone decides what belongs to which block.
 * `programFromPseudocode` adds name, parameters and type, and typesets the formulas last, because
 * that needs the names of the whole program.
 */
import { fail } from '../language/errors.ts'
import { NAME } from '../language/names.ts'
import { splitAssignment, topLevel } from '../language/scanning.ts'
import {
  type AlgorithmBlock,
  allBlocks,
  armsOf,
  blockParts,
  countField,
  createArm,
  type ExpressionField,
  expressionField,
  type FieldRole,
  newId,
  type ReturnTypeId,
} from '../program/blocks.ts'
import { type AlgorithmProgram, programNames, readParameters } from '../program/program.ts'
import { RETURN_TYPES, readReturnType } from '../program/return-types.ts'
import { algorithmTextToLatex } from './to-latex.ts'

/** The first line of a block. */
export function blockHeadText(block: AlgorithmBlock): string {
  switch (block.t) {
    case 'linea':
      return block.txt.trim()
    case 'si':
      return words('si', block.ramas[0]?.txt)
    case 'segun':
      return words('según', block.txt)
    case 'para':
      return words(
        'para',
        block.var,
        'desde',
        block.desde.txt,
        'hasta',
        block.hasta.txt,
        block.paso ? words('paso', block.paso.txt) : '',
      )
    case 'paracada':
      return words('para cada', block.var, 'en', block.en.txt)
    case 'veces':
      return words('repetir', block.txt, 'veces')
    case 'nota':
      // A note must fit on one line, so its line breaks, with the blanks around them, shrink to
      // one blank.
      return words('#', block.texto.replace(/\s*\n\s*/g, ' '))
    case 'funcion':
      return words(
        `función ${block.nombre}(${block.params.join(', ')})`,
        block.tipo && `→ ${RETURN_TYPES[block.tipo].label}`,
      )
    case 'mientras':
    case 'mostrar':
    case 'devolver':
      return words(block.t, block.txt)
    default:
      return block.t
  }
}

/** The first and last line of a block or an arm, from 1. */
export type LineSpans = Map<string, { line: number; endLine: number }>

/** Appends the lines of some blocks, indented by two blanks a level. */
export function printPseudocode(
  list: AlgorithmBlock[],
  prefix = '',
  lines: string[] = [],
  spans?: LineSpans,
): string[] {
  for (const block of list) {
    const head = blockHeadText(block)
    // A block without a head, such as an empty line, prints nothing and gets no span, so lookups
    // by its id find none.
    if (!head) continue
    // `push` returns the new length, which is the number of this line counted from 1.
    const line = lines.push(prefix + head)
    const indent = block.t === 'segun' ? `${prefix}  ` : prefix
    for (const { part, k, arm, list } of blockParts(block)) {
      const opening = {
        rama: k ? 'si no, si' : '',
        caso: 'caso',
        sino: 'si no',
        otro: 'en otro caso',
        cuerpo: '',
      }[part]
      // The first branch of `si` and a plain body have no opening line of their own; they begin on
      // the block's head line.
      const first = opening ? lines.push(indent + words(opening, arm?.txt)) : line
      printPseudocode(list, `${indent}  `, lines, spans)
      if (arm) spans?.set(arm.id, { line: first, endLine: lines.length })
    }
    // This goes before the span is set, so that a loop's span includes its closing condition.
    if (block.t === 'repetir') lines.push(prefix + words('hasta que', block.txt))
    spans?.set(block.id, { line, endLine: lines.length })
  }
  return lines
}

export function blockLines({ cuerpo }: AlgorithmProgram): LineSpans {
  const spans: LineSpans = new Map()
  printPseudocode(cuerpo, '', [], spans)
  return spans
}

/**
 * Judged by what would be printed: a program holding nothing but empty lines is blank too.
 */
export const isBlankProgram = (program?: AlgorithmProgram) =>
  !program || !printPseudocode(program.cuerpo).length

/** Reads what `printPseudocode` writes. A first line "devuelve entero" declares the return type. */
export function parsePseudocode(text: string): { tipo: ReturnTypeId; cuerpo: AlgorithmBlock[] } {
  const lines = text.split(/\r?\n/).flatMap((raw, k): Line[] => {
    // A tab counts as two blanks. An empty line gives -1 here but is dropped below, while `number`
    // still counts it, so messages match the text as typed.
    const indent = raw.replaceAll('\t', '  ').search(/\S/)
    const text = raw.trim()
    return text ? [{ indent, text, number: k + 1, isAssignment: !!splitAssignment(text)?.name }] : []
  })
  const header = match(lines[0], FORMS.header)
  // The header is taken off the list before the reader gets it; otherwise it would come back as an
  // ordinary line.
  const tipo = header ? typeNamed(header[0]!, lines.shift()!) : ''
  const reader = new BlockReader(lines)
  // The first line sets the outermost indentation, so a text that is indented as a whole can be
  // read.
  const cuerpo = reader.list(lines[0]?.indent ?? 0)
  // Reading stops early at a line with another indentation or at a stray `si no`; whatever is left
  // then has no place.
  if (reader.next) refuse(reader.next, MISPLACED)
  return { tipo, cuerpo }
}

/** Visits every formula of a program with what it stands for. */
export function forEachExpressionField(
  program: AlgorithmProgram,
  visit: (field: ExpressionField, role: FieldRole) => void,
): void {
  for (const block of allBlocks(program.cuerpo)) {
    if (block.t === 'paracada') visit(block.en, 'en')
    else if (block.t === 'para') {
      for (const field of [block.desde, block.hasta, block.paso]) if (field) visit(field, 'valor')
    } else if ('txt' in block) {
      // The role decides how the text is read later: in a condition a single equals sign compares,
      // in a line it does not.
      visit(
        block,
        block.t === 'linea' ? 'linea' : block.t === 'mientras' || block.t === 'repetir' ? 'cond' : 'valor',
      )
    }
    for (const arm of armsOf(block)) visit(arm, block.t === 'si' ? 'cond' : 'caso')
  }
}

/** A program as the gallery and the assistant write it. */
export interface ProgramSource {
  nombre: string
  params: readonly string[] | string
  codigo: string
  funcion?: boolean
  doc?: string
  tipo?: string
}

/** The program, its formulas typeset. */
export function programFromPseudocode({
  nombre,
  params,
  codigo,
  funcion,
  doc,
  tipo,
}: ProgramSource): AlgorithmProgram {
  const parsed = parsePseudocode(codigo)
  // A type given with the source wins over one declared in the code, and an unknown one is refused
  // instead of ignored.
  const program: AlgorithmProgram = {
    nombre: nombre.trim(),
    params: readParameters(params),
    ...(funcion && { funcion }),
    ...(doc && { doc }),
    tipo: tipo
      ? (readReturnType(tipo) ?? fail(`No conozco el tipo de retorno «${tipo}»; usa ${TYPE_LIST}.`))
      : parsed.tipo,
    cuerpo: parsed.cuerpo,
  }
  typesetFields(program)
  return program
}

/** Gives its LaTeX to every formula that has none. One that cannot be read stays as it is. */
export function typesetFields(program: AlgorithmProgram): void {
  const { vars, functions } = programNames(program)
  forEachExpressionField(program, (field, que) => {
    // A `tex` equal to `txt` counts as not typeset yet; a different one is kept untouched.
    if (!field.txt.trim() || field.tex !== field.txt) return
    try {
      field.tex = algorithmTextToLatex(field.txt, { que, names: [...vars, ...functions] })
    } catch {}
  })
}

/**
 * Empty parts leave no double blank: a `para` over k with no bounds yet prints as `para k desde
 * hasta`.
 */
const words = (...parts: (string | undefined)[]) =>
  parts
    .map((part) => part?.trim())
    .filter(Boolean)
    .join(' ')

interface Line {
  indent: number
  text: string
  number: number
  /**
   * Keeps a line such as `si := 3` from being taken for a keyword: `match` rejects these lines
   * outright.
   */
  isAssignment: boolean
}

/**
 * Bounds the recursion. The body of a block counts even when empty, so 101 nested heads are
 * refused.
 */
const MOST_LEVELS = 100
const MISPLACED = 'este renglón no encaja aquí; revisa su sangría y el bloque al que pertenece.'
const TYPE_LIST = Object.entries(RETURN_TYPES)
  .flatMap(([id, { label }]) => (id ? label : []))
  .join(', ')

/** A blank in a form stands for any blanks, and ○ for a field, which may be empty. */
const form = (pattern: string) =>
  new RegExp(`^${pattern.replaceAll(' ', '\\s+').replaceAll('○', '((?:[\\s(].*?)??)')}$`, 'id')

/**
 * Each form must fit the whole line, in upper or lower case. A field has to start with a blank or
 * a bracket, which keeps `silla` from being `si`. In `para`, the word `paso` may also be a
 * variable: after an operator, as in `hasta n + paso`, or before a spaced one, as in `hasta paso -
 * 1`, it belongs to the bound, while `paso -1` is a step.
 */
const FORMS = {
  header: form('devuelve:? ([^\\s(]+)'),
  sinoSi: form('si(?: )?no,? si○'),
  sino: form('si(?: )?no'),
  caso: form('caso○'),
  otro: form('en otro caso'),
  hasta: form('hasta que○'),
  si: form('si○'),
  segun: form('seg[uú]n○'),
  paracada: form(`para cada (${NAME}) en○`),
  para: form(`para (${NAME}) desde○ hasta○(?:(?<![-+*/^\\s]) (paso)((?: [^-+*/^=<>\\s].*| -\\S.*)?))?`),
  mientras: form('mientras○'),
  veces: form('repetir○ veces'),
  repetir: form('repetir'),
  funcion: form(`funci[oó]n (${NAME})\\s*\\((.*)\\)(?:\\s*(?:→|->)(.*))?`),
  value: form('(devolver|mostrar)○'),
  jump: form('(romper|continuar)'),
}

/**
 * These lines never start a block; they end the current list and go on with the block above it.
 */
const CONTINUATIONS = [FORMS.sinoSi, FORMS.sino, FORMS.caso, FORMS.otro, FORMS.hasta]

/** The fields of a line of that form. Keywords inside quotes and brackets do not count. */
function match(line: Line | undefined, pattern: RegExp): string[] | null {
  // The form is tried on the masked text, but the fields are cut from the real one, so `topLevel`
  // has to keep every position. An empty field gives an empty string, and null means that the form
  // does not fit.
  const places = line && !line.isAssignment && pattern.exec(topLevel(line.text))?.indices
  return places ? places.slice(1).map((place) => (place ? line.text.slice(...place).trim() : '')) : null
}

const refuse = ({ number, text }: Line, message: string) => fail(`Renglón ${number} («${text}»): ${message}`)

const typeNamed = (text: string, line: Line) =>
  readReturnType(text) ?? refuse(line, `no conozco el tipo «${text}»; usa ${TYPE_LIST}.`)

class BlockReader {
  /**
   * Index of the next unread line; it only moves forward.
   */
  private at = 0
  private level = 0

  constructor(private readonly lines: Line[]) {}

  get next(): Line | undefined {
    return this.lines[this.at]
  }

  list(indent: number): AlgorithmBlock[] {
    const blocks: AlgorithmBlock[] = []
    while (this.next?.indent === indent && !CONTINUATIONS.some((pattern) => match(this.next, pattern))) {
      blocks.push(this.block(this.lines[this.at++]!))
    }
    return blocks
  }

  private body(head: Line): AlgorithmBlock[] {
    if (++this.level > MOST_LEVELS)
      refuse(head, `hay demasiados niveles de sangría (como mucho ${MOST_LEVELS}).`)
    const blocks: AlgorithmBlock[] = []
    // Everything deeper than the head belongs to it, even at uneven depths: lines indented by 4
    // and then by 2 under a head at 0 are read as two runs into one body.
    while (this.next && this.next.indent > head.indent) {
      const first = this.next
      blocks.push(...this.list(first.indent))
      // A run that took nothing starts with a stray continuation line; without this check the loop
      // would not end.
      if (this.next === first) refuse(first, MISPLACED)
    }
    this.level--
    return blocks
  }

  /** Takes the next line when it has that form and the indentation of `head`. */
  private continuation(head: Line, pattern: RegExp): string[] | null {
    const found = this.next?.indent === head.indent ? match(this.next, pattern) : null
    if (found) this.at++
    return found
  }

  private block(line: Line): AlgorithmBlock {
    const id = newId()
    // Called only once a form has matched, since it consumes the lines that follow. For `repetir`
    // it must run before `until`, which expects the closing line next.
    const body = () => this.body(line)
    const field = expressionField
    // Notes come first, so that keywords in them mean nothing.
    const note = /^(?:#|\/\/)(.*)/.exec(line.text)
    if (note) return { t: 'nota', id, texto: note[1]!.trim() }
    const readers: [RegExp, (...fields: string[]) => AlgorithmBlock][] = [
      [FORMS.si, (condition) => this.branches(line, condition)],
      [FORMS.segun, (value) => this.cases(line, value)],
      [FORMS.paracada, (name, en) => ({ t: 'paracada', id, var: name, en: field(en), cuerpo: body() })],
      [
        FORMS.para,
        (name, a, b, hasStep, c) => ({
          t: 'para',
          id,
          var: name,
          desde: (hasStep ? field : countField)(a),
          hasta: (hasStep ? field : countField)(b),
          paso: hasStep ? field(c) : null,
          cuerpo: body(),
        }),
      ],
      [FORMS.mientras, (condition) => ({ t: 'mientras', id, ...field(condition), cuerpo: body() })],
      [FORMS.veces, (count) => ({ t: 'veces', id, ...countField(count), cuerpo: body() })],
      [FORMS.repetir, () => ({ t: 'repetir', id, cuerpo: body(), ...field(this.until(line)) })],
      [
        FORMS.funcion,
        (nombre, params, tipo) => ({
          t: 'funcion',
          id,
          nombre,
          params: readParameters(params),
          doc: '',
          tipo: typeNamed(tipo, line),
          cuerpo: body(),
        }),
      ],
      [FORMS.value, (t, value) => ({ t: t.toLowerCase() as 'mostrar', id, ...field(value) })],
      [FORMS.jump, (t) => ({ t: t.toLowerCase() as 'romper', id })],
    ]
    for (const [pattern, read] of readers) {
      const fields = match(line, pattern)
      if (fields) return read(...fields)
    }
    // Whatever fits no form is a plain line, assignments included.
    return { t: 'linea', id, ...field(line.text) }
  }

  /**
   * An empty condition is accepted; a missing closing line is refused, naming the line of
   * `repetir`.
   */
  private until(line: Line): string {
    return (
      this.continuation(line, FORMS.hasta)?.[0] ??
      refuse(line, '«repetir» termina con un renglón «hasta que …» a su misma altura.')
    )
  }

  private branches(line: Line, condition: string): AlgorithmBlock {
    const ramas = []
    // Compares with undefined because an empty condition is a valid branch.
    for (
      let txt: string | undefined = condition;
      txt !== undefined;
      txt = this.continuation(line, FORMS.sinoSi)?.[0]
    ) {
      ramas.push(createArm(txt, this.body(line)))
    }
    // `sino` is null without a `si no` line and an empty list when that line has nothing below it.
    return { t: 'si', id: newId(), ramas, sino: this.continuation(line, FORMS.sino) && this.body(line) }
  }

  private cases(line: Line, value: string): AlgorithmBlock {
    const block: AlgorithmBlock<'segun'> = {
      t: 'segun',
      id: newId(),
      ...expressionField(value),
      casos: [],
      otro: null,
    }
    // Cases may be indented unevenly as long as they are deeper than the head. An `en otro caso`
    // with an empty body still counts, so a second one is refused.
    while (this.next && this.next.indent > line.indent) {
      const inner = this.lines[this.at++]!
      const patterns = match(inner, FORMS.caso)
      if (patterns) block.casos.push(createArm(patterns[0], this.body(inner)))
      else if (!match(inner, FORMS.otro))
        refuse(inner, 'dentro de «según» solo van «caso …» y «en otro caso».')
      else if (block.otro) refuse(inner, '«según» lleva un solo «en otro caso».')
      else block.otro = this.body(inner)
    }
    return block.casos.length ? block : refuse(line, '«según» necesita al menos un «caso».')
  }
}
