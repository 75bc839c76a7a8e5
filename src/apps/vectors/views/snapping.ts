/** Whole units with the magnet; without it, the power of ten at or below the length of 8 pixels. */
export const snapStep = (snap: boolean, pixelsPerUnit: number) =>
  snap ? 1 : 10 ** Math.floor(Math.log10(Math.max(1e-9, 8 / pixelsPerUnit)))

/** The nearest multiple of a power of ten, as text. */
function snapToStep(value: number, step: number): string {
  const decimals = Math.max(0, -Math.round(Math.log10(step)))
  return String(Number((Math.round(value / step) * step).toFixed(decimals)) || 0)
}

/** The texts with new values where `values` has one. The others keep their wording: 1/3 stays 1/3. */
export const moved = (texts: readonly string[], values: readonly (number | undefined)[], step: number) =>
  texts.map((text, axis) => (values[axis] === undefined ? text : snapToStep(values[axis], step)))
