import { prettyVariableName } from './variable-names.ts'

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
  ['xi', 'm', 'posición inicial'],
  ['tr', 's', 'tiempo de reacción'],
  ['v0 v_0 vi', 'm/s', 'velocidad inicial'],
  ['vf', 'm/s', 'velocidad final'],
  ['vm', 'm/s', 'velocidad media'],
  ['ve', 'm/s', 'velocidad de escape'],
  ['am', 'm/s^2', 'aceleración media'],
  ['a', 'm/s^2', 'aceleración'],
  ['g', 'm/s^2', 'gravedad'],
  ['ac', 'm/s^2', 'aceleración centrípeta'],
  ['F Fc Fcp Fr Froz FR FN Fg Fe Fel Fm Fn Ft', 'N', 'fuerza'],
  ['W', 'J', 'trabajo'],
  ['E', 'J', 'energía'],
  ['K Ec Ek', 'J', 'energía cinética'],
  ['Ep Epg Epe Eel', 'J', 'energía potencial'],
  ['Em', 'J', 'energía mecánica'],
  ['U', 'J', 'energía potencial'],
  ['Q', 'J', 'calor'],
  ['P Pot', 'W', 'potencia'],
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
  ['Ce ce', 'J/(kg*K)', 'calor específico'],
  ['Cp Cv cp cv', 'J/(kg*K)', 'calor específico'],
  ['Lf Lv', 'J/kg', 'calor latente'],
  ['Kb Kc Ke Kf', 'K*kg/mol', 'constante molal'],
  ['NA Na', '1/mol', 'constante de Avogadro'],
  ['RH', '1/m', 'constante de Rydberg'],
  ['Vm', 'm^3/mol', 'volumen molar'],
  ['Ea', 'J/mol', 'energía de activación'],
  ['Pe', 'N/m^3', 'peso específico'],
  ['XL XC Xl Xc', 'ohm', 'reactancia'],
  ['Im', 'A', 'corriente máxima'],
  ['fem FEM', 'V', 'fuerza electromotriz'],
  ['ΔG', 'J', 'energía libre'],
  ['pH pOH pKa pKb', '1', 'pH'],
  ['ppm', '1', 'partes por millón'],
  ['εr μr', '1', 'constante relativa'],
  ['Xi', '1', 'fracción molar'],
  ['cte const constante', '1', 'constante'],
  ['rpm', 'rpm', 'velocidad de giro'],
  ['concentración', 'mol/m^3', 'concentración'],
]

/**
 * What else some of them may stand for, where the usual meaning makes a formula false, and the letters that have several
 * meanings from the start: V is not always a volt. The likeliest comes first.
 */
const otherRows: readonly (readonly [names: string, ...meanings: (readonly [string, string])[]])[] = [
  ['V', ['V', 'voltaje'], ['m^3', 'volumen'], ['m/s', 'velocidad']],
  ['T', ['s', 'periodo'], ['K', 'temperatura']],
  ['R', ['ohm', 'resistencia'], ['J/(mol*K)', 'constante de los gases']],
  ['P', ['Pa', 'presión'], ['N', 'peso'], ['kg*m/s', 'momento lineal']],
  ['e', ['1', 'número'], ['m', 'espacio'], ['C', 'carga elemental']],
  ['i', ['A', 'corriente'], ['m', 'distancia de la imagen']],
  ['d', ['kg/m^3', 'densidad']],
  ['ρ rho', ['ohm*m', 'resistividad']],
  ['M', ['kg/mol', 'masa molar'], ['N*m', 'momento de fuerza'], ['mol/m^3', 'molaridad']],
  ['τ tau', ['s', 'constante de tiempo']],
  ['B', ['T', 'campo magnético']],
  ['C', ['F', 'capacidad'], ['J/K', 'capacidad calorífica'], ['mol/m^3', 'concentración']],
  ['L l', ['H', 'inductancia'], ['kg*m^2/s', 'momento angular']],
  ['N', ['N', 'fuerza normal'], ['1', 'número']],
  ['E', ['V/m', 'campo eléctrico']],
  ['U', ['V', 'voltaje'], ['J', 'energía interna']],
  ['I', ['kg*m^2', 'momento de inercia']],
  ['Q', ['C', 'carga'], ['m^3/s', 'caudal']],
  ['k', ['N*m^2/C^2', 'constante de Coulomb'], ['J/K', 'constante de Boltzmann']],
  ['K', ['N*m^2/C^2', 'constante de Coulomb'], ['N/m', 'constante elástica']],
  ['h', ['J*s', 'constante de Planck'], ['W/(m^2*K)', 'coeficiente de convección']],
  [
    'c',
    ['m/s', 'velocidad de la luz'],
    ['J/(kg*K)', 'calor específico'],
    ['mol/m^3', 'concentración'],
    ['J/(mol*K)', 'calor molar'],
  ],
  ['p', ['Pa', 'presión']],
  ['s', ['m', 'longitud de arco']],
  ['μ mu', ['1', 'coeficiente de rozamiento'], ['kg/m', 'densidad lineal'], ['T*m/A', 'permeabilidad']],
  ['ε', ['V', 'fuerza electromotriz'], ['F/m', 'permitividad']],
  ['σ', ['C/m^2', 'densidad de carga'], ['Pa', 'esfuerzo'], ['W/(m^2*K^4)', 'constante de Stefan-Boltzmann']],
  ['φ Φ ΦB', ['Wb', 'flujo magnético'], ['V*m', 'flujo eléctrico']],
  ['η', ['1', 'rendimiento'], ['Pa*s', 'viscosidad']],
  ['α β γ', ['1/K', 'coeficiente de dilatación']],
  ['α', ['rad/s^2', 'aceleración angular']],
  ['β', ['1', 'nivel de intensidad']],
  ['F', ['C/mol', 'constante de Faraday']],
  ['γ', ['1', 'coeficiente adiabático'], ['1', 'factor de Lorentz'], ['N/m', 'tensión superficial']],
  ['n', ['1', 'número'], ['1', 'índice de refracción']],
  ['D', ['m', 'distancia'], ['kg/m^3', 'densidad']],
  ['H', ['m', 'altura'], ['J', 'entalpía'], ['J/mol', 'entalpía molar']],
  ['S', ['m^2', 'superficie'], ['J/K', 'entropía']],
  ['b', ['m', 'longitud'], ['m*K', 'constante de Wien']],
  ['Π', ['Pa', 'presión osmótica'], ['Pa', 'presión']],
  ['X Z', ['ohm', 'reactancia o impedancia']],
  ['X Y', ['m', 'posición']],
  ['Y', ['S', 'admitancia']],
  ['Y', ['Pa', 'módulo de Young']],
  [
    'J',
    ['N*s', 'impulso'],
    ['A/m^2', 'densidad de corriente'],
    ['kg*m^2', 'momento de inercia'],
    ['J', 'energía'],
  ],
  ['Ce ce', ['J/(mol*K)', 'calor molar']],
  ['Cp Cv cp cv', ['J/(mol*K)', 'calor molar'], ['J/K', 'capacidad calorífica']],
  ['Lf Lv', ['m', 'longitud']],
  ['Kb Kc Ke Kf', ['J', 'energía cinética'], ['1', 'constante de equilibrio']],
  ['kb', ['J/K', 'constante de Boltzmann']],
  ['kb ke kf', ['K*kg/mol', 'constante molal']],
  ['Ea', ['J', 'energía']],
  ['Fr', ['1', 'número de Froude']],
  ['NA', ['1', 'apertura numérica']],
  ['Re', ['ohm', 'resistencia'], ['1', 'número de Reynolds'], ['m', 'radio']],
  ['ΔG', ['J/mol', 'energía libre molar']],
  ['Pe', ['N', 'peso'], ['kg/m^3', 'densidad']],
  ['Vm', ['m/s', 'velocidad media'], ['V', 'voltaje máximo']],
  ['Mm PM', ['kg/mol', 'masa molar']],
  ['ppm', ['kg/m^3', 'concentración en masa']],
  ['AT', ['K', 'diferencia de temperatura']],
  ['concentración', ['1', 'número']],
  ['cte const constante', ['J/K', 'constante']],
]

/** All letters of P = 2·a + 2·b and A = P·ap/2 measure a figure. */
const FIGURE = /^(?:\P{L}|sqrt|sin|cos|tan|pi|[aAbBcCdDehHlLmnπprRsSxyPVαβγ])*$/u
/** S = V·t and V = E/t, written in capitals. */
const SPACE = /^(?:\P{L}|[ESVTto])*$/u
/** d = m/v, without one. */
const DENSITY = /^(?:\P{L}|[dDρmMvV])*$/u
/** An and Sn, told by the first term or by the ratio. */
const SEQUENCE = /^[aSrd]_?n? ?=.*(?:a_?1|1 ?- ?r)/
/** W = V/R, in capitals. */
const TURNING = /^(?:\P{L}|pi|[WVvRrTtFfcmαθΔio])*$/u
/** a = V1/V2 */
const TRANSFORMER = /^(?:\P{L}|[aAVINZoi])*$/u
/** Neither a heat nor P·V = n·R·T, which has no other letter. */
const NOT_OF_GASES = /^(?!Q ?=).*[^\P{L}pPVnRT]/u
/** R·T is no radius times a tension, but where something turns or falls. */
const ROUND = /[ατIgG]|^(?!.*R ?\*? ?T).*[^\P{L}pPVnRT]/u
/** m = tan α, and the T = I/I0 of what a body lets through. */
const RATIOS = /^[emMPrRTε]$/
/** P·p = R·r */
const LEVER = /^[FPR]\*\w+ ?= ?[FPR]\*\w+$/
/** v = k·[A]·[B]², also without the signs of a concentration. */
const RATE_LAW = /\[|^v ?= ?k/

/** What some letters mean only beside others. In Ec = m V the V is no potential. */
const besideRows: readonly (readonly [names: string, others: RegExp, unit: string, description: string])[] = [
  ['T', NOT_OF_GASES, 'N', 'tensión'],
  ['T', /^T ?=|[Fω]|T\/t/, 'J', 'trabajo'],
  ['T', /^T ?=.*[vωp]|T\w? ?[-+] ?[UV]|[UV]\w? ?[-+] ?T|W ?= ?Δ?T/, 'J', 'energía cinética'],
  ['R', ROUND, 'm', 'radio'],
  ['R', /^R ?=.*sin.*g/, 'm', 'alcance'],
  ['V', /^(?!.*n).*R.*T/, 'm^3/mol', 'volumen molar'],
  ['λ', /[NATtτ]|ln/, '1/s', 'constante de desintegración'],
  ['a', /[ωG]|^(?!.*(?:v|V[if0]|at))/, 'm', 'distancia'],
  ['W w', /[gF]|Pe|sin|cos/, 'N', 'peso'],
  ['W', TURNING, 'rad/s', 'velocidad angular'],
  ['q', /[cC]|m ?\*? ?L/, 'J', 'calor'],
  ['t θ', /[Qq]|^T\w? ?=|1 ?\+ ?(?:[αβγ]|t\/)|^(?=.*[αβγ]).*Δ[LlVS]/, 'K', 'temperatura'],
  ['I', /^I\w? ?=|= ?I$|I\/m|F/, 'N*s', 'impulso'],
  ['I', /^[^V]*$/, 'W/m^2', 'intensidad de una onda'],
  ['m', /[Kk][bcef]|^m ?=[^M]*$|^ΔT.*kg\/mol/, 'mol/kg', 'molalidad'],
  ['P φ', /f/, '1/m', 'potencia de una lente'],
  ['h', /h\w* ?- ?h|h1 ?\+ ?v/, 'J/kg', 'entalpía específica'],
  ['L', /^L ?=.*[mF]|= ?L\/Δ?t/, 'J', 'trabajo'],
  ['L', /π|pi|c\^2/, 'W', 'luminosidad'],
  ['b l B E', /L/, 'W/m^2', 'densidad de flujo'],
  ['a A', TRANSFORMER, '1', 'relación de transformación'],
  ['β γ', /ω\w?\^2 ?-/, '1/s', 'amortiguamiento'],
  ['S', /^S ?= ?F/, 'Pa', 'esfuerzo'],
  ['λ', /T\/λ/, 'kg/m', 'densidad lineal'],
  ['μ', /m1.*m2/, 'kg', 'masa reducida'],
  ['a b c x', /°|[αβ] ?[-+] ?[αβ]/, 'rad', 'ángulo'],
  ['μ α', /ln|e\^/, '1/m', 'coeficiente de absorción'],
  ['k c b', /g.*- ?[kcb]|^vL|^F ?=.*v/, 'kg/s', 'constante de rozamiento'],
  ['k c b', /g.*- ?[kcb]|^vL|^F ?=.*v/, 'kg/m', 'constante de rozamiento'],
  ['N', /v/, 'W', 'potencia'],
  ['i', /[Kk][bcef]/, '1', 'factor de Van ’t Hoff'],
  ['V', /G|^(?:Ep|W) ?= ?-?m/, 'J/kg', 'potencial gravitatorio'],
  ['V', /E|^L ?=|T\w? ?[-+] ?V/, 'J', 'energía potencial'],
  ['S', /Δ|ln/, 'J/(mol*K)', 'entropía molar'],
  ['c C', /m.*V/, 'kg/m^3', 'concentración en masa'],
  ['c C', /ppm/, '1', 'concentración'],
  ['Cf Cv', /Q/, 'J/kg', 'calor latente'],
  ['z', /F/, '1', 'número de electrones'],
  ['A', /λ|lambda|Ea|dN|ln.*N|N.*ln/, '1/s', 'frecuencia'],
  ['A', /λ/, '1/s', 'actividad'],
  ['E', /ΔG|log|ln|I/, 'V', 'fuerza electromotriz'],
  ['E', /σ/, 'W/m^2', 'emisión'],
  ['r', /[εIη]/, 'ohm', 'resistencia interna'],
  ['R', /^R[xy]?(?:\^2)? ?=.*(?:F|m\*a)/, 'N', 'fuerza resultante'],
  ['R', /^F ?= ?R ?\//, 'N', 'fuerza resistente'],
  ['R', /^R ?= ?m\*g|= ?R$/, 'N', 'reacción'],
  ['n', /B/, '1/m', 'espiras por metro'],
  ['n', /N\/V/, '1/m^3', 'partículas por volumen'],
  ['X', /n|P0/, '1', 'fracción molar'],
  ['x xi', /x\w*\*P|P\w*\/P|n\w*\/\(?n/i, '1', 'fracción molar'],
  ['λ', /Q/, 'J/kg', 'calor latente'],
  ['λ', /ε/, 'C/m', 'densidad de carga'],
  ['ρ', /ε/, 'C/m^3', 'densidad de carga'],
  ['k', /[xωwλħ]|lambda|^k ?=/, '1/m', 'número de onda'],
  ['K k λ', /[Δd]T|T\w* ?- ?T/, 'W/(m*K)', 'conductividad térmica'],
  ['Q H Φ', /^[^t]*[kλ][^t]*(?:ΔT|T\w* ?- ?T)[^t]*$/, 'W', 'flujo de calor'],
  ['U', /^U ?= ?1|R/, 'W/(m^2*K)', 'transmitancia térmica'],
  ['R', /U|[λk]/, 'm^2*K/W', 'resistencia térmica'],
  ['R', /[λk]/, 'K/W', 'resistencia térmica'],
  ['A D', /n ?- ?1/, 'rad', 'ángulo'],
  ['B b c C p', FIGURE, 'm', 'longitud'],
  ['m n', /^P ?=[^/]*\+/, 'm', 'lado'],
  ['B', FIGURE, 'm^2', 'área de la base'],
  ['P', FIGURE, 'm', 'perímetro'],
  ['A', /^P ?=.*\+|^V ?=[^+]*L/, 'm', 'ancho'],
  ['g', /^A.*(?:π|pi)|g\^2|^g ?= ?sqrt/, 'm', 'generatriz'],
  ['m n', /^[abch]\^2 ?=/, 'm', 'proyección'],
  ['m', /^m.*b\^2/, 'm', 'mediana'],
  ['m a k', /^y ?=.*x|y1|^m1\*m2 ?=/, '1', 'pendiente'],
  ['n', /^y ?=/, 'm', 'ordenada en el origen'],
  ['A', /ω|w|sin|cos|k|max|^[Exy]/, 'm', 'amplitud'],
  ['a', /^a ?=(?:\P{L}|pi|[abhlr])*$/u, 'm^2', 'área'],
  ['a', /V\^2/, 'Pa*m^6/mol^2', 'constante de Van der Waals'],
  ['b', /V ?- ?n/, 'm^3/mol', 'constante de Van der Waals'],
  ['b', /F/, 'kg/s', 'constante de amortiguamiento'],
  ['A B', RATE_LAW, 'mol/m^3', 'concentración'],
  ['v', RATE_LAW, 'mol/(m^3*s)', 'velocidad de reacción'],
  ['k', RATE_LAW, '1/s', 'constante de velocidad'],
  ['k', RATE_LAW, 'm^3/(mol*s)', 'constante de velocidad'],
  ['k', RATE_LAW, 'm^6/(mol^2*s)', 'constante de velocidad'],
  ['a b c d m n x y α β', /\]\^/, '1', 'exponente'],
  ['a b c d', /\/\(?[a-d]\)?\*[Δd]\[/, '1', 'coeficiente'],
  ['a', /^y ?=.*x\^2/, '1/m', 'coeficiente'],
  ['b', /^y ?=.*x\^2/, '1', 'coeficiente'],
  ['K Q', /\[/, '1', 'constante de equilibrio'],
  ['k', /T\^2.*[ar]\^3/, 's^2/m^3', 'constante de Kepler'],
  ['R', /λ|lambda/, '1/m', 'constante de Rydberg'],
  ['k', /Ea|ln|e\^|^t1\/2/, '1/s', 'constante de velocidad'],
  ['A M m', /′|h[io]|m\/f/, '1', 'aumento'],
  ['pi', /pf|^pi ?=.*v/, 'kg*m/s', 'momento lineal'],
  ['N', /V/, 'mol/m^3', 'normalidad'],
  ['Na NA', /N[bB]/, 'mol/m^3', 'normalidad'],
  ['s', /^K/, '1', 'solubilidad'],
  ['s', /K/, 'mol/m^3', 'solubilidad'],
  ['i', /e\^\(-?i|^z ?=/, '1', 'unidad imaginaria'],
  ['pi', /^pi ?=|pi ?\*? ?V|pf/, 'Pa', 'presión osmótica'],
  ['v', /(?<!\p{L})h ?\*? ?v|c ?= ?λ|c ?\/ ?[λv]/u, 'Hz', 'frecuencia'],
  ['v', DENSITY, 'm^3', 'volumen'],
  ['v', /[pP]\w? ?\*? ?v.*T/, 'm^3', 'volumen'],
  ['v', /[pP]\w? ?\*? ?v.*T/, 'm^3/mol', 'volumen molar'],
  ['E S', SPACE, 'm', 'espacio'],
  ['v', /(?<!\p{L})i(?!\p{L})/u, 'V', 'voltaje'],
  ['A', /^(?:\P{L}|[FMA])*$/u, 'm/s^2', 'aceleración'],
  ['A', /A\^\(1\/3\)/, '1', 'número másico'],
  ['A', /log/, '1', 'absorbancia'],
  ['A Z N n p', /^[AZN] ?= ?[AZNpn] ?[-+] ?[AZNpn]$/, '1', 'número de partículas'],
  ['S a d r n', SEQUENCE, '1', 'número'],
  ['f', /μ|N/, 'N', 'fuerza de rozamiento'],
  ['f', /^f ?= ?m/, 'N', 'fuerza'],
  ['f', /^[^hcλ]*$/, 'm', 'distancia focal'],
  ['L', /Q|^q/, 'J/kg', 'calor latente'],
  ['E', /[ρdVγ]|- ?E|E ?- ?(?:P|m)|^E ?= ?(?:\d+ N|m\*?g$|(?:P|m\*?g) ?-)/, 'N', 'empuje'],
  ['K k', /I\/m|^I ?=/, 'm', 'radio de giro'],
  ['C', /Q.*T/, 'J/(kg*K)', 'calor específico'],
  ['dr', /^dr ?=/, '1', 'densidad relativa'],
  ['rt', /^rt ?=/, '1', 'relación de transformación'],
  ['γ', /[αβ]/, 'rad', 'ángulo'],
  ['γ', /[hz]|^γ ?=/, 'N/m^3', 'peso específico'],
  ['p r', LEVER, 'm', 'brazo'],
  ['P R', LEVER, 'N', 'fuerza'],
  ['p q', /1\/f/, 'm', 'distancia'],
  ['A i r', /^i ?= ?r$|r ?\+ ?r′|^A ?= ?r1 ?\+/, 'rad', 'ángulo'],
  ['m', /^(?!.*h).*λ/, '1', 'orden'],
  ['ε', /T\w*\^4/, '1', 'emisividad'],
  ['ε', /Δ[Ll]|σ/, '1', 'deformación'],
  ['σ', /J|ρ/, 'S/m', 'conductividad'],
  ['p', /p ?\*? ?E|q ?\*? ?d|k ?\*? ?p/, 'C*m', 'momento dipolar'],
  ['Eq', /F/, 'kg/mol', 'equivalente'],
  ['ν', /^Re/, 'm^2/s', 'viscosidad cinemática'],
  ['Ec', /R ?\*? ?T/, 'J/mol', 'energía cinética molar'],
  ['Ka Kw', /Kw/, '1', 'constante de equilibrio'],
  ['Kp', /Kc/, 'Pa', 'constante de equilibrio'],
  ['Kc', /Kp/, 'mol/m^3', 'constante de equilibrio'],
  ['Q', /I.*sin|X/, 'W', 'potencia reactiva'],
  ['Q', /X/, '1', 'factor de calidad'],
]

export interface Meaning {
  unit: string
  description: string
}

/** What a letter or one of these names may stand for in a formula when it is not declared, the usual meaning first. */
export function meaningsOf(name: string, formula: string, isAlone = false): readonly Meaning[] {
  // lambda is λ, but xi may be a first x, and pi a first p.
  const letter = /^(?:[xX]i|pi)$/.test(name) ? name : prettyVariableName(name)
  const beside = besideRows.flatMap(([names, others, unit, description]) =>
    names.split(' ').includes(letter) && (isAlone || others.test(formula)) ? { unit, description } : [],
  )
  // sen(i − r) and log(A/H)
  const isIn = (functions: string, others: string) =>
    new RegExp(`(?:${functions})\\((?:[^()]*${others})?${name}(?:${others}[^()]*)?\\)`).test(formula)
  // In k·x − ω·t, none of them stands alone.
  if (isIn('sin|cos|tan', /^[tωk]$/.test(name) ? '(?!)' : ' ?[-+] ?'))
    beside.push({ unit: 'rad', description: 'ángulo' })
  if (RATIOS.test(name) && new RegExp(`^${name} ?= ?(?!\\d).*(?:/|tan|sin|cos|log)`).test(formula))
    beside.push({ unit: '1', description: 'número' })
  if (isIn('ln|log|log10', '/')) beside.push({ unit: '1', description: 'número' })
  return [...(MEANINGS.get(name) ?? []), ...beside]
}

/** Names of several letters that are never a product of them. */
export const USUAL_NAMES: ReadonlySet<string> = new Set(
  rows.flatMap(([names]) => names.split(' ').filter((name) => name.length > 1)),
)

const MEANINGS = new Map<string, Meaning[]>()
for (const [names, ...all] of [...rows.map(([names, ...one]) => [names, one] as const), ...otherRows])
  for (const name of names.split(' '))
    for (const [unit, description] of all)
      MEANINGS.set(name, [...(MEANINGS.get(name) ?? []), { unit, description }])
