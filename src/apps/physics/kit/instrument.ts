import { createSurface } from '../../../kit/plot/surface.ts'
import { Viewport } from '../../../kit/plot/viewport.ts'
import type { Sheet } from './painters/lines.ts'

/** The sheet of an instrument. Its `colors.bg` is the instrument's own ground, so that labels are outlined in that. */
export interface Face<Name extends string> extends Sheet {
  palette: Record<Name, string>
}

interface Owner {
  onDestroy(end: () => void): void
}

/**
 * A canvas that is dark in every theme, as a tank or an oscilloscope is. Its styles give it a size, and its colours as
 * `--<prefix>-<name>`; the first name is that of the ground.
 */
export function createInstrument<Name extends string>(
  owner: Owner,
  canvas: HTMLCanvasElement,
  { prefix, names }: { prefix: string; names: readonly Name[] },
  paint: (face: Face<Name>) => void,
) {
  const vp = new Viewport()
  let palette: Record<Name, string> | undefined
  function readPalette() {
    const style = getComputedStyle(canvas)
    const entries = names.map((name) => [name, style.getPropertyValue(`--${prefix}-${name}`).trim()])
    return Object.fromEntries(entries) as Record<Name, string>
  }
  const surface = createSurface(canvas, vp, (ctx, theme) => {
    if (vp.width < 60) return
    palette ??= readPalette()
    const colors = { ...theme, bg: palette[names[0]!] }
    ctx.fillStyle = colors.bg
    ctx.fillRect(0, 0, vp.width, vp.height)
    paint({ ctx, vp, colors, palette, labels: true })
  })
  owner.onDestroy(surface.dispose)
  return { vp, paint: surface.paint, redraw: surface.redraw }
}

/** Pixels on a canvas of their own, from which they can be stretched smoothly. */
export function createBitmap() {
  const canvas = document.createElement('canvas')
  return {
    canvas,
    put(rgba: Uint8ClampedArray<ArrayBuffer>, width: number) {
      const image = new ImageData(rgba, width)
      if (canvas.width !== width || canvas.height !== image.height) {
        Object.assign(canvas, { width, height: image.height })
      }
      canvas.getContext('2d')!.putImageData(image, 0, 0)
    },
  }
}

/** Keeps what was made for as long as the values that it was made from stay the same. */
export function createMemo<Value>(): (madeFrom: readonly unknown[], make: () => Value) => Value {
  let kept: { key: string; value: Value } | undefined
  return (madeFrom, make) => {
    const key = JSON.stringify(madeFrom)
    if (kept?.key !== key) kept = { key, value: make() }
    return kept.value
  }
}
