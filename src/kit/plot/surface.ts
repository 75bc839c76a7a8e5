import { labelRoom } from './labels/labels.ts'
import { paintWithLabels } from './labels/painting.ts'
import { readThemeColors, type ThemeColors, watchTheme } from './theme-colors.ts'

/** A canvas that keeps to its box, its theme and the rhythm of the screen. Painters work in CSS pixels. */
export interface Surface {
  readonly ctx: CanvasRenderingContext2D
  colors(): ThemeColors
  /** Reads the theme again and repaints. Surfaces do so by themselves when it changes. */
  refreshColors(): void
  /** Takes the size of the box; true when it has changed. A hidden canvas keeps what it has. */
  resize(): boolean
  /** Paints now. A hidden canvas paints when it is shown. */
  paint(): void
  /** Paints in the next frame, however often it is asked before. */
  redraw(): void
  /** Not needed where the canvas is thrown away together with the surface. */
  dispose(): void
}

/**
 * Lays a surface over the canvas. `view` is told its size, never below `least`; `paint` gets a clean sheet in the
 * theme's paper colour each time. `onResize` can show something else in the new size.
 */
export function createSurface(
  canvas: HTMLCanvasElement,
  view: { width: number; height: number; setSize(width: number, height: number): void },
  paint: (ctx: CanvasRenderingContext2D, colors: ThemeColors) => void,
  {
    least = [2, 2],
    onResize,
  }: { least?: readonly [width: number, height: number]; onResize?: () => void } = {},
): Surface {
  const ctx = canvas.getContext('2d')!
  let colors = readThemeColors()
  let frame = 0
  let isShown = false
  const controls = new WeakSet<Element>()

  function resize(): boolean {
    // The layout's size: an overlay that grows as it opens would measure too small otherwise.
    const [boxWidth, boxHeight] = [canvas.clientWidth, canvas.clientHeight]
    isShown = boxWidth >= 2 && boxHeight >= 2
    if (!isShown) return false
    const width = Math.max(least[0], boxWidth)
    const height = Math.max(least[1], boxHeight)
    const { left, right, top, bottom } = canvas.getBoundingClientRect()
    const across = devicePixels(left, right, width)
    const down = devicePixels(top, bottom, height)
    if (canvas.width === across && canvas.height === down && view.width === width && view.height === height) {
      return false
    }
    canvas.width = across
    canvas.height = down
    view.setSize(width, height)
    // A canvas without a size in its styles takes that of its pixels, and would grow with every measurement.
    if (canvas.clientWidth !== boxWidth) canvas.style.inlineSize = `${boxWidth}px`
    if (canvas.clientHeight !== boxHeight) canvas.style.blockSize = `${boxHeight}px`
    onResize?.()
    return true
  }

  function paintNow() {
    cancelAnimationFrame(frame)
    frame = 0
    resize()
    if (!isShown) return
    ctx.setTransform(canvas.width / view.width, 0, 0, canvas.height / view.height, 0, 0)
    ctx.fillStyle = colors.bg
    ctx.fillRect(0, 0, view.width, view.height)
    ctx.save()
    try {
      paintWithLabels(ctx, colors, view, () => {
        keepOffControls()
        paint(ctx, colors)
      })
    } finally {
      ctx.restore()
    }
  }

  /** No label is written under a control, and when one comes or goes, the labels have another room. */
  function keepOffControls() {
    const { left: x, top: y } = canvas.getBoundingClientRect()
    for (const control of controlsOver(canvas)) {
      if (!controls.has(control)) observer.observe(control)
      controls.add(control)
      const { left, top, right, bottom } = control.getBoundingClientRect()
      labelRoom(ctx)!.occupy({ left: left - x, top: top - y, right: right - x, bottom: bottom - y })
    }
  }

  function redraw() {
    frame ||= requestAnimationFrame(paintNow)
  }
  function refreshColors() {
    colors = readThemeColors()
    redraw()
  }

  const leaveTheme = watchTheme(canvas, refreshColors)
  const observer = new ResizeObserver(paintNow)
  observer.observe(canvas)
  return {
    ctx,
    colors: () => colors,
    refreshColors,
    resize,
    paint: paintNow,
    redraw,
    dispose() {
      cancelAnimationFrame(frame)
      observer.disconnect()
      leaveTheme()
    },
  }
}

/** A side of the backing store. Browsers lay a box between whole device pixels; with as many, no line is blurred. */
function devicePixels(from: number, to: number, size: number): number {
  const ratio = devicePixelRatio || 1
  const fits = ratio <= 3 && Math.abs(to - from - size) < 1
  return fits ? Math.round(to * ratio) - Math.round(from * ratio) : Math.round(size * Math.min(ratio, 3))
}

/** What floats over the canvas, such as its tools. A message can't be pressed, and goes again: the labels stay as they are. */
function controlsOver(canvas: HTMLCanvasElement): Element[] {
  const around = [canvas.parentElement, canvas.parentElement?.parentElement]
  return around
    .flatMap((parent) => [...(parent?.children ?? [])])
    .filter((el) => {
      const { position, pointerEvents } = getComputedStyle(el)
      return position === 'absolute' && pointerEvents !== 'none' && !el.contains(canvas)
    })
}
