import type { Point3 } from '../../../domain/geometry/space.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import { type TgTab, tgExamples, tgNote } from '../../../kit/frames/tool-frame.ts'
import { createMiniViewer3D } from '../../../kit/viewer3d/viewer3d.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { CONE_PRESETS, coneMesh, coneSection, NAPPE_HEIGHT, planeMesh } from '../models/cone.ts'
import { formatFixed } from '../toolkit/writing.ts'
import { type ConicsApi, crumb } from './parts.ts'

/** The conics as sections of a double cone. */
export function createConeTab(api: ConicsApi): TgTab {
  const section = api.state.cone
  let framedAlpha = 0
  const viewer = createMiniViewer3D({ label: 'Cono doble cortado por un plano' })
  viewer.el.classList.add('tg-tall')

  const sheet = createSheet(api, section, () => {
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
    return {
      title: type,
      details: () => [
        h('p.verdict', { 'data-ok': 'true' }, why),
        tgNote(
          `α = ${section.alpha}° (semiángulo del cono) · β = ${section.beta}° (inclinación del plano) · ángulo crítico 90° − α = ${90 - section.alpha}°.`,
        ),
      ],
    }
  })
  const degrees = (value: number) => `${writeNumber(value).text}°`
  const presets = CONE_PRESETS.map(([label, plane]) => ({
    label,
    run: () => sheet.change(plane(section.alpha)),
  }))
  return {
    ...sheet.tab({
      form: [
        crumb('secciones del cono (Apolonio)'),
        tgExamples(presets, 'Secciones'),
        h(
          'div',
          {},
          sheet.slider('alpha', 'α cono', [10, 75, 1], degrees),
          sheet.slider('beta', 'β plano', [0, 89, 1], degrees),
          sheet.slider('c', 'c altura', [-2, 2, 0.05], (c) => formatFixed(c, 2)),
        ),
      ],
      views: [viewer],
      more: [
        tgNote(
          'Si β < 90° − α el plano corta una sola hoja en una curva cerrada; si β = 90° − α es paralelo a una generatriz; si β > 90° − α corta las dos hojas.',
        ),
        tgNote('Arrastra el dibujo para girarlo; rueda o pellizco para acercar. La curva roja es la cónica.'),
      ],
    }),
    refreshColors() {
      viewer.refreshColors()
      sheet.compute()
    },
  }
}

/** A scribble about the apex that looks like a dot from every side. */
const APEX_MARK = Array.from(
  { length: 40 },
  (_, i): Point3 => [0.06 * Math.cos(i), 0.06 * Math.sin(2.3 * i), 0.06 * Math.sin(i)],
)
