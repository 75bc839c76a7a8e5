import { demand } from '../../../../domain/physics/checks.ts'
import {
  freeVariables,
  GasTable,
  setsTemperature,
  setsVolume,
} from '../../../../domain/physics/heat/ideal-gas.ts'
import { rowById } from '../../../../domain/physics/row-by-id.ts'
import { readNumber } from '../../../../engines/typed/numbers.ts'
import { tgRow, tgSelect, tgSlider, tgTextField } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { isOfThisProblem } from '../../../../shell/writing/problem.ts'
import { typedNumber } from '../../kit/format.ts'
import type { Lab } from '../../kit/lab.ts'
import { createLaterUnits } from '../../kit/later-units.ts'
import { setText } from '../../kit/readouts.ts'
import {
  canBeIn,
  displayUnit,
  type Process,
  readMeasure,
  resultOf,
  unknownOf,
  type Variable,
  withFinal,
  withInitial,
  withUnit,
} from './process.ts'
import { type FIELDS, type Settings, UNITS } from './settings.ts'

type GasLab = Lab<typeof FIELDS>
type Value = Settings['written'][number]

interface Actions {
  /** Solves anew, with new ranges. */
  restart(): void
  /** Moves a final value within its range. */
  setFinal(variable: 'V' | 'T', value: number): void
}
interface Form extends Actions {
  /** Somebody writes a value, perhaps with its unit. */
  note(value: Value, hasUnit?: boolean): void
  /** Where a number cannot be in the unit of the last problem, as 25 in kelvins, at which air is liquid, it is in the usual one. */
  leaveUnit(value: Value, number: number): void
  /** A process needs no amount: that of the last gas would give this one its temperature. */
  leaveAmount(): void
}

/** The initial state with its amount, the gas and the final values. They `follow` each process, or the lack of one. */
export function createGasControls(lab: GasLab, actions: Actions) {
  const units = createLaterUnits<Value>()
  function chooseUnit(variable: 'P' | 'V' | 'T', unit: string) {
    for (const { settle } of [...initial, ...exact]) settle()
    const meant = units.choose(lists[variable].control!, (value) => canBeIn(lab.settings, value, unit))
    lab.assign(withUnit(lab.settings, variable, unit, meant))
    actions.restart()
  }
  const listOf = (variable: 'P' | 'V' | 'T') => unitList(lab, variable, (unit) => chooseUnit(variable, unit))
  const lists = { P: listOf('P'), V: listOf('V'), T: listOf('T') }
  /** The fields whose value brought its unit with it. */
  const withUnits = new Set<Value>()
  const form: Form = {
    ...actions,
    note(value, hasUnit = value === 'n1') {
      units.written(value, hasUnit ? undefined : lists[value[0] as 'P' | 'V' | 'T'].control!)
      if (hasUnit) withUnits.add(value)
      else withUnits.delete(value)
    },
    leaveUnit(value, number) {
      const variable = value[0] as 'P' | 'V' | 'T'
      const sizeIn = (unit: string) => displayUnit(unit).toSI(number)
      const least = variable === 'T' ? rowById(GasTable, lab.settings.gas).coldest : 0
      if (!hasOldUnit(value) || sizeIn(lab.settings[`u${variable}`]) > least) return
      const usual = UNITS[variable][0]!
      if (sizeIn(usual) > 0) chooseUnit(variable, usual)
    },
    leaveAmount() {
      const now = fields.filter(isNew).map(({ value }) => value)
      const isProcess =
        now.some((one) => one.endsWith('2')) && now.filter((one) => one.endsWith('1')).length > 1
      if (isProcess && !now.includes('n1'))
        lab.assign({ written: lab.settings.written.filter((one) => one !== 'n1') })
    },
  }
  const initial = (['P', 'V', 'T', 'n'] as const).map((variable) =>
    initialValue(lab, variable, form, variable === 'n' ? undefined : lists[variable]),
  )
  const sliders = (['V', 'T'] as const).map((variable) => finalSlider(lab, variable, actions))
  const exact = (['V', 'T', 'P'] as const).map((variable) => finalValue(lab, variable, form))
  const initialRow = tgRow(
    initial.map(({ el }) => el),
    lab.select('gas', 'Gas', actions.restart),
  )
  const fields = [...initial, ...exact]
  const isNew = ({ input }: (typeof fields)[number]) => isOfThisProblem(input)
  /** It was chosen in its list for the last problem. */
  function hasOldUnit(value: Value) {
    if (value === 'n1') return false
    const list = lists[value[0] as 'P' | 'V' | 'T'].control as HTMLSelectElement
    const isGiven = fields.some(
      (field) => field.value[0] === value[0] && withUnits.has(field.value) && isNew(field),
    )
    return list.selectedIndex > 0 && !isOfThisProblem(list) && !isGiven
  }
  // Who goes on to the next field must not be scrolled away to the stage.
  initialRow.addEventListener('change', (event) => event.stopPropagation())
  return {
    rows: [initialRow, ...sliders.map(({ el }) => el), tgRow(exact.map(({ el }) => el))],
    follow(process?: Process) {
      for (const control of [...sliders, ...fields]) control.follow(process)
    },
    /** The values that nobody has written for this problem, or not with their unit, once another one was. */
    older(): Value[] {
      if (!fields.some(isNew)) return []
      return fields.filter((field) => !isNew(field) || hasOldUnit(field.value)).map(({ value }) => value)
    },
  }
}

function initialValue(lab: GasLab, variable: Variable, form: Form, units?: HTMLElement) {
  const { settings } = lab
  const label = variable === 'n' ? 'n (mol)' : `${variable}₁`
  const field = valueField(lab, `${variable}1`, label, form, (text) =>
    lab.assign(withInitial(settings, variable, text)),
  )
  if (variable === 'n')
    field.el.title = 'Cantidad de gas en moles (cambia V₁, o lo que lleve más tiempo sin escribirse)'
  return {
    ...field,
    el: units ? h('.gs-pair', {}, field.el, units) : field.el,
    follow(process?: Process) {
      if (unknownOf(settings) !== variable) return field.show(settings[`${variable}1`], false)
      const { s1, n, units } = process ?? {}
      const value = variable === 'n' ? n : units?.[variable].of(s1![variable])
      field.show(value === undefined ? '' : typedNumber(value, 5), true)
    },
  }
}

function unitList(lab: GasLab, variable: 'P' | 'V' | 'T', choose: (unit: string) => void) {
  const { settings } = lab
  const symbols = UNITS[variable].map((id) => [id, displayUnit(id).symbol] as const)
  const list = tgSelect(`Unidad de ${NAMES[variable]}`, symbols, settings[`u${variable}`], choose)
  lab.watch(() => list.set(settings[`u${variable}`]))
  return list
}

function finalSlider(lab: GasLab, variable: 'V' | 'T', { setFinal }: Actions) {
  let unit = displayUnit(lab.settings[`u${variable}`])
  let [low, high] = [0, 1]
  const valueAt = (position: number) => low + ((high - low) * position) / POSITIONS
  const slide = (position: number) => setFinal(variable, valueAt(position))
  const positionOf = (value: number) => (POSITIONS * (value - low)) / (high - low)
  const slider = tgSlider(
    `${variable}₂`,
    0,
    0,
    POSITIONS,
    1,
    slide,
    (position) => unit.text(valueAt(position)),
    (shown) => positionOf(unit.toSI(shown)),
  )
  const isFree = () => (variable === 'V' ? setsVolume : setsTemperature)(lab.settings.law)
  return {
    el: lab.showWhen(isFree, h('.row.gs-final', {}, slider)),
    follow(process?: Process) {
      slider.hidden = !process
      if (!process) return
      unit = process.units[variable]
      ;[low, high] = process.ranges[variable]
      slider.set(positionOf(process.s2[variable]))
    },
  }
}

function finalValue(lab: GasLab, variable: 'P' | 'V' | 'T', form: Form) {
  const { settings } = lab
  const field = valueField(lab, `${variable}2`, `${variable}₂ exacto`, form, (text) => {
    const value = readMeasure(settings, variable, text)
    demand(!Number.isNaN(value), `Escribe ${FINALS[variable]} como un número.`)
    lab.assign(withFinal(settings, variable, value))
  })
  return {
    ...field,
    el: lab.showWhen(() => freeVariables(settings.law).includes(variable), field.el),
    follow(process?: Process) {
      const unit = displayUnit(settings[`u${variable}`])
      const follows = resultOf(settings) === variable
      const value = follows ? process?.s2[variable] : settings[`${variable}2`]
      const text = value === undefined ? '' : typedNumber(unit.of(value), follows ? 5 : 6)
      field.show(text, follows, ` (${unit.symbol})`)
    },
  }
}

/** A field for a value that is given, or `follows` from the others until somebody writes it. */
function valueField(
  { ctx }: GasLab,
  value: Value,
  label: string,
  { restart, note, leaveUnit, leaveAmount }: Form,
  write: (text: string) => void,
) {
  let isTyped = false
  function commit(text: string) {
    const isWritten = isTyped
    isTyped = false
    try {
      // Enter on what was only shown, perhaps rounded, gives nothing.
      if (isWritten) {
        const number = readNumber(text)
        if (number !== null) leaveUnit(value, number)
        write(text)
        if (number === null) note(value, true)
        leaveAmount()
      }
      restart()
      return true
    } catch (error) {
      ctx.toast((error as Error).message, 'error')
      return false
    }
  }
  const el = tgTextField(label, '', commit, { w: '84px' })
  const input = el.querySelector('input')!
  el.addEventListener('input', () => {
    isTyped = true
    note(value)
  })
  const settle = () => isTyped && commit(input.value)
  // Whoever types the very text that stood there has given it, though for the browser nothing has changed.
  el.addEventListener('focusout', settle)
  function show(text: string, follows: boolean, unit = '') {
    setText(el.firstElementChild!, label + unit)
    el.classList.toggle('gs-follows', follows)
    el.set(text)
  }
  return { el, show, settle, input, value }
}

const NAMES = { P: 'presión', V: 'volumen', T: 'temperatura' }
const FINALS = { P: 'la presión final', V: 'el volumen final', T: 'la temperatura final' }
const POSITIONS = 500
