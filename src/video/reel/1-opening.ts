import {
  allApps,
  app,
  type Ctx,
  contador,
  layer,
  type Point,
  RAYOS,
  type SceneTime,
  scaled,
  sceneTime,
  trazo,
  VIDEO_COLORS as V,
  type VideoScene,
  vtAppLogo,
  vtDeviceAssembly,
  vtHomeScreen,
  vtIconBadge,
  vtMeasure,
  vtPolygon,
  vtRamp,
  vtText,
} from '../kit/index.ts'

/** One for each colour of the rainbow. */
const FEATURED = ['cas', 'graph2d', 'matrices', 'stats', 'physics', 'program']

const PRISM = [
  [260, 190],
  [160, 400],
  [360, 400],
] as const
/** Where the beam enters the prism, and where the rays leave it: every bend is towards its base, violet's the most. */
const ENTRY: Point = [210, 295]
const EXIT: Point = [300, 274]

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

  draw(ctx, p, k, lt) {
    const t = sceneTime(p, k)
    vtAppLogo(ctx, 640, 62, 72, vtRamp(p, 0, 0.04))
    drawAppCount(ctx, t.ramp(0, 0.25, 0.7))
    layer(ctx, vtRamp(p, 0.01, t.at(0, 0.04)), () => drawPrism(ctx, t, lt))
    drawSpectrum(ctx, t)
    vtDeviceAssembly(ctx, { x: 935, y: 166, alto: 440, pantalla: vtHomeScreen }, t.linear(0, 0.4, 0.95))
  },
} satisfies VideoScene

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

function drawPrism(ctx: Ctx, t: SceneTime, lt: number) {
  const outline = [...PRISM, PRISM[0]]
  vtPolygon(ctx, PRISM, { fill: 'rgba(230,238,240,.07)' })
  trazo(ctx, outline, 1, { color: V.p6, w: 11 + 4 * Math.sin(3 * lt), a: 0.18 })
  trazo(ctx, outline, 1, { color: V.ink, w: 2.5 })
  drawRay(ctx, [70, 400], ENTRY, t.ramp(0, 0, 0.12), V.blanco)
  trazo(ctx, [ENTRY, EXIT], t.ramp(0, 0.11, 0.15), { color: V.blanco, w: 4, a: 0.55 })
}

function drawSpectrum(ctx: Ctx, t: SceneTime) {
  for (const [i, color] of RAYOS.entries()) {
    const { icono, nombre } = app(FEATURED[i]!)
    const y = 216 + 68 * i
    const grown = t.cue(0, 0.28 + 0.025 * i, 0.1)
    drawRay(ctx, EXIT, [572, y], t.cue(0, 0.14 + 0.015 * i, 0.16), color)
    layer(ctx, grown, () => {
      scaled(ctx, [598, y], grown, () => vtIconBadge(ctx, icono, 598, y, 54, color))
      vtText(ctx, nombre, 640, y + 1, { size: 22, w: 600 })
    })
  }
}

/** Its halo is a second stroke: a blurred one is far dearer. */
function drawRay(ctx: Ctx, from: Point, to: Point, traced: number, color: string) {
  trazo(ctx, [from, to], traced, { color, w: 11, a: 0.16 })
  trazo(ctx, [from, to], traced, { color, w: 4 })
}
