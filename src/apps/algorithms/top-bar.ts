/*
 * Builds the bar with the program's name and the buttons for the assistant, the examples, undo,
 * redo and run. Clicks go straight to the commands passed in, and the bar keeps no program or
 * history of its own. Its owner places `el` and calls `update` whenever the title or the undo
 * state may have changed, since nothing here listens for that.
 */
import { textButton } from '../../kit/frames/controls.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import {
  HOME_ICONS,
  type IconNode,
  iconButton,
  iconElement,
  iconExamples,
  iconPlay,
  iconRedo,
  iconUndo,
  iconWand,
} from '../../shell/ui/icons.ts'
import type { EditHistory } from './editor/history.ts'
import { type AlgorithmProgram, programTitle } from './program/program.ts'

export type TopBarCommands = Record<
  'openMenu' | 'openAssistant' | 'openGallery' | 'undo' | 'redo' | 'run',
  () => void
>

export function createTopBar({ openMenu, openAssistant, openGallery, undo, redo, run }: TopBarCommands) {
  const button = (
    look: string,
    icon: IconNode,
    text: string,
    title: string,
    label: string,
    onclick: () => void,
  ) =>
    textButton([iconElement(icon, { size: 16 }), h('span', {}, text)], onclick, {
      class: look,
      title,
      'aria-label': label,
    })
  // It has no text until the first `update` writes the title.
  const name = h('button.alg-name', {
    type: 'button',
    title: 'Programas guardados (menu → Programas)',
    onclick: openMenu,
  })
  const back = Object.assign(iconButton(iconUndo, 'Deshacer (shift + esc)'), { onclick: undo })
  const forward = Object.assign(iconButton(iconRedo, 'Rehacer (shift + tab)'), { onclick: redo })
  // Cancelling mousedown stops a button from taking the focus, while its click still fires.
  const el = h(
    '.alg-top',
    // The focus stays where the keys are heard.
    { onmousedown: (event: Event) => event.preventDefault() },
    iconElement(HOME_ICONS.Workflow, { size: 16 }),
    name,
    button(
      'ghost',
      iconWand,
      'Asistente',
      'Asistente: dime qué quieres que haga tu programa (también en menu)',
      'Asistente',
      openAssistant,
    ),
    button(
      'ghost',
      iconExamples,
      'Ejemplos',
      'Galería de ejemplos para aprender (también en menu)',
      'Galería de ejemplos',
      openGallery,
    ),
    back,
    forward,
    button('primary', iconPlay, 'Ejecutar', 'Ejecutar (shift + enter)', 'Ejecutar (shift + enter)', run),
  )
  return {
    el,
    // Needs only the two flags of the history, so any object that carries them will do.
    update(program: AlgorithmProgram, { canUndo, canRedo }: Pick<EditHistory, 'canUndo' | 'canRedo'>) {
      name.textContent = programTitle(program)
      back.disabled = !canUndo
      forward.disabled = !canRedo
    },
  }
}
