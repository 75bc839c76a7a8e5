/*
 * Holds the ready-made sheets and turns one into a list of objects. An example is written as the
 * lines a user could type, and the builder feeds them one after another to `applyCommand`, so
 * names, ids and definitions come out by the same rules as for typed input. A second pass then
 * adds what a command line does not express here: visibility and the point of application. The
 * builder returns only the objects; the dimension and the operation form of the example are left
 * for the caller to apply.
 */
import type { OperationForm } from '../operations/table.ts'
import { applyCommand, COLORS } from './edits.ts'
import type { VectorItem } from './evaluation.ts'

export const EXAMPLE_AREAS = ['Todos', 'Física', 'Geometría', 'Álgebra'] as const

export interface VectorsAppExample {
  title: string
  area: Exclude<(typeof EXAMPLE_AREAS)[number], 'Todos'>
  /**
   * `buildExample` evaluates with this but does not return it, so the caller has to set the same
   * dimension on the sheet, as the model test does before `setItems`.
   */
  dim: 2 | 3
  text: string
  /** As if typed in this order. A `tail` is a point, or the name of the vector at whose tip it is applied. */
  items: [name: string, expression: string, options?: { hidden?: boolean; tail?: string | string[] }][]
  /**
   * Just the fields its operation needs: `dist` takes P and Q, `dep` a list, `lincomb` also the
   * factors as texts. The vectors are given by name, so renaming an entry in `items` means
   * changing it here too.
   */
  op: Partial<OperationForm>
}

/**
 * The names in one example must differ. A repeated name would update the earlier object instead of
 * adding one, and the pairing by index in the second pass would then give options to the wrong
 * object. A name that is refused throws, and no partial list comes back.
 */
export function buildExample({ items: entries, dim }: VectorsAppExample): readonly VectorItem[] {
  let items: readonly VectorItem[] = []
  for (const [name, expression] of entries) {
    // Each line is evaluated against the objects made so far, so an expression may name only
    // earlier entries. `E = -(F1 + F2)` is kept as a definition and goes on following both forces.
    // The colour is the count before the line is added: 0 for the first object, and 0 again for a
    // seventh. Degrees matter only during this evaluation, as the items store no unit.
    items = applyCommand(items, `${name} = ${expression}`, {
      dim,
      angle: 'deg',
      color: items.length % COLORS,
    }).items
  }
  // Tails wait until all the objects exist, because a leader is stored by id and the ids are given
  // out in the loop above.
  return items.map((item, i) => {
    // An entry without options is visible and starts at the origin, which is what a null tail
    // means.
    const { hidden, tail = null } = entries[i]![2] ?? {}
    // In the triangle example AB gets the id o1, so BC has the tail `{ after: 'o1' }`: it starts
    // at (5, 1) and, being (-3, 3), ends at (2, 4), the tip of AC. A leader that matches no object
    // throws here.
    const after = (leader: string) => ({ after: items.find(({ name }) => name === leader)!.id })
    // A string is the name of a leader, while an array already holds the coordinate texts of a
    // point and is stored as it is.
    return { ...item, visible: !hidden, tail: typeof tail === 'string' ? after(tail) : tail }
  })
}

/** Directions are written with roots, not with angles: they hold in every angle unit. */
export const VECTOR_EXAMPLES: readonly VectorsAppExample[] = [
  {
    title: 'Resultante de dos fuerzas',
    area: 'Física',
    dim: 2,
    text: 'Dos fuerzas de 4 N que forman 60°. La resultante es la diagonal, y la equilibrante E, su opuesta.',
    items: [
      ['F1', '(4, 0)'],
      ['F2', '(2, 2√3)'],
      ['E', '-(F1 + F2)'],
    ],
    op: { id: 'sum', a: 'F1', b: 'F2' },
  },
  {
    title: 'Barca que cruza un río',
    area: 'Física',
    dim: 2,
    text: 'La barca rema a 4 m/s hacia la otra orilla y la corriente la arrastra a 3 m/s: avanza a 5 m/s en diagonal.',
    items: [
      ['vb', '(0, 4)'],
      ['vc', '(3, 0)'],
    ],
    op: { id: 'sum', a: 'vb', b: 'vc' },
  },
  {
    title: 'Velocidad relativa',
    area: 'Física',
    dim: 2,
    text: 'La velocidad de A vista desde B es la resta de las dos velocidades.',
    items: [
      ['vA', '(5, 1)'],
      ['vB', '(2, 4)'],
    ],
    op: { id: 'diff', a: 'vA', b: 'vB' },
  },
  {
    title: 'Peso en un plano inclinado',
    area: 'Física',
    dim: 2,
    text: 'En una rampa de 30°, la mitad del peso tira cuesta abajo; el resto lo sostiene la normal N.',
    items: [
      ['P', '(0, -6)'],
      ['rampa', '(3√3, 3)'],
      ['N', '-perp(P, rampa)'],
    ],
    op: { id: 'proj', a: 'P', b: 'rampa' },
  },
  {
    title: 'Trabajo de una fuerza',
    area: 'Física',
    dim: 2,
    text: 'W = F·d: solo trabaja la parte de la fuerza que va en la dirección del desplazamiento.',
    items: [
      ['F', '(3, 4)'],
      ['d', '(6, 0)'],
      ['W', 'F·d'],
    ],
    op: { id: 'dot', a: 'F', b: 'd' },
  },
  {
    title: 'Momento de una fuerza',
    area: 'Física',
    dim: 3,
    text: 'M = r × F es perpendicular al brazo y a la fuerza, que se aplica en la punta de r.',
    items: [
      ['r', '(0, 2, 0)'],
      ['F', '(-2, 1, 0)', { tail: 'r' }],
    ],
    op: { id: 'cross', a: 'r', b: 'F' },
  },
  {
    title: 'Área de un triángulo',
    area: 'Geometría',
    dim: 2,
    text: 'El triángulo de lados AB y AC es la mitad del paralelogramo: su área es S.',
    items: [
      ['AB', '(5, 1)'],
      ['AC', '(2, 4)'],
      ['BC', 'AC - AB', { tail: 'AB' }],
      ['S', 'area(AB, AC)/2'],
    ],
    op: { id: 'cross', a: 'AB', b: 'AC' },
  },
  {
    title: 'Diagonales de un rombo',
    area: 'Geometría',
    dim: 2,
    text: 'Si los lados u y v miden lo mismo, las diagonales u + v y u − v son perpendiculares.',
    items: [
      ['u', '(5, 0)'],
      ['v', '(3, 4)'],
      ['d1', 'u + v'],
      ['d2', 'u - v', { tail: 'v' }],
    ],
    op: { id: 'relation', a: 'd1', b: 'd2' },
  },
  {
    title: 'Diagonales de las caras de un cubo',
    area: 'Geometría',
    dim: 3,
    text: 'Las diagonales de dos caras vecinas forman 60°: son lados de un triángulo equilátero.',
    items: [
      ['u', '(3, 0, 3)'],
      ['v', '(0, 3, 3)'],
      ['w', 'v - u', { tail: 'u' }],
    ],
    op: { id: 'angle', a: 'u', b: 'v' },
  },
  {
    title: 'Volumen de un paralelepípedo',
    area: 'Geometría',
    dim: 3,
    text: 'El valor absoluto del producto mixto es el volumen; el del tetraedro, T, es su sexta parte.',
    items: [
      ['u', '(3, 0, 0)'],
      ['v', '(1, 3, 0)'],
      ['w', '(0, 1, 3)'],
      ['T', '|triple(u, v, w)|/6'],
    ],
    op: { id: 'triple', a: 'u', b: 'v', c: 'w' },
  },
  {
    title: 'Distancia en el espacio',
    area: 'Geometría',
    dim: 3,
    text: 'La distancia entre dos puntos es el módulo del vector que los une.',
    items: [
      ['A', '(2, -1, 1)'],
      ['B', '(0, 3, 5)'],
    ],
    op: { id: 'dist', P: 'A', Q: 'B' },
  },
  {
    title: 'Coordenadas en otra base',
    area: 'Álgebra',
    dim: 2,
    text: 'w = 2u + v: sus coordenadas en la base {u, v} son (2, 1). Mueve α y β para alcanzar otros vectores.',
    items: [
      ['u', '(2, 1)'],
      ['v', '(-1, 2)'],
      ['w', '(3, 4)'],
    ],
    op: { id: 'lincomb', ka: '2', a: 'u', kb: '1', b: 'v' },
  },
  {
    title: 'Tres vectores coplanares',
    area: 'Álgebra',
    dim: 3,
    text: 'w es combinación de u y v: los muevas como los muevas, los tres quedan en un plano.',
    items: [
      ['u', '(0, -2, 1)'],
      ['v', '(-1, 2, 2)'],
      ['w', '2u + v'],
    ],
    op: { id: 'dep', list: ['u', 'v', 'w'] },
  },
  {
    title: 'Ortogonalizar (Gram-Schmidt)',
    area: 'Álgebra',
    dim: 2,
    text: 'Al quitarle a v su proyección sobre u queda w, perpendicular a u: {u, w} es una base ortogonal.',
    items: [
      ['u', '(4, 2)'],
      ['v', '(1, 3)'],
      ['w', 'v - proj(v, u)'],
    ],
    op: { id: 'proj', a: 'v', b: 'u' },
  },
  {
    title: 'Dirección de un vector',
    area: 'Álgebra',
    dim: 3,
    text: 'Los cosenos de los ángulos con los ejes son las componentes del unitario n, y sus cuadrados suman 1.',
    items: [
      ['u', '(2, 4, 4)'],
      ['n', 'unit(u)', { hidden: true }],
    ],
    op: { id: 'dircos', a: 'u' },
  },
]
