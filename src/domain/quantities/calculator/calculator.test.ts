/*
 * Holds the calculator to its readings of typed lines with units, mostly as tables of input and
 * expected output. A line goes through up to four steps: LaTeX becomes plain text, divisors get
 * their parentheses, the line is classified, and it is evaluated with its variables bound. The
 * classifier hands the variables it found and its readings of the letters on to the binding and
 * the evaluation, so those calls come in that order. Results come back as text, as a last answer
 * and as LaTeX, and later tests feed the last two in again.
 */
import { expect, test } from 'vitest'
import { PHYSICAL_CONSTANTS } from '../constants.ts'
import { numberQuantity } from '../quantity.ts'
import { UNIT_FAMILIES } from '../units/families.ts'
import { classifyUnitsLine } from './classify-line.ts'
import { withWholeDivisors } from './divisors.ts'
import { unitsBesideVariables } from './units-latex.ts'
import { bindUnitVariables, evaluateUnitsLine } from './units-line.ts'
import { latexToUnitsText } from './units-text.ts'

// The text has to match to the space and the parenthesis, since these carry the reading: h below
// km is an hour and stays bare, while x over h becomes (x)/(h). Each row is read with x and y as
// variables.
test.each([
  ['72\\frac{km}{h}\\to\\frac{m}{s}', '72 km/h → m/s'],
  ['72\\frac{km}{h}\\to si', '72 km/h → si'],
  ['\\frac{72\\operatorname{km}}{h}', '72 km/h'], // over an hour, and not over Planck's constant
  ['3\\,h\\,20\\,min', '3 h 20 min'], // a sum
  ['1h45min+2\\,h\\,30min', '1 h 45 min+2 h 30 min'],
  ['1:30\\,h+3min20s+2m3s', '1 h 30 min+3 min 20 s+2 m3 s'],
  ['24\\,\\frac{h}{7}', '24 h/(7)'], // hours
  ['\\frac{x}{h}\\cdot3m', '(x)/(h)*3 m'],
  ['k_BT', 'k_B T'],
  ['2m_s+P_a', '2 m_s+P_a'],
  ['m1:=5', 'm1:=5'],
  ['\\lambda_{0}\\cdot2', 'lambda_0*2'],
  ['P_1\\cdot2m', 'P_1*2 m'], // a pressure, and no permutation
  ['2\\hbar c', '2 hbar c'],
  ['20^{\\circ}C\\to\\degree F', '20 °C → °F'],
  ['4.7\\mu F+10k\\Omega', '4.7 μF+10 kΩ'],
  ['2\\cdot10^{3}h', '2*10^3 h'],
  ['3\\cdot10^{8}\\frac{m}{s}', '3*10^8 m/s'],
  ['\\frac{3\\cdot10^{-19}J}{h}', '(3*10^(-19) J)/(h)'], // a photon's frequency
  ['3\\frac{72km}{h}', '3*72 km/h'],
  ['5\\frac{km}{h^{-1}}', '5 km/h^(-1)'],
  ['2\\cdot10^{3}{}^{\\circ}/s', '2*10^3 °/s'],
  ['(10^{3}+5)^{\\circ}', '(10^3+5)°'],
  ['\\frac{hc}{500nm}', '(h c)/(500 nm)'],
  ['xy\\cdot5m', 'x y*5 m'],
  // As the field writes 2 rad a °, 3 rad/s a °/s, 3 1/°C and 10^-6 °C.
  ['2\\,rad\\,a^{\\circ}', '2 rad a °'],
  ['1,5\\,L:6\\,a\\,mL', '1.5 L/6 a mL'],
  ['1,2\\,kg\\,x\\,\\frac{3,5€}{kg}', '1.2 kg*(3.5)/(kg)'],
  ['\\frac{20€}{h}', '(20)/(hora)'],
  ['3\\,\\frac{rad}{s}\\,a\\,\\frac{\\degree}{s}', '3 rad/s a °/s'],
  ['3\\,\\frac{1}{\\degree C}', '3 1/°C'],
  ['10^{-6}\\,\\degree C', '10^(-6) °C'],
])('%s reads as %s', (latex, text) => {
  expect(latexToUnitsText(latex, { vars: ['x', 'y'] })).toBe(text)
})

test('whether 6 a s are years is asked, unless a has a value', () => {
  // A string given to toThrow need only be part of the message.
  expect(() => latexToUnitsText('6\\,a\\,s')).toThrow('¿Son 6 años?')
  expect(latexToUnitsText('6\\,a\\,s', { vars: ['a'] })).toBe('6 a s')
})

// The third entry of a row names further variables beside x and ans. With kg among them, 5 kg is
// no longer a line with units.
test.each([
  ['5 m', true],
  ['5 km/h', true],
  ['5 min', true],
  ['1/min → Hz', true],
  ['3 h', true],
  ['c', true],
  ['2 c', true],
  ['k_B*300 K', true],
  ['5 m → ft', true],
  ['5 m → si', true],
  ['180° → rad', true],
  ['30°/s', true],
  ['ans*2', true],
  ['180°', false],
  ['180° → m', false],
  ['2 z', false],
  ['x m', false],
  ['c z', false],
  ['x*h/2', false],
  ['ans*c', true],
  ['h*f', true, ['f']],
  ['m*g*h', false, ['m', 'g']],
  ['5 kg', false, ['kg']],
  ['e', false],
  ['sin(pi)', false],
  ['5 → m', false],
  ['2 t → kg', true],
  ['5 m2', true],
  ['x + m2', false],
  ['2 z → kg', false],
  ['5 m → z', false],
  ['a := 5', false],
  ['a = 5', false],
  ['x <= 3', false],
  ['C(x, 2)', false],
])('"%s" is a line with units: %s', (line, expected, more = []) => {
  // With unitAns the last answer counts as a quantity, so ans*2 has units though no unit is typed.
  expect(classifyUnitsLine(line, { vars: ['x', 'ans', ...more], unitAns: true }).units).toBe(expected)
})

// A measure behind the slash is divided by as a whole if a quantity stands before it: 100 m/9,58 s
// gets parentheses, 3/4 h doesn't. The divisor takes in a mixed time such as 2 h 30, but in 3 h 20
// W the 20 belongs to the watts. In 3 x no unit follows the number, and nothing changes.
test.each([
  ['100 m/9,58 s', '100 m/(9,58 s)'],
  ['18 g/18 g/mol', '18 g/(18 g/mol)'],
  ['40 €/1,60 €/L', '40 €/(1,60 €/L)'],
  ['120 km/1 h 30 min → km/h', '120 km/(1 h 30 min) → km/h'],
  ['100 km/2 h 30', '100 km/(2 h 30)'],
  ['6 kWh/3 h 20 W', '6 kWh/(3 h) 20 W'],
  ['5 N/0,2 m²+3 Pa', '5 N/(0,2 m²)+3 Pa'],
  ['(100 m + 50 m)/10 s', '(100 m + 50 m)/(10 s)'],
  ['√(1 m/9,8 m/s^2)', '√(1 m/(9,8 m/s^2))'],
  ['2 m/3 x', '2 m/3 x'],
  ['F/2 l', 'F/2 l'],
  ['5 J/kg/2 s', '5 J/kg/(2 s)'],
  ['100 km/5 l', '100 km/(5 l)'],
  ['3/4 h', '3/4 h'],
  ['(2+3)/4 m', '(2+3)/4 m'],
])('%s is %s', (typed, meant) => {
  expect(withWholeDivisors(typed)).toBe(meant)
})

test('the last answer may be divided by a quantity', () => {
  // The flag says whether ans holds a quantity; the text alone can't tell.
  expect([true, false].map((isQuantity) => withWholeDivisors('ans/2 s', isQuantity))).toEqual([
    'ans/(2 s)',
    'ans/2 s',
  ])
})

test('the calculator writes the number its own way', () => {
  // A line that fails gives its error as text, so a failed comparison shows the reason.
  const shown = (line: string, notation: 'fix' | 'sci' | 'auto', digits: number) => {
    const result = evaluateUnitsLine(line, { notation, digits })
    return result.ok ? result.text : result.error
  }
  // In fix the digits are decimals: 3.456 km are 3456 m, and two decimals add .00.
  expect(shown('3.456 km → m', 'fix', 2)).toBe('3456.00 m')
  expect(shown('123.456 m', 'fix', 0)).toBe('123 m')
  // In sci the digits count all significant figures, so 3 leaves two decimals.
  expect(shown('123.456 m', 'sci', 3)).toBe('1.23×10² m')
})

test('a word converts as an arrow does', () => {
  for (const word of ['en', 'a', '→'])
    expect(evaluateUnitsLine(`90 km/h ${word} m/s`)).toMatchObject({ text: '25 m/s' })
  expect(evaluateUnitsLine('5 m a s', { vars: { a: numberQuantity(2) } })).toMatchObject({ ok: false })
})

test('angles without a unit follow the calculator', () => {
  const inDegrees = (line: string) => evaluateUnitsLine(line, { angle: 'deg' })
  expect(inDegrees('10 N*sin(30)')).toMatchObject({ text: '5 N' })
  // A typed ° must not be converted a second time: both lines take the sine of 30 degrees, 0.5.
  expect(inDegrees('10 N*sin(30°)')).toMatchObject({ text: '5 N' })
  expect(inDegrees('atan(3 m/(3 m))')).toMatchObject({ text: '45°' })
})

test('the last answer keeps its unit', () => {
  const result = evaluateUnitsLine('2 h^-1 → 1/h')
  // The callback gives 3 for x, while ans comes from the text of the last answer, 2 1/h. The
  // product is 6 1/h, which is 0.1 1/min.
  const { vars } = bindUnitVariables(['ans', 'x'], () => 3, result.ok ? result.unitAns : null)
  expect(evaluateUnitsLine('ans*x → 1/min', { vars })).toMatchObject({ text: '0.1 1/min' })
  // A last answer that can't be read as a quantity falls back to the plain number of the callback.
  expect(bindUnitVariables(['ans'], () => 4, 'no unit').vars.ans?.si).toBe(4)
  expect(bindUnitVariables(['x'], () => null).error).toMatch('La variable «x» no es un número real')
})

test.each([
  ['k_B*T', 'La variable «T» no está definida. Si es la unidad, escribe 1 T.'],
  ['m*9.8 m/s^2', 'La variable «m» no está definida. Si es la unidad, escribe 1 m.'],
  ['F = 5 N', 'Esto parece una ecuación: compruébala en la app Unidades.'],
])('%s is refused', (line, error) => {
  expect(evaluateUnitsLine(line)).toEqual({ ok: false, error })
})

test('every result goes back into a formula field and comes out the same', () => {
  // Failing units are collected, not asserted one by one, so a single run names them all.
  const wrong = UNIT_FAMILIES.flatMap(({ units }) => units).filter((unit) => {
    const first = evaluateUnitsLine(`1.5e-7 ${unit}`)
    const text = first.ok ? latexToUnitsText(first.reuse) : ''
    const again = evaluateUnitsLine(text)
    const isUnits = unit === '°' || classifyUnitsLine(text).units // degrees are the numeric engine's, too
    return !first.ok || !again.ok || again.text !== first.text || !isUnits
  })
  expect(wrong).toEqual([])
})

test('every constant is known by its name', () => {
  // The tolerance is relative: an absolute one would let any value pass for a constant far smaller
  // than it.
  const wrong = PHYSICAL_CONSTANTS.filter(({ id, value }) => {
    const result = evaluateUnitsLine(id)
    return !result.ok || Math.abs(result.value / value - 1) > 1e-14
  })
  expect(wrong).toEqual([])
})

// Null stands for a line that isn't classified as one with units, a pattern for an error. A letter
// with a value may be either: in 2 kg*g, g is 9.8 and gives 19.6 kg, while in 10 N*m → J the
// target makes m a metre. In 20 m/s*2 t, t is 4, hence 160 m/s.
test.each([
  ['100 m → km', '0.1 km'],
  ['3 m', null],
  ['5 m+20 cm', '5.2 m'],
  ['2 m/s', '2 m/s'],
  ['2 kg*g', '19.6 kg'],
  ['3 km+200 m', '3.2 km'],
  ['(2+3) m → cm', '500 cm'],
  ['2 mg', '2 mg'],
  ['2^2 m → km', '0.004 km'],
  ['2^2 m+20 km', '20004 m'],
  ['3 (m/s) → km/h', '10.8 km/h'],
  ['2 m*x', null],
  ['10 N*m → J', '10 J'],
  ['5 kg*m/s^2 → N', '5 N'],
  ['2 kg*m', '10 kg'],
  ['3 N*m/A', '3 N·m/A'],
  ['500 g → kg', '0.5 kg'],
  ['2 t → kg', '2000 kg'],
  ['20 m/s*2 t', '160 m/s'],
  ['90 km/h → m/s', '25 m/s'],
  ['2 m*g → F', null],
  ['m → F', null],
  ['100 m → s', /incompatibles/],
  ['100 m → kg', /incompatibles/],
  ['2 m*g → kg', /incompatibles/],
  ['2 m*c^2', '8.98755178737×10¹⁷ (m/s)²'],
  ['2 m s', '2 m·s'],
  ['2 t/mg', null],
  ['3 g/km^3', '3 g/km³'],
])('with m = 5, A = 3, g = 9.8, t = 4, k = 200 and a function h, %s is %s', (line, expected) => {
  const values: Record<string, number> = { m: 5, A: 3, g: 9.8, t: 4, k: 200 }
  const found = classifyUnitsLine(line, { vars: Object.keys(values), functions: ['h'] })
  const { vars } = bindUnitVariables(found.usedVars, (name) => values[name] ?? null)
  // Without the readings, the evaluation wouldn't know which letters the classifier took for
  // units. Twelve digits are needed for the row with c^2.
  const result = evaluateUnitsLine(line, { vars, readings: found.readings, digits: 12 })
  const said = !found.units ? null : result.ok ? result.text : result.error
  if (expected instanceof RegExp) expect(said).toMatch(expected)
  else expect(said).toBe(expected)
})

// Only lines that also work out with units are reported: 2 m+3 g isn't, as metres and grams don't
// add up, nor is 2 m > 3, where one side has no unit.
test.each([
  ['70 g+30 g', 'g'],
  ['3 m*4 m*sin(30°)', 'm'],
  ['3 m', ''],
  ['2 m+1', ''],
  ['2 m+3 g', ''],
  ['3 x+4 x', ''],
  ['70 g+0.1 kg', ''],
  ['2 m > 3 m', 'm'],
  ['2 l+3 l', 'l'],
  ['2 t+3 t', ''],
  ['2 m > 3', ''],
  ['[2 m, 3 m]', 'm'],
  ['mean(2 m, 3 m)', 'm'],
  ['round(2 m, 1)', ''],
  ['10 m/s', 'm,s'],
  ['√(2 h/g)', ''],
  ['2 l/l+3', ''],
])('%s says that these could as well be units: %s', (line, hidden) => {
  expect(classifyUnitsLine(line, { vars: [...'mglstxh'] }).hiddenUnits.join()).toBe(hidden)
})

test.each([
  ['3 kg*2 m^2', '6 kg·m²'],
  ['5 m+20 cm', '5.2 m'],
  ['10 m/(2 s)', '5 m/s'],
  ['2 h 30 min', '2.5 h'],
])('%s is a result that keeps its unit where its letters have values', (line, shown) => {
  // This first evaluation has no variables, so its letters are units. The result is then rewritten
  // for a field where k, g, m, s and h have values.
  const first = evaluateUnitsLine(line)
  const own = [...'kgmsh']
  const again = latexToUnitsText(first.ok ? unitsBesideVariables(first.reuse, own) : '', { vars: own })
  const { units, usedVars, readings } = classifyUnitsLine(again, { vars: own })
  // Any letter wrongly taken for a variable would be worth 5 and change the result shown.
  const { vars } = bindUnitVariables(usedVars, () => 5)
  expect([units, evaluateUnitsLine(again, { vars, readings })]).toMatchObject([true, { text: shown }])
})

test('a variable worth a number', () => {
  // One result in three forms: the text to show, the last answer that can be bound to ans, and
  // LaTeX for a formula field.
  expect(evaluateUnitsLine('x*5 m', { vars: { x: numberQuantity(2) } })).toMatchObject({
    text: '10 m',
    unitAns: '10 m',
    reuse: '10\\,m',
  })
})
