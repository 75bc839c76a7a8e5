/*
 * Describes the graph app to the shell's catalogue: one entry for the app as a whole, then one for
 * each group of tasks it offers. The entries are plain Spanish texts, built once when the module
 * loads and exported as a list. Nothing here ties them to the algorithms, so a count such as
 * «dieciocho» has to be changed by hand when an algorithm is added or removed.
 */
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * Binds the two keys once, so that the entries below share them and pass only their own texts.
 */
const tool = toolsOn('apps', 'discreta')

/**
 * The last text of an entry holds further terms for the same subject, such as Tarjan for the
 * components, which its title does not mention.
 */
export default [
  describeApp(
    'Editor de grafos con dieciocho algoritmos paso a paso, PERT-CPM e isomorfismo.',
    'teoría de grafos, redes, vértices y aristas',
    '',
  ),
  tool(
    'Grafo',
    'Recorridos y componentes',
    'BFS, DFS',
    'Recorre un grafo en anchura o en profundidad y halla sus componentes.',
    'anchura, profundidad, conexo, Tarjan',
  ),
  tool(
    'Grafo',
    'Caminos mínimos',
    'd(A, E)',
    'Desde un origen o entre todas las parejas; detecta los ciclos negativos.',
    'Dijkstra, Bellman-Ford, Floyd-Warshall, ruta más corta',
  ),
  tool(
    'Grafo',
    'Árbol de expansión mínima',
    'Prim, Kruskal',
    'Une todos los vértices con el menor peso total.',
    'árbol generador, árbol recubridor',
  ),
  tool(
    'Grafo',
    'Recorridos eulerianos y hamiltonianos',
    'A → B → … → A',
    'Pasa una sola vez por cada arista, o por cada vértice.',
    'Hierholzer, Fleury, Königsberg, Hamilton',
  ),
  tool(
    'Grafo',
    'Flujo máximo y emparejamientos',
    's → t',
    'El flujo con su corte mínimo; el emparejamiento bipartito con su cobertura.',
    'Edmonds-Karp, Ford-Fulkerson, König',
  ),
  tool(
    'Grafo',
    'Coloreo y planaridad',
    'χ(G), V − E + F = 2',
    'El número cromático de un grafo, y si puede dibujarse sin cruces.',
    'Welsh-Powell, grafo plano, Kuratowski',
  ),
  tool(
    'Datos',
    'Matrices y grados de un grafo',
    'A B 4; B C 1',
    'En la pestaña Datos: propiedades, grados y matrices de adyacencia y de incidencia.',
    'lista de adyacencia, bipartito',
  ),
  tool(
    'PERT-CPM',
    'PERT-CPM',
    'B 4 A',
    'La ruta crítica de un proyecto, sus holguras y la probabilidad de cumplir un plazo.',
    'ruta crítica, diagrama de Gantt',
  ),
  tool(
    'Isomorfismo',
    'Isomorfismo de grafos',
    'G₁ ≅ G₂',
    'Compara los invariantes de dos grafos y busca una biyección entre ellos.',
    'grafos isomorfos',
  ),
]
