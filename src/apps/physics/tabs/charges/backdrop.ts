import { runAtOnce, runInSlices } from '../../../../engines/slices.ts'
import { createLatest } from '../../../../kit/latest.ts'
import type { Sheet } from '../../kit/painters/lines.ts'
import { drawFieldLine, linesInView } from './field-lines.ts'
import { drawPotential } from './potential.ts'
import type { Settings } from './settings.ts'

/**
 * All that does not depend on the test charge: map, equipotentials and field lines. It is kept as a picture while only
 * that one moves. While the others or the view move it is sketched; at rest, the fine one is made in slices, and
 * `redraw` brings it.
 */
export function createBackdrop(settings: Settings, redraw: () => void) {
  const latest = createLatest()
  let picture: HTMLCanvasElement | undefined
  let seen = { key: '', colors: {}, at: -REST_MS }
  /** A drag's sketches get rougher, up to 3, until one takes no more than its share of a frame. */
  let roughness = 1
  let timer = 0

  function* paint(sheet: Sheet, roughness = 0) {
    drawPotential(sheet, settings, roughness)
    yield
    if (!settings.show.lines) return
    for (const line of linesInView(settings.list, sheet.vp, settings.density, roughness)) {
      drawFieldLine(sheet, line, roughness > 0)
      yield
    }
  }

  function sketch(sheet: Sheet) {
    const start = performance.now()
    runAtOnce(paint(sheet, roughness))
    if (performance.now() - start > SKETCH_MS) roughness = Math.min(3, roughness + 1)
  }

  /** Makes the fine picture, at once when it takes no longer than a person may wait for a frame. */
  function refine(sheet: Sheet) {
    const { width, height } = sheet.ctx.canvas
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    const ctx = canvas.getContext('2d')!
    ctx.scale(width / sheet.vp.width, height / sheet.vp.height)
    const work = paint({ ...sheet, ctx })
    const show = () => {
      picture = canvas
      roughness = 1
    }
    const end = performance.now() + AT_ONCE_MS
    while (performance.now() < end) if (work.next().done) return show()
    latest.run(
      (signal) => runInSlices(work, signal),
      () => {
        show()
        redraw()
      },
      console.error,
    )
  }

  function stop() {
    clearTimeout(timer)
    latest.cancel()
  }

  return {
    draw(sheet: Sheet) {
      const { ctx, vp, colors } = sheet
      const { list, show } = settings
      if (!list.length) return
      const key = JSON.stringify([list, show, vp.xmin, vp.xmax, vp.ymin, vp.ymax, ctx.canvas.width])
      if (key !== seen.key || colors !== seen.colors) {
        stop()
        picture = undefined
        const now = performance.now()
        if (now - seen.at > REST_MS) refine(sheet)
        else
          timer = window.setTimeout(() => {
            refine(sheet)
            redraw()
          }, REST_MS)
        seen = { key, colors, at: now }
      }
      if (picture) ctx.drawImage(picture, 0, 0, vp.width, vp.height)
      else sketch(sheet)
    },
    destroy: stop,
  }
}

const REST_MS = 220
const SKETCH_MS = 6
const AT_ONCE_MS = 20
