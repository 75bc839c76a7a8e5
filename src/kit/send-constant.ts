import { unitsReuseLatex } from '../domain/quantities/calculator/units-latex.ts'
import { findConstant } from '../domain/quantities/constants.ts'
import { parseUnit } from '../domain/quantities/units/unit.ts'
import { latexAsOneValue } from '../engines/text/one-value.ts'
import type { AppContext } from '../shell/apps/contract.ts'

/** Opens the calculator with a physical constant's value and unit at its caret: there, a lone G is the user's own letter. */
export function sendConstantToCalculator(bus: AppContext['bus'], id: string): void {
  const { value, unit } = findConstant(id)!
  bus.emit('calc:insert', {
    latex: latexAsOneValue(unitsReuseLatex(value, unit && parseUnit(unit).text)),
  })
  bus.emit('app:open', { id: 'calculator' })
}
