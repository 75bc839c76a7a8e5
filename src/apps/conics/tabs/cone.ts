import type { Point3 } from '../../../domain/geometry/space.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import { type TgTab, tgExamples, tgFill, tgNote, tgSlider } from '../../../kit/frames/tool-frame.ts'
import { createMiniViewer3D } from '../../../kit/viewer3d/viewer3d.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { CONE_PRESETS, coneMesh, coneSection, NAPPE_HEIGHT, planeMesh } from '../models/cone.ts'
import { formatFixed } from '../toolkit/writing.ts'
import { headline } from './output.ts'
import { type ConicsApi, tabScreen } from './parts.ts'

/** The conics as sections of a double cone. */
export function createConeTab(api: ConicsApi): TgTab {
  const section = api.state.cone
  let framedAlpha = 0

  const viewer = createMiniViewer3D({ label: 'Cono doble cortado por un plano' })
  viewer.el.classList.add('tg-tall')
  const [answer, details] = [h('.tg-out'), h('.tg-out')]
  const degrees = (value: number) => `${value}°`
  const sliders = {
    alpha: tgSlider('α cono', section.alpha, 10, 75, 1, (alpha) => change({ alpha }), degrees),
    beta: tgSlider('β plano', section.beta, 0, 89, 1, (beta) => change({ beta }), degrees),
    c: tgSlider(
      'c altura',
      section.c,
      -2,
      2,
      0.05,
      (c) => change({ c }),
      (c) => formatFixed(c, 2),
    ),
  }
  const presets = CONE_PRESETS.map(([label, plane]) => ({
    label,
    run() {
      change(plane(section.alpha))
      sliders.beta.set(section.beta)
      sliders.c.set(section.c)
    },
  }))
  const el = tabScreen('secciones del cono (Apolonio)', {
    form: [tgExamples(presets, 'Secciones'), h('div', {}, Object.values(sliders))],
    answer,
    figure: viewer.el,
    details: [
      details,
      tgNote(
        'Si β < 90° − α el plano corta una sola hoja en una curva cerrada; si β = 90° − α es paralelo a una generatriz; si β > 90° − α corta las dos hojas.',
      ),
      tgNote('Arrastra el dibujo para girarlo; rueda o pellizco para acercar. La curva roja es la cónica.'),
    ],
  })

  function change(changes: Partial<typeof section>) {
    Object.assign(section, changes)
    api.persist()
    render()
  }
  function render() {
    const [alpha, beta] = [section.alpha * DEG_TO_RAD, section.beta * DEG_TO_RAD]
    const { type, why, curves } = coneSection(alpha, beta, section.c, NAPPE_HEIGHT / Math.cos(alpha))
    const { series, muted, bad } = viewer.colors()
    viewer.setLayers(
      [
        { ...coneMesh(alpha), color: series[0], alpha: 0.28 },
        { ...planeMesh(alpha, beta, section.c), color: series[2], alpha: 0.35 },
      ],
      [[[0, -3.5, 0], [0, 3.5, 0], muted]],
      // A wide cone is several times the size of a narrow one.
      alpha !== framedAlpha,
      curves.map((curve) => ({
        pts: curve.length > 1 ? curve.map(([x, y, z]): Point3 => [x, z, y]) : APEX_MARK,
        color: bad,
        width: 3.5,
      })),
    )
    framedAlpha = alpha
    tgFill(answer, headline(type))
    tgFill(
      details,
      h('p.verdict', { 'data-ok': 'true' }, why),
      tgNote(
        `α = ${section.alpha}° (semiángulo del cono) · β = ${section.beta}° (inclinación del plano) · ángulo crítico 90° − α = ${90 - section.alpha}°.`,
      ),
    )
  }

  function refreshColors() {
    viewer.refreshColors()
    render()
  }

  return { el, render, compute: render, refreshColors, handleKey: viewer.handleKey, destroy: viewer.destroy }
}

/** A scribble about the apex that looks like a dot from every side. */
const APEX_MARK = Array.from(
  { length: 40 },
  (_, i): Point3 => [0.06 * Math.cos(i), 0.06 * Math.sin(2.3 * i), 0.06 * Math.sin(i)],
)
