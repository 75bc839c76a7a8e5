import { unitsBesideVariables } from '../../../domain/quantities/calculator/units-latex.ts'
import { latexToUnitsText } from '../../../domain/quantities/calculator/units-text.ts'
import type { AngleUnit } from '../../../engines/engine.ts'
import { toCasText } from '../../../engines/text/cas-text.ts'
import { casTextToPlain, parseDefinition } from '../../../engines/text/command-bridge.ts'
import { inAngleUnit, withDefinitions } from '../../../engines/text/hand-over.ts'
import { asOneValue, latexAsOneValue } from '../../../engines/text/one-value.ts'
import { withOwnPoints, withPlainMatrices } from '../../../engines/text/own-numbers.ts'
import { textToLatex } from '../../../engines/text/text-to-latex.ts'
import { withSpanishTruth } from '../../../engines/text/wording.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import type { BusEvents } from '../../../shell/bus.ts'
import { examController } from '../../../shell/exam/controller.ts'
import { currentSettings } from '../../../shell/settings.ts'
import { type CopiedValue, copyToClipboard } from '../../../shell/ui/clipboard.ts'
import {
  HOME_ICONS,
  type IconNode,
  iconCopy,
  iconEnter,
  iconPencil,
  iconPlot,
  iconTrash,
} from '../../../shell/ui/icons.ts'
import type { Calculator } from '../calculator.ts'
import { casLine, type Scope } from '../line/scope.ts'
import { type CalcHistoryEntry, definesFunction, namesInLine } from './entry.ts'

/** What can be done with a row of the history, in the order of its buttons and of the menu. */
const ROW_ACTIONS = {
  copy: { label: 'Copiar el resultado', icon: iconCopy },
  'copy-latex': { label: 'Copiar como LaTeX', icon: HOME_ICONS.Code },
  'reuse-expr': { label: 'Usar la expresión', icon: iconPencil },
  'reuse-res': { label: 'Usar el resultado', icon: iconEnter },
  plot: { label: 'Graficar', icon: iconPlot },
  cas: { label: 'Enviar al CAS', icon: HOME_ICONS.Sigma },
  delete: { label: 'Borrar', icon: iconTrash },
} satisfies Record<string, { label: string; icon: IconNode }>

export type RowAction = keyof typeof ROW_ACTIONS

/** Those that there are: an exam may have locked the CAS. */
export const rowActions = () =>
  (Object.keys(ROW_ACTIONS) as RowAction[])
    .filter((action) => action !== 'cas' || !examController.isEngineBlocked('cas'))
    .map((action) => ({ action, ...ROW_ACTIONS[action] }))

export type RunRowAction = (action: RowAction, entry: CalcHistoryEntry | undefined) => void

export function createRowActions(
  { bus, engines, toast }: AppContext,
  calculator: Pick<Calculator, 'state' | 'insert' | 'remove'>,
): RunRowAction {
  async function copy(text: string, notice: string, value?: CopiedValue) {
    if (await copyToClipboard(text, value)) toast(notice, 'ok')
  }

  async function plot(entry: CalcHistoryEntry) {
    if (entry.kind === 'units') return toast('Una magnitud con unidades no se puede graficar.', 'error')
    let expr = plotTextOfEntry(entry)
    if (expr === null) return toast('Este resultado no es una función de x que se pueda graficar.', 'error')
    if (!entry.result.plot) {
      const { assign } = entry.result
      const engine = await engines.get('numeric')
      const written = await engine.canonical(expr, {
        // The values of now; the last answer is that of the line.
        scope: { ...entry.used, ...calculator.state.vars, ...(assign && { [assign.key]: assign.value }) },
        angle: entry.angle,
      })
      if (written.ok) expr = written.text
    }
    if (!entry.result.plot) expr = inAngleUnit(expr, entry.angle, 'rad')
    bus.emit('expr:plot', { expr, latex: entry.latex })
    bus.emit('app:open', { id: 'graph2d' })
  }

  const reused = (entry: CalcHistoryEntry) =>
    reuseLatex(entry, currentSettings().angle, Object.keys(calculator.state.vars))

  const run: Record<RowAction, (entry: CalcHistoryEntry) => unknown> = {
    copy(entry) {
      const latex = definesFunction(entry.result) ? null : reused(entry)
      const plain = latex === null ? undefined : valueIn(entry, currentSettings().angle)
      const value = latex === null ? undefined : { latex: withOwnPoints(latex), plain }
      return copy(withPlainMatrices(withSpanishTruth(entry.result.text)), 'Resultado copiado', value)
    },
    'copy-latex': ({ result }) => copy(result.latex, 'LaTeX copiado'),
    'reuse-expr': ({ latex, linear }) => calculator.insert(editable(latex || linear)),
    'reuse-res'(entry) {
      const latex = reused(entry)
      if (latex === null) toast(TOO_LONG, 'error')
      else calculator.insert(withOwnPoints(latex), 'value')
    },
    plot,
    cas(entry) {
      if (entry.kind === 'units') return toast('El CAS no trabaja con unidades.', 'error')
      const line = casLineOfEntry(entry, calculator.state.vars, currentSettings().angle)
      if (!line) return toast('El CAS no puede operar con este resultado.', 'error')
      bus.emit('app:open', { id: 'cas' })
      bus.emit('cas:input', line)
    },
    delete: (entry) => calculator.remove([entry]),
  }

  return (action, entry) => {
    if (entry && !(entry.pending && NEEDS_RESULT.has(action))) run[action](entry)
  }
}

/**
 * LaTeX that puts a result back into the input line as one value, with all its digits; null when it has too many for that. Its angles
 * are those of the line that is being written.
 */
export function reuseLatex(
  { result }: CalcHistoryEntry,
  angle: AngleUnit,
  vars: readonly string[] = [],
): string | null {
  const { text, assign, units, cut } = result
  if (definesFunction(result)) return `\\mathrm{${assign!.name}}\\left(#0\\right)`
  if (units) return latexAsOneValue(unitsBesideVariables(units.reuse || text, vars))
  if (cut || text.replace(/\D/g, '').length > MOST_DIGITS) return null
  return editable(asOneValue(valueIn({ result }, angle)))
}

/** All that is known of a result, as plain text. */
function valueIn({ result }: Pick<CalcHistoryEntry, 'result'>, angle: AngleUnit): string {
  const { text, store = text, units } = result
  if (units) return units.reuse ? latexToUnitsText(units.reuse) : text
  return inAngleUnit(store, result.angle ?? angle, angle)
}

/** The line that shows an entry in the 2D graphing app; null when it is no function of x. */
export function plotTextOfEntry({ kind, linear, result }: CalcHistoryEntry): string | null {
  // Whatever the function's variable is called, it is drawn over x.
  if (definesFunction(result)) {
    const { key, name, value } = result.assign!
    return /\((?:x|.*,.*)\)$/.test(key) ? value : `${name}(x)`
  }
  if (result.plot) return result.plot
  if (kind) return casTextToPlain(result.text)
  return linear.replace(/^\s*[\p{L}_][\p{L}\p{N}_]*\s*:=\s*/u, '')
}

/** The line for the notebook, with the values of now, and its angles in the unit of the moment. */
export function casLineOfEntry(
  entry: CalcHistoryEntry,
  vars: Scope,
  angle: AngleUnit,
): BusEvents['cas:input'] | null {
  const { kind, linear, latex, result, used = {} } = entry
  if (kind === 'op') {
    // Only the calculator knows its operations: there, the t(10) of a distribution would be a product.
    const value = result.store ?? result.text
    return result.cut || /[,"]/.test(value) || !casTextToPlain(value)
      ? null
      : { expr: toCasText(value, { isPast: true }), defs: [] }
  }
  // What came from the algebra engine is already written in its language.
  const text = kind === 'cas' ? linear : toCasText(linear, { own: namesInLine(entry), isPast: true })
  const { name, params = [], body = text } = parseDefinition(text) ?? {}
  const line = casLine(body, latex, { ...used, ...vars, ...(used.ans && { ans: used.ans }) })
  // What the notebook stores cannot take the calculator's names along.
  const written = name ? withDefinitions(line.expr, line.defs, params) : line.expr
  const meant = inAngleUnit(written, entry.angle, angle)
  const defs = name ? [] : line.defs
  if (meant === body) return { expr: text, latex, defs }
  return { expr: name ? `${name}${params.length ? `(${params})` : ''} := ${meant}` : meant, defs }
}

const NEEDS_RESULT: ReadonlySet<RowAction> = new Set(['copy', 'copy-latex', 'reuse-res', 'plot'])

const MOST_DIGITS = 1000
const TOO_LONG =
  'El resultado tiene más de 1000 cifras: no cabe en la línea. Guárdalo en una variable con ans → a.'

/** As the formula field wants it: a plain e there may become part of a name or of a number such as 2e3. */
function editable(text: string): string {
  const latex = /\\[A-Za-z]/.test(text) ? text : (textToLatex(text) ?? text)
  return latex.replace(
    /\\(?:text|mathrm|operatorname|begin|end)\s*\{[^{}]*\}|\\[A-Za-z]+|(?<![A-Za-z])e(?![A-Za-z])/g,
    (found) => (found === 'e' ? '\\exponentialE' : found),
  )
}
