import * as saved from '../../kit/frames/schema.ts'
import type { TgApi } from '../../kit/frames/tool-frame.ts'
import type { VectorExample } from './fields/examples.ts'
import { MAX_TEXT, modelSchema, type PlotRequest, type VectorFieldModel } from './fields/model.ts'

/** Begins the place of what was written for a text of the model. */
export const OF_MODEL = 'model'

export const schema = saved.record({
  tab: saved.place('field'),
  model: modelSchema,
  plot: {
    plane: saved.choice(['xy', 'xz', 'yz']),
    c: saved.between(0, -1000, 1000),
    arrows: true,
    stream: true,
    heat: true,
    density: saved.whole(18, 8, 32),
  },
  forms: {
    integral: saved.choice(['line', 'flux']),
    theorem: saved.choice(['green', 'greenflux', 'stokes', 'gauss']),
    region: saved.choice(['polar', 'x']),
    exact: true,
    /** What was written in the place of a text that its form, or the model, proposes. */
    texts: saved.dictionary(saved.text('', MAX_TEXT), 500).after(withoutProposals),
  },
})
/** Once, each stood with what had been proposed in its place, and those of the model had no place of their own. */
function withoutProposals(texts: Record<string, unknown>): unknown {
  const entries = Object.entries(texts).map(([place, kept]) => {
    const { text = kept } = Object(kept)
    return [text === kept ? place : place.replace(/^ (?=\S+ (?:[PQ]$|Identidades:))/, `${OF_MODEL} `), text]
  })
  return Object.fromEntries(entries)
}

export type VectorState = saved.StateOf<typeof schema>

export interface VectorTabContext extends TgApi<VectorState> {
  /** The one field: tabs change it in place, then call `persist`. */
  model: VectorFieldModel
  /** The system or the kind has changed: the forms that depend on them start anew. */
  reshape(): void
  plot(request: PlotRequest): void
  load(example: VectorExample): void
}
