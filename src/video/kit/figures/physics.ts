// Simulations of the physics app, replayed from its own models.
import { stepRk4 } from '../../../domain/ode/runge-kutta.ts'
import { makeDoublePendulumField } from '../../../domain/physics/mechanics/pendulum.ts'
import { composeInstantField, sampleInterferenceField } from '../../../domain/physics/waves/interference.ts'
import type { Ctx, Point, Rect } from '../canvas.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../palette.ts'
import { trazo, vtDot } from '../shapes.ts'
import { vtClamp, vtLerp } from '../timing.ts'

type Angles = readonly [upper: number, lower: number]

const DEGREE = Math.PI / 180
const FRAME = 0.01
const FRAMES = 2500
const STEPS_A_FRAME = 2
/** The trail is so many pieces of so many frames, each fainter than the one before. */
const TRAIL = { pieces: 13, frames: 12 }

/** The app's example «Caos» and its twin, which starts with 0.01° more in θ₂. */
const TWINS = [120, 120.01].map((lower) => ({
  state: [120 * DEGREE, lower * DEGREE, 0, 0],
  frames: [] as Angles[],
}))
const FIELD = makeDoublePendulumField({ m1: 1, m2: 1, L1: 1, L2: 1, g: 9.81 })

/** Two double pendulums with rods `scale` long, `t` seconds after their release; they stop after 25. */
export function drawPendulumPair(ctx: Ctx, x: number, y: number, scale: number, t: number): void {
  const bobs = (run: number, time: number): [Point, Point] => {
    const [upper, lower] = anglesAt(run, time)
    const [x1, y1] = [x + scale * Math.sin(upper), y + scale * Math.cos(upper)]
    return [
      [x1, y1],
      [x1 + scale * Math.sin(lower), y1 + scale * Math.cos(lower)],
    ]
  }
  for (const run of [1, 0] as const) {
    const color = D.curvas[run]
    for (let piece = 0; piece < TRAIL.pieces; piece++) {
      const points = Array.from(
        { length: TRAIL.frames + 1 },
        (_, i) => bobs(run, t - (piece * TRAIL.frames + i) * FRAME)[1],
      )
      trazo(ctx, points, 1, { color, w: 3 - run, a: (run ? 0.5 : 0.8) * (1 - piece / TRAIL.pieces) })
    }
    const [upper, lower] = bobs(run, t)
    trazo(ctx, [[x, y], upper, lower], 1, run ? { color, w: 2, dash: [5, 4] } : { color: D.tinta2, w: 2.5 })
    vtDot(ctx, ...upper, 8, { fill: color })
    vtDot(ctx, ...lower, 10, { fill: color, stroke: D.lcd })
  }
  vtDot(ctx, x, y, 4, { fill: D.tinta })
}

/** How far apart the pair's angles are, in radians, as the app measures it. */
export function pendulumPairGap(t: number): number {
  const [first, twin] = [anglesAt(0, t), anglesAt(1, t)]
  return Math.hypot(...first.map((angle, rod) => Math.acos(Math.cos(angle - twin[rod]!))))
}

/** A run is integrated only as far as it has been asked for. */
function anglesAt(run: number, t: number): Angles {
  const twin = TWINS[run]!
  const place = vtClamp(t / FRAME, 0, FRAMES)
  const frame = Math.floor(place)
  while (twin.frames.length < frame + 2) {
    twin.frames.push([twin.state[0]!, twin.state[1]!])
    for (let i = 0; i < STEPS_A_FRAME; i++) twin.state = stepRk4(FIELD, 0, twin.state, FRAME / STEPS_A_FRAME)
  }
  const [from, to] = [twin.frames[frame]!, twin.frames[frame + 1]!]
  return [vtLerp(from[0], to[0], place - frame), vtLerp(from[1], to[1], place - frame)]
}

/** Two sources in phase, four wavelengths apart, and the water that is shown of their tank. */
export const WAVE_TANK = { f1: [0, 4], f2: [0, -4], lam: 2, x0: -3, x1: 29, y0: -9.2, y1: 9.2 } as const

const WAVE_GRID = { nx: 160, ny: 92 }
const WAVE_HERTZ = 0.8
const CREST = [21, 101, 192]
const TROUGH = [244, 248, 252]

let water: ReturnType<typeof makeWater> | undefined

/** The waves at `t` seconds, cropped to fill the rectangle. Returns where a point of the tank lies in the frame. */
export function drawInterferenceImage(ctx: Ctx, [x, y, w, h]: Rect, t: number): (point: Point) => Point {
  water ??= makeWater()
  const { field, heights, pen, image } = water
  const phase = 2 * Math.PI * WAVE_HERTZ * t
  composeInstantField(field, [phase, phase], heights)
  const pixels = image.data
  for (let i = 0; i < heights.length; i++) {
    const depth = vtClamp(0.5 - heights[i]! / 3.6)
    for (let c = 0; c < 3; c++) pixels[4 * i + c] = vtLerp(CREST[c]!, TROUGH[c]!, depth)
  }
  pen.putImageData(image, 0, 0)

  const { nx, ny } = WAVE_GRID
  const cell = Math.max(w / nx, h / ny)
  ctx.drawImage(pen.canvas, 0, (ny - h / cell) / 2, w / cell, h / cell, x, y, w, h)
  const unit = (cell * nx) / (WAVE_TANK.x1 - WAVE_TANK.x0)
  const place = ([u, v]: Point): Point => [x + (u - WAVE_TANK.x0) * unit, y + h / 2 - v * unit]
  for (const source of [WAVE_TANK.f1, WAVE_TANK.f2])
    vtDot(ctx, ...place(source), 6, { fill: V.blanco, stroke: D.tinta })
  return place
}

function makeWater() {
  const { nx, ny } = WAVE_GRID
  const pen = Object.assign(document.createElement('canvas'), { width: nx, height: ny }).getContext('2d')!
  const image = pen.createImageData(nx, ny)
  image.data.fill(255)
  const field = sampleInterferenceField(WAVE_TANK, { ...WAVE_TANK, nx, ny })
  return { field, heights: new Float32Array(nx * ny), pen, image }
}
