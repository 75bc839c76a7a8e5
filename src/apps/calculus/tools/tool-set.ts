import { givingWay } from '../../../kit/frames/cas-panel.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { type TgTab, tgSelect } from '../../../kit/frames/tool-frame.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { CalcTabContext, CalcToolEntry, CalcToolView } from './tool.ts'

/** A tab: a chooser of tools, and the chosen one under it. A tool is built when it is first shown, and then kept. */
export function ToolSet(
  context: CalcTabContext,
  stateKey: string,
  entries: readonly CalcToolEntry[],
): TgTab & { show(id: string): void } {
  const views = new Map<CalcToolEntry, CalcToolView>()
  const entryOf = (id: unknown) => entries.find((entry) => entry.id === id) ?? entries[0]!
  let shown = entryOf(context.store[stateKey])
  const options = entries.map(({ id, label }) => [id, label] as const)
  const chooser = unsaid(tgSelect('Herramienta', options, shown.id, show))
  const body = h('.calc-tool', { tabindex: -1 })
  const el = h('.calc-set', {}, chooser, body)

  function current(): CalcToolView {
    const entry = shown
    const getCas = async () => givingWay(await context.getCas(), views.get(entry)?.el)
    if (!views.has(entry)) {
      // It brings its own part of the record.
      context.ctx.store.reading('calculus', () => {
        views.set(entry, entry.make({ ...context, getCas }))
        context.persist()
      })
    }
    return views.get(entry)!
  }

  const leave = () => views.get(shown)?.onHide?.()

  function show(id: string) {
    leave()
    shown = entryOf(id)
    context.store[stateKey] = shown.id
    context.persist()
    chooser.set(shown.id)
    // What was being written counts as written, and its tool is told so while it still stands in the page.
    if (body.contains(document.activeElement)) (document.activeElement as HTMLElement).blur()
    body.replaceChildren(current().el)
    el.parentElement?.scrollTo(0, 0)
  }

  function focusInput() {
    const fields = [
      ...body.querySelectorAll<HTMLElement>('input[type="text"]'),
      ...body.querySelectorAll('select'),
    ]
    fields.find((field) => field.offsetParent)?.focus()
  }

  function handleKey(key: KeyEvent): boolean {
    const { action } = key
    const active = document.activeElement
    const { nudge, planes } = current()
    const isInControl = el.contains(active) && active?.matches('input, select, [data-walked]')
    if ((action === 'left' || action === 'right') && nudge && !isInControl)
      return nudge(action === 'left' ? -1 : 1)
    // With the focus in the tool, up and down walk through it and scroll its answer.
    if ((action === 'up' || action === 'down') && !el.contains(active)) {
      show(entries.at((entries.indexOf(shown) + (action === 'up' ? -1 : 1)) % entries.length)!.id)
      return true
    }
    return [...planes, current()].some((part) => part.handleKey?.(key))
  }

  return {
    el,
    show,
    handleKey,
    render() {
      if (!body.firstChild) show(shown.id)
    },
    compute() {
      if (!el.contains(document.activeElement)) body.focus({ preventScroll: true })
      current().run()
    },
    menu: () => [{ label: 'Escribir en el primer campo', run: focusInput }],
    onHide: leave,
    destroy() {
      for (const { planes } of views.values()) for (const plane of planes) plane.destroy()
    },
  }
}
