import { splitTopLevel } from '../../../engines/text/brackets.ts'
import { casTextToPlain } from '../../../engines/text/command-bridge.ts'
import { inAngleUnit } from '../../../engines/text/hand-over.ts'
import { asOneValue } from '../../../engines/text/one-value.ts'
import { fold, textButton } from '../../../kit/frames/controls.ts'
import { nxBox } from '../../../kit/frames/numeric/numeric-frame.ts'
import { currentSettings } from '../../../shell/settings.ts'
import { copyToClipboard } from '../../../shell/ui/clipboard.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import type { ExplainedStep } from '../algebra/latex.ts'
import { freeLetter, storeMatrix } from '../library/library.ts'
import type { LineValue } from '../line/functions.ts'
import type { MatricesApi } from '../state.ts'
import { equalTo, formula, stepList } from './formulas.ts'

interface CardOptions {
  /** What the buttons hand on: a value, or the text of a formula. Without it the card has no buttons. */
  result?: LineValue | string
  note?: string | HTMLElement | false
  steps?: readonly ExplainedStep[]
  /** The steps start unfolded. */
  open?: boolean
}

export function resultCard(
  api: MatricesApi,
  title: string,
  latex: string | readonly string[],
  { result, note, steps, open = false }: CardOptions = {},
): HTMLElement {
  return h(
    'section.card.mx-card',
    { 'aria-label': title },
    h('h3', {}, title),
    formula(api.ctx, latex),
    typeof note === 'string' ? nxBox('help', note) : note,
    result !== undefined && resultActions(api, result, [latex].flat().join('\\quad ')),
    steps && fold('Pasos', open, stepList(api, steps)),
  )
}

/** The card of `name = value`. */
export function valueCard(
  api: MatricesApi,
  title: string,
  name: string,
  value: LineValue,
  options?: CardOptions,
) {
  return resultCard(api, title, `${name} ${equalTo(api, value)}`, { result: value, ...options })
}

/** Tells the tab around a result that there is one more matrix to choose. */
export const LIBRARY_GROWN = 'librarygrown'

export function resultActions(api: MatricesApi, result: LineValue | string, latex: string): HTMLElement {
  const { bus, toast } = api.ctx
  const text = resultText(result)
  // An answer by cases (si a = 1: 2) is nothing that another app can compute with.
  const isValue = !text.includes(':')
  const handedOn = () => inAngleUnit(text, 'rad', currentSettings().angle)
  const copy = async (copied: string, done: string) =>
    toast((await copyToClipboard(copied)) ? done : 'No se pudo copiar.')
  const save = (matrix: FieldMatrix) => {
    const letter = freeLetter(api.state.mats)
    storeMatrix(api.state.mats, letter, matrix)
    api.persist()
    row.dispatchEvent(new Event(LIBRARY_GROWN, { bubbles: true }))
    toast(`Guardada como ${letter}.`, 'ok')
  }
  const row: HTMLElement = h(
    '.mx-actions',
    {},
    isValue &&
      actionButton(api, '→ Calculadora', 'Insertar el resultado en la calculadora', () => {
        bus.emit('calc:insert', { text: asOneValue(plainText(handedOn())) })
        bus.emit('app:open', { id: 'calculator' })
      }),
    isValue &&
      actionButton(api, '→ CAS', 'Enviar el resultado al CAS', () => {
        bus.emit('cas:input', { expr: handedOn() })
        bus.emit('app:open', { id: 'cas' })
      }),
    actionButton(api, 'Copiar', 'Copiar el resultado como texto', () => copy(plainText(text), 'Copiado.')),
    actionButton(api, 'LaTeX', 'Copiar el resultado en LaTeX', () => copy(latex, 'LaTeX copiado.')),
    result instanceof FieldMatrix &&
      actionButton(api, 'Guardar…', 'Guardar el resultado en la biblioteca', () => save(result)),
  )
  return row
}

/** A button whose refusal, thrown as a sentence, is shown in a toast. */
export function actionButton({ ctx }: MatricesApi, label: string, title: string, act: () => unknown) {
  async function onclick() {
    try {
      await act()
    } catch (error) {
      ctx.toast((error as Error).message, 'error')
    }
  }
  return textButton(label, onclick, { title, 'aria-label': title })
}

export const resultText = (result: LineValue | string) =>
  result instanceof FieldMatrix ? result.toText() : String(result)

/** An answer of the algebra engine as the calculator reads it: Matrix([[log(2)]]) is [[ln(2)]]. */
function plainText(text: string): string {
  const plain = (value: string) => casTextToPlain(value) ?? value
  const rows = /^Matrix\(\[\[(.*)\]\]\)$/s.exec(text)?.[1]?.split(/\]\s*,\s*\[/)
  return rows ? `[${rows.map((row) => `[${splitTopLevel(row).map(plain)}]`)}]` : plain(text)
}
