import { greekNames, quantityNamed, withGreekSigns } from '../../engines/tree/names.ts'
import type { Token } from '../../engines/tree/token.ts'
import { factorsTwice } from './factors-twice.ts'

type NamesShown = [word: string, name: Pick<Token, 'text' | 'refused'>][]

/**
 * What a line shows to be one name, though each of its letters could be one: the xi beside xf, the s' of 1/s' = 1/f − 1/s, and the
 * ac that it asks for. The line may be LaTeX, too.
 */
export function namesShownIn(line: string): ReadonlyMap<string, NamesShown[0][1]> {
  const plain = line
    .replace(/\^\s*(?:\{\s*)?\\prime(?![A-Za-z])(?:\s*\})?|[′’´]/g, "'")
    .replace(/\\([A-Za-z]+) *|(?<![A-Za-z])[a-z]{3,}(?![A-Za-z])/g, (word, command) => {
      const sign = withGreekSigns(command ?? word)
      if (greekNames.has(sign)) return sign
      return command ? (/^(?:[dt]?frac|int)$/.test(command) ? '/' : ' ') : word
    })
    .replace(/\\[,;:! ]/g, ' ')
    // x_f is written xf, too.
    .replace(/(?<=\p{L})_(?:\{(\w+)\}|\((\w+)\)|(\w+))/gu, '$1$2$3')
  const names = [...askedFor(plain), ...primed(plain), ...factors(plain)]
  if (isEquation(plain)) {
    const equation = plain.replace(SAID_AROUND, '')
    const asked = (plain.match(SAID_AROUND) ?? []).join(' ').match(/(?<!\p{L})\p{L}(?!\p{L})/gu) ?? []
    const found: NamesShown = [
      ...factorsTwice(equation).map((word): NamesShown[0] => [word, { text: indexed(word) }]),
      ...given(equation),
      ...besideOthers(equation),
    ]
    const others = found.reduce((text, [word]) => text.replaceAll(word, ' '), equation)
    // Whoever asks for the R of RT = 5 has a product.
    const isAskedIn = (word: string) =>
      asked.some((letter) => word.includes(letter) && !others.includes(letter))
    const products = found.filter(([word]) => isAskedIn(word)).map(([[first]]) => first)
    names.push(...found.filter(([[first]]) => !products.includes(first)))
    // a = Ci(1 + i)^n
    if (
      /(?<!\p{L})Ci *\(/u.test(equation) &&
      hasLetter(equation, 'i') &&
      !names.some(([word]) => word === 'Ci')
    )
      names.push(['Ci', { text: 'Ci', refused: '¿C·i o la función Ci(x)? Escribe C·i·(…) o Ci(x).' }])
  }
  // VR(5, 2) counts.
  if (isEquation(plain) && /VR(?! ?\()/.test(plain)) names.push(['VR', { text: 'V_R' }])
  return new Map(names)
}

/** What asks for a letter of the equation: despejar V de …, halla V: …, and the end of resolver(…, V). */
const SAID_AROUND = /^[^=]*(?:: | de | en )|[,;] *\p{L}\w* *\)$| (?:para|respecto a) \S+$/gu

const isEquation = (line: string) => /(?<!:)=/.test(line)

/** Whether a letter stands in the line by itself. */
const hasLetter = (line: string, letter: string) =>
  new RegExp(`(?<!\\p{L})${letter}(?![\\p{L}'])`, 'u').test(line)

/** despejar ac de ac = v²/r */
function askedFor(line: string): NamesShown {
  const name = /despej\p{L}+[ (]+(\p{L}\p{L}) *(?=de|en|:)/u.exec(line)?.[1]
  return name && !quantityNamed(name) ? [[name, { text: indexed(name) }]] : []
}

/**
 * What stands alone before the = is what a formula gives: an = ω²R, FR = ma, Qf = mLf. But textbooks begin with products, too:
 * PV = nRT, hf = W + Ec.
 */
function given(line: string): NamesShown {
  const words = [...line.matchAll(/(?:^|[;:(,]) *(\p{L}{2}) *=/gu)].map(([, word = '']) => word)
  return words
    .filter((word) => isGiven(word, line) && !quantityNamed(word))
    .map((word) => [word, { text: indexed(word) }])
}

function isGiven(word: string, line: string): boolean {
  const isRepeated = hasLetter(line, word[1]!)
  // Cn = Co(1 + i)^n
  if (new RegExp(`(?<!\\p{L})${word[0]}[o0]`, 'u').test(line)) return true
  // PA = DP is about matrices.
  if (/^[A-DMNPQX =·*+-]*=.*[A-Z][*·]?[A-Z]/.test(line) && !/[^A-DMNPQX =·*+-]/.test(line)) return false
  // at = αR, but at = v
  if (word === 'at') return /α/.test(line)
  // ac = v²/r and an = 2n + 1, but ac = bd and an = 5
  if (/^a[cmn]$/.test(word)) return /[vωα]/.test(line) || (word === 'an' && isRepeated)
  if (word === 'RT' && line.includes('P')) return false
  // Tx = λx has T·x, but IR = V/R no I·R.
  const isProduct = /[xyz]$/.test(word)
    ? isRepeated || /^[fgv]/.test(word)
    : word === 'VI' || (PRODUCTS.has(word) && !isRepeated)
  return !isProduct && /^(?:[EFIPQRTUVWfgv][A-Za-z]|t[bhmsv]|[AM]L)$/.test(word)
}

const PRODUCTS = new Set(
  'Ed EI Eq Fd Fs Ft Fv FL Ir It IR IZ Pt Pv PM PV Qt QV RC RI Td TS Vd Vq Vt VI ft fT gh gt vt vT'.split(
    ' ',
  ),
)

/** No function is taken of what has an index: h(f − f0), mg(h1 − h2) and f(v + vo) are products. But f(x1 + h) is none. */
function factors(line: string): NamesShown {
  const called = [...line.matchAll(/([fgh]) *\(([^()]*[-+−][^()]*)/g)]
  return called
    .filter(([, , inside = '']) => /(?<!\p{L})(?:[b-su-wyzA-Z]\d|v[a-z])/u.test(inside))
    .map(([, letter = '']) => [letter, { text: letter }])
}

/**
 * Where neither x nor t stands, f' and s' are a second frequency and distance, and so is any primed letter that is asked for. Where one
 * is a name, the others are, too: n/s = n'/s'. But f' = f·340/320 may be about a derivative.
 */
function primed(line: string): NamesShown {
  const points = [...line.matchAll(/(?<!\p{L})([A-Z]')[ {}]*([A-Z]')/gu)].flatMap(([, ...both]) => both)
  if (points.length) {
    const refused = 'Llama a cada segmento con una letra: A′B′ parece un producto de derivadas.'
    return points.map((point) => [point, { text: `${point[0]}prime`, refused }])
  }
  const isAsked = /despej/.test(line)
  // Also the t of vt.
  const isTimeless = !/(?<!\p{L})\p{L}?[xt](?!\p{L})/u.test(line)
  const names = [...line.matchAll(/(?<!\p{L})(Δ?\p{L}[\p{L}\d]?)'(?!['(])/gu)].map(([, name = '']) => name)
  // Also the velocities after a collision, v1' and vA'.
  const seconds = names.filter((name) => /^[fs]$|^[pv]./.test(name))
  if (!isAsked && !(isTimeless && seconds.length)) return []
  /** Below a bar nobody writes a derivative. */
  const isClear = (name: string) =>
    name.length > 1 || !hasLetter(line, name) || new RegExp(`(?:/\\(?|}{)[^(){}/=]*${name}'`).test(line)
  // f' = f(v + vo)/(v − vs)
  const isDoppler = /(?<!\p{L})v[a-su-zA-Z]/u.test(line) && hasLetter(line, 'v')
  const isDoubtful = isEquation(line) && !/despej/.test(line) && !isDoppler && !seconds.some(isClear)
  return names.map((letter) => {
    const refused = `¿${letter}′ es otra magnitud o la derivada de ${letter}? Escribe ${letter}_2 o d${letter}/dt.`
    return [`${letter}'`, { text: withPrime(letter), ...(isDoubtful && { refused }) }]
  })
}

/** Indices that belong together: initial and final, bodies and substances, the two coils of a transformer. */
const INDICES = ['ifo0', 'ABCDFLMNORST', 'ops', 'ir', 'ds']
/** Behind capitals also those of solutions, heat, temperatures, power, circuits, forces and costs. */
const INDICES_OF_CAPITALS = [
  ...INDICES,
  'acgp',
  'abt',
  'cf',
  'ut',
  'vp',
  'cv',
  'CV',
  'FI',
  'blt',
  'xyzr',
  'BCE',
  'CFK',
  'CLR',
  'FV',
  'PS',
]
/** What only these letters have: an acceleration's parts, the masses of particles. */
const INDICES_OF: Partial<Record<string, string>> = { a: 'nt', m: 'enpN' }

/**
 * Two words that begin alike and end in such indices: xi and xf, nA and nB. Nobody can tell where all these indices are letters of
 * the line, too, as in kA + kB = k(A + B).
 */
function besideOthers(line: string): NamesShown {
  // A field draws Π for Pi, and π for the pi of Δp = pf − pi.
  const spelt = line
    .replaceAll('Π', 'Pi')
    .replace(/(?<=[=+\-−(] *)π(?= *(?:$|[=+\-−)]))|^π(?= *=)/gu, /(?<!\p{L})p[f0]/u.test(line) ? 'pi' : 'π')
    // Zmp + (A − Z)mn
    .replace(/(?<=[ZN])(?=m[pn])/g, ' ')
  const words = [...spelt.matchAll(/(?<!\p{L})(\p{L})(?:(\d)(?!\d)|(\p{L})(?!\p{L}))/gu)]
    .map(([word, first = '', digit, index = '']) => ({ word, first, index: digit ?? index }))
    // The dx of an integral and the dA of a derivative are none.
    .filter(
      ({ first, index }) => first !== 'π' && (first !== 'd' || /[io]/.test(index) || !/[/∫]/.test(line)),
    )
  /** The indices that show this one to be another. */
  const indicesBeside = ({ first, index }: (typeof words)[number]) => {
    const own = new Set(words.flatMap((other) => (other.first === first ? [other.index] : [])))
    // RT = R1 + R2, Tm = (T1 + T2)/2, xM = (xA + xB)/2
    if (/[TtmMG]/.test(index) && (own.has('1') ? own.has('2') : own.has('A') && own.has('B'))) return [index]
    // y − ym = m(x − xm)
    const arePoint = words.some(
      (other) => other.index === index && other.word !== first + index && /[xy]/.test(other.first),
    )
    if (/[xy]/.test(first) && arePoint && hasLetter(line, 'x') && hasLetter(line, 'y')) return [index]
    // Mg − T = Ma
    if (/^M[ag]/.test(first + index)) return undefined
    // v − vs
    if (first === 'v' && /[^t\d]/.test(index) && hasLetter(line, 'v')) return [index]
    return [INDICES_OF[first] ?? '', ...(/\p{Lu}/u.test(first) ? INDICES_OF_CAPITALS : INDICES)]
      .map((group) => [...group].filter((one) => own.has(one)))
      .find((group) => group.length > 1 && group.includes(index))
  }
  // The nA of XA = nA/nT says what A is, and so do VAB, GMT and VT.
  const bodies = [
    ...words.filter((one) => /[A-D]/.test(one.index) && indicesBeside(one)).map(({ index }) => index),
    ...[...line.matchAll(/(?<=GM)\p{Lu}|(?<!\p{L})[VI]T(?!\p{L})|(?<=(?<!\p{L})[IRUVW])[A-E]{2}/gu)].join(''),
    ...[...line.matchAll(/\p{Lu}(\p{L})\*?\p{L}\1/gu)].map(([, index = '']) => index),
  ]
  // No gas has RT + h or RT².
  if (/(?<!\p{L})RT(?= ?(?:[²³^]|\+ ?[hrR]))/u.test(line)) bodies.push('T')
  /** mA + mB = C */
  const areMatrices = /^[^\p{L}]*[A-D][A-D\P{L}]*$/u.test(line.replace(/\p{L}{2,}/gu, ''))
  return words.flatMap((one): NamesShown => {
    const { word, first, index } = one
    const indices = indicesBeside(one) ?? (bodies.includes(index) ? [index] : undefined)
    if (!indices || /\d/.test(index) || quantityNamed(word)) return []
    const areLetters = indices.every((index) => hasLetter(line, index))
    const isBoltzmann = words.some((other) => other.first === first && quantityNamed(other.word))
    if (areLetters && hasLetter(line, first) && !isBoltzmann) return []
    const isDoubtful = areLetters || (areMatrices && /[A-D]/.test(index))
    const refused = `¿${indexed(word)} o ${first}·${index}? Escribe uno de los dos.`
    // CV is written as CF is.
    const isWhole = words.some((other) => other.first === first && quantityNamed(other.word) === other.word)
    const name = { text: isWhole ? word : indexed(word), ...(isDoubtful && { refused }) }
    const sign = { Pi: 'Π', pi: 'π' }[word]
    return [[word, name], ...(sign ? [[sign, name] as NamesShown[0]] : [])]
  })
}

/** sprime, and vprime_1 for v1' */
const withPrime = (name: string) => {
  const [first = '', index] = name.startsWith('Δ') ? [quantityNamed(name)] : name
  return `${greekNames.get(first) ?? first}prime${index ? `_${index}` : ''}`
}

const indexed = ([first = '', index]: string) => `${greekNames.get(first) ?? first}_${index}`
