/*
 * Shows what a program prints, asks for its input() data and keeps a list of answers given
 * beforehand. Output goes through the transcript, and a request puts a row at its foot and returns
 * a promise that is settled by Enter, Escape, the button or cancelInput. Keys of the device come
 * in through onKey, which sends them to the pending request first, then to the preset field, then
 * to the output. `prompt` is set only while a request is open, and `goToError` only while an error
 * is the last thing written.
 */
import { ListPlus } from 'lucide'
import { applyKeyToTextInput } from '../../kit/keys.ts'
import type { AppContext } from '../../shell/apps/contract.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { copyToClipboard } from '../../shell/ui/clipboard.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { iconButton, iconCopy, iconEraser } from '../../shell/ui/icons.ts'
import type { RunError } from './runner/client.ts'
import { type OutputKind, Transcript } from './transcript.ts'

const PRESETS = 'Entradas precargadas para input()'
const SCROLL_STEP = 60

/** A run's output, the field in which it is given data, and the data that can be given beforehand. */
export class ProgramConsole {
  readonly el: HTMLElement
  private readonly transcript = new Transcript()
  private readonly presets = h('textarea.field', {
    rows: 3,
    maxlength: 20_000,
    'aria-label': PRESETS,
    placeholder:
      'Una entrada por línea: se usan en orden en cada input() si el navegador no puede pedir el dato en vivo.',
  })
  private readonly presetsBox = h(
    'label.labelled.py-presets',
    {},
    h('span', {}, 'Entradas precargadas (input)'),
    this.presets,
  )
  private readonly presetsToggle = iconButton(ListPlus, PRESETS)
  /**
   * `answer` settles the promise of requestInput, with null for a cancelled request.
   */
  private prompt?: { field: HTMLInputElement; answer(text: string | null): void }
  /** To the line of the error with which the last run ended. */
  private goToError?: () => void

  constructor({ toast, onInputsChange }: { toast: AppContext['toast']; onInputsChange(text: string): void }) {
    this.presets.oninput = () => onInputsChange(this.presets.value)
    this.presetsToggle.onclick = () => {
      // The box's own `hidden` is the state: a hidden box is shown, and then gets the focus.
      this.togglePresets(Boolean(this.presetsBox.hidden))
      if (!this.presetsBox.hidden) this.presets.focus()
    }
    const copy = iconButton(iconCopy, 'Copiar salida')
    // The toast appears only if the copy succeeded.
    copy.onclick = async () =>
      (await copyToClipboard(this.transcript.text())) && toast('Salida copiada', 'ok')
    const clear = iconButton(iconEraser, 'Limpiar consola')
    clear.onclick = () => this.clear()
    const bar = h('.py-console-bar', {}, h('span', {}, 'Consola'), this.presetsToggle, copy, clear)
    this.el = h('.py-console', {}, bar, this.presetsBox, this.transcript.el)
  }

  write(kind: OutputKind, text: string): void {
    // Any later output drops the jump, so Enter can't lead to an error that is no longer the last
    // thing shown.
    this.goToError = undefined
    this.transcript.write(kind, text)
  }

  /** On a line of its own, whatever was printed last. */
  writeLine(kind: OutputKind, text: string): void {
    // After a print that ended without a newline, one is written first, so the text never joins
    // that line.
    this.write(kind, `${this.transcript.isInLine ? '\n' : ''}${text}\n`)
  }

  error({ title, message, traceback, line }: RunError, goToLine: (line: number) => void): void {
    // An error without a line gets no button, and Enter has nowhere to go either.
    const go = line ? () => goToLine(line) : undefined
    const button = go && h('button.btn', { type: 'button', onclick: go }, `Ir a la línea ${line}`)
    this.transcript.append(
      h(
        '.py-error',
        { role: 'alert' },
        h('.py-error-head', {}, h('b', {}, title || 'Error'), button),
        h('p', {}, message),
        traceback && h('details', {}, h('summary', {}, 'Rastreo'), h('pre', {}, traceback)),
      ),
    )
    // Set after the append, which bypasses `write` and so doesn't clear it.
    this.goToError = go
  }

  /** What the user types; null when they cancel. */
  requestInput(label: string): Promise<string | null> {
    // One request at a time: an older one is answered with null, so whoever awaits it isn't left
    // hanging.
    this.cancelInput()
    return new Promise((resolve) => {
      const answer = (text: string | null) => {
        if (row.contains(document.activeElement)) this.focus()
        this.prompt = undefined
        this.transcript.setFoot(null)
        // The answer is echoed into the output where the row was; a cancelled request leaves no
        // trace. An empty text is still an answer.
        if (text !== null) this.write('input', `${text}\n`)
        resolve(text)
      }
      const field = h('input.field', {
        'aria-label': label.trim() || 'Dato para input()',
        inputmode: 'text',
        autocomplete: 'off',
        autocapitalize: 'off',
        spellcheck: 'false',
        onkeydown(event: KeyboardEvent) {
          // While an input method is composing, Enter confirms its word and must not send the
          // datum.
          if (event.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return
          event.preventDefault()
          answer(event.key === 'Enter' ? field.value : null)
        },
      })
      const accept = h('button.btn.primary', { type: 'button', onclick: () => answer(field.value) }, 'OK')
      const row = h('.py-prompt', {}, '›', field, accept)
      this.prompt = { field, answer }
      this.transcript.setFoot(row)
      field.focus()
    })
  }

  cancelInput(): void {
    // Resolves the pending promise with null, and does nothing when no request is open.
    this.prompt?.answer(null)
  }

  awaitingInput(): boolean {
    return Boolean(this.prompt)
  }

  clear(): void {
    // An open request is not answered here, so the program goes on waiting.
    this.goToError = undefined
    this.transcript.clear()
  }

  focus(): void {
    ;(this.prompt?.field ?? this.transcript.el).focus({ preventScroll: true })
  }

  /** While a datum is asked for, every key is taken. */
  onKey(key: KeyEvent): boolean {
    const { action } = key
    if (this.prompt) {
      const { field, answer } = this.prompt
      // Mirrors the field's own keydown for keys that come from the device: Enter sends, Escape
      // cancels and the rest edit the field.
      if (action === 'enter' || action === 'esc') answer(action === 'enter' ? field.value : null)
      else applyKeyToTextInput(field, key)
    } else if (document.activeElement === this.presets) {
      // The preset field has several lines, so Enter has to write a newline there rather than act
      // as a key.
      return applyKeyToTextInput(this.presets, action === 'enter' ? { ...key, ascii: '\n' } : key)
    } else if (action === 'up' || action === 'down') {
      // Arrows scroll the output only when neither field takes the keys.
      this.transcript.el.scrollBy(0, action === 'up' ? -SCROLL_STEP : SCROLL_STEP)
    } else if (action === 'enter' && this.goToError) this.goToError()
    else return false
    return true
  }

  /** Those of the program that is open now. */
  setPresets(inputs: string): void {
    // Setting the value from code fires no input event, so onInputsChange isn't called with the
    // text that was just loaded.
    this.presets.value = inputs
    this.togglePresets(false)
  }

  /** On a phone their field takes the place of the output. */
  togglePresets(isShown: boolean): void {
    this.presetsBox.hidden = !isShown
    this.presetsToggle.setAttribute('aria-pressed', String(isShown))
  }

  /** An empty line is an input too, but for a last one. */
  presetInputs(): string[] {
    const lines = this.presets.value.split(/\r?\n/)
    // Only the last line is dropped, and only if empty: "3\n\n5\n" gives "3", "" and "5", and an
    // empty field gives no inputs at all.
    return lines.at(-1) ? lines : lines.slice(0, -1)
  }
}
