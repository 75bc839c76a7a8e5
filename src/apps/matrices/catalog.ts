/*
 * Supplies the catalogue entry of the matrices app and the entries of its tools as one default
 * array, built when the module loads. The texts are Spanish. The first element describes the app
 * as a whole, and those after it each describe one tool, made by a function bound to a topic of
 * 'lineal'. The list of functions in the app's entry is partly derived from the engine's table of
 * number functions.
 */
import { NUMBER_FUNCTIONS } from '../../engines/functions.ts'
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * Curried: the topic comes first, and the function returned takes five strings. Since all five
 * have the same type, the compiler won't notice two of them swapped. The topic is not tied to the
 * first string: 'sistemas' serves both Eliminación and Sistemas.
 */
const tool = (topic: string) => toolsOn('lineal', topic)

/**
 * The names from NUMBER_FUNCTIONS follow that table by themselves, but the operators and matrix
 * functions written after them, from % to norm, are a fixed list that has to be edited by hand.
 */
export default [
  describeApp(
    'Matrices de la A a la Z: determinantes, inversas, sistemas, autovalores y descomposiciones, en fracciones y paso a paso.',
    'matriz, álgebra lineal, determinante, sistemas, autovalores',
    `${Object.keys(NUMBER_FUNCTIONS).join(' ')} % ^ / ° ! det inv transpose trace rank norm`,
  ),
  tool('operaciones')(
    'Operaciones',
    'Determinante paso a paso',
    'Matrices → Operaciones',
    'Por reducción, por la regla de Sarrus o por cofactores.',
    'Sarrus, cofactores, menores',
  ),
  tool('operaciones')(
    'Operaciones',
    'Inversa paso a paso',
    'Matrices → Operaciones',
    'Por Gauss-Jordan sobre [A | I] o por la adjunta, con su comprobación.',
    'adjunta, matriz inversa',
  ),
  tool('operaciones')(
    'Operaciones',
    'Normas y condición',
    'Matrices → Operaciones',
    'Normas 1, 2, ∞ y de Frobenius, y los números de condición.',
    'Frobenius, número de condición',
  ),
  tool('sistemas')(
    'Eliminación',
    'Eliminación gaussiana',
    'Matrices → Eliminación',
    'Forma escalonada o reducida, una operación de filas cada vez.',
    'Gauss-Jordan, rref, escalonar, pivote',
  ),
  tool('sistemas')(
    'Sistemas',
    'Sistema Ax = b',
    'Matrices → Sistemas',
    'Clasifica un sistema lineal y lo resuelve por seis métodos, con sus pasos.',
    'Rouché-Frobenius, Cramer, sustitución, igualación, reducción',
  ),
  tool('vectores')(
    'Espacios',
    'Núcleo, imagen y bases',
    'Matrices → Espacios',
    'Los cuatro subespacios de una matriz, independencia lineal y cambios de base.',
    'subespacio, kernel, independencia lineal, cambio de base',
  ),
  tool('vectores')(
    'Espacios',
    'Gram-Schmidt',
    'Matrices → Espacios',
    'Bases ortogonales y ortonormales exactas, proyecciones y mínimos cuadrados.',
    'ortonormal, proyección, mínimos cuadrados',
  ),
  tool('espectral')(
    'Autovalores',
    'Diagonalizar',
    'Matrices → Autovalores',
    'Autovalores, autovectores y A = PDP⁻¹, también con P ortogonal.',
    'valores propios, vectores propios, polinomio característico',
  ),
  tool('espectral')(
    'Autovalores',
    'Forma de Jordan',
    'Matrices → Autovalores',
    'J y su matriz de paso, Cayley-Hamilton, y las fórmulas de Aⁿ y de la exponencial.',
    'Cayley-Hamilton, exponencial de matriz, potencia n-ésima',
  ),
  tool('descomposiciones')(
    'Descomposiciones',
    'Descomposiciones',
    'Matrices → Descomposiciones',
    'LU, QR, Cholesky, SVD, Schur, espectral y pseudoinversa, cada una verificada.',
    'LU, QR, Cholesky, SVD, Schur, pseudoinversa',
  ),
  tool('descomposiciones')(
    'Descomposiciones',
    'Forma cuadrática',
    'Matrices → Descomposiciones',
    'Signatura, criterio de Sylvester y forma diagonal por congruencia.',
    'signatura, Sylvester, definida positiva',
  ),
]
