import { unitNameLatex } from '../domain/quantities/calculator/units-text.ts'
import type { AppContext } from '../shell/apps/contract.ts'

/** Opens the calculator with a physical constant at its caret. As typed text, m_p_e would become an index of an index. */
export function sendConstantToCalculator(bus: AppContext['bus'], id: string): void {
  bus.emit('calc:insert', { latex: unitNameLatex(id) ?? id })
  bus.emit('app:open', { id: 'calculator' })
}
