/*
 * Draws the filter's poles and zeros in the s plane and lists each pole pair with its frequency
 * and Q. On every change pon turns the analysis into a Model, with roots and guide curve scaled to
 * one readable unit, and everything else reads that Model: boxOf for the limits, draw for the
 * plane, describe for the table. The plane's callbacks look at the current model when they are
 * called, so it must be replaced before plane.fit. Without a filter the model is undefined and the
 * table is emptied.
 */
import { formatDecimal } from '../../../../../domain/physics/electricity/electric-values.ts'
import type { ComplexNumber } from '../../../../../engines/complex/number.ts'
import { counted } from '../../../../../engines/text/wording.ts'
import { tgFill, tgNote, tgTable } from '../../../../../kit/frames/tool-parts.ts'
import { strokePath } from '../../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../../kit/plot/theme-colors.ts'
import { drawPath } from '../../../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../../../shell/ui/dom.ts'
import { type Caption, drawCaptions } from '../../../kit/painters/captions.ts'
import { type Point, type Sheet, toScreen } from '../../../kit/painters/lines.ts'
import { chebyshevAxes, rippleFactor } from '../designer/approximations.ts'
import { byQuality } from '../designer/cascade.ts'
import type { FilterAnalysis } from '../designer/design.ts'
import { type Roots, splitConjugatePairs } from '../designer/polynomials.ts'
import { poleQuality, TURN } from '../designer/transfer.ts'
import { formatHertz } from '../numbers.ts'
import { type FilterLab, type FilterView, stack } from './view.ts'

export function createPoleZeroView(lab: FilterLab): FilterView {
  let model: Model | undefined
  // The plane was given this very array, so pon writes the axis names into it in place; assigning
  // a new array would leave the old names on the axes.
  const letters: [string, string] = ['σ', 'jω']
  const plane = lab.plane({
    label: 'Plano s: polos (×) y ceros (○) del filtro',
    fewTools: true,
    margin: 0.04,
    letters,
    bounds: () => model && boxOf(model),
    draw: (ctx, vp, colors) => model && draw({ ctx, vp, colors, labels: true }, model),
  })
  plane.el.classList.add('fl-plano-s')
  const table = h('.fl-pila.fl-datos')
  return {
    el: stack(plane.el, table),
    pon(filter) {
      model = filter && modelOf(filter)
      Object.assign(
        letters,
        ['σ', 'jω'].map((axis) => (model ? `${axis} (${model.unitName})` : axis)),
      )
      plane.fit()
      tgFill(table, model && describe(model))
    },
  }
}

type Model = ReturnType<typeof modelOf>

/**
 * Largest first, because the search takes the first unit that fits.
 */
const PLANE_UNITS = [
  [1e9, 'Grad/s'],
  [1e6, 'Mrad/s'],
  [1e3, 'krad/s'],
] as const

/** Everything in the plane's unit. */
function modelOf({ f, e }: FilterAnalysis) {
  // Only the poles set the scale, since a zero may lie very far out. A largest pole of 6283 rad/s
  // passes 2·1000 and is shown as 6.283 krad/s; one of 1500 stays in rad/s.
  const largest = Math.max(...f.p.map((pole) => pole.abs()))
  const [unit, unitName] = PLANE_UNITS.find(([size]) => largest >= 2 * size) ?? [1, 'rad/s']
  const scaled = (roots: Roots) => roots.map((root) => root.scale(1 / unit))
  const [polos, ceros] = [scaled(f.p), scaled(f.z)]
  const { pares, reales } = splitConjugatePairs(polos)
  const figures = (pole: ComplexNumber) => ({ w0: pole.abs(), Q: poleQuality(pole) })
  // Sorted here once, so that the numbers in the table and those beside the poles agree.
  pares.sort((one, other) => byQuality(figures(one), figures(other)))
  // The guide comes for a cutoff of 1 rad/s; multiplying by 2π·f and dividing by the unit brings
  // it to the scale of the roots.
  const guide = e && guideOf(e)
  const curva = guide && {
    nombre: guide.nombre,
    axes: guide.axes.map((axis) => (axis * TURN * e.f) / unit) as [number, number],
  }
  return { unit, unitName, reach: largest / unit, polos, ceros, pares, reales, curva }
}

/** The curve on which the poles lie, for ωc = 1. */
function guideOf({ tipo, aprox, n, rp }: NonNullable<FilterAnalysis['e']>) {
  // Going from low-pass to high-pass inverts the poles, and a circle centred on the origin stays a
  // circle, so Butterworth keeps its guide there. An ellipse does not, and for the band types
  // neither is drawn.
  const keepsPoles = tipo === 'lpf' || tipo === 'allpass'
  if (aprox === 'butter' && (keepsPoles || tipo === 'hpf')) return { nombre: 'r = ωc', axes: [1, 1] }
  if (aprox === 'cheby1' && keepsPoles)
    return { nombre: 'elipse de Chebyshev', axes: chebyshevAxes(n, rippleFactor(rp)) }
}

const isFar = (root: ComplexNumber, reach: number) => root.abs() > 4 * reach

function boxOf({ polos, ceros, reach, curva }: Model) {
  // Far zeros are left out of the limits, or they would squeeze the poles into a dot at the
  // origin; describe counts them in its note.
  const roots = [...polos, ...ceros].filter((root) => !isFar(root, reach))
  const [a, b] = curva?.axes ?? [0, 0]
  const [xs, margin] = [roots.map(({ re }) => re), 0.15 * reach]
  const top = Math.max(b, ...roots.map(({ im }) => im)) + margin
  // The height is the same above and below the σ axis, and the right side has room even with no
  // root there. For a unit circle with reach 1 the box goes from −1.15 to 0.4 across and ±1.15 up.
  return [Math.min(-a, ...xs) - margin, Math.max(0.25 * reach, ...xs) + margin, -top, top] as const
}

function describe({ unit, unitName, reach, polos, ceros, pares, reales }: Model) {
  // The model is in the plane's unit, so the unit is multiplied back in before turning rad/s into
  // hertz.
  const frequency = (pole: ComplexNumber) => formatHertz((pole.abs() * unit) / TURN)
  const far = ceros.filter((zero) => isFar(zero, reach)).length
  return [
    tgTable(
      ['Par', `Polos (${unitName})`, 'f₀', 'Q'],
      [
        ...pares.map((p, at) => [
          at + 1,
          `${formatDecimal(p.re)} ± j${formatDecimal(p.im)}`,
          frequency(p),
          formatDecimal(poleQuality(p)),
        ]),
        ...reales.map((p) => ['—', `${formatDecimal(p.re)} (real)`, frequency(p), '—']),
      ],
    ),
    tgNote(
      `${counted(polos.length, 'polo')} (×), ${counted(ceros.length, 'cero')} (○)${far ? `; ${far} ceros quedan fuera de la vista (muy lejos)` : ''}. f₀ = |p|/2π y Q = |p|/(2|σ|): el Q mide lo cerca que está el par del eje jω, y por tanto el pico y lo que «suena» la sección.`,
    ),
  ]
}

function draw(sheet: Sheet, { polos, ceros, pares, curva }: Model) {
  const { ctx, vp, colors } = sheet
  const captions: Caption[] = []
  const beside = ({ re, im }: ComplexNumber, dx: number, dy: number): Point => [
    vp.toScreenX(re) + dx,
    vp.toScreenY(im) + dy,
  ]
  ctx.fillStyle = withAlpha(colors.good, 0.05)
  // Tints the left half-plane, where stable poles lie. The width is held between 0 and the plane's
  // own, for when the jω axis is panned out of view.
  ctx.fillRect(0, 0, Math.max(0, Math.min(vp.width, vp.toScreenX(0))), vp.height)
  if (curva) {
    const [a, b] = curva.axes
    // The left half of the ellipse in steps of 2°: t = 0 is (0, b), t = 45 the vertex (−a, 0) and
    // t = 90 is (0, −b).
    const half = Array.from(
      { length: 91 },
      (_, t): Point => [-a * Math.sin((t * Math.PI) / 90), b * Math.cos((t * Math.PI) / 90)],
    )
    drawPath(ctx, vp, half, { stroke: withAlpha(colors.accent, 0.75), width: 1.4, dash: [6, 4] })
    const [x, y] = toScreen(vp, [-a, 0])
    captions.push({ text: curva.nombre, at: [x - 10, y - 9], align: 'right', color: colors.accent })
  }
  for (const roots of [ceros, polos]) {
    const color = colors.series[roots === polos ? 0 : 1]!
    for (const root of roots) {
      // Roots that coincide up to a relative 1e-7 share one mark, drawn by the first of them, with
      // their number beside it. Three zeros at the origin give a single circle and «×3».
      const alike = roots.filter((other) => other.sub(root).abs() <= 1e-7 * root.abs())
      if (alike[0] !== root) continue
      const [x, y] = beside(root, 0, 0)
      ctx.beginPath()
      if (roots === ceros) ctx.arc(x, y, 6.5, 0, TURN)
      else {
        for (const lean of [-6, 6]) {
          ctx.moveTo(x - 6, y - lean)
          ctx.lineTo(x + 6, y + lean)
        }
      }
      strokePath(ctx, color, 2.6)
      if (alike.length > 1) captions.push({ text: `×${alike.length}`, at: beside(root, 9, 18), color })
    }
  }
  captions.push(
    ...pares.map((pole, at) => ({ text: String(at + 1), at: beside(pole, 9, -7), color: colors.ink })),
  )
  drawCaptions(sheet, captions, 34)
}
