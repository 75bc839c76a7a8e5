import type { CasDefinition } from '../../../engines/engine.ts'
import { goOnFromAnswer } from '../../../shell/keys/going-on.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconElement, iconEnter, iconGrid } from '../../../shell/ui/icons.ts'
import { offerPart, selectedIn, selectOldValue, writtenIn } from '../../../shell/writing/field.ts'
import { makeRoomForCommand } from '../../../shell/writing/room.ts'
import { casTextToLatex } from './answer-latex.ts'
import { createFormulaLine } from './formula-line.ts'
import { createTextLine } from './text-line.ts'
import type { LineContent } from './writing.ts'

export interface InputLineOptions {
  textMode: boolean
  draft: string
  onSubmit(): void
  /** Enter and the arrows up and down, which a line of plain text does not use itself. */
  onKey(key: KeyEvent): void
  onModeChange(textMode: boolean): void
  onWriting(): void
  /** The user's own variables and functions. */
  definitions(): CasDefinition[]
  hasAnswer(): boolean
  onMatrix(): void
}

export type InputLine = ReturnType<typeof CasInputLine>

/** The line that is being written, as a formula or as plain text. */
export function CasInputLine({ textMode, draft, definitions, ...on }: InputLineOptions) {
  const formula = createFormulaLine(noteWriting, definitions)
  const plain = createTextLine(noteWriting, on.onKey)
  for (const { el } of [formula, plain]) {
    goOnFromAnswer(el, on.hasAnswer)
    el.addEventListener('focusin', () => selectOldValue(el))
    // Whoever points into it goes on with what stands there.
    el.addEventListener('pointerdown', keepWriting)
  }
  const modeButton = h('button.btn.ghost.nb-mode', { type: 'button', onclick: switchMode })
  const matrixButton = iconButton(iconGrid, 'Construir una matriz de cualquier tamaño')
  matrixButton.addEventListener('click', on.onMatrix)
  const runButton = h(
    'button.btn.primary.nb-run',
    { type: 'button', title: 'Calcular (Enter)', 'aria-label': 'Calcular (Enter)', onclick: on.onSubmit },
    iconElement(iconEnter, { size: 20 }),
  )
  const slot = h('.nb-slot')
  const problem = h('p.error.nb-problem', { role: 'alert', hidden: true })
  const el = h('.nb-input', {}, modeButton, matrixButton, slot, runButton)
  let writing = formula
  show(textMode)
  writing.el.value = draft

  function show(asText: boolean) {
    writing = asText ? plain : formula
    modeButton.title = modeButton.ariaLabel = asText
      ? 'Cambiar a editor matemático 2D'
      : 'Cambiar a texto lineal'
    modeButton.textContent = asText ? '√x' : 'abc'
    slot.replaceChildren(writing.el)
  }

  function keepWriting() {
    writing.el.dataset.draft = ''
  }

  function noteWriting() {
    keepWriting()
    showProblem('')
    on.onWriting()
  }

  function showProblem(text: string) {
    problem.hidden = !text
    problem.textContent = text
  }

  /** Replaces the line, in this way of writing. */
  function write(content: LineContent, asText: boolean) {
    if (asText !== (writing === plain)) {
      show(asText)
      on.onModeChange(asText)
    }
    writing.set(content)
    keepWriting()
    writing.el.focus()
  }

  function key(key: KeyEvent) {
    if (!key.action) writing.el.focus()
    else if (/^(?:left|right)$/.test(key.action)) keepWriting()
    return writing.key(key)
  }

  function switchMode() {
    const { text } = writing.read()
    const names = definitions().map(({ name }) => name)
    write({ latex: casTextToLatex(text, names), text }, writing === formula)
  }

  return {
    el,
    /** Stands above the line. */
    problem,
    showProblem,
    get textMode() {
      return writing === plain
    },
    /** What is being written in the line, as it stands there. */
    draft: () => (writing.el.dataset.draft === undefined ? '' : writing.el.value),
    /** What stands there has had its answer: what is typed next takes its place, and an operator goes on from it. */
    offer() {
      delete writing.el.dataset.draft
      selectOldValue(writing.el)
    },
    read: () => writing.read(),
    /** What somebody has selected; else all of it. */
    readSelected: () => writing.read(selectedIn(writing.el)),
    focus: () => writing.el.focus(),
    clear: () => writing.set({}),
    insert(content: LineContent) {
      writing.insert(content)
      writing.el.focus()
    },
    /** Puts a command around what somebody has written; false in an empty line. */
    takeIn(command: { latex: string; text: string }): boolean {
      if (!writtenIn(writing.el)) return false
      makeRoomForCommand(writing.el, command.text)
      writing.insert(command)
      writing.el.focus()
      return true
    },
    /**
     * Replaces the line. What has no formula is shown as text. Of an `example`, what is typed next takes the place of what stands in its
     * brackets, or behind its sign.
     */
    set(content: LineContent, { isExample = false } = {}) {
      write(content, writing === plain || !content.latex)
      if (isExample) offerPart(writing.el, ...writing.places())
    },
    key,
    moveCaret: (direction: 'up' | 'down') => writing.moveCaret(direction),
    /** Goes on with what is typed on a real keyboard while the focus is elsewhere. */
    type: (character: string) => key({ id: character, ascii: character, shift: false, alpha: false }),
  }
}
