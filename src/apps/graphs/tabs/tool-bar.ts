/*
 * Builds the graph editor's buttons: a tool bar for choosing the mode, undoing and emptying, and a
 * separate group that applies layouts. The buttons change no graph themselves; they report to the
 * callbacks they are given. The pressed mode is kept in the buttons, not in a variable.
 */
import { CircleDot, CirclePlus, Columns2, Network, Spline, Weight } from 'lucide'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  type IconNode,
  iconButton,
  iconEraser,
  iconPointer,
  iconTrash,
  iconUndo,
} from '../../../shell/ui/icons.ts'
import { circleLayout, forceLayout, type Layout, twoColumnLayout } from '../drawing/layouts.ts'
import { bipartition } from '../graph/properties.ts'
import type { EditorMode } from '../state.ts'

const MODES: [EditorMode, IconNode, title: string][] = [
  ['move', iconPointer, 'Mover y seleccionar (doble toque: vértice nuevo o editar peso)'],
  ['node', CirclePlus, 'Añadir vértices'],
  ['edge', Spline, 'Añadir aristas'],
  ['del', iconEraser, 'Borrar'],
  ['weight', Weight, 'Editar pesos'],
]

/**
 * The two-column layout needs each vertex's side, so the bipartition is worked out when the layout
 * is applied, on the graph as it is then.
 */
const LAYOUTS: [Layout, IconNode, title: string][] = [
  [circleLayout, CircleDot, 'Colocar en círculo'],
  [forceLayout, Network, 'Colocar por fuerzas'],
  [(graph) => twoColumnLayout(graph, bipartition(graph).side), Columns2, 'Colocar en dos columnas'],
]

/** The editor's modes, then undoing and emptying. */
export function toolBar(
  initial: EditorMode,
  on: { mode(mode: EditorMode): void; undo(): void; clear(): void },
): HTMLElement {
  const modes = MODES.map(([mode, icon, title]) => tool(icon, title, () => choose(mode), mode === initial))
  function choose(mode: EditorMode) {
    // The buttons were made from `MODES` in order, so the same index finds each one's mode.
    // Setting them all leaves exactly one pressed.
    for (const [at, each] of modes.entries()) each.ariaPressed = String(MODES[at]![0] === mode)
    on.mode(mode)
  }
  return h(
    '.gr-tools',
    { role: 'toolbar', 'aria-label': 'Edición del grafo' },
    h('.gr-group', { role: 'group', 'aria-label': 'Herramienta' }, modes),
    h('.gr-group', {}, tool(iconUndo, 'Deshacer', on.undo), tool(iconTrash, 'Vaciar el grafo', on.clear)),
  )
}

export const layoutButtons = (apply: (layout: Layout) => void): HTMLElement =>
  h(
    '.gr-group',
    {},
    LAYOUTS.map(([layout, icon, title]) => tool(icon, title, () => apply(layout))),
  )

/**
 * Without `pressed` the button is a plain action; the modes pass true or false because they are
 * toggles.
 */
function tool(icon: IconNode, title: string, run: () => void, pressed?: boolean): HTMLElement {
  const made = iconButton(icon, title, { pressed })
  made.addEventListener('click', run)
  return made
}
