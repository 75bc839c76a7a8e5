/** The integrals that the algebra engine is asked for: one for each stretch on which the integrand keeps its formula. */
import type { CasRequest, CasSuccess } from '../../../engines/engine.ts'
import { recognizeClosedForm } from '../../../engines/numeric/closed-form.ts'
import { type Formula, readAnswer, readFormula } from '../../../engines/numeric/formula.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { type GetCas, runCas } from '../../../kit/frames/cas-panel.ts'
import { signedPieces } from './measures.ts'
import {
  type Curve,
  innerCuts,
  meetings,
  type Region,
  type RegionSample,
  regionSliceAt,
  regionStrips,
} from './region.ts'
import type { RevolutionAxis } from './volumes.ts'

/** Thrown when nothing has failed, but there is no exact form to be had. */
export class NoExactForm extends Error {}

export interface ExactPiece {
  expr: string
  lo: string
  hi: string
}

/** A region as it was read. Limits without a formula were computed. */
export interface ExactRegion<R extends Region = Region> {
  region: R
  F: Formula
  G: Formula
  a?: Formula
  b?: Formula
}

export interface RevolutionCasInput extends ExactRegion<RegionSample> {
  u: string
  w: string
  axis: RevolutionAxis
  k: Formula
}

const MOST_PIECES = 24

/** A computed limit as the engine must read it. A result over a decimal would only look exact. */
export function numberToCasText(value: number): string {
  const form = recognizeClosedForm(value)
  const formula = form && readFormula(form.text, [])
  if (formula?.ok) return formula.casText
  throw new NoExactForm(
    `El límite ${writeNumber(value, { atMost: 6 }).text} solo se conoce con decimales: no hay resultado exacto, vale el numérico.`,
  )
}

/** The text of a limit in u: a and b as they were typed. */
export function limitText({ region, a, b }: ExactRegion, u: number): string {
  const typed = u === region.a ? a : u === region.b ? b : undefined
  return typed?.casText ?? numberToCasText(u)
}

export function areaPieces(input: ExactRegion): ExactPiece[] {
  const [f, g] = [input.F.casText, input.G.casText]
  return signedPieces(input.region).map(({ a, b, sign }) => ({
    expr: sign > 0 ? minus(f, g) : minus(g, f),
    lo: limitText(input, a),
    hi: limitText(input, b),
  }))
}

/** Washers about an axis parallel to u, shells about one across it. */
export function naturalExactPieces(input: RevolutionCasInput): ExactPiece[] {
  const { region, u, axis } = input
  const { F, G, a, b } = region
  const [f, g, k] = [input.F.casText, input.G.casText, input.k.casText]
  if (!axis.par) {
    if (isInside(axis.k, a, b)) {
      throw new NoExactForm(
        'El eje corta la región: las dos mitades barren el mismo espacio y no basta una sola integral de capas. Se muestra el volumen real por cálculo numérico (unión).',
      )
    }
    return areaPieces(input).map((piece) => ({
      ...piece,
      expr: `2*pi*(${distance(u, k, axis.k < (a + b) / 2)})*(${piece.expr})`,
    }))
  }
  // Where F is the mirror image of G, the outer curve changes.
  const others = [() => axis.k, (at: number) => 2 * axis.k - G(at)].flatMap((level) =>
    meetings(F, level, a, b),
  )
  const cuts = innerCuts([...region.cuts, ...others, ...meetings(G, () => axis.k, a, b)], a, b)
  const starts = [a, ...cuts]
    .map((from, i) => {
      const middle = (from + (cuts[i] ?? b)) / 2
      const [dF, dG] = [F(middle) - axis.k, G(middle) - axis.k]
      const [outer, inner] = (Math.abs(dF) >= Math.abs(dG) ? [f, g] : [g, f]).map((text) =>
        distance(text, k, true),
      )
      return { from, expr: washer(outer!, dF * dG < 0 ? '0' : inner!) }
    })
    .filter(({ expr }, i, all) => expr !== all[i - 1]?.expr)
  return starts.map(({ from, expr }, i) => ({
    expr,
    lo: limitText(input, from),
    hi: limitText(input, starts[i + 1]?.from ?? b),
  }))
}

/** The other method, in w: the engine inverts the curves, and each end of a cross-section takes the branch that fits it. */
export async function invertedExactPieces(cas: GetCas, input: RevolutionCasInput) {
  const { region, w, axis } = input
  const [lo, hi] = axis.par ? [region.wmin, region.wmax] : [region.a, region.b]
  if (isInside(axis.k, lo, hi)) throw new NoExactForm('El eje corta la región: solo verificación numérica.')
  demandFew(region.levels.length - 1)
  const strips = regionStrips(region).filter(({ parts }) => parts.length)
  const inverses = new Map<Curve, Formula[]>()
  for (const end of strips.flatMap(({ parts }) => parts.flatMap(({ left, right }) => [left, right]))) {
    if ((end === 'F' || end === 'G') && !inverses.has(end)) inverses.set(end, await invert(cas, input, end))
  }
  const [k, isBeyond] = [input.k.casText, axis.k < (lo + hi) / 2]
  const pieces = strips.map(({ w0, w1, parts }): ExactPiece => {
    const probes = [0.25, 0.5, 0.75].map((share) => w0 + share * (w1 - w0))
    const endText = (on: Curve | 'a' | 'b', i: number, end: 'p' | 'q') => {
      if (on === 'a' || on === 'b') return limitText(input, region[on])
      const fits = ({ fn }: Formula) =>
        probes.every(
          (level) =>
            Math.abs(fn(level) - (regionSliceAt(region, level)[i]?.[end] ?? Number.NaN)) <=
            1e-7 * (region.b - region.a),
        )
      const branch = inverses.get(on)!.find(fits)
      if (!branch) throw new NoExactForm('No se identificó la rama de la inversa en algún tramo.')
      return branch.casText
    }
    const terms = parts.map(({ left, right }, i) => {
      const [L, R] = [endText(left, i, 'p'), endText(right, i, 'q')]
      if (axis.par) return `2*pi*(${distance(w, k, isBeyond)})*(${minus(R, L)})`
      const [outer, inner] = (isBeyond ? [R, L] : [L, R]).map((text) => distance(text, k, isBeyond))
      return washer(outer!, inner!)
    })
    return { expr: terms.join(' + '), lo: levelText(input, w0), hi: levelText(input, w1) }
  })
  return { pieces, inverses }
}

/** The solutions in the text of an answer to `solve`. */
export function parseSolutionList(answer: string): string[] {
  if (/ImageSet|Lambda|ConditionSet|Complement|Interval/.test(answer)) return []
  const text = (/\{([^{}]*)\}/.exec(answer)?.[1] ?? answer).replaceAll('**', '^')
  const items = ['']
  let depth = 0
  for (const sign of text) {
    depth += sign === '(' ? 1 : sign === ')' ? -1 : 0
    if (sign === ',' && !depth) items.push('')
    else items[items.length - 1] += sign
  }
  return items.map((item) => item.trim()).filter(Boolean)
}

/**
 * The pieces integrated and added. It is given only when it is a closed form with the value that the numbers `expected`:
 * the engine also answers with a divergence, or with the integral as it was asked.
 */
export async function integratePiecesExact(
  cas: GetCas,
  pieces: readonly ExactPiece[],
  variable: string,
  expected: number,
) {
  demandFew(pieces.length)
  if (!pieces.length) throw new NoExactForm('La región no tiene área.')
  const items = await Promise.all(
    pieces.map(({ expr, lo, hi }) =>
      ask(cas, { op: 'integrate', expr, var: variable, lower: lo, upper: hi }, 60_000),
    ),
  )
  if (items.some(({ text }) => /diverge|\bz?oo\b|\bnan\b/i.test(text))) {
    throw new NoExactForm('Para SymPy la integral diverge o no está definida: no hay resultado exacto.')
  }
  if (items.some(({ text, inexact }) => inexact || text.includes('Integral('))) {
    throw new NoExactForm('SymPy no encontró una forma cerrada de la integral: vale el resultado numérico.')
  }
  const value = items.reduce((sum, { text, numeric }) => sum + Number(numeric ?? text), 0)
  if (!(Math.abs(value - expected) <= 1e-6 * Math.abs(expected))) {
    throw new NoExactForm(
      'El resultado de SymPy no coincide con la integración numérica y no se da por exacto. Comparar con el valor numérico de arriba.',
    )
  }
  const sum =
    items.length > 1
      ? await ask(cas, { op: 'simplify', expr: items.map(({ text }) => `(${text})`).join(' + ') })
      : undefined
  return { items, sum, warnings: [...new Set(items.flatMap(({ warnings }) => warnings))] }
}

export type ExactSum = Awaited<ReturnType<typeof integratePiecesExact>>

export async function ask(cas: GetCas, request: CasRequest, timeoutMs?: number): Promise<CasSuccess> {
  const answer = await runCas(cas, request, timeoutMs)
  if (!answer.ok) throw new Error(answer.error)
  return answer
}

const isInside = (k: number, lo: number, hi: number) => Math.min(k - lo, hi - k) > 1e-12 * (hi - lo)

/** The engine shows an integrand as it is sent: so no "− 0" is sent. */
function minus(one: string, other: string): string {
  if (other === '0') return one
  if (one === other) return '0'
  return one === '0' ? `-(${other})` : `(${one}) - (${other})`
}

const distance = (text: string, k: string, isBeyond: boolean) => (isBeyond ? minus(text, k) : minus(k, text))

const washer = (outer: string, inner: string) =>
  inner === '0' ? `pi*(${outer})^2` : `pi*((${outer})^2 - (${inner})^2)`

function demandFew(pieces: number) {
  if (pieces > MOST_PIECES)
    throw new NoExactForm('Hay demasiados tramos para integrarlos uno a uno: vale el resultado numérico.')
}

async function invert(cas: GetCas, input: RevolutionCasInput, curve: Curve): Promise<Formula[]> {
  const equation = `${input.w} = ${input[curve].casText}`
  const answer = await runCas(cas, { op: 'solve', expr: equation, var: input.u })
  if (!answer.ok) throw new NoExactForm(`SymPy no pudo despejar ${input.u} en ${equation}.`)
  // A periodic solution names its n, and is no formula in w alone.
  const branches = parseSolutionList(answer.text)
    .map((text) => readAnswer(text, [input.w]))
    .filter((branch) => branch.ok)
  if (!branches.length)
    throw new NoExactForm(`No hay una inversa explícita de ${equation} (se usa el cálculo numérico).`)
  return branches
}

/** A level that no table of closed forms holds, such as e², is still exact as the value of a curve at a typed limit. */
function levelText(input: RevolutionCasInput, level: number): string {
  const { region, u } = input
  const slack = 1e-12 * (region.wmax - region.wmin)
  if (Math.abs(level) <= slack) return '0'
  const values = [input.F, input.G].flatMap((curve) =>
    [input.a, input.b].flatMap((end) =>
      end ? [readFormula(curve.graphTextWith({ [u]: end.graphText }), [])] : [],
    ),
  )
  const atEnd = values.find((value) => value.ok && Math.abs(value.fn() - level) <= slack)
  return atEnd?.ok ? atEnd.casText : numberToCasText(level)
}
