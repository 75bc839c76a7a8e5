/*
 * Answers two questions about a finished fit: what y to expect at a typed x, and what value and
 * uncertainty an expression in the parameters has. Both boxes keep the typed text in the state
 * under the name of the x list, and calculate once while being built, so an answer reappears when
 * a new fit rebuilds them. The prediction is worked out directly, whereas the expression needs a
 * library that is loaded on demand and therefore answers later.
 */
import { propagateToDerived } from '../../../domain/statistics/regression/derived.ts'
import type { FitResult } from '../../../domain/statistics/regression/fit-model.ts'
import { StatsError } from '../../../domain/statistics/stats-error.ts'
import { numeralNotes } from '../../../engines/tree/number-marks.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { createLatest } from '../../../kit/latest.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { parseCellNumber } from '../data/list-text.ts'
import { boundInput, refill, toolButton } from '../parts/controls.ts'
import { busyNote, errorNote, nameLine, note, warningList } from '../parts/report.ts'
import { intervalText, num, percentText } from '../parts/texts.ts'
import { shownPair } from '../state.ts'
import type { StatsApi } from '../tab.ts'

/** What can be asked of a fit: a prediction, and a quantity that follows from its parameters. */

export function predictionBox({ state, persist }: StatsApi, fit: FitResult): Children {
  const { predictions } = state
  const { x } = shownPair(state, state.reg)
  // Above the field, so that it is seen while one types.
  const value = h('p', { 'aria-live': 'polite' })
  const out = h('.sta-stack', { 'aria-live': 'polite' })
  function predict() {
    const typed = predictions[x] ?? ''
    // NaN stands for everything that is not a number. An empty field then just hides the value,
    // while a text such as `abc` also gets the note.
    const x0 = parseCellNumber(typed) ?? Number.NaN
    value.hidden = Number.isNaN(x0)
    if (value.hidden) return refill(out, typed.trim() !== '' && note('x₀: escribe un número.'))
    const { y, ciMean, ciPred } = fit.predict(x0)
    const level = percentText(fit.conf)
    // Both ends belong to the range: for data from 0 to 10, x₀ = 10 passes without a warning and
    // 10.1 gets one.
    const isOutside = x0 < fit.range[0] || x0 > fit.range[1]
    const outside = `x₀ está fuera del rango de los datos ${intervalText(fit.range)}: es una extrapolación.`
    refill(value, h('b', {}, `ŷ(${num(x0, 8)}) = ${num(y, 8)}`))
    refill(
      out,
      h('p', {}, `IC ${level} de la media: ${intervalText(ciMean)}`),
      h('p', {}, `IP ${level} de una observación: ${intervalText(ciPred)}`),
      isOutside && warningList([outside]),
      numeralNotes([typed]).map(note),
    )
  }
  const edited = () => {
    persist()
    predict()
  }
  predict()
  return [
    value,
    unsaid(
      boundInput('x₀ =', predictions, x, edited, { name: 'Valor de x para predecir', placeholder: 'x₀' }),
    ),
    out,
  ]
}

export function derivedQuantityBox({ state, persist }: StatsApi, fit: FitResult): Children {
  const { derivations } = state
  const { x } = shownPair(state, state.reg)
  const names = fit.params.map(({ name }) => name)
  // The fallback name only serves the hints below when a model has a single parameter.
  const [a, b = 'b'] = names
  const out = h('.sta-stack', { 'aria-live': 'polite' })
  const latest = createLatest()

  function calculate() {
    const text = (derivations[x] ?? '').trim()
    // This comes before the test for an empty text, so that clearing the field also gives up a
    // calculation still running; its answer would otherwise fill the emptied box.
    latest.cancel()
    refill(out, text !== '' && busyNote())
    if (!text) return
    // `text` is fixed for this run, so the answer names the expression it was calculated from even
    // if the field has changed meanwhile.
    void latest.run(
      () => derivedQuantity(fit, text),
      ({ value, sigma }) =>
        refill(
          out,
          nameLine(`${text} = ${num(value, 8)} ± ${num(sigma, 3)}`),
          note('σ² = ∇gᵀ·Cov·∇g con la matriz de covarianzas de los parámetros (incluye su correlación).'),
        ),
      (error) => refill(out, errorNote(error)),
    )
  }

  const input = boundInput('', derivations, x, persist, {
    name: 'Magnitud derivada de los parámetros',
    placeholder: names.length === 2 ? `p. ej. 2*${b}  o  -${a}/${b}` : `expresión en ${names.join(', ')}`,
    text: true,
  })
  // Typing only saves. The browser sends `change` when the entry is committed, so a half-written
  // `2*` is not reported as an error.
  unsaid(input).addEventListener('change', calculate)
  calculate()
  return [
    note(
      `Ejemplo de física: si y = a + b·x y b = g/2, la magnitud es 2*${b}. Parámetros: ${names.join(', ')}.`,
    ),
    h('.sta-line', {}, input, toolButton('Calcular', calculate)),
    out,
  ]
}

/**
 * Failures leave as rejections, which `calculate` shows in place of a result.
 */
export async function derivedQuantity(fit: FitResult, text: string) {
  // The reader brings the expression library, which the rest of the app does without.
  const { readFormula } = await import('../../../engines/numeric/formula.ts')
  // The names fix the order of the arguments of `g.fn`, which receives the parameter values by
  // position.
  const g = readFormula(
    text,
    fit.params.map(({ name }) => name),
  )
  if (!g.ok) throw new StatsError(g.error)
  const derived = propagateToDerived(fit, (values) => g.fn(...values))
  // A readable expression may still have no value here, for instance a division by a parameter
  // that is 0.
  if (!Number.isFinite(derived.value))
    throw new StatsError('La expresión no da un número con estos parámetros.')
  return derived
}
