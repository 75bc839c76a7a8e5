import { demand } from '../../../../domain/physics/checks.ts'
import { setsTemperature, setsVolume } from '../../../../domain/physics/heat/ideal-gas.ts'
import { readNumber } from '../../../../engines/typed/numbers.ts'
import { tgRow, tgSelect, tgSlider, tgTextField } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { typedNumber } from '../../kit/format.ts'
import type { Lab } from '../../kit/lab.ts'
import { setText } from '../../kit/readouts.ts'
import {
  displayUnit,
  type Process,
  readMeasure,
  type Variable,
  withInitial,
  withInitialUnit,
  withMoles,
} from './process.ts'
import { type FIELDS, type Settings, UNITS } from './settings.ts'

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
  const initial = (['P', 'V', 'T'] as const).map((variable) => initialValue(lab, variable, actions))
  const finals = (['V', 'T'] as const).map((variable) => finalValue(lab, variable, actions))
  const amount = derivedField('n (mol)', actions, 'Escribe la cantidad de gas n en moles.', (n) =>
    lab.assign(withMoles(settings, n)),
  )
  amount.el.title = 'Cantidad de gas en moles (cambia V₁, o P₁ después de escribir V₁)'
  const initialRow = tgRow(initial, amount.el, lab.select('gas', 'Gas', actions.restart))
  // Who goes on to the next field must not be scrolled away to the stage.
  initialRow.addEventListener('change', (event) => event.stopPropagation())
  return {
    rows: [initialRow, ...finals.map(({ el }) => el)],
    follow(process?: Process) {
      amount.show(process?.n)
      for (const final of finals) final.follow(process)
    },
  }
}

function initialValue(lab: GasLab, variable: Variable, { restart }: Actions): HTMLElement {
  const { settings } = lab
  function change(changes: Partial<Settings>) {
    lab.assign(changes)
    restart()
  }
  const write = (text: string) => change(withInitial(settings, variable, text))
  const shown = () => `${settings[`${variable}1`]} ${displayUnit(settings[`u${variable}`]).symbol}`
  /** Whoever wrote 300 and then looks for the K must see that it was taken for 300 °C. */
  function convert(unit: string) {
    const changes = withInitialUnit(settings, variable, unit)
    const before = shown()
    const meant = `${settings[`${variable}1`]} ${displayUnit(unit).symbol}`
    change(changes)
    if (`${variable}1` in changes)
      lab.ctx.toast(`${before} = ${shown()}. Si eran ${meant}, escribe «${meant}».`, 'info')
  }
  const field = tgTextField(`${variable}₁`, '', write, { w: '84px' })
  const units = UNITS[variable].map((id) => [id, displayUnit(id).symbol] as const)
  const list = tgSelect(`Unidad de ${NAMES[variable]}`, units, settings[`u${variable}`], convert)
  lab.watch(() => {
    field.set(settings[`${variable}1`])
    list.set(settings[`u${variable}`])
  })
  return h('.gs-pair', {}, field, list)
}

function finalValue(lab: GasLab, variable: 'V' | 'T', actions: Actions) {
  const { settings } = lab
  const key = `${variable}2` as const
  let unit = displayUnit(settings[`u${variable}`])
  let [low, high] = [0, 1]
  const valueAt = (position: number) => low + ((high - low) * position) / POSITIONS
  const slide = (position: number) => actions.setFinal(variable, valueAt(position))
  const slider = tgSlider(`${variable}₂`, 0, 0, POSITIONS, 1, slide, (position) =>
    unit.text(valueAt(position)),
  )
  const missing = `Escribe ${variable === 'V' ? 'el volumen' : 'la temperatura'} final como un número.`
  const exact = derivedField(
    `${variable}₂ exacto`,
    actions,
    missing,
    (value) => lab.assign({ [key]: value }),
    (text) => readMeasure(settings, variable, text),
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
  read: (text: string) => number | null = readNumber,
) {
  let shown = ''
  function commit(text: string) {
    try {
      const value = read(text)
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
