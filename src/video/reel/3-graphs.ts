/*
 * Draws a chapter in which a sine curve and a saddle surface appear side by side, and then the
 * surface takes the stage. One ramp, `widened`, drives the handover: it fades the window of the
 * plane, enlarges that of the space and moves the surface inside it. Both windows share one frame,
 * which hands its free room to a painter.
 */
import { app } from '../kit/apps.ts'
import { type Ctx, layer, type Painter, type Rect, vtLerpRect } from '../kit/canvas.ts'
import { vtCard } from '../kit/cards.ts'
import { vtAppWindow } from '../kit/device/window.ts'
import { vtGraph, vtPlot } from '../kit/figures/graph.ts'
import { HEIGHT_COLORS, vtSurface } from '../kit/figures/space.ts'
import { vtDrawTex } from '../kit/math/draw.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../kit/palette.ts'
import { vtDot, vtLine } from '../kit/shapes.ts'
import { vtText } from '../kit/text.ts'
import { type SceneTime, vtLerp, vtLinearRamp, vtRamp } from '../kit/timing.ts'
import type { Scene } from '../scene.ts'
import { drawLiveChip, reelTitle } from './title.ts'

export default {
  ch: 'Gráficas en 2D y en 3D',
  icono: 'chart-spline',
  app: ['graph2d', 'graph3d'],
  beats: [
    { t: 'Escribe una función y mírala al instante, en el plano o en el espacio.', atLeast: 7 },
    { t: 'Gira las superficies con el dedo y míralas por todos lados.', atLeast: 6 },
  ],

  draw(ctx, t) {
    const widened = t.ramp(1, 0, 0.2)
    const plane: Rect = [120 - 80 * widened, 126, 505, 464]
    const space = vtLerpRect([655, 126, 505, 464], [220, 126, 840, 464], widened)

    reelTitle(ctx, t)
    // The product lets the window in at the start and out again while the other, which ends up
    // spanning x 220–1060, widens over its place.
    layer(ctx, vtRamp(t.p, 0.01, 0.06) * (1 - widened), () =>
      drawLineWindow(ctx, plane, 'graph2d', 'y1: sin(x)', (ctx, rect) => drawSine(ctx, rect, t)),
    )
    layer(ctx, t.ramp(0, 0.42, 0.52), () =>
      drawLineWindow(ctx, space, 'graph3d', 'z = x^2 - y^2', (ctx, rect) =>
        drawSaddle(ctx, rect, t, widened),
      ),
    )
    // Starts at 0.2, just when the widening ends, so the card lands on a window that has stopped
    // moving.
    layer(ctx, t.ramp(1, 0.2, 0.32), () => {
      vtCard(ctx, 770, 324, 264, 140, 1, { fill: V.bg })
      vtDrawTex(ctx, 'z=x^2-y^2', 902, 386, { size: 38, align: 'center' })
      drawLiveChip(ctx, 956, 428, 1, t.lt)
    })
  },
} satisfies Scene

/** A graphing app with one line in its list; `paint` gets the room under it. */
function drawLineWindow(ctx: Ctx, rect: Rect, id: string, line: string, paint: Painter) {
  vtAppWindow(ctx, rect, {
    app: app(id).nombre,
    // The line of the list takes 46 units and its rule one more, hence the 47 taken from the
    // painter's room.
    dibuja(ctx, [x, y, w, h]) {
      vtDot(ctx, x + 22, y + 23, 8, { fill: D.curvas[0] })
      vtText(ctx, line, x + 42, y + 24, { size: 20, color: D.tinta })
      vtLine(ctx, x, y + 46, x + w, y + 46, { color: D.linea })
      paint(ctx, [x, y + 47, w, h - 47])
    },
  })
}

function drawSine(ctx: Ctx, rect: Rect, t: SceneTime) {
  const graph = vtGraph(ctx, rect, { xmin: -8, xmax: 8, ymin: -2.35, ymax: 2.35, letra: 16 })
  vtPlot(ctx, graph, Math.sin, t.ramp(0, 0.05, 0.45), { w: 4 })
}

/** It turns once round by the end of the chapter, and leaves the right of the widened window to the card. */
function drawSaddle(ctx: Ctx, [x, y, , h]: Rect, t: SceneTime, widened: number) {
  // The `x` and `y` of the function are coordinates of the surface and hide those of the
  // rectangle. The turn goes from 0.6 radians to 0.6 + 2π, which is the same view.
  vtSurface(ctx, (x, y) => x * x - y * y, {
    cx: x + vtLerp(242, 275, widened),
    cy: y + h / 2,
    escala: vtLerp(60, 68, widened),
    giro: 0.6 + 2 * Math.PI * vtLinearRamp(t.p, t.at(0, 0.45), 1),
    elev: 0.5,
    zEsc: 0.32,
    n: 22,
    colores: HEIGHT_COLORS,
  })
}
