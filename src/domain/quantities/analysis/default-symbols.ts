/*
 * Turns rows of text into lookup functions, one for each chapter, that tell which quantities a
 * name may stand for. All of it happens once, when the module loads: `tableOf` parses the rows,
 * `tables` lines up the chapters, `firstMeanings` is drawn from all of them, and `chapters` wraps
 * each table with that fallback. Order carries meaning throughout: that of meanings within a text,
 * that of rows within a chapter, and that of the tables themselves. Moving an entry can therefore
 * change what an undeclared letter is taken for.
 */
import { prettyVariableName } from './variable-names.ts'

/**
 * One quantity that a name may stand for. A name usually has a list of these, ordered by the rows
 * they come from, and `rank` tells how far down its description stands. A meaning borrowed from
 * another chapter carries `isForeign` and the rank 1, even though it is the only one in its list.
 */
export interface Meaning {
  /**
   * What stood between the brackets in the row, unchanged. A pure number, a coefficient or a count
   * has the unit 1, never an empty one.
   */
  unit: string
  /**
   * The Spanish words before the bracket. They are more than a label: meanings of one name with
   * the same description share a rank, so rewording one of two equal descriptions separates them.
   */
  description: string
  /** How many other meanings are likelier. */
  rank: number
  /** The letter belongs to another chapter than the others. */
  isForeign?: boolean
}

/** The names that a meaning has in formulas, and what it is, the likeliest first: `V: 'volumen [m^3], velocidad [m/s]'`. */
type Rows = Readonly<Record<string, string>>

/**
 * What the letters of formulas stand for when nobody says otherwise, by the chapters of a textbook: V is a volume among gases and a
 * voltage in circuits. Names of several letters stand here where their first letter doesn't tell what they are.
 */
const PHYSICS_AND_CHEMISTRY: readonly Rows[] = [
  // Gases
  {
    'p P': 'presión [Pa]',
    v: 'velocidad [m/s]',
    'V v': 'volumen [m^3]',
    'T θ': 'temperatura [K]',
    n: 'cantidad de sustancia [mol], partículas por volumen [1/m^3]',
    R: 'constante de los gases [J/(mol*K)]',
    N: 'número de partículas [1]',
    NA: 'constante de Avogadro [1/mol]',
    'k kB': 'constante de Boltzmann [J/K]',
    'M Mm PM': 'masa molar [kg/mol]',
    'ρ d D': 'densidad [kg/m^3]',
    Q: 'calor [J]',
    W: 'trabajo [J]',
    U: 'energía interna [J]',
    H: 'entalpía [J]',
    'E Ec': 'energía [J]',
    S: 'entropía [J/K]',
    'γ Z': 'coeficiente [1]',
    γ: 'coeficiente de dilatación [1/K]',
    Vm: 'volumen molar [m^3/mol]',
    xi: 'fracción molar [1]',
    pi: 'presión [Pa], número π [1]',
  },
  // Refraction
  {
    n: 'índice de refracción [1]',
    'i r δ D': 'ángulo [rad]',
    c: 'velocidad [m/s]',
    'λ d e x h': 'distancia [m]',
    f: 'frecuencia [Hz]',
  },
  // Motion and forces
  {
    'x y z X Y s D r': 'distancia [m]',
    S: 'superficie [m^2], distancia [m]',
    e: 'espacio [m], número e [1]',
    'h H': 'altura [m]',
    IMC: 'índice de masa corporal [kg/m^2]',
    L: 'longitud [m]',
    R: 'radio [m], fuerza [N]',
    T: 'tensión [N], periodo [s]',
    M: 'masa [kg]',
    u: 'velocidad [m/s]',
    V: 'volumen [m^3], velocidad [m/s]',
    a: 'aceleración [m/s^2]',
    g: 'gravedad [m/s^2]',
    ω: 'velocidad angular [rad/s]',
    F: 'fuerza [N]',
    N: 'fuerza normal [N]',
    W: 'trabajo [J], peso [N]',
    'E K U': 'energía [J]',
    'Ec Ek': 'energía cinética [J]',
    Ep: 'energía potencial [J]',
    Em: 'energía mecánica [J]',
    Pm: 'potencia [W]',
    P: 'potencia [W], peso [N], momento lineal [kg*m/s]',
    p: 'momento lineal [kg*m/s]',
    pi: 'número π [1], momento lineal [kg*m/s]',
    f: 'frecuencia [Hz], fuerza de rozamiento [N]',
    'k K': 'constante elástica [N/m]',
    μ: 'coeficiente de rozamiento [1]',
    'μ0 mu0': 'permeabilidad del vacío [T*m/A], coeficiente de rozamiento [1]',
    η: 'rendimiento [1]',
    t: 'tiempo [s]',
  },
  // Work and energy
  {
    'W T': 'trabajo [J]',
    'E K U V Ec Ep Em': 'energía [J]',
    'F N': 'fuerza [N]',
    Pm: 'potencia [W]',
    P: 'potencia [W], peso [N]',
    'd e s x r h': 'distancia [m]',
    g: 'gravedad [m/s^2]',
    M: 'masa [kg]',
    'η μ rend': 'coeficiente [1]',
    t: 'tiempo [s]',
  },
  // Friction in air and water
  {
    'k K b': 'constante de rozamiento [kg/s]',
    'F f': 'fuerza [N]',
    P: 'peso [N]',
    a: 'aceleración [m/s^2]',
    g: 'gravedad [m/s^2]',
    'τ t': 'tiempo [s]',
  },
  // Collisions
  {
    'I J': 'impulso [N*s]',
    'p P': 'momento lineal [kg*m/s]',
    F: 'fuerza [N]',
    'V u': 'velocidad [m/s]',
    M: 'masa [kg]',
    e: 'coeficiente [1]',
    t: 'tiempo [s]',
  },
  // Rotation
  {
    's R r b': 'distancia [m]',
    T: 'periodo [s], tensión [N]',
    'f rpm': 'frecuencia [Hz]',
    'M τ': 'momento de fuerza [N*m]',
    M: 'masa [kg]',
    α: 'aceleración angular [rad/s^2], ángulo [rad]',
    'ω w': 'velocidad angular [rad/s]',
    'I J': 'momento de inercia [kg*m^2]',
    L: 'momento angular [kg*m^2/s], longitud [m]',
    p: 'momento lineal [kg*m/s]',
    'E W Ec': 'energía [J]',
    P: 'potencia [W]',
    'n N': 'número [1]',
    n: 'frecuencia [Hz]',
    a: 'aceleración [m/s^2]',
    g: 'gravedad [m/s^2]',
    F: 'fuerza [N]',
    t: 'tiempo [s]',
  },
  // Moments of inertia
  {
    I: 'momento de inercia [kg*m^2]',
    M: 'masa [kg]',
    'a b h L R r': 'distancia [m]',
  },
  // Heat
  {
    'T θ': 'temperatura [K]',
    t: 'tiempo [s], temperatura [K]',
    'Q q': 'calor [J], flujo de calor [W]',
    W: 'trabajo [J]',
    U: 'energía interna [J]',
    H: 'entalpía [J]',
    E: 'energía [J]',
    S: 'entropía [J/K], superficie [m^2]',
    A: 'superficie [m^2]',
    'c ce Ce cp cv Cp Cv': 'calor específico [J/(kg*K)], calor molar [J/(mol*K)]',
    C: 'capacidad calorífica [J/K], calor específico [J/(kg*K)]',
    R: 'constante de los gases [J/(mol*K)]',
    n: 'cantidad de sustancia [mol]',
    M: 'masa [kg], masa molar [kg/mol]',
    'L x e': 'longitud [m]',
    'L Lf Lv': 'calor latente [J/kg]',
    V: 'volumen [m^3]',
    p: 'presión [Pa]',
    'k K λ': 'conductividad térmica [W/(m*K)]',
    'α β γ λ': 'coeficiente de dilatación [1/K]',
    'η e ε γ COP': 'coeficiente [1]',
    σ: 'constante de Stefan-Boltzmann [W/(m^2*K^4)]',
    ρ: 'densidad [kg/m^3]',
    P: 'potencia [W]',
  },
  // Heat radiation
  {
    'I E': 'intensidad [W/m^2]',
    λ: 'longitud de onda [m]',
    b: 'constante de Wien [m*K]',
    σ: 'constante de Stefan-Boltzmann [W/(m^2*K^4)]',
    'e ε': 'coeficiente [1]',
    T: 'temperatura [K]',
  },
  // Heat through walls
  {
    'h U': 'coeficiente de convección [W/(m^2*K)]',
    'k K λ': 'conductividad térmica [W/(m*K)]',
    R: 'resistencia térmica [m^2*K/W], resistencia térmica [K/W]',
    'Q q P Φ': 'flujo de calor [W]',
    T: 'temperatura [K]',
    A: 'superficie [m^2]',
    'L x e': 'longitud [m]',
  },
  // Gravitation
  {
    M: 'masa [kg]',
    'R r h': 'distancia [m]',
    ρ: 'densidad [kg/m^3]',
    T: 'periodo [s]',
    V: 'potencial gravitatorio [J/kg], velocidad [m/s]',
    c: 'velocidad [m/s]',
    'U E W Ep': 'energía [J]',
    L: 'momento angular [kg*m^2/s]',
    ω: 'velocidad angular [rad/s]',
    'P F': 'fuerza [N]',
    g: 'gravedad [m/s^2]',
    'k K': 'constante de Kepler [s^2/m^3]',
    t: 'tiempo [s]',
  },
  // Springs and pendulums
  {
    'x y z A L h': 'distancia [m]',
    T: 'periodo [s]',
    f: 'frecuencia [Hz]',
    ω: 'frecuencia angular [rad/s]',
    'k K': 'constante elástica [N/m]',
    'E U Ec Ep Em': 'energía [J]',
    b: 'constante de rozamiento [kg/s]',
    I: 'momento de inercia [kg*m^2]',
    a: 'aceleración [m/s^2]',
    g: 'gravedad [m/s^2]',
    F: 'fuerza [N]',
    t: 'tiempo [s]',
  },
  // Elasticity
  {
    'σ E Y G K B p P τ': 'módulo o esfuerzo [Pa]',
    'ε γ': 'deformación [1]',
    'L x y': 'longitud [m]',
    A: 'superficie [m^2]',
    I: 'momento de inercia [m^4]',
    M: 'momento de fuerza [N*m]',
    w: 'carga por longitud [N/m]',
    V: 'volumen [m^3]',
    ρ: 'densidad [kg/m^3]',
    F: 'fuerza [N]',
  },
  // Liquids at rest
  {
    'p P': 'presión [Pa]',
    P: 'peso [N]',
    'E F': 'fuerza [N]',
    A: 'superficie [m^2]',
    V: 'volumen [m^3]',
    'ρ d D': 'densidad [kg/m^3]',
    dr: 'densidad relativa [1]',
    'd D L x': 'distancia [m]',
    'h z y H': 'altura [m]',
    'r R': 'radio [m]',
    M: 'masa [kg]',
    'γ Pe': 'peso específico [N/m^3]',
    'γ σ': 'tensión superficial [N/m]',
    a: 'aceleración [m/s^2]',
    g: 'gravedad [m/s^2]',
  },
  // Liquids that flow
  {
    'p P': 'presión [Pa]',
    P: 'potencia [W]',
    'Q G q': 'caudal [m^3/s]',
    A: 'superficie [m^2]',
    V: 'volumen [m^3], velocidad [m/s]',
    'ρ d D': 'densidad [kg/m^3]',
    'd D L x': 'distancia [m]',
    'h z y H': 'altura [m]',
    'r R': 'radio [m]',
    'η μ': 'viscosidad [Pa*s]',
    γ: 'peso específico [N/m^3]',
    W: 'trabajo [J]',
    Re: 'número de Reynolds [1]',
    'C Cd Cx': 'coeficiente [1]',
    F: 'fuerza [N]',
    g: 'gravedad [m/s^2]',
    t: 'tiempo [s]',
  },
  // Quanta and relativity
  {
    'h ħ': 'constante de Planck [J*s]',
    'f ν': 'frecuencia [Hz]',
    ω: 'frecuencia angular [rad/s]',
    v: 'velocidad [m/s], frecuencia [Hz]',
    λ: 'longitud de onda [m]',
    'c u': 'velocidad [m/s]',
    'E W U Ec Ep We φ Φ Q': 'energía [J]',
    p: 'momento lineal [kg*m/s]',
    M: 'masa [kg]',
    'N n Z A γ β': 'número [1]',
    e: 'carga elemental [C]',
    q: 'carga [C]',
    V: 'voltaje [V]',
    ε: 'permitividad [F/m]',
    K: 'constante de Coulomb [N*m^2/C^2], energía [J]',
    R: 'constante de Rydberg [1/m]',
    'L x r': 'distancia [m]',
    T: 'temperatura [K]',
    'k kB': 'constante de Boltzmann [J/K]',
    t: 'tiempo [s]',
  },
  // Waves and sound
  {
    λ: 'longitud de onda [m]',
    'x y z A L': 'distancia [m]',
    'f ν': 'frecuencia [Hz]',
    ω: 'frecuencia angular [rad/s]',
    T: 'periodo [s], tensión [N]',
    'c u V': 'velocidad [m/s]',
    k: 'número de onda [1/m]',
    I: 'intensidad [W/m^2]',
    'n N β': 'número [1]',
    μ: 'densidad lineal [kg/m]',
    'α β μ': 'coeficiente de absorción [1/m]',
    E: 'módulo de Young [Pa]',
    F: 'fuerza [N]',
    ρ: 'densidad [kg/m^3]',
    t: 'tiempo [s]',
  },
  // Intensity of waves
  {
    I: 'intensidad [W/m^2]',
    P: 'potencia [W]',
    E: 'energía [J], potencia [W]',
    A: 'superficie [m^2]',
    'r R x': 'distancia [m]',
    t: 'tiempo [s]',
    'β N n': 'número [1]',
    'α β μ': 'coeficiente de absorción [1/m]',
  },
  // Interference
  {
    'd a b D L R x y λ': 'distancia [m]',
    'm n k N': 'orden [1]',
  },
  // Lenses and mirrors
  {
    's r R f h o i p q y a b x d D L': 'distancia [m]',
    'P φ': 'potencia de una lente [1/m]',
    n: 'índice de refracción [1]',
    'A β M': 'aumento [1]',
  },
  // Electric fields
  {
    'q Q': 'carga [C]',
    e: 'carga elemental [C]',
    'K k': 'constante de Coulomb [N*m^2/C^2]',
    E: 'campo eléctrico [V/m], energía [J]',
    'V U': 'voltaje [V]',
    'U Ep Ec W': 'energía [J]',
    u: 'densidad de energía [J/m^3]',
    ε: 'permitividad [F/m]',
    'ε0 epsilon0': 'permitividad del vacío [F/m]',
    εr: 'número [1]',
    'Φ φ': 'flujo eléctrico [V*m]',
    σ: 'densidad de carga [C/m^2]',
    λ: 'densidad de carga [C/m]',
    ρ: 'densidad de carga [C/m^3]',
    C: 'capacidad [F]',
    A: 'superficie [m^2]',
    'x y h r R L': 'distancia [m]',
    a: 'aceleración [m/s^2]',
    g: 'gravedad [m/s^2]',
    'F T': 'fuerza [N]',
    p: 'momento dipolar [C*m]',
    t: 'tiempo [s]',
  },
  // Circuits
  {
    'V U': 'voltaje [V]',
    'ε E fem': 'fuerza electromotriz [V]',
    'I i': 'corriente [A]',
    'R r': 'resistencia [ohm]',
    r: 'longitud [m]',
    'X Z': 'impedancia [ohm]',
    'Y G': 'conductancia [S]',
    P: 'potencia [W]',
    'Q q': 'carga [C]',
    'Q W E': 'energía [J]',
    C: 'capacidad [F]',
    L: 'inductancia [H], longitud [m]',
    A: 'superficie [m^2]',
    ρ: 'resistividad [ohm*m]',
    σ: 'conductividad [S/m]',
    α: 'coeficiente de temperatura [1/K]',
    T: 'periodo [s], temperatura [K]',
    f: 'frecuencia [Hz]',
    τ: 'constante de tiempo [s]',
    'η N n': 'número [1]',
    J: 'densidad de corriente [A/m^2]',
    t: 'tiempo [s]',
  },
  // Alternating current
  {
    'V U ε': 'voltaje [V]',
    'I i': 'corriente [A]',
    'R X Z': 'impedancia [ohm]',
    'P Q S': 'potencia [W]',
    C: 'capacidad [F]',
    L: 'inductancia [H]',
    f: 'frecuencia [Hz]',
    ω: 'frecuencia angular [rad/s]',
    T: 'periodo [s]',
    'j N': 'número [1]',
    t: 'tiempo [s]',
  },
  // Magnetic fields
  {
    B: 'campo magnético [T]',
    H: 'intensidad de campo [A/m]',
    'I i': 'corriente [A]',
    'q Q e': 'carga [C]',
    μ: 'permeabilidad [T*m/A]',
    'μ0 mu0': 'permeabilidad del vacío [T*m/A]',
    μr: 'número [1]',
    N: 'número de vueltas [1]',
    n: 'vueltas por metro [1/m], partículas por volumen [1/m^3]',
    'L r R x': 'distancia [m]',
    A: 'superficie [m^2]',
    F: 'fuerza [N]',
    a: 'aceleración [m/s^2]',
    T: 'periodo [s]',
    f: 'frecuencia [Hz]',
    ω: 'frecuencia angular [rad/s]',
    'M τ': 'momento de fuerza [N*m]',
    M: 'imanación [A/m]',
    E: 'campo eléctrico [V/m], energía [J]',
    u: 'densidad de energía [J/m^3]',
    S: 'superficie [m^2], intensidad [W/m^2]',
    V: 'voltaje [V]',
    'P p': 'presión [Pa], potencia [W]',
    Ec: 'energía cinética [J]',
    ε: 'permitividad [F/m]',
    'ε0 epsilon0': 'permitividad del vacío [F/m]',
    c: 'velocidad [m/s]',
    t: 'tiempo [s]',
  },
  // Induction
  {
    'ε fem E V U': 'fuerza electromotriz [V]',
    'Φ φ': 'flujo magnético [Wb]',
    B: 'campo magnético [T]',
    N: 'número de vueltas [1]',
    A: 'superficie [m^2]',
    L: 'inductancia [H], longitud [m]',
    M: 'inductancia [H]',
    'I i': 'corriente [A]',
    R: 'resistencia [ohm]',
    'W E U': 'energía [J]',
    P: 'potencia [W]',
    Q: 'carga [C]',
    F: 'fuerza [N]',
    μ: 'permeabilidad [T*m/A]',
    'μ0 mu0': 'permeabilidad del vacío [T*m/A]',
    T: 'periodo [s]',
    f: 'frecuencia [Hz]',
    ω: 'frecuencia angular [rad/s]',
    t: 'tiempo [s]',
  },
  // Scales of temperature
  {
    '°C °F C F K T t': 'temperatura [K]',
  },
  // Real gases and mixtures
  {
    'p P': 'presión [Pa]',
    V: 'volumen [m^3]',
    Vm: 'volumen molar [m^3/mol]',
    T: 'temperatura [K]',
    n: 'cantidad de sustancia [mol]',
    R: 'constante de los gases [J/(mol*K)]',
    'x X χ xi': 'fracción molar [1]',
    pi: 'presión [Pa], número π [1]',
    a: 'constante de Van der Waals [Pa*m^6/mol^2]',
    b: 'constante de Van der Waals [m^3/mol]',
  },
  // Radioactivity
  {
    'N n A Z': 'número [1]',
    λ: 'constante de desintegración [1/s]',
    A: 'actividad [1/s]',
    'T τ': 'tiempo [s]',
    M: 'masa [kg]',
    'R r': 'radio [m]',
    t: 'tiempo [s]',
  },
  // Solutions and stoichiometry
  {
    n: 'cantidad de sustancia [mol]',
    'M c C': 'concentración [mol/m^3]',
    M: 'masa molar [kg/mol]',
    'Mm PM Pm Eq': 'masa molar [kg/mol]',
    V: 'volumen [m^3]',
    Vm: 'volumen molar [m^3/mol]',
    'c C': 'concentración en masa [kg/m^3]',
    N: 'número de partículas [1], normalidad [mol/m^3]',
    NA: 'constante de Avogadro [1/mol]',
    ppm: 'partes por millón [1], partes por millón [kg/m^3]',
    'ρ d D': 'densidad [kg/m^3]',
    'P p Π': 'presión [Pa]',
    π: 'número π [1], presión osmótica [Pa]',
    R: 'constante de los gases [J/(mol*K)]',
    'T t': 'temperatura [K]',
    'x X χ': 'fracción molar [1]',
    i: 'número [1]',
  },
  // Colligative properties
  {
    T: 'temperatura [K]',
    'Ke Kc Kb Kf ke kc kb kf': 'constante molal [K*kg/mol]',
    m: 'molalidad [mol/kg], masa [kg]',
    b: 'molalidad [mol/kg]',
    'M Mm': 'masa molar [kg/mol]',
    i: 'número [1]',
  },
  // Rates and equilibrium
  {
    '[]': 'concentración [mol/m^3], número [1]',
    'c C M': 'concentración [mol/m^3]',
    s: 'solubilidad [mol/m^3], número [1]',
    n: 'cantidad de sustancia [mol], número [1]',
    V: 'volumen [m^3], velocidad de reacción [mol/(m^3*s)]',
    'P p': 'presión [Pa]',
    'K Q Ka Kb Kw Ks Kps': 'constante de equilibrio [1], constante de equilibrio [mol/m^3]',
    Kc: 'constante de equilibrio [mol/m^3], constante de equilibrio [1]',
    Kp: 'constante de equilibrio [Pa], constante de equilibrio [1]',
    'k A':
      'constante de velocidad [1/s], constante de velocidad [m^3/(mol*s)], constante de velocidad [m^6/(mol^2*s)]',
    v: 'velocidad de reacción [mol/(m^3*s)]',
    'Ea E G H': 'energía molar [J/mol]',
    R: 'constante de los gases [J/(mol*K)]',
    T: 'temperatura [K]',
    S: 'entropía molar [J/(mol*K)]',
    'α a b pH pOH pKa pKb pKw': 'número [1]',
    t: 'tiempo [s]',
  },
  // Reactions and their energy
  {
    'G H U Q q W': 'energía [J]',
    S: 'entropía [J/K]',
    T: 'temperatura [K]',
    'p P': 'presión [Pa]',
    V: 'volumen [m^3]',
    n: 'cantidad de sustancia [mol], número [1]',
    R: 'constante de los gases [J/(mol*K)]',
    F: 'constante de Faraday [C/mol]',
    'E ε': 'fuerza electromotriz [V]',
    I: 'corriente [A]',
    'z K': 'número [1]',
    'M Eq': 'masa molar [kg/mol]',
    Q: 'carga [C], número [1]',
    t: 'tiempo [s]',
  },
]

/** Laws of few letters. Beside any other letter, these mean what they do in its chapter. */
const SHORT_LAWS: readonly Rows[] = [
  // In series and in parallel
  {
    I: 'corriente [A]',
    R: 'resistencia [ohm]',
    C: 'capacidad [F]',
  },
  // Dilutions
  {
    'C M': 'concentración [mol/m^3]',
    V: 'volumen [m^3]',
    n: 'cantidad de sustancia [mol]',
  },
  // Orbits
  {
    T: 'periodo [s]',
    G: 'constante de gravitación [N*m^2/kg^2]',
    M: 'masa [kg]',
    'r a': 'distancia [m]',
  },
]

/** What letters mean in any of these chapters that says nothing else of them. */
const COMMON: Rows = {
  xi: 'posición inicial [m]',
  m: 'masa [kg]',
  v: 'velocidad [m/s]',
  'd l': 'distancia [m]',
  S: 'superficie [m^2]',
  'θ φ α β': 'ángulo [rad]',
  'π pi': 'número π [1]',
  e: 'número e [1]',
  G: 'constante de gravitación [N*m^2/kg^2]',
}

/**
 * Each group is a chapter of its own, as in the physics above, but neither `COMMON` nor `NUMBERS`
 * is added to these. So m is a length in a triangle and a slope in the equation of a line, with no
 * mass competing at the same level. Rows of one chapter add up for a repeated letter: among
 * figures, B is first a length, then the area of a base, and last an angle. A letter that a group
 * lacks is still found through the other chapters, marked as foreign.
 */
const GEOMETRY: readonly Rows[] = [
  // Figures and bodies
  {
    'A S': 'área [m^2]',
    V: 'volumen [m^3]',
    P: 'perímetro [m]',
    'a b c d e h l p r s x y ap B C D H L R': 'longitud [m]',
    B: 'área de la base [m^2]',
    'α β γ θ φ A B': 'ángulo [rad]',
    'n N': 'número [1]',
  },
  // Cones and triangles
  {
    'A S': 'área [m^2]',
    'a b c g h m n r R': 'longitud [m]',
    'α β γ A B C': 'ángulo [rad]',
  },
  // Sides with other names
  {
    P: 'perímetro [m]',
    'm n': 'longitud [m]',
  },
  // Equations
  {
    'x a b c': 'número [1]',
  },
  // Lines
  {
    'x y b d n': 'longitud [m]',
    'A B': 'coeficiente [1]',
    C: 'longitud [m]',
    'm a k': 'pendiente [1]',
    'α θ': 'ángulo [rad]',
  },
]

/** Constants that books write without their unit. */
const NUMBERS: Rows = {
  '9.8 9.81': 'número [1], gravedad [m/s^2]',
  '273 273.15 32': 'número [1], temperatura [K]',
  '0.082 8.31 8.314': 'número [1], constante de los gases [J/(mol*K)]',
  '96500 96485': 'número [1], constante de Faraday [C/mol]',
  22.4: 'número [1], volumen molar [m^3/mol]',
  '0.059 0.0592': 'número [1], fuerza electromotriz [V]',
  '9000000000 8990000000': 'número [1], constante de Coulomb [N*m^2/C^2]',
  '6.67e-11': 'número [1], constante de gravitación [N*m^2/kg^2]',
  '6.63e-34 6.626e-34': 'número [1], constante de Planck [J*s]',
  300000000: 'número [1], velocidad de la luz [m/s]',
  '1.6e-19': 'número [1], carga elemental [C]',
}

/** What a name may mean in one chapter, the likeliest first. What the chapter doesn't have means what it does in the first that has it. */
export type Chapter = (name: string) => readonly Meaning[]

/**
 * A chapter after parsing, with one name to a key, where the keys of `Rows` may hold several. The
 * lists are handed to callers as they are, not copied, so they have to stay unchanged; hence the
 * readonly types.
 */
type Table = ReadonlyMap<string, readonly Meaning[]>

/**
 * Parses the rows of one chapter. Every name of a key gets all the meanings of its text, added
 * after those from earlier rows. Among gases, v has a row as a velocity and then shares one with V
 * as a volume, so it ends with the velocity at rank 0 and the volume at rank 1, while V has only
 * the volume.
 */
function tableOf(rows: Rows): Table {
  const table = new Map<string, readonly Meaning[]>()
  // Entries come in the order they were written, which decides the ranks. The exception in
  // JavaScript is a key that is a whole number, such as 300000000: it is moved to the front. That
  // changes nothing here, since each of the numbers stands in a single row.
  for (const [names, text] of Object.entries(rows)) {
    // Each match is a description, a space and a unit in brackets, closed by a comma and a space
    // or by the end: 'volumen [m^3], velocidad [m/s]' gives two meanings. A description can
    // therefore hold neither a comma nor an opening bracket. Text that doesn't fit the pattern
    // raises no error; it just adds no meaning, so a new row has to keep to this form exactly.
    const meanings = [...text.matchAll(/([^[,]+) \[(.*?)\](?:, |$)/g)].map(
      ([, description = '', unit = '']) => ({ unit, description }),
    )
    // A single space separates names, so the name '[]', which stands for a concentration, needs no
    // special care.
    for (const name of names.split(' ')) {
      // New meanings go to the end, so those already there keep their place and their rank.
      // Replacing the list instead would leave a letter with only its last row.
      const all = [...(table.get(name) ?? []), ...meanings]
      // Ranks count different descriptions, not entries. The rate constant k has three units, one
      // for each order of reaction, under the same words; all three get rank 0, as none is
      // likelier than the others. Only a different description would get rank 1.
      const kinds = [...new Set(all.map(({ description }) => description))]
      // The rank goes after the spread so that it replaces the one from an earlier row, since the
      // whole list is ranked anew each time.
      table.set(
        name,
        all.map((meaning) => ({ ...meaning, rank: kinds.indexOf(meaning.description) })),
      )
    }
  }
  return table
}

/**
 * Used for the chapters that don't take in `COMMON`, which would otherwise have no π of their own
 * and find it only as a foreign letter. The rows come after it, so a chapter with the very same
 * key would put its own text in place of this one.
 */
const withPi = (rows: Rows) => tableOf({ 'π pi': 'número π [1]', ...rows })

/**
 * The order decides which chapter lends a letter to those that lack it: short laws first, then the
 * common letters, physics and chemistry, and geometry last. In a physics chapter its own entry
 * replaces the common one whole, without merging. That is why the colligative properties, where m
 * is first a molality, have to list the mass again. The numbers join the chapter's rows before
 * parsing, so 9.8 is there a plain number at rank 0 and a gravity at rank 1.
 */
const tables: readonly Table[] = [
  ...SHORT_LAWS.map(withPi),
  tableOf(COMMON),
  ...PHYSICS_AND_CHEMISTRY.map((rows) => new Map([...tableOf(COMMON), ...tableOf({ ...rows, ...NUMBERS })])),
  ...GEOMETRY.map(withPi),
]

/**
 * The likeliest meaning of each name in the first table that has it. A map keeps the last value
 * set for a key, so the tables are walked backwards and the earliest one wins; `toReversed` makes
 * a copy and leaves `tables` in order. Refraction has no V, for example, and gets the volume from
 * the dilutions, not the voltage from the circuits. Rank 1 puts such a loan behind the first
 * meaning of a letter that the chapter does define.
 */
const firstMeanings = new Map(
  tables
    .toReversed()
    .flatMap((table) =>
      [...table].map(([name, [first]]) => [name, [{ ...first!, rank: 1, isForeign: true }]]),
    ),
)

/**
 * One function for each table, in the same order. Each keeps its own table and shares the
 * fallback, so a call only looks things up and parses nothing.
 */
export const chapters: readonly Chapter[] = tables.map((own) => (name) => {
  // Names may be typed in ASCII while most rows use the Greek letter, so both forms are needed:
  // rho has to find the row of ρ.
  const letter = prettyVariableName(name)
  // The name as typed goes first, because a chapter may tell the two forms apart: among gases, pi
  // is first a pressure and π only the number. The chapter's own entry, in either form, comes
  // before any loan from another. A name that no chapter knows gives an empty list, not undefined,
  // so a caller can go through the result without a check.
  return own.get(name) ?? own.get(letter) ?? firstMeanings.get(letter) ?? []
})

/** Whether a name stands for a quantity in some chapter. */
export const isSymbol = (name: string) =>
  firstMeanings.has(name) || firstMeanings.has(prettyVariableName(name))
