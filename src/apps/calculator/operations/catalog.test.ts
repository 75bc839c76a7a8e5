/*
 * Runs the calculator's operations the way a filled-in form would and compares what comes out. A
 * case names an operation and gives only the fields that differ from its example; `submitted`
 * merges both and hands them to `submissionOf`. The helpers around it catch what is thrown and
 * return its message, so one table can hold results and another refusals. Later tests go over the
 * whole list of forms and over the menu, so an operation or a topic word added elsewhere is tested
 * here without a new case.
 */
import { expect, test, vi } from 'vitest'
import { examController } from '../../../shell/exam/controller.ts'
import { catalogMenu, operations } from './catalog.ts'
import type { OperationField } from './fields.ts'
import { type FormSpec, submissionOf } from './operation.ts'
import type { Answer } from './submissions.ts'

/** What an operation asks for when its example has other data, given as LaTeX. */
function submitted(id: string, changes: Record<string, string>) {
  // Operations without fields are passed over even when the id matches, because they have no
  // example to fill in.
  const spec = operations.find((operation) => operation.fields && operation.id === id)
  if (!spec?.fields) throw new Error(`There is no form «${id}».`)
  // The `value` of a field is its example, which is what keeps the cases below short.
  const examples = Object.entries<OperationField>(spec.fields).map(([key, { value }]) => [key, value])
  // The changes are spread last so that they replace the example of the same key.
  return submissionOf(spec, { ...Object.fromEntries(examples), ...changes })
}

/** What an operation that needs no algebra engine makes of that. */
function answer(id: string, changes: Record<string, string>): Answer | string {
  try {
    const submission = submitted(id, changes)
    // Another kind of submission becomes a short string, so a case that expects an answer fails by
    // naming the kind it got.
    return submission.kind === 'local' ? submission.answer : `${submission.kind} submission`
  } catch (error) {
    return (error as Error).message
  }
}

test.each([
  ['periodic', { x: '-2.\\left(3\\right)' }, '-7/3'],
  ['periodic', { x: '0.\\overline{142857}' }, '1/7'],
  ['contfrac', { x: '3' }, '[3]'],
  ['contfrac', { x: '-\\frac{7}{3}' }, '[-3; 1, 2]'],
  ['contfrac', { x: '3.14' }, '[3; 7, 7]'],
  ['bases', { n: 'ff', from: '16' }, '11111111'],
  ['bits', { a: '5', op: 'left', b: '70' }, '5902958103587056517120'], // 5·2⁷⁰
  ['refangle', { x: '270' }, '90'],
  ['refangle', { x: "200^{\\circ}30'" }, '20.5'],
  ['sines', { a: '10', A: '30^{\\circ}', B: "45^{\\circ}30'15''" }, '14.2660283766'], // 20·sin 45.5041…°
  ['dms', { x: '-0.5' }, '-0°30\'0"'],
  ['dms', { x: '59.99999999' }, '60°0\'0"'],
  ['angconv', { x: '\\pi', from: 'rad' }, '180'],
  ['midpoint', { P: '\\left(-\\frac13,0\\right)', Q: '\\left(0,1\\right)' }, '(-1/6, 0.5)'],
  ['line2p', { Q: '\\left(1,9\\right)' }, 'x=1'],
  ['divisors', { n: '-12' }, '{1, 2, 3, 4, 6, 12}'],
  ['divisors', { n: '99999999999973' }, '{1, 99999999999973}'], // the largest prime below 10¹⁴
  ['intgcd', { n: '12,-18,27' }, '3'],
  ['intgcd', { n: '4,6,10', op: 'mcm' }, '60'],
  ['modular', { b: '-2', e: '3', m: '5' }, '2'],
  ['desc', { L: '2,4,4,5,7,9,10', method: 'r7' }, '5.85714285714'],
  ['desc', { L: '7,5\\,6\\,8,25\\,9' }, '7.6875'],
  ['intgcd', { n: '1.200\\,18' }, '6'],
  ['dist-binomial', { p_p: '\\frac12', type: 'between', x: '4', b: '6' }, '0.65625'], // 672/1024
  ['dist-normal', { type: 'quantile', q: '0.975', x: '5\\;2' }, '1.95996398454'], // x isn't asked for
])('%s of %o is %s', (id, changes, text) => {
  // Only `text` is compared. A refusal is a plain string and cannot match, so it fails the case.
  expect(answer(id, changes)).toMatchObject({ text })
})

// Several cases sit right on a limit: sides 1, 2, 3 are refused because 1 + 2 only equals 3, and
// angles of 100° and 80° because they leave nothing for the third. `reg-poly` has two limits with
// different messages: 11 breaks the one from 1 to 10, while 9 passes that and breaks the one from
// 1 to 8.
test.each([
  ['periodic', { x: '0.16' }, 'Escribe el periodo entre paréntesis: 0.1(6) = 0.1666…'],
  ['contfrac', { x: '\\frac10' }, 'El denominador no puede ser 0.'],
  ['bases', { n: '9', from: '8' }, '«9» no es una cifra válida en base 8.'],
  ['triangle', { a: '1', b: '2', c: '3' }, 'Esos lados no forman un triángulo (desigualdad triangular).'],
  ['triangle', { a: '-1' }, 'El lado a debe ser positivo.'],
  ['sines', { A: '100', B: '80' }, 'Los ángulos deben ser positivos y sumar menos de 180°.'],
  ['areas', { fig: 'trapecio', m: '2,3' }, 'Para «Trapecio: B, b, h» escribe 3 medidas separadas por comas.'],
  ['areas', { fig: 'lados', m: '1,2,9' }, 'Esos lados no forman un triángulo (desigualdad triangular).'],
  ['distance', { P: '3' }, 'Escribe el punto P como (x, y).'],
  ['line2p', { Q: '\\left(1,2\\right)' }, 'Los dos puntos son iguales: hay infinitas rectas.'],
  ['taylor', { n: '31' }, 'El orden debe ser un entero entre 1 y 30.'],
  ['linsolve', { b: '5,1,2' }, 'b debe ser una columna con tantas filas como A.'],
  ['solve', { eq: 'x^2-4' }, 'Escribe la ecuación con su signo =, como x^2 = 4.'],
  ['factor', { f: '' }, 'Escribe la expresión.'],
  ['divisors', { n: '2.5' }, 'El número debe ser un número entero.'],
  [
    'divisors',
    { n: '5\\;2' },
    '«5 2»: dos números separados por un espacio. Para multiplicar usa ×; para los miles agrupa de a tres cifras (10 000 000) o escríbelos juntos.',
  ],
  ['reg-poly', { g: '11' }, 'El grado debe ser un entero entre 1 y 10.'],
  ['corr', { X: '1,2,3,4,5' }, 'Las listas X e Y deben tener la misma longitud (5 y 6).'],
  ['desc', { L: '1,a' }, 'En los datos, «a» no es un número.'],
  [
    'triangle',
    { a: '2\\,3' },
    '«2 3»: dos números separados por un espacio. Para multiplicar usa ×; para los miles agrupa de a tres cifras (10 000 000) o escríbelos juntos.',
  ],
  ['dist-normal', { x: '' }, 'Escribe un solo número en x.'],
  ['divisors', { n: '0' }, '0 tiene infinitos divisores.'],
  ['reg-poly', { g: '9' }, 'El grado del polinomio debe ser un entero entre 1 y 8.'],
  ['dist-normal', { type: 'between', x: '3', b: '1' }, 'En P(a ≤ X ≤ b) hace falta que a ≤ b.'],
])('%s of %o is refused: %s', (id, changes, message) => {
  // The whole message is compared, so a change of wording in an operation has to be made here too.
  expect(answer(id, changes)).toBe(message)
})

// The same comma can part items or mark decimals. `6,4` gives the triangle its two measures,
// whereas in `1\,2,5\,-3` the spaces part the items and 2,5 is one number. In the system, the
// comma in 0,5x is decimal and the one before x−2y starts the second equation.
test.each([
  ['areas', { fig: 'triangulo', m: '6,4' }, { latex: String.raw`\frac{1}{2}\left(6\right)\left(4\right)` }],
  ['areas', { fig: 'rombo', m: '5.5,4' }, { latex: String.raw`\frac{\left(5.5\right)\left(4\right)}{2}` }],
  ['laplace', { f: '0,5t' }, { command: 'laplace(0.5*t, t)' }],
  ['dot', { u: '1\\,2,5\\,-3' }, { show: String.raw`\left(1,\ 2.5,\ -3\right)\cdot \left(4,\ 5,\ 6\right)` }],
  ['system', { eq: '0,5x+y=2,x-2y=1' }, { command: 'solve(0.5*x+y=2, x-2*y=1)' }],
])('%s of %o parts its items where the operation needs them', (id, changes, asked) => {
  // Nothing is caught here: a refusal throws and fails the test with its own message.
  expect(submitted(id, changes)).toMatchObject(asked)
})

// With one letter in the equation the command names it as the unknown; with two, no unknown is
// named.
test.each([
  ['n^2=16', 'solve(n^2=16, n)'],
  ['n*k=8', 'solve(n*k=8)'],
])(
  'of %s only the letter that stands alone is named: among several, the one without a value counts',
  (eq, command) => {
    expect(submitted('solve', { eq })).toMatchObject({ command })
  },
)

// A point followed by three digits depends on the operation and on the digits: 12.345 stays a
// decimal in `percent` but is 12345 in `compound`, and 12.000 is twelve thousand in the first
// case. For `areas`, one expected measure makes `1,5` a decimal, and a rectangle reads `1,5\,4` as
// 1.5 and 4. The `cosines` case shows that 1.049,95 is accepted as a side, since the complaint is
// about the angle.
test.each([
  ['percent', { p: '6,5\\%', c: '12.000' }, String.raw`\frac{6.5}{100}\cdot\left(12000\right)`],
  ['percent', { c: '12.345' }, String.raw`\frac{15}{100}\cdot\left(12.345\right)`],
  ['cosines', { a: '1.049,95', C: '0' }, 'El ángulo C debe estar entre 0° y 180°.'],
  ['areas', { m: '1,5' }, String.raw`\pi\left(1.5\right)^{2}`],
  ['areas', { m: '12\\,000' }, String.raw`\pi\left(12000\right)^{2}`],
  ['areas', { fig: 'rectangulo', m: '1,5\\,4' }, String.raw`\left(1.5\right)\left(4\right)`],
  [
    'diffn',
    { f: '0,5x^{2}+\\max\\left(1;2\\right)', n: '1' },
    String.raw`\frac{d}{dx}\left(0.5x^{2}+\max\left(1;2\right)\right)`,
  ],
  ['convert', { x: '12.000\\,m', unit: 'km' }, String.raw`12.000\,m\to km`],
  ['compound', { c: '12.345', n: '1' }, String.raw`12345\left(1+\frac{5}{100}\right)^{1}`],
])('%s of %o computes the line %s', (id, changes, latex) => {
  expect(lineOf(id, changes)).toBe(latex)
})

/**
 * Gives the LaTeX of a line submission, the message of a refusal, or `false` for any other kind of
 * submission, which matches no expected text.
 */
function lineOf(id: string, changes: Record<string, string>) {
  try {
    const submission = submitted(id, changes)
    return submission.kind === 'line' && submission.latex
  } catch (error) {
    return (error as Error).message
  }
}

/**
 * The type guard lets the test below read `form.fields` without checking it again.
 */
const forms = operations.filter((operation): operation is FormSpec => operation.fields !== undefined)

// Each numeric field of each form is filled in twice, once with decimal commas and once with
// points, while the other fields keep their examples. Both submissions have to come out the same.
test.each(forms.map((form) => [form.id, form] as const))('%s reads decimal commas as points', (_, form) => {
  const fields = Object.entries<OperationField>(form.fields)
  const examples = Object.fromEntries(fields.map(([key, { value }]) => [key, value]))
  // The submission is compared as JSON, so its command, answer and displayed LaTeX are covered at
  // once. A refusal is compared by its message, which must then be the same for both marks.
  const asked = (key: string, value: string) => {
    try {
      // A list is shown as it was written.
      return JSON.stringify(submissionOf(form, { ...examples, [key]: value })).replaceAll(',25', '.25')
    } catch (error) {
      return (error as Error).message
    }
  }
  for (const [key, { value, options }] of fields) {
    // A field with fixed options takes no free number, and an example without digits has nothing
    // to rewrite.
    if (options || !/\d/.test(value)) continue
    // Commas of the example turn into semicolons first, so that an inserted comma can only be a
    // decimal mark. The pattern leaves out numbers that already have a point and those right after
    // `^`, `{` or `_`: 3x^{2}+1 becomes 3,25x^{2}+1,25 with its exponent untouched.
    const written = (mark: string) =>
      value.replaceAll(',', ';').replace(/(?<![\d.^{_])\d+(?![\d.])/g, (digits) => `${digits}${mark}25`)
    const found = asked(key, written(','))
    // What has two readings may be refused, by a question.
    if (!found.startsWith('¿')) expect(found).toBe(asked(key, written('.')))
  }
})

// The two `flatMap` calls open categories and then topics, which leaves one entry per word. An
// entry without `run` is one that `catalogMenu` found no answer for or found locked.
test('every topic of the menu leads to an operation or to an app', () => {
  const topics = catalogMenu({ openOp() {}, openApp() {} })
    .flatMap((category) => category.submenu!())
    .flatMap((topic) => topic.submenu!())
  expect(topics.filter(({ run }) => !run)).toEqual([])
})

test('the summary names its outliers', () => {
  // The quartiles are 2.5 and 7.5, so the fences lie 1.5 · 5 = 7.5 beyond them, at −5 and 15, and
  // only 100 falls outside.
  expect(answer('desc', { L: '1,2,3,4,5,6,7,8,100' })).toMatchObject({
    warnings: ['Atípicos (fuera de las vallas -5 y 15): 100'],
  })
})

test('an exam without the algebra engine offers only what works there', () => {
  // Every engine now counts as blocked, whichever name is asked for. The app locks are not
  // touched.
  vi.spyOn(examController, 'isEngineBlocked').mockReturnValue(true)
  const menu = catalogMenu({ openOp: () => {}, openApp: () => {} })
  // Opens one topic by its visible labels and returns the labels of its disabled entries, so the
  // names must match the taxonomy exactly.
  const locked = (category: string, topic: string) =>
    menu.find(({ label }) => label === category)!.submenu!().find(({ label }) => label === topic)!
      .submenu!().flatMap(({ label, disabled }) => (disabled ? [label] : []))
  expect(locked('Álgebra', 'Ecuaciones e inecuaciones')).toContain('Resolver ecuación')
  expect(locked('Cálculo', 'Integrales')).toContain('Integral definida')
  // The counterpart of the two checks above: a topic that needs no algebra engine must not lose a
  // single entry.
  expect(locked('Aritmética', 'Constantes matemáticas')).toEqual([])
})
