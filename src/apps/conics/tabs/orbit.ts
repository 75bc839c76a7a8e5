import type { Point } from '../../../domain/geometry/points.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  type TgTab,
  tgExamples,
  tgFill,
  tgLatex,
  tgNote,
  tgSlider,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import { drawConicShape } from '../../../kit/plot/painters/conic.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { drawDot, drawNamedDot, drawPath } from '../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { ORBITS, positionAt, semiMinorAxis, solveKepler, speedAt, sweptSectors } from '../models/orbit.ts'
import { AXIS_REACH, type ConicsState, ECCENTRICITY_REACH } from '../state.ts'
import { type ConicsApi, createAnimation, createConicPlane, crumb } from './parts.ts'

const SUN: Point = [0, 0]

/** An orbit about the Sun, and Kepler's laws on it. */
export function createOrbitTab(api: ConicsApi): TgTab {
  const section = api.state.orbit
  /** The fraction of the period since the perihelion. */
  let phase = 0
  const anomaly = () => phase && solveKepler(section.e, 2 * Math.PI * phase)

  const sheet = createSheet(api, section, () => {
    showPlanet()
    return { details: () => describeOrbit(section) }
  })
  const plane = createConicPlane(api, section.style, {
    label: 'Órbita elíptica con el Sol en un foco',
    bounds() {
      const [{ a, e }, b] = [section, semiMinorAxis(section)]
      return [-a * (1.2 + e), a * (1.2 - e), -1.25 * b, 1.25 * b]
    },
    draw(ctx, vp, colors, { width }) {
      const { a, e, sectors } = section
      const [first = '', second, third = '', fourth] = colors.series
      for (const [k, sector] of sweptSectors(section, sectors).entries()) {
        drawPath(ctx, vp, sector, { fill: withAlpha(k % 2 ? first : third, 0.16) })
      }
      drawConicShape(
        ctx,
        vp,
        { kind: 'ellipse', origin: [-a * e, 0], axis: [1, 0], a, b: semiMinorAxis(section) },
        first,
        width,
      )
      drawDot(ctx, vp, [-2 * a * e, 0], colors.muted, 3.5)
      drawNamedDot(ctx, vp, colors, ['Sol', SUN], { color: colors.warn, radius: 9, isHandle: true })
      drawNamedDot(ctx, vp, colors, ['perihelio', positionAt(section, 0)], { color: second, isHandle: true })
      drawNamedDot(ctx, vp, colors, ['afelio', positionAt(section, Math.PI)], {
        color: second,
        isHandle: true,
      })
      const planet = positionAt(section, anomaly())
      drawPath(ctx, vp, [SUN, planet], { stroke: fourth, width: 1.5 })
      drawDot(ctx, vp, planet, colors.accent, 6.5)
    },
  })
  const animation = createAnimation(9000, (laps) => {
    phase = (phase + laps) % 1
    showPlanet()
  })
  const axis = shapeSlider('a', 'a (UA)', [0.3, 40, 0.01], AXIS_REACH)
  const eccentricity = shapeSlider('e', 'e', [0, 0.97, 0.001], ECCENTRICITY_REACH)
  const presets = ORBITS.map(({ label, a, e }) => ({
    label,
    run() {
      sheet.change({ a, e })
      axis.set(a)
      eccentricity.set(e)
    },
  }))
  const [readout, equation] = [h('p.tg-big.con-readout'), h('.con-formula')]

  function shapeSlider(
    key: 'a' | 'e',
    label: string,
    [min, max, step]: readonly [number, number, number],
    reach: readonly [number, number],
  ) {
    const move = (value: number) => sheet.change({ [key]: value }, false)
    return tgSlider(label, section[key], min, max, step, move, undefined, undefined, reach)
  }
  function showPlanet() {
    const E = anomaly()
    const r = Math.hypot(...positionAt(section, E))
    readout.textContent = `t = ${(phase * section.a ** 1.5).toFixed(3)} años · r = ${r.toFixed(4)} UA · v = ${speedAt(section, r).toFixed(2)} km/s`
    const values = `E = ${E.toFixed(5)},\\quad M = ${(2 * Math.PI * phase).toFixed(5)}`
    tgFill(equation, tgLatex(api.ctx, `E - e\\,\\sin E = M \\;\\Rightarrow\\; {${values}}`))
    plane.redraw()
  }

  return {
    ...sheet.tab({
      form: [
        crumb('órbitas y leyes de Kepler'),
        tgExamples(presets, 'Órbitas'),
        h(
          'div',
          { onchange: () => plane.fit() },
          axis,
          eccentricity,
          sheet.slider('sectors', 'sectores', [4, 24, 1]),
        ),
        animation.button,
      ],
      views: [plane],
      figure: [plane.el, readout, equation],
    }),
    answer: plane.el,
    compute: animation.toggle,
    computesApart: true,
    onHide: animation.stop,
  }
}

function describeOrbit(orbit: ConicsState['orbit']) {
  const { a, e, sectors } = orbit
  const inUnits = (length: number) => `${length.toFixed(4)} UA`
  return [
    tgTable(
      ['Magnitud', 'Valor'],
      [
        ['Semieje mayor a', `${a} UA`],
        ['Excentricidad e', `${e}`],
        ['Semieje menor b', inUnits(semiMinorAxis(orbit))],
        ['Perihelio a(1 − e)', inUnits(a * (1 - e))],
        ['Afelio a(1 + e)', inUnits(a * (1 + e))],
        ['Periodo T = a^(3/2)', `${(a ** 1.5).toFixed(4)} años`],
        ['v perihelio / v afelio', ((1 + e) / (1 - e)).toFixed(4)],
      ],
    ),
    tgNote(
      `2.ª ley: los ${sectors} sectores se barren en tiempos iguales (T/${sectors}) y tienen la misma área, aunque cerca del Sol son anchos y cortos. Velocidad: ecuación vis-viva v² = GM(2/r − 1/a).`,
    ),
  ]
}
