/*
 * Writes the state of the plate capacitor as text: a short live line, the capacitance as headline,
 * a table of readings, a warning of breakdown and up to three remarks. The elements are made once,
 * and `show` only refills them, so it can run at every change. `live` is returned apart from the
 * panel because it is placed beside the figure. Nothing is computed here beyond scaling for
 * display; the values come from the state.
 */
import {
  formatDecimal,
  formatEngineering as write,
} from '../../../../domain/physics/electricity/electric-values.ts'
import { tgLatex, tgNote } from '../../../../kit/frames/tool-parts.ts'
import type { AppContext } from '../../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatReadings } from '../../kit/format.ts'
import { headline } from '../../kit/outcome.ts'
import { createReadouts, setText } from '../../kit/readouts.ts'
import type { PlateState } from './settings.ts'

export function createPlateResults(ctx: AppContext) {
  const [live, capacitance, table] = [h('p.ph-live'), headline(''), createReadouts()]
  table.el.classList.add('cap-readouts')
  const alert = h('p.error', { role: 'alert' })
  // One for each entry of `remarks`, matched by position: a fourth remark would need a fourth note
  // here.
  const notes = [tgNote(''), tgNote(''), tgNote('')]
  // At f = 0 the bracket is 1 and leaves ε₀A/d; at f = 1 it is κ.
  const formula = tgLatex(ctx, 'C = \\frac{\\varepsilon_0 A}{d}\\,[(1 - f) + \\kappa f],\\quad A = l^2', true)
  return {
    live,
    capacitance,
    panel: [capacitance, alert, formula, table.el, ...notes],
    show(state: PlateState) {
      const { modo, f, k, material, Q, V, U, C, E, zonaRuptura } = state
      const readings = [
        `f = ${Math.round(100 * f)} %`,
        `Q = ${write(Q, 'C')}`,
        `V = ${write(V, 'V')}`,
        `U = ${write(U, 'J')}`,
      ]
      setText(live, formatReadings(modo === 'V' ? 'Pila conectada' : 'Aislado', ...readings))
      setText(
        capacitance,
        formatReadings(
          `C = ${write(C, 'F')}`,
          ...(f > 0 ? [`${material.name}, κ = ${formatDecimal(k)}`] : []),
          // It is that of the plates as they were when the battery was taken away.
          ...(modo === 'Q' ? [`Q = ${write(Q, 'C')} (fija)`] : []),
        ),
      )
      table.set(rows(state))
      // `zonaRuptura` is both the condition and the word in the message; without a zone the alert
      // is hidden.
      say(
        alert,
        zonaRuptura &&
          `¡Ruptura dieléctrica! E = ${write(E, 'V/m')} supera la rigidez del ${zonaRuptura}: salta una chispa y el condensador se descarga.`,
      )
      for (const [at, text] of remarks(state).entries()) say(notes[at]!, text)
    },
  }
}

/**
 * No text hides the element and empties it as well, so that an old message does not linger in it.
 */
function say(el: HTMLElement, text: string | false | null) {
  el.hidden = !text
  setText(el, text || '')
}

function rows(state: PlateState): [string, string][] {
  const { modo, f, material, Vruptura } = state
  // 1 kV/mm is 10⁶ V/m, so an `Emax` of 20×10⁶ V/m is written as 20 kV/mm. It is named only when
  // the slab is at least partly inside and its strength is known.
  const strength = f > 0 && material.Emax ? `, ${material.name} ${material.Emax / 1e6} kV/mm` : ''
  // Both zones share V and d, hence one field E for the two, and a free charge κ times as dense
  // over the slab. The force needs an edge of the slab between the plates, so it is given only for
  // 0 < f < 1. An infinite `Vruptura` is written as a dash.
  return [
    ['Sin dieléctrico C₀ = ε₀A/d', write(state.C0, 'F')],
    [`Carga Q${modo === 'Q' ? ' (fija: aislado)' : ''}`, write(state.Q, 'C')],
    [`Voltaje V${modo === 'V' ? ' (fijo: la pila)' : ''}`, write(state.V, 'V')],
    ['Campo E = V/d (igual en las dos zonas)', write(state.E, 'V/m')],
    ['σ libre sin lámina = ε₀E', write(state.sAire, 'C/m²')],
    ['σ libre sobre la lámina = κε₀E', write(state.sDiel, 'C/m²')],
    ['σ ligada en la lámina = (κ − 1)ε₀E', write(state.sLigada, 'C/m²')],
    ['Energía U = ½CV²', write(state.U, 'J')],
    [
      'Fuerza sobre la lámina (hacia dentro)',
      f > 0 && f < 1 ? write(state.F, 'N') : '0 (no hay borde de la lámina entre las placas)',
    ],
    [`Ruptura (aire 3 kV/mm${strength})`, Vruptura < Infinity ? `a partir de ${write(Vruptura, 'V')}` : '—'],
  ]
}

/**
 * The order is fixed, since each entry goes to the note at its index, and an entry that doesn't
 * apply is false rather than left out. Plates of 10 cm at 12 mm give d/l = 0.12 and bring up the
 * first.
 */
const remarks = ({ bordes, f, k, material, modo }: PlateState) => [
  bordes > 0.1 &&
    `d/l = ${formatDecimal(bordes, 3)}: las placas ya no son «grandes» frente a su separación; el efecto de bordes hace que la C real sea algo mayor que la ideal.`,
  f > 0 &&
    k > 1.01 &&
    !material.Emax &&
    `Sin dato de rigidez para ${material.name}: no se comprueba la ruptura en la lámina.`,
  modo === 'V'
    ? 'Con la pila, al meter la lámina crecen C, Q y U. La pila entrega V·ΔQ = 2ΔU: la mitad queda en el condensador y la otra mitad es el trabajo de la fuerza que tira de la lámina.'
    : 'Aislado, al meter la lámina Q no cambia y bajan V, E y U = Q²/2C: la energía que falta es el trabajo de la fuerza que tira de la lámina.',
]
