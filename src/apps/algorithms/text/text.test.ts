/*
 * Checks that algorithm text survives its trips between pseudocode, blocks and LaTeX, and that
 * typed lines and block conversions give the expected program. Programs are written on one line
 * and expanded by `lines`, then compared as printed pseudocode, or by the value they return when
 * run. Inputs without a reading are checked by a part of their message.
 */
import { renderToString } from 'katex'
import { expect, test } from 'vitest'
import { type BlockKind, childLists, expressionField, type FieldRole } from '../program/blocks.ts'
import { runProgram } from '../run/run.ts'
import { convertBlock } from './conversions.ts'
import { latexToAlgorithmText } from './from-latex.ts'
import { blockLines, parsePseudocode, printPseudocode, programFromPseudocode } from './pseudocode.ts'
import { algorithmTextToLatex } from './to-latex.ts'
import { continueBlock, readAsBlock } from './written-line.ts'

/**
 * Each semicolon with one blank stands for a line break, and further blanks are indentation: three
 * blanks after a semicolon mean one level.
 */
const lines = (code: string) => code.replaceAll('; ', '\n')
const program = (code: string) => programFromPseudocode({ nombre: 'p', params: '', codigo: lines(code) })

// Other spellings, such as `<-` or `Hacer`, come out in the printed form, while `si := 3` and `x +
// 1` have to stay plain lines.
test.each([
  ['Para i <- 1 Hasta 2n-1 Hacer', 'para i desde 1 hasta 2n-1'],
  ['para k := n hasta 1 con paso-1', 'para k desde n hasta 1 paso -1'],
  ['para k desde n hasta 1 paso-1', 'para k desde n hasta 1 paso -1'],
  ['Si a>3 entonces', 'si a>3'],
  ['Mientras (n mod 2=0) Hacer', 'mientras (n mod 2=0)'],
  ['Escribir "La suma es {s}"', 'mostrar "La suma es {s}"'],
  ['para cada x en {1,2,3}', 'para cada x en {1,2,3}'],
  ['repetir 3 veces', 'repetir 3 veces'],
  ['repetir', 'repetir; hasta que'],
  ['si := 3', 'si := 3'],
  ['x + 1', 'x + 1'],
])('the written line %s is %s', (txt, head) => {
  const line = { t: 'linea' as const, id: 'b', ...expressionField(txt) }
  // The program holds the very same `line` object that is passed along, so that its place in the
  // list can be found.
  const written = { ...program(''), cuerpo: [line] }
  readAsBlock(written, line)
  expect(printPseudocode(written.cuerpo)).toEqual(head.split('; '))
})

// The line is typed inside the body of the head's block and should move out as its continuation.
// `sino` has no meaning in a `para`, hence undefined.
test.each([
  ['si a', 'fin si', 'si a'],
  ['si a', 'sino si b = 2 entonces', 'si a; si no, si b = 2'],
  ['si a', 'Sino', 'si a; si no'],
  ['repetir', 'hasta que x = 0', 'repetir; hasta que x = 0'],
  ['para k desde 1 hasta 2', 'sino', undefined],
])('in «%s», the written line «%s» leads on', (head, txt, expected) => {
  const line = { t: 'linea' as const, id: 'b', ...expressionField(txt) }
  // A bare `repetir` would be refused by the parser, so it gets its closing line.
  const written = program(head === 'repetir' ? 'repetir; hasta que' : head)
  const holder = written.cuerpo[0]!
  childLists(holder)[0]!.push(line)
  const key = continueBlock(written, holder, line)
  expect(key && printPseudocode(written.cuerpo).join('; ')).toBe(expected)
})

// Covers look-alikes of keywords as well: `si := 1` and `silla` are lines, the `hasta` in quotes
// is text, and `f(paso)` holds a variable.
test('pseudocode is printed as it was read, empty fields included', () => {
  const code = lines(
    'si;   #; si no, si x > 1;   romper; si no; si := 1; según d;   caso 1, 2;     mostrar "a := b hasta c";   en otro caso; ' +
      'para k desde 1 hasta f(paso) paso -1;   para cada x en; para k desde hasta; repetir 3 veces;   repetir;     continuar;   hasta que x; ' +
      'función g(x, n = [1, 2]) → lógico;   devolver; silla',
  )
  const read = program(code)
  expect(printPseudocode(read.cuerpo).join('\n')).toBe(code)
  expect(read.cuerpo.map((block) => block.t).join()).toBe('si,linea,segun,para,para,veces,funcion,linea')
  // The head `según d` is the seventh line and its `en otro caso` the tenth; the empty arm still
  // extends the span.
  expect(blockLines(read).get(read.cuerpo[2]!.id)).toEqual({ line: 7, endLine: 10 })
})

// Where a line number is expected, it is that of the offending line: for an unclosed `repetir` the
// loop itself, not the place where the text ends.
test.each([
  ['x := 1; repetir;   x', 'Renglón 2 («repetir»): «repetir» termina con'],
  ['según x; caso 1', 'al menos un «caso»'],
  ['si x;   si no', 'Renglón 2 («si no»)'],
  ['función g() → cosa', 'no conozco el tipo «cosa»'],
  [Array.from({ length: 101 }, (_, k) => `${' '.repeat(k)}si x`).join('\n'), 'demasiados niveles'],
])('pseudocode %# is refused', (code, message) => {
  expect(() => parsePseudocode(lines(code))).toThrow(message)
})

test.each([
  'x_max + v[k + 1]^2 - año′',
  '3e8^2 / 2e-9',
  '7 mod 3e8 + 2 e - 1',
  '2 + 17 div (k + 1) * 3',
  '9.8 m/s^2 * (2 s)^2 → km',
  '1.5e-9 kg / 4 kohm * 2 Ω * 3 µs',
  '20 °C → K',
  '"a = {k} ∈ {{b}} 50% \\ ~ ^ _"',
  '({k + 1} ∪ {1..3}) ∩ ∅ ⊆ {2} △ {k}',
  '¬(k ∈ {2}) ∨ k mod 2 = 0 ∧ 1 < k ≤ 2',
  'sin(30°) + cbrt(8) + nthRoot(16, 4) + abs(-k) + floor(k/3) + log(8, 2) + 3!',
  'det([[1, 2], [3, 4]]) + sum(v[1:2]) + sum([5:-1:k])',
  'k > 1 ? dy/dx : θ',
  '[k + 1]',
])('%s keeps its value through its LaTeX', (text) => {
  // Gives a value to the names that the formulas use; the formula itself follows `devolver`.
  const before = 'k := 2; x_max := 5; v := [1, 2, 3]; año′ := 1; dy := 6; dx := 3; θ := 1; devolver '
  const value = (formula: string) => runProgram(program(before + formula))
  const latex = algorithmTextToLatex(text, { names: ['k', 'x_max', 'v', 'año′', 'dy', 'dx', 'θ'] })
  // KaTeX throws on LaTeX that it cannot parse, so this also checks that the formula can be
  // displayed.
  renderToString(latex, { strict: false })
  // Without this, two failing runs could pass as equal values.
  expect(value(text).error).toBeNull()
  const { txt } = latexToAlgorithmText(latex)
  // Values are compared, not texts, because blanks and brackets may change on the way.
  expect(value(txt).valorTexto, `${latex} read as ${txt}`).toBe(value(text).valorTexto)
})

// Here the exact text matters: blanks around most operators go, a compound numerator keeps its
// brackets, and only the condition turns its outer `=` into `==`.
test.each<[FieldRole, string, string]>([
  ['caso', '≤ 2, 5, 1..3, _', '<=2, 5, 1..3, _'],
  ['linea', 'S := 1/2 + (k + 1)/n - f(1)/k!', 'S := 1/2+(k+1)/n-(f(1))/(k!)'],
  ['en', '1..n', '1..n'],
  ['cond', 'f(x, n = 2) = 3', 'f(x, n=2)==3'],
  ['linea', 'A[i, j] := 2x', 'A[i,j] := 2x'],
])('the %s field %s comes back as %s', (que, text, back) => {
  expect(latexToAlgorithmText(algorithmTextToLatex(text, { que }), que).txt).toBe(back)
})

// The logarithms give 3 + 2 = 5, as `\log_28` is base 2 of 8; three quarters of an hour converted
// to minutes are 45.
test.each([
  [String.raw`\frac{10\,m}{s}`, '10 m/s'],
  [String.raw`10\,\frac{m}{s^2}`, '10 m/s²'],
  [String.raw`\frac12\,kg`, '0.5 kg'],
  [String.raw`\frac{3}{4}h\to min`, '45 min'],
  [String.raw`2\times10^{-3}kg`, '0.002 kg'],
  [String.raw`20^{\circ}C\to K`, '293.15 K'],
  [String.raw`5\,k\Omega`, '5 kΩ'],
  ['área:=3\\cdot2', '6'],
  [String.raw`\Delta T:=2`, '2'],
  [String.raw`\log_28+\log_{10}\left(100\right)`, '5'],
  [String.raw`"hola\,\lbrace1+1\rbrace"`, 'hola 2'],
])('%s, typed in a field, is %s', (latex, expected) => {
  const { valorTexto, error } = runProgram(program(latexToAlgorithmText(latex).txt))
  // Falls back to the error, so that a failing case shows its reason.
  expect(valorTexto ?? error).toBe(expected)
})

test.each([
  ['v_{i+1}', 'usa v[i+1]'],
  [String.raw`\lim_{x\to2}x`, 'Los límites no se calculan aquí'],
  [String.raw`y:=\frac{d}{dx}\left(x^2\right)`, 'Las derivadas no se calculan aquí'],
])('%s has no reading: %s', (latex, message) => {
  expect(() => latexToAlgorithmText(latex)).toThrow(message)
})

// An expected text that starts with ⚠ stands for a refusal and one with ? for a question to
// confirm; others are the converted program. For k < sqrt(10), about 3.16, the loop runs for 2 and
// 3, which is why the end is ceil(sqrt(10)) - 1.
test.each<[string, number, BlockKind, string]>([
  [
    'si x = 1 or x ≥ 3 and x ≤ 4;   a; si no, si x > 9; si no',
    0,
    'segun',
    'según x;   caso 1, 3..4;     a;   caso > 9;   en otro caso',
  ],
  ['según x;   caso 1, 3..4;   caso _;     a', 0, 'si', 'si x == 1 or (x >= 3 and x <= 4); si no;   a'],
  ['para k desde 9 hasta 1 paso -2', 0, 'mientras', 'k := 9; mientras k >= 1;   k := k - 2'],
  ['k := 2; mientras k < sqrt(10);   k := k + 1', 1, 'para', 'para k desde 2 hasta ceil(sqrt(10)) - 1'],
  ['para k desde 1 hasta 5/2', 0, 'veces', 'repetir max(0, floor(5/2)) veces'],
  ['para k desde 2 hasta 0', 0, 'veces', 'repetir 0 veces'],
  ['mientras a and b', 0, 'repetir', 'repetir; hasta que not (a and b)'],
  ['k := 0.5; mientras k < 3;   k := k + 1', 1, 'para', '⚠ número entero'],
  ['k := 9; mientras k ≥ 0;   k := k - 2 + 1', 1, 'para', '⚠ hace falta la forma'],
  ['k := 0; mientras k < 10;   k := k + 2', 1, 'para', '⚠ si el paso es 1'],
  ['para k desde 1 hasta 3;   mostrar "{2k}"', 0, 'veces', '⚠ se usa dentro'],
  ['para k desde 1 hasta n;   n := 2', 0, 'mientras', '? «n» cambia'],
  ['para k desde 1 hasta 5;   k := 2', 0, 'mientras', '? «k» cambia'],
  ['v[1] := 2', 0, 'mostrar', '? Se quita «v[…] :=»'],
])('%s: block %i to %s', (code, index, kind, expected) => {
  const converted = program(code)
  const answer = convertBlock(converted, converted.cuerpo[index]!.id, kind)
  // Refused or unconfirmed conversions must leave the program as it was.
  expect(printPseudocode(converted.cuerpo).join('; ')).toBe(/^[⚠?]/.test(expected) ? code : expected)
  if (answer.ok) return
  expect(answer.confirm ? '?' : '⚠').toBe(expected[0])
  // Skips the mark and the blank after it.
  expect(answer.msg).toContain(expected.slice(2))
})
