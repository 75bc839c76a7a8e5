/*
 * Shows a recipe's questions and, as they are answered, rebuilds the program, prints it and tries
 * it out. The latest build is kept in one variable, which the buttons read when they are pressed.
 * Keys arrive by two ways, from the shell and from a real keyboard, and both end in the same
 * handler. The caller puts the element in the page and then calls `open`, which makes the first
 * build and places the focus.
 */
import { choiceList, labelled, textButton, textInput } from '../../../kit/frames/controls.ts'
import {
  applyKeyToTextInput,
  cycleSelect,
  insertAtCaret,
  isTextField,
  PHYSICAL_ACTIONS,
} from '../../../kit/keys.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { focusWithRing, ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconElement, iconPrevious } from '../../../shell/ui/icons.ts'
import { enterField } from '../../../shell/writing/field.ts'
import { renderCode } from '../dialogs/code-lines.ts'
import { uniqueName } from '../program/library.ts'
import { programTitle } from '../program/program.ts'
import { printPseudocode } from '../text/pseudocode.ts'
import { type BuiltRecipe, buildRecipe, tryRecipe } from './building.ts'
import type { Recipe, RecipeField } from './recipes.ts'

/**
 * The form only reports which button was pressed; changing the open program is left to `onApply`.
 */
export type ApplyMode = 'replace' | 'append'

export interface FormSetting {
  /** The open program is blank: there is nothing to add to or to lose. */
  isCreating: boolean
  /**
   * They serve just for the note under the preview. The program handed to `onApply` still has the
   * name as it was typed, so the caller does the renaming.
   */
  takenNames: string[]
  onApply(mode: ApplyMode, built: BuiltRecipe): void
  onBack(): void
}

/**
 * Milliseconds without changes before the trial run. Further typing cancels the one that waits, so
 * a quick burst runs just its last version.
 */
const TRIAL_DELAY = 120

/** A recipe's questions beside the program that the answers give, and what a trial run of it says. */
export function createRecipeForm(recipe: Recipe, { isCreating, takenNames, onApply, onBack }: FormSetting) {
  // In the order of `recipe.fields`: the labels and `refresh` pair a control with its field by
  // index.
  const controls = recipe.fields.map(controlFor)
  const preview = h('div')
  const error = h('p.alg-problem', { role: 'alert' })
  const trial = h('p.alg-trial', { 'aria-live': 'polite' })
  const note = h('small')
  const back = textButton([iconElement(iconPrevious, { size: 15 }), 'otra cosa'], onBack, {
    class: 'ghost',
    title: 'Volver a la lista',
  })
  // `built` is read at the press, not when the button is made, so the answers applied are the
  // latest. The check for `prog` keeps a failed build from reaching `onApply`.
  const button = (look: string, label: string, mode: ApplyMode) =>
    textButton(label, () => 'prog' in built && onApply(mode, built), { class: look })
  const primary = button('primary', isCreating ? 'Crear el programa' : 'Reemplazar este programa', 'replace')
  const buttons = isCreating ? [primary] : [button('', 'Añadir las tarjetas al final', 'append'), primary]
  const el = h(
    '.alg-recipe',
    { oninput: refresh, onchange: refresh, onkeydown: takePress },
    h('header', {}, back, iconElement(recipe.icon, { size: 16 }), h('h3', {}, recipe.title)),
    h('p', {}, recipe.question),
    h(
      '.alg-answers',
      {},
      recipe.fields.map(({ label, help }, k) => labelled(label, [controls[k], help && h('small', {}, help)])),
    ),
    h('.alg-preview', {}, h('small', {}, 'Así quedará:'), preview, error, trial, note),
    h('footer', {}, buttons),
  )
  // Unset until the first `refresh`, which `open` calls before it moves the focus.
  let built: ReturnType<typeof buildRecipe>
  let timer: number | undefined

  function refresh() {
    const made = buildRecipe(
      recipe,
      Object.fromEntries(recipe.fields.map(({ k }, n) => [k, controls[n]!.value])),
    )
    built = made
    // This comes before the early return for an error; otherwise a trial of the previous answers
    // could still write its result under the new error.
    clearTimeout(timer)
    for (const part of [preview, error, trial, note]) part.replaceChildren()
    for (const one of buttons) one.disabled = 'error' in made
    if ('error' in made) return error.append(made.error)
    const { prog } = made
    preview.append(
      renderCode(printPseudocode(prog.cuerpo, '  ', [`${programTitle(prog)} :=`]), 'Así quedará'),
    )
    if (takenNames.includes(prog.nombre)) {
      note.append(
        `Al ${isCreating ? 'crearlo' : 'reemplazar'} se llamará «${uniqueName(prog.nombre, takenNames)}»: ya hay otro programa «${prog.nombre}».`,
      )
    }
    timer = window.setTimeout(() => {
      // The form may have left the page during the delay, and then there is nobody to run the
      // program for.
      if (!el.isConnected) return
      const { ok, text } = tryRecipe(made)
      trial.toggleAttribute('data-bad', !ok)
      trial.textContent = `Al probarlo: ${ok ? '' : '⚠ '}${text}`
    }, TRIAL_DELAY)
  }

  // Steps through the back button, the controls and the enabled buttons, and stops at both ends.
  // With the focus elsewhere `indexOf` gives -1, so a step either way lands on the first stop.
  function move(by: number) {
    const stops: HTMLElement[] = [back, ...controls, ...buttons.filter(({ disabled }) => !disabled)]
    const next =
      stops[
        Math.max(0, Math.min(stops.length - 1, stops.indexOf(document.activeElement as HTMLElement) + by))
      ]!
    if (isTextField(next)) enterField(next)
    else focusWithRing(next)
  }

  // The order of the branches matters. Shift with Enter applies the recipe even from a field of
  // several lines, and up and down change field before a text field can see them. Left and right
  // do reach a text field; on a list they change the option, and on a button they move the focus.
  function onKey(key: KeyEvent) {
    const { action, shift } = key
    const focused = document.activeElement
    const by = action === 'up' || action === 'left' || (shift && key.id === 'tab') ? -1 : 1
    if (shift && (action === 'enter' || key.id === 'enter')) primary.click()
    else if (action === 'esc') onBack()
    else if (action === 'up' || action === 'down' || action === 'tab' || key.id === 'tab') move(by)
    else if (action === 'enter') {
      if (focused instanceof HTMLTextAreaElement) insertAtCaret(focused, '\n')
      else if (focused instanceof HTMLButtonElement) focused.click()
      else move(1)
    } else if (isTextField(focused)) applyKeyToTextInput(focused, key)
    else if (action === 'left' || action === 'right') {
      if (focused instanceof HTMLSelectElement) cycleSelect(focused, by)
      else move(by)
    }
  }

  /** A real keyboard's keys inside a control, which the shell leaves alone. */
  function takePress(event: KeyboardEvent) {
    // Ctrl or Cmd with Enter counts as Shift with Enter. A field of several lines keeps its plain
    // Enter and its up and down arrows, and a list keeps its arrows for its options.
    const { key, target } = event
    const shift = event.shiftKey || (key === 'Enter' && (event.ctrlKey || event.metaKey))
    const isTaken =
      key === 'Tab' ||
      (key === 'Enter' && (shift || !(target instanceof HTMLTextAreaElement))) ||
      (/^Arrow(?:Up|Down)$/.test(key) && target instanceof HTMLInputElement)
    if (!isTaken || event.altKey || event.defaultPrevented) return
    event.preventDefault()
    event.stopPropagation()
    onKey({ id: key.toLowerCase(), action: PHYSICAL_ACTIONS[key], shift, alpha: false })
  }

  return {
    el,
    onKey,
    /** Its answers are as they were left. */
    open() {
      // The first build must come first, as it settles which buttons are enabled. Focusing the
      // back button then gives `move` a known start, so that one step lands on the first question.
      refresh()
      back.focus()
      move(1)
    },
    focusLast: () => focusWithRing(primary),
  }
}

function controlFor({
  example,
  options,
  empty,
}: RecipeField): HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement {
  const own = { 'data-osk': 'keep' }
  if (options)
    return choiceList(
      null,
      options.map((option) => [option, option] as const),
      undefined,
      own,
    )
  // An example of several lines gets a box one line taller than itself, up to 7: four lines give 5
  // rows. An example of one line gives `false`, which asks for no rows.
  const lines = example.split('\n').length
  return textInput(null, example, {
    ...own,
    rows: lines > 1 && Math.min(7, lines + 1),
    placeholder: empty,
  })
}
