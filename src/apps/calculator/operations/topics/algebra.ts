/*
 * Turns the catalog's algebra topics, and two from trigonometry, into forms whose work goes to the
 * algebra engine. Two tables, one of expression rewrites and one of things to solve, are mapped to
 * forms; polynomial GCD/LCM and partial fractions are written out by hand. Once the fields are
 * read, `build` gets their values and their LaTeX and returns a submission that pairs the request
 * with the line the history shows. Nothing is computed at that point: the engine runs when the
 * submission's `exec` is called. Apart from `polygcd`, which may ask three times and assembles its
 * own steps, each form makes a single request.
 */
import { onlyLetter } from '../../../../domain/cas-commands/letters.ts'
import type { CasRequest } from '../../../../engines/engine.ts'
import { toCasText } from '../../../../engines/text/cas-text.ts'
import { FormulaError } from '../../../../engines/tree/formula-error.ts'
import { choice, letterOf, math, parseExpression, parseVariable, takesEquations } from '../fields.ts'
import { form, type OperationSpec } from '../operation.ts'
import { casSubmission, rows, step } from '../submissions.ts'

/** Operations on one expression, with the words that the history shows; the request, where its name is another one. */
const EXPRESSIONS: [id: string, item: string, title: string, example: string, word: string, CasRequest?][] = [
  ['simplify', 'algebra/expresiones/simplificar', 'Simplificar', '\\frac{x^2-1}{x-1}', 'simplificar'],
  ['expand', 'algebra/expresiones/expandir', 'Expandir', '\\left(x+1\\right)^3', 'expandir'],
  ['factor', 'algebra/expresiones/factorizar', 'Factorizar', 'x^3-x', 'factorizar'],
  [
    'rationalize',
    'algebra/expresiones/racionalizar',
    'Racionalizar',
    '\\frac{2}{\\sqrt{3}-1}',
    'racionalizar',
    { op: 'radicals', sub: 'rationalize' },
  ],
  [
    'trigsimp',
    'trigonometria/identidades/simplificar trigonométrica',
    'Simplificar expresión trigonométrica',
    '\\frac{1-\\cos^2\\left(x\\right)}{\\sin\\left(x\\right)}',
    'simplificar',
    { op: 'simplify' },
  ],
]

/**
 * A row without a request of its own uses its id as the engine's `op`, so the ids `simplify`,
 * `expand` and `factor` must stay names that the engine knows. `rationalize` and `trigsimp` bring
 * their own request, which leaves their ids free.
 */
const expressions = EXPRESSIONS.map(([id, item, title, example, word, request = { op: id }]) =>
  form({
    id,
    item,
    title,
    fields: { f: math('Expresión', example, parseExpression, 'la expresión') },
    // Only a request with a `sub` spells out its command, here `racionalizar(…)`; for the others
    // `casSubmission` derives the command from the request.
    build: ({ f }, tex) =>
      casSubmission({ ...request, expr: f }, `\\operatorname{${word}}\\left(${tex.f}\\right)`, {
        ...(request.sub && { command: `${word}(${f})` }),
      }),
  }),
)

/** What is solved: how its fields are called, and the signs that it must have. */
const EQUATIONS = {
  equation: ['Ecuación', 'Incógnita', /=/, 'Escribe la ecuación con su signo =, como x^2 = 4.'],
  system: [
    'Ecuaciones, separadas por comas',
    'Incógnitas',
    /=.*,.*=/,
    'Escribe al menos dos ecuaciones separadas por comas: x + y = 3, x − y = 1.',
  ],
  inequality: ['Inecuación', 'Incógnita', /[<>]/, 'Escribe la inecuación con <, >, ≤ o ≥, como x^2 < 4.'],
} as const

/**
 * The second entry picks the row of `EQUATIONS` with the labels and the required signs, so three
 * different forms share the rules of `equation`. The id matters too: `csolve` is compared by name
 * in `build`.
 */
const SOLVED = [
  ['solve', 'equation', 'algebra/ecuaciones/resolver ecuación', 'x^2-5x+6=0'],
  ['csolve', 'equation', 'algebra/ecuaciones/resolver en ℂ', 'x^2+2x+5=0'],
  ['system', 'system', 'algebra/ecuaciones/sistema de ecuaciones', '2x+3y=7,x-y=1'],
  ['inequality', 'inequality', 'algebra/ecuaciones/inecuación', 'x^2-4<0'],
  ['trigsolve', 'equation', 'trigonometria/identidades/ecuación trigonométrica', '2\\sin\\left(x\\right)=1'],
] as const

const solved = SOLVED.map(([id, kind, item, example]) => {
  const [label, unknowns, signs, missing] = EQUATIONS[kind]
  return form({
    id,
    item,
    fields: {
      eq: { ...math(label, example), ...(kind === 'system' && { takes: takesEquations }) },
      x: {
        ...math(unknowns, ''),
        unless: {
          is: kind === 'system' ? 'las que hay' : 'la que hay',
          // Asked only while the unknown is blank. It sees the texts of the fields read so far, so
          // `eq` has to stay declared before `x`.
          found: ({ eq = '' }) => onlyLetter(eq),
        },
      },
    },
    build({ eq, x }, tex, own) {
      // Checked before any request is made, so a missing sign gets a sentence with an example. For
      // a system the pattern wants an equals sign on both sides of some comma: `x+y=3` alone is
      // refused, `x+y=3,x-y=1` passes.
      if (!signs.test(eq)) throw new FormulaError(missing)
      const isComplex = id === 'csolve'
      const request: CasRequest = { op: 'solve', expr: toCasText(eq, { own }) }
      // With no unknown written or found, the request goes out without `var`, and the history line
      // below leaves out the comma as well. Otherwise each name between commas is checked on its
      // own, so `x,y` becomes `x, y`.
      if (x)
        request.var = x
          .split(',')
          .map((name) => parseVariable(name, 'la incógnita'))
          .join(', ')
      if (isComplex) request.domain = 'complex'
      return casSubmission(
        request,
        `\\operatorname{${isComplex ? 'csolve' : 'resolver'}}\\left(${tex.eq}${x && `,${tex.x}`}\\right)`,
      )
    },
  })
})

export const algebra: OperationSpec[] = [
  ...expressions,
  ...solved,
  form({
    id: 'polygcd',
    item: 'algebra/expresiones/MCD y MCM de polinomios',
    title: 'MCD y MCM de polinomios',
    fields: {
      p: math('Polinomio P', 'x^2-1', parseExpression, 'el polinomio P'),
      q: math('Polinomio Q', 'x^2-3x+2', parseExpression, 'el polinomio Q'),
      op: choice('Calcular', { gcd: 'MCD (máximo común divisor)', lcm: 'MCM (mínimo común múltiplo)' }),
    },
    // `op` serves twice: its keys `gcd` and `lcm` are sent to the engine as they are, and they
    // choose the Spanish word for the history and the command.
    build({ p, q, op }, tex) {
      const polynomials = [p, q]
      const word = op === 'gcd' ? 'mcd' : 'mcm'
      return {
        kind: 'cas',
        show: `\\operatorname{${word}}\\left(${tex.p},${tex.q}\\right)`,
        command: `${word}(${polynomials.join(', ')})`,
        async exec(run) {
          const answer = await run({ op, expr: polynomials.join(', ') })
          // Steps from the engine win, and the two extra requests are spared. Without them, P and
          // Q are factored one after the other to explain the result.
          if (answer.steps.length) return answer
          const lines: string[] = []
          for (const [i, expr] of polynomials.entries()) {
            const { latex } = await run({ op: 'factor', expr })
            lines.push(`${i ? 'Q' : 'P'}=${latex}`)
          }
          const why =
            op === 'gcd'
              ? 'Los factores comunes, con el menor exponente.'
              : 'Todos los factores, con el mayor exponente.'
          // Only the steps are replaced; text, LaTeX and the rest remain those of the first
          // request, so the explanation cannot change the result.
          return {
            ...answer,
            steps: [
              step('Factorizar', rows(...lines)),
              step('Elegir los factores', `\\operatorname{${word}}(P,Q)=${answer.latex}`, why),
            ],
          }
        },
      }
    },
  }),
  form({
    id: 'apart',
    item: 'algebra/expresiones/fracciones parciales',
    fields: {
      f: math('Fracción', '\\frac{5x-4}{x^2-x-2}', parseExpression, 'la fracción'),
      x: letterOf({ op: 'apart' }, 'f'),
    },
    build: ({ f, x }, tex) =>
      casSubmission(
        { op: 'apart', expr: f, var: x },
        `\\operatorname{fracciones}\\left(${tex.f},${tex.x}\\right)`,
      ),
  }),
]
