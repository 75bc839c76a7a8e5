import type { HomeAreaId } from '../../shell/areas.ts'
import type { KeyDef } from '../../shell/keys/model.ts'
import { translate } from '../../shell/texts.ts'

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

/** For the device and all that is on its light screen: the theme `pizarra`. */
export const DEVICE_COLORS = {
  cuerpo: '#31343a',
  cuerpo2: '#22242b',
  borde: '#4a4d54',
  bisel: '#121418',
  lcd: '#fffefb',
  lcd2: '#f3f1ed',
  tinta: '#1f222d',
  tinta2: '#5f636e',
  tintaCuerpo: '#d3d1cb',
  linea: '#dbd9d3',
  acento: '#2144c6',
  acentoSuave: '#dce6ff',
  barra: '#efece7',
  barraTinta: '#313540',
  pestana: '#ffffff',
  tSys: '#363940',
  tOp: '#4a4e59',
  tFn: '#43464e',
  tNum: '#f0ece4',
  tNumBase: '#8b8984',
  tNumTinta: '#20242e',
  /** Light: the ink of dark keys, and of whatever is filled with the accent. */
  tTinta: '#f5f3ef',
  tBorde: '#15171b',
  igual: '#315fdd',
  igualTinta: '#f5f3ef',
  bueno: '#106c3e',
  malo: '#b71532',
  aviso: '#88520c',
  shift: '#fac463',
  alpha: '#86deca',
  cruceta: '#363940',
  anillo: '#191b1f',
  rejMenor: '#e6ecf2',
  rejMayor: '#cbd2d9',
  ejes: '#434753',
  curvas: ['#083ebf', '#9d2f00', '#00846b', '#753372', '#a98a13', '#0a9ccc'] as const,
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
