import { readCssVar } from '../../shell/ui/dom.ts'

/** The theme as drawing code needs it: colours as texts, and how large to write. */
export interface ThemeColors {
  /** The paper. */
  bg: string
  minor: string
  major: string
  axis: string
  label: string
  font: string
  mono: string
  ink: string
  muted: string
  accent: string
  accentSoft: string
  good: string
  bad: string
  warn: string
  equals: string
  surface: string
  /** The six colours that tell curves apart. */
  series: string[]
  /** What the reader's text size multiplies every font size by. */
  textScale: number
}

/** Reads the theme as it is now. Plots keep what they read until `watchTheme` tells them of a change. */
export function readThemeColors(): ThemeColors {
  return {
    bg: readCssVar('--plot-bg') || readCssVar('--surface'),
    minor: readCssVar('--plot-grid-minor'),
    major: readCssVar('--plot-grid-major'),
    axis: readCssVar('--plot-axis'),
    label: readCssVar('--plot-label'),
    font: readCssVar('--f-ui') || 'sans-serif',
    mono: readCssVar('--f-mono') || 'monospace',
    ink: readCssVar('--ink'),
    muted: readCssVar('--muted'),
    accent: readCssVar('--accent'),
    accentSoft: readCssVar('--accent-soft'),
    good: readCssVar('--good'),
    bad: readCssVar('--bad'),
    warn: readCssVar('--warn'),
    equals: readCssVar('--equals'),
    surface: readCssVar('--surface'),
    series: [1, 2, 3, 4, 5, 6].map((n) => readCssVar(`--plot-${n}`)),
    textScale: Number.parseFloat(readCssVar('--fs-xs')) / 11 || 1,
  }
}

/**
 * Calls `repaint` when the theme or the text size changes, until the returned function is called or the canvas is
 * gone: a chart that was thrown away needs no farewell.
 */
export function watchTheme(canvas: HTMLCanvasElement, repaint: () => void): () => void {
  if (!observer) {
    observer = new MutationObserver(repaintAll)
    observer.observe(document.documentElement, { attributeFilter: ['data-theme', 'style'] })
  }
  const reference = new WeakRef(canvas)
  repaints.add(reference)
  repaintOf.set(canvas, repaint)
  return () => void repaints.delete(reference)
}

/** Any colour that a canvas understands as [red, green, blue, alpha], 0 to 255 and 0 to 1. */
export function parseColor(color: string): Rgba {
  // Asking a canvas is slow, and an animation asks for the same few colours in every frame.
  if (parsed.size > 1000) parsed.clear()
  if (!parsed.has(color)) parsed.set(color, askCanvas(color))
  return parsed.get(color)!
}

type Rgba = readonly [red: number, green: number, blue: number, alpha: number]

function askCanvas(color: string): Rgba {
  scratch ??= document.createElement('canvas').getContext('2d')!
  scratch.fillStyle = 'transparent'
  scratch.fillStyle = color
  const text = String(scratch.fillStyle)
  if (text.startsWith('#')) {
    const rgb = Number.parseInt(text.slice(1), 16)
    return [rgb >> 16, (rgb >> 8) & 255, rgb & 255, 1]
  }
  if (!text.startsWith('rgb')) {
    // oklch(), lab() and mixtures keep their own notation: only a pixel tells what they are.
    scratch.clearRect(0, 0, 1, 1)
    scratch.fillRect(0, 0, 1, 1)
    const [r, g, b, a] = scratch.getImageData(0, 0, 1, 1).data
    return [r!, g!, b!, a! / 255]
  }
  const [r = 0, g = 0, b = 0, a = 1] = text.match(/[\d.]+/g)?.map(Number) ?? []
  return [r, g, b, a]
}

/** The colour a fraction `t` of the way from one to the other. */
export function mixColors(a: string, b: string, t: number, alpha = 1): string {
  const [from, to] = [parseColor(a), parseColor(b)]
  const [red, green, blue] = [0, 1, 2].map((i) => Math.round(from[i]! + (to[i]! - from[i]!) * t))
  return `rgba(${red}, ${green}, ${blue}, ${alpha})`
}

export function withAlpha(color: string, alpha: number): string {
  return mixColors(color, color, 0, alpha)
}

function repaintAll() {
  for (const reference of repaints) {
    const canvas = reference.deref()
    if (canvas) repaintOf.get(canvas)?.()
    else repaints.delete(reference)
  }
}

const parsed = new Map<string, Rgba>()
let scratch: CanvasRenderingContext2D | undefined
let observer: MutationObserver | undefined
const repaints = new Set<WeakRef<HTMLCanvasElement>>()
const repaintOf = new WeakMap<HTMLCanvasElement, () => void>()
