/*
 * Exercises the object model from typed lines to drawn scenes: renaming, number reading, circular
 * definitions, removal, change of dimension, saving, operations, examples, camera and restoring.
 * Most cases start from `workspace`, which runs lines on the default objects and returns helpers
 * that look things up by name. The expected values therefore rest on the default u and v unless a
 * line redefines them. Results are mostly compared as displayed text, so a change in formatting
 * can fail a test whose arithmetic is still right.
 */
import katex from 'katex'
import { expect, test } from 'vitest'
import type { AngleUnit } from '../../../engines/engine.ts'
import { vectorText, vectorValueText } from '../algebra/components.ts'
import {
  OPERATION_IDS,
  type OperationForm,
  operationCommandText,
  runVectorOperation,
} from '../operations/table.ts'
import { buildVectorScene } from '../scene/scene.ts'
import { schema } from '../state.ts'
import { createCamera, fitAround, gridAround, HOME_VIEW } from '../views/camera.ts'
import { changeDimension } from './edits.ts'
import { buildExample, VECTOR_EXAMPLES } from './examples.ts'
import { VectorObjectModel } from './model.ts'

/** The default u = (3, 2) and v = (1, −4), and then the lines. */
function workspace(lines: string[] = [], angle: AngleUnit = 'deg') {
  const model = new VectorObjectModel(
    schema.defaults(),
    () => {},
    () => angle,
    () => {},
  )
  for (const line of lines) model.command(line)
  // Looked up on each call, because an edit puts new objects in the list and one held from before
  // would be stale.
  const item = (name: string) => model.state.items.find((each) => each.name === name)!
  const value = (name: string) => {
    // Gives the error text when there is no value, so a failed evaluation shows up in the
    // comparison.
    const { val, error } = model.ev(item(name).id)
    return val ? vectorValueText(val) : error
  }
  // The form is merged into `model.state.op` and stays there: fields that a later form omits keep
  // their earlier values.
  const operate = (form: Partial<OperationForm>) =>
    runVectorOperation(Object.assign(model.state.op, form), model.env())
  return { model, item, value, operate }
}

// The space in `2 e1` matters: without it the text would read as the number 2e1, that is 20.
test.each([
  ['F1', '2F1 - v'],
  ['e1', '2 e1 - v'],
])('renaming u to %s rewrites every text that names it', (name, definition) => {
  // `uu` begins with the renamed name and must survive whole; n is then still 3 + 2 = 5.
  const { model, item, value } = workspace(['w = 2u - v', 'uu = (1, 1)', 'n = uu·u'])
  // |u|² = 9 + 4 = 13, so the point stays (13, 0) only if its text follows the new name.
  model.patch(item('v').id, { tail: ['|u|^2', '0'] })
  model.state.op.k = '|u|'
  model.rename(item('u').id, name)
  expect([item('w').def, value('w'), value('n')]).toEqual([definition, '(5, 8)', '5'])
  expect(vectorText(model.ev(item('v').id).tail!)).toBe('(13, 0)')
  expect(model.state.op.k).toBe(`|${name}|`)
})

test('points are defined as books write them, and a number before brackets multiplies', () => {
  // The semicolon leaves the comma free to be a decimal mark. The second B line redefines the
  // point, and AB is B − A = (3 − 1.5, 4 − 2). K is a number, so its brackets multiply.
  const { value } = workspace(['A(1,5; 2)', 'B (4, 6)', 'B(3, 4)', 'w = AB', 'K = 2', 'x1 = K(1, 2)'])
  expect(['A', 'B', 'w', 'x1'].map(value)).toEqual(['(1.5, 2)', '(3, 4)', '(1.5, 2)', '(2, 4)'])
  const { model } = workspace(['K = 2'])
  expect(model.command('K(1, 2)').action).toBe('eval')
})

test('numbers that were typed are read by one another, and not by those of a drag', () => {
  const { model, item } = workspace()
  const { id } = item('v')
  model.patch(id, { comps: ['5.25', '3.125'] })
  // The dots of 5.25 and 3.125 came through `patch`, not typing, so they do not decide how 1,250
  // is read.
  expect(model.type('x', '1,250', ['1,250']).settled).toBe('1,250')
  model.patch(id, { comps: ['5.25', '1.500'] })
  expect(model.type('x', '1.500', ['1.500']).notes).toEqual([expect.stringContaining('se lee como 1.5,')])
  // Typing 2,5 shows that the comma is the decimal mark, so the 1.500 typed before turns into
  // 1500, in the stored component too.
  expect(model.type('y', '2,5', ['2,5']).notes).toEqual([expect.stringContaining('se lee como 1500,')])
  expect(item('v').comps).toEqual(['5.25', '1500'])
  model.patch(id, { comps: ['1500', '2,5'] })
  expect(model.type('A', '(1.200; 3)', ['1.200', '3']).settled).toBe('(1200; 3)')
  // What no field holds any more tells nothing.
  model.remove([id])
  expect(model.type('x', '3.125', ['3.125']).settled).toBe('3.125')
})

test('a circular command is refused, and one that names its own object stays free', () => {
  const { model, item, value } = workspace(['w = 2u', 'k = 2'])
  // w is 2u, so following the names in `w + v` leads back to u.
  expect(() => model.command('u = w + v')).toThrow('circular')
  for (const line of ['u = 2u', 'k = k + 18']) model.command(line)
  // `u = 2u` cannot follow itself, so it is frozen at (6, 4) and w doubles that. In the same way k
  // becomes 20, and its slider's maximum stretches from 5 to 20.
  expect([item('u').comps, value('w')]).toEqual([['6', '4'], '(12, 8)'])
  expect(item('k')).toMatchObject({ value: '20', min: -5, max: 20 })
  // `patch` gets past the check made on commands, so evaluation itself has to stop the loop. v,
  // outside the circle, keeps its value.
  model.patch(item('u').id, { def: 'w' })
  expect(value('u')).toBe('w tiene un error: u depende de sí mismo (definición circular).')
  expect(value('v')).toBe('(1, −4)')
})

test('removing an object freezes the values and the points that need it', () => {
  const { model, item } = workspace(['k = 2', 'w = k u', 'p = (pi*1e-15, k)'])
  model.patch(item('v').id, { tail: ['k', '0'] })
  model.patch(item('w').id, { tail: { after: item('u').id } })
  // v is not reported, since only its point named k; its own components did not change.
  expect(model.remove([item('k').id, item('u').id])).toEqual(['w', 'p'])
  expect([item('v').tail, item('w').tail, item('w').comps]).toEqual([
    ['2', '0'],
    ['3', '2'],
    ['6', '4'],
  ])
  // A tiny value must freeze with its digits, not as 0.
  expect(item('p').comps).toEqual(['3.14159265359e-15', '2'])
})

test('only a z of 0 is dropped for the plane', () => {
  const { model } = workspace(['a = (1, 2, 0)', 'b = (1, 2, 3)'])
  // The default u and v already have two components, so they appear in neither list.
  expect(changeDimension(model.state.items, 2)).toMatchObject({ changed: ['a'], kept: ['b'] })
})

test('saving never replaces an object, and the saved one has the value shown', () => {
  const { model, value, operate } = workspace(['a = (1, 2, 3)', 'b = (-2, 0, 5)'])
  expect(() => model.saveAs('u', '2v')).toThrow('Ya hay un objeto llamado u.')
  const forms = OPERATION_IDS.map((id) => ({ id, a: 'a', b: 'b', c: 'a', k: '1,5', ka: '1+1', list: ['a'] }))
  for (const [at, form] of [...forms, { id: 'cross' as const, a: 'u', b: 'v' }].entries()) {
    const result = operate(form)
    const text = operationCommandText(model.state.op, result, model.env())
    // When an operation offers no text to save, it must have no value either. Otherwise the saved
    // object must display exactly what the operation gave.
    expect(text && value(model.saveAs(`r${at}`, text))).toBe(result.value && vectorValueText(result.value))
  }
})

test.each<[Partial<OperationForm>, string[], string]>([
  [{ id: 'dep', list: ['u', 'v'] }, ['u = (1, 2)', 'v = (2, 4)'], '2\\vec{u} - \\vec{v} = \\vec{0}'],
  [
    { id: 'dep', list: ['u', 'v', 'w'] },
    ['w = u/2 - v/3'],
    '\\vec{w} = \\frac{1}{2}\\vec{u} - \\frac{1}{3}\\vec{v}',
  ],
  [
    { id: 'dep', list: ['u', 'v', 'w'] },
    ['u = (pi, 1, √2)', 'v = (1, √3, 7)', 'w = 1e9(u - 3v)'],
    'DEPENDIENTES.',
  ],
  [{ id: 'dep', list: ['u', 'v'] }, ['u = (pi*1e-9, 0)', 'v = (0, pi*1e-9)'], 'INDEPENDIENTES.'],
  [{ id: 'relation', a: 'u', b: 'v' }, ['v = -2u'], 'u = −1/2·v (sentidos opuestos).'],
  [{ id: 'angle', a: 'u', b: 'v' }, ['u = (pi, 1)', 'v = 3u'], 'θ = 0°: mismo sentido (paralelos).'],
  [{ id: 'dircos', a: 'u' }, ['u = (-1, √3)'], '\\alpha = 120^{\\circ}'],
])('%o after %o says %s', (form, lines, said) => {
  const { steps, notes, text } = workspace(lines).operate(form)
  const all = [text, ...notes, ...steps.map((step) => ('t' in step ? step.t : step.tex))]
  // 'INDEPENDIENTES.' also ends with 'DEPENDIENTES.', so the opposite verdict has to be ruled out
  // explicitly.
  expect(all.filter((line) => line.endsWith(said) && !line.endsWith(`IN${said}`))).not.toEqual([])
})

test.each([
  [['w = (0, 0)'], 2],
  [['u = (1, 2, 2)', 'v = (-3, 1/2, √2)', 'w = (0, 0, 4)'], 3],
  [['u = (0, 0, 1e-9)', 'v = -3u', 'w = (1e9, 0, 0)'], 3],
] as const)('every operation on %o is typeset, and its construction moves', (lines, dim) => {
  const { model, operate } = workspace([...lines])
  model.state.dim = dim
  for (const id of OPERATION_IDS.filter((each) => dim === 3 || each !== 'triple')) {
    const result = operate({ id, a: 'u', b: 'v', c: 'w', list: ['u', 'v', 'w'] })
    // KaTeX throws on a formula it cannot parse, which fails the test; `strict: false` only
    // silences its complaints about lenient input.
    for (const step of [result, ...result.steps])
      if ('tex' in step) katex.renderToString(step.tex, { strict: false })
    const scenes = [0, 0.5, 1].map((t) => buildVectorScene(model, result, t))
    // JSON writes NaN and Infinity as null, so looking for 'null' below catches coordinates that
    // are not finite.
    const drawings = scenes.map(({ prims }) => JSON.stringify(prims))
    expect(drawings[0], id).not.toBe(drawings[2])
    expect(drawings.join(), id).not.toContain('null')
    expect(scenes[0]!.pts, id).toEqual(scenes[2]!.pts)
  }
})

test.each(VECTOR_EXAMPLES)('the example $title is the same in every angle unit', (example) => {
  // `buildExample` works in degrees both times; it is the model that evaluates the stored texts
  // again in each unit.
  const [inDegrees, inRadians] = (['deg', 'rad'] as const).map((angle) => {
    const { model, operate, value } = workspace([], angle)
    model.state.dim = example.dim
    model.setItems(buildExample(example))
    operate(example.op)
    return example.items.map(([name]) => value(name))
  })
  expect(inRadians).toEqual(inDegrees)
  // Error messages contain small letters and the values here do not, so this proves that every
  // object has a value.
  expect(inDegrees!.join()).not.toMatch(/[a-z]/)
})

test('the view of space holds a long vector, on a grid of round steps', () => {
  const [tip, size] = [[500, 0, 800], { width: 300, height: 200 }] as const
  const grid = gridAround([tip])
  const camera = createCamera(HOME_VIEW, fitAround([tip], grid, HOME_VIEW, size), size)
  const [x, y] = camera.project(tip)
  expect(grid).toEqual({ step: 200, half: 1000, height: 1000 })
  expect(Math.min(x, y, size.width - x, size.height - y)).toBeGreaterThan(0)
  // A screen point alone matches a whole line in space. `level` settles it by the height 800, and
  // `upright` by the vertical through (500, 0, 0).
  expect(camera.level(x, y, 800)[0]).toBeCloseTo(500)
  expect(camera.upright(y, [500, 0, 0])[2]).toBeCloseTo(800)
})

test('a saved vector without components is dropped, and the others stay', () => {
  const [u, v] = schema.defaults().items
  for (const comps of [7, undefined, ['1'], { x: '1' }]) {
    expect(schema.restore({ items: [{ ...u, comps }, v] }).items).toEqual([v])
  }
})

test('the answer to a line follows the objects, and ends with what it was about', () => {
  const { model, item } = workspace()
  const [product, sum, free] = ['u·v', 'w = u + v', 'u = 2u'].map((line) => model.command(line).again)
  // Called after all three lines have run, so u is already (6, 4) and the first product is 6 − 16
  // = −10, not the −5 it was when typed.
  const shown = () => [product, sum, free].map((again) => again!()?.explain().text)
  expect(shown()).toEqual(['u·v = −10', 'w = (7, 0)', 'u = (6, 4)'])
  model.patch(item('v').id, { comps: ['0', '1'] })
  expect(shown()).toEqual(['u·v = 4', 'w = (6, 5)', 'u = (6, 4)'])
  model.patch(item('u').id, { comps: ['1', '1'] })
  model.remove([item('v').id])
  // By now v is gone and u no longer holds the (6, 4) that its line gave it, so none of the
  // answers has anything left to show.
  expect(shown()).toEqual([undefined, undefined, undefined])
})
