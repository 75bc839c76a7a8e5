/*
 * Checks runs from end to end: short pseudocode programs are parsed, run and compared by the text
 * of their value or error, or by the output, warnings, trace and counts in the result. The tables
 * pair a program with what it has to give, so a new case is usually one more row. The single tests
 * cover limits, angle units, library programs and the records that a run leaves. No state passes
 * from one test to another.
 */
import { expect, test } from 'vitest'
import { findBlock } from '../program/blocks.ts'
import { programFromPseudocode } from '../text/pseudocode.ts'
import { type RunOptions, runProgram, runWithTests } from './run.ts'

/**
 * The two characters «; » become a line break, and further spaces stay as the indentation of the
 * new line: three spaces after the semicolon put a line two spaces in, inside the block above. A
 * quoted text with «; » would be split as well.
 */
const program = (codigo: string, params = '', nombre = 'p') =>
  programFromPseudocode({ nombre, params, codigo: codigo.replaceAll('; ', '\n') })
const run = (codigo: string, options?: RunOptions) => runProgram(program(codigo), options)
/**
 * Value and error share one string, told apart by the «⚠». An empty text still counts as a value,
 * and a run that ends well without one comes out as «⚠ undefined».
 */
const said = (codigo: string, options?: RunOptions) => {
  const { valorTexto, error } = run(codigo, options)
  return valorTexto ?? `⚠ ${error?.msg}`
}

// Some rows are worth tracing before a change. g(1) + g(1, n = 2) gives 9 because a default is
// computed at the call, when a is already 5: 6 + 3. «continuar» inside «repetir» still goes
// through the «hasta que» condition, which ends that loop at n = 1. f(950) adds up 1 to 950,
// 451725, through 951 nested calls, still within the default depth.
test.each([
  ['devolver 0.1 + 0.2 = 0.3 ∧ "Lunes" = "lúnes" ∧ {1, 2} = {2, 1} ∧ [1, 2] ≠ [1, 2, 3]', 'verdadero'],
  ['devolver 1.6e-19 > 0 and 1e-19 ≠ 2e-19 and 10^13 + 1 ≠ 10^13', 'verdadero'],
  ['27^1/3', '9'],
  ['72 km/h → m/s', '20 m/s'],
  ['100 m / 4 s', '25 m/s'],
  ['60 km/h · 1/2 h', '30 km'],
  ['m := 70 kg; v := 20 m/s; 1/2 m v²', '14000 J'],
  ['(6 km)/(1 m) + 1', '6001'],
  ['20 °C → K', '293.15 K'],
  ['m := 2; g := 5; 2mg', '20'],
  ['k := 3; g := 5; 2 kg', '2 kg'],
  ['h := 2; 90 km/h·h', '180 km/h'],
  ['v_0 := 5; x1 := 3; v0 + v₀ + x_1', '13'],
  ['m := 2 kg; g := 9,8 m/s²; h := 3 m; m·g·h', '58.8 J'],
  ['V := 12 V; R := 4 Ω; I := V/R', '3 A'],
  ['N := 20 N; 0,3·N + 1 N', '7 N'],
  ['n := 3; (φ^n − (1 − φ)^n)/√5', '2'],
  ['N := 1; N := 2 N; N := 2 N', '4'],
  ['g := 9,8; 500 g → kg', '0.5 kg'],
  ['[1 m, 2 m]', '[1 m, 2 m]'],
  ['max(sqrt(9 m^2), 200 cm)', '3 m'],
  ['{1, 2} ∪ {2..5} ∩ {4, 5, 6} ∖ {5}', '{1, 2, 4}'],
  ['A := {1, 2}; |A ∪ {7}| + min(A)', '4'],
  ['x := 3; "x = {x}, {{x}}, 5 × 3 C:\\new"', 'x = 3, {x}, 5 × 3 C:\\new'],
  ['v[3] := 5; v', '[0, 0, 5]'],
  ['A[2, 2] := 1; A', '[[0, 0], [0, 1]]'],
  ['v[1] := 1; w := v; v[1] := 2; w[2] := 3; [v[1], w[1], longitud(v)]', '[2, 1, 1]'],
  ['función g(u);   u[1] := 9;   devolver 0; v[1] := 1; g(v); v', '[1]'],
  ['A := [[1, 2], [3, 4]]; [det(A), A[end, 1], sum(A[1:2, 2])]', '[-2, 3, 6]'],
  ['10:-3:1', '[10, 7, 4, 1]'],
  ['S := 0; para i desde 1 hasta 3;   S := S + 2i; S', '12'],
  ['n := 0; repetir 1.000 veces;   n := n + 1; para i desde 1 hasta 1.000;   n := n + 1; n', '2000'],
  ['(1 + i)^2 * i', '-2'],
  ['-7 mod 3', '2'],
  ['x := 4; [round(ln2, 3), sen30° + cos60°, √x + 2³²]', '[0.693, 1, 4294967298]'],
  ['10:2 + 6:4', '6.5'],
  ['6:2(1 + 2)', '9'],
  ['1.345:2,5 + 10 000:20 + 2,5:2', '1039.25'],
  ['1,5:4', '[1.5, 2.5, 3.5]'],
  ['-3:1', '[-3, -2, -1, 0, 1]'],
  ['3 <> 4 AND Verdadero', 'verdadero'],
  ['[7 div 2, -7 div 2, 2 * 7 div 4 + 1, 0.7 div 0.1, (1e15 - 1) div 1e15]', '[3, -4, 4, 7, 0]'],
  ['[0.3 mod 0.1, 0.7 mod 0.1, 0.35 mod 0.1, -0.5 mod 2]', '[0, 0, 0.05, 1.5]'],
  ['[floor(0.3 / 0.1), floor(2000000000001 / 2), sqrt(-4)]', '[3, 1000000000000, 2i]'],
  ['18!', '6402373705728000'],
  ['f(n) := n < 2 ? n : f(n-1) + f(n-2); f(15)', '610'],
  ['x′ := 2; año := 3; x′ año', '6'],
  ['n := 0; para x desde 0 hasta 0.3 paso 0.1;   n := n + 1; n', '4'],
  ['S := 0; para cada k en 1.5..3;   S := S + k; para cada k en 1..0;   S := 99; S', '4'],
  ['n := 0; repetir;   n := n + 1;   si n < 3;     continuar; hasta que n ≥ 1; n', '1'],
  ['según 6;   caso 1, 2;     1;   caso de 5 a 7, ≥ 90;     2;   caso _;     3', '2'],
  ['a := 1; función g(x, n = a);   devolver x + n; a := 5; g(1) + g(1, n = 2)', '9'],
  ['n := 7; [n%2, (n+1) % 3, 15%*200, n + 50%]', '[1, 2, 30, 10.5]'],
  [
    'x := 5; f(n) := n > 2; [x>3 y x<20, x<3 o x>9, no x>3, f(1) o no f(x)]',
    '[verdadero, falso, falso, falso]',
  ],
  ['x := 2; y := 3; 2 x y', '12'],
  [
    'x := 3,5 + 0,5; S := 0; para cada k en 1,5, 2,5, 10 000;   S := S + k; [x, S, max(1,5, 2)]',
    '[4, 10004, 2]',
  ],
  ['x := 4; x > 3,5 ∧ x < 4,5 ∧ 2,5 km > 2,4 km ∧ 1,5 ∈ {1, 1,5}', 'verdadero'],
  ['["É" ∈ {"e"}, {"A", "a"} ∪ {"á"} = {"a"}]', '[verdadero, verdadero]'],
  ['función f(n);   si n = 0;     devolver 0;   S := f(n-1) + n;   devolver S; f(950)', '451725'],
])('%s gives %s', (codigo, expected) => {
  expect(said(codigo)).toBe(expected)
})

// The expected text is only a fragment of the message. The rows run under the default limits, so
// the last one also fixes the default depth of calls. «# nada» fails because it gives no value and
// takes no step.
test.each([
  ['x = 3', '«=» compara'],
  ['1/0', 'dividir entre cero'],
  ['x := 2; mientras 1 = 1;   x := x * x', 'excede la precisión'],
  ['2^70 mod 3', 'no sería exacto'],
  ['1 m + 1 s', 'distinta clase'],
  ['devolver 1 m > 2', 'No sé comparar 1 m con 2'],
  ['floor(2.5, 1)', 'un solo argumento'],
  ['ln(2 m)', 'no trabaja con magnitudes'],
  ['(1 km → m) + 1', 'va al final'],
  ['v := [1]; v[2]', 'Índice 2 fuera de rango (1…1)'],
  ['v[1.5] := 1', '«1.5» no sirve'],
  ['A[10000, 10000] := 1', 'demasiado grande'],
  ['{1..10^8}', 'demasiado grande'],
  ['t := "ab"; repetir 25 veces;   t := "{t}{t}"', 'demasiado largo'],
  ['import(1)', 'no está disponible'],
  ['constructor', 'no está definida'],
  ['sqrt(x = 4)', 'argumento con nombre'],
  ['sin := 2', 'nombre reservado'],
  ['n := 3; n2 + 1', '«n2» no está definida'],
  ['i := i + 1', '«i» todavía no tiene valor'],
  ['mostrar Hola', 'entre comillas: "Hola"'],
  ['mostrar Hola, Ana', 'entre comillas, "Hola, Ana"'],
  ['x := 1; y := 2; si x>3 y x<20;   1', 'escribe ∧'],
  ['x := 1 kg; y := 2; si x > 3 kg y x < 9 kg;   1', 'escribe ∧'],
  ['x := 9; x - 15% x', '«%» es «por ciento»'],
  ['a := 2; (6 + 2)/2a', 'escribe /(2a)'],
  ['total := 2; toatl', '¿Querías escribir «total»?'],
  ['randomint(1, 6)', '¿Querías escribir «randomInt»?'],
  ['x := 1; x <- 5', 'para guardar un valor en una variable escribe «:=»'],
  ['romper', 'dentro de un ciclo'],
  ['# nada', 'sin dar ningún valor'],
  ['función g(x);   mostrar x; 1 + g(2)', '«g» no devuelve ningún valor'],
  ['devuelve entero; mostrar 1', 'de tipo entero, y termina sin dar ninguno'],
  ['repetir 2.5 veces;   1', 'número entero'],
  ['para t desde 0 s hasta 2 s;   t', 'hay que decir el paso'],
  ['según 1;   caso > 2,5;     1', '¿2.5, o 2 y 5?'],
  ['según 1;   caso 9..1;     1', '(1..9)'],
  ['t := 2; 1/2*g*t^2', '«g» no está definida'],
  ['φ(12)', '¿La función φ de Teoría de números, o un producto?'],
  ['n := 12; φ(n)', 'o escribe n·φ'],
  ['V := 220; V·cos φ', 'La variable «φ» no está definida'],
  ['T := 2; T + ΔT', 'La variable «ΔT» no está definida'],
  ['R := 8,3 J/mol·K', '¿J/(mol·K) o (J/mol)·K?'],
  ['devuelve entero; 2.5', 'de tipo entero, y da 2.5'],
  ['función g(x, n = 2);   x; g(1, 3, n = 4)', 'recibió dos valores'],
  ['función g(x, n = 2);   x; g(1, 2, 3)', '«g» recibe como mucho 2 argumentos y le diste 3.'],
  ['función g(x, y = 2, z);   x; 1', 'van al final'],
  ['f(n) := f(n + 1); f(1)', 'Demasiadas llamadas encadenadas (más de 1000)'],
])('%s is refused: %s', (codigo, expected) => {
  // The sign is checked first to make sure that the run failed: a value could contain the same
  // words.
  expect(said(codigo)).toMatch(/^⚠/)
  expect(said(codigo)).toContain(expected)
})

// «mostrar» doesn't set the program's value; the lines that compute something do, so 3 + 4 leaves
// 7 and the assignment of "Ana" leaves Ana. A condition that isn't met gives neither output nor
// value, yet its step was counted, which is enough to end well.
test.each([
  ['mostrar "hola"', 'hola', undefined],
  ['función g(x);   mostrar x; para k desde 1 hasta 2;   g(k)', 'x = 1 x = 2', undefined],
  ['n := "Ana"; mostrar n', 'Ana', 'Ana'],
  ['si 1 > 2;   mostrar 1', '', undefined],
  ['mostrar 1; 3 + 4', '1', '7'],
])('%s shows %j and ends well, with the value %s', (codigo, output, valorTexto) => {
  const result = run(codigo)
  expect(result).toMatchObject({ ok: true, error: null })
  expect([result.salida.map(({ texto }) => texto).join(' '), result.valorTexto]).toEqual([output, valorTexto])
})

test('one-line functions and slow steps count against the limits', () => {
  expect(said('f(n) := n < 2 ? n : f(n-1) + f(n-2); f(45)', { limits: { pasos: 20_000 } })).toContain(
    'más de 20.000 pasos',
  )
  const slow = run('mientras 1 = 1;   A := inv(identity(50))', { limits: { ms: 20 } })
  expect(slow.error?.msg).toContain('tardó más de 0,02 s')
  // A round takes at least two steps, one for the loop and one for its line, so this allows at
  // most 127 rounds. It guards against reading the clock only now and then, with slow matrix
  // inversions in between.
  expect(slow.pasos).toBeLessThan(256)
})

test.each([
  ['m := 2 kg; h := 20 m + 1', '«m» es tu variable'],
  ['m := 2 kg; h := 20 m', '«m» es la unidad'],
  ['m := 2 kg; si 5 kg > 3 m y m > 3 kg;   1', '«m» es la unidad'],
  ['l := 3 m; P := 4 l', '«l» es la unidad'],
  ['m := 2 kg; g := 9,8 m/s²', undefined],
  ['V := 12 V; R := 4 Ω; I := V/R', undefined],
  ['m := 2; # 5 km → m; h := 20 m', undefined],
  ['t := 2; v := e/t', '«e» es el número'],
  ['C := 1000; n := 2; C(1 + i)^n', '«i» es la unidad imaginaria'],
  ['t := 2; i := 0,05; "i/t" = "e/t" ∧ e^(-i·t) < 1', undefined],
])('%s tells what a letter is that could be something else: %s', (codigo, told) => {
  // An array has to match in length too: one entry means exactly one warning, and an empty list
  // means none.
  expect(run(codigo).avisos).toMatchObject(told ? [{ msg: expect.stringContaining(told) }] : [])
})

// Beside the decimal comma of 2,5, the point of 1.345 separates thousands. The rows place the
// number in an assignment, a comparison, a condition and a text with braces.
test.each([
  'S := 1.345*2,5',
  'S := 1.345 > 2,5 y 3 > 2',
  'si no (1.345 > 2,5);   1',
  'devolver "{1.345*2,5 kg}"',
])('%s tells how its 1.345 is read', (codigo) => {
  expect(run(codigo).avisos).toMatchObject([{ msg: expect.stringContaining('como 1345') }])
})

test('trigonometry follows the angle unit, and the degree sign does not', () => {
  expect(said('[sin(30), asin(1), cos(60°)]', { angle: 'deg' })).toBe('[0.5, 90, 0.5]')
  expect(said('sin(30°)')).toBe('0.5')
})

test('other programs are called by name, answer for their errors and share the limits', () => {
  const library = {
    area: program('devolver b h / 2', 'b, h = 1', 'area'),
    roto: program('devolver 1/x', 'x', 'roto'),
    eterno: program('mientras x > 0;   x := x + 1', 'x', 'eterno'),
    azar: program('random()', '', 'azar'),
  }
  // area takes b = 2 and the named h = 3 in place of its default, so 2 · 3 / 2 = 3. azar has no
  // parameters and is read like a variable; its value is computed once in a run and kept, so the
  // difference is exactly 0.
  expect(said('area(2, h = 3) + azar - azar', { library })).toBe('3')
  const caller = program('1; roto(0)')
  // On leaving roto, the error gets that name in front and loses its block, which belongs to
  // another program. The caller's runner then fills in the block that made the call, here the
  // second line.
  expect(runProgram(caller, { library }).error).toEqual({
    msg: expect.stringMatching(/^«roto»: No se puede dividir/),
    bloque: caller.cuerpo[1]!.id,
  })
  expect(said('eterno(1)', { library, limits: { pasos: 500 } })).toMatch(
    /^⚠ El programa dio más de 500 pasos/,
  )
})

test('a run leaves its trace, tables and counts, also when it fails', () => {
  const nested = program(
    'S := 0 km; para a desde 1 hasta 3;   para b desde 1 hasta 4;     S := S + 500 m; si S < 0;   1; si no, si z;   2',
  )
  const result = runProgram(nested, { limits: { traza: 5 } })
  const [outer, inner] = Object.keys(result.vueltas) as [string, string]
  // A loop counts a visit on entry and one more per round, hence 4 visits for 3 rounds. The 12
  // rounds of the inner loop are those of its three runs together.
  expect([result.vueltas[outer], result.vueltas[inner], result.visitas[outer]]).toEqual([3, 12, 4])
  expect(result.traza).toMatchObject({
    columnas: ['a', 'b', 'S'],
    cortada: true,
    filas: { length: 5, 1: { valores: { a: '1', b: '1', S: '0.5 km' } } },
  })
  expect(result.ciclos![outer]).toMatchObject({
    unidades: { S: 'km' },
    filas: { 2: { nums: { a: 3, S: 6 } } },
  })
  expect(findBlock(nested, result.error!.bloque!)?.node).toMatchObject({ txt: 'z' })
  // Cells keep the value of their moment: the first row still says [1] after v has grown. A
  // decision adds a row too, named by its label.
  expect(
    run('v[1] := 1; v[2] := 2; si v[1] > 1;   1').traza!.filas.map((row) => [row.nombre, row.valores.v]),
  ).toEqual([
    ['v', '[1]'],
    ['v', '[1, 2]'],
    ['si: nada se cumplió', '[1, 2]'],
  ])
})

test('the trace of a recursion tells its calls apart', () => {
  // A call above the base case leaves two rows, one for the «si» that isn't met and one for k; n =
  // 1 leaves just the «si». «devolver» adds none, so fac(3) gives 2 + 2 + 1 = 5. k is absent at
  // the start of a call because its variables are its own.
  const factorial = program('si n ≤ 1;   devolver 1; k := n - 1; devolver n*fac(k)', 'n', 'fac')
  const { columnas, filas } = runProgram(factorial, { args: [3] }).traza!
  expect([columnas, ...filas.map(({ valores }) => valores)]).toEqual([
    ['n', 'k'],
    { n: '3' },
    { n: '3', k: '2' },
    { n: '2' },
    { n: '2', k: '1' },
    { n: '1' },
  ])
})

// Test values are texts by parameter name. An omitted one falls back on its default or, having
// none, is reported as missing, but x can't be left out when *y gets values. In the last row the
// comma in y decides how the point in x is read.
test.each([
  ['x = 1, y = 2', { y: '5' }, { shown: { text: '1 5' } }],
  ['x, y', { y: '5' }, { missing: 'x' }],
  ['*x, **y', { x: '1, 2', y: 'a = 3' }, { shown: { text: '1, 2 a = 3' } }],
  ['x = 1, *y', { y: '1' }, { argError: expect.stringContaining('los parámetros de delante') }],
  ['x, y', { x: '1,5', y: '1' }, { shown: { text: '1.5 1' } }],
  [
    'x, y',
    { x: '1.345', y: '2,5' },
    { shown: { text: '1345 2.5' }, res: { avisos: [{ msg: expect.stringContaining('como 1345') }] } },
  ],
])('test values for (%s): %o', (params, prueba, expected) => {
  expect(runWithTests(program('"{x} {y}"', params), prueba as Record<string, string>)).toMatchObject(expected)
})
