/*
 * Runs typed lines through `planLine` against one small library and checks each kind of outcome: a
 * value, an error sentence, a matrix to store, a request to the algebra engine, and the notes on
 * how numbers were read. The tables share the library, which is filled once at the top, so a test
 * that changed it would affect those after it.
 */
import { expect, test } from 'vitest'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import { hilbert, matrix } from '../algebra/samples.ts'
import { librarySchema, storeMatrix } from '../library/library.ts'
import { planLine } from './plan.ts'

/**
 * A, B and C are used below without being stored here, so they come from these defaults; changing
 * the defaults changes the expected results.
 */
const library = librarySchema.defaults()
storeMatrix(library, 'P', matrix('1 1; 0 1'))
storeMatrix(library, 'D', matrix('2 0; 0 3'))
// K serves the refusals: K⊗K would have 100×100 cells against a limit of 400, and its 1000th power
// has entries that are too long.
storeMatrix(library, 'K', hilbert(10))
// Written straight into the library as cell texts, since the letter a makes W symbolic. The cell
// 2,5 is read with a decimal comma, hence 5/2 in the text below.
library.W = { cells: [['a', '2,5']] }
const W = 'Matrix([[a,5/2]])'

// Many rows pin down precedence. 2^3^2 + 2^-1 groups powers from the right, 512 + 1/2 = 1025/2,
// and 1/2D is (1/2)·D, not 1/(2D).
test.each([
  ['A*B', '[[8],[-19],[-33]]'],
  ['PDP^-1', '[[2,1],[0,3]]'],
  ['PDP^(-1)', '[[2,1],[0,3]]'],
  ['DP^T', '[[2,0],[3,3]]'],
  ['P^-1^T', '[[1,0],[-1,1]]'],
  ["P^2' + P^T^-1", '[[2,0],[1,2]]'],
  ['PᵗP', '[[1,1],[1,2]]'],
  ["P^T(D+P) - P'D", '[[1,1],[1,2]]'],
  ['Pinv(D) − P/D', '[[0,0],[0,0]]'],
  ['-P^2 + 2P⁻¹', '[[1,-4],[0,1]]'],
  ['2,5D - 5identidad(2)', '[[0,0],[0,5/2]]'],
  ['10 000P – 1.234,5P', '[[17531/2,17531/2],[0,17531/2]]'],
  ['[1,5, 2; 3, 4,5]', '[[3/2,2],[3,9/2]]'],
  ['norm([1,5; 2])^2', '25/4'],
  ['[1,5; 2]', '[[3/2],[2]]'],
  ['[1,2;3,4] − P⁻²', '[[0,4],[3,3]]'],
  ['[1,2] ∘ [[3,4]] ⊗ [1;2]', '[[3,8],[6,16]]'],
  ['DET(C) + tr(C) + rg(B)', '18'],
  ['2^3^2 + 2^-1', '1025/2'],
  ['norm([3,4])', '5'],
  ['norm([1,-7,2], inf)', '7'],
  ['norm([1,2,2], 3)', '2.57128159066'],
  ['norm(C,1) + 10norm(C,∞)', '56'],
  ['P^1000', '[[1,1000],[0,1]]'],
  ['√(9/4)D + traza(C)*P', '[[10,7],[0,23/2]]'],
  ['sen(30°) + cos 60°', '1'],
  ['cos(90°)*D', '[[0,0],[0,0]]'],
  ['50%*D^(7 mod 3) + 3!P', '[[7,6],[0,15/2]]'],
  ['|C||D| - 2|P| + |-3|', '61'],
  ['||[3,4]||', '5'],
  ['log3(9)D + log₂(8)D + log(8; 2)D', '[[16,0],[0,24]]'],
  ['1/2D + D/2 + det D*P + PDPD - PDPD', '[[8,6],[0,9]]'],
  ['log(100)D', '[[4,0],[0,6]]'],
  ['det(C - 5I)', '0'],
  ['inversa(D) − √(det(D) - 2)I^2', '[[-3/2,0],[0,-5/3]]'],
])('%s is %s', (line, text) => {
  const plan = planLine(line, library)
  // A plan that holds a request gives false here, which matches none of the expected texts, so the
  // row fails.
  const value = 'value' in plan && plan.value
  expect(value instanceof FieldMatrix ? value.toText() : String(value)).toBe(text)
})

test.each([
  ['B*A', 'el número de columnas de la primera (1)'],
  ['A + 1', 'k·identidad(n)'],
  ['A^0.5', 'debe ser entero'],
  ['A^1001', 'entre −1000 y 1000'],
  ['K^1000', 'demasiado largos'],
  ['9^9^9', 'demasiado largos'],
  ['K⊗K', '400 celdas'],
  ['identidad(1e9)', '400 celdas'],
  ['(-8)^(1/3)', 'no es un número real finito'],
  ['norm(A,3)', '1, 2 o inf'],
  ['norm(B,0.5)', 'p ≥ 1'],
  ['norm()', 'norm recibe de 1 a 2 argumentos.'],
  ['rango A', '«rango» es una función'],
  ['foo(A)', 'La función «foo» no existe'],
  ['(A', 'Falta cerrar un paréntesis'],
  ['A $', '«$»'],
  ['ab', 'La matriz «a» no existe (su nombre es una sola mayúscula'],
  ['I + A + C', 'identidad(n)'],
  ['sen(A)', 'debe ser un número, no una matriz'],
  ['√(-4)A', 'no es un número real'],
  ['C = A*B', 'escribe :='],
  ['AX = B', 'escribe A^-1*B'],
  ['X*A = B', 'escribe B*A^-1'],
  ['AX + B = C', 'Despeja la incógnita'],
  ['det(A) → D', 'Solo se pueden guardar matrices'],
  ['W*Z', 'La matriz «Z» no existe'],
  ['RG(A)', 'La matriz «R» no existe'],
  ['[1 2; 3 4]', 'Separa las entradas con comas'],
  ['[1 -2; 3 -4]', 'Separa las entradas con comas'],
  ['1.2.3A', 'más de un punto decimal'],
  ['1 1/2 A', 'dos números separados'],
  ['tr(W)', 'Con matrices simbólicas'],
])('%s is refused', (line, message) => {
  // A string given to `toThrow` need only be part of the message, so the table keeps just the
  // telling words.
  expect(() => planLine(line, library)).toThrow(message)
})

test('assignments, and the size that the library takes', () => {
  for (const line of ['X := 2D', '2D → X', '2D->X']) {
    // The plan only describes what to store, so X is still absent from the library on each turn of
    // the loop.
    expect(planLine(line, library)).toMatchObject({ store: { letter: 'X', matrix: matrix('4 0; 0 6') } })
  }
  expect(() => storeMatrix(library, 'X', hilbert(4).kron(hilbert(4)))).toThrow('hasta 10×10')
})

// A single function of one symbolic matrix becomes a named matrix operation; anything else is
// written out as an expression, with brackets that fix the order.
test.each([
  ['|W|', { op: 'matrix', sub: 'det', expr: '[[a,5/2]]' }],
  ['rango(W)', { op: 'matrix', sub: 'rank', expr: '[[a,5/2]]' }],
  ['W^H + W^T', { op: 'evaluate', expr: `(transpose(conj(${W}))+transpose(${W}))` }],
  ['2W^2 - WP', { op: 'evaluate', expr: `(((2)*(${W}^(2)))-(${W}*Matrix([[1,1],[0,1]])))` }],
])('%s goes to the algebra engine', (line, request) => {
  expect(planLine(line, library)).toMatchObject({ request })
})

test('the entries of a matrix tell how its numbers were read', () => {
  const { notes } = planLine('X := [1.250, 2,5; 3, 4]', library)
  // Exactly one note is expected: 1.250 could be a decimal or a thousand, while 2,5 in the same
  // row raises no doubt.
  expect(notes).toEqual([expect.stringContaining('«1.250» se lee como 1250')])
})
