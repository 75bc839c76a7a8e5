/*
 * Draws the Karnaugh map of a solution with a legend of its groups, and lets the keypad walk over
 * the cells. `show` builds the grid that `onKey` searches, so before the first `show`, or after
 * `clear`, keys are left to others. What a changed cell means is up to the caller, through
 * `onCell`.
 */
import { kitButton } from '../../../kit/frames/kit/kit-form.ts'
import { kitCard, kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { ARROWS } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { groupText, type Solution } from '../answers/simplify.ts'
import { drawKarnaughMap, groupColour, type KarnaughMap } from './karnaugh.ts'

/** The Karnaugh map of a solution with its groups, whose cells a tap or the keypad changes. */
export function createMapCard(onCell: (row: number) => void) {
  const [el, legend] = [h('div'), h('ul.lg-legend')]
  let map: (KarnaughMap & { vars: string }) | undefined

  function clear() {
    map = undefined
    el.replaceChildren()
  }

  /** The map stays the same element while its variables do. */
  function show(solution: Solution, kind: 'sop' | 'pos') {
    const { vars, ones, free } = solution
    // `map` has to be emptied along with the element: were it kept, a later solution with the
    // earlier variables would skip the rebuild and leave the note standing.
    if (vars.length < 2 || vars.length > 6) {
      clear()
      return el.append(
        kitNote('El mapa se dibuja con 2 a 6 variables; con más, usa los pasos de Quine-McCluskey.'),
      )
    }
    // A rebuild for each solution would take the focus away from the cell that was just changed.
    if (map?.vars !== vars.join()) {
      map = { ...drawKarnaughMap(vars, onCell), vars: vars.join() }
      const enter = kitButton(
        'Recorrer las celdas',
        () => map!.grid[0]![0]!.focus(),
        'ghost',
        'Las flechas eligen una celda, enter la cambia y esc sale',
      )
      el.replaceChildren(kitCard(`Mapa de Karnaugh · ${vars.length} variables`, map.el, legend, enter))
    }
    const groups = solution[kind].implicants
    map.show((row) => (ones.includes(row) ? '1' : free.includes(row) ? 'X' : '0'), groups, kind)
    const lines = groups.map((group, k) =>
      h('li', {}, h('i', { style: { background: groupColour(k) } }), groupText(group, solution, kind)),
    )
    legend.replaceChildren(...lines)
  }

  function onKey({ action, ascii }: KeyEvent): boolean {
    const grid = map?.grid ?? []
    const cell = document.activeElement as SVGElement
    const i = grid.findIndex((row) => row.includes(cell))
    if (i < 0) return false
    const move = ARROWS[action ?? '']
    // The remainder wraps forwards and `at` wraps backwards: in four rows, 3 + 1 gives 0, while 0
    // − 1 stays −1, which `at` reads as the last row.
    if (move)
      grid
        .at((i + move.down) % grid.length)!
        .at((grid[i]!.indexOf(cell) + move.right) % grid[i]!.length)!
        .focus()
    else if (action === 'enter' || ascii === ' ') cell.dispatchEvent(new Event('click'))
    else if (action === 'esc') el.querySelector('button')!.focus()
    else return false
    return true
  }

  return { el, show, clear, onKey }
}
