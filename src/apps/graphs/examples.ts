/*
 * Holds the sample inputs as text, in the notation a user would type, and turns a graph example
 * into a drawn graph on request. An example goes through the edge list parser and then through its
 * own layout, or the force layout when it names none. The project and isomorphism samples stay
 * text, with one entry to a line. The isomorphism pairs also serve as test data, so their order
 * and content matter beyond this list.
 */
import { circleLayout, forceLayout, type Layout, ringLayout } from './drawing/layouts.ts'
import type { GraphModel } from './graph/model.ts'
import { parseEdgeList } from './graph/text.ts'
import type { AlgorithmId } from './tabs/algorithms.ts'

export interface GraphExample {
  label: string
  edges: string
  algo: AlgorithmId
  /**
   * A vertex by its label, as spelled in `edges`, and not by its place; the same goes for `dst`.
   */
  src: string
  dst?: string
  layout?: Layout
}

/**
 * Layouts write positions into the graph they get. Parsing anew at each call keeps one drawing
 * from changing another.
 */
export const exampleGraph = ({ edges, layout = forceLayout }: GraphExample): GraphModel =>
  layout(parseEdgeList(edges))

const PETERSEN = 'A B; B C; C D; D E; E A; A F; B G; C H; D I; E J; F H; H J; J G; G I; I F'
/**
 * Both rings start at the top with five names each, so A and F share an angle and the spokes run
 * straight outwards. A label that is on neither ring has no spot, and the layout would throw.
 */
const PENTAGRAM = ringLayout([1.05, 'A B C D E'], [0.56, 'F G H I J'])

export const FIRST_GRAPH: GraphExample = {
  label: 'Dijkstra no dirigido',
  edges: 'A B 7; A C 9; A F 14; B C 10; B D 15; C D 11; C F 2; D E 6; E F 9',
  algo: 'dijkstra',
  src: 'A',
  dst: 'E',
}

export const GRAPH_EXAMPLES: GraphExample[] = [
  {
    label: 'Dijkstra',
    edges: 's->t 10; s->y 5; t->x 1; t->y 2; y->t 3; y->x 9; y->z 2; x->z 4; z->x 6; z->s 7',
    algo: 'dijkstra',
    src: 's',
    dst: 'x',
    layout: circleLayout,
  },
  FIRST_GRAPH,
  {
    label: 'Bellman-Ford',
    edges: 's->t 6; s->y 7; t->x 5; t->y 8; t->z -4; x->t -2; y->x -3; y->z 9; z->s 2; z->x 7',
    algo: 'bellman',
    src: 's',
    dst: 'z',
    layout: circleLayout,
  },
  {
    label: 'Ciclo negativo',
    edges: 'S->A 1; A->B -2; B->C 1; C->A -1; C->D 3',
    algo: 'bellman',
    src: 'S',
    dst: 'D',
    layout: circleLayout,
  },
  {
    label: 'Floyd-Warshall',
    edges: '1->2 3; 1->3 8; 1->5 -4; 2->4 1; 2->5 7; 3->2 4; 4->1 2; 4->3 -5; 5->4 6',
    algo: 'floyd',
    src: '1',
    layout: circleLayout,
  },
  {
    label: 'Árbol mínimo',
    edges:
      'a b 4; a h 8; b c 8; b h 11; c d 7; c f 4; c i 2; d e 9; d f 14; e f 10; f g 2; g h 1; g i 6; h i 7',
    algo: 'kruskal',
    src: 'a',
  },
  {
    label: 'Flujo máximo',
    edges: 's->v1 16; s->v2 13; v1->v3 12; v2->v1 4; v2->v4 14; v3->v2 9; v3->t 20; v4->v3 7; v4->t 4',
    algo: 'flow',
    src: 's',
    dst: 't',
  },
  { label: 'Puentes de Königsberg', edges: 'A B; A B; A C; A C; A D; B D; C D', algo: 'euler', src: 'A' },
  {
    label: 'Casita (camino euleriano)',
    edges: 'A B; B C; C D; D A; A C; B D; C E; D E',
    algo: 'fleury',
    src: 'A',
  },
  { label: 'Grafo de Petersen', edges: PETERSEN, algo: 'chroma', src: 'A', layout: PENTAGRAM },
  {
    label: 'Cubo (hamiltoniano)',
    edges: 'A B; B C; C D; D A; E F; F G; G H; H E; A E; B F; C G; D H',
    algo: 'hamc',
    src: 'A',
  },
  {
    label: 'K₅ (no plano)',
    edges: 'A B; A C; A D; A E; B C; B D; B E; C D; C E; D E',
    algo: 'planar',
    src: 'A',
    layout: circleLayout,
  },
  {
    label: 'K₃,₃ (no plano)',
    edges: 'a x; a y; a z; b x; b y; b z; c x; c y; c z',
    algo: 'planar',
    src: 'a',
  },
  {
    label: 'Bipartito: tareas',
    edges: 'Ana T1; Ana T2; Beto T1; Cris T2; Cris T3; Dani T3; Dani T4',
    algo: 'match',
    src: 'Ana',
  },
  {
    label: 'Componentes fuertes',
    edges: 'a->b; b->c; b->e; b->f; c->d; c->g; d->c; d->h; e->a; e->f; f->g; g->f; g->h; h->h',
    algo: 'scc',
    src: 'a',
    layout: circleLayout,
  },
  { label: 'BFS en un árbol', edges: 'A B; A C; B D; B E; C F; C G; E H', algo: 'bfs', src: 'A' },
]

/**
 * Only a semicolon followed by a space becomes a line break; the commas between predecessors, as
 * in `D,E`, stay.
 */
const lines = (text: string) => text.replaceAll('; ', '\n')

/**
 * Deadlines are text too. In the last project A, B, D, E and A, C, D, E both take 2 + 3 + 2 + 1 =
 * 8, one less than its deadline of 9.
 */
export const PERT_EXAMPLES = [
  {
    label: 'Proyecto sencillo',
    text: lines(
      'A "Diseño" 3 -; B "Compras" 4 A; C "Permisos" 2 A; D "Obra" 5 B; E "Instalación" 1 C; F "Entrega" 2 D,E',
    ),
    deadline: '15',
  },
  {
    label: 'Con tres estimaciones (PERT)',
    text: lines('A 2 4 6 -; B 3 5 9 -; C 4 5 7 A; D 4 6 10 A; E 4 5 7 B,C; F 3 4 8 D; G 3 5 8 E'),
    deadline: '18',
  },
  { label: 'Casa (dos rutas críticas)', text: lines('A 2 -; B 3 A; C 3 A; D 2 B,C; E 1 D'), deadline: '9' },
] as const

/**
 * The ten edges that the next two graphs share: the cycle 1 to 5 and a spoke from each vertex to
 * the one five higher.
 */
const PENTAGON_AND_SPOKES = '1 2; 1 5; 1 6; 2 3; 2 7; 3 4; 3 8; 4 5; 4 9; 5 10'
const OTHER_PETERSEN = `${PENTAGON_AND_SPOKES}; 6 8; 8 10; 10 7; 7 9; 9 6`
/**
 * The inner cycle goes round in order, which closes squares such as 1 2 7 6. The Petersen graph
 * has no cycle shorter than five, though both have 10 vertices, 15 edges and degree 3 throughout.
 */
const PRISM = `${PENTAGON_AND_SPOKES}; 6 7; 7 8; 8 9; 9 10; 10 6`

const pair = (label: string, first: string, second: string) => ({
  label,
  first: lines(first),
  second: lines(second),
})

/**
 * The tests expect the answers yes, no, yes, no, yes by position, so a pair that is added or moved
 * changes them as well.
 */
export const ISOMORPHISM_EXAMPLES = [
  pair('C₄ y K₂,₂', 'A B; B C; C D; D A', '1 3; 1 4; 2 3; 2 4'),
  pair('C₆ frente a dos triángulos', 'A B; B C; C D; D E; E F; F A', 'a b; b c; c a; d e; e f; f d'),
  pair('Petersen en dos dibujos', PETERSEN, OTHER_PETERSEN),
  pair('Petersen frente al prisma pentagonal', PETERSEN, PRISM),
  pair('Misma sucesión de grados', 'A B; B C; C D; D E; E A; A C', '1 2; 2 3; 3 4; 4 5; 5 1; 1 3'),
] as const
