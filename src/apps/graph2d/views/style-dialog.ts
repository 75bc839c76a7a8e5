import { checkBox } from '../../../kit/frames/controls.ts'
import { cycleFocus } from '../../../kit/frames/focus.ts'
import { dialogHead } from '../../../kit/graph-parts.ts'
import { applyKeyToFocusedField } from '../../../kit/keys.ts'
import { readThemeColors } from '../../../kit/plot/theme-colors.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h, hideElement } from '../../../shell/ui/dom.ts'
import { iconElement } from '../../../shell/ui/icons.ts'
import type { Graph2dController } from '../control/controller.ts'
import type { GraphKind } from '../language/classify.ts'
import { KINDS } from '../objects/labels.ts'
import type { PlotRuntime } from '../objects/runtime.ts'
import {
  ARROW_HEADS,
  cssColor,
  DASHES,
  dashPattern,
  PALETTE,
  type PlotStyle,
  POINT_SHAPES,
  STYLE_RANGES,
  themeColor,
} from '../objects/style.ts'
import type { Graph2dSettings } from '../state.ts'

/** The looks of the selected object, or without one the defaults; and those of the plane. */
export function createStyleDialog(graph: Graph2dController, onToggle: (isOpen: boolean) => void) {
  const el = h('.graph-dialog', { role: 'dialog', 'aria-label': 'Estilos gráficos', hidden: true })
  let target: PlotRuntime | undefined

  function build() {
    target = graph.selected
    const kind = target?.info ? KINDS[target.info.kind].name : 'objeto'
    const subtitle = target ? `${kind}: ${target.model.src.slice(0, 80)}` : 'Por defecto para objetos nuevos'
    el.replaceChildren(
      dialogHead('Estilos', subtitle, 'Cerrar estilos', close),
      colorRow(graph, target),
      ...styleRows(graph, target),
      h('h3', {}, 'Plano'),
      ...planeRows(graph),
    )
  }

  function open() {
    build()
    el.hidden = false
    onToggle(true)
  }

  function close() {
    if (el.hidden) return
    hideElement(el)
    onToggle(false)
  }

  /** Up and down walk the controls, left and right too but on a slider, and enter presses. */
  function onKey(key: KeyEvent): boolean {
    if (el.hidden) return false
    const { action } = key
    const focused = el.querySelector<HTMLElement>(':focus')
    const isSideways = action === 'left' || action === 'right'
    if (action === 'esc') close()
    else if (action === 'enter' && focused) focused.click()
    else if (isSideways && focused?.matches('[type=range]')) applyKeyToFocusedField(el, key)
    else if (isSideways || action === 'up' || action === 'down') {
      cycleFocus(
        [...el.querySelectorAll<HTMLElement>(':scope > :not(header) :is(button, input)')],
        action === 'up' || action === 'left' ? -1 : 1,
      )
    } else return false
    return true
  }

  graph.on(['list'], () => !el.hidden && target !== graph.selected && build())
  return { el, open, close, onKey }
}

function colorRow(graph: Graph2dController, target?: PlotRuntime) {
  const current = target ? target.model.color : graph.state.defaults.color
  const choose = (color: string | undefined, button?: HTMLElement) => {
    press(buttons, button)
    graph.setStyle({ color }, target)
  }
  const option = (color: string | undefined, title: string) => {
    const attributes = { type: 'button', title, 'aria-pressed': String(color === current) }
    const button = color
      ? h('button.graph-swatch', {
          ...attributes,
          'aria-label': title,
          style: { '--color': cssColor(color) },
        })
      : h('button.chip', attributes, 'Auto')
    button.onclick = () => choose(color, button)
    return button
  }
  const buttons = PALETTE.map((color, k) => option(color, `Color ${k + 1}`))
  if (!target) buttons.push(option(undefined, 'Rotar la paleta automáticamente'))
  const picker = h('input', {
    type: 'color',
    title: 'Color personalizado',
    'aria-label': 'Color personalizado',
    value: themeColor(current ?? PALETTE[0]!, readThemeColors().series),
    oninput: () => choose(picker.value),
  })
  return row('Color', h('.graph-swatches', {}, buttons, picker))
}

function styleRows(graph: Graph2dController, target?: PlotRuntime): HTMLElement[] {
  const style = graph.styleOf(target)
  const set = (patch: Partial<PlotStyle>) => graph.setStyle(patch, target)
  const slider = (label: string, field: keyof typeof STYLE_RANGES) =>
    sliderRow(label, STYLE_RANGES[field], style[field], (value) => set({ [field]: value }))
  const choice = (label: string, field: 'dash' | 'arrow' | 'pointShape', titles: Record<string, string>) =>
    segmentedRow(
      label,
      titles,
      style[field],
      (key) => set({ [field]: key }),
      field === 'dash' ? dashPreview : undefined,
    )
  const kind = target?.info?.kind
  const only = (kinds: GraphKind[], ...rows: HTMLElement[]) => (!kind || kinds.includes(kind) ? rows : [])
  return [
    ...(kind === 'point' || kind === 'scatter'
      ? []
      : [slider('Grosor', 'width'), choice('Línea', 'dash', DASHES)]),
    slider('Opacidad', 'opacity'),
    ...only(['vector'], choice('Punta', 'arrow', ARROW_HEADS), slider('Tamaño punta', 'arrowSize')),
    ...only(
      ['point', 'scatter'],
      choice('Forma', 'pointShape', POINT_SHAPES),
      slider('Tamaño punto', 'pointSize'),
    ),
    ...only(
      ['parametric', 'polar'],
      checkBox('Vector velocidad al animar ▶', style.velocity, (velocity) => set({ velocity })),
    ),
    ...only(['inequality', 'region'], slider('Relleno', 'fillOpacity')),
  ]
}

function planeRows(graph: Graph2dController): HTMLElement[] {
  const check = (label: string, key: keyof Graph2dSettings) =>
    checkBox(label, graph.settings[key] === true, (isOn) => graph.setSettings({ [key]: isOn }))
  return [
    check('Cuadrícula menor', 'minorGrid'),
    check('Cuadrícula mayor', 'majorGrid'),
    check('Ejes', 'axes'),
    check('Números', 'numbers'),
    check('Eje x en múltiplos de π', 'piX'),
    check('Pellizco por eje (dos dedos)', 'pinchAxis'),
    segmentedRow(
      'Cuadrícula',
      { cartesian: 'Cartesiana', polar: 'Polar' },
      graph.settings.gridType,
      (gridType) => graph.setSettings({ gridType }),
    ),
    check('Ángulos polares en grados', 'polarDeg'),
    check('Eje x logarítmico', 'logX'),
    check('Eje y logarítmico', 'logY'),
    h(
      'p.note',
      {},
      'Con un eje logarítmico las marcas siguen la serie 1-2-5 por década. El fondo sigue el tema activo de la aplicación.',
    ),
  ]
}

const row = (label: string, ...controls: HTMLElement[]) =>
  h('.graph-setting', {}, h('span', {}, label), controls)

function press(buttons: HTMLElement[], chosen?: HTMLElement) {
  for (const button of buttons) button.ariaPressed = String(button === chosen)
}

function segmentedRow<Key extends string>(
  label: string,
  titles: Record<Key, string>,
  current: Key,
  onPick: (key: Key) => void,
  render?: (key: string) => Element,
) {
  const buttons = (Object.keys(titles) as Key[]).map((key) => {
    const attributes = { type: 'button', title: titles[key], 'aria-pressed': String(key === current) }
    const button = h('button', attributes, render?.(key) ?? titles[key])
    button.onclick = () => {
      press(buttons, button)
      onPick(key)
    }
    return button
  })
  return row(label, h('.segmented', { role: 'group', 'aria-label': label }, buttons))
}

/** A range that ends at 1 is shown in per cent, any other in pixels. */
function sliderRow(
  label: string,
  [min, max, step]: readonly number[],
  value: number,
  onChange: (value: number) => void,
) {
  const format = (number: number) => (max === 1 ? `${Math.round(100 * number)} %` : `${number} px`)
  const shown = h('output', {}, format(value))
  const range = h('input', { type: 'range', min, max, step, value, 'aria-label': label })
  range.oninput = () => {
    shown.textContent = format(range.valueAsNumber)
    onChange(range.valueAsNumber)
  }
  return row(label, range, shown)
}

function dashPreview(dash: string) {
  const dashes = dashPattern(dash as PlotStyle['dash'], 0.7).join(' ')
  return iconElement([['path', { d: 'M1 12H23', 'stroke-dasharray': dashes }]], {
    size: 30,
    strokeWidth: 1.8,
  })
}
