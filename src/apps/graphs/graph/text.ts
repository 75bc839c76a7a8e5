import { withoutDoubt } from '../../../engines/text/own-numbers.ts'
import { guessTexts, settleText } from '../../../engines/tree/number-marks.ts'
import { plainNumeral } from '../../../engines/tree/plain-numeral.ts'
import { adjacencyMatrix, autoLabel, degreeTable, type Edge, type GraphModel, sizeFault } from './model.ts'

interface Reading {
  directed?: boolean
  /** Says how numbers with two readings were read. */
  tell?(notes: string[]): void
}

/** The errors of the readers in this file are sentences for the user. One edge a line: `A B 4`, `A-B`, `A->B 2`, `(A,B)`. */
export function parseEdgeList(list: string, { directed = false, tell }: Reading = {}): GraphModel {
  const text = besideEdges(list)
  const items = itemsOf(PAIRS.test(text) ? text.replace(/\p{Lu}(?=\p{Lu})/gu, '$&-') : text)
  const labels = new Map<string, number>()
  const vertex = (label: string) => labels.get(label) ?? labels.set(label, labels.size).size - 1
  const edges: Edge[] = []
  const written = items.map((item) => {
    const [, from, to, rest = ''] = ITEM.exec(plainSigns(item)) ?? []
    const [weight = '1', ...more] = DECIMAL_WEIGHT.exec(rest)?.slice(1) ?? rest.split(BLANKS).filter(Boolean)
    if (!from || more.length)
      throw new Error(`No entiendo la arista «${item}». Usa «A B» o «A B peso».${commaHint(item)}`)
    return { item, from, to, weight }
  })
  const { weights, notes } = settleWeights(written.map(({ weight }) => weight))
  tell?.(notes)
  for (const [at, { item, from, to }] of written.entries()) {
    const u = vertex(from)
    if (to)
      edges.push({
        u,
        v: vertex(to),
        w: readWeight(weights[at]!, `Peso no numérico en «${item}». Usa «A B» o «A B peso».`),
      })
    demandSize(labels.size, edges.length)
  }
  if (!labels.size) throw new Error('Escribe al menos una arista, p. ej. «A B 3».')
  return {
    directed: directed || items.some((item) => plainSigns(item).includes('→')),
    nodes: Array.from(labels.keys(), unplaced),
    edges,
  }
}

/** Unless it is said, the graph is directed when the matrix is not symmetric. */
export function parseAdjacencyMatrix(text: string, options: Reading = {}): GraphModel {
  const readEntry = (entry: string) =>
    /^(∞|-|inf)$/i.test(plainSigns(entry))
      ? 0
      : readWeight(entry, `Valor no numérico en la matriz: «${entry}».`)
  const written = text
    .replace(/\]\s*,?\s*\[/g, ';')
    .replace(/[[\]]/g, '')
    .split(/[\n;]/)
    .map(entriesOf)
    .filter((row) => row.length)
  const { weights, notes } = settleWeights(written.flat())
  options.tell?.(notes)
  const rows = written.map((row) => weights.splice(0, row.length).map(readEntry))
  if (!rows.length || rows.some((row) => row.length !== rows.length)) {
    throw new Error(`La matriz debe ser cuadrada (n filas de n números).${commaHint(text)}`)
  }
  const directed = options.directed ?? rows.some((row, u) => row.some((w, v) => w !== rows[v]![u]))
  const edges = rows.flatMap((row, u) =>
    row.flatMap((w, v) => (w && (directed || v >= u) ? { u, v, w } : [])),
  )
  demandSize(rows.length, edges.length)
  return { directed, nodes: rows.map((_, index) => unplaced(autoLabel(index))), edges }
}

export function formatEdgeList(graph: GraphModel): string {
  const { directed, nodes, edges } = graph
  const degrees = degreeTable(graph)
  return [
    ...edges.map(
      ({ u, v, w }) =>
        nodes[u]!.label +
        (directed ? '->' : ' ') +
        nodes[v]!.label +
        (w === 1 ? '' : ` ${withoutDoubt(String(w))}`),
    ),
    ...nodes.filter((_, vertex) => !degrees[vertex]!.deg).map(({ label }) => label),
  ].join('\n')
}

export const formatAdjacencyMatrix = (graph: GraphModel) =>
  adjacencyMatrix(graph, { weights: true })
    .map((row) => withoutDoubt(row.join(' ')))
    .join('\n')

/** Numbers that one person has written, read by one another: beside 2,5 the point of 1.200 parts thousands. */
export function settleWeights(written: readonly string[]): { weights: string[]; notes: string[] } {
  const { text, guesses } = settleText(written.join(';'), undefined, { tellsAll: true })
  return { weights: text.split(';'), notes: guessTexts(guesses) }
}

/** A number or a fraction, and any dash for its minus; NaN when the text is none. */
export function readDecimal(text: string): number {
  const plain = plainNumeral(text) ?? plainSigns(text.trim()).replace(',', '.')
  const [, top = 'NaN', below = '1'] = NUMBER.exec(plain) ?? []
  return Number(below) ? Number(top) / Number(below) : Number.NaN
}

const NUMBER = /^([-+]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[-+]?\d+)?)(?:\/(\d+(?:\.\d+)?))?$/i

/** For the end of an error's sentence: in these lists a comma always separates. */
export const commaHint = (text: string) =>
  /\d,\d/.test(text) ? ' Los decimales se escriben con punto: 2.5.' : ''

/** Throws `fault` when the text is no number. */
export function readWeight(text: string, fault: string): number {
  const weight = readDecimal(text)
  if (Number.isNaN(weight)) throw new Error(fault)
  if (Math.abs(weight) > MAX_WEIGHT) throw new Error(`El peso «${text}» es demasiado grande.`)
  return weight
}

/** Any sum of such weights is still finite: ∞ is kept for what cannot be reached. */
const MAX_WEIGHT = 1e300

/** "0 1,5 2" has three entries, and so has "0, 1, 2" or "0,1,2". */
function entriesOf(row: string): string[] {
  const words = row.split(/\s+/).filter(Boolean)
  return words.length > 1 && words.every((word) => /^[^,]+(?:,\d+)?$/.test(word))
    ? words
    : row.split(/[\s,]+/).filter(Boolean)
}

const BLANKS = /[\s:,=]+/
const BLANK = String.raw`[\s:,=]`
const NAME = String.raw`([^-\s:,;=<>→←↔]+)`
const LINK = `(?:${BLANK}*(?:→|-+)${BLANK}*|${BLANK}+)`
/** After both names: in "A B 2,5" the comma is decimal; in "1,2 5" and "1,2,5" it separates. */
const DECIMAL_WEIGHT = new RegExp(`^(?:\\s+|${BLANK}*[:=]${BLANK}*)(-?\\d[\\d.]*,\\d+)$`)
const TWO_NAMES = new RegExp(`^\\s*${NAME}(?:\\s+|\\s*(?:→|-)\\s*)${NAME}`)
const WEIGHT = String.raw`[-–−]?\d+(?:\.\d{3}(?=[.,]\d))*(?:[.,/]\d+)?`
/** Books name an edge by the capitals at its ends: "AB 4, BC 7". One pair alone, without a weight, is a vertex. */
const PAIRS = new RegExp(
  String.raw`^(?!\s*\S+\s*$)(?:\s*\p{Lu}{2}(?:[ \t:=(]*${WEIGHT}\)?)?[ \t]*(?:[,;\n]|$))+\s*$`,
  'u',
)
/** Of a table whose columns are parted by semicolons or tabs: A;B;3, Toledo;Ciudad Real;118 and Nodo 1;Nodo 2;5. */
const CELL = String.raw`[ \t]*[^-\s:,;=<>→←↔]+(?: +(?:\p{L}{2,}|(?<=\p{Ll}{2} +)(?:\d+|\p{L})))* *`
const TABLE_NAME = String.raw`${CELL}[;\t]`
const ROW_END = String.raw`[ \t]*;?[ \t]*(?=[\r\n]|$)`
const TABLE_ROW = String.raw`${TABLE_NAME}${TABLE_NAME}[ \t]*${WEIGHT}${ROW_END}`
const TABLE_ROWS = new RegExp(`^${TABLE_ROW}`, 'gmu')
/** A row without a weight could also be two vertices. It is an edge where all lines are such rows, or single vertices. */
const PAIR_ROWS = new RegExp(`^(?:${TABLE_ROW}|${TABLE_NAME}${CELL}${ROW_END})`, 'gmu')
/** A-B;3, A B;3 and AB;3: the weight has a column of its own. Nodo 1;3 is no such row. */
const END = String.raw`[^-‐-―−\s:,;=<>→←↔]+`
const WEIGHED_EDGE = String.raw`(?!\s*\p{L}{2,} +(?:\d+|\p{L})[ \t]*;)([ \t]*(?:\p{Lu}{2}|${END}(?:[ \t,]+|[ \t]*(?:→|[-‐-―−]+>?)[ \t]*)${END}))[ \t]*;[ \t]*`
const WEIGHED_ROWS = new RegExp(`^${WEIGHED_EDGE}(?=${WEIGHT}${ROW_END})`, 'gmu')
/** Several of them in one line: A-B;3;B-C;4. The last edge may lack a weight. */
const JOINED_ROWS = new RegExp(
  String.raw`^(?:${WEIGHED_EDGE}${WEIGHT}[ \t]*(?:;|$))+(?:[^;\n]*\p{L}[^;\n]*|[ \t]*)$`,
  'gmu',
)
const WEIGHT_HEADING = /^\s*(?:arista|arco|enlace|edge)s?[ \t]*;[^-\d;\n]*;?[ \t]*\r?\n(?=\s*\S)/iu
const ONE_NAME = /^[^-\s:,;=<>→←↔]+$/
/** Nodo 1;Nodo 2 is no star around Nodo. */
const NUMBERED_NAMES = /^\s*(\p{L}+ +)(?:\d+|\p{L})\s*[;\t]\s*\1(?:\d+|\p{L})[\s;]*$/u
/** Origen;Destino;Distancia (km), above such rows. */
const TABLE_HEADING = new RegExp(
  String.raw`^\s*${TABLE_NAME}${TABLE_NAME}[ \t]*\p{L}[^-\d;\t\n]*[;\t]?\r?\n\s*(?=${TABLE_ROW})`,
  'u',
)
/** Above names alone a heading looks like an edge. These words are one, unless a vertex has their name. */
const ENDS_HEADING =
  /^\s*(origen|desde|source|from)[ \t,;]+(destino|hasta|target|to)(?:[ \t,;]+\p{L}+)?[ \t;]*\r?\n(?=\s*\S)(?!.*(?<!\p{L})(?:\1|\2)(?!\p{L}))/isu
/** A dash between the names links them; one after the second name is the sign of the weight. */
const ITEM = new RegExp(`^${BLANK}*${NAME}(?:${LINK}${NAME}((?:-|${BLANK}).*)?|${BLANK}*)$`)

/** Puts these weights beside their edges. In a single row of numbers, 1 2;3, the last may also be a vertex. */
function besideEdges(list: string): string {
  const text = list.replace(JOINED_ROWS, (rows) => rows.replace(/(;[^;]*);/g, '$1\n'))
  return /\p{L}/u.test(text) || text.match(WEIGHED_ROWS)?.[1]
    ? text.replace(WEIGHT_HEADING, '').replace(WEIGHED_ROWS, '$1 ')
    : text
}

const plainSigns = (text: string) => text.replace(/[‐-―−]/g, '-').replace(/--?>/g, '→')

function itemsOf(list: string): string[] {
  const text = list.replace(TABLE_HEADING, '')
  return text
    .replace(ENDS_HEADING, '')
    .replace(isTableOfPairs(text) ? PAIR_ROWS : TABLE_ROWS, (row) =>
      row.replace(/(?<=[^;\s]) +(?=[^;\s])/g, '_').replace(/[;\t]/g, ' '),
    )
    .split(/[\n;]/)
    .filter((line) => !line.trim().startsWith('#'))
    .flatMap((line) => line.split(/[)}]\s*(?:,\s*)?[({]/))
    .map((item) => item.replace(/[(){}]/g, ' ').trim())
    .flatMap(edgesOf)
    .filter(Boolean)
}

/** Ana Luis;Luis Eva are two edges: somewhere a name of one word has to stand alone. */
function isTableOfPairs(text: string): boolean {
  const lines = plainSigns(text)
    .split('\n')
    .filter((line) => line.trim() && !line.trim().startsWith('#'))
  const rows = lines.filter((line) => line.match(PAIR_ROWS))
  return (
    lines.every((line) => rows.includes(line) || ONE_NAME.test(line.trim())) &&
    (rows.some((row) => NUMBERED_NAMES.test(row)) ||
      (rows.length > 1 &&
        rows.some((row) => row.split(/[;\t]/, 2).some((name) => ONE_NAME.test(name.trim())))))
  )
}

/** "A-B, B-C" and "A B 2,5, B C 3" are two edges each; in "A, B" and "A-B, 3" the comma parts one. */
const edgesOf = (item: string): string[] =>
  [/,\s+/, ',']
    .map((comma) => item.split(comma))
    .find((edges) => edges.length > 1 && edges.every((edge) => TWO_NAMES.test(plainSigns(edge)))) ?? [item]

const unplaced = (label: string) => ({ label, x: 0, y: 0 })

function demandSize(vertices: number, edges: number) {
  const fault = sizeFault(vertices, edges)
  if (fault) throw new Error(fault)
}
