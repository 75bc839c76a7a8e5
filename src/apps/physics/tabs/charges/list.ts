/*
 * Builds the panel section in which charges and the test charge are typed, flipped, removed or
 * centred. Rows hold no charge of their own: each looks its item up in the settings whenever it is
 * needed, by index for the list. Typed text is parsed, handed to the editor and written into the
 * settings from there, and the lab's watcher then brings the rows in line through their `follow`.
 * A refused text goes no further than its row, which shows the reason.
 */
import { demand } from '../../../../domain/physics/checks.ts'
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { textInput } from '../../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import { tgButton, tgError, tgNote, tgRow, tgSection } from '../../../../kit/frames/tool-parts.ts'
import { readValue } from '../../../../kit/written-value.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { typedNumber } from '../../kit/format.ts'
import { setText, withSwatch } from '../../kit/readouts.ts'
import { toneCss } from '../../kit/tones.ts'
import type { ChargesLab, Editor } from './editor.ts'
import {
  COULOMBS,
  chargeName,
  chargeTone,
  formatCharge,
  type Item,
  LARGEST,
  readChargeText,
} from './settings.ts'

/** A row of fields for each charge and one for the test charge. The rows stay, and follow the settings. `moved` is told of typed places. */
export function createChargeList(
  lab: ChargesLab,
  editor: Editor,
  refresh: () => void,
  moved: () => void,
): HTMLDetailsElement {
  const { settings } = lab
  const rows: ReturnType<typeof createRow>[] = []
  const body = saidAs(h('div'), {
    name: 'Cargas',
    // Past three charges the group gives their number and the charge rows give an empty value.
    // With two charges it is the other way round: the group's value is empty and each row gives
    // charge and place.
    value: () => (settings.list.length > MOST_SAID ? String(settings.list.length) : ''),
  })

  // Name and colour are fixed by the index, while the charge is looked up at each use. After the
  // second of three charges is removed, the third row goes and the second row shows what used to
  // be the third charge.
  function chargeRow(at: number) {
    const [name, charge] = [chargeName(at), () => settings.list[at]!]
    const remove = tgButton('✕', () => editor.remove(charge()), { title: `Borrar ${name}` })
    remove.dataset.once = ''
    return createRow(lab, editor, charge, withSwatch(name, toneCss(chargeTone(at))), `q${at + 1}`, moved, [
      tgButton('±', () => editor.edit(charge(), { q: -charge().q }), {
        title: `Cambiar el signo de ${name}`,
      }),
      remove,
    ])
  }
  // The plain mean of the positions, not weighted by charge: x of -2 and 2 gives 0 whatever their
  // q. An empty list is passed over, since 0 / 0 would make the place NaN.
  function centre() {
    const { list, test } = settings
    const mean = (axis: 'x' | 'y') => list.reduce((sum, charge) => sum + charge[axis], 0) / list.length
    if (list.length) editor.edit(test, { x: mean('x'), y: mean('y') })
  }
  const testRow = createRow(
    lab,
    editor,
    () => settings.test,
    withSwatch('q₀', toneCss('warn')),
    'q₀',
    moved,
    [tgButton('Al centro', centre, { title: 'Llevar q₀ al centro geométrico de las cargas' })],
  )
  // Surplus rows must go before any row follows: past the end of the list their lookup gives
  // undefined, and reading `q` from it would throw. New rows are appended, so row and charge keep
  // the same index.
  lab.watch(() => {
    const { length } = settings.list
    for (const { el } of rows.splice(length)) el.remove()
    while (rows.length < length) {
      rows.push(chargeRow(rows.length))
      body.append(rows.at(-1)!.el)
    }
    for (const row of [...rows, testRow]) row.follow()
  })

  const clear = tgButton('Vaciar', () => editor.place([]), { title: 'Quitar todas las cargas' })
  return tgSection(
    'Cargas y carga de prueba',
    tgRow(
      unsaid(lab.segmented('unit', 'Unidad de carga', refresh)),
      unsaid(lab.segmented('len', 'Unidad de longitud', refresh)),
    ),
    body,
    tgRow(
      tgButton('+ Añadir carga', editor.addNearby),
      lab.showWhen(() => settings.list.length > 0, clear),
    ),
    testRow.el,
    tgNote(
      'Escribe la carga en la unidad elegida (2, -3) o con prefijo (-3n, 2µ). Las coordenadas aceptan expresiones (sqrt(3), 2/3).',
    ),
  )
}

function createRow(
  { settings }: ChargesLab,
  editor: Editor,
  item: () => Item,
  title: HTMLElement,
  name: string,
  moved: () => void,
  buttons: HTMLElement[],
) {
  const [unit, len] = [h('span'), h('span')]
  const refusal = Object.assign(tgError(''), { hidden: true })
  function field(key: 'q' | 'x' | 'y') {
    const input = textInput(`${key} de ${name}`, '', { class: 'tg-in' })
    // The text last written from the settings. A field counts as edited while its input differs
    // from it.
    let shown = ''
    const markEdit = () => input.toggleAttribute('data-edited', input.value !== shown)
    function write(text: string) {
      input.value = shown = text
      markEdit()
      if (input.ariaInvalid) refusal.hidden = true
      input.ariaInvalid = null
    }
    input.addEventListener('input', markEdit)
    input.addEventListener('change', () => {
      // What is shown is rounded: entering it again must not move a charge off its exact place.
      if (input.value === shown) return write(shown)
      const text = input.value
      try {
        const value = key === 'q' ? readChargeText(text, settings.unit) : readCoordinate(text, settings.len)
        // Forgetting the shown text makes the next `follow` write the field even if the number is
        // the same: `2.0` typed over `2` turns back into `2`.
        shown = ''
        editor.edit(item(), { [key]: value })
        if (key !== 'q') moved()
      } catch (error) {
        // When parsing refuses the text, the settings and `shown` are as before, so a later
        // `follow` leaves the faulty text in place until the value or the row's item changes.
        input.ariaInvalid = 'true'
        Object.assign(refusal, { hidden: false, textContent: (error as Error).message })
      }
    })
    // The charge is turned from coulombs into the chosen unit, -3e-6 in µC giving -3; coordinates
    // are already in theirs. `isOther` forces the write, so that text typed for one charge is not
    // left standing for another.
    function follow(isOther: boolean) {
      const value = item()[key] / (key === 'q' ? COULOMBS[settings.unit] : 1)
      const text = typedNumber(value, 5)
      if (isOther || text !== shown) write(text)
    }
    return { input: unsaid(input), follow }
  }
  function placed() {
    const { q, x, y } = item()
    return `${formatCharge(q, settings.unit)} en (${formatDecimal(x)}; ${formatDecimal(y)}) ${settings.len}`
  }
  const [q, x, y] = [field('q'), field('x'), field('y')]
  // A click on a button does not select here. The button's own handler has run by the time the
  // click bubbles up, and after a removal this index may hold another charge or none.
  const select = () => editor.select(item())
  const el = h(
    '.ch-row',
    { onfocusin: select, onclick: ({ target }: Event) => (target as Element).closest('button') || select() },
    h('span', {}, title, q.input, unit),
    h('span', {}, buttons),
    h('span', {}, 'x', x.input, 'y', y.input, len),
    refusal,
  )
  saidAs(el, {
    name: title.textContent,
    value: () => ('id' in item() && settings.list.length > MOST_SAID ? '' : placed()),
  })
  let followed: Item | undefined
  // Items are compared by identity, not by value: two charges with equal numbers still count as
  // different.
  function follow() {
    const isOther = item() !== followed
    followed = item()
    for (const { follow } of [q, x, y]) follow(isOther)
    // The label must be set before `unit` gets its new text, because the difference between the
    // two is what tells that the unit has changed. At first `unit` is empty, so the first call
    // sets the label too.
    if (unit.textContent !== settings.unit) q.input.ariaLabel = `Valor de ${name} en ${settings.unit}`
    setText(unit, settings.unit)
    setText(len, settings.len)
    // Charges of the list have an `id` and the test charge has none, so the sign is marked on list
    // rows alone.
    if ('id' in item()) el.dataset.sign = item().q > 0 ? '+' : '-'
    el.ariaCurrent = String(editor.selected() === item())
  }
  return { el, follow }
}

/** More are told of by their number. */
const MOST_SAID = 3

/**
 * Refuses text that gives no number and numbers beyond ±1e15, such as 2e15. The message thrown
 * here is what the row shows.
 */
function readCoordinate(text: string, unit: string): number {
  const value = readValue(text, unit)
  demand(
    value !== null && Math.abs(value) <= LARGEST,
    'La coordenada debe ser un número (p. ej. 1,5 o sqrt(3)).',
  )
  return value
}
