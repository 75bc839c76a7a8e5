import { withGiven } from '../../../engines/text/values-told.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { type Children, textInput } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { tgError, tgFill, tgLatex, tgNote, tgSteps } from '../../../kit/frames/tool-frame.ts'
import { createLatest } from '../../../kit/latest.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { MAX_TEXT, settleBeside, systemOf } from '../fields/model.ts'
import { defaultShape, type Shape } from '../fields/parametrisations.ts'
import { sendVectorOp } from '../fields/plotted.ts'
import {
  buildVectorOp,
  countingConstants,
  type IntegralValue,
  type OwnFields,
  settleOwn,
  type VectorAction,
  type VectorOpResult,
} from '../fields/request.ts'
import { SYSTEMS } from '../fields/systems.ts'
import { OF_MODEL, type VectorTabContext } from '../state.ts'
import { nameLatex, previewLatex } from '../writing/latex.ts'
import { questionLatex } from '../writing/question.ts'

export type ExprField = ReturnType<typeof exprField>

/**
 * A text field with a typeset label, and under it what was understood of the text. One that proposes a text of the model is
 * given the way to it: `refresh` takes over what has changed there. What is written instead stays until an example is opened. What
 * is written in others is kept for the form that `of` names, unless `onInput` keeps it.
 */
export function exprField(
  { ctx, model, state, persist }: VectorTabContext,
  label: string,
  aria: string,
  value: string | (() => string),
  {
    of = '',
    keptAs = aria,
    preview = true,
    onInput,
  }: {
    of?: string
    /** Where its name has that of a coordinate, which somebody may change. */
    keptAs?: string
    preview?: boolean
    onInput?(text: string): void
  } = {},
) {
  const { texts } = state.forms
  const place = [typeof value === 'string' ? of : OF_MODEL, model.system, keptAs].join(' ')
  const proposed = typeof value === 'string' ? () => value : value
  const own = () => (!onInput && texts[place]) || proposed()
  let repeated = proposed()
  // The answer begins with the question as it was read.
  const input = unsaid(textInput(aria, own(), { class: 'tg-in', maxlength: MAX_TEXT }))
  const shown = h('span.vc-preview')
  let understood: string | null = ''
  function refresh(beside: readonly string[] = []) {
    if (proposed() !== repeated) {
      repeated = proposed()
      input.value = own()
    }
    if (!preview) return
    const text = input.value.trim()
    const latex = text && previewLatex(settleBeside([text, ...beside], model).texts[0]!, model)
    if (latex === understood) return
    understood = latex
    shown.dataset.bad = String(latex === null)
    if (latex && latex !== text) ctx.renderLatex(shown, latex)
    else shown.textContent = latex === null ? '¿?' : ''
  }
  function keep() {
    if (onInput) return onInput(input.value)
    texts[place] = input.value
    persist()
  }
  input.addEventListener('input', () => {
    keep()
    refresh()
  })
  refresh()
  return { el: h('label.vc-field', {}, tgLatex(ctx, label), input, shown), input, refresh, keep }
}

/** What a form is about. The coordinates, which count for it, are chosen elsewhere: its answer begins with them. */
export const noteWithSystem = ({ model }: VectorTabContext, text: string) =>
  saidAs(tgNote(text), { name: 'Coordenadas', value: () => SYSTEMS[model.system].label })

/** Short fields, side by side. */
export const fieldRow = (fields: ExprField[]) =>
  h(
    '.vc-row',
    {},
    fields.map(({ el }) => el),
  )
export const textsOf = (fields: ExprField[]) => fields.map(({ input }) => input.value.trim())

/** Makes the fields components of one vector, and an empty one 0. */
export function joinComponents(fields: ExprField[]): ExprField[] {
  if (fields[2]) fields[2].input.placeholder = '0'
  return fields
}

/** Half of a vector that was written and half of one that was proposed are neither: all stay as soon as one is written. */
export function keepTogether(fields: ExprField[]): ExprField[] {
  const keepAll = () => {
    for (const { keep } of fields) keep()
  }
  for (const { input } of fields) input.addEventListener('input', keepAll)
  return fields
}

/** After an edit of one of them: the numbers of all tell how those of each are read. */
export function refreshAll(fields: ExprField[]) {
  const texts = textsOf(fields)
  for (const { refresh } of fields) refresh(texts)
}

/** The inputs of a curve, a surface or a solid, and the fields of the request that they make. */
export function shapeForm(api: VectorTabContext, shape: Shape) {
  const { coords, dims } = systemOf(api.model)
  const [point, ...ranges] = defaultShape(api.model.system, shape)
  const letters = shape === 'curve' ? ['t'] : ['u', 'v', 'w'].slice(0, ranges.length)
  const nameOf = (q: string) => `${q}(${letters})`
  const components = coords.slice(0, dims).map((q, i) =>
    exprField(api, `${nameOf(nameLatex(q))} =`, nameOf(q), point[i]!, {
      of: shape,
      keptAs: nameOf(SYSTEMS[api.model.system].coords[i]!),
    }),
  )
  const inputs = joinComponents(components)
  const ends = ranges.map((range, k) =>
    range.map((text, end) =>
      exprField(api, `${letters[k]}_${end}`, `${letters[k]}${end}`, text, { of: shape }),
    ),
  )
  const fields: OwnFields = (read) => ({
    [shape === 'cap' ? 'surface' : shape]: textsOf(inputs).map((text) => read(text || '0', letters)),
    ...Object.fromEntries(
      ends.map((pair, k) => [`range_${letters[k]}`, textsOf(pair).map((text) => read(text, []))]),
    ),
  })
  return {
    nodes: [...inputs.map(({ el }) => el), ...ends.map(fieldRow)],
    fields,
    follow: () => refreshAll([...inputs, ...ends.flat()]),
  }
}

/** The place of an answer. A new request, like `clear`, cancels the one on its way. */
export function createOutput(api: VectorTabContext) {
  const el = h('.vc-out', { 'aria-live': 'polite', 'data-hint': 'Escribe los datos y pulsa enter.' })
  const latest = createLatest()
  let isOutdated = () => false
  const follow = () => el.toggleAttribute('data-outdated', isOutdated())
  function belongTo(data: () => string) {
    const asked = data()
    isOutdated = () => data() !== asked
    follow()
  }
  return {
    el,
    clear() {
      latest.cancel()
      el.replaceChildren()
      belongTo(() => '')
    },
    /** After any edit: an answer to other data than there are now stands back. True when it does. */
    follow,
    ask<Action extends VectorAction>(
      busyText: string,
      action: Action,
      own: OwnFields | undefined,
      show: (answer: VectorOpResult<Action>) => Children,
    ) {
      belongTo(() => requestText(api.model, action, own))
      tgFill(el, h('p.note.busy.for-algebra', {}, busyText))
      latest.run(
        async (signal) => {
          const { notes } = settleOwn(api.model, own)
          const constants = countingConstants(api.model, action, own)
          const question = questionLatex(api.model, own)
          return { ...(await sendVectorOp(api, signal, action, own)), notes, constants, question }
        },
        (answer) => {
          const [first, ...others] = [show(answer)].flat()
          tgFill(
            el,
            h(
              '.vc-question',
              {},
              answer.question.map((latex) => tgLatex(api.ctx, latex)),
            ),
            answer.constants.length > 0 && tgNote(withGiven(answer.constants)),
            first,
            [...answer.notes].map(tgNote),
            others,
            answer.retried && warning('La forma exacta tardaba demasiado: se muestra solo la numérica.'),
            answer.warnings.map(warning),
            tgSteps(api.ctx, answer.steps),
          )
        },
        ({ message }) => tgFill(el, tgError(message)),
      )
    },
  }
}

/** Empty where there is nothing to ask, because a field cannot be read. */
function requestText(...request: Parameters<typeof buildVectorOp>): string {
  try {
    return JSON.stringify(buildVectorOp(...request))
  } catch {
    return ''
  }
}

export const warning = (text: string) => h('p.warning', {}, text)

/** A claim that holds, does not, or (null) could not be decided. */
export function badge(text: string, holds: boolean | null | undefined): HTMLElement {
  const [sign, word] = holds ? ['✓', 'sí'] : holds === false ? ['✗', 'no'] : ['?', 'sin decidir']
  return h(
    'span.badge.vc-badge',
    { dataset: { ok: String(holds) } },
    h('span', { role: 'img', 'aria-label': word }, sign),
    ` ${text}`,
  )
}

/** The digits that the quadrature vouches for. */
export const DIGITS = 7

export function integralLine(
  { ctx }: VectorTabContext,
  label: string,
  { exact, numeric, agree }: IntegralValue,
) {
  const number = writeNumber(numeric, DIGITS).latex
  const decimal = exact === number ? '' : ` ${agree === false ? '\\ne' : '\\approx'} ${number}`
  return tgLatex(ctx, exact ? `${label} = ${exact}${decimal}` : `${label} \\approx ${number}`, true)
}

/** What a tab shows in the place of a form that does not fit the field. */
export const noForm = (reason: string) => ({ nodes: [tgNote(reason)], fields: undefined })
