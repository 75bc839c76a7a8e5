/*
 * Runs `analyseSignal` on signals whose Fourier series, jumps and energy are known exactly, and
 * compares the results with them. The `signal` helper turns a one-line text into pieces, so each
 * table row passes through the whole path: parsing, laying into one period, finding breaks,
 * quadrature and coefficients. Further tests check the refusals by their Spanish messages, then
 * the Gibbs overshoot, the phases and the share of energy held by a hundred harmonics.
 */
import { expect, test } from 'vitest'
import { amplitudePhase, gibbsOvershoot, harmonicEnergies } from './coefficients.ts'
import type { SeriesKind } from './pieces.ts'
import { PRESET_IDS, presetPieces } from './presets.ts'
import { analyseSignal } from './signal.ts'

const { PI, sin, sinh } = Math

/** Pieces are written "expr; a; b | expr; a; b". */
function signal(text: string, kind: SeriesKind = 'full', L = 'pi') {
  const pieces = text.split('|').map((piece) => {
    // Without ends a piece covers [−π, π). As `|` separates pieces, an expression has to write
    // absolute values as `abs(...)`.
    const [expr = '', a = '-pi', b = 'pi'] = piece.split(';')
    return { expr, a, b }
  })
  return analyseSignal({ pieces, L, kind })
}
const none = () => 0

// Text, kind, a₀, then aₙ and bₙ as functions of n. For x·sin(x) the general formula divides by 1
// − n², which is 0 at n = 1, so that coefficient is given apart as −1/2.
test.each<[string, SeriesKind, number, (n: number) => number, (n: number) => number]>([
  ['1; 0; pi | -1; -pi; 0', 'full', 0, none, (n) => ((n % 2) * 4) / (n * PI)],
  ['x^2; 0; 2pi', 'full', (8 * PI ** 2) / 3, (n) => 4 / n ** 2, (n) => (-4 * PI) / n],
  ['x*sin(x)', 'full', 2, (n) => (n === 1 ? -0.5 : (2 * (-1) ** n) / (1 - n * n)), none],
  ['sign(cos(x))', 'full', 0, (n) => (4 * sin((n * PI) / 2)) / (n * PI), none],
  ['1; -1; 1', 'full', 2 / PI, (n) => (2 * sin(n)) / (n * PI), none],
  ['max(0, 1-abs(x))', 'full', 1 / PI, (n) => (2 * (1 - Math.cos(n))) / (PI * n * n), none],
  ['ln(abs(2sin(x/2)))', 'full', 0, (n) => -1 / n, none],
  [
    'e^x',
    'full',
    (2 * sinh(PI)) / PI,
    (n) => (2 * sinh(PI) * (-1) ** n) / PI / (1 + n * n),
    (n) => (-2 * n * sinh(PI) * (-1) ** n) / PI / (1 + n * n),
  ],
  ['x', 'cos', PI, (n) => (-4 * (n % 2)) / (PI * n * n), none],
  ['1', 'sin', 0, none, (n) => ((n % 2) * 4) / (n * PI)],
])('the coefficients of %s (%s)', (text, kind, a0, an, bn) => {
  const { c } = signal(text, kind)
  expect(c.a0).toBeCloseTo(a0, 10)
  // Low n show parity and sign; 47 and 100 show that the quadrature still holds for the shortest
  // waves.
  for (const n of [1, 2, 3, 47, 100]) {
    expect(c.a[n]).toBeCloseTo(an(n), 10)
    expect(c.b[n]).toBeCloseTo(bn(n), 10)
  }
})

// Places go by height, the largest first, and equal jumps keep the order of the candidates. The
// sine series of 1 on [0, 1) is −1 before 0 and 1 after it, a jump of 2, so 0 comes ahead of 1 and
// −1, where the jump is 1.
test.each<[string, SeriesKind, number[], string]>([
  ['-1; -pi; 0 | 1; 0; pi', 'full', [-PI, 0, PI], 'smooth'],
  ['10^(-9)*sign(cos(x))', 'full', [-PI / 2, PI / 2], 'smooth'],
  ['x^2; 0; 2pi', 'full', [0], 'smooth'],
  ['10^9+x', 'full', [-PI, PI], 'smooth'],
  ['(e^x-1)/x; -pi; pi', 'full', [-PI, PI], 'smooth'],
  ['311*sin(x)', 'full', [], 'smooth'],
  ['sin(90x)+cos(90x)', 'full', [], 'smooth'],
  ['(1-cos(x))/x^2', 'full', [], 'smooth'],
  ['cbrt(x)', 'full', [-PI, PI], 'steep'],
  ['sqrt(abs(x))', 'full', [], 'steep'],
  ['ln(abs(x))', 'full', [], 'unbounded'],
  ['x', 'cos', [], 'smooth'],
  ['1; 0; 1', 'sin', [0, 1, -1], 'smooth'],
  ['0', 'full', [], 'smooth'],
])('the jumps of %s (%s)', (text, kind, places, regularity) => {
  const found = signal(text, kind)
  expect(found.jumps.map(({ x }) => x)).toEqual(places.map((x) => expect.closeTo(x, 10)))
  expect(found.regularity).toBe(regularity)
})

test('the fractional part jumps where its period ends', () => {
  // [0, 1) is laid into [−1/2, 1/2] as two stretches that meet at 0. The right limit has to be
  // exactly 0, as limits too small to tell from 0 are set to it.
  expect(signal('x-floor(x); 0; 1', 'full', '1/2').jumps).toEqual([
    { x: 0, left: expect.closeTo(1, 9), right: 0 },
  ])
})

// `toThrow` looks for the message as a part of the error's text, so a fragment is enough.
test.each([
  ['1/x^2', 'diverge'],
  ['1/x', 'diverge'],
  ['tan(x)', 'diverge'],
  ['1; 0; 1 | 2; 0,5; 2', 'Los tramos se solapan.'],
  ['1; 0; 1 | 2; 1; 1', 'Tramo 2: el extremo derecho'],
  ['sqrt(x); -2; -1', 'no da valores reales'],
  ['x; -pi; 2pi', 'más de un periodo'],
  ['x; x+1; 2', 'no es un número'],
])('%s is refused', (text, message) => {
  expect(() => signal(text)).toThrow(message)
})

test('the square wave overshoots by 8.95 %, and the phases of x² do not flip', () => {
  const square = analyseSignal({ pieces: presetPieces('square', 'pi'), L: 'pi', kind: 'full' })
  expect(gibbsOvershoot(square.c, square.f, square.jumps[0]!, 99)).toBeCloseTo(8.95, 2)
  const rising = signal('x/3; 0; 1,5 | 1; 1,5; 3', 'cos', '3')
  // The left side of this jump, from 0.5 to 1, slopes as x/3, so the ripple is measured against
  // what f itself reaches.
  expect(gibbsOvershoot(rising.c, rising.f, rising.jumps[0]!, 99)).toBeCloseTo(8.95, 1)
  // Each bₙ must be exactly 0 here: a tiny negative rounding error beside a negative aₙ would turn
  // the phase from π to −π.
  expect(new Set(amplitudePhase(signal('x^2').c, 100).phi)).toEqual(new Set([0, PI]))
  // |x|^(−1/2) has a finite integral, hence a series, but its square 1/|x| does not.
  expect(signal('abs(x)^(-1/2)').energy).toBe(Infinity)
})

test.each(PRESET_IDS)('a hundred harmonics hold nearly all the energy of %s, whatever L is', (id) => {
  // Half-periods from 10⁻⁶ to 10⁶ fail if a tolerance does not scale with L; `1+1` needs the
  // brackets that `presetPieces` puts round it.
  for (const L of ['pi', '1,5', '1+1', '10^(-6)', '10^6']) {
    const { c, energy } = analyseSignal({ pieces: presetPieces(id, L), L, kind: 'full' })
    const share = harmonicEnergies(c, 100).reduce((sum, part) => sum + part) / energy
    expect(share).toBeGreaterThan(0.99)
    // By Bessel's inequality a partial sum cannot hold more energy than the signal.
    expect(share).toBeLessThanOrEqual(1)
  }
})
