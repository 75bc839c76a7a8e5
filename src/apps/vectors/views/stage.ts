import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { VectorsPanelContext } from '../workspace.ts'
import { createVectorPlane2D } from './plane.ts'
import { createVectorView3D } from './space.ts'

export type Stage = ReturnType<typeof createStage>

/** The plane or the view of space, each made when first shown and kept with its zoom, and the switch between them. */
export function createStage(context: VectorsPanelContext) {
  const { state } = context.model
  let plane: ReturnType<typeof createVectorPlane2D> | undefined
  let space: ReturnType<typeof createVectorView3D> | undefined
  const switches = ([2, 3] as const).map((dim) =>
    h(
      'button.vx-seg',
      {
        type: 'button',
        title: dim === 2 ? 'Plano (2D)' : 'Espacio (3D)',
        onclick: () => context.setDim(dim),
      },
      `${dim}D`,
    ),
  )
  const el = h(
    '.vx-stage',
    {},
    h('.vx-dims.segmented', { role: 'group', 'aria-label': 'Dimensión' }, switches),
  )

  function view() {
    if (state.dim === 2) plane ??= createVectorPlane2D(context)
    else space ??= createVectorView3D(context)
    return (state.dim === 2 ? plane : space)!
  }

  return {
    el,
    view,
    redraw() {
      const shown = view()
      if (!shown.el.parentNode) el.prepend(shown.el)
      for (const [at, each] of [plane, space].entries()) {
        each?.el.toggleAttribute('hidden', each !== shown)
        switches[at]!.ariaPressed = String(each === shown)
      }
      shown.redraw()
    },
    fitIfNeeded() {
      if (state.dim === 2 && plane && !plane.showsAll()) plane.fit()
    },
    /** Whether the arrows and the signs of the keypad work the drawing. */
    hasFocus: () => el.classList.contains('vx-focus'),
    setFocus: (on: boolean) => void el.classList.toggle('vx-focus', on),
    /** Puts the pencil down; false when it was not in use. */
    stopDrawing() {
      if (state.dim === 3 || !plane?.isDrawing()) return false
      plane.setDraw(false)
      return true
    },
    destroy() {
      plane?.destroy()
      space?.destroy()
    },
  }
}
