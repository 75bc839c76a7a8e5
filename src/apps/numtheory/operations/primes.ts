/*
 * Answers questions about primes, factors and divisors. Each entry of the exported list pairs a
 * form with a `run`, which parses the raw field text, calls the arithmetic functions and returns
 * an array of blocks, where `false` stands for a card that does not apply. The entries share no
 * state. Whatever a `run` throws reaches `answerTo` in tabs.ts, which turns it into the error
 * shown on the page.
 */
import { divisorsFrom } from '../../../domain/whole-numbers/divisors.ts'
import { parseIntExpr, readBounded, readPositive } from '../arithmetic/expression.ts'
import { amicablePartner, arithmeticProfile, factorize } from '../arithmetic/factors.ts'
import {
  fermatTest,
  millerRabin,
  nextPrime,
  type Primality,
  prevPrime,
  trialDivision,
} from '../arithmetic/primality.ts'
import {
  nthPrime,
  perfectAndAmicable,
  primePi,
  primesBetween,
  SIEVE_LIMIT,
  sieveSteps,
} from '../arithmetic/sieves.ts'
import { formatFactors, formatInFull, say } from '../arithmetic/writing.ts'
import {
  badge,
  bigNumberBlock,
  card,
  code,
  cutNote,
  keyValueList,
  large,
  listed,
  note,
  own,
  paragraph,
  stepList,
  table,
  warning,
} from './blocks.ts'
import { operation } from './operation.ts'

/**
 * Inclusive limit on τ(n). Above it the list of divisors is not even computed, since
 * `divisorsFrom` is called only in the branch that shows it.
 */
const MOST_DIVISORS = 2000

export const PRIME_OPERATIONS = [
  operation({
    id: 'prim',
    label: 'Primalidad',
    fields: { n: { label: 'n (admite 2^89−1, 10!+1…)', def: '561', said: false } },
    hint: 'Miller-Rabin es determinista (13 bases) para n < 3,3·10²⁴; por encima es probabilista con 24 bases.',
    examples: [
      ['561 (Carmichael)', { n: '561' }],
      ['2^89 − 1', { n: '2^89-1' }],
      ['Pseudoprimo fuerte 3317044064679887385961981', { n: '3317044064679887385961981' }],
      ['2^127 − 1', { n: '2^127-1' }],
    ],
    // Trial division stops at n < 10¹⁴ because its cost grows with √n: with divisors 6k ± 1 up to
    // 10⁷ that is already some 3.3 million divisions. The Fermat card needs n > 3, for with base 2
    // the prime 2 itself would fail: 2^1 mod 2 = 0.
    run(values) {
      const n = parseIntExpr(values.n)
      const test = millerRabin(n)
      return [
        card('Resultado', paragraph(verdict(n, test), ` ${test.reason}`), bigNumberBlock(n, 'n')),
        n < 10n ** 14n && trialCard(n),
        n > 3n && fermatCard(n, test.prime),
        test.rounds.length > 0 && roundsCard(n, test),
      ]
    },
  }),
  operation({
    id: 'fact',
    label: 'Factorización (Pollard rho)',
    fields: { n: { label: 'n', def: '2^64+1' } },
    examples: [
      ['2^64 + 1 (Fermat)', { n: '2^64+1' }],
      ['600851475143', { n: '600851475143' }],
      ['10! + 1', { n: '10!+1' }],
      ['Semiprimo de 18 cifras', { n: '1000000007*998244353' }],
    ],
    // The factors carry no sign, so a negative n gets its minus in front of the product. When
    // there are no factors the table is left out.
    run(values) {
      const n = parseIntExpr(values.n)
      const { factors, unsplit, steps } = factorize(n)
      // `unsplit` holds the bases that are still composite, and `includes` matches bigints by
      // value. Such a base is marked in its row, as the column is headed as prime.
      const rows = factors.map(([p, k]) => [unsplit.includes(p) ? say`${p} (compuesto)` : p, k])
      return [
        card(
          'Factorización',
          large((n < 0n ? '−' : '') + formatFactors(factors, formatInFull)),
          unsplit.length > 0 &&
            warning(
              'Quedó un factor compuesto sin romper (demasiado grande para Pollard rho en el navegador).',
            ),
          rows.length > 0 && table(['Primo p', 'Exponente'], rows),
        ),
        stepList(steps),
      ]
    },
  }),
  operation({
    id: 'arit',
    label: 'Divisores y funciones τ, σ, φ, μ, λ',
    fields: { n: { label: 'n ≥ 1', def: '36', said: false } },
    examples: [
      ['36', { n: '36' }],
      ['28 (perfecto)', { n: '28' }],
      ['220 (amigo)', { n: '220' }],
      ['561', { n: '561' }],
    ],
    // The factors found for the profile are reused to list the divisors, so n is not factored
    // again for that. For 36 = 2²·3², τ = 3·3 = 9 and σ = 7·13 = 91, which makes s = 55.
    run(values) {
      const n = readPositive(values.n, 'n')
      const { factors, tau, kind, ...profile } = arithmeticProfile(n)
      // Above 10¹⁵ no partner is looked for. The card then looks the same as for a number without
      // one: the row is missing.
      const partner = n <= 10n ** 15n ? amicablePartner(n) : null
      return [
        card(
          say`n = ${n} = ${formatFactors(factors)}`,
          keyValueList(
            ['τ(n) nº de divisores', tau],
            ['σ(n) suma de divisores', profile.sigma],
            ['φ(n) Euler', profile.phi],
            ['μ(n) Möbius', profile.mu],
            ['λ(n) Carmichael', profile.lambda],
            ['ω(n), Ω(n)', say`${profile.omega}, ${profile.Omega}`],
            ['rad(n)', profile.radical],
            ['s(n) = σ(n) − n', profile.aliquot],
            ['Clasificación', badge(kind, kind === 'perfecto' ? 'ok' : 'info')],
            partner !== null && ['Número amigo', say`${n} ↔ ${partner}`],
          ),
        ),
        tau <= MOST_DIVISORS
          ? card(say`Divisores (${tau})`, code(listed(divisorsFrom(factors))))
          : note(say`Los divisores solo se listan cuando no pasan de ${MOST_DIVISORS}.`),
      ]
    },
  }),
  operation({
    id: 'nth',
    label: 'n-ésimo primo y π(x)',
    fields: {
      n: { label: 'n (pₙ)', def: '10000', said: false },
      x: { label: 'x para π(x) (opcional)', def: '1000', said: false },
    },
    // Either field may stay blank, but not both. Each filled one gives its own card, titled with
    // the text as it was typed rather than with the number read from it.
    run({ n, x }) {
      if (!n && !x) throw new Error('Escribe n o x.')
      return [
        n !== '' && card(`p_${n}`, bigNumberBlock(BigInt(nthPrime(readBounded(n, 'n', 3_000_000))))),
        x !== '' && primeCountCard(x),
      ]
    },
  }),
  operation({
    id: 'rango',
    label: 'Primos en un intervalo',
    fields: {
      a: { label: 'Mínimo', def: '1', empty: '1' },
      b: { label: 'Máximo', def: '200' },
    },
    // A blank minimum counts as 1. `count` is the full number of primes while `primes` may hold
    // just the first of them, so the title uses the former and the note appears when they differ.
    run({ a, b }) {
      const { primes, count } = primesBetween(parseIntExpr(a || '1'), parseIntExpr(b))
      return [
        card(
          count === 1 ? '1 primo' : say`${count} primos`,
          code(listed(primes, formatInFull)),
          primes.length < count && note(say`Se muestran los primeros ${primes.length}.`),
        ),
      ]
    },
  }),
  operation({
    id: 'criba',
    label: 'Criba de Eratóstenes (visual)',
    fields: { n: { label: 'N (2…400)', def: '120', said: false } },
    // The card carries the sieve's record rather than a finished drawing: the page turns it into
    // an animated view. For N = 120 the note reads π(120) = 30.
    run({ n }) {
      const sieve = sieveSteps(readBounded(n, 'N', 400))
      const count = note(`π(${sieve.N}) = ${sieve.primes.length}`)
      return [card(`Criba de Eratóstenes (2…${sieve.N})`, own({ sieve }), count)]
    },
  }),
  operation({
    id: 'sig',
    label: 'Primo siguiente y anterior',
    fields: { n: { label: 'n', def: '10^18' } },
    // No prime lies below 2, so `before` can be missing and a dash takes its place. The plain
    // truth test for the gap works because a prime is never 0n. For n = 10 the neighbours are 7
    // and 11, and the gap is 4.
    run(values) {
      const n = parseIntExpr(values.n)
      const [before, after] = [prevPrime(n), nextPrime(n)]
      return [
        card(
          'Primos vecinos',
          keyValueList(
            ['Anterior', before ?? '—'],
            ['Siguiente', after],
            ['Hueco', before ? after - before : '—'],
          ),
        ),
      ]
    },
  }),
  operation({
    id: 'perf',
    label: 'Perfectos y números amigos',
    fields: { n: { label: 'Hasta N', def: '10000' } },
    // With N = 10000 the perfect numbers are 6, 28, 496 and 8128, and the first pair is (220,
    // 284).
    run({ n }) {
      const { perfect, pairs } = perfectAndAmicable(readBounded(n, 'N', 200_000))
      return [
        card('Perfectos (σ(n) = 2n)', code(listed(perfect, String))),
        card('Pares de amigos (s(a) = b, s(b) = a)', code(listed(pairs.map(([a, b]) => `(${a}, ${b})`)))),
      ]
    },
  }),
]

/**
 * Numbers below 2 are sorted out first, as they are neither prime nor composite. Only a positive
 * verdict can be merely probable: a base that fails Miller-Rabin proves n composite.
 */
function verdict(n: bigint, { prime, deterministic }: Primality) {
  if (n < 2n) return badge('Ni primo ni compuesto')
  return prime ? badge(deterministic ? 'Primo' : 'Probable primo', 'ok') : badge('Compuesto', 'bad')
}

function trialCard(n: bigint) {
  const { msg, tried } = trialDivision(n)
  return card(
    'División por tentativa',
    paragraph(msg),
    note(say`${tried} ${tried === 1 ? 'división' : 'divisiones'} de prueba (2, 3 y 6k ± 1 hasta √n).`),
  )
}

/**
 * 561 = 3·11·17 shows why `prime` is passed in: 2^560 mod 561 = 1, so the test passes although n
 * is composite, and the warning appears.
 */
function fermatCard(n: bigint, prime: boolean) {
  const { value, passes } = fermatTest(n, 2n)
  return card(
    'Test de Fermat (base 2)',
    paragraph(say`2^(n−1) mod n = ${value} ⇒ `, passes ? badge('pasa', 'ok') : badge('falla', 'bad')),
    passes &&
      !prime &&
      warning(
        'n es compuesto pero engaña al test de Fermat (pseudoprimo de Fermat; si lo hace para toda base coprima es un número de Carmichael).',
      ),
  )
}

function roundsCard(n: bigint, { s, d, rounds }: Primality) {
  // Cuts to `most - 2` digits and an ellipsis, so the result stays shorter than `most`: with 14, a
  // longer number becomes 12 digits and the dots.
  const beginning = (value: bigint, most: number) => {
    const digits = String(value)
    return digits.length > most ? `${digits.slice(0, most - 2)}…` : digits
  }
  // At most 13 bases get a row; the note under the table receives both counts to tell how many
  // were cut.
  const rows = rounds.slice(0, 13).map(({ a, seq, omitted, passes }) => {
    // n − 1 is congruent to −1, the value that lets a base pass, so it is written that way to
    // stand out. For n = 561 and base 2 the values are 263, 166, 67, 1: the 1 comes without a −1
    // before it, which makes 2 a witness.
    const values = seq.map((value) => (value === n - 1n ? '−1' : beginning(value, 14)))
    // The gap goes before the last value, so the end of the sequence stays in sight.
    if (omitted) values.splice(-1, 0, say`… (${omitted} más)`)
    return [beginning(a, 12), values.join(', '), passes ? badge('sí', 'ok') : badge('testigo', 'bad')]
  })
  return card(
    say`Miller-Rabin: n − 1 = 2^${String(s)} · ${d}`,
    table(['Base a', 'a^d, a^(2d), … mod n', '¿Pasa?'], rows, { cls: 'nt-rounds' }),
    cutNote(rows.length, rounds.length, 'bases'),
  )
}

/**
 * The estimate needs x > 1, since ln 1 = 0 would divide by zero. For x = 1000 it gives 144.8,
 * against the true count of 168.
 */
function primeCountCard(text: string) {
  const x = readBounded(text, 'x', SIEVE_LIMIT)
  return card(
    `π(${text})`,
    large(formatInFull(primePi(x))),
    x > 1 && note(`x / ln x ≈ ${(x / Math.log(x)).toFixed(1)}`),
  )
}
