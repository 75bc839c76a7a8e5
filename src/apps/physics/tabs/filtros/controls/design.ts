import { tgFill, tgNote, tgRow, tgSegmented, tgSelect } from '../../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../../shell/ui/dom.ts'
import { setText } from '../../../kit/readouts.ts'
import { APPROXIMATION_IDS, ApproximationTable } from '../designer/approximations.ts'
import { cutoffMeaning, isGivenByQ } from '../designer/requirements.ts'
import { FilterTypeTable } from '../designer/transformations.ts'
import { FILTER_FIELDS } from '../settings.ts'
import { type FilterLab, stack } from '../views/view.ts'

/** What is asked of the filter, and how it is to be built. */
export function designControls(lab: FilterLab, changed: () => void): HTMLElement {
  const { settings, showWhen, textField, segmented, select } = lab
  const isBand = () => FilterTypeTable[settings.tipo].banda
  const uses = (limit: 'rp' | 'rs') => () =>
    ApproximationTable[settings.aprox][limit] ||
    (settings.comparar && ApproximationTable[settings.aproxB][limit])
  const orders = [...'12345678'].map((n) => [n, n] as const)
  const order = tgSegmented('Orden del filtro', orders, '', (n) => {
    lab.assign({ n: Number(n) })
    changed()
  })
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
  /** The order that the other types had before a notch: it comes back with them. */
  let usual = FILTER_FIELDS.n.defaults()
  let [type, last] = [settings.tipo, settings.tipo]
  lab.watch(() => {
    if (settings.tipo !== type) [type, last] = [settings.tipo, type]
  })
  function chooseType() {
    if (type === 'notch') {
      usual = settings.n
      if (usual > 2) lab.assign({ n: 1 })
    } else if (last === 'notch' && settings.n === 1) lab.assign({ n: usual })
    changed()
  }

  return stack(
    tgRow(select('tipo', 'Tipo', chooseType), select('aprox', 'Aproximación', changed)),
    h('.fl-orden', {}, orderLabel, order),
    tgRow(
      showWhen(() => !isBand(), cutoff),
      showWhen(
        isBand,
        textField('f0', 'f₀ (Hz)', changed, { title: 'Frecuencia central (centro geométrico)' }),
      ),
      showWhen(() => isBand() && settings.tipo !== 'notch', segmented('ancho', 'Ancho de la banda', changed)),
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
      segmented('tec', 'Tecnología', changed),
      showWhen(() => settings.tec === 'activo', select('top', 'Topología', changed)),
      showWhen(
        () => settings.tec === 'pasivo',
        textField('R0', 'Rs = RL (Ω)', changed, { title: 'Resistencia de la fuente y de la carga' }),
      ),
      segmented('serie', 'Serie de valores', changed),
      lab.checkbox('redondeo', 'Recalcular con los valores normalizados', changed),
    ),
    tgRow(lab.checkbox('comparar', 'Comparar con', changed), rivalSelect(lab, changed)),
  )
}

/** Offers all approximations but the design's own, and so is made again when that changes. */
function rivalSelect(lab: FilterLab, changed: () => void): HTMLElement {
  const { settings } = lab
  const place = h('div')
  let offered = ''
  lab.watch(() => {
    const { aprox } = settings
    if (settings.aproxB === aprox) lab.assign({ aproxB: APPROXIMATION_IDS.find((id) => id !== aprox) })
    if (offered === `${aprox} ${settings.aproxB}`) return
    offered = `${aprox} ${settings.aproxB}`
    const others = FILTER_FIELDS.aprox.options.filter(([id]) => id !== aprox)
    tgFill(
      place,
      tgSelect('Otra aproximación', others, settings.aproxB, (aproxB) => {
        offered = `${aprox} ${aproxB}`
        lab.assign({ aproxB })
        changed()
      }),
    )
  })
  return place
}
