import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import {
  type IconNode,
  iconButton,
  iconFit,
  iconGrid,
  iconHand,
  iconStyles,
  iconZoomIn,
  iconZoomOut,
} from '../../shell/ui/icons.ts'

/** How a figure is drawn. The plane's tools change it, and its owner keeps it. */
export interface PlaneStyle {
  /** Of the owner's lines. */
  width: number
  /** Whether the owner writes names. */
  labels: boolean
  grid: boolean
}

interface PlaneToolsOptions {
  /** Changed in place. */
  style: PlaneStyle
  onStyle(): void
  zoom(steps: 1 | -1): void
  fit(): void
  /** Only zoom, fit and grid. */
  few: boolean | undefined
}

type Tool = readonly [icon: IconNode, title: string, run: () => unknown, isOn?: () => boolean]

/** The buttons beside a plane, and the palette that one of them opens. */
export function createPlaneTools({ style, onStyle, zoom, fit, few }: PlaneToolsOptions) {
  let isMoving = false
  const palette = createPalette(style, onStyle)
  const view: Tool[] = [
    [iconZoomIn, 'Acercar (+)', () => zoom(1)],
    [iconZoomOut, 'Alejar (−)', () => zoom(-1)],
    [iconFit, 'Ajustar la vista', fit],
    [iconGrid, 'Cuadrícula', toggleGrid, () => style.grid],
  ]
  const move: Tool = [
    iconHand,
    'Mover el lienzo (sin arrastrar puntos)',
    () => (isMoving = !isMoving),
    () => isMoving,
  ]
  const styles: Tool = [
    iconStyles,
    'Estilos: grosor y etiquetas',
    () => (palette.hidden = !palette.hidden),
    () => !palette.hidden,
  ]
  function toggleGrid() {
    style.grid = !style.grid
    onStyle()
  }
  const toolbar = h(
    '.tg-toolbar',
    { role: 'toolbar', 'aria-label': 'Herramientas del plano', 'aria-orientation': 'vertical' },
    (few ? view : [move, ...view, styles]).map(toolButton),
  )
  return {
    els: [toolbar, palette],
    /** A drag moves the plane, even where it begins on a point. */
    isMoving: () => isMoving,
  }
}

function toolButton([icon, title, run, isOn]: Tool) {
  const button = iconButton(icon, title, { className: 'tg-tool btn icon ghost', pressed: isOn?.() })
  button.addEventListener('click', () => {
    run()
    if (isOn) button.ariaPressed = String(isOn())
  })
  return button
}

function createPalette(style: PlaneStyle, onChange: () => void) {
  const width = h('input', {
    type: 'range',
    min: 1,
    max: 5,
    step: 0.5,
    value: style.width,
    'aria-label': 'Grosor de línea',
  })
  width.addEventListener('input', () => {
    style.width = width.valueAsNumber
    onChange()
  })
  const labels = h('input', { type: 'checkbox', checked: style.labels, 'aria-label': 'Mostrar etiquetas' })
  labels.addEventListener('change', () => {
    style.labels = labels.checked
    onChange()
  })
  return h(
    '.tg-palette',
    { role: 'dialog', 'aria-label': 'Estilos', hidden: true },
    h('label.tg-pal-row', {}, 'Grosor ', width),
    h('label.tg-pal-row', {}, labels, ' Etiquetas'),
  )
}
