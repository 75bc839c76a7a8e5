/*
 * Mounts three small 3D views: a solid of revolution with a slider for its angle, a stack of
 * washers in a faint shell, and two pyramids. The first two are built from the same bell profile
 * and axis, so they agree in shape. Moving the slider makes a new mesh for the first view only.
 */
import {
  createMiniViewer3D,
  type GuideLine,
  type MeshLayer,
  revolveMesh,
  type SolidLine,
} from '../../src/kit/viewer3d/viewer3d.ts'
import type { AppModule } from '../../src/shell/apps/contract.ts'
import { ElementBuilder as h } from '../../src/shell/ui/dom.ts'

/** A bell whose profile has thirty points, about the x axis. */
const xs = Array.from({ length: 31 }, (_, i) => (i * 4) / 30)
/**
 * Runs out along the upper curve and back along the lower one, 62 points in one loop. The first
 * point is not repeated at the end.
 */
const bell: [number, number][] = [
  ...xs.map((x): [number, number] => [x, 2 + Math.sin(1.5 * x)]),
  ...xs.toReversed().map((x): [number, number] => [x, 0.5 + x / 8]),
]
const xAxis = { h: true, k: 0 }

/**
 * Each face lists indices into v; the first is the base, the others meet in point 4.
 */
const pyramid: MeshLayer = {
  v: [
    [0, 0, 0],
    [6, 0, 0],
    [6, 0, 2],
    [0, 0, 2],
    [1, 3, 1],
  ],
  f: [
    [0, 1, 2, 3],
    [0, 1, 4],
    [1, 2, 4],
    [2, 3, 4],
    [3, 0, 4],
  ],
}

/** A solid of revolution that is swept with a slider, and solids with flat faces. */
export default {
  mount(host) {
    const { el, setLayers, colors, handleKey } = createMiniViewer3D({ label: 'Sólido de revolución' })
    const degrees = h('input', { type: 'range', min: 5, max: 360, value: 270, 'aria-label': 'Grados' })
    const guides: GuideLine[] = [
      [
        [-1, 0, 0],
        [5, 0, 0],
      ],
    ]
    // The first point is added again to close the outline.
    const lines: SolidLine[] = [{ pts: [...bell, bell[0]!].map(([x, y]) => [x, y, 0]) }]
    // Takes degrees and sweeps in radians: 270 becomes about 4.71.
    function sweep(refit: boolean) {
      setLayers([revolveMesh(bell, xAxis, (Number(degrees.value) * Math.PI) / 180)], guides, refit, lines)
    }
    degrees.addEventListener('input', () => sweep(false))
    sweep(true)

    const slices = createMiniViewer3D({ label: 'Arandelas' })
    // Each washer is 0.4 wide and takes its outer radius from the curve at its middle: 1.5x + 0.3
    // is 1.5(x + 0.2).
    slices.setLayers([
      { ...revolveMesh(bell, xAxis, 4), alpha: 0.55, edges: false },
      ...[0.5, 1.5, 2.5].map((x) => ({
        ...revolveMesh(
          [
            [x, 0.5 + x / 8],
            [x + 0.4, 0.5 + x / 8],
            [x + 0.4, 2 + Math.sin(1.5 * x + 0.3)],
            [x, 2 + Math.sin(1.5 * x + 0.3)],
          ],
          xAxis,
          2 * Math.PI,
        ),
        color: colors().series[1],
        alpha: 0.95,
        edges: false,
      })),
    ])
    const solids = createMiniViewer3D({ label: 'Pirámide' })
    // The copy lies 4 lower in z, from -4 to -2, clear of the first.
    solids.setLayers([pyramid, { ...pyramid, v: pyramid.v.map(([x, y, z]) => [x, y, z - 4]), wire: true }])

    host.append(h('.tg-pane', {}, h('div', {}, el, degrees, h('br'), slices.el, h('br'), solids.el)))
    // Handlers are tried in order until one accepts the key.
    return { onKey: (key) => [handleKey, slices.handleKey, solids.handleKey].some((handle) => handle(key)) }
  },
} satisfies AppModule
