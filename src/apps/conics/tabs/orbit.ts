import type { Point } from '../../../domain/geometry/points.ts'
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
import { drawDot, drawPath } from '../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { ORBITS, positionAt, semiMinorAxis, solveKepler, speedAt, sweptSectors } from '../models/orbit.ts'
import { type ConicsApi, createAnimation, createConicPlane, drawNamedDot, tabScreen } from './parts.ts'

const SUN: Point = [0, 0]

/** An orbit about the Sun, and Kepler's laws on it. */
export function createOrbitTab(api: ConicsApi): TgTab {
  const section = api.state.orbit
  /** The fraction of the period since the perihelion. */
  let phase = 0
  const anomaly = () => phase && solveKepler(section.e, 2 * Math.PI * phase)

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
      drawNamedDot(ctx, vp, colors, ['Sol', SUN], colors.warn, 9, [10, -10])
      drawNamedDot(ctx, vp, colors, ['perihelio', positionAt(section, 0)], second, 4, [6, 14])
      drawNamedDot(ctx, vp, colors, ['afelio', positionAt(section, Math.PI)], second, 4, [6, 14])
      const planet = positionAt(section, anomaly())
      drawPath(ctx, vp, [SUN, planet], { stroke: fourth, width: 1.5 })
      drawDot(ctx, vp, planet, colors.accent, 6.5)
    },
  })
  const animation = createAnimation(9000, (laps) => {
    phase = (phase + laps) % 1
    showPlanet()
  })
  const sliders = {
    a: tgSlider('a (UA)', section.a, 0.3, 40, 0.01, (a) => change({ a })),
    e: tgSlider('e', section.e, 0, 0.97, 0.001, (e) => change({ e })),
    sectors: tgSlider('sectores', section.sectors, 4, 24, 1, (sectors) => change({ sectors })),
  }
  const presets = ORBITS.map(({ label, a, e }) => ({
    label,
    run() {
      change({ a, e })
      sliders.a.set(a)
      sliders.e.set(e)
    },
  }))
  const [readout, equation, facts] = [h('p.tg-big.con-readout'), h('.con-formula'), h('.tg-out')]
  const el = tabScreen('órbitas y leyes de Kepler', {
    form: [tgExamples(presets, 'Órbitas'), h('div', {}, Object.values(sliders)), animation.button],
    figure: plane.el,
    details: [readout, equation, facts],
  })

  function change(changes: Partial<typeof section>) {
    Object.assign(section, changes)
    api.persist()
    render()
  }
  function showPlanet() {
    const E = anomaly()
    const r = Math.hypot(...positionAt(section, E))
    readout.textContent = `t = ${(phase * section.a ** 1.5).toFixed(3)} años · r = ${r.toFixed(4)} UA · v = ${speedAt(section, r).toFixed(2)} km/s`
    const values = `E = ${E.toFixed(5)},\\quad M = ${(2 * Math.PI * phase).toFixed(5)}`
    tgFill(equation, tgLatex(api.ctx, `E - e\\,\\sin E = M \\;\\Rightarrow\\; {${values}}`))
    plane.redraw()
  }
  function render() {
    const { a, e, sectors } = section
    const inUnits = (length: number) => `${length.toFixed(4)} UA`
    tgFill(
      facts,
      tgTable(
        ['Magnitud', 'Valor'],
        [
          ['Semieje mayor a', `${a} UA`],
          ['Excentricidad e', `${e}`],
          ['Semieje menor b', inUnits(semiMinorAxis(section))],
          ['Perihelio a(1 − e)', inUnits(a * (1 - e))],
          ['Afelio a(1 + e)', inUnits(a * (1 + e))],
          ['Periodo T = a^(3/2)', `${(a ** 1.5).toFixed(4)} años`],
          ['v perihelio / v afelio', ((1 + e) / (1 - e)).toFixed(4)],
        ],
      ),
      tgNote(
        `2.ª ley: los ${sectors} sectores se barren en tiempos iguales (T/${sectors}) y tienen la misma área, aunque cerca del Sol son anchos y cortos. Velocidad: ecuación vis-viva v² = GM(2/r − 1/a).`,
      ),
    )
    showPlanet()
    plane.fit()
  }

  return {
    el,
    answer: plane.el,
    render,
    compute: animation.toggle,
    onHide: animation.stop,
    handleKey: plane.handleKey,
    destroy: plane.destroy,
  }
}
