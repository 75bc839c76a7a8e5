/*
 * Computes the colour picture that a diffraction set-up throws on a screen window. A painter
 * chosen by the mode adds linear light to one shared array, three floats a pixel, in arbitrary
 * units. The renderer then scales it by its brightest value, applies the exposure, counts the
 * overexposed pixels, samples the middle row, adds the halo and writes RGBA bytes. That order
 * matters, because the count and the sampled row must come before the halo changes the array.
 */
import { airy, meanSincSquared } from './factors.ts'
import { displayColour, GAMMA, type Rgb, wavelengthWeights } from './light.ts'
import { principalMaxima } from './orders.ts'
import { continuumAt, createMeanLight } from './profile.ts'
import {
  type DiffractionSetup,
  imageCentre,
  isRound,
  phaseRate,
  sineAt,
  sourceLines,
  sourceOf,
} from './setup.ts'

/** W × H square pixels from x0 to x1, with the axis at half the height. */
export interface ScreenWindow {
  x0: number
  x1: number
  W: number
  H: number
}

/** The gain is 10^expo; `halo` lets what is overexposed bleed. */
export interface Exposure {
  expo: number
  log: boolean
  halo: boolean
}

export type ScreenImage = ReturnType<typeof renderScreenImage>

/** The screen as a camera sees it. The work depends on the number of pixels alone, whatever they span. */
export function renderScreenImage(setup: DiffractionSetup & Exposure, window: ScreenWindow) {
  const { W, H } = window
  const shine = isRound(setup) ? shineDiscs : setup.mode === 'rect' ? shineRectangle : shineBand
  const light = new Float32Array(3 * W * H)
  shine(setup, window, light)

  let highest = 0
  for (let i = 0; i < light.length; i++) if (light[i]! > highest) highest = light[i]!
  // A black picture has a highest of 0, and the 1 in its place keeps the gain finite. At expo 0
  // the brightest channel lands on 1.
  const gain = 10 ** setup.expo / (highest || 1)
  for (let i = 0; i < light.length; i++) {
    // The logarithm keeps 0 at 0 and 1 at 1 and lifts what is faint: 0.01 becomes ln 1.99 / ln
    // 100, about 0.15.
    light[i] = setup.log ? Math.log(1 + 99 * gain * light[i]!) / Math.log(100) : gain * light[i]!
  }
  let burned = 0
  // The margin keeps the brightest pixel at expo 0 from counting as burned through the rounding of
  // 32-bit floats.
  for (let i = 0; i < light.length; i += 3)
    if (Math.max(light[i]!, light[i + 1]!, light[i + 2]!) > 1 + 1e-6) burned++
  const cols = Array.from({ length: W }, (_, column) => {
    const at = 3 * (Math.floor(H / 2) * W + column)
    return displayColour([light[at]!, light[at + 1]!, light[at + 2]!])
  })
  if (setup.halo && burned) addHalo(light, W, H)

  const rgba = new Uint8ClampedArray(4 * W * H).fill(255)
  for (let pixel = 0; pixel < W * H; pixel++) {
    for (let channel = 0; channel < 3; channel++) {
      const value = Math.max(0, Math.min(1, light[3 * pixel + channel]!))
      // The index goes by the square root, which gives dark tones finer steps, and the 2 in the
      // table's exponent undoes the root. A value of 0.25 reads entry 512.
      rgba[4 * pixel + channel] = TONES[Math.round(1023 * Math.sqrt(value))]!
    }
  }
  return { rgba, burned: burned / (W * H), cols }
}

/** Bytes by the square root of the light. */
const TONES = Uint8ClampedArray.from({ length: 1024 }, (_, k) => 255 * (k / 1023) ** (2 / GAMMA))

function add(light: Float32Array, pixel: number, color: Rgb, amount: number) {
  light[3 * pixel]! += color[0] * amount
  light[3 * pixel + 1]! += color[1] * amount
  light[3 * pixel + 2]! += color[2] * amount
}

/**
 * Sines at the pixels' edges, one more than there are pixels, because pixel k is averaged between
 * edges k and k + 1. From −2 to 2 in 4 pixels, the edges are −2, −1, 0, 1 and 2.
 */
function edgeSines(setup: DiffractionSetup, from: number, to: number, pixels: number) {
  return Array.from({ length: pixels + 1 }, (_, k) => sineAt(setup, from + ((to - from) * k) / pixels))
}

/** One row, as high as a laser's beam or a lamp's slit. */
function shineBand(setup: DiffractionSetup, window: ScreenWindow, light: Float32Array) {
  const { W, H } = window
  const row = new Float32Array(3 * W)
  if (setup.mode === 'spectro') shineSpectrum(setup, window, row)
  else {
    const [sines, meanLight] = [edgeSines(setup, window.x0, window.x1, W), createMeanLight(setup)]
    for (const line of sourceLines(setup)) {
      for (let c = 0; c < W; c++) add(row, c, line.light, meanLight(line, sines[c]!, sines[c + 1]!))
    }
  }
  const isBeam = setup.mode !== 'spectro' && ['mono', 'dos'].includes(sourceOf(setup))
  for (let r = 0; r < H; r++) {
    const v = Math.abs((2 * (r + 0.5)) / H - 1)
    // A beam fades as a Gaussian; other light is flat up to v = 0.74 and falls along a cosine to 0
    // at v = 1, passing one half at 0.87.
    const fade = isBeam
      ? Math.exp(-(v * v) / 0.2592)
      : 0.5 + 0.5 * Math.cos((Math.PI * Math.max(0, v - 0.74)) / 0.26)
    for (let i = 0; i < row.length; i++) light[r * row.length + i] = fade * row[i]!
  }
}

/** A spectral line is seen however narrow it is. */
function shineSpectrum(setup: DiffractionSetup, { x0, x1, W }: ScreenWindow, row: Float32Array) {
  const pixel = (x1 - x0) / W
  const angleOf = (c: number) => x0 + (c + 0.5) * pixel
  const isWhite = sourceOf(setup) === 'blanca'
  for (const { nm, light } of sourceLines(setup)) {
    for (const { x, hw } of principalMaxima(setup, nm, x0, x1, isWhite ? 0 : Infinity)) {
      // Column c has its centre at c + 0.5 pixels, hence the −0.5: with x0 = 0 and pixels of 0.1°,
      // a maximum at 0.25° has its middle at column 2. The floor of 0.9 pixels keeps a narrow line
      // from vanishing between two centres.
      const [middle, sigma] = [(x - x0) / pixel - 0.5, Math.max(0.9, (0.44 * hw) / pixel)]
      for (let c = Math.max(0, Math.ceil(middle - 4 * sigma)); c < W && c <= middle + 4 * sigma; c++) {
        if (Math.abs(angleOf(c)) <= 90) add(row, c, light, Math.exp(-0.5 * ((c - middle) / sigma) ** 2))
      }
    }
  }
  for (let c = 0; isWhite && c < W; c++) {
    for (const { nm, strength } of continuumAt(setup, angleOf(c)))
      add(row, c, wavelengthWeights(nm), strength)
  }
}

function shineRectangle(setup: DiffractionSetup, { x0, x1, W, H }: ScreenWindow, light: Float32Array) {
  const top = (H * (x1 - x0)) / (2 * W)
  const [across, upwards] = [edgeSines(setup, x0, x1, W), edgeSines(setup, -top, top, H)]
  const profile = (sines: number[], rate: number) =>
    Float32Array.from(sines.slice(1), (sine, k) => meanSincSquared(rate * sines[k]!, rate * sine))
  // The pattern is a product of a profile across and one upwards, so the costly averages number W
  // + H for each wavelength, not W × H.
  for (const line of sourceLines(setup)) {
    const columns = profile(across, phaseRate(setup.a, line.nm))
    const rows = profile(upwards, phaseRate(setup.b, line.nm))
    for (let r = 0; r < H / 2; r++) {
      for (let c = 0; c < W; c++) add(light, r * W + c, line.light, columns[c]! * rows[r]!)
    }
  }
  mirrorDown(light, W, H)
}

/** Each disc has a table of just the radii in view, four to a pixel; a pixel takes two by two samples. */
function shineDiscs(setup: DiffractionSetup, { x0, x1, W, H }: ScreenWindow, light: Float32Array) {
  const pixel = (x1 - x0) / W
  const offset = imageCentre(setup)
  const lines = sourceLines(setup)
  for (const centre of offset ? [-offset, offset] : [0]) {
    const left = (x0 - centre) / pixel
    // Pixels from the centre to the nearest side of the window, 0 when the centre is within its
    // width. With left = −50 and W = 20, the window ends 30 short of the centre.
    const nearest = Math.max(0, left, -left - W)
    const radii = Math.ceil(4 * (W + H / 2)) + 2
    const table = new Float32Array(3 * radii)
    for (let k = 0; k < radii; k++) {
      const sine = sineAt(setup, (nearest + k / 4) * pixel)
      for (const line of lines) add(table, k, line.light, airy(phaseRate(setup.D, line.nm) * sine))
    }
    for (let r = 0; r < 2 * Math.ceil(H / 2); r++) {
      const dy = H / 2 - (r + 0.5) / 2
      for (let c = 0; c < 2 * W; c++) {
        const dx = left + (c + 0.5) / 2
        const from = 3 * Math.round(4 * (Math.sqrt(dx * dx + dy * dy) - nearest))
        const to = 3 * ((r >> 1) * W + (c >> 1))
        // The four samples are summed without dividing by 4, since the renderer scales by the
        // brightest value anyway.
        for (let channel = 0; channel < 3; channel++) light[to + channel]! += table[from + channel] ?? 0
      }
    }
  }
  mirrorDown(light, W, H)
}

/**
 * Needs the upper half finished, with the middle row of an odd H, which is copied onto itself.
 */
function mirrorDown(light: Float32Array, W: number, H: number) {
  for (let r = 0; r < H / 2; r++) light.copyWithin(3 * W * (H - 1 - r), 3 * W * r, 3 * W * (r + 1))
}

/** Blurs what exceeds full scale along the rows and down the columns, and adds some of it. */
function addHalo(light: Float32Array, W: number, H: number) {
  const sigma = Math.max(1, 0.03 * Math.min(W, H))
  const reach = Math.ceil(2.5 * sigma)
  const kernel = Float32Array.from({ length: 2 * reach + 1 }, (_, k) =>
    Math.exp(-0.5 * ((k - reach) / sigma) ** 2),
  )
  const total = kernel.reduce((sum, weight) => sum + weight)
  function blur(source: Float32Array, stride: number, length: number) {
    const blurred = new Float32Array(source.length)
    // Each bright value is spread outwards and zeros are skipped. The stride is the step between
    // neighbours, so one loop serves rows (3) and columns (3W). What would pass the border is
    // dropped.
    for (let i = 0; i < source.length; i++) {
      if (!source[i]) continue
      const [at, amount] = [Math.floor(i / stride) % length, source[i]! / total]
      const last = Math.min(reach, length - 1 - at)
      for (let k = Math.max(-reach, -at); k <= last; k++)
        blurred[i + k * stride]! += amount * kernel[k + reach]!
    }
    return blurred
  }
  const excess = light.map((value) => Math.max(0, value - 1))
  const halo = blur(blur(excess, 3, W), 3 * W, H)
  for (let i = 0; i < light.length; i++) light[i]! += 0.35 * halo[i]!
}
