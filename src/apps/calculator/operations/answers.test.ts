/*
 * Runs the calculator's operations with real engines and compares their answers with known values.
 * One test is made for each word of the topic taxonomy; the tables after it try forms with other
 * inputs, with stored letters, and for what they show and leave in `ans`. Forms go through
 * `submit`, which fills in the examples, settles the submission and hands it to the calculator;
 * templates are written to `line` and entered. Both ways end in `answered`, which polls the
 * calculator. `calculator` and `line` are shared variables, renewed before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { loadAlgebra } from '../../../engines/cas/in-node.ts'
import type { CasRequest } from '../../../engines/engine.ts'
import NumericEngine from '../../../engines/numeric/engine.ts'
import { EngineManager } from '../../../shell/apps/engines.ts'
import { topicTaxonomy } from '../../../shell/home/topics.ts'
import { store } from '../../../shell/records/store.ts'
import { Calculator } from '../calculator.ts'
import { definitionsIn } from '../line/scope.ts'
import { lookupOperation, operations } from './catalog.ts'
import type { OperationField } from './fields.ts'
import { type FormSpec, settledSubmissionOf } from './operation.ts'

/** The app that does the topic, the answer of the form's example, or the answer after filling a template's gaps. */
type Expected = `→ ${string}` | string | [answer: string | RegExp, ...gaps: string[]]

// Closed forms and textbook values; for statistics and probability, SciPy.
const ANSWERS: Record<string, Record<string, Expected>> = {
  aritmetica: {
    redondeo: ['2.35', '2.346', '2'],
    piso: ['-3', '-2.5'],
    techo: ['-2', '-2.5'],
    'parte entera': ['-2', '-2.5'],
    'valor absoluto': ['7', '-7'],
    porcentajes: '36',
    'raíz cuadrada': ['5*sqrt(2)', '50'],
    'raíz n-ésima': ['2', '5', '32'],
    exponencial: ['1', '0'],
    logaritmo: ['3', '2', '8'],
    π: ['pi'],
    e: ['e'],
    φ: ['(1+sqrt(5))/2'],
    i: ['i'],
    'fracción ↔ decimal': '3/8',
    'decimal periódico': '1/6',
    'fracción continua': '[4; 2, 6, 7]',
    'conversión de bases': '11111111',
    'operaciones bit a bit': '8',
  },
  algebra: {
    simplificar: 'x + 1',
    expandir: 'x^3 + 3*x^2 + 3*x + 1',
    factorizar: 'x*(x - 1)*(x + 1)',
    'MCD y MCM de polinomios': 'x - 1',
    'fracciones parciales': '3/(x + 1) + 2/(x - 2)',
    racionalizar: '1 + sqrt(3)',
    'resolver ecuación': '{2, 3}',
    'resolver en ℂ': '{-1 + 2*i, -1 - 2*i}',
    'sistema de ecuaciones': '{x = 2, y = 1}',
    inecuación: '-2 < x < 2',
    'forma polar': '→ Complejos',
    'forma binómica': '→ Complejos',
    'raíces n-ésimas': '→ Complejos',
  },
  lineal: {
    determinante: '10',
    inversa: 'Matrix([[1, -3/2], [-1, 2]])',
    transpuesta: 'Matrix([[4, 2], [1, 3]])',
    traza: '7',
    rango: '2',
    potencia: 'Matrix([[89, 55], [55, 34]])', // Fibonacci numbers
    'producto escalar': '32',
    'producto vectorial': 'Matrix([[-3, 6, -3]])',
    norma: '7',
    'eliminación gaussiana': '→ Matrices',
    'Gauss-Jordan (rref)': 'Matrix([[1, 0, 2], [0, 1, 1]])',
    'sistema Ax=b': '{x = 2, y = 1}',
    'regla de Cramer': '2, 1',
    'polinomio característico': '(lamda - 5)*(lamda - 2)',
    'valores propios': '{2, 5}',
    'vectores propios': '{2: (-1, 2); 5: (1, 1)}',
    diagonalizar: 'P = [[-1,1],[2,1]], D = [[2,0],[0,5]]',
    LU: '→ Métodos numéricos',
    QR: '→ Matrices',
    Cholesky: '→ Métodos numéricos',
    SVD: '→ Matrices',
  },
  trigonometria: {
    seno: ['1/2', '\\frac{\\pi}{6}'],
    coseno: ['-1', '\\pi'],
    tangente: ['1', '\\frac{\\pi}{4}'],
    inversas: 'pi/6',
    hiperbólicas: '1',
    'resolver triángulo': '36.8698976458',
    'ley de senos': '14.1421356237',
    'ley de cosenos': 'sqrt(39)',
    'área (Herón)': '84',
    'conversión de ángulos': '2.35619449019',
    'grados-minutos-segundos': '35°29\'15"',
    'ángulo de referencia': '30',
    'simplificar trigonométrica': 'sin(x)',
    'ecuación trigonométrica': '{pi/6 + 2*pi*n, 5*pi/6 + 2*pi*n}',
  },
  geometria: {
    áreas: '9*pi',
    perímetros: '6*pi',
    polígonos: '10.3923048454', // 6√3
    volúmenes: '32*pi/3',
    'áreas de sólidos': '16*pi',
    distancia: '5',
    'punto medio': '(2.5, 4.5)',
    recta: '3*x - 1',
    cónicas: '→ Gráficas 2D',
  },
  calculo: {
    límite: ['1', '0', '\\frac{\\sin\\left(x\\right)}{x}'],
    'límites laterales': '-1, 1',
    derivada: ['3*x^2', 'x^3'],
    'derivada de orden n': '60*x^2',
    'derivada implícita': '-x/y',
    'integral indefinida': ['x^3/3', 'x^2'],
    'integral definida': ['1/3', '0', '1', 'x^2'],
    'área entre curvas': '1/6',
    'sólidos de revolución': 'pi/5',
    'longitud de arco': '14/3',
    sumatoria: ['55', '1', '10', 'n'],
    productoria: ['120', '1', '5', 'n'],
    'serie de Taylor': 'x - x^3/6',
    'resolver EDO': 'y = C*exp(x^2)',
    'problema de valor inicial': 'y = 2*exp(x)',
    Laurent: '-z^3 - z^2 - z - 1 - 1/z',
    singularidades: '{0: polo de orden 2, 1: polo simple}',
    residuos: '-1',
    'integral de contorno': '2*i*pi',
    'Cauchy-Riemann': '2*z',
    Gamma: 'sqrt(pi)',
  },
  transformadas: {
    Laplace: '(s + 2)^(-2)',
    'Laplace inversa': 'sin(2*t)',
    Fourier: 'sqrt(pi)*exp(-omega^2/4)',
    'transformada Z': '2*z/(2*z - 1)',
    'DFT / FFT': '→ Fourier',
  },
  discreta: {
    factorial: ['120', '5'],
    variaciones: ['20', '5', '2'],
    permutaciones: ['24', '4'],
    combinaciones: ['10', '5', '2'],
    'con repetición': '10000',
    binomial: ['2598960', '52', '5'],
    '¿es primo?': '97 es primo',
    'factorizar entero': '2^3*3^2*5',
    divisores: '{1, 2, 3, 4, 6, 9, 12, 18, 36}',
    'MCD y MCM de enteros': '12',
    'aritmética modular': '2',
    'resolver recurrencia': '-2^n + 3^n',
    'función generatriz': '1/(1 - 2*x)',
    'tabla de verdad': '→ Lógica',
    'operaciones con conjuntos': '→ Conjuntos',
  },
  estadistica: {
    media: '5.85714285714',
    mediana: '5',
    moda: '4',
    varianza: '8.47619047619',
    desviación: '2.91138978431',
    cuartiles: '4',
    'regresión lineal': '-0.02 + 2.02*x',
    'regresión polinómica': '0.02678571429*x^2 + 1.8325*x + 0.23',
    'regresión exponencial': '2.413671283*exp(0.2771847749*x)',
    correlación: '0.999104932481',
    'intervalo de confianza': '→ Estadística',
    'contraste de hipótesis': '→ Estadística',
  },
  probabilidad: {
    binomial: '0.171875',
    Poisson: '0.647231888782',
    geométrica: '0.657',
    hipergeométrica: '0.969298245614',
    normal: '0.975002104852',
    't de Student': '0.960781879876',
    'χ²': '0.145348333949',
    F: '0.829176637339',
    exponencial: '0.859141579079',
  },
  numerico: {
    bisección: '→ Métodos numéricos',
    'Newton-Raphson': '→ Métodos numéricos',
    interpolación: '→ Métodos numéricos',
    Simpson: '→ Métodos numéricos',
    'programación lineal': '→ Optimización',
    simplex: '→ Optimización',
    transporte: '→ Optimización',
  },
  aplicadas: {
    'convertir unidades': '25 m/s',
    'constantes físicas': '→ Unidades',
    'interés compuesto': '1628.89462678',
    'cuota de préstamo': '443.206102528',
    'VPN y TIR': '→ Finanzas',
  },
}

/**
 * One manager serves all the tests, unlike the calculator. A loader has to give a module, hence
 * the wrapping of `NumericEngine` as a `default` export.
 */
const engines = new EngineManager(
  { emit() {} },
  { numeric: async () => ({ default: NumericEngine }), cas: loadAlgebra },
)
store.freeze()
let calculator: Calculator
/**
 * Takes the place of the input line. Tests type by setting `value`, and `getValue` gives what is
 * there at the time of the call.
 */
let line: { value: string; position: number; getValue(): string }

// Without this, the variables and the `ans` of one test could reach the next. The record is
// emptied before the calculator is built on the store.
beforeEach(() => {
  store.set('calculator', {})
  line = { value: '', position: -1, getValue: () => line.value }
  calculator = new Calculator({ store, engines, line, insert() {}, onChange() {} })
})

/** The last answer, or why there is none. */
const answered = () =>
  vi.waitFor(
    () => {
      const { refusal, current } = calculator
      // `waitFor` calls again as long as this throws, for up to 60 seconds. A pending entry counts
      // as no answer, so its result is not read yet.
      if (!refusal && (!current || current.pending)) throw new Error('There is no answer yet.')
      // The message of a refusal is returned like an answer, which lets the tables expect either
      // in the same column.
      return refusal?.message ?? current!.result.text
    },
    { timeout: 60_000 },
  )

/**
 * Fills a form from the examples of its fields and waits for the answer. It rejects when the
 * submission cannot be settled, before anything reaches the calculator.
 */
async function submit(spec: FormSpec, changes: Record<string, string> = {}) {
  const examples = Object.entries<OperationField>(spec.fields).map(([key, { value }]) => [key, value])
  // Changes win over examples, an empty one too: `taylor` with `a: ''` is sent with `a` empty, not
  // with its example.
  const written = { ...Object.fromEntries(examples), ...changes }
  const own = definitionsIn(calculator.state.vars)
  const variableOf = (request: CasRequest) => calculator.variableOf(request)
  calculator.submit(await settledSubmissionOf(spec, written, own, variableOf))
  return answered()
}

/**
 * One row per word, with its category and subtopic. Answers are looked up without the subtopic, so
 * a word that came twice in one category would share its answer, while `binomial` has one under
 * `discreta` and another under `probabilidad`.
 */
const topics = topicTaxonomy.flatMap(({ id, sub }) =>
  sub.flatMap((topic) => topic.items.map((word) => [id, topic.id, word] as const)),
)

// The limit of 90 seconds exceeds the 60 of `answered`, so that a missing answer is reported as
// such and not as a test that ran out of time.
test.each(topics)(
  '%s, %s: %s',
  async (category, subtopic, word) => {
    const expected = ANSWERS[category]?.[word] ?? 'an answer in the table'
    // A word leads to an app, to an operation with a form or to a template. For an app its name is
    // compared and nothing is computed.
    const found = lookupOperation(category, subtopic, word)!
    if ('app' in found) return expect(`→ ${found.app[1]}`).toBe(expected)
    const { op } = found
    if (op.fields) return expect(await submit(op)).toBe(expected)
    // First the answer, then what goes into the template's gaps from left to right. An entry such
    // as `['pi']` has no gaps.
    const [answer, ...gaps] = expected as [string, ...string[]]
    // The signs `#?`, `#0` and `#@` mark the gaps. For `raíz n-ésima` the first becomes `{5}` and
    // the second `{32}`, and the answer is 2. The braces keep a longer value such as `x^2`
    // together. With too few values, `{undefined}` would be written.
    line.value = op.insert.replace(/#[?0@]/g, () => `{${gaps.shift()}}`)
    calculator.enter()
    expect(await answered()).toBe(answer)
  },
  90_000,
)

/** The form of an operation, filled in with its example but for these changes. */
function fillIn(id: string, changes: Record<string, string> = {}) {
  // Operations without fields are passed over, as they have nothing to fill in. An unknown id
  // gives undefined, and `submit` then fails on reading its fields.
  return submit(
    operations.find(
      (operation): operation is FormSpec => operation.fields !== undefined && operation.id === id,
    )!,
    changes,
  )
}

// The last column is the answer followed by the warnings. Some can be checked by hand: in the
// first row the determinant is 0.04 − 0.06 = −0.02, which gives 0.08 / −0.02 = −4 and −0.09 /
// −0.02 = 9/2. The cone with r 2 and h 5 has π·4·5/3 = 20π/3.
test.each([
  ['cramer', { A: '[[0.1,0.2],[0.3,0.4]]', b: '0.5;0.6' }, '-4, 9/2'],
  ['cramer', { A: '[[1,1],[1,-1]]', b: '5,1' }, '3, 2'],
  ['convert', { x: '20^{\\circ}C', unit: '^{\\circ}F' }, '68 °F'],
  [
    'cramer',
    { A: '[[1,2],[2,4]]' },
    'det(A) = 0: la regla de Cramer no se aplica (el sistema no tiene solución única).',
  ],
  ['implicit', { eq: 'x=1' }, 'Para derivar una ecuación hacen falta dos variables, como en x^2 + y^2 = 1.'],
  ['areacurves', { f: 'x^2+1', g: '0', a: '1', b: '0' }, '4/3'], // from right to left
  [
    'areacurves',
    { f: 'x', g: '-x', a: '-1', b: '1' },
    '2 f − g cambia de signo en [a, b]: el área se calcula numéricamente.',
  ],
  ['revolution', { b: '2', axis: 'y' }, '8*pi Gira en torno al eje y.'],
  // 2,5 is one measure or two.
  ['volumes', { fig: 'cono', m: '2,5' }, '20*pi/3 Cono: r 2, h 5.'],
  ['charpoly', { A: '[[1,0],[0,1]]' }, '(lamda - 1)^2'],
  // A formula is about the letter that it has.
  ['laplace', { f: 'x^2' }, '2/s^3'],
  ['laplace', { f: 't^2', x: 'x' }, 't^2/s x no aparece en la función.'],
  ['ilaplace', { f: '\\frac{1}{p^2}' }, 't'],
  ['diffn', { f: 't^5' }, '60*t^2'],
  ['implicit', { eq: 'u^2+v^2=1' }, '-u/v'],
  ['taylor', { f: '\\sin(t)' }, 't - t^3/6'],
  ['apart', { f: '\\frac{2}{t^2-1}' }, '-1/(t + 1) + 1/(t - 1)'],
  ['solve', { eq: 't^2=9' }, '{-3, 3}'],
  ['system', { eq: 'a+b=3,a-b=1' }, '{a = 2, b = 1}'],
  ['system', { eq: 'x+y+z=6,x-y=1,y-z=1' }, '{x = 3, y = 2, z = 1}'],
  ['arclength', { f: '\\frac{2}{3}t^{\\frac{3}{2}}' }, '14/3'],
  ['revolution', { f: 't^2' }, 'pi/5 Gira en torno al eje x.'],
  ['areacurves', { f: 't', g: 't^2' }, '1/6'],
  // What is left empty holds as usual.
  ['areacurves', { f: '4t', g: 't^2' }, '32/3'],
  ['areacurves', { f: 'x^3', g: 'x' }, '1/2'], // two lobes
  ['taylor', { f: 'e^x', a: '', n: '1' }, '1 + x'],
  ['rref', { A: '[[1,2],[3,4]]', b: '' }, 'Matrix([[1, 0], [0, 1]])'],
])('%s of %o is %s', async (id, changes, answer) => {
  const text = await fillIn(id, changes)
  // Joined with spaces, so a warning that is missing or too many fails the test too. Without a
  // current entry the text stands alone.
  expect([text, ...(calculator.current?.result.warnings ?? [])].join(' ')).toBe(answer)
})

// The last column is what stays in `ans`, which can be finer than what is shown: for {1, 3} the s
// is written 1.4142136, while `ans` keeps 1.4142135623730951. Where a row has several results, the
// first is kept, as with the median 2 before the mean 3.
test.each([
  ['desc-4', { L: '\\{1,3\\}' }, 's=1.4142136&\\sigma=1', '1.4142135623730951'],
  ['desc-1', { L: '\\{1,2,6\\}' }, '\\tilde{x}=2&\\bar{x}=3', '2'],
  ['angconv', { x: '180' }, '3.14159265359\\ \\text{rad}', String(Math.PI)],
  ['sidelimits', {}, 'x\\to 0^{-}:\\ -1', '-1'],
  ['cramer', {}, 'x_{1}=2', '2'],
  ['diagonalize', {}, 'P=', '[[-1,1],[2,1]]'],
  ['midpoint', {}, 'M=\\left(2.5,\\ 4.5\\right)', '[2.5, 4.5]'],
  ['laplace', {}, '\\frac{1}{\\left(s + 2\\right)^{2}}', '(s + 2)^(-2)'],
])('%s of %o begins with %s, which is ans', async (id, changes, shown, ans) => {
  await fillIn(id, changes)
  // Where the results stand in an array, its opening is taken off, so that the first of them can
  // be compared. What follows it is left open.
  expect(calculator.current!.result.latex.replace('\\begin{array}{ll}', '').startsWith(shown)).toBe(true)
  expect(calculator.state.ans).toBe(ans)
})

// The warnings name stored letters that were put in for their values, though not the matrix M in
// `det`. In `au^5`, u has no value and is the variable, and a = 3 gives 3·60·u². In `rt^5` both
// letters have values, yet t remains the variable and r counts as 5. Heron's triangle 3, 4, 5 has
// half the perimeter 6 and the area √(6·3·2·1) = 6.
test.each([
  // The variable is the letter without a value, or a usual one; the others have theirs.
  ['diffn', { f: 'au^5' }, '180*u^2 Con a = 3.'],
  ['diffn', { f: 'rt^5' }, '300*t^2 Con r = 5.'],
  ['diffn', { f: 'ru^2', n: '1' }, '10*u Con r = 5.'],
  ['taylor', { f: '\\sin(ap)', n: '1' }, '3*p Con a = 3.'],
  ['apart', { f: '\\frac{2a}{p^2-a^2}' }, '-1/(p + 3) + 1/(p - 3) Con a = 3.'],
  ['sidelimits', { f: '\\frac{p^2-r^2}{p-r}', a: 'r' }, '10, 10 Con r = 5.'],
  ['laplace', { f: 'ap' }, '3/s^2 Con a = 3.'],
  ['ilaplace', { f: '\\frac{a}{s^2+a^2}' }, 'sin(3*t) Con a = 3.'],
  ['z', { f: 'a^n' }, 'z/(z - 3) Con a = 3.'],
  ['implicit', { eq: 'ap^2+y^2=r' }, '-3*p/y Con a = 3 y r = 5.'],
  ['areacurves', { f: 'ap', g: 'ap^2' }, '1/2 Con a = 3.'],
  [
    'areacurves',
    { f: 'x', g: '-x', a: '-a', b: 'a' },
    '18 Con a = 3. f − g cambia de signo en [a, b]: el área se calcula numéricamente.',
  ],
  ['revolution', { f: 'ap', b: 'r' }, '375*pi Con r = 5. Gira en torno al eje x. Con a = 3.'], // 9·π·5³/3
  ['arclength', { f: 'ap', b: '1' }, 'sqrt(10) Con a = 3.'],
  // A number may be given by its letter.
  ['heron', { a: 'a', b: '4', c: 'r' }, '6 Con a = 3 y r = 5.'],
  ['midpoint', { P: '(a,0)', Q: '(r,1)' }, '(4, 0.5) Con a = 3 y r = 5.'],
  ['desc', { L: '\\{a,r,2r\\}' }, '6 Con a = 3 y r = 5.'],
  ['matpow', { n: 'a' }, 'Matrix([[3, 2], [2, 1]]) Con a = 3.'],
  ['diffn', { n: 'a' }, '60*x^2 Con a = 3.'],
  ['modular', { b: 'a', e: 'r', m: '7' }, '5 Con a = 3 y r = 5.'], // 243 = 34·7 + 5
  ['dist-poisson', { p_lambda: 'a', type: 'eq', x: '0' }, '0.0497870683679 Con a = 3.'], // e⁻³
  ['det', { A: 'M' }, '-2'],
  ['divisors', { n: 'd' }, 'El número debe ser un número entero.'],
  ['intgcd', { n: 'd,2' }, 'Cada número de la lista debe ser un número entero.'],
  ['heron', { a: 'b' }, 'En el lado a, «b» no es un número.'],
])('with stored letters %s of %o is %s', async (id, changes, answer) => {
  // Set before the form is filled in, as `submit` reads the definitions when it is called. Since t
  // and x have values too, the rows also show that a variable is not replaced by its own stored
  // value.
  calculator.state.vars = { a: '3', r: '5', t: '4', x: '7', d: '1.234', M: '[[1, 2], [3, 4]]' }
  // A value that does not fit its field makes `submit` reject, and the message of that error is
  // compared like an answer.
  const text = await fillIn(id, changes).catch(({ message }) => message)
  expect([text, ...(calculator.current?.result.warnings ?? [])].join(' ')).toBe(answer)
})

// The stored x = 5 must not get into the series, and neither form may alter the derivative that
// follows.
test('what was computed before an operation, and what comes after it, do not disturb each other', async () => {
  line.value = 'x:=5'
  // Awaited, so that the definition is there before the form reads it.
  await calculator.enter()
  expect(await fillIn('taylor')).toBe('x - x^3/6') // x is the variable
  await fillIn('cramer')
  line.value = '\\frac{d}{dx}\\left(x^2\\right)'
  await calculator.enter()
  // The stored x would turn this into 10.
  expect(await answered()).toBe('2*x')
})
