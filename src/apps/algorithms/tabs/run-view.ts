import { textButton } from '../../../kit/frames/controls.ts'
import './run-views.css'
import { Locate } from 'lucide'
import { createWindowedRows } from '../../../kit/windowed-rows.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type IconNode, iconButton, iconElement } from '../../../shell/ui/icons.ts'
import { type AlgorithmProgram, programNames } from '../program/program.ts'
import type { RunResult } from '../run/run.ts'
import { type AlgorithmsTab, TabEmptyState } from './tab.ts'

/** What a tab shows of one run. Without `onKey` it has nothing to walk through. */
export interface RunView {
  parts: (HTMLElement | false)[]
  onKey?(key: KeyEvent): boolean
  onShow?(): void
  /** It is no longer seen. */
  stop?(): void
}

interface RunTabOptions {
  /** What it shows, to say that it is missing. */
  what: string
  help: string
  hint: string
  run(): void
  build(result: RunResult, prog: AlgorithmProgram): RunView
}

/** A tab that shows the last run, built anew for each, and asks for one while there is no fresh one. */
export function createRunTab({ what, help, hint, run, build }: RunTabOptions): AlgorithmsTab {
  const el = h('.alg-run')
  let shown: RunResult | undefined
  let view: RunView | undefined
  return {
    el,
    help,
    update(state) {
      const empty = TabEmptyState(state, run, what)
      if (!empty && state.result === shown) return
      view?.stop?.()
      shown = empty ? undefined : state.result
      view = shown && build(shown, state.prog)
      const failure =
        shown?.error &&
        h('p.alg-banner.alg-problem', { role: 'alert' }, `■ El programa se detuvo: ${shown.error.msg}`)
      el.replaceChildren(
        ...[empty, failure, ...(view?.parts ?? []), h('p.alg-hint', {}, hint)].filter((part) => !!part),
      )
      view?.onShow?.()
    },
    onShow: () => view?.onShow?.(),
    onHide: () => view?.stop?.(),
    destroy: () => view?.stop?.(),
    onKey(key) {
      if (view?.onKey) return view.onKey(key)
      if (!view && key.action === 'enter') run()
      return /^(?:up|down|left|right|enter)$/.test(key.action ?? '')
    },
  }
}

export const nothingToShow = (text: string): RunView => ({ parts: [h('.alg-empty', {}, h('p', {}, text))] })

/** Says that only the first rows were kept. */
export const cutBanner = (kept: string, { ok }: RunResult) =>
  h('p.alg-banner', {}, `${kept} (el programa siguió hasta ${ok ? 'el final' : 'que se detuvo'}).`)

/** A table with a current row, of which only the rows in sight exist. */
export function createRunTable(
  label: string,
  head: HTMLElement[],
  count: number,
  cells: (index: number) => HTMLElement[],
  onPick: (index: number) => void,
) {
  const body = h('tbody')
  const el = h(
    '.table-scroll.alg-table',
    {},
    h('table', { 'aria-label': label }, h('thead', {}, h('tr', {}, head)), body),
  )
  let current = 0
  let isDrawn = false
  const rows = createWindowedRows(el, body, (index) =>
    h('tr', { 'aria-current': index === current && 'step', onclick: () => onPick(index) }, cells(index)),
  )
  return {
    el,
    /** Needs to be on the screen. */
    select(index: number) {
      rows.at(current)?.removeAttribute('aria-current')
      current = index
      if (!isDrawn) rows.show(count)
      isDrawn = true
      rows.reveal(index)?.setAttribute('aria-current', 'step')
    },
  }
}

export const actionButton = (icon: IconNode, title: string, onclick: () => void) =>
  Object.assign(iconButton(icon, title), { onclick })

export function relabel(button: HTMLElement, icon: IconNode, title: string): void {
  button.replaceChildren(iconElement(icon))
  button.title = button.ariaLabel = title
}

export const goToBlockButton = (title: string, onclick: () => void) =>
  textButton([iconElement(Locate, { size: 16 }), h('span', {}, 'Ir al bloque')], onclick, {
    class: 'ghost alg-go',
    title,
    'aria-label': 'Ir al bloque',
  })

export const namesOf = (prog: AlgorithmProgram): string[] => Object.values(programNames(prog)).flat()

/** How far shift and an arrow scroll a table, in pixels. */
export const SIDEWAYS = 120
