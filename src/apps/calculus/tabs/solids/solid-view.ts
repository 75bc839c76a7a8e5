import type { Point3 } from '../../../../domain/geometry/space.ts'
import { writeNumber } from '../../../../engines/text/write-number.ts'
import { tgButton, tgNote, tgRow, tgSlider } from '../../../../kit/frames/tool-frame.ts'
import { createMiniViewer3D } from '../../../../kit/viewer3d/viewer3d.ts'
import type { AppContext } from '../../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import type { FormResult } from '../../tools/form-tool.ts'
import { axisSegment, regionOutline, type Solid, sweptMesh } from './solid.ts'

/** The solid in space, opened by an angle that the user sets or watches grow. */
export function solidOfRevolutionView({ bus }: AppContext, solid: Solid): NonNullable<FormResult['figure']> {
  const viewer = createMiniViewer3D({
    label: solid.surface ? 'Superficie de revolución' : 'Sólido de revolución',
  })
  const outline = regionOutline(solid)
  const inSpace = ([x, y]: [number, number]): Point3 => [x, y, 0]
  const [from, to] = axisSegment(outline, solid.axis)
  const face = { v: outline.map(inSpace), f: [outline.map((_, i) => i)] }
  let degrees = 300
  let frame = 0
  const stop = () => cancelAnimationFrame(frame)

  function build(refit = false) {
    const { series } = viewer.colors()
    const { v, f } = sweptMesh(outline, solid.axis, (degrees * Math.PI) / 180)
    // It turns away from the viewer, and its first end is left to the region: so that face is seen.
    const mesh = { v: v.map(([x, y, z]): Point3 => [x, y, -z]), f: degrees < 360 ? f.toSpliced(-2, 1) : f }
    const layers = [
      { ...mesh, color: series[0], alpha: solid.surface ? 0.55 : 0.82, edges: false },
      { ...face, color: series[1], alpha: 0.95, edges: true },
    ]
    viewer.setLayers(layers, [[inSpace(from), inSpace(to)]], refit)
  }

  function turnTo(next: number) {
    stop()
    degrees = next
    slider.set(next)
    build()
  }

  function grow(start: number) {
    turnTo(Math.min(360, Math.round(10 + (performance.now() - start) / 6)))
    if (degrees < 360) frame = requestAnimationFrame(() => grow(start))
  }

  const slider = tgSlider('giro θ', degrees, 10, 360, 5, turnTo, (value) => `${writeNumber(value).text}°`)
  slider.querySelector('input')!.ariaLabel = 'Apertura del giro en grados'
  const el = h(
    '.calc-drawing',
    {},
    viewer.el,
    tgRow(
      slider,
      tgButton('Formar el sólido', () => grow(performance.now()), {
        title: 'Anima la apertura de 0° a 360°',
      }),
    ),
    tgNote(
      'Arrastra para girar el sólido; rueda o pellizco para acercar. La cara roja es la región que gira.',
    ),
  )
  build(true)
  const stopListening = bus.on('theme:change', () => {
    viewer.refreshColors()
    build()
  })
  return {
    el,
    onHide: stop,
    handleKey: viewer.handleKey,
    destroy() {
      stop()
      stopListening()
      viewer.destroy()
    },
  }
}
