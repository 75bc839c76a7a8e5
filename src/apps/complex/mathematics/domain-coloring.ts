import { type ComplexNumber, complex } from '../../../engines/complex/number.ts'

export type ComplexFunction = (z: ComplexNumber) => ComplexNumber

export interface Rectangle {
  xmin: number
  xmax: number
  ymin: number
  ymax: number
}

/** RGBA bytes, row by row from the top. */
export interface Pixels {
  data: Uint8ClampedArray
  width: number
  height: number
}

/** The hue tells the argument and the lightness the modulus; contours mark each doubling of it, and every 30°. */
export function domainColor(
  re: number,
  im: number,
  contours = true,
): [red: number, green: number, blue: number] {
  const size = Math.sqrt(re * re + im * im)
  if (Number.isNaN(size)) return [128, 128, 128]
  if (size === Number.POSITIVE_INFINITY) return [255, 255, 255]
  const hue = 12 * fractionalPart(Math.atan2(im, re) / (2 * Math.PI))
  const log = Math.log(size)
  let lightness = (2 / Math.PI) * Math.atan(Math.exp(0.35 * log))
  if (contours && size > 0) {
    lightness *= 0.78 + 0.22 * fractionalPart(log * Math.LOG2E)
    if (Math.abs(hue - Math.round(hue)) < 0.03) lightness *= 0.82
  }
  lightness = Math.min(0.97, lightness)
  return [channel(hue, lightness), channel(hue + 8, lightness), channel(hue + 4, lightness)]
}

/** Colours each pixel by the value at its centre. It pauses after each row. */
export function* paintDomainImage(
  { data, width, height }: Pixels,
  { xmin, xmax, ymin, ymax }: Rectangle,
  f: ComplexFunction,
  contours = true,
): Generator<void, void> {
  function paintRow(row: number) {
    const y = ymax - ((row + 0.5) * (ymax - ymin)) / height
    for (let column = 0, at = 4 * row * width; column < width; column++, at += 4) {
      const w = valueAt(f, xmin + ((column + 0.5) * (xmax - xmin)) / width, y)
      const color = domainColor(w.re, w.im, contours)
      data[at] = color[0]
      data[at + 1] = color[1]
      data[at + 2] = color[2]
      data[at + 3] = 255
    }
  }
  for (let row = 0; row < height; row++) yield paintRow(row)
}

/** NaN where the function throws. */
export function valueAt(f: ComplexFunction, x: number, y: number): ComplexNumber {
  try {
    return f(complex(x, y))
  } catch {
    return complex(Number.NaN)
  }
}

const SATURATION = 0.95

const fractionalPart = (x: number) => x - Math.floor(x)

/** One byte of an HSL colour; `turn` is the hue in twelfths, counted from that of the channel. */
function channel(turn: number, lightness: number): number {
  const k = turn < 12 ? turn : turn - 12
  const swing = SATURATION * Math.min(lightness, 1 - lightness)
  return Math.round(255 * (lightness - swing * Math.max(-1, Math.min(k - 3, 9 - k, 1))))
}
