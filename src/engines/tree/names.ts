import { eachFunction, functionsWith, NUMBER_FUNCTIONS, numbersTakenBy } from '../functions.ts'

const words = (text: string) => text.split(/\s+/)

/** Constants that every expression knows; a user cannot take these names. */
export const builtinConstantNames = new Set(words('pi e i phi tau Infinity true false'))

/** Functions of an angle: their argument is read in the user's angle unit. */
export const trigFunctionNames = new Set(functionsWith(({ angle }) => angle === 'taken'))

/** Functions that give an angle, in the user's angle unit. */
export const inverseTrigFunctionNames = new Set(functionsWith(({ angle }) => angle === 'given'))

/** Other names of a function, each with the name that the library knows. */
export const functionAliases = new Map<string, string>(
  Object.entries({
    ...Object.fromEntries(eachFunction('also')),
    re: 'Re',
    im: 'Im',
    arg: 'Arg',
    conj: 'conjugate',
    trace: 'tr',
  }).flatMap(([name, others]) => words(others).map((other): [string, string] => [other, name])),
)

/** Names of functions that stay free for the user's own variables and functions. */
export const freeAliases = new Map(
  Object.entries({ media: 'mean', promedio: 'mean', mediana: 'median', moda: 'mode', varianza: 'variance' }),
)

/** What an expression may call, besides the user's own functions. */
export const builtinFunctionNames = new Set([
  ...Object.keys(NUMBER_FUNCTIONS),
  ...words('re im conj arg cis det inv transpose trace rank dot cross norm'),
  ...words('identity zeros ones size sum prod mean median mode std variance random randomInt'),
  ...words('catalan multinomial tvTrig tvAtrig tvAtan2 tvPolar'),
  ...functionAliases.keys(),
])

/** Whether a name before a parenthesis is what a key of the calculator writes. */
export const isCalculatorCall = (name: string) =>
  builtinFunctionNames.has(name) || /^(?:diff|integrate|limit)$/.test(name)

/** The most arguments that a function takes; those of lists take any number. */
export const mostArguments = new Map<string, number>([
  ...Object.keys(NUMBER_FUNCTIONS).map((name) => [name, numbersTakenBy(name)![1]] as const),
  ...words('re im conj arg cis det inv transpose trace rank norm size catalan').map(
    (name) => [name, 1] as const,
  ),
  ...words('dot cross random randomInt').map((name) => [name, 2] as const),
])

/** Counting functions with a letter for a name: the letter stays free for a variable. */
export const countingLetterNames = words('C V P CR VR PC PR')

/**
 * Names of the expression library that would change it, run text or need another engine.
 * No expression may call them.
 */
export const blockedFunctionNames = new Set(
  words(
    'import config create createUnit evaluate parse compile parser resolve reviver replacer simplify ' +
      'simplifyCore simplifyConstant derivative rationalize help chain typed symbolicEqual leafCount ' +
      'eval Function constructor',
  ),
)

/**
 * What textbooks write with several letters and mean as one quantity, though each of them is a letter, too. What is a product in
 * the same books is not here: hf, ac, CV, RT, PV.
 */
const INDEXED_QUANTITIES = words(
  'Ec Ep Em Ek Ea Ef Ei Epe Epg Eci Ecf Epi Epf Emi Emf EC EP EM vf vi vx vy vz vm ve vs Ve Vf Vi Vm VL VC vox voy vfx vfy ' +
    'Tf Ti tf ti Lf Lv Fr fr Fc Fg Fe Fn Fm FN Fcp Fy Px Py Pe XL XC Kc Kp Ka Kb Kw Km Ks Kps Kf Ke NA Cp Cv Ce cp cv ce ' +
    'Qd Qs Yd Ean Pcr Teb Vbe Vcc Vce TC TF TK RH Vef Ief Req Ceq Leq Zeq Teq VBE VCE VCC VBB WFr WFNC Wnc Sxy ' +
    'Mm σx σy σxy σe σadm μs μk μc μe θc θB iL λn ωn εr ΦE ΦB xCM yCM vCM rCM xcm ycm vcm rcm Icm ICM',
)
const WHOLE_QUANTITIES = words(
  'pH pOH pKa pKb pKw ppm fem COP Pot IMC TMB FCM RIC VF VA VP FV VN VAN TIR TAE TIN IPC PIB PIBpc PIBpm PIBcf PIBn PIBr PNB PNN PNNcf PVu UMg ' +
    'IVA PVP CT CF CFT CVT CVu IT BT CMe CMg CTMe CVMe CFMe IMe IMg BMg PMe PMg PMc RMS UMx UMy UMgx UMgy ' +
    'BN PN PNC ANC BAII BPA ROE ROA PER PMC PMM PET PPN PPB PIN XN NX',
)
/** What is written below a letter: hmax, Rtot, Fres, EcA, WAB. Nobody has an o for a factor: vo, No. */
const BELOW =
  'max|min|tot|total|med|orb|esc|obs|rms|roz|abs|atm|man|ced|ext|ind|res|neta|util|real|inicial|final|cat|pila|osm|rev|rel|neto|enl|emp|fot|int|agua|aire|teo'
const INDEXED = new RegExp(
  `^(?:${INDEXED_QUANTITIES.join('|')}|[A-Zadfhmp-sv-z]o|E[cpm](?:[A-D]|max)|[FIRUVW][A-D]{2}|\\p{L}(?:${BELOW}))$`,
  'u',
)

/** vf is v_f, and pH stays pH. */
const nameOf = (quantity: string) =>
  WHOLE_QUANTITIES.includes(quantity)
    ? quantity
    : INDEXED.test(quantity)
      ? `${greekNames.get(quantity[0]!) ?? quantity[0]}_${quantity.slice(1)}`
      : undefined

const greekLetters =
  'α alpha β beta γ gamma δ delta ε epsilon ζ zeta η eta θ theta ι iota κ kappa λ lambda μ mu ν nu ξ xi ' +
  'ο omicron π pi ρ rho σ sigma ς sigma τ tau υ upsilon φ phi χ chi ψ psi ω omega ϕ phi ϑ theta ϵ epsilon ' +
  'ϱ rho ϖ pi Γ Gamma Δ Delta Θ Theta Λ Lambda Ξ Xi Π Pi Σ Sigma Υ Upsilon Φ Phi Ψ Psi Ω Omega'

/** The name of each Greek letter, as a formula field writes it. */
export const greekNames = new Map<string, string>(
  [...greekLetters.matchAll(/(\S+) (\S+)/g)].map(([, letter = '', name = '']) => [letter, name]),
)

const DIFFERENCE = /^(?:Δ|Delta)(?=\p{L}+$)/u

/**
 * The tree's name of a quantity that is written with several letters. The difference ΔT is one, too, and its name DeltaT.
 * Undefined for other words, which may be products.
 */
export function quantityNamed(written: string): string | undefined {
  const word = written.replace(/[áéíóú]/g, withoutAccent)
  const whole = word.replace(DIFFERENCE, '')
  if (whole === word) return nameOf(word) ?? (MARKED.test(word) ? word : undefined)
  // ΔHr, and ΔTc = Kc·m
  const indexed = /^[GHST][bcefprv]$/.test(whole) ? `${whole[0]}_${whole[1]}` : undefined
  const name = nameOf(whole) ?? indexed ?? greekNames.get(whole) ?? (MARKED.test(whole) ? whole : undefined)
  // ΔPT is no P·T.
  if (name || whole.length === 1 || /^[A-Z]{2}$/.test(whole) || greekSigns.has(whole))
    return `Delta${name ?? whole}`
  return undefined
}

/**
 * The tree's name of letters that are one name because somebody says so, as he does who gives them a value: mu_s for μs, DeltaH_vap, and
 * fprime for f'. Latin letters stay as they are typed, Sx, but for the accent of Pmáx.
 */
export function nameWritten(word: string): string {
  const [, difference = '', first = '', bar = '', index = '', prime = ''] =
    /^(Δ?)(\p{L})(_?)(.*?)('?)$/u.exec(word.replace(/[áéíóú]/g, withoutAccent)) ?? []
  const letter = greekNames.get(first) ?? first
  if (!difference && !prime && (letter === first || !/\p{L}/u.test(index))) return letter + bar + index
  const below = [...index].map((sign) => greekNames.get(sign) ?? sign).join('')
  return `${difference && 'Delta'}${letter}${prime && 'prime'}${below && `_${below}`}`
}

const withoutAccent = (letter: string) => letter.normalize('NFD')[0]!

/** The s' of 1/s' = 1/f − 1/s and the x̄ of a mean, as texts have them. But mbar is a unit, and A an event or a matrix. */
const MARKED = /^(?:\p{L}+prime|(?![cdhkmA-DGM])[A-Za-z]bar)$/u

/** A text of the engines' with its names as people write them: λ_1 for lambda_1, ΔT, f′ for fprime, and x̄. */
export const withGreekSigns = (text: string): string =>
  text.replace(
    /(?<![A-Za-z\d])(Delta(?=[A-Za-z]))?([A-Za-z]+?)(prime)?(?![A-Za-z])/g,
    (word, difference: string | undefined, name: string, prime = '') => {
      if (/^.bar$/.test(word) && MARKED.test(word)) return `${word[0]}\u0304`
      const sign = greekSigns.get(name) ?? name
      if (prime && sign.length > 1) return word
      return `${difference ? 'Δ' : ''}${sign}${prime && '′'}`
    },
  )

const greekSigns = new Map([...greekNames].reverse().map(([letter, name]) => [name, letter]))
