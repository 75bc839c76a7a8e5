import { greekNames, quantityNamed, withGreekSigns } from '../../engines/tree/names.ts'
import type { Token } from '../../engines/tree/token.ts'

type NamesShown = [word: string, name: Pick<Token, 'text' | 'refused'>][]

/**
 * What a line shows to be one name, though each of its letters could be one: the xi beside xf, the s' of 1/s' = 1/f − 1/s, and the
 * ac that it asks for. The line may be LaTeX, too.
 */
export function namesShownIn(line: string): ReadonlyMap<string, NamesShown[0][1]> {
  const typed = DRAWN.reduce((text, [drawn, typed]) => text.replace(drawn, typed), line)
  const plain = typed.replace(/\\([A-Za-z]+)/g, (_, name) => {
    const sign = withGreekSigns(name)
    return greekNames.has(sign) ? sign : /^(?:[dt]?frac|int)$/.test(name) ? '/' : ' '
  })
  const names = [...askedFor(plain), ...primed(plain)]
  if (isEquation(plain)) names.push(...besideOthers(plain))
  // VR(5, 2) counts.
  if (isEquation(plain) && /VR(?! ?\()/.test(plain)) names.push(['VR', { text: 'V_R' }])
  return new Map(names)
}

const DRAWN: [RegExp, string][] = [
  [/\^\s*(?:\{\s*)?\\prime(?![A-Za-z])(?:\s*\})?|[′’´]/g, "'"],
  [/\\[,;:! ]/g, ' '],
  // x_f is written xf, too.
  [/(?<=\p{L})_(?:\{(\w+)\}|\((\w+)\)|(\w+))/gu, '$1$2$3'],
]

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
 * Where neither x nor t stands, f' and s' are a second frequency and distance, and so is any primed letter that is asked for. Where one
 * is a name, the others are, too: n/s = n'/s'. But f' = f·340/320 may be about a derivative.
 */
function primed(line: string): NamesShown {
  const isAsked = /despej\p{L}+[ (]+\p{L}'/u.test(line)
  // Also the t of vt.
  const isTimeless = !/(?<!\p{L})\p{L}?[xt](?!\p{L})/u.test(line)
  const names = [...line.matchAll(/(?<!\p{L})(\p{L})'(?!['(])/gu)].map(([name]) => name)
  const seconds = names.filter((name) => /^[fs]/.test(name))
  if (!isAsked && !(isTimeless && seconds.length)) return []
  /** Below a bar nobody writes a derivative. */
  const isClear = (name: string) =>
    !hasLetter(line, name[0]!) || new RegExp(`(?:/\\(?|}{)[^(){}/=]*${name}`).test(line)
  const isDoubtful = isEquation(line) && !/despej/.test(line) && !seconds.some(isClear)
  return names.map(([letter = '']) => {
    const refused = `¿${letter}′ es otra magnitud o la derivada de ${letter}? Escribe ${letter}_2 o d${letter}/dt.`
    return [
      `${letter}'`,
      { text: `${greekNames.get(letter) ?? letter}prime`, ...(isDoubtful && { refused }) },
    ]
  })
}

/** Indices that belong together: initial and final, bodies and substances, the two coils of a transformer. */
const INDICES = ['ifo', 'ABCDT', 'ps']
/** Behind capitals also those of solutions, heat, temperatures, power, circuits, forces and costs. */
const INDICES_OF_CAPITALS = [...INDICES, 'ab', 'cf', 'CF', 'ut', 'RLC', 'xyz', 'FV']

/**
 * Two words that begin alike and end in such indices: xi and xf, nA and nB. Nobody can tell where all these indices are letters of
 * the line, too, as in kA + kB = k(A + B).
 */
function besideOthers(line: string): NamesShown {
  // A field draws Π for Pi.
  const words = [...line.replaceAll('Π', 'Pi').matchAll(/(?<!\p{L})(\p{L})(?:(\d)(?!\d)|(\p{L})(?!\p{L}))/gu)]
    .map(([word, first = '', digit, index = '']) => ({ word, first, index: digit ?? index }))
    // The dx of an integral and the dA of a derivative are none.
    .filter(({ word, first }) => word !== 'pi' && (first !== 'd' || !/[/∫]/.test(line)))
  /** The indices that show this one to be another. */
  const indicesBeside = ({ first, index }: (typeof words)[number]) => {
    const own = new Set(words.flatMap((other) => (other.first === first ? [other.index] : [])))
    // RT = R1 + R2, Tm = (T1 + T2)/2
    if (/[Ttm]/.test(index) && own.has('1') && own.has('2')) return [index]
    return (/\p{Lu}/u.test(first) ? INDICES_OF_CAPITALS : INDICES)
      .map((group) => [...group].filter((one) => own.has(one)))
      .find((group) => group.length > 1 && group.includes(index))
  }
  // The nA of XA = nA/nT says what A is.
  const bodies = words
    .filter((one) => /[A-D]/.test(one.index) && indicesBeside(one))
    .map(({ index }) => index)
  return words.flatMap((one): NamesShown => {
    const { word, first, index } = one
    const indices = indicesBeside(one) ?? (bodies.includes(index) ? [index] : undefined)
    if (!indices || /\d/.test(index) || quantityNamed(word)) return []
    const isDoubtful = indices.every((index) => hasLetter(line, index))
    const refused = `¿${indexed(word)} o ${first}·${index}? Escribe uno de los dos.`
    // CV is written as CF is.
    const isWhole = words.some((other) => other.first === first && quantityNamed(other.word) === other.word)
    const name = { text: isWhole ? word : indexed(word), ...(isDoubtful && { refused }) }
    return word === 'Pi'
      ? [
          [word, name],
          ['Π', name],
        ]
      : [[word, name]]
  })
}

const indexed = ([first, index]: string) => `${first}_${index}`
