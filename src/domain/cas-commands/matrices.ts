import { type CasCommandSection, type CasCommandSpec, examples, expressionField } from './spec.ts'

type Row = [
  sub: string,
  name: string,
  label: string,
  topic: string,
  examples: [label: string, expr: string][],
  hint?: string,
  spoken?: string[],
]

const ENTERED = 'Escribe la matriz por filas, [[1,2],[3,4]], o el nombre de una que hayas definido.'

const TABLE: Row[] = [
  [
    'det',
    'det',
    'Determinante',
    'operaciones',
    [
      ['de 3 × 3', '[[2,1,0],[1,3,4],[0,2,5]]'],
      ['de 2 × 2 con letras', '[[a,b],[c,d]]'],
    ],
  ],
  ['inv', 'inversa', 'Inversa', 'operaciones', [['de 2 × 2', '[[4,3],[2,2]]']]],
  ['transpose', 'transpuesta', 'Transpuesta', 'operaciones', [['de 2 × 3', '[[1,2,3],[4,5,6]]']]],
  [
    'rref',
    'rref',
    'Forma escalonada reducida (Gauss-Jordan)',
    'sistemas',
    [
      ['de 3 × 3', '[[1,2,-1],[2,3,1],[1,1,2]]'],
      ['sistema 2x + y = 5, x − y = 1', '[[2,1,5],[1,-1,1]]'],
    ],
    'Para un sistema, la última columna son los términos independientes.',
    ['forma escalonada', 'Gauss-Jordan'],
  ],
  ['rank', 'rango', 'Rango', 'operaciones', [['de 3 × 3', '[[1,2,3],[4,5,6],[7,8,9]]']]],
  ['adj', 'adjunta', 'Adjunta', 'operaciones', [['de 2 × 2', '[[1,2],[3,4]]']]],
  ['cofactors', 'cofactores', 'Matriz de cofactores', 'operaciones', [['de 2 × 2', '[[1,2],[3,4]]']]],
  ['minors', 'menores', 'Matriz de menores', 'operaciones', [['de 2 × 2', '[[1,2],[3,4]]']]],
  ['charpoly', 'polcar', 'Polinomio característico', 'espectral', [['de 2 × 2', '[[4,1],[2,3]]']]],
  [
    'eigenvals',
    'eigenvals',
    'Valores propios',
    'espectral',
    [['de 2 × 2', '[[4,1],[2,3]]']],
    undefined,
    ['autovalores'],
  ],
  [
    'eigenvects',
    'eigenvects',
    'Vectores propios',
    'espectral',
    [['de 2 × 2', '[[4,1],[2,3]]']],
    undefined,
    ['autovectores'],
  ],
]

export const MATRICES: CasCommandSection = {
  id: 'matrices',
  label: 'Matrices',
  commands: TABLE.map(
    ([sub, name, label, topic, table, hint, spoken = []]): CasCommandSpec => ({
      id: `m-${sub}`,
      name,
      label,
      spoken,
      op: 'matrix',
      fixed: { sub },
      topic: `lineal/${topic}`,
      allInExpr: true,
      fields: [expressionField('[[1,2],[3,4]]', 'Matriz')],
      examples: examples(table),
      hint: hint ? `${ENTERED} ${hint}` : ENTERED,
    }),
  ),
}
