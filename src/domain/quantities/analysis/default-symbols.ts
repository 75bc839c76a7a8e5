/** What the usual letters of physics stand for when nobody says otherwise: names, unit, description. */
const rows: readonly (readonly [string, string, string])[] = [
  ['x y z', 'm', 'posición'],
  ['d', 'm', 'distancia'],
  ['s', 'm', 'desplazamiento'],
  ['L l', 'm', 'longitud'],
  ['r', 'm', 'radio'],
  ['h hmax', 'm', 'altura'],
  ['λ lambda', 'm', 'longitud de onda'],
  ['A', 'm^2', 'área'],
  ['t', 's', 'tiempo'],
  ['m M', 'kg', 'masa'],
  ['v u', 'm/s', 'velocidad'],
  ['v0 v_0 vi', 'm/s', 'velocidad inicial'],
  ['vf', 'm/s', 'velocidad final'],
  ['vm', 'm/s', 'velocidad media'],
  ['am', 'm/s^2', 'aceleración media'],
  ['a', 'm/s^2', 'aceleración'],
  ['g', 'm/s^2', 'gravedad'],
  ['ac', 'm/s^2', 'aceleración centrípeta'],
  ['F Fc Fr Fg Fe', 'N', 'fuerza'],
  ['W', 'J', 'trabajo'],
  ['E', 'J', 'energía'],
  ['K Ec Ek', 'J', 'energía cinética'],
  ['Ep Epg Epe', 'J', 'energía potencial'],
  ['Em', 'J', 'energía mecánica'],
  ['U', 'J', 'energía potencial'],
  ['Q', 'J', 'calor'],
  ['P', 'W', 'potencia'],
  ['p', 'kg*m/s', 'momento lineal'],
  ['ρ rho', 'kg/m^3', 'densidad'],
  ['f ν nu', 'Hz', 'frecuencia'],
  ['ω omega w', 'rad/s', 'velocidad angular'],
  ['θ theta α β φ', 'rad', 'ángulo'],
  ['k', 'N/m', 'constante elástica'],
  ['kB', 'J/K', 'constante de Boltzmann'],
  ['q', 'C', 'carga'],
  ['I', 'A', 'corriente'],
  ['τ tau', 'N*m', 'momento de fuerza'],
  ['n', 'mol', 'cantidad de sustancia'],
  ['Ti', 'K', 'temperatura inicial'],
  ['Tf', 'K', 'temperatura final'],
]

/**
 * What else some of them may stand for, where the usual meaning makes a formula false, and the letters that have several
 * meanings from the start: V is not always a volt. The likeliest comes first.
 */
const otherRows: readonly (readonly [names: string, ...meanings: (readonly [string, string])[]])[] = [
  ['V', ['V', 'voltaje'], ['m^3', 'volumen'], ['m/s', 'velocidad'], ['J', 'energía potencial']],
  ['T', ['s', 'periodo'], ['K', 'temperatura'], ['N', 'tensión'], ['J', 'energía cinética']],
  ['R', ['ohm', 'resistencia'], ['J/(mol*K)', 'constante de los gases'], ['m', 'radio']],
  ['P', ['Pa', 'presión'], ['N', 'peso'], ['kg*m/s', 'momento lineal']],
  ['e', ['1', 'número e'], ['m', 'espacio'], ['C', 'carga elemental']],
  ['i', ['A', 'corriente'], ['m', 'distancia de la imagen']],
  ['d', ['kg/m^3', 'densidad']],
  ['ρ rho', ['ohm*m', 'resistividad']],
  ['M', ['kg/mol', 'masa molar'], ['N*m', 'momento de fuerza'], ['mol/m^3', 'molaridad']],
  ['λ lambda', ['1/s', 'constante de desintegración']],
  ['f', ['m', 'distancia focal']],
  ['τ tau', ['s', 'constante de tiempo']],
  ['B', ['T', 'campo magnético']],
  ['C', ['F', 'capacidad'], ['J/K', 'capacidad calorífica']],
  ['L l', ['H', 'inductancia'], ['kg*m^2/s', 'momento angular'], ['J/kg', 'calor latente']],
  ['N', ['N', 'fuerza normal'], ['1', 'número']],
  ['E', ['V/m', 'campo eléctrico'], ['N', 'empuje']],
  ['U', ['V', 'voltaje']],
  ['I', ['kg*m^2', 'momento de inercia'], ['N*s', 'impulso'], ['W/m^2', 'intensidad de una onda']],
  ['Q', ['C', 'carga'], ['m^3/s', 'caudal']],
  ['k', ['N*m^2/C^2', 'constante de Coulomb'], ['J/K', 'constante de Boltzmann'], ['1/m', 'número de onda']],
  ['K', ['N*m^2/C^2', 'constante de Coulomb'], ['N/m', 'constante elástica']],
  ['h', ['J*s', 'constante de Planck']],
  ['c', ['m/s', 'velocidad de la luz'], ['J/(kg*K)', 'calor específico'], ['mol/m^3', 'concentración']],
  ['p', ['Pa', 'presión']],
  ['s', ['m', 'longitud de arco']],
  ['μ mu', ['1', 'coeficiente de rozamiento'], ['kg/m', 'densidad lineal'], ['T*m/A', 'permeabilidad']],
  ['ε', ['V', 'fuerza electromotriz'], ['F/m', 'permitividad']],
  ['σ', ['C/m^2', 'densidad de carga'], ['Pa', 'esfuerzo'], ['W/(m^2*K^4)', 'constante de Stefan-Boltzmann']],
  ['φ Φ ΦB', ['Wb', 'flujo magnético'], ['V*m', 'flujo eléctrico']],
  ['η', ['1', 'rendimiento'], ['Pa*s', 'viscosidad']],
  ['α β γ', ['1/K', 'coeficiente de dilatación']],
  ['α', ['rad/s^2', 'aceleración angular']],
  ['A', ['m', 'amplitud']],
  ['a', ['m', 'distancia']],
  ['F', ['N', 'fuerza']],
  ['γ', ['1', 'coeficiente adiabático'], ['N/m', 'tensión superficial']],
  ['n', ['1', 'número']],
  ['D', ['m', 'distancia']],
  ['H', ['m', 'altura']],
  ['S', ['m^2', 'superficie'], ['J/K', 'entropía']],
]

export interface Meaning {
  unit: string
  description: string
}

/** What each letter of a formula may stand for when it is not declared, the usual meaning first. */
export const LETTER_MEANINGS: ReadonlyMap<string, readonly Meaning[]> = meanings()

/** The vx of a velocity, which is v·x elsewhere. */
export const isComponent = (word: string) => /^[avpFEB]\d?[xyz]$/.test(word)

function meanings() {
  const found = new Map<string, Meaning[]>()
  const add = (names: string, unit: string, description: string) => {
    for (const name of names.split(' ')) found.set(name, [...(found.get(name) ?? []), { unit, description }])
  }
  for (const row of rows) add(...row)
  for (const [names, ...others] of otherRows) for (const other of others) add(names, ...other)
  return found
}
