import { createChipScroller } from '../home/chip-scroller.ts'

/**
 * Puts a row of tabs or chips into a sideways scroller, in the place where the row stood. With `grow`, the scroller
 * takes the free width of its line.
 */
export function createScrollRow(
  row: HTMLElement,
  {
    prev = 'Opciones anteriores',
    next = 'Más opciones',
    grow = false,
  }: { prev?: string; next?: string; grow?: boolean } = {},
): ReturnType<typeof createChipScroller> {
  const { parentNode, nextSibling } = row
  row.classList.add('hscroll-row')
  const scroller = createChipScroller(row, { prev, next })
  scroller.el.classList.add('hscroll')
  scroller.el.classList.toggle('hscroll-grow', grow)
  parentNode?.insertBefore(scroller.el, nextSibling)
  return scroller
}
