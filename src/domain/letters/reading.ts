import { quantityNamed } from '../../engines/tree/names.ts'
import {
  type Formulas,
  isIndexed,
  knownFormulas,
  lettersOf,
  piecesOf,
  withoutDifference,
} from './formulas.ts'

/** What somebody has said of the letters of a line. */
export interface Said {
  /** What is asked for */
  asked?: string
  /** What has a value */
  given?: ReadonlySet<string>
}

/** The names that letters written together are. `other` are those of a reading that is nearly as good. */
export interface Reading {
  names: Names
  other?: Names
}
type Names = readonly string[]

/**
 * How the letters of an equation are meant that are written together: FR = ma is about one force and about m·a. They are read as in the
 * formulas of books that are most like the line, and so that a letter with an index has others, as mA has mB, that a letter means one thing,
 * and that what stands alone before the = is one name. Words that no formula helps to read are left out.
 */
export const readLetters = (line: string, said: Said = {}, formulas = knownFormulas()) =>
  new LetterReader(line, said, formulas).read()

/** The reading that costs least is the best one. This is what a name or product costs that no formula has, */
const NEW = 2.5
/** and one that a formula has, */
const KNOWN = 1.75
/** less this where that formula has the same letters. */
const LIKE = 3.5
/** A product that stands alone before an = */
const ALONE = 1.5
/** What mA saves where there is an mB */
const COMPANY = 1.5
/** A letter that is a factor or an index, too: m beside mA, and A */
const TWO_MEANINGS = 1
/** What a name costs in a line of small letters only, where algebra has factors */
const ALGEBRA = 2
/** Another reading than somebody has said */
const SAID = 30
/** What it saves that a formula has just these words */
const THE_FORMULA = 10
/** Readings that are nearer to each other than this are asked about. */
const DOUBT = 0.7
/** How many readings of the first words are tried with the next one. */
const MOST_GUESSES = 12

class LetterReader {
  private readonly runs: readonly string[]
  private readonly letters: ReadonlySet<string>
  private readonly isAlgebra: boolean
  /** What stands alone before an =, and whether only numbers stand behind it */
  private readonly beforeEquals: ReadonlyMap<string, boolean>
  private readonly costs = new Map<string, number>()
  /** What is asked for is one name. */
  private readonly asked: string

  constructor(
    line: string,
    private readonly said: Said,
    private readonly formulas: Formulas,
  ) {
    this.asked = withoutDifference(said.asked ?? '')
    // Short words come first: there are few ways to read them.
    this.runs = [...new Set(line.match(RUN))].sort((one, other) => one.length - other.length)
    this.letters = new Set(this.runs.flatMap((run) => [...lettersOf(run)]))
    this.isAlgebra = /^[a-z]*$/.test([...this.letters].join(''))
    this.beforeEquals = new Map(
      [...line.matchAll(BEFORE_EQUALS)].map(([, run = '', right = '']) => [run, !/\p{L}/u.test(right)]),
    )
  }

  read(): Map<string, Reading> {
    let guesses: { readings: Names[]; cost: number }[] = [{ readings: [], cost: 0 }]
    for (const run of this.runs) {
      const ways = this.waysToRead(run)
      guesses = guesses
        .flatMap(({ readings }) => ways.map((way) => [...readings, way]))
        .map((readings) => ({ readings, cost: this.cost(readings) }))
        .sort((one, other) => one.cost - other.cost)
        .slice(0, MOST_GUESSES)
    }
    const [best, second] = guesses
    // Books may have both.
    const isDoubtful =
      !!second && second.cost - best!.cost < (this.formulas.has(second.readings) ? THE_FORMULA : DOUBT)
    const found = new Map<string, Reading>()
    for (const [at, run] of this.runs.entries()) {
      const [names, other] = [best!.readings[at]!, second?.readings[at]]
      if (
        run.length > 1 &&
        (lettersOf(withoutDifference(run)).length < 3 || names.includes(this.asked) || this.isKnown(names))
      )
        found.set(run, { names, ...(isDoubtful && other !== names && { other }) })
    }
    return found
  }

  /** mA·v, m·Av and m·A·v for mAv */
  private waysToRead(run: string): Names[] {
    if (!run) return [[]]
    const ways: Names[] = []
    for (let length = 1; length <= run.length; length++) {
      const first = run.slice(0, length)
      if (/\d/.test(run[length] ?? '') || !this.isName(first)) continue
      for (const others of this.waysToRead(run.slice(length))) ways.push([first, ...others])
    }
    return ways
  }

  private isName(word: string): boolean {
    const plain = withoutDifference(word)
    return NAME.test(plain) || (plain.length > 2 && this.likeness(plain) !== undefined)
  }

  private cost(readings: readonly Names[]): number {
    const names = [...new Set(readings.flat().map(withoutDifference))]
    let cost = 0
    for (const piece of new Set(readings.flatMap(piecesOf))) cost += this.costOf(piece)
    for (const name of names.filter(isIndexed)) {
      const others = names.filter((other) => other !== name && other[0] === name[0])
      if (others.some((other) => other.length === name.length)) cost -= COMPANY
      if (others.some((other) => other.length === 1)) cost += TWO_MEANINGS
      if (name.length === 2 && names.some((other) => other[0] === name[1])) cost += TWO_MEANINGS
      if (this.isAlgebra && name.length === 2 && !quantityNamed(name)) cost += ALGEBRA
      if (this.said.given?.has(name)) cost -= SAID
    }
    cost += LIKE * this.valuesUnused(names)
    for (const [at, { length }] of readings.entries())
      if (length > 1 && this.beforeEquals.has(this.runs[at]!)) cost += ALONE
    if (readings.length < this.runs.length) return cost
    if (this.asked && !names.includes(this.asked)) cost += SAID
    return this.formulas.has(readings) ? cost - THE_FORMULA : cost
  }

  /**
   * How many letters with a value are parts of names. Each is a factor, but in vx = 20 and RSV = BN/V, and where several names have it, as
   * in Cm = Cv + Cf/n.
   */
  private valuesUnused(names: Names): number {
    const { given } = this.said
    const parts = names.filter(
      (name) =>
        isIndexed(name) &&
        !given?.has(name) &&
        given?.has(name[0]!) &&
        !this.beforeEquals.get(name) &&
        !isAcronym(name),
    )
    return new Set(parts.map((name) => name[0])).size
  }

  private costOf(piece: string): number {
    const known = this.costs.get(piece)
    if (known !== undefined) return known
    const like = this.likeness(piece)
    const cost = like === undefined ? NEW : KNOWN - LIKE * like ** 2
    this.costs.set(piece, cost)
    return cost
  }

  /** Undefined for names and products that are in no formula. */
  private likeness(piece: string): number | undefined {
    const isSaid = piece === this.asked || (isAcronym(piece) && [...this.beforeEquals.keys()].some(isAcronym))
    if (HAS_WORD_BELOW.test(piece)) return 0.9
    return (
      this.formulas.likeness(piece, this.letters) ??
      (isSaid || (piece.length > 2 && !piece.includes('·') && quantityNamed(piece)) ? 0 : undefined)
    )
  }

  private isKnown(names: Names): boolean {
    return piecesOf(names).every((piece) => this.likeness(piece) !== undefined)
  }
}

const RUN = /\p{L}[\p{L}\d]*/gu
const BEFORE_EQUALS = /(?:^|;) *(\p{L}[\p{L}\d]*) *=([^;=]*)/gu
/** A letter with its number or an index; that of a body, as in v1i, RAy and Fr2, has two. */
const NAME = /^\p{L}(?:\d*|[A-Za-z]\d?|[\dA-D][xyzfi12])$/u
/** The magnetic force Fmag, and Ecin */
const HAS_WORD_BELOW = /^[A-Z][a-z]{3,}$/
/** RSV = BN/V is about one name, and so is each word of CCC = PMA + PMC. */
const isAcronym = (word: string) => /^[A-Z]{3,}$/.test(word)
