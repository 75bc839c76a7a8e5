import { focusWithRing, ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconElement } from '../../../shell/ui/icons.ts'
import { ConfirmDialog, type Dialog, DialogFrame } from '../dialogs/dialogs.ts'
import type { BlockEditor } from '../editor/editor.ts'
import { uniqueName } from '../program/library.ts'
import { isBlankProgram } from '../text/pseudocode.ts'
import { appendRecipe, type BuiltRecipe } from './building.ts'
import { type ApplyMode, createRecipeForm } from './form.ts'
import { RECIPES, type Recipe } from './recipes.ts'

export function openAssistant(editor: BlockEditor): void {
  editor.openDialog((host, close) => AssistantDialog(host, editor, close))
}

/** The recipe that was chosen last. */
let active = 0

function AssistantDialog(host: HTMLElement, editor: BlockEditor, close: () => void): Dialog {
  const isCreating = isBlankProgram(editor.entry.prog)
  const body = h('div')
  const el = DialogFrame(host, '¿Qué quieres que haga tu programa?', body, close)
  el.classList.add('alg-wide')
  const cards = RECIPES.map(({ icon, title, question, color }, k) =>
    h(
      'button',
      { type: 'button', style: { '--tone': `var(${color})` }, onclick: () => showForm(k) },
      h('b', {}, iconElement(icon, { size: 16 }), title),
      h('small', {}, question),
    ),
  )
  const forms = new Map<Recipe, ReturnType<typeof createRecipeForm>>()
  let form: ReturnType<typeof createRecipeForm> | undefined
  let confirmation: Dialog | undefined

  function say(text: string) {
    editor.status(text, 'hint')
    editor.ctx.announce(text)
  }

  function showList() {
    form = undefined
    body.replaceChildren(
      h(
        'p.alg-intro',
        {},
        'Elige lo que quieres hacer. Te pregunto lo mínimo (ya va un ejemplo escrito) y escribo las tarjetas.',
      ),
      h('.alg-recipes', { role: 'group', 'aria-label': 'Recetas' }, cards),
    )
    activate(active)
    say(`${RECIPES.length} recetas · ▲▼ elige · OK abre · esc cierra`)
  }

  function activate(index: number) {
    active = (index + RECIPES.length) % RECIPES.length
    for (const [k, card] of cards.entries()) card.ariaCurrent = String(k === active)
    focusWithRing(cards[active]!)
  }

  function showForm(index: number) {
    active = index
    const recipe = RECIPES[index]!
    form = forms.get(recipe) ?? createForm(recipe)
    forms.set(recipe, form)
    body.replaceChildren(form.el)
    form.open()
    say(
      `${recipe.title}: ▲▼ casilla · OK siguiente · shift + OK ${isCreating ? 'crea' : 'reemplaza'} · esc vuelve a la lista`,
    )
  }

  function createForm(recipe: Recipe) {
    return createRecipeForm(recipe, {
      isCreating,
      takenNames: editor.programs.names(editor.entry.id),
      onBack: showList,
      onApply(mode, built) {
        const apply = () => {
          close()
          applyRecipe(editor, recipe, mode, built)
        }
        if (isCreating || mode === 'append') apply()
        else askToReplace(apply)
      },
    })
  }

  function askToReplace(onAccept: () => void) {
    const name = editor.entry.prog.nombre || 'sin nombre'
    confirmation = ConfirmDialog(el, {
      title: 'Reemplazar el programa',
      message: `¿Reemplazar «${name}» por el programa del asistente? Se puede deshacer con shift + esc.`,
      accept: 'Reemplazar (OK)',
      decline: 'Volver (esc)',
      onAccept,
      onClose: dropConfirmation,
    })
    confirmation.el.role = 'alertdialog'
    say(`¿Reemplazar «${name}»? OK reemplaza · esc vuelve.`)
  }

  function dropConfirmation() {
    confirmation?.el.remove()
    confirmation = undefined
    form?.focusLast()
  }

  showList()
  return {
    el,
    onKey(key) {
      const { action, shift } = key
      if (confirmation) return action === 'left' ? dropConfirmation() : confirmation.onKey(key)
      if (action === 'menu' || (action === 'esc' && !form)) return close()
      if (form) return form.onKey(key)
      if (action === 'enter') return showForm(active)
      const row = cards.filter(({ offsetTop }) => offsetTop === cards[0]!.offsetTop).length
      const by =
        key.id === 'tab' || action === 'tab'
          ? shift
            ? -1
            : 1
          : { up: -row, down: row, left: -1, right: 1 }[action as string]
      if (!by) return
      activate(active + by)
      say(`${active + 1} de ${RECIPES.length}: ${RECIPES[active]!.title}. ${RECIPES[active]!.question}`)
    },
  }
}

function applyRecipe(editor: BlockEditor, { title }: Recipe, mode: ApplyMode, built: BuiltRecipe): void {
  const { entry, programs } = editor
  const mutate = () => {
    if (mode === 'append') return appendRecipe(entry, built)
    built.prog.nombre = uniqueName(built.prog.nombre, programs.names(entry.id))
    Object.assign(entry, built)
    editor.outcome = undefined
  }
  editor.change(mutate, { label: `Asistente: ${title}`, select: `b:${built.prog.cuerpo[0]!.id}` })
  editor.status(
    `Asistente: ${title}${mode === 'append' ? ' (tarjetas añadidas al final)' : ''}. shift + esc lo deshace.`,
    'ok',
  )
}
