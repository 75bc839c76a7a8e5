/*
 * Builds the ideal gas tool: a bar with pressure, volume, moles and temperature, and below it the
 * answer for the one left blank. The controls are bound to `state.quimica.gas` and report to
 * `answer.update`; the callback given to `createAnswer` turns the texts into numbers, has
 * `idealGas` solve for the unknown and returns the value along with what is drawn.
 */
import {
  idealGas,
  PRESSURE_UNITS,
  TEMPERATURE_UNITS,
  VOLUME_UNITS,
} from '../../../domain/chemistry/ideal-gas.ts'
import { formatSignificant, readOptional } from '../../../domain/chemistry/numbers.ts'
import { onlyLatest } from '../../../kit/frames/only-latest.ts'
import { tgNote } from '../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { bindControls, controlBar, periodicField, plainOptions } from '../controls.ts'
import type { PeriodicTabContext } from '../frame.ts'
import { explainedSteps, resultTiles } from '../results.ts'
import { type ChemTool, createAnswer } from './tool.ts'

export function createGasTool(context: PeriodicTabContext): ChemTool {
  const answer = createAnswer(context, 'gas', 'Resultado', (fields) => {
    // The spread carries the units uP, uV and uT through, and the keys after it replace the typed
    // texts with what `readOptional` makes of them. Spread last, it would put the texts back.
    const { incognita, valor, unidad, pasos } = idealGas({
      ...fields,
      P: readOptional(fields.P, 'Presión', fields.uP),
      V: readOptional(fields.V, 'Volumen', fields.uV),
      n: readOptional(fields.n, 'Moles', 'mol'),
      T: readOptional(fields.T, 'Temperatura', fields.uT),
    })
    const tiles = resultTiles([[incognita, `${formatSignificant(valor)} ${unidad}`, 'ok']])
    return { value: valor, shown: [tiles, explainedSteps(pasos)] }
  })
  const { number, select } = bindControls(context.state.quimica.gas, answer.update)
  const withUnit = (key: 'P' | 'V' | 'T', label: string, units: readonly string[]) =>
    periodicField(`${label.toLowerCase()} ${key}`, [
      number(key, label, key),
      select(`u${key}`, `Unidad de ${label.toLowerCase()}`, plainOptions(units)),
    ])
  const bar = controlBar(
    withUnit('P', 'Presión', PRESSURE_UNITS),
    withUnit('V', 'Volumen', VOLUME_UNITS),
    periodicField('moles n', number('n', 'Moles', 'n'), 'short'),
    withUnit('T', 'Temperatura', TEMPERATURE_UNITS),
  )
  // Three known quantities settle the fourth, hence the limit of 3 over the four number fields.
  // The selector passes over the unit selects.
  onlyLatest(3, ...bar.querySelectorAll('input'))
  answer.update()

  return {
    el: h(
      'section',
      {},
      bar,
      tgNote('PV = nRT. Deja en blanco la incógnita. Ejemplo: 1 mol a 1 atm y 273.15 K ocupa 22.414 L.'),
      answer.el,
    ),
    menu: [{ label: 'Insertar el resultado en la calculadora', run: answer.insert }],
  }
}
