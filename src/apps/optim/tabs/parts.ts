/** What the tabs' answers are made of. */
import type { ExactFraction } from '../../../engines/exact/fraction.ts'
import { type Children, textButton } from '../../../kit/frames/controls.ts'
import { cut, saidAs } from '../../../kit/frames/given.ts'
import { type NxForm, type NxView, nxBox } from '../../../kit/frames/numeric/numeric-frame.ts'
import { shownCell } from '../../../kit/frames/table.ts'
import { tgFill } from '../../../kit/frames/tool-parts.ts'
import { createLatest } from '../../../kit/latest.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { renderLatex } from '../../../shell/ui/latex.ts'
import type { LpModel } from '../linear/model.ts'
import type { Optimum } from '../linear/simplex.ts'
import { type Display, formatLpValue } from '../linear/values.ts'
import type { OptimState } from '../state.ts'

export const STATUS_LABELS = {
  optimal: 'Óptimo',
  infeasible: 'Infactible',
  unbounded: 'No acotado',
  error: 'Sin terminar',
  'not-applicable': 'No aplicable',
  limit: 'Límite de nodos',
}

/** The region with a tab's answer. Only the newest computation counts, and what it throws is shown in its place. */
export function createAnswer() {
  const el = h('.op-out', { 'aria-live': 'polite' })
  const latest = createLatest()
  return {
    el,
    cancel: latest.cancel,
    /** `onFail` takes away what else belonged to the last answer. */
    compute<Result>(
      work: (signal: AbortSignal) => Result | Promise<Result>,
      show: (result: Result) => void,
      onFail?: () => void,
      remarks: Children = [],
    ) {
      el.ariaBusy = 'true'
      const finish = (result: Result) => {
        el.ariaBusy = 'false'
        show(result)
      }
      return latest.run(work, finish, ({ message }) => {
        el.ariaBusy = 'false'
        onFail?.()
        tgFill(el, remarks, nxBox('error', message))
      })
    },
  }
}

/** The model that a tab answers about stands in another one. */
export const givenModel = ({ model }: OptimState) =>
  saidAs(h('span'), {
    name: 'Modelo',
    value: () =>
      cut(
        model.text
          .trim()
          .split(/\s*\n\s*/)
          .join('; '),
      ),
  })

/** A tab that does no more than compute its answer: when it is shown, and at Enter. */
export const answering = (
  el: HTMLElement,
  { cancel }: ReturnType<typeof createAnswer>,
  run: () => unknown,
  render: () => unknown = run,
) => ({ el, run, render, handleKey: scrollSideways(el), onHide: cancel }) satisfies NxView

export const bullets = (texts: string[]) => texts.map((text) => h('p.note', {}, `• ${text}`))

export const section = (title: string, ...children: Children[]) =>
  h('details.fold.tg-sec', {}, h('summary', {}, title), ...children)

export function formula(latex: string): HTMLElement {
  const el = h('.table-scroll.op-formula')
  renderLatex(el, latex, true)
  return el
}

export const assignments = (names: string[], values: ExactFraction[], display?: Display) =>
  names.map((name, j) => `${name} = ${formatLpValue(values[j]!, display)}`)

/** Items three spaces apart, of which none is broken at the end of a line. */
export const spaced = (items: string[]) =>
  h(
    'span',
    {},
    items.flatMap((item, at) => [at ? '   ' : '', h('span', {}, item)]),
  )

export const optimumLines = ({ objName, vars }: LpModel, optimum?: Optimum, display?: Display) =>
  optimum
    ? [`${objName}* = ${formatLpValue(optimum.z, display)}`, spaced(assignments(vars, optimum.x, display))]
    : []

/** Said with every answer that leaves out something the model states. */
export function caveats(
  { warnings, integer }: LpModel & { warnings: string[] },
  isRelaxed = true,
): HTMLElement[] {
  const relaxed = 'Aquí se resuelve la relajación lineal; la solución con enteros está en la pestaña Entera.'
  return [...warnings, ...(isRelaxed && integer.includes(true) ? [relaxed] : [])].map((text) =>
    nxBox('warn', text),
  )
}

export const cell = (content: Children, mark?: string | false) => h('td', { class: mark }, shownCell(content))

export const row = (name: Children, cells: Children, mark?: string | false) =>
  h('tr', { class: mark }, h('th', { scope: 'row' }, name), cells)

export function table(headers: Children[], rows: HTMLElement[]): HTMLElement {
  const head = headers.map((name) => (name ? h('th', { scope: 'col' }, name) : h('td')))
  return h(
    '.table-scroll',
    {},
    h('table.nx-table.op-table', {}, h('thead', {}, h('tr', {}, head)), h('tbody', {}, rows)),
  )
}

/** A card for each step. A long run shows as many as the page lays out at once, and the next ones when asked. */
export function stepCards<Step>(steps: Step[], card: (step: Step, at: number) => HTMLElement): HTMLElement {
  const list = h('.op-out')
  const more = textButton('', showMore, { class: 'ghost' })
  function showMore() {
    for (let cells = 0; cells < CELLS_AT_ONCE && list.childElementCount < steps.length; ) {
      const at = list.childElementCount
      cells += list.appendChild(card(steps[at]!, at)).querySelectorAll('td').length
    }
    more.textContent = `Ver más tablas (quedan ${steps.length - list.childElementCount})`
    more.hidden = list.childElementCount === steps.length
  }
  showMore()
  return h('div', {}, list, more)
}

const CELLS_AT_ONCE = 1500

export function showOnly<Key extends string>(form: NxForm<Key>, keys: readonly string[]): void {
  for (const [key, input] of Object.entries<HTMLElement>(form.inputs)) {
    input.closest('label')!.hidden = !keys.includes(key)
  }
}

/** A tab's `handleKey`: left and right scroll its wide tables, unless a control that is in sight has the focus. */
export function scrollSideways(el: HTMLElement) {
  return ({ action }: KeyEvent): boolean => {
    if (action !== 'left' && action !== 'right') return false
    const active = document.activeElement!
    const isInSight = () =>
      active.getBoundingClientRect().bottom > el.parentElement!.getBoundingClientRect().top
    if (el.contains(active) && active.matches('input, select, textarea, button') && isInSight()) return false
    for (const wide of el.querySelectorAll('.table-scroll')) wide.scrollLeft += action === 'left' ? -80 : 80
    return true
  }
}
