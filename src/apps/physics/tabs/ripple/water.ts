import {
  composeInstantField,
  type SampledField,
  sampleInterferenceField,
  waveAmplitude,
} from '../../../../domain/physics/waves/interference.ts'
import { parseColor } from '../../../../kit/plot/theme-colors.ts'
import { createBitmap, createMemo, type Face } from '../../kit/instrument.ts'
import { type RippleTankState, TANK } from './settings.ts'

const STOPS = [1, 2, 3, 4, 5, 6] as const
const WATER = STOPS.map((stop) => `agua-${stop}` as const)
const HEAT = STOPS.map((stop) => `int-${stop}` as const)
export const PALETTE = {
  prefix: 'rp',
  names: [
    'fondo',
    'borde',
    'texto',
    'suave',
    'ventral',
    'nodal',
    'f1',
    'f2',
    'placa',
    'brillo',
    'caustica',
    ...WATER,
    ...HEAT,
  ],
} as const

export type TankFace = Face<(typeof PALETTE.names)[number]>

/** Paints the surface, one pixel to a cell, and stretches it over the tank. The cells grow on a slow device. */
export function createWater(state: RippleTankState) {
  const bitmap = createBitmap()
  const grid = createMemo<ReturnType<typeof sampleGrid>>()
  const meanImage = createMemo<void>()
  let maps: { water: Float32Array; heat: Float32Array } | undefined
  let [slowness, paints, meanMs] = [0, 0, 0]

  return ({ ctx, vp, palette }: TankFace, phases: readonly [number, number], isDragging: boolean) => {
    const width = 0.8 * vp.width
    const cell = Math.max(2, Math.round(width / 300)) + slowness + Number(isDragging)
    const [nx, ny] = [Math.ceil(width / cell), Math.ceil(vp.height / cell)]
    const madeFrom = [state.f1, state.f2, state.lam, state.atenua, nx, ny]
    const { field, heights, rgba, gain } = grid(madeFrom, () => sampleGrid(state, nx, ny))
    maps ??= {
      water: colorMap(
        WATER.map((name) => palette[name]),
        [0, 0.25, 0.47, 0.55, 0.8, 1],
      ),
      heat: colorMap(
        HEAT.map((name) => palette[name]),
        [0, 0.15, 0.35, 0.58, 0.8, 1],
      ),
    }
    const { water, heat } = maps

    meanImage([madeFrom, state.fase, state.coh, state.vista], () => {
      if (state.vista !== 'int') return
      paintMeanIntensity(field, state, gain, heat, rgba)
      bitmap.put(rgba, nx)
    })
    if (state.vista === 'inst') {
      const began = performance.now()
      composeInstantField(field, phases, heights)
      const cellsPerRadian = (state.lam * nx) / (2 * Math.PI * TANK.x1)
      shadeWaterField(heights, nx, 1.25 * gain, cellsPerRadian, water, palette, rgba)
      bitmap.put(rgba, nx)
      meanMs = 0.9 * meanMs + 0.1 * (performance.now() - began)
      if (++paints % 30 === 0 && meanMs > 9 && slowness < 3) [slowness, meanMs] = [slowness + 1, 0]
    }
    ctx.drawImage(bitmap.canvas, 0, 0, width, vp.height)
  }
}

/** `gain` brings two crests that meet some way from the sources to a height of 1. */
function sampleGrid(state: RippleTankState, nx: number, ny: number) {
  return {
    field: sampleInterferenceField(state, { ...TANK, nx, ny }),
    heights: new Float32Array(nx * ny),
    rgba: new Uint8ClampedArray(4 * nx * ny).fill(255),
    gain: 0.5 / waveAmplitude(8, state.lam, state.atenua),
  }
}

/** Colour by height, lit from the upper left; crests gather light as lenses do. */
function shadeWaterField(
  heights: Float32Array,
  nx: number,
  gain: number,
  cellsPerRadian: number,
  map: Float32Array,
  palette: TankFace['palette'],
  rgba: Uint8ClampedArray,
) {
  const [glintR, glintG, glintB] = parseColor(palette.brillo)
  const [glowR, glowG, glowB] = parseColor(palette.caustica)
  const slopeGain = 0.22 * gain * cellsPerRadian
  const causticGain = 0.1 * gain * cellsPerRadian ** 2
  for (let i = 0; i < heights.length; i++) {
    const column = i % nx
    const here = heights[i]!
    const left = column ? heights[i - 1]! : here
    const right = column < nx - 1 ? heights[i + 1]! : here
    const above = i >= nx ? heights[i - nx]! : here
    const below = i + nx < heights.length ? heights[i + nx]! : here
    const sx = (right - left) * slopeGain
    const sy = (below - above) * slopeGain
    const upright = 1 / Math.sqrt(1 + sx * sx + sy * sy)
    const light = 0.3 + 0.95 * Math.max(0, (0.4 * sx + 0.5 * sy + 0.77) * upright)
    let glint = Math.max(0, (0.33 * sx + 0.4 * sy + 0.845) * upright)
    for (let squaring = 0; squaring < 5; squaring++) glint *= glint
    const glow = Math.min(0.3, Math.max(0, 4 * here - left - right - above - below) * causticGain)
    const at = 3 * Math.max(0, Math.min(LEVELS - 1, ((here * gain + 1.3) * (LEVELS / 2.6)) | 0))
    rgba[4 * i] = map[at]! * light + glintR * glint + glowR * glow
    rgba[4 * i + 1] = map[at + 1]! * light + glintG * glint + glowG * glow
    rgba[4 * i + 2] = map[at + 2]! * light + glintB * glint + glowB * glow
  }
}

function paintMeanIntensity(
  { fuentes: [one, two] }: SampledField,
  { fase, coh }: RippleTankState,
  gain: number,
  map: Float32Array,
  rgba: Uint8ClampedArray,
) {
  const [cos, sin] = coh ? [Math.cos(fase), Math.sin(fase)] : [0, 0]
  for (let i = 0; i < one.Cr.length; i++) {
    const [r1, i1, r2, i2] = [one.Cr[i]!, one.Ci[i]!, two.Cr[i]!, two.Ci[i]!]
    const crossed = (r1 * r2 + i1 * i2) * cos + (i1 * r2 - r1 * i2) * sin
    const intensity = (r1 * r1 + i1 * i1 + r2 * r2 + i2 * i2 + 2 * crossed) * gain ** 2
    const at = 3 * Math.round((LEVELS - 1) * Math.max(0, Math.min(1, 0.92 * intensity)))
    for (let channel = 0; channel < 3; channel++) rgba[4 * i + channel] = map[at + channel]!
  }
}

const LEVELS = 512

/** Red, green and blue of each level. */
function colorMap(stops: readonly string[], places: readonly number[]): Float32Array {
  const colors = stops.map(parseColor)
  return Float32Array.from({ length: 3 * LEVELS }, (_, i) => {
    const place = Math.floor(i / 3) / (LEVELS - 1)
    const next = Math.max(
      1,
      places.findIndex((stop) => stop >= place),
    )
    const part = (place - places[next - 1]!) / (places[next]! - places[next - 1]!)
    return colors[next - 1]![i % 3]! * (1 - part) + colors[next]![i % 3]! * part
  })
}
