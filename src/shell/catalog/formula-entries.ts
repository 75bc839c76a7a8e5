import { eachFunction } from '../../engines/functions.ts'
import type { CatalogRecord } from './sources.ts'

type Row = [
  signature: string,
  description: string,
  example: string,
  aliases?: string,
  /** What a formula field gets, when it is not the name with its brackets. */
  latex?: string,
]

const rows =
  (kind: 'funcion' | 'constante') =>
  (topic: string, ...table: [name: string, ...Row][]): CatalogRecord[] => {
    const [category = '', sub = ''] = topic.split('/')
    return table.map(([name, signature, description, example, aliases, latex]) => ({
      name,
      kind,
      category,
      sub,
      signature,
      description,
      example,
      ...(latex && { latex }),
      ...(aliases && { aliases: aliases.split(', ') }),
    }))
  }

const constants = rows('constante')
const signs = rows('funcion')
/** Their names begin their signatures. */
const functions = (topic: string, ...table: Row[]) =>
  signs(
    topic,
    ...table.map(([signature, description, example, aliases, latex]): [string, ...Row] => {
      const name = signature.replace(/\(.*/, '')
      const word = eachFunction('latex').get(name)
      return [name, signature, description, example, aliases, latex ?? (word && `${word}\\left(#0\\right)`)]
    }),
  )

/** What the formulas of every app understand: functions and constants, each with a line to try. */
export const FORMULA_ENTRIES: readonly CatalogRecord[] = [
  ...functions(
    'aritmetica/basica',
    [
      'abs(x)',
      'Valor absoluto: la distancia de x al cero. De un número complejo, su módulo.',
      'abs(-3/4)',
      'valor absoluto, módulo',
      '\\left|#0\\right|',
    ],
    [
      'round(x, decimales)',
      'Redondea al número de decimales indicado; sin él, al entero más próximo.',
      'round(3.14159, 2)',
      'redondear',
    ],
    [
      'floor(x)',
      'Piso o parte entera: el mayor entero que no supera a x. De −2.5 es −3.',
      'floor(-2.5)',
      'piso, parte entera',
      '\\left\\lfloor #0\\right\\rfloor',
    ],
    [
      'ceil(x)',
      'Techo: el menor entero que no es menor que x.',
      'ceil(2.1)',
      'techo, ceiling',
      '\\left\\lceil #0\\right\\rceil',
    ],
    ['fix(x)', 'Quita los decimales: redondea hacia el cero.', 'fix(-2.7)', 'truncar'],
    ['sign(x)', 'Signo: −1, 0 o 1 según x sea negativo, cero o positivo.', 'sign(-8)', 'signo, sgn'],
    [
      'max(a, b, …)',
      'El mayor de varios números.',
      'max(3, 7/2, 10/3)',
      'máximo',
      '\\max\\left(#?,#?\\right)',
    ],
    [
      'min(a, b, …)',
      'El menor de varios números.',
      'min(3, 7/2, 10/3)',
      'mínimo',
      '\\min\\left(#?,#?\\right)',
    ],
  ),
  ...signs('aritmetica/basica', [
    '%',
    'x %',
    'Por ciento: divide entre cien. El 15 % de 240 se escribe 15%·240.',
    '15%*240',
    'porcentaje',
    '\\%',
  ]),
  ...signs('aritmetica/potencias', [
    '^',
    'a^b',
    'Potencia: a multiplicado por sí mismo b veces, y su extensión a cualquier exponente.',
    '2^10',
    'potencia, exponente',
    '#@^{#?}',
  ]),
  ...functions(
    'aritmetica/potencias',
    ['sqrt(x)', 'Raíz cuadrada.', 'sqrt(50)', 'raíz cuadrada', '\\sqrt{#0}'],
    ['cbrt(x)', 'Raíz cúbica. También de números negativos.', 'cbrt(-27)', 'raíz cúbica', '\\sqrt[3]{#0}'],
    ['nthRoot(x, n)', 'Raíz n-ésima de x.', 'nthRoot(81, 4)', 'raíz n-ésima, root', '\\sqrt[#?]{#0}'],
    ['exp(x)', 'Exponencial: el número e elevado a x.', 'exp(1)', 'exponencial', 'e^{#0}'],
    [
      'ln(x)',
      'Logaritmo natural, de base e. Solo de números positivos.',
      'ln(e^3)',
      'logaritmo natural, logaritmo neperiano',
    ],
    [
      'log(x) · log(x, base)',
      'Logaritmo decimal; con un segundo número, el logaritmo en esa base.',
      'log(1000)',
      'logaritmo decimal, log10',
      '\\log\\left(#0\\right)',
    ],
    [
      'log2(x)',
      'Logaritmo en base 2: cuántas veces se duplica 1 hasta llegar a x.',
      'log2(1024)',
      'logaritmo binario',
      '\\log_{2}\\left(#0\\right)',
    ],
  ),
  ...constants(
    'aritmetica/constantes',
    [
      'pi',
      'π ≈ 3.14159',
      'La razón entre la longitud de una circunferencia y su diámetro.',
      '2*pi*5',
      'π',
      '\\pi',
    ],
    [
      'e',
      'e ≈ 2.71828',
      'Número de Euler, la base de los logaritmos naturales.',
      'e^2',
      'número de Euler',
      'e',
    ],
    ['phi', 'φ ≈ 1.61803', 'Número áureo: (1 + √5)/2.', 'phi^2-phi', 'φ, número áureo', '\\varphi'],
    ['tau', 'τ = 2π', 'Una vuelta completa en radianes.', 'tau/4', 'τ', '\\tau'],
    [
      'i',
      'i² = −1',
      'Unidad imaginaria. Con ella se escriben los números complejos: 3 + 2i.',
      '(3+2i)*(1-i)',
      'unidad imaginaria',
      'i',
    ],
  ),
  ...signs('aritmetica/fracciones', [
    '/',
    'a/b',
    'Fracción. En modo exacto el resultado se simplifica y se queda en fracción; S⇔D lo pasa a decimal.',
    '3/4+5/6',
    'fracción, división, frac',
    '\\frac{#0}{#?}',
  ]),
  ...functions(
    'algebra/complejos',
    ['re(z)', 'Parte real de un número complejo.', 're(3+4i)', 'parte real, Re'],
    ['im(z)', 'Parte imaginaria de un número complejo.', 'im(3+4i)', 'parte imaginaria, Im'],
    ['conj(z)', 'Conjugado: cambia el signo de la parte imaginaria.', 'conj(3+4i)', 'conjugado, conjugate'],
    [
      'arg(z)',
      'Argumento: el ángulo de z con el eje real positivo.',
      'arg(1+i)',
      'argumento',
      '\\arg\\left(#0\\right)',
    ],
    ['cis(θ)', 'cos θ + i·sen θ: el complejo de módulo 1 y argumento θ.', 'cis(pi/3)'],
  ),
  ...functions(
    'lineal/operaciones',
    [
      'det(A)',
      'Determinante de una matriz cuadrada.',
      'det([[1,2],[3,4]])',
      'determinante',
      '\\det\\left(#0\\right)',
    ],
    [
      'inv(A)',
      'Inversa de una matriz cuadrada. Existe si su determinante no es cero.',
      'inv([[1,2],[3,4]])',
      'inversa',
      '#@^{-1}',
    ],
    [
      'transpose(A)',
      'Transpuesta: las filas pasan a ser columnas.',
      'transpose([[1,2,3],[4,5,6]])',
      'transpuesta, traspuesta',
    ],
    ['trace(A)', 'Traza: la suma de la diagonal principal.', 'trace([[1,2],[3,4]])', 'traza, tr'],
    ['rank(A)', 'Rango: cuántas filas son linealmente independientes.', 'rank([[1,2],[2,4]])', 'rango'],
    ['identity(n)', 'Matriz identidad de n filas.', 'identity(3)', 'matriz identidad'],
  ),
  ...functions(
    'lineal/vectores',
    [
      'dot(u, v)',
      'Producto escalar de dos vectores. Es cero cuando son perpendiculares.',
      'dot([1,2,3],[4,5,6])',
      'producto escalar, producto punto',
    ],
    [
      'cross(u, v)',
      'Producto vectorial: un vector perpendicular a los dos.',
      'cross([1,2,3],[4,5,6])',
      'producto vectorial, producto cruz',
    ],
    [
      'norm(v)',
      'Norma o longitud de un vector.',
      'norm([3,4])',
      'norma, longitud',
      '\\left\\Vert #0\\right\\Vert',
    ],
  ),
  ...functions(
    'trigonometria/funciones',
    [
      'sin(x)',
      'Seno. El ángulo se lee en la unidad de la barra de estado: RAD, DEG o GRA.',
      'sin(pi/6)',
      'sen, seno',
    ],
    ['cos(x)', 'Coseno. El ángulo se lee en la unidad de la barra de estado.', 'cos(pi/3)', 'coseno'],
    ['tan(x)', 'Tangente: seno entre coseno.', 'tan(pi/4)', 'tg, tangente'],
    ['sec(x)', 'Secante: 1 entre el coseno.', 'sec(pi/3)', 'secante'],
    ['csc(x)', 'Cosecante: 1 entre el seno.', 'csc(pi/6)', 'cosec, cosecante'],
    ['cot(x)', 'Cotangente: 1 entre la tangente.', 'cot(pi/4)', 'ctg, cotg, cotangente'],
    [
      'asin(x)',
      'Arcoseno: el ángulo entre −90° y 90° cuyo seno es x.',
      'asin(1/2)',
      'arcsin, arcsen, arcoseno',
    ],
    ['acos(x)', 'Arcocoseno: el ángulo entre 0° y 180° cuyo coseno es x.', 'acos(1/2)', 'arccos, arcocoseno'],
    [
      'atan(x)',
      'Arcotangente: el ángulo entre −90° y 90° cuya tangente es x.',
      'atan(1)',
      'arctan, arctg, arcotangente',
    ],
    [
      'atan2(y, x)',
      'Ángulo del punto (x, y), en el cuadrante que le toca.',
      'atan2(1, -1)',
      'ángulo de un punto',
    ],
    ['sinh(x)', 'Seno hiperbólico: (eˣ − e⁻ˣ)/2.', 'sinh(1)', 'senh, seno hiperbólico'],
    ['cosh(x)', 'Coseno hiperbólico: (eˣ + e⁻ˣ)/2.', 'cosh(1)', 'coseno hiperbólico'],
    ['tanh(x)', 'Tangente hiperbólica.', 'tanh(1)', 'tgh, tangente hiperbólica'],
    ['asinh(x)', 'Argumento seno hiperbólico, la inversa de sinh.', 'asinh(1)', 'arsinh, argsenh'],
    [
      'acosh(x)',
      'Argumento coseno hiperbólico, la inversa de cosh. Desde x = 1.',
      'acosh(2)',
      'arcosh, argcosh',
    ],
    [
      'atanh(x)',
      'Argumento tangente hiperbólica, la inversa de tanh. Entre −1 y 1.',
      'atanh(1/2)',
      'artanh, argtanh',
    ],
    [
      'hypot(a, b)',
      'Hipotenusa de un triángulo rectángulo de catetos a y b.',
      'hypot(3, 4)',
      'hipotenusa, Pitágoras',
    ],
  ),
  ...signs('trigonometria/angulos', [
    '°',
    'x°',
    'Grados, sea cual sea la unidad de la barra de estado: sin(30°) siempre vale 1/2.',
    'sin(30°)',
    'grados, deg',
    '#@^{\\circ}',
  ]),
  ...functions('calculo/especiales', [
    'erf(x)',
    'Función error, la que aparece en la distribución normal.',
    'erf(1)',
    'función error',
  ]),
  ...functions(
    'calculo/series',
    ['sum(a, b, …)', 'Suma de una lista de números.', 'sum(1, 2, 3, 4)', 'suma'],
    ['prod(a, b, …)', 'Producto de una lista de números.', 'prod(1, 2, 3, 4)', 'producto'],
  ),
  ...signs('discreta/combinatoria', [
    '!',
    'n!',
    'Factorial: de cuántas maneras se ordenan n objetos distintos.',
    '10!',
    'factorial, permutaciones',
    '#@!',
  ]),
  ...functions(
    'discreta/combinatoria',
    [
      'nCr(n, k)',
      'Combinaciones: maneras de elegir k objetos entre n sin que importe el orden.',
      'nCr(49, 6)',
      'combinaciones, número combinatorio, binomial, binom',
      '\\binom{#?}{#?}',
    ],
    [
      'nPr(n, k)',
      'Variaciones: maneras de elegir k objetos entre n cuando el orden importa.',
      'nPr(10, 3)',
      'variaciones',
      '\\operatorname{nPr}\\left(#?,#?\\right)',
    ],
    [
      'CR(n, k)',
      'Combinaciones con repetición: se puede elegir varias veces el mismo objeto.',
      'CR(5, 3)',
      'combinaciones con repetición',
      '\\operatorname{CR}_{#?,#?}',
    ],
    [
      'VR(n, k)',
      'Variaciones con repetición: nᵏ listas de k objetos.',
      'VR(2, 8)',
      'variaciones con repetición',
      '\\operatorname{VR}_{#?,#?}',
    ],
    [
      'PR(n, a, b, …)',
      'Permutaciones con repetición: ordenar n objetos de los que a son iguales, b son iguales…',
      'PR(10, 2, 3, 5)',
      'permutaciones con repetición, anagramas',
      '\\operatorname{P}_{#?}^{#?,#?}',
    ],
    [
      'multinomial(a, b, …)',
      'Coeficiente multinomial: maneras de repartir en grupos de tamaños a, b…',
      'multinomial(2, 3, 5)',
    ],
    [
      'catalan(n)',
      'Número de Catalan: por ejemplo, las maneras de colocar n pares de paréntesis.',
      'catalan(5)',
    ],
  ),
  ...functions(
    'discreta/numeros',
    [
      'gcd(a, b, …)',
      'Máximo común divisor de números enteros.',
      'gcd(84, 36)',
      'mcd, máximo común divisor',
      '\\gcd\\left(#?,#?\\right)',
    ],
    [
      'lcm(a, b, …)',
      'Mínimo común múltiplo de números enteros.',
      'lcm(12, 18)',
      'mcm, mínimo común múltiplo',
      '\\operatorname{lcm}\\left(#?,#?\\right)',
    ],
  ),
  ...signs('discreta/numeros', [
    'mod',
    'a mod b',
    'Resto de dividir a entre b.',
    '17 mod 5',
    'módulo, resto, residuo',
    '\\bmod',
  ]),
  ...functions(
    'estadistica/descriptiva',
    [
      'mean(a, b, …)',
      'Media aritmética: la suma entre la cantidad de datos.',
      'mean(4, 8, 6, 10)',
      'media, promedio',
    ],
    ['median(a, b, …)', 'Mediana: el dato central una vez ordenados.', 'median(4, 8, 6, 10)', 'mediana'],
    ['mode(a, b, …)', 'Moda: el dato que más se repite.', 'mode(2, 3, 3, 5)', 'moda'],
    [
      'std(a, b, …)',
      'Desviación típica de una muestra (entre n − 1).',
      'std(4, 8, 6, 10)',
      'desviación típica, desviación estándar',
    ],
    ['variance(a, b, …)', 'Varianza de una muestra (entre n − 1).', 'variance(4, 8, 6, 10)', 'varianza'],
  ),
  ...functions(
    'probabilidad/continuas',
    [
      'random()',
      'Número al azar entre 0 y 1; random(a, b) lo da entre a y b.',
      'random()',
      'aleatorio, azar',
    ],
    [
      'randomInt(a, b)',
      'Entero al azar desde a hasta b − 1. Un dado es randomInt(1, 7).',
      'randomInt(1, 7)',
      'entero aleatorio, dado',
    ],
  ),
]
