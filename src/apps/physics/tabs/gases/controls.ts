import { demand } from '../../../../domain/physics/checks.ts'
import {
  pressureFromMoles,
  setsTemperature,
  setsVolume,
  volumeFromMoles,
} from '../../../../domain/physics/heat/ideal-gas.ts'
import { readNumber } from '../../../../engines/typed/numbers.ts'
import { tgRow, tgSelect, tgSlider, tgTextField } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { typedNumber } from '../../kit/format.ts'
import type { Lab } from '../../kit/lab.ts'
import { setText } from '../../kit/readouts.ts'
import { displayUnit, type Process, readInitial, type Variable } from './process.ts'
import { type FIELDS, UNITS } from './settings.ts'

type GasLab = Lab<typeof FIELDS>

interface Actions {
  /** Solves anew, with new ranges. */
  restart(): void
  /** Moves a final value within its range. */
  setFinal(variable: 'V' | 'T', value: number): void
  complain(error: unknown): void
}

/** The initial state, the amount, the gas and the final values. They `follow` each process, or the lack of one. */
export function createGasControls(lab: GasLab, actions: Actions) {
  const { settings } = lab
  /** Who has just written V₁ and gives n asks for P₁. */
  let seeksPressure = false
  const initial = (['P', 'V', 'T'] as const).map((variable) =>
    initialValue(lab, variable, actions, () => {
      if (variable !== 'T') seeksPressure = variable === 'V'
    }),
  )
  const finals = (['V', 'T'] as const).map((variable) => finalValue(lab, variable, actions))
  const amount = derivedField('n (mol)', actions, 'Escribe la cantidad de gas n en moles.', (n) => {
    if (seeksPressure) {
      const P = pressureFromMoles(n, readInitial(settings, 'V'), readInitial(settings, 'T'))
      return lab.assign({ P1: displayUnit(settings.uP).fieldText(P) })
    }
    const V = volumeFromMoles(n, readInitial(settings, 'P'), readInitial(settings, 'T'))
    setInitialVolume(lab, displayUnit(settings.uV).fieldText(V))
  })
  amount.el.title = 'Cantidad de gas en moles (cambia V₁, o P₁ después de escribir V₁)'
  const initialRow = tgRow(initial, amount.el, lab.select('gas', 'Gas', actions.restart))
  // Who goes on to the next field must not be scrolled away to the stage.
  initialRow.addEventListener('change', (event) => event.stopPropagation())
  return {
    rows: [initialRow, ...finals.map(({ el }) => el)],
    /** What is typed next replaces P₁. */
    focus() {
      const input = initial[0]!.querySelector('input')!
      input.focus()
      input.select()
    },
    follow(process?: Process) {
      amount.show(process?.n)
      for (const final of finals) final.follow(process)
    },
  }
}

function initialValue(
  lab: GasLab,
  variable: Variable,
  { restart }: Actions,
  onWrite: () => void,
): HTMLElement {
  const { settings } = lab
  const [valueKey, unitKey] = [`${variable}1`, `u${variable}`] as const
  function write(text: string) {
    onWrite()
    if (variable === 'V') setInitialVolume(lab, text)
    else lab.assign({ [valueKey]: text })
    restart()
  }
  function convert(unit: string) {
    const isNumber = readNumber(settings[valueKey]) !== null
    const text = isNumber ? displayUnit(unit).fieldText(readInitial(settings, variable)) : settings[valueKey]
    lab.assign({ [valueKey]: text, [unitKey]: unit })
    restart()
  }
  const field = tgTextField(`${variable}₁`, '', write, { w: '84px' })
  lab.watch(() => field.set(settings[valueKey]))
  const units = UNITS[variable].map((id) => [id, displayUnit(id).symbol] as const)
  return h('.gs-pair', {}, field, tgSelect(`Unidad de ${NAMES[variable]}`, units, settings[unitKey], convert))
}

/** V₂ keeps its ratio to V₁. */
function setInitialVolume({ settings, assign }: GasLab, V1: string) {
  const [before, after] = [readNumber(settings.V1) ?? 0, readNumber(V1) ?? 0]
  assign({ V1, V2: before > 0 && after > 0 ? settings.V2 * (after / before) : settings.V2 })
}

function finalValue(lab: GasLab, variable: 'V' | 'T', actions: Actions) {
  const { settings } = lab
  const key = `${variable}2` as const
  let unit = displayUnit(settings[`u${variable}`])
  let [low, high] = [0, 1]
  const valueAt = (position: number) => low + ((high - low) * position) / POSITIONS
  const slide = (position: number) => actions.setFinal(variable, valueAt(position))
  const slider = tgSlider(`${variable}₂`, 0, 0, POSITIONS, 1, slide, () => unit.text(settings[key]))
  const missing = `Escribe ${variable === 'V' ? 'el volumen' : 'la temperatura'} final como un número.`
  const exact = derivedField(`${variable}₂ exacto`, actions, missing, (value) =>
    lab.assign({ [key]: unit.toSI(value) }),
  )
  const isFree = () => (variable === 'V' ? setsVolume : setsTemperature)(settings.law)
  return {
    el: lab.showWhen(isFree, h('.row.gs-final', {}, slider, exact.el)),
    follow(process?: Process) {
      unit = displayUnit(settings[`u${variable}`])
      setText(exact.el.firstElementChild!, `${variable}₂ exacto (${unit.symbol})`)
      exact.show(unit.of(settings[key]))
      slider.hidden = !process
      if (!process) return
      ;[low, high] = process.ranges[variable]
      slider.set((POSITIONS * (settings[key] - low)) / (high - low))
    },
  }
}

/** A field that shows a number rounded. Enter on that very text changes nothing; `write` may throw. */
function derivedField(
  label: string,
  { restart, complain }: Actions,
  missing: string,
  write: (value: number) => void,
) {
  let shown = ''
  function commit(text: string) {
    try {
      const value = readNumber(text)
      demand(value !== null, missing)
      if (text !== shown) write(value)
      restart()
    } catch (error) {
      complain(error)
    }
  }
  const el = tgTextField(label, '', commit, { w: '96px' })
  function show(value?: number) {
    shown = value === undefined ? '' : typedNumber(value)
    el.set(shown)
  }
  return { el, show }
}

const NAMES = { P: 'presión', V: 'volumen', T: 'temperatura' }
const POSITIONS = 500
