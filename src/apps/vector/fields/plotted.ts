import { namedText } from '../../../engines/text/write-number.ts'
import { cancellable, runCas } from '../../../kit/frames/cas-panel.ts'
import { createLatest } from '../../../kit/latest.ts'
import type { VectorState, VectorTabContext } from '../state.ts'
import { type PlotRequest, systemOf, type VectorFieldModel } from './model.ts'
import { buildVectorOp, type OwnFields, type VectorAction, type VectorOpResult } from './request.ts'
import { PLANE_AXES, slicePlaneField } from './slice.ts'

export const ownField = ({ kind }: VectorFieldModel): PlotRequest => ({
  title: kind === 'scalar' ? 'f y ∇f' : 'F',
  kind,
})

type Asking = Pick<VectorTabContext, 'cas' | 'model'>

/** Asks the engine about the model as it is now. Throws the sentence to show when there is no answer. */
export async function sendVectorOp<Action extends VectorAction>(
  { cas, model }: Asking,
  signal: AbortSignal,
  action: Action,
  own?: OwnFields,
): Promise<VectorOpResult<Action>> {
  const answer = await runCas(cancellable(cas, signal), buildVectorOp(model, action, own))
  if (!answer.ok) throw new Error(answer.error)
  return answer as unknown as VectorOpResult<Action>
}

/** The field that is drawn, converted to x, y, z, and what is said above it. `onChange` is told why there is no new one. */
export function createPlottedField(
  api: Asking,
  settings: VectorState['plot'],
  onChange: (failure?: string) => void,
) {
  const conversion = createLatest()
  const dataNow = () => JSON.stringify(api.model)
  let [name, data] = ['', '']
  const plotted = {
    title: '',
    warnings: [] as string[],
    /** The field has no third coordinate to cut at. */
    isPlane: false,
    hasScalar: true,
    /** What is drawn is what was asked for last. */
    isCurrent: false,
    /** Absent until there is something to draw. */
    slice: undefined as ReturnType<typeof slicePlaneField> | undefined,
    sliceNow: () => plotted.slice?.(plotted.isPlane ? 'xy' : settings.plane, settings.c),

    /** The slice has been chosen anew. */
    cut() {
      const across = 'xyz'[PLANE_AXES[settings.plane][2]]!
      const place = plotted.isPlane ? 'plano' : `corte ${namedText(across, settings.c, 5)}`
      if (plotted.isCurrent) plotted.title = `${name} — ${place} (componentes convertidas a cartesianas)`
      onChange()
    },

    plot({ title, ...field }: PlotRequest) {
      data = dataNow()
      Object.assign(plotted, { title: `Preparando ${title}…`, isCurrent: false })
      onChange()
      return conversion.run(
        async (signal) => {
          const answer = await sendVectorOp(api, signal, 'cart', () => field)
          return { ...answer, slice: slicePlaneField(answer.data) }
        },
        ({ data, slice, warnings }) => {
          const [isPlane, hasScalar] = [systemOf(api.model).dims === 2, Boolean(data.f)]
          Object.assign(plotted, { slice, warnings, isPlane, hasScalar, isCurrent: true })
          name = title
          plotted.cut()
        },
        ({ message }) => {
          plotted.title = `No se puede graficar: ${message}`
          onChange(plotted.title)
        },
      )
    },

    /** Draws the field as it is now, unless that is what is drawn, or an answer about it. */
    follow: () => data !== dataNow() && plotted.plot(ownField(api.model)),
    cancel: conversion.cancel,
  }
  return plotted
}
