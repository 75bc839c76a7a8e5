import { optionsOf } from '../../../../kit/frames/controls.ts'
import { formTool } from '../../tools/form-tool.ts'
import { asFormula, asNumber, optional } from '../../tools/reading.ts'
import { fourierSeriesRun } from './fourier.ts'
import { taylorSeriesRun } from './taylor.ts'

const DEGREE = { key: 'order', label: 'grado n', w: 'xs', empty: '6' } as const
const ESTIMATE = { empty: 'sin estimar' } as const

export const SERIES_TOOLS = [
  formTool('Serie de Maclaurin (alrededor de 0)', {
    id: 'maclaurin',
    label: 'Maclaurin',
    help: 'Taylor en a = 0. El grado se puede subir hasta 30; con un punto se comparan ahí f y Tₙ.',
    fields: [
      { key: 'expr', label: 'f(x) =', def: 'exp(x)', w: 'f', read: asFormula('x') },
      DEGREE,
      { key: 'x1', label: 'punto x =', def: '0.5', w: 's', read: optional(asNumber), ...ESTIMATE },
    ],
    examples: [
      ['eˣ', 'exp(x)'],
      ['sen x', 'sin(x)'],
      ['cos x', 'cos(x)'],
      ['ln(1 + x)', 'ln(1+x)'],
      ['1/(1 − x)', '1/(1-x)'],
      ['arctan x', 'atan(x)'],
      ['√(1 + x)', 'sqrt(1+x)'],
      ['e^(−x²)', 'exp(-x^2)'],
    ],
    run: (getCas, values) => taylorSeriesRun(getCas, { ...values, point: '0' }),
  }),
  formTool('Serie de Taylor (alrededor de x = a)', {
    id: 'taylor',
    label: 'Taylor',
    help: 'Tₙ(x) = Σ f⁽ᵏ⁾(a)/k! (x − a)ᵏ. Se dibujan f y Tₙ; la línea vertical marca el centro a.',
    fields: [
      { key: 'expr', label: 'f(x) =', def: 'ln(x)', w: 'f', read: asFormula('x') },
      { key: 'point', label: 'a =', def: '1', w: 'xs', read: optional(asNumber) },
      DEGREE,
      { key: 'x1', label: 'punto x =', def: '1.5', w: 's', read: optional(asNumber), ...ESTIMATE },
    ],
    examples: [
      ['ln x en 1', 'ln(x)', '1', '4', '1.5'],
      ['√x en 4', 'sqrt(x)', '4', '3', '4.2'],
      ['sen x en π/2', 'sin(x)', 'pi/2', '6', '2'],
      ['1/x en 2', '1/x', '2', '5', '2.5'],
      ['eˣ en 1', 'exp(x)', '1', '5', '1.3'],
    ],
    run: taylorSeriesRun,
  }),
  formTool('Serie de Fourier (completa, de senos o de cosenos)', {
    id: 'fourierS',
    label: 'Fourier',
    help: 'f en (−L, L) (o en (0, L) para medio rango). Si escribes f₂, f vale f₁ en (−L, 0) y f₂ en (0, L). N = términos de la suma parcial dibujada.',
    fields: [
      { key: 'expr', label: 'f₁(x) =', def: '-1', w: 'f', read: asFormula('x') },
      {
        key: 'expr2',
        label: 'f₂(x) =',
        def: '1',
        w: 's',
        read: optional(asFormula('x')),
        empty: 'f₁',
        when: ({ kind }) => kind === 'full',
      },
      { key: 'L', label: 'L =', w: 'xs', read: optional(asNumber), empty: 'π' },
      {
        key: 'kind',
        label: 'tipo',
        options: optionsOf({
          full: 'Completa en (−L, L)',
          sin: 'De senos en (0, L)',
          cos: 'De cosenos en (0, L)',
        }),
      },
      { key: 'N', label: 'N', def: '9', w: 'xs' },
    ],
    examples: [
      ['onda cuadrada', '-1', '1', '', 'full', '9'],
      ['diente de sierra x', 'x', '', '', 'full', '10'],
      ['x² (par)', 'x^2', '', '', 'full', '6'],
      ['|x|', 'abs(x)', '', '', 'full', '6'],
      ['senos de x en (0, π)', 'x', '', '', 'sin', '10'],
      ['cosenos de x en (0, 1)', 'x', '', '1', 'cos', '5'],
      ['pulso (0 y x)', '0', 'x', '', 'full', '12'],
    ],
    run: fourierSeriesRun,
  }),
]
