/*
 * Paints the light pattern as a band on its own canvas, with guides or order marks, a ruler and
 * captions around it. The pattern is first rendered into an offscreen bitmap for the range the
 * axis shows, then stretched over the band. The drawing helpers put lines and triangles on the
 * canvas at once but return their texts, which the painter gathers and draws last in one list.
 * Each paint reads the axis afresh, so a pan or zoom of the graph carries over, and hands the
 * rendered image back to the caller.
 */
import { namedOrder } from '../../../../domain/physics/diffraction/orders.ts'
import { renderScreenImage, type ScreenImage } from '../../../../domain/physics/diffraction/screen-image.ts'
import {
  imageCentre,
  isArea,
  phaseRate,
  placeOfSine,
  representativeWavelength,
  sourceLines,
} from '../../../../domain/physics/diffraction/setup.ts'
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { besselJZero } from '../../../../engines/numeric/special-functions.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { formatCommaTick, makeTicks } from '../../../../kit/plot/ticks.ts'
import type { Viewport } from '../../../../kit/plot/viewport.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { createBitmap, createInstrument, createMemo } from '../../kit/instrument.ts'
import type { Lab } from '../../kit/lab.ts'
import { type Caption, drawCaptions } from '../../kit/painters/captions.ts'
import { drawSegment } from '../../kit/painters/lines.ts'
import { drawPill } from '../../kit/painters/pill.ts'
import { type DarkRoom, lightColour, PALETTE, signed } from './look.ts'
import { markedOrders, minimaOf } from './marks.ts'
import { type DiffractionState, type FIELDS, formatGain, patternKey, sourceLabel } from './settings.ts'

/** The screen as it would look. It is painted by the graph, whose horizontal axis it shares. */
export function createScreenView(lab: Lab<typeof FIELDS>, axis: () => Viewport) {
  const { settings: state } = lab
  const el = h('canvas.df-screen', { role: 'img', 'aria-label': 'Pantalla: el patrón tal como se vería' })
  const bitmap = createBitmap()
  const memo = createMemo<ScreenImage>()
  // Area patterns take 0.56 of the width, held between 150 and 330 px: a width of 400 gives 224.
  // The others are a 58 px strip that starts 22 px down, which leaves room above it for the order
  // marks and their texts.
  const bandOf = (width: number) =>
    isArea(state) ? { top: 6, height: Math.round(clamp(0.56 * width, 150, 330)) } : { top: 22, height: 58 }

  function expose(): ScreenImage {
    const { xmin: x0, xmax: x1, width } = axis()
    // An area is rendered at half resolution, so a 400 px band 224 high needs 200 by 112 pixels. A
    // strip has one column per pixel of width, but only 40 rows, which are stretched to its 58 px.
    const [W, H] = isArea(state)
      ? [Math.ceil(width / 2), Math.round(bandOf(width).height / 2)]
      : [Math.ceil(width), 40]
    // The key must name everything the callback draws from: settings, range and size. The bitmap
    // is filled inside the same callback, so the pixels and the returned image stay a pair.
    return memo([patternKey(state), x0, x1, W, H], () => {
      const image = renderScreenImage(state, { x0, x1, W, H })
      bitmap.put(image.rgba, W)
      return image
    })
  }

  const screen = createInstrument(lab, el, PALETTE, (room) => {
    const { ctx, vp, palette } = room
    const { top, height } = bandOf(vp.width)
    // This has to run before drawImage below, since it is what fills the bitmap.
    const { burned } = expose()
    ctx.save()
    ctx.beginPath()
    ctx.roundRect(0, top, vp.width, height, 8)
    // The outline is stroked before the clip, which would cut away its outer half. The image then
    // covers the inner half and leaves a rim about 1 px wide. The clip reuses this same path.
    strokePath(ctx, withAlpha(palette.tinta, 0.25), 2)
    ctx.clip()
    ctx.drawImage(bitmap.canvas, 0, top, vp.width, height)
    // Guides run the full width or height of the canvas and count on the clip to end them at the
    // band's rounded edge.
    if (state.marks && isArea(state)) drawGuides(room, state, axis(), top + height / 2)
    ctx.restore()
    drawPill(room, sourceLabel(state), [4, top + 3], {
      color: palette.tinta,
      dot: lightColour(state),
      size: 10,
    })
    // False entries are filtered out before joining, so no separator is left hanging. On the log
    // scale the exposure is not mentioned. The burned share is a fraction: 0.025 is written as 2.5
    // percent.
    const status = [
      state.log ? 'escala log' : state.expo > 0.01 && `exposición ${formatGain(state.expo)}`,
      burned > 0.001 && `quemado ${formatDecimal(100 * burned, 2)} %`,
    ]
    const captions: Caption[] = [
      {
        text: status.filter(Boolean).join(' · '),
        at: [vp.width - 6, top + height - 5],
        color: palette.suave,
        align: 'right',
        size: 10,
      },
      ...drawRuler(room, axis(), top + height, state.mode === 'spectro' ? 'θ (°)' : 'y (mm)'),
      ...(state.marks && !isArea(state) ? drawOrderTicks(room, state, axis(), top) : []),
    ]
    drawCaptions(room, captions, 0)
  })

  return {
    el,
    paint(): ScreenImage {
      const { width } = axis()
      const { top, height } = bandOf(width)
      // The canvas takes the axis's width so that an x converted by the axis lands on the same
      // pixel here. The 24 px under the band hold the ruler, whose figures stand 19 px below it.
      Object.assign(el.style, { inlineSize: `${width}px`, blockSize: `${top + height + 24}px` })
      screen.paint()
      return expose()
    },
  }
}

function drawGuides({ ctx, vp, palette }: DarkRoom, state: DiffractionState, axis: Viewport, middle: number) {
  const nm = representativeWavelength(state)
  // A rectangle has two independent sets of minima: the width a gives the vertical lines and the
  // height b the horizontal ones.
  if (state.mode === 'rect') {
    for (const { x } of minimaOf(state, nm, state.a, 3)) {
      drawSegment(
        ctx,
        [axis.toScreenX(x), 0],
        [axis.toScreenX(x), vp.height],
        withAlpha(palette['rayo-1'], 0.5),
        1,
        [4, 4],
      )
    }
    for (const { x } of minimaOf(state, nm, state.b, 3)) {
      // The horizontal scale serves for the vertical too, so both directions keep the same pixels
      // per unit. With a scale of 10, a minimum at 2 lies 20 px below the middle.
      const y = middle + x * axis.sx
      drawSegment(ctx, [0, y], [vp.width, y], withAlpha(palette['rayo-2'], 0.55), 1, [4, 4])
    }
    return
  }
  function drawRing(centre: number, k: number, color: string) {
    // Dark rings lie at the zeros of the Bessel function J1, about 3.83, 7.02 and 10.17. Dividing
    // a zero by the phase rate of D gives a sine, placeOfSine turns that into a distance on the
    // screen, and the axis scale into pixels.
    const radius = axis.sx * placeOfSine(state, besselJZero(1, k) / phaseRate(state.D, nm))
    // The dashes of a huge circle are all counted, seen or not.
    if (!(radius < 10 * vp.width)) return
    ctx.beginPath()
    ctx.arc(axis.toScreenX(centre), middle, radius, 0, 2 * Math.PI)
    strokePath(ctx, withAlpha(color, k === 1 ? 0.7 : 0.32), 1, [4, 4])
  }
  const offset = imageCentre(state)
  // The first image gets three rings, the innermost drawn more strongly. In Rayleigh mode the
  // second image, on the opposite side, gets just its first ring, and then both centres are marked
  // with crosses.
  for (const k of [1, 2, 3]) drawRing(-offset, k, palette.maximo)
  if (state.mode !== 'rayleigh') return
  drawRing(offset, 1, palette['rayo-2'])
  for (const [centre, color] of [
    [-offset, palette['rayo-1']] as const,
    [offset, palette['rayo-2']] as const,
  ]) {
    const x = axis.toScreenX(centre)
    drawSegment(ctx, [x - 5, middle], [x + 5, middle], color, 1.5)
    drawSegment(ctx, [x, middle - 5], [x, middle + 5], color, 1.5)
  }
}

function drawOrderTicks(
  { ctx, palette }: DarkRoom,
  state: DiffractionState,
  axis: Viewport,
  top: number,
): Caption[] {
  // Draws the triangle now and returns the text for later. With top at 22 the triangle's base is
  // at 15 and its tip at 21, just clear of the band, and the text sits at 12.
  function tick(x: number, text: string, color: string, shape: 'full' | 'hollow' | 'none'): Caption {
    const at = axis.toScreenX(x)
    const triangle = new Path2D(`M${at - 4} ${top - 7}h8l-4 6z`)
    Object.assign(ctx, { fillStyle: color, strokeStyle: color, lineWidth: 1 })
    if (shape !== 'none') ctx[shape === 'full' ? 'fill' : 'stroke'](triangle)
    return { text, at: [at, top - 10], color, align: 'center', size: 10 }
  }
  if (state.mode === 'spectro')
    return [0, 1, -1, 2, -2, 3, -3, 4, -4, 5, -5, 6, -6].flatMap((m) => {
      // An order that namedOrder does not give yields an empty array, which flatMap drops, so gaps
      // need no further check.
      const order = namedOrder(state, m)
      return order ? [tick(order.x, `m = ${signed(m)}`, m ? palette.suave : palette.maximo, 'none')] : []
    })
  const lines = sourceLines(state)
  const centre = tick(0, '0', palette.maximo, 'full')
  // With more than two spectral lines, just the shared centre is marked. The single slit below
  // takes its minima from the first line alone, even when there are two.
  if (lines.length > 2) return [centre]
  if (state.mode === 'single')
    return [
      centre,
      ...minimaOf(state, lines[0]!.nm, state.a, 6).map(({ m, x }) =>
        tick(x, signed(m), palette.minimo, 'hollow'),
      ),
    ]
  // A missing order keeps its place but gets no triangle, and its text drops the sign: −4 is
  // written ×4.
  return markedOrders(state, axis).map(({ m, x, isMissing }) =>
    isMissing
      ? tick(x, `×${Math.abs(m)}`, palette.ausente, 'none')
      : tick(x, signed(m), palette.maximo, 'full'),
  )
}

function drawRuler({ ctx, vp, palette }: DarkRoom, axis: Viewport, y: number, title: string): Caption[] {
  const { majors, minors, step } = makeTicks(axis.xmin, axis.xmax, axis.sx, { targetPx: 70 })
  // Major ticks come second, so they paint over any minor tick at the same place.
  for (const [ticks, length, alpha] of [[minors, 3, 0.42] as const, [majors, 7, 0.85] as const]) {
    ctx.fillStyle = withAlpha(palette.suave, alpha)
    // Half a pixel is taken off to centre the 1 px bar on its value.
    for (const x of ticks) ctx.fillRect(axis.toScreenX(x) - 0.5, y + 1, 1, length)
  }
  const look = { color: palette.suave, size: 10 }
  return [
    { text: title, at: [vp.width - 4, y + 19], align: 'right', ...look },
    ...majors.map(
      (x): Caption => ({
        text: formatCommaTick(x, step),
        at: [axis.toScreenX(x), y + 19],
        align: 'center',
        ...look,
      }),
    ),
  ]
}
