import { piMultipleText } from '../../../engines/numeric/format.ts'
import { withoutDoubt } from '../../../engines/text/own-numbers.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'
import { MOST_HARMONICS } from '../harmonics/coefficients.ts'
import type { FourierPiece, SeriesKind } from '../harmonics/pieces.ts'
import { PRESET_IDS, type PresetId, presetPieces } from '../harmonics/presets.ts'
import { analyseSignal, type Signal } from '../harmonics/signal.ts'
import type { FourierSeriesState } from '../state.ts'

const READY = PRESET_IDS.filter((id) => id !== 'custom')

export type Study = ReturnType<typeof createStudy>

/** The signal of the series tab, which follows what is chosen and written. */
export function createStudy(state: FourierSeriesState) {
  let isHalfPeriodNew = false
  /** The half-period that one's own pieces have brought, and the one before it, which is back with a ready signal. */
  let brought = { L: '', before: '' }
  /** The half-period and the type of the series that one's own pieces had when a ready signal was chosen. */
  let left: Pick<FourierSeriesState, 'L' | 'kind'> | undefined
  const study = {
    signal: null as Signal | null,
    /** Why the present input has no series: `signal` is then that of an older one. */
    problem: '',
    /** How numbers such as 1.500 were read. */
    notes: [] as string[],
    /**
     * What is to be told of one's own pieces when they do not fill the period, or do not all count: L and the type of the series
     * may be those of an earlier signal.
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
    /**
     * Changes the signal, its kind or one's own pieces. A period that the pieces fill stays filled, for L belongs to them; one that
     * was written since, or is longer than they are, stays as it is. One that they don't fit in, or that was written before this
     * signal was chosen, is that of another. With one's own pieces theirs is back.
     */
    reshape(fields: Partial<FourierSeriesState>) {
      if (fields.preset && !fields.custom) isHalfPeriodNew = false
      const L = readNumber(state.L)!
      const isFilled = isFull(study.pieces(), state)
      const { preset, custom, kind } = { ...state, ...fields }
      const half = halfPeriodOf(custom, kind)
      const follows = preset === 'custom' && half > 0 && (half > L || (isFilled && !isHalfPeriodNew))
      if (fields.custom) isHalfPeriodNew = false
      const before = state.L === brought.L ? brought.before : state.L
      const isBack = fields.preset === 'custom' && state.preset !== 'custom' && !fields.custom
      const own = isBack && left?.kind === kind ? left.L : follows && lengthText(half)
      if (own) brought = { L: own, before }
      if (state.preset === 'custom' && state.custom.length) left = { L: state.L, kind: state.kind }
      study.change({ ...fields, L: own || (preset === 'custom' ? state.L : before) })
    },
    /**
     * False when the text is no length. Empty, it is π, and none that somebody has written for what comes next. Pieces whose ends
     * nobody wrote for this function fill the new period as they did the last one.
     */
    typeHalfPeriod(
      text: string,
      written: Partial<FourierSeriesState> = {},
      { hasOwnEnds = true } = {},
    ): boolean {
      const L = text || 'pi'
      const length = readNumber(L) ?? 0
      const isLength = length > 0
      const { preset, custom, kind } = { ...state, ...written }
      const stretch = length / readNumber(state.L)!
      const ends = (text: string) => lengthText(readNumber(text)! * stretch)
      const stretched = () => custom.map(({ expr, a, b }) => ({ expr, a: ends(a), b: ends(b) }))
      const follows = preset === 'custom' && !hasOwnEnds && isFull(custom, { L: state.L, kind })
      if (isLength) study.change({ ...written, ...(follows && { custom: stretched() }), L })
      // What is written with it is its own signal.
      isHalfPeriodNew = text !== '' && isLength && !written.custom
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

/** Of the period that the pieces fill, or of the half of one; not a positive number where their ends are none. */
function halfPeriodOf(pieces: readonly FourierPiece[], kind: SeriesKind): number {
  const ends = pieces.flatMap(({ a, b }) => [readNumber(a) ?? Number.NaN, readNumber(b) ?? Number.NaN])
  const [from, to] = [Math.min(...ends), Math.max(...ends)]
  return kind === 'full' ? (to - from) / 2 : to
}

/** Whether the pieces fill the period that L tells. */
function isFull(pieces: readonly FourierPiece[], { L, kind }: Pick<FourierSeriesState, 'L' | 'kind'>) {
  const half = readNumber(L)!
  return Math.abs(halfPeriodOf(pieces, kind) - half) < 1e-9 * half
}

const lengthText = (length: number) =>
  piMultipleText(length)?.replace('π', 'pi').replace('−', '-') ??
  withoutDoubt(String(Number(length.toPrecision(12))))
