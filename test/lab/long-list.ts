/*
 * Shows a very long table through windowed rows, with buttons to import, export and jump. The
 * array `lines` is the one source of data: the row builder, the import and the export all use it.
 * Whoever replaces it must then call `rows.show` with the new length.
 */
import { chooseTextFile, downloadText } from '../../src/kit/download.ts'
import { createWindowedRows } from '../../src/kit/windowed-rows.ts'
import type { AppModule } from '../../src/shell/apps/contract.ts'
import { ElementBuilder as h } from '../../src/shell/ui/dom.ts'

/** A hundred thousand lines, which can be saved as a file and replaced by those of another. */
export default {
  mount(host, { toast }) {
    let lines = Array.from({ length: 100_000 }, (_, i) => `año ${i + 1}`)
    const body = h('tbody')
    const head = h('thead', {}, h('tr', {}, h('th', {}, 'Línea')))
    const scroller = h('.table-scroll.is-tall', {}, h('table', {}, head, body))
    // The builder looks up `lines` at each call, so rows built after an import take the new text.
    const rows = createWindowedRows(scroller, body, (index) => h('tr', {}, h('td', {}, lines[index])))

    async function open() {
      const file = await chooseTextFile('.csv', 1).catch(({ message }) => toast(message, 'error'))
      if (!file) return
      lines = file.text.split('\n')
      rows.show(lines.length)
    }
    const button = (label: string, onclick: () => unknown) =>
      h('button.btn', { type: 'button', onclick }, label)
    // `reveal` is given an index counted from zero, so 69 999 is the line 'año 70000' of the first
    // list.
    const buttons = h(
      '.row',
      {},
      button('Importar', open),
      button('Exportar', () => downloadText(lines.join('\n'), 'lista.csv')),
      button('Ir a la 70 000', () => rows.reveal(69_999)),
    )
    host.append(h('.tg-pane', {}, h('div', {}, buttons, scroller)))
    rows.show(lines.length)
  },
} satisfies AppModule
