import { pointToLine } from '../../../domain/geometry/lines.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import { pointText } from '../../../domain/geometry/read-numbers.ts'
import { dressed, optionsOf } from '../../../kit/frames/controls.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import { type TgTab, tgButton, tgFill, tgNote, tgRow, tgSlider } from '../../../kit/frames/tool-frame.ts'
import { boundsAround, drawConicShape, traceBend } from '../../../kit/plot/painters/conic.ts'
import { drawLineABC } from '../../../kit/plot/painters/line.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { drawDot, drawNamedDot, drawPath, nearestNamedPoint } from '../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { segment } from '../models/constructions.ts'
import { createLocus, createTrail, type Locus } from '../models/locus.ts'
import { type ConicsState, FARTHEST, FOCAL_REACH } from '../state.ts'
import { type ConicsApi, createAnimation, createConicPlane, crumb, pointField, snap } from './parts.ts'

type Section = ConicsState['locus']

/** The conics by their definitions: a point runs along the curve, and its distances are read out. */
export function createLocusTab(api: ConicsApi): TgTab {
  const section = api.state.locus
  const trail = createTrail()
  let locus = createLocus(section)
  let phase = 0.3
  const sheet = createSheet(api, section, () => {
    locus = createLocus(section)
    trail.clear()
    show()
    return {}
  })

  const [readout, verdict] = [h('p.tg-big.con-readout'), h('p.verdict.con-part')]
  const plane = createConicPlane<string>(api, section.style, {
    label: 'Lugar geométrico de la cónica',
    bounds: () => boundsOf(section, locus),
    draw(ctx, vp, colors, { width }) {
      const [first = '', second = '', third, fourth] = colors.series
      if (locus.shape) drawConicShape(ctx, vp, locus.shape, withAlpha(first, 0.45), 1.2)
      if (locus.directrix) drawLineABC(ctx, vp, locus.directrix, second, { dash: [6, 5], width: 1.4 })
      for (const stroke of trail.strokes()) drawPath(ctx, vp, stroke, { stroke: first, width })
      const P = locus.pointAt(phase)
      if (P) {
        const [focus, other] = endsOf(locus, P)
        drawPath(ctx, vp, [focus, P], { stroke: third })
        drawPath(ctx, vp, [other, P], locus.directrix ? { stroke: second, dash: [4, 3] } : { stroke: fourth })
        if (locus.directrix) drawDot(ctx, vp, other, second, 3.5)
        drawNamedDot(ctx, vp, colors, ['P', P], { color: colors.ink, radius: 5.5 })
      }
      const marked = section.mode === 'ecc' ? { F: locus.foci[0]! } : handlesOf(section)
      for (const handle of Object.entries(marked))
        drawNamedDot(ctx, vp, colors, handle, { radius: 6, isHandle: true })
    },
    hit: (px, py, vp) => nearestNamedPoint(vp, handlesOf(section), px, py),
    onDrag: (name, x, y) => move(name, snap(x, y, 10)),
    onDragEnd: followDrag,
  })
  const animation = createAnimation(6000, (laps) => {
    trail.extend(locus, phase, phase + laps)
    phase = (phase + laps) % 1
    show()
  })
  const [sliders, fields] = [h('.con-part', { onchange: () => plane.fit() }), dressed(tgRow(), 'form-below')]
  let length: HTMLInputElement | undefined
  let points: (readonly [name: string, field: ReturnType<typeof pointField>])[] = []
  const definition = sheet.select('mode', 'Definición', DEFINITIONS, showControls)

  function showControls() {
    showSliders()
    points = Object.entries(handlesOf(section)).map(([name, point]) => {
      const field = pointField(name, point, (typed) => {
        move(name, typed, true)
        fitLength()
      })
      return [name, field] as const
    })
    tgFill(
      fields,
      points.map(([, field]) => field),
    )
  }
  function followDrag() {
    fitLength()
    for (const [name, field] of points) field.set(pointText(handlesOf(section)[name]!))
  }
  function showSliders() {
    const { mode } = section
    const [key, label] = mode === 'garden' ? (['a', '2a (cuerda)'] as const) : (['ha', '2a'] as const)
    function changeLength(length: number) {
      sheet.change({ [key]: length / 2 }, false)
      fitLength()
    }
    const hasLength = mode === 'garden' || mode === 'hyper'
    const reach = [0.2, 4 * FARTHEST] as const
    tgFill(
      sliders,
      hasLength &&
        tgSlider(
          label,
          2 * section[key],
          ...lengthsOf(section),
          0.1,
          changeLength,
          undefined,
          undefined,
          reach,
        ),
      mode === 'ecc' && [
        focalSlider('e', 'e', [0, 2.5, 0.05]),
        focalSlider('p', 'p (foco–directriz)', [0.5, 6, 0.1]),
      ],
    )
    length = hasLength ? sliders.querySelector('input')! : undefined
  }
  function focalSlider(key: 'e' | 'p', label: string, range: [min: number, max: number, step: number]) {
    const change = (value: number) => sheet.change({ [key]: value }, false)
    return tgSlider(label, section[key], ...range, change, undefined, undefined, FOCAL_REACH[key])
  }
  /** The slider offers what makes a curve. It stays in its place: somebody who has written a focus is about to write in it. */
  function fitLength() {
    if (!length) return
    const value = 2 * (section.mode === 'garden' ? section.a : section.ha)
    const [min, max] = lengthsOf(section)
    Object.assign(length, { min: Math.min(min, value), max: Math.max(max, value), value })
  }

  function move(name: string, point: [number, number], refit = false) {
    sheet.change({ [name]: point }, refit)
  }
  function show() {
    readout.textContent = distancesText(section, locus, locus.pointAt(phase))
    verdict.textContent = verdictText(section, locus)
    plane.redraw()
  }

  return {
    ...sheet.tab({
      form: [
        crumb('definición como lugar geométrico'),
        tgRow(definition),
        sliders,
        verdict,
        tgRow(
          animation.button,
          tgButton('Borrar rastro', () => sheet.change({}, false)),
        ),
      ],
      views: [plane],
      more: [
        readout,
        fields,
        tgNote(
          'Arrastra los focos (y la directriz en la parábola). P recorre la curva y las distancias se actualizan en vivo.',
        ),
      ],
    }),
    answer: plane.el,
    compute: animation.toggle,
    computesApart: true,
    onHide: animation.stop,
  }
}

/** The sums or differences of distances that make a curve with its foci, which may be written after it. */
function lengthsOf({ mode, F1, F2 }: Section): [min: number, max: number] {
  const apart = segment(F1, F2).length
  const shortest = Math.ceil(apart + 0.2)
  return mode === 'garden' ? [shortest, Math.max(24, 2 * shortest)] : [0.2, Math.max(0.3, apart - 0.1)]
}

const DEFINITIONS = optionsOf({
  garden: 'Elipse: suma constante',
  hyper: 'Hipérbola: diferencia constante',
  parab: 'Parábola: foco y directriz',
  ecc: 'Excentricidad variable',
})

function handlesOf({ mode, F, D, F1, F2 }: Section): Record<string, Point> {
  if (mode === 'ecc') return {}
  return mode === 'parab' ? { F, D } : { F1, F2 }
}

/** With a variable eccentricity the view holds still while the curve opens. */
function boundsOf(section: Section, { shape }: Locus) {
  if (section.mode !== 'ecc')
    return boundsAround([...Object.values(handlesOf(section)), ...(shape ? traceBend(shape).flat() : [])])
  const scale = Math.max(1, section.p / 6)
  return [-section.p - 3, 12 * scale, -8 * scale, 8 * scale] as const
}

/** The two points to which the distances of P are taken. */
function endsOf({ foci, directrix }: Locus, P: Point): [Point, Point] {
  const toLine = directrix && pointToLine(P, directrix)
  return [foci[0]!, toLine?.ok ? toLine.foot : foci[1]!]
}

function distancesText({ mode }: Section, locus: Locus, P: Point | null): string {
  if (!P) return 'Esta parte de la curva está en el infinito.'
  const [d1 = 0, d2 = 0] = endsOf(locus, P).map((end) => segment(end, P).length)
  const is2a = locus.shape ? ' = 2a' : ''
  const relation = {
    garden: `suma = ${(d1 + d2).toFixed(3)}${is2a}`,
    hyper: `| diferencia | = ${Math.abs(d1 - d2).toFixed(3)}${is2a}`,
    parab: '(iguales)',
    ecc: `cociente = ${(d1 / d2).toFixed(3)} = e`,
  }[mode]
  const [first, second] = locus.directrix ? ['|PF|', 'd(P, directriz)'] : ['|PF₁|', '|PF₂|']
  // A line breaks only between the three statements.
  return [`${first} = ${d1.toFixed(3)}`, `${second} = ${d2.toFixed(3)}`, relation]
    .map((part) => part.replaceAll(' ', '\u00a0'))
    .join('   ')
}

function verdictText({ mode, e }: Section, { shape }: Locus): string {
  if (mode === 'ecc') {
    return `e = ${e} → ${e === 0 ? 'circunferencia (límite)' : e < 1 ? 'elipse' : e === 1 ? 'parábola' : 'hipérbola'}`
  }
  return shape ? '' : NO_CURVE[mode]
}

const NO_CURVE = {
  garden: 'No hay elipse: 2a debe ser mayor que la distancia entre los focos.',
  hyper: 'No hay hipérbola: 2a debe ser menor que la distancia entre los focos.',
  parab: 'El foco no puede estar sobre la directriz.',
}
