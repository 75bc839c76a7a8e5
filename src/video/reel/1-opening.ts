import { allApps, app, vtAppLogo } from '../kit/apps.ts'
import { type Ctx, layer, type Point, scaled } from '../kit/canvas.ts'
import { vtIconBadge } from '../kit/cards.ts'
import { vtDeviceAssembly } from '../kit/device/handheld.ts'
import { drawLogoBeam } from '../kit/figures/prism.ts'
import { RAYOS, VIDEO_COLORS as V } from '../kit/palette.ts'
import { vtHomeScreen } from '../kit/screen/home.ts'
import { contador, vtMeasure, vtText } from '../kit/text.ts'
import { type SceneTime, vtRamp } from '../kit/timing.ts'
import type { Scene } from '../scene.ts'

/** One for each colour of the rainbow. */
const FEATURED = ['cas', 'graph2d', 'matrices', 'stats', 'physics', 'program']

export default {
  ch: 'Tavelo CAS',
  icono: 'sparkles',
  sinPie: true,
  arcoiris: true,
  beats: [
    {
      t: 'Tavelo: álgebra, gráficas, estadística, física y programación, todo en una sola calculadora.',
      atLeast: 8,
    },
  ],

  draw(ctx, t) {
    vtAppLogo(ctx, 640, 62, 72, vtRamp(t.p, 0, 0.04))
    drawAppCount(ctx, t.ramp(0, 0.25, 0.7))
    drawLogoBeam(ctx, 280, 252, 170, t.linear(0, 0, 0.36), vtRamp(t.p, 0.01, t.at(0, 0.04)), rayEnd)
    drawFeaturedApps(ctx, t)
    vtDeviceAssembly(ctx, { x: 935, y: 166, alto: 440, pantalla: vtHomeScreen }, t.linear(0, 0.4, 0.95))
  },
} satisfies Scene

/** The number grows leftwards, so the words after it never move. */
function drawAppCount(ctx: Ctx, counted: number) {
  const words = ' aplicaciones · una calculadora científica'
  const total = allApps().length
  const x = 640 + (vtMeasure(ctx, String(total), 30, 700) - vtMeasure(ctx, words, 26)) / 2
  layer(ctx, 3 * counted, () => {
    contador(ctx, 0, total, counted, x, 126, { size: 30, w: 700, color: V.oro, align: 'right' })
    vtText(ctx, words, x, 127, { size: 26 })
  })
}

const rayEnd = (ray: number): Point => [572, 216 + 68 * ray]

function drawFeaturedApps(ctx: Ctx, t: SceneTime) {
  for (const [i, color] of RAYOS.entries()) {
    const { icono, nombre } = app(FEATURED[i]!)
    const [, y] = rayEnd(i)
    const grown = t.cue(0, 0.28 + 0.025 * i, 0.1)
    layer(ctx, grown, () => {
      scaled(ctx, [598, y], grown, () => vtIconBadge(ctx, icono, 598, y, 54, color))
      vtText(ctx, nombre, 640, y + 1, { size: 22, w: 600 })
    })
  }
}
