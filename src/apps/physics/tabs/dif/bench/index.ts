import { renderScreenImage } from '../../../../../domain/physics/diffraction/screen-image.ts'
import { diffractionHalfRange } from '../../../../../domain/physics/diffraction/setup.ts'
import { clamp } from '../../../../../engines/numeric/clamp.ts'
import { withAlpha } from '../../../../../kit/plot/theme-colors.ts'
import { ElementBuilder as h } from '../../../../../shell/ui/dom.ts'
import { formatMeasure } from '../../../kit/format.ts'
import { attachGrips } from '../../../kit/grips.ts'
import { createBitmap, createInstrument, createMemo } from '../../../kit/instrument.ts'
import type { Lab } from '../../../kit/lab.ts'
import { type Caption, drawCaptions } from '../../../kit/painters/captions.ts'
import { drawDimension } from '../../../kit/painters/dimension.ts'
import { lightColour, PALETTE } from '../look.ts'
import { type FIELDS, patternKey } from '../settings.ts'
import { drawAperture } from './aperture.ts'
import { type Bench, drawStrip, layOut } from './parts.ts'
import { drawSpectroscope } from './spectroscope.ts'
import { drawStars } from './stars.ts'
import { drawYoung, youngGeometry } from './young.ts'

/** The bench, from the side. It keeps Young's point P on its screen, and says when it has moved that. */
export function createSetupView(lab: Lab<typeof FIELDS>, time: () => number, onMoveP: () => void) {
  const { settings: state } = lab
  const el = h('canvas.df-setup.drawing', {
    role: 'img',
    'aria-label': 'Montaje: fuente, abertura y pantalla',
  })
  const strip = createBitmap()
  const stripMemo = createMemo<void>()
  const isYoung = () => state.mode === 'young'

  const { vp, redraw } = createInstrument(lab, el, PALETTE, (room) => {
    const { ctx, palette } = room
    const layout = layOut(vp)
    const { cy, xP, xS, Hs } = layout
    const reach = isYoung()
      ? youngGeometry(state, vp).reach
      : diffractionHalfRange(state) * (state.mode === 'rayleigh' ? 1 : 0.9)
    if (isYoung() && Math.abs(state.yP) > reach) placeP(state.yP)
    const captions: Caption[] = []
    const bench: Bench = {
      ...room,
      ...layout,
      state,
      reach,
      light: lightColour(state),
      Y: (mm) => cy - (mm * Hs) / (2 * reach),
      say: (text, at, color = palette.suave, align = 'center') =>
        captions.push({ text, at, color, align, size: vp.width < 420 ? 9 : 11 }),
    }
    ctx.fillStyle = withAlpha(palette.reticula, 0.07)
    for (let at = 13; at < vp.width; at += 26) {
      ctx.fillRect(at, 0, 1, vp.height)
      ctx.fillRect(0, at, vp.width, 1)
    }
    if (state.mode === 'spectro') drawSpectroscope(bench)
    else {
      stripMemo([patternKey(state), reach, Hs], () =>
        strip.put(
          renderScreenImage({ ...state, halo: false }, { x0: -reach, x1: reach, W: Hs, H: 1 }).rgba,
          Hs,
        ),
      )
      drawStrip(bench, strip.canvas)
      if (isYoung()) drawYoung(bench, time())
      else {
        ;(state.mode === 'rayleigh' ? drawStars : drawAperture)(bench)
        drawDimension(ctx, [xP + 8, vp.height - 18], [xS, vp.height - 18], palette.suave)
        bench.say(`L = ${formatMeasure(state.L, 'm')}`, [(xP + xS) / 2, vp.height - 23])
      }
    }
    drawCaptions(room, captions, 34)
  })

  function placeP(mm: number) {
    const { reach } = youngGeometry(state, vp)
    lab.assign({ yP: clamp(Math.round(1000 * mm) / 1000, -reach, reach) })
    redraw()
    onMoveP()
  }
  const placeAt = (y: number) => {
    const { cy, Hs } = layOut(vp)
    placeP((2 * (cy - y) * youngGeometry(state, vp).reach) / Hs)
  }
  const grips = attachGrips(
    el,
    (x, y) =>
      isYoung() && Math.abs(x - layOut(vp).xS) <= 34
        ? { id: 'P', cursor: 'ns-resize', drag: (_, dy) => placeAt(y + dy) }
        : undefined,
    redraw,
  )
  el.addEventListener('pointerdown', ({ offsetY }) => grips.isHeld() && placeAt(offsetY))

  return { el, redraw, placeP }
}
