/*
 * Re-exports drawings from lucide under names that tell their use, adds a few keypad drawings of
 * its own, and turns any of them into page elements. A drawing is plain data, a list of SVG tag
 * names with their attributes, until `iconElement` builds an `<svg>` from it. The two button
 * functions both go through `iconElement`, one to make a button and the other to change it later.
 * Nothing is kept between calls, so one drawing can serve many elements.
 */
import type { IconNode } from 'lucide'
import { ElementBuilder as h, svgElement } from './dom.ts'
import * as HOME_ICONS from './home-icons.ts'

/** The shell's icons and those that apps ask for, named for what they stand for. */
export {
  Anchor as iconAnchor,
  ArrowDownToLine as iconViewFromAbove,
  Blocks as iconComponents,
  BookOpen as iconManual,
  Box as icon3d,
  ChartLine as iconPlot,
  Check as iconApply,
  ChevronLeft as iconPrevious,
  ChevronRight as iconNext,
  Circle as iconCircleEmpty,
  CircleCheck as iconCircleTicked,
  CircleHelp as iconHelp,
  Copy as iconCopy,
  CornerDownLeft as iconEnter,
  Eraser as iconEraser,
  Eye as iconEyeOpen,
  EyeOff as iconEyeCrossed,
  Film as iconLogo,
  Grid3x3 as iconGrid,
  Hand as iconHand,
  House as iconHome,
  ImageDown as iconImageExport,
  Keyboard as iconKeyboard,
  KeyboardOff as iconKeyboardHidden,
  Layers as iconContourMap,
  Lightbulb as iconExamples,
  Link as iconLink,
  Magnet as iconMagnet,
  Maximize as iconFullscreen,
  Maximize2 as iconExpand,
  Menu as iconMenu,
  Minimize as iconFullscreenExit,
  Monitor as iconMonitor,
  MousePointer2 as iconPointer,
  Move3d as iconViews,
  PaintBucket as iconStyles,
  Palette as iconPalette,
  PanelRightClose as iconHidePanel,
  Pause as iconPause,
  Pencil as iconPencil,
  Pin as iconPin,
  Play as iconPlay,
  Plus as iconAdd,
  Projector as iconProjection,
  Redo2 as iconRedo,
  Rotate3d as iconRotate,
  RotateCcw as iconReset,
  Save as iconSave,
  Scan as iconFit,
  Settings as iconSettings,
  SkipBack as iconSkipBack,
  SkipForward as iconSkipForward,
  SlidersHorizontal as iconRanges,
  Smartphone as iconPhone,
  Square as iconStop,
  Star as iconStar,
  StepBack as iconStepBack,
  StepForward as iconStepForward,
  Table as iconTable,
  Trash2 as iconTrash,
  TriangleAlert as iconWarning,
  Undo2 as iconUndo,
  WandSparkles as iconWand,
  X as iconClose,
  ZoomIn as iconZoomIn,
  ZoomOut as iconZoomOut,
} from 'lucide'
export type { IconNode }

export { HOME_ICONS }
/**
 * Follows the exports of the module: an icon added or renamed there changes this union with it.
 */
export type HomeIcon = keyof typeof HOME_ICONS

/** The keypad as it stands in each keypad mode. */
export const iconKeypadFull: IconNode = [
  ['rect', { x: 5, y: 2, width: 14, height: 20, rx: 2 }],
  ['path', { d: 'M5 9h14M9.7 9v13M14.3 9v13M5 13.3h14M5 17.7h14' }],
]
/**
 * Same outline and columns as the full keypad (14 wide from x = 5, so thirds fall near 9.7 and
 * 14.3), but the keys begin at y = 15 instead of 9.
 */
export const iconKeypadCompact: IconNode = [
  ['rect', { x: 5, y: 2, width: 14, height: 20, rx: 2 }],
  ['path', { d: 'M5 15h14M9.7 15v7M14.3 15v7M5 18.5h14' }],
]
export const iconKeypadOff: IconNode = [
  ['rect', { x: 5, y: 2, width: 14, height: 20, rx: 2 }],
  ['path', { d: 'M5 19h14' }],
]

/**
 * The drawings are made on this 24 by 24 grid, so `viewBox` has to stay as it is whatever size is
 * asked for.
 */
const ICON_DEFAULTS = {
  width: 24,
  height: 24,
  viewBox: '0 0 24 24',
  fill: 'none',
  stroke: 'currentColor',
  'stroke-width': 2,
  'stroke-linecap': 'round',
  'stroke-linejoin': 'round',
}

/** A drawing of the icon; without a label it is hidden from screen readers. */
export function iconElement(
  node: IconNode,
  { size = 18, strokeWidth = 1.9, label = '' } = {},
): SVGSVGElement {
  const named = label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': 'true' }
  // The order matters: what follows the defaults overrides them. The stroke is measured on the
  // grid and shrinks with the icon: 1.9 at size 18 comes out as 1.9 × 18 / 24 ≈ 1.4 pixels.
  const svg = svgElement('svg', {
    ...ICON_DEFAULTS,
    width: size,
    height: size,
    'stroke-width': strokeWidth,
    ...named,
  })
  svg.append(...node.map(([name, attributes]) => svgElement(name as keyof SVGElementTagNameMap, attributes)))
  return svg
}

/** A button that shows only an icon; `pressed` makes it a toggle. */
export function iconButton(
  node: IconNode,
  title: string,
  { className = 'btn icon ghost', pressed }: { className?: string; pressed?: boolean } = {},
): HTMLButtonElement {
  // The icon gets no label, since the button already carries the name. `pressed: false` still
  // yields "false", a toggle that is off; only leaving it out makes a plain button.
  return h(
    'button',
    {
      type: 'button',
      class: className,
      title,
      'aria-label': title,
      'aria-pressed': pressed === undefined ? undefined : String(pressed),
    },
    iconElement(node),
  )
}

/** Gives an icon button another icon and title. */
export function showOn(button: HTMLButtonElement, icon: IconNode, title: string): void {
  button.replaceChildren(iconElement(icon))
  // Both have to change: `aria-label` outranks `title`, so a screen reader would go on reading the
  // old name.
  button.title = title
  button.ariaLabel = title
}
