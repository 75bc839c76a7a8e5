import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const TOOLS: [name: string, sub: string, tab: string, description: string, aliases: string[]][] = [
  [
    'Determinante paso a paso',
    'operaciones',
    'Operaciones',
    'Por reducción, por la regla de Sarrus o por cofactores.',
    ['Sarrus', 'cofactores', 'menores'],
  ],
  [
    'Inversa paso a paso',
    'operaciones',
    'Operaciones',
    'Por Gauss-Jordan sobre [A | I] o por la adjunta, con su comprobación.',
    ['adjunta', 'matriz inversa'],
  ],
  [
    'Normas y condición',
    'operaciones',
    'Operaciones',
    'Normas 1, 2, ∞ y de Frobenius, y los números de condición.',
    ['Frobenius', 'número de condición'],
  ],
  [
    'Eliminación gaussiana',
    'sistemas',
    'Eliminación',
    'Forma escalonada o reducida, una operación de filas cada vez.',
    ['Gauss-Jordan', 'rref', 'escalonar', 'pivote'],
  ],
  [
    'Sistema Ax = b',
    'sistemas',
    'Sistemas',
    'Clasifica un sistema lineal y lo resuelve por seis métodos, con sus pasos.',
    ['Rouché-Frobenius', 'Cramer', 'sustitución', 'igualación', 'reducción'],
  ],
  [
    'Núcleo, imagen y bases',
    'vectores',
    'Espacios',
    'Los cuatro subespacios de una matriz, independencia lineal y cambios de base.',
    ['subespacio', 'kernel', 'independencia lineal', 'cambio de base'],
  ],
  [
    'Gram-Schmidt',
    'vectores',
    'Espacios',
    'Bases ortogonales y ortonormales exactas, proyecciones y mínimos cuadrados.',
    ['ortonormal', 'proyección', 'mínimos cuadrados'],
  ],
  [
    'Diagonalizar',
    'espectral',
    'Autovalores',
    'Autovalores, autovectores y A = PDP⁻¹, también con P ortogonal.',
    ['valores propios', 'vectores propios', 'polinomio característico'],
  ],
  [
    'Forma de Jordan',
    'espectral',
    'Autovalores',
    'J y su matriz de paso, Cayley-Hamilton, y las fórmulas de Aⁿ y de la exponencial.',
    ['Cayley-Hamilton', 'exponencial de matriz', 'potencia n-ésima'],
  ],
  [
    'Descomposiciones',
    'descomposiciones',
    'Descomposiciones',
    'LU, QR, Cholesky, SVD, Schur, espectral y pseudoinversa, cada una verificada.',
    ['LU', 'QR', 'Cholesky', 'SVD', 'Schur', 'pseudoinversa'],
  ],
  [
    'Forma cuadrática',
    'descomposiciones',
    'Descomposiciones',
    'Signatura, criterio de Sylvester y forma diagonal por congruencia.',
    ['signatura', 'Sylvester', 'definida positiva'],
  ],
]

export default [
  {
    kind: 'app',
    description:
      'Matrices de la A a la Z: determinantes, inversas, sistemas, autovalores y descomposiciones, en fracciones y paso a paso.',
    aliases: ['matriz', 'álgebra lineal', 'determinante', 'sistemas', 'autovalores'],
  },
  ...TOOLS.map(
    ([name, sub, tab, description, aliases]): CatalogRecord => ({
      name,
      kind: 'herramienta',
      tab,
      category: 'lineal',
      sub,
      signature: `Matrices → ${tab}`,
      description,
      aliases,
    }),
  ),
] satisfies CatalogRecord[]
