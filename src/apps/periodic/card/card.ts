/*
 * Builds the modal card of one element and lets buttons, keys and a menu step it through the
 * table. One variable holds the element on view; show() is the one place that changes it, and it
 * refills the title and body while the frame and its buttons stay. Opening makes the covered parts
 * inert and closing frees them, so both have to go through the returned open and close. The
 * explanations are built in either case, and a class on the dialog marks when they are switched
 * off.
 */
import { Orbit } from 'lucide'
import {
  electronConfiguration,
  electronsPerShell,
  valenceElectrons,
} from '../../../domain/chemistry/elements/configuration.ts'
import { ELEMENTS, type ElementRecord, elementByZ } from '../../../domain/chemistry/elements/elements.ts'
import { ELEMENT_FAMILIES } from '../../../domain/chemistry/elements/families.ts'
import { formatSignificant } from '../../../domain/chemistry/numbers.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { tgButton, tgFill, tgRow } from '../../../kit/frames/tool-parts.ts'
import type { MenuItem } from '../../../kit/menu.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h, hideElement } from '../../../shell/ui/dom.ts'
import {
  type IconNode,
  iconClose,
  iconElement,
  iconHelp,
  iconNext,
  iconPrevious,
} from '../../../shell/ui/icons.ts'
import { iconAction, verticalStep } from '../controls.ts'
import { insertAtomicMass, orbitalBoxesView } from '../results.ts'
import type { PeriodicState } from '../state.ts'
import { type CardDatum, cardSections } from './sections.ts'

interface CardOptions {
  ctx: AppContext
  state: PeriodicState
  /**
   * Called whenever the explanations are set, which includes each opening of the card.
   */
  persist(): void
  /** What cannot be reached while the card is open. */
  covers: Element[]
  /**
   * Gets the element last shown, which may not be the one the card was opened with.
   */
  onClose(shown: ElementRecord): void
  /**
   * Runs after onClose, with the same element.
   */
  onSeeInTab(shown: ElementRecord): void
}

/** All that is known of one element, in a dialog that steps through the table. */
export function createElementCard({ ctx, state, persist, covers, onClose, onSeeInTab }: CardOptions) {
  // Holds a real element even before the first open(), so beside() and the menu need no check for
  // none.
  let shown = ELEMENTS[0]!
  const previous = iconAction(iconPrevious, 'Elemento anterior (flecha ←)', () => show(beside(-1)))
  const next = iconAction(iconNext, 'Elemento siguiente (flecha →)', () => show(beside(1)))
  const notes = iconAction(iconHelp, 'Mostrar u ocultar la explicación de cada dato', () =>
    setNotes(!state.notas),
  )
  // Live, so that a screen reader announces the new element: show() moves no focus that would do
  // it.
  const title = h('.pt-card-title', { 'aria-live': 'polite' })
  const body = h('.pt-card-body')
  const dialog = h(
    '.pt-card',
    { role: 'dialog', 'aria-modal': 'true', tabindex: -1 },
    h(
      'header',
      {},
      title,
      h('.pt-card-tools', {}, previous, next, notes, iconAction(iconClose, 'Cerrar (esc)', close)),
    ),
    body,
  )
  // A click inside the dialog bubbles up to here with another target, so only one on the backdrop
  // itself closes the card.
  const el = h(
    '.pt-backdrop',
    { hidden: true, onclick: ({ target }: Event) => target === el && close() },
    dialog,
  )

  // Wraps round at both ends, given a list in order of z from 1. With 118 elements, z = 1 and step
  // −1 give −1 % 118 = −1, which at() reads as the last; z = 118 and step 1 give 118 % 118 = 0,
  // the first.
  const beside = (step: number) => ELEMENTS.at((shown.z - 1 + step) % ELEMENTS.length)!

  function show(element: ElementRecord) {
    shown = element
    const { nombre, masa, familia } = element
    // Plata is the one name that takes the feminine article here: «Ficha de la plata», but «Ficha
    // del oro».
    dialog.ariaLabel = `Ficha ${nombre === 'plata' ? 'de la' : 'del'} ${nombre}`
    dialog.style.setProperty('--fill', `var(${ELEMENT_FAMILIES[familia].token})`)
    // beside() counts from `shown`, so these titles are right only once it has been assigned
    // above.
    previous.title = `Anterior: ${beside(-1).nombre} (flecha ←)`
    next.title = `Siguiente: ${beside(1).nombre} (flecha →)`
    title.replaceChildren(...titleOf(element))
    tgFill(
      body,
      shellsOf(element),
      orbitalsOf(element),
      cardSections(element).map(({ icono, titulo, datos }) =>
        section(icono, titulo, h('.pt-data', {}, datos.map(tileOf))),
      ),
      tgRow(
        tgButton(`Insertar ${masa} g/mol en la calculadora`, () => insertAtomicMass(ctx, shown), {
          primary: true,
        }),
        tgButton(`Ver ${nombre} en la pestaña «Elemento»`, seeInTab),
        h('span.note.pt-hint', {}, 'Flechas ← → para pasar de elemento  ·  ▲▼ desplazan  ·  esc para cerrar'),
      ),
    )
    // The body element is reused, so without this the next element would appear scrolled as far
    // down as the last.
    body.scrollTop = 0
  }

  // Keeps the stored choice, the pressed button and the class in step. open() passes the stored
  // value back in, which brings the dialog in line with the state.
  function setNotes(areShown: boolean) {
    state.notas = areShown
    notes.ariaPressed = String(areShown)
    dialog.classList.toggle('is-terse', !areShown)
    persist()
  }

  // Does nothing on a closed card, so onClose is not called for it. The covered parts lose inert
  // before onClose runs, as an inert part could not take the focus back.
  function close() {
    if (el.hidden) return
    hideElement(el)
    for (const part of covers) part.removeAttribute('inert')
    onClose(shown)
  }

  // Closes first, so the covered parts can be reached again before the tab is asked for. `shown`
  // outlives the closing.
  function seeInTab() {
    close()
    onSeeInTab(shown)
  }

  return {
    el,
    isOpen: () => !el.hidden,
    open(z: number) {
      // Comes before dialog.focus(), since a hidden element cannot take the focus.
      el.hidden = false
      setNotes(state.notas)
      show(elementByZ(z)!)
      dialog.focus({ preventScroll: true })
      // Comes last, when the focus has already moved from the covered parts into the dialog.
      for (const part of covers) part.setAttribute('inert', '')
    },
    close,
    // Left and right follow the same order as the two buttons. A vertical step scrolls 0.6 of the
    // visible height, so part of the text stays in view: a body 500 px high moves by 300.
    onKey(key: KeyEvent) {
      const { action } = key
      if (action === 'esc' || action === 'del') close()
      else if (action === 'left' || action === 'right') show(beside(action === 'left' ? -1 : 1))
      else if (verticalStep(key))
        body.scrollBy({ top: 0.6 * verticalStep(key) * body.clientHeight, behavior: 'smooth' })
    },
    // A function, so that the first label follows the present state of the explanations at each
    // call.
    menu: (): MenuItem[] => [
      {
        label: `${state.notas ? 'Ocultar' : 'Mostrar'} las explicaciones`,
        run: () => setNotes(!state.notas),
      },
      { label: 'Insertar la masa molar en la calculadora', run: () => insertAtomicMass(ctx, shown) },
      { label: 'Ver en la pestaña «Elemento»', run: seeInTab },
      { label: 'Elemento anterior', run: () => show(beside(-1)) },
      { label: 'Elemento siguiente', run: () => show(beside(1)) },
      { label: 'Cerrar la ficha', run: close },
    ],
  }
}

const section = (icon: IconNode, title: string, ...content: Children[]) =>
  h('section', {}, h('h3.pt-heading', {}, iconElement(icon, { size: 16 }), title), ...content)

/**
 * Brackets mark a mass that is the mass number of one isotope and not an average; it is written as
 * it stands, without formatSignificant.
 */
function titleOf({ z, simbolo, nombre, masa, masaEsIsotopo, familia, estado }: ElementRecord): HTMLElement[] {
  const mass = masaEsIsotopo ? `[${masa}]` : formatSignificant(masa)
  return [
    h('.pt-card-tile', {}, h('small', {}, z), h('b', {}, simbolo), h('small', {}, mass)),
    h(
      'div',
      {},
      h('h2', {}, nombre),
      h('p.note', {}, `${ELEMENT_FAMILIES[familia].nombre} · ${estado}`),
      h('code', {}, electronConfiguration(z).corta),
    ),
  ]
}

/**
 * The caption is put together from the valence count, the block and the family. One electron
 * outside the d and f blocks gives «está el único electrón de valencia, que es el que reacciona»;
 * noble gases get no such ending, and the d and f blocks get one about the levels below.
 */
function shellsOf({ z, bloque, familia }: ElementRecord): HTMLElement {
  const valence = valenceElectrons(z)
  const holds = valence === 1 ? 'está el único electrón' : `están los ${valence} electrones`
  const role = 'df'.includes(bloque)
    ? `, y en el bloque ${bloque} también cuentan los de debajo`
    : familia === 'noble'
      ? ''
      : valence === 1
        ? ', que es el que reacciona'
        : ', que son los que reaccionan'
  // A count of 0 is falsy and picks the sentence on palladium, so this text holds only while no
  // other element has 0 valence electrons.
  const caption = valence
    ? `en el último ${holds} de valencia${role}`
    : 'su última capa ocupada es la 4: el paladio deja vacía la 5'
  return h(
    'section',
    {},
    h(
      '.pt-shells',
      {},
      electronsPerShell(z).map((count, at) =>
        h('div', {}, h('b', {}, count), h('small', {}, `nivel ${at + 1}`)),
      ),
    ),
    h('p.note', {}, `electrones por nivel · ${caption}`),
  )
}

/**
 * Without a core in brackets, nucleo is falsy and the sentence starts directly with «Cada».
 */
function orbitalsOf({ z }: ElementRecord): HTMLElement {
  const { nucleo } = electronConfiguration(z)
  const lead = nucleo ? `Fuera del corchete (${nucleo.simbolo}): cada` : 'Cada'
  return section(
    Orbit,
    'Diagrama de orbitales (casillas)',
    orbitalBoxesView(z),
    h(
      'p.note.pt-why',
      {},
      `${lead} casilla es un orbital con sitio para dos electrones de espín opuesto (↑↓). Regla de Hund: primero uno en cada casilla del subnivel, todos ↑, y luego se aparean.`,
    ),
  )
}

/**
 * `dedu` and `clase` are both optional: the first adds the badge, the second goes out as the
 * data-mark attribute.
 */
const tileOf = ({ rot, txt, nota, dedu, clase }: CardDatum) =>
  h(
    '.pt-tile',
    { 'data-mark': clase },
    h(
      'span',
      {},
      rot,
      dedu &&
        h(
          'span.badge',
          { title: 'Este dato no está guardado: se calcula a partir de los otros.' },
          'deducido',
        ),
    ),
    h('b', {}, txt),
    h('p.note.pt-why', {}, nota),
  )
