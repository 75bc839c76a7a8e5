// The number that every app makes of a typed angle is the one that the switch of the status bar promises there.
import { expect, test } from 'vitest'
import { compileText } from './apps/algorithms/language/compiler.ts'
import { emptyScope } from './apps/algorithms/language/scope.ts'
import { compileCalcFunction } from './apps/calculus/tools/reading.ts'
import { readLine } from './apps/complex/mathematics/line.ts'
import { createReader as createFinanceReader } from './apps/finance/parts/reader.ts'
import { parsePieces } from './apps/fourier/harmonics/pieces.ts'
import { readMeasure } from './apps/geometry/measures.ts'
import { readCurves } from './apps/geometry/screen/integrals.ts'
import { compileFormula } from './apps/graph2d/language/formula.ts'
import { normalizeGraphText } from './apps/graph2d/language/line.ts'
import { compilePiece } from './apps/graph3d/piece.ts'
import { loadMatrixOperand } from './apps/matrices/library/operand.ts'
import { readIn } from './apps/multivar/analysis/reading.ts'
import { createReader as createNumericalReader } from './apps/numerical/reader.ts'
import { readerOf as odeReaderOf } from './apps/ode/parts/reading.ts'
import { evaluateWorkbook } from './apps/sheet/book/evaluate.ts'
import { findProcedure } from './apps/stats/inference/procedures/catalog.ts'
import { completeValues } from './apps/stats/inference/procedures/fields.ts'
import { readFunction as readTaylorFunction } from './apps/taylor/approximation/model.ts'
import { readSide } from './apps/trig/identities/check.ts'
import { evaluateLine } from './apps/units/line.ts'
import { modelSchema, readField } from './apps/vector/fields/model.ts'
import { evaluateScalarText } from './apps/vectors/language/command.ts'
import { parseConicEquation } from './domain/geometry/conic-equation.ts'
import type { AngleUnit } from './engines/engine.ts'
import { setAngleInUse } from './engines/numeric/angle-in-use.ts'
import NumericEngine from './engines/numeric/engine.ts'
import { readNumber } from './engines/typed/numbers.ts'
import { nxCompile } from './kit/frames/numeric/numeric-readers.ts'
import type { AppContext, AppPlugin } from './shell/apps/contract.ts'
import { ownAnglesIn } from './shell/apps/own-angles.ts'

const plugins = import.meta.glob<AppPlugin>('./apps/*/plugin.ts', { import: 'default', eager: true })
const RADIANS = { rad: 1, deg: Math.PI / 180, grad: Math.PI / 200 }

/** What the readers of forms ask of the page. */
const context = { engines: { get: async () => new NumericEngine() } } as unknown as AppContext

const READERS: [place: string, value: (text: string, unit: AngleUnit) => unknown][] = [
  ['calculator', async (text, angle) => (await new NumericEngine().evaluate(text, { angle })) as unknown],
  [
    'algorithms',
    (text, angle) => compileText(text, { names: { vars: [], functions: [] }, angle })(emptyScope()),
  ],
  ['complex calc', (text, angle) => (readLine(text, new Map(), angle) as { value: { re: number } }).value.re],
  [
    'vectors',
    (text, angle) => evaluateScalarText(text, { dim: 3, angle, get: () => undefined }).number.toNumber(),
  ],
  [
    'units',
    (text, angle) => Number(evaluateLine(text, { ans: null, sig: 15, notation: 'auto' }, angle)[1]?.value),
  ],
  ['trig idn', (text, angle) => readSide(text, angle)!.fn(0, 0)],
  ['trig app', (text) => readNumber(text)],
  [
    'conics gen',
    (text) => (parseConicEquation(`x^2 + y^2 = 3 + ${text}`) as unknown as { q: { F: number } }).q.F * -1 - 3,
  ],
  ['geometry area', (text) => readMeasure('a', text)],
  ['geometry ana', (text) => readNumber(text)],
  ['geometry rev', (text) => readCurves({ f: text, g: '' }, 'x').F.fn(0)],
  [
    'stats inf',
    async (text) => {
      const { fields, run } = findProcedure('gum-prop')
      const result = await run(completeValues(fields, { expr: text }), {} as never)
      return (result as { y: number }).y
    },
  ],
  ['optim nonlinear', async (text) => (await nxCompile(context, text, ['x']))(0)],
  ['physics pend', (text) => readNumber(text)],
  ['graph2d', (text) => compileFormula(normalizeGraphText(text))({})()],
  ['graph3d', (text) => compilePiece(text, ['x']).bind({})(0)],
  ['matrices', (text) => loadMatrixOperand({ A: { cells: [[text]] } }, 'A').mat?.a[0]?.[0]?.toNumber()],
  ['sheet', (text) => evaluateWorkbook([{ name: 'H', cells: { A1: `=${text}` } }])[0]!.get('A1')?.value],
  ['calculus', (text) => compileCalcFunction(text).fn(0)],
  ['taylor', (text) => readTaylorFunction(text).f(0)],
  ['fourier', (text) => parsePieces([{ expr: text, a: '0', b: '1' }])[0]!.formula.fn(0)],
  [
    'numerical',
    async (text) => {
      const form = { read: (_: string, reader: (text: string) => unknown) => reader(text) }
      return (await (await createNumericalReader(context, form as never)).formula('f' as never)).fn(0)
    },
  ],
  ['ode', (text) => odeReaderOf({ f: text }).formula('f', ['x']).fn(0)],
  ['multivar', (text) => readIn(text, ['x', 'y']).fn(0, 0)],
  ['vector', (text) => readField(text, modelSchema.defaults()).fn(0, 0, 0)],
  [
    'finance',
    async (text) => Number(await createFinanceReader(context, { t: text }, {}).number('t', 'el tiempo')),
  ],
]

test.each(READERS)('%s computes in the unit that the switch shows', async (place, value) => {
  const [id, tab] = place.split(' ')
  for (const setting of ['rad', 'deg', 'grad'] as const) {
    const unit = ownAnglesIn(plugins[`./apps/${id}/plugin.ts`]!.angles, tab)?.unit ?? setting
    setAngleInUse(unit)
    const found = (await value('sin(33)', unit)) as number | { numeric: string }
    expect(Number(typeof found === 'object' ? found.numeric : found), setting).toBeCloseTo(
      Math.sin(33 * RADIANS[unit]),
      9,
    )
  }
})
