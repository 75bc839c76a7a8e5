/*
 * Joins the flat view of the vectors to its tools: a tool plane supplies viewport, gestures and
 * toolbar, the grips turn presses and drags into changes of the model, and paintPlane draws the
 * current scene. Drawing mode lives here as a local flag, while the magnet and the components are
 * switches in the shared state. Whatever changes one of them has to end in redraw(), which also
 * brings the buttons up to date.
 */
import { ARROWS } from '../../../kit/keys.ts'
import { createToolPlane } from '../../../kit/plot/tool-plane.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { iconComponents, iconMagnet, iconPencil } from '../../../shell/ui/icons.ts'
import { iconAction } from '../panels/parts.ts'
import type { VectorsPanelContext } from '../workspace.ts'
import { span } from './camera.ts'
import { createGrips, type Grip } from './grips.ts'
import { paintPlane } from './paint-plane.ts'

export function createVectorPlane2D(context: VectorsPanelContext) {
  const { model, ctx, scene } = context
  const { state } = model
  let isDrawing = false
  // Set at the first explanation, since a drag on a defined vector asks for one at every move.
  let hasExplained = false

  const grips = createGrips({
    model,
    scene,
    explain({ name, def }) {
      if (hasExplained) return
      hasExplained = true
      ctx.toast(
        `${name} está definido por «${def}»: arrastra los vectores de los que depende (o «Fijar» en la lista).`,
      )
    },
  })
  const plane = createToolPlane<Grip>({
    label: 'Plano de vectores',
    style: state.style,
    onStyle: model.persist,
    bounds: () => [...range(0), ...range(1)],
    draw: (canvas, vp, colors, style) => paintPlane(canvas, vp, colors, style, scene()),
    hit: (px, py): Grip | null => grips.hit(vp, px, py, isDrawing),
    onDrag: (grip, x, y) => grips.drag(grip, x, y, vp.sx),
    onDragEnd: grips.drop,
    // A click on empty canvas clears the selection, except with the pencil, where such a press
    // belongs to drawing.
    onClick: () => !isDrawing && state.sel.length && model.select([]),
  })
  // hit and onDrag above read this vp, so they can run only after createToolPlane has returned.
  const { vp } = plane

  function range(axis: 0 | 1): [number, number] {
    const [lo, hi] = span(scene().pts, axis)
    // Spans under 4 units are widened to take in -2 to 2, so a lone or empty scene is not
    // magnified without limit: [0, 3] becomes [-2, 3].
    return hi - lo < 4 ? [Math.min(lo, -2), Math.max(hi, 2)] : [lo, hi]
  }

  function setDraw(on: boolean) {
    isDrawing = on
    plane.el.classList.toggle('vx-drawing', on)
    redraw()
    if (on) {
      ctx.toast(
        'Dibujar: arrastra desde el origen o desde cualquier punto (vuelve a pulsar el lápiz para salir).',
      )
    }
  }

  const toggles = (
    [
      [
        iconPencil,
        'Dibujar un vector: arrastra desde el origen o desde un punto',
        () => isDrawing,
        () => setDraw(!isDrawing),
      ],
      [iconMagnet, 'Imán a enteros', () => state.snap, () => context.toggle(state, 'snap')],
      [
        iconComponents,
        'Mostrar las componentes (proyecciones en los ejes)',
        () => state.comps,
        () => context.toggle(state, 'comps'),
      ],
    ] as const
  ).map(([icon, title, isOn, flip]) => ({ isOn, button: iconAction(icon, title, flip, 'tg-tool') }))
  plane.el.querySelector('.tg-toolbar')!.prepend(...toggles.map(({ button }) => button))
  plane.el.classList.add('vx-plane2d')

  function redraw() {
    // Pressed states are read back through isOn rather than set on click, so changes made
    // elsewhere show too.
    for (const { button, isOn } of toggles) button.ariaPressed = String(isOn())
    plane.redraw()
  }

  return {
    el: plane.el,
    redraw,
    fit: () => plane.fit(),
    destroy: plane.destroy,
    setDraw,
    isDrawing: () => isDrawing,
    // An empty scene counts as wholly shown.
    showsAll: () =>
      scene().pts.every(([x, y]) => x >= vp.xmin && x <= vp.xmax && y >= vp.ymin && y <= vp.ymax),
    key({ action, ascii }: KeyEvent): boolean {
      const arrow = action && ARROWS[action]
      if (arrow) {
        const { right, down } = arrow
        // Arrow keys move the selected vector if nudge accepts it, and otherwise pan by 40 pixels.
        // The sign of down is turned because screen y grows downwards and the plane's y upwards.
        if (!(right ? grips.nudge(0, right) : grips.nudge(1, -down))) vp.pan(-40 * right, -40 * down)
      } else if (ascii === '+' || ascii === '-')
        vp.zoomAt(vp.width / 2, vp.height / 2, ascii === '+' ? 1.25 : 0.8)
      else return false
      // Reached only by keys that were used; any other has already returned false, leaving the key
      // to the caller.
      redraw()
      return true
    },
  }
}
