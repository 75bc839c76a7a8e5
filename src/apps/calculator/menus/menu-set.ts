/*
 * Builds the calculator's menus as plain data: labels, hints, check marks and the functions that a
 * choice runs. The lists are put together from the calculator's state on request, and submenus are
 * handed over as functions, so that they too can be built late. Choosing an item changes the state
 * only through the calculator's own methods or runAction. The main menu gathers the submenus,
 * while the other entry points open directly at one of the same lists.
 */
import type { AngleUnit } from '../../../engines/engine.ts'
import { withDegreeSigns } from '../../../engines/text/degree-signs.ts'
import { counted } from '../../../engines/text/wording.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { examController } from '../../../shell/exam/controller.ts'
import type { Calculator } from '../calculator.ts'
import { type RunRowAction, rowActions } from '../history/row-actions.ts'
import { ANGLE_UNITS, type CalcModes, inNotation, NOTATIONS } from '../modes.ts'
import type { CalcMenuItem } from './menu-stack.ts'
import { insertionOf } from './variables.ts'

export interface MenuParts {
  runAction: RunRowAction
  /** The entries of the Operaciones catalog. */
  operations(): CalcMenuItem[]
}

export interface CalcMenu {
  title: string
  items: CalcMenuItem[]
}

/** The calculator's menus as they stand at the moment of opening. */
export function createCalcMenuSet(calculator: Calculator, { runAction, operations }: MenuParts) {
  // Only the state object itself is kept here. Its vars and history are replaced by new objects as
  // lines are computed, so they have to be read inside the functions below; taken out at this
  // point, they would go stale.
  const { state } = calculator
  const setModes = (changes: Partial<CalcModes>) => calculator.setModes(changes)

  const angles = (): CalcMenuItem[] =>
    entriesOf(ANGLE_UNITS).map(([angle, { name, short }]) => ({
      label: name,
      hint: short,
      checked: state.modes.angle === angle,
      run: () => setModes({ angle: angle as AngleUnit }),
    }))

  // The choice is a default: with exact chosen, a numeric line that contains 0.5, or uses a
  // variable with such a value, is still computed in decimals.
  const results = (): CalcMenuItem[] =>
    (['exact', 'decimal'] as const).map((mode) => ({
      label: mode === 'exact' ? 'Exacto (fracciones, √, π)' : 'Aproximado (decimal)',
      checked: state.modes.mode === mode,
      run: () => setModes({ mode }),
    }))

  const format = (): CalcMenuItem[] => [
    ...entriesOf(NOTATIONS).map(([notation, { name }]) => ({
      label: name,
      checked: state.modes.notation === notation,
      // The number of digits means decimals in fixed notation and significant digits elsewhere, so
      // the change is worked out from all current modes instead of setting the notation alone.
      run: () => setModes(inNotation(state.modes, notation)),
    })),
    { label: 'Dígitos', hint: String(state.modes.digits), submenu: digits },
  ]

  function digits(): CalcMenuItem[] {
    const isFixed = state.modes.notation === 'fix'
    // The same setting is offered from two lists: a 4 reads as four decimals in fixed notation and
    // as four significant digits otherwise.
    return (isFixed ? DECIMALS : SIGNIFICANT_DIGITS).map((count) => ({
      label: isFixed ? counted(count, 'decimal', 'decimales') : `${count} cifras significativas`,
      ...(isFixed && { digit: String(count) }),
      ...(count > 15 && { hint: 'BigNumber' }),
      checked: state.modes.digits === count,
      run: () => setModes({ digits: count }),
    }))
  }

  function variables(): CalcMenuItem[] {
    const definitions = Object.entries(state.vars)
    // Returning here also leaves out the row for deleting, which would open an empty submenu.
    if (!definitions.length) return [{ label: 'No hay variables (usa a := 5)', disabled: true }]
    return [
      ...definitions.map(([key, value]) => ({
        label: `${withGreekSigns(key)} = ${withDegreeSigns(value)}`,
        // The label shows Greek and degree signs, but the insertion is made from the key as it is
        // stored, such as f(x).
        run: () => calculator.insert(insertionOf(key), 'value'),
      })),
      {
        label: 'Borrar una variable',
        // The names are read again when this function is called, so one deleted since the outer
        // list was built is not offered.
        submenu: () =>
          Object.keys(state.vars).map((key) => ({
            label: withGreekSigns(key),
            run: () => calculator.deleteVars([key]),
          })),
      },
    ]
  }

  function selectedEntry(): CalcMenuItem[] {
    if (!calculator.current) return [{ label: 'El historial está vacío', disabled: true }]
    return rowActions().map(({ action, label }) => ({
      label,
      // The current entry is looked up when the action runs, not when the menu is built.
      run: () => runAction(action, calculator.current),
    }))
  }

  // With the algebra engine blocked in an exam, the product and the equation solver drop out. The
  // test looks at the LaTeX, not the label, so a new template that needs that engine must match
  // the pattern too.
  const insertions = (): CalcMenuItem[] =>
    Object.entries(INSERTIONS)
      .filter(([, latex]) => !examController.isEngineBlocked('cas') || !/\\prod|resolver/.test(latex))
      .map(([label, latex]) => ({ label, run: () => calculator.insert(latex) }))

  const main = (): CalcMenuItem[] => {
    const { modes, vars, history } = state
    // Deleting all variables uses this list, fixed when the menu is built, whereas deleting the
    // history reads the entries at the moment of the choice.
    const keys = Object.keys(vars)
    return [
      { label: 'Operaciones', hint: 'cálculo, álgebra…', submenu: operations },
      { label: 'Ángulo', hint: ANGLE_UNITS[modes.angle].short, submenu: angles },
      { label: 'Resultado', hint: modes.mode === 'exact' ? 'Exacto' : 'Aprox.', submenu: results },
      { label: 'Formato numérico', submenu: format },
      { label: 'Variables', hint: String(keys.length), submenu: variables },
      { label: 'Entrada seleccionada', submenu: selectedEntry },
      { label: 'Insertar', submenu: insertions },
      { label: 'Borrar historial', disabled: !history.length, run: () => calculator.remove(state.history) },
      { label: 'Borrar todas las variables', disabled: !keys.length, run: () => calculator.deleteVars(keys) },
    ]
  }

  return {
    main: (): CalcMenu => ({ title: 'Calculadora', items: main() }),
    format: (): CalcMenu => ({ title: 'Formato numérico', items: format() }),
    ops: (): CalcMenu => ({ title: 'Operaciones', items: operations() }),
    vars: (): CalcMenu => ({ title: 'Variables', items: variables() }),
  }
}

export type CalcMenuSet = ReturnType<typeof createCalcMenuSet>

const DECIMALS = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10]
/**
 * Above 15, numericOptions switches to long decimals, and the rows for 20 and 30 say so in their
 * hint; 15 itself still uses doubles. The two limits have to agree.
 */
const SIGNIFICANT_DIGITS = [4, 6, 8, 10, 12, 15, 20, 30]

/** What the keypad has no key for. */
const INSERTIONS: Record<string, string> = {
  'Matriz 2 × 2': '\\begin{pmatrix}#?&#?\\\\#?&#?\\end{pmatrix}',
  'Matriz 3 × 3': '\\begin{pmatrix}#?&#?&#?\\\\#?&#?&#?\\\\#?&#?&#?\\end{pmatrix}',
  'Vector de 3 componentes': '\\left[#?,#?,#?\\right]',
  'Lista {a, b, c}': '\\left\\{#0\\right\\}',
  'Logaritmo en otra base': '\\log_{#?}\\left(#0\\right)',
  Productorio: '\\prod_{n=#?}^{#?}#0',
  'Piso ⌊x⌋': '\\left\\lfloor #0\\right\\rfloor',
  'Definir una función f(x)': 'f\\left(x\\right):=#?',
  'Resolver una ecuación': '\\operatorname{resolver}\\left(#?=#?,x\\right)',
}

/**
 * Object.entries types its keys as plain strings; the cast restores the narrower key type, and
 * holds only while the record has no keys beyond K.
 */
const entriesOf = <K extends string, V>(record: Record<K, V>) => Object.entries(record) as [K, V][]
