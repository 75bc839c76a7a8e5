/*
 * Fills one overlay with sections of select boxes, switches and buttons. The settings are read on
 * opening to set the controls; after that a control passes its new value to the function it was
 * built with: the local save, a setter of the settings module, or a service from the caller.
 * Layout, keypad mode and system keyboard go out through those services and are not written here.
 * The exam and reset buttons depend on whether an exam is active, and a reset has to be confirmed
 * in a second overlay.
 */
import '../../styles/panels.css'
import { KEYPAD_MODES, type KeypadMode } from '../device/tools.ts'
import { examController } from '../exam/controller.ts'
import { openExamExit, openExamSetup } from '../exam/dialogs.ts'
import { installState } from '../install.ts'
import type { OverlayHandle, OverlayStack } from '../overlays.ts'
import { eraseEverywhere } from '../records/saving.ts'
import {
  applyFontScale,
  applyTheme,
  currentSettings,
  FONT_SCALES,
  type Settings,
  setAngleUnit,
  THEMES,
  updateSettings,
} from '../settings.ts'
import { LANGUAGES, setLanguage, translate } from '../texts.ts'
import { ElementBuilder as h } from '../ui/dom.ts'
import { VERSION } from '../version.ts'

/**
 * A stored number that is not among these is shown as 12, but stays stored until the user picks
 * another.
 */
const DIGIT_CHOICES = [4, 6, 8, 10, 12, 15, 20, 30]

export interface SettingsServices {
  overlays: OverlayStack
  setLayout(layout: Settings['layout']): void
  setKeypadMode(mode: KeypadMode): void
  setOsKeyboard(allowed: boolean): void
  openHelp(): void
  openManual(): void
}

/**
 * Looked up at the call, so the labels come in the language that holds when the panel is built; a
 * constant filled at load would keep the first one.
 */
const t = (key: string) => translate(`settings.${key}`)
/**
 * Pairs for selectRow, in the order in which the keys are written: { rad: 'angleRad' } gives
 * ['rad', t('angleRad')].
 */
const named = <Value extends string>(keys: Record<Value, string>) =>
  (Object.keys(keys) as Value[]).map((value) => [value, t(keys[value])] as const)

/** The panel in which every setting is changed; each change holds at once. */
export function openSettings(services: SettingsServices): OverlayHandle {
  const overlay = services.overlays.open({ title: t('title'), className: 'ov-settings' })
  const settings = currentSettings()

  // Ties the type of the value to its field. applyFontScale gets no value, so the update has to
  // come before it; it runs after other fields too.
  const save = <Field extends keyof Settings>(field: Field, value: Settings[Field]) => {
    updateSettings({ [field]: value })
    applyFontScale()
  }
  const flag = (field: 'showUpcoming' | 'keySound' | 'keyVibrate', note?: string) =>
    checkRow(t(field), settings[field], (checked) => save(field, checked), note)

  overlay.body.append(
    section('appearance', [
      selectRow(
        t('theme'),
        THEMES.map(({ id, name }) => [id, name]),
        settings.theme,
        applyTheme,
      ),
      selectRow(
        t('layout'),
        named({ handheld: 'layoutHandheld', desktop: 'layoutDesktop' }),
        settings.layout,
        services.setLayout,
      ),
      selectRow(
        t('fontScale'),
        FONT_SCALES.map((scale) => [scale, `${Math.round(scale * 100)} %`]),
        settings.fontScale,
        (scale) => save('fontScale', scale),
      ),
      flag('showUpcoming'),
    ]),
    section('calc', [
      selectRow(
        t('angle'),
        named({ rad: 'angleRad', deg: 'angleDeg', grad: 'angleGrad' }),
        settings.angle,
        setAngleUnit,
      ),
      selectRow(t('mode'), named({ exact: 'modeExact', decimal: 'modeDecimal' }), settings.mode, (mode) =>
        save('mode', mode),
      ),
      selectRow(
        t('notation'),
        named({ auto: 'notationAuto', fix: 'notationFix', sci: 'notationSci', eng: 'notationEng' }),
        settings.notation,
        (notation) => save('notation', notation),
      ),
      selectRow(
        t('digits'),
        DIGIT_CHOICES.map((digits) => [digits, String(digits)]),
        DIGIT_CHOICES.includes(settings.digits) ? settings.digits : 12,
        (digits) => save('digits', digits),
      ),
      h('p.note', {}, t('defaultsNote')),
    ]),
    section('keys', [
      selectRow(
        t('keypad'),
        KEYPAD_MODES.map(({ id, name }) => [id, name]),
        settings.kp ?? 'full',
        services.setKeypadMode,
      ),
      flag('keySound'),
      flag('keyVibrate', 'vibrate' in navigator ? undefined : t('vibrateNA')),
      checkRow(t('osKeyboard'), settings.osKeyboard, services.setOsKeyboard, (checked) =>
        t(checked ? 'osKeyboardNoteOn' : 'osKeyboardNote'),
      ),
    ]),
    section('language', [
      selectRow(
        t('language'),
        LANGUAGES.map(({ id, name }) => [id, name]),
        settings.lang,
        (lang) => {
          save('lang', lang)
          setLanguage(lang)
        },
      ),
    ]),
    section('exam', [examButton(services.overlays)]),
    ...(installState.running ? [] : [section('install', installOffer())]),
    section('about', [
      h('p', {}, `Tavelo CAS v${VERSION}`),
      h('p.note', {}, t('author')),
      h('.row', {}, button(t('help'), services.openHelp), button(t('manual'), services.openManual)),
    ]),
    section('reset', resetButton(services.overlays)),
  )
  // The first select is that of the theme, so the keyboard starts at the top of the panel.
  overlay.body.querySelector('select')?.focus()
  return overlay
}

function examButton(overlays: OverlayStack) {
  // The state is asked for again at the click, so the dialog fits that moment and not the one when
  // the button was built.
  const open = () => (examController.isActive() ? openExamExit : openExamSetup)(overlays)
  return button(t(examController.isActive() ? 'examStop' : 'examStart'), open)
}

/**
 * Three cases: installed hides the button and says so; available shows it with an empty note;
 * neither hides it and says that it cannot be done.
 */
function installOffer() {
  const note = h('p.note')
  const offer = button(t('installBtn'), async () => {
    await installState.prompt()
    refresh()
  })
  function refresh() {
    // Read afresh at each call, since the answer to the prompt may have changed both.
    const { installed, available } = installState
    offer.hidden = installed || !available
    note.textContent = installed ? t('installed') : available ? '' : t('installNA')
  }
  refresh()
  return [offer, note]
}

/**
 * Whether an exam locks the button is settled when the panel is built; the note then tells why it
 * is disabled.
 */
function resetButton(overlays: OverlayStack) {
  const locked = examController.isActive()
  const open = button(t('resetBtn'), () => confirmReset(overlays), 'btn danger')
  open.disabled = locked
  return locked ? [open, h('p.note', {}, t('resetExam'))] : [open]
}

function confirmReset(overlays: OverlayStack) {
  const overlay = overlays.open({ title: t('reset'), className: 'ov-reset' })
  // The function is passed on without its overlay, so it must work without `this`.
  const cancel = button(t('cancel'), overlay.close)
  const erase = () => {
    eraseEverywhere()
    // Loading the page again drops what it still holds in memory, which erasing the records alone
    // would leave.
    location.reload()
  }
  overlay.body.append(
    h('p', {}, t('resetConfirm')),
    h('.row', {}, cancel, button(t('resetYes'), erase, 'btn danger')),
  )
  // With the focus here, a hasty Enter cancels and does not erase.
  cancel.focus()
}

function section(title: string, rows: HTMLElement[]) {
  return h('section.set-section', {}, h('h3', {}, t(title)), rows)
}

/**
 * The type keeps it from submitting a form. A className replaces the default, so it has to name
 * 'btn' itself.
 */
function button(label: string, onclick: () => void, className = 'btn') {
  return h('button', { type: 'button', class: className, onclick }, label)
}

/**
 * The choice is found by its index, because the DOM gives the value of an option as text: the
 * third of the digit choices comes back as the number 8, not '8'. The options must therefore stay
 * in the order of `choices`.
 */
function selectRow<T extends string | number>(
  label: string,
  choices: readonly (readonly [T, string])[],
  current: T,
  choose: (value: T) => unknown,
) {
  const select = h(
    'select.field',
    { 'aria-label': label, onchange: () => choose(choices[select.selectedIndex]![0]) },
    choices.map(([value, text]) => h('option', { value, selected: value === current }, text)),
  )
  return h('label.set-row', {}, label, select)
}

/** A switch; its note may depend on how it stands. */
function checkRow(
  label: string,
  checked: boolean,
  choose: (checked: boolean) => void,
  note?: string | ((checked: boolean) => string),
) {
  const remark = h('small.note')
  const refresh = () => {
    remark.textContent = typeof note === 'function' ? note(box.checked) : (note ?? '')
  }
  const box = h('input.switch', {
    type: 'checkbox',
    checked,
    // The new value goes out first; the note then follows the box itself, not the stored setting.
    onchange: () => {
      choose(box.checked)
      refresh()
    },
  })
  // Has to come after `box` is made, since refresh reads it when the note is a function.
  refresh()
  return h(
    'label.set-row',
    {},
    box,
    h('span', {}, label, note !== undefined && ' ', note !== undefined && remark),
  )
}
