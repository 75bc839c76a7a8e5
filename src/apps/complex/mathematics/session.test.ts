/*
 * Checks the calculator's session, the numbers of the Argand plane and the roots solver against a
 * fresh default state, with no interface. `start` wires the session to live numbers and a
 * changeable angle unit, so a test can alter either between two questions. `value` asks a line and
 * gives its number as text, or the kind of line where there is no number.
 */
import { expect, test } from 'vitest'
import { complex } from '../../../engines/complex/number.ts'
import type { AngleUnit } from '../../../engines/engine.ts'
import { MAX_HISTORY, MAX_POINTS, schema } from '../state.ts'
import { solveRoots } from '../tabs/roots.ts'
import { createArgandNumbers } from './argand.ts'
import { createSession } from './session.ts'

function start() {
  const state = schema.defaults()
  const numbers = createArgandNumbers(state.argand)
  const unit: { angle: AngleUnit } = { angle: 'rad' }
  // `unit` is spread anew at each call, so a later change of `unit.angle` reaches the session.
  const session = createSession(state.calc, () => ({ env: numbers.byName(), ...unit }))
  const value = (latex: string) => {
    const line = session.ask(latex)
    return line.kind === 'value' ? String(line.value) : line.kind
  }
  return { state, numbers, unit, session, value }
}

test('an answer is asked again when the numbers of the plane or the angle unit have changed, with the same ans', () => {
  const { numbers, unit, session, value } = start()
  expect([value('z1'), value('ans+z2')]).toEqual(['2+i', '3+3i'])
  expect(session.outdated()).toBeUndefined()
  numbers.place(1, complex(0, 1))
  // `outdated` also puts back the `ans` from before the question: 2+i, not 3+3i. With z2 now i,
  // the same line gives 2+2i.
  expect([session.outdated(), value('ans+z2')]).toEqual(['ans+z2', '2+2i'])
  expect(value('2\\angle90')).toBe('-0.8961472323+1.787993327i')
  unit.angle = 'deg'
  expect(value(session.outdated()!)).toBe('2i')
  session.forget()
  unit.angle = 'rad'
  // The unit differs again, but after `forget` there is no question left to compare it with.
  expect(session.outdated()).toBeUndefined()
})

test('the history keeps each line once', () => {
  const { state, session } = start()
  // Sixteen lines go in, 0 to 15, so the oldest drops out. Asking 5 again then moves it to the
  // end.
  for (let i = 0; i <= MAX_HISTORY; i++) session.remember(`${i}`, '')
  session.remember('5', 'again')
  expect(state.calc.history.map(({ latex }) => latex).join(' ')).toBe('1 2 3 4 6 7 8 9 10 11 12 13 14 15 5')
})

test('an equation has its answer in its place, unless it was asked again meanwhile', () => {
  const { state, session } = start()
  // The second `remember` takes the first entry out of the history. Answers find their entry by
  // identity, so the one for `old` changes nothing.
  const [old, again] = ['z*z1=z2', 'z*z1=z2'].map((latex) => session.remember(latex, ''))
  session.remember('1+i', '1+i')
  session.answer(again!, 'z = 2')
  session.answer(old!, 'z = 1')
  expect(state.calc.history).toEqual([
    { latex: 'z*z1=z2', result: 'z = 2' },
    { latex: '1+i', result: '1+i' },
  ])
})

test.each([
  [{ text: '{2 + i}' }, '4+2i'],
  [{ text: '{-2, 2}' }, /varios valores/],
  [{ text: '{I*pi + 2*I*pi*n}' }, /varios valores/],
  [{ text: '{e/2}', letters: 'e' }, /varios valores/],
  [{ text: '{}' }, /ningún número/],
  [undefined, /ningún número/],
])('after an equation with the answer %o, 2ans is %s', (solutions, expected) => {
  const { session, value } = start()
  value('5')
  const equation = session.ask('2z=4+2i')
  expect(() => value('2ans')).toThrow(/aún se está resolviendo/)
  // The refused `2ans` above left the equation as last answer, so its solutions still count here.
  // Letters decide for several values before the text is looked at.
  session.solved(equation, solutions)
  if (expected instanceof RegExp) expect(() => value('2ans')).toThrow(expected)
  else expect(value('2ans')).toBe(expected)
  expect(value('3')).toBe('3')
  session.solved(equation, { text: '{8}' }) // comes late
  expect(value('ans')).toBe('3')
})

test('the plane has as many numbers as it may, and an operation only with its operands', () => {
  const { state, numbers } = start()
  while (numbers.add());
  expect([state.argand.points.length, numbers.scene().selected]).toEqual([MAX_POINTS, MAX_POINTS - 1])
  // The selection was on the last number, and must end on the one that is left.
  while (state.argand.points.length > 1) numbers.remove(0)
  expect(numbers.scene()).toMatchObject({ selected: 0, result: undefined })
})

test.each([
  [{}, 3, '\\sqrt[3]{-8}:\\ \\rho = 2,\\ \\Delta\\theta = \\frac{2\\pi}{3}'],
  [{ unity: true, n: 1 }, 1, '\\sqrt[1]{1}:\\ \\rho = 1,\\ \\Delta\\theta = 2\\pi'],
  [{ expr: '', n: 2 }, 2, '\\sqrt{0}:\\ \\rho = 0'],
])('the roots of %o', (roots, count, line) => {
  // `restore` fills in what a case leaves out: `{}` means the cube roots of -8.
  const found = solveRoots(schema.restore({ roots }).roots, 'rad')
  expect([found.roots.length, found.lines[0]]).toEqual([count, line])
})
