import { ArrowUpDown } from 'lucide'
import { UNIT_FAMILIES, unitDisplayName, unitFamilyById } from '../../../domain/quantities/units/families.ts'
import { parseUnit } from '../../../domain/quantities/units/unit.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { optionElements } from '../../../kit/frames/controls.ts'
import { cycleFocus } from '../../../kit/frames/focus.ts'
import { type TgTab, tgFill, tgSelect, tgTextField } from '../../../kit/frames/tool-frame.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconStar } from '../../../shell/ui/icons.ts'
import { areReciprocal, conversionLine, convert, readValue } from '../conversion.ts'
import { type InsertInCalc, MAX_FAVORITES, MAX_LENGTH, type UnitsApi } from '../state.ts'

interface Conversion {
  family: string
  from: string
  to: string
}

export function createConvertTab(
  { ctx, state: { convert: state }, persist }: UnitsApi,
  insertInCalc: InsertInCalc,
): TgTab {
  state.favorites = state.favorites.filter(({ family, from, to }) =>
    [from, to].every((unit) => unitsOf(family).includes(unit)),
  )
  const families = UNIT_FAMILIES.map(({ id, name }) => [id, name] as const)
  const family = tgSelect('Magnitud', families, state.family, (family) => choose({ family }))
  const value = tgTextField('Valor', state.value, write, { live: true })
  const from = tgSelect<string>('Unidad de origen', [], '', (from) => choose({ from }))
  const to = tgSelect<string>('en', [], '', (to) => choose({ to }))
  const input = Object.assign(value.control as HTMLInputElement, {
    inputMode: 'decimal',
    maxLength: MAX_LENGTH,
  })
  to.control!.ariaLabel = 'Unidad de destino'
  const ring = [family, value, from, to].map(({ control }) => control!)
  const swapButton = iconButton(ArrowUpDown, 'Intercambiar unidades')
  const star = iconButton(iconStar, 'Guardar en favoritos', { pressed: false })
  swapButton.onclick = swap
  star.onclick = toggleFavorite
  const [result, detail] = [h('p.un-result', { 'aria-live': 'polite' }), h('p.note')]
  const favorites = h('.un-chips')
  const equivalences = h('.un-equivalences', { role: 'group', 'aria-label': 'Equivalencias' })
  let listed = ''
  const rows = new Map<string, { button: HTMLElement; number: HTMLElement }>()

  const isCurrent = (one: Conversion) =>
    one.family === state.family && one.from === state.from && one.to === state.to

  function write(text: string) {
    state.value = text
    choose({})
  }
  function swap() {
    choose({ from: state.to, to: state.from })
  }
  function choose(change: Partial<Conversion>) {
    Object.assign(state, change)
    const units = unitsOf(state.family)
    if (!units.includes(state.from)) state.from = units[0]!
    if (!units.includes(state.to)) state.to = units[1] ?? units[0]!
    if (listed !== state.family) list(units)
    family.set(state.family)
    from.set(state.from)
    to.set(state.to)
    star.ariaPressed = String(state.favorites.some(isCurrent))
    persist()
    recompute()
  }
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
        onclick: () => choose({ to: unit }),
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
    const inUnit = (unit: string) => attempt(() => convert(readValue(state.value), state.from, unit))
    const converted = inUnit(state.to)
    result.textContent = converted instanceof Error ? '—' : converted.text
    detail.textContent = converted instanceof Error ? converted.message : rateText(state)
    for (const [unit, { button, number }] of rows) {
      const equivalent = inUnit(unit)
      button.hidden = equivalent instanceof Error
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
        { type: 'button', title: 'Usar este favorito', onclick: () => choose(one) },
        `${textOf(one.from)} → ${textOf(one.to)}`,
      )
    tgFill(favorites, state.favorites.map(chip))
  }
  function toggleFavorite() {
    const others = state.favorites.filter((one) => !isCurrent(one))
    const isNew = others.length === state.favorites.length
    const current = { family: state.family, from: state.from, to: state.to }
    state.favorites = isNew ? [current, ...others].slice(0, MAX_FAVORITES) : others
    showFavorites()
    choose({})
    ctx.toast(isNew ? 'Guardado en favoritos' : 'Quitado de favoritos', 'ok')
  }
  function send() {
    const line = attempt(() => conversionLine(state.value, state.from, state.to))
    if (line instanceof Error) ctx.toast(line.message, 'error')
    else insertInCalc(line)
  }
  showFavorites()
  choose({})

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
      if (action === 'enter')
        return !document.activeElement?.matches('button[data-walked]') && cycleFocus(ring, 1)
      if (action !== 'esc') return false
      value.set('')
      write('')
      input.focus()
      return true
    },
    menu: () => [
      { label: 'Intercambiar unidades', run: swap },
      {
        label: state.favorites.some(isCurrent) ? 'Quitar de favoritos' : 'Guardar en favoritos',
        run: toggleFavorite,
      },
      { label: 'Enviar a Calcular', run: send },
      optionsMenu('Magnitud', families, (family) => choose({ family })),
    ],
  }
}

const unitsOf = (family: string) => unitFamilyById(family)!.units
const textOf = (unit: string) => parseUnit(unit).text
/** Empty for a unit that has no name of its own. */
const nameOf = (unit: string) =>
  [unit, textOf(unit)].includes(unitDisplayName(unit)) ? '' : unitDisplayName(unit)

function rateText({ from, to }: Conversion): string {
  if ([from, to].some((unit) => parseUnit(unit).offset))
    return 'Escala con origen desplazado (temperatura absoluta).'
  if (areReciprocal(from, to)) return 'Son unidades inversas.'
  return `1 ${textOf(from)} = ${convert(1, from, to).text}`
}

function attempt<Value>(work: () => Value): Value | Error {
  try {
    return work()
  } catch (error) {
    return error as Error
  }
}
