/*
 * Turns the blocks of one function body into Python statements and writes them to a Listing.
 * Control alternates between «body», which walks a list, and «block», which picks the Python form
 * of each block and hands nested lists back to «body». Formulas pass through «value», which
 * translates them and notes the list elements they read; «store» consults those notes to choose
 * between a plain element assignment and a helper that can grow the list. The notes are shared
 * state that must follow the order in which the script runs.
 */
import { type CasePattern, PLAIN_COMPARISONS, parseCasePatterns } from '../language/case-patterns.ts'
import { translateRunError } from '../language/errors.ts'
import { isName, NAME, withVariables } from '../language/names.ts'
import {
  type Assignment,
  isQuoted,
  outsideQuotes,
  parseLoopDomain,
  splitAssignment,
  wordPattern,
} from '../language/scanning.ts'
import type { AlgorithmBlock } from '../program/blocks.ts'
import { assignedNames, isStatement, jumpsOf } from '../run/analysis.ts'
import { isPlainText, normalized } from './calls.ts'
import { countingRange, printable, translateExprText } from './expressions.ts'
import {
  atLevel,
  binary,
  type Fragment,
  fragment,
  Level,
  pythonName,
  stringLiteral,
  type Translation,
  whole,
} from './fragment.ts'
import type { Listing } from './listing.ts'
import { entries } from './lists.ts'

/**
 * Takes a name with one pair of brackets that holds neither brackets nor a colon: «v[k + 1]» and
 * «m[i, j]» match, the slice «v[1:3]» does not, and of «v[w[1]]» only «w[1]» is found.
 */
const ELEMENT = new RegExp(`${NAME}\\s*\\[[^[\\]:]+\\]`, 'g')

/** `isTail`: the function ends after it, so what it computes is the result. */
interface Place {
  isTail?: boolean
  inLoop?: boolean
}

/** Writes the blocks of one function. */
export class StatementWriter {
  constructor(
    private readonly out: Listing,
    private readonly context: Translation,
    /** The lists that are changed element by element somewhere: no two variables may share one. */
    private readonly changedLists: ReadonlySet<string>,
  ) {}

  /** Elements that have been read where the writing stands, as «v[k + 1]»: they exist, and can simply be changed. */
  private read = new Set<string>()

  /**
   * Elements learned inside a list are known only there, since a branch may not run, whereas those
   * forgotten inside are forgotten outside too. With «v[1]» known before, a branch that reads
   * «w[2]» and gives v a new value leaves neither known.
   */
  body(list: AlgorithmBlock[], { isTail, inLoop }: Place): void {
    const before = this.read
    this.read = new Set(before)
    // Notes, cards and blank lines do not count, so a note at the end does not keep the line
    // before it from giving the result.
    const last = list.findLast(isStatement)
    for (const block of list) this.block(block, { inLoop, isTail: isTail && block === last })
    for (const place of before) if (!this.read.has(place)) before.delete(place)
    this.read = before
  }

  private readonly value = (text: string) => {
    // Only a part of a logical formula may have been computed.
    if (!/[?∧∨]|\b(?:and|or|[yo])\b/.test(text))
      for (const [element] of outsideQuotes(text).matchAll(ELEMENT)) this.read.add(element.replace(/\s/g, ''))
    return translateExprText(text, this.context)
  }

  /** After a variable has changed, nothing is known of it, nor of the elements that it counts. */
  private forget(name: string): void {
    // The name may be the list or part of the index: a change of k drops «v[k]» as much as a
    // change of v does.
    const mention = new RegExp(wordPattern(name), 'u')
    for (const place of this.read) if (mention.test(place)) this.read.delete(place)
  }

  /** What is known as a loop begins must hold in every round. */
  private forgetRound(body: AlgorithmBlock[]): void {
    for (const name of assignedNames(body)) this.forget(name)
  }

  private variable(name: string): string {
    return this.context.variable(name)?.text ?? pythonName(name)
  }

  private block(block: AlgorithmBlock, place: Place): void {
    const { out, value } = this
    const suite = (head: string, list: AlgorithmBlock[], inside = place) =>
      out.suite(head, () => this.body(list, inside))
    // The head arrives already translated, so elements that it read are dropped here too when the
    // body changes them. «isTail» is not passed on: a «return» in the body's last line would end
    // the loop in its first round.
    const loop = (head: string, list: AlgorithmBlock[]) => {
      this.forgetRound(list)
      if ('var' in block) this.forget(block.var)
      suite(head, list, { inLoop: true })
    }
    switch (block.t) {
      case 'nota':
        out.comment(block.texto)
        break
      case 'linea':
        if (block.txt.trim()) this.line(block.txt, place)
        break
      case 'mostrar':
        out.statement(`print(${this.shown(block.txt.trim())})`)
        break
      case 'devolver':
        out.statement(`return ${value(block.txt).text}`)
        break
      case 'romper':
      case 'continuar':
        // Python rejects both words outside a loop as a syntax error, so a comment takes their
        // place.
        if (place.inLoop) out.statement(block.t === 'romper' ? 'break' : 'continue')
        else out.comment(`«${block.t}» fuera de un ciclo no hace nada`)
        break
      case 'si':
        for (const [k, arm] of block.ramas.entries())
          suite(`${k ? 'elif' : 'if'} ${value(arm.txt).text}`, arm.cuerpo)
        if (block.sino) suite('else', block.sino)
        break
      case 'segun':
        this.match(block, suite)
        break
      case 'para': {
        const step = block.paso?.txt.trim() ? value(block.paso.txt) : null
        const range = countingRange(value(block.desde.txt), value(block.hasta.txt), step, this.context)
        loop(`for ${this.variable(block.var)} in ${range.text}`, block.cuerpo)
        break
      }
      case 'paracada':
        loop(`for ${this.variable(block.var)} in ${this.domain(block.en.txt)}`, block.cuerpo)
        break
      case 'veces':
        loop(`for _ in range(${whole(value(block.txt)).text})`, block.cuerpo)
        break
      case 'mientras':
        loop(`while ${value(block.txt).text}`, block.cuerpo)
        break
      case 'repetir':
        this.until(block)
    }
  }

  private line(text: string, { isTail }: Place): void {
    const assignment = splitAssignment(text)
    if (!assignment) this.out.statement((isTail ? 'return ' : '') + this.value(text).text)
    else if (!assignment.name || (assignment.index && ![1, 2].includes(assignment.index.length))) {
      this.out.note(`No se sabe guardar en «${assignment.target}».`)
      this.out.flush()
    } else if (assignment.params) this.definition(assignment.name, assignment.params, assignment.expr)
    else {
      this.out.statement(this.store(assignment.name, assignment))
      if (isTail) this.out.statement(`return ${this.variable(assignment.name)}`)
    }
  }

  private store(name: string, { index, expr }: Assignment): string {
    // The right side goes first because its reads count for the target: in «v[k] := v[k] + 1» the
    // element is then known and gets a plain assignment, while «v[k] := 1» with nothing read
    // becomes a call of «pon», which extends a list that is too short.
    const { text, kind } = this.value(expr)
    const place = index && `${name}[${index.join().replace(/\s/g, '')}]`
    if (!place || index.length > 2) this.forget(name)
    else if (this.read.has(place)) {
      const element = translateExprText(place, this.context)
      return `${element.text} = ${text}`
    }
    if (index) {
      if (place) this.read.add(place)
      const store = index.length === 1 ? 'pon' : 'pon2'
      this.context.use(store)
      return `${store}(${this.variable(name)}, ${index.map((place) => whole(this.value(place)).text).join(', ')}, ${text})`
    }
    // Python would bind both names to one list, and «b := a» followed by «b[1] := 5» would change
    // a as well. With a bare name on the right, element changes to either variable call for the
    // copy; with a formula of unknown kind, only the target is checked.
    const isShared = isName(expr)
      ? this.changedLists.has(name) || this.changedLists.has(expr)
      : kind === '?' && this.changedLists.has(name)
    if (isShared) this.context.use('copy')
    return `${this.variable(name)} = ${isShared ? `copy.deepcopy(${text})` : text}`
  }

  private definition(name: string, params: string[], expr: string): void {
    const { context, out } = this
    const inner: Translation = {
      ...context,
      names: withVariables(context.names, params),
      variable: (used) =>
        params.includes(used)
          ? fragment(pythonName(used), context.variable(used)?.kind)
          : context.variable(used),
    }
    out.separate()
    // The formula does not go through «value»: it is computed when the function is called, so its
    // reads prove nothing about the elements at this point.
    out.suite(`def ${pythonName(name)}(${params.map(pythonName).join(', ')})`, () =>
      out.statement(`return ${translateExprText(expr, inner).text}`),
    )
    out.separate()
  }

  private shown(text: string): string {
    const value = this.value(text)
    const written =
      value.kind === 'dict' ? `", ".join(${namedItems(value)})` : printable(value, this.context).text
    return isName(text) && value.kind !== 'text' ? `${stringLiteral(`${text} =`)}, ${written}` : written
  }

  private domain(text: string): string {
    const domain = parseLoopDomain(text)
    if ('a' in domain)
      return countingRange(this.value(domain.a), this.value(domain.b), null, this.context).text
    if ('partes' in domain) return `[${domain.partes.map((part) => this.value(part).text).join(', ')}]`
    const walked = this.value(text)
    if (walked.kind === 'dict') return namedItems(walked)
    if (walked.kind === 'set') return `sorted(${walked.text})`
    // A single number is walked as a list of one, since Python cannot iterate over it.
    if (/int|num|complex/.test(walked.kind)) return `[${walked.text}]`
    // The calculator walks the list as it was when the loop began.
    return walked.kind === 'list' && this.changedLists.has(text.trim())
      ? `list(${walked.text})`
      : entries(walked).text
  }

  private until({ txt, cuerpo }: AlgorithmBlock<'repetir'>): void {
    const { out } = this
    this.forgetRound(cuerpo)
    // In «while True» a «continue» would jump over the closing test, so the test moves to the
    // head. The flag lets the first round in without computing the condition, whose variables may
    // get their first value in the body.
    if (jumpsOf(cuerpo).includes('continuar')) {
      out.statement('primera_vuelta = True')
      out.suite(`while primera_vuelta or not ${atLevel(this.value(txt), Level.sets)}`, () => {
        out.statement('primera_vuelta = False')
        this.body(cuerpo, { inLoop: true })
      })
      return
    }
    out.suite('while True', () => {
      this.body(cuerpo, { inLoop: true })
      out.suite(`if ${this.value(txt).text}`, () => out.statement('break'))
    })
  }

  private match(
    { txt, casos, otro }: AlgorithmBlock<'segun'>,
    suite: (head: string, list: AlgorithmBlock[]) => void,
  ): void {
    const { context, out } = this
    const cases = casos.flatMap((arm) => {
      try {
        return { patterns: parseCasePatterns(arm.txt), body: arm.cuerpo }
      } catch (error) {
        out.note(`Caso «${arm.txt}»: ${translateRunError(error)}`)
        return []
      }
    })
    const subject = this.value(txt)
    const byText =
      subject.kind === 'text' ||
      cases.some(({ patterns }) => patterns.some((pattern) => isQuoted(pattern.txt)))
    const compared = (text: string) => (byText ? normalized(this.value(text), context) : this.value(text))
    const isNamed = !byText && isName(subject.text)
    let captured = 'valor'
    // Tries «valor», «valor2», «valor3» and so on until the name is free, since the capture would
    // overwrite a variable that had it.
    for (let k = 2; context.variable(captured) || context.resultOf(captured); k++) captured = `valor${k}`
    const name = isNamed ? subject : fragment(captured)
    const test = (pattern: CasePattern) => {
      if (pattern.tipo === 'rango')
        return [compared(pattern.a), name, compared(pattern.b)]
          .map((x) => atLevel(x, Level.sets))
          .join(' <= ')
      const sign = pattern.tipo === 'cmp' ? PLAIN_COMPARISONS[pattern.op] : '=='
      return binary(name, sign, compared(pattern.txt), Level.comparison, 'bool').text
    }
    // Only plain texts and numbers may stand as a Python pattern; a bare name there would capture
    // the subject rather than compare with it. So 3 and -2.5 pass, while «n» or «2 + 1» leads to a
    // guard.
    const literal = (pattern: CasePattern) => {
      const value = pattern.tipo === 'igual' && compared(pattern.txt)
      return value && (isPlainText(value) || /^-?\d[\d.]*$/.test(value.text)) && value.text
    }
    const writeCases = () => {
      for (const { patterns, body } of cases) {
        // Python refuses further cases after a catch-all, so the writing ends here, without the
        // later cases or «otro».
        if (patterns.some(({ tipo }) => tipo === 'otro')) return suite('case _', body)
        const literals = patterns.map(literal)
        // Patterns 1 and 2 give «case 1 | 2». One pattern that is no literal turns the whole case
        // into a guard: 1 and > 5 on x give «case _ if x == 1 or x > 5».
        suite(
          `case ${literals.every(Boolean) ? literals.join(' | ') : `${isNamed ? '_' : captured} if ${patterns.map(test).join(' or ')}`}`,
          body,
        )
      }
      if (otro) suite('case _', otro)
    }
    out.suite(`match ${compared(txt).text}`, writeCases, 'case _: pass')
  }
}

const namedItems = ({ text }: Fragment) => `[f"{k} = {v}" for k, v in ${text}.items()]`
