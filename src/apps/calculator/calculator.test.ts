/*
 * Drives a Calculator without a page: a plain object stands for its input line, the numeric engine
 * is the real one, and the algebra engine is a fake whose requests wait in `jobs` until a test
 * ends them. Most tests type lines with `enter`, then compare the texts of the history, the
 * refusal or what is left in the line. `jobs`, `line` and `calculator` are shared and renewed
 * before each test, whereas the store and the engine manager live on through the file.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { CasRequest, CasResult } from '../../engines/engine.ts'
import NumericEngine from '../../engines/numeric/engine.ts'
import { EngineManager } from '../../shell/apps/engines.ts'
import { store } from '../../shell/records/store.ts'
import { Calculator } from './calculator.ts'
import { remarksOn } from './history/entry.ts'
import { type CalcMenu, createCalcMenuSet } from './menus/menu-set.ts'

/**
 * A request as the fake engine received it, merged with its options. Calling `end` is the only way
 * its promise settles.
 */
interface Job extends CasRequest {
  isCancelled?: true
  end(result: Partial<CasResult>): void
}

/**
 * In the order of submission, so jobs[0] is the first algebra request of the running test.
 */
let jobs: Job[]

/** The algebra engine, which answers when the test says so. */
class Algebra {
  async init() {}
  submit(request: CasRequest, options: object) {
    const promise = new Promise<CasResult>((resolve) => {
      // A test states only the fields that matter to it. What it passes is spread last and so
      // overrides the successful, empty defaults.
      const end = (result: Partial<CasResult>) =>
        resolve({ ok: true, latex: '', steps: [], warnings: [], ...result } as CasResult)
      jobs.push({ ...request, ...options, end })
    })
    // The id is the position in `jobs`, which is what `cancel` looks up. It must be read after the
    // push, which happens at once because a promise runs its executor synchronously.
    return { id: jobs.length - 1, promise }
  }
  cancel(id: number) {
    // The mark lets a test see the cancellation. Ending the job as well settles the promise, so
    // nobody is left waiting for it.
    jobs[id]!.isCancelled = true
    jobs[id]!.end({ ok: false, error: 'Cálculo cancelado.' })
  }
}

const engines = new EngineManager(
  { emit() {} },
  { numeric: async () => ({ default: NumericEngine }), cas: async () => ({ default: Algebra }) },
)

store.freeze()
let calculator: Calculator
let line: { value: string; position: number; getValue(): string }

/** The calculator as a page with this saved state opens it. */
function open(saved: object) {
  // The JSON round trip gives what a real reload would: plain data that shares no object with the
  // calculator that was open before.
  store.set('calculator', JSON.parse(JSON.stringify(saved)))
  line = { value: '', position: -1, getValue: () => line.value }
  calculator = new Calculator({ store, engines, line, insert() {}, onChange() {} })
}

// Angles are set to radians explicitly, so tests about degrees have to switch for themselves.
beforeEach(() => {
  jobs = []
  open({})
  calculator.setModes({ angle: 'rad' })
})

async function enter(...lines: string[]) {
  for (const latex of lines) {
    line.value = latex
    await calculator.enter()
    // The timer fires after the promise callbacks already queued, so finished results are in the
    // history by then. A request to the fake engine stays open, and the next line is entered all
    // the same.
    await arrived()
  }
}

/** Once the answers that are ready have arrived. */
const arrived = () => new Promise((done) => setTimeout(done))

/**
 * A row still being computed shows as '…', whatever its result holds so far.
 */
const answers = () => calculator.state.history.map(({ pending, result }) => (pending ? '…' : result.text))

const INTEGRAL = '\\int_0^1x^2\\,dx'

// The last string of a row is the expected answer, and those before it are entered in order. Many
// rows decide between a product of letters, one longer name and a unit: with m=2, a=3 and d=4,
// 2mad is 2·2·3·4 = 48, while after vx=20 the name vx wins over v·x and vx+1 gives 21.
test.each([
  ['2+3=', '5'],
  ['cuánto\\,es-3+5', '2'],
  ['l:=2', 'a:=3', 'b:=1', 'la-b', '5'],
  ['6', '\\mathrm{ans}+1', '7'],
  ['\\frac{1}{3}+0.5', '0.833333333333'],
  ['a:=5', 'a^2', '25'],
  ['f(x):=x^2', 'f:=3', 'f+1', '4'],
  ['7', 'f(x):=x^2', '\\mathrm{ans}', '7'],
  ['\\left\\{1,2\\right\\}', '[1, 2]'],
  ['C_{5,2}', '10'],
  ['3\\,km\\to m', '\\mathrm{ans}+1\\,m', '3001 m'],
  ['3\\,km\\to m', '2', '\\mathrm{ans}+1', '3'],
  ['1\\frac12\\,h\\to min', '90 min'],
  ['(2+3)\\,h+20\\,min\\to min', '320 min'],
  ['m:=5', 'c:=4186', '2\\,m>30\\,cm', 'true'],
  ['m:=2', 'a:=3', 'd:=4', '2mad', '48'],
  ['m:=2', 'a:=3', '100\\,m\\,a\\,km', '0.1 km'],
  ['3\\,km\\to m', '\\mathrm{ans}=3\\,km', 'true'],
  ['-5\\,{}^{\\circ}C<0', 'true'],
  ['(2\\,m>30\\,cm)', 'true'],
  ['(2\\,m)>(30\\,cm)', 'true'],
  ['20\\frac{m}{s}=72\\frac{km}{h}', 'true'],
  ['m:=5', '2m+3>5', 'true'],
  ['a:=2', 't:=4', 'v0:=3', 'v0t+\\frac12at^2', '28'], // no atmospheres
  ['R:=8', 'T:=3', '3RT', '72'],
  ['C:=2', 'V:=6', '\\frac12CV^2', '36'], // no horsepower
  ['a:=2', 't:=4', '3\\,at\\to Pa', '294199.5 Pa'],
  ['c:=2', 'V:=3', '2cV+1', '13'],
  ['C(10,3)', '120'], // no coulombs
  ['b:=5', 'h:=8', 'A=\\frac{bh}{2}', '20'],
  ['CF:=400', 'CV:=600', 'CT=CF+CV', '1000'],
  ['F:=9', 'R:=8', 'm:=2', 'a:=3', 'FR=ma', '6'],
  ['r:=0.1', 'M=1000(1+r)^2', '1210'],
  ['z=2+3i', 'z+1', '3+3i'],
  ['vx=20\\cdot 0.5', 'vx+1', '11'],
  ['\\varphi:=60^{\\circ}', 'P=12\\cos\\varphi', '6'],
  ['n:=5', '\\frac{\\varphi^n-(1-\\varphi)^n}{\\sqrt5}', '5'],
  ['f(x):=x-\\varphi', '2', 'ans+f(\\varphi)', '2'],
  ['M:=5', 'T:=2', 'G:=3', 'r=GMT^2', '60'], // no M_T
  ['\\Delta T2:=4', '\\Delta T2+1', '5'],
  ['a:=3', 'x:=2', 'ax=6', 'true'],
  ['P:=9', 'Q:=10', 'IT=PQ', '90'],
  ['v:=3', 'x:=2', 'vx=20', 'vx+1', '21'],
  ['K_b:=5', 'Ka:=2', 'Kb:=7', 'KaKb', '14'], // one name, in two spellings
  // what stands left of := is a name
  ['Di:=5', 'Px:=4', '2Di+Px', '14'],
  ['\\mu s:=0.3', 'N:=10', 'Fr=\\mu_{s}N', '3'],
  ['\\mu s:=0.3', '\\mu s\\cdot2', '0.6'], // no microseconds
  ['\\Delta H_{v}ap:=40700', '\\Delta H_{vap}+1', '40701'],
  ['f^{\\prime}:=20', '\\frac{1}{f^{\\prime}}', '1/20'],
  ['7\\to f^{\\prime}', 'f^{\\prime}+1', '8'],
  ['\\Delta E_{c}:=4', 'Pmáx:=7', 'm:=2', 'm\\Delta E_{c}+Pmáx', '15'],
  ['x1=4', 'x2=6', 'x2-x1', '2'],
  ['M:=(1+i)^2', '2i'],
  ['2P(5,2)', '40'],
  ['(\\left|2-7\\right|)\\,km', '5 km'],
  ['5\\frac{W}{m^2\\cdot^{\\circ}C}', '5 W/(m²·°C)'],
])('after %s, %s …', async (...lines) => {
  const answer = lines.pop()
  await enter(...lines)
  // The refusal is compared together with the answer, so that a failing row shows its reason at
  // once.
  expect([calculator.refusal?.message, answers().at(-1)]).toEqual([undefined, answer])
})

test('the algebra engine knows the values of a typed command, and takes them from its variable itself', async () => {
  await enter('a:=5', 't:=2', '\\operatorname{derivar}(a\\cdot t^2)')
  // Both values must travel with the command, t included, although t also occurs as a letter of
  // the formula being derived.
  expect(jobs[0]?.defs?.map(({ name, body }) => `${name}=${body}`)).toEqual(['a=5', 't=2'])
})

test('the n that the solutions of an equation bring is not the n that holds a value', async () => {
  await enter('n:=5', '\\operatorname{resolver}(\\cos(x)=1)')
  // `letters` names the n as one that the solution itself brings in. It therefore has to come back
  // as n_1 in the next request, beside the n that holds 5.
  jobs[0]!.end({ text: '{2*pi*n}', latex: '2\\pi n', letters: 'n' })
  await arrived()
  await enter('\\mathrm{ans}+1')
  expect(jobs[1]).toMatchObject({ op: 'evaluate', defs: [{ name: 'n' }, { name: 'ans', body: '2*pi*n_1' }] })
  jobs[1]!.end({ text: '2*pi*n_1 + 1' })
  await arrived()
  // This answer still contains a free letter, so it cannot be stored as a number, and the message
  // points to a function instead.
  await enter('a:=\\mathrm{ans}')
  expect(calculator.refusal?.message).toMatch(/f\(x\) := ans/)
})

test('after a derivative, the next line goes on from its formula', async () => {
  await enter('\\operatorname{diff}(x^3)')
  jobs[0]!.end({ text: '3*x**2', latex: '3x^2' })
  await arrived()
  await enter('\\mathrm{ans}+1')
  // The engine answers with ** for powers, but the definition of ans is sent on with ^.
  expect(jobs[1]).toMatchObject({ op: 'evaluate', expr: 'ans+1', defs: [{ name: 'ans', body: '3*x^2' }] })
  jobs[1]!.end({ text: '3*x**2 + 1', latex: '3x^2+1' })
  await arrived()
  // The 8 in between changes ans. That f(2) still gives 3·2²+1 = 13 shows that f took over the
  // formula and not a link to ans.
  await enter('f(x):=\\mathrm{ans}', '8', 'f(2)')
  expect(answers().slice(2)).toEqual(['f(x) = 3*x^2 + 1', '8', '13'])
})

// Each row holds the line, its remarks in radians and, if there are any, its remarks in degrees. A
// round number such as 30 is suspect in radians, and a multiple of π is suspect in degrees.
test.each([
  ['2\\sin\\left(30\\right)', ['Son 30 rad, no 30°']],
  ['\\cos^2\\left(-45\\right)', ['Son -45 rad, no -45°']],
  ['\\sin\\left(30^{\\circ}\\right)+\\tan\\left(1.5\\right)', []],
  ['\\sinh\\left(10\\right)', []],
  ['5\\angle90', ['Son 90 rad, no 90°']],
  ['5\\angle-30', ['Son -30 rad, no -30°']],
  ['5\\angle30^{\\circ}', []],
  ['5\\angle(\\frac{\\pi}{2})', [], ['Son π/2°, no π/2 rad']],
  ['34,5+21\\%', ['21% de 34.5 = 7.245'], ['21% de 34.5 = 7.245']],
  ['5\\%+3\\%', []],
  ['\\cos\\left(12\\pi\\right)', [], ['Son 12π°, no 12π rad']],
  ['\\sin\\left(\\frac{\\pi}{6}\\right)', [], ['Son π/6°, no π/6 rad']],
])('%s in radians: %o', async (written, warnings, inDegrees = []) => {
  await enter(written)
  // The row is switched between exact and decimal before its remarks are read, so they have to
  // survive that too.
  await calculator.toggleExactDecimal()
  expect(remarksOn(calculator.current!)).toEqual(warnings)
  calculator.setModes({ angle: 'deg' })
  await enter(written)
  expect(remarksOn(calculator.current!)).toEqual(inDegrees)
})

// Each row gives the line, the full message and the code of the refusal. Where the code is
// undefined, the refusal must carry none.
test.each([
  ['x^2-4x+3<0', 'Esto parece una inecuación. Para resolverla usa el CAS.', 'inequality'],
  [
    'x^2-4x+3=0',
    'Esto parece una ecuación. Para guardar usa  a := valor;  para resolverla usa el CAS.',
    'equation',
  ],
  ['x^2-4x+3', 'La variable «x» no está definida. Defínela con x := valor.', 'no-value'],
  ['C(m,2)+1', 'La variable «m» no está definida. Defínela con m := valor.', 'no-value'],
  [
    '7\\to km',
    '«km» es una unidad: escribe también la de lo que conviertes. Para guardar un número, km := …',
    undefined,
  ],
  ['x=20cm', 'Una variable guarda un número solo: escribe x := y el número, sin su unidad.', undefined],
  [
    'v=20\\,\\frac{m}{s}',
    'Una variable guarda un número solo: escribe v := y el número, sin su unidad.',
    undefined,
  ],
  [
    'A=\\frac{5h}{2}',
    'Una variable guarda un número solo: escribe A := y el número, sin su unidad. Si «h» no es la unidad, escribe 5·h.',
    undefined,
  ],
  ['y=2m+1', 'La variable «m» no está definida. Defínela con m := valor.', 'equation'],
  ['2m+3>5', 'Esto parece una inecuación. Para resolverla usa el CAS.', 'inequality'],
  ['k_B*T', 'La variable «T» no está definida. Si es la unidad, escribe 1 T.', 'no-value'],
  // What the name means is no reason.
  ['singular+1', 'La variable «singular» no está definida. Defínela con singular := valor.', 'no-definition'],
  [
    '2+\\operatorname{derivar}(x^2)',
    'Un comando ocupa toda la línea: para seguir operando con él, usa ans o la app CAS.',
    undefined,
  ],
  ['2+(3', 'Falta cerrar un paréntesis.', 'syntax'],
  ['8{,}3\\frac{J}{mol}\\cdot K\\cdot2\\,mol', '¿J/(mol·K) o (J/mol)·K? Escribe uno de los dos.', undefined],
])('why %s has no value', async (written, reason, code) => {
  await enter(written)
  expect([calculator.refusal?.message, calculator.refusal?.code]).toEqual([reason, code])
})

test.each(['P:=V\\cos\\varphi', '5e^{-\\frac{V}{\\tau}}'])(
  'beside a V with a value, %s lacks that of its letter',
  async (line) => {
    await enter('V:=3')
    await enter(line)
    expect(calculator.refusal?.code).toBe('no-value')
  },
)

// Each row gives the lines entered first, the equation and a part of the expected message. Usually
// that part is the letter without a value, which must be named even where it could pass for a
// unit, such as «h» or «m».
test.each([
  [['C:=1000', 't:=3'], 'I=Cit', '«i» es una letra'],
  [['v:=5', 't:=20'], 'e=vt', '«e»'],
  [['a:=5', 'b:=4'], 'b^2=a^2(1-e^2)', 'ecuación'],
  [['y:=7', 'm:=2', 'n:=3'], 'y=mx+n', '«x»'],
  [['A:=20', 'b:=5'], 'A=\\frac{bh}{2}', '«h»'],
  [['B:=9', 'b:=5'], 'A=\\frac{(B+b)h}{2}', '«h»'],
  [['m:=2'], 'E=mc^2', '«c»'],
  [['V:=3'], 'P=V\\cos\\varphi', '«φ»'],
  [['E:=9', 'v:=3'], 'E=\\frac12mv^2', '«m»'],
  [['t:=2'], 'x=\\frac12at^2', '«a»'],
  [['V:=3'], 'E=\\frac12CV^2', '«C»'],
  [['N:=20', 'g:=10'], 'N=2mg', '2·m·g'],
  // nobody measures in s³
  [[], 'K=4s^3', '«s»'],
  [['A:=20'], 'A=\\frac{5h}{2}', '«h»'],
  [['V:=2', 'r:=3'], 'V=\\frac13\\pi r^2h', '«h»'],
  [['M:=2', 'r:=3', 'k:=4'], 'M=\\frac{10rd}{k}', '«d»'],
  [['B:=2', 'I:=3', 'r:=4'], 'B=\\frac{\\mu_0I}{2\\pi r}', '«μ_0»'],
  [['η:=2', 'r:=3'], 'η=1-\\frac{1}{r^{γ-1}}', '«γ»'],
  [['m:=2', 'F:=3'], 'm=3FM', '«M»'],
  // no horsepower, and no C·V
  [['CT:=1000', 'CF:=400'], 'CT=CF+CV', '«CV»'],
  [['C:=1', 'V:=5', 'CT:=1000', 'CF:=400'], 'CT=CF+CV', '«CV»'],
  [['A:=3', 'B:=4', 'C:=6'], 'AB=CD', 'ecuación'],
  [[], '12=3l', 'ecuación'],
])('after %j, %s is there to be solved', async (given, equation, reason) => {
  await enter(...given, equation)
  expect(calculator.refusal).toMatchObject({ code: 'equation', message: expect.stringContaining(reason) })
  // The refused equation adds no row, so the history has just the lines that came before.
  expect(answers()).toHaveLength(given.length)
})

test('where c and m have values, 20 cm is still no product of them', async () => {
  await enter('c:=4186', 'm:=5', '[20\\,cm,3\\,m]')
  expect(calculator.refusal?.message).toBe('«cm» es la unidad, no c·m. Aquí solo van números.')
  // With the space, cm is plainly the unit and needs no remark. Written together, it is still the
  // unit, but the remark says so.
  await enter('20\\,cm')
  expect(remarksOn(calculator.current!)).toEqual([])
  await enter('20cm')
  expect(remarksOn(calculator.current!)).toEqual(['«cm» es la unidad, no c·m'])
  // Here c is the parameter of f, so the same letters are read as the product 20·c·m.
  await enter('f(c):=20cm')
  expect(answers().at(-1)).toBe('f(c) = 20*c*m')
})

test('a line without an answer comes back, unless the next one has been begun; an edit takes the reason away', async () => {
  await enter('8\\cdot')
  expect([line.value, calculator.refusal?.message]).toEqual(['8\\cdot', expect.stringMatching('falta algo')])
  calculator.edited()
  // The line still reads as it did when it was refused, so this call must not clear the reason.
  expect(calculator.refusal).not.toBeNull() // the editor tells late of what was typed before
  line.value += '2'
  calculator.edited()
  expect(calculator.refusal).toBeNull()

  line.value = '\\frac{1}{0}'
  // Not awaited on purpose: the 5 is typed while the answer is on its way, and the refused
  // fraction must not overwrite it.
  const answer = calculator.enter()
  line.value = '5'
  await answer
  expect([line.value, calculator.refusal?.code]).toEqual(['5', 'division-zero'])
})

test('a long integral fills its own row, and what is computed meanwhile stays the last answer', async () => {
  await enter('a:=7', INTEGRAL, '2+2')
  expect(answers()).toEqual(['7', '…', '4'])
  jobs[0]!.end({ text: '1/3', numeric: '0.333333333333' })
  await arrived()
  // The integral arrived last, but 4 was the last answer when it did. So ans+1 is 5 and not 4/3.
  await enter('\\mathrm{ans}+1')
  expect(answers()).toEqual(['7', '1/3', '4', '5'])
})

test('a deleted row gives its request up; a refused one goes back to the line', async () => {
  await enter('2', INTEGRAL)
  // Steps from the line up to the last row, which is the waiting integral.
  calculator.move(-1)
  calculator.remove([calculator.current!])
  await arrived()
  // The fake ends a cancelled job with an error, and that error must not surface as a refusal.
  expect([jobs[0]!.isCancelled, calculator.refusal, answers()]).toEqual([true, null, ['2']])
  expect(calculator.selection).toEqual({ index: 0, part: 'res' })

  await enter(INTEGRAL)
  jobs[1]!.end({ ok: false, error: 'No converge.' })
  await arrived()
  // Unlike a deletion, a failure takes the row out, gives its reason and puts the formula back in
  // the line.
  expect([calculator.refusal?.message, answers(), line.value]).toEqual(['No converge.', ['2'], INTEGRAL])
})

test('there is an answer to go on from while one can be seen, or is on its way', async () => {
  // Collects the flag at four moments: nothing entered, still computing, answered, and everything
  // removed.
  const found = [calculator.hasAnswer]
  line.value = '5'
  const answer = calculator.enter()
  found.push(calculator.hasAnswer)
  await answer
  found.push(calculator.hasAnswer)
  calculator.remove(calculator.state.history)
  expect([...found, calculator.hasAnswer]).toEqual([false, true, true, false])
})

test('an answer that is still computed is no ans', async () => {
  await enter('2', INTEGRAL, '\\mathrm{ans}+1')
  expect([answers(), line.value]).toEqual([['2', '…'], '\\mathrm{ans}+1'])
  expect(calculator.refusal?.message).toMatch('aún se está calculando')
})

test('a form learns why there is no answer, also later, unless something else has been begun', async () => {
  const form = vi.fn(() => true)
  // A failure known at once rejects the submit itself and does not reach the callback.
  await expect(calculator.submit({ kind: 'line', latex: '\\frac{1}{0}' }, form)).rejects.toThrow('entre cero')
  // With an empty line the late failure goes to the form and leaves no refusal. With a 7 already
  // typed, the calculator keeps it as its refusal. The form's list of calls therefore holds the
  // same single entry after both rounds.
  for (const begun of ['', '7']) {
    await calculator.submit({ kind: 'line', latex: INTEGRAL }, form)
    await arrived()
    line.value = begun
    jobs.at(-1)!.end({ ok: false, error: 'No converge.' })
    await arrived()
    expect(form.mock.calls).toEqual([['No converge.']])
    expect(calculator.refusal?.message).toBe(begun ? 'No converge.' : undefined)
  }
})

test('a result is shown again with the values and the angle unit that it was computed from', async () => {
  calculator.setModes({ angle: 'deg' })
  await enter('b:=2', 'b\\sin\\left(30\\right)+\\frac{1}{3}', 'b:=7')
  calculator.setModes({ angle: 'rad' })
  // Two steps up from the line pass b:=7 and reach the row with the sine.
  calculator.move(-1)
  calculator.move(-1)
  await calculator.toggleExactDecimal()
  // The row must be worked out again with b=2 and 30 in degrees: 2·0.5+1/3 = 1.333…, although b is
  // 7 and the unit radians by now.
  expect(answers()).toEqual(['2', '1.33333333333', '7'])
})

test('a saved line that defined x anew still does when it is shown in decimals', async () => {
  const result = { text: '11/2', latex: '', numeric: '5.5', approx: false, warnings: [] }
  const assign = { key: 'x', name: 'x', value: '11/2' }
  // `used` keeps the x from before the line ran: 17/2-3 = 11/2. Taking the present x of 11/2 would
  // give 2.5 on the switch to decimals.
  const line = { id: '1', latex: 'x=x-3', linear: 'x=x-3', mode: 'exact', angle: 'rad', used: { x: '17/2' } }
  open({ history: [{ ...line, result: { ...result, assign } }], vars: { x: '11/2' } })
  await calculator.toggleExactDecimal()
  expect(answers()).toEqual(['5.5'])
})

test('after a reload everything is there, and new lines change no old row', async () => {
  await enter('a:=5', 'f\\left(x\\right):=x^2+a', '\\frac{1}{3}', 'f\\left(2\\right)', INTEGRAL)
  const before = answers()
  open(store.get('calculator', {}))
  expect(answers()).toEqual(before) // nobody waits any more for the integral
  // The waiting integral is no answer, so ans is f(2) = 9, and f(3) = 9+5 = 14 brings the sum to
  // 23.
  await enter('f\\left(3\\right)+\\mathrm{ans}')
  expect(answers()).toEqual([...before, '23'])
})

test('two decimals are two decimals, in every kind of line', async () => {
  const { format, main } = createCalcMenuSet(calculator, { runAction() {}, operations: () => [] })
  // Follows the labels from menu to submenu and runs the item with the last label. A label that is
  // not there makes the test throw.
  const pick = ({ items }: CalcMenu, ...labels: string[]) =>
    labels
      .reduce((list, label) => list.find((item) => item.label === label)!.submenu?.() ?? list, items)
      .find(({ label }) => label === labels.at(-1))!.run!()
  pick(format(), 'FIX (decimales fijos)')
  pick(format(), 'Dígitos', '2 decimales')
  pick(main(), 'Resultado', 'Aproximado (decimal)')
  await enter('123.456', '3.456\\,km\\to m', INTEGRAL)
  jobs[0]!.end({ text: '1000/3', numeric: '333.333333333' })
  await arrived()
  // Three paths have to agree on the digits: a plain number, a quantity with its unit, and a
  // result of the algebra engine.
  expect(answers()).toEqual(['123.46', '3456.00 m', '333.33'])
  expect(calculator.state.history[0]!.result.approx).toBe(true)
  // The other notations keep their own digits.
  pick(format(), 'Normal')
  await enter('123.456')
  expect(answers().at(-1)).toBe('123.456')
  expect(calculator.state.history.at(-1)!.result.approx).toBe(false)
  pick(format(), 'FIX (decimales fijos)')
  // The two decimals chosen earlier must outlast the change to another notation and back.
  expect(calculator.state.modes.digits).toBe(2)
})
