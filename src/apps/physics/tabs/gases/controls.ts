/*
 * Builds the rows of fields, unit lists and sliders with which a gas process is set. What is typed
 * goes through `commit` into the lab's settings, and `restart` then solves anew; a slider instead
 * reports its value through `setFinal`. The way back is `follow`, which shows the solved process
 * in the same controls. The settings decide which fields are given and which follow, so `follow`
 * has to run after they change for the display to agree with them.
 */
import { demand } from '../../../../domain/physics/checks.ts'
import { freeVariables, setsTemperature, setsVolume } from '../../../../domain/physics/heat/ideal-gas.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import { noLongerCounts } from '../../../../kit/frames/only-latest.ts'
import { tgRow, tgSelect, tgSlider, tgTextField } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { typedNumber } from '../../kit/format.ts'
import type { Lab } from '../../kit/lab.ts'
import { setText } from '../../kit/readouts.ts'
import {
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
/**
 * The name of one value of a state, such as `V1` or `T2`, as listed in `settings.written`.
 */
type Value = Settings['written'][number]

interface Actions {
  /** Solves anew, with new ranges. */
  restart(): void
  /** Moves a final value within its range. */
  setFinal(variable: 'V' | 'T', value: number): void
}

/** The initial state with its amount, the gas and the final values. They `follow` each process, or the lack of one. */
export function createGasControls(lab: GasLab, actions: Actions) {
  function chooseUnit(variable: 'P' | 'V' | 'T', unit: string) {
    // A number still being typed was meant in the old unit, so it is committed before the unit
    // changes. Afterwards it would be read in the new one.
    for (const { settle } of fields) settle()
    lab.assign(withUnit(lab.settings, variable, unit))
    actions.restart()
  }
  const listOf = (variable: 'P' | 'V' | 'T') => unitList(lab, variable, (unit) => chooseUnit(variable, unit))
  const initial = (['P', 'V', 'T', 'n'] as const).map((variable) =>
    initialValue(lab, variable, actions, variable === 'n' ? undefined : listOf(variable)),
  )
  const sliders = (['V', 'T'] as const).map((variable) => finalSlider(lab, variable, actions))
  const exact = (['V', 'T', 'P'] as const).map((variable) => finalValue(lab, variable, actions))
  const initialRow = tgRow(
    initial.map(({ el }) => el),
    // Only the speeds depend on it, and they name it.
    unsaid(lab.select('gas', 'Gas', actions.restart)),
  )
  const fields = [...initial, ...exact]
  // Who goes on to the next field must not be scrolled away to the stage.
  initialRow.addEventListener('change', (event) => event.stopPropagation())
  return {
    rows: [initialRow, ...sliders.map(({ el }) => el), tgRow(exact.map(({ el }) => el))],
    // Without a process the sliders hide and the computed fields go blank, while given values stay
    // on show.
    follow(process?: Process) {
      for (const control of [...sliders, ...fields]) control.follow(process)
    },
  }
}

function initialValue(lab: GasLab, variable: Variable, actions: Actions, units?: HTMLElement) {
  const { settings } = lab
  const label = variable === 'n' ? 'n (mol)' : `${variable}₁`
  const field = valueField(lab, `${variable}1`, label, actions, (text) =>
    lab.assign(withInitial(settings, variable, text)),
  )
  if (variable === 'n')
    field.el.title = 'Cantidad de gas en moles (cambia V₁, o lo que lleve más tiempo sin escribirse)'
  return {
    ...field,
    el: units ? h('.gs-pair', {}, field.el, units) : field.el,
    follow(process?: Process) {
      // A given value is shown from the settings as it was written. Just the unknown one is filled
      // from the process, and marked as following.
      if (unknownOf(settings) !== variable) return field.show(settings[`${variable}1`], false)
      const { s1, n, units } = process ?? {}
      // Without a process `units` is undefined, and the optional chain then skips the call with
      // its argument, so `s1!` is not read.
      const value = variable === 'n' ? n : units?.[variable].of(s1![variable])
      field.show(value === undefined ? '' : typedNumber(value, 5), true)
    },
  }
}

function unitList(lab: GasLab, variable: 'P' | 'V' | 'T', choose: (unit: string) => void) {
  const { settings } = lab
  const symbols = UNITS[variable].map((id) => [id, displayUnit(id).symbol] as const)
  const list = tgSelect(`Unidad de ${NAMES[variable]}`, symbols, settings[`u${variable}`], choose)
  // The settings own the unit. Watching them keeps the list right when the unit changes by another
  // way than this list.
  lab.watch(() => list.set(settings[`u${variable}`]))
  return unsaid(list)
}

function finalSlider(lab: GasLab, variable: 'V' | 'T', { setFinal }: Actions) {
  let unit = displayUnit(lab.settings[`u${variable}`])
  // Limits in SI units, replaced by `follow`. The functions below read them when called, so they
  // work with the latest range.
  let [low, high] = [0, 1]
  // A range from 2 to 12 puts position 250 of 500 at 2 + 10 · 250 / 500 = 7, and `positionOf`
  // takes 7 back to 250.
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
    el: lab.showWhen(isFree, h('.row.gs-final', {}, unsaid(slider))),
    follow(process?: Process) {
      slider.hidden = !process
      if (!process) return
      // Unit and range have to be renewed before `set`, because `positionOf` and the slider's text
      // depend on them.
      unit = process.units[variable]
      ;[low, high] = process.ranges[variable]
      slider.set(positionOf(process.s2[variable]))
    },
  }
}

function finalValue(lab: GasLab, variable: 'P' | 'V' | 'T', actions: Actions) {
  const { settings } = lab
  const field = valueField(lab, `${variable}2`, `${variable}₂ exacto`, actions, (text) => {
    const value = readMeasure(settings, variable, text)
    // The message reaches the user through the `catch` in `commit`, and the settings keep their
    // former value.
    demand(!Number.isNaN(value), `Escribe ${FINALS[variable]} como un número.`)
    lab.assign(withFinal(settings, variable, value))
  })
  return {
    ...field,
    el: lab.showWhen(() => freeVariables(settings.law).includes(variable), field.el),
    follow(process?: Process) {
      const unit = displayUnit(settings[`u${variable}`])
      // The result of the law is taken from the solved process; the other final values come from
      // the settings. Both are converted to the chosen unit here, unlike the initial values, which
      // are kept as text.
      const follows = resultOf(settings) === variable
      const value = follows ? process?.s2[variable] : settings[`${variable}2`]
      const text = value === undefined ? '' : typedNumber(unit.of(value), follows ? 5 : 6)
      field.show(text, follows, ` (${unit.symbol})`)
    },
  }
}

/** A field for a value that is given, or `follows` from the others until somebody writes it. */
function valueField(
  { ctx, settings }: GasLab,
  value: Value,
  label: string,
  { restart }: Actions,
  write: (text: string) => void,
) {
  // `isTyped` says that there is input not yet committed. `isGiven` remembers whether the value
  // last shown was given, so that `show` can notice when it starts to follow.
  let [isTyped, isGiven] = [false, false]
  function commit(text: string) {
    const isWritten = isTyped
    // Cleared before `write` can fail, so that leaving the field after a refused Enter does not
    // commit the same text again and repeat the message.
    isTyped = false
    try {
      // Enter on what was only shown, perhaps rounded, gives nothing.
      if (isWritten) write(text)
      // Inside the `try`, so an error thrown while solving is shown like one in the text. It runs
      // even if nothing was written.
      restart()
      return true
    } catch (error) {
      ctx.toast((error as Error).message, 'error')
      return false
    }
  }
  const el = tgTextField(label, '', commit, { w: '84px' })
  const input = el.querySelector('input')!
  el.addEventListener('input', () => (isTyped = true))
  // After Enter `isTyped` is false, so the `focusout` that follows does nothing.
  const settle = () => isTyped && commit(input.value)
  // Whoever types the very text that stood there has given it, though for the browser nothing has changed.
  el.addEventListener('focusout', settle)
  function show(text: string, follows: boolean, unit = '') {
    // This compares with the previous state, so it must come before `isGiven` is renewed. It marks
    // a field that was given and now follows although its value is still among the written ones.
    if (follows && isGiven && settings.written.includes(value)) noLongerCounts(el)
    isGiven = !follows
    setText(el.firstElementChild!, label + unit)
    el.classList.toggle('gs-follows', follows)
    el.set(text)
  }
  // `V2` is named V₂ and takes its unit from `uV`; `n1` loses its digit, as the amount is the same
  // in both states.
  saidAs(el, {
    name: value.replace('1', value === 'n1' ? '' : '₁').replace('2', '₂'),
    value: () => (isGiven ? undefined : ''),
    unit: () => (value === 'n1' ? 'mol' : displayUnit(settings[`u${value[0] as 'P'}`]).symbol),
  })
  return { el, show, settle }
}

const NAMES = { P: 'presión', V: 'volumen', T: 'temperatura' }
/**
 * With their articles, to fit into the sentence of the error message.
 */
const FINALS = { P: 'la presión final', V: 'el volumen final', T: 'la temperatura final' }
/**
 * Steps of a slider over its whole range: for a range of 10 litres one step is 0.02 litres.
 */
const POSITIONS = 500
