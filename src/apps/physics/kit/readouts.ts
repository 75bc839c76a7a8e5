import { tgSection, tgTable } from '../../../kit/frames/tool-parts.ts'
import { writtenMath, writtenNumbers } from '../../../kit/frames/written-math.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { formatMeasure } from './format.ts'
import { type Tone, toneCss } from './tones.ts'

/** Names with their values, rewritten in place. A row that is false is left out. */
export function createReadouts() {
  const body = h('tbody')
  return {
    el: h('.table-scroll.ph-readouts', {}, h('table.tg-table', {}, body)),
    set(rows: readonly (readonly [name: string, value: string] | false)[]) {
      const shown = rows.filter((row) => row !== false)
      while (body.rows.length > shown.length) body.deleteRow(-1)
      for (const [at, texts] of shown.entries()) {
        const row = body.rows[at] ?? body.appendChild(h('tr', {}, h('td.is-text'), h('td')))
        for (const [column, text] of texts.entries()) setText(row.cells[column]!, text)
      }
    },
  }
}

/** A table whose texts may break, for what would be too wide in a panel. */
export function wrappedTable(...parts: Parameters<typeof tgTable>): HTMLElement {
  const table = tgTable(...parts)
  table.classList.add('ph-wrapped')
  return table
}

export function createLegend(entries: readonly { name: string; tone: Tone }[]): HTMLElement {
  return h(
    '.legend',
    {},
    entries.map(({ name, tone }) =>
      h('span', {}, h('i', { style: { background: toneCss(tone) } }), h('span', {}, writtenMath(name))),
    ),
  )
}

/** A name after a dot of a CSS colour, the one that it has in the scene. */
export function withSwatch(name: string, color: string): HTMLElement {
  return h('span.ph-swatched', {}, h('i', { style: { background: color } }), name)
}

/**
 * The section "Energía": one bar shared by the forms that the energy has taken, and a row for each. One that is `apart`,
 * such as the work put in, has its row but no share.
 */
export function createEnergyBars(forms: readonly { name: string; tone: Tone; apart?: boolean }[]) {
  const parts = forms.map(({ name, tone, apart = false }) => {
    const fill = () => h('i', { style: { background: toneCss(tone) } })
    const [share, bar, value] = [fill(), fill(), h('span')]
    const row = h('.ph-energy-row', {}, h('span', {}, name), h('.ph-bar', {}, bar), value)
    return { apart, share, bar, value, row }
  })
  const shares = parts.filter(({ apart }) => !apart).map(({ share }) => share)
  return {
    el: tgSection('Energía', h('.ph-bar.is-total', {}, shares), ...parts.map(({ row }) => row)),
    /** In joules, in the order of the forms; null hides a row. Ten calls a second do: the bars glide between them. */
    set(energies: readonly (number | null)[]) {
      const total = parts.reduce((sum, { apart }, at) => sum + (apart ? 0 : (energies[at] ?? 0)), 0)
      let taken = 0
      for (const [at, { apart, share, bar, value, row }] of parts.entries()) {
        const energy = energies[at] ?? 0
        const fraction = total > 0 ? Math.min(1, Math.abs(energy) / total) : 0
        row.hidden = energies[at] === null
        bar.style.transform = `scaleX(${fraction})`
        share.style.transform = `translateX(${100 * taken}%) scaleX(${fraction})`
        if (!apart) taken += fraction
        setText(value, formatMeasure(energy, 'J', 3))
      }
    },
  }
}

/** Leaves alone a text that has not changed, and with it what the user has selected. */
export function setText(el: Element, text: string): void {
  if (el.textContent !== writtenNumbers(text)) el.replaceChildren(...writtenMath(text))
}
