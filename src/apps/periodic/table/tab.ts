/*
 * Builds the tab with the grid of elements: a cursor moved by keys and clicks, a field that finds
 * an element, selects for colour and cell text, and zoom buttons. The view object holds the shared
 * state, and the closures read it back whenever they redraw. Typing runs highlight, a changed
 * select runs dress, and clicks, arrows and successful searches meet in moveCursor, which updates
 * the grid and the info line and then persists. Cells get their size once the tab is on screen, so
 * onShow applies the zoom before it places the cursor.
 */
import { electronConfiguration } from '../../../domain/chemistry/elements/configuration.ts'
import { type ElementRecord, elementByZ } from '../../../domain/chemistry/elements/elements.ts'
import { ELEMENT_FAMILIES } from '../../../domain/chemistry/elements/families.ts'
import {
  formatElementProperty,
  type PropertyDescriptor,
} from '../../../domain/chemistry/elements/properties.ts'
import { findElement, searchElements } from '../../../domain/chemistry/elements/search.ts'
import type { Option } from '../../../kit/frames/options.ts'
import { ARROWS } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconExpand, iconZoomIn, iconZoomOut } from '../../../shell/ui/icons.ts'
import { createScrollRow } from '../../../shell/ui/scroll-row.ts'
import {
  bindControls,
  choicesEntry,
  iconAction,
  periodicField,
  setControl,
  suggestionChips,
} from '../controls.ts'
import type { PeriodicTab, PeriodicTabContext } from '../frame.ts'
import { createGrid, neighbour } from './grid.ts'
import { CELL_TEXT_OPTIONS, COLOUR_OPTIONS, colouringBy } from './looks.ts'
import { createZoom } from './zoom.ts'

const ZOOM_STEP = 1.2

/** The table, with a cursor for the keys and a field that finds an element in it. */
export function createTableTab({
  state: { tabla: view },
  persist,
  abreFicha,
}: PeriodicTabContext): PeriodicTab {
  // The element the field names at present, or undefined when the text is blank or unknown.
  // Highlight sets it, and onKey uses it to choose which card Enter opens.
  let found: ElementRecord | undefined
  let property: PropertyDescriptor | undefined

  // The cursor follows a successful find and otherwise stays put, so text that stops matching
  // halfway does not lose the place.
  const search = bindControls(view, () => {
    highlight()
    if (found) moveCursor(found.z)
  }).text('marca', 'Resaltar o buscar un elemento', 'Fe, hierro o 26', 'search')
  const { select } = bindControls(view, dress)
  const colour = select('color', 'Colorear por', COLOUR_OPTIONS)
  const cellText = select('escribe', 'Qué se escribe en cada casilla', CELL_TEXT_OPTIONS)
  const suggestions = h('.pt-suggestions', { 'aria-live': 'polite' })
  const grid = createGrid((z) => {
    moveCursor(z)
    abreFicha(z)
  })
  const box = h('.pt-box', {}, grid.el)
  const zoom = createZoom(box, grid.el, view, persist)
  const legend = h('.pt-legend')
  const info = h('.pt-info', { 'aria-live': 'polite' })
  // Resizing the cells shifts the cursor's cell, so it is revealed again after the zoom. The
  // buttons use reciprocal factors: a side of 40 goes to 48 and back to 40, unless the limits of
  // the zoom cut in.
  const zoomBy = (factor: number) => () => {
    zoom.by(factor)
    grid.reveal(view.cursor)
  }

  // Property has to be set before describeCursor runs, because the info line adds the value of the
  // property that colours the grid.
  function dress() {
    const colouring = colouringBy(view.color)
    property = colouring.property
    grid.dress(colouring, view.escribe)
    legend.replaceChildren(...colouring.legend)
    describeCursor()
  }

  // Found is cleared first, so a failed search leaves no old element behind. An unknown text makes
  // findElement throw, and the catch offers up to ten near matches, or the error's message when
  // there are none. Blank text skips the search and so raises no alert.
  function highlight() {
    found = undefined
    suggestions.replaceChildren()
    try {
      if (view.marca.trim()) found = findElement(view.marca)
    } catch (error) {
      const near = searchElements(view.marca, 10).map(
        ({ simbolo, nombre }): Option => [simbolo, `${simbolo} · ${nombre}`],
      )
      suggestions.append(
        near.length
          ? suggestionChips(search, near, 'Sugerencias')
          : h('p.note', { role: 'alert' }, (error as Error).message),
      )
    }
    grid.highlight(found?.z)
  }

  function describeCursor() {
    // The cursor must hold the atomic number of an existing element, since the lookup is not
    // checked.
    info.replaceChildren(cursorLine(elementByZ(view.cursor)!, property))
    info.scrollLeft = 0
  }

  function moveCursor(z: number) {
    view.cursor = z
    grid.showCursor(z)
    describeCursor()
    // On a low screen the controls give way to the table, unless one is being written in.
    if (document.activeElement !== search) box.scrollIntoView({ block: 'nearest' })
    grid.reveal(z)
    persist()
  }

  // Returns whether the key was used. Esc with no text in the field, and sideways arrows while
  // writing, give false.
  function onKey(key: KeyEvent): boolean {
    const { action } = key
    const isWriting = document.activeElement === search
    const move = action && ARROWS[action]
    if (move && (move.down || !isWriting)) {
      // Focus moves first because moveCursor does not scroll the box into view while the field is
      // active.
      grid.el.focus({ preventScroll: true })
      moveCursor(neighbour(view.cursor, move.down, move.right))
    } else if (action === 'enter') {
      // The cursor stands where the first letters of «gas noble» were found.
      const isUnknown = isWriting && !found && view.marca.trim()
      // While writing, Enter opens the element found, or the cursor's when the field is blank. An
      // unknown text opens nothing, but the key still counts as used.
      if (!isUnknown) abreFicha(isWriting && found ? found.z : view.cursor)
    } else if (action === 'esc' && view.marca) setControl(search, '')
    else return false
    return true
  }

  const el = h(
    '.pt-table',
    {},
    h(
      '.pt-bar',
      {},
      periodicField('resaltar', search),
      periodicField('colorear por', colour),
      periodicField('en cada casilla', cellText),
    ),
    h(
      '.pt-zoom',
      { role: 'group', 'aria-label': 'Zoom' },
      iconAction(iconZoomOut, 'Alejar (Ctrl + rueda)', zoomBy(1 / ZOOM_STEP)),
      iconAction(iconExpand, 'Ajustar la tabla al ancho', zoom.fit),
      iconAction(iconZoomIn, 'Acercar (Ctrl + rueda)', zoomBy(ZOOM_STEP)),
    ),
    suggestions,
    box,
    legend,
    createScrollRow(info, { prev: 'Ver el principio', next: 'Ver más datos' }).el,
  )
  dress()
  highlight()

  return {
    el,
    onKey,
    onShow() {
      zoom.apply()
      // Whoever comes back from another window goes on writing.
      if (document.activeElement !== search) grid.el.focus({ preventScroll: true })
      moveCursor(view.cursor)
    },
    destroy: zoom.destroy,
    entries: () => [
      { label: 'Abrir la ficha del elemento', run: () => abreFicha(view.cursor) },
      choicesEntry('Colorear por', colour),
      choicesEntry('En cada casilla', cellText),
      { label: 'Acercar', run: zoomBy(ZOOM_STEP) },
      { label: 'Alejar', run: zoomBy(1 / ZOOM_STEP) },
      { label: 'Ajustar al ancho', run: zoom.fit },
      { label: 'Borrar el resaltado', run: () => setControl(search, '') },
    ],
  }
}

function cursorLine(element: ElementRecord, property?: PropertyDescriptor): HTMLElement {
  const { z, simbolo, nombre, familia } = element
  return h(
    'p',
    {},
    h('b', {}, `${z} ${simbolo}`),
    ` ${nombre} · ${formatElementProperty(element, 'masa')} · ${ELEMENT_FAMILIES[familia].nombre} · `,
    h('code', {}, electronConfiguration(z).corta),
    property && property.k !== 'masa' && ` · ${formatElementProperty(element, property.k)}`,
    h('span.pt-hint', {}, '  ·  enter: ficha'),
  )
}
