import { type DimensionVector, sameDimension } from '../dimensions.ts'
import { findUnit, parseUnit } from './unit.ts'

/** A magnitude and the units that a converter offers for it. */
export interface UnitFamily {
  id: string
  name: string
  units: readonly string[]
  dim: DimensionVector
}

const table: readonly (readonly [id: string, name: string, units: string])[] = [
  [
    'longitud',
    'Longitud',
    'm km cm mm µm nm pm angstrom in ft yd mi nmi thou ftm ch fur vara legua au ly pc bohr',
  ],
  ['area', 'Área', 'm^2 cm^2 mm^2 km^2 ha are acre ft^2 in^2 yd^2 mi^2 fanegada barn'],
  [
    'volumen',
    'Volumen',
    'm^3 L mL cm^3 dm^3 mm^3 gal galUK qt pt ptUK cup floz flozUK tbsp tsp bbl bu ft^3 in^3 yd^3',
  ],
  ['masa', 'Masa', 'kg g mg µg t quintal lb oz ozt grain ct shton lgton cwt slug stone utm arroba u me'],
  ['tiempo', 'Tiempo', 's ms µs ns ps min h d semana quincena mes a decada siglo milenio aut'],
  ['temperatura', 'Temperatura', 'K °C °F °R'],
  ['dtemperatura', 'Diferencia de temperatura', 'K Δ°C Δ°F °R mK'],
  ['velocidad', 'Velocidad', 'm/s km/h cm/s mm/s km/s mph fps ft/min kn Mach'],
  ['aceleracion', 'Aceleración', 'm/s^2 cm/s^2 ft/s^2 km/h/s Gal gn'],
  ['fuerza', 'Fuerza', 'N kN MN mN dyn kgf gf lbf pdl tonf kip'],
  [
    'presion',
    'Presión',
    'Pa kPa MPa GPa hPa bar mbar atm at psi ksi torr mmHg inHg mH2O mmH2O inH2O Ba N/mm^2 kgf/cm^2',
  ],
  [
    'energia',
    'Energía y trabajo',
    'J kJ MJ GJ mJ cal kcal Cal calIT Wh kWh MWh eV keV MeV GeV erg BTU therm tep ftlbf Ha Ry tTNT',
  ],
  ['potencia', 'Potencia', 'W kW MW GW mW hp CV hpE BTUh TR kcal/h erg/s'],
  ['angulo', 'Ángulo', 'rad mrad ° arcmin arcsec grad rev milang'],
  ['frecuencia', 'Frecuencia', 'Hz kHz MHz GHz THz 1/min 1/h'],
  ['velangular', 'Velocidad angular', 'rad/s rpm rps °/s rad/min'],
  ['corriente', 'Corriente eléctrica', 'A mA µA nA kA statA abA'],
  ['carga', 'Carga eléctrica', 'C mC µC nC pC Ah mAh statC abC'],
  ['voltaje', 'Potencial eléctrico', 'V mV µV kV MV statV abV'],
  ['resistencia', 'Resistencia', 'Ω mΩ kΩ MΩ GΩ'],
  ['conductancia', 'Conductancia', 'S mS µS'],
  ['capacitancia', 'Capacitancia', 'F mF µF nF pF'],
  ['inductancia', 'Inductancia', 'H mH µH nH'],
  ['campoB', 'Campo magnético B', 'T mT µT nT G'],
  ['flujoB', 'Flujo magnético', 'Wb mWb Mx'],
  ['campoH', 'Campo magnético H', 'A/m kA/m Oe'],
  ['campoE', 'Campo eléctrico', 'V/m kV/m V/cm N/C'],
  ['iluminancia', 'Iluminancia', 'lx klx fc ph'],
  ['luz', 'Intensidad y flujo luminosos', 'cd mcd lm'],
  ['sustancia', 'Cantidad de sustancia', 'mol mmol µmol kmol'],
  ['concentracion', 'Concentración molar', 'mol/m^3 mol/L mmol/L µmol/L'],
  ['dosis', 'Dosis de radiación', 'Gy mGy Sv mSv µSv rd rem'],
  ['actividad', 'Actividad radiactiva', 'Bq kBq MBq GBq Ci mCi µCi'],
  ['informacion', 'Información', 'bit byte kbit Mbit Gbit kB MB GB TB PB KiB MiB GiB TiB nibble'],
  ['tasadatos', 'Velocidad de transmisión', 'bit/s kbit/s Mbit/s Gbit/s byte/s kB/s MB/s MiB/s'],
  ['caudal', 'Caudal', 'm^3/s m^3/h L/s L/min L/h gal/min ft^3/min ft^3/s bbl/d'],
  ['caudalmasico', 'Caudal másico', 'kg/s kg/h t/h g/s lb/s lb/h'],
  ['densidad', 'Densidad', 'kg/m^3 g/cm^3 g/L kg/L lb/ft^3 lb/in^3 lb/gal'],
  ['viscosidad', 'Viscosidad dinámica', 'Pa*s mPa*s P cP'],
  ['viscosidadcin', 'Viscosidad cinemática', 'm^2/s mm^2/s St cSt ft^2/s'],
  ['torque', 'Momento de fuerza', 'N*m kN*m N*cm kgf*m lbf*ft lbf*in dyn*cm'],
  ['elastica', 'Constante elástica', 'N/m kN/m N/mm lbf/in'],
  ['calorespecifico', 'Calor específico', 'J/(kg*K) kJ/(kg*K) cal/(g*K) BTU/(lb*deltaF)'],
  ['condtermica', 'Conductividad térmica', 'W/(m*K) kcal/(h*m*K) BTU/(h*ft*deltaF)'],
  ['entropia', 'Entropía y capacidad calorífica', 'J/K kJ/K cal/K'],
  ['molarcalor', 'Capacidad calorífica molar', 'J/(mol*K) cal/(mol*K)'],
  ['energiaespecifica', 'Energía específica', 'J/kg kJ/kg MJ/kg cal/g BTU/lb kWh/kg'],
  ['consumo', 'Consumo de combustible', 'km/L mi/gal L/km'],
  ['momento', 'Momento lineal', 'kg*m/s N*s g*cm/s'],
  ['tension', 'Tensión superficial', 'N/m mN/m dyn/cm'],
  ['irradiancia', 'Intensidad / irradiancia', 'W/m^2 mW/cm^2 kW/m^2'],
]

/** The magnitudes in the order in which they are offered. */
export const UNIT_FAMILIES: readonly UnitFamily[] = table.map(([id, name, texts]) => {
  const units = texts.split(' ')
  return { id, name, units, dim: parseUnit(units[0]!).dim }
})

export function unitFamilyById(id: string): UnitFamily | null {
  return UNIT_FAMILIES.find((family) => family.id === id) ?? null
}

/** The first family of this dimension; one that differs in the angle alone, if there is no other. */
export function unitFamilyOfDimension(dim: DimensionVector): UnitFamily | null {
  const first = (ignoreAngle: boolean) =>
    UNIT_FAMILIES.find((family) => sameDimension(family.dim, dim, ignoreAngle))
  return first(false) ?? first(true) ?? null
}

/** "kilómetro" for km; a composed unit is its own name. */
export function unitDisplayName(symbol: string): string {
  const record = findUnit(symbol)
  if (record && !record.compound) return record.name
  try {
    return parseUnit(symbol).text
  } catch {
    return symbol
  }
}
