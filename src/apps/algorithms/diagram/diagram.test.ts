/*
 * Checks flowcharts through tiny programs: each is turned into a graph and also run, so that the
 * arrows, and the marks that the run leaves on them, can be compared as text. Other tests walk a
 * graph with the arrow keys or check the wording and wrapping of labels.
 */
import { expect, test } from 'vitest'
import { runProgram } from '../run/run.ts'
import { programFromPseudocode } from '../text/pseudocode.ts'
import { buildFlowGraph } from './graph.ts'
import { boxLabel, segunCaseLabel } from './labels.ts'
import { edgeKey, flowRunMarks } from './marks.ts'
import { FlowWalk } from './walk.ts'

/** Lines are parted by `|`. An arrow reads `from -label> to`, with `<` when it goes back and `*` when the run took it. */
function chart(code: string, scope?: string) {
  const program = programFromPseudocode({ nombre: '', params: [], codigo: code.replaceAll('|', '\n') })
  const graph = buildFlowGraph(program, { scope })
  const marks = flowRunMarks(graph, runProgram(program))
  // Cuts a label at the first colon followed by a space, and all the lines after it. An assignment
  // stays whole, since its colon is followed by an equals sign.
  const label = (id: string | null) => graph.nodes.find((node) => node.id === id)?.label.replace(/: .*/s, '')
  const arrows = graph.edges.map(
    (edge) =>
      `${label(edge.from)} -${edge.label ?? ''}${edge.back ? '<' : '>'} ${label(edge.to)}${marks.taken.has(edgeKey(edge)) ? ' *' : ''}`,
  )
  return { graph, marks, arrows, label, badges: [...marks.badges.values()].map(({ text }) => text) }
}

// Arrows are listed whether or not the run took them. In the last row no arrow leads to the
// condition, because the body returns before reaching it.
test.each([
  [
    'si 1 > 2|  # nunca|  a := 1|3',
    [
      'Inicio -> 1 > 2 *',
      '1 > 2 -Sí> nunca',
      'nunca -> a := 1',
      'a := 1 -> 3',
      '1 > 2 -No> 3 *',
      '3 -> Fin *',
    ],
  ],
  [
    'mientras true|  romper|3',
    ['Inicio -> true *', 'true -Sí> romper *', 'true -No> 3', 'romper -> 3 *', '3 -> Fin *'],
  ],
  [
    'repetir 0 veces|3',
    [
      'Inicio -> repetir 0 veces *',
      'repetir 0 veces -repetir< repetir 0 veces',
      'repetir 0 veces -fin> 3 *',
      '3 -> Fin *',
    ],
  ],
  [
    'repetir|  3|  continuar|hasta que true',
    ['Inicio -> 3 *', '3 -> continuar *', 'continuar -> true *', 'true -No< 3', 'true -Sí> Fin *'],
  ],
  ['repetir|  devolver 3|hasta que true', ['Inicio -> devolver 3 *', 'devolver 3 -> Fin *']],
])('the arrows of %s, and those that its run took', (code, arrows) => {
  expect(chart(code).arrows).toEqual(arrows)
})

// The inner loop runs 3 · 4 = 12 rounds. In each pass of the outer one, «caso 1» holds once, and
// «caso 1..3» gets just 2 and 3, as 1 was already taken: 3 and 6 in all.
test('a loop inside another counts all its rounds; an arm, the times that it held', () => {
  const { badges } = chart(
    'repetir 3 veces|  para k desde 1 hasta 4|    según k|      caso 1|        1|      caso 1..3|        2',
  )
  expect(badges).toEqual(['×3', '×12', '✓3', '✓6'])
})

// The list has two elements, so asking for the third fails while the second condition is being
// worked out. The first one had simply been false.
test('a run that fails marks the arm at fault, and not what follows', () => {
  const { marks, label } = chart('si false|  1|si no, si [1, 2][3] > 0|  2|3')
  expect(label(marks.error)).toBe('[1, 2][3] > 0')
  expect([...marks.unvisited].map(label)).toEqual(['1', '2', '3', 'Fin'])
})

// Only the 2 after the return is unreachable. The main program calls f, so its chart is fully
// visited; nothing calls g, so 3 boxes of its chart are not. A function that does not exist gives
// the main chart.
test('functions have charts of their own, and are not counted as unreachable', () => {
  const code = 'devolver f(1)|2|función f(x)|  devolver x|función g(x)|  devolver x'
  expect(chart(code).graph.unreachable).toHaveLength(1)
  expect(chart(code, 'f').marks.unvisited.size).toBe(0)
  expect(chart(code, 'g').marks.unvisited.size).toBe(3)
  expect(chart(code, 'gone').graph.scope).toBeNull()
})

test('a long program is cut', () => {
  const { graph } = chart('1|'.repeat(500))
  expect([graph.truncated, graph.nodes.length]).toEqual([true, 401])
})

// The walk comes down to 3 through 2, so pressing left shows the other predecessor, 1, then 2 and
// 1 again. The first press of up returns to 3, where the round began; the next goes to 2, the
// branch by which it came.
test('◀ goes round the predecessors, and ▲ back to where it began', () => {
  const { graph, label } = chart('si true|  1|si no|  2|3')
  const walk = new FlowWalk(graph.nodes[0]!.id)
  const visited = (['down', 'right', 'down', 'left', 'left', 'left', 'up', 'up'] as const).map(
    (direction) => {
      walk.move(direction, graph)
      return label(walk.at)
    },
  )
  expect(visited).toEqual(['true', '2', '3', '1', '2', '1', '3', '2'])
})

// Dots inside quotes make no range, and «Otro» beside other values makes the case accept anything.
test.each([
  ['1, 2, "a..b"', 'n = 1, 2 o "a..b"'],
  ['0, >= 90, de 1 a 5', 'n = 0 o n ≥ 90 o n en 1..5'],
  ['3, Otro', 'n: cualquier valor'],
  ['', 'n = …'],
])('the case %s asks %s', (text, label) => {
  expect(segunCaseLabel('n', text)).toBe(label)
})

// The long run has no spaces to break at. White space is dropped from both sides, so any other
// sign added or lost in the wrapping would show.
test('a label loses no sign when it is broken into lines', () => {
  const text = `a := ${'x+'.repeat(20)}1 - y`
  expect(boxLabel(text).replace(/\s/g, '')).toBe(text.replace(/\s/g, ''))
})
