import { checkBox } from '../../../kit/frames/controls.ts'
import {
  choiceRow,
  colorSwatches,
  createStyleDialog,
  settingRow,
  sliderRow,
} from '../../../kit/graph-dialog.ts'
import { readThemeColors } from '../../../kit/plot/theme-colors.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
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
export function createStyles(graph: Graph2dController, onToggle: (isOpen: boolean) => void) {
  let target: PlotRuntime | undefined
  function content() {
    target = graph.selected
    const kind = target?.info ? KINDS[target.info.kind].name : 'objeto'
    return {
      subtitle: target ? `${kind}: ${target.model.src.slice(0, 80)}` : 'Por defecto para objetos nuevos',
      rows: [colorRow(graph, target), styleRows(graph, target), h('h3', {}, 'Plano'), planeRows(graph)],
    }
  }
  const dialog = createStyleDialog('Estilos gráficos', content, onToggle)
  graph.on(['list'], () => target !== graph.selected && dialog.refresh())
  return dialog
}

/** The palette, for the defaults also the way through all of it, and any other colour. */
function colorRow(graph: Graph2dController, target?: PlotRuntime) {
  const current = target ? target.model.color : graph.state.defaults.color
  const colors = [...PALETTE.map(cssColor), ...(target ? [] : [''])]
  const swatches = colorSwatches(colors, current ? PALETTE.indexOf(current) : PALETTE.length, (at) =>
    graph.setStyle({ color: PALETTE[at] }, target),
  )
  if (!target) {
    const title = 'Rotar la paleta automáticamente'
    Object.assign(swatches.lastChild!, { className: 'chip', textContent: 'Auto', title, ariaLabel: title })
  }
  const picker = h('input', {
    type: 'color',
    title: 'Color personalizado',
    'aria-label': 'Color personalizado',
    value: themeColor(current ?? PALETTE[0]!, readThemeColors().series),
    oninput() {
      swatches.set('')
      graph.setStyle({ color: picker.value }, target)
    },
  })
  swatches.append(picker)
  return settingRow('Color', swatches)
}

function styleRows(graph: Graph2dController, target?: PlotRuntime): HTMLElement[] {
  const style = graph.styleOf(target)
  const set = (patch: Partial<PlotStyle>) => graph.setStyle(patch, target)
  const slider = (label: string, field: keyof typeof STYLE_RANGES) =>
    sliderRow(label, STYLE_RANGES[field], style[field], (value) => set({ [field]: value }))
  const choice = (label: string, field: 'dash' | 'arrow' | 'pointShape', titles: Record<string, string>) =>
    choiceRow(label, titles, style[field], (key) => set({ [field]: key }))
  const lines = choice('Línea', 'dash', DASHES)
  for (const [at, button] of lines.querySelectorAll('button').entries()) {
    button.title = button.textContent!
    button.replaceChildren(dashPreview(Object.keys(DASHES)[at]!))
  }
  const kind = target?.info?.kind
  const only = (kinds: GraphKind[], ...rows: HTMLElement[]) => (!kind || kinds.includes(kind) ? rows : [])
  return [
    ...(kind === 'point' || kind === 'scatter' ? [] : [slider('Grosor', 'width'), lines]),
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
    choiceRow(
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

function dashPreview(dash: string) {
  const dashes = dashPattern(dash as PlotStyle['dash'], 0.7).join(' ')
  return iconElement([['path', { d: 'M1 12H23', 'stroke-dasharray': dashes }]], {
    size: 30,
    strokeWidth: 1.8,
  })
}
