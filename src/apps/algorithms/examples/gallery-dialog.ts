/*
 * Lets the user browse the examples by area, level and search words, read one in a preview and
 * open it as a new program. Every change of a filter runs through `filter`, which searches again,
 * rebuilds the list and ends in `select`, the one place that sets the selection, the preview and
 * the state of the open button. Keys reach the same functions as the mouse does. The choice goes
 * back through `onPick`, so the dialog itself never touches the editor's programs.
 */
import { counted } from '../../../engines/text/wording.ts'
import { textButton } from '../../../kit/frames/controls.ts'
import { applyKeyToTextInput, PHYSICAL_ACTIONS } from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { renderCode } from '../dialogs/code-lines.ts'
import { type Dialog, DialogFrame } from '../dialogs/dialogs.ts'
import type { BlockEditor } from '../editor/editor.ts'
import { MAX_PROGRAMS } from '../program/library.ts'
import { GALLERY_AREAS, GALLERY_LEVELS, type GalleryExample } from './example.ts'
import { exampleSignature, exampleToProgram, searchGallery } from './gallery.ts'

/**
 * Picking an example closes the gallery first, then turns the example into a program, stores it as
 * a new entry and loads that entry, so the program that was being edited is not overwritten by the
 * example's code.
 */
export function openGallery(editor: BlockEditor): void {
  editor.openDialog((host, close) =>
    GalleryDialog(host, editor.status, close, (example) => {
      close()
      const { prog, prueba } = exampleToProgram(example)
      const entry = editor.programs.create(prog, prueba)
      // Without an entry there is nothing to load: the editor keeps its current program and the
      // user learns that the limit has been reached. The gallery is already closed by then.
      if (!entry)
        return editor.status(`Ya hay ${MAX_PROGRAMS} programas: borra alguno para abrir el ejemplo.`, 'warn')
      editor.load(entry)
      editor.status(`Ejemplo «${example.titulo}» abierto como programa nuevo.`)
    }),
  )
}

/**
 * Keeps its state in closure variables. `found` and `entries` run in parallel, so one index serves
 * both, and `selected` is a member of `found`, or undefined when nothing matches.
 */
function GalleryDialog(
  host: HTMLElement,
  status: BlockEditor['status'],
  onClose: () => void,
  onPick: (example: GalleryExample) => void,
): Dialog {
  // An index into `GALLERY_AREAS`, where -1 stands for all areas; `level` uses 0 in the same way,
  // since real levels start at 1.
  let area = -1
  let level: 0 | GalleryExample['nivel'] = 0
  let found: GalleryExample[] = []
  let selected: GalleryExample | undefined
  let entries: HTMLElement[] = []

  const areaChip = h('button.chip', { type: 'button', title: 'Área (◀ ▶)', onclick: () => stepArea(1) })
  const levelChip = h('button.chip', { type: 'button', title: 'Nivel (tab)', onclick: stepLevel })
  const search = h('input.field', {
    type: 'search',
    placeholder: 'buscar',
    'aria-label': 'Buscar un ejemplo',
    autocapitalize: 'off',
    oninput() {
      // A search looks everywhere; whoever then chooses an area or a level narrows what was found.
      area = -1
      level = 0
      filter()
    },
  })
  const list = h('ul.alg-examples', { role: 'listbox', 'aria-label': 'Ejemplos' })
  const preview = h('.alg-preview')
  const open = textButton('Abrir (OK)', () => selected && onPick(selected), { primary: true })
  const el = DialogFrame(
    host,
    'Galería de ejemplos',
    [h('.alg-filters', {}, areaChip, levelChip, search), list, preview],
    onClose,
  )
  el.classList.add('alg-wide', 'alg-gallery')
  el.querySelector('h2')!.after(open)

  function stepArea(by: number) {
    const choices = GALLERY_AREAS.length + 1
    // Shifts the range from -1…9 to 0…10 so that "all areas" takes part in the cycle, then shifts
    // back. Adding `choices` keeps the remainder from going negative: with ten areas, a step of -1
    // from -1 gives (-1 + 1 - 1 + 11) % 11 - 1 = 9, the last area, and a step of 1 from 9 returns
    // to -1.
    area = ((area + 1 + by + choices) % choices) - 1
    filter()
  }

  function stepLevel() {
    // Cycles 0, 1, 2, 3 and back to 0; the modulus is the number of levels plus one for "all".
    level = ((level + 1) % 4) as typeof level
    filter()
  }

  function filter() {
    found = searchGallery(area, level, search.value)
    // Index -1 reads undefined from the array, which is what brings up the text for all areas.
    areaChip.textContent = GALLERY_AREAS[area] ?? 'Todas las áreas'
    levelChip.textContent = level
      ? `${GALLERY_LEVELS[level].marca} ${GALLERY_LEVELS[level].nombre}`
      : 'Todo nivel'
    areaChip.ariaPressed = String(area >= 0)
    levelChip.ariaPressed = String(level > 0)
    entries = found.map((example, k) =>
      h(
        'li.alg-entry',
        { role: 'option', onclick: () => select(k), ondblclick: () => onPick(example) },
        h('small', { title: GALLERY_LEVELS[example.nivel].nombre }, GALLERY_LEVELS[example.nivel].marca),
        h('span.alg-entry-text', {}, example.titulo, h('small', {}, example.d)),
      ),
    )
    // An area heading goes in wherever the area differs from that of the previous result. This
    // relies on the results arriving grouped by area, as `galleryExamples` is sorted and filtering
    // keeps its order; otherwise headings would repeat. Headings stay out of `entries`, so they
    // don't shift the indices that `select` uses.
    list.replaceChildren(
      ...found.flatMap(({ area }, k) =>
        area === found[k - 1]?.area
          ? entries[k]!
          : [h('li.alg-area', { role: 'presentation' }, area), entries[k]!],
      ),
    )
    // Keeps the same example selected if it survived the new filter. Otherwise `indexOf` gives -1
    // and the first result is taken; with no results, index 0 leaves `selected` undefined.
    select(Math.max(0, found.indexOf(selected!)))
    status(
      `${counted(found.length, 'ejemplo')} · ▲▼ elige · ◀▶ área · tab nivel · shift ▲▼ lee · OK abre · esc cierra`,
      'hint',
    )
  }

  function select(index: number) {
    selected = found[index]
    for (const [k, entry] of entries.entries()) entry.ariaSelected = String(k === index)
    // For the first entry the list goes right to the top, so the area heading above it shows too.
    // This branch also covers an empty list, where there is no entry to scroll to.
    if (index) entries[index]!.scrollIntoView({ block: 'nearest' })
    else list.scrollTop = 0
    open.disabled = !selected
    preview.replaceChildren(
      ...(selected ? previewOf(selected) : [h('p', {}, 'Ningún ejemplo encaja con esa búsqueda.')]),
    )
    preview.scrollTop = 0
  }

  function onKey(key: KeyEvent) {
    const { action, shift } = key
    const by = action === 'up' || action === 'left' ? -1 : 1
    if (action === 'up' || action === 'down') {
      // With shift the preview moves by 60 % of its visible height, so some lines stay in sight as
      // a reading aid. Without it the selection wraps round: up from index 0 of 5 gives (0 - 1 +
      // 5) % 5 = 4. The check on `selected` avoids a remainder by zero when nothing was found.
      if (shift) preview.scrollTop += by * 0.6 * preview.clientHeight
      else if (selected) select((found.indexOf(selected) + by + found.length) % found.length)
    } else if (action === 'left' || action === 'right') stepArea(by)
    else if (action === 'tab') stepLevel()
    else if (action === 'enter') open.click()
    else if (action === 'esc' || action === 'menu') onClose()
    else applyKeyToTextInput(search, key)
  }

  // While the search field has the focus, just these three keys are diverted to the dialog. Left
  // and right stay with the field to move its caret, although elsewhere `onKey` uses them to
  // change the area.
  search.addEventListener('keydown', (event) => {
    if (!/^(?:Enter|ArrowUp|ArrowDown)$/.test(event.key)) return
    event.preventDefault()
    onKey({ id: event.key, action: PHYSICAL_ACTIONS[event.key], shift: event.shiftKey, alpha: false })
  })
  // Fills the list, the chips and the preview for the first time; it must come after the elements
  // above exist, since `filter` writes to them.
  filter()
  return { el, onKey }
}

function previewOf(example: GalleryExample): HTMLElement[] {
  const { titulo, area, nivel, d, aprende, prueba, espera, codigo } = example
  // Joins the raw test texts for the line above the code, as in "Con a = 3; b = 8 da [8, 3]". An
  // example without parameters to fill reads "Da" and its result.
  const tests = Object.entries(prueba).map(([name, text]) => `${name} = ${text}`)
  return [
    h('h3', {}, titulo),
    h('small', {}, `${area} · ${GALLERY_LEVELS[nivel].marca} ${GALLERY_LEVELS[nivel].nombre}`),
    h('p', {}, d),
    h('p.alg-lesson', {}, aprende),
    h(
      'p',
      {},
      h('code', {}, exampleSignature(example)),
      h('small', {}, `${tests.length ? `Con ${tests.join('; ')} da` : 'Da'} ${espera}`),
    ),
    renderCode(codigo.split('\n'), 'Código del ejemplo'),
  ]
}
