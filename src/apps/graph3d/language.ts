/** What a typed line means: a surface, a curve, a point, a plane, a field or a solid of revolution. */
import { namesShownIn } from '../../domain/cas-commands/names-shown.ts'
import { enclosed, splitTopLevel } from '../../engines/text/brackets.ts'
import { refuseLetterE } from '../../engines/text/constant-as-letter.ts'
import { splitItems } from '../../engines/text/items.ts'
import {
  readVectorEquation,
  readVectorSum,
  type VectorSum,
  withoutLabel,
} from '../../engines/text/vector-lines.ts'
import { capitalAxis, ownName } from '../../engines/text/wording.ts'
import { settleParts } from '../../engines/tree/one-writer.ts'
import { nameIn } from '../../engines/tree/words.ts'
import { AXES, type Axis } from './geometry/box.ts'
import { compilePiece, type Piece } from './piece.ts'

export type Bounds = [lo: Piece, hi: Piece]

/** Where z = f(x, y) is drawn. The inner bounds `i` and the radii `r` may depend on the outer variable. */
export type Region = { type: 'polar'; r: Bounds; th: Bounds } | { type: 'I' | 'II'; o: Bounds; i: Bounds }

export interface ObjectData {
  surface: { f: Piece; axis: Axis; others: Axis[]; region: Region | null }
  param: { X: Piece[]; u: Bounds; v: Bounds }
  /** Without bounds it is a straight line, as long as the box. */
  curve: { X: Piece[]; t: Bounds | null }
  point: { X: Piece[]; name: string }
  /** a·x + b·y + c·z = d */
  plane: { F: Piece; coef: [a: number, b: number, c: number, d: number] }
  implicit: { F: Piece }
  field: { F: Piece[] }
  revolution: { f: Piece; a: Piece; b: Piece; axis: 'x' | 'y' }
}

type Shape = {
  [Kind in keyof ObjectData]: { kind: Kind; label: string; data: ObjectData[Kind] }
}[keyof ObjectData]

export type ObjectDescriptor = Shape & {
  /** The free letters of all its formulas, in alphabetical order. */
  params: string[]
  /** Where the line may not mean what its writer thinks. */
  remarks: string[]
}

/** Throws the Spanish sentence that says why the line is no object. */
export function parseObjectLine(line: string): ObjectDescriptor {
  if (/(?<!\p{L})d²?\p{L}? *\/ *d\p{L}(?!\p{L})/u.test(line)) throw new Error(NO_DERIVATIVE)
  const settled = settleParts(withIndices(line), (text) => splitTopLevel(text.replace(NO_SUM, ';'), ';'))
  const unnamed = withoutLabel(settled.text)
  const parts = partsOf(unnamed)
  // x = cos t, y = sin t, z = t, and perhaps a range
  const whole = readVectorEquation(parts.slice(0, 3).join('; '), AXES)
  const [text, ...rangeTexts] = whole ? [`(x, y, z) = ${whole}`, ...parts.slice(3)] : parts
  if (!text) throw new Error('Escribe una expresión.')
  if (/^([^=]*=)?\s*\{/.test(text)) throw new Error('Por trozos se escribe aquí If(x < 0, x^2, 0).')
  if (comparisonsOf(text)) throw new Error(NO_BODY)
  const ranges = new Map<string, Range>()
  const conditions: string[] = []
  for (const one of rangeTexts.filter(Boolean)) {
    const range = readRange(one)
    if (range) ranges.set(...range)
    else conditions.push(one)
  }
  const params = new Set<string>()
  const piece: Reader['piece'] = (src, variables = []) => {
    const compiled = compilePiece(src, variables)
    for (const name of compiled.params) params.add(name)
    refuseLetterE(compiled.src, compiled.params)
    return compiled
  }
  const bounds: Reader['bounds'] = (name, [lo, hi], variables) => {
    const range = ranges.get(name) ?? [lo, hi]
    return [piece(range[0], variables), piece(range[1], variables)]
  }
  const notes: string[] = []
  const shape = readShape(text, { ranges, conditions, notes, piece, bounds })
  const remarks = [
    ...settled.notes,
    ...notes,
    ...[...ranges.keys()]
      .filter((name) => !rangesOf(shape).includes(name))
      .map((name) => `el rango de «${name}» no se usa`),
    ...(shape.kind === 'surface' ? [] : conditions.map((one) => `«${one}» no se usa`)),
  ]
  return { ...shape, params: [...params].sort(), remarks }
}

const NO_DERIVATIVE = 'Las derivadas no se calculan aquí: calcúlala en el CAS y pega el resultado.'

/** The line with T_a for the Ta that it shows to be one name, as T = Ta + (T0 − Ta)e^(−kx) does. */
function withIndices(line: string): string {
  const shown = namesShownIn(line)
  return line.replace(/(?<!\p{L})\p{L}[a-zA-Z](?![\p{L}\d'(]| \()/gu, (word) => {
    const name = /[xyztuv]/.test(word) ? undefined : nameIn(shown.get(word))
    return name && !name.refused ? name.text : word
  })
}

/** The signs of a range and of a field, between and around its formulas. */
const NO_SUM = /\.{2,3}|[…∈⟨⟩]|(?:^|(?<==))\s*<|>\s*$/g

/** What stands between the semicolons outside every bracket, or the commas there that are not decimal. */
function partsOf(line: string): string[] {
  const parts = ['']
  let depth = 0
  // The brackets of a field <P, Q, R> are signs of comparison elsewhere.
  const hasCommas = !/(?:^|=)\s*</.test(line)
  for (const [at, sign] of [...line].entries()) {
    if ('([{⟨'.includes(sign)) depth++
    else if (')]}⟩'.includes(sign)) depth--
    const isComma = hasCommas && sign === ',' && !/^\d,\d$/.test([...line].slice(at - 1, at + 2).join(''))
    if ((sign === ';' || isComma) && depth === 0) parts.push('')
    else parts.push(parts.pop()! + sign)
  }
  return parts.map((part) => part.trim())
}

export type ParsedLine = { ok: true; descriptor: ObjectDescriptor } | { ok: false; error: string }

export function tryParseObjectLine(line: string): ParsedLine {
  try {
    return { ok: true, descriptor: parseObjectLine(line) }
  } catch (error) {
    return { ok: false, error: (error as Error).message }
  }
}

type Range = readonly [lo: string, hi: string]

/** Compiles the formulas of one line, and notes their free letters. */
interface Reader {
  ranges: Map<string, Range>
  /** Comparisons that hold where a surface is drawn. */
  conditions: string[]
  /** How letters were read that could be others. */
  notes: string[]
  piece(text: string, variables?: readonly string[]): Piece
  bounds(name: string, otherwise: Range, variables?: readonly string[]): Bounds
}

const TURN: Range = ['0', '2pi']
const WIDE: Range = ['-5', '5']

/** `t=0..2pi`, `0 ≤ t ≤ 2π` or `t ∈ [0, 2π]`; null for any other comparison. */
function readRange(text: string): [string, Range] | null {
  const [, inside = '', interval = ''] = /^(\p{L}+)\s*∈\s*[[(\]](.+)[)[\]]$/su.exec(text) ?? []
  const [, between, first, last] = /^(\p{L}+)\s*=(.+?)(?:\.{2,3}|…)(.+)$/u.exec(text) ?? []
  const [, from, middle, to] = /^([^<>≤≥]+)(?:<=?|≤)\s*(\p{L}+)\s*(?:<=?|≤)([^=<>≤≥]+)$/u.exec(text) ?? []
  const name = between ?? middle ?? inside
  const [lo, hi, ...more] = between ? [first, last] : middle ? [from, to] : splitItems(interval)
  if (name && lo && hi && !more.length) return [name === 'θ' ? 'theta' : name, [lo, hi]]
  if (comparisonsOf(text)) return null
  throw new Error(
    `No entiendo el rango «${text}»: escríbelo como t=0..2pi o 0≤t≤2π. Otro objeto va en su propia línea.`,
  )
}

/** What has to be positive where a chain of comparisons such as `1 ≤ x² + y² ≤ 4` holds; null for a text that is none. */
function comparisonsOf(text: string): [more: string, less: string][] | null {
  const [left = '', ...others] = text.split(/(<=|>=|[<>≤≥])/)
  const isWhole = others.length && /^[^?]*$/.test(text) && !/^\s*[<⟨]/.test(text)
  const sides = [left, ...others.filter((_, k) => k % 2)]
  // f(x) = If(x < 0, 1, 2) compares inside a bracket.
  const areBalanced = sides.every((side) => side.split(/[([{]/).length === side.split(/[)\]}]/).length)
  if (!isWhole || !areBalanced || left.includes('=') || !sides.every((side) => side.trim())) return null
  return sides
    .slice(1)
    .map((side, k) => (/^[<≤]/.test(others[2 * k]!) ? [side, sides[k]!] : [sides[k]!, side]))
}

const NO_BODY = 'Una desigualdad va tras una superficie: z = xy; x²+y² ≤ 4.'

/** The names of the ranges that have a say in its drawing. */
function rangesOf({ kind, data }: Shape): string[] {
  if (kind === 'param') return ['u', 'v']
  if (kind === 'curve') return ['t']
  if (kind !== 'surface' || !data.region) return []
  return data.region.type === 'polar' ? ['r', 'theta', 't'] : ['x', 'y']
}

/** The heads that books give to a line, each with the name (of a point) and the rest. */
const HEADS = [
  /^([A-W][\d'′]*)\s*=\s*([(<⟨].*)$/s, // P = (1, 2, 3)
  /^([A-W][\d'′]*)\s*(\([^()=]*[,;][^()=]*\))$/, // P(1, 2, 3)
  /^(\p{L})\s*\((?:t|u, *v|x, *y(?:, *z)?)\)\s*=\s*([(<⟨].*,.*[)>⟩])$/su, // r(t) = (t, t, t)
  /^(\p{L})\s*\(x *[,;] *y(?: *[,;] *z)?\)\s*=(.*)$/su, // f(x, y) = x y
  /^([fghz])\s*\([xy]\)\s*=(.*)$/s, // k(x) = 2 may be a product
]

function readShape(named: string, reader: Reader): Shape {
  const [, name = '', text = named] = HEADS.map((head) => head.exec(named)).find(Boolean) ?? []
  const [, f] = /^(\p{L}+)\s*\(\s*\p{L}\s*[,;]\s*\p{L}\s*\)\s*=(?!\s*[(<⟨])/u.exec(text) ?? []
  if (f) throw new Error(`Una función se escribe aquí con x e y: ${f}(x, y) = …`)
  const revolved = enclosed(/^rev(?:ol|oluci[oó]n)?\s*(\(.*)$/is.exec(text)?.[1] ?? '')
  if (revolved !== null) return readRevolution(splitItems(revolved), reader)
  // The closing sign may be left out: it is not on the main keypad.
  const vector = /^[<⟨](.*?)[>⟩]?$/s.exec(text)?.[1]
  if (vector !== undefined) {
    const F = inSpace(splitItems(vector), 'Un campo vectorial lleva 2 o 3 componentes: <P, Q, R>.')
    return { kind: 'field', label: 'Campo vectorial', data: { F: F.map((one) => reader.piece(one, AXES)) } }
  }
  const [, line = text] = /^[a-w]\s*[=:≡]\s*(\(.*)$/s.exec(text) ?? []
  const equation = readVectorEquation(text, AXES) ?? readSymmetricLine(text)
  const sum = readVectorSum(equation ?? line)
  // In x = 1 + 2λ, y = 3 − λ, z = λ no letter stands before a vector, and it is λ that runs.
  if (equation && sum?.factors === '1' && !mentions(sum.coordinates, 't', 'u', 'v'))
    for (const one of ['lambda', 'mu']) if (mentions(sum.coordinates, one)) sum.factors += `+${one}`
  if (sum && (equation || sum.count > 1 || sum.factors === '1'))
    return readTuple(sum, name, equation !== null || line !== text, reader)

  const [left, right, ...more] = text.split(/(?<![<>=!])=(?!=)/).map((side) => side.trim())
  if (more.length) throw new Error('Una ecuación lleva un solo signo «=».')
  if (right !== undefined) return readEquation(left!, right, reader)
  if (mentions([text], 'z')) throw new Error('Si la expresión usa z, escribe una ecuación: F(x,y,z) = 0.')
  return readEquation('z', text, reader)
}

/** The compiler is asked, because a search for whole words would miss the u of 2u. */
const mentions = (texts: readonly string[], ...names: string[]) =>
  texts.some((text) => compilePiece(text, []).params.some((name) => names.includes(name)))

function inSpace(components: string[], otherwise: string): string[] {
  if (components.length < 2 || components.length > 3) throw new Error(otherwise)
  return [...components, '0'].slice(0, 3)
}

function readRevolution([f, a, b, about = 'x']: string[], { piece }: Reader): Shape {
  if (f === undefined || a === undefined || b === undefined)
    throw new Error('Usa rev(f(x), a, b) o rev(f(x), a, b, y).')
  const axis = about.toLowerCase()
  if (axis !== 'x' && axis !== 'y') throw new Error('El eje de revolución debe ser x o y.')
  const data: ObjectData['revolution'] = { f: piece(f, ['x']), a: piece(a), b: piece(b), axis }
  return { kind: 'revolution', label: `Sólido de revolución (eje ${axis})`, data }
}

/** What `(x - 1)/2 = (y + 3)/4 = z` is as `(…, …, …)` in t; null unless each side has one of the coordinates. */
function readSymmetricLine(text: string): string | null {
  const sides = text.split(/(?<![<>=!])=(?!=)/)
  if (sides.length !== 3 || !sides.every((side) => side.trim())) return null
  const coordinates = AXES.map((axis) => {
    const side = sides.find((one) => mentions([one], axis))
    const isAlone = side && !mentions([side], ...AXES.filter((other) => other !== axis))
    const at = (value: string) => `(${compilePiece(side!, [axis]).textWith({ [axis]: value })})`
    return isAlone && `(t - ${at('0')})/(${at('1')} - ${at('0')})`
  })
  return coordinates.every(Boolean) ? `(${coordinates.join('; ')})` : null
}

/** With `isEquation`, a straight line is drawn from end to end. */
function readTuple(
  { coordinates, factors }: VectorSum,
  name: string,
  isEquation: boolean,
  { piece, bounds, ranges }: Reader,
): Shape {
  const components = inSpace(coordinates, 'Una tupla lleva 2 o 3 componentes.')
  const inTermsOf = (...variables: string[]) => components.map((text) => piece(text, variables))
  // F(x, y, z) = (−y, x, 0)
  if (factors === '1' && mentions(components, ...AXES))
    return { kind: 'field', label: 'Campo vectorial', data: { F: inTermsOf(...AXES) } }
  // (1, 2, 3) + λ(1, 0, 1): the letters before the vectors run, whatever they are.
  const multipliers = compilePiece(factors, []).params
  const isPlane = multipliers.length === 2
  // In (R cos ωt, R sen ωt, vt) only t runs.
  const running = ['u', 'v'].filter((name) => mentions(components, name))
  if (isPlane || running.length > (mentions(components, 't') ? 1 : 0)) {
    const [u = 'u', v = 'v'] = isPlane ? multipliers : []
    const range = isPlane ? WIDE : TURN
    return {
      kind: 'param',
      label: 'Superficie paramétrica',
      data: { X: inTermsOf(u, v), u: bounds(u, range), v: bounds(v, range) },
    }
  }
  const [t = 't'] = multipliers
  if (!mentions(components, t))
    return { kind: 'point', label: `Punto ${name}`.trim(), data: { X: inTermsOf(), name } }
  const X = inTermsOf(t)
  if ((isEquation || multipliers.length) && !ranges.has(t) && X.every(isLinear))
    return { kind: 'curve', label: 'Recta', data: { X, t: null } }
  return { kind: 'curve', label: 'Curva en el espacio', data: { X, t: bounds(t, TURN) } }
}

function isLinear(piece: Piece): boolean {
  const f = piece.bind()
  const [start, slope] = [f(0), f(1) - f(0)]
  return [-170.3, -0.4, 2.6, 911].every(
    (t) => Math.abs(f(t) - start - slope * t) <= 1e-9 * (Math.abs(start) + Math.abs(slope * t)),
  )
}

/** Alone in an equation, or with a range, r and θ are coordinates too: z = r² is a paraboloid. */
function inCartesian(sides: string[], { ranges, notes }: Reader): string[] {
  const polar = { r: '(sqrt(x^2+y^2))', theta: '(atan2(y,x))' }
  const names = Object.keys(polar).filter((name) => mentions(sides, name))
  if (mentions(sides, 'x', 'y') && !names.some((name) => ranges.has(name))) return sides
  if (names.includes('r')) notes.push('«r» se lee como √(x² + y²)')
  return names.length ? sides.map((side) => compilePiece(side, names).textWith(polar)) : sides
}

function readEquation(typedLeft: string, typedRight: string, reader: Reader): Shape {
  const [left, right] = inCartesian([typedLeft, typedRight], reader) as [string, string]
  const isMentioned = (name: string) => mentions([left, right], name)
  const capital = AXES.find((axis) => isMentioned(axis.toUpperCase()) && !isMentioned(axis))
  if (capital) throw new Error(capitalAxis(capital))
  for (const axis of ['z', 'x', 'y'] as const) {
    if (left === axis && !mentions([right], axis)) return readSurface(axis, right, reader)
    if (right === axis && !mentions([left], axis)) return readSurface(axis, left, reader)
  }
  // T = 20 + x² + y² is as high as T.
  const isNamed = /^(?![rxyz]$)[A-Za-z]\w*$/.test(compilePiece(left, []).src)
  if (isNamed && mentions([right], 'x', 'y') && !mentions([right], 'z')) {
    if (mentions([right], left)) throw new Error(ownName(left))
    return readSurface('z', right, reader)
  }
  const F = reader.piece(`(${compilePiece(left, AXES).src})-(${compilePiece(right, AXES).src})`, AXES)
  if (!mentions([F.src], ...AXES))
    throw new Error(
      'La ecuación necesita x, y o z, en minúscula. Las demás letras se fijan con su deslizador.',
    )
  const coef = F.params.length ? null : planeOf(F.bind())
  if (coef) return { kind: 'plane', label: 'Plano', data: { F, coef } }
  return { kind: 'implicit', label: 'Superficie implícita', data: { F } }
}

/** The last ones lie far out: |x + 3| + y + z is flat all around the origin, but no plane. */
const PROBES = [
  [0.37, -1.3, 2.1],
  [-2.2, 0.9, -0.4],
  [3.1, 2.7, -1.9],
  [0.5, 0.5, 0.5],
  [-1013, -870, -1190],
  [931, 1170, 1049],
  [-1130, 990, 17],
  [1070, 23, -960],
] as const

function planeOf(F: (...point: number[]) => number): ObjectData['plane']['coef'] | null {
  const t0 = F(0, 0, 0)
  const [a, b, c] = [F(1, 0, 0) - t0, F(0, 1, 0) - t0, F(0, 0, 1) - t0]
  const size = Math.hypot(a, b, c)
  if (!Number.isFinite(size) || size < 1e-12) return null
  const fits = ([x, y, z]: (typeof PROBES)[number]) =>
    Math.abs(F(x, y, z) - (t0 + a * x + b * y + c * z)) <= 1e-9 * (Math.abs(t0) + size * Math.hypot(x, y, z))
  return PROBES.every(fits) ? [a, b, c, -t0] : null
}

function readSurface(axis: Axis, text: string, reader: Reader): Shape {
  const others = AXES.filter((other) => other !== axis)
  const f = reader.piece(within(text, reader.conditions, axis), others)
  const stray = [...reader.ranges.keys()].find((name) => ![...others, 'r', 'theta', 't'].includes(name))
  if (stray) throw new Error(`El rango de «${stray}» no aplica a esta superficie.`)
  // Solved for x or y, its ranges are checked, but it spans the box.
  const read = (axis === 'z' && readPolarRegion(reader)) || readRegion(others[0]!, others[1]!, reader)
  const region = axis === 'z' ? read : null
  const label =
    region || reader.conditions.length ? 'Superficie sobre una región' : `Superficie ${axis} = f(${others})`
  return { kind: 'surface', label, data: { f, axis, others, region } }
}

/** The function with the domain that the conditions leave: a root has no value outside it. */
function within(text: string, conditions: readonly string[], axis: Axis): string {
  if (!conditions.length) return text
  const f = `(${compilePiece(text, AXES).src})`
  const side = (one: string) => `(${compilePiece(one, AXES).textWith({ [axis]: f })})`
  const roots = conditions.flatMap((one) =>
    comparisonsOf(one)!.map(([more, less]) => `0*sqrt(${side(more)}-${side(less)})`),
  )
  return [f, ...roots].join('+')
}

function readPolarRegion({ ranges, bounds }: Reader): Region | null {
  if (!ranges.has('r') && !ranges.has('theta')) return null
  return {
    type: 'polar',
    th: bounds('theta', ranges.get('t') ?? TURN),
    r: bounds('r', ['0', '1'], ['theta']),
  }
}

function readRegion(first: Axis, second: Axis, { ranges, bounds }: Reader): Region | null {
  if (!ranges.has(first) && !ranges.has(second)) return null
  if (mentions(ranges.get(first) ?? [], second))
    return { type: 'II', o: bounds(second, WIDE), i: bounds(first, WIDE, [second]) }
  return { type: 'I', o: bounds(first, WIDE), i: bounds(second, WIDE, [first]) }
}
