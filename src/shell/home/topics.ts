/*
 * Holds a fixed tree of mathematics in three levels: categories, their topics, and the phrases
 * under each topic. Every category also points to a home area, which ties the tree to the areas of
 * the home screen. The tree is built once, when the module loads, by calls to a small helper that
 * turns plain arguments into topics. Nothing here computes with it or looks anything up, so the
 * order of the arrays and the ids are all that a reader of the tree has to go by.
 */
import type { HomeAreaId } from '../areas.ts'

/**
 * To name a topic, give the category's id along with its own. Both "calculo" and "transformadas"
 * have a topic "integrales", and both "transformadas" and "probabilidad" have one called
 * "discretas", so a search by topic id alone would stop at the first of them. Phrases repeat as
 * well: "binomial" stands under counting and under distributions, and "exponencial" under powers
 * and under continuous distributions, so a phrase does not lead back to a single topic.
 */
interface Topic {
  /** Unique within its category only. */
  id: string
  /**
   * Spanish text with its accents, unlike the id. The one cannot be worked out from the other:
   * "espectral" is called "Valores propios".
   */
  name: string
  /** What the topic covers, in the words that a student would use. */
  items: readonly string[]
}

/**
 * Several categories may share an area, so a lookup by area has to expect a list: "geometria"
 * gives both "trigonometria" and "geometria". Those that share one stand next to each other in the
 * tree, and a new category should be placed with that in mind, since its position is its place in
 * the browsing order.
 */
export interface TopicCategory {
  /**
   * Unique in the whole tree, and not to be mixed up with the area, although the two are often
   * spelled alike: the category "algebra" is in the area "algebra", but "lineal" is in it too, and
   * "aritmetica" is in "general".
   */
  id: string
  /**
   * Text to show, free to change without touching the id: "lineal" reads "Álgebra lineal" and
   * "aplicadas" reads "Ciencias y finanzas".
   */
  name: string
  /** The home area under which the category falls. */
  area: HomeAreaId
  /**
   * In browsing order, like the categories themselves. The readonly types stop changes at compile
   * time only; the arrays are not frozen, so code that wants another order has to sort a copy.
   */
  sub: readonly Topic[]
}

/**
 * Whatever follows the name becomes the list of phrases, in the order given: topic('especiales',
 * 'Funciones especiales', 'Gamma') has the single phrase "Gamma". Since id, name and phrases are
 * all strings, the compiler would not notice two of them swapped. It has to stand above the tree,
 * which calls it while the module loads.
 */
const topic = (id: string, name: string, ...items: string[]): Topic => ({ id, name, items })

/** The mathematics that the calculator knows, in browsing order: the command catalog is sorted and filtered by it. */
export const topicTaxonomy: readonly TopicCategory[] = [
  {
    id: 'aritmetica',
    name: 'Aritmética',
    area: 'general',
    sub: [
      topic(
        'basica',
        'Operaciones y redondeo',
        'redondeo',
        'piso',
        'techo',
        'parte entera',
        'valor absoluto',
        'porcentajes',
      ),
      topic(
        'potencias',
        'Potencias, raíces y logaritmos',
        'raíz cuadrada',
        'raíz n-ésima',
        'exponencial',
        'logaritmo',
      ),
      topic('constantes', 'Constantes matemáticas', 'π', 'e', 'φ', 'i'),
      topic(
        'fracciones',
        'Fracciones y decimales',
        'fracción ↔ decimal',
        'decimal periódico',
        'fracción continua',
      ),
      topic('bases', 'Bases y bits', 'conversión de bases', 'operaciones bit a bit'),
    ],
  },
  {
    id: 'algebra',
    name: 'Álgebra',
    area: 'algebra',
    sub: [
      topic(
        'expresiones',
        'Expresiones',
        'simplificar',
        'expandir',
        'factorizar',
        'MCD y MCM de polinomios',
        'fracciones parciales',
        'racionalizar',
      ),
      topic(
        'ecuaciones',
        'Ecuaciones e inecuaciones',
        'resolver ecuación',
        'resolver en ℂ',
        'sistema de ecuaciones',
        'inecuación',
      ),
      topic('complejos', 'Números complejos', 'forma polar', 'forma binómica', 'raíces n-ésimas'),
    ],
  },
  {
    id: 'lineal',
    name: 'Álgebra lineal',
    area: 'algebra',
    sub: [
      topic(
        'operaciones',
        'Operaciones con matrices',
        'determinante',
        'inversa',
        'transpuesta',
        'traza',
        'rango',
        'potencia',
      ),
      topic('vectores', 'Vectores', 'producto escalar', 'producto vectorial', 'norma'),
      topic(
        'sistemas',
        'Sistemas y eliminación',
        'eliminación gaussiana',
        'Gauss-Jordan (rref)',
        'sistema Ax=b',
        'regla de Cramer',
      ),
      topic(
        'espectral',
        'Valores propios',
        'polinomio característico',
        'valores propios',
        'vectores propios',
        'diagonalizar',
      ),
      topic('descomposiciones', 'Descomposiciones', 'LU', 'QR', 'Cholesky', 'SVD'),
    ],
  },
  {
    id: 'trigonometria',
    name: 'Trigonometría',
    area: 'geometria',
    sub: [
      topic(
        'funciones',
        'Funciones trigonométricas e hiperbólicas',
        'seno',
        'coseno',
        'tangente',
        'inversas',
        'hiperbólicas',
      ),
      topic(
        'triangulos',
        'Triángulos',
        'resolver triángulo',
        'ley de senos',
        'ley de cosenos',
        'área (Herón)',
      ),
      topic('angulos', 'Ángulos', 'conversión de ángulos', 'grados-minutos-segundos', 'ángulo de referencia'),
      topic(
        'identidades',
        'Identidades y ecuaciones',
        'simplificar trigonométrica',
        'ecuación trigonométrica',
      ),
    ],
  },
  {
    id: 'geometria',
    name: 'Geometría',
    area: 'geometria',
    sub: [
      topic('plana', 'Geometría plana', 'áreas', 'perímetros', 'polígonos'),
      topic('espacio', 'Geometría del espacio', 'volúmenes', 'áreas de sólidos'),
      topic('analitica', 'Geometría analítica', 'distancia', 'punto medio', 'recta', 'cónicas'),
    ],
  },
  {
    id: 'calculo',
    name: 'Cálculo',
    area: 'calculo',
    sub: [
      topic('limites', 'Límites y continuidad', 'límite', 'límites laterales'),
      topic('derivadas', 'Derivadas', 'derivada', 'derivada de orden n', 'derivada implícita'),
      topic('integrales', 'Integrales', 'integral indefinida', 'integral definida'),
      topic(
        'aplicaciones',
        'Aplicaciones de la integral',
        'área entre curvas',
        'sólidos de revolución',
        'longitud de arco',
      ),
      topic('series', 'Sumas y series', 'sumatoria', 'productoria', 'serie de Taylor'),
      topic('edo', 'Ecuaciones diferenciales', 'resolver EDO', 'problema de valor inicial'),
      topic(
        'complejo',
        'Análisis complejo',
        'Laurent',
        'singularidades',
        'residuos',
        'integral de contorno',
        'Cauchy-Riemann',
      ),
      topic('especiales', 'Funciones especiales', 'Gamma'),
    ],
  },
  {
    id: 'transformadas',
    name: 'Transformadas',
    area: 'calculo',
    sub: [
      topic('integrales', 'Transformadas integrales', 'Laplace', 'Laplace inversa', 'Fourier'),
      topic('discretas', 'Transformadas discretas', 'transformada Z', 'DFT / FFT'),
    ],
  },
  {
    id: 'discreta',
    name: 'Matemática discreta',
    area: 'discreta',
    sub: [
      topic(
        'combinatoria',
        'Combinatoria',
        'factorial',
        'variaciones',
        'permutaciones',
        'combinaciones',
        'con repetición',
        'binomial',
      ),
      topic(
        'numeros',
        'Teoría de números',
        '¿es primo?',
        'factorizar entero',
        'divisores',
        'MCD y MCM de enteros',
        'aritmética modular',
      ),
      topic(
        'recurrencias',
        'Recurrencias y funciones generatrices',
        'resolver recurrencia',
        'función generatriz',
      ),
      topic('logica', 'Lógica y conjuntos', 'tabla de verdad', 'operaciones con conjuntos'),
    ],
  },
  {
    id: 'estadistica',
    name: 'Estadística',
    area: 'estadistica',
    sub: [
      topic(
        'descriptiva',
        'Estadística descriptiva',
        'media',
        'mediana',
        'moda',
        'varianza',
        'desviación',
        'cuartiles',
      ),
      topic(
        'regresion',
        'Regresión y correlación',
        'regresión lineal',
        'regresión polinómica',
        'regresión exponencial',
        'correlación',
      ),
      topic('inferencia', 'Inferencia', 'intervalo de confianza', 'contraste de hipótesis'),
    ],
  },
  {
    id: 'probabilidad',
    name: 'Probabilidad',
    area: 'estadistica',
    sub: [
      topic('discretas', 'Distribuciones discretas', 'binomial', 'Poisson', 'geométrica', 'hipergeométrica'),
      topic('continuas', 'Distribuciones continuas', 'normal', 't de Student', 'χ²', 'F', 'exponencial'),
    ],
  },
  {
    id: 'numerico',
    name: 'Métodos numéricos',
    area: 'numerico',
    sub: [
      topic('raices', 'Raíces y sistemas', 'bisección', 'Newton-Raphson'),
      topic('aproximacion', 'Interpolación e integración numérica', 'interpolación', 'Simpson'),
      topic('optimizacion', 'Optimización', 'programación lineal', 'simplex', 'transporte'),
    ],
  },
  {
    id: 'aplicadas',
    name: 'Ciencias y finanzas',
    area: 'aplicadas',
    sub: [
      topic('unidades', 'Unidades y constantes', 'convertir unidades', 'constantes físicas'),
      topic('finanzas', 'Matemática financiera', 'interés compuesto', 'cuota de préstamo', 'VPN y TIR'),
    ],
  },
]
