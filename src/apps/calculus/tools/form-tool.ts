import type { CurveRole } from '../../../engines/engine.ts'
import type { Option } from '../../../kit/frames/controls.ts'
import * as saved from '../../../kit/frames/schema.ts'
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
import { enterField } from '../../../shell/writing/field.ts'
import { CalcPlane, type Painter } from '../plane/plane.ts'
import { calcExamples, calcFields, calcTextField, type FieldWidth } from './controls.ts'
import { type CalcResult, createCalcOutput } from './output.ts'
import type { FieldReader } from './reading.ts'
import { runCalcLab } from './requests.ts'
import type { CalcTabContext, CalcToolEntry, CalcToolView } from './tool.ts'

type Values<Key extends string> = Record<Key, string>

/** Fields that say where a function is looked at. */
const PLACES = new Set(['point', 'lower', 'upper', 'a', 'b', 'px', 'py'])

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

type CalcToolField<Key extends string = string> = {
  key: Key
  label: string
  /** It is shown only while the choices, by their keys, are such. Its value is empty otherwise. */
  when?(choices: Values<string>): boolean
} & (
  | {
      def?: string
      w: FieldWidth
      /** Without one, the text goes to the engine as typed. */
      read?: FieldReader
      /** It holds a differential equation. */
      primes?: true
    }
  | {
      /** The first is the default. */
      options: readonly Option[]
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
  const { fields, toggles = [], examples } = def
  const schema = saved.record(
    Object.fromEntries([
      ...fields.map((field) => [
        field.key,
        'options' in field ? saved.choice(field.options.map(([id]) => id)) : (field.def ?? ''),
      ]),
      ...toggles.map(([role]) => [`show_${role}`, false]),
    ]) as Values<string>,
  )
  const state = schema.restoreIn(context.store, def.id)
  const drawing = createDrawing(context, def, state as object as Record<string, boolean>)
  const output = createCalcOutput<FormResult>(context.ctx, { onResult: drawing.show })
  /** What the form was filled with, until its places are accepted for another function. */
  let example: Values<string> | null = schema.defaults()
  let isAsking = false

  const controls = fields.map((field) => {
    const { key, label } = field
    if (!('options' in field))
      return calcTextField(context, state, key, label, field.w, () => isAsking || run())
    return tgSelect(label, field.options, state[key]!, (id) => {
      load({ ...state, [key]: id })
      clear()
    })
  })

  function clear() {
    output.clear()
    drawing.show(null)
  }

  /**
   * An example's point seldom suits the function that was written over its own, and its answer would look right. Enter goes
   * to such a point first, and accepts it there.
   */
  function asksPlace(): boolean {
    const old = example
    const at = controls.findIndex((control) => control.contains(document.activeElement))
    const isNew = fields.some(
      (field) => old && 'w' in field && field.w === 'f' && !state[field.key]!.includes(old[field.key]!),
    )
    if (!old || !isNew || at < 0) return false
    const next = fields.findIndex(
      ({ key }, i) =>
        i > at && PLACES.has(key) && !controls[i]!.hidden && state[key] && state[key] === old[key],
    )
    if (next < 0) {
      example = null
      return false
    }
    clear()
    isAsking = true
    enterField(controls[next]!.querySelector('input')!)
    isAsking = false
    const { key, label } = fields[next]!
    const place = `${label}${/[=→]$/.test(label) ? '' : ' ='} ${state[key]}`
    context.ctx.toast(`«${place}» es del ejemplo: cámbialo, o acéptalo con Enter.`, 'info')
    return true
  }

  function load(values: Partial<Values<string>>) {
    Object.assign(state, values)
    for (const [at, { key, when }] of fields.entries()) {
      controls[at]!.set(state[key]!)
      controls[at]!.hidden = when?.(state) === false
    }
    context.persist()
  }

  function run() {
    const values: Values<string> = {}
    for (const [at, field] of fields.entries()) {
      const [control, text] = [controls[at]!, state[field.key]!.trim()]
      try {
        values[field.key] = control.hidden ? '' : 'read' in field ? field.read!(text, field.label) : text
      } catch (error) {
        return output.fail((error as Error).message, control)
      }
    }
    output.run(context.getCas, (cas) =>
      'run' in def ? def.run(cas, values, context) : runCalcLab(cas, { sub: def.sub, ...values }),
    )
  }

  load({})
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
            const defaults = schema.defaults()
            load(Object.fromEntries(fields.map(({ key }, at) => [key, values[at] ?? defaults[key]!])))
            example = { ...state }
            run()
          },
        ),
    ],
    answer: output.answer,
    figure: drawing.el,
    details: output.details,
  })
  const equation = controls[fields.findIndex((field) => 'primes' in field)]?.querySelector('input')
  const handleKey = (key: KeyEvent) =>
    (key.action === 'enter' && asksPlace()) ||
    drawing.handleKey(key) ||
    Boolean(equation && writePrime(equation, key))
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
