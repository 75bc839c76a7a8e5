import { readNumber } from '../../../engines/typed/numbers.ts'
import { checkBox, choiceList, segmentedControl } from '../../../kit/frames/controls.ts'
import { dialogHead } from '../../../kit/graph-parts.ts'
import { type ColorMapId, colorMapLabels } from '../../../kit/plot/field/color-maps.ts'
import { ElementBuilder as h, hideElement } from '../../../shell/ui/dom.ts'
import type { Graph3dController } from '../controller.ts'
import { AXES, type Axis, type Interval, isUsableInterval } from '../geometry/box.ts'
import type { Graph3dItem } from '../state.ts'
import { SERIES } from './panel.ts'

/** The looks of the selected object, the box, and what else is drawn. */
export function createStylesPopup(graph: Graph3dController, onToggle: (isOpen: boolean) => void) {
  const el = h('.graph-dialog', { role: 'dialog', 'aria-label': 'Estilos', hidden: true })

  function render() {
    const item = graph.selected
    el.replaceChildren(
      dialogHead('Estilos', item?.src ?? 'Sin objeto seleccionado', 'Cerrar estilos', close),
      ...(item ? [h('h3', {}, 'Objeto'), ...itemRows(graph, item)] : []),
      h('h3', {}, 'Caja de recorte'),
      ...AXES.map((axis) => intervalRow(graph, axis)),
      ...drawingRows(graph),
    )
  }

  function open() {
    render()
    el.hidden = false
    onToggle(true)
  }

  function close() {
    if (el.hidden) return
    hideElement(el)
    onToggle(false)
  }

  // A change that was made here needs no new controls, and the one in use must keep its drag and its focus.
  let isOwnChange = false
  for (const type of ['click', 'input', 'change']) {
    el.addEventListener(type, () => (isOwnChange = true), true)
    el.addEventListener(type, () => (isOwnChange = false))
  }
  graph.on(['list', 'settings'], () => el.hidden || isOwnChange || render())
  return { el, open, close, isOpen: () => !el.hidden }
}

const row = (label: string, ...controls: (HTMLElement | string)[]) =>
  h('.graph-setting', {}, h('span', {}, label), ...controls)

function checkRow<Key extends string>(
  record: Record<NoInfer<Key>, boolean>,
  labels: Record<Key, string>,
  onChange: (patch: Partial<Record<Key, boolean>>) => void,
) {
  const checks = (Object.keys(labels) as Key[]).map((key) =>
    checkBox(labels[key], record[key], (isOn) => onChange({ [key]: isOn } as Record<Key, boolean>)),
  )
  return h('.graph-setting.g3d-checks', {}, checks)
}

function itemRows(graph: Graph3dController, item: Graph3dItem): HTMLElement[] {
  const swatches = segmentedControl(
    'Color',
    SERIES.map((_, at) => [String(at), '']),
    String(item.color % SERIES.length),
    (at) => {
      // A colour that is chosen is to be seen.
      map.value = 'uniforme'
      graph.setStyle(item, { color: Number(at), cmap: 'uniforme' })
    },
    ['graph-swatches', 'graph-swatch'],
  )
  for (const [at, swatch] of [...swatches.querySelectorAll('button')].entries()) {
    swatch.title = swatch.ariaLabel = `Color ${at + 1}`
    swatch.style.setProperty('--color', SERIES[at]!)
  }

  const map = choiceList('Mapa de color', Object.entries(colorMapLabels), item.cmap)
  map.onchange = () => graph.setStyle(item, { cmap: map.value as ColorMapId })

  const percent = () => `${Math.round(100 * item.opacity)} %`
  const shown = h('output', {}, percent())
  const opacity = h('input', {
    type: 'range',
    min: 0.1,
    max: 1,
    step: 0.05,
    value: item.opacity,
    'aria-label': 'Opacidad',
  })
  opacity.oninput = () => {
    graph.setStyle(item, { opacity: opacity.valueAsNumber })
    shown.textContent = percent()
  }

  const labels = { fill: 'Sólido', mesh: 'Malla', contours: 'Curvas de nivel', visible: 'Visible' }
  return [
    row('Color', swatches),
    row('Mapa', map),
    row('Opacidad', opacity, shown),
    checkRow(item, labels, (patch) => graph.setStyle(item, patch)),
  ]
}

function intervalRow(graph: Graph3dController, axis: Axis): HTMLElement {
  const { settings } = graph.state
  const [min, max] = ['mínimo', 'máximo'].map((name, end) => {
    const field = h('input.field', {
      inputmode: 'decimal',
      autocomplete: 'off',
      'aria-label': `${axis} ${name}`,
    })
    const show = () => Object.assign(field, { value: String(settings.box[axis][end]) })
    field.onchange = () => {
      const typed = readNumber(field.value) ?? Number.NaN
      const interval = settings.box[axis].with(end, typed) as Interval
      if (isUsableInterval(interval)) graph.setSettings({ box: { ...settings.box, [axis]: interval } })
      show()
    }
    return show()
  })
  return row(`${axis} ∈`, min!, '…', max!)
}

function drawingRows(graph: Graph3dController): HTMLElement[] {
  const { settings } = graph.state
  const choice = (label: string, key: 'aspect' | 'quality', options: Record<string, string>) =>
    row(
      label,
      segmentedControl(label, Object.entries(options), settings[key], (value) =>
        graph.setSettings({ [key]: value }),
      ),
    )
  const labels = { axes: 'Ejes', grid: 'Rejilla', showBox: 'Caja', ticks: 'Marcas', clip: 'Recortar' }
  return [
    choice('Escala', 'aspect', { cubo: 'Cubo', igual: '1:1:1' }),
    choice('Calidad', 'quality', { baja: 'Baja', media: 'Media', alta: 'Alta' }),
    checkRow(settings, labels, (patch) => graph.setSettings(patch)),
  ]
}
