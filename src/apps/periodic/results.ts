/*
 * Turns what the chemistry code computes into elements for the page, and sends single numbers to
 * the calculator. A form's texts go through `settledForm` before they are computed with, and
 * `showResult` then fills the output with tiles, steps or tables, or with the message of whatever
 * was thrown. The builders keep no state: each call makes new elements.
 */
import { orbitalBoxes } from '../../domain/chemistry/elements/configuration.ts'
import type { ElementRecord } from '../../domain/chemistry/elements/elements.ts'
import { settledOrTyped } from '../../domain/chemistry/numbers.ts'
import { asOneValue } from '../../engines/text/one-value.ts'
import { settleFields } from '../../engines/tree/number-marks.ts'
import type { Child, Children } from '../../kit/frames/controls.ts'
import { tgError, tgFill, tgNote, tgTable } from '../../kit/frames/tool-parts.ts'
import type { AppContext } from '../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'

/** Shows what `compute` gives, or the sentence with which it refuses. */
export function showResult(output: HTMLElement, compute: () => Children[]): void {
  // `compute` finishes before `tgFill` is called, so a refusal halfway never leaves half a result.
  try {
    tgFill(output, ...compute())
  } catch (error) {
    // Replacing the children also takes away the previous result, which no longer matches the
    // fields.
    output.replaceChildren(tgError((error as Error).message))
  }
}

/** The fields of a form, read by one another, and a note on numbers such as 1.500. */
export function settledForm<Fields extends Record<string, string>>(typed: Fields, examples = {}) {
  const { fields: settled, notes } = settleFields(typed, examples)
  // Each text is decided from both its settled and its typed form, so every key that
  // `settleFields` returns must exist in `typed`.
  const fields = Object.fromEntries(
    Object.entries(settled).map(([key, text]) => [key, settledOrTyped(text, typed[key]!)]),
  ) as Fields
  // Without notes this is `false`, which callers can pass on among the children.
  return { fields, note: notes.length > 0 && tgNote(notes.join(' ')) }
}

export type Tile = readonly [caption: string, value: string | number, mark?: 'ok' | 'warn']

/**
 * A `false` in the list stands for a tile that doesn't apply, so callers can write conditions
 * inline.
 */
export const resultTiles = (tiles: readonly (Tile | false)[]) =>
  h(
    '.pt-tiles',
    {},
    tiles.map(
      (tile) => tile && h('.pt-tile', { 'data-mark': tile[2] }, h('span', {}, tile[0]), h('b', {}, tile[1])),
    ),
  )

export interface ExplainedStep {
  titulo?: string
  txt: Child
  nota?: string
}

export const explainedSteps = (steps: readonly (ExplainedStep | string)[]) =>
  h(
    'ol.steps.pt-steps',
    { 'aria-label': 'Pasos' },
    steps.map((step) => {
      // A plain string is short for a step with neither title nor note.
      const { titulo, txt, nota }: ExplainedStep = typeof step === 'string' ? { txt: step } : step
      return h('li', {}, titulo && h('h4', {}, titulo), h('.pt-step', {}, txt), nota && h('p.note', {}, nota))
    }),
  )

export const heading = (text: string) => h('h3.pt-heading', {}, text)

/** A table whose cells open the card of the element that `elementAt` names for them. */
export function buildDataTable(
  headers: readonly string[],
  rows: readonly (readonly Child[])[],
  elementAt: (row: number, column: number) => ElementRecord | undefined,
  open: (z: number) => void,
): HTMLElement {
  const table = tgTable(headers, rows)
  // Counting starts in the body, so row 0 is the first of `rows` and not the headers.
  for (const [at, { cells }] of [...table.querySelector('tbody')!.rows].entries()) {
    for (const [column, cell] of [...cells].entries()) {
      const element = elementAt(at, column)
      // Cells that name no element get neither the hint nor the click.
      if (!element) continue
      cell.title = 'Pulsa para ver la ficha'
      cell.onclick = () => open(element.z)
    }
  }
  return table
}

/** The orbitals outside the core, as boxes with their arrows. */
export const orbitalBoxesView = (z: number) =>
  h(
    '.pt-orbitals',
    {},
    orbitalBoxes(z).map(({ sub, boxes }) =>
      h(
        'div',
        {},
        h(
          '.pt-boxes',
          {},
          boxes.map((electrons) => h('span', {}, '↑↓'.slice(0, electrons))),
        ),
        sub,
      ),
    ),
  )

/** The number with ten significant digits, as a calculator reads it. */
export const plainNumber = (value: number) => String(Number(value.toPrecision(10)))

/**
 * The value is rounded to ten significant digits, so 0.1 + 0.2, which is 0.30000000000000004, goes
 * out as 0.3. The toast shows that same rounding.
 */
export function insertIntoCalculator({ bus, toast }: AppContext, value: number, caption: string): void {
  bus.emit('calc:insert', { text: asOneValue(plainNumber(value)) })
  bus.emit('app:open', { id: 'calculator' })
  toast(`${caption}: ${plainNumber(value)}`, 'ok')
}

export const insertAtomicMass = (ctx: AppContext, { masa, simbolo }: ElementRecord) =>
  insertIntoCalculator(ctx, masa, `Masa molar de ${simbolo}`)
