/*
 * Builds a toolbar of chips and buttons that show the calculator's modes and change them or open a
 * menu. Presses go out to the calculator or to `openMenu`, and nothing here repaints after them:
 * the owner calls `render`, which reads the state and rewrites the chips and the variable count.
 * The CAS sign works apart from that and follows the events of the bus.
 */
import type { EventBus } from '../../../shell/bus.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { HOME_ICONS, iconButton, iconMenu } from '../../../shell/ui/icons.ts'
import { createScrollRow } from '../../../shell/ui/scroll-row.ts'
import type { Calculator } from '../calculator.ts'
import { ANGLE_UNITS, formatSummary, nextAngle } from '../modes.ts'
import type { CalcMenuSet } from './menu-set.ts'

/** The line above the history: how results are computed and written, and the ways into the menus. */
export function createCalcStatusBar(
  bus: EventBus,
  calculator: Calculator,
  openMenu: (name: keyof CalcMenuSet) => void,
) {
  const chip = (title: string, press: () => void) =>
    h('button.calc-chip', { type: 'button', title, onclick: press })
  // The state is read at the press, so repeated presses go round: rad, deg, grad and rad again.
  const angle = chip('Unidad de ángulo: pulsa para cambiar', () =>
    calculator.setModes({ angle: nextAngle(calculator.state.modes.angle) }),
  )
  const mode = chip('Resultado exacto o aproximado', () =>
    calculator.setModes({ mode: calculator.state.modes.mode === 'exact' ? 'decimal' : 'exact' }),
  )
  const format = chip('Formato numérico y dígitos', () => openMenu('format'))
  const cas = h('span.calc-cas', { role: 'status', hidden: true })

  const button = (icon: Parameters<typeof iconButton>[0], title: string, menu: keyof CalcMenuSet) => {
    const element = iconButton(icon, title)
    element.addEventListener('click', () => openMenu(menu))
    return element
  }
  const variables = button(HOME_ICONS.FunctionSquare, 'Variables (var)', 'vars')
  const row = h(
    '.calc-modes',
    { role: 'toolbar', 'aria-label': 'Modos de cálculo' },
    angle,
    mode,
    format,
    cas,
    h('span.calc-spacer'),
    button(HOME_ICONS.Shapes, 'Operaciones: cálculo, álgebra, matrices, estadística… (menu → 1)', 'ops'),
    variables,
    button(iconMenu, 'Menú (menu)', 'main'),
  )
  const { el } = createScrollRow(row, { prev: 'Ver el principio', next: 'Ver más' })

  const off = bus.on('engine:status', ({ id, status, message }) => {
    // Other engines may report on the same event.
    if (id !== 'cas') return
    // Any status but `ready` shows the sign, and any of those but `error` reads as loading.
    cas.hidden = status === 'ready'
    cas.dataset.status = status
    cas.textContent = status === 'error' ? 'CAS ✕' : 'CAS…'
    // While loading, an empty message counts as none, since `||` passes over it where `??` would
    // keep it.
    cas.title =
      status === 'error' ? `El CAS no cargó: ${message ?? ''}` : message || 'Cargando el CAS (SymPy)…'
  })

  function render() {
    const { modes: now, vars } = calculator.state
    const isExact = now.mode === 'exact'
    const summary = formatSummary(now)
    write(
      angle,
      ANGLE_UNITS[now.angle].short,
      `Unidad de ángulo: ${ANGLE_UNITS[now.angle].name}. Pulsa para cambiar`,
    )
    write(
      mode,
      isExact ? 'EXACTO' : 'APROX',
      `Resultado ${isExact ? 'exacto' : 'aproximado'}. Pulsa para cambiar`,
    )
    mode.dataset.mode = now.mode
    write(format, summary, `Formato numérico: ${summary}`)
    const count = Object.keys(vars).length
    // With no variables the attribute goes away altogether instead of reading 0.
    if (count) variables.dataset.count = String(count)
    else delete variables.dataset.count
  }

  return { el, render, off }
}

/**
 * The label replaces the text for screen readers, so the two have to change together.
 */
function write(chip: HTMLElement, text: string, label: string) {
  chip.textContent = text
  chip.setAttribute('aria-label', label)
}
