/*
 * Feeds typed lines to evaluateUnits and checks what a reader would see: the number with its
 * chosen unit, the Spanish message of a refusal, or the notes beside a result. Most cases are rows
 * of a line and its expected text, so the display unit and the rounding are tested along with the
 * arithmetic. Temperatures have two tables of their own, one where degrees cancel as a difference
 * and one where they count in kelvin.
 */
import { expect, test } from 'vitest'
import { makeQuantity } from './quantity.ts'
import { evaluateUnits } from './units-engine.ts'

/**
 * Brings the three kinds of result down to one string, so a row that fails shows the message of
 * the engine instead of a missing property.
 */
const answer = (line: string, options = {}) => {
  const result = evaluateUnits(line, options)
  return result.kind === 'value'
    ? result.display.text
    : result.kind === 'error'
      ? result.error
      : result.check.message
}

// These texts must match to the character, with the sign − and raised digits as the display writes
// them. Several rows fix a reading as well as a value: 12/h * 7 h 30 min takes the time as one
// measure, 12 × 7.5 = 90, and 2 * 20 °C goes through kelvin, 2 × 293.15 = 586.3.
test.each([
  ['60 km/h → m/s', '16.66666667 m/s'],
  ['72 km/h → m/s', '20 m/s'],
  ['9.8 m/s^2 * 70 kg', '686 N'],
  ['5 kN·m → J', '5000 J'],
  ['1/2 * 1200 kg * (25 m/s)^2 → kJ', '375 kJ'],
  ['3 kWh → MJ', '10.8 MJ'],
  ['h*c/(500 nm) → eV', '2.479683969 eV'],
  ['m_e*c^2 → MeV', '0.5109989507 MeV'],
  ['k_B*300 K → meV', '25.85199979 meV'],
  ['2 mol*R*300 K/(10 L) → kPa', '498.8677571 kPa'],
  ['5.97e24 kg*G/(6371 km)^2', '9.816684755 m/s²'],
  ['5 m en ft', '16.40419948 ft'],
  ['36 km/h a m/s', '10 m/s'],
  ['60 mi/h in km/h', '96.56064 km/h'],
  ['2 in^2 in cm^2', '12.9032 cm²'],
  ['5 lbf in to N m', '0.5649241451 N·m'],
  ['5 m2 a cm2', '50000 cm²'],
  ['2 a en d', '730.5 d'],
  ['330 mL*6 a L', '1.98 L'],
  ['(3 m + 5 m)/2 a cm', '400 cm'],
  ['15/h * 8 h', '120'],
  ['12/h * 7 h 30 min', '90'],
  ['100/h * 1 d', '2400'],
  ['5 J → base', '5 kg·m²/s²'],
  ['3600 kPa → si', '3600000 Pa'],
  ['0.000012 F → auto', '12 µF'],

  ['100 °C → °F', '212 °F'],
  ['-20 °C → °F', '−4 °F'],
  ['300 K → °C', '26.85 °C'],
  ['30 °C - 10 °C', '20 Δ°C'],
  ['50 °F - 10 °F', '40 Δ°F'],
  ['20 °C + 5 Δ°C', '25 °C'],
  ['30 °C - 10 K', '20 °C'],
  ['0 + 20 °C', '20 °C'],
  ['(15+5) °C', '20 °C'],
  ['2 * 20 °C', '586.3 K'],
  ['abs(-20 °C)', '20 °C'],

  ['3 m/s * 3 m/s', '9 m²/s²'],
  ['72 km/h * 2 h', '144 km'],
  ['9.8 m/s^2 * (2 s)^2', '39.2 m'],
  ['5 N·m / (2 m)', '2.5 N'],
  ['20 cm^2 * 5 cm', '100 cm³'],
  ['12 J / (3 K)', '4 J/K'],
  ['2 kg*4180 J/(kg·K)', '8360 J/K'],
  ['R*300 K', '2494.338785 J/mol'],
  ['890 kJ/(2 mol)', '445 kJ/mol'],
  ['6006 J/mol/(273 K)', '22 J/(mol·K)'],
  ['1/(1/(10 Ω) + 1/(20 Ω) + 1/(20 Ω))', '5 Ω'],
  ['2*pi*sqrt(2 m / (9.8 m/s^2))', '2.83845379 s'],
  ['1/(50 Hz)', '0.02 s'],
  ['ln(2)/(0.05 h^-1)', '13.86294361 h'],
  ['3.01107038e24/N_A', '5 mol'],
  ['1/(5 km/h)', '0.2 1/(km/h)'],
  ['6/(3 1/(kg·K))', '2 kg·K'],
  ['(3 m^2)^2', '9 (m²)²'],
  ['2 kg*(m/s)^2', '2 kg·(m/s)²'],
  ['cbrt(8 m)^3 + 1 m', '9 m'],
  ['cbrt(-8 m^3)', '−2 m'],
  ['hypot(3 km, 4 km)', '5 km'],
  ['2^3 m', '8 m'],
  ['5 s^-1', '5 s⁻¹'],
  ['min(2 m, 150 cm)', '150 cm'],
  ['0 + 5 m', '5 m'],

  ['sin(30 °)', '0.5'],
  ['10 N * 5 m * cos(90 °)', '0 J'],
  ['10 rad/s → Hz', '1.591549431 Hz'],
  ['100*pi rad/s → Hz', '50 Hz'],
  ['2*pi*50 Hz → rad/s', '314.1592654 rad/s'],
  ['20 m/s / (0.5 m) → rad/s', '40 rad/s'],
  ['2*pi*60 Hz*10 mH', '3.769911184 Ω'],
  ['314.1592653589793 rad/s / (2*pi)', '50 Hz'],

  ['2×10³ h → s', '7200000 s'],
  ['7200 1/h → Hz', '2 Hz'],
  ['1/2*10^3 m', '500 m'],
])('%s is %s', (line, expected) => {
  expect(answer(line)).toBe(expected)
})

test.each([
  ['5 m + 2 s', 'No se puede sumar 5 m con 2 s: son magnitudes de distinta clase.'],
  ['0 m + 5 s', 'No se puede sumar 0 m con 5 s: son magnitudes de distinta clase.'],
  ['5 m → kg', 'No se puede convertir 5 m a «kg» [masa]: son magnitudes incompatibles.'],
  ['6 a m', 'No se puede convertir 6 a «m» [longitud]: son magnitudes incompatibles.'],
  ['50 °F + 10 °F', /escribe la diferencia: 50 °F \+ 10 Δ°F\.$/],
  ['300 K - 20 °C', /^No tiene sentido restar una temperatura absoluta \(20 °C\)/],
  ['20 °C → Δ°C', /^20 °C es una temperatura absoluta/],
  ['5 Δ°C → °F', /^5 Δ°C es una diferencia de temperatura/],
  ['2^(3 m)', 'El exponente no puede tener unidades (3 m).'],
  ['(5 m)^0.3', /^Una magnitud con unidades solo se eleva a exponentes enteros/],
  ['(-8 m^3)^(1/3)', 'La potencia no es un número real.'],
  ['ln(5 kg)', 'El argumento de ln(…) debe ser adimensional (o un ángulo) y llegó 5 kg.'],
  ['max(2 m, 3 s)', 'max(…) necesita magnitudes de la misma clase: 2 m y 3 s.'],
  ['5 m/(0 s)', 'No se puede dividir entre cero.'],
  ['5 foo', 'No conozco «foo»: no es una unidad, ni una constante, ni una variable declarada.'],
  ['5 # 3', 'Carácter inesperado «#» en la posición 3.'],
  ['(5 m', 'Falta cerrar un paréntesis.'],
  ['5 m )', 'Sobra «)» al final de la expresión.'],
  ['5 m^x', 'Falta el exponente de «m».'],
  ['→ m', 'Falta la expresión antes de la flecha.'],
  ['('.repeat(5000), /demasiados niveles/],
])('%s is refused', (line, message) => {
  const text = answer(line)
  // With toMatch a plain string need only occur somewhere in the message, while a pattern can pin
  // its start or end. The 5000 brackets must come back as a message too, since an exception out of
  // evaluateUnits would fail the row.
  expect(text).toMatch(message)
})

test('variables hide units, except in a number with its unit', () => {
  const vars = { h: makeQuantity(2, 'm'), x: makeQuantity(3, 'kg') }
  expect([answer('h', { vars }), answer('3 h', { vars }), answer('x*9.8 m/s^2', { vars })]).toEqual([
    '2 m',
    '6 m',
    '29.4 N',
  ])
})

// The first row is 4.18 × 100 × 20 = 8360 J; with 293.15 K in place of the 20 degrees it would be
// about 122537 J. The third column is the unit that the note must name.
test.each([
  ['4.18 J/(g·°C)*100 g*20 °C', '8360 J', 'J/(g·°C)'],
  ['20 °C*2 kg*4180 J/(kg·K)', '167200 J', 'J/(kg·K)'],
  ['8360 J/(4.18 J/(g·°C)*20 °C) → g', '100 g', 'J/(g·°C)'],
  ['0.000012 1/°C*10 m*35 °C', '0.0042 m', '1/°C'],
  ['0.000012/°C*10 m*35 °C', '0.0042 m', '1/°C'],
  ['80 J/°C*(15+5) °C', '1600 J', 'J/°C'],
  ['3 W/(m²·°C)*2 m²*-15 °C', '−90 W', 'W/(m²·°C)'],
  ['1 BTU/(lb·°F)*2 lb*50 °F → BTU', '100 BTU', 'BTU/(lb·°F)'],
  ['20 °C/(0.5 K/W)', '40 W', 'K/W'],
])('%s is %s: the unit %s cancels a difference', (line, text, per) => {
  // The cast only informs the type checker. If a line ends in an error there is no display, and
  // reading its text fails the test.
  const { display, notes } = evaluateUnits(line) as Extract<
    ReturnType<typeof evaluateUnits>,
    { kind: 'value' }
  >
  // The list holds exactly one note, so a second one, such as the warning about kelvin in
  // products, would fail the row.
  expect([display.text, notes]).toEqual([text, [expect.stringContaining(`${per} son una diferencia`)]])
})

test.each([
  ['1 mol*R*27 °C → J', 8.31446 * 300.15],
  ['1 mol*8.314 J/(mol·K)*27 °C → J', 8.314 * 300.15],
  ['0.082 atm*L/(mol·K)*1 mol*27 °C/(1 L) → atm', 0.082 * 300.15],
  ['101325 Pa/(287 J/(kg·K)*20 °C) → kg/m^3', 101325 / 287 / 293.15],
  ['-100 J/K*25 °C → J', -29815],
  ['2 L*60 °C/(27 °C) → L', (2 * 333.15) / 300.15],
  ['0.002898 m·K/(5000 °C) → nm', 2898000 / 5273.15],
  ['b_Wien_f*27 °C → Hz', 58789257576.468 * 300.15],
])('%s counts its temperatures in kelvin', (line, value) => {
  const result = evaluateUnits(line)
  // Dividing by the expected value makes the tolerance relative, about 5 parts in a million, which
  // suits results from about 1.2 to over 10¹³. A line without a value passes on false, which is
  // not close to 1.
  expect(result.kind === 'value' && result.display.value / value).toBeCloseTo(1, 5)
})

test('what a result says besides', () => {
  // 5 kWh is 5 × 3600000 J, told once in the plain unit and once with a prefix. Properties that
  // are not listed are not compared.
  expect(evaluateUnits('5 kWh')).toMatchObject({
    simplified: { text: '18000000 J' },
    natural: { text: '18 MJ' },
    dimension: 'longitud² · masa · tiempo⁻²',
    formula: 'L²·M·T⁻²',
    siBase: 'kg·m²/s²',
  })
  // An array inside toMatchObject is compared whole, so this must be the only note.
  expect(evaluateUnits('1 Hz → rad/s')).toMatchObject({
    notes: ['ω = 2π·f: 1 rev = 2π rad equivale a un ciclo.'],
  })
})
