/*
 * Tests the graph controller together with its tracer, analyses, view and export. `graphWith`
 * turns typed lines into a session whose parts share one graph; a test then runs an analysis,
 * taps, edits or zooms, and compares the message, labels, errors or visible ranges that result.
 * Runtimes keep the order of the lines, so many checks address them by index. Tests that fit or
 * reveal a view replace two browser globals first.
 */
import { expect, test, vi } from 'vitest'
import { buildTikz } from '../drawing/tikz.ts'
import type { AnalysisKind } from './analysis.ts'
import { validateRanges } from './ranges.ts'
import { sceneOf, statusOf, tap } from './session.ts'
import { graphWith } from './test-graph.ts'
import { functionOf } from './tracer.ts'

// Extrema depend on the value at a jump, not only on the sides. With `x<0: x + 1, x>=0: x^2` the
// value at 0 is 0, below both sides, so it is a minimum; with `x<=0: x + 1, x>0: x` it is 1, a
// maximum; with no value at 0 there is neither. For `sin(x - 1)` the roots are 1 + kπ, and six of
// them, from −8.42 to 7.28, lie between −10 and 10.
test.each<[string[], AnalysisKind, string]>([
  [['x^2 - 2x + 1'], 'root', 'Raíz: x = 1'],
  [['sin(x - 1)'], 'root', 'Raíz: x = 1  (6 en la vista)'],
  [['1/x'], 'root', 'Sin raíces en la vista.'],
  [['0x'], 'root', 'La función vale 0 en todo un tramo.'],
  [['x^3 - 3x^2 + x'], 'extremum', 'Máximo: (0.1835, 0.0887)'],
  [['{x<1: 1 - x, x^2 - 1}'], 'extremum', 'Mínimo: (1, 0)'],
  [['{x<0: x + 1, x>=0: x^2}'], 'extremum', 'Mínimo: (0, 0)'],
  [['{x<=0: x + 1, x>0: x}'], 'extremum', 'Máximo: (0, 1)'],
  [['{x<0: x + 1, x>0: x^2}'], 'extremum', 'Sin extremos locales en la vista.'],
  [['x^2 - 2x, 0 <= x < 3'], 'extremum', 'Máximo: (0, 0) · también mín: (1, −1)'],
  [['x^6 + 100'], 'extremum', 'Mínimo: (0, 100)'],
  [['5 - (x - 1)^8'], 'extremum', 'Máximo: (1, 5)'],
  [['x^10'], 'extremum', 'Mínimo: (0, 0)'],
  [['(9x)^10 + 1'], 'extremum', 'Mínimo: (0, 1)'],
  [['sqrt(16 - x^2) + 10x'], 'extremum', 'Máximo: (3.9801, 40.1995)'],
  [['x^2 e^(-1/x)'], 'extremum', 'Mínimo: (−0.5, 1.8473)'],
  ...[
    'max(1, x^2)',
    '1/x^2',
    'x^3',
    'x - floor(x)',
    'sin^2 x + cos^2 x',
    'ln|x - 0.123|',
    'tanh(9x)',
    'sin(2x) - 2sin(x)cos(x)',
  ].map((line): [string[], AnalysisKind, string] => [
    [line],
    'extremum',
    'Sin extremos locales en la vista.',
  ]),
  [['x^2', '2x - 1'], 'intersection', 'Intersección y1: (1, 1)'],
  [['x^2 - 4', '2x - 1'], 'intersection', 'Intersección y1: (−1, −3) · también (3, 5)'],
  [['x^2 + y^2 = 4'], 'root', 'El análisis necesita una función y = f(x).'],
  [['f(x) = x', 'x^3'], 'between', '∫[−1, 1] (f(x) − y2(x)) dx = 0 · |A| = 0.5  (cortes en x = −1, 0, 1)'],
  [['x(t) = t^2', 'h(t) = t'], 'between', '∫[0, 1] (y1(x) − h(x)) dx = −0.16666667 · |A| = 0.16666667'],
  [['r = 1 + cos θ'], 'arclength', 'L = ∫[0, 2π] √(r² + r′²) dθ = 8'],
  [['(tan t, t)'], 'arclength', 'La longitud no converge en ese rango.'],
])('%j: %s', (lines, kind, message) => {
  const { analysis } = graphWith(lines)
  // No cursor is placed, so the analysis picks the curve itself. `between` also adds an `area(…)`
  // line and takes its note as the message. For x and x^3 the parts over [−1, 0] and [0, 1] are
  // −0.25 and 0.25: the integral is 0 and |A| is 0.5.
  analysis.run(kind)
  expect(analysis.result?.message).toBe(message)
})

// Bounds may come in either order: 3 and then 0 still give ∫[0, 3]. For x^2 − 1 from 0 to 2, the
// part below the axis is 2/3 and the part above it 4/3, so the integral is 2/3 and |A| is 2. The
// jumps of `floor x` add no length, which leaves 3 − 0.5 = 2.5.
test.each<[string, AnalysisKind, number, number, string]>([
  ['x^2', 'area', 3, 0, '∫[0, 3] f(x) dx = 9'],
  ['x^2 - 1', 'area', 0, 2, '∫[0, 2] f(x) dx = 0.66666667 · |A| = 2'],
  ['1/x', 'area', -1, 2, 'La integral no converge en ese intervalo.'],
  ['sqrt(1 - x^2)', 'arclength', -1, 1, 'L = ∫[−1, 1] √(1 + f′²) dx = 3.141593'],
  ['floor x', 'arclength', 0.5, 3, 'L = ∫[0.5, 3] √(1 + f′²) dx = 2.5'],
  ['r = 2', 'polar-area', 0, Math.PI, 'A = ½∫[0, π] r² dθ = 6.2831853 = 2π'],
  // It is not the integral of f.
  ['f(x) = x^2; g(x) = 2x', 'area', 0, 1, '∫[0, 1] g(x) dx = 1'],
  ['x^2; 2x', 'area', 0, 1, '∫[0, 1] y2(x) dx = 1'],
])('%s: %s from %d to %d', (lines, kind, first, second, message) => {
  const { analysis, tracer, last } = graphWith(lines.split(';'))
  analysis.run(kind)
  // The first `confirm` stores the cursor as a bound and the second one measures. The two bounds
  // must differ, because `confirm` takes an equal second one for a repeated Enter and goes on
  // waiting.
  for (const bound of [first, second]) {
    tracer.place(last, bound)
    analysis.confirm()
  }
  expect(analysis.result?.message).toBe(message)
})

test.each<[string, asked: boolean, number, number, string | undefined]>([
  ['near a crossing', false, 1.1, 1.1, 'Intersección de y2 con y1: (1, 1)'],
  ['near a marked crossing', true, 1.1, 1.1, 'Intersección y1: (1, 1) · también (0, 0)'],
  ['far from it', true, 3, 3, undefined],
])('a tap on a curve %s', (_where, isAsked, x, y, message) => {
  const session = graphWith(['x^2', 'x'])
  const { vp } = session.graph
  // Once marks are shown, a tap near one goes to that mark and keeps the answer of the menu;
  // without marks the crossing is looked for around the finger, and the message names both curves.
  if (isAsked) session.analysis.run('intersection')
  tap(session, { x: vp.toScreenX(x), y: vp.toScreenY(y) })
  expect(session.analysis.result?.message).toBe(message)
  // The cursor lands on the crossing itself, 1, and not on the 1.1 that was tapped. Far from it,
  // the cursor stays at the tapped 3.
  expect(session.tracer.current?.u).toBe(message ? 1 : 3)
})

test('small values are told, and a minimum that is only rounding is 0', () => {
  const session = graphWith(['1,6*10^-19*x', '3,2*10^-19', '(x - √2)^2'])
  const { graph, analysis, tracer } = session
  const [charge, , square] = graph.rts
  tracer.place(charge!, 1)
  expect(statusOf(session)).toMatchObject({ x: '1', y: '1.6·10⁻¹⁹' })
  // With the square hidden, the two tiny functions are left: 1.6·10⁻¹⁹·x = 3.2·10⁻¹⁹ at x = 2. The
  // cursor is on the first, so the message names the other, y2.
  graph.toggleVisible(square!)
  analysis.run('intersection')
  expect(analysis.result?.message).toBe('Intersección y2: (2, 3.2·10⁻¹⁹)')
  graph.toggleVisible(square!)
  tracer.place(square!, 1)
  analysis.run('extremum')
  // The place may carry rounding in its later digits, but the height has to read exactly 0.
  expect(analysis.result?.message).toMatch(/^Mínimo: \(1\.414\d*, 0\)$/)
  expect(statusOf(session)).toMatchObject({ y: '0' })
})

test('an answer goes when its curve changes', () => {
  const { graph, analysis } = graphWith(['x - a'])
  analysis.run('root')
  expect(analysis.result?.marks).toHaveLength(1)
  // The message is dropped, not worked out again for the new value.
  graph.setSlider('a', { value: 2 })
  expect(analysis.result).toBeNull()
})

test('a typing error deletes no slider; the last use of its letter does', () => {
  const { graph, last } = graphWith(['a x'])
  graph.setSlider('a', { value: 3 })
  graph.edit(last, 'a foo(x)')
  graph.edit(graph.rts[0]!, 'a x^2')
  // The slider has kept its 3 through the faulty line: 3 · 2² = 12.
  expect(functionOf(graph.rts[0])!(2)).toBe(12)
  graph.remove(...graph.rts)
  expect(graph.state.sliders).toEqual({})
})

test('labels keep their meaning, and lines follow the functions that they use', () => {
  const { graph } = graphWith(['x', 'x^2', 'f(x) = x^3', 'f(x) + y2(x)', 'area(y1, y2)'])
  graph.remove(graph.rts[0]!)
  graph.addExpr('2x')
  // Labels are not renumbered: y1 stays free after its line has gone, and the new line becomes y5.
  // Otherwise `area(y1, y2)` would silently measure another curve.
  expect(graph.rts.map((rt) => graph.labelOf(rt))).toEqual(['y2', 'f', 'y4', 'A1', 'y5'])
  expect(graph.rts[3]!.error).toContain('«y1»')
  graph.edit(graph.rts[1]!, 'f(x) = 10')
  // The fourth label adds f and y2, so at 2 it gives 10 + 4 = 14.
  expect(functionOf(graph.rts[2])!(2)).toBe(14)
  // Now f uses y4 while y4 uses f, and the error is told at y4.
  graph.edit(graph.rts[1]!, 'f(x) = y4(x)')
  expect(graph.rts[2]!.error).toBe('Referencia circular entre funciones definidas.')
})

test('the next problem is asked about, under the name that it has', () => {
  const { graph, analysis } = graphWith(['f(x) = x^2 - 4', "f'(x)", 'tangente(f, 1)'])
  // The root told is that of f itself, −2 with 2 in view, although a derivative and a tangent were
  // added later.
  analysis.run('root')
  expect(analysis.result?.message).toBe('Raíz: x = −2  (2 en la vista)')
  graph.addExpr('f(x) = x - 3')
  graph.addExpr('tangente(f, 1)')
  analysis.run('root')
  expect(analysis.result?.message).toBe('Raíz: x = 3')
  // The new f takes the name and the older one becomes y1, yet the older derivative and tangent
  // still follow the older function: at 5 they give 2 · 5 = 10 and 2 · 5 − 5 = 5. The new tangent
  // is x − 3 itself, hence 2.
  expect(graph.rts.map((rt) => [graph.labelOf(rt), functionOf(rt)!(5)])).toEqual([
    ['y1', 21],
    ['y2', 10],
    ['y3', 5],
    ['f', 2],
    ['y5', 2],
  ])
  // An equation takes no name.
  graph.addExpr('f(x) = 3')
  expect(graph.rts.map((rt) => graph.labelOf(rt))).toContain('f')
  // Added beside an existing f, this is a curve to draw. Editing the definition itself to `f(x) =
  // 10`, as the test of labels does, redefines f instead.
  expect(graph.rts.at(-1)!.info?.kind).toBe('implicit')
})

test('the first graph after the last one has gone gets the standard view, unless another was chosen since', () => {
  const { graph } = graphWith(['50x'])
  const look = () => [graph.vp.xmin, graph.vp.xmax, graph.settings.logY]
  const chooseView = () => {
    // `fit` only moves the viewport; `viewMoved` is what tells the graph of it.
    graph.vp.fit(0, 1000, 0, 50000, 0)
    graph.viewMoved()
  }
  chooseView()
  graph.setSettings({ logY: true })
  graph.remove(...graph.rts)
  // The clone keeps the reopened graph from sharing state with the first one, which is used
  // further below.
  const { graph: reopened } = graphWith(['sin(x)'], { saved: structuredClone(graph.state) })
  expect(reopened.settings.logY, 'also after the page is loaded again').toBe(false)
  graph.addExpr('sin(x)')
  expect(look()).toEqual([-10, 10, false])
  graph.remove(...graph.rts)
  // This time the view is chosen while no graph is there, so the next line has to leave it alone.
  chooseView()
  graph.addExpr('60x')
  expect(look()).toEqual([0, 1000, false])
})

test('an example takes a free name', () => {
  const { graph } = graphWith(['f(x) = 5x'])
  const example = ['f(x) = x^3 - 3x', "f'(x)"]
  // The name is replaced in both lines, so the derivative follows the renamed function and not the
  // 5x that holds f: 3 · 2² − 3 = 9.
  const lines = graph.withFreeNames(example)
  expect(lines).toEqual(['g(x) = x^3 - 3x', "g'(x)"])
  const [, derivative] = lines.map((line) => graph.addExpr(line).rt)
  expect(functionOf(derivative)!(2)).toBe(9)
  graph.remove(...graph.rts)
  expect(graph.withFreeNames(example)).toEqual(example)
})

test('formulas that were pasted together are a line each', () => {
  const { graph } = graphWith([
    'f(x) = x^2; g(x) = f(x) + 1; −x+1',
    '1.234x; 2,5x',
    'x^2; 0 <= x <= 2',
    'x = t; y = t^2',
  ])
  // Four strings become seven lines. A restriction stays with its function, and x and y in terms
  // of t join into one curve. The comma in `2,5x` marks decimals, so the point in `1.234x` groups
  // thousands.
  expect(graph.rts.map(({ model }) => model.src)).toEqual([
    'f(x) = x^2',
    'g(x) = f(x) + 1',
    '−x+1',
    '1234x',
    '2,5x',
    'x^2; 0 <= x <= 2',
    '(t, t^2)',
  ])
  expect(graph.addExpr('x + 5; foo(x)').error).toContain('«foo»')
  expect(graph.addExpr('1; 2; 3').rt).toBeUndefined()
})

test('a line that loses its name does not become the y1 that another one is called', () => {
  const { graph, last } = graphWith(['f(x) = x^2', 'y1 = 3 - x', 'y1(x)/2'])
  graph.edit(graph.rts[0]!, 'x^2')
  // The second line was called y1 by its own text, so the unnamed x^2 has to take another label;
  // y1(0)/2 stays 3/2.
  expect(graph.labelOf(graph.rts[1]!)).toBe('y1')
  expect(functionOf(last)!(0)).toBe(1.5)
  const other = graphWith(['x^2', 'y1(x) + 1', 'y1 = 3 - x'])
  other.graph.edit(other.graph.rts[0]!, '2x^2')
  expect(functionOf(other.graph.rts[1])!(1)).toBe(3)
})

test('y1 = 3 - x is y1 beside a line that was only numbered so, unless that is in use', () => {
  const labels = (...lines: string[]) => {
    const { graph, last } = graphWith([...lines, 'y1 = 3 - x', 'y1(x)/2'])
    // Returns the labels of the lines before the last, then the last line's value at 0, which
    // tells which y1 it found: 1.5 comes from 3 − x and 0 from x^2.
    return [...graph.rts.slice(0, -1).map((rt) => graph.labelOf(rt)), functionOf(last)!(0)]
  }
  expect(labels('x^2')).toEqual(['y3', 'y1', 1.5])
  // Here `2y1(x)` already refers to x^2, so the label stays there and the typed `y1 = 3 - x` is
  // listed as y3.
  expect(labels('x^2', '2y1(x)')).toEqual(['y1', 'y2', 'y3', 0])
  expect(labels('x^2', 'area(y₁, 0, 1)')).toEqual(['y1', 'A1', 'y2', 0])
  const { graph } = graphWith(['y₁(x) = 5x', 'x^2', 'y3 = x', 'area(y₁, y₂)'])
  expect(graph.rts.map((rt) => graph.labelOf(rt))).toEqual(['y1', 'y2', 'y3', 'A1'])
})

test('of two lines with one name, each is found by the label that is shown', () => {
  const { graph } = graphWith(['x', '2x', 'y1(1) + y2(1)'])
  for (const at of [0, 1]) graph.edit(graph.rts[at]!, `y2 = ${at + 3}x`)
  expect(graph.rts.map((rt) => graph.labelOf(rt))).toEqual(['y1', 'y2', 'y3'])
  expect(functionOf(graph.rts[2])!(0)).toBe(7)
})

test('a deleted function is missing, and no slider takes its name', () => {
  const { graph } = graphWith(['p(x) = x^2 - 1', 'area(p, 0, 1)', 'p(x + 1) + a(x + 1)'])
  const [definition, ...users] = graph.rts
  graph.remove(definition!)
  expect(graph.rts.map(({ error }) => error?.includes('«p»'))).toEqual([true, true])
  // `a(x + 1)` is a product with a slider, but `p(x + 1)` remains a call to the function that has
  // gone.
  expect(Object.keys(graph.state.sliders)).toEqual(['a'])
  graph.addExpr('p(x) = x')
  expect(graph.rts.map(({ error }) => error)).toEqual([undefined, undefined, undefined])
  graph.remove(...graph.rts)
  // With no line left that remembers p as a function, the same text is accepted.
  expect([users.length, graph.addExpr('p(x + 1)').error]).toEqual([2, undefined])
})

test('what can be kept of a damaged record is', () => {
  const objects = [
    { src: 7 },
    { src: 'a x', color: 7, style: { width: 99, dash: 'dotted' } },
    { src: 'r = 1', id: 'y1' },
  ]
  const { graph } = graphWith([], { saved: { v: 1, objects, sliders: { a: { value: 2 } } } })
  // The entry whose `src` is no text is dropped. The next one has no id and gets y2, since y1
  // belongs to the entry after it; its unusable colour and width are discarded and its dash is
  // kept.
  expect(graph.state.objects).toMatchObject([{ id: 'y2', color: '--plot-1', visible: true }, { id: 'y1' }])
  expect(graph.state.objects[0]!.style).toEqual({ dash: 'dotted' })
  // A stored value without a range is completed with the default limits and step.
  expect(graph.state.sliders.a).toEqual({ value: 2, min: -5, max: 5, step: 0.1 })
})

test('on a logarithmic axis the cursor moves and reads by the scale at its place', () => {
  const session = graphWith(['1/x^2'])
  session.graph.setSettings({ logX: true, logY: true })
  session.tracer.place(session.last, 100)
  expect(statusOf(session)).toMatchObject({ x: '100', y: '0.0001' })
  session.tracer.move(1)
  // One step from 100 leads to 105.
  expect(session.tracer.current?.u).toBe(105)
})

// Bounds that are equal, not a number, or 0 on the logarithmic axis are refused, naming the field.
// Close ones such as 1000.0012 and 1000.0018 are accepted. The window holds exponents on that
// axis: 1 and 1000 become 0 and 3.
test.each([
  [{ xmin: 3, xmax: 3 }, { field: 'xmax' }],
  [{ ymin: 0 }, { field: 'ymin' }],
  [{ xmax: Number.NaN }, { field: 'xmax' }],
  [{ xmin: 1000.0012, xmax: 1000.0018 }, { window: { ymin: 0, ymax: 3 } }],
])('the ranges %o on a logarithmic y axis', (bounds, result) => {
  expect(
    validateRanges({ xmin: 0, xmax: 1, ymin: 1, ymax: 1000, ...bounds }, { logX: false, logY: true }),
  ).toMatchObject(result)
})

// A line given by point and direction is rewritten as an equation: (1, 2) + t(3, 4) has slope 4/3.
// With direction (0, 1) the slope would divide by 0, so it becomes `x = 1`. Limits on t keep the
// parametric form, as the segment would otherwise grow into a whole line.
test.each([
  ['sin(x', 'sin(x)'],
  ['A(1,5; 2)', 'A = (1,5; 2)'],
  ['(x, y) = (1, 2) + t(3, 4)', 'y = 2 + (4)(x - (1))/(3)'],
  ['r: (x,y) = (1,2) + λ(0,1)', 'x = 1'],
  ['r: 2x + y = 3', '2x + y = 3'],
  ['x = 1 + t, y = 2 - t', 'y = 2 + (-1)(x - (1))/(1)'],
  ['x = 1 + λ; y = -λ', 'y = 0 + (-1)(x - (1))/(1)'],
  ['x = a; y = λt', '(a, lambda*t)'],
  ['x(t) = 2t, y(t) = t^2, 0 <= t <= 1', '(2*t; t^2), 0 <= t <= 1'],
  ['(x, y) = (a, 2) + t(3, 4), 0 <= t <= 1', '(a+t*3, 2+t*4), 0 <= t <= 1'],
  ['(cos t, sin t), 0 <= t <= 1', '(cos t, sin t), 0 <= t <= 1'],
  ['v = (3, 4)', 'v = (3, 4)'],
  ['r = 1 + cos φ, φ ∈ [0, π]', 'r = 1 + cos θ, 0 <= θ <= π'],
  ['r = cos(t + φ)', 'r = cos(t + φ)'],
  ['x^(1,5)', 'x^(1,5)'],
  ['log(2^0,5)', undefined],
])('«%s» is listed as %s', (typed, listed) => {
  // An ambiguous decimal comma adds no line, hence the optional access.
  expect(graphWith([typed]).last?.model.src).toBe(listed)
})

test('a line that is edited into one with two readings says so, and the others stay', () => {
  const { graph } = graphWith(['x^2', 'f(x) = x'])
  // Unlike a newly typed line, an edited one stays in the list and carries the error.
  graph.edit(graph.rts[0]!, 'g = log(2,5)')
  expect(graph.rts.map(({ error }) => error)).toEqual([expect.stringContaining('¿2.5, o 2 y 5?'), undefined])
})

test('TikZ keeps within what TeX can count, and says what it leaves out', () => {
  const session = graphWith([
    'e^x',
    'f_1(x) = x^3',
    '(1e9, 0)',
    'v = (400, 200)',
    'sin(300x)',
    'vectorfield(y, x)',
  ])
  const text = buildTikz(sceneOf(session, []), session.graph.vp)
  const pairs = [...text.matchAll(/[(:](-?[\d.e+-]+),(-?[\d.e+-]+)\)/g)]
  // Guards the next check, which would pass without meaning if the pattern had found no pairs.
  expect(pairs.length).toBeGreaterThan(500)
  expect(pairs.filter(([, x, y]) => Math.abs(+x!) > 30 || Math.abs(+y!) > 22.5)).toEqual([])
  expect(Math.max(...text.split('\n').map((line) => line.length))).toBeLessThan(400)
  expect(text).toContain('\\addlegendentry{$f\\_1$}')
  // The arrow to (400, 200) is shortened along its own direction to fit the limit of 30: the
  // factor 0.075 turns 200 into 15.
  expect(text).toContain('(axis cs:0,0) -- (axis cs:30,15)')
  expect(text).toMatch(/Sin exportar.*: F1$/)
})

test('a line that needs many frames is finished, although each frame asks for it coarse and fine', () => {
  const { graph, last } = graphWith(['x^2 + y^2 < 9'], { width: 200, height: 200 })
  graph.vp.pan(10, 0)
  // `map` runs both passes before `every` looks at them, so the fine pass also gets its turn in
  // frames where the coarse one is unfinished.
  const frame = () => [true, false].map((fast) => last.advance(graph.vp, graph.axes, fast, 0)).every(Boolean)
  expect(Array.from({ length: 5000 }, frame).at(-1)).toBe(true)
})

test('a tap on a marked root gives that point, and the other marks stay', () => {
  const session = graphWith(['x^2 - 3'])
  const { analysis, graph, tracer } = session
  analysis.run('root')
  // The tap is 6 and 7 pixels off, about 9.2 in all, which is within the 18 that count as meeting
  // a mark.
  tap(session, { x: graph.vp.toScreenX(-Math.sqrt(3)) + 6, y: graph.vp.toScreenY(0) - 7 })
  expect(tracer.current?.u).toBeCloseTo(-Math.sqrt(3), 12)
  expect(analysis.result?.marks).toHaveLength(2)
  expect(statusOf(session)).toMatchObject({ y: '0' })
})

test('who taps a bound and then presses Enter is still asked for the other one', () => {
  const session = graphWith(['x^2'])
  const { analysis, graph } = session
  const at = (x: number) => ({ x: graph.vp.toScreenX(x), y: graph.vp.toScreenY(x * x) })
  analysis.run('area')
  tap(session, at(0))
  // The tap has already stored 0 as the first bound. Enter at the same place is taken as handled,
  // but must not close an integral from 0 to 0.
  expect(analysis.confirm()).toBe(true)
  expect(analysis.result?.message).toContain('Límite superior')
  tap(session, at(2))
  // The exact value is 8/3; only the first digits are compared because the bounds come from screen
  // positions.
  expect(analysis.result?.message).toContain('= 2.66')
})

test.each([['x^2*e^(-x)'], ['sin x', '1/x'], ['x^2', '(3, 4)']])(
  '%s %s: fitting twice changes nothing',
  (...lines) => {
    vi.stubGlobal('matchMedia', () => ({ matches: true }))
    vi.stubGlobal('cancelAnimationFrame', () => {})
    const { graph, view } = graphWith(lines)
    view.zoomPreset('fit')
    const { xmin, xmax, ymax } = graph.vp
    view.zoomPreset('fit')
    // The ranges are read straight after the call, so the fit has to be complete by then and not
    // run on as an animation.
    expect([graph.vp.xmin, graph.vp.xmax]).toEqual([expect.closeTo(xmin), expect.closeTo(xmax)])
    expect(graph.vp.ymax).toBeCloseTo(ymax)
  },
)

// The heights follow from x up to 10: 1.38·10⁻²³ · 10 and 9·10⁹ · 10². The third line is constant
// at 1, which has no height of its own, so a range around it is expected.
test.each<[string[], ymin: number, ymax: number]>([
  [['1,38*10^-23*x', '2,76*10^-23'], -1.38e-22, 1.38e-22],
  [['9*10^9*x^2', '0'], 0, 9e11],
  [['sin(x)^2+cos(x)^2'], 0, 2],
])('%s are fitted to what differs in height', (lines, low, high) => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  vi.stubGlobal('cancelAnimationFrame', () => {})
  const { graph, view } = graphWith(lines)
  view.zoomPreset('fit')
  const { ymin, ymax } = graph.vp
  // The view must hold the whole span and be less than twice as high, so the curves are not
  // squashed flat.
  expect(ymin <= low && ymax >= high && ymax - ymin < 2 * (high - low)).toBe(true)
})

test.each<[string, seen: [number, number], most: number]>([
  ['ln(x+1)', [0.2, 1], 10],
  ['ln(x-1)', [0, 0.2], 10],
  ['ln(3x+1)', [1.2, 2], 10],
  ['ln(2-x)', [0, 1], 10],
  ['ln(x)^2', [0, 1], 20],
  ['ln(x)/x', [0.2, Math.exp(-1)], 10],
  ['1/(x-1)', [-0.4, 0.4], 20],
  ['e^x/x', [-0.4, Math.E], 35],
  ['tan(x)', [-1, 1], 20],
  ['x^2*e^(-x)', [0, 4 / Math.E ** 2], 4],
  ['x^3-3x', [-2, 2], 45],
  ['e^(-x^2)', [0.1, 1], 1.5],
])('%s is seen whenever it is fitted', (line, [from, to], most) => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  vi.stubGlobal('cancelAnimationFrame', () => {})
  // Each string is a series of buttons: `=` fits, `+` zooms in by 1.5 and `-` zooms out by the
  // same. Since each series ends in a fit, the result must hold whatever view came before.
  for (const buttons of ['=', '==+=', '+=', '++=', '+=+=', '-=', '---=', '-=-=', '=-=+=', '+=-=']) {
    const { graph, view } = graphWith([line])
    for (const button of buttons)
      if (button === '=') view.zoomPreset('fit')
      else view.zoomBy(button === '+' ? 1.5 : 1 / 1.5)
    const { ymin, ymax } = graph.vp
    // The three conditions are compared together, so a failure shows which one broke, next to the
    // buttons and the range.
    expect([ymin <= from, ymax >= to, ymax - ymin <= most], `${buttons} ${ymin} ${ymax}`).toEqual([
      true,
      true,
      true,
    ])
  }
})

test.each<[string, isMoved: boolean, point: [number, number]]>([
  ['0.5x', false, [0, 0]],
  ['x^2 + 100', true, [0, 100]],
  ['sqrt(x - 50)', true, [50, 0]],
  ['(x-60)^2 + (y-60)^2 = 400', true, [60, 80]],
  ['(0, 500)', true, [0, 500]],
])('%s from another app is seen', (line, isMoved, [x, y]) => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  vi.stubGlobal('cancelAnimationFrame', () => {})
  const { graph, view, last } = graphWith([line])
  // On a busy device nothing of the view that it opens in has been worked out, and that takes a while.
  graph.vp.pan(40, 0)
  const advance = graph.advanceGeometry.bind(graph)
  let turns = 0
  // Two calls of three do no work and report unfinished, so `reveal` has to keep asking.
  graph.advanceGeometry = (fast) => ++turns % 3 === 0 && advance(fast)
  const before = graph.vp.toJSON()
  view.reveal([last])
  // The default argument is evaluated at each call, so the second check reads the view as it is
  // then.
  const isSeen = ({ xmin, xmax, ymin, ymax } = graph.vp) => x >= xmin && x <= xmax && y >= ymin && y <= ymax
  expect(isSeen()).toBe(true)
  expect(JSON.stringify(before) !== JSON.stringify(graph.vp)).toBe(isMoved)
  // What was looked at before lies elsewhere.
  view.showPart([900, 901, -3001, -3000])
  view.reveal([last])
  expect(isSeen()).toBe(true)
})
