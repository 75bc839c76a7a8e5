import type { Sheet } from '../../kit/painters/lines.ts'
import { drawFieldLine, linesInView } from './field-lines.ts'
import { drawPotential } from './potential.ts'
import type { Settings } from './settings.ts'

/**
 * All that does not depend on the test charge: map, equipotentials and field lines. It is kept as a picture while only
 * that one moves. While the others or the view move, the lines are coarse; at rest, `redraw` brings the fine ones.
 */
export function createBackdrop(settings: Settings, redraw: () => void) {
  const picture = document.createElement('canvas')
  let painted = { key: '', colors: {}, isCoarse: false }
  let isAtRest = true
  let timer = 0

  function paint({ ctx: { canvas }, ...sheet }: Sheet, isCoarse: boolean) {
    const { vp } = sheet
    const ctx = Object.assign(picture, { width: canvas.width, height: canvas.height }).getContext('2d')!
    ctx.scale(canvas.width / vp.width, canvas.height / vp.height)
    drawPotential({ ...sheet, ctx }, settings)
    if (!settings.show.lines) return
    for (const line of linesInView(settings.list, vp, settings.show.density, isCoarse))
      drawFieldLine({ ...sheet, ctx }, line)
  }

  return {
    draw(sheet: Sheet) {
      const { ctx, vp, colors } = sheet
      const { list, show } = settings
      if (!list.length) return
      const key = JSON.stringify([list, show, vp.xmin, vp.xmax, vp.ymin, vp.ymax, ctx.canvas.width])
      if (key !== painted.key || colors !== painted.colors || (painted.isCoarse && isAtRest)) {
        const isCoarse = !isAtRest
        paint(sheet, isCoarse)
        painted = { key, colors, isCoarse }
        isAtRest = false
        clearTimeout(timer)
        timer = window.setTimeout(() => {
          isAtRest = true
          if (isCoarse) redraw()
        }, REST_MS)
      }
      ctx.drawImage(picture, 0, 0, vp.width, vp.height)
    },
    destroy: () => clearTimeout(timer),
  }
}

const REST_MS = 220
