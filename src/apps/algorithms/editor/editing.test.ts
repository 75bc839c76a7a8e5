/*
 * Tests the editing logic without drawing an editor: moving blocks, listing rows and their
 * breadcrumbs, renaming parameters, the history, and the words that turn into blocks. Programs are
 * written as one-line pseudocode, which `parsed` turns into blocks.
 */
import { expect, test } from 'vitest'
import { allBlocks } from '../program/blocks.ts'
import { blockHeadText, printPseudocode, programFromPseudocode } from '../text/pseudocode.ts'
import { kindOfWord } from './block-words.ts'
import { breadcrumbTrail } from './breadcrumbs.ts'
import { EditHistory } from './history.ts'
import { type Move, moveBlock } from './moves.ts'
import { listStops } from './stops.ts'

/**
 * Each `|` ends a line, and the spaces after it are the indentation that nests the block.
 */
const parsed = (code: string) =>
  programFromPseudocode({ nombre: 'p', params: [], codigo: code.replaceAll('|', '\n') })

// X is the block that moves. A string is the program expected afterwards, and a pattern is the
// reason expected for a refusal.
test.each<[string, Move, string | RegExp]>([
  ['si a|  1|si no|  2|X', 'meter', 'si a|  1|si no|  2|  X'],
  ['según a|  caso 1|    X|    2|3', 'sacar', 'según a|  caso 1|    2|X|3'],
  ['X|1|2', 'bajar', '1|X|2'],
  ['1|2|X', 'subir', '1|X|2'],
  ['1|mientras a|  X', 'subir', /Ya es el primero/],
  ['1|X', 'meter', /El de arriba es «renglón»/],
  ['X', 'sacar', /no hay de dónde/],
])('moving X in %s: %s', (code, how, expected) => {
  const program = parsed(code)
  const problem = moveBlock(
    program,
    allBlocks(program.cuerpo).find((block) => blockHeadText(block) === 'X')!.id,
    how,
  )
  // A refused move must also leave the program as it was.
  expect(printPseudocode(program.cuerpo).join('|')).toBe(typeof expected === 'string' ? expected : code)
  if (expected instanceof RegExp) expect(problem).toMatch(expected)
})

test('the rows of a program and where each is; a folded «repetir» keeps its condition', () => {
  const prog = parsed('si a|si no, si b <= 1|  X|repetir|  Y|hasta que c')
  // Folds the «repetir», so neither Y nor the adding row of its body is listed below.
  const stops = listStops({ prog, prueba: {} }, new Set([prog.cuerpo[1]!.id]), () => null)
  expect(
    [...stops.values()].map((stop) =>
      breadcrumbTrail(stop)
        .slice(1)
        .map(({ label }) => label)
        .join(' › '),
    ),
  ).toEqual([
    '',
    'si',
    'si a › + añadir',
    'si a › si no, si b ≤ 1',
    'si a › si no, si b ≤ 1 › renglón',
    'si a › si no, si b ≤ 1 › + añadir',
    'repetir… hasta que',
    'repetir › hasta que c',
    '+ añadir',
  ])
})

test.each([
  ['base, h', { base: '6', h: '4' }],
  ['h, b', { b: '6', h: '4' }],
  ['h', { h: '4' }],
])('the test values 6 and 4 of (b, h) after the parameters have become (%s)', (params, expected) => {
  const entry = { prog: { ...parsed('b*h'), params: ['b', 'h'] }, prueba: { b: '6', h: '4' } }
  // The parameters are the second field of the head row, after the name.
  const [, parameters] = listStops(entry, new Set(), () => null).get('head')!.fields
  if (parameters?.kind === 'text') expect(parameters.set(params)).toBeNull()
  // Matches loosely because the values of names that are gone stay in the record: after `base, h`
  // it still holds `b`.
  expect(entry.prueba).toMatchObject(expected)
})

test('the history keeps fifty steps, skips those that change nothing, and forgets its future at a change', () => {
  const history = new EditHistory()
  // Pushes 51 states, so the oldest, 0, falls out. The newest equals the current state 50, which
  // is why the first undo skips it and gives 49.
  for (let n = 0; n <= 50; n++) history.push(`${n}`, '')
  expect(history.undo('50')?.snap).toBe('49')
  expect(history.redo('49')?.snap).toBe('50')
  let state = '50'
  while (history.canUndo) state = history.undo(state)!.snap
  expect(state).toBe('1')
  history.push(state, '')
  expect(history.canRedo).toBe(false)
})

// `\lnot a` becomes «not a» and, with its space removed, «nota». The plus sign in `s+i` stays, so
// no word matches.
test.each([
  ['para\\,cada', 'paracada'],
  ['\\lnot a', 'nota'],
  ['\\mathrm{Si}', 'si'],
  ['s+i', undefined],
  ['si:=3', undefined],
])('tab turns the line %s into %s', (latex, kind) => expect(kindOfWord(latex)).toBe(kind))
