import { plainNumeral } from '../../../engines/tree/plain-numeral.ts'
import { commaHint, readDecimal, settleWeights } from '../graph/text.ts'

export interface PertActivity {
  id: string
  name: string
  dur: number
  preds: string[]
  /** Null when the duration was given as one number. */
  variance: number | null
}

const MAX_ACTIVITIES = 200
const MAX_DURATION = 1e15

/**
 * One activity a line: `id "name" duration predecessors`, or with the estimates `o m p` for its duration. The predecessors
 * may also stand first, as in most books' tables. The same person has written the deadline; `notes` say how numbers were read.
 */
export function parsePertActivities(
  text: string,
  typedDeadline = '',
): { activities: PertActivity[]; deadline: number; notes: string[] } {
  const lines = text
    .split('\n')
    .flatMap((line) => {
      const [, separator] = TABLE_ROW.exec(line) ?? []
      if (!separator) return line.split(BETWEEN_ACTIVITIES)
      return line.replace(separator === ';' ? /;/g : /,(?!(?<=\d,)\d)/g, ' ')
    })
    .map((line) => line.trim())
    .filter((line) => line && !line.startsWith('#'))
    // "A: 3"
    .map((line) => line.replace(/^([^\s:]+): /, '$1 '))
    .map((line) => {
      const [, id = '', name = '', rest = ''] = /^(\S+)\s*(?:["“]([^"”]*)["”])?(.*)$/s.exec(line)!
      return { id, name, words: rest.split(/\s+/).filter(Boolean) }
    })
  if (!lines.length) throw new Error('Escribe al menos una actividad.')
  if (lines.length > MAX_ACTIVITIES)
    throw new Error(`Un proyecto admite como máximo ${MAX_ACTIVITIES} actividades.`)
  const ids = new Set<string>()
  for (const { id } of lines) {
    if (ids.has(id)) throw new Error(`Actividad repetida: «${id}».`)
    ids.add(id)
  }
  const written = lines.map(({ id, name, words: unordered }) => {
    const ordered = timesFirst(unordered, ids)
    const words = withDecimalPoints(id, ordered, ids)
    const count = countTimes(id, words, ids)
    return { id, name, times: ordered.slice(0, count), after: words.slice(count) }
  })
  const { weights, notes } = settleWeights([...written.flatMap(({ times }) => times), typedDeadline])
  const activities = written.map(({ id, name, times: { length }, after }) => {
    const times = weights.splice(0, length).map(readDecimal)
    if (times.some((time) => time > MAX_DURATION)) throw fault(id, 'la duración es demasiado grande')
    const named = after.flatMap((word) => word.split(/[,;]/))
    const preds = [...new Set(named)].filter((word) => ids.has(word) || !NO_NAME.test(word))
    const missing = preds.find((pred) => !ids.has(pred))
    if (missing) throw new Error(`La actividad «${id}» depende de «${missing}», que no existe.`)
    if (times.length === 1) return { id, name, preds, dur: times[0]!, variance: null }
    if (!ascends(times)) throw fault(id, 'debe cumplirse o ≤ m ≤ p')
    const [o, m, p] = times as [number, number, number]
    return { id, name, preds, dur: (o + 4 * m + p) / 6, variance: ((p - o) / 6) ** 2 }
  })
  return { activities, deadline: readDecimal(weights.join(';')), notes }
}

/** A; 3; - or A,3,-: no activity is a name alone. */
const TABLE_ROW = /^\s*[^\s;,]+\s*([;,])/
/** A semicolon behind which an activity with its times stands, and no list of predecessors goes on: A 3 -; B 4 A. */
const BETWEEN_ACTIVITIES = /;\s*(?=[^\s;][^;\n]*[ \t]\d)/

const NONE = /^([-−–—]+|ningun[ao]|nada)$/i
/** What stands among the predecessors and is none: "B, C y D". */
const NO_NAME = new RegExp(`^[ye]?$|${NONE.source}`, 'i')
const NUMBER = /^\d+(\.\d*)?(\/[1-9]\d*)?$/

const fault = (id: string, text: string) => new Error(`Actividad «${id}»: ${text}.`)

const ascends = ([o, m, p]: number[]) => o! <= m! && m! <= p!

/** "C A,B 5" is "C 5 A,B": where a line does not begin with its times, they stand at its end. */
function timesFirst(words: string[], ids: Set<string>): string[] {
  const end = words.findLastIndex((word) => !/^\d/.test(word) || ids.has(word)) + 1
  return /^\d/.test(words[0] ?? '0') ? words : [...words.slice(end), ...words.slice(0, end)]
}

/** The first word is a time, so its comma is decimal; one in the next two may also part the names of activities. */
function withDecimalPoints(id: string, words: string[], ids: Set<string>): string[] {
  const isDecimal = (word: string) => /^\d+(?:\.\d{3})*,\d+$/.test(word)
  const areNames = (word: string) => word.split(',').every((name) => ids.has(name))
  const [first = '', ...estimates] = words.slice(0, 3)
  if (isDecimal(first) && estimates.length === 2 && estimates.every(isDecimal) && estimates.some(areNames))
    throw fault(id, 'se lee de dos maneras. Escribe los decimales con punto')
  return words.map((word, at) =>
    at < 3 && isDecimal(word) && !(at && areNames(word)) ? plainNumeral(word)! : word,
  )
}

/** How many of a line's first words are times. Numbers after them must name other activities. */
function countTimes(id: string, words: string[], ids: Set<string>): 1 | 3 {
  const end = words.findIndex((word) => !NUMBER.test(word))
  const numbers = end < 0 ? words : words.slice(0, end)
  const after = words[numbers.length] ?? ''
  const fits = (count: number) =>
    numbers.length >= count && numbers.slice(count).every((word) => word !== id && ids.has(word))
  // A dash or a list with commas shows where the predecessors stand: no number before it is one of them.
  const isDelimited = NONE.test(after) || (numbers.length === 3 && /[,;]/.test(after))
  const fitsOne = isDelimited ? numbers.length === 1 : fits(1)
  if (fitsOne && fits(3) && ascends(numbers.map(readDecimal))) {
    const asList = `${id} ${words[0]} ${words.slice(1).join(',')}`
    const asEstimates = [id, ...numbers, '-', ...words.slice(numbers.length)].join(' ')
    throw fault(
      id,
      `se lee de dos maneras. Escribe «${asList}» si son predecesoras, o «${asEstimates}» si son tres estimaciones`,
    )
  }
  if (fitsOne) return 1
  if (fits(3)) return 3
  throw new Error(`Actividad «${id}»: escribe la duración (o tres estimaciones o m p).${commaHint(after)}`)
}
