import { readTogether } from '../../../engines/tree/one-writer.ts'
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
    /** How numbers such as 1.500 were read. */
    notes: [] as string[],
    /**
     * What is to be told of one's own pieces when they do not fill the period, or do not all count.
     */
    gap: '',
    pieces: () =>
      state.preset === 'custom' && state.custom.length ? state.custom : presetPieces(state.preset, state.L),

    change(fields: Partial<FourierSeriesState>) {
      Object.assign(state, fields)
      study.problem = ''
      const [pieces, { L, kind }] = [study.pieces(), state]
      const texts = [L, ...pieces.flatMap(({ expr, a, b }) => [expr, a, b])]
      const { settled, notes } = readTogether(Object.fromEntries(texts.entries()), [])
      study.notes = notes
      const [half, ...parts] = Object.values(settled)
      const read = pieces.map((_, i) => ({ expr: parts[3 * i]!, a: parts[3 * i + 1]!, b: parts[3 * i + 2]! }))
      try {
        study.signal = analyseSignal({ pieces: read, L: half!, kind })
        const length = read.reduce((sum, { a, b }) => sum + readNumber(b)! - readNumber(a)!, 0)
        const isShort = length < (kind === 'full' ? 2 : 1) * study.signal.c.L * (1 - 1e-9)
        const isCut = state.preset === 'custom' && kind !== 'full' && read.some(({ a }) => readNumber(a)! < 0)
        study.gap = isShort
          ? `Con L = ${L} los tramos no llenan el periodo: donde no hay ninguno, f vale 0.`
          : isCut
            ? `La serie es solo de ${kind === 'cos' ? 'cosenos' : 'senos'}: de f cuenta lo que está en [0, ${L}].`
            : ''
      } catch (error) {
        study.problem = (error as Error).message
      }
    },
    /** False when the text is no length. Empty, it is π. */
    typeHalfPeriod(text: string, written: Partial<FourierSeriesState> = {}): boolean {
      const L = text || 'pi'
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
