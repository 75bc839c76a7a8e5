import type { CasResultSection, CasSignTable, CasSuccess } from '../../../engines/engine.ts'
import { cancellable, type GetCas } from '../../../kit/frames/cas-panel.ts'
import { tgError, tgFill, tgLatex, tgNote, tgSection, tgSteps } from '../../../kit/frames/tool-frame.ts'
import { createLatest } from '../../../kit/latest.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { displayStyleLatex } from '../../../shell/ui/latex.ts'
import { calcTable } from './controls.ts'
import { formatCalcNumber } from './numbers.ts'

/** An answer of the engine, or one of the same shape that a tool has put together. */
export interface CalcResult
  extends Partial<
    Pick<CasSuccess, 'latex' | 'text' | 'numeric' | 'technique' | 'warnings' | 'sections' | 'steps' | 'plot'>
  > {
  /** A table or a note of the tool's own, shown before the steps. */
  extra?: HTMLElement
}

/** Where a tool's answer appears. Its two elements are the parts of the same name in `formAndFigure`. */
export interface CalcOutput<Result = CalcResult> {
  /** The result in short, the waiting line or the error. */
  answer: HTMLElement
  /** Tables and steps. */
  details: HTMLElement
  /**
   * Shows the waiting line, and then what `work` gives or throws. Only the latest run is shown, and what an older one
   * asked through its getter is cancelled. The notes say how numbers were read.
   */
  run(getCas: GetCas, work: (getCas: GetCas) => Promise<Result>, notes?: readonly string[]): void
  /** Like `clear`, it drops a run that is on its way. The field, if one is at fault, is marked. */
  fail(message: string, field?: Element, notes?: readonly string[]): void
  clear(): void
}

/** `onResult` is told of every result that is shown, and with null of every failure. */
export function createCalcOutput<Result extends CalcResult = CalcResult>(
  ctx: AppContext,
  { title, onResult }: { title?: string; onResult?(result: Result | null): void } = {},
): CalcOutput<Result> {
  const answer = h('.calc-answer')
  const details = h('.calc-details')
  const latest = createLatest()
  function clear() {
    latest.cancel()
    answer.replaceChildren()
    details.replaceChildren()
  }
  function fail(message: string, field?: Element, notes: readonly string[] = []) {
    clear()
    answer.append(tgError(message, field), ...notes.map(tgNote))
    onResult?.(null)
  }
  return {
    answer,
    details,
    fail,
    clear,
    run(getCas, work, notes = []) {
      clear()
      answer.append(h('p.busy.for-algebra', { role: 'status' }, 'Calculando con SymPy…'))
      void latest.run(
        (signal) => work(cancellable(getCas, signal)),
        (result) => {
          renderCalcResult(ctx, { answer, details }, result, title)
          answer.append(...notes.map(tgNote))
          onResult?.(result)
        },
        ({ message }) => fail(message, undefined, notes),
      )
    },
  }
}

function renderCalcResult(
  ctx: AppContext,
  { answer, details }: Pick<CalcOutput, 'answer' | 'details'>,
  { latex, text, numeric, technique = [], warnings = [], extra, sections, steps }: CalcResult,
  title?: string,
) {
  const techniques = [technique].flat().map((name) => h('span.badge', {}, name))
  tgFill(
    answer,
    latex &&
      h(
        '.result',
        {},
        title && h('h3', {}, title),
        h('.math', {}, tgLatex(ctx, displayStyleLatex(latex))),
        numeric && numeric !== text && h('.decimal', {}, numeric),
      ),
    techniques.length > 0 && h('.row', {}, h('span.note', {}, 'Técnica:'), techniques),
    warnings.map((warning) => h('p.warning', {}, warning)),
  )
  const told: CasResultSection[] = sections?.length
    ? sections
    : steps?.length
      ? [{ title: 'Pasos', steps }]
      : []
  tgFill(
    details,
    extra,
    told.map(({ title, steps, table }) =>
      tgSection(title, tgSteps(ctx, steps), table && signTableView(ctx, table)),
    ),
  )
}

const ARROWS: Record<string, string> = { crece: '↗ crece', decrece: '↘ decrece' }

function signTableView(ctx: AppContext, { fn, meaning, rows }: CasSignTable): HTMLElement {
  return calcTable(
    ['Intervalo', ...rows.map(({ interval }) => tgLatex(ctx, interval))],
    [
      ['Prueba', ...rows.map(({ test }) => formatCalcNumber(test ?? Number.NaN))],
      [`Signo de ${fn}`, ...rows.map(({ sign }) => h('b.calc-sign', { dataset: { sign } }, sign))],
      [
        meaning ?? (fn === "f'" ? 'f' : 'Concavidad'),
        ...rows.map(({ behavior }) => ARROWS[behavior] ?? behavior),
      ],
    ],
    `Tabla de signos de ${fn}`,
  )
}
