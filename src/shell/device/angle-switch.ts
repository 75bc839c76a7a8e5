import type { AngleUnit } from '../../engines/engine.ts'
import { currentSettings, setAngleUnit } from '../settings.ts'
import { store } from '../store.ts'
import { announceText } from '../ui/announce.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { playKeyFeedback } from './feedback.ts'

const ANGLE_UNITS: readonly { id: AngleUnit; short: string; name: string; hint: string }[] = [
  { id: 'rad', short: 'RAD', name: 'Radianes', hint: 'una vuelta = 2π rad' },
  { id: 'deg', short: 'DEG', name: 'Grados sexagesimales', hint: 'una vuelta = 360°' },
  { id: 'grad', short: 'GRA', name: 'Gradianes', hint: 'una vuelta = 400 grad' },
]

const STEPS: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/** The switch for the angle unit that the whole calculator shares; it follows the setting, whoever changes it. */
export function createAngleSwitch(): HTMLElement {
  const buttons = ANGLE_UNITS.map(({ id, short, name, hint }) => {
    const title = `Medida angular: ${name} (${hint})`
    return h(
      'button',
      {
        type: 'button',
        role: 'radio',
        title,
        'aria-label': title,
        onmousedown: (event: Event) => event.preventDefault(),
        onclick: () => choose(id),
      },
      short,
    )
  })
  const el = h('.sb-angle', { role: 'radiogroup', 'aria-label': 'Medida angular', onkeydown: step }, buttons)

  const selected = () =>
    Math.max(
      0,
      ANGLE_UNITS.findIndex(({ id }) => id === currentSettings().angle),
    )

  function step(event: KeyboardEvent) {
    const by = STEPS[event.key]
    if (!by) return
    event.preventDefault()
    event.stopPropagation()
    const next = (selected() + by + ANGLE_UNITS.length) % ANGLE_UNITS.length
    choose(ANGLE_UNITS[next]!.id)
    buttons[next]!.focus()
  }

  function choose(id: AngleUnit) {
    if (!setAngleUnit(id)) return
    playKeyFeedback()
    announceText(`Medida angular: ${ANGLE_UNITS[selected()]!.name}`)
  }

  function refresh() {
    const current = selected()
    el.style.setProperty('--ang-i', String(current))
    el.dataset.unit = ANGLE_UNITS[current]!.id
    buttons.forEach((button, index) => {
      button.ariaChecked = String(index === current)
      button.tabIndex = index === current ? 0 : -1
    })
  }

  refresh()
  store.subscribe('settings', refresh)
  return el
}
