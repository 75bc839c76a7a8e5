/** Each window is a sum of cosines, c₀ − c₁ cos(2πk/N) + c₂ cos(4πk/N). */
export const WINDOWS = {
  rect: {
    name: 'Rectangular',
    cosines: [1, 0, 0],
    lobes: 'lóbulo principal estrecho, lóbulos laterales altos (−13 dB)',
  },
  hann: { name: 'Hann', cosines: [0.5, 0.5, 0], lobes: 'lóbulos laterales a −31 dB' },
  hamming: { name: 'Hamming', cosines: [0.54, 0.46, 0], lobes: 'primer lóbulo lateral a −43 dB' },
  blackman: {
    name: 'Blackman',
    cosines: [0.42, 0.5, 0.08],
    lobes: 'lóbulos laterales a −58 dB, lóbulo principal ancho',
  },
} as const

export type WindowId = keyof typeof WINDOWS
export const WINDOW_IDS = Object.keys(WINDOWS) as WindowId[]

/** The periodic form, which has weight even for N = 2. */
export function windowWeights(id: WindowId, N: number): Float64Array {
  const [c0, c1, c2] = WINDOWS[id].cosines
  return new Float64Array(N).map(
    (_, k) => c0 - c1 * Math.cos((2 * Math.PI * k) / N) + c2 * Math.cos((4 * Math.PI * k) / N),
  )
}
