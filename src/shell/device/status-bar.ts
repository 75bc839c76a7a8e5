/*
 * Builds the status bar once and returns its element together with the setters and slots through
 * which the shell changes it. The setters write into elements created here, so nothing is built
 * again when the app, the modifiers or the engine status change. The clock runs by itself from the
 * moment of creation.
 */
import type { EngineStatus } from '../bus.ts'
import type { Modifiers } from '../keys/modifiers.ts'
import { translate } from '../texts.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { iconButton, iconKeyboard } from '../ui/icons.ts'
import { createAngleSwitch } from './angle-switch.ts'

/**
 * The clock shows minutes but no seconds, so it may lag behind a new minute by up to about 20
 * seconds.
 */
const CLOCK_MS = 20_000

/** The line above the screen: where one is, what is armed, and whether the machine is ready. */
export function createStatusBar() {
  const app = h('span.sb-app', {}, translate('shell.home'))
  const shift = h('span.sb-mod.sb-shift', { title: translate('shell.shiftOn') }, '⇧')
  const alpha = h('span.sb-mod.sb-alpha', { title: translate('shell.alphaOn') }, 'α')
  // The three slots start empty and are returned, so that the caller can fill them without knowing
  // their order in the bar.
  const examSlot = h('span.sb-slot')
  const offlineSlot = h('span.sb-slot')
  const savingSlot = h('span.sb-slot')
  const skbBtn = iconButton(iconKeyboard, 'Súper teclado (shift + alpha)', {
    className: 'sb-skb',
    pressed: false,
  })
  // Keeps a mouse press from moving the focus to this button, so typing goes on where it was.
  skbBtn.addEventListener('mousedown', (event) => event.preventDefault())
  const angles = createAngleSwitch()
  const cas = h('span.sb-cas', {}, 'CAS')
  const clock = h('time.sb-clock')

  // By hand: asking for the Spanish form makes the browser load its language data, a tenth of the whole start.
  const twoDigits = (value: number) => String(value).padStart(2, '0')
  // Local time with both parts padded: five past nine becomes 09:05.
  function showTime() {
    const now = new Date()
    clock.textContent = `${twoDigits(now.getHours())}:${twoDigits(now.getMinutes())}`
  }
  // The interval fires first after a whole period; without this call the clock would be blank
  // until then.
  showTime()
  setInterval(showTime, CLOCK_MS)

  return {
    el: h(
      '.statusbar',
      {},
      app,
      shift,
      alpha,
      examSlot,
      h('span.sb-spacer'),
      angles.el,
      skbBtn,
      savingSlot,
      offlineSlot,
      cas,
      clock,
    ),
    examSlot,
    offlineSlot,
    savingSlot,
    skbBtn,
    setApp(name: string) {
      app.textContent = name
    },
    setOwnAngles: angles.setOwn,
    // `on` and `lock` are set apart from each other, straight from the modifiers, so a call also
    // clears what no longer holds.
    setMods(modifiers: Readonly<Modifiers>) {
      shift.classList.toggle('on', modifiers.shift)
      shift.classList.toggle('lock', modifiers.shiftLock)
      alpha.classList.toggle('on', modifiers.alpha)
      alpha.classList.toggle('lock', modifiers.alphaLock)
    },
    // A block wins over the engine's own status. The value shown also completes the text key, so a
    // new status needs a `shell.cas.` text of its own.
    setCas(status: EngineStatus, blocked = false) {
      const shown = blocked ? 'blocked' : status
      cas.dataset.status = shown
      cas.title = translate(`shell.cas.${shown}`)
    },
  }
}
