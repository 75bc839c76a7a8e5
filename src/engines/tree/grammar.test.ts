import { expect, test } from 'vitest'
import { type Dialect, readLine } from './grammar.ts'
import { writeText } from './write-text.ts'

const canonicalText = (text: string, dialect?: Dialect) => writeText(readLine(text, dialect))

const texts: [typed: string, canonical: string, dialect?: Dialect][] = [
  ['3,5 + 2', '3.5+2'],
  ['10 000·x', '10000*x'],
  ['1.234,50 − 2', '1234.50-2'],
  ['1,234.50·1,000,000 + max(1,234.5)', '1234.50*1000000+max(1, 234.5)'],
  ['2,5e-3x', '2.5e-3*x'],
  ["3·(1,5)² + 12'500", '3*(1.5)^2+12500'],
  // What a function takes without brackets, and where a new factor begins.
  ['sen 2x + tg x', 'sin(2*x)+tan(x)'],
  ['sen πx/2 + sen π/2', 'sin(pi*x)/2+sin(pi/2)'],
  ['sen²x + sin^-1 x', '(sin(x))^2+asin(x)'],
  ['xlnx + 2senxcosx', 'x*ln(x)+2*sin(x)*cos(x)'],
  ['sen x e^x + √x ln x', 'sin(x)*e^x+sqrt(x)*ln(x)'],
  ['ln 4 √4 + tg^-1 150', 'ln(4)*sqrt(4)+atan(150)'],
  ['Asen(2x)', 'A*sin(2*x)'],
  ['sen(30)° + √[3](8)', 'sin(30°)+cbrt(8)'],
  ['2(3 + 4) =', '2*(3+4)'],
  // One operand behind ^, / and √.
  ['e^-kt + 1/xy + √ab', 'e^(-k*t)+1/(x*y)+sqrt(a*b)'],
  ['e^ωt + x^2y + 1/2x + √x^2', 'e^(omega*t)+x^2*y+1/2*x+sqrt(x^2)'],
  ['2^3^2', '2^(3^2)'],
  ['5²! + 2^3!', '(5^2)!+2^(3!)'],
  ['2^(x)^2! + 5²%·3', '2^((x)^(2!))+(5^2)%*3'],
  ['e^5% + 100/5%', 'e^(5%)+100/(5%)'],
  ['xe^-2x + 5e^-0,5t·e^2(x+1)', 'x*e^(-2*x)+5*e^(-0.5*t)*e^2*(x+1)'],
  ['5e^(i30°) + e^i30°', '5*e^(i*30°)+e^(i*30°)'],
  // A percentage is one of what stands before it.
  ['34,5+21% + 5%+3%', '34.5*(1+21%)*(1+5%)*(1+3%)'],
  ['5%+3% + 200+15%·100', '5%+3%+200+15%*100'],
  ['media(6:2; 5)', 'media(6/2, 5)'],
  // The base of a logarithm.
  ['log x + log(8; 2) + log_2 8', 'log10(x)+log(8, 2)+log(8, 2)'],
  ['log3(9) + log2+log5 + log|x|', 'log(9, 3)+log10(2)+log10(5)+log10(|x|)'],
  ['log₂ 8 + log(0,001) + log_3(2,5)', 'log(8, 2)+log10(0.001)+log(2.5, 3)'],
  // Decimal commas, and items.
  ['max(1,5; 2,5) + max(1,2,3)', 'max(1.5, 2.5)+max(1, 2, 3)'],
  ['{0,5; 1,5}', '{0.5, 1.5}'],
  ['{0,5, 1,5}', '{0.5, 1.5}'],
  ['{1,2,3}', '{1, 2, 3}'],
  ['min(-0,5,2) + min(0,5,2)', 'min(-0.5, 2)+min(0, 5, 2)'],
  ['max(3-0,5-0) + (1+0,21)·2', 'max(3-0, 5-0)+(1+0.21)*2'],
  ['(5-0,2-1,3+0)', '(5-0, 2-1, 3+0)'],
  ['(1-0,2,3)', '(1-0, 2, 3)'],
  ['norm((3,4)) + dot((1,2),(3,4))', 'norm((3, 4))+dot((1, 2), (3, 4))'],
  ['norm((3,4)-(0,1)) + 2·(0,5)', 'norm((3, 4)-(0, 1))+2*(0.5)'],
  ['max(1-0,25,3)', 'max(1-0.25, 3)'],
  ['2^max(1,2) + sen^2(0,5)', '2^max(1, 2)+(sin(0.5))^2'],
  ['[[2-0,1],[3-0,4]]', '[[2-0, 1], [3-0, 4]]'],
  ['[3-0,4]', '[3-0, 4]'],
  ['3·{2-[1-0,5]}', '3*(2-(1-0.5))'],
  ['(3-0,4)', '(3-0, 4)', { hasPoints: true }],
  ['(cos(t),sen(t)-0,5)', '(cos(t), sin(t)-0.5)', { hasPoints: 'alone' }],
  ['(t,1-0,5t)', '(t, 1-0.5*t)', { hasPoints: true }],
  ['2(1-0,5)', '2*(1-0.5)', { hasPoints: true }],
  ['1,2,3', '1, 2, 3'],
  ['(1,5; 2)', '(1.5, 2)'],
  ['(1/2,3/4)', '(1/2, 3/4)'],
  ['C(10,3)', 'C(10, 3)'],
  ['2·C_5,2 + V_(5,2)', '2*C(5, 2)+V(5, 2)'],
  ['[1; 2,5]', '[1, 2.5]'],
  ['[1, 2; 3, 4]', '[1, 2; 3, 4]'],
  ['1500*(2,5/100)', '1500*(2.5/100)'],
  ['(1,5)*(2,5)', '(1.5)*(2.5)'],
  ['5-(1,5)', '5-(1.5)'],
  ['(1,2*10^3)*(4*10^5)', '(1.2*10^3)*(4*10^5)'],
  ['2(1,5)', '2*(1, 5)', { hasPoints: true }],
  ['f(2,5)', 'f(2.5)', { functions: { f: [1] } }],
  ['area(x^2, 0, 0,5)', 'area(x^2, 0, 0.5)', { functions: { area: [2, 3, 4] } }],
  ['area(x^2,-0,5,1)', 'area(x^2, -0.5, 1)', { functions: { area: [2, 3, 4] } }],
  ['x+y=5, 2x-y=1', 'x+y=5, 2*x-y=1', { line: 'list' }],
  ["y' = 0,5y,y(0)=1,5", "y'=0.5*y, y(0)=1.5", { functions: { y: 'one' } }],
  ['4[x+1] + [2+3]·4', '4*(x+1)+(2+3)*4'],
  // Names.
  ['45°30′', '(45+30/60)°'],
  ['2·60° 1/4', '2*(60+1/4)°'],
  ['y″ + y = 0', "y''+y=0"],
  ['2πab + sen(2pix)', '2*pi*a*b+sin(2*pi*x)'],
  ['log_a x + x_1', 'log(x, a)+x_1', { names: ['a', 'x', 'x_1'] }],
  ['PDPD^-1', 'P*D*P*D^(-1)', { names: ['P', 'D'] }],
  ['A^-1ᵀ + B^T', '(A^(-1))^T+B^T'],
  ['5 min 2 km', '5*min*2*km', { names: (word) => ['min', 'km'].includes(word) }],
]
test.each(texts)('«%s» is %s', (typed, canonical, dialect) => {
  expect(canonicalText(typed, dialect)).toBe(canonical)
  expect(canonicalText(canonical, dialect)).toBe(canonical)
})

test.each<[string, string, Dialect?]>([
  ['log(2,5)', '¿2.5, o 2 y 5? Escribe log(2.5) o log(2; 5).'],
  ['max(2^(1/3),1,25)', '¿1.25, o 1 y 25? Escribe max(2^(1/3); 1.25) o max(2^(1/3); 1; 25).'],
  [
    'area(x^2,0,0,5)',
    '¿0.5, o 0 y 5? Escribe area(x^2; 0; 0.5) o area(x^2; 0; 0; 5).',
    { functions: { area: [2, 3, 4] } },
  ],
  ['max(-0,5,2,3)', '¿2.3, o 2 y 3? Escribe max(-0.5; 2.3) o max(-0.5; 2; 3).'],
  ['[1,2;3,4]', '¿3.4, o 3 y 4? Escribe [1.2; 3.4] o [1, 2; 3, 4].'],
  ['x2 + 1', '¿x² o 2x? Escribe x^2 o 2x.'],
  ['10^2%', '¿(10^2)% o 10^(2%)?'],
  ['1/2 %', '¿(1/2)% o 1/(2%)?'],
  ['log 2(8)', '¿log_2(…) o log(2·…)?'],
  ['60° 5/4', 'Falta un signo entre el ángulo y 5'],
  ['5%3', 'El signo «%» es «por ciento»'],
  ['2^3x', '¿2^(3x) o 2^3·x?'],
  ['sum(1:10)', '«1:10» puede ser una división o una lista'],
  ['||', 'Falta cerrar una barra'],
  ['segunda x', 'No conozco «segunda».'],
  ['2 por 3', 'No conozco «por».'],
  ['1/x²y', 'Pon paréntesis'],
  ['sen 2√x', '¿sin(2·…) o sin(2)·…?'],
])('«%s» has no single reading', (typed, message, dialect) => {
  expect(() => canonicalText(typed, dialect)).toThrow(message)
})
