/** The nearest number from `least` to `most`. NaN stays NaN. */
export const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value))
