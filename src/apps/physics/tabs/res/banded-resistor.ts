/*
 * Draws a resistor with its coloured bands as a standalone SVG. Gradients are registered first and
 * referred to by id; the shapes are then stacked from the shadow and leads up to the body, the
 * clipped bands with their gloss, and the outline. The number of bands picks their places along
 * the body, so the list must have 4, 5 or 6 entries.
 */
import type { BandColor } from '../../../../domain/physics/electricity/color-code.ts'
import { svgElement as s } from '../../../../shell/ui/dom.ts'
import { freshId, svgGradient } from '../../kit/schematic/symbols.ts'

/** A resistor as it looks. Its colours are those of the real part in every theme. */
export function drawBandedResistor(bands: readonly BandColor[], width = 320): SVGSVGElement {
  // Filled by `gradient` as a side effect, so every gradient has to be asked for before the `defs`
  // element is built below.
  const definitions: SVGElement[] = []
  function gradient(role: string, stops: Record<number, string>) {
    // A fresh id for each drawing matters because the encoding table shows several on one page,
    // and `url(#…)` looks ids up in the whole document.
    const id = freshId(role)
    definitions.push(svgGradient(id, 'down', stops))
    return `url(#${id})`
  }
  const body = gradient('cuerpo', { 0: '#f8e7c6', 45: '#e2c08f', 100: '#a87b4b' })
  const highlight = gradient('brillo', { 0: '#ffffff8c', 100: '#ffffff00' })
  const shade = gradient('sombra', { 0: '#451a0300', 100: '#451a034d' })
  const roundness = gradient('banda', { 0: '#ffffff52', 50: '#ffffff00', 100: '#0000002e' })
  const lead = gradient('pata', { 0: '#f8fafc', 50: '#cbd5e1', 100: '#64748b' })
  const clip = freshId('clip')

  function band({ css }: BandColor, at: number) {
    // The left edge of the band: the first of four is at 55 + 196 · 0.18 = 90.28. A `none` band
    // draws nothing, yet still counts in `bands.length`, so the others keep their places.
    const x = 55 + 196 * PLACES[bands.length]![at]!
    return css === 'none'
      ? []
      : [
          box(x, 24, 14, 48, css),
          box(x, 24, 14, 48, roundness),
          box(x, 24, 2, 48, '#ffffff33'),
          box(x + 12, 24, 2, 48, '#00000024'),
        ]
  }
  const label = `Resistencia con bandas ${bands.map(({ name }) => name).join(', ')}`
  // The bands run from y = 24 to 72, slightly beyond the capsule's 26 to 70, and the clip trims
  // them to its rounded outline. The leads reach 6 units under each end of the body, which leaves
  // no gap at the curve.
  return s(
    'svg',
    { class: 'ph-r3d', viewBox: '0 0 320 96', width, role: 'img', 'aria-label': label },
    s('defs', {}, definitions, s('clipPath', { id: clip }, s('rect', CAPSULE))),
    s('ellipse', { cx: 160, cy: 82, rx: 90, ry: 4, fill: '#00000021' }),
    [4, 252].map((x) => box(x, 45.4, 64, 5.2, lead, 2.6)),
    s('rect', { ...CAPSULE, fill: body, style: 'filter:drop-shadow(0 3px 3px #00000038)' }),
    s(
      'g',
      { 'clip-path': `url(#${clip})` },
      bands.flatMap(band),
      box(62, 26, 196, 21, highlight),
      box(62, 48, 196, 22, shade),
      box(76, 31, 168, 2.2, '#ffffff52', 1.1),
    ),
    s('rect', { ...CAPSULE, fill: 'none', stroke: '#451a0380', 'stroke-width': 1.2 }),
  )
}

/**
 * Shared by the clip, the body and the outline, so that the three edges coincide.
 */
const CAPSULE = { x: 62, y: 26, width: 196, height: 44, rx: 22 }

/** Along the body, by the number of bands. The tolerance stands apart, which tells the end to read from. */
const PLACES: Record<number, number[]> = {
  4: [0.18, 0.33, 0.48, 0.82],
  5: [0.16, 0.29, 0.42, 0.55, 0.83],
  6: [0.15, 0.27, 0.39, 0.51, 0.73, 0.85],
}

const box = (x: number, y: number, width: number, height: number, fill: string, rx = 0) =>
  s('rect', { x, y, width, height, fill, rx })
