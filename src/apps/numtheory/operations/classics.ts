/*
 * Defines the classic number problems: Pell's equation, Pythagorean triples, Fibonacci and Lucas
 * numbers, partitions with polygonal numbers, and divisibility rules. Each run parses its string
 * fields, bounds the sizes that drive the amount of work, calls the arithmetic modules and
 * arranges what they return in cards. Long results are cut for display, with a note that gives the
 * full count.
 */
import { integerPartitions } from '../../../engines/exact/counts.ts'
import { optionsOf } from '../../../kit/frames/options.ts'
import {
  fibonacciLucas,
  fibonacciLucasTerms,
  polygonalIndex,
  pythagoreanTriples,
  solvePell,
} from '../arithmetic/classics.ts'
import { divisibilityTest } from '../arithmetic/divisibility.ts'
import { parseIntExpr, readBounded } from '../arithmetic/expression.ts'
import { say } from '../arithmetic/writing.ts'
import {
  badge,
  bigNumberBlock,
  card,
  cutNote,
  keyValueList,
  listed,
  note,
  paragraph,
  stepList,
  styled,
  table,
} from './blocks.ts'
import { operation } from './operation.ts'

/**
 * Names become the row labels of the table, and the values are the numbers of sides handed to
 * polygonalIndex.
 */
const POLYGONS = { triangular: 3n, cuadrado: 4n, pentagonal: 5n, hexagonal: 6n, octogonal: 8n }

export const CLASSIC_OPERATIONS = [
  operation({
    id: 'pell',
    label: 'Ecuación de Pell x² − Dy² = 1',
    fields: {
      d: { label: 'D (no cuadrado)', def: '61', said: false },
      k: { label: 'Soluciones', def: '4', empty: '4', said: false },
    },
    examples: [
      ['D = 61', { d: '61', k: '3' }],
      ['D = 2', { d: '2', k: '6' }],
      ['D = 991', { d: '991', k: '2' }],
    ],
    run({ d, k }) {
      const D = parseIntExpr(d)
      const pell = solvePell(D, readBounded(k || '4', 'Soluciones', 20))
      // For D = 2 the period is (2), of odd length 1. The convergents 1/1 and 3/2 give −1 and 1,
      // so the second row is highlighted and 3, 2 is the fundamental solution. If no row listed
      // gives 1, findIndex returns −1 and nothing is highlighted. Only the first 40 terms of the
      // period are written, though its length is stated in full.
      const { period, fundamental, convergents } = pell
      return [
        card(
          say`√${D} = [${pell.a0}; (${listed(period.slice(0, 40))}${period.length > 40 ? ', …' : ''})]`,
          note(
            say`Periodo de longitud ${period.length}${period.length % 2 ? ' (impar: se recorre dos veces)' : ''}.`,
          ),
          keyValueList(['Solución fundamental x₁', fundamental.x], ['y₁', fundamental.y]),
        ),
        card(
          'Convergentes pₖ/qₖ y pₖ² − D·qₖ²',
          table(
            ['k', 'p', 'q', 'p² − Dq²'],
            convergents.map(({ p, q, v }, at) => [at, p, q, v]),
            { highlighted: convergents.findIndex(({ v }) => v === 1n) },
          ),
          cutNote(convergents.length, pell.convergentCount),
        ),
        card(
          'Soluciones (xₙ + yₙ√D = (x₁ + y₁√D)ⁿ)',
          table(
            ['n', 'x', 'y'],
            pell.solutions.map(({ x, y }, at) => [at + 1, x, y]),
          ),
        ),
      ]
    },
  }),
  operation({
    id: 'pit',
    label: 'Ternas pitagóricas',
    fields: {
      n: { label: 'Hipotenusa máxima', def: '100' },
      p: {
        label: 'Tipo',
        options: optionsOf({ p: 'Solo primitivas', t: 'Todas' }),
        said: false,
      },
    },
    run(values) {
      // Whatever is not 't' counts as primitive only.
      const isPrimitive = values.p !== 't'
      const triples = pythagoreanTriples(readBounded(values.n, 'Hipotenusa', 100_000), isPrimitive)
      const [one, many] = isPrimitive ? ['terna primitiva', 'ternas primitivas'] : ['terna', 'ternas']
      // The heading counts all the triples, while the table stops at 300 rows. Cells become
      // strings here, so table shows them as they are instead of formatting them as numbers.
      const rows = triples.slice(0, 300).map(({ a, b, c, m, n, k }) => [a, b, c, m, n, k].map(String))
      return [
        card(
          say`${triples.length} ${triples.length === 1 ? one : many} (a² + b² = c²)`,
          note('Euclides: a = k(m² − n²), b = k·2mn, c = k(m² + n²) con m > n coprimos de distinta paridad.'),
          rows.length > 0 && table(['a', 'b', 'c', 'm', 'n', 'k'], rows),
          cutNote(rows.length, triples.length, 'ternas'),
        ),
      ]
    },
  }),
  operation({
    id: 'fib',
    label: 'Fibonacci y Lucas',
    fields: {
      n: { label: 'n', def: '100', said: false },
      k: { label: 'Primeros términos', def: '20', said: false },
    },
    run(values) {
      // A blank count becomes 0, which drops the card of first terms.
      const [n, count] = [
        readBounded(values.n, 'n', 1_000_000),
        readBounded(values.k || '0', 'Términos', 2000),
      ]
      const { F, L } = fibonacciLucas(n)
      // A check on the two results by an independent identity: for n = 3, F = 2 and L = 4 give 16
      // − 20 = −4. A failure shows as ✗ and does not throw.
      const holds = L * L - 5n * F * F === (n % 2 ? -4n : 4n)
      // Passing String writes plain digits in place of the default formatBig. Nothing is computed
      // until a card asks for the terms.
      const terms = (which: 'F' | 'L') => listed(fibonacciLucasTerms(count, which), String)
      return [
        card(
          say`F(${n}) y L(${n})`,
          bigNumberBlock(F, say`F(${n})`),
          bigNumberBlock(L, say`L(${n})`),
          note(
            `Binet: F(n) = (φⁿ − ψⁿ)/√5, L(n) = φⁿ + ψⁿ con φ = 1.618033989. Identidad L(n)² − 5F(n)² = 4(−1)ⁿ: ${holds ? '✓' : '✗'}`,
          ),
        ),
        count > 0 &&
          card('Primeros términos', keyValueList(['Fibonacci', terms('F')], ['Lucas', terms('L')])),
      ]
    },
  }),
  operation({
    id: 'part',
    label: 'Particiones y números poligonales',
    fields: { n: { label: 'n', def: '100', said: false } },
    run(values) {
      const n = parseIntExpr(values.n)
      // Zero is allowed. The limit of 20 000 further down applies to the partitions alone, so a
      // larger n still gets its polygonal table.
      if (n < 0n) throw new Error('n debe ser ≥ 0.')
      const rows = Object.entries(POLYGONS).map(([name, sides]) => {
        const index = polygonalIndex(n, sides)
        // For 100 only cuadrado answers yes, with index 10; a missing index or a zero one reads
        // «no».
        return [name, index ? say`sí, el ${index}-ésimo` : 'no']
      })
      return [
        card(
          say`p(${n}) particiones`,
          n <= 20_000n ? bigNumberBlock(integerPartitions(n)) : paragraph('n > 20 000: demasiado grande.'),
          note('Teorema pentagonal de Euler.'),
        ),
        card('¿Número figurado?', table(['Tipo', say`¿${n}?`], rows)),
      ]
    },
  }),
  operation({
    id: 'div',
    label: 'Criterios de divisibilidad',
    fields: {
      n: { label: 'N', def: '918082', said: false },
      d: { label: 'Divisor', empty: '2…13', said: false },
    },
    run({ n, d }) {
      const N = parseIntExpr(n)
      // Without a divisor the whole table of rules is the answer. N is parsed first, so a bad N
      // fails either way.
      if (!d) return [allRulesCard(N)]
      const { divisible, rule, steps } = divisibilityTest(N, readBounded(d, 'Divisor', 1000))
      const verdict = divisible ? badge('Sí', 'ok') : badge('No', 'bad')
      return [
        card(say`¿${N} es divisible entre ${d}?`, paragraph(verdict, ` Criterio: ${rule}`)),
        stepList(steps),
      ]
    },
  }),
]

function allRulesCard(N: bigint) {
  // Twelve rows starting at 2 make the divisors 2 to 13, the range that the empty Divisor field
  // announces; the two must change together. For 918082 the row of 11 says yes, as 11 · 83462 =
  // 918082.
  const rows = Array.from({ length: 12 }, (_, at) => {
    const { divisible, rule } = divisibilityTest(N, at + 2)
    return [at + 2, divisible ? badge('sí', 'ok') : badge('no'), styled(rule, 'note')]
  })
  return card(say`Divisibilidad de ${N}`, table(['d', '¿Divide?', 'Criterio'], rows, { cls: 'nt-rules' }))
}
