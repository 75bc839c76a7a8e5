import { coordinateTexts } from '../../domain/geometry/read-numbers.ts'
import { angleInUse } from '../../engines/numeric/angle-in-use.ts'
import { guessTexts, settleText } from '../../engines/tree/number-marks.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { choicesMenu, type MenuItem, optionsMenu } from '../menu.ts'
import { guessesAbout, readByOneWriter } from '../one-writer.ts'
import type { ToolPlane } from '../plot/tool-plane.ts'
import type { MiniViewer3D } from '../viewer3d/viewer3d.ts'
import { formAndFigure } from './answer.ts'
import type { CasPanel } from './cas-panel.ts'
import type { Children, Option, TextKey } from './controls.ts'
import { unsaid } from './given.ts'
import { createOutput, failure, type Output } from './output.ts'
import type { TgApi, TgTab } from './tool-frame.ts'
import { tgFill, tgSegmented, tgSelect, tgSlider, tgTextField } from './tool-parts.ts'

interface SheetParts {
  form: Children
  views: readonly (ToolPlane | MiniViewer3D)[]
  /** When it is more than the first view. */
  figure?: Children
  /** The panels of the exact forms. */
  exact?: CasPanel[]
  /** What follows the output. */
  more?: Children[]
  menu?(): MenuItem[]
}

type NumberKey<Section> = {
  [Key in keyof Section]: Section[Key] extends number ? Key : never
}[keyof Section]

/** What many tabs are made of: a section of the state, the controls that write it, and the output of `solve`. */
export function createSheet<State, Section extends object>(
  api: TgApi<State>,
  section: Section,
  /** Also sets what is drawn. What it throws is shown as the error. */
  solve: () => Output,
) {
  const output = createOutput(api.ctx)
  let planes: ToolPlane[] = []
  const sliders: (() => void)[] = []
  let screen: HTMLElement | undefined
  /** What the output in sight is to. Typed functions follow the angle unit. */
  let solved = { angle: '', section: '' }
  const written = () => JSON.stringify({ ...section, style: null })

  /** With `isMoving`, in a drag: the view and what is above it stay where they are. */
  function compute(refit = true, isMoving = false) {
    solved = { angle: angleInUse(), section: written() }
    let result: Output
    try {
      result = solve()
    } catch (error) {
      result = failure((error as Error).message)
    }
    output.show({ ...result, notes: [...new Set([...(result.notes ?? []), ...numberNotes()])] }, isMoving)
    for (const plane of planes) plane[refit && !result.isError ? 'fit' : 'redraw']()
  }

  /** How the numbers of points were read, and of what stands beside them. */
  function numberNotes() {
    const fields = [...(screen?.querySelectorAll<HTMLInputElement>('[data-holds]') ?? [])]
    const own = fields.map((field) => numbersIn(field.value, field))
    return guessTexts([
      ...fields.flatMap(guessesAbout),
      ...own.flatMap((numbers) => numbers.flatMap((number) => settleText(number, numbers).guesses)),
    ])
  }

  function change(fields: Partial<Section> = {}, refit = true, isMoving = false) {
    Object.assign(section, fields)
    for (const follow of sliders) follow()
    api.persist()
    compute(refit, isMoving)
  }

  /** Takes fields that the form does not show yet. */
  function load(fields: Partial<Section>) {
    Object.assign(section, structuredClone(fields))
    api.persist()
    api.rebuildTab()
    api.expectAnswer()
  }
  function write(key: keyof Section, value: unknown, adapt?: () => void, refit = true) {
    Object.assign(section, { [key]: value })
    adapt?.()
    change({}, refit)
  }

  return {
    compute,
    change,
    field: (key: TextKey<Section>, label: string, options?: Parameters<typeof tgTextField>[3]) =>
      tgTextField(label, section[key] as string, (text) => write(key, text), options),
    /** It follows a value that is set otherwise too. The view stays where it is. A value within `reach` may be written. */
    slider(
      key: NumberKey<Section>,
      label: string,
      [min, max, step]: readonly [min: number, max: number, step: number],
      format?: (value: number) => string,
      reach?: readonly [least: number, most: number],
    ) {
      const value = () => section[key] as number
      const move = (value: number) => write(key, value, undefined, false)
      const el = tgSlider(label, value(), min, max, step, move, format, undefined, reach)
      sliders.push(() => el.set(value()))
      return el
    },
    /** `adapt` brings the rest of the form into line with the choice: now, and after each change. */
    select<Key extends TextKey<Section>>(
      key: Key,
      label: string,
      options: readonly Option<Section[Key] & string>[],
      adapt?: () => void,
    ) {
      adapt?.()
      return tgSelect(label, options, section[key] as Section[Key] & string, (value) =>
        write(key, value, adapt),
      )
    },
    /** A choice, and the controls that each of its values has. */
    modes<Key extends TextKey<Section>>(
      key: Key,
      label: string,
      options: readonly Option<Section[Key] & string>[],
      forms: Readonly<Record<Section[Key] & string, () => Children>>,
    ) {
      const mode = () => section[key] as Section[Key] & string
      const form = h('.tg-out.is-form')
      const show = () => tgFill(form, forms[mode()]())
      show()
      // The form tells which one is chosen.
      return [unsaid(tgSegmented(label, options, mode(), (value) => write(key, value, show))), form]
    },
    /** A menu whose entries load their fields. */
    choices: (label: string, entries: readonly (readonly [label: string, fields: Partial<Section>])[]) =>
      choicesMenu(label, entries, load),
    /** The same for the options of a control. */
    options: <Value extends string>(
      label: string,
      options: readonly Option<Value>[],
      fieldsOf: (value: Value) => Partial<Section>,
    ) => optionsMenu(label, options, (value) => load(fieldsOf(value))),
    tab({ form, views, figure = views[0]!.el, exact = [], more = [], menu }: SheetParts) {
      planes = views.filter((view) => 'fit' in view)
      const panels = exact.map(({ el }) => el)
      const refit = () => {
        for (const plane of planes) plane.fit()
      }
      const hasFailed = () => [output.answer, ...panels].some((el) => el.querySelector('[role=alert]'))
      screen = formAndFigure({
        form,
        answer: output.answer,
        figure,
        details: [output.details, ...panels, ...more.flat()],
      })
      readByOneWriter(screen, {
        takesNumbers: (field) => field.matches('[data-holds], .tg-sval'),
        numbersIn,
        tell: (note) => output.answer.textContent.includes(note) || api.ctx.toast(note),
      })
      return {
        el: screen,
        answer: output.answer,
        render: () => (solved.angle === angleInUse() ? refit() : compute()),
        /** Enter has often told a field's text already. */
        compute: () => (solved.section === written() && !hasFailed() ? refit() : compute()),
        handleKey: (key) => views.some((view) => view.handleKey(key)),
        refreshColors() {
          for (const view of views) view.refreshColors()
        },
        destroy() {
          for (const view of views) view.destroy()
          for (const panel of exact) panel.show()
        },
        menu,
      } satisfies TgTab
    },
  }
}

const numbersIn = (text: string, { dataset }: HTMLInputElement) =>
  dataset.holds === 'points' ? coordinateTexts(text) : [text]
