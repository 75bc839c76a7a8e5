/*
 * Builds the list of geometry operations: measures of plane figures and solids, the regular
 * polygon, and the distance, midpoint and line for two points. The figure operations share one
 * builder, which looks up the chosen figure in a table, checks its measures and puts them into
 * that figure's LaTeX formula. The polygon and the midpoint are worked out here in floating-point
 * numbers, while the line through two points goes to the algebra engine unless it is vertical. A
 * point travels both as numbers, for comparisons and averages, and as the text that was written,
 * for formulas.
 */
import { recognizeClosedForm } from '../../../../engines/numeric/closed-form.ts'
import { FormulaError } from '../../../../engines/tree/formula-error.ts'
import {
  choice,
  given,
  listItems,
  parseNumberList,
  parsePoint,
  parsePositiveNumber,
  parseSingleNumber,
  whole,
  withoutBrackets,
} from '../fields.ts'
import { form, type OperationSpec } from '../operation.ts'
import {
  decimalAnswer,
  factorLatex,
  latexOf,
  lineSubmission,
  localSubmission,
  numberLatex,
  numberText,
  type OperationSubmission,
  rows,
  step,
  takenBy,
  telling,
  tupleLatex,
} from '../submissions.ts'
import { heronLatex, solveTriangleSides } from './trigonometry.ts'

/**
 * A figure: its name with the measures that it takes, how many they are, the formula that they go into, and what refuses
 * measures that no such figure has.
 */
type Figure = [
  label: string,
  count: number,
  formula: (...measures: string[]) => string,
  check?: (a: number, b: number, c: number) => unknown,
]

/**
 * Measures reach these formulas already bracketed, so writing two side by side means a product:
 * b=3, h=4 gives (3)(4). The keys are the values of the figure field. The triangle given by its
 * sides also carries a check, since three positive lengths need not close into a triangle.
 */
const AREAS = {
  circulo: ['Círculo: r', 1, (r) => `\\pi${r}^{2}`],
  triangulo: ['Triángulo: b, h', 2, (b, h) => `\\frac{1}{2}${b}${h}`],
  lados: ['Triángulo: lados a, b, c', 3, heronLatex, solveTriangleSides],
  rectangulo: ['Rectángulo: b, h', 2, (b, h) => `${b}${h}`],
  trapecio: ['Trapecio: B, b, h', 3, (B, b, h) => `\\frac{${B}+${b}}{2}${h}`],
  rombo: ['Rombo: D, d', 2, (D, d) => `\\frac{${D}${d}}{2}`],
} satisfies Record<string, Figure>

/**
 * These are total areas, bases included. The cone takes its height and derives the slant: r=3, h=4
 * gives a slant of 5 and an area of 3·(3+5)π = 24π.
 */
const SOLID_AREAS = {
  esfera: ['Esfera: r', 1, (r) => `4\\pi${r}^{2}`],
  cilindro: ['Cilindro: r, h', 2, (r, h) => `2\\pi${r}\\left(${r}+${h}\\right)`],
  cono: ['Cono: r, h', 2, (r, h) => `\\pi${r}\\left(${r}+\\sqrt{${r}^{2}+${h}^{2}}\\right)`],
  cubo: ['Cubo: a', 1, (a) => `6${a}^{2}`],
} satisfies Record<string, Figure>

const PERIMETERS = {
  circulo: ['Circunferencia: r', 1, (r) => `2\\pi${r}`],
  triangulo: ['Triángulo: a, b, c', 3, (a, b, c) => `${a}+${b}+${c}`, solveTriangleSides],
  rectangulo: ['Rectángulo: b, h', 2, (b, h) => `2${b}+2${h}`],
  regular: ['Polígono regular: n, lado', 2, (n, side) => `${n}${side}`],
} satisfies Record<string, Figure>

/**
 * The pyramid takes the area of its base, not a side, so one formula serves whatever shape the
 * base has.
 */
const VOLUMES = {
  esfera: ['Esfera: r', 1, (r) => `\\frac{4}{3}\\pi${r}^{3}`],
  cilindro: ['Cilindro: r, h', 2, (r, h) => `\\pi${r}^{2}${h}`],
  cono: ['Cono: r, h', 2, (r, h) => `\\frac{1}{3}\\pi${r}^{2}${h}`],
  caja: ['Ortoedro (caja): a, b, c', 3, (a, b, c) => `${a}${b}${c}`],
  piramide: ['Pirámide: área de la base, h', 2, (B, h) => `\\frac{1}{3}${B}${h}`],
} satisfies Record<string, Figure>

const measureForm = (
  id: string,
  topic: string,
  title: string,
  example: string,
  figures: Record<string, Figure>,
): OperationSpec =>
  form({
    id,
    item: `geometria/${topic}`,
    title,
    fields: {
      fig: choice(
        'Figura',
        Object.fromEntries(Object.entries(figures).map(([key, [label]]) => [key, label])),
      ),
      m: {
        ...given('Medidas (en el orden de la figura)', example),
        // Looks up the number of measures for the figure currently chosen, so it changes with the
        // `fig` field.
        takes: ({ fig }) => [figures[fig!]![1]],
      },
    },
    build({ fig, m }) {
      const [label, count, formula, check] = figures[fig]!
      // The measures are kept as written for the formula; empty items are dropped before counting.
      const measures = listItems(withoutBrackets(m)).filter(Boolean)
      // The count is tested first, because the formula and the check both take their arguments by
      // position.
      if (measures.length !== count) {
        const wanted = count === 1 ? 'una medida' : `${count} medidas separadas por comas`
        throw new FormulaError(`Para «${label}» escribe ${wanted}.`)
      }
      const numbers = parseNumberList(m, 'las medidas')
      if (numbers.some((measure) => measure <= 0)) throw new FormulaError('Las medidas deben ser positivas.')
      // Both figures with a check take three measures, which is what makes the cast valid. The
      // result is ignored, so a check can refuse only by throwing.
      check?.(...(numbers as [number, number, number]))
      // Brackets keep each measure whole: a radius written 1+2 is squared as (1+2)², not as 1+2².
      const line = lineSubmission(formula(...measures.map((measure) => `\\left(${latexOf(measure)}\\right)`)))
      // The formula names neither the figure nor its measures.
      return telling(line, [takenBy(label, measures)])
    },
  })

const points = (example: string) => ({
  P: given('Punto P', '\\left(1,2\\right)', readPoint, 'el punto P'),
  Q: given('Punto Q', `\\left(${example}\\right)`, readPoint, 'el punto Q'),
})

export const geometry: OperationSpec[] = [
  measureForm('areas', 'plana/áreas', 'Áreas de figuras planas', '3', AREAS),
  measureForm('perims', 'plana/perímetros', 'Perímetros', '3', PERIMETERS),
  form({
    id: 'polygon',
    item: 'geometria/plana/polígonos',
    title: 'Polígono regular',
    fields: {
      n: whole(given('Número de lados n', '6', parseSingleNumber, 'el número de lados')),
      l: given('Lado', '2', parsePositiveNumber, 'el lado'),
    },
    build({ n: count, l: side }) {
      // NaN and fractions fail Number.isInteger, and fewer than 3 sides would put a meaningless
      // angle into the tangent below.
      if (!(Number.isInteger(count) && count >= 3)) {
        throw new FormulaError('Un polígono tiene al menos 3 lados (entero).')
      }
      // With 6 sides of length 2: apothem 2/(2·tan 30°) ≈ 1.732, perimeter 12, area 12·1.732/2 ≈
      // 10.392.
      const apothem = side / (2 * Math.tan(Math.PI / count))
      const perimeter = count * side
      const area = (perimeter * apothem) / 2
      const n = (x: number) => numberLatex(x, 8)
      return localSubmission(`\\text{Polígono regular: } n=${count},\\ \\ell=${n(side)}`, numberText(area), {
        ...decimalAnswer(area),
        latex: `A=${n(area)},\\ P=${n(perimeter)},\\ a_p=${n(apothem)}`,
        steps: [
          step(
            'Apotema',
            rows(
              'a_p=\\frac{\\ell}{2\\tan(\\pi/n)}',
              `a_p=\\frac{${n(side)}}{2\\tan(\\pi/${count})}=${n(apothem)}`,
            ),
            'La apotema va del centro al punto medio de un lado.',
          ),
          step('Perímetro', `P=n\\cdot\\ell=${n(perimeter)}`),
          step(
            'Área',
            rows('A=\\frac{P\\cdot a_p}{2}', `A=\\frac{${n(perimeter)}\\cdot ${n(apothem)}}{2}=${n(area)}`),
            'Son n triángulos con un lado de base y la apotema de altura.',
          ),
        ],
      })
    },
  }),
  measureForm('volumes', 'espacio/volúmenes', 'Volúmenes', '2', VOLUMES),
  measureForm('solidareas', 'espacio/áreas de sólidos', 'Áreas de sólidos', '2', SOLID_AREAS),
  form({
    id: 'distance',
    item: 'geometria/analitica/distancia',
    title: 'Distancia entre dos puntos',
    fields: points('4,6'),
    build({ P, Q }) {
      const [x1, y1, x2, y2] = [...P.texts, ...Q.texts].map(latexOf)
      // The coordinate being subtracted is bracketed so that a negative one keeps its sign. For
      // (1,2) and (4,6) this is √(3²+4²) = 5.
      return lineSubmission(
        `\\sqrt{\\left(${x2}-\\left(${x1}\\right)\\right)^{2}+\\left(${y2}-\\left(${y1}\\right)\\right)^{2}}`,
      )
    },
  }),
  form({
    id: 'midpoint',
    item: 'geometria/analitica/punto medio',
    fields: points('4,7'),
    build({ P: { at: P, texts: first }, Q: { at: Q, texts: second } }) {
      // The average is taken from the numbers, while the heading shows the coordinates as typed.
      // (1,2) and (4,7) give 2.5 and 4.5.
      const [x, y] = [middle(P[0], Q[0]), middle(P[1], Q[1])]
      const text = `(${x.text}, ${y.text})`
      const half = (a: number, b: number) => `\\frac{${numberLatex(a)}+${factorLatex(numberLatex(b))}}{2}`
      return localSubmission(`M\\left(${tupleLatex(first)},\\ ${tupleLatex(second)}\\right)`, text, {
        text,
        // As a vector, it can be computed with.
        store: `[${x.text}, ${y.text}]`,
        latex: `M=\\left(${x.latex},\\ ${y.latex}\\right)`,
        steps: [
          step(
            'Fórmula',
            rows(
              'M=\\left(\\frac{x_1+x_2}{2},\\ \\frac{y_1+y_2}{2}\\right)',
              `M=\\left(${half(P[0], Q[0])},\\ ${half(P[1], Q[1])}\\right)`,
              `M=\\left(${x.latex},\\ ${y.latex}\\right)`,
            ),
          ),
        ],
      })
    },
  }),
  form({
    id: 'line2p',
    item: 'geometria/analitica/recta',
    title: 'Recta por dos puntos',
    fields: points('3,8'),
    build: lineThroughPoints,
  }),
]

/**
 * Handles three cases in order: equal points are refused, a vertical line is answered on the spot,
 * and the rest becomes an expansion request.
 */
function lineThroughPoints({ P, Q }: Record<'P' | 'Q', ReturnType<typeof readPoint>>): OperationSubmission {
  const isUpright = P.at[0] === Q.at[0]
  // Equal points also share their x, so this test has to come before the vertical case.
  if (isUpright && P.at[1] === Q.at[1]) {
    throw new FormulaError('Los dos puntos son iguales: hay infinitas rectas.')
  }
  const [[x1, y1], [x2, y2]] = [P.texts, Q.texts]
  const show = `\\text{recta por } ${tupleLatex(P.texts)}\\ \\text{y}\\ ${tupleLatex(Q.texts)}`
  if (isUpright) {
    return localSubmission(show, `x=${x1}`, {
      text: `x=${x1}`,
      latex: `x=${latexOf(x1)}\\quad\\text{(recta vertical)}`,
    })
  }
  // Built from the written coordinates, each subtracted one in brackets. For (1,2) and (3,8) it is
  // (8-(2))/(3-(1))*(x-(1))+(2), which expands to 3x-1. The vertical case has already returned, so
  // the divisor is not zero.
  const expr = `(${y2}-(${y1}))/(${x2}-(${x1}))*(x-(${x1}))+(${y1})`
  const difference = (a: string, b: string) => `${latexOf(a)}-${factorLatex(latexOf(b))}`
  return {
    kind: 'cas',
    show,
    command: `expand(${expr})`,
    // Only the LaTeX gains "y=" and the steps are replaced; the other fields of the engine's
    // answer pass through as they came.
    async exec(run) {
      const line = await run({ op: 'expand', expr })
      const formula = 'y-y_1=m\\,(x-x_1),\\quad m=\\frac{y_2-y_1}{x_2-x_1}'
      const slope = `m=\\frac{${difference(y2, y1)}}{${difference(x2, x1)}}`
      return {
        ...line,
        latex: `y=${line.latex}`,
        steps: [step('Punto-pendiente', rows(formula, slope, `y=${line.latex}`))],
      }
    },
  }
}

/** A point in numbers, and as it was written. */
function readPoint(text: string, words: string) {
  // Parsing comes first so that a malformed point throws before its text is split; the cast to a
  // pair relies on that.
  const at = parsePoint(text, words)
  return { at, texts: listItems(withoutBrackets(text)) as [x: string, y: string] }
}

/** A decimal where it is exact, otherwise a fraction or a root. */
function middle(a: number, b: number) {
  // A decimal text that reads back as the same number is kept: (1+4)/2 stays 2.5. Otherwise a
  // closed form is sought, and if none is found the decimal serves after all.
  const value = (a + b) / 2
  const text = numberText(value)
  const exact = Number(text) === value ? null : recognizeClosedForm(value)
  return exact ?? { text, latex: numberLatex(value) }
}
