import { expect, test } from 'vitest'
import { COMMANDS } from '../../../domain/cas-commands/catalog.ts'
import { plainWord } from '../../../domain/cas-commands/line.ts'
import type { CasRequest } from '../../../engines/engine.ts'
import { drawLine } from '../../../engines/text/text-to-latex.ts'
import { latexToCasText } from './read-latex.ts'
import { requestFromText } from './request.ts'

test.each<[string, CasRequest, string[]?]>([
  ['f(x)=x^2', { op: 'define', name: 'f', params: ['x'], body: 'x^2' }],
  ['xy²', { op: 'evaluate', expr: 'x*y^2' }],
  ['limit(2,5x; x; 1.234)', { op: 'limit', expr: '2.5*x', var: 'x', point: '1234' }],
  ['f(x)=0', { op: 'solve', expr: 'f(x)=0' }],
  ['sin(x)=cos(x)', { op: 'solve', expr: 'sin(x)=cos(x)' }],
  ["solve({f(0)=0,f'(2)=0},{a,b})", { op: 'solve', expr: "{f(0)=0, f'(2)=0}", var: 'a, b' }, ['f']],
  ['taylor(e^x,x,0,4)', { op: 'series', expr: 'e^x', var: 'x', point: '0', order: 4 }],
  ['laplace(t*sin(t), t, s)', { op: 'transform', kind: 'laplace', expr: 't*sin(t)', var: 't' }],
  ['límite de 1/x cuando x tiende a menos infinito', { op: 'limit', expr: '1/x', var: 'x', point: '-oo' }],
  ['f(x)=g(x)', { op: 'solve', expr: 'f(x)=g(x)' }, ['f', 'g']],
  ['f(x)=x', { op: 'solve', expr: 'f(x)=x' }, ['f']],
  ['f(x)=2x+1', { op: 'define', name: 'f', params: ['x'], body: '2*x+1' }, ['f']],
  ['f(x)=3', { op: 'define', name: 'f', params: ['x'], body: '3' }],
  ['h(x)=f(x)+1', { op: 'define', name: 'h', params: ['x'], body: 'f(x)+1' }, ['f', 'g']],
  ['a(n)=2a(n-1), a(0)=1', { op: 'discrete', sub: 'recurrence', expr: 'a(n)=2*a(n-1), a(0)=1' }],
  ['aₙ₊₁ = 3aₙ − 2', { op: 'discrete', sub: 'recurrence', expr: 'a_(n+1)=3*a_n-2' }],
  ['a(n+1) - a(n) = 2', { op: 'discrete', sub: 'recurrence', expr: 'a(n+1)-a(n)=2' }],
  ['a(n + 1) / a(n) = 2', { op: 'discrete', sub: 'recurrence', expr: 'a(n+1)/a(n)=2' }],
  ['a(n+1) = 2/a(n)', { op: 'discrete', sub: 'recurrence', expr: 'a(n+1)=2/a(n)' }],
  ['resolver a(n)/a(n-1) = 3', { op: 'discrete', sub: 'recurrence', expr: 'a(n)/a(n-1)=3' }],
  ['f(n+1) = f(n) + 7', { op: 'solve', expr: 'f(n+1)=f(n)+7' }, ['f']],
  ['x(n-2)=40; x(n+3)=60', { op: 'solve', expr: 'x(n-2)=40, x(n+3)=60' }],
  ['T(n) = 2T(n-1) + 1', { op: 'discrete', sub: 'recurrence', expr: 'T(n)=2*T(n-1)+1' }],
  ['P(0)=1000; P(n+1)=1,05P(n)', { op: 'discrete', sub: 'recurrence', expr: 'P(0)=1000, P(n+1)=1.05*P(n)' }],
  ['m(x+1) = m(x-1) + 6', { op: 'solve', expr: 'm(x+1)=m(x-1)+6' }],
  ['P(x) = x^2+1', { op: 'define', name: 'P', params: ['x'], body: 'x^2+1' }],
  ["P'(t) = 0,03P(t)", { op: 'dsolve', expr: "P'(t)=0.03*P(t)" }],
  ["x' = 2x", { op: 'dsolve', expr: "x'=2*x" }, ['x']], // where x has a value
  ['x(t) = 5t^2 + 3t', { op: 'solve', expr: 'x=5*t^2+3*t' }],
  ['x(t) = 5t^2 + 3t', { op: 'solve', expr: 'x=5*t^2+3*t' }, ['x']],
  ['y(x) = 4', { op: 'solve', expr: 'y(x)=4' }, ['y']],
  ['n(n+1) = n(n-1) + 6', { op: 'solve', expr: 'n(n+1)=n(n-1)+6' }],
  ['a_n = a_1 + (n-1)d', { op: 'solve', expr: 'a_n=a_1+(n-1)*d' }],
  ['x = x0+v0*t', { op: 'solve', expr: 'x=x0+v0*t' }, ['x', 'v']],
  ['m := (y2-y1)/(x2-x1)', { op: 'define', name: 'm', params: [], body: '(y2-y1)/(x2-x1)' }],
  ['limite x^2 cuando x->a', { op: 'limit', expr: 'x^2', var: 'x', point: 'a' }],
  ['2x^2-5x+3=0', { op: 'solve', expr: '2*x^2-5*x+3=0' }],
  ['2+2=4', { op: 'evaluate', expr: '2+2=4' }],
  ['a+1=4', { op: 'solve', expr: 'a+1=4' }, ['a']],
  ['progarit(a1=2; d=3)', { op: 'prog', sub: 'arith', expr: 'a1=2, d=3' }, ['a']],
  ['resolver(x^2=m)', { op: 'solve', expr: 'x^2=m' }, ['x']], // the engine knows what it is about
  ['resolver(x+y=3; x-y=1)', { op: 'solve', expr: 'x+y=3, x-y=1' }, ['x']],
  ['resolver 2x^2-5x+3=0', { op: 'solve', expr: '2*x^2-5*x+3=0' }],
  ['derivar (x+1)^2', { op: 'diff', expr: '(x+1)^2' }],
  ['derivar(x^2)+1', { op: 'evaluate', expr: 'derivar(x^2)+1' }],
  ['derivar (x^2, x)', { op: 'diff', expr: 'x^2', var: 'x' }],
  ['det A + 1', { op: 'evaluate', expr: 'det(A)+1' }],
  ['integrar x^2 dx', { op: 'integrate', expr: 'x^2', var: 'x' }],
  ['integrar(x^2,0,1)', { op: 'integrate', expr: 'x^2', lower: '0', upper: '1' }],
  ['integrar(a*x,a,b)', { op: 'integrate', expr: 'a*x', lower: 'a', upper: 'b' }],
  ['integrar(r^2,r,3)', { op: 'integrate', expr: 'r^2', var: 'r', lower: '3' }],
  ['integrar(0,5x,x,0,2)', { op: 'integrate', expr: '0.5*x', var: 'x', lower: '0', upper: '2' }],
  ['binomio (x+1)^5', { op: 'comb', sub: 'binom', expr: '(x+1)^5' }],
  ['C(1+0,05)^3 = 1000', { op: 'solve', expr: 'C*(1+0.05)^3=1000' }],
  ['C(10,3)', { op: 'comb', sub: 'count', expr: 'C', n: '10', r: '3' }],
  ['C(10;3)', { op: 'comb', sub: 'count', expr: 'C', n: '10', r: '3' }, ['C']],
  ['C(2,5)', { op: 'evaluate', expr: 'C(2.5)' }, ['C']],
  ['θ(t) = 3t²', { op: 'define', name: 'theta', params: ['t'], body: '3*t^2' }],
  ['V(r,h) = πr²h', { op: 'define', name: 'V', params: ['r', 'h'], body: 'pi*r^2*h' }],
  ['Ec(v) = 3v²', { op: 'define', name: 'E_c', params: ['v'], body: '3*v^2' }],
  ['P(V) = nRT/V', { op: 'define', name: 'P', params: ['V'], body: 'n*R*T/V' }],
  ['R(T) = R₀(1+αT)', { op: 'define', name: 'R', params: ['T'], body: 'R_0*(1+alpha*T)' }],
  ['I(R) = V', { op: 'solve', expr: 'I(R)=V' }],
  ['C(n,k)=10', { op: 'solve', expr: 'nCr(n, k)=10' }],
  ['3C(n,2)=30', { op: 'comb', sub: 'solve', expr: '3*C(n, 2)=30', var: 'n' }],
  ['P(5)+C(x+1)', { op: 'evaluate', expr: 'factorial(5)+C(x+1)' }],
  ['3,5x=7', { op: 'solve', expr: '3.5*x=7' }],
  ['resolver 0,5x=2', { op: 'solve', expr: '0.5*x=2' }],
  ['y" + y = 0', { op: 'dsolve', expr: "y''+y=0" }],
  ['5nCr2', { op: 'comb', sub: 'count', expr: 'C', n: '5', r: '2' }],
  ['15% de 80', { op: 'evaluate', expr: '(15/100)*80' }],
  ['lim(x->2) (x^2-4)/(x-2)', { op: 'limit', expr: '(x^2-4)/(x-2)', var: 'x', point: '2' }],
  ['lim x->2+ 1/(x-2)', { op: 'limit', expr: '1/(x-2)', var: 'x', point: '2', dir: '+' }],
  ['int(x^2) dx', { op: 'integrate', expr: '(x^2)', var: 'x' }],
  ['int 0 to 1 x^2 dx', { op: 'integrate', expr: 'x^2', var: 'x', lower: '0', upper: '1' }],
  ['sum k=1 to 10 k', { op: 'summation', expr: 'k', var: 'k', lower: '1', upper: '10' }],
  ['derivada de x^2', { op: 'diff', expr: 'x^2' }],
  ['5 → a', { op: 'define', name: 'a', params: [], body: '5' }],
  ['sen(pi/6):=d', { op: 'define', name: 'd', params: [], body: 'sin(pi/6)' }],
  ['f(t):=a', { op: 'define', name: 'f', params: ['t'], body: 'a' }],
  ['5 := a', { op: 'define', name: 'a', params: [], body: '5' }],
  ['di/dt + 5i = 10', { op: 'dsolve', expr: 'di/dt+5*i=10' }],
  ['{x+y=5, x-y=1}', { op: 'solve', expr: 'x+y=5, x-y=1' }],
  ['{x+y=5,5,x-y=1}', { op: 'solve', expr: 'x+y=5.5, x-y=1' }],
  ['det([1, 2; 3, 4])', { op: 'matrix', sub: 'det', expr: '[[1, 2], [3, 4]]' }],
  ['det([1,2;3,4])', { op: 'matrix', sub: 'det', expr: '[[1, 2], [3, 4]]' }],
  ['inv([1,2;3,4])*[5; 6]', { op: 'evaluate', expr: 'inv([[1, 2], [3, 4]])*[[5], [6]]' }],
  ['[1; 2]·[3; 4]', { op: 'evaluate', expr: 'dot([[1], [2]], [[3], [4]])' }],
  ['(1; 2)+(3; 4)', { op: 'evaluate', expr: '[1, 2]+[3, 4]' }],
  ['log(x)+log(8; 2)', { op: 'evaluate', expr: 'log10(x)+log(8, 2)' }],
  ['f(x) := x^2', { op: 'define', name: 'f', params: ['x'], body: 'x^2' }],
  ['Define a=3', { op: 'define', name: 'a', params: [], body: '3' }],
  ["y''+y=0, y(0)=1, y'(0)=0", { op: 'dsolve', expr: "y''+y=0, y(0)=1, y'(0)=0" }],
  ['dy/dx = x·y', { op: 'dsolve', expr: 'dy/dx=x*y' }],
  ['d^2/dx^2 x^4', { op: 'diff', expr: 'x^4', var: 'x', order: 2 }],
  ['d^2y/dx^2 = -y', { op: 'dsolve', expr: 'd^2y/dx^2=-y' }],
  ['(2x*y+3)dx+(x^2-2y)dy=0', { op: 'dsolve', expr: '(2*x*y+3) dx+(x^2-2*y) dy=0' }],
  ['dx + dy', { op: 'evaluate', expr: 'dx+dy' }],
  ['sin(x)=1/2, 0<=x<=2pi', { op: 'solve', expr: 'sin(x)=1/2, 0 <= x <= 2*pi' }],
  ['2x+y=5, x-y=1', { op: 'solve', expr: '2*x+y=5, x-y=1' }],
  ['derivar(x², x)', { op: 'diff', expr: 'x^2', var: 'x' }],
  ['contar(C, 10, 3)', { op: 'comb', sub: 'count', expr: 'C', n: '10', r: '3' }],
  ['solve(x+y=3, x-y=1, x, y)', { op: 'solve', expr: 'x+y=3, x-y=1', var: 'x, y' }],
])('%s', (text, request, names = []) => {
  expect(
    requestFromText(
      text,
      names.map((name) => ({ name, params: 'ax'.includes(name) ? [] : ['x'], body: '' })),
    ),
  ).toEqual(request)
})

const half = { op: 'integrate', expr: 'x^2', lower: '0', upper: '1' }
const system = { op: 'solve', expr: 'x+y=3, x-y=1' }

test.each<[string, CasRequest]>([
  ['resolver x+y=3 y x-y=1', system],
  ['Resuelve el sistema x+y=3; x-y=1', system],
  ['x+y=3 y x-y=1', system],
  ['resolver 0,5x+1,25=3', { op: 'solve', expr: '0.5*x+1.25=3' }],
  ['resolver 1,5(x-2)=0,5x+2,5', { op: 'solve', expr: '1.5*(x-2)=0.5*x+2.5' }],
  ['solve(x+y=3,x-y=0,5y,x,y)', { op: 'solve', expr: 'x+y=3, x-y=0.5*y', var: 'x, y' }],
  ['resolver x=2y y y=3', { op: 'solve', expr: 'x=2*y, y=3' }],
  ['resolver x^2+1=0 en los complejos', { op: 'solve', expr: 'x^2+1=0', domain: 'complex' }],
  ["resolver y'=2y", { op: 'dsolve', expr: "y'=2*y" }],
  ["resolver P'(t)=0,03P(t)", { op: 'dsolve', expr: "P'(t)=0.03*P(t)" }],
  ['integral de x^2 dx entre 0 y 1', { ...half, var: 'x' }],
  ['integral x^2 de 0 a 1', half],
  ['integral desde 0 hasta 1 de x^2', half],
  ['integral de dx/x', { op: 'integrate', expr: '1/x', var: 'x' }],
  ['derivada segunda de x^4', { op: 'diff', expr: 'x^4', order: 2 }],
  ['tercera derivada de x^4 respecto a x', { op: 'diff', expr: 'x^4', var: 'x', order: 3 }],
  ['derivada de |x-1| en x=3', { op: 'diff', expr: 'Abs(x-1)', var: 'x', point: '3' }],
  [
    'halla el límite de sin(x)/x cuando x tiende a 0',
    { op: 'limit', expr: 'sin(x)/x', var: 'x', point: '0' },
  ],
  ['límite de 1/x en x=0 por la izquierda', { op: 'limit', expr: '1/x', var: 'x', point: '0', dir: '-' }],
  [
    'Sumatoria de k^2 desde k=1 hasta 10',
    { op: 'summation', expr: 'k^2', var: 'k', lower: '1', upper: '10' },
  ],
  ['polinomio de Taylor de e^x de grado 3', { op: 'series', expr: 'e^x', order: 3 }],
  ['Valores propios [[4,1],[2,3]]', { op: 'matrix', sub: 'eigenvals', expr: '[[4, 1], [2, 3]]' }],
  ['máximo común divisor de 12 y 18', { op: 'gcd', expr: '12, 18' }],
  ['derivar -x^2', { op: 'diff', expr: '-x^2' }],
  ['¿es primo 97?', { op: 'isprime', expr: '97' }],
  ['¿cuánto es 2+3?', { op: 'evaluate', expr: '2+3' }],
  ['despejar x de y=2x+1', { op: 'solve', expr: 'y=2*x+1', var: 'x' }],
  ['despeja la x en la ecuación y=2x+1', { op: 'solve', expr: 'y=2*x+1', var: 'x' }],
  // A letter with a colon and a blank is what is asked for, or a name.
  ['Despeja x: 3x + 2 = 8', { op: 'solve', expr: '3*x+2=8', var: 'x' }],
  ['Halla h: V = πr²h', { op: 'solve', expr: 'V=pi*r^2*h', var: 'h' }],
  ['x si 2x = 6', { op: 'solve', expr: '2*x=6', var: 'x' }],
  ['r: y = 2x + 1', { op: 'solve', expr: 'y=2*x+1' }],
  ['x: 5 = 3', { op: 'solve', expr: 'x/5=3' }],
  ['Resuelve: 2x = 6', { op: 'solve', expr: '2*x=6' }],
  ['límite de la sucesión (2n+1)/n', { op: 'limit', expr: '(2*n+1)/n', point: 'oo' }],
  ['límite de 1/n si n tiende a 3', { op: 'limit', expr: '1/n', var: 'n', point: '3' }],
  [
    'suma de la serie 1/n^2 desde n=1 hasta infinito',
    { op: 'summation', expr: '1/n^2', var: 'n', lower: '1', upper: 'oo' },
  ],
  ['límite en 0 de sin(x)/x', { op: 'limit', expr: 'sin(x)/x', point: '0' }],
  ['derivada de x sin(x)', { op: 'diff', expr: 'x*sin(x)' }],
  ['traza de la matriz [[1,2],[3,4]]', { op: 'evaluate', expr: 'traza([[1, 2], [3, 4]])' }],
  ['media de 2,5 y 3', { op: 'evaluate', expr: 'media(2.5, 3)' }],
  ['matriz inversa de [[1,2],[3,4]]', { op: 'matrix', sub: 'inv', expr: '[[1, 2], [3, 4]]' }],
  ['derivada de (x+1)/(x-1)', { op: 'diff', expr: '(x+1)/(x-1)' }],
  ['resolver la recurrencia a(n)=2a(n-1)', { op: 'discrete', sub: 'recurrence', expr: 'a(n)=2*a(n-1)' }],
  ['resolver la recurrencia a(n)=2a(n-1)', { op: 'discrete', sub: 'recurrence', expr: 'a(n)=2*a(n-1)' }],
  ["ecuación diferencial y'=y con y(0)=1", { op: 'dsolve', expr: "y'=y, y(0)=1" }],
  ['seno de 30', { op: 'evaluate', expr: 'sin(30)' }],
  ['lim(sin(x)/x, x, 0)', { op: 'limit', expr: 'sin(x)/x', var: 'x', point: '0' }],
  ['lim(1/x; x->0+)', { op: 'limit', expr: '1/x', var: 'x', point: '0', dir: '+' }],
  ['despeja la x en la ecuación la+b=x', { op: 'solve', expr: 'l*a+b=x', var: 'x' }],
  ['cuánto es -3+5', { op: 'evaluate', expr: '-3+5' }],
  ['2lim(sin(x)/x, x, 0) + 1', { op: 'evaluate', expr: '2*lim(sin(x)/x, x, 0)+1' }],
])('said in words: %s', (text, request) => {
  expect(requestFromText(text)).toEqual(request)
  // Typed into the formula field it asks the same; what was left out may be written.
  expect(requestFromText(latexToCasText(drawLine(text).latex))).toMatchObject(request)
})

test.each([
  ['derivada rara de x^2', 'No conozco «rara»'],
  ['resolver x+y=3 pero x-y=1', 'No conozco «pero»'],
  ['resolver x+1=2 o x-1=3', 'dos preguntas'],
  ['s = v·t si v = 3', 'No entiendo «si»'],
  ['2 segunda x', 'No conozco «segunda»'],
  ['suma de 1 a 100', 'No entiendo «a»'],
  ['resolver(pq=3t; pq)', 'una sola letra'],
  ['dominio de ln(x-1)', 'Laboratorio de cálculo, en Funciones'],
  ['tangente a x^2 en x=1', 'Laboratorio de cálculo, en Derivadas'],
  ['tangente de x^3-x en x=2', 'Laboratorio de cálculo, en Derivadas'],
  ['derivada implícita de x^2+y^2=1', 'La derivada implícita'],
  ['laplace(t^2, t, p)', 'siempre en s'],
  ['traza de A+B', 'traza(A+B) o traza(A)+B'],
  ['determinante de A+B', 'det(A+B) o det(A)+B'],
  ['5%3', '«%» es «por ciento»'],
  ['{x<0: x+1, x>=0: x^2}', 'Gráficas 2D'],
  ['{x: x>2}', 'Conjuntos'],
  ['si(x<0, -x, x^2)', 'Gráficas 2D'],
  ['If(3>2, 5, 1)', 'Gráficas 2D'],
  ['2+si(sen(x)>0; 1; 0)', 'Gráficas 2D'],
  ['1h45min+2h30min', 'en la app Unidades'],
  ['3h - 45 min', 'en la app Unidades'],
  ['1h30/2', 'en la app Unidades'],
  ['aₙ₊₁ − aₙ', 'su recurrencia entera'],
  ['a_n = a_n-1 + 2', '¿a_(n-1) o -1+a_n?'],
  ['3x = 4 mod 7', 'Teoría de números, en Modular'],
  ['resolver x^2 = 2 (mod 7)', 'Teoría de números, en Modular'],
  ['x = 2 mod 3; x = 3 mod 5', 'Teoría de números, en Modular'],
  ['x ≡ 3 mod 5', 'Teoría de números, en Modular'],
  ['5·17^(-1) mod 3120', 'Teoría de números, en Modular'],
  ['1/17 mod 3120', 'Teoría de números, en Modular'],
  ['x + 3 = 1 mod 7', 'Teoría de números, en Modular'],
  ['x mod 7 = 3', 'Teoría de números, en Modular'],
  ['20 °C + 5', 'en la app Unidades'],
  ['330 mL·6 a L', 'en la app Unidades'],
  ['(3 m + 5 m)/2 a cm', 'en la app Unidades'],
  ["f' − 2f = 0", '¿f′ es otra magnitud'],
  ['V² = PR', '¿P_R o P·R?'],
  ['asenx = b', '¿a·sen o arcsen?'],
  ['son + b = c', 'No conozco «son»'],
  ['M = Ci(1+i)^n', '¿C_i o C·i?'],
])('what nobody knows is no product: %s', (text, reason) => {
  expect(requestFromText(text).invalid).toContain(reason)
})

test('a name with a value leaves the others of its word', () => {
  const known = [{ name: 'V_p', params: [], body: '220' }]
  expect(requestFromText('VpIp = VsIs', known)).toMatchObject({ expr: 'V_p*I_p=V_s*I_s' })
})

test('in algebra the names of quantities are products', () => {
  expect(requestFromText('ux + vy = w').expr).toBe('u*x+v*y=w')
})

test('every command can be asked for by the name that the menu shows', () => {
  const named = COMMANDS.filter(({ op, fields }) => op !== 'define' && fields[0]!.placeholder)
  for (const { label, op, fields } of named) {
    const name = label.replace(/[¿?]| aₙ| *\(.*|,.*/g, '')
    for (const typed of [name, plainWord(name)])
      expect(requestFromText(`${typed} ${fields[0]!.placeholder}`), typed).toMatchObject({ op })
  }
})

test('what has two meanings is refused with both', () => {
  expect(requestFromText('derivar(x+1)^2').invalid).toContain('derivar((x+1)^2) o (derivar(x+1))^2')
  expect(requestFromText('log(2,5)').invalid).toContain('log(2.5) o log(2; 5)')
})

test.each([
  // Another word with the same letter or the same index shows that a letter has one.
  ['Δx = xf − xi', 'Deltax=x_f-x_i'],
  ['Vp/Vs = Np/Ns', 'V_p/V_s=N_p/N_s'],
  ['mA·vA = mB·vB', 'm_A*v_A=m_B*v_B'],
  ['mAvA = mBvB', 'm_A*v_A=m_B*v_B'],
  ['XA = nA/nT', 'X_A=n_A/n_T'],
  ['Pf·Vf = Pi·Vi', 'P_f*V_f=P_i*V_i'],
  ['RT = R1 + R2', 'R_T=R1+R2'],
  ['g = GMT/RT²', 'g=G*M_T/R_T^2'],
  ['Cf = Ci·(1 + i)^n', 'C_f=C_i*(1+i)^n'],
  ['CT = CF + CV', 'CT=CF+CV'],
  ['a·ha = b·hb', 'a*h_a=b*h_b'],
  // A small letter that is no usual factor, what a formula gives, and what is asked for
  ['η = Pu/Pa', 'eta=P_u/P_a'],
  ['FR = ma', 'F_R=m*a'],
  ['VL = IXL', 'V_L=I*X_L'],
  ['ac = v²/r', 'a_c=v^2/r'],
  ['despejar Fa de W = Fa·d', 'W=F_a*d'],
  // Nobody writes a factor twice, or others together beside a ·.
  ['m = mp + mn', 'm=m_p+m_n'],
  ['n = m/Mm', 'n=m/M_m'],
  ['N = nNA', 'N=n*N_A'],
  ['Cn = C0(1 + i)^n', 'C_n=C0*(1+i)^n'],
  ['V = AB·h', 'V=A_B*h'],
  ['r = RT + h', 'r=R_T+h'],
  ['F = f·v/(v − vs)', 'F=f*v/(v-v_s)'],
  ['AB/DE = BC/EF', 'AB/DE=BC/EF'],
  ['m = nMm', 'm=n*M_m'],
  ['ROI = (G − I)/I', 'ROI=(G-I)/I'],
  ['C = C0 + cYd', 'C=C0+c*Y_d'],
  ["t' = γt", 'tprime=gamma*t'],
  ['despejar h de Ph = ρgh', 'P_h=rho*g*h'],
  // These are products.
  ['mg − T = ma', 'm*g-T=m*a'],
  ['Mg − T = Ma', 'M*g-T=M*a'],
  ['W = Fd', 'W=F*d'],
  ["N' = rN − hN", "N'=r*N-h*N"],
  ['hf = W + Ec', 'h*f=W+E_c'],
  ['PV = nRT', 'P*V=n*R*T'],
  ['x = (−b + √(b² − 4ac))/(2a)', 'x=(-b+sqrt(b^2-4*a*c))/(2*a)'],
  ['x = (af − cd)/(ab − bd)', 'x=(a*f-c*d)/(a*b-b*d)'],
  ['I = nE/(nr + R)', 'I=n*E/(n*r+R)'],
  ['A = CD/B', 'A=C*D/B'],
  ['W = GMm(1/R − 1/r)', 'W=G*M*m(1/R-1/r)'],
  ['C = aQ² + bQ + c', 'C=a*Q^2+b*Q+c'],
  ['D = a − bP; O = c + dP', 'D=a-b*P, O=c+d*P'],
  ['dP/dt = aP − bP²', 'dP/dt=a*P-b*P^2'],
  ['E = Kq/r²', 'E=K*q/r^2'],
  ['Fa = Pb', 'F*a=P*b'],
  ['F = Eq', 'F=E*q'],
  ['Fb = M', 'F*b=M'],
  ['An² + Bn = S', 'A*n^2+B*n=S'],
  ['PX + QX = R', 'P*X+Q*X=R'],
  ["Li' + Ri = E", "L*i'+R*i=E"],
  ['V = IR', 'V=I*R'],
  ['PA = DP', 'P*A=D*P'],
  ['kA + kB = k(A + B)', 'k*A+k*B=k(A+B)'],
  ['ab + ac = a(b + c)', 'a*b+a*c=a(b+c)'],
  ['despejar R de FR = 5', 'F*R=5'],
  ['Dx + Ey = F', 'D*x+E*y=F'],
  ['ΔG° = −nFE°', 'DeltaG_o=-n*F*E_o'],
  ['E°pila = E°Cu − E°Zn', 'E_opila=E_oCu-E_oZn'],
  ['E°cat = E°_cat + E_cat°', 'E_ocat=E_ocat+E_ocat'],
  ['ΔHvap° = T·ΔS°T', 'DeltaH_ovap=T*DeltaS_o*T'],
  ['H° + S° = 90°', 'H°+S°=90°'],
  ['Sen x° = 0.5', 'sin(x°)=0.5'],
  ['cx + dy = f', 'c*x+d*y=f'],
  ['dA/dB = 3', 'dA/dB=3'],
  // Before a sum a Greek letter is a factor; beside an i, so is that of Ci.
  ['Ri = Rf + β(Rm − Rf)', 'R_i=R_f+beta*(R_m-R_f)'],
  ['γ(2(x + 1)) = ζ(x − 1)', 'gamma*(2*(x+1))=zeta*(x-1)'],
  ['β(a + b, 2) + γ(x) = Γ(x + 1)', 'beta(a+b, 2)+gamma(x)=Gamma(x+1)'],
  ['a = Ci(1+i)^n/((1+i)^n−1)', 'a=C*i*(1+i)^n/((1+i)^n-1)'],
  ['a = Ci·(1+i)^n/((1+i)^n−1)', 'a=C*i*(1+i)^n/((1+i)^n-1)'],
  ['Cf = Ci(1+i)^n', 'C_f=C_i*(1+i)^n'],
  ['y = Si(x) + Ci(2)', 'y=Si(x)+Ci(2)'],
  // The e below an exponent is the number.
  ['y = Ce^(2x)', 'y=C*e^(2*x)'],
  ['N = Noe^(−λt)', 'N=N_o*e^(-lambda*t)'],
  ['ve² = 2GM/r', 'v_e^2=2*G*M/r'],
  // A primed letter is a name where nothing makes it a derivative.
  ["1/s' = 1/f − 1/s", '1/sprime=1/f-1/s'],
  ["f' = 500·340/320", 'fprime=500*340/320'],
  ["despejar f de f' = f·v/(v − u)", 'fprime=f*v/(v-u)'],
  ["despejar θ' de n·sen θ = N·sen θ'", 'n*sin(theta)=N*sin(thetaprime)'],
  ["m1v1 = m1v1' + m2v2'", 'm1*v1=m1*vprime_1+m2*vprime_2'],
  ["s' = vt", "s'=v*t"],
  ["y' = 2x", "y'=2*x"],
])('the names of %s', (line, read) => {
  expect(requestFromText(latexToCasText(drawLine(line).latex)).expr).toBe(read)
  expect(requestFromText(line).expr).toBe(read)
})
