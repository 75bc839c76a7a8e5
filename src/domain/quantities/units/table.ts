import type { NamedDimension } from '../dimensions.ts'

export type UnitSystem =
  | 'SI'
  | 'usada con el SI'
  | 'anglosajón'
  | 'CGS'
  | 'técnico'
  | 'atómico'
  | 'astronómico'
  | 'tradicional'
  | 'informático'
  | 'otra'

/** What a unit measures on its scale: a temperature counted from a shifted zero, or a difference of temperatures. */
export type TemperatureKind = 'abs' | 'delta'

interface UnitTraits {
  /** Takes every SI prefix. */
  prefixes?: true
  /** Takes the binary prefixes too. */
  binary?: true
  /** The SI value of the scale's zero. */
  offset?: number
  kind?: TemperatureKind
  /** Of a unit whose symbol is a word: the word behind any number but 1. */
  plural?: string
}

/** The first symbol is the one that results show; the others are further ways to type it. */
export type UnitRow = readonly [
  symbols: string,
  dimension: NamedDimension,
  factor: number,
  name: string,
  system: UnitSystem,
  traits?: UnitTraits,
]

/** The SI prefixes: symbol, factor, Spanish name. Micro is typed in three ways, and shown in the first. */
export const SI_PREFIXES: readonly (readonly [string, number, string])[] = [
  ['Q', 1e30, 'quetta'],
  ['R', 1e27, 'ronna'],
  ['Y', 1e24, 'yotta'],
  ['Z', 1e21, 'zetta'],
  ['E', 1e18, 'exa'],
  ['P', 1e15, 'peta'],
  ['T', 1e12, 'tera'],
  ['G', 1e9, 'giga'],
  ['M', 1e6, 'mega'],
  ['k', 1e3, 'kilo'],
  ['h', 100, 'hecto'],
  ['da', 10, 'deca'],
  ['d', 0.1, 'deci'],
  ['c', 0.01, 'centi'],
  ['m', 1e-3, 'mili'],
  ['µ', 1e-6, 'micro'],
  ['μ', 1e-6, 'micro'],
  ['u', 1e-6, 'micro'],
  ['n', 1e-9, 'nano'],
  ['p', 1e-12, 'pico'],
  ['f', 1e-15, 'femto'],
  ['a', 1e-18, 'atto'],
  ['z', 1e-21, 'zepto'],
  ['y', 1e-24, 'yocto'],
  ['r', 1e-27, 'ronto'],
  ['q', 1e-30, 'quecto'],
]

export const BINARY_PREFIXES: readonly (readonly [string, number, string])[] = [
  ['Ki', 2 ** 10, 'kibi'],
  ['Mi', 2 ** 20, 'mebi'],
  ['Gi', 2 ** 30, 'gibi'],
  ['Ti', 2 ** 40, 'tebi'],
  ['Pi', 2 ** 50, 'pebi'],
  ['Ei', 2 ** 60, 'exbi'],
  ['Zi', 2 ** 70, 'zebi'],
  ['Yi', 2 ** 80, 'yobi'],
]

/**
 * Nobody means a prefixed form by these: mt is a slip for the metre, hs are hours, Tm/A belongs to μ₀, dB is the decibel, and
 * hbar Planck's constant.
 */
export const MISREAD_FORMS: ReadonlySet<string> = new Set('mt hs ht dat Pt Ra Tm dB hbar'.split(' '))

/** Names that stand for a composed unit, or for a unit under the symbol that people type. */
export const COMPOUND_ALIASES: Readonly<Record<string, string>> = {
  Nm: 'N*m',
  kNm: 'kN*m',
  Pas: 'Pa*s',
  Tm: 'T*m',
  kgK: 'kg*K',
  KgK: 'kg*K',
  molK: 'mol*K',
  kph: 'km/h',
  kmh: 'km/h',
  fpm: 'ft/min',
  bps: 'bit/s',
  kbps: 'kbit/s',
  Mbps: 'Mbit/s',
  Gbps: 'Gbit/s',
  gpm: 'gal/min',
  cfm: 'ft^3/min',
  cfs: 'ft^3/s',
  mpg: 'mi/gal',
  psf: 'lbf/ft^2',
  pcf: 'lb/ft^3',
  m2: 'm^2',
  m3: 'm^3',
  km2: 'km^2',
  dm2: 'dm^2',
  dm3: 'dm^3',
  cm2: 'cm^2',
  cm3: 'cm^3',
  mm2: 'mm^2',
  mm3: 'mm^3',
  s2: 's^2',
  seg: 's',
  sg: 's',
  hr: 'h',
  hrs: 'h',
  hs: 'h',
  kms: 'km',
  cms: 'cm',
  mt: 'm',
  mts: 'm',
  kgs: 'kg',
  Kg: 'kg',
  KG: 'kg',
  Km: 'km',
  KW: 'kW',
  KWh: 'kWh',
  KJ: 'kJ',
  KN: 'kN',
  KV: 'kV',
  KeV: 'keV',
  KVA: 'kVA',
  KΩ: 'kΩ',
  KB: 'kB',
  KHz: 'kHz',
  KPa: 'kPa',
  Kcal: 'kcal',
  HP: 'hp',
  mcg: 'µg',
  has: 'ha',
  gr: 'g',
  grs: 'g',
  lt: 'L',
  Lt: 'L',
  lts: 'L',
  lbs: 'lb',
  inch: 'in',
  ton: 't',
  uma: 'u',
  dia: 'd',
  yr: 'a',
  siemens: 'S',
  gauss: 'G',
  poise: 'P',
}

/** Words for a unit besides the name that the table gives it; without accents, in the singular. */
export const OTHER_NAMES = {
  kilo: 'kg',
  joule: 'J',
  watt: 'W',
  volt: 'V',
  ampere: 'A',
  coulomb: 'C',
  hertz: 'Hz',
  grado: '°',
  celsius: '°C',
  centigrado: '°C',
  fahrenheit: '°F',
  barril: 'bbl',
}

const inch = 0.0254
const foot = 0.3048
const pound = 0.45359237
const poundForce = 4.4482216152605
const gallon = 0.003785411784
const imperialGallon = 0.00454609
const gravity = 9.80665
const atmosphere = 101325
const btu = 1055.05585262
const horsepower = 550 * foot * poundForce
const day = 86400
const year = 365.25 * day
const lightSpeed = 299792458
const electronVolt = 1.602176634e-19
const turn = 2 * Math.PI
const prefixes = { prefixes: true } as const
const mercury = 133.322387415
const water = gravity

/** Every unit with a definition of its own, by what it measures. */
export const UNIT_TABLE: readonly UnitRow[] = [
  ['m', 'L', 1, 'metro', 'SI', prefixes],
  ['Å angstrom', 'L', 1e-10, 'ángstrom', 'usada con el SI'],
  ['in', 'L', inch, 'pulgada', 'anglosajón'],
  ['ft', 'L', foot, 'pie', 'anglosajón'],
  ['yd', 'L', 3 * foot, 'yarda', 'anglosajón'],
  ['mi', 'L', 5280 * foot, 'milla', 'anglosajón'],
  ['nmi', 'L', 1852, 'milla náutica', 'usada con el SI'],
  ['thou', 'L', inch / 1000, 'milésima de pulgada', 'anglosajón'],
  ['ftm', 'L', 6 * foot, 'braza (fathom)', 'anglosajón'],
  ['ch', 'L', 66 * foot, 'cadena (chain)', 'anglosajón'],
  ['rod', 'L', 16.5 * foot, 'vara inglesa (rod)', 'anglosajón'],
  ['fur', 'L', 660 * foot, 'estadio (furlong)', 'anglosajón'],
  ['hand', 'L', 4 * inch, 'palmo inglés (hand)', 'anglosajón'],
  ['ftUS', 'L', 1200 / 3937, 'pie topográfico de EE. UU.', 'anglosajón'],
  ['cable', 'L', 185.2, 'cable (décima de milla náutica)', 'otra'],
  ['vara', 'L', 0.8, 'vara (80 cm)', 'tradicional', { plural: 'varas' }],
  ['legua', 'L', 5000, 'legua (5 km)', 'tradicional', { plural: 'leguas' }],
  ['au ua UA', 'L', 149597870700, 'unidad astronómica', 'astronómico'],
  ['ly al', 'L', lightSpeed * year, 'año luz', 'astronómico'],
  ['pc', 'L', (149597870700 * 648000) / Math.PI, 'pársec', 'astronómico', prefixes],
  ['bohr', 'L', 5.29177210544e-11, 'radio de Bohr', 'atómico'],

  ['are', 'area', 100, 'área', 'usada con el SI'],
  ['ha', 'area', 1e4, 'hectárea', 'usada con el SI'],
  ['acre', 'area', 43560 * foot ** 2, 'acre', 'anglosajón'],
  ['fanegada', 'area', 6400, 'fanegada (10 000 varas²)', 'tradicional', { plural: 'fanegadas' }],
  ['barn', 'area', 1e-28, 'barn', 'usada con el SI'],
  ['darcy', 'area', 1e-7 / atmosphere, 'darcy', 'otra'],
  ['mD', 'area', 1e-10 / atmosphere, 'milidarcy', 'otra'],
  ['cmil', 'area', (Math.PI / 4) * (inch / 1000) ** 2, 'mil circular', 'anglosajón'],

  ['L l', 'vol', 1e-3, 'litro', 'usada con el SI', prefixes],
  ['cc', 'vol', 1e-6, 'centímetro cúbico', 'otra'],
  ['stere', 'vol', 1, 'estéreo', 'otra'],
  ['gal', 'vol', gallon, 'galón (EE. UU.)', 'anglosajón'],
  ['qt', 'vol', gallon / 4, 'cuarto de galón (EE. UU.)', 'anglosajón'],
  ['pt', 'vol', gallon / 8, 'pinta (EE. UU.)', 'anglosajón'],
  ['cup', 'vol', gallon / 16, 'taza (EE. UU.)', 'anglosajón'],
  ['gill', 'vol', gallon / 32, 'gill (EE. UU.)', 'anglosajón'],
  ['floz', 'vol', gallon / 128, 'onza líquida (EE. UU.)', 'anglosajón'],
  ['tbsp', 'vol', gallon / 256, 'cucharada (EE. UU.)', 'anglosajón'],
  ['tsp', 'vol', gallon / 768, 'cucharadita (EE. UU.)', 'anglosajón'],
  ['galUK', 'vol', imperialGallon, 'galón imperial', 'anglosajón'],
  ['qtUK', 'vol', imperialGallon / 4, 'cuarto de galón imperial', 'anglosajón'],
  ['ptUK', 'vol', imperialGallon / 8, 'pinta imperial', 'anglosajón'],
  ['flozUK', 'vol', imperialGallon / 160, 'onza líquida imperial', 'anglosajón'],
  ['bbl', 'vol', 42 * gallon, 'barril de petróleo', 'anglosajón'],
  ['bu', 'vol', 2150.42 * inch ** 3, 'bushel (EE. UU.)', 'anglosajón'],
  ['buUK', 'vol', 8 * imperialGallon, 'bushel imperial', 'anglosajón'],
  ['pk', 'vol', (2150.42 * inch ** 3) / 4, 'peck (EE. UU.)', 'anglosajón'],

  ['kg', 'M', 1, 'kilogramo', 'SI'],
  ['g', 'M', 1e-3, 'gramo', 'SI', prefixes],
  ['t', 'M', 1000, 'tonelada', 'usada con el SI', prefixes],
  ['quintal', 'M', 100, 'quintal métrico', 'otra', { plural: 'quintales' }],
  ['lb', 'M', pound, 'libra', 'anglosajón'],
  ['oz', 'M', pound / 16, 'onza', 'anglosajón'],
  ['dr', 'M', pound / 256, 'dracma', 'anglosajón'],
  ['ozt', 'M', 0.0311034768, 'onza troy', 'anglosajón'],
  ['dwt', 'M', 0.00155517384, 'pennyweight', 'anglosajón'],
  ['grain', 'M', pound / 7000, 'grano', 'anglosajón'],
  ['ct', 'M', 2e-4, 'quilate métrico', 'otra'],
  ['shton', 'M', 2000 * pound, 'tonelada corta (EE. UU.)', 'anglosajón'],
  ['lgton', 'M', 2240 * pound, 'tonelada larga (Reino Unido)', 'anglosajón'],
  ['cwt', 'M', 100 * pound, 'quintal corto (EE. UU.)', 'anglosajón'],
  ['cwtUK', 'M', 112 * pound, 'quintal largo (Reino Unido)', 'anglosajón'],
  ['slug', 'M', poundForce / foot, 'slug', 'anglosajón'],
  ['stone', 'M', 14 * pound, 'stone', 'anglosajón'],
  ['utm', 'M', gravity, 'unidad técnica de masa', 'técnico'],
  ['arroba', 'M', 12.5, 'arroba (12.5 kg)', 'tradicional', { plural: 'arrobas' }],
  ['u', 'M', 1.66053906892e-27, 'unidad de masa atómica', 'usada con el SI'],
  ['Da', 'M', 1.66053906892e-27, 'dalton', 'usada con el SI', prefixes],
  ['me', 'M', 9.1093837139e-31, 'masa del electrón', 'atómico'],

  ['s', 'T', 1, 'segundo', 'SI', prefixes],
  ['min', 'T', 60, 'minuto', 'usada con el SI'],
  ['h', 'T', 3600, 'hora', 'usada con el SI'],
  ['d', 'T', day, 'día', 'usada con el SI'],
  ['semana', 'T', 7 * day, 'semana', 'otra', { plural: 'semanas' }],
  ['quincena', 'T', 15 * day, 'quincena (15 días)', 'otra', { plural: 'quincenas' }],
  ['mes', 'T', year / 12, 'mes (doceavo de año)', 'otra', { plural: 'meses' }],
  ['trimestre', 'T', year / 4, 'trimestre', 'otra', { plural: 'trimestres' }],
  ['semestre', 'T', year / 2, 'semestre', 'otra', { plural: 'semestres' }],
  ['a', 'T', year, 'año (365.25 días)', 'astronómico'],
  ['lustro', 'T', 5 * year, 'lustro', 'otra', { plural: 'lustros' }],
  ['década decada', 'T', 10 * year, 'década', 'otra', { plural: 'décadas' }],
  ['siglo', 'T', 100 * year, 'siglo', 'otra', { plural: 'siglos' }],
  ['milenio ka', 'T', 1e3 * year, 'milenio', 'otra', { plural: 'milenios' }],
  ['Ma', 'T', 1e6 * year, 'millón de años', 'otra'],
  ['Ga', 'T', 1e9 * year, 'mil millones de años', 'otra'],
  ['diasid', 'T', 86164.0905, 'día sidéreo', 'astronómico'],
  ['aut', 'T', 2.4188843265864e-17, 'unidad atómica de tiempo', 'atómico'],

  ['K', 'Th', 1, 'kelvin', 'SI', prefixes],
  ['°C degC', 'Th', 1, 'grado Celsius', 'SI', { offset: 273.15, kind: 'abs' }],
  ['°F degF', 'Th', 5 / 9, 'grado Fahrenheit', 'anglosajón', { offset: (459.67 * 5) / 9, kind: 'abs' }],
  ['°R degR', 'Th', 5 / 9, 'grado Rankine', 'anglosajón'],
  ['Δ°C deltaC', 'Th', 1, 'diferencia de grados Celsius', 'SI', { kind: 'delta' }],
  ['Δ°F deltaF', 'Th', 5 / 9, 'diferencia de grados Fahrenheit', 'anglosajón', { kind: 'delta' }],

  ['mol', 'N', 1, 'mol', 'SI', prefixes],
  ['lbmol', 'N', 1000 * pound, 'libra-mol', 'anglosajón'],
  ['kat', 'katal', 1, 'katal', 'SI', prefixes],

  ['cd', 'J', 1, 'candela', 'SI', prefixes],
  ['lm', 'J', 1, 'lumen', 'SI'],
  ['lx', 'illum', 1, 'lux', 'SI', prefixes],
  ['nit', 'illum', 1, 'nit (candela por metro cuadrado)', 'SI'],
  ['fc', 'illum', 1 / foot ** 2, 'pie-candela', 'anglosajón'],
  ['ph', 'illum', 1e4, 'fot', 'CGS'],
  ['sb', 'illum', 1e4, 'stilb', 'CGS'],
  ['lambert', 'illum', 1e4 / Math.PI, 'lambert', 'CGS'],
  ['ftL', 'illum', 1 / (Math.PI * foot ** 2), 'pie-lambert', 'anglosajón'],

  ['rad', 'ang', 1, 'radián', 'SI', prefixes],
  ['° deg', 'ang', turn / 360, 'grado sexagesimal', 'usada con el SI'],
  ['′ arcmin', 'ang', turn / 21600, 'minuto de arco', 'usada con el SI'],
  ['″ arcsec', 'ang', turn / 1296000, 'segundo de arco', 'usada con el SI'],
  ['mas', 'ang', turn / 1296000e3, 'milisegundo de arco', 'astronómico'],
  ['grad gon', 'ang', turn / 400, 'grado centesimal', 'otra'],
  ['rev vuelta', 'ang', turn, 'vuelta', 'otra'],
  ['milang', 'ang', turn / 6400, 'mil angular', 'otra'],
  ['sr', 'solid', 1, 'estereorradián', 'SI'],

  ['mph', 'vel', (5280 * foot) / 3600, 'milla por hora', 'anglosajón'],
  ['fps', 'vel', foot, 'pie por segundo', 'anglosajón'],
  ['kn', 'vel', 1852 / 3600, 'nudo', 'usada con el SI'],
  ['Mach', 'vel', 340.294, 'mach (a 15 °C, al nivel del mar)', 'otra'],
  ['Gal', 'acc', 0.01, 'gal', 'CGS'],
  ['mGal', 'acc', 1e-5, 'miligal', 'CGS'],
  ['gn', 'acc', gravity, 'gravedad normal', 'otra'],

  ['N', 'force', 1, 'newton', 'SI', prefixes],
  ['dyn', 'force', 1e-5, 'dina', 'CGS'],
  ['kgf kp', 'force', gravity, 'kilogramo-fuerza', 'técnico'],
  ['gf', 'force', gravity / 1000, 'gramo-fuerza', 'técnico'],
  ['tf', 'force', 1000 * gravity, 'tonelada-fuerza métrica', 'técnico'],
  ['lbf', 'force', poundForce, 'libra-fuerza', 'anglosajón'],
  ['ozf', 'force', poundForce / 16, 'onza-fuerza', 'anglosajón'],
  ['pdl', 'force', pound * foot, 'poundal', 'anglosajón'],
  ['tonf', 'force', 2000 * poundForce, 'tonelada-fuerza corta', 'anglosajón'],
  ['kip', 'force', 1000 * poundForce, 'kip (mil libras-fuerza)', 'anglosajón'],

  ['Pa', 'pressure', 1, 'pascal', 'SI', prefixes],
  ['bar', 'pressure', 1e5, 'bar', 'usada con el SI', prefixes],
  ['atm', 'pressure', atmosphere, 'atmósfera', 'otra'],
  ['at', 'pressure', 1e4 * gravity, 'atmósfera técnica', 'técnico'],
  ['psi', 'pressure', poundForce / inch ** 2, 'libra-fuerza por pulgada cuadrada', 'anglosajón'],
  ['ksi', 'pressure', (1000 * poundForce) / inch ** 2, 'kip por pulgada cuadrada', 'anglosajón'],
  ['torr Torr', 'pressure', atmosphere / 760, 'torr', 'otra'],
  ['mTorr', 'pressure', atmosphere / 760e3, 'militorr', 'otra'],
  ['mmHg', 'pressure', mercury, 'milímetro de mercurio', 'otra'],
  ['cmHg', 'pressure', 10 * mercury, 'centímetro de mercurio', 'otra'],
  ['inHg', 'pressure', 25.4 * mercury, 'pulgada de mercurio', 'anglosajón'],
  ['mH2O mca', 'pressure', 1000 * water, 'metro de columna de agua', 'técnico'],
  ['cmH2O', 'pressure', 10 * water, 'centímetro de columna de agua', 'técnico'],
  ['mmH2O', 'pressure', water, 'milímetro de columna de agua', 'técnico'],
  ['inH2O', 'pressure', 25.4 * water, 'pulgada de columna de agua', 'anglosajón'],
  ['ftH2O', 'pressure', 304.8 * water, 'pie de columna de agua', 'anglosajón'],
  ['Ba', 'pressure', 0.1, 'baria', 'CGS'],

  ['J', 'energy', 1, 'julio', 'SI', prefixes],
  ['cal', 'energy', 4.184, 'caloría', 'otra', prefixes],
  ['Cal', 'energy', 4184, 'caloría de los alimentos (1 kcal)', 'otra'],
  ['calIT', 'energy', 4.1868, 'caloría internacional', 'otra'],
  ['kcalIT', 'energy', 4186.8, 'kilocaloría internacional', 'otra'],
  ['th', 'energy', 4.184e6, 'termia', 'otra'],
  ['Wh', 'energy', 3600, 'vatio-hora', 'usada con el SI', prefixes],
  ['eV', 'energy', electronVolt, 'electronvoltio', 'usada con el SI', prefixes],
  ['erg', 'energy', 1e-7, 'ergio', 'CGS'],
  ['BTU', 'energy', btu, 'unidad térmica británica', 'anglosajón'],
  ['MMBTU', 'energy', 1e6 * btu, 'millón de BTU', 'anglosajón'],
  ['therm', 'energy', 1e5 * btu, 'therm', 'anglosajón'],
  ['tep', 'energy', 41.868e9, 'tonelada equivalente de petróleo', 'otra'],
  ['tec', 'energy', 29.3076e9, 'tonelada equivalente de carbón', 'otra'],
  ['ftlbf', 'energy', foot * poundForce, 'pie-libra', 'anglosajón'],
  ['kgfm', 'energy', gravity, 'kilográmetro', 'técnico'],
  ['Latm', 'energy', atmosphere / 1000, 'litro-atmósfera', 'otra'],
  ['Ha', 'energy', 4.359744722206e-18, 'hartree', 'atómico'],
  ['Ry', 'energy', 2.179872361103e-18, 'rydberg', 'atómico'],
  ['tTNT', 'energy', 4.184e9, 'tonelada de TNT', 'otra'],
  ['ktTNT', 'energy', 4.184e12, 'kilotón', 'otra'],
  ['MtTNT', 'energy', 4.184e15, 'megatón', 'otra'],

  ['W', 'power', 1, 'vatio', 'SI', prefixes],
  ['VA', 'power', 1, 'voltiamperio', 'SI', prefixes],
  ['var', 'power', 1, 'voltiamperio reactivo', 'SI', prefixes],
  ['hp', 'power', horsepower, 'caballo de potencia (horsepower)', 'anglosajón'],
  ['CV', 'power', 75 * gravity, 'caballo de vapor', 'técnico'],
  ['hpE', 'power', 746, 'caballo eléctrico', 'anglosajón'],
  ['hpS', 'power', 9809.5, 'caballo de caldera', 'anglosajón'],
  ['BTUh', 'power', btu / 3600, 'BTU por hora', 'anglosajón'],
  ['TR', 'power', (12000 * btu) / 3600, 'tonelada de refrigeración', 'anglosajón'],

  ['Hz', 'freq', 1, 'hercio', 'SI', prefixes],
  ['rpm', 'angVel', turn / 60, 'revolución por minuto', 'otra'],
  ['rps', 'angVel', turn, 'revolución por segundo', 'otra'],
  ['Bq', 'freq', 1, 'becquerel', 'SI', prefixes],
  ['Ci', 'freq', 3.7e10, 'curio', 'otra', prefixes],
  ['rutherford', 'freq', 1e6, 'rutherford', 'otra'],

  ['A', 'I', 1, 'amperio', 'SI', prefixes],
  ['statA', 'I', 0.1 / lightSpeed, 'estatamperio', 'CGS'],
  ['abA Bi', 'I', 10, 'abamperio', 'CGS'],
  ['C', 'charge', 1, 'culombio', 'SI', prefixes],
  ['Ah', 'charge', 3600, 'amperio-hora', 'usada con el SI', prefixes],
  ['statC Fr', 'charge', 0.1 / lightSpeed, 'estatculombio', 'CGS'],
  ['abC', 'charge', 10, 'abculombio', 'CGS'],
  ['V', 'volt', 1, 'voltio', 'SI', prefixes],
  ['statV', 'volt', lightSpeed / 1e6, 'estatvoltio', 'CGS'],
  ['abV', 'volt', 1e-8, 'abvoltio', 'CGS'],
  ['Ω ohm', 'ohm', 1, 'ohmio', 'SI', prefixes],
  ['statohm', 'ohm', lightSpeed ** 2 / 1e5, 'estatohmio', 'CGS'],
  ['abohm', 'ohm', 1e-9, 'abohmio', 'CGS'],
  ['S', 'siemens', 1, 'siemens', 'SI', prefixes],
  ['mho', 'siemens', 1, 'mho', 'otra'],
  ['F', 'farad', 1, 'faradio', 'SI', prefixes],
  ['statF', 'farad', 1e5 / lightSpeed ** 2, 'estatfaradio', 'CGS'],
  ['abF', 'farad', 1e9, 'abfaradio', 'CGS'],
  ['H', 'henry', 1, 'henrio', 'SI', prefixes],
  ['statH', 'henry', lightSpeed ** 2 / 1e5, 'estathenrio', 'CGS'],
  ['abH', 'henry', 1e-9, 'abhenrio', 'CGS'],
  ['T', 'tesla', 1, 'tesla', 'SI', prefixes],
  ['G', 'tesla', 1e-4, 'gauss', 'CGS'],
  ['mG', 'tesla', 1e-7, 'miligauss', 'CGS'],
  ['kG', 'tesla', 0.1, 'kilogauss', 'CGS'],
  ['Wb', 'weber', 1, 'weber', 'SI', prefixes],
  ['Mx', 'weber', 1e-8, 'maxwell', 'CGS'],
  ['Oe', 'fieldH', 1000 / (4 * Math.PI), 'oersted', 'CGS'],

  ['Gy', 'dose', 1, 'gray', 'SI', prefixes],
  ['Sv', 'dose', 1, 'sievert', 'SI', prefixes],
  ['rd', 'dose', 0.01, 'rad de radiación', 'CGS'],
  ['rem', 'dose', 0.01, 'rem', 'CGS'],
  ['mrem', 'dose', 1e-5, 'milirem', 'CGS'],
  ['roentgen', 'exposure', 2.58e-4, 'roentgen', 'CGS'],

  ['bit', 'info', 1, 'bit', 'informático', { prefixes: true, binary: true }],
  ['B byte', 'info', 8, 'byte', 'informático', { prefixes: true, binary: true }],
  ['nibble', 'info', 4, 'nibble', 'informático'],

  ['P', 'visc', 0.1, 'poise', 'CGS'],
  ['cP', 'visc', 1e-3, 'centipoise', 'CGS'],
  ['reyn', 'visc', poundForce / inch ** 2, 'reyn', 'anglosajón'],
  ['St', 'kvisc', 1e-4, 'stokes', 'CGS'],
  ['cSt', 'kvisc', 1e-6, 'centistokes', 'CGS'],
  ['dpt', 'invL', 1, 'dioptría', 'otra'],
  ['kayser', 'invL', 100, 'kayser', 'CGS'],

  ['%', 'one', 0.01, 'por ciento', 'otra'],
  ['‰', 'one', 1e-3, 'por mil', 'otra'],
  ['ppm', 'one', 1e-6, 'parte por millón', 'otra'],
  ['ppb', 'one', 1e-9, 'parte por mil millones', 'otra'],
]
