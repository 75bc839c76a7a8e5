/*
 * Builds the rows of controls for the Doppler tab and keeps them in step with the settings. Typed
 * numbers, speed sliders, the choice of medium and the examples report through apply, which stores
 * the change and then calls update. The lateral distance calls update by itself, and the
 * checkboxes ask for no more than a redraw. Watchers carry values the other way, from the settings
 * back into the fields and sliders.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { DopplerMediaTable, validateDoppler } from '../../../../domain/physics/waves/doppler.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import {
  tgError,
  tgExamples,
  tgFill,
  tgRow,
  tgSlider,
  tgTextField,
} from '../../../../kit/frames/tool-parts.ts'
import { readValue } from '../../../../kit/written-value.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { sliderTexts } from '../../../../shell/writing/slider.ts'
import { formatFixed, typedNumber } from '../../kit/format.ts'
import type { Lab } from '../../kit/lab.ts'
import { DopplerPresets, type DopplerState, type FIELDS, LEAST, MOST, speedLimits } from './settings.ts'

export function createControls(lab: Lab<typeof FIELDS>, update: () => void, redraw: () => void) {
  const { settings } = lab
  const error = h('div')

  // An accepted change from any of its callers clears the last error. The settings are assigned
  // before update runs, because update works from them.
  function apply(changes: Partial<DopplerState>) {
    tgFill(error)
    lab.assign(changes)
    update()
  }

  function numberField(key: 'f' | 'v', label: string) {
    const field = saidAs(tgTextField(label, '', commit, { w: '6em' }), { name: key })
    function refuse(fault: string) {
      tgFill(error, tgError(fault, field))
      return false
    }
    function commit(text: string) {
      const value = readValue(text, key === 'f' ? 'Hz' : 'm/s')
      if (value === null) return refuse('Escribe un número.')
      // The new value replaces its own key in the pair, so the validator judges f and v as they
      // would stand together. The range is checked once the validator has no objection, and a
      // refused value never reaches the settings.
      const fault =
        validateDoppler({ f: settings.f, v: settings.v, [key]: value }) ??
        (value < LEAST || value > MOST ? 'Escribe un número entre 10⁻⁹ y 10¹⁵.' : null)
      if (fault) return refuse(fault)
      // A typed speed that equals a medium's exactly selects that medium; any other becomes
      // 'otro'. Typing a frequency leaves the medium alone.
      const medio = DopplerMediaTable.find(({ v }) => v === value)?.id ?? 'otro'
      apply(key === 'f' ? { f: value } : { v: value, medio })
    }
    lab.watch(() => field.set(typedNumber(settings[key], 10)))
    return field
  }

  function speedSlider(key: 'vs' | 'vo', name: string, whose: string) {
    const change = (speed: number) => apply({ [key]: speed })
    const reach = [-MOST, MOST] as const
    const slider = tgSlider(`${name} ${whose}`, 0, 0, 0, 1, change, formatSpeed, undefined, reach)
    lab.watch(() => {
      slider.set(settings[key], lab.wanted(key))
      // The ends of the track follow the wave speed and are rounded to whole numbers: a limit of
      // 857.5 gives −858 to 858.
      const most = Math.round(speedLimits(settings.v)[key])
      Object.assign(slider.querySelector('input')!, { min: -most, max: most })
    })
    // A dot is for a slider that rests in its middle.
    return saidAs(slider, { name, value: () => sliderTexts.get(slider.control!)!.replace('· ', '') })
  }

  // An id with no entry in the table keeps the present speed.
  const takeMedium = () =>
    apply({ v: DopplerMediaTable.find(({ id }) => id === settings.medio)?.v ?? settings.v })
  // The examples are functions of the wave speed, read at the click, so they suit whichever medium
  // is set at that moment.
  return [
    tgRow(
      unsaid(lab.select('medio', 'Medio', takeMedium)),
      numberField('v', 'v de la onda (m/s)'),
      numberField('f', 'f fuente (Hz)'),
    ),
    error,
    h(
      '.row.dp-sliders',
      {},
      speedSlider('vs', 'vₛ', 'fuente'),
      speedSlider('vo', 'vₒ', 'observadores A y B'),
      saidAs(
        lab.slider('dL', 'd lateral', update, (d) => `${formatFixed(d, 1)} λ₀`),
        { name: 'd' },
      ),
    ),
    tgRow(
      lab.checkbox('lam', 'λ sobre el dibujo', redraw),
      lab.checkbox('tinte', 'Color Doppler (azul agudo, rojo grave)', redraw),
      lab.checkbox('cono', 'Cono de Mach', redraw),
    ),
    tgExamples(DopplerPresets.map(([label, fields]) => ({ label, run: () => apply(fields(settings.v)) }))),
  ]
}

/**
 * The sign becomes an arrow and the figure stays positive: −20 reads as ← 20 m/s.
 */
const formatSpeed = (speed: number) =>
  `${speed > 0 ? '→' : speed < 0 ? '←' : '·'} ${formatDecimal(Math.abs(speed), 5)} m/s`
