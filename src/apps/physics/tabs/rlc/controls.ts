import { rlcResonance } from '../../../../domain/physics/electricity/rlc.ts'
import { parseElectricValue } from '../../../../domain/physics/electricity/typed-values.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import { tgButton, tgExamples, tgNote, tgRow } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { typedNumber } from '../../kit/format.ts'
import type { Lab } from '../../kit/lab.ts'
import { type FIELDS, RLC_AC_EXAMPLES, RLC_DC_EXAMPLES, type Settings } from './settings.ts'

/** `restart` follows a change of the circuit; `redraw`, one of what is shown of it. */
export function createRlcControls(
  lab: Lab<typeof FIELDS>,
  restart: (changes?: Partial<Settings>) => void,
  redraw: () => void,
) {
  const { settings, showWhen } = lab
  const isAc = () => settings.fuente === 'ac'
  const isRlc = () => settings.kind === 'rlc'
  const field = (key: 'R' | 'L' | 'C' | 'V' | 'V0' | 'f', label: string, placeholder: string) =>
    lab.textField(key, label, restart, { placeholder, w: key === 'f' ? '96px' : '74px' })
  const examples = (list: typeof RLC_AC_EXAMPLES) =>
    tgExamples(Object.entries(list).map(([label, values]) => ({ label, run: () => restart(values) })))

  function tune() {
    let { f } = settings
    try {
      const [L, C] = [parseElectricValue(settings.L, 'H'), parseElectricValue(settings.C, 'F')]
      const { f0 } = rlcResonance({ R: 1, L, C })!
      f = typedNumber(f0, 7)
    } catch {
      // The restart says what is wrong with L or C.
    }
    restart({ f })
  }

  return h(
    '.ph-controls',
    {},
    tgRow(
      unsaid(lab.segmented('fuente', 'Fuente', restart)),
      unsaid(lab.segmented('kind', 'Circuito', restart)),
    ),
    tgRow(
      field('R', 'R (Ω)', '20, 4.7k'),
      showWhen(() => settings.kind !== 'rc', field('L', 'L (H)', '10m')),
      showWhen(() => settings.kind !== 'rl', field('C', 'C (F)', '4µ, 100n')),
      showWhen(() => !isAc(), field('V', 'V (V)', '10')),
      showWhen(isAc, field('V0', 'V₀ (V)', '10')),
      showWhen(isAc, field('f', 'f (Hz)', '400, 1.5k')),
    ),
    tgNote('Admite prefijos: 4,7k, 10m (mili), 2,2µ (o 2,2u), 100n.'),
    showWhen(() => !isAc() && isRlc(), examples(RLC_DC_EXAMPLES)),
    showWhen(isAc, examples(RLC_AC_EXAMPLES)),
    showWhen(() => isAc() && isRlc(), tgRow(tgButton('Ir a la resonancia', tune))),
    tgRow(
      lab.checkbox('amp', 'Amperímetro', redraw),
      showWhen(isAc, lab.checkbox('trans', 'Con el transitorio inicial', restart)),
      showWhen(isAc, lab.checkbox('partes', 'Ver v_R, v_L, v_C', redraw)),
    ),
  )
}
