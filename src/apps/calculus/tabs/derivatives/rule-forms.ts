/*
 * Declares the forms of the derivative tools: the general n-th derivative and the other rules.
 * Nothing is computed here. A form names its request in sub, and gives each text field a reader
 * that turns the typed text into what is sent. A row of examples holds a caption and then values
 * in the order of the fields, so moving or inserting a field means changing every row below it.
 * Rows may stop early when the remaining fields have no default or are hidden. The implicit
 * example without a point spells out two blanks, because x₀ and y₀ default to 3 and 4.
 */
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { formTool } from '../../tools/form-tool.ts'
import { asFormula, asNumber, optional, orElse } from '../../tools/reading.ts'
import { equationSides } from './equations.ts'

/**
 * Reader shared by the fields whose formula depends on x. Forms with other variables build their
 * own: x and y for an implicit equation, t for a parametric curve, x and t for the integrand of
 * Leibniz.
 */
const ofX = asFormula('x')
/**
 * For numbers that may be left blank, such as a point or the ends of a branch. It goes together
 * with the empty text of the field, which tells the reader what a blank means there ("sin punto",
 * "−∞"). A number the calculation cannot do without, like y₀ of the inverse, uses asNumber
 * directly, and the order of the n-th derivative falls back to 1 through orElse.
 */
const ifGiven = optional(asNumber)
/**
 * Condition for the fields u, v and n of the Leibniz form. It compares the current value of the
 * field keyed kind with an option key, so the key product must stay the same in optionsOf, here
 * and in the example rows.
 */
const isProduct = ({ kind }: Record<string, string>) => kind === 'product'
/**
 * Counterpart of isProduct for the integrand and its two limits. As kind holds a single value, the
 * two groups are not wanted at the same time. Hidden fields still keep their place in the
 * examples: the row for (x²·eˣ)⁽⁵⁾ first carries sin(t^2), 0 and x^2 for the integral, and only
 * then x^2, exp(x) and 5 for u, v and n.
 */
const isIntegral = ({ kind }: Record<string, string>) => kind === 'integral'

/** What most people come for. */
export const DERIVATIVE_FORM = formTool('Derivada con pasos, de cualquier orden', {
  id: 'higher',
  label: 'Derivada',
  sub: 'higher',
  help: 'Deriva n veces seguidas, hasta 20. Con un punto da además el valor de la última derivada.',
  fields: [
    { key: 'expr', label: 'f(x) =', def: 'x^2*sin(x)', w: 'f', read: ofX },
    { key: 'order', label: 'orden n', w: 'xs', read: orElse('1', asNumber), empty: '1', counts: true },
    { key: 'point', label: 'punto x =', w: 's', read: ifGiven, empty: 'sin punto' },
  ],
  examples: [
    ['x²·sen x', 'x^2*sin(x)'],
    ['x·eˣ', 'x*exp(x)', '3'],
    ['sen 2x', 'sin(2x)', '4'],
    ['ln x en 1', 'ln(x)', '5', '1'],
    ['x⁵ − 2x³', 'x^5-2x^3', '3'],
    ['1/(1 − x) en 0', '1/(1-x)', '4', '0'],
  ],
})

/** The other ways of finding a derivative. */
export const RULE_FORMS = [
  formTool('Derivada por definición', {
    id: 'diff_def',
    label: 'Definición',
    sub: 'diff_def',
    help: 'f′(x) es el límite de (f(x + h) − f(x))/h cuando h → 0. Con un punto se calcula f′ ahí, o se ve por qué no existe.',
    fields: [
      { key: 'expr', label: 'f(x) =', def: 'x^2+3x', w: 'f', read: ofX },
      { key: 'point', label: 'punto x =', w: 's', read: ifGiven, empty: 'sin punto' },
    ],
    examples: [
      ['x² + 3x', 'x^2+3x'],
      ['1/x', '1/x'],
      ['√x', 'sqrt(x)'],
      ['sen x', 'sin(x)'],
      ['x³ en 2', 'x^3', '2'],
      ['|x| en 0', 'abs(x)', '0'],
    ],
  }),
  formTool('Derivación implícita', {
    id: 'implicit',
    label: 'Implícita',
    sub: 'implicit',
    help: 'Deriva los dos lados de una ecuación en x e y, y despeja y′. Con un punto (x₀, y₀) de la curva da también su tangente.',
    fields: [
      {
        key: 'expr',
        label: 'ecuación',
        def: 'x^2+y^2=25',
        w: 'f',
        // An equation is not a formula, so each side is read separately and the results are joined
        // again with an equals sign: x^2+y^2=25 is read as x^2+y^2 and as 25. Both sides may
        // contain x and y. The arrow function also keeps the index that map passes along from
        // reaching the reader as its second argument.
        read: (text) =>
          equationSides(text)
            .map((side) => asFormula('x', 'y')(side, ''))
            .join(' = '),
      },
      { key: 'px', label: 'x₀', def: '3', w: 'xs', read: ifGiven, empty: 'sin punto' },
      { key: 'py', label: 'y₀', def: '4', w: 'xs', read: ifGiven, empty: 'sin punto' },
    ],
    examples: [
      ['circunferencia', 'x^2+y^2=25', '3', '4'],
      ['folio de Descartes', 'x^3+y^3=6x*y', '3', '3'],
      ['elipse girada', 'x^2+x*y+y^2=7', '1', '2'],
      ['astroide', 'x^(2/3)+y^(2/3)=5', '8', '1'],
      ['y + sen y = x', 'y+sin(y)=x', '', ''],
    ],
  }),
  formTool('Derivación logarítmica', {
    id: 'logdiff',
    label: 'Logarítmica',
    sub: 'logdiff',
    help: 'Para potencias con x en el exponente y productos largos: se toman logaritmos, se deriva y se despeja y′.',
    fields: [{ key: 'expr', label: 'y =', def: 'x^x', w: 'f', read: ofX }],
    examples: [
      ['xˣ', 'x^x'],
      ['x^(sen x)', 'x^sin(x)'],
      ['(1 + x²)ˣ', '(1+x^2)^x'],
      ['producto y cociente', 'x^2*sqrt(x+3)/(x^2+1)^3'],
    ],
  }),
  formTool('Derivada de la función inversa', {
    id: 'inverse_diff',
    label: 'Inversa',
    sub: 'inverse_diff',
    help: '(f⁻¹)′(y₀) = 1/f′(x₀), con f(x₀) = y₀: no hace falta despejar la inversa. Si f repite valores, elige la rama con [a, b].',
    fields: [
      { key: 'expr', label: 'f(x) =', def: 'x^3+x', w: 'f', read: ofX },
      { key: 'value', label: 'y₀', def: '2', w: 'xs', read: asNumber },
      { key: 'a', label: 'a', w: 'xs', read: ifGiven, empty: '−∞' },
      { key: 'b', label: 'b', w: 'xs', read: ifGiven, empty: '∞' },
    ],
    examples: [
      ['x³ + x', 'x^3+x', '2'],
      ['x + eˣ', 'x+exp(x)', '1'],
      ['arcsen en 1/2', 'sin(x)', '1/2', '-pi/2', 'pi/2'],
      ['x² con x ≥ 0', 'x^2', '4', '0', '5'],
      ['x³ (tangente vertical)', 'x^3', '0'],
    ],
  }),
  formTool('Derivada de una curva paramétrica', {
    id: 'param_diff',
    label: 'Paramétrica',
    sub: 'param_diff',
    help: 'dy/dx = y′(t)/x′(t), y la segunda derivada. Con un valor de t da también la tangente en ese punto.',
    fields: [
      { key: 'x', label: 'x(t) =', def: '3cos(t)', w: 'f', read: asFormula('t') },
      { key: 'y', label: 'y(t) =', def: '2sin(t)', w: 'f', read: asFormula('t') },
      {
        key: 'point',
        label: 'punto t =',
        def: 'pi/4',
        w: 's',
        read: ifGiven,
        empty: 'sin punto',
      },
    ],
    examples: [
      ['elipse', '3cos(t)', '2sin(t)', 'pi/4'],
      ['cicloide', 't-sin(t)', '1-cos(t)', 'pi/2'],
      ['lazo', 't^2', 't^3-3t', '1'],
      ['astroide', 'cos(t)^3', 'sin(t)^3', 'pi/4'],
    ],
  }),
  formTool('Reglas de Leibniz (integral y producto)', {
    id: 'leibniz',
    label: 'Leibniz',
    sub: 'leibniz',
    help: 'Deriva G(x) = ∫ f(x, t) dt entre a(x) y b(x) sin calcular la integral, o halla de una vez la derivada n-ésima de un producto.',
    fields: [
      {
        key: 'kind',
        label: 'derivar',
        said: false,
        options: optionsOf({ integral: 'una integral', product: 'un producto, n veces' }),
      },
      {
        key: 'expr',
        label: 'f(x, t) =',
        def: 'sin(t^2)',
        w: 'f',
        read: asFormula('x', 't'),
        when: isIntegral,
      },
      { key: 'lower', label: 'a(x) =', def: '0', w: 's', read: ofX, when: isIntegral },
      { key: 'upper', label: 'b(x) =', def: 'x^2', w: 's', read: ofX, when: isIntegral },
      { key: 'u', label: 'u(x) =', def: 'x^2', w: 'f', read: ofX, when: isProduct },
      { key: 'v', label: 'v(x) =', def: 'exp(x)', w: 'f', read: ofX, when: isProduct },
      { key: 'order', label: 'orden n', def: '5', w: 'xs', read: asNumber, counts: true, when: isProduct },
    ],
    examples: [
      ['∫ sen t² hasta x²', 'integral', 'sin(t^2)', '0', 'x^2'],
      ['dos límites variables', 'integral', 'exp(-t^2)', 'x', '2x'],
      ['x en el integrando', 'integral', 'exp(x*t)/t', '1', '2'],
      ['(x²·eˣ)⁽⁵⁾', 'product', 'sin(t^2)', '0', 'x^2', 'x^2', 'exp(x)', '5'],
      ['(x³·sen x)⁽⁴⁾', 'product', 'sin(t^2)', '0', 'x^2', 'x^3', 'sin(x)', '4'],
    ],
  }),
]
