/*
 * Converts a value between two units of one magnitude, and shows beside the answer the same value
 * in the other units of that magnitude. The fields, the swap, the favorites and the rows of
 * equivalences all end in change, which updates the state, brings the controls in line with it,
 * saves it and has recompute write the answers. The state is the source and the controls are
 * copies, so code that sets a field must also set the state. The lists of units and the rows are
 * rebuilt only when the magnitude changes.
 */
import { ArrowUpDown } from 'lucide'
import { UNIT_FAMILIES, unitDisplayName } from '../../../domain/quantities/units/families.ts'
import { parseUnit } from '../../../domain/quantities/units/unit.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { optionElements } from '../../../kit/frames/controls.ts'
import { cycleFocus } from '../../../kit/frames/focus.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { type TgTab, tgFill, tgSelect, tgTextField } from '../../../kit/frames/tool-frame.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconStar } from '../../../shell/ui/icons.ts'
import {
  type Conversion,
  choose,
  conversionLine,
  favoriteAt,
  rateText,
  toggleFavorite,
  unitsOf,
  valueIn,
  valueNote,
  withTypedUnits,
} from '../conversion.ts'
import { type InsertInCalc, MAX_LENGTH, type UnitsApi } from '../state.ts'

export function createConvertTab(
  { ctx, state: { convert: state }, persist }: UnitsApi,
  insertInCalc: InsertInCalc,
): TgTab {
  // A saved favorite goes if either of its units is not among those of its family, since its chip
  // could not be used. This runs before the chips are first drawn, and the first change saves the
  // shorter list.
  state.favorites = state.favorites.filter(({ family, from, to }) =>
    [from, to].every((unit) => unitsOf(family).includes(unit)),
  )
  const families = UNIT_FAMILIES.map(({ id, name }) => [id, name] as const)
  const family = tgSelect('Magnitud', families, state.family, (family) => change({ family }))
  const value = tgTextField('Valor', state.value, write, { live: true })
  const from = tgSelect<string>('Unidad de origen', [], '', (from) => change({ from }))
  const to = tgSelect<string>('en', [], '', (to) => change({ to }))
  const input = Object.assign(value.control as HTMLInputElement, {
    inputMode: 'decimal',
    maxLength: MAX_LENGTH,
  })
  // Not before it is finished: 90 km is on the way to 90 km/h.
  input.addEventListener('blur', () => {
    const { family, from, to, value: number } = withTypedUnits(state)
    // The same value means that no unit was taken out of the text, so there is nothing to move
    // into the lists.
    if (number === state.value) return
    value.set(number)
    // Set before change, which computes the answer from state.value. With the old text still
    // there, the typed unit would be read again.
    state.value = number
    change({ family, from, ...(to !== state.to && { to }) })
  })
  to.control!.ariaLabel = 'Unidad de destino'
  saidAs(value, { unit: () => textOf(state.from) })
  for (const list of [family, from, to]) unsaid(list)
  // The order in which enter walks through the fields.
  const ring = [family, value, from, to].map(({ control }) => control!)
  const swapButton = iconButton(ArrowUpDown, 'Intercambiar unidades')
  const star = iconButton(iconStar, 'Guardar en favoritos', { pressed: false })
  swapButton.onclick = swap
  star.onclick = switchFavorite
  const [result, detail] = [h('p.un-result', { 'aria-live': 'polite' }), h('p.note')]
  const favorites = h('.un-chips')
  const equivalences = h('.un-equivalences', { role: 'group', 'aria-label': 'Equivalencias' })
  // The family whose units the two lists and the rows hold now. While it equals state.family,
  // change leaves them standing.
  let listed = ''
  const rows = new Map<string, { button: HTMLElement; number: HTMLElement }>()

  function write(text: string) {
    state.value = text
    change({})
  }
  function swap() {
    change({ from: state.to, to: state.from })
  }
  // Takes just the fields that change; an empty object means that the controls and answers are to
  // be renewed.
  function change(conversion: Partial<Conversion>) {
    const { family: wanted = state.family } = conversion
    const isOther = wanted !== state.family
    // The units being left are noted under the old family before choose writes the new one. Going
    // from longitud with m and ft to another magnitude and back thus brings m and ft again.
    if (isOther) state.others[state.family] = { from: state.from, to: state.to }
    // The remembered units fill in when just the family was chosen. A favorite brings its own
    // from, so it is taken as it is. A family not visited before has nothing remembered, and
    // spreading undefined adds nothing.
    choose(state, isOther && !conversion.from ? { ...state.others[wanted], ...conversion } : conversion)
    // Has to come before from.set and to.set, as a select cannot show a value that is not yet
    // among its options.
    if (listed !== state.family) list(unitsOf(state.family))
    family.set(state.family)
    from.set(state.from)
    to.set(state.to)
    star.ariaPressed = String(favoriteAt(state) >= 0)
    persist()
    recompute()
  }
  // Builds the options and the rows with names alone; the numbers come from recompute, which
  // change calls afterwards.
  function list(units: readonly string[]) {
    listed = state.family
    const options = units.map(
      (unit) => [unit, [textOf(unit), nameOf(unit)].filter(Boolean).join(' · ')] as const,
    )
    for (const { control } of [from, to]) control!.replaceChildren(...optionElements(options))
    rows.clear()
    for (const unit of units) {
      const number = h('b')
      const attributes = {
        type: 'button',
        title: 'Convertir a esta unidad',
        onclick: () => change({ to: unit }),
      }
      const button = h(
        'button',
        attributes,
        h('span', {}, number, ` ${textOf(unit)}`),
        h('small', {}, nameOf(unit)),
      )
      rows.set(unit, { button, number })
    }
    equivalences.replaceChildren(...[...rows.values()].map(({ button }) => button))
  }
  function recompute() {
    // The target comes from the typed text when that names one, so an answer is right while
    // typing, before blur has moved the unit into the list.
    const answer = valueIn(state, withTypedUnits(state).to)
    result.textContent = answer instanceof Error ? '—' : answer.text
    const rate = answer instanceof Error ? '' : h('span.un-rate', {}, rateText(state))
    detail.replaceChildren(answer instanceof Error ? answer.message : valueNote(state), ' ', rate)
    // The rows are updated in place, so typing changes the numbers without replacing the buttons
    // or taking the focus from them.
    for (const [unit, { button, number }] of rows) {
      const equivalent = valueIn(state, unit)
      // Hidden if the main answer fails, or if just this unit cannot take the value; the other
      // rows stay.
      button.hidden = answer instanceof Error || equivalent instanceof Error
      button.ariaPressed = String(unit === state.to)
      if (!(equivalent instanceof Error))
        number.textContent = writeNumber(equivalent.value, { full: [-5, 12] }).text
    }
  }
  function showFavorites() {
    favorites.hidden = !state.favorites.length
    const chip = (one: Conversion) =>
      h(
        'button.chip',
        { type: 'button', title: 'Usar este favorito', onclick: () => change(one) },
        `${textOf(one.from)} → ${textOf(one.to)}`,
      )
    tgFill(favorites, state.favorites.map(chip))
  }
  // The toggle comes first, since change reads the star from the favorites and saves them, and the
  // toast tells what the toggle left behind.
  function switchFavorite() {
    toggleFavorite(state)
    showFavorites()
    change({})
    ctx.toast(favoriteAt(state) >= 0 ? 'Guardado en favoritos' : 'Quitado de favoritos', 'ok')
  }
  function send() {
    try {
      const { value, from, to } = withTypedUnits(state)
      // The line is made before insertInCalc is called, so a value that cannot be written as a
      // line ends in a toast and leaves Calcular untouched.
      insertInCalc(conversionLine(value, from, to))
    } catch (error) {
      ctx.toast((error as Error).message, 'error')
    }
  }
  showFavorites()
  change({})

  return {
    el: h(
      '.un-convert',
      {},
      h('.un-fields', {}, family, value, from, to),
      h('.un-answer.held', {}, swapButton, h('div', {}, result, detail), star),
      favorites,
      equivalences,
    ),
    render() {},
    handleKey({ action }) {
      // Enter goes on to the next field of the ring, except on a button marked data-walked, where
      // the result is false and the key is left unhandled.
      if (action === 'enter')
        return !document.activeElement?.matches('button[data-walked]') && cycleFocus(ring, 1)
      if (action !== 'esc') return false
      // Two steps, because set empties the field and write empties the state and renews the
      // answers.
      value.set('')
      write('')
      input.focus()
      return true
    },
    menu: () => [
      { label: 'Intercambiar unidades', run: swap },
      {
        label: favoriteAt(state) >= 0 ? 'Quitar de favoritos' : 'Guardar en favoritos',
        run: switchFavorite,
      },
      { label: 'Enviar a Calcular', run: send },
      optionsMenu('Magnitud', families, (family) => change({ family })),
    ],
  }
}

/**
 * The unit as it is shown; the state and the option values keep the plain name.
 */
const textOf = (unit: string) => parseUnit(unit).text
/** Empty for a unit that has no name of its own. */
const nameOf = (unit: string) =>
  [unit, textOf(unit)].includes(unitDisplayName(unit)) ? '' : unitDisplayName(unit)
