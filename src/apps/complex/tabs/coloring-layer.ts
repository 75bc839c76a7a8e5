import { runAtOnce, runInSlices } from '../../../engines/slices.ts'
import { createLatest } from '../../../kit/latest.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type ComplexFunction, paintDomainImage } from '../mathematics/domain-coloring.ts'

const PREVIEW_MS = 6
const REST_MS = 160

/**
 * The colours of a function under a plane. A new view gets a coarse picture within its frame; once it has been at rest,
 * the sharp one is made in slices. `onChange` tells when that work begins, and when the plane should draw again.
 */
export function createColoringLayer(onChange: (isSharp: boolean) => void) {
  const picture = h('canvas')
  const latest = createLatest()
  let subject: { f: ComplexFunction; contours: boolean } | null = null
  /** The view that the picture is of, and the side of its cells in pixels. */
  let held = { view: '', cell: 1 }
  /** What a sample of this function has been seen to cost. */
  let sampleMs = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function prepare(vp: Viewport, cell: number) {
    const image = new ImageData(Math.ceil(vp.width / cell), Math.ceil(vp.height / cell))
    const { xmin, ymax } = vp
    const [xmax, ymin] = [vp.toWorldX(image.width * cell), vp.toWorldY(image.height * cell)]
    const view = vp.signature()
    return {
      samples: image.width * image.height,
      work: paintDomainImage(image, { xmin, xmax, ymin, ymax }, subject!.f, subject!.contours),
      keep() {
        Object.assign(picture, { width: image.width, height: image.height })
        picture.getContext('2d')!.putImageData(image, 0, 0)
        held = { view, cell }
      },
    }
  }

  function preview(vp: Viewport, cell: number) {
    const { samples, work, keep } = prepare(vp, cell)
    const began = performance.now()
    runAtOnce(work)
    sampleMs = (performance.now() - began) / samples
    keep()
  }

  function sharpen(vp: Viewport) {
    const { work, keep } = prepare(vp, 1)
    const show = () => {
      keep()
      onChange(true)
    }
    latest.run((signal) => runInSlices(work, signal), show, console.error)
  }

  /** Drops the work on its way; the next frame begins it again. */
  function stop() {
    clearTimeout(timer)
    latest.cancel()
    if (held.cell > 1) held.view = ''
  }

  return {
    stop,
    /** Null paints nothing. */
    show(next: typeof subject) {
      stop()
      subject = next
      held.view = ''
      sampleMs = 0
      onChange(!next)
    },
    draw(ctx: CanvasRenderingContext2D, vp: Viewport) {
      if (!subject) return
      if (held.view !== vp.signature()) {
        stop()
        if (!sampleMs) preview(vp, 32)
        preview(vp, Math.max(4, Math.ceil(Math.sqrt((vp.width * vp.height * sampleMs) / PREVIEW_MS))))
        timer = setTimeout(sharpen, REST_MS, vp)
        onChange(false)
      }
      ctx.imageSmoothingEnabled = held.cell > 1
      ctx.drawImage(picture, 0, 0, picture.width * held.cell, picture.height * held.cell)
    },
  }
}
