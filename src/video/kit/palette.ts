import type { HomeAreaId } from '../../shell/areas.ts'
import type { KeyDef } from '../../shell/keys/model.ts'
import { translate } from '../../shell/texts.ts'
import themeSheet from '../../styles/themes.css?raw'

/** For all that stands on the dark frame. Gold (`oro`) marks what the narration points at. */
export const VIDEO_COLORS = {
  ink: '#e9f0f2',
  mut: '#8fa3aa',
  bg: '#0c1012',
  bg2: '#151c20',
  panel: '#182126',
  panel2: '#222e34',
  linea: '#33434b',
  acento: '#3ec6b4',
  oro: '#f2a541',
  bueno: '#5fd68b',
  malo: '#ff6b6b',
  shift: '#fac463',
  alpha: '#86deca',
  blanco: '#ffffff',
  negro: '#000000',
  sombra: 'rgba(0,0,0,.45)',
  velo: 'rgba(12,16,18,.62)',
  /** As on the home screen: dark enough to carry a white icon. */
  area: {
    general: '#3860ac',
    graficas: '#a04037',
    algebra: '#754d9e',
    geometria: '#037649',
    calculo: '#905203',
    discreta: '#06717a',
    estadistica: '#973f6e',
    numerico: '#4d7002',
    aplicadas: '#006b98',
  } satisfies Record<HomeAreaId, string>,
  p1: '#5b9dff',
  p2: '#ff7a66',
  p3: '#5fd68b',
  p4: '#c792ea',
  p5: '#f5cf55',
  p6: '#4fd3ea',
}

/** The token of the style sheet behind each colour of the device and of all that is on its light screen. */
const TOKENS = {
  cuerpo: 'device-body',
  cuerpo2: 'device-body-2',
  borde: 'device-edge',
  tintaCuerpo: 'device-ink',
  bisel: 'bezel',
  lcd: 'lcd-bg',
  tinta: 'ink',
  tinta2: 'muted',
  linea: 'line',
  barra: 'statusbar-bg',
  barraTinta: 'statusbar-ink',
  pestana: 'statusbar-tab',
  tSys: 'key-sys-bg',
  tOp: 'key-op-bg',
  tFn: 'key-fn-bg',
  tNum: 'key-num-bg',
  tNumBase: 'key-shade',
  tBorde: 'key-shade',
  tNumTinta: 'key-num-ink',
  tTinta: 'key-ink',
  igual: 'key-enter-bg',
  igualTinta: 'accent-ink',
  shift: 'key-shift',
  alpha: 'key-alpha',
  cruceta: 'dpad-bg',
  anillo: 'dpad-ring',
  rejMenor: 'plot-grid-minor',
  rejMayor: 'plot-grid-major',
  ejes: 'plot-axis',
  lcd2: 'surface-2',
  acento: 'accent',
  acentoSuave: 'accent-soft',
  bueno: 'good',
  malo: 'bad',
  aviso: 'warn',
}

type Six = readonly [string, string, string, string, string, string]

/** A theme's own colours. */
export function themeColors(id: string) {
  const rules = themeSheet.slice(themeSheet.indexOf(`[data-theme="${id}"]`))
  const token = (name: string) => new RegExp(`--${name}:\\s*(#\\w+)`).exec(rules)![1]!
  const colors = Object.entries(TOKENS).map(([role, name]) => [role, token(name)])
  return {
    ...(Object.fromEntries(colors) as Record<keyof typeof TOKENS, string>),
    curvas: [1, 2, 3, 4, 5, 6].map((i) => token(`plot-${i}`)) as unknown as Six,
  }
}

/** The usual theme. Its keys stand on a shade that the style sheet makes by blending. */
export const DEVICE_COLORS = {
  ...themeColors('pizarra'),
  tNumBase: '#8b8984',
  tBorde: '#15171b',
  igualTinta: '#f5f3ef',
  metal: '#8a9099',
  camara: '#2c3340',
}

/** The role that colours each kind of key; any other kind is a `tSys`. */
export const KEY_KIND_COLORS: Partial<Record<KeyDef['kind'], 'tNum' | 'tOp' | 'tFn' | 'igual'>> = {
  num: 'tNum',
  op: 'tOp',
  fn: 'tFn',
  enter: 'igual',
}

/** Paints mock-ups in another theme's colours. */
export function withDeviceColors(colors: Partial<typeof DEVICE_COLORS>, paint: () => void): void {
  const usual = { ...DEVICE_COLORS }
  Object.assign(DEVICE_COLORS, colors)
  try {
    paint()
  } finally {
    Object.assign(DEVICE_COLORS, usual)
  }
}

/** The rainbow, from red to violet. */
export const RAYOS = ['#ff6b6b', '#f2a541', '#f5d95a', '#5fd68b', '#4fb4f0', '#b48cf2'] as const

/** Text in `matI` is slanted by itself. The last four are the typesetter's own. */
export const FUENTES = {
  ui: '"IBM Plex Sans Variable", KaTeX_Main, sans-serif',
  mono: '"IBM Plex Mono", "IBM Plex Sans Variable", KaTeX_Main, monospace',
  mat: 'KaTeX_Main, "IBM Plex Sans Variable", serif',
  matI: 'KaTeX_Math, KaTeX_Main, serif',
  matBig: 'KaTeX_Size2, KaTeX_Main, serif',
  matHuge: 'KaTeX_Size4, KaTeX_Main, serif',
  matScript: 'KaTeX_Caligraphic, serif',
  matDouble: 'KaTeX_AMS, serif',
}

/** The line at the foot of the device. */
export const CREDITO = translate('settings.author')

/** The only web address that the film shows is the one that it came from, as one types it. */
export function siteAddress(): string {
  const { host, pathname } = new URL('.', document.baseURI)
  return host + pathname.replace(/\/$/, '')
}

/** The colour a fraction `t` of the way from one to another; and a colour made translucent. */
export { mixColors as vtMixColor, withAlpha } from '../../kit/plot/theme-colors.ts'
