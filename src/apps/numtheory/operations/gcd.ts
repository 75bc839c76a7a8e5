/*
 * Computes greatest common divisors and least common multiples, Bézout coefficients and integer
 * solutions of ax + by = c, and shows the working. The two operations on a pair first ask
 * `severalNumbers` whether a field holds a list. If so, they return the answer of `ofAll`, which
 * the operation for many numbers also uses, plus a link to that operation. If not, they parse one
 * expression per field and go on with their own tables.
 */
import {
  bezoutText,
  euclidTable,
  extendedEuclid,
  gcdOfList,
  lcmOfList,
  solveDiophantine,
} from '../arithmetic/euclid.ts'
import { parseIntExpr, parseIntList } from '../arithmetic/expression.ts'
import { lcmBig } from '../arithmetic/integers.ts'
import { say, signed } from '../arithmetic/writing.ts'
import {
  badge,
  card,
  code,
  cutNote,
  keyValueList,
  large,
  note,
  own,
  paragraph,
  stepList,
  styled,
  table,
} from './blocks.ts'
import { operation } from './operation.ts'
import { extendedEuclidCard, gapNote, withGap } from './workings.ts'

/** Two or more numbers. 84 126 and 12 000 000 are one, and so are 1,000 and 12,5, badly written. */
const SEVERAL_NUMBERS =
  /^(?!\d+,(?:\d|\d{3})$|\d+ \d{3}$|1 |.* 0\d)[-−]?[\d.]+(?:(?:\s*[,;]\s*|\s+(?:y\s+)?)[-−]?[\d.]+)+$/

/** For several numbers in the field of one: the answer for all that are written, and the way to the operation that takes them. */
function severalNumbers(texts: string[]) {
  // One list among the fields is enough; with none, undefined tells the caller to carry on. The
  // pattern leaves grouped or decimal forms such as 84 126, 1 234 567 and 1,000 to the parser of
  // single numbers.
  if (!texts.some((text) => SEVERAL_NUMBERS.test(text))) return
  // Empty fields are dropped and the rest are joined, so «12, 18, 30» and «8» give four numbers
  // with gcd 2. `parseIntList` may still refuse: 84 126 210 passes the pattern, but could be one
  // number or three, and the user is asked.
  const list = texts.filter(Boolean).flatMap((text) => parseIntList(text))
  const xs = list.join(', ')
  const label = `MCD y MCM de ${xs}`
  return [...ofAll(list, label), own({ label, op: 'many', values: { xs } })]
}

/**
 * Both results come with their own steps. The title is replaced when the answer appears under
 * another operation, to say which numbers it covers.
 */
function ofAll(list: bigint[], title = 'Resultado') {
  const [gcd, lcm] = [gcdOfList(list), lcmOfList(list)]
  return [
    card(title, keyValueList(['mcd', gcd.value], ['mcm', lcm.value])),
    stepList(gcd.steps, 'Pasos del MCD'),
    stepList(lcm.steps, 'Pasos del MCM'),
  ]
}

export const GCD_OPERATIONS = [
  operation({
    id: 'euc',
    label: 'Algoritmo de Euclides',
    fields: { a: { label: 'a', def: '252' }, b: { label: 'b', def: '198' } },
    run(values) {
      // This must come before `parseIntExpr`, which expects a single number in each field.
      const several = severalNumbers([values.a, values.b])
      if (several) return several
      const [first, second] = [parseIntExpr(values.a), parseIntExpr(values.b)]
      // `count` is the true number of divisions, while `rows` may leave out middle ones; their
      // difference goes to the gap note. For 252 and 198 there are four, with remainders 54, 36,
      // 18 and 0.
      const { gcd, rows, count } = euclidTable(first, second)
      // Marks the final zero and the remainder equal to the gcd, 18 in that example. If b divides
      // a, the first remainder is already 0 and no gcd is marked.
      const remainder = (r: bigint) =>
        r === 0n ? styled(r, 'st-zero') : r === gcd ? styled(r, 'is-true') : r
      // The seven cells must stay in step with the seven headings of the table below.
      const cells = withGap(rows, ({ a, q, b, r }) => [a, '=', q, '·', b, '+', remainder(r)])
      return [
        card(
          'Resultado',
          keyValueList(['mcd(a, b)', gcd], ['mcm(a, b)', lcmBig(first, second)], ['Divisiones', count]),
        ),
        count > 0 &&
          card(
            'Divisiones sucesivas a = q·b + r',
            table(['a', '=', 'q', '·', 'b', '+', 'r'], cells, { cls: 'nt-divisions' }),
            gapNote(count - rows.length),
          ),
      ]
    },
  }),
  operation({
    id: 'ext',
    label: 'Euclides extendido e identidad de Bézout',
    fields: { a: { label: 'a', def: '240', said: false }, b: { label: 'b', def: '46', said: false } },
    examples: [
      ['240 y 46', { a: '240', b: '46' }],
      ['17 y 3120 (RSA)', { a: '17', b: '3120' }],
    ],
    run(values) {
      const several = severalNumbers([values.a, values.b])
      if (several) return several
      const [a, b] = [parseIntExpr(values.a), parseIntExpr(values.b)]
      const euclid = extendedEuclid(a, b)
      const { gcd, s, t } = euclid
      // Adding k·b/gcd to s and taking k·a/gcd from t changes the sum by equal and opposite
      // amounts. For 240 and 46 this gives s + k·23 and t − k·120. When a and b are both 0, so is
      // the gcd: the test avoids a BigInt division by zero, and any pair fits.
      const all = gcd ? `s ${signed(b / gcd, 'k·')}, t ${signed(-a / gcd, 'k·')}` : 'cualquier par (s, t)'
      return [
        card(
          'Identidad de Bézout',
          large(bezoutText(a, b, euclid)),
          note(say`s = ${s}, t = ${t}. Todas: ${all}.`),
        ),
        extendedEuclidCard('Tabla: rᵢ = rᵢ₋₂ − qᵢrᵢ₋₁, sᵢ y tᵢ igual', euclid),
      ]
    },
  }),
  operation({
    id: 'many',
    label: 'MCD y MCM de varios números',
    fields: { xs: { label: 'Números (separados por comas)', def: '84, 126, 210' } },
    // With the second argument, groups of three digits split by spaces are read as separate
    // numbers: 84 126 210 gives gcd 42 here.
    run: ({ xs }) => ofAll(parseIntList(xs, true)),
  }),
  operation({
    id: 'dio',
    label: 'Ecuación diofántica ax + by = c',
    fields: { a: { label: 'a', def: '3' }, b: { label: 'b', def: '5' }, c: { label: 'c', def: '22' } },
    examples: [
      ['3x + 5y = 22', { a: '3', b: '5', c: '22' }],
      ['6x + 4y = 7 (sin solución)', { a: '6', b: '4', c: '7' }],
      ['Monedas: 7x + 11y = 100', { a: '7', b: '11', c: '100' }],
    ],
    run({ a, b, c }) {
      // `positive.count` is the full number of solutions with x, y ≥ 0, and `first` the part to
      // list: x + y = 100 has 101, of which 50 are shown.
      const { solvable, steps, positive } = solveDiophantine(
        parseIntExpr(a),
        parseIntExpr(b),
        parseIntExpr(c),
      )
      const verdict = solvable
        ? badge('Tiene soluciones enteras', 'ok')
        : badge('Sin soluciones enteras', 'bad')
      // The last step doubles as the result, so `solveDiophantine` must end its steps with the
      // conclusion, whether or not there are solutions.
      return [
        card('Resultado', paragraph(verdict), code(steps.at(-1)!)),
        stepList(steps),
        positive &&
          card(
            'Soluciones con x, y ≥ 0',
            code(positive.first.map(([x, y]) => say`(${x}, ${y})`).join('  ')),
            cutNote(positive.first.length, positive.count, 'soluciones'),
          ),
      ]
    },
  }),
]
