/** What the usual letters of physics stand for when nobody says otherwise: names, unit, description. */
const rows: readonly (readonly [string, string, string])[] = [
  ['x y z', 'm', 'posición'],
  ['d', 'm', 'distancia'],
  ['s', 'm', 'desplazamiento'],
  ['L l', 'm', 'longitud'],
  ['r', 'm', 'radio'],
  ['h', 'm', 'altura'],
  ['λ lambda', 'm', 'longitud de onda'],
  ['A', 'm^2', 'área'],
  ['t', 's', 'tiempo'],
  ['m M', 'kg', 'masa'],
  ['v u', 'm/s', 'velocidad'],
  ['v0 v_0', 'm/s', 'velocidad inicial'],
  ['a', 'm/s^2', 'aceleración'],
  ['g', 'm/s^2', 'gravedad'],
  ['F', 'N', 'fuerza'],
  ['W', 'J', 'trabajo'],
  ['E', 'J', 'energía'],
  ['K', 'J', 'energía cinética'],
  ['U', 'J', 'energía potencial'],
  ['Q', 'J', 'calor'],
  ['P', 'W', 'potencia'],
  ['p', 'kg*m/s', 'momento lineal'],
  ['ρ rho', 'kg/m^3', 'densidad'],
  ['f ν nu', 'Hz', 'frecuencia'],
  ['ω omega', 'rad/s', 'velocidad angular'],
  ['θ theta', 'rad', 'ángulo'],
  ['k', 'N/m', 'constante elástica'],
  ['q', 'C', 'carga'],
  ['I', 'A', 'corriente'],
  ['τ tau', 'N*m', 'momento de fuerza'],
  ['n', 'mol', 'cantidad de sustancia'],
]

/** The letters that a homogeneity check assumes when they are not declared. */
export const DEFAULT_SYMBOL_UNITS: ReadonlyMap<string, { unit: string; description: string }> = new Map(
  rows.flatMap(([names, unit, description]) => names.split(' ').map((name) => [name, { unit, description }])),
)
