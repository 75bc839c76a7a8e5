/*
 * Declares four form tools as data: fields with their defaults, and examples that fill them. A
 * field's `read` turns the typed text into what the engine takes, and `optional` wraps the reader
 * of a field that may stay empty. Three tools name the engine's `sub` and leave the request to
 * `formTool`; related rates has its own `run`, because its three fields can only be understood
 * together. After its caption, an example lists one value per field in the order of `fields`, so
 * reordering fields means reordering examples.
 */
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { formTool } from '../../tools/form-tool.ts'
import { asFormula, asNumber, optional } from '../../tools/reading.ts'
import { runCalcLab } from '../../tools/requests.ts'
import { compileZero, readRelatedRates } from './equations.ts'

/**
 * Shared by the fields that take a plain function of x. The theorems use `compileZero` instead,
 * which also takes an equation: x^3 = 10 is read as (x^3) - (10), and a final = 0 is dropped.
 */
const ofX = asFormula('x')

/** What derivatives tell of a function, and of the magnitudes that it stands for. */
export const APPLIED_FORMS = [
  formTool('Teoremas de Rolle, del valor medio y de Bolzano', {
    id: 'theorem',
    label: 'Teoremas',
    sub: 'theorem',
    help: 'Comprueba las hipótesis en [a, b] una por una. Si se cumplen, halla el punto c que el teorema asegura; si no, dice cuál falla.',
    fields: [
      {
        key: 'kind',
        label: 'teorema',
        options: optionsOf({ rolle: 'Rolle', mean: 'Valor medio', bolzano: 'Bolzano' }),
      },
      { key: 'expr', label: 'f(x) =', def: 'x^2-4x+3', w: 'f', read: (text) => compileZero(text).casText },
      { key: 'a', label: 'a', def: '1', w: 'xs', read: asNumber },
      { key: 'b', label: 'b', def: '3', w: 'xs', read: asNumber },
    ],
    examples: [
      ['Rolle: x² − 4x + 3', 'rolle', 'x^2-4x+3', '1', '3'],
      ['Rolle: |x| (falla)', 'rolle', 'abs(x)', '-1', '1'],
      ['valor medio: x³ − x', 'mean', 'x^3-x', '0', '2'],
      ['valor medio: √x', 'mean', 'sqrt(x)', '0', '4'],
      ['Bolzano: cos x − x', 'bolzano', 'cos(x)-x', '0', '1'],
      ['Bolzano: 1/x (falla)', 'bolzano', '1/x', '-1', '1'],
    ],
  }),
  formTool('Aproximación lineal y diferenciales', {
    id: 'linear',
    label: 'Aproximación lineal',
    sub: 'linear',
    help: 'L(x) = f(a) + f′(a)·(x − a). Elige un a donde f sea fácil de calcular, cerca del punto que quieres estimar.',
    fields: [
      { key: 'expr', label: 'f(x) =', def: 'sqrt(x)', w: 'f', read: ofX },
      { key: 'point', label: 'a =', def: '4', w: 's', read: asNumber },
      {
        key: 'x1',
        label: 'punto x =',
        def: '4.1',
        w: 's',
        read: optional(asNumber),
        empty: 'sin estimar',
      },
    ],
    examples: [
      ['√4.1', 'sqrt(x)', '4', '4.1'],
      ['∛26', 'cbrt(x)', '27', '26'],
      ['sen 0.1', 'sin(x)', '0', '0.1'],
      ['ln 1.2', 'ln(x)', '1', '1.2'],
    ],
  }),
  formTool('Razones de cambio relacionadas', {
    id: 'related',
    label: 'Razones relacionadas',
    help: "Escribe la ecuación que liga las magnitudes y los datos del instante, separados por «;»: x = 3 es un valor y x' = 2 (o dx/dt = 2) su razón de cambio. Un valor que falte se saca de la ecuación.",
    fields: [
      { key: 'equation', label: 'ecuación', def: 'x^2+y^2=25', w: 'f' },
      { key: 'data', label: 'datos', def: "x=3; x'=2", w: 'f' },
      { key: 'find', label: 'razón de', w: 's', empty: 'la que falta' },
    ],
    examples: [
      ['escalera', 'x^2+y^2=25', "x=3; x'=2", 'y'],
      ['globo', 'V=4/3*pi*r^3', "r=5; V'=100", 'r'],
      ['depósito cónico', 'V=pi*h^3/12', "h=3; V'=2", 'h'],
      ['dos coches', 'z^2=x^2+y^2', "x=3; y=4; x'=-50; y'=60", 'z'],
      ['ángulo de elevación', 'tan(θ)=h/100', "h=100; h'=5", 'θ'],
    ],
    // The fields carry no readers, so `readRelatedRates` gets the raw texts, and its errors are
    // thrown before any request is made. For the ladder, x=3 goes to the values, x'=2 to the
    // rates, and y is sought. With `find` empty, the one letter without a rate is taken: in the
    // example of the two cars, x and y have rates, which leaves z. Two or more such letters give
    // an error that asks which rate is wanted.
    run: (getCas, values) => runCalcLab(getCas, { sub: 'related', ...readRelatedRates(values) }),
  }),
  formTool('Análisis marginal (costo, ingreso y utilidad)', {
    id: 'marginal',
    label: 'Análisis marginal',
    sub: 'marginal',
    help: 'La derivada del costo estima lo que cuesta una unidad más. Con el precio de venta p(x) da también el ingreso, la utilidad y su máximo.',
    fields: [
      { key: 'cost', label: 'costo C(x) =', def: '0.01x^2+5x+200', w: 'f', read: ofX },
      {
        key: 'price',
        label: 'precio p(x) =',
        def: '20-0.02x',
        w: 'f',
        read: optional(ofX),
        empty: 'solo el costo',
      },
      { key: 'point', label: 'unidades', def: '100', w: 's', read: asNumber },
    ],
    examples: [
      ['demanda lineal', '0.01x^2+5x+200', '20-0.02x', '100'],
      ['precio fijo', 'x^3-12x^2+60x+100', '60', '5'],
      ['solo el costo', '500+3x+0.02x^2', '', '50'],
      ['economía de escala', '100+40sqrt(x)', '', '25'],
    ],
  }),
]
