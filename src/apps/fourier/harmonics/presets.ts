import type { FourierPiece } from './pieces.ts'

/** Signals on [−L, L), with L where the half-period goes. `custom` is what a user's own function starts from. */
const PRESETS = {
  square: ['Onda cuadrada', ['-1', '-L', '0'], ['1', '0', 'L']],
  sawtooth: ['Diente de sierra', ['x', '-L', 'L']],
  triangle: ['Triangular |x|', ['-x', '-L', '0'], ['x', '0', 'L']],
  parabola: ['Parábola x²', ['x^2', '-L', 'L']],
  pulse: ['Pulso', ['0', '-L', '-L/4'], ['1', '-L/4', 'L/4'], ['0', 'L/4', 'L']],
  halfWave: ['Seno de media onda', ['0', '-L', '0'], ['sin(pi*x/L)', '0', 'L']],
  fullWave: ['Seno rectificado', ['-sin(pi*x/L)', '-L', '0'], ['sin(pi*x/L)', '0', 'L']],
  exponential: ['Exponencial', ['e^(x/L)', '-L', 'L']],
  custom: ['A trozos (propia)', ['0', '-L', '0'], ['x', '0', 'L']],
} as const

export type PresetId = keyof typeof PRESETS
export const PRESET_IDS = Object.keys(PRESETS) as PresetId[]
export const presetName = (id: PresetId) => PRESETS[id][0]
export const PRESET_OPTIONS = PRESET_IDS.map((id) => [id, presetName(id)] as const)

/** For the half-period as it was typed. */
export function presetPieces(id: PresetId, L: string): FourierPiece[] {
  const half = /^(pi|π|[\d.,]+)$/.test(L) ? L : `(${L})`
  const put = (text: string) => text.replace('L', () => half).replace('pi*x/pi', 'x')
  const [, ...pieces] = PRESETS[id]
  return pieces.map(([expr, a, b]) => ({ expr: put(expr), a: put(a), b: put(b) }))
}
