import type { CurveRole } from '../../../engines/engine.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import {
  formAndFigure,
  type GetCas,
  tgButton,
  tgCheckbox,
  tgNote,
  tgRow,
  tgSelect,
} from '../../../kit/frames/tool-frame.ts'
import { writePrime } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { CalcPlane, type Painter } from '../plane/plane.ts'
import { calcExamples, calcFields, calcTextField } from './controls.ts'
import { type CalcToolField, createFormRecord, type Values } from './form-record.ts'
import { type CalcResult, createCalcOutput } from './output.ts'
import { runCalcLab } from './requests.ts'
import type { CalcTabContext, CalcToolEntry, CalcToolView } from './tool.ts'

/** A tool that is a form: fields, examples, and an answer with steps and a drawing. */
export type CalcToolDef<Key extends string = string> = {
  /** Also the name of its record in the saved state. */
  id: string
  /** Short: it names the plane. */
  label: string
  help?: string
  fields: readonly CalcToolField<Key>[]
  /** Each gives the fields' values in their order. Those left out at the end go back to their defaults. */
  examples?: readonly (readonly [label: string, ...values: string[]])[]
  /** Curves that are drawn only while their box is ticked. */
  toggles?: readonly (readonly [role: CurveRole, caption: string])[]
  /** Brings what an earlier version has saved to these fields. */
  renew?(saved: Record<string, unknown>): unknown
  /** Buttons beside the one that computes. */
  links?(context: CalcTabContext): HTMLElement[]
} & (
  | {
      /** The engine's calculus tool that gets the values as they are. */
      sub: string
    }
  | {
      /** The values are what the fields' readers gave. What it throws is shown. */
      run(getCas: GetCas, values: Values<NoInfer<Key>>, context: CalcTabContext): Promise<FormResult>
    }
)

export interface FormResult extends CalcResult {
  /** Draws over the `plot`. */
  paint?: Painter
  /** A second figure, under the plane; it lives until the next result. */
  figure?: Pick<CalcToolView, 'el' | 'onHide' | 'handleKey'> & { destroy(): void }
}

/** The row of a form tool in its tab's list. */
export function formTool<Key extends string>(label: string, def: CalcToolDef<Key>): CalcToolEntry {
  return { id: def.id, label, make: (context) => ToolFormView(context, def as unknown as CalcToolDef) }
}

function ToolFormView(context: CalcTabContext, def: CalcToolDef): CalcToolView {
  const { fields, examples } = def
  const form = createFormRecord(def, context.store)
  const { state } = form
  const drawing = createDrawing(context, def, state as object as Record<string, boolean>)
  const output = createCalcOutput<FormResult>(context.ctx, { onResult: drawing.show })

  const controls = fields.map((field) => {
    const { key, label } = field
    if (!('options' in field)) return calcTextField(context, state, key, label, field.w, run, field.empty)
    const select = tgSelect(label, field.options, state[key]!, (id) => {
      state[key] = id
      show()
      clear()
    })
    return field.said === false ? unsaid(select) : select
  })

  function clear() {
    output.clear()
    drawing.show(null)
  }

  function show() {
    for (const [at, field] of fields.entries()) {
      controls[at]!.set(state[field.key]!)
      controls[at]!.hidden = !form.isShown(field)
    }
    context.persist()
  }

  function run() {
    const read = form.read((message, at, notes) => output.fail(message, controls[at], notes))
    if (!read) return
    const { values, notes } = read
    output.run(
      context.getCas,
      (cas) => ('run' in def ? def.run(cas, values, context) : runCalcLab(cas, { sub: def.sub, ...values })),
      notes,
    )
  }

  show()
  const el = formAndFigure({
    form: [
      def.help && tgNote(def.help),
      calcFields(controls),
      tgRow(tgButton('Calcular', run, { primary: true, title: 'Calcular (Enter)' }), def.links?.(context)),
      examples &&
        calcExamples(
          context,
          examples.map(([label, ...values]) => ({ label, values })),
          ({ values }) => {
            form.load(values)
            show()
            run()
          },
        ),
    ],
    answer: output.answer,
    figure: drawing.el,
    isResult: true,
    details: output.details,
  })
  const equation = controls[fields.findIndex((field) => 'primes' in field)]?.querySelector('input')
  const handleKey = (key: KeyEvent) =>
    drawing.handleKey(key) || Boolean(equation && writePrime(equation, key))
  return { el, run, planes: [drawing.plane], onHide: drawing.onHide, handleKey }
}

/** The plane and its boxes, hidden until a result brings something to draw. */
function createDrawing(
  { persist }: CalcTabContext,
  { label, toggles = [] }: CalcToolDef,
  ticked: Record<string, boolean>,
) {
  const plane = CalcPlane({ label: `Gráfica: ${label}` })
  const boxes = toggles.map(([role, caption]) => {
    plane.toggleRole(role, ticked[`show_${role}`]!)
    return tgCheckbox(caption, ticked[`show_${role}`]!, (isOn) => {
      ticked[`show_${role}`] = isOn
      persist()
      plane.toggleRole(role, isOn)
    })
  })
  const el = h('.calc-drawing', { hidden: true }, plane.el, boxes.length > 0 && tgRow(boxes))
  let figure: FormResult['figure']
  return {
    el,
    plane,
    onHide: () => figure?.onHide?.(),
    handleKey: (key: KeyEvent) => figure?.handleKey?.(key) ?? false,
    show(result: FormResult | null) {
      figure?.destroy()
      figure?.el.remove()
      figure = result?.figure
      if (figure) el.append(figure.el)
      el.hidden = !result?.plot
      plane.setExtra(result?.paint ?? null)
      if (result?.plot) plane.setSpec(result.plot)
    },
  }
}
