/*
 * Shows one button per sheet and keeps the row in step with the workbook. Clicks only report to
 * the owner, and nothing of the book is stored here, so a choice or a new name appears once `show`
 * runs again.
 */
import { createTabStrip } from '../../../kit/tab-strip.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Workbook } from '../book/workbook.ts'

interface StripOwner {
  onChoose(index: number): void
  onRename(): void
  onAdd(): void
}

/** A button for each sheet of the book, and one for a new sheet. */
export function createSheetStrip({ onChoose, onRename, onAdd }: StripOwner) {
  const row = h('.sh-sheets', { role: 'tablist', 'aria-label': 'Hojas del libro' })
  const add = h(
    'button.sh-sheet.sh-add',
    { type: 'button', title: 'Nueva hoja', 'aria-label': 'Nueva hoja', onclick: onAdd },
    '+',
  )
  const strip = createTabStrip(row, add)
  strip.el.classList.add('sh-strip')
  // Without this, pressing a button would move the focus to it, away from whatever holds it.
  strip.el.addEventListener('mousedown', (event) => event.preventDefault())

  // The index is fixed when the button is made. It stays right because `show` adds and removes
  // buttons at the end only.
  const button = (index: number) =>
    h('button.sh-sheet', {
      type: 'button',
      role: 'tab',
      onclick: () => onChoose(index),
      ondblclick: onRename,
    })

  /** The buttons stay: a double click needs the same one twice. */
  function show({ sheets, active }: Workbook) {
    while (row.children.length > sheets.length) row.lastElementChild!.remove()
    for (const [index, { name }] of sheets.entries()) {
      const tab = (row.children[index] as HTMLElement | undefined) ?? row.appendChild(button(index))
      // Skipping unchanged tabs also keeps `reveal` for an active tab that is new, newly chosen or
      // renamed.
      const isChanged = tab.textContent !== name || tab.ariaSelected !== String(index === active)
      if (!isChanged) continue
      Object.assign(tab, {
        textContent: name,
        title: `${name} · doble toque: renombrar`,
        ariaSelected: String(index === active),
      })
      if (index === active) strip.reveal(tab)
    }
  }

  return { el: strip.el, show }
}
