/*
 * Checks the operations from the outside: fields go in as texts through `answerTo`, and the blocks
 * that come back are compared as plain text. `shown` does this for both tests, filling in the
 * defaults and turning a refusal into a line that starts with Error. The first test sweeps over
 * defaults and examples for answers that fail or hold stray values. The second looks for known
 * results and messages, so changes of wording or layout can break it as well as wrong arithmetic.
 */
import { expect, test } from 'vitest'
import { textOf } from '../../../kit/frames/kit/blocks-text.ts'
import { initialText, type Values } from './operation.ts'
import { answerTo, OPERATIONS } from './tabs.ts'

/** What is shown when these fields are changed from their defaults; digits are not grouped. */
function shown(op: string, changes: Values): string {
  // An unknown id fails right here, as `find` gives undefined and the `!` does not guard against
  // it at run time.
  const fields = Object.entries(OPERATIONS.find(({ id }) => id === op)!.fields)
  // Uses the same starting texts as `initialText` gives: the default, else the first option, else
  // an empty text.
  const defaults = Object.fromEntries(fields.map(([key, field]) => [key, initialText(field)]))
  // The changes are spread last so that they win over the defaults. An empty string in a case
  // therefore clears a field, as with b: '' for the lists of several numbers.
  const answer = answerTo({ op, values: { ...defaults, ...changes } })
  // A refusal is an ordinary value here, not an exception, so a case can expect its wording like
  // any other text.
  const text = 'error' in answer ? `Error: ${answer.error}` : textOf(answer.blocks)
  // Removes the thin spaces, so cases can write 104729 without grouping. The final newline lets an
  // expected part fix the end of the last line too: 'mcd | 2\n' does not match a gcd of 21.
  return `${text.replaceAll('\u2009', '')}\n`
}

test('every default and every example has an answer', () => {
  // An operation without examples is still tested with its defaults.
  for (const { id, examples = [] } of OPERATIONS) {
    // The empty object stands for the unchanged defaults; from the examples the label is dropped
    // and the values are kept.
    for (const values of [{}, ...examples.map(([, values]) => values)]) {
      // The first alternative is tied to the start, where `shown` puts its prefix, while the other
      // three may not occur anywhere. They catch a missing value that was printed instead of
      // handled. The id is passed on to name the operation in a failure.
      expect(shown(id, values), id).not.toMatch(/^Error:|undefined|null|NaN/)
    }
  }
})

// A row holds an operation, the fields that differ from its defaults, and parts of the text to
// find. Beside plain results, rows pin down limits and readings. For RSA, 413 is the smaller
// exponent modulo lcm(60, 52) = 780, as 17·413 = 9·780 + 1. With base 16 given, 0b1011 is read as
// the hexadecimal digits B1011, which is 725009. The row with "op":"many" checks a link, since its
// target and values are part of the text.
test.each<[op: string, changes: Values, ...expected: string[]]>([
  [
    'prim',
    {},
    'Compuesto La base 2 es testigo',
    '561 = 3 · 187',
    'Carmichael',
    '2^4 · 35',
    '263, 166, 67, 1 | testigo',
  ],
  ['prim', { n: '97' }, 'Primo Pasa las 13', '4 divisiones'],
  ['prim', { n: '2^89-1' }, 'Probable primo', 'primeras 13 bases de 24'],
  ['prim', { n: '-7' }, 'Ni primo ni compuesto'],
  ['prim', { n: '2^128+1' }, 'Compuesto'],
  ['fact', {}, '274177 · 67280421310721'],
  ['fact', { n: '-12' }, '−2^2 · 3'],
  ['fact', { n: '1' }, 'Factorización\n1\n'],
  ['fact', { n: '1000!' }, '2^994 · 3^498', '(88 pasos más sin mostrar)'],
  ['arit', { n: '220' }, 'abundante', '220 ↔ 284', 'Möbius | 0'],
  ['arit', { n: '561' }, 'Möbius | −1', 'Carmichael | 80'],
  ['arit', { n: '0' }, 'Error: n debe ser positivo.'],
  ['nth', {}, '104729', '168', 'x / ln x ≈ 144.8'],
  ['rango', { a: '-5', b: '1' }, '0 primos'],
  ['rango', { a: '10^9', b: '10^9+10' }, '1000000007, 1000000009\n'],
  ['rango', { b: '10^5' }, '9592 primos', 'los primeros 5000'],
  ['sig', { n: '2' }, 'Anterior | —', 'Siguiente | 3'],
  ['perf', {}, '6, 28, 496, 8128', '(220, 284), (1184, 1210), (2620, 2924), (5020, 5564), (6232, 6368)'],
  ['euc', {}, 'mcd(a, b) | 18', '2772', 'Divisiones | 4'],
  ['euc', { a: '0', b: '0' }, 'mcd(a, b) | 0', 'mcm(a, b) | 0'],
  ['euc', { a: '3^400', b: '2^600+1' }, '⋮', '(191 cifras)', 'Filas intermedias sin mostrar'],
  ['euc', { a: '12,18,30', b: '' }, '"op":"many","values":{"xs":"12, 18, 30"}'],
  ['euc', { a: '8 12 20', b: '' }, 'mcd | 4\n'],
  // What is written after several numbers counts, too.
  ['euc', { a: '12, 18, 30', b: '8' }, 'MCD y MCM de 12, 18, 30, 8', 'mcd | 2\n'],
  ['euc', { a: '84 126 210' }, 'Error: ¿Un número, 84126210, o varios'],
  ['euc', { a: '1 234 567' }, 'mcd(a, b) | 1\n'],
  ['many', { xs: '84 126 210' }, 'mcd | 42'],
  ['euc', { a: '1,000' }, 'Error: ', 'para los miles, escribe 1000'],
  ['ext', { b: '-46' }, '240·(−9) − 46·(−47) = 2', 's − k·23, t − k·120'],
  ['many', {}, 'mcd | 42', 'mcm | 1260'],
  ['dio', { a: '1', b: '1', c: '100' }, 'primeras 50 soluciones de 101'],
  ['dio', { a: '6', b: '-9', c: '21' }, 'x₀ = −1·7', 'Sumando −3·(−3, −2)', 'x₀ = 2, y₀ = −1'],
  ['ops', { b: '-2', m: '10' }, 'a ^ b | 9', 'b⁻¹ | no existe'],
  ['inv', {}, '17⁻¹ mod 3120\n2753'],
  ['inv', { a: '6', m: '9' }, 'No existe mcd(6, 9) = 3 ≠ 1'],
  ['pow', {}, '11001000 (8 cuadrados, 3 productos)', '7 | 1 | 11 | 1\n'],
  ['pow', { b: '2', e: '10^18', m: '10^9+7' }, '\n719476260'],
  ['ord', { n: '101' }, 'primeras 60 potencias de 100'],
  ['tcr', {}, 'x ≡ 23 (mod 105)', '= 233 ≡ 23'],
  ['jac', {}, '(1001 / 9907) = −1', 'Sacar 2^3: (2/29) = −1 (n ≡ 5 mod 8) ⇒ signo −, queda (1/29)'],
  ['jac', { a: '2', n: '23' }, '±5 → {5, 18}'],
  ['pell', {}, '[7; (1, 4, 3, 1, 2, 2, 1, 3, 4, 1, 14)]', '21 | 1766319049 | 226153980 | 1'],
  ['pell', { d: '2' }, '4 | 577 | 408'],
  ['pell', { d: '991' }, '379516400906811930638014896080', 'primeras 40 filas de 60'],
  ['pell', { d: '10^18+9' }, 'Error: El periodo de √D pasa de 20000'],
  ['pell', { d: '49' }, 'Error: D = 7² es un cuadrado'],
  ['pit', {}, '16 ternas'],
  ['fib', { n: '-1' }, 'Error: n: entre 0 y 1000000.'],
  ['part', {}, '190569292', 'cuadrado | sí, el 10-ésimo'],
  ['part', { n: '-1' }, 'Error'],
  ['div', { d: '7' }, '91808 − 2·2 = 91804', '¿85 es múltiplo de 7? no'],
  ['div', { d: '11' }, 'Sí', '2 − 8 + 0 − 8 + 1 − 9 = −22'],
  ['div', { n: '10^100-1', d: '9' }, '+ … (100 cifras) = 900\n9 + 0 + 0 = 9'],
  ['div', { n: '10', d: '0' }, 'Error'],
  ['conv', { x: '0x1A', to: '10' }, '26₍10₎', '0x1A está en base 16, y no en base 10.'],
  ['conv', { x: '0b1', from: '16', to: '10' }, '177₍10₎\n'],
  ['conv', {}, '11111111.101₍2₎\nValor decimal | 255.625', 'Base 16 | FF.A'],
  ['conv', { x: '-0,1' }, '−0.000110011001100110011001…', 'no termina'],
  ['conv', { x: '-1.250,5' }, 'Valor decimal | −1250.5'],
  ['conv', { x: '0.0000001', from: '16' }, `0.${'0'.repeat(27)}1₍2₎\nValor`],
  ['conv', { x: '0.1', from: '3' }, `Valor decimal | 0.${'3'.repeat(30)}…`],
  ['conv', { x: 'g', from: '16' }, 'Error: La cifra «G» no existe en base 16.'],
  ['conv', { x: '0x1F', from: '' }, '11111₍2₎'],
  ['conv', { x: '0b1011', from: '16' }, 'Valor decimal | 725009'],
  ['bits', { a: '300', b: '1', op: 'or' }, '300 no cabe en 8 bits: se toman 16.', 'Sin signo | 301'],
  ['bits', { a: '-1', b: '15' }, 'AND con 8 bits', 'Sin signo | 15'],
  ['bits', { b: '1010' }, '1111 0010', '«1010» se lee en base 10. Si ya es binario, escribe 0b1010.'],
  ['c2', {}, '1111 1011', 'Invertir bits → 1111 1010', '[−128, 127]'],
  ['c2', { n: '128' }, 'Error: 128 no cabe en 8 bits'],
  ['ieee', { x: '1e-310', size: '64' }, 'Subnormal', '1 − 1023 = −1022'],
  ['ieee', { x: '1.234,5' }, '0x449A5000'],
  ['ieee', { x: '' }, 'Error: Escribe un número real'],
  ['rsa', {}, 'd = 2753', 'sería 413'],
  ['rsa', { e: '6' }, 'Error: mcd(e, φ(n)) = 6'],
  ['cifrar', {}, 'cifrado\n2790\n'],
  ['cifrar', { m: '3233' }, 'Error: 3233 no está entre 0 y n − 1'],
  ['cifrar', { p: '3', q: '11', e: '3', m: 'H', kind: 't' }, 'Error: Con n = 33 no cabe un byte'],
  ['descifrar', { c: '65', kind: 't' }, 'descifrado\n588\nNo forma un texto'],
  ['descifrar', { c: '3000, 2185, 745, 1632', kind: 't' }, 'descifrado\nHola\n'],
  ['firma', {}, 'firma válida'],
  ['dh', {}, 'raíz primitiva ✓', 'mod p = 2 ✓'],
  ['dh', { g: '2' }, 'no es raíz primitiva'],
  ['dh', { p: '2^127-1', g: '3' }, 'g = 3\n'],
  ['fnv', {}, '0x1A47E90B'],
  ['ham', {}, '0110011', '2 | 1 | 3, 6, 7'],
  ['corregir', { word: '011110111010' }, 'no señala ninguna'],
])('%s with %o', (op, changes, ...expected) => {
  // Computed once per row, so all expected parts are sought in the same answer.
  const text = shown(op, changes)
  // The parts are sought independently: their order in the row does not matter, and they may
  // overlap. A missing one ends the test, so later parts of that row are not reported.
  for (const part of expected) expect(text).toContain(part)
})
