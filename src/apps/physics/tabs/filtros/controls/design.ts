/*
 * Builds the panel where the type, approximation, order, frequencies and technology of the filter
 * are chosen. Most controls come from the lab, already tied to a setting, and call changed when
 * the user alters them. The order is the exception and is written and read back by hand. Labels
 * that depend on other settings are rewritten in one watcher, while showWhen takes a condition for
 * each field that applies only to some filters.
 */
import { unsaid } from '../../../../../kit/frames/given.ts'
import { tgNote, tgRow, tgSegmented } from '../../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../../shell/ui/dom.ts'
import { setText } from '../../../kit/readouts.ts'
import { ApproximationTable } from '../designer/approximations.ts'
import { cutoffMeaning, isGivenByQ } from '../designer/requirements.ts'
import { FilterTypeTable } from '../designer/transformations.ts'
import { type FilterLab, stack } from '../views/view.ts'

/** What is asked of the filter, and how it is to be built. */
export function designControls(lab: FilterLab, changed: () => void): HTMLElement {
  const { settings, showWhen, textField, segmented, select } = lab
  // A function, not a value, because the type can change while the panel is in use.
  const isBand = () => FilterTypeTable[settings.tipo].banda
  const uses = (limit: 'rp' | 'rs') => () =>
    ApproximationTable[settings.aprox][limit] ||
    (settings.comparar && ApproximationTable[settings.aproxB][limit])
  // The string is split into single characters, so an order of two digits cannot be added to it.
  const orders = [...'12345678'].map((n) => [n, n] as const)
  const order = unsaid(
    tgSegmented('Orden del filtro', orders, '', (n) => {
      // The buttons deal in text and the setting is a number, so it is converted here and back in
      // the watcher. It must be stored before changed runs, which would otherwise work with the
      // old order.
      lab.assign({ n: Number(n) })
      changed()
    }),
  )
  // These are kept in variables because the watcher rewrites them: the label, the note and the
  // accessible name of the cut-off field.
  const [orderLabel, note, cutoff] = [h('span.tg-lab'), tgNote(''), textField('fc', 'fc (Hz)', changed)]
  lab.watch(() => {
    const { nombre } = ApproximationTable[settings.aprox]
    const corte = cutoffMeaning(settings)
    const notch = settings.tipo === 'notch' ? ' La muesca es un rechaza banda muy estrecho: B = f₀/Q.' : ''
    order.set(String(settings.n))
    setText(orderLabel, isBand() ? 'Orden del prototipo' : 'Orden')
    setText(note, `En ${nombre}, ${isBand() ? 'los bordes f₁ y f₂ son' : 'fc es'} ${corte}.${notch}`)
    cutoff.querySelector('input')!.ariaLabel = `Frecuencia de corte: ${corte}`
  })
  // A band filter shows f₀ and one of Q and B, as isGivenByQ decides; the others show fc. A notch
  // is not offered the choice of width.
  return stack(
    // The title of the chart has these and the order.
    tgRow(unsaid(select('tipo', 'Tipo', changed)), unsaid(select('aprox', 'Aproximación', changed))),
    h('.fl-orden', {}, orderLabel, order),
    tgRow(
      showWhen(() => !isBand(), cutoff),
      showWhen(
        isBand,
        textField('f0', 'f₀ (Hz)', changed, { title: 'Frecuencia central (centro geométrico)' }),
      ),
      showWhen(
        () => isBand() && settings.tipo !== 'notch',
        unsaid(segmented('ancho', 'Ancho de la banda', changed)),
      ),
      showWhen(
        () => isBand() && isGivenByQ(settings),
        textField('Q', 'Q', changed, { title: 'Factor de calidad Q = f₀/B' }),
      ),
      showWhen(
        () => isBand() && !isGivenByQ(settings),
        textField('B', 'B (Hz)', changed, { title: 'Ancho de banda B = f₂ − f₁' }),
      ),
      showWhen(
        uses('rp'),
        textField('rp', 'Ap (dB)', changed, { title: 'Rizado máximo en la banda de paso' }),
      ),
      showWhen(
        uses('rs'),
        textField('rs', 'As (dB)', changed, { title: 'Atenuación mínima en la banda de rechazo' }),
      ),
    ),
    note,
    tgRow(
      // The circuit has these.
      unsaid(segmented('tec', 'Tecnología', changed)),
      showWhen(() => settings.tec === 'activo', unsaid(select('top', 'Topología', changed))),
      showWhen(
        () => settings.tec === 'pasivo',
        unsaid(textField('R0', 'Rs = RL (Ω)', changed, { title: 'Resistencia de la fuente y de la carga' })),
      ),
      unsaid(segmented('serie', 'Serie de valores', changed)),
      lab.checkbox('redondeo', 'Recalcular con los valores normalizados', changed),
    ),
    tgRow(
      lab.checkbox('comparar', 'Comparar con', changed),
      unsaid(select('aproxB', 'Otra aproximación', changed)),
    ),
  )
}
