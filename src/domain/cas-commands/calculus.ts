/*
 * Describes commands of calculus, functions, transforms and complex variable as plain data: the
 * texts people see, the fields they fill in, and the operation each command stands for. The
 * catalog joins these sections with the others into one list, which is searched by operation and
 * fixed fields to write a request back as a line. Field keys also decide which spoken clauses a
 * command accepts. Labels and hints can be reworded freely, whereas a change to `op`, `fixed`, a
 * key or the order of the fields changes how requests are matched or written.
 */
import { type CasCommandSection, examples, expressionField, limitPointField, variableField } from './spec.ts'

/**
 * No command here has fixed fields, so each is recognized by its operation alone. Field order is
 * argument order: a summation of k^2 over k from 1 to n is written `suma(k^2, k, 1, n)`. The
 * limits of `integrar` have a placeholder and no value, since leaving both out is a request of its
 * own, the primitive. In `limite`, the side `+-` is left out of the written line. `derivar` has no
 * field for a point, yet the clause reader accepts one for the operation `diff`.
 */
export const CALCULUS: CasCommandSection = {
  id: 'calculo',
  label: 'Cálculo',
  commands: [
    {
      id: 'c-diff',
      name: 'derivar',
      label: 'Derivada',
      op: 'diff',
      topic: 'calculo/derivadas',
      fields: [
        expressionField('sin(x)^2', 'Función'),
        variableField(),
        { key: 'order', label: 'Orden', value: '1' },
      ],
      examples: examples([
        ['sen² x', 'sin(x)^2'],
        ['(ln x)/x', 'ln(x)/x'],
        ['x²y³ respecto de y', { expr: 'x^2*y^3', var: 'y' }],
        ['tercera de x⁴', { expr: 'x^4', order: '3' }],
      ]),
      hint: 'Las demás letras se toman como constantes: así salen las derivadas parciales.',
    },
    {
      id: 'c-integrate',
      name: 'integrar',
      label: 'Integral',
      op: 'integrate',
      topic: 'calculo/integrales',
      fields: [
        expressionField('x^2*sin(x)', 'Función'),
        variableField(),
        { key: 'lower', label: 'Desde', placeholder: 'sin límites: indefinida' },
        { key: 'upper', label: 'Hasta', placeholder: 'oo es infinito' },
      ],
      examples: examples([
        ['∫ x² sen x dx', 'x^2*sin(x)'],
        ['∫ ln x dx', 'ln(x)'],
        ['∫ sen x dx de 0 a π', { expr: 'sin(x)', lower: '0', upper: 'pi' }],
        ['∫ 1/x² dx de 1 a ∞', { expr: '1/x^2', lower: '1', upper: 'oo' }],
      ]),
      hint: 'Con los dos límites da la integral definida; sin ellos, la primitiva.',
    },
    {
      id: 'c-limit',
      name: 'limite',
      label: 'Límite',
      op: 'limit',
      topic: 'calculo/limites',
      fields: [
        expressionField('sin(x)/x', 'Función'),
        variableField(),
        limitPointField,
        { key: 'dir', label: 'Lado', value: '+-', options: ['+-', '+', '-'] },
      ],
      examples: examples([
        ['sen x / x en 0', 'sin(x)/x'],
        ['(x² − 4)/(x − 2) en 2', { expr: '(x^2-4)/(x-2)', point: '2' }],
        ['(1 + 1/x)ˣ en ∞', { expr: '(1+1/x)^x', point: 'oo' }],
        ['x/(x − 2) en 2 por la izquierda', { expr: 'x/(x-2)', point: '2', dir: '-' }],
      ]),
      hint: 'El signo + es el lado derecho y − el izquierdo. Escribe oo para infinito.',
    },
    {
      id: 'c-series',
      name: 'taylor',
      english: 'Taylor series polynomial',
      label: 'Polinomio de Taylor',
      op: 'series',
      topic: 'calculo/series',
      fields: [
        expressionField('exp(x)', 'Función'),
        variableField(),
        { key: 'point', label: 'Alrededor de', value: '0' },
        { key: 'order', label: 'Grado', value: '5' },
      ],
      examples: examples([
        ['eˣ en 0, grado 4', { expr: 'exp(x)', order: '4' }],
        ['sen x en 0, grado 5', 'sin(x)'],
        ['ln x en 1, grado 3', { expr: 'ln(x)', point: '1', order: '3' }],
      ]),
    },
    {
      id: 'c-sum',
      name: 'suma',
      label: 'Sumatoria',
      op: 'summation',
      topic: 'calculo/series',
      fields: [
        expressionField('k^2', 'Término'),
        variableField('k', 'Índice'),
        { key: 'lower', label: 'Desde', value: '1' },
        { key: 'upper', label: 'Hasta', value: 'n' },
      ],
      examples: examples([
        ['k² desde 1 hasta n', 'k^2'],
        ['k desde 1 hasta 100', { expr: 'k', upper: '100' }],
        ['3/2ᵏ desde 1 hasta ∞', { expr: '3/2^k', upper: 'oo' }],
      ]),
      hint: 'Hasta un número, hasta n o hasta infinito (oo).',
    },
    {
      id: 'c-product',
      name: 'producto',
      label: 'Productoria',
      op: 'product',
      topic: 'calculo/series',
      fields: [
        expressionField('(k+1)/k', 'Factor'),
        variableField('k', 'Índice'),
        { key: 'lower', label: 'Desde', value: '1' },
        { key: 'upper', label: 'Hasta', value: 'n' },
      ],
      examples: examples([
        ['2k desde 1 hasta 4', { expr: '2k', upper: '4' }],
        ['(k + 1)/k desde 1 hasta n', '(k+1)/k'],
      ]),
    },
  ],
}

/**
 * The last three commands share the operation `limits`, and only `fixed.sub` tells them apart, so
 * each needs its own value. A request with sub `disc`, expression floor(x) and point 1 passes over
 * `asym` and becomes `discont(floor(x), 1)`; without the point, the empty last argument is
 * dropped. `Define` is written separately, from the request's name, parameters and body rather
 * than from the field `head`: f, x and x^2+1 give `Define f(x)=x^2+1`.
 */
export const FUNCTIONS: CasCommandSection = {
  id: 'funciones',
  label: 'Funciones',
  commands: [
    {
      id: 'f-define',
      name: 'Define',
      english: 'define function variable',
      label: 'Definir una función o un valor',
      op: 'define',
      topic: 'algebra/expresiones',
      fields: [
        { key: 'head', label: 'Nombre', value: 'f(x)' },
        { key: 'body', label: 'Vale', placeholder: 'x^2+1' },
      ],
      examples: examples([
        ['f(x) = x⁴ − x³ − 2x²', { head: 'f(x)', body: 'x^4-x^3-2x^2' }],
        ['a = 3/4', { head: 'a', body: '3/4' }],
        ['A = [[1, 2], [3, 4]]', { head: 'A', body: '[[1,2],[3,4]]' }],
      ]),
      hint: 'Desde ese momento vale en todas las líneas: f(3), 2a + 1, A^-1. La tecla var las enseña.',
    },
    {
      id: 'f-asymptotes',
      name: 'asym',
      english: 'asymptotes',
      label: 'Asíntotas',
      op: 'limits',
      fixed: { sub: 'asym' },
      topic: 'calculo/limites',
      fields: [expressionField('(x^2+1)/(x-1)', 'Función de x')],
      examples: examples([
        ['(x² + 1)/(x − 1)', '(x^2+1)/(x-1)'],
        ['1/(x − 2)', '1/(x-2)'],
      ]),
      hint: 'Verticales, horizontales y oblicuas.',
    },
    {
      id: 'f-discontinuities',
      name: 'discont',
      english: 'discontinuities continuity',
      label: 'Discontinuidades',
      op: 'limits',
      fixed: { sub: 'disc' },
      topic: 'calculo/limites',
      fields: [
        expressionField('(x^2-1)/(x-1)', 'Función de x'),
        { key: 'point', label: 'Punto', placeholder: 'todos' },
      ],
      examples: examples([
        ['(x² − 1)/(x − 1)', '(x^2-1)/(x-1)'],
        ['parte entera de x, en 1', { expr: 'floor(x)', point: '1' }],
      ]),
      hint: 'Dice dónde no es continua y de qué clase es cada discontinuidad: evitable, de salto o infinita.',
    },
    {
      id: 'f-epsilon',
      name: 'limdef',
      english: 'epsilon delta definition of limit',
      label: 'Límite con ε y δ',
      op: 'limits',
      fixed: { sub: 'epsdelta' },
      topic: 'calculo/limites',
      fields: [
        expressionField('3x-1', 'Función de x'),
        limitPointField,
        { key: 'eps', label: 'ε', value: '1/10' },
      ],
      examples: examples([['3x − 1 en 2, con ε = 1/10', { expr: '3x-1', point: '2' }]]),
      hint: 'Halla un δ que sirve para ese ε, según la definición de límite.',
    },
  ],
}

/**
 * What the transform commands share. Each entry spreads it first, so that a key written in the
 * entry wins: `ztrans` replaces the topic this way. Spread last, it would put the shared topic
 * back.
 */
const transforms = { op: 'transform', topic: 'transformadas/integrales' }

/**
 * `fixed.kind` separates these commands, which have one operation in common. When a request is
 * written as a line, its kind serves directly as the command name, except that `z` becomes
 * `ztrans`: kind `z` with (1/2)^n and n gives `ztrans((1/2)^n, n)`. The other names must therefore
 * stay equal to their kinds. Each command also proposes the variable its sample is written in,
 * such as t for `laplace` and s for `ilaplace`.
 */
export const TRANSFORMS: CasCommandSection = {
  id: 'transformadas',
  label: 'Transformadas',
  commands: [
    {
      ...transforms,
      id: 't-laplace',
      name: 'laplace',
      english: 'Laplace transform',
      label: 'Laplace',
      fixed: { kind: 'laplace' },
      fields: [expressionField('sin(2t)', 'Función de t'), variableField('t')],
      examples: examples([
        ['sen 2t', 'sin(2t)'],
        ['t²', 't^2'],
        ['e⁻ᵗ cos t', 'exp(-t)*cos(t)'],
      ]),
    },
    {
      ...transforms,
      id: 't-ilaplace',
      name: 'ilaplace',
      english: 'inverse Laplace transform',
      label: 'Laplace inversa',
      fixed: { kind: 'ilaplace' },
      fields: [expressionField('2/(s^2+4)', 'Función de s'), variableField('s')],
      examples: examples([
        ['2/(s² + 4)', '2/(s^2+4)'],
        ['(s + 3)/(s² + 3s + 2)', '(s+3)/(s^2+3s+2)'],
      ]),
    },
    {
      ...transforms,
      id: 't-fourier',
      name: 'fourier',
      english: 'Fourier transform',
      label: 'Fourier',
      fixed: { kind: 'fourier' },
      fields: [expressionField('exp(-x^2)', 'Función de x'), variableField()],
      examples: examples([
        ['e^(−x²)', 'exp(-x^2)'],
        ['e^(−|x|)', 'exp(-abs(x))'],
      ]),
      hint: 'La integral de f(x)·e^(−iωx) sobre toda la recta.',
    },
    {
      ...transforms,
      id: 't-z',
      name: 'ztrans',
      label: 'Transformada Z',
      fixed: { kind: 'z' },
      topic: 'transformadas/discretas',
      fields: [expressionField('(1/2)^n', 'Sucesión en n'), variableField('n')],
      examples: examples([
        ['(1/2)ⁿ', '(1/2)^n'],
        ['n', 'n'],
      ]),
    },
  ],
}

/**
 * What the commands on complex functions share, spread first as with the transforms. The operation
 * has no case of its own in `requestToCommandText`, so its lines are written through the catalog,
 * where `fixed.sub` picks the command: sub `residue` with 1/(z^2+1) and point i gives
 * `residuo(1/(z^2+1), i)`.
 */
const complex = { op: 'complex_an', topic: 'calculo/complejo' }
/**
 * Keeps one label for every field that takes a function of z. `armonica` calls `expressionField`
 * itself, because it starts from a function u of x and y.
 */
const functionOfZ = (placeholder: string) => expressionField(placeholder, 'Función de z')

/**
 * None of these commands has a variable field, so a clause that names a variable, such as
 * `respecto a z`, is refused for them. In `contorno` the center comes before the radius, and a
 * missing center still keeps its place between the commas, so that the radius is not taken for it.
 * No clause fills `r`, while `point` can also be said in words. In the second example the circle
 * of radius 1 around i encloses the pole i but not −i, which is 2 away, so the integral is 2πi ·
 * 1/(2i) = π.
 */
export const COMPLEX: CasCommandSection = {
  id: 'complejo',
  label: 'Variable compleja',
  commands: [
    {
      ...complex,
      id: 'z-cr',
      name: 'cauchyriemann',
      english: 'Cauchy-Riemann holomorphic',
      label: 'Cauchy-Riemann',
      fixed: { sub: 'cr' },
      fields: [functionOfZ('z^2')],
      examples: examples([
        ['z²', 'z^2'],
        ['el conjugado de z', 'conjugate(z)'],
      ]),
      hint: 'Dice si la función es holomorfa y, si lo es, da su derivada.',
    },
    {
      ...complex,
      id: 'z-harmonic',
      name: 'armonica',
      english: 'harmonic conjugate',
      label: 'Armónica conjugada',
      fixed: { sub: 'harmonic' },
      fields: [expressionField('x^2-y^2', 'u(x, y)')],
      examples: examples([
        ['x² − y²', 'x^2-y^2'],
        ['eˣ cos y', 'exp(x)*cos(y)'],
      ]),
      hint: 'Halla v para que u + i·v sea holomorfa.',
    },
    {
      ...complex,
      id: 'z-poles',
      name: 'polos',
      english: 'singularities poles',
      label: 'Singularidades y polos',
      fixed: { sub: 'singularities' },
      fields: [functionOfZ('1/(z^2+1)')],
      examples: examples([
        ['1/(z² + 1)', '1/(z^2+1)'],
        ['e^(1/z)', 'exp(1/z)'],
      ]),
    },
    {
      ...complex,
      id: 'z-residue',
      name: 'residuo',
      english: 'residue',
      label: 'Residuo',
      fixed: { sub: 'residue' },
      fields: [functionOfZ('1/(z^2+1)'), { key: 'point', label: 'En', value: '0' }],
      examples: examples([
        ['1/(z² + 1) en i', { expr: '1/(z^2+1)', point: 'i' }],
        ['eᶻ/z² en 0', 'exp(z)/z^2'],
      ]),
    },
    {
      ...complex,
      id: 'z-laurent',
      name: 'laurent',
      english: 'Laurent series',
      label: 'Serie de Laurent',
      fixed: { sub: 'laurent' },
      fields: [
        functionOfZ('exp(z)/z^2'),
        { key: 'point', label: 'Alrededor de', value: '0' },
        { key: 'order', label: 'Hasta el grado', value: '3' },
      ],
      examples: examples([['eᶻ/z² en 0', 'exp(z)/z^2']]),
    },
    {
      ...complex,
      id: 'z-contour',
      name: 'contorno',
      english: 'contour integral',
      label: 'Integral sobre una circunferencia',
      fixed: { sub: 'contour' },
      fields: [
        functionOfZ('1/z'),
        { key: 'point', label: 'Centro', value: '0' },
        { key: 'r', label: 'Radio', value: '1' },
      ],
      examples: examples([
        ['1/z sobre |z| = 1', '1/z'],
        ['1/(z² + 1) sobre |z − i| = 1', { expr: '1/(z^2+1)', point: 'i' }],
      ]),
      hint: 'Se recorre una vez en sentido antihorario.',
    },
  ],
}
