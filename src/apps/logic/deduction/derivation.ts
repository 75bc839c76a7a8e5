/** Judges a derivation of natural deduction, typed one step to a line: "3. ¬p   MT 1, 2". */
import { readPart } from '../../../domain/logic/connectives.ts'
import {
  connect,
  type Formula,
  formulaReader,
  formulasEqual,
  formulaToText,
  negation,
} from '../../../domain/logic/formula.ts'
import { checkEquivalence } from '../../../domain/logic/truth.ts'
import { normalizeSearchText } from '../../../domain/quantities/search-text.ts'
import { checkRuleApplication, type DeductionRule, deductionRules, opposed } from './rules.ts'

export interface LineVerdict {
  /**
   * The typed number or, without one, the previous line's number plus one. Numbers may repeat or
   * go down.
   */
  n: number
  /** As printed, or as typed when it cannot be read. */
  formula: string
  /**
   * The rule's id; empty when the line has no rule or names an unknown one.
   */
  rule: string
  refs: number[]
  ok: boolean
  msg: string
  /** How many subproofs are open around it. */
  depth: number
}

export interface DerivationReport {
  lines: LineVerdict[]
  /**
   * False for an empty derivation and while a subproof is open, even if each line is correct.
   */
  ok: boolean
  premises: string[]
  summary: string
}

/** It is known by its identity, not by its number: that may be used again. */
interface Subproof {
  start: number
  assumption: Formula
}

const MOST_LINES = 200
const KNOWN_RULES = '(Premisa, MP, MT, SH, SD, Simp, Conj, Ad, …).'

/**
 * Judges the lines from top to bottom, carrying two pieces of state: `known`, what each number
 * stands for now, and `open`, the stack of subproofs around the current line. A faulty line gets a
 * message and the work goes on; only too many lines make it throw.
 */
export function checkDerivation(text: string): DerivationReport {
  // Blank lines and those whose first visible character is # are dropped, so they take up no
  // number.
  const typed = text.split('\n').filter((line) => /^\s*[^\s#]/.test(line))
  if (typed.length > MOST_LINES) throw new Error(`Máximo ${MOST_LINES} líneas.`)
  // Holds the latest formula under each number. `within` is a copy of the stack as it stood after
  // that line was judged, which later tells whether the line can still be reached.
  const known = new Map<number, { formula: Formula; within: Subproof[]; ok: boolean }>()
  const open: Subproof[] = []
  const premises: string[] = []
  const lines: LineVerdict[] = []

  // Applies PC or RAA, which end the innermost open subproof. The message is empty on success. A
  // wrong first reference leaves the subproof open.
  function close(rule: DeductionRule, n: number, formula: Formula, [first, last]: number[]): string {
    const subproof = open.at(-1)
    if (last === undefined) return `${rule.id} cita el supuesto y la última línea: ${rule.id} i-j.`
    if (!subproof) return 'No hay ninguna subprueba abierta.'
    if (subproof.start !== first)
      return `La subprueba abierta empieza en la línea ${subproof.start}, no en la ${first}.`
    // Popped before the last line is examined, so a closing line with a later fault still ends the
    // subproof, and the line itself is recorded outside it.
    open.pop()
    const end = known.get(last)
    if (end?.within.at(-1) !== subproof || last >= n) return `La línea ${last} no pertenece a la subprueba.`
    if (!end.ok) return `La línea ${last} no es correcta.`
    if (rule.id === 'PC') {
      const proved = connect('imp', subproof.assumption, end.formula)
      return formulasEqual(formula, proved) ? '' : `PC concluye ${formulaToText(proved)}.`
    }
    // The end is judged by its truth value, so ⊥, B ∧ ¬B and any other unsatisfiable formula will
    // do.
    if (!checkEquivalence(end.formula, { type: 'const', value: false }).equivalent) {
      return `La línea ${last} debe ser una contradicción (⊥ o B ∧ ¬B).`
    }
    // Opposition works both ways: assuming A yields ¬A, and assuming ¬A may yield A directly.
    return opposed(formula, subproof.assumption)
      ? ''
      : `RAA concluye ${formulaToText(negation(subproof.assumption))}.`
  }

  // Checks a rule that cites separate lines: first their count, then whether each may be cited
  // from here, and last whether the formulas fit.
  function infer(rule: DeductionRule, n: number, formula: Formula, refs: number[]): string {
    if (refs.length !== rule.refs) return `${rule.title} cita ${rule.refs} línea${rule.refs > 1 ? 's' : ''}.`
    for (const ref of refs) {
      const line = known.get(ref)
      if (!line) return `La línea ${ref} no existe (o es posterior).`
      if (ref >= n) return `No se puede citar la línea ${ref} desde la ${n}.`
      // Compared by identity, as a new subproof may start at a number that an earlier, closed one
      // used.
      if (!line.within.every((subproof) => open.includes(subproof)))
        return `La línea ${ref} está dentro de una subprueba ya cerrada.`
      if (!line.ok) return `La línea ${ref} no es correcta.`
    }
    const cited = refs.map((ref) => known.get(ref)!.formula)
    if (!rule.replacement) return checkRuleApplication(rule, formula, cited)
    return checkEquivalence(formula, cited[0]!).equivalent
      ? ''
      : `No es equivalente a la línea ${refs[0]}: ${rule.title} no se aplica así.`
  }

  /** What is wrong with a line; empty when nothing is. */
  function judge(rule: DeductionRule | undefined, n: number, formula: Formula, refs: number[]): string {
    if (!rule) return `Falta la regla ${KNOWN_RULES}`
    if (rule.id === 'P' && open.length) return 'Las premisas van fuera de las subpruebas (usa Sup).'
    // A premise is recorded as a side effect of judging, so each line must be judged exactly once.
    if (rule.id === 'P') premises.push(formulaToText(formula))
    // Opened before the line is stored in `known`, which places the assumption inside its own
    // subproof.
    if (rule.id === 'Sup') open.push({ start: n, assumption: formula })
    if (!rule.refs) return ''
    // The equivalence check can throw, for instance on a formula with 17 variables; its message
    // then becomes the verdict on this line alone.
    try {
      return (rule.id === 'PC' || rule.id === 'RAA' ? close : infer)(rule, n, formula, refs)
    } catch (error) {
      return (error as Error).message
    }
  }

  for (const line of typed) {
    const { num, formula, written, rule, refs, unknown } = parseDerivationLine(line)
    const n = num ?? (lines.at(-1)?.n ?? 0) + 1
    const isRead = !(formula instanceof Error)
    const fault = !isRead
      ? `Fórmula: ${formula.message}`
      : unknown
        ? `No conozco la regla «${unknown}» ${KNOWN_RULES}`
        : judge(rule, n, formula, refs)
    // Stored only after judging, so a line cannot find itself. Incorrect lines are kept with `ok`
    // false, which lets a later citation say why it is refused.
    if (isRead) known.set(n, { formula, within: [...open], ok: !fault })
    // No fault implies that a rule was found, since judge reports a missing one; that is what
    // makes `rule!` hold.
    const msg = fault || `${rule!.title} ✓${rule!.replacement ? ' (equivalencia verificada)' : ''}`
    lines.push({
      n,
      formula: isRead ? formulaToText(formula) : written,
      rule: rule?.id ?? '',
      refs,
      ok: !fault,
      msg,
      depth: open.length,
    })
  }
  const wrong = lines.filter(({ ok }) => !ok).length
  const summary = !lines.length
    ? 'Escribe una derivación, una línea por paso.'
    : wrong
      ? `Hay ${wrong} línea(s) con error.`
      : open.length
        ? 'Todas las líneas son correctas, pero queda una subprueba sin cerrar.'
        : `Derivación correcta: ${premises.join(', ') || '∅'} ⊢ ${lines.at(-1)!.formula}`
  return { lines, ok: lines.length > 0 && !wrong && !open.length, premises, summary }
}

/**
 * Keys pass through nameKey, as the typed names do, so both sides are compared in the same form.
 */
const RULES_BY_NAME = new Map(
  deductionRules.flatMap((rule) =>
    [rule.id, rule.title, ...(rule.names ?? [])].map((name) => [nameKey(name), rule] as const),
  ),
)

/** "M. P." and "(MP" are MP. */
function nameKey(text: string): string {
  // Drops the full stop after a lone letter, with the space that follows: "M. P." becomes "MP".
  // Longer abbreviations such as "Simp." lose theirs in the next step.
  const letters = text.replace(/(?<=(?:^|[\s.(])\p{L})\.\s*/gu, '')
  return normalizeSearchText(letters.replace(/[()[\]]|\.$/g, ''))
}

/** What stands after a rule's name: "1, 2", "(1) y (2)", "de 1 a 3". The keypad writes the hyphen of "3-5" as ¬. */
const CITED = /(?:[\s.,:;()[\]&/–¬✓-]|\d|(?<!\p{L})(?:[yea]|del?|en|las?|l[ií]neas?|l(?=\d))(?!\p{L}))*$/iu

/** "1.", "1)", "1.-", and "1" alone before what can begin no other formula. */
const LINE_NUMBER = /^\s*(?:(\d+)(?:\s*[.):](?:\s*[-–—](?!>))?|(?=\s+(?:[¬~!(]|[a-np-uwxz](?!\p{L})))))?\s*/u

/**
 * Splits a line from its end inwards: the cited numbers are cut off, a rule name is sought in the
 * last words, and what stands before it must read as a formula. Nothing is thrown; an unreadable
 * formula comes back as an Error.
 */
function parseDerivationLine(line: string) {
  const [start, num] = LINE_NUMBER.exec(line)!
  // The length of the number prefix is passed on so that error positions count from the start of
  // the typed line.
  const read = (text: string) => readAt(start.length, text)
  const rest = line.slice(start.length)
  const base = { num: num ? Number(num) : undefined, written: rest.trim(), unknown: '' }
  // CITED is anchored only at its end and is retried from each position, so limiting the text to
  // 100 characters bounds the work on long lines.
  const tail = rest.slice(-100)
  const cited = CITED.exec(tail)![0]
  const named = rest.slice(0, rest.length - cited.length)
  // Starts of up to three final words, leftmost first, so the longest name wins: "modus tollens"
  // is tried before "tollens". The first word of the text is never a candidate, as something must
  // be left for the formula.
  const lastWords = Array.from(named.matchAll(/(?<=\s)\S+/g), ({ index }) => index).slice(-3)
  const at = lastWords.find((at) => RULES_BY_NAME.has(nameKey(named.slice(at))))
  const whole = { ...base, formula: read(rest), rule: undefined, refs: [] as number[] }
  if (at === undefined) {
    if (!(whole.formula instanceof Error)) return whole
    // In "q   XYZ 1, 2" the formula is right, and the rule is none.
    const readings = lastWords.map((at) => ({
      formula: read(named.slice(0, at)),
      unknown: named.slice(at).trim(),
    }))
    const split = readings.find(
      ({ formula, unknown }) => !(formula instanceof Error) && /^\p{L}[\p{L}. ]+$/u.test(unknown),
    )
    return { ...whole, ...split }
  }
  const rule = RULES_BY_NAME.get(nameKey(named.slice(at)))
  // Removes what may lead up to a name, such as "por", an opening bracket or a slash: "q   (MP"
  // leaves "q".
  const before = named.slice(0, at).replace(/(?:\s+por)?[\s,;:|([/–—-]*$/, '')
  const numbers = (text: string) => (text.match(/\d+/g) ?? []).map(Number)
  const formula = read(before)
  if (!(formula instanceof Error)) return { ...base, formula, rule, refs: numbers(cited) }
  // In "q ∧ p" the last word is no rule.
  if (!(whole.formula instanceof Error)) return whole
  // "q   1, 2 MP"
  const [, shorter = '', first = ''] = /^(.*?\S)\s+[([]?([\d\s,;y&–¬-]+)$/.exec(before) ?? []
  // Numbers after the name take precedence. In "q   1, 2 MP" there are none, so the text before it
  // is split into "q" and "1, 2", and the references come from the latter.
  const after = numbers(cited)
  const other = after.length ? formula : read(shorter)
  return {
    ...base,
    ...(other instanceof Error ? { formula } : { formula: other }),
    rule,
    refs: after.length ? after : numbers(first),
  }
}

/** Words are names here: rules have some, too. */
const parseNamed = formulaReader()

function readAt(start: number, text: string): Formula | Error {
  try {
    return readPart(start, () => parseNamed(text))
  } catch (error) {
    return error as Error
  }
}
