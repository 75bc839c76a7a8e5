import { clamp } from '../../../engines/numeric/clamp.ts'
import { Schema } from '../../../kit/frames/schema.ts'
import type { Ranged } from './fields.ts'

/** A slider's field whose value may be written beyond the slider: it is brought between `least` and `most`. */
export function clamped(
  { defaults, min, max, step }: Ranged,
  least = min,
  most = max,
  whole = false,
): Ranged {
  const salvage = (saved: unknown) =>
    Number.isFinite(saved)
      ? clamp(whole ? Math.round(saved as number) : (saved as number), least, most)
      : undefined
  return Object.assign(new Schema(defaults, salvage), { min, max, step, reach: [least, most] as const })
}
