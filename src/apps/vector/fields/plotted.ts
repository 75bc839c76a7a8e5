import { cancellable, type GetCas, runCas } from '../../../kit/frames/cas-panel.ts'
import { createLatest } from '../../../kit/latest.ts'
import type { VectorState } from '../state.ts'
import { systemOf, type VectorFieldModel } from './model.ts'
import { buildVectorOp, type OwnFields, type VectorAction, type VectorOpResult } from './request.ts'
import { PLANE_AXES, slicePlaneField } from './slice.ts'

/** What is to be drawn. */
export interface PlotRequest {
  title: string
  kind: VectorFieldModel['kind']
  /** A result of the engine, in its own writing; without it, the field of the model. */
  F?: string[]
}

export const ownField = ({ kind }: VectorFieldModel): PlotRequest => ({
  title: kind === 'scalar' ? 'f y ∇f' : 'F',
  kind,
})

interface Asking {
  cas: GetCas
  model: VectorFieldModel
}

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

/** The field that is drawn, converted to x, y, z, and what is said above it. `onChange` is told when either is another. */
export function createPlottedField(api: Asking, settings: VectorState['plot'], onChange: () => void) {
  const conversion = createLatest()
  const dataNow = () => JSON.stringify(api.model)
  let [name, data] = ['', '']

  const plotted = {
    title: 'Pulsa «Graficar campo» en la pestaña Campo.',
    warnings: [] as string[],
    /** The field has no third coordinate to cut at. */
    isPlane: false,
    hasScalar: true,
    /** Absent until there is something to draw. */
    slice: undefined as ReturnType<typeof slicePlaneField> | undefined,
    /** What is drawn is not what was asked for last. */
    hasFailed: false,

    sliceNow: () => plotted.slice?.(plotted.isPlane ? 'xy' : settings.plane, settings.c),

    /** The slice has been chosen anew. */
    cut() {
      const place = plotted.isPlane ? 'plano' : `corte ${'xyz'[PLANE_AXES[settings.plane][2]]} = c`
      if (plotted.slice && !plotted.hasFailed)
        plotted.title = `${name} — ${place} (componentes convertidas a cartesianas)`
      onChange()
    },

    plot(request: PlotRequest) {
      const { title, ...field } = request
      data = dataNow()
      plotted.title = `Preparando ${title}…`
      return conversion.run(
        async (signal) => {
          const answer = await sendVectorOp(api, signal, 'cart', () => field)
          return { ...answer, slice: slicePlaneField(answer.data) }
        },
        ({ data, slice, warnings }) => {
          const [isPlane, hasScalar] = [systemOf(api.model).dims === 2, Boolean(data.f)]
          Object.assign(plotted, { slice, warnings, isPlane, hasScalar, hasFailed: false })
          name = title
          plotted.cut()
        },
        ({ message }) => {
          plotted.title = `No se puede graficar: ${message}`
          plotted.hasFailed = true
          onChange()
        },
      )
    },

    /** Draws the field as it is now, unless that is what is drawn, or an answer about it. */
    follow: () => data !== dataNow() && plotted.plot(ownField(api.model)),
    cancel: conversion.cancel,
  }
  return plotted
}
