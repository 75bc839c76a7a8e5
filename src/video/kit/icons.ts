/*
 * Strokes line icons from lucide and from the shell's own set on a canvas. A name is looked up in
 * the table and a drawing is taken as it is; both then go through one function that scales their
 * 24-unit grid to the wanted size. Rows of icons and the painters made for chips call that same
 * function. Each drawing is turned into a path once and kept, and since size, colour and place are
 * applied only when stroking, one path serves them all.
 */
import * as lucide from 'lucide'
import { type IconNode, iconKeypadCompact, iconKeypadFull, iconKeypadOff } from '../../shell/ui/icons.ts'
import { type Ctx, type Faded, layer } from './canvas.ts'
import { VIDEO_COLORS } from './palette.ts'

/** The icons that chapters and mock-ups call by name. */
export const VIDEO_ICONS = {
  atom: lucide.Atom,
  'audio-waveform': lucide.AudioWaveform,
  'book-open': lucide.BookOpen,
  box: lucide.Box,
  calculator: lucide.Calculator,
  captions: lucide.Captions,
  'chart-column': lucide.ChartColumn,
  'chart-line': lucide.ChartLine,
  'chart-spline': lucide.ChartSpline,
  check: lucide.Check,
  'chevron-down': lucide.ChevronDown,
  'chevron-left': lucide.ChevronLeft,
  'chevron-right': lucide.ChevronRight,
  'circle-check': lucide.CircleCheck,
  clapperboard: lucide.Clapperboard,
  code: lucide.Code,
  copy: lucide.Copy,
  'corner-down-left': lucide.CornerDownLeft,
  download: lucide.Download,
  film: lucide.Film,
  footprints: lucide.Footprints,
  globe: lucide.Globe,
  'grid-3x3': lucide.Grid3x3,
  hand: lucide.Hand,
  house: lucide.House,
  keyboard: lucide.Keyboard,
  'keyboard-off': lucide.KeyboardOff,
  landmark: lucide.Landmark,
  laptop: lucide.Laptop,
  library: lucide.Library,
  lightbulb: lucide.Lightbulb,
  'list-video': lucide.ListVideo,
  lock: lucide.Lock,
  magnet: lucide.Magnet,
  maximize: lucide.Maximize,
  menu: lucide.Menu,
  minimize: lucide.Minimize,
  monitor: lucide.Monitor,
  'move-up-right': lucide.MoveUpRight,
  network: lucide.Network,
  palette: lucide.Palette,
  'panel-bottom': lucide.PanelBottom,
  pause: lucide.Pause,
  play: lucide.Play,
  plus: lucide.Plus,
  rocket: lucide.Rocket,
  'rotate-ccw': lucide.RotateCcw,
  ruler: lucide.Ruler,
  scan: lucide.Scan,
  settings: lucide.Settings,
  shapes: lucide.Shapes,
  'shield-check': lucide.ShieldCheck,
  sigma: lucide.Sigma,
  'skip-back': lucide.SkipBack,
  'skip-forward': lucide.SkipForward,
  'sliders-horizontal': lucide.SlidersHorizontal,
  smartphone: lucide.Smartphone,
  sparkles: lucide.Sparkles,
  spline: lucide.Spline,
  tablet: lucide.Tablet,
  target: lucide.Target,
  'trash-2': lucide.Trash2,
  'undo-2': lucide.Undo2,
  variable: lucide.Variable,
  'volume-2': lucide.Volume2,
  waves: lucide.Waves,
  wifi: lucide.Wifi,
  'wifi-off': lucide.WifiOff,
  workflow: lucide.Workflow,
  x: lucide.X,
  zap: lucide.Zap,
  'zoom-in': lucide.ZoomIn,
  'function-square': lucide.SquareFunction,
  'keypad-full': iconKeypadFull,
  'keypad-compact': iconKeypadCompact,
  'keypad-off': iconKeypadOff,
} satisfies Record<string, IconNode>

/**
 * The table is checked with `satisfies`, which leaves its keys as literals, so a misspelt name
 * fails to compile here instead of being looked up as undefined.
 */
export type IconName = keyof typeof VIDEO_ICONS

/** An icon by its name, or any drawing of the shell's or of lucide. */
export type Icon = IconName | IconNode

/** An icon centred on (x, y); `w` is its stroke, of 24. */
export function vtIcon(
  ctx: Ctx,
  icon: Icon,
  x: number,
  y: number,
  size = 24,
  color = VIDEO_COLORS.ink,
  { a = 1, w = 2 }: Faded & { w?: number } = {},
): void {
  layer(ctx, a, () => {
    // The middle of the grid, (12, 12), lands on (x, y). At size 48 about (100, 100) the scale is
    // 2 and the offset 76, and 2 × 12 + 76 = 100.
    ctx.transform(size / 24, 0, 0, size / 24, x - size / 2, y - size / 2)
    ctx.strokeStyle = color
    // Set in grid units, because the scale is already in force: a `w` of 2 at size 48 is stroked 4
    // wide, so thickness grows with the icon.
    ctx.lineWidth = w
    ctx.lineCap = ctx.lineJoin = 'round'
    ctx.stroke(pathOf(typeof icon === 'string' ? VIDEO_ICONS[icon] : icon))
  })
}

/** Icons side by side: the first is centred on (x, y), and each next one is `step` further. */
export function drawIconRow(
  ctx: Ctx,
  icons: readonly Icon[],
  x: number,
  y: number,
  step: number,
  size: number,
  color?: string,
): void {
  // A missing colour is passed on as undefined, which lets the default ink of `vtIcon` apply.
  for (const [i, icon] of icons.entries()) vtIcon(ctx, icon, x + step * i, y, size, color)
}

export type IconPainter = (ctx: Ctx, x: number, y: number, size: number) => void

/** The `dibujaIcono` of a chip. */
export function conIcono(icon: Icon, color = VIDEO_COLORS.acento): IconPainter {
  // Icon and colour are bound when the painter is made; place and size come with each call.
  return (ctx, x, y, size) => vtIcon(ctx, icon, x, y, size, color)
}

/**
 * Keyed by the drawing object, so a name and its drawing share one path, and the path can be
 * collected along with a drawing made on the fly. A drawing changed in place after its first use
 * would still show its old path.
 */
const paths = new WeakMap<IconNode, Path2D>()

function pathOf(icon: IconNode): Path2D {
  let whole = paths.get(icon)
  if (whole) return whole
  whole = new Path2D()
  for (const [kind, attributes] of icon) {
    // An absent attribute counts as 0, so a `rect` without `rx` gets square corners.
    const n = (name: string) => Number(attributes[name] ?? 0)
    const { d, points } = attributes
    // Points become path data: after `M`, further pairs are read as lines, and `z` closes a
    // polygon. An element with neither `d` nor `points` starts from an empty path, which the
    // branches below fill.
    const path = new Path2D(points ? `M${points}${kind === 'polygon' ? 'z' : ''}` : String(d ?? ''))
    if (kind === 'circle') path.arc(n('cx'), n('cy'), n('r'), 0, 2 * Math.PI)
    if (kind === 'ellipse') path.ellipse(n('cx'), n('cy'), n('rx'), n('ry'), 0, 0, 2 * Math.PI)
    if (kind === 'rect') path.roundRect(n('x'), n('y'), n('width'), n('height'), n('rx'))
    if (kind === 'line') {
      path.moveTo(n('x1'), n('y1'))
      path.lineTo(n('x2'), n('y2'))
    }
    // Each element has its own path until here. Drawn straight into the shared one, an arc would
    // be joined by a line to wherever the element before it ended.
    whole.addPath(path)
  }
  paths.set(icon, whole)
  return whole
}
