import type { CasRequest } from '../../../../engines/engine.ts'
import { FormulaError } from '../../../../engines/text/formula-error.ts'
import { toCasText } from '../../../../engines/text/line-plans.ts'
import { choice, math, parseExpression, parseVariable } from '../fields.ts'
import { form, type OperationSpec } from '../operation.ts'
import { casSubmission, rows, step } from '../submissions.ts'

/** In a form about expressions these are letters, whatever values the user gave them. */
const LETTERS = ['x', 'y', 'z', 't']

/** An operation on one expression. The history shows it as the command that can also be typed, if there is one. */
const expressionForm = (
  [id, item, title, example, show]: [id: string, item: string, title: string, example: string, show: string],
  request: (expr: string) => CasRequest,
): OperationSpec =>
  form({
    id,
    item,
    title,
    fields: { f: math('Expresión', example, parseExpression, 'la expresión') },
    build({ f }, tex) {
      const shown = `\\operatorname{${show}}\\left(${tex.f}\\right)`
      const asked = request(f)
      const named = asked.sub && { command: `${show}(${asked.expr})` }
      return casSubmission(asked, shown, { letters: LETTERS, ...named })
    },
  })

/** An equation, or several, with what to solve for. */
const solveForm = (
  [id, item, title, label, example, unknowns]: [
    id: string,
    item: string,
    title: string,
    label: string,
    example: string,
    unknowns: string,
  ],
  { signs = /[=<>]/, missing, domain }: { signs?: RegExp; missing: string; domain?: 'complex' },
): OperationSpec =>
  form({
    id,
    item,
    title,
    fields: {
      eq: math(label, example),
      x: math(unknowns.includes(',') ? 'Incógnitas' : 'Incógnita', unknowns),
    },
    build({ eq, x }, tex) {
      if (!signs.test(eq)) throw new FormulaError(missing)
      const names = x.split(',').map((name) => parseVariable(name, 'la incógnita'))
      const request: CasRequest = { op: 'solve', expr: toCasText(eq), var: names.join(', ') }
      if (domain) request.domain = domain
      return casSubmission(
        request,
        `\\operatorname{${domain ? 'csolve' : 'resolver'}}\\left(${tex.eq},${tex.x}\\right)`,
      )
    },
  })

const WITHOUT_EQUALS = 'Escribe la ecuación con su signo =, como x^2 = 4.'

export const algebra: OperationSpec[] = [
  expressionForm(
    ['simplify', 'algebra/expresiones/simplificar', 'Simplificar', '\\frac{x^2-1}{x-1}', 'simplificar'],
    (expr) => ({ op: 'simplify', expr }),
  ),
  expressionForm(
    ['expand', 'algebra/expresiones/expandir', 'Expandir', '\\left(x+1\\right)^3', 'expandir'],
    (expr) => ({ op: 'expand', expr }),
  ),
  expressionForm(
    ['factor', 'algebra/expresiones/factorizar', 'Factorizar', 'x^3-x', 'factorizar'],
    (expr) => ({ op: 'factor', expr }),
  ),
  form({
    id: 'polygcd',
    item: 'algebra/expresiones/MCD y MCM de polinomios',
    title: 'MCD y MCM de polinomios',
    fields: {
      p: math('Polinomio P', 'x^2-1', parseExpression, 'el polinomio P'),
      q: math('Polinomio Q', 'x^2-3x+2', parseExpression, 'el polinomio Q'),
      op: choice('Calcular', { gcd: 'MCD (máximo común divisor)', lcm: 'MCM (mínimo común múltiplo)' }),
    },
    build({ p, q, op }, tex) {
      const polynomials = [p, q]
      const word = op === 'gcd' ? 'mcd' : 'mcm'
      return {
        kind: 'cas',
        show: `\\operatorname{${word}}\\left(${tex.p},${tex.q}\\right)`,
        command: `${word}(${polynomials.join(', ')})`,
        bound: LETTERS,
        async exec(run) {
          const answer = await run({ op, expr: polynomials.join(', ') })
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
    title: 'Fracciones parciales',
    fields: {
      f: math('Fracción', '\\frac{5x-4}{x^2-x-2}', parseExpression, 'la fracción'),
      x: math('Variable', 'x', parseVariable, 'la variable'),
    },
    build: ({ f, x }, tex) =>
      casSubmission(
        { op: 'apart', expr: f, var: x },
        `\\operatorname{fracciones}\\left(${tex.f},${tex.x}\\right)`,
      ),
  }),
  expressionForm(
    [
      'rationalize',
      'algebra/expresiones/racionalizar',
      'Racionalizar',
      '\\frac{2}{\\sqrt{3}-1}',
      'racionalizar',
    ],
    (expr) => ({ op: 'radicals', sub: 'rationalize', expr }),
  ),
  solveForm(
    ['solve', 'algebra/ecuaciones/resolver ecuación', 'Resolver ecuación', 'Ecuación', 'x^2-5x+6=0', 'x'],
    { signs: /=/, missing: WITHOUT_EQUALS },
  ),
  solveForm(['csolve', 'algebra/ecuaciones/resolver en ℂ', 'Resolver en ℂ', 'Ecuación', 'x^2+2x+5=0', 'x'], {
    signs: /=/,
    missing: WITHOUT_EQUALS,
    domain: 'complex',
  }),
  solveForm(
    [
      'system',
      'algebra/ecuaciones/sistema de ecuaciones',
      'Sistema de ecuaciones',
      'Ecuaciones, separadas por comas',
      '2x+3y=7,x-y=1',
      'x,y',
    ],
    {
      signs: /=.*,.*=/,
      missing: 'Escribe al menos dos ecuaciones separadas por comas: x + y = 3, x − y = 1.',
    },
  ),
  solveForm(['inequality', 'algebra/ecuaciones/inecuación', 'Inecuación', 'Inecuación', 'x^2-4<0', 'x'], {
    signs: /[<>]/,
    missing: 'Escribe la inecuación con <, >, ≤ o ≥, como x^2 < 4.',
  }),
  expressionForm(
    [
      'trigsimp',
      'trigonometria/identidades/simplificar trigonométrica',
      'Simplificar expresión trigonométrica',
      '\\frac{1-\\cos^2\\left(x\\right)}{\\sin\\left(x\\right)}',
      'simplificar',
    ],
    (expr) => ({ op: 'simplify', expr }),
  ),
  solveForm(
    [
      'trigsolve',
      'trigonometria/identidades/ecuación trigonométrica',
      'Ecuación trigonométrica',
      'Ecuación',
      '2\\sin\\left(x\\right)=1',
      'x',
    ],
    { signs: /=/, missing: WITHOUT_EQUALS },
  ),
]
