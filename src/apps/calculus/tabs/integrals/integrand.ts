/*
 * Supplies the fields of f, a and b and turns their texts into a function, two checked ends and a
 * plot. Errors are thrown from within the field they concern, and the caller shows them.
 */
import type { CasPlotSpec } from '../../../../engines/engine.ts'
import { anglesIn, askDegrees, looksLikeDegrees } from '../../../../engines/tree/lost-degrees.ts'
import { wholeRange } from '../../../../kit/plot/painters/data.ts'
import { calcTextField } from '../../tools/controls.ts'
import { readField } from '../../tools/live-line.ts'
import { compileCalcFunction, readCalcNumber, withoutDifferential } from '../../tools/reading.ts'
import type { CalcTabContext } from '../../tools/tool.ts'
import { withHolesFilled } from './sums.ts'

export const NO_REFERENCE =
  'No hay una referencia fiable: la integral diverge, o f no está definida en todo el intervalo.'

type Texts = Record<'expr' | 'a' | 'b', string>

export function integrandFields(context: CalcTabContext, record: Texts, onEnter: () => void) {
  return {
    expr: calcTextField(context, record, 'expr', 'f(x) =', 'f', onEnter),
    a: calcTextField(context, record, 'a', 'a', 'xs', onEnter),
    b: calcTextField(context, record, 'b', 'b', 'xs', onEnter),
  }
}

/** f on [a, b], and its plot. Throws the sentence to show: `unordered` when a is not less than b. */
export function readIntegrand(texts: Texts, fields: Record<keyof Texts, Element>, unordered: string) {
  const formula = readField(fields.expr, () => compileCalcFunction(withoutDifferential(texts.expr)))
  const [f, expr] = [withHolesFilled(formula), formula.casText]
  const end = (key: 'a' | 'b') =>
    readField(fields[key], () => {
      // When x stands inside an angle, an end that looks like degrees stops the reading with a
      // question, because radians would give a different integral.
      if (anglesIn(expr).includes('x') && looksLikeDegrees(texts[key]))
        throw new Error(askDegrees(texts[key]))
      return readCalcNumber(texts[key], key)
    })
  const [a, b] = [end('a'), end('b')]
  // Written as a negation so that NaN is refused too. The difference must be finite, which rules
  // out infinite ends.
  if (!(a < b && Number.isFinite(b - a))) throw new Error(unordered)
  // For [0, 2] the margin is 0.3, so the plot runs from −0.3 to 2.3.
  const margin = 0.15 * (b - a)
  const plot: CasPlotSpec = {
    curves: [{ expr, label: 'f' }],
    xrange: [a - margin, b + margin],
    yrange: wholeRange(f, a, b),
  }
  return { f, expr, a, b, plot }
}
