/*
 * Checks canonicalText against two tables: texts with the spelling they should get, and texts for
 * which it should throw a sentence offering two ways to write them. A row may carry a dialect;
 * without one the defaults apply.
 */
import { expect, test } from 'vitest'
import { canonicalText, type Dialect } from './canonical.ts'

/**
 * The same text can stand here under several dialects, since the meaning of a comma depends on
 * them: (1,5) alone is a pair with `unscaled` points, while beside a factor it is a number.
 */
const texts: [typed: string, canonical: string, dialect?: Dialect][] = [
  ['3,5+2,25', '3.5+2.25'],
  ['3,5 + 2', '3.5 + 2'],
  ['10 000·x', '10000*x'],
  ['1.234,50 − 2', '1234.50 - 2'],
  ['2,5e-3x', '2.5e-3x'],
  ['sen 2x + tg x', 'sin(2x) + tan(x)'],
  ['sen πx/2', 'sin(pi x)/2'],
  ['sen²x + sin^-1 x', '(sin(x))^2 + asin(x)'],
  ['xlnx + 2senxcosx', 'x ln(x) + 2 sin(x) cos(x)'],
  ['log x + log(8; 2) + log_2 8', 'log10(x) + log(8, 2) + log(8, 2)'],
  ['√2x + raiz(3)', 'sqrt(2)x + sqrt(3)'],
  ['max(1,5; 2,5)', 'max(1.5, 2.5)'],
  ['{0,5, 1,5}', '{0.5, 1.5}'],
  ['{1,2,3}', '{1, 2, 3}'],
  ['1,2,3', '1, 2, 3'],
  ['(1,5; 2)', '(1.5, 2)'],
  ['(1,2)', '(1, 2)'],
  ['C(10,3)', 'C(10, 3)'],
  ['[1; 2,5]', '[1, 2.5]'],
  ['[1, 2; 3, 4]', '[1, 2; 3, 4]'],
  ['(1,5)*2', '(1.5)*2'],
  ['(1,2)+(3,4)', '(1, 2)+(3, 4)', { points: true }],
  ['(1,2*10^3)*(4*10^5)', '(1.2*10^3)*(4*10^5)', { points: true }],
  ['(1,2*10^3)*(4,5*10^5)', '(1.2*10^3)*(4.5*10^5)', { points: true }],
  ['(1,5)^2', '(1.5)^2', { points: true }],
  ['2+(1,5)', '2+(1.5)', { points: true }],
  ['3·(−1,5)x + (1,5)*2', '3*(-1.5)x + (1.5)*2', { points: 'unscaled' }],
  ['(1,5)', '(1, 5)', { points: 'unscaled' }],
  ['area(x^2, 0, 0,5)', 'area(x^2, 0, 0.5)', { functions: { area: [2, 3, 4] } }],
  ['derivar(0,5x^2,x)', 'derivar(0.5x^2, x)'],
  ['resolver(0,5x=2,x)', 'resolver(0.5x=2, x)'],
  ['integrar(0,5x,x,0,2)', 'integrar(0.5x, x, 0, 2)'],
  ['limite(x,x,2,5)', 'limite(x, x, 2.5)'],
  ['x+y=5, 2x-y=1', 'x+y=5, 2x-y=1', { line: 'list' }],
  ['x+y=5,2x-y=1', 'x+y=5, 2x-y=1'],
  ["y' = 0,5y,y(0)=1,5", "y' = 0.5y, y(0)=1.5"],
  ['log x', 'log x', { functions: { log: [1, 2] } }],
  ['5 min 2 km', '5 min 2 km', { names: (word) => ['min', 'km'].includes(word) }],
  ['45°30′', '(45+30/60)°'],
  ['y″ + y = 0', "y'' + y = 0"],
]
test.each(texts)('«%s» is %s', (typed, canonical, dialect) => {
  expect(canonicalText(typed, dialect)).toBe(canonical)
  // The result must survive a second pass unchanged. The blank after a comma matters here: in `[1,
  // 2.5]` it keeps 1 and 2 from being joined as a decimal.
  expect(canonicalText(canonical, dialect)).toBe(canonical)
})

// `log` takes one or two arguments, so log(2,5) fits both as 2.5 and as 2 and 5. In the `area` row
// several readings fit; the sentence sets the one with its last comma as decimal point against the
// one where all commas separate.
test.each<[string, string, Dialect?]>([
  ['log(2,5)', '¿2.5, o 2 y 5? Escribe log(2.5) o log(2; 5).'],
  ['(1,5)*(4+1)', '¿1.5, o 1 y 5? Escribe (1.5) o (1; 5).', { points: true }],
  ['(1,5)*2', '¿1.5, o 1 y 5? Escribe (1.5) o (1; 5).', { points: true }],
  [
    'area(x^2,0,0,5)',
    '¿0.5, o 0 y 5? Escribe area(x^2; 0; 0.5) o area(x^2; 0; 0; 5).',
    { functions: { area: [2, 3, 4] } },
  ],
  ['[1,2;3,4]', '¿3.4, o 3 y 4? Escribe [1.2; 3.4] o [1, 2; 3, 4].'],
])('«%s» has two readings', (typed, message, dialect) => {
  // A string given to toThrow needs to be just a part of the error's message.
  expect(() => canonicalText(typed, dialect)).toThrow(message)
})
