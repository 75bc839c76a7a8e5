import {
  Atom,
  AudioWaveform,
  BookOpen,
  Box,
  Calculator,
  Captions,
  ChartColumn,
  ChartLine,
  ChartSpline,
  Check,
  ChevronDown,
  ChevronLeft,
  ChevronRight,
  CircleCheck,
  Clapperboard,
  Code,
  Copy,
  CornerDownLeft,
  Download,
  Film,
  Footprints,
  Globe,
  Grid3x3,
  Hand,
  House,
  Keyboard,
  KeyboardOff,
  Landmark,
  Laptop,
  Library,
  Lightbulb,
  ListVideo,
  Lock,
  Magnet,
  Maximize,
  Menu,
  Minimize,
  Monitor,
  MoveUpRight,
  Network,
  Palette,
  PanelBottom,
  Pause,
  Play,
  Plus,
  Rocket,
  RotateCcw,
  Ruler,
  Scan,
  Settings,
  Shapes,
  ShieldCheck,
  Sigma,
  SkipBack,
  SkipForward,
  SlidersHorizontal,
  Smartphone,
  Sparkles,
  Spline,
  SquareFunction,
  Tablet,
  Target,
  Trash2,
  Undo2,
  Variable,
  Volume2,
  Waves,
  Wifi,
  WifiOff,
  Workflow,
  X,
  Zap,
  ZoomIn,
} from 'lucide'
import { type IconNode, iconKeypadCompact, iconKeypadFull, iconKeypadOff } from '../../shell/ui/icons.ts'
import { type Ctx, type Faded, layer } from './canvas.ts'
import { VIDEO_COLORS } from './palette.ts'

/** The icons that chapters and mock-ups call by name. */
export const VIDEO_ICONS = {
  atom: Atom,
  'audio-waveform': AudioWaveform,
  'book-open': BookOpen,
  box: Box,
  calculator: Calculator,
  captions: Captions,
  'chart-column': ChartColumn,
  'chart-line': ChartLine,
  'chart-spline': ChartSpline,
  check: Check,
  'chevron-down': ChevronDown,
  'chevron-left': ChevronLeft,
  'chevron-right': ChevronRight,
  'circle-check': CircleCheck,
  clapperboard: Clapperboard,
  code: Code,
  copy: Copy,
  'corner-down-left': CornerDownLeft,
  download: Download,
  film: Film,
  footprints: Footprints,
  globe: Globe,
  'grid-3x3': Grid3x3,
  hand: Hand,
  house: House,
  keyboard: Keyboard,
  'keyboard-off': KeyboardOff,
  landmark: Landmark,
  laptop: Laptop,
  library: Library,
  lightbulb: Lightbulb,
  'list-video': ListVideo,
  lock: Lock,
  magnet: Magnet,
  maximize: Maximize,
  menu: Menu,
  minimize: Minimize,
  monitor: Monitor,
  'move-up-right': MoveUpRight,
  network: Network,
  palette: Palette,
  'panel-bottom': PanelBottom,
  pause: Pause,
  play: Play,
  plus: Plus,
  rocket: Rocket,
  'rotate-ccw': RotateCcw,
  ruler: Ruler,
  scan: Scan,
  settings: Settings,
  shapes: Shapes,
  'shield-check': ShieldCheck,
  sigma: Sigma,
  'skip-back': SkipBack,
  'skip-forward': SkipForward,
  'sliders-horizontal': SlidersHorizontal,
  smartphone: Smartphone,
  sparkles: Sparkles,
  spline: Spline,
  tablet: Tablet,
  target: Target,
  'trash-2': Trash2,
  'undo-2': Undo2,
  variable: Variable,
  'volume-2': Volume2,
  waves: Waves,
  wifi: Wifi,
  'wifi-off': WifiOff,
  workflow: Workflow,
  x: X,
  zap: Zap,
  'zoom-in': ZoomIn,
  'function-square': SquareFunction,
  'keypad-full': iconKeypadFull,
  'keypad-compact': iconKeypadCompact,
  'keypad-off': iconKeypadOff,
} satisfies Record<string, IconNode>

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
    ctx.transform(size / 24, 0, 0, size / 24, x - size / 2, y - size / 2)
    ctx.strokeStyle = color
    ctx.lineWidth = w
    ctx.lineCap = ctx.lineJoin = 'round'
    ctx.stroke(pathOf(typeof icon === 'string' ? VIDEO_ICONS[icon] : icon))
  })
}

export type IconPainter = (ctx: Ctx, x: number, y: number, size: number) => void

/** The `dibujaIcono` of a chip. */
export function conIcono(icon: Icon, color = VIDEO_COLORS.acento): IconPainter {
  return (ctx, x, y, size) => vtIcon(ctx, icon, x, y, size, color)
}

const paths = new WeakMap<IconNode, Path2D>()

function pathOf(icon: IconNode): Path2D {
  let whole = paths.get(icon)
  if (whole) return whole
  whole = new Path2D()
  for (const [kind, attributes] of icon) {
    const n = (name: string) => Number(attributes[name] ?? 0)
    const { d, points } = attributes
    const path = new Path2D(points ? `M${points}${kind === 'polygon' ? 'z' : ''}` : String(d ?? ''))
    if (kind === 'circle') path.arc(n('cx'), n('cy'), n('r'), 0, 2 * Math.PI)
    if (kind === 'ellipse') path.ellipse(n('cx'), n('cy'), n('rx'), n('ry'), 0, 0, 2 * Math.PI)
    if (kind === 'rect') path.roundRect(n('x'), n('y'), n('width'), n('height'), n('rx'))
    if (kind === 'line') {
      path.moveTo(n('x1'), n('y1'))
      path.lineTo(n('x2'), n('y2'))
    }
    whole.addPath(path)
  }
  paths.set(icon, whole)
  return whole
}
