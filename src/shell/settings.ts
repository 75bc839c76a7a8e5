import type { AngleUnit } from '../engines/engine.ts'
import { bus } from './bus.ts'
import { store } from './records/store.ts'
import { setLanguage } from './texts.ts'

export interface Settings {
  theme: string
  layout: 'handheld' | 'desktop'
  fontScale: number
  /** Shared by the whole calculator. */
  angle: AngleUnit
  /** `mode`, `notation` and `digits` are where new app states start from. */
  mode: 'exact' | 'decimal'
  notation: 'auto' | 'fix' | 'sci' | 'eng'
  digits: number
  keySound: boolean
  keyVibrate: boolean
  /** Whether the phone's own keyboard may open on formula fields. */
  osKeyboard: boolean
  lang: string
  /** The app open at the last change; null at home. */
  lastApp: string | null
  showUpcoming: boolean
  homeArea: string
  /** The keypad mode; absent until the user chooses one. */
  kp?: 'full' | 'compact' | 'off' | undefined
}

export const SETTINGS_DEFAULTS: Readonly<Settings> = Object.freeze({
  theme: 'pizarra',
  layout: 'handheld',
  fontScale: 1,
  angle: 'rad',
  mode: 'exact',
  notation: 'auto',
  digits: 12,
  keySound: false,
  keyVibrate: false,
  osKeyboard: false,
  lang: 'es',
  lastApp: null,
  showUpcoming: true,
  homeArea: 'all',
})

export const FONT_SCALES: readonly number[] = Object.freeze([0.85, 1, 1.15, 1.3, 1.5])

/** The colour themes in menu order; the first is the default. */
export const THEMES = Object.freeze([
  { id: 'pizarra', name: 'Grafito · pantalla clara' },
  { id: 'grafito', name: 'Grafito · pantalla oscura' },
  { id: 'plata', name: 'Plata · pantalla clara' },
  { id: 'aurora', name: 'Aurora' },
  { id: 'nord', name: 'Nord' },
])

const isText = (value: unknown) => typeof value === 'string'
const isFlag = (value: unknown) => typeof value === 'boolean'
const oneOf =
  (...values: unknown[]) =>
  (value: unknown) =>
    values.includes(value)

const VALID: { [field in keyof Settings]-?: (value: unknown) => boolean } = {
  theme: isText,
  layout: oneOf('handheld', 'desktop'),
  fontScale: oneOf(...FONT_SCALES),
  angle: oneOf('rad', 'deg', 'grad'),
  mode: oneOf('exact', 'decimal'),
  notation: oneOf('auto', 'fix', 'sci', 'eng'),
  digits: (value) => Number.isInteger(value) && (value as number) >= 0 && (value as number) <= 30,
  keySound: isFlag,
  keyVibrate: isFlag,
  osKeyboard: isFlag,
  lang: isText,
  lastApp: isText,
  showUpcoming: isFlag,
  homeArea: isText,
  kp: oneOf('full', 'compact', 'off'),
}

const place = { is: 'place' } as const
store.keep('settings', {
  fields: { lastApp: place, homeArea: place, layout: place, kp: place, osKeyboard: place },
})

/** A complete record from whatever was saved: what does not fit takes its default, unknown fields stay. */
export function normalizeSettings(value: unknown): Settings {
  const saved = value && typeof value === 'object' ? (value as Record<string, unknown>) : {}
  const settings: Record<string, unknown> = { ...saved }
  for (const [field, isValid] of Object.entries(VALID)) {
    if (!isValid(saved[field])) settings[field] = SETTINGS_DEFAULTS[field as keyof Settings]
  }
  return settings as unknown as Settings
}

/** The settings as they stand; the one way to read them. */
export function currentSettings(): Settings {
  return normalizeSettings(store.get('settings', {}))
}

export function updateSettings(changes: Partial<Settings>): void {
  store.update<Partial<Settings>>('settings', (saved) => ({ ...saved, ...changes }), {})
}

/** Changes the shared angle unit and tells every app; false when there is nothing to change. */
export function setAngleUnit(angle: string): boolean {
  if (!VALID.angle(angle) || angle === currentSettings().angle) return false
  updateSettings({ angle: angle as AngleUnit })
  bus.emit('settings:angle', { angle: angle as AngleUnit })
  return true
}

export function applyFontScale(settings: Settings = currentSettings()): void {
  document.documentElement.style.setProperty('--screen-scale', String(settings.fontScale))
}

/** Shows and saves a theme; an unknown one becomes the default. */
export function applyTheme(id: string): void {
  const theme = (THEMES.find((known) => known.id === id) ?? THEMES[0]!).id
  updateSettings({ theme })
  showTheme(theme)
}

function showTheme(theme: string) {
  document.documentElement.dataset.theme = theme
  bus.emit('theme:change', { theme })
}

/** Shows the settings that another window has changed. */
export function takeOverSettings(): void {
  const { theme, angle } = currentSettings()
  store.takeOver('settings')
  const settings = currentSettings()
  applyFontScale(settings)
  if (settings.theme !== theme) showTheme(settings.theme)
  if (settings.angle !== angle) bus.emit('settings:angle', { angle: settings.angle })
}

export function applySavedTheme(): void {
  applyTheme(currentSettings().theme)
}

export function applySavedLanguage(): void {
  setLanguage(currentSettings().lang)
}
