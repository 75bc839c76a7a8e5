import { unitLatex } from '../../../domain/quantities/format.ts'
import { readTypedMeasure } from '../../../domain/quantities/typed-measure.ts'
import { splitConversion } from '../../../domain/quantities/units-engine.ts'
import { inWords } from '../../../engines/text/in-words.ts'
import { shownFormula } from '../../../engines/text/shown-formula.ts'
import { textToLatex } from '../../../engines/text/text-to-latex.ts'
import { ANGLE_NAMES, withSpanishTruth } from '../../../engines/text/wording.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { toSuperscript } from '../../../engines/tree/scripts.ts'
import { createStepList } from '../../../kit/steps.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { examController } from '../../../shell/exam/controller.ts'
import { translate } from '../../../shell/texts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton } from '../../../shell/ui/icons.ts'
import { displayStyleLatex } from '../../../shell/ui/latex.ts'
import { type CalcHistoryEntry, definesFunction, namesInLine, remarksOn } from './entry.ts'
import { type RowAction, rowActions } from './row-actions.ts'

type RenderLatex = AppContext['renderLatex']

/** One calculation: what was asked, the answer, and what there is to say about it. */
export function createRow(entry: CalcHistoryEntry, renderLatex: RenderLatex, isNew: boolean): HTMLElement {
  const { id, pending, result } = entry
  const formula = (selector: 'span.calc-formula', latex: string) => {
    const el = h(selector)
    renderLatex(el, displayStyleLatex(latex))
    return el
  }
  // A line may end between the values of A=…, B=…, but not within one.
  const shown = result.latex.replace(
    /(,\\ |,?\\quad )([A-Za-z]\w*(?:\^2)?=(?:(?!,\\ |,?\\quad ).)*)/g,
    '$1\\allowbreak{$2}',
  )
  const isAsked = pending && !result.warnings.length
  const answer = isAsked
    ? h('span.busy.for-algebra', {}, 'Calculando…')
    : formula('span.calc-formula', definesFunction(result) ? '\\text{Hecho}' : shown)
  answer.classList.toggle('is-list', shown !== result.latex)
  const isExact = entry.mode === 'exact' && !pending && !result.approx
  answer.classList.toggle('is-exact', isExact && entry.kind !== 'units' && !definesFunction(result))
  return h(
    '.calc-entry',
    {
      role: 'option',
      id: `calc-entry-${id}`,
      'aria-selected': 'false',
      dataset:
        isNew && !pending ? { announce: translate('shell.result', { text: spokenResult(entry) }) } : {},
    },
    h('.calc-expr', {}, formula('span.calc-formula', inputLatex(entry))),
    h(
      '.calc-res',
      { title: pending ? null : withSpanishTruth(result.text) },
      tagsOf(entry, isExact).map((tag) => h('span.badge', {}, tag)),
      remarksOn(entry).map((text) => h('span.badge', { dataset: { kind: 'warn' } }, text)),
      result.approx && h('span.calc-about', { title: 'Aproximado' }, '≈'),
      answer,
    ),
    extraLine(entry),
    isSolvable(entry) && h('button.calc-more.calc-solve', { type: 'button' }, 'Resolver'),
    Boolean(result.steps?.length) && !pending && stepsOf(entry, renderLatex),
  )
}

/** Units are read right as they are written: km/h. */
export const spokenResult = ({ result }: CalcHistoryEntry): string =>
  result.units ? result.text : inWords(withSpanishTruth(result.text))

/** True or false with the values of its letters, where somebody may have asked for its solutions. */
const isSolvable = ({ kind, used = {}, result: { text } }: CalcHistoryEntry) =>
  !kind &&
  /^(?:true|false)$/.test(text) &&
  Object.keys(used).some((key) => !key.includes('(')) &&
  !examController.isEngineBlocked('cas')

/** The buttons of a row; they are made when the row is first pointed at or selected. */
export function createRowButtons(run: (action: RowAction) => void): HTMLElement {
  return h(
    '.calc-actions',
    {},
    rowActions().map(({ action, label, icon }) => {
      const button = iconButton(icon, label)
      if (action === 'delete') button.dataset.once = ''
      button.addEventListener('click', () => run(action))
      return button
    }),
  )
}

function tagsOf({ kind, result: { assign, angle } }: CalcHistoryEntry, isExact: boolean): string[] {
  const tags: string[] = []
  if (assign) tags.push(`${withGreekSigns(assign.key)} ${assign.key.includes('(') ? 'definida' : 'guardada'}`)
  if (kind === 'units') tags.push('unidades')
  else if (kind === 'cas') tags.push('CAS')
  else if (isExact && !assign) tags.push('exacto')
  if (angle) tags.push(`en ${ANGLE_NAMES[angle]}`)
  return tags
}

/** The dimension of a quantity, or the decimal value of an exact result. */
function extraLine({ pending, result }: CalcHistoryEntry): HTMLElement | null {
  const { text, latex, numeric, approx, units } = result
  if (units) {
    const { si, dimension, formula } = units
    return h(
      '.calc-approx.calc-dimension',
      { title: 'Dimensión (y la magnitud en unidades SI si difiere)' },
      `${si ? `= ${si} · ` : ''}${dimension} · ${formula}`,
    )
  }
  const saysMore = /\d/.test(numeric) && numeric !== text && Number(numeric) !== Number(text)
  if (pending || approx || definesFunction(result) || !saysMore || /[[\]]/.test(text)) return null
  if (latex.includes('\\ldots')) return null
  return h('.calc-approx.decimal', { title: 'Aproximación decimal' }, decimalForm(numeric))
}

/** 1.5e-7 as a person writes it. */
function decimalForm(text: string): string {
  return text.replace(/e\+?(-?\d+)/g, (_, power: string) => `·10${toSuperscript(power)}`).replaceAll('-', '−')
}

/** What was computed, as the row shows it. */
export function inputLatex(entry: CalcHistoryEntry): string {
  const { latex, linear, kind } = entry
  const [measured, target] = kind === 'units' ? splitConversion(linear) : []
  const [, converted] = (target && CONVERSION.exec(latex)) || []
  if (converted)
    return `${inputLatex({ ...entry, latex: converted, linear: measured! })}\\to ${unitShown(target!)}`
  const [number = ''] = /^(?:[.,]?\d|\{,\}\d)+/.exec(latex) ?? []
  // A measure alone has upright units, where 2·m/s would be a product of letters.
  const measure = measured && number && readTypedMeasure(measured)
  if (measure) return `${number.replace(/^(\d*),/, '$1{,}')}\\,${unitLatex(measure.unit.text)}`
  const isPlain = !latex.includes('\\') && /[A-Za-z]{2}|[*/]/.test(latex)
  if (latex.trim() && !isPlain) return shownFormula(latex, namesInLine(entry))
  // Letters and names that were typed together are drawn as they were read: nMm is n·Mm, and 2xy stays.
  const areLetters = !kind && linear && /^[^*/()]+$/.test(latex)
  const drawn = areLetters ? textToLatex(linear)?.replace(BETWEEN_LETTERS, '') : undefined
  if (drawn) return latex.includes(',') ? drawn.replace(/(?<=\d)\.(?=\d)/g, '{,}') : drawn
  return textToLatex(latex || linear) ?? `\\text{${latex || linear}}`
}

const BETWEEN_LETTERS =
  /(?<=\d|(?:^|[^A-Za-z])[A-Za-z])\\cdot (?=[A-Za-z](?![A-Za-z]))|(?<=\d)\\cdot (?=\\mathrm)/g

/** What stands before the last arrow, or the word that stands for it: 5 km a m. */
const CONVERSION = /^(.+)(?:\\to|→|\\,(?:\\frac\{)?(?:a|en|in|to)(?=\\,|\^))/s

const unitShown = (target: string) => {
  const unit = readTypedMeasure(`1 ${target}`)?.unit
  return unit ? unitLatex(unit.text) : `\\text{${target}}`
}

function stepsOf({ result: { steps = [] } }: CalcHistoryEntry, renderLatex: RenderLatex) {
  const list = h('.calc-steps', { hidden: true })
  const button = h('button.calc-more', { type: 'button', 'aria-expanded': 'false' })
  const label = () => {
    button.textContent = list.hidden ? `Ver pasos (${steps.length})` : 'Ocultar pasos'
    button.setAttribute('aria-expanded', String(!list.hidden))
  }
  button.addEventListener('click', () => {
    if (!list.childElementCount) list.append(createStepList(steps, { renderLatex }))
    list.hidden = !list.hidden
    label()
    if (!list.hidden) button.scrollIntoView({ block: 'start' })
  })
  label()
  return [button, list]
}
