/** Red, green and blue from 0 to 1. */
export type Rgb = readonly [number, number, number]

/** The ways to colour a value, in the order of menus. `tema` takes the theme's colours from the caller. */
export const colorMapLabels = {
  tema: 'Tema',
  viridis: 'Viridis',
  plasma: 'Plasma',
  turbo: 'Turbo',
  coolwarm: 'Frío–cálido',
  grises: 'Grises',
  uniforme: 'Color único',
}
export type ColorMapId = keyof typeof colorMapLabels
export const colorMapIds = Object.keys(colorMapLabels) as ColorMapId[]

/** The colour at `t`, from 0 to 1. A map without colours of its own shows viridis. */
export function colorMapColor(id: string, t: number, stops: readonly Rgb[] = []): Rgb {
  const map = stopsOf(id, stops)
  const at = Number.isFinite(t) ? Math.min(1, Math.max(0, t)) : 0
  const next = Math.max(
    1,
    map.findIndex(([position]) => position >= at),
  )
  const [[from, a], [to, b]] = [map[next - 1]!, map[next]!]
  const part = to > from ? (at - from) / (to - from) : 0
  const mix = (channel: 0 | 1 | 2) => a[channel] * (1 - part) + b[channel] * part
  return [mix(0), mix(1), mix(2)]
}

/** A colour for each value, from `lo` to `hi`, as a mesh takes them: red, green, blue, red… */
export function colorMapVertexColors(
  values: ArrayLike<number>,
  lo: number,
  hi: number,
  id: string,
  stops: readonly Rgb[] = [],
): Float32Array {
  const colors = new Float32Array(3 * values.length)
  const span = hi - lo || 1
  for (let i = 0; i < values.length; i++)
    colors.set(colorMapColor(id, (values[i]! - lo) / span, stops), 3 * i)
  return colors
}

type Stop = readonly [position: number, color: Rgb]

function stopsOf(id: string, theme: readonly Rgb[]): readonly Stop[] {
  if (id === 'tema' && theme.length > 1) return theme.map((color, i) => [i / (theme.length - 1), color])
  return Object.hasOwn(MAPS, id) ? MAPS[id as keyof typeof MAPS] : MAPS.viridis
}

const MAPS = {
  viridis: [
    [0, [0.267, 0.005, 0.329]],
    [0.125, [0.283, 0.141, 0.458]],
    [0.25, [0.254, 0.265, 0.53]],
    [0.375, [0.207, 0.372, 0.553]],
    [0.5, [0.164, 0.471, 0.558]],
    [0.625, [0.128, 0.567, 0.551]],
    [0.75, [0.135, 0.659, 0.518]],
    [0.875, [0.478, 0.821, 0.318]],
    [1, [0.993, 0.906, 0.144]],
  ],
  plasma: [
    [0, [0.05, 0.03, 0.528]],
    [0.25, [0.494, 0.012, 0.658]],
    [0.5, [0.798, 0.28, 0.47]],
    [0.75, [0.973, 0.585, 0.252]],
    [1, [0.94, 0.975, 0.131]],
  ],
  turbo: [
    [0, [0.19, 0.07, 0.23]],
    [0.15, [0.27, 0.45, 0.95]],
    [0.3, [0.1, 0.75, 0.9]],
    [0.45, [0.25, 0.95, 0.55]],
    [0.6, [0.7, 0.97, 0.22]],
    [0.75, [0.98, 0.72, 0.18]],
    [0.88, [0.93, 0.35, 0.07]],
    [1, [0.48, 0.02, 0.01]],
  ],
  coolwarm: [
    [0, [0.23, 0.299, 0.754]],
    [0.5, [0.865, 0.865, 0.865]],
    [1, [0.706, 0.016, 0.15]],
  ],
  grises: [
    [0, [0.15, 0.15, 0.17]],
    [1, [0.93, 0.93, 0.95]],
  ],
} satisfies Partial<Record<ColorMapId, Stop[]>>
