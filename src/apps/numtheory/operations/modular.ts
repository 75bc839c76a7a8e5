/*
 * Answers questions about arithmetic modulo a number: basic operations, inverses, powers, orders,
 * primitive roots, systems of congruences and quadratic residues. Each `run` turns texts into
 * BigInts, calls the arithmetic modules and arranges what they return. Single moduli pass through
 * `readPositive`, while the Chinese remainder operation reads two lists. A missing inverse, order,
 * root or solution is an ordinary answer with a badge or words of its own, not an error. Long
 * lists are cut, with a note that gives the full count.
 */
import { modPos, modPow } from '../../../domain/whole-numbers/modular.ts'
import {
  LARGEST_LISTED_GROUP,
  modArithmetic,
  modPowTable,
  multiplicativeOrder,
  primitiveRoots,
  solveCongruences,
} from '../arithmetic/congruences.ts'
import { extendedEuclid } from '../arithmetic/euclid.ts'
import { parseIntExpr, parseIntList, readPositive } from '../arithmetic/expression.ts'
import { isPrime } from '../arithmetic/primality.ts'
import { eulerCriterion, jacobiSymbol, quadraticResidues, tonelliShanks } from '../arithmetic/residues.ts'
import { formatInFull, operand, say } from '../arithmetic/writing.ts'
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
  paragraph,
  stepList,
  table,
} from './blocks.ts'
import { operation } from './operation.ts'
import { extendedEuclidCard, squaringsCard } from './workings.ts'

export const MODULAR_OPERATIONS = [
  operation({
    id: 'ops',
    label: 'Operaciones módulo m',
    fields: { a: { label: 'a', def: '7' }, b: { label: 'b', def: '5' }, m: { label: 'm', def: '11' } },
    run(values) {
      // a and b may be negative, and `modPos` brings a into the range 0 to m − 1. With a = 7, b =
      // −2 and m = 10 the power is the inverse of 49 ≡ 9, which is 9 itself.
      const [a, b, m] = [parseIntExpr(values.a), parseIntExpr(values.b), readPositive(values.m, 'm')]
      const { sum, diff, prod, pow, inv, quot } = modArithmetic(a, b, m)
      // The keys are not integer-like, so `Object.entries` keeps them in the order written. `??`
      // replaces a missing value but leaves a result of 0 alone; b = −2 has no inverse mod 10, as
      // they share the factor 2.
      const rows = Object.entries({
        'a mod m': modPos(a, m),
        'a + b': sum,
        'a − b': diff,
        'a · b': prod,
        'a ^ b': pow,
        'b⁻¹': inv,
        'a / b = a · b⁻¹': quot,
      }).map(([name, value]) => [name, value ?? 'no existe'])
      return [card(say`Módulo ${m}`, table(['Operación', 'Resultado'], rows))]
    },
  }),
  operation({
    id: 'inv',
    label: 'Inverso modular',
    fields: { a: { label: 'a', def: '17', said: false }, m: { label: 'm', def: '3120', said: false } },
    run(values) {
      const [a, m] = [parseIntExpr(values.a), readPositive(values.m, 'm')]
      // Reducing a first lets negative and large values in, and the table below then starts from
      // the reduced number.
      const euclid = extendedEuclid(modPos(a, m), m)
      // From s·a + t·m = 1 follows s·a ≡ 1 (mod m), so s is the inverse once it is brought into
      // range: −367 becomes 2753 for 17 mod 3120. With another gcd x means nothing, and the branch
      // below does not use it.
      const x = modPos(euclid.s, m)
      // The check computes its remainder instead of writing 1, which matters for m = 1, where it
      // is 0.
      const result =
        euclid.gcd === 1n
          ? [
              bigNumberBlock(x, say`${operand(a)}⁻¹ mod ${m}`),
              note(say`Comprobación: ${a} · ${x} = ${a * x} ≡ ${modPos(a * x, m)} (mod ${m})`),
            ]
          : [paragraph(badge('No existe', 'bad'), say` mcd(${a}, ${m}) = ${euclid.gcd} ≠ 1`)]
      // The column for t is left out, because the multiple of m vanishes modulo m.
      return [card('Resultado', ...result), extendedEuclidCard('Euclides extendido', euclid, ['q', 'r', 's'])]
    },
  }),
  operation({
    id: 'pow',
    label: 'Potencia modular rápida',
    fields: {
      b: { label: 'Base', def: '3', said: false },
      e: { label: 'Exponente', def: '200', said: false },
      m: { label: 'Módulo', def: '50', said: false },
    },
    examples: [
      ['3^200 mod 50', { b: '3', e: '200', m: '50' }],
      ['2^(10^18) mod 10^9+7', { b: '2', e: '10^18', m: '10^9+7' }],
    ],
    run(values) {
      const [b, e, m] = [parseIntExpr(values.b), parseIntExpr(values.e), readPositive(values.m, 'm')]
      // The value and its table come from the same computation, so the result shown and its
      // squarings cannot differ.
      const power = modPowTable(b, e, m)
      const { bits } = power
      // A huge exponent would fill the note with digits, so beyond 256 bits the first and last 32
      // remain. The counts still use all the bits.
      const shown = bits.length > 256 ? `${bits.slice(0, 32)}…${bits.slice(-32)}` : bits
      // Each 1 bit costs a product and each bit a square: 200 is 11001000, which makes 8 squares
      // and 3 products.
      const ones = bits.replaceAll('0', '').length
      return [
        card(
          'Resultado',
          bigNumberBlock(power.value, say`${operand(b)}^${e} mod ${m}`),
          note(say`Exponente en binario: ${shown} (${bits.length} cuadrados, ${ones} productos)`),
        ),
        squaringsCard(power),
      ]
    },
  }),
  operation({
    id: 'ord',
    label: 'Orden multiplicativo',
    fields: { a: { label: 'a', def: '2', said: false }, n: { label: 'n', def: '7', said: false } },
    run(values) {
      const [a, n] = [parseIntExpr(values.a), readPositive(values.n, 'n')]
      const found = multiplicativeOrder(a, n)
      // No power of a reaches 1 unless a and n are coprime, so there is no order to show.
      if (!found)
        return [card('Resultado', paragraph(badge('No definido', 'bad'), say` mcd(${a}, ${n}) ≠ 1`))]
      const { order, phi, lambda } = found
      // Converting a very large order to a number may lose digits, but the minimum with 60 makes
      // that harmless. The exponents go back to BigInt for `modPow`.
      const exponents = Array.from({ length: Math.min(Number(order), 60) }, (_, at) => BigInt(at + 1))
      const powers = exponents.map((k) => [k, modPow(a, k, n)])
      // a is a primitive root if its order is all of φ(n). For 2 mod 7 the powers are 2, 4, 1, so
      // the order is 3 against φ(7) = 6, and the badge says no.
      return [
        card(
          'Resultado',
          keyValueList(
            [say`ord_${n}(${a})`, order],
            ['φ(n)', phi],
            ['λ(n)', lambda],
            ['¿Raíz primitiva?', order === phi ? badge('sí', 'ok') : badge('no')],
          ),
        ),
        card(
          'Potencias a^k mod n',
          table(['k', 'a^k mod n'], powers),
          cutNote(powers.length, order, 'potencias'),
        ),
      ]
    },
  }),
  operation({
    id: 'rp',
    label: 'Raíces primitivas',
    fields: { n: { label: 'n', def: '23' } },
    run({ n }) {
      // `why` gives the reason in both outcomes; `found` is there if roots exist.
      const { why, found } = primitiveRoots(readPositive(n, 'n'))
      if (!found) return [card('Resultado', paragraph(badge('No existen', 'bad'), ` ${why}`))]
      // `roots` is empty when the group is too large to list. The list then shows the smallest
      // root, and the dots come from comparing 0 with the count. For n = 23 the smallest is 5, and
      // there are φ(22) = 10.
      const { smallest, count, roots } = found
      return [
        card(
          'Resultado',
          paragraph(badge('Existen', 'ok'), ` ${why}`),
          keyValueList(
            ['Menor raíz primitiva', smallest],
            ['Cantidad φ(φ(n))', count],
            ['Lista', listed(roots.length ? roots : [smallest]) + (roots.length < count ? ' …' : '')],
          ),
          roots.length
            ? cutNote(roots.length, count, 'raíces')
            : note(say`Las demás solo se listan cuando φ(n) no pasa de ${LARGEST_LISTED_GROUP}.`),
        ),
      ]
    },
  }),
  operation({
    id: 'tcr',
    label: 'Teorema chino del resto',
    fields: { a: { label: 'Restos aᵢ', def: '2, 3, 2' }, m: { label: 'Módulos mᵢ', def: '3, 5, 7' } },
    hint: 'x ≡ aᵢ (mod mᵢ). Si los módulos no son coprimos se comprueba la compatibilidad.',
    examples: [
      ['2, 3, 2 (mod 3, 5, 7)', { a: '2, 3, 2', m: '3, 5, 7' }],
      ['No coprimos: 1, 3 (mod 4, 6)', { a: '1, 3', m: '4, 6' }],
      ['Incompatible: 1, 2 (mod 4, 6)', { a: '1, 2', m: '4, 6' }],
    ],
    // `table` is renamed because the block function of that name is used below. In the default,
    // the terms 140, 63 and 30 add up to 233 ≡ 23 (mod 105).
    run(values) {
      const {
        solution,
        table: terms,
        steps,
      } = solveCongruences(parseIntList(values.a), parseIntList(values.m))
      const rows = terms?.map(({ a, m, Mi, yi, term }) => [a, m, Mi, yi, term])
      // The table appears if there are terms, but the steps are shown in any case, so they also
      // explain a failure: 1 mod 4 is odd and 2 mod 6 is even, so no x fits both.
      return [
        card(
          'Resultado',
          solution
            ? large(`x ≡ ${formatInFull(solution.x)} (mod ${formatInFull(solution.M)})`)
            : paragraph(badge('Sin solución', 'bad')),
        ),
        rows && card('Tabla', table(['aᵢ', 'mᵢ', 'Mᵢ = M/mᵢ', 'yᵢ = Mᵢ⁻¹ mod mᵢ', 'aᵢMᵢyᵢ'], rows)),
        stepList(steps),
      ]
    },
  }),
  operation({
    id: 'jac',
    label: 'Símbolos de Legendre y Jacobi',
    fields: {
      a: { label: 'a', def: '1001', said: false },
      n: { label: 'n impar', def: '9907', said: false },
    },
    run(values) {
      const [a, n] = [parseIntExpr(values.a), readPositive(values.n, 'n')]
      const { value, steps } = jacobiSymbol(a, n)
      const symbol = card(
        say`(${a} / ${n}) = ${value > 0 ? '+1' : value}`,
        stepList(steps, 'Reciprocidad cuadrática'),
      )
      // The symbol decides about squares for a prime n. For a composite one it may mislead: (2/15)
      // = (−1)·(−1) = +1, yet 2 is no square mod 15.
      if (!isPrime(n)) {
        return [
          symbol,
          note('n no es primo: el símbolo de Jacobi +1 no garantiza que a sea residuo cuadrático.'),
        ]
      }
      // The list of residues grows with n, so it stops at 200, where the conversion to a number is
      // exact as well.
      return [
        symbol,
        legendreCard(a, n),
        n <= 200n && card(`Residuos cuadráticos mod ${n}`, code(listed(quadraticResidues(Number(n))))),
      ]
    },
  }),
]

/**
 * Expects p to be prime, which the caller has tested; both Euler's criterion and the square root
 * rest on it.
 */
function legendreCard(a: bigint, p: bigint) {
  // The criterion gives a residue in 0 to p − 1, so −1 arrives as p − 1 and is turned back for
  // display.
  const euler = eulerCriterion(a, p)
  // Three outcomes must be kept apart: a root, null if a is no square, and 0 if p divides a. As 0
  // is falsy too, the rows below test for null after the plain truth test.
  const root = tonelliShanks(a, p)
  // The second root is p − root: for a = 2 and p = 23 the roots are 5 and 18. In the last row `??`
  // turns null into a dash and lets 0 through.
  return card(
    'Legendre (n primo)',
    keyValueList(
      ['Criterio de Euler a^((p−1)/2) mod p', euler === p - 1n ? -1 : euler],
      [
        '¿a es residuo cuadrático?',
        root ? badge('sí', 'ok') : root === null ? badge('no', 'bad') : '0 (p | a)',
      ],
      [
        '√a mod p (Tonelli-Shanks)',
        root ? say`±${root} → {${listed([root, p - root], formatInFull)}}` : (root ?? '—'),
      ],
    ),
  )
}
