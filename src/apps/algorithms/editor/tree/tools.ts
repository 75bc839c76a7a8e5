/*
 * Builds the single set of block buttons and keeps them in step with the selected block. The tree
 * puts the element on the selected row and calls `enableFor` with its stop. The buttons have no
 * listeners here: a click is recognised by `data-action`.
 */
import { ArrowDown, ArrowLeft, ArrowRight, ArrowUp } from 'lucide'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { type IconNode, iconAdd, iconButton, iconCopy, iconTrash } from '../../../../shell/ui/icons.ts'
import { childLists } from '../../program/blocks.ts'
import type { ActionName } from '../part-actions.ts'
import type { StopInfo } from '../stops.ts'

/** The buttons of a block. There is one set, which follows the selection from row to row. */
export function createBlockTools() {
  const buttons = TOOLS.map(([action, icon, title]) => {
    const button = iconButton(icon, title, { className: 'alg-button' })
    button.dataset.action = action
    button.tabIndex = -1
    return button
  })
  const el = h('span.alg-tools', {}, buttons)
  return {
    el,
    // A button that is disabled explains why in its title. Tools without a test stay enabled,
    // because undefined is not false. The stop must be that of a block.
    enableFor(stop: StopInfo) {
      for (const [at, [, , title, isPossible, reason]] of TOOLS.entries()) {
        const disabled = isPossible?.(stop) === false
        Object.assign(buttons[at]!, { disabled, title: disabled ? reason : title })
      }
    },
  }
}

/**
 * `next.index` is the place after the block, so the block is at `index - 1` and the one above it
 * at `index - 2`. For the second block of a list `index` is 2, and the one above is at 0.
 */
const TOOLS: [
  ActionName,
  IconNode,
  title: string,
  isPossible?: (stop: StopInfo) => boolean,
  reason?: string,
][] = [
  [
    'sacar',
    ArrowLeft,
    'Sacar del bloque (shift ◀)',
    ({ path }) => path.length > 0,
    'Ya está en el nivel de fuera del programa',
  ],
  [
    'subir',
    ArrowUp,
    'Subir (shift ▲)',
    ({ node, next }) => next.list[0] !== node,
    'Ya es el primero de su lista',
  ],
  [
    'bajar',
    ArrowDown,
    'Bajar (shift ▼)',
    ({ node, next }) => next.list.at(-1) !== node,
    'Ya es el último de su lista',
  ],
  [
    'meter',
    ArrowRight,
    'Meter en el bloque de arriba (shift ▶)',
    ({ next: { list, index } }) => index > 1 && childLists(list[index - 2]!).length > 0,
    'Para meterlo, justo encima tiene que haber un si, un ciclo, un según o una función',
  ],
  ['add', iconAdd, 'Añadir un bloque debajo'],
  ['duplicar', iconCopy, 'Duplicar'],
  ['quitar', iconTrash, 'Quitar el bloque (del)'],
]
