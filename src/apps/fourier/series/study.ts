import { readNumber } from '../../../engines/typed/numbers.ts'
import { MOST_HARMONICS } from '../harmonics/coefficients.ts'
import { PRESET_IDS, type PresetId, presetPieces } from '../harmonics/presets.ts'
import { analyseSignal, type Signal } from '../harmonics/signal.ts'
import type { FourierSeriesState } from '../state.ts'

const READY = PRESET_IDS.filter((id) => id !== 'custom')

export type Study = ReturnType<typeof createStudy>

/** The signal of the series tab, which follows what is chosen and written. */
export function createStudy(state: FourierSeriesState) {
  const study = {
    signal: null as Signal | null,
    /** Why the present input has no series: `signal` is then that of an older one. */
    problem: '',
    pieces: () =>
      state.preset === 'custom' && state.custom.length ? state.custom : presetPieces(state.preset, state.L),

    change(fields: Partial<FourierSeriesState>) {
      Object.assign(state, fields)
      study.problem = ''
      try {
        study.signal = analyseSignal({ pieces: study.pieces(), L: state.L, kind: state.kind })
      } catch (error) {
        study.problem = (error as Error).message
      }
    },
    /** False when the text is no length. */
    typeHalfPeriod(L: string, written: Partial<FourierSeriesState> = {}): boolean {
      const isLength = (readNumber(L) ?? 0) > 0
      if (isLength) study.change({ ...written, L })
      return isLength
    },
    /** The ready signal before or after the present one. */
    neighbour: (step: 1 | -1): PresetId =>
      state.preset === 'custom' ? READY[0]! : READY.at((READY.indexOf(state.preset) + step) % READY.length)!,
    setHarmonics(N: number) {
      state.N = Math.max(1, Math.min(MOST_HARMONICS, N))
    },
  }
  return study
}
