/*
 * Defines word problems as data: each template turns its parameters into a formula in x, an
 * interval and the sentences around them. Parameters arrive in two forms, numbers for the
 * sentences and for choosing between cases, and bracketed texts for the formulas. The caller
 * searches the interval and hands the place and value found back to `answer`, which derives the
 * remaining measures from them. The free problem has the same shape, so it is solved by the same
 * steps.
 */
import { formatCalcNumber } from '../../tools/numbers.ts'
import type { Goal } from './methods.ts'

/** A problem of maxima and minima. Its formulas are typed texts, which keep their numbers exact. */
export interface Problem {
  /**
   * Written in x even when the sentences use another letter, as with the radius r or the price p.
   */
  expr: string
  goal: Goal
  /** The open interval that is searched. */
  ends: readonly [string, string]
  /** The true one, where that is unbounded. */
  exactEnds?: readonly [string, string]
  setup: string[]
  /**
   * Gets the place and the value of the optimum, and is meant for one that is reached.
   */
  answer(x: number, y: number): string
}

/**
 * `Key` ties the parts together: `build` can use just the parameters that `params` declares.
 */
export interface ProblemTemplate<Key extends string = string> {
  id: string
  label: string
  /** A parameter is a size, and must be positive, unless it is `signed`. */
  params: Record<Key, readonly [caption: string, initial: string, signed?: 'signed']>
  /** From the parameters' values, and their texts in brackets. */
  build(values: Record<Key, number>, texts: Record<Key, string>): Problem
}

/**
 * Infers the keys of one template, so that its `build` is checked against them, and then widens
 * the type so that different templates fit in one array.
 */
const template = <Key extends string>(one: ProblemTemplate<Key>) => one as ProblemTemplate

/** A sentence with numbers in it, each to six digits; a negative one after an operator stands in brackets. */
function told(words: TemplateStringsArray, ...values: number[]): string {
  // With no initial value, reduce starts from the first piece of text and at = 1, so values[at -
  // 1] is the number that stands before `word`.
  return words.reduce((text, word, at) => {
    const number = formatCalcNumber(values[at - 1]!)
    // A minus sign and a space before a negative number give «− (−3)» instead of two signs in a
    // row.
    return text + (number.startsWith('−') && /− $/.test(text) ? `(${number})` : number) + word
  })
}

export const TEMPLATES = [
  template({
    id: 'caja',
    label: 'Caja sin tapa de volumen máximo',
    params: { L: ['largo L', '30'], W: ['ancho W', '20'] },
    // The cut must be less than half the shorter side, where the base vanishes: for 30 × 20 the
    // interval is (0, 10) and the best cut about 3.92. The numbers choose the side, but its text
    // goes into the formula.
    build: ({ L, W }, texts) => ({
      expr: `x*(${texts.L}-2*x)*(${texts.W}-2*x)`,
      goal: 'max',
      ends: ['0', `${L < W ? texts.L : texts.W}/2`],
      setup: [
        told`De una lámina de ${L} × ${W} se cortan cuadrados de lado x en las esquinas y se doblan los bordes.`,
        told`Volumen: V(x) = x·(${L} − 2x)·(${W} − 2x), con 0 < x < ${Math.min(L, W) / 2}.`,
      ],
      answer: (x, y) => told`Corte x ≈ ${x}; caja de ${L - 2 * x} × ${W - 2 * x} × ${x}, volumen ≈ ${y}.`,
    }),
  }),
  template({
    id: 'cerca',
    label: 'Cerca rectangular de área máxima',
    params: { P: ['perímetro P', '100'] },
    // The area is zero at both ends of the interval. For P = 100 that is (0, 50), with the best at
    // 25 and an area of 625.
    build: ({ P }, texts) => ({
      expr: `x*(${texts.P}/2-x)`,
      goal: 'max',
      ends: ['0', `${texts.P}/2`],
      setup: [
        told`Perímetro fijo: 2x + 2y = ${P} ⇒ y = ${P / 2} − x.`,
        told`Área: A(x) = x(${P / 2} − x), con 0 < x < ${P / 2}.`,
      ],
      answer: (x, y) => told`x = y ≈ ${x} (un cuadrado); área máxima ≈ ${y}.`,
    }),
  }),
  template({
    id: 'rio',
    label: 'Cerca junto a un río (3 lados)',
    params: { P: ['metros de cerca', '100'] },
    // Two sides are x and the third takes the rest, so x stays below P/2. For 100 metres the best
    // is x = 25, y = 50, with an area of 1250.
    build: ({ P }, texts) => ({
      expr: `x*(${texts.P}-2*x)`,
      goal: 'max',
      ends: ['0', `${texts.P}/2`],
      setup: [
        told`El río hace de cuarto lado: 2x + y = ${P} ⇒ y = ${P} − 2x.`,
        told`Área: A(x) = x(${P} − 2x), con 0 < x < ${P / 2}.`,
      ],
      answer: (x, y) => told`x ≈ ${x}, y ≈ ${P - 2 * x}; área máxima ≈ ${y}.`,
    }),
  }),
  template({
    id: 'lata',
    label: 'Lata cilíndrica de material mínimo',
    params: { V: ['volumen V', '1000'] },
    // Both ends grow with the cube root of V, and so does the best radius, ∛(V/2π) ≈ 0.54·∛V,
    // which therefore lies inside for any positive volume. For 1000 the search covers 1 to 20 and
    // finds about 5.42.
    build: ({ V }, texts) => ({
      expr: `2*pi*x^2+2*${texts.V}/x`,
      goal: 'min',
      ends: [`cbrt(${texts.V})/10`, `2*cbrt(${texts.V})`],
      exactEnds: ['0', 'oo'],
      setup: [
        told`Volumen fijo: πr²h = ${V} ⇒ h = ${V}/(πr²).`,
        told`Área total: A(r) = 2πr² + 2πrh = 2πr² + ${2 * V}/r, con r > 0 (x = r).`,
      ],
      // The height follows from the fixed volume, so it agrees with the radius found: 5.42 gives
      // about 10.84.
      answer: (x, y) => told`r ≈ ${x}, h ≈ ${V / (Math.PI * x * x)} (h = 2r); área mínima ≈ ${y}.`,
    }),
  }),
  template({
    id: 'parabola',
    label: 'Rectángulo bajo la parábola y = c − ax²',
    params: { a: ['a', '1'], c: ['c', '9'] },
    // The upper end is where the parabola meets the axis and the height becomes 0. With a = 1 and
    // c = 9 that is 3; the best x is √3 ≈ 1.73, with height 6.
    build: ({ a, c }, texts) => ({
      expr: `2*x*(${texts.c}-${texts.a}*x^2)`,
      goal: 'max',
      ends: ['0', `sqrt(${texts.c}/${texts.a})`],
      setup: [
        'Base sobre el eje X, vértices superiores en la parábola: (±x, c − ax²).',
        told`Área: A(x) = 2x(${c} − ${a}x²), con 0 < x < √(c/a).`,
      ],
      answer: (x, y) => told`x ≈ ${x} (base ${2 * x}, altura ${c - a * x * x}); área máxima ≈ ${y}.`,
    }),
  }),
  template({
    id: 'distancia',
    label: 'Distancia mínima de un punto a y = ax²',
    params: { a: ['a', '1', 'signed'], px: ['punto x', '0', 'signed'], py: ['punto y', '3', 'signed'] },
    // The root is taken only if a and py share their sign; otherwise the curve does not reach that
    // height and the root could be NaN. For a = 1 and the point (0, 3) the reach is 1.5·√3 ≈ 2.6.
    // If both lengths are 0, as for the origin, 1 replaces an interval without width.
    build({ a, px, py }, texts) {
      // Beyond the point's abscissa and the places where the curve is as high as the point, both squares grow.
      const reach = 1.5 * Math.max(Math.abs(px), a * py > 0 ? Math.sqrt(py / a) : 0) || 1
      return {
        expr: `(x-${texts.px})^2+(${texts.a}*x^2-${texts.py})^2`,
        goal: 'min',
        ends: [`${-reach}`, `${reach}`],
        exactEnds: ['-oo', 'oo'],
        setup: [
          told`Punto de la curva: (x, ${a}x²). Se minimiza D²(x) = (x − ${px})² + (${a}x² − ${py})².`,
          'Minimizar D² equivale a minimizar D (la raíz es creciente) y evita derivar raíces.',
        ],
        // Here y is the squared distance, hence the root. For the point (0, 3) and a = 1, D² =
        // 2.75 gives about 1.66.
        answer(x, y) {
          // The curve is symmetric about x = 0, so a point on that axis has two nearest points
          // unless the nearest is the vertex. The test needs an exact 0, which the search gives by
          // removing its rounding.
          const twin = px === 0 && x !== 0 ? told` Su simétrico, con x ≈ ${-x}, está igual de cerca.` : ''
          return told`Punto más cercano ≈ (${x}, ${a * x * x}); distancia mínima ≈ ${Math.sqrt(y)}.` + twin
        },
      }
    },
  }),
  template({
    id: 'normanda',
    label: 'Ventana normanda de área máxima',
    params: { P: ['perímetro P', '10'] },
    // The term 2x·h is written with h replaced from the perimeter. The upper end is where h
    // becomes 0: for P = 10 about 1.945, beyond the best radius of about 1.4.
    build: ({ P }, texts) => ({
      expr: `x*(${texts.P}-2*x-pi*x)+pi*x^2/2`,
      goal: 'max',
      ends: ['0', `${texts.P}/(2+pi)`],
      setup: [
        'Rectángulo de base 2x y altura h coronado por un semicírculo de radio x.',
        told`Perímetro: 2x + 2h + πx = ${P} ⇒ h = (${P} − 2x − πx)/2.`,
        'Área: A(x) = 2x·h + πx²/2.',
      ],
      // At the best radius the rectangle is as high as the radius, so for P = 10 both numbers read
      // about 1.4.
      answer: (x, y) =>
        told`Radio x ≈ ${x} (= P/(4+π)); altura del rectángulo ≈ ${(P - 2 * x - Math.PI * x) / 2}; área ≈ ${y}.`,
    }),
  }),
  template({
    id: 'semicirculo',
    label: 'Rectángulo inscrito en un semicírculo',
    params: { R: ['radio R', '5'] },
    // At x = R the height is 0, so R itself is the upper end. For R = 5 the best x is about 3.54
    // and the area 25.
    build: ({ R }, texts) => ({
      expr: `2*x*sqrt(${texts.R}^2-x^2)`,
      goal: 'max',
      ends: ['0', texts.R],
      setup: [
        'Vértices superiores en la circunferencia: (±x, √(R² − x²)).',
        told`Área: A(x) = 2x√(${R}² − x²), con 0 < x < ${R}.`,
      ],
      answer: (x, y) => told`x ≈ ${x} (= R/√2); área máxima ≈ ${y} (= R²).`,
    }),
  }),
  template({
    id: 'reciproco',
    label: 'Número positivo más su recíproco',
    params: {},
    // There are no parameters, so the ends are fixed: a finite stretch around the minimum S(1) = 2
    // for the search, and all positive numbers for the exact solution.
    build: () => ({
      expr: 'x+1/x',
      goal: 'min',
      ends: ['0.01', '20'],
      exactEnds: ['0', 'oo'],
      setup: ['S(x) = x + 1/x con x > 0.'],
      answer: (x, y) => told`x ≈ ${x}; suma mínima ≈ ${y}.`,
    }),
  }),
  template({
    id: 'ingreso',
    label: 'Precio de ingreso máximo (demanda lineal)',
    params: { A: ['demanda a precio 0', '100'], B: ['pérdida por unidad de precio', '2'] },
    // The upper end is the price at which demand falls to 0. With A = 100 and B = 2 that is 50;
    // the best price is 25, with 50 units sold and an income of 1250.
    build: ({ A, B }, texts) => ({
      expr: `x*(${texts.A}-${texts.B}*x)`,
      goal: 'max',
      ends: ['0', `${texts.A}/${texts.B}`],
      setup: [told`Demanda q = ${A} − ${B}p; ingreso I(p) = p·q = p(${A} − ${B}p) (x = p).`],
      answer: (x, y) => told`Precio óptimo ≈ ${x}; se venden ${A - B * x} unidades; ingreso ≈ ${y}.`,
    }),
  }),
]

/** What may be searched for. */
export const GOALS = { max: 'máximo', min: 'mínimo' }

/** The problem that the user writes. */
export const freeProblem = ({
  expr,
  a,
  b,
  goal,
}: Record<'expr' | 'a' | 'b', string> & { goal: Goal }): Problem => ({
  expr,
  goal,
  ends: [a, b],
  setup: [`Se busca el ${GOALS[goal]} de f(x) = ${expr} en (${a}, ${b}).`],
  // The goal's name stays outside `told`, which accepts only numbers in its gaps.
  answer: (x, y) => `${GOALS[goal]} ${told`f(x*) ≈ ${y}, en x* ≈ ${x}.`}`,
})
