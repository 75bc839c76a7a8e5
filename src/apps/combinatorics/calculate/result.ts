/*
 * Turns an exact count and its listing into blocks, and builds the views inside them. resultBlocks
 * needs only the count, so it can be shown at once; caseBlocks waits for the listing. The views
 * are made in callbacks given to drawing, so composing the blocks doesn't touch ctx. Long numbers
 * and long cases are cut for display, while copying works on the full text.
 */
import type { CaseListing } from '../../../domain/counting/listing.ts'
import { bigIntLatex, digitCount, groupDigits } from '../../../domain/counting/numbers.ts'
import type { CountResult } from '../../../domain/counting/result.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { card, drawing, fold, note, paragraphOf } from '../../../kit/frames/kit/blocks.ts'
import { kitButton } from '../../../kit/frames/kit/kit-form.ts'
import { createWindowedRows } from '../../../kit/windowed-rows.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { copyToClipboard } from '../../../shell/ui/clipboard.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconCopy } from '../../../shell/ui/icons.ts'

/**
 * A fraction, where a den of 1n marks a whole number. The minus sign belongs in num, the only part
 * whose sign is looked at.
 */
export interface Exact {
  num: bigint
  den: bigint
}

export const exactText = ({ num, den }: Exact) =>
  groupDigits(num) + (den === 1n ? '' : `/${groupDigits(den)}`)

/**
 * The limit lies above the 150 characters that a cut text keeps, so a cut hides at least eleven of
 * them. Separators between digits count too.
 */
const isLong = (text: string) => text.length > 160
const inPowers = (value: bigint) => writeNumber(value, { digits: 6, notation: 'sci' }).text

const formula = (latex: string) => paragraphOf('cmb-formula')({ latex: `\\displaystyle ${latex}` })

/** The number, its formula and its steps. */
export function resultBlocks(ctx: AppContext, value: Exact, count: CountResult, steps: () => Element) {
  const { num, den } = value
  const full = exactText(value)
  const isCut = isLong(full)
  // A fraction gets its decimal value, and a whole number of more than six digits its length and a
  // power of ten. 34650 has five digits and gets no note.
  const about =
    den !== 1n
      ? `≈ ${approximately(value)}`
      : digitCount(num) > 6 && `${digitCount(num)} cifras · ≈ ${inPowers(num)}`
  return [
    card(
      null,
      drawing(() => totalView(ctx, value, isCut)),
      about && note(about),
      isCut && drawing(() => wholeButton(full)),
      formula(count.latexFormula),
      formula(count.latexSubstituted),
    ),
    fold('Pasos', () => [drawing(steps)], true),
  ]
}

/**
 * A note in the listing, such as an error or the lack of cases, takes the place of the sentence
 * with the numbers. The table is left out when there are no cases.
 */
export function caseBlocks(value: Exact, listing: CaseListing) {
  const shown = groupDigits(BigInt(listing.cases.length))
  const full = exactText(value)
  const total = isLong(full) ? `≈ ${inPowers(value.num)}` : full
  return [
    note(
      listing.note ??
        (listing.truncated
          ? `Casos: se muestran los primeros ${shown} de ${total}.`
          : `Casos: ${shown} (todos).`),
    ),
    listing.cases.length > 0 && drawing(() => caseList(listing)),
  ]
}

/** A fraction that is short enough is typeset. */
function totalView(ctx: AppContext, value: Exact, isCut: boolean) {
  const { num, den } = value
  const full = exactText(value)
  const big = h('.cmb-big', {}, isCut ? `${full.slice(0, 150)}…` : full)
  if (den !== 1n && !isCut) {
    // The sign is written before the fraction and not in its numerator.
    const sign = num < 0n ? '-' : ''
    ctx.renderLatex(
      big,
      `\\displaystyle ${sign}\\frac{${bigIntLatex(num < 0n ? -num : num)}}{${bigIntLatex(den)}}`,
    )
  }
  const copy = iconButton(iconCopy, 'Copiar el resultado')
  copy.onclick = async () => {
    // Takes the whole value even when the display is cut, without the thin spaces between groups,
    // so that it can be pasted as a number.
    if (await copyToClipboard(full.replaceAll('\u2009', ''))) ctx.toast('Resultado copiado.', 'ok')
    else ctx.toast('No se pudo copiar.', 'error')
  }
  return h('.cmb-total', {}, big, copy)
}

/**
 * The number is looked up from the button's parent, so both must be drawn within that element. The
 * button goes last, because once removed it has no parent to search.
 */
function wholeButton(full: string) {
  const button = kitButton('ver todas las cifras', show, 'ghost')
  function show() {
    button.parentElement!.querySelector('.cmb-big')!.replaceWith(h('.cmb-big.is-whole', {}, full))
    button.remove()
  }
  return button
}

/** To twelve digits, also beyond the range of doubles. */
function approximately({ num, den }: Exact): string {
  // Bigint division drops the fraction, so 1/3 would be 0. The shift leaves at least twenty digits
  // in the quotient: for 1/3 it is 20 + 1 - 1 = 20, which gives twenty threes with the exponent
  // -20. A numerator that is long enough needs no shift.
  const shift = Math.max(0, 20 + digitCount(den) - digitCount(num))
  const scaled = (num * 10n ** BigInt(shift)) / den
  return writeNumber(`${scaled}e-${shift}`, { digits: 12, full: [-6, 12] }).text
}

/** Of one row. */
const MOST_NAMES = 60

function caseList({ cases, shape }: CaseListing): HTMLElement {
  const chip = (text: string | number) => h('span.cmb-chip', {}, text)
  const cut = <Item>(items: Item[], most: number, view: (item: Item) => HTMLElement) => [
    ...items.slice(0, most).map(view),
    items.length > most && '…',
  ]
  // One chip for many signs, up to 4 · 60 = 240 of them, instead of an element for each.
  const line = (signs: (string | number)[], gap: string) =>
    chip(signs.slice(0, 4 * MOST_NAMES).join(gap) + (signs.length > 4 * MOST_NAMES ? '…' : ''))
  function view(item: (typeof cases)[number]) {
    // Spreading splits by code points, so a cut can't fall inside a surrogate pair.
    if (typeof item === 'string') return [line([...item], '')]
    if (shape === 'blocks')
      return cut(item as string[][], MOST_NAMES, (block) =>
        h('span.cmb-block', {}, cut(block, MOST_NAMES, chip)),
      )
    const names = item as (string | number)[]
    if (!names.length) return [chip('∅')]
    // More than seven short names share one chip: the eleven letters of MIIIISSSSPP do, while A,
    // B, C get one each. An emoji of a single code point outside the basic plane has length 2 and
    // still counts as short.
    return names.length > 7 && names.every((name) => `${name}`.length <= 2)
      ? [line(names, '\u2009')]
      : cut(names, MOST_NAMES, chip)
  }
  const body = h('tbody')
  const el = h(
    '.table-scroll.is-tall.cmb-cases',
    { tabindex: 0 },
    h('table', { 'aria-label': 'Listado de casos' }, body),
  )
  // A row is built from its index, so the cases aren't turned into elements here all at once.
  // Index 0 is shown as #1.
  createWindowedRows(el, body, (at) =>
    h('tr', {}, h('th', { scope: 'row' }, `#${at + 1}`), h('td', {}, view(cases[at]!))),
  ).show(cases.length)
  return el
}
