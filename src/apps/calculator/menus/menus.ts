import type { AppContext } from '../../../shell/apps/contract.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import type { Calculator } from '../calculator.ts'
import type { RunRowAction } from '../history/row-actions.ts'
import { definitionsIn, scopeWithoutUnits } from '../line/scope.ts'
import type { OperationFormHandle } from '../operations/form.ts'
import { type CalcMenuSet, createCalcMenuSet } from './menu-set.ts'
import { type CalcMenuItem, createCalcMenuStack } from './menu-stack.ts'

interface MenusParts {
  calculator: Calculator
  runAction: RunRowAction
  /** A menu or form has closed. */
  onClose(): void
}

/** The menus of the calculator and the forms of its operations, which are loaded when the first menu needs them. */
export function createCalcMenus(root: HTMLElement, context: AppContext, parts: MenusParts) {
  const { calculator, runAction, onClose } = parts
  const stack = createCalcMenuStack(root, { onClose })
  let operations: { form: OperationFormHandle; items(): CalcMenuItem[] } | undefined
  const menus = createCalcMenuSet(calculator, { runAction, operations: () => operations?.items() ?? [] })
  /** The keys that are pressed while a menu is on its way: they are meant for it, and for what they open there. */
  let early: (() => void)[] | undefined

  async function addOperations() {
    const [{ catalogMenu }, { OperationForm }] = await loadOperations()
    const form = OperationForm(root, {
      definitions: () => definitionsIn(scopeWithoutUnits(calculator.state)),
      variableOf: (request) => calculator.variableOf(request),
      onSubmit: (submission, giveBack) => calculator.submit(submission, giveBack),
      isFree: () => !isOpen(),
      onClose,
      onBack: () => open('ops'),
    })
    const items = () =>
      catalogMenu({
        openOp: (spec) => (spec.fields ? form.open(spec) : calculator.insert(spec.insert)),
        openApp: (id, tab) => context.bus.emit('app:open', { id, tab }),
      })
    operations = { form, items }
  }

  async function open(name: keyof CalcMenuSet) {
    if (!operations && (name === 'main' || name === 'ops')) {
      early = []
      await addOperations().catch(() => context.toast('No se pudieron cargar las operaciones.', 'error'))
    }
    const { title, items } = menus[name]()
    stack.open(title, items)
    const pressed = early ?? []
    early = undefined
    for (const act of pressed) act()
  }

  /** While a menu or form is open, it takes every key; else none. */
  const onKey = (key: KeyEvent) => Boolean(operations?.form.onKey(key) || stack.onKey(key))

  const isOpen = () => stack.isOpen() || Boolean(operations?.form.isOpen())

  return {
    open,
    onKey,
    /** Puts a key off until the menu is there that is on its way; false when there is none. */
    defer: (act: () => void) => Boolean(early?.push(act)),
    isOpen,
    close() {
      stack.close()
      operations?.form.close()
    },
  }
}

/** They bring the expression library along, which the screen need not wait for. */
export const loadOperations = () =>
  Promise.all([import('../operations/catalog.ts'), import('../operations/form.ts')])
