import type { Sheet } from '../../kit/painters/lines.ts'
import { drawFieldLine, linesInView } from './field-lines.ts'
import { drawPotential } from './potential.ts'
import type { Settings } from './settings.ts'

/**
 * All that does not depend on the test charge: map, equipotentials and field lines. It is kept as a picture while only
 * that one moves. While the others or the view move it is sketched; at rest, `redraw` brings the fine one.
 */
export function createBackdrop(settings: Settings, redraw: () => void) {
  const picture = document.createElement('canvas')
  let [seen, painted] = [{ key: '', colors: {} }, {}]
  /** 0 for the fine picture. A drag's sketches get rougher, up to 3, until one takes no more than its share of a frame. */
  let roughness = 0
  let timer = 0

  function paint(sheet: Sheet) {
    const start = performance.now()
    drawPotential(sheet, settings, roughness)
    if (settings.show.lines) {
      for (const line of linesInView(settings.list, sheet.vp, settings.show.density, roughness))
        drawFieldLine(sheet, line, roughness > 0)
    }
    if (roughness && performance.now() - start > SKETCH_MS) roughness = Math.min(3, roughness + 1)
  }

  function rest() {
    timer = 0
    if (roughness) redraw()
    roughness = 0
  }

  return {
    draw(sheet: Sheet) {
      const { ctx, vp, colors } = sheet
      const { list, show } = settings
      if (!list.length) return
      const { width, height } = ctx.canvas
      const key = JSON.stringify([list, show, vp.xmin, vp.xmax, vp.ymin, vp.ymax, width])
      if (key !== seen.key || colors !== seen.colors) {
        seen = { key, colors }
        roughness = timer ? Math.max(1, roughness) : 0
        clearTimeout(timer)
        timer = window.setTimeout(rest, REST_MS)
      }
      if (roughness) return paint(sheet)
      if (painted !== seen) {
        const kept = Object.assign(picture, { width, height }).getContext('2d')!
        kept.scale(width / vp.width, height / vp.height)
        paint({ ...sheet, ctx: kept })
        painted = seen
      }
      ctx.drawImage(picture, 0, 0, vp.width, vp.height)
    },
    destroy: () => clearTimeout(timer),
  }
}

const REST_MS = 220
const SKETCH_MS = 6
