/*
 * Builds the operation forms for calculus, from transforms and limits to differential equations
 * and complex analysis. Fields read what was typed into text or numbers; a form's build then gets
 * those values along with their LaTeX and returns a submission. Most builds pair a request for the
 * algebra engine with the LaTeX to show, while derivatives of order n, volumes and arc lengths are
 * written out as one LaTeX line. One-sided limits and areas between curves carry their own exec,
 * because they need several engine runs or learn their command from the answer. Input that fits no
 * request is refused with a FormulaError before any run.
 */
import { onlyLetter } from '../../../../domain/cas-commands/letters.ts'
import type { CasRequest, CasSuccess } from '../../../../engines/engine.ts'
import { toCasText } from '../../../../engines/text/cas-text.ts'
import type { DefinedNames } from '../../../../engines/text/defined-names.ts'
import { FormulaError } from '../../../../engines/tree/formula-error.ts'
import {
  choice,
  given,
  letterOf,
  math,
  numberValue,
  type OperationField,
  orUsual,
  parseExpression,
  parseVariable,
  whole,
} from '../fields.ts'
import { form, type OperationSpec } from '../operation.ts'
import {
  type CasSubmission,
  casSubmission,
  firstAnswer,
  lineSubmission,
  numberLatex,
  type OperationSubmission,
  step,
  telling,
} from '../submissions.ts'

/**
 * The default wording suits a function, so fields for a point, a centre or a radius pass their
 * own, such as 'el punto'.
 */
const expression = (label: string, example: string, words = 'la función') =>
  math(label, example, parseExpression, words)
/**
 * The wording stays blank because parseOrder takes just the text and the limit and builds its own
 * message from them: with `most` at 20, 3 is accepted and 21 refused.
 */
const order = (example: string, most: number) =>
  whole(given('Orden n', example, (text) => parseOrder(text, most), ''))
/**
 * Both ends are read as numbers, not as text, since the builds compare them to order the limits of
 * the integral. The keys must stay a and b: integralSign takes the LaTeX of the ends under those
 * names.
 */
const interval = (to: string) => ({
  a: given('Desde x = a', '0', parseEnd, 'a'),
  b: given('Hasta x = b', to, parseEnd, 'b'),
})

/** An end of what two curves enclose; empty, it is where they meet. */
const corner = (label: string, name: string): OperationField<string> => ({
  ...math(label, ''),
  unless: { is: 'corte', found: () => '' },
  // Blank text skips the parser, which leaves areaBetweenCurves a falsy end to test for.
  read: (text, own) => text && parseExpression(text, name, own),
})

/** What f is a function of, whatever it is called. */
const functionVariable = { ...letterOf({ op: 'integrate' }, 'f'), isHidden: true } as const

/** A letter that the algebra engine finds in the equation, unless it is written. */
const otherwiseFound = (label: string, is: string): OperationField<string> => ({
  ...math(label, ''),
  unless: { is, found: () => '' },
  // A blank letter is passed on unparsed, and the implicit derivative then leaves it out of its
  // request.
  read: (text) => text && parseVariable(text, 'cada variable'),
})

/** A function and the point or radius that the tool of complex analysis reads. */
const complexForm = (
  [sub, topic, title, example]: [sub: string, topic: string, title: string, example: string],
  extra: Record<string, OperationField<string>>,
  show: (tex: Record<string, string>) => string,
) =>
  form({
    id: `complex-${sub}`,
    item: `calculo/complejo/${topic}`,
    title,
    fields: { f: expression('f(z)', example), ...extra },
    // `others` holds the extra fields under the keys the engine receives, so renaming one changes
    // the request. The command lists their values by position after f: a contour with centre 0 and
    // radius 1 ends in `, 0, 1)`, which is why the point is declared before the radius.
    build({ f: expr, ...others }, tex) {
      // A new `sub` needs its entry in COMPLEX_COMMANDS, or the command would begin with the word
      // undefined.
      const command = `${COMPLEX_COMMANDS[sub]}(${[expr, ...Object.values(others)].join(', ')})`
      const request = { op: 'complex_an', sub, expr, var: 'z', ...others }
      return casSubmission(request, show(tex), { command })
    },
  })

/** What the notebook calls these tools: a row can be sent there. */
const COMPLEX_COMMANDS: Record<string, string> = {
  laurent: 'laurent',
  singularities: 'polos',
  residue: 'residuo',
  contour: 'contorno',
  cr: 'cauchyriemann',
}

/**
 * The columns are the id, which is also the engine's kind, the place in the catalog, the title,
 * the label of the field, its example, the usual letter and the sign. They are read by position,
 * so a new row must keep this order.
 */
const TRANSFORMS = [
  ['laplace', 'integrales/Laplace', 'Transformada de Laplace', 'f(t)', 't\\,e^{-2t}', 't', '\\mathcal{L}'],
  [
    'ilaplace',
    'integrales/Laplace inversa',
    'Transformada inversa de Laplace',
    'F(s)',
    '\\frac{2}{s^2+4}',
    's',
    '\\mathcal{L}^{-1}',
  ],
  ['fourier', 'integrales/Fourier', 'Transformada de Fourier', 'f(t)', 'e^{-t^2}', 't', '\\mathcal{F}'],
  [
    'z',
    'discretas/transformada Z',
    'Transformada Z',
    'x[n]',
    '\\left(\\frac{1}{2}\\right)^n',
    'n',
    '\\mathcal{Z}',
  ],
] as const

/**
 * Builds one form per row; they share one build because the rows differ in nothing but these seven
 * values.
 */
const transforms = TRANSFORMS.map(([kind, topic, title, label, example, letter, sign]) =>
  form({
    id: kind,
    item: `transformadas/${topic}`,
    title,
    fields: { f: expression(label, example), x: letterOf({ op: 'transform', kind }, 'f') },
    build({ f, x }, tex) {
      // The sign names its variable when it might be in doubt. With Laplace, t gives a plain sign,
      // while another letter is written as a subscript unless onlyLetter(f) returns that same
      // letter.
      const by = [letter, onlyLetter(f)].includes(x) ? '' : `_{${tex.x}}`
      return casSubmission(
        { op: 'transform', kind, expr: f, var: x },
        `${sign}${by}\\left\\{${tex.f}\\right\\}`,
      )
    },
  }),
)

/**
 * This list is evaluated while the module loads, so the const helpers that it calls directly must
 * stay above it. sideLimits, areaBetweenCurves and parseEnd may stand below because function
 * declarations are hoisted. integralSign is a const further down and works because it is read
 * inside build functions alone.
 */
export const calculus: OperationSpec[] = [
  ...transforms,
  form({
    id: 'sidelimits',
    item: 'calculo/limites/límites laterales',
    fields: {
      f: expression('Función', '\\frac{\\left|x\\right|}{x}'),
      x: letterOf({ op: 'limit' }, 'f'),
      a: expression('Punto a', '0', 'el punto'),
    },
    build: sideLimits,
  }),
  form({
    id: 'diffn',
    item: 'calculo/derivadas/derivada de orden n',
    fields: { f: expression('Función', 'x^5'), x: letterOf({ op: 'diff' }, 'f'), n: order('3', 20) },
    // Order 1 is written d/dx without an exponent; order 3 gives d^{3}/dx^{3}. The parentheses
    // make the derivative apply to the whole of a sum.
    build({ n }, { f, x }) {
      const power = n > 1 ? `^{${n}}` : ''
      return lineSubmission(`\\frac{d${power}}{d${x}${power}}\\left(${f}\\right)`)
    },
  }),
  form({
    id: 'implicit',
    item: 'calculo/derivadas/derivada implícita',
    title: 'Derivada implícita dy/dx',
    fields: {
      eq: math('Ecuación', 'x^2+y^2=1'),
      x: otherwiseFound('Variable independiente', 'la que hay'),
      y: otherwiseFound('Variable dependiente', 'la otra'),
    },
    build({ eq, x, y }, tex, own) {
      // Requires exactly one = with something on both sides and no inequality: x^2+y^2=1 passes,
      // while x=y=1, x^2= and x<=1 do not.
      if (!/^[^=<>]+=[^=<>]+$/.test(eq)) {
        throw new FormulaError('Escribe la ecuación con un signo =, como x^2 + y^2 = 1.')
      }
      // Two blank letters are equal as well, hence the test on x first: leaving both to the engine
      // is allowed.
      if (x && x === y) throw new FormulaError('Las dos variables deben ser distintas.')
      // Spreading a blank text adds no key, so the request names just the letters that were
      // written. The title shows dy/dx only when both are known, since otherwise there is no
      // letter to put in it.
      return casSubmission(
        { op: 'diff', expr: toCasText(eq, { own }), ...(x && { var: x }), ...(y && { letters: y }) },
        x && y
          ? `\\frac{d${tex.y}}{d${tex.x}}\\ \\text{en}\\ ${tex.eq}`
          : `\\text{Derivada implícita: } ${tex.eq}`,
      )
    },
  }),
  form({
    id: 'areacurves',
    item: 'calculo/aplicaciones/área entre curvas',
    title: 'Área entre dos curvas',
    fields: {
      f: expression('f(x)', 'x', 'f'),
      g: expression('g(x)', 'x^2', 'g'),
      a: corner('Desde x = a', 'a'),
      b: corner('Hasta x = b', 'b'),
      x: { ...letterOf({ op: 'integrate' }, 'f', 'g'), isHidden: true as const },
    },
    build: areaBetweenCurves,
  }),
  form({
    id: 'revolution',
    item: 'calculo/aplicaciones/sólidos de revolución',
    title: 'Volumen de un sólido de revolución',
    fields: {
      f: expression('f(x)', 'x^2', 'f'),
      ...interval('1'),
      x: functionVariable,
      axis: choice('Gira en torno al', { x: 'eje x', y: 'eje y' }),
    },
    build({ a, b, axis }, tex) {
      // With the y axis, x serves as the radius of a shell, so it can't be negative anywhere in
      // the interval. The smaller end is tested because the ends may be typed in either order:
      // from 2 to -1 is refused too.
      if (axis === 'y' && Math.min(a, b) < 0) {
        throw new FormulaError('Para girar en torno al eje y, el intervalo debe quedar a su derecha: a ≥ 0.')
      }
      // Around the y axis the volume adds shells of radius x and height |f|; around the x axis,
      // discs of radius f. For x^2 from 0 to 1 the integrals are 2πx·x^2, which gives π/2, and
      // π(x^2)^2, which gives π/5.
      const body = axis === 'y' ? `2\\pi ${tex.x}\\left|${tex.f}\\right|` : `\\pi\\left(${tex.f}\\right)^{2}`
      const line = lineSubmission(`${integralSign(a > b, tex)}${body}\\,d${tex.x}`)
      return telling(line, [`Gira en torno al eje ${axis}.`])
    },
  }),
  form({
    id: 'arclength',
    item: 'calculo/aplicaciones/longitud de arco',
    fields: {
      f: expression('f(x)', '\\frac{2}{3}x^{\\frac{3}{2}}', 'f'),
      ...interval('3'),
      x: functionVariable,
    },
    // The derivative is left written inside the root, to be worked out with the rest of the line.
    // In the example the slope is √x, so the integral of √(1+x) from 0 to 3 gives 14/3.
    build({ a, b }, tex) {
      const slope = `\\frac{d}{d${tex.x}}\\left(${tex.f}\\right)`
      return lineSubmission(`${integralSign(a > b, tex)}\\sqrt{1+\\left(${slope}\\right)^{2}}\\,d${tex.x}`)
    },
  }),
  form({
    id: 'taylor',
    item: 'calculo/series/serie de Taylor',
    title: 'Polinomio de Taylor',
    fields: {
      f: expression('Función', '\\sin\\left(x\\right)'),
      x: letterOf({ op: 'series' }, 'f'),
      a: orUsual(expression('Centro a', '0', 'el centro'), '0'),
      n: order('3', 30),
    },
    // The same four values travel twice, by name in the request and by position in the command, so
    // a change to one has to be made in the other.
    build({ f, x, a, n }, tex) {
      const request = { op: 'series', expr: f, var: x, point: a, order: n }
      const show = `\\operatorname{Taylor}\\left(${tex.f},\\ ${tex.x}=${tex.a},\\ n=${n}\\right)`
      return casSubmission(request, show, { command: `series(${f}, ${x}, ${a}, ${n})` })
    },
  }),
  form({
    id: 'dsolve',
    item: 'calculo/edo/resolver EDO',
    title: 'Resolver ecuación diferencial',
    fields: { eq: math('Ecuación (escribe y′ o dy/dx)', '\\frac{dy}{dx}=2xy') },
    // The blank second argument means no initial conditions, and the request then carries no
    // `ics`.
    build: ({ eq }, tex, own) => differentialEquation(eq, '', tex.eq, own),
  }),
  form({
    id: 'ivp',
    item: 'calculo/edo/problema de valor inicial',
    fields: {
      eq: math('Ecuación (escribe y′ o dy/dx)', '\\frac{dy}{dx}=y'),
      ics: math('Condiciones, separadas por comas', 'y\\left(0\\right)=2'),
    },
    build({ eq, ics }, tex, own) {
      // One condition of the form name(point)= anywhere in the text is enough: y(0) = 2 passes
      // once its spaces are dropped, y = 2 does not.
      if (!/\(.*\)=/.test(ics.replace(/\s/g, ''))) {
        throw new FormulaError('Escribe las condiciones iniciales como y(0) = 1.')
      }
      return differentialEquation(eq, toCasText(ics, { own }), `${tex.eq},${tex.ics}`, own)
    },
  }),
  complexForm(
    ['laurent', 'Laurent', 'Serie de Laurent', '\\frac{1}{z\\left(z-1\\right)}'],
    { point: orUsual(expression('Centro', '0', 'el centro'), '0') },
    (tex) => `\\text{Laurent en } z=${tex.point}:\\ ${tex.f}`,
  ),
  complexForm(
    ['singularities', 'singularidades', 'Singularidades', '\\frac{1}{z^2\\left(z-1\\right)}'],
    {},
    (tex) => `\\text{Singularidades de } ${tex.f}`,
  ),
  complexForm(
    ['residue', 'residuos', 'Residuo en un punto', '\\frac{1}{z^2\\left(z-1\\right)}'],
    { point: expression('Punto', '0', 'el punto') },
    (tex) => `\\operatorname{Res}\\left(${tex.f},\\ ${tex.point}\\right)`,
  ),
  complexForm(
    ['contour', 'integral de contorno', 'Integral en una circunferencia', '\\frac{e^z}{z}'],
    {
      point: orUsual(expression('Centro', '0', 'el centro'), '0'),
      r: expression('Radio', '1', 'el radio'),
    },
    (tex) => `\\oint_{\\left|z-\\left(${tex.point}\\right)\\right|=${tex.r}}${tex.f}\\,dz`,
  ),
  complexForm(
    ['cr', 'Cauchy-Riemann', 'Ecuaciones de Cauchy-Riemann', 'z^2'],
    {},
    (tex) => `\\text{Cauchy-Riemann: } ${tex.f}`,
  ),
  form({
    id: 'gamma',
    item: 'calculo/especiales/Gamma',
    title: 'Función Gamma Γ(x)',
    fields: { x: expression('x', '\\frac{1}{2}', 'x') },
    // There is no request of its own for Gamma: the call is evaluated as an ordinary expression.
    // The example, 1/2, has the value √π.
    build: ({ x }, tex) =>
      casSubmission({ op: 'evaluate', expr: `gamma(${x})` }, `\\Gamma\\left(${tex.x}\\right)`),
  }),
]

/**
 * Text that isn't one or two digits becomes 0, which falls below 1 and gets the same refusal as an
 * order out of range: 0, 3.5, -2 and 100 all end there, while ' 7 ' gives 7. A limit above 99
 * would need a wider pattern.
 */
function parseOrder(text: string, highest: number): number {
  const order = /^\d{1,2}$/.test(text.trim()) ? Number(text) : 0
  if (order < 1 || order > highest) {
    throw new FormulaError(`El orden debe ser un entero entre 1 y ${highest}.`)
  }
  return order
}

/** An end of an interval; NaN when it is no number. */
function parseEnd(text: string, words: string, own: DefinedNames): number {
  // Run for its refusal alone, and its result is dropped: text that is no expression throws here,
  // before the conversion. Comparisons with NaN are false, so an end without a numeric value keeps
  // the limits in the order typed.
  parseExpression(text, words, own)
  return numberValue(text)
}

/** The sign of an integral from the smaller end to the greater one. */
const integralSign = (isReversed: boolean, { a, b }: Record<'a' | 'b', string>) =>
  isReversed ? `\\int_{${b}}^{${a}}` : `\\int_{${a}}^{${b}}`

/**
 * The builds receive two records with the same keys: the values as the engine reads them and their
 * LaTeX for display. Mixing them up would still pass the type check.
 */
type Texts<Key extends string> = Record<Key, string>

/**
 * Asks for the limit from the left and from the right and merges both answers into one, with a
 * last step that compares them. For |x|/x at 0 the sides give -1 and 1, so the comparison reads -1
 * ≠ 1.
 */
function sideLimits(
  { f: expr, x: variable, a: point }: Texts<'f' | 'x' | 'a'>,
  tex: Texts<'f' | 'x' | 'a'>,
): OperationSubmission {
  const side = (sign: string) => `${tex.x}\\to ${tex.a}^{${sign}}`
  return {
    kind: 'cas',
    show: `\\lim_{${tex.x}\\to ${tex.a}^{\\pm}}${tex.f}`,
    command: `limit(${expr}, ${variable}, ${point}, +-)`,
    async exec(run) {
      const limit = (dir: '-' | '+') => run({ op: 'limit', expr, var: variable, point, dir })
      // The right side is asked once the left has answered; if either run fails, the whole
      // operation fails.
      const [left, right] = [await limit('-'), await limit('+')]
      // Agreement is judged on the text of the answers, and two undefined sides don't count as
      // agreeing.
      const agree = left.text === right.text && left.text !== 'undefined'
      // Steps that both sides share, recognized by their LaTeX, are told once, in the place they
      // have on the left.
      const shared = new Set(left.steps.map(({ latex }) => latex))
      const told = [...left.steps, ...right.steps.filter(({ latex }) => !shared.has(latex))]
      const comparison = agree
        ? `\\lim_{${tex.x}\\to ${tex.a}}${tex.f}=${left.latex}`
        : `${left.latex}\\ne ${right.latex}`
      // The left answer is only the base: the keys after the spread replace its text, LaTeX,
      // warnings and steps, so the spread must come first. More than five steps are cut down to
      // one per side, and the comparison always closes the list.
      return {
        ...firstAnswer(left),
        text: `${left.text}, ${right.text}`,
        latex: `${side('-')}:\\ ${left.latex},\\quad ${side('+')}:\\ ${right.latex}`,
        warnings: [...new Set([...left.warnings, ...right.warnings])],
        steps: [
          ...(told.length <= 5
            ? told
            : [
                step('Límite por la izquierda', `\\lim_{${side('-')}}${tex.f}=${left.latex}`),
                step('Límite por la derecha', `\\lim_{${side('+')}}${tex.f}=${right.latex}`),
              ]),
          step(
            'Comparar',
            comparison,
            agree
              ? 'Coinciden: es también el límite por los dos lados.'
              : 'No coinciden: el límite no existe.',
          ),
        ],
      }
    },
  }
}

/**
 * Either end may be blank in both records, and that is what sends the region to enclosedArea.
 */
type Region = Texts<'f' | 'g' | 'a' | 'b' | 'x'>

/** What two curves enclose, from the first point where they meet to the last one. */
function enclosedArea({ f, g, a: lower, b: upper, x }: Region, tex: Region): OperationSubmission {
  // Kept in a constant so that exec can write the command into the same object. Whoever needs the
  // command has to read it after the run, from this object and not from an earlier copy.
  const submission: CasSubmission = {
    kind: 'cas',
    show: `\\text{Área entre }${tex.f}\\text{ y }${tex.g}`,
    command: '',
    async exec(run) {
      const answer = await run({ op: 'calc_lab', sub: 'area', expr: f, expr2: g, var: x, lower, upper })
      // The engine must return both ends with this request, or the destructuring throws. For x and
      // x^2, which meet at 0 and 1, the command becomes integrate(Abs((x)-(x^2)), x, 0, 1).
      const [from, to] = answer.ends as [string, string]
      submission.command = `integrate(Abs((${f})-(${g})), ${x}, ${from}, ${to})`
      return answer
    },
  }
  return submission
}

/**
 * With both ends given, integrates |f − g| and also f − g without the bars. Equal sizes mean that
 * the sign never changes, and the second answer, with its steps, is the area. For x and x^2 from 0
 * to 1 both give 1/6; from 0 to 2 they give 1 and -2/3, so the first is reported as a decimal.
 * With an end missing, enclosedArea takes over.
 */
function areaBetweenCurves(region: Region, tex: Region): OperationSubmission {
  const { f, g, a: lower, b: upper, x } = region
  if (!lower || !upper) return enclosedArea(region, tex)
  // The parentheses keep the minus on all of g: with x-1 it is (x)-(x-1).
  const difference = `(${f})-(${g})`
  const integral = (expr: string): CasRequest => ({ op: 'integrate', expr, var: x, lower, upper })
  return {
    kind: 'cas',
    show: `\\int_{${tex.a}}^{${tex.b}}\\left|${tex.f}-\\left(${tex.g}\\right)\\right|\\,d${tex.x}`,
    command: `integrate(Abs(${difference}), ${x}, ${lower}, ${upper})`,
    async exec(run) {
      const absolute = await run(integral(`Abs(${difference})`))
      // This integral is a help and not a need: if it fails, null leaves the absolute one to
      // answer. A failure of the absolute integral above is not caught.
      const signed = await run(integral(difference)).catch(() => null)
      // From right to left an integral is negative; an area never is.
      const area = Math.abs(areaOf(absolute))
      const total = signed ? areaOf(signed) : Number.NaN
      // The tolerance is relative for areas above 1 and a fixed 1e-9 below. A NaN on either side
      // makes the test false, so an answer without a number never counts as constant sign.
      if (signed && Math.abs(Math.abs(total) - area) <= 1e-9 * Math.max(1, area)) {
        // A negative total, from f below g or from reversed ends, is negated by the engine on its
        // text, so -1/6 becomes 1/6 and not a rounded decimal. The steps still come from the
        // integral, with one more for the change of sign.
        const answer = total < 0 ? await run({ op: 'evaluate', expr: `-(${signed.text})` }) : signed
        return {
          ...answer,
          steps: [
            step(
              'Signo constante',
              '\\int_a^b\\left|f-g\\right|dx=\\left|\\int_a^b (f-g)\\,dx\\right|',
              'f − g no cambia de signo en [a, b] (se comprobó numéricamente).',
            ),
            ...signed.steps,
            ...(total < 0 ? [step('Tomar valor absoluto', `A=${answer.latex}`)] : []),
          ],
        }
      }
      // Without a finite number there is nothing to round, so the engine's answer is handed back
      // as it came.
      if (!Number.isFinite(area)) return absolute
      return {
        approx: true,
        text: String(area),
        latex: numberLatex(area),
        numeric: String(area),
        warnings: [
          ...(signed?.warnings ?? []),
          'f − g cambia de signo en [a, b]: el área se calcula numéricamente.',
        ],
        steps: [],
      }
    },
  }
}

/** The first finite number among the decimal value and the text of an answer. */
function areaOf(answer: CasSuccess): number {
  // Blank text must be skipped first, because Number('') is 0 and would pass for an area. A text
  // such as 1/6 is not a number to Number, so it depends on the decimal value; with neither, the
  // result is NaN.
  const found = [answer.numeric, answer.text].find((text) => text?.trim() && Number.isFinite(Number(text)))
  return Number(found ?? Number.NaN)
}

/**
 * Shared by the general solution and the initial value problem; `shown` is LaTeX for display and
 * never reaches the request.
 */
function differentialEquation(
  eq: string,
  ics: string,
  shown: string,
  own: DefinedNames,
): OperationSubmission {
  // The derivative is recognized by a prime after a letter, so dy/dx has to arrive here already
  // written as y'.
  if (!eq.includes('=') || !/[A-Za-z]'/.test(eq)) {
    throw new FormulaError('Escribe una igualdad con una derivada, como dy/dx = 2xy.')
  }
  const request = { op: 'dsolve', expr: toCasText(eq, { own }), ...(ics && { ics }) }
  return casSubmission(request, `\\operatorname{edo}\\left(${shown}\\right)`)
}
