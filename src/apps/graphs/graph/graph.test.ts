/*
 * Pins down how graphs are read from text, written back, restored from storage, measured and
 * compared. The tables pair an input with the text, the message or the properties expected of it.
 * Text goes through the parser and the formatter, so a failure there can come from either. The
 * isomorphism test takes its first cases from the examples offered to the user.
 */
import { expect, test } from 'vitest'
import { ISOMORPHISM_EXAMPLES } from '../examples.ts'
import { isomorphismTest } from './isomorphism.ts'
import { restoreGraph } from './model.ts'
import { graphProperties } from './properties.ts'
import { formatEdgeList, parseAdjacencyMatrix, parseEdgeList } from './text.ts'

test.each([
  ['1-2', '1 2'],
  ['1 - 2 5', '1 2 5'],
  ['A B –3', 'A B -3'],
  ['A—B:−1e-3', 'A B -0.001'],
  ['A-B-3', 'A B -3'],
  ['A B 2,5; B C: −0,5; C,D 1,5; 1,2,5', 'A B 2.5;B C -0.5;C D 1.5;1 2 5'],
  ['{(A,B), (B,C)}', 'A B;B C'],
  ['A-B, B-C', 'A B;B C'],
  ['1-2,2-3', '1 2;2 3'],
  ['A B 2,5, B C 3/2', 'A B 2.5;B C 1.5'],
  ['A-B, 3', 'A B 3'],
  ['AB 4\nBC=2,5\nCA(7)', 'A B 4;B C 2.5;C A 7'],
  ['AB, BC, CD', 'A B;B C;C D'],
  ['AB CD; A-B(4)', 'AB CD;A B 4'],
  ['AB', 'AB'],
  ['A B 1.200\nB C 2,5', 'A B 1200;B C 2.5'],
  ['A;B;1.200,50\nB;C;1.200', 'A B 1200.5;B C 1200'],
  ['A B 1.125\nB C 2.5', 'A B 1.1250;B C 2.5'],
  ['A;B;3\nB; C; 2,5\n1;2;4', 'A B 3;B C 2.5;1 2 4'],
  ['Toledo;Ciudad Real;118\nSan José\tToledo\t2,5', 'Toledo Ciudad_Real 118;San_José Toledo 2.5'],
  ['Origen;Destino;Distancia (km)\nNodo 1;Nodo 2;5\nNodo 2;Nodo A;3', 'Nodo_1 Nodo_2 5;Nodo_2 Nodo_A 3'],
  ['u\tv\tw\r\nA\tB\t3\r\n', 'A B 3'],
  ['Origen\tDestino\nAna\tLuis\nLuis\tEva', 'Ana Luis;Luis Eva'],
  ['Origen A\nA Destino', 'Origen A;A Destino'],
  ['Origen Destino\nDestino A', 'Origen Destino;Destino A'],
  ['A-B;3\nB-C;4', 'A B 3;B C 4'],
  ['A-B;3;B-C;4', 'A B 3;B C 4'],
  ['A-B;3;B-C', 'A B 3;B C'],
  ['AB;2,5; BC;-4;', 'A B 2.5;B C -4'],
  ['A;3;B;4', 'A;3;B;4'],
  ['A B;3', 'A B 3'],
  ['A→B; 3/2', 'A->B 1.5'],
  ['A -> B;3;\r\nB -> C;-4;', 'A->B 3;B->C -4'],
  ['A—B;2,5\nC', 'A B 2.5;C'],
  ['(A,B);2', 'A B 2'],
  ['Ana Luis;3\nLuis Eva;4', 'Ana Luis 3;Luis Eva 4'],
  ['1-2;3\n2-3;4', '1 2 3;2 3 4'],
  ['1 2;3', '1 2;3'],
  ['Arista;Peso\nAB;3\nBC;4', 'A B 3;B C 4'],
  ['A-B;B-C;C-D\nD;E;3', 'A B;B C;C D;D E 3'],
  ['1 2;2 3;4', '1 2;2 3;4'],
  ['A B 2;C D 3', 'A B 2;C D 3'],
  ['A;B;C', 'A;B;C'],
  ['A;B', 'A;B'],
  ['A;B;C\nD;E', 'A;B;C;D;E'],
  ['A;B\nB;C', 'A B;B C'],
  ['1;2\r\n2;3;\r\n', '1 2;2 3'],
  ['A;B\nB;C;4\n\n# sola\nD', 'A B;B C 4;D'],
  ['Origen;Destino\nMadrid;Toledo', 'Madrid Toledo'],
  ['Desde;Hasta\nMadrid;Ciudad Real\nCiudad Real;Toledo', 'Madrid Ciudad_Real;Ciudad_Real Toledo'],
  ['desde;hasta\nNodo 1;Nodo 2\nNodo 2;Nodo 3', 'Nodo_1 Nodo_2;Nodo_2 Nodo_3'],
  ['Nodo 1;Nodo 2', 'Nodo_1 Nodo_2'],
  ['source,target,weight\nA,B,3\nB,C,4', 'A B 3;B C 4'],
  ['from;to\nToledo;Soria', 'Toledo Soria'],
  ['source target\nA target', 'source target;A target'],
  ['A–B;B–C\nC–D;D–A', 'A B;B C;C D;D A'],
  ['Ana Luis;Luis Eva\nEva Ana;Ana Rosa', 'Ana Luis;Luis Eva;Eva Ana;Ana Rosa'],
  ['{{A,B},{B,C}}', 'A B;B C'],
  ['# de A->B (x),(y)\nA B\nC', 'A B;C'],
  ['A → B = 2; B C', 'A->B 2;B->C'],
  ['__proto__ constructor', '__proto__ constructor'],
])('the list %j is read, and written back', (text, expected) => {
  const graph = parseEdgeList(text)
  expect(formatEdgeList(graph).replaceAll('\n', ';')).toBe(expected)
  // The written form must mean the same graph when read again, with the same order of vertices,
  // since edges refer to them by place.
  expect(parseEdgeList(expected)).toEqual(graph)
})

// The last two rows are one over each limit: 101 lone vertices and 1001 parallel edges. Titles
// show the row number because these texts are long.
test.each([
  ['A<->B', 'No entiendo la arista «A<->B»'],
  ['A=>B', 'No entiendo'],
  ['A->', 'No entiendo'],
  ['A B 2,5,3', 'se escriben con punto'],
  ['A B x', 'Peso no numérico en «A B x».'],
  ['A B 1e999', 'demasiado grande'],
  ['# nada', 'Escribe al menos una arista'],
  [Array.from({ length: 101 }, (_, v) => v).join(';'), '100 vértices'],
  ['A B;'.repeat(1001), '1000 aristas'],
])('a list is refused: %#', (text, message) => {
  // A string given to `toThrow` need only be a part of the message.
  expect(() => parseEdgeList(text)).toThrow(message)
})

test('a matrix is directed when it is not symmetric, or when that is asked for', () => {
  const read = (text: string, directed?: boolean) => formatEdgeList(parseAdjacencyMatrix(text, { directed }))
  // The infinity sign stands for no edge, and the two equal entries make one undirected edge.
  expect(read('[0 2]; [2 ∞]')).toBe('A B 2')
  // Symmetric, but asked to be directed, so each entry becomes an edge of its own.
  expect(read('0 2; 2 0', true)).toBe('A->B 2\nB->A 2')
  expect(read('0 1,5 2\n1,5 0 3\n2 3 0')).toBe('A B 1.5\nA C 2\nB C 3')
  // A lone dash and `inf` are both missing edges. The entry 1 on the diagonal is a loop, whose
  // weight of 1 is left out in writing.
  expect(read('1, −2\n- inf')).toBe('A->A\nA->B -2')
  expect(read('0 1.200 2,5\n1.200 0 3\n2,5 3 0')).toBe('A B 1200\nA C 2.5\nB C 3')
  // Three rows of two entries.
  expect(() => read('0 1; 1 0; 0 0')).toThrow('cuadrada')
  expect(() => read('1e999')).toThrow('demasiado grande')
})

test('a saved graph is taken whole or not at all', () => {
  const graph = parseEdgeList('A->B 2')
  expect(restoreGraph(JSON.parse(JSON.stringify(graph)))).toEqual(graph)
  // An end one past the last vertex, a weight of null, which is what JSON makes of NaN or
  // infinity, and an edge that is no object. One bad edge is enough to lose the whole graph.
  for (const edge of [{ u: 0, v: 2, w: 1 }, { u: 0, v: 1, w: null }, null]) {
    expect(restoreGraph({ ...graph, edges: [edge] })).toBeUndefined()
  }
})

// Only the properties named in a row are compared. In the last one the loop gives C degree 2, and
// two edges on three vertices are still no tree because there are two components.
test.each([
  ['A', { tree: true, complete: true, regular: 0, density: 0 }],
  ['A B; B A', { simple: false, tree: false, complete: false, regular: 2 }],
  ['A->B; B->A', { simple: true, complete: true, density: 1 }],
  ['A B; C C', { tree: false, components: 2, degreeSequence: [2, 1, 1] }],
])('properties of %j', (text, expected) => {
  expect(graphProperties(parseEdgeList(text))).toMatchObject(expected)
})

test('isomorphism: equal invariants are not enough; directions and parallel edges count', () => {
  const compare = (first: string, second: string) =>
    isomorphismTest(parseEdgeList(first), parseEdgeList(second))
  const results = ISOMORPHISM_EXAMPLES.map(({ first, second }) => compare(first, second))
  expect(results.map(({ isomorphic }) => isomorphic)).toEqual([true, false, true, false, true])
  // Places follow first appearance, so the second graph is 1, 3, 4, 2. A goes to 1, B to 3, C to 2
  // and D to 4: C cannot take 4, which is next to 1 while C is not next to A.
  expect(results[0]!.mapping).toEqual([0, 1, 3, 2])
  expect(compare('A->B', 'A B').reason).toBe('Difieren en: dirigido.')
  // Every vertex has one edge out and one in on both sides, but two pairs that point at each other
  // are not a cycle of four.
  expect(compare('A->B; B->A; C->D; D->C', 'A->B; B->C; C->D; D->A').isomorphic).toBe(false)
  // Both have four vertices of degree 3 and six edges; only the doubled edges tell them apart.
  expect(compare('A B; A B; C D; C D; A C; B D', 'A B; A C; A D; B C; B D; C D').isomorphic).toBe(false)
})
