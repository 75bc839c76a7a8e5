/*
 * Runs raw cell texts through the workbook evaluator and compares what the cells then show. Most
 * groups are tables of formula, expected text and neighbouring columns, which `shows` turns into
 * one test per row: the columns are laid out from A1, the formula goes into Z1, and the text of Z1
 * is compared. Where text would hide the point, such as circle flags, remarks or the units of a
 * column, tests call `evaluateWorkbook` themselves and look into its results. Rows share no state,
 * as each evaluation starts from fresh cells and a fresh formula cache.
 */
import { describe, expect, test } from 'vitest'
import { addressOf } from '../language/address.ts'
import { formatCellValue } from '../values/format.ts'
import { isSheetError } from '../values/value.ts'
import { numericColumns } from './columns.ts'
import { evaluateWorkbook } from './evaluate.ts'
import { formulaRemarks } from './remarks.ts'
import type { Cells } from './workbook.ts'

/** Columns from A on, written "1|2|3 // 4||6". */
function cellsOf(columns: string): Cells {
  // The separator includes its blanks, so a slash inside a unit or a fraction does not start a new
  // column. An empty piece keeps its row: "4||6" fills A1 and A3, and the evaluator skips the
  // empty A2.
  const entries = columns
    .split(' // ')
    .flatMap((column, c) => column.split('|').map((raw, r) => [addressOf(c, r), raw]))
  return Object.fromEntries(entries)
}

/**
 * The address must hold a non-empty text, since empty cells are absent from the results and the
 * lookup would then fail.
 */
function shown(cells: Cells, address: string) {
  // The second sheet gives references to a quoted name something to find. It also makes this a
  // book of two sheets, in which the message of a circle names each cell with its sheet.
  const other = { name: "It's", cells: { A1: '7' } }
  const value = evaluateWorkbook([{ name: 'Hoja1', cells }, other])[0]!.get(address)!.value
  // An error shows its code and its message, so a row can check either or both. Seven digits apply
  // to numbers only: what a formula joined with & is already text, and so 4.74472749489669 appears
  // in full.
  return isSheetError(value) ? `${value.error} ${value.msg}` : formatCellValue(value, { sig: 7 })
}

/** What a text shows beside some columns. Of an error, the beginning is enough. */
function shows(rows: [raw: string, expected: string, columns?: string][]) {
  test.each(rows.map(([raw, expected, columns = '']) => ({ raw, expected, columns })))(
    '$raw $columns',
    ({ raw, expected, columns }) => {
      // Z1 lies beyond the columns that rows fill, so A:A or A1:Y99999999 can be summed without
      // the formula reading itself.
      const text = shown({ ...cellsOf(columns), Z1: raw }, 'Z1')
      // Errors match by their beginning, so '#N/A' accepts whatever message follows. An expected
      // empty text has no first character and is compared whole.
      expect(expected[0] === '#' ? text.slice(0, expected.length) : text).toBe(expected)
    },
  )
}

// In doubles 4.35*100 falls just short of 435, and 0.1+0.2-0.3 leaves about 5.6e-17. Both must be
// cleaned, yet 1e-20 and the difference of two neighbours near 2^53 must survive, so a fixed
// threshold for zero would fail here.
describe('rounding in binary does not show', () =>
  shows([
    ['=0.1+0.2-0.3', '0'],
    ['=0.1+0.2=0.3', 'VERDADERO'],
    ['=(2^53-1)-(2^53-2)', '1'],
    ['=ENTERO(4.35*100)', '435'],
    ['=RESIDUO(0.3;0.1)', '0'],
    ['=COS(A1)', '0', '90°'],
    ['=TAN(A1)', '#NUM!', '90°'],
    ['=SENO(1e-20)', '1e-20'],
  ]))

// A comma may be a decimal sign or part arguments, and these rows fix which reading wins.
// SUMA(0,4*A1+0,6*B1) with 7 and 5 is 2.8+3 = 5.8, while SUMA(1,2,3) adds three numbers. Where
// both readings make sense, as in PROMEDIO(7,5), the answer is an error that offers both spellings
// instead of a silent guess. A percent is a plain hundredth: 200+15% is 200.15, not 230.
describe('as students write', () =>
  shows([
    ['=-LOG(A1)', '2.000 ± 0.043', '0,010 ± 0,001 mol/L'],
    ['=(2,5)*3 + 0,5', '8'],
    ['=SUMA(A1*0,4+B1*0,6)', '5.8', '7 // 5'],
    ['=MAX(A1-5,0)&" "&MIN(A1+1,10)', '2 8', '7'],
    ['=SUMA(0,4*A1+0,6*B1)', '5.8', '7 // 5'],
    ['=PROMEDIO(7,5)', '#ERROR! ¿7.5, o 7 y 5? Escribe PROMEDIO(7.5) o PROMEDIO(7; 5).'],
    ['=2*MAX(A1,7,5)', '#ERROR! ¿7.5, o 7 y 5? Escribe MAX(A1; 7.5) o MAX(A1; 7; 5).', '3'],
    ['=SUMA(7,5,8,25)', '#ERROR! ¿8.25, o 8 y 25? Escribe SUMA(7.5; 8.25) o SUMA(7; 5; 8; 25).'],
    ['=SUMA(1,2,3)&" "&POTENCIA(2,3)', '6 8'],
    ['=SI(A1>=5,1,0)', '0', '3'],
    ['=SI.ERROR(A1/0,5)', '5', '3'],
    ['=POTENCIA(A1*0,5)', '#N/A', '3'],
    ['=SI(MAX(A1,B1)>5,10,20)', '10', '3 // 7'], // the comma of MAX tells nothing of the others
    ['=REDONDEAR(0,8*1,21,2)', '#ERROR! ¿21.2, o 21 y 2?'],
    ['=REDONDEAR(1,21*25,2)', '#ERROR! ¿25.2, o 25 y 2?'],
    ['=REDONDEAR(0,4*7,5+0,6*8,5)', '#ERROR! ¿8.5, o 8 y 5? Escribe REDONDEAR(0.4*7.5+0.6*8.5) o'],
    ['=REDONDEAR(A1/3,2)*1,21', '#ERROR! ¿3.2, o 3 y 2?', '7'],
    ['=REDONDEAR(A1*0,5+A2*0,5)', '5', '3|7'],
    ['=SUMA(REDONDEAR(1,5*2,5);A1)', '7', '3'],
    ['=4,74+LOG(A1/2,5)', '5.74', '25'],
    ['=REDONDEAR(SUMA(A1,A2)/3,2)', '3.33', '3|7'],
    ['=SI(A1>=2,5,"sí","no")', 'sí', '3'],
    ['=SUMA(1,2,3, 4)', '10'],
    ['=⌊-2,5⌋+|-1|', '−2'],
    ['=⌈2,1⌉', '#ERROR! «⌈» no tiene sentido'],
    ['=REDONDEAR(A1*1.21,2)&" "&SUMA(1,5, 2,5)&" "&SUMA(1,05)', '3.63 4 1.05', '3'],
    ['=SUMA(7,5;1,25e1;2)', '22'],
    ['=SI(A1>2,5;PROMEDIO(7,5);0)', '7.5', '3'],
    ['=SUMA(1,5,2;3)', '#ERROR! Separa los argumentos con «;»'],
    ['=√9 × 2² ÷ 3 − 1', '3'],
    ['=2³²&" "&6,022·10²³&" "&10⁻³&" "&2⁴', '4294967296 6.022e+23 0.001 16'],
    ['=A1²%&" "&(1+0,05)³&" "&SI(1,5<A1<2,5;1;2)', '0.09 1.157625 2', '3'],
    ['=A1+15%&" "&2(A1+1)', '200.15 402', '200'],
    ['=SENO(30°)+2*COS(A1°)', '1.5', '60'],
    ['=SI(A1≥3;“sí”;“a–b”)', 'sí', '3'],
    [
      '=TEXTO(2.98;"0,00")&" "&TEXTO(2.98;"0.0")&" "&TEXTO(1234.5678;"#.##0,00")&" "&TEXTO(1234.2;"#,##0")',
      '2,98 3.0 1.234,57 1,234',
    ],
    ['=RAIZ(2,25)', '1.5'],
    ['=1.250,50*2', '2501'],
    ['=REDONDEAR(2.345,2)', '2.35'],
    ['=SUMA(1.250,50;2)', '1252.5'],
  ]))

// Here the number and kind of arguments that a function takes decide. REDONDEAR(A1/3,2) has a
// place for the digits, so 7/3 gives 2.33. SI(A1>4,5,1,2) would have four arguments, one too many,
// so 4,5 becomes 4.5, and 4.2 is not above it: the result is 2. If two commas could equally be the
// decimal one, as in SI(A1>5,1,2,0), the question comes back.
describe('commas part the arguments of functions with places of their own', () =>
  shows([
    ['=REDONDEAR(A1/3,2)&" "&ROUND(A1/3,1)', '2.33 2.3', '7'],
    ['=SI(Y(A1>=5,A1<9),1,0)&IF(AND(A1>=5,A1<9),1,0)', '11', '7'],
    ['=SI(A1>=9,3,SI(A1>=7,2,0))', '2', '7'],
    ['=SI(A1>B1,A1-5,0)', '2', '7 // 5'],
    ['=SUMA(REDONDEAR(A1/3,2),3)', '5.33', '7'],
    ['=BUSCARV(2,A1:B3,2,0)&INDICE(A1:B3,3,1)&COMBINAT(5,2)', 'b310', '1|2|3 // a|b|c'],
    ['=SI(A1>5, REDONDEAR(A1/3,2), 0)', '2.33', '7'],
    ['=SI(A1>5;POTENCIA(2,3);SI(A1>3,1,0))', '8', '7'],
    ['=1,21*SI(A1>5,1,0)', '1.21', '7'],
    // Where that is one too many, or a text or a range is wanted, a comma is decimal.
    ['=SI(A1>4,5,1,2)', '2', '4.2'],
    ['=SI(A1>4,5;1;2)', '2', '4.2'],
    ['=SI(A1>=5,A1*0,1,0)', '0.7', '7'],
    ['=REDONDEAR(A1*1,21,2)', '8.47', '7'],
    ['=POTENCIA(1,5,2)', '2.25'],
    ['=BUSCARV(2,5,A1:B3,2)', 'b', '1|2|3 // a|b|c'],
    ['=CONTAR.SI(A:A,4,5)&SUMAR.SI(A:A,4,5)', '14.5', '4|4.5|5'],
    ['=MEDIDA(10,0,2,"cm")', '10.00 ± 0.20 cm'],
    ['=SI(A1>4,5, "apto")', 'FALSO', '4.2'], // the blank tells
    ['=SI(A1>5,1,2,0)', '#ERROR! ¿1.2, o 1 y 2? Escribe SI(A1>5; 1.2; 0) o SI(A1>5.1; 2; 0).', '7'],
    // A number alone would do, too.
    [
      '=REDONDEAR(A1/3,5)&" "&REDONDEAR(A1*B1/7,6)&" "&REDONDEAR(7,5)',
      '2.33333 0.714286 7',
      '7 // 0.7142857',
    ],
    ['=TRUNCAR(A1/3,2)&" "&TRUNCAR(-A1/3)&" "&TRUNCAR(4.35*100;-1)', '2.66 -2 430', '8'],
    ['=LOG(8,2)', '#ERROR! ¿8.2, o 8 y 2?'],
    ['=COCIENTE(7,2)', '#NOMBRE? No conozco la función «COCIENTE»'],
    ['=SI(A1>5, LOG(8,2), 0)', '#ERROR! ¿8.2, o 8 y 2?', '7'],
    ['=REDONDEAR(LOG(2,5);3)&" "&REDONDEAR(A1/3,2)', '0.398 2.33', '7'],
    ['=REDONDEAR(A1*1,21)&" "&REDONDEAR(A1*0,4+B1*0,6,1)', '8 5.8', '7 // 5'],
    [
      '=-LOG(1,8*10^-5)&" "&-LOG(4,7*10^-5)&" "&-LOG(0,25)',
      '4.74472749489669 4.32790214206428 0.602059991327962',
    ],
    ['=REDONDEAR(9,8*A1)', '69', '7'],
    ['=REDONDEAR(3,14*A1^2)&" "&REDONDEAR(A1*1,21,1+1)', '154 8.47', '7'],
    ['=SI(A1>5;REDONDEAR(A1*2,5);0)&" "&SUMA(TRUNCAR(A1*2,5+A1);1)', '18 25', '7'],
    ['=CONTAR.SI(A:A,4,5)', '1', '3|4.5'],
  ]))

// After the formula come the results of the first and the second suggestion, with A1 holding 7.
// For SUMA(1,5) they are SUMA(1.5) = 1.5 and SUMA(1; 5) = 6.
test.each([
  ['=SUMA(1,5)', '1.5', '6'],
  ['=REDONDEAR(2,75)', '3', '2'],
  ['=LOG(1,5)', '0.1760913', '0'],
  ['=SI(A1>4,5,2,5)', '5', '2'],
  ['=SI(A1>5,4,5,5)', '4', '4.5'],
  ['=SI(A1>9,8,1,5)', '1.5', '5'],
  ['=MIN(A1+1,5,10)', '8.5', '5'],
  ['=REDONDEAR(A1/3,3-1)', '1', '2.33'],
  ['=TRUNCAR(A1/3,5 mod 3)', '2', '2.33'],
  ['=TRUNCAR(8,2*3)', '24', '8'],
  ['=LOG(8; 2)+LOG(8,1+1)', '3.959041', '6'],
  ['=SI(A1>5;REDONDEAR(A1/3,2);0)', '2', '2.33'],
  ['=REDONDEAR(A1/3,2)*1,21', '2.42', '2.8193'],
  ['=REDONDEAR(SUMA(A1,7,5)/3,2)', '4.83', '6.33'],
  ['=REDONDEAR(A1/3,2)+SUMA(1,5)', '3.83', '8.33'],
  ['=PROMEDIO(7,5)*POTENCIA(2,3)', '60', '48'],
  ['=SUMA(SUMA(1,2,3),1,5)', '7.5', '12'],
  ['=MAX(SI(A1>=9,3,SI(A1>=7,2,0)),1,5)', '2', '5'],
])('each line that the question about %s recommends is computed', (raw, ...expected) => {
  // The two captures are the suggested spellings. A formula that raises no question matches
  // nothing, and the test fails at the next step.
  const question = /Escribe (.+) o (.+)\.$/.exec(shown({ A1: '7', B1: raw }, 'B1'))!
  const followed = question.slice(1).map((advice) => {
    // Turns a suggestion back into what was typed: "SUMA(1; 5)" and "SUMA(1.5)" both become a
    // pattern for "SUMA(1,5)". Only brackets, * and + are escaped, and each point turns into a
    // comma, so the quoted part of a new row must do without other pattern signs and without
    // points.
    const asked = advice.replace(/[()*+]/g, '\\$&').replace(/; |\./g, ',')
    // Only the quoted call is replaced and the rest of the formula stays. Were the call not found,
    // the text would remain unchanged and show the question again instead of the expected number.
    return raw.replace(new RegExp(asked), advice)
  })
  expect(followed.map((text) => shown({ A1: '7', B1: text }, 'B1'))).toEqual(expected)
})

// A comma that was settled without asking is still told to the reader, with the reading chosen.
// The nested SI of the first row gets no remark.
test.each([
  ['=SI(A1>=9,3,SI(A1>=7,2,0))', []],
  ['=SI(A1>4,5,1,2)', ['«4,5» se lee como 4.5']],
  ['=SI(A1>4,5,"apto")', ['«4,5» se lee como 2 números']],
  ['=SUMA(1,2,3)', ['«1,2,3» se lee como 3 números']],
  ['=REDONDEAR(A1/3,2)', ['«3,2» se lee como 2 números']],
  ['=2*R*PI()*e+R', ['«R»: constante universal de los gases']],
])('beside %s stands %j', (raw, expected) => {
  // The remarks take the sheet together with its computed values, so it is evaluated first.
  const sheet = { name: 'Hoja1', cells: { A1: '7', B1: raw } }
  const remarks = formulaRemarks({ ...sheet, values: evaluateWorkbook([sheet])[0]! }, 'B1')
  expect(remarks.map(({ text }) => text)).toEqual(expected)
})

// Apart from the last three rows, these are typed texts and no formulas; even a lone "=" stays
// text. An uncertainty shows two significant digits and its value is rounded to the same place:
// 1234 ± 567 becomes 1230 ± 570. The sum proves that each spelling is read as a number:
// 1234.5+1000+1000−0.5+0.75+0.5−1 = 3234.25.
describe('typed values', () =>
  shows([
    ['3,5', '3.5'],
    ['12,5%', '0.125'],
    ["'007", '007'],
    ['=', '='],
    ['true', 'VERDADERO'],
    // However few digits are asked for, money keeps its cents.
    ['-12345678,45', '−12345678.45'],
    ['1234567,891', '1234567.89'],
    ['999999999999999', '999999999999999'],
    ['1234567890123456', '1.23457e15'],
    ['0,00000123456789', '0.000001234568'],
    ['9,81 ± 0,02 m/s^2', '9.810 ± 0.020 m/s²'],
    ['-0.5 +- 0.012', '−0.500 ± 0.012'],
    ['1234 ± 567', '1230 ± 570'],
    ['6.626e-34 ± 2e-37 J*s', '(6.6260 ± 0.0020)e-34 J·s'],
    ['(2,50 ± 0,12)e-120 1/s', '(2.50 ± 0.12)e-120 1/s'],
    ['=SUMA(A:A)', '3234.25', '1.234,50|1 000|1.000,00|−0,5|3/4|50 %|-1'],
    ['=A1+A2', '#VALOR! «1 0» no es un número.', '1 0|1'],
    ['=UNIDAD(A1)', '', '1 h 30 min'],
  ]))

// Powers group from the right, 2^(3^2) = 512, and bind tighter than a leading minus; divisions and
// subtractions run from the left. The sign ± binds more loosely than +, so 1 ± 0.1 + 0.2 has the
// uncertainty 0.3. An empty cell equals both 0 and "".
describe('the language', () =>
  shows([
    ['=2+3*4^2', '50'],
    ['=-2^2', '−4'],
    ['=2^3^2', '512'],
    ['=50%^2 + 2^-1', '0.75'],
    ['=8/4/2-1-1&"a""b"', '-1a"b'],
    ['=1 ± 0.1 + 0.2', '1.00 ± 0.30'],
    ["='it''s'!A1*sum(a3:A1)", '42', '1|2|3'],
    ['=g', '9.80665'],
    ['=N_A', '6.02214e23'],
    ['=Y("abc"="ABC";1<>"1";A1=0;A1="";"a"<"b")', 'VERDADERO'],
    ['=SI(A1>=5;"apto";"no apto")', '#VALOR! «NP» no es un número.', 'NP'],
    ['=SI(A1>=5;"apto";"no apto")', 'apto', "'7,5"],
    ['=A1', ''],
    ['=A1:A1', '5', '5'],
    ['=A1:A3', '#VALOR! Un rango no cabe'],
    ['=constructor', '#NOMBRE? No conozco «constructor»'],
    ['=A1(2)', '#NOMBRE? No conozco la función «A1»'],
    ['=Hoja9!A1', '#REF! No hay ninguna hoja llamada «Hoja9».'],
    ['=AA1', '#REF! Referencia fuera'],
    ['=SUMA(A1:Y99999999)', '3', '1|2'],
    ['=SUMA(A1001:A1005)', '#REF!'],
    ['=1/0', '#DIV/0! División entre cero.'],
    ['=10^400', '#NUM! 10^400 no es un número real.'],
    ['=1/(1e200*1e200)', '#NUM!'],
    ['=2m', '#ERROR! Sobra «m» al final.'],
    ['=2x3', '#ERROR! Sobra «x3»', ''], // no empty cell
    [
      '=6.67430(15)*10^-11',
      '#ERROR! En 6.67430(15), los dígitos entre paréntesis pueden ser la incertidumbre',
    ],
    ['=$5', '#ERROR! «$» solo'],
    ['=A1:5', '#ERROR! Un rango se escribe'],
    ['=Datos!', '#ERROR! Después de «Datos!»'],
    ['=SUMA(1;2', '#ERROR! Falta cerrar un paréntesis.'],
    ['=PROMEDIO(3,5;4,5)', '4'],
  ]))

// Uncertainties remember their source. A1-A1 is exactly 0, and A1*A1 with 2 ± 0.1 gives 2·2·0.1 =
// 0.40. Two ± signs in one formula get sources of their own, so 0.1 and 0.2 combine to √0.05 ≈
// 0.22. Giving both the same source would yield 0.30.
describe('measures', () =>
  shows([
    ['=A1*B1', '686.7 ± 1.4 N', '9,81 ± 0,02 m/s^2 // 70 kg'],
    ['=A1-A1', '0 m/s²', '9,81 ± 0,02 m/s^2'],
    ['=A1*3/A1', '3', '0.7 ± 0.1'],
    ['=A1*A1', '4.00 ± 0.40', '=2 ± 0.1'],
    ['=(2 ± 0.1)+(3 ± 0.2)', '5.00 ± 0.22'],
    ['=2^(3 ± 0.1)', '8.00 ± 0.55'],
    ['=A1+A2', '#DIM!', '2 m|3 s'],
    ['=A1*A2', '#DIM! ¿J/(mol·K) o (J/mol)·K? Escribe uno de los dos.', '8,3 J/mol·K|300 K'],
    ['=2^A1', '#DIM! Un exponente no puede tener unidades.', '1 m'],
    ['=A1 ± A2', '1.000 ± 0.020 m', '1 m|2 cm'],
    ['=A1 ± A2', '20.00 ± 0.50 °C', '20 °C|0.5 °C'],
    ['=A1 ± A2', '#DIM!', '1 m|2 s'],
    ['=Y(A1=A2;A1>0)', 'VERDADERO', '70 cm|0.7 m'],
    ['=A1>1', '#DIM!', '70 cm'],
    ['=RAIZ(A1)', '2.00 ± 0.10 m', '4 ± 0.4 m^2'],
    ['=RAIZ(0 ± 0.1)', '#NUM! La incertidumbre'],
    ['=ABS(A1)', '5.00 ± 0.10 °C', '-5 ± 0.1 °C'],
    ['=SENO(A1)', '0.500 ± 0.015', '30 ± 1°'],
    ['=SENO(A1)', '#DIM! SENO necesita un número sin unidades o un ángulo y llegó «m».', '2 m'],
    ['=CONVERTIR(A1;"rad/s")', '62.83 ± 0.63 rad/s', '10 ± 0.1 Hz'],
    ['=CONVERTIR(100;"°C";"°F")', '212 °F'],
    ['=MAGNITUD(2 ± 0.1;"cm")', '2.00 ± 0.10 cm'],
    ['=INCERT(MEDIDA(10;0.2;"cm"))', '0.2'],
    ['=MEDIDA(4180;10;"J/kg·K")', '#DIM! ¿J/(kg·K) o (J/kg)·K? Escribe uno de los dos.'],
    ['=MEDIDA(1;1;"xyz")', '#DIM! No conozco la unidad «xyz».'],
  ]))

// Texts and blanks are left out of a mean: 1 m and 50 cm give 1.5 m / 2 = 0.75 m, in the first
// unit met. Sources survive a range as well, so SUMA(A:A)-A1 keeps only the 0.40 of A2. An error
// in a cell that counts becomes the result. A spread of temperatures is a difference, hence Δ°C.
describe('functions of ranges', () =>
  shows([
    ['=PROMEDIO(A1:A4)', '0.75 m', 'L|1 m||50 cm'],
    ['=PROMEDIO(A1;A2;A3)', '5', '4||6'],
    ['=PROMEDIO(A:A)', '20.50 ± 0.25 °C', '20 ± 0.3 °C|21 ± 0.4 °C'],
    ['=SUMA(A:A)-A1', '2.00 ± 0.40 m', '1 ± 0.3 m|2 ± 0.4 m'],
    ['=SUMA(A:A)', '#DIM!', '1 m|2'],
    ['=SUMA(A:A)', '#DIV/0!', '1|=1/0'],
    ['=DESVEST(A:A)', '1 Δ°C', '20 °C|21 °C|22 °C'],
    ['=VARP(A:A)', '1 cm²', '1 cm|3 cm'],
    ['=DESVEST(A:A)&" "&DESVESTP(A:A)&" "&MEDIANA(A:A)', '2.1380899352994 2 4.5', '2|4|4|4|5|5|7|9'],
    ['=MÁX(A:A)', '200.0 ± 1.0 cm', '50 cm|2 ± 0.01 m|1 m'],
    ['=MEDIANA(A:A)', '100 cm', '50 cm|2 m|1 m'],
    ['=MODA(A:A)', '5', '7|5|5|7|5'],
    ['=MODA(A:A)', '100 cm', '50 cm|100 cm|1 m'],
    ['=MODA(A:A)', '#N/A', '1|2'],
    ['=MAX(A:A)', '#NUM!'],
    ['=DESVEST(5)', '#DIV/0! Hacen falta al menos 2 números.'],
    ['=PRODUCTO(A:A)', '6.00 ± 0.30 m²', '2 ± 0.1 m|3 m'],
    ['=SUMA.CUADRADOS(A:A)', '25 m²', '3 m|4 m'],
    ['=SUMAPRODUCTO(A:A;B:B)', '11 J', 'F|1 N|2 N // d|3 m|4 m'],
    ['=CONTAR(A1:A4)&CONTARA(A1:A4)&CONTAR.BLANCO(A1:A4)', '231', 'a|1 m||2'],
    ['=SUMAR.SI(A:A;">=10")', '22 cm', '5 cm|10 cm|12 cm'],
    ['=CONTAR.SI(A:A;">0,5 m")&CONTAR.SI(A:A;"<>A")', '13', '60 cm|0.4 m|a|5'],
    ['=PROMEDIO.SI(A:A;"x";B:B)', '5', 'x|X|x|y // 4||6|9'],
    ['=SUMAR.SI(A:A;1;B:B)', '#DIV/0!', '1|2 // =1/0|3'],
    ['=PENDIENTE(B:B;A:A)', '1.5 m/s', '1 s|2 s|3 s // 2 m|400 cm|5 m'],
    ['=INTERSECCION(B:B;A:A)', '100 Ω', '20 °C|40 °C|100 °C // 107.7 Ω|115.4 Ω|138.5 Ω'],
    ['=PENDIENTE(B:B;A:A)', '0.385 Ω/Δ°C', '20 °C|40 °C|100 °C // 107.7 Ω|115.4 Ω|138.5 Ω'],
    ['=CORREL(B:B;A:A)', '−0.5', '1|2|3 // 3|1|2'],
    ['=PENDIENTE(B:B;A:A)', '#DIV/0!', '1|1 // 2|3'],
    ['=BUSCARV(2.5;A:B;2)&BUSCARV(3;A:B;2;FALSO)&INDICE(A:B;1;2)', 'bca', '1|2|3 // a|b|c'],
    ['=BUSCARV("x";A:B;2)', '#N/A No encontré «x»', '1 // a'],
    ['=INDICE(A1:B3;4;1)', '#REF! Índice fuera del rango.'],
  ]))

// The first row joins 3, 3, 2 and 120; a logarithm left just under 3 would show 2 instead. Huge
// arguments of FACT and COMBINAT must end as errors, not in endless counting. ALEATORIO.ENTRE can
// be tested because 3 is the only whole number between its limits.
describe('functions of single values', () =>
  shows([
    ['=ENTERO(LOG(1000))&ENTERO(LOG(125;5))&RESIDUO(-7;3)&FACT(5)', '332120'],
    ['=FACT(1e15)', '#NUM!'],
    ['=12 x 1,21 + 3 x A1', '26.52', '4'],
    ['=2 x -A1', '−8', '4'],
    ['=2x + 1', '#ERROR! Sobra «x» al final.'],
    ['=5!+A1!/2 & " " & -7 mod 3 & " " & 2*(7 mod 4)', '123 2 6', '3'],
    ['=COMBINAT(49;6)&" "&COMBINAT(5;2)&" "&RAIZ.CUBICA(-27)', '13983816 10 -3'],
    ['=COMBINAT(1e15;5e14)', '#NUM!'],
    ['=GRADOS(ATAN2(0;1))', '90'],
    ['=REDONDEAR(1.005;2)&" "&REDONDEAR(-250;-2)&" "&REDONDEAR(1.5;400)', '1.01 -300 1.5'],
    ['=TEXTO(1.005;"0.00")', '1.01'],
    [
      '=TEXTO(0.5404;"0%")&" "&TEXTO(0.5404;"0,0 %")&" "&TEXTO(-1250.5;"#.##0,0# €")',
      '54% 54,0 % -1.250,5 €',
    ],
    ['=TEXTO(7;"000")&" "&TEXTO(-0.001;"0.00")', '007 0.00'],
    [`=TEXTO(1;"0.${'0'.repeat(101)}")`, '#VALOR!'],
    ['=T.STUDENT95(2)', '4.302653'],
    ['=SI(A1>0;"sí")&SI(VERDADERO;A9)&SI.ERROR(1/0;"!")', 'FALSO0!', '-1'],
    ['=LARGO("año")&MAYUSC(CONCATENAR(A1:A2))', '3AB', 'a|b'],
    ['=ALEATORIO.ENTRE(2.5;3.5)', '3'],
    ['=PI(1)', '#N/A PI() no lleva argumentos.'],
    ['=RAÍZ(9;2)', '#N/A'],
  ]))

test.each([
  'EXP',
  'LN',
  'LOG10',
  'SENO',
  'COS',
  'TAN',
  'ASENO',
  'ACOS',
  'ATAN',
  'SENOH',
  'COSH',
  'TANH',
  'GRADOS',
  'RADIANES',
])('%s moves with its argument as its uncertainty says, sign included', (f) => {
  // The slope at 0.6 as a central difference, computed by the sheet's own function; 0.6 lies
  // within the domain of each function listed, ASENO and ACOS included.
  const slope = `(${f}(0.60001)-${f}(0.59999))/0.00002`
  // With an uncertainty of 1, that of f(A1) is the size of its derivative. Subtracting slope*A1,
  // which has the same source, cancels it only if the sign agrees too: for COS a lost minus would
  // double the rest instead of removing it.
  expect(shown({ A1: '0.6 ± 1', B1: `=INCERT(${f}(A1)-${slope}*A1)<1e-7` }, 'B1')).toBe('VERDADERO')
})

test('a circle marks its members, and reaches those who read them', () => {
  // The circle closes through a range, A1 → B1 → A1. A2 and A3 read A1 without being part of it.
  const cells = cellsOf('=B1|=SI.ERROR(A1;1)|=A1+1 // =SUMA(A1:A1)')
  // With a single sheet, the path in the message has bare addresses.
  const [values] = evaluateWorkbook([{ name: 'Hoja1', cells }])
  expect(values!.get('B1')).toMatchObject({
    cycle: true,
    value: { msg: 'Referencia circular: A1 → B1 → A1.' },
  })
  // The members get their error before their readers are computed, so SI.ERROR can catch it and
  // give 1. A3 passes the error on, but is not flagged as a member.
  expect(values!.get('A2')).toMatchObject({ cycle: false, value: 1 })
  expect(values!.get('A3')).toMatchObject({ cycle: false, value: { error: '#CIRC!' } })
})

test('no size overflows the stack or the memory', () => {
  // Numbers the cells down each column of 1000 rows, so 26,000 links fill columns A to Z. The link
  // from Z1000 would point to AA1, outside the sheet, which is why the cases below overwrite it.
  const at = (i: number) => addressOf(Math.floor(i / 1000), i % 1000)
  const chain = Object.fromEntries(Array.from({ length: 26_000 }, (_, i) => [at(i), `=${at(i + 1)}+1 ± 1`]))
  // Each link adds 1 ± 1 from a source of its own, so the uncertainty is √26000 ≈ 161, shown as
  // 160.
  expect(shown({ ...chain, Z1000: '1 ± 1' }, 'A1')).toBe('26000 ± 160')
  // Now all 26,000 cells form one circle. Its message must stay short, which holds because only
  // the first twelve members are listed.
  expect(shown({ ...chain, Z1000: '=A1' }, 'A1')).toMatch(/^#CIRC!.{50,400}$/)
  // A long sum is not a deep one: 50,000 additions must pass, as must the 200 nested calls after
  // it.
  expect(shown({ A1: `=${'1+'.repeat(50_000)}1` }, 'A1')).toBe('50001')
  expect(shown({ A1: `=${'ABS('.repeat(200)}1${')'.repeat(200)}` }, 'A1')).toBe('1')
  // Brackets, signs, powers and percents each pile up in their own way, and each has to end in a
  // message instead of a stack overflow.
  for (const deep of ['('.repeat(9999), '-'.repeat(9999), '2^'.repeat(9999), `1${'%'.repeat(9999)}`]) {
    expect(shown({ A1: `=${deep}1` }, 'A1')).toMatch(
      /^#ERROR! La (?:fórmula tiene más de 200 niveles|expresión es demasiado larga)/,
    )
  }
  // Every cell doubles the text above it, so A41 would hold 2·2^40 characters. The evaluator has
  // to give up with an error before memory runs out.
  const doubling = Object.fromEntries(
    Array.from({ length: 40 }, (_, i) => [`A${i + 2}`, `=A${i + 1}&A${i + 1}`]),
  )
  expect(shown({ ...doubling, A1: 'ab' }, 'A41')).toMatch(/^#VALOR!/)
})

test('a column is read in its first unit, unless its kinds differ', () => {
  // Column C has no number and must be left out. In D the bare 2 beside 1 m counts as another
  // kind, just as seconds beside metres do in B.
  const [values] = evaluateWorkbook([
    { name: 'Hoja1', cells: cellsOf('L|1 m|50 ± 1 cm // 1 m|1 s // a // 1 m|2') },
  ])
  const [lengths, ...mixed] = numericColumns(values!)
  expect(lengths).toMatchObject({ label: 'A · L', unit: 'm', isMixed: false })
  // The label yields no reading, and 50 ± 1 cm is converted together with its uncertainty to 0.5 ±
  // 0.01 m.
  expect([...lengths!.readings.values()]).toEqual([
    { value: 1, u: 0 },
    { value: 0.5, u: 0.01 },
  ])
  expect(mixed.map(({ label, isMixed }) => [label, isMixed])).toEqual([
    ['B', true],
    ['D', true],
  ])
})
