import { textButton, textInput } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type IconNode, iconButton, iconElement, iconSave } from '../../../shell/ui/icons.ts'
import { messageOf } from '../algebra/error.ts'
import { nameLabel } from '../language/names.ts'
import type { VectorsPanelContext } from '../workspace.ts'

export function iconAction(icon: IconNode, title: string, run: () => unknown, className = 'vx-ib') {
  const button = iconButton(icon, title, { className: `btn icon ghost ${className}` })
  button.addEventListener('click', () => run())
  return button
}

export const textAction = (icon: IconNode, label: string, title: string | undefined, run: () => unknown) =>
  textButton([iconElement(icon, { size: 15 }), label], run, { class: 'vx-btn', title })

export const syntaxTable = (tag: 'kbd' | 'code', rows: readonly (readonly string[])[]) =>
  h(
    'table.vx-syntax',
    {},
    rows.map(([sample, meaning]) => h('tr', {}, h('td', {}, h(tag, {}, sample)), h('td', {}, meaning))),
  )

/** Writes into the text node that is there: a new one would have the styles around it worked out again. */
export function setText(element: HTMLElement, text: string) {
  if (element.textContent === text) return
  const target = (text && element.firstChild) || element
  target.textContent = text
}

/**
 * A field as wide as its text, which tells of an edit when it is left. `defaultValue` holds what is stored. The worked answers
 * write out what it says.
 */
export function editField(className: string, label: string, commit: (text: string) => void) {
  const input = unsaid(textInput(label, '', { class: className }))
  const resize = () =>
    input.style.setProperty('--length', String(Math.min(14, Math.max(2, input.value.length + 1))))
  input.addEventListener('input', resize)
  input.addEventListener(
    'change',
    () => input.value.trim() !== input.defaultValue && commit(input.value.trim()),
  )
  input.addEventListener('keydown', ({ key, isComposing }) => key === 'Enter' && !isComposing && input.blur())
  return Object.assign(input, {
    /** What is being typed stays, unless the stored text has changed under it. */
    set(text: string) {
      if (text === input.defaultValue && (text === input.value || input === document.activeElement)) return
      input.value = input.defaultValue = text
      resize()
    },
  })
}

/** Leaves an edit field without its edit. */
export function abandon(input: HTMLInputElement) {
  input.value = input.defaultValue
  input.dispatchEvent(new Event('input'))
  input.blur()
}

/** A part of a view that keeps its elements, and so their focus and their drag, for as long as its shape is the same. */
export function slot(el: HTMLElement) {
  let current: { shape: string; update(): void } | undefined
  return (shape: unknown[], build: () => [children: (Node | string)[], update: () => void]) => {
    if (current?.shape !== shape.join()) {
      const [children, update] = build()
      // Before the old fields go: leaving them can bring us here again.
      current = { shape: shape.join(), update }
      if (el.contains(document.activeElement)) (document.activeElement as HTMLElement).blur()
      el.replaceChildren(...children)
    }
    current.update()
  }
}

/** The button and the name field with which a result becomes an object. `save` may refuse. */
export function createSaveAs(
  { ctx, model }: VectorsPanelContext,
  labels: { button?: string; field: string },
  source: () => { expression: string; tail?: string[] },
  onSaved = () => {},
) {
  const name = textInput(labels.field, '', { class: 'vx-name-in', inputmode: 'text' })
  const button = textAction(iconSave, 'Guardar como', labels.button, () => {
    const { expression, tail } = source()
    try {
      ctx.toast(`Guardado ${nameLabel(model.saveAs(name.value, expression, tail))} = ${expression}`, 'ok')
      onSaved()
    } catch (error) {
      ctx.toast(messageOf(error), 'error')
    }
  })
  return { button, name }
}
