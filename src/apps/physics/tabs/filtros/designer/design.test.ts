/*
 * Checks whole designs end to end: `design` completes a partial state and runs designFilter on it,
 * and the tests compare what comes back with itself or with fixed numbers. The broad tests ask
 * that H, the product of the sections and the circuit's response agree. The others pin levels,
 * markers, step metrics, component values, digital coefficients, refusals and warnings. Most
 * figures are compared after `rounded` has cut them to a few significant digits, so a change in
 * the digits beyond those passes unnoticed.
 */
import { expect, test } from 'vitest'
import { complex } from '../../../../../engines/complex/number.ts'
import { runAtOnce } from '../../../../../engines/slices.ts'
import { record } from '../../../../../kit/frames/schema.ts'
import { realizedLevels, realizedResponse } from '../circuits/realisation.ts'
import { FILTER_FIELDS, type FiltersTabState } from '../settings.ts'
import { synthesisSteps } from '../steps/synthesis.ts'
import { APPROXIMATION_IDS } from './approximations.ts'
import { designFilter, templateBands } from './design.ts'
import { designFir, designIirBilinear, iirCoefficients, isStableDenominator } from './digital.ts'
import { evaluate } from './polynomials.ts'
import { readSignalSpec, simulateSignalWindow } from './test-signal.ts'
import { frequencyGrid, levelAt, logSpace, responseAt, TURN, unwrappedPhase } from './transfer.ts'
import { FILTER_TYPE_IDS } from './transformations.ts'

/**
 * A test names only the fields that matter to it; `restore` makes of them the full state that
 * designFilter takes.
 */
const design = (changes: Partial<FiltersTabState>) => designFilter(record(FILTER_FIELDS).restore(changes))
/**
 * Digits are significant ones, not decimals: −0.0059531 becomes −0.005953. A null in the list
 * throws here, and so fails the test that did not expect it.
 */
const rounded = (values: readonly (number | null)[], digits = 4) =>
  values.map((value) => Number(value!.toPrecision(digits)))

const BUILDS = [{ top: 'sk' }, { top: 'mfb' }, { top: 'khn' }, { top: 'tt' }, { tec: 'pasivo' }] as const

test.each(FILTER_TYPE_IDS)('%s: the sections, the stages and the ladder are all H', (tipo) => {
  for (const aprox of APPROXIMATION_IDS) {
    for (let n = 1; n <= 8; n++) {
      // The position picks the bandwidth: sk, khn and the passive build get 300, mfb and tt get
      // 9k.
      for (const [at, build] of BUILDS.entries()) {
        // Wide bands have real poles.
        const { f, sec, real, med } = design({ tipo, aprox, n, B: at % 2 ? '9k' : '300', ...build })
        const name = JSON.stringify([aprox, n, build])
        // These three have no ladder here, and the passive build must then come back with tipo
        // 'error' instead of throwing.
        const hasLadder = tipo !== 'allpass' && aprox !== 'cheby2' && aprox !== 'ellip'
        expect(real.tipo, name).toBe('top' in build ? 'activo' : hasLadder ? 'pasivo' : 'error')
        expect(med.tEst, name).not.toBeNull()
        // Far below, just around and far above the default centre of 1000 Hz. Not 1000 itself: a
        // notch has H = 0 there, and the relative error below would divide by it.
        for (const hertz of [170, 930, 1040, 6100]) {
          const [H, s] = [responseAt(f, hertz), complex(0, TURN * hertz)]
          // H(jω) rebuilt from the cascade: it starts at `sobrante`, the gain left over by the
          // sections, and takes in b/a of each one.
          const product = sec.secciones.reduce(
            (all, { b, a }) => all.mul(evaluate(b, s)).div(evaluate(a, s)),
            complex(sec.sobrante),
          )
          // Without a circuit only the product of the sections can be compared. The difference is
          // between complex numbers, so a wrong sign or phase fails too, not just a wrong level.
          for (const value of real.tipo === 'error'
            ? [product]
            : [product, realizedResponse(real, 'ideal', hertz)])
            expect(value.sub(H).abs() / H.abs(), name).toBeLessThan(1e-5)
        }
      }
    }
  }
})

test.each<[Partial<FiltersTabState>, number]>([
  [{ tipo: 'notch', f0: '50', Q: '30', n: 1 }, -200],
  [{ tipo: 'notch', f0: '50', Q: '300', n: 2 }, -200],
  [{ tipo: 'brf', f0: '50', ancho: 'B', B: '2', n: 3, tec: 'pasivo', R0: '50' }, -200],
  [{ tipo: 'lpf', aprox: 'ellip', n: 6 }, -200],
  [{ tipo: 'bpf', aprox: 'cheby1', f0: '455k', ancho: 'B', B: '10k', n: 4, tec: 'pasivo' }, 0],
  [{ tipo: 'bpf', f0: '455k', ancho: 'B', B: '10k', n: 3 }, 0],
])('with normal component values, %o keeps its notches and its peaks', (changes, deepest) => {
  const { f, real, mk } = design(changes)
  // Shows the circuit's own reason if there is none, and narrows the type for the calls below.
  if (real.tipo === 'error') throw new Error(real.error)
  const range = [mk.main.f / 10, mk.main.f * 10] as const
  const levels = realizedLevels(real, frequencyGrid([f], range)).map(([, level]) => level)
  // Sixty thousand points over the same two decades stand for the true curve, against which the
  // sparser chart grid is judged.
  const dense = logSpace(...range, 60_000).map(
    (hertz) => 20 * Math.log10(realizedResponse(real, 'real', hertz).abs()),
  )
  // The grid may miss the highest peak by at most 0.1 dB. `reduce` is used since a spread of 60
  // 000 values can exceed the arguments a call admits.
  expect(Math.max(...levels)).toBeGreaterThan(dense.reduce((a, b) => Math.max(a, b)) - 0.1)
  expect(Math.min(...levels)).toBeLessThan(deepest)
})

// The expected values of this file are those of scipy.signal.
test.each<[Partial<FiltersTabState>, number[]]>([
  [{ tipo: 'hpf', aprox: 'butter', n: 3 }, [-23.89, -4.596, -1.944, -0.005953]],
  [{ tipo: 'bpf', aprox: 'cheby1', n: 4 }, [-61.55, -0.03311, -1.577e-5, -70.04]],
  [{ tipo: 'lpf', aprox: 'cheby2', n: 5 }, [-0.02716, -25.66, -45.25, -40.07]],
  [{ tipo: 'brf', aprox: 'ellip', n: 7 }, [-0.7369, -40.68, -40.14, -0.5304]],
  [{ tipo: 'lpf', aprox: 'ellip', n: 8, rs: '180' }, [-0.9889, -0.7825, -19.47, -120.4]],
  [{ tipo: 'lpf', aprox: 'bessel', n: 8 }, [-0.4703, -2.425, -3.666, -33.38]],
])('levels of %o', (changes, levels) => {
  const { f } = design(changes)
  expect(rounded([400, 900, 1100, 3000].map((hertz) => levelAt(f, hertz)))).toEqual(levels)
})

test('an elliptic filter: its zeros, its stopband, and the stages that Sallen-Key cannot give', () => {
  const { f, e, sec, real, avisos } = design({ aprox: 'ellip', fc: '1 kHz', rp: '1dB' })
  // From rad/s to hertz, keeping one zero of each conjugate pair.
  expect(
    rounded(
      f.z.map(({ im }) => im / TURN).filter((hertz) => hertz > 0),
      5,
    ),
  ).toEqual([1609.6, 3525.3])
  expect(rounded(sec.secciones.map(({ Q }) => Q))).toEqual([0.8255, 4.746])
  // A low-pass rejects a single range, from the stopband edge up. Both zeros, at 1609.6 and 3525.3
  // Hz, fall within it.
  expect(templateBands(e).rechazo).toEqual([[expect.closeTo(1515.5, 1), Infinity]])
  // The topology drawn is not the Sallen-Key asked for. The gain 1.122 is 10^(1/20), the 1 dB of
  // rp as a ratio.
  expect(real).toMatchObject({ top: 'tt', opamps: 6, g: expect.closeTo(1.122, 3) })
  expect(avisos[0]!.texto).toBe(
    'Sallen-Key no realiza una sección elíptica con ceros en jω: se dibuja con el biquad Tow-Thomas, que las realiza todas.',
  )
})

test.each(['1u', '1k', '1000G'])('the step of a Butterworth at %s', (fc) => {
  const { med, e, mk } = design({ fc })
  const { t10, t90 } = med.subida!
  // Times multiplied by the cut-off have no scale, so the same four numbers must come out at 1e-6
  // Hz, 1 kHz and 1e12 Hz.
  expect(rounded([med.sobrepico, (t90 - t10) * e.f, med.tEst! * e.f, mk.f3[0]! / e.f])).toEqual([
    10.83, 0.3871, 1.571, 1,
  ])
})

test('what blocks direct current has no overshoot, and a narrow band is followed through its ringing', () => {
  expect(design({ tipo: 'hpf', aprox: 'ellip' }).med).toMatchObject({
    sobrepico: null,
    subida: null,
    tolerance: expect.closeTo(0.0178, 4),
  })
  // Its step is e^(−πBt)·sin(ω₀t)/Q.
  const { med } = design({ tipo: 'bpf', n: 1, B: '0,1' })
  // Here Q = 1000/0.1 = 10 000, hence the peak of 1e-4. The envelope falls to a fiftieth of it
  // after ln 50/(0.1π) ≈ 12.5 s, more than twelve thousand periods of ringing.
  expect(rounded([med.pico, med.tEst], 3)).toEqual(rounded([1e-4, Math.log(50) / (0.1 * Math.PI)], 3))
})

test('markers far from fc, and the phase of an odd all-pass', () => {
  // At fc this response is 60 dB down, and a first order falls by a factor of 1000 in three
  // decades: its −3 dB point is at 1 Hz, and the range searched must reach that far.
  expect(rounded(design({ aprox: 'cheby2', n: 1, rs: '60' }).mk.f3)).toEqual([1])
  // The band is 1000/1000 = 1 Hz wide. Six digits are needed, as four would not keep the half
  // hertz of 1000.5.
  expect(rounded(design({ tipo: 'notch', n: 2, Q: '1000' }).mk.f3, 6)).toEqual([999.5, 1000.5])
  const { f } = design({ tipo: 'allpass', n: 3 })
  // An odd order starts at H(0) = −1, which is 180°, and falls by 3 · 180° = 540° in all, half of
  // it by the centre.
  expect([0, 1000, 1e12].map((hertz) => Math.round(unwrappedPhase(f, hertz)))).toEqual([180, -90, -360])
})

test('component values', () => {
  const ladder = (changes: Partial<FiltersTabState>) => design({ tec: 'pasivo', ...changes }).real
  const close = (values: number[]) => values.map((value) => expect.closeTo(value, 4))
  expect(ladder({ aprox: 'bessel' })).toMatchObject({ red: { g: close([2.2404, 1.0815, 0.6725, 0.2334]) } })
  // With an even order the Chebyshev ladder needs unequal ends: for R0 = 1 the load is 0.376.
  expect(ladder({ aprox: 'cheby1', R0: '1' })).toMatchObject({ red: { RL: expect.closeTo(0.376, 3) } })
  expect(design({ n: 2, fc: '1,6k' }).real).toMatchObject({ etapas: [{ ideal: { C1: 22e-9, C2: 10e-9 } }] })
  expect(design({ tipo: 'bpf', n: 1, top: 'khn' }).real).toMatchObject({ g: expect.closeTo(-3, 9) })
})

test.each<[Partial<FiltersTabState>, string]>([
  [{ fc: '0' }, 'La frecuencia de corte fc debe ser positiva.'],
  [{ fc: 'x' }, 'Revisa la frecuencia de corte fc: no entiendo «x»'],
  [{ fc: '1e300' }, 'no se puede calcular'],
  [{ aprox: 'ellip', n: 8, rs: '1,1' }, 'demasiado estrecha'],
  [{ aprox: 'ellip', rs: '1' }, 'As debe ser mayor que el rizado Ap'],
  [{ tipo: 'notch', Q: '1e15' }, 'no sale un filtro estable'],
])('%o is refused', (changes, message) => {
  // `toThrow` looks for the text within the message, so the shorter entries are fragments.
  expect(() => design(changes)).toThrow(message)
})

test.each(APPROXIMATION_IDS)('%s: of two sections with one Q, the lower comes first', (aprox) => {
  for (const tipo of ['bpf', 'brf'] as const) {
    // Order 3 gives three sections: the skipped one comes from the real pole of the prototype and
    // has the lowest Q, the other two from its complex pair, with equal Q but for rounding.
    const [, lower, upper] = design({ tipo, aprox, n: 3 }).sec.secciones
    expect(lower!.w0).toBeLessThan(upper!.w0)
  }
})

test('a ladder with unequal ends is not said to lose 6 dB', () => {
  const gain = (n: number) => synthesisSteps(design({ aprox: 'cheby1', n, tec: 'pasivo' })).at(-1)!.why
  // 6.02 dB is the halving between equal ends. Order 3 has them, order 4 does not.
  expect([3, 4].map((n) => gain(n)!.includes('−6,02 dB'))).toEqual([true, false])
})

test('digital versions', () => {
  const iir = (changes: Partial<FiltersTabState>, fs: number) =>
    iirCoefficients(designIirBilinear(design(changes).e, fs))
  const { b, a } = iir({ n: 2 }, 8000)
  // The gain at zero frequency is 1: b is b₀·(1, 2, 1), and 4 · 0.0976311 equals 1 − 0.942809 +
  // 0.333333.
  expect(rounded([b[0]!, ...a], 6)).toEqual([0.0976311, 1, -0.942809, 0.333333])
  const sixth = iir({ n: 6 }, 48000).a
  // Poles crowded near z = 1 are very sensitive to the coefficients: six digits already spoil the
  // sixth order, and for the sixteen poles of the band-pass not even doubles suffice.
  expect(
    [sixth, rounded(sixth, 6), iir({ tipo: 'bpf', n: 8, B: '100' }, 48000).a].map(isStableDenominator),
  ).toEqual([true, false, false])
  // The taps are symmetric, so four of the seven, up to the central 1.15, tell them all.
  expect(rounded(designFir(design({ tipo: 'brf' }).e, 7, 'hamming', 8000).slice(0, 4))).toEqual([
    0.009376, 0.002398, -0.08669, 1.15,
  ])
  expect(() => designFir(design({ tipo: 'hpf' }).e, 50, 'hann', 8000)).toThrow('IMPAR')
})

test('a component that is too fast for the step does not pass for a slow one', () => {
  const comps = ['10', '1M'].map((f) => ({ forma: 'seno' as const, A: '1', f }))
  const spec = readSignalSpec({ comps, ruido: '', arranque: false, misma: true })
  const { u, y, unresolved } = runAtOnce(simulateSignalWindow(design({}).f, spec, 0.2, false))
  expect(unresolved).toMatchObject([{ number: 2 }])
  // The input reaches 2 because both sines count in its envelope; the output reaches 1 because the
  // 1 MHz one does not get through.
  expect(rounded([Math.max(...u.hi), Math.max(...y.hi)])).toEqual([2, 1])
})
