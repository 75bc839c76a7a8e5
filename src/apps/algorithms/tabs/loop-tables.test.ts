import { expect, test } from 'vitest'
import { allBlocks } from '../program/blocks.ts'
import { runProgram } from '../run/run.ts'
import type { Loop } from '../run/trace.ts'
import { programFromPseudocode } from '../text/pseudocode.ts'
import { type ChosenLoops, createLoopTables } from './loop-tables.ts'

function tablesOf(codigo: string, chosen: ChosenLoops) {
  const prog = programFromPseudocode({ nombre: 'p', params: '', codigo })
  const result = runProgram(prog)
  const loops = allBlocks(prog.cuerpo).filter(({ id }) => result.ciclos?.[id]) as Loop[]
  return createLoopTables(result, loops, chosen)
}

test('a loop charts y, its unit and the current round; another column is kept for the loop', () => {
  const chosen: ChosenLoops = { columns: new Map() }
  const tables = tablesOf(
    'para t desde 1 hasta 3\n  y := t * 2 m\n  n := "a"\n  x := 5 - t\npara k desde 1 hasta 2\n  z := k',
    chosen,
  )
  expect(tables.chart()).toEqual({ column: 'y', unit: 'm', across: 'vuelta', values: [2, 4, 6], current: 0 })
  tables.select(9)
  tables.stepColumn(1)
  expect(tables.chart()).toMatchObject({ column: 'x', unit: '', values: [4, 3, 2], current: 2 })
  tables.stepLoop(1)
  expect(tables.chart()).toMatchObject({ column: 'z', current: 0 })
  tables.stepLoop(1)
  expect(tables.charted()).toBe('x')
  tables.show(tables.loops[1]!)
  expect(
    createLoopTables({ ciclos: { a: tables.data() } } as never, [{ id: 'a' } as Loop], chosen).loop.id,
  ).toBe('a')
})

test('a table without numbers has no chart', () => {
  const tables = tablesOf('para cada k en ["a", "b"]\n  s := k', { columns: new Map() })
  tables.stepColumn(1)
  expect(tables.chart()).toBeUndefined()
})
