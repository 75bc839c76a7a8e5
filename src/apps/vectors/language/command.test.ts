import katex from 'katex'
import { expect, test } from 'vitest'
import type { AngleUnit } from '../../../engines/engine.ts'
import { vectorValueText } from '../algebra/components.ts'
import { applyCommand } from '../objects/edits.ts'
import { evaluateObjects, type VectorItem } from '../objects/evaluation.ts'
import { evaluateScalarText, runVectorCommand } from './command.ts'

const LINES = [
  'u = (3, 2)',
  'v = (1, -4)',
  'a = (1, 2, 3)',
  'b = (-2, 0, 5)',
  'c = (4, 1, -1)',
  't = -1/2',
  'e1 = (1, 0)',
  'v0x = 2',
  'P = (1, 2)',
  'Q = (4, 6)',
]
const items = LINES.reduce<readonly VectorItem[]>(
  (list, line) => applyCommand(list, line, { dim: 2, angle: 'deg', color: 0 }).items,
  [],
)
const env = (angle: AngleUnit = 'deg') => evaluateObjects(items, { dim: 2, angle }).env
const run = (text: string, angle?: AngleUnit) => runVectorCommand(text, env(angle))
const value = (text: string, angle?: AngleUnit) => vectorValueText(run(text, angle).value)
const formulas = (text: string) =>
  run(text)
    .explain()
    .steps.flatMap((step) => ('tex' in step ? step.tex : []))
const plain = (tex: string) =>
  tex.replace(/\\left|\\right|\\vec|\\,|\\ |[{} ]/g, '').replaceAll('\\cdot', '·')

test.each<[string, string, AngleUnit?]>([
  ['2u - 3v', '(3, 16)'],
  ['2(u + v)', '(8, −4)'],
  ['2√3', '2√3'],
  ['2|u||v|', '2√221'],
  ['|(2|t|)u|', '√13'],
  ['1/sqrt(2)', '√2/2'],
  ['√6 √10', '2√15'],
  ['1 + √2', '2.41421'],
  ['0.1 + 0.2', '0.3'],
  ['0.5/3', '1/6'],
  ['1,6x10^-19 u', '(4.8×10⁻¹⁹, 3.2×10⁻¹⁹)'],
  ['-0.5√2', '−0.5√2'],
  ['-2^2 + 2^3^2 + 2^-1', '1017/2'],
  ['2^64', '18446744073709551616'],
  ['2^100', '1.26765×10³⁰'],
  ['(-1)^(10^20 + 1)', '−1'],
  ['(1,5; 2)', '(1.5, 2)'],
  ['(1,5)', '(1, 5)'],
  ['(1,5, 2)', '(1.5, 2)'],
  ['<1, 2>·[3; 4]', '11'],
  ['2(1,0) + 3(0,1)', '(2, 3)'],
  ['2,5u', '(7.5, 5)'],
  ['10 000u', '(30000, 20000)'],
  ['(sen 30, 2 sen(30°), tg 45)', '(0.5, 1, 1)'],
  ['(log 1000, log(8; 2), ∛8)', '(3, 3, 2)'],
  ['(e^2, ln e, e1·e1)', '(7.38906, 1, 1)'],
  ['sen πt/2', '−1/2', 'rad'],
  ['(nthRoot(-8; 3), 4!, 50%)', '(−2, 24, 1/2)'],
  ['7 mod 3 + (-7) mod 3', '3'],
  ['a x b + vectorial(a, b)', '(20, −22, 8)'],
  ['módulo(u)', '√13'],
  ['cos(60°30)', '0.492424'],
  ['3i - j', '(3, −1)'],
  ['unit((1, 1))', '(√2/2, √2/2)'],
  ['a×b + 2axb', '(30, −33, 12)'],
  ['tu + 5∠30°', '(2.83013, 1.5)'],
  ['log3(9) + log_2 8 + log2+log5', '6'],
  ['e^-tt + 1/2t + √4t', '−0.471199'],
  ['triple(a, b, c)', '25'],
  ['[a, b, c]', '25'],
  ['a·(b×c)', '25'],
  ['a×b·c', '25'],
  ['2·3×a', '(6, 12, 18)'],
  ['a·b*c', '(52, 13, −13)'],
  ['PQ', '(3, 4)'],
  ['2|QP| + d(P, Q)', '15'],
  ['∠(e1, (0, 1))', '90'],
  ['det(u, v)', '−14'],
  ['proj(u, v)', '(−5/17, 20/17)'],
  ['dist((1, 2), (4, 6))', '5'],
  ['pi*1e-15', '3.14159×10⁻¹⁵'],
  ['(pi, 1)·(1, -pi)', '0'],
  ['(1 + √2)^2 - 2√2 - 3', '0'],
  ['2(cos(30), sin(30))', '(1.73205, 1)'],
  ['(cos(90), sin(180), cos(10^30*360))', '(0, 0, 1)'],
  ['(sin(pi), cos(11pi/2), sin(1e-20))', '(0, 0, 1×10⁻²⁰)', 'rad'],
  ['2(cos(30°), sin(-30º))', '(1.73205, −1)', 'rad'],
  ['(cos(90°), sin((90 + 90)°), 1)', '(0, 0, 1)', 'rad'],
  ['90°^1 + 45°', '150', 'grad'],
  ['cos(100)', '0', 'grad'],
  ['angle((pi, 1), 3(pi, 1))', '0'],
  ['angle((1, 0), (-√3, 1))', '150'],
  ['angle((1, 0), (1, 1e-12))', '1×10⁻¹²', 'rad'],
])('%s is %s', (text, expected, angle) => {
  expect(value(text, angle)).toBe(expected)
  const { tex } = run(text, angle).explain()
  for (const formula of [tex, ...formulas(text)]) katex.renderToString(formula, { strict: false })
})

test.each([
  ['(((9^64)^64)^64)^64', 'no es finito'],
  ['1e999', 'no es finito'],
  ['1e99999', 'no cabe aquí'],
  ['1e-999', 'demasiado pequeño'],
  ['tan(90)', 'tan(90) no existe'],
  ['0^(-1)', 'División por cero.'],
  ['(-8)^(1/3)', 'Potencia no real'],
  ['(5, 30°)', 'Una componente no es un ángulo'],
  ['u°', 'tras un número'],
  ['2e1', 'escribe 2*e1'],
  ['erf(30)', 'La función «erf» no está en Vectores.'],
  ['integrate(u)', 'La función «integrate» no está en Vectores.'],
  ['uxv', 'usa cross2(u, v)'],
  ['PQxQP', 'usa cross2(u, v)'],
  ['ab', 'a·b (producto escalar) o a×b'],
  ['uv', 'escribe u·v'],
  ['x2 + 1', '¿x² o 2x?'],
  ['u v', 'Entre dos vectores escribe u·v (producto escalar).'],
  ['2,5!', 'enteros desde 0'],
  ['u.v', '«.»'],
  ['1.2.3', 'más de un punto decimal'],
  ['log(2,5)', 'Escribe log(2.5) o log(2; 5)'],
  ['2 3', 'dos números separados'],
  ['arg(30)', 'La función «arg» no está en Vectores'],
  ['sen', '«sen» es una función'],
  ['log', '«log» es una función'],
  ['u v', 'u·v (producto escalar)'],
  ['u×v', 'cross2'],
  ['a·b×c', '¿Querías a·(b×c)?'],
  ['u + a', 'misma dimensión'],
  ['u + 1', 'sumar un número y un vector (u + 1)'],
  ['k', 'solo existe en el espacio'],
  ['(1, 2', 'Falta cerrar un paréntesis.'],
  ['[1]', 'aquí hay 1'],
  ['dot(u)', 'dot necesita 2 vectores: dot(u, v).'],
  ['unit(u - u)', 'u - u es el vector nulo'],
])('%s is refused', (text, message) => {
  expect(() => run(text)).toThrow(message)
})

test.each([
  ['|u·v|', '|u·v| = 5', '=5'],
  ['area(u, v)', 'area(u, v) = 14', '=14'],
  ['comp((3, 4), (2, 0))', 'comp((3, 4), (2, 0)) = 3', '=3'],
  ['perp((3, 4), (2, 0))', 'perp((3, 4), (2, 0)) = (0, 4)', '=(0,4)'],
])('summary and last step of %s give its own value', (text, summary, end) => {
  const worked = run(text).explain()
  expect(worked.text).toBe(summary)
  for (const tex of [worked.tex, formulas(text).at(-1)!]) expect(plain(tex).slice(-end.length)).toBe(end)
})

test.each([
  ['(u+v)·u', '(u+v)·u=4·3+(-2)·2'],
  ['(1+2)u', '=((1+2)·3,(1+2)·2)'],
  ['u-(v+u)', '=(3-(1+3),2-(-4+2))'],
  ['t^2', '=(-\\frac12)^2'],
  ['a·(b×c)', 'a·(b\\timesc)=1·(-5)+2·18+3·(-2)'],
  ['2(a·c)+1', '=2·3+1'],
  ['2(3)', '2·3'],
  ['v0x·u', 'v_0x·u'],
  ['|(-1, 1/2, √2)|', '|(-1,\\frac12,\\sqrt2)|=\\sqrt(-1)^2+(\\frac12)^2+(\\sqrt2)^2'],
])('%s keeps its brackets', (text, line) => {
  expect(formulas(text).map(plain)).toContain(line)
})

test.each([
  '2(-3)',
  '2(3^2)',
  '2(3)',
  '2 e1',
  '2/(-(3*4))',
  '(-2)^2',
  '2^(1/2)3',
  '1-(2-3)',
  '6/(2(3))',
  '2^3(4)',
  '2(|t|)',
  '(2^3)^2',
  't(2)t',
  '2^-(1+1)',
  '(1+2)°(3)',
])('the source text of %s reads back', (text) => expect(value(run(text).exprSrc)).toBe(value(text)))

test.each([
  ['3i + 2j - k', '(3, 2, −1)'],
  ['k i + 2j', '(2, 2, 0)'],
])('where k is 2, %s is %s in space', (text, expected) => {
  const settings = { dim: 3, angle: 'deg' } as const
  const { items } = applyCommand([], 'k = 2', { ...settings, color: 0 })
  expect(vectorValueText(runVectorCommand(text, evaluateObjects(items, settings).env).value)).toBe(expected)
})

test.each([
  ['1,5', 1.5],
  ['sqrt(6,25)', 2.5],
  ['|(3,4)|', 5],
  ['2(1,5) + |(1,5; 2)|', 5.5],
])('a field of one number reads %s', (text, expected) => {
  expect(evaluateScalarText(text, env()).number.toNumber()).toBe(expected)
})
