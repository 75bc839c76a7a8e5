import type { Children, Option } from '../../../kit/frames/controls.ts'
import {
  type CasPanel,
  formAndFigure,
  type TgTab,
  tgError,
  tgFill,
  tgSelect,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { choicesMenu, type MenuItem } from '../../../kit/menu.ts'
import type { ToolPlane } from '../../../kit/plot/tool-plane.ts'
import type { MiniViewer3D } from '../../../kit/viewer3d/viewer3d.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { GeometryApi } from '../state.ts'

/** The result in short, which stands before the figure, and what follows it. */
export interface Output {
  answer: Children
  details?: Children
}

interface SheetParts {
  crumb: string
  form: Children[]
  views: readonly (ToolPlane | MiniViewer3D)[]
  /** When it is more than the first view. */
  figure?: HTMLElement
  /** The panels of the exact forms. */
  exact?: CasPanel[]
  menu(): MenuItem[]
}

export const bigLine = (text: string) => h('p.tg-big', {}, text)
export const verdict = (text: string, isGood?: boolean) =>
  h('p.verdict', { 'data-ok': isGood?.toString() }, text)
export const stack = (...children: Children[]) => h('.geo-stack', {}, ...children)

/** What all tabs are made of: a section of the state, the controls that write it, and the output of `solve`. */
export function createSheet<Section extends object>(
  api: GeometryApi,
  section: Section,
  /** Also sets what is drawn. What it throws is shown as the alert. */
  solve: () => Output,
) {
  const [answer, details] = [h('.tg-out'), h('.tg-out')]
  let planes: ToolPlane[] = []
  let isComputed = false

  function compute(refit = true) {
    isComputed = true
    let output: Output
    try {
      output = solve()
      if (refit) for (const plane of planes) plane.fit()
    } catch (error) {
      output = { answer: tgError((error as Error).message) }
    }
    tgFill(answer, output.answer)
    tgFill(details, output.details)
    for (const plane of planes) plane.redraw()
  }

  function change(fields: Partial<Section> = {}, refit = true) {
    Object.assign(section, fields)
    api.persist()
    compute(refit)
  }

  /** Takes fields that the form does not show yet. */
  function load(fields: Partial<Section>) {
    Object.assign(section, fields)
    api.persist()
    api.rebuildTab()
  }

  type TextKey = { [Key in keyof Section]: Section[Key] extends string ? Key : never }[keyof Section]
  const write = (key: keyof Section, value: string) => change({ [key]: value } as Partial<Section>)

  return {
    compute,
    change,
    field: (key: TextKey, label: string, width: number, placeholder = '') =>
      tgTextField(label, section[key] as string, (text) => write(key, text), {
        w: `${width}px`,
        placeholder,
      }),
    /** `adapt` brings the rest of the form into line with the choice: now, and after each change. */
    select<Key extends TextKey>(
      key: Key,
      label: string,
      options: readonly Option<Section[Key] & string>[],
      adapt: () => void,
    ) {
      adapt()
      return tgSelect(label, options, section[key] as Section[Key] & string, (value) => {
        write(key, value)
        adapt()
      })
    },
    /** A menu whose entries load their fields. */
    choices: (label: string, entries: readonly (readonly [label: string, fields: Partial<Section>])[]) =>
      choicesMenu(label, entries, (fields) => load(structuredClone(fields))),
    tab({ crumb, form, views, figure = views[0]!.el, exact = [], menu }: SheetParts): TgTab {
      planes = views.filter((view) => 'fit' in view)
      const controls = stack(h('p.tg-crumb', {}, crumb), ...form)
      return {
        el: h(
          '.tg-view.geo-sheet',
          {},
          formAndFigure({
            form: controls,
            answer,
            figure,
            details: stack(
              details,
              exact.map(({ el }) => el),
            ),
          }),
        ),
        render() {
          if (!isComputed) compute()
          else for (const plane of planes) plane.fit()
        },
        compute: () => compute(),
        handleKey: (key) => views.some((view) => view.handleKey(key)),
        refreshColors() {
          for (const view of views) view.refreshColors()
        },
        destroy() {
          for (const view of views) view.destroy()
          for (const panel of exact) panel.show()
        },
        menu,
      }
    },
  }
}
