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
  let isCoarse = false
  let timer = 0

  function paint(sheet: Sheet) {
    drawPotential(sheet, settings, isCoarse)
    if (!settings.show.lines) return
    for (const line of linesInView(settings.list, sheet.vp, settings.show.density, isCoarse))
      drawFieldLine(sheet, line, isCoarse)
  }

  function rest() {
    timer = 0
    if (isCoarse) redraw()
    isCoarse = false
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
        isCoarse = timer !== 0
        clearTimeout(timer)
        timer = window.setTimeout(rest, REST_MS)
      }
      if (isCoarse) return paint(sheet)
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
