/*
 * Builds the command line of the vectors panel: an input with recall of earlier lines, a syntax
 * help that opens and closes, and an area for the answer. Enter or the button sends the text to
 * the model, and the outcome is shown, announced and followed by an offer to save it or to move to
 * 3D. The model's state holds the unfinished line, so the input, that state and a local copy are
 * kept in step. The answer in sight can be recomputed through a function that the command returns,
 * which is what follow uses after a change.
 */
import { settleParts } from '../../../engines/tree/one-writer.ts'
import { textInput } from '../../../kit/frames/controls.ts'
import { createRecall } from '../../../kit/recall.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { icon3d, iconClose, iconEnter, iconHelp } from '../../../shell/ui/icons.ts'
import { DRAFT } from '../../../shell/writing/field.ts'
import { messageOf } from '../algebra/error.ts'
import type { VectorCommandResult } from '../language/command.ts'
import { nameLabel } from '../language/names.ts'
import { nextFreeName } from '../objects/edits.ts'
import type { VectorsPanelContext } from '../workspace.ts'
import { createSaveAs, iconAction, syntaxTable, textAction } from './parts.ts'
import { createResultView } from './result-view.ts'

export function createVectorCommandLine(context: VectorsPanelContext) {
  const { ctx, model } = context
  const history: string[] = []
  // The text last agreed between the input and the state. When the state differs from it, the line
  // was changed from elsewhere and the input must take it over.
  let shown = model.state.line
  // Belongs to the answer in sight: its heading, and the function that computes it afresh, absent
  // when there is nothing to refresh.
  let [title, again]: [string, ReturnType<typeof model.command>['again']?] = ['']

  const { state } = model
  const input = textInput('Línea de comandos de vectores', state.line, {
    class: 'vx-cmd',
    placeholder: 'w = 2u − v · u·v · u×v · |u|',
    ...DRAFT,
    onchange: keep,
    onkeydown(event: KeyboardEvent) {
      // While an input method is composing, Enter accepts a candidate and must not run the line.
      if (event.isComposing) return
      if (event.key === 'Enter') exec()
      else if (event.key === 'ArrowUp' || event.key === 'ArrowDown')
        recall.step(event.key === 'ArrowUp' ? 1 : -1)
      else return
      // Reached only for the three keys handled above; it keeps the arrows from also moving the
      // caret.
      event.preventDefault()
    },
  })
  const recall = createRecall(input, () => history)
  const help = h(
    '.vx-help',
    { hidden: true },
    syntaxTable('code', VECTOR_SYNTAX_HELP),
    hint(
      'Los nombres llevan letras y pueden acabar en cifras (F1 se ve F₁). Con números enteros, fracciones o raíces el resultado es EXACTO, con su decimal.',
    ),
  )
  const helpToggle = iconAction(iconHelp, 'Sintaxis de la línea de comandos', () => {
    // toggleAttribute returns true when the help has just been hidden, so the pressed state is its
    // opposite.
    helpToggle.ariaPressed = String(!help.toggleAttribute('hidden'))
  })
  helpToggle.ariaPressed = 'false'
  const result = createResultView(ctx)
  const offer = h('.vx-saverow')
  const close = iconAction(
    iconClose,
    'Cerrar el resultado',
    () => out.toggleAttribute('hidden', true),
    'vx-close',
  )
  const out = h('.vx-out', { 'aria-live': 'polite', hidden: true }, close, result.el, offer)
  const row = h('.vx-cmdrow', {}, input, iconAction(iconEnter, 'Ejecutar (enter)', exec), helpToggle)

  // Stores the line if it has changed. Leaving early avoids persisting the same text again.
  function keep() {
    if (input.value === state.line) return
    shown = state.line = input.value
    model.persist()
  }

  function exec() {
    const text = input.value.trim()
    // An empty line leaves the earlier answer where it is.
    if (!text) return input.focus()
    // Opened before the command runs, so that an error message is visible too.
    out.hidden = false
    offer.replaceChildren()
    // The last answer may not hold for what this line changes.
    again = undefined
    // If the command throws, the input and the history are still untouched, and the user can
    // correct the line.
    try {
      const { action, res, ...outcome } = model.command(text)
      again = outcome.again
      // Running the same line twice in a row leaves one entry in the history.
      if (history.at(-1) !== text) history.push(text)
      recall.end()
      input.value = ''
      // Setting the value from code fires no change event, so the emptied line has to be stored by
      // hand.
      keep()
      const made = action === 'create' ? 'Creado' : 'Actualizado'
      // A name in the result means that the line made or changed an object; without one it was a
      // plain calculation, which can then be offered for saving.
      title = res.name ? `${made} ${nameLabel(res.name)}` : 'Resultado'
      const worked = show(res)
      if (res.name) offerSpace(res.name, res)
      else offerSaving(res)
      ctx.announce(worked.text)
      for (const note of settleParts(text).notes) ctx.toast(note)
    } catch (error) {
      result.fail(messageOf(error))
    }
    row.scrollIntoView({ block: 'nearest' })
  }

  function show(res: VectorCommandResult) {
    const worked = res.explain()
    // The title goes last to replace the one in the explanation, and a refresh shows the same
    // heading again.
    result.show({ ...worked, title })
    return worked
  }

  /** The answer in sight follows the objects, and goes when it no longer holds. */
  function follow() {
    // Runs even when no answer is visible, because the line can change on its own.
    if (shown !== state.line) shown = input.value = state.line
    if (out.hidden || !again) return
    // Nothing comes back when the answer has lost its basis, and then the area is hidden.
    const res = again()
    if (res) show(res)
    else out.hidden = true
  }

  function offerSpace(name: string, { value }: VectorCommandResult) {
    context.fitIfNeeded()
    // The offer makes sense only for a vector with three components while the view is in the
    // plane.
    if (model.state.dim === 3 || value.t !== 'v' || value.c.length < 3) return
    const button = textAction(icon3d, 'Pasar a 3D', undefined, () => {
      context.setDim(3)
      button.disabled = true
    })
    offer.append(
      hint(`${nameLabel(name)} tiene tres componentes: en el plano solo se ve su proyección.`),
      button,
    )
  }

  function offerSaving({ value, exprSrc: expression }: VectorCommandResult) {
    // The new object takes the expression and not just its value; the button is disabled in the
    // last callback so that one answer is not saved twice.
    const { button, name } = createSaveAs(
      context,
      { field: 'Nombre del nuevo objeto' },
      () => ({ expression }),
      () => {
        button.disabled = true
        context.fitIfNeeded()
      },
    )
    // Suggests a free name suited to the kind of value, which the user can overwrite.
    name.value = nextFreeName(model.state.items, value.t === 'v' ? 'vec' : 'num')
    offer.append(button, name, hint(`= ${expression}`))
  }

  return { el: h('.vx-cmdzone', {}, row, help, out), input, exec, follow }
}

const hint = (text: string) => h('p.note.vx-hint', {}, text)

/**
 * Pairs of what can be typed and what it does, shown as the rows of the help table. They are plain
 * text, so a change in the language has to be copied here by hand.
 */
const VECTOR_SYNTAX_HELP = [
  ['u = (3, 2)   v = <1, -2, 4>   w = [1, 0, 2]', 'crear o cambiar un vector (2 o 3 componentes)'],
  ['w = 2u - 3v', 'vector DEPENDIENTE: se actualiza al mover u o v'],
  ['k = 2', 'número con deslizador (úsalo: w = k u)'],
  ['u + v   u - v   3u   u/2', 'suma, resta y producto por un escalar'],
  ['u·v   u*v   dot(u, v)', 'producto ESCALAR (entre dos vectores, * es el escalar)'],
  ['u×v   cross(u, v)', 'producto VECTORIAL (ℝ³); en el plano: cross2(u, v)'],
  ['|u|   norm(u)   unit(u)', 'módulo y vector unitario'],
  [
    'angle(u, v)   proj(u, v)   comp(u, v)   perp(u, v)',
    'ángulo, proyección, componente escalar, parte perpendicular',
  ],
  ['triple(u, v, w)   area(u, v)', 'producto mixto (volumen) y área del paralelogramo'],
  ['vec((1, 2), (4, 6))   dist((1, 2), (4, 6))', 'vector AB y distancia entre dos puntos'],
  ['3i + 2j - k   sqrt(2)   pi   1/3', 'base canónica, raíces, π y fracciones (resultados exactos)'],
]
