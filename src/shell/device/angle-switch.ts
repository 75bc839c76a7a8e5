/*
 * Draws the three angle units as a radio group and keeps it in step with the setting. A click or
 * an arrow key goes through `choose`, which changes the setting; `refresh`, subscribed to the
 * settings, redraws from the stored state and also sets the unit in use for the numeric engine. A
 * unit given through `setOwn` takes precedence, and choices then only show its reason.
 */
import type { AngleUnit } from '../../engines/engine.ts'
import { setAngleInUse } from '../../engines/numeric/angle-in-use.ts'
import type { OwnAngles } from '../apps/own-angles.ts'
import { store } from '../records/store.ts'
import { currentSettings, setAngleUnit } from '../settings.ts'
import { announceText } from '../ui/announce.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { toast } from '../ui/toast.ts'
import { playKeyFeedback } from './feedback.ts'

/**
 * The position here is also the index of the button and the value of `--ang-i`.
 */
const ANGLE_UNITS: readonly { id: AngleUnit; short: string; name: string; hint: string }[] = [
  { id: 'rad', short: 'RAD', name: 'Radianes', hint: 'una vuelta = 2π rad' },
  { id: 'deg', short: 'DEG', name: 'Grados sexagesimales', hint: 'una vuelta = 360°' },
  { id: 'grad', short: 'GRA', name: 'Gradianes', hint: 'una vuelta = 400 grad' },
]

const STEPS: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/**
 * The switch for the angle unit that the whole calculator shares; it follows the setting, whoever changes it. Where angles
 * are in a unit of their own, it shows that one, keeps the setting and says why.
 */
export function createAngleSwitch() {
  let own: OwnAngles | undefined
  const buttons = ANGLE_UNITS.map(({ id, short, name, hint }) => {
    const title = `Medida angular: ${name} (${hint})`
    return h(
      'button',
      {
        type: 'button',
        role: 'radio',
        title,
        'aria-label': title,
        // Keeps the focus where it was, so that a click does not take it from a field.
        onmousedown: (event: Event) => event.preventDefault(),
        onclick: () => choose(id),
      },
      short,
    )
  })
  const el = h('.sb-angle', { role: 'radiogroup', 'aria-label': 'Medida angular', onkeydown: step }, buttons)

  // Gives -1 where the unit is none of the three; `refresh` then checks no button.
  const selected = () => ANGLE_UNITS.findIndex(({ id }) => id === (own ? own.unit : currentSettings().angle))

  function step(event: KeyboardEvent) {
    const by = STEPS[event.key]
    if (!by) return
    event.preventDefault()
    event.stopPropagation()
    if (own) return toast(own.why)
    // Goes round at the ends: right from `grad` gives (2 + 1 + 3) % 3 = 0, which is `rad`.
    const next = (selected() + by + ANGLE_UNITS.length) % ANGLE_UNITS.length
    choose(ANGLE_UNITS[next]!.id)
    buttons[next]!.focus()
  }

  function choose(id: AngleUnit) {
    if (own) return toast(own.why)
    // A refused change makes no click and is not announced.
    if (!setAngleUnit(id)) return
    playKeyFeedback()
    announceText(`Medida angular: ${ANGLE_UNITS[selected()]!.name}`)
  }

  function refresh() {
    const current = selected()
    setAngleInUse(own?.unit ?? currentSettings().angle)
    el.style.setProperty('--ang-i', String(current))
    el.dataset.unit = ANGLE_UNITS[current]?.id ?? 'none'
    el.classList.toggle('is-own', Boolean(own))
    buttons.forEach((button, index) => {
      button.ariaChecked = String(index === current)
      // One button stays reachable with Tab, the first if none is checked.
      button.tabIndex = index === Math.max(0, current) ? 0 : -1
    })
  }

  refresh()
  store.subscribe('settings', refresh)
  return {
    el,
    /** What angles are in where the user is now; nothing, where they follow the switch. */
    setOwn(angles?: OwnAngles) {
      own = angles
      refresh()
    },
  }
}
