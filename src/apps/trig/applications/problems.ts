/** Word problems: each template knows its fields, and how to solve, tell and sketch itself. Angles are in degrees. */

import { normalizeDegrees, referenceAngle } from '../../../domain/geometry/angles.ts'
import { netSum } from '../../../domain/geometry/cancellation.ts'
import { equalToPoint, operandLatex as operand } from '../../../domain/geometry/coordinate-latex.ts'
import { lackUnits, lengthReader, unitEndings } from '../../../domain/geometry/lengths.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import type { Failure, StepRecord } from '../../../engines/engine.ts'
import { DEG_TO_RAD, RAD_TO_DEG } from '../../../engines/numeric/format.ts'
import { namedText, valueText } from '../../../engines/text/write-number.ts'
import { readDegrees } from '../../../engines/typed/numbers.ts'
import { trigRatioValues as ratios } from '../angles/ratios.ts'
import {
  angleLatex as angle,
  degreesText,
  equalTo,
  equalToAngle,
  numberLatex as n,
  signBefore,
  withoutNoise,
} from '../numbers.ts'
import { solveTriangle } from '../triangle/solver.ts'

/** In the problem's own lengths. */
export interface ProblemSketch {
  segs: { p: Point; q: Point; label?: string; dash?: boolean }[]
  /** By their names. */
  pts: Record<string, Point>
}

export type WordProblemResult =
  | {
      ok: true
      /** The numbers are lengths. */
      results: Record<string, number | string>
      steps: StepRecord[]
      sketch: ProblemSketch
    }
  | Failure

interface Template {
  name: string
  /** In the order in which `solve` takes them. An optional one stays empty: `initial` holds then. */
  fields: Record<string, readonly [label: string, initial: string, kind?: 'angle' | 'optional']>
  note?: string
  solve(...values: number[]): WordProblemResult
}

const TEMPLATES = {
  elevacion: {
    name: 'Ángulo de elevación',
    fields: {
      d: ['Distancia d', '20'],
      ang: ['Elevación (°)', '35', 'angle'],
      ojo: ['Altura de ojos', '0', 'optional'],
    },
    solve: elevation,
  },
  depresion: {
    name: 'Ángulo de depresión',
    fields: { h: ['Altura h', '50'], ang: ['Depresión (°)', '25', 'angle'] },
    solve: depression,
  },
  dosAngulos: {
    name: 'Altura con dos ángulos',
    fields: {
      d: ['Separación d', '30'],
      a1: ['α, lejano (°)', '30', 'angle'],
      a2: ['β, cercano (°)', '50', 'angle'],
    },
    solve: twoAngles,
  },
  inaccesible: {
    name: 'Punto inaccesible',
    fields: {
      base: ['Base AB', '100'],
      a1: ['Ángulo A (°)', '55', 'angle'],
      a2: ['Ángulo B (°)', '70', 'angle'],
    },
    solve: inaccessiblePoint,
  },
  rumbos: {
    name: 'Rumbos: dos tramos',
    fields: {
      d1: ['Distancia 1', '12'],
      r1: ['Azimut 1 (°)', '40', 'angle'],
      d2: ['Distancia 2', '8'],
      r2: ['Azimut 2 (°)', '150', 'angle'],
    },
    note: 'Azimut: ángulo desde el norte en sentido horario (N 40° E = 40°, S 30° E = 150°).',
    solve: journey,
  },
} satisfies Record<string, Template>

export type TemplateId = keyof typeof TEMPLATES
export const WORD_PROBLEM_TEMPLATES: Record<TemplateId, Template> = TEMPLATES
export const TEMPLATE_IDS = Object.keys(TEMPLATES) as TemplateId[]

/** From the typed texts of its fields. */
export function solveWordProblem(id: TemplateId, texts: Record<string, string>): WordProblemResult {
  const { fields, solve } = WORD_PROBLEM_TEMPLATES[id]
  if (id === 'elevacion' && lackUnits([texts.d!, texts.ojo!]))
    return fail('Escribe la unidad de la distancia y la de la altura de ojos, o ninguna.')
  const readLength = lengthReader()
  const values = Object.entries(fields).map(([key, [, initial, kind]]) =>
    kind === 'angle' ? readDegrees(texts[key]!) : readLength(texts[key] || (kind ? initial : '')),
  )
  return values.every((value) => value !== null)
    ? solve(...values)
    : fail('Completa todos los datos con números.')
}

/** What follows the lengths of the answer, where one was given with its unit: « m». */
export function lengthEnding(id: TemplateId, texts: Record<string, string>): string {
  const lengths = Object.entries(WORD_PROBLEM_TEMPLATES[id].fields).filter(
    ([, [, , kind]]) => kind !== 'angle',
  )
  return unitEndings(lengths.map(([key]) => texts[key] ?? '')).length
}

/** An azimuth as sailors say it: 150° is "S 30° E". */
function bearingText(azimuth: number): string {
  const { sin: east, cos: north } = ratios(azimuth)
  const [meridian, parallel] = [north > 0 ? 'N' : 'S', east > 0 ? 'E' : 'O']
  if (!east || !north) return east ? parallel : meridian
  return `${meridian} ${degreesText(referenceAngle(azimuth), 2)} ${parallel}`
}

const O: Point = [0, 0]
const fail = (error: string): Failure => ({ ok: false, error })
const named = (name: string, length: number) => namedText(name, length, 2)

function elevation(d: number, ang: number, eye: number): WordProblemResult {
  if (!(d > 0 && ang > 0 && ang < 90 && eye >= 0)) {
    return fail('Distancia positiva, ángulo entre 0° y 90° y altura de ojos ≥ 0.')
  }
  const { tan, cos } = ratios(ang)
  const [opposite, sight] = [d * tan, d / cos]
  const h = opposite + eye
  return {
    ok: true,
    results: { 'Altura h': h, 'Cateto opuesto h − hₒ': opposite, 'Línea visual': sight },
    steps: [
      {
        title: 'Razón tangente',
        latex: `\\tan ${angle(ang)} = \\frac{h-h_o}{d} \\Rightarrow h-h_o = ${operand(d)}\\cdot\\tan ${angle(ang)} ${equalTo(opposite)}`,
        why: 'La elevación se mide desde la horizontal de los ojos.',
      },
      ...(eye ? [{ title: 'Altura total', latex: `h = ${n(opposite)} + ${n(eye)} ${equalTo(h)}` }] : []),
      { title: 'Línea visual (hipotenusa)', latex: `\\frac{d}{\\cos ${angle(ang)}} ${equalTo(sight)}` },
    ],
    sketch: {
      segs: [
        { p: O, q: [d, 0], label: named('d', d) },
        { p: [d, 0], q: [d, h], label: named('h', h) },
        { p: [0, eye], q: [d, h], label: 'visual', dash: true },
        { p: O, q: [0, eye] },
        { p: [0, eye], q: [d, eye], dash: true },
      ],
      pts: { Ojo: [0, eye], Cima: [d, h] },
    },
  }
}

function depression(h: number, ang: number): WordProblemResult {
  if (!(h > 0 && ang > 0 && ang < 90)) return fail('Altura positiva y ángulo entre 0° y 90°.')
  const { tan, sin } = ratios(ang)
  const [x, straight] = [h / tan, h / sin]
  return {
    ok: true,
    results: { 'Distancia horizontal': x, 'Distancia en línea recta': straight },
    steps: [
      {
        title: 'Ángulos alternos internos',
        latex: `\\text{elevación desde abajo} = \\text{depresión} ${equalToAngle(ang)}`,
        why: 'La horizontal del observador y el suelo son paralelas.',
      },
      {
        title: 'Tangente',
        latex: `\\tan ${angle(ang)} = \\frac{h}{d} \\Rightarrow d = \\frac{${n(h)}}{\\tan ${angle(ang)}} ${equalTo(x)}`,
      },
      { title: 'Seno', latex: `\\overline{OB} = \\frac{h}{\\sin ${angle(ang)}} ${equalTo(straight)}` },
    ],
    sketch: {
      segs: [
        { p: O, q: [0, h], label: named('h', h) },
        { p: O, q: [x, 0], label: named('d', x) },
        { p: [0, h], q: [x, 0], dash: true },
        { p: [0, h], q: [0.6 * x, h], dash: true },
      ],
      pts: { O: [0, h], B: [x, 0] },
    },
  }
}

function twoAngles(d: number, far: number, near: number): WordProblemResult {
  if (!(d > 0 && far > 0 && far < near && near < 90)) {
    return fail('Separación positiva y 0° < α < β < 90° (desde el punto más cercano se ve más alto).')
  }
  // cot α − cot β, without its cancellation.
  const gap = ratios(near - far).sin / (ratios(far).sin * ratios(near).sin)
  const h = d / gap
  const x = h * ratios(near).cot
  const [first, second, top]: [Point, Point, Point] = [
    [-(x + d), 0],
    [-x, 0],
    [0, h],
  ]
  return {
    ok: true,
    results: { 'Altura h': h, 'Distancia desde el punto cercano': x, 'Distancia desde el lejano': x + d },
    steps: [
      {
        title: 'Dos triángulos rectángulos',
        latex: 'x = h\\cot\\beta,\\quad\\allowbreak x + d = h\\cot\\alpha',
      },
      {
        title: 'Restar',
        latex: `d = h(\\cot\\alpha - \\cot\\beta) \\Rightarrow h = \\frac{${n(d)}}{\\cot ${angle(far)} - \\cot ${angle(near)}} ${signBefore([gap], 6)} \\frac{${n(d)}}{${n(gap, 6)}} ${equalTo(h)}`,
      },
      { title: 'Distancia', latex: `x = h\\cot\\beta ${equalTo(x)}` },
    ],
    sketch: {
      segs: [
        { p: first, q: O },
        { p: O, q: top, label: named('h', h) },
        { p: first, q: top, dash: true },
        { p: second, q: top, dash: true },
      ],
      pts: { 'P₁ (α)': first, 'P₂ (β)': second, Cima: top },
    },
  }
}

function inaccessiblePoint(base: number, atA: number, atB: number): WordProblemResult {
  if (!(base > 0 && atA > 0 && atB > 0 && atA + atB < 180)) {
    return fail('Base positiva y ángulos positivos que sumen menos de 180°.')
  }
  const solved = solveTriangle({ c: base, A: atA * DEG_TO_RAD, B: atB * DEG_TO_RAD })
  if (!solved.ok) return solved
  const { a: BP, b: AP } = solved.solutions[0]!
  const atP = 180 - atA - atB
  const h = AP * ratios(atA).sin
  const [B, P]: [Point, Point] = [
    [base, 0],
    [AP * ratios(atA).cos, h],
  ]
  return {
    ok: true,
    results: { 'Ángulo en P': `${valueText(atP)}°`, AP: AP, BP: BP, 'Distancia de P a la base': h },
    steps: [
      {
        title: 'Tercer ángulo',
        latex: `P = 180^{\\circ} - ${angle(atA)} - ${angle(atB)} ${equalToAngle(atP)}`,
      },
      {
        title: 'Ley de senos',
        latex: `AP = \\frac{AB\\sin B}{\\sin P} = \\frac{${operand(base)}\\sin ${angle(atB)}}{\\sin ${angle(atP)}} ${equalTo(AP)},\\quad\\allowbreak BP = \\frac{AB\\sin A}{\\sin P} ${equalTo(BP)}`,
      },
      {
        title: 'Distancia perpendicular',
        latex: `h = AP\\sin A ${equalTo(h)}`,
        why: 'Por ejemplo, el ancho de un río.',
      },
    ],
    sketch: {
      segs: [
        { p: O, q: B, label: named('AB', base) },
        { p: O, q: P, dash: true },
        { p: B, q: P, dash: true },
        { p: P, q: [P[0], 0], label: named('h', h), dash: true },
      ],
      pts: { A: O, B: B, P: P },
    },
  }
}

/** x runs east and y north. */
function journey(d1: number, r1: number, d2: number, r2: number): WordProblemResult {
  if (!(d1 > 0 && d2 > 0)) return fail('Distancias positivas y azimuts numéricos.')
  const leg = (length: number, azimuth: number): Point => [
    length * ratios(azimuth).sin,
    length * ratios(azimuth).cos,
  ]
  const [first, second] = [leg(d1, r1), leg(d2, r2)]
  const end: Point = [
    withoutNoise(first[0] + second[0], d1 + d2),
    withoutNoise(first[1] + second[1], d1 + d2),
  ]
  const distance = Math.hypot(...end)
  const heading = normalizeDegrees(Math.atan2(...end) * RAD_TO_DEG)
  const back = normalizeDegrees(heading + 180)
  const turn = Math.abs(netSum(normalizeDegrees(r2 - r1 + 180), -180))
  const byCosines = withoutNoise(Math.hypot(d1 + d2 * ratios(turn).cos, d2 * ratios(turn).sin), d1 + d2)
  const azimuth = r1 < 0 ? `(${angle(r1)})` : angle(r1)
  const direction = (text: string) => (distance ? text : 'ninguno: se vuelve a la salida')
  const steps: StepRecord[] = [
    {
      title: 'Componentes (x = este, y = norte)',
      latex: `\\vec v_1 = ${operand(d1)}(\\sin ${azimuth},\\ \\cos ${azimuth}) ${equalToPoint(first)}`,
      why: 'El azimut se mide desde el norte en sentido horario.',
    },
    { title: 'Suma de desplazamientos', latex: `\\vec v_1+\\vec v_2 ${equalToPoint(end)}` },
    { title: 'Distancia', latex: `\\sqrt{${operand(end[0])}^2 + ${operand(end[1])}^2} ${equalTo(distance)}` },
    {
      title: 'Ley de cosenos (comprobación)',
      latex: `\\sqrt{d_1^2+d_2^2-2d_1d_2\\cos(180^{\\circ}-${angle(turn)})} ${equalTo(byCosines)}`,
      why: `El giro entre tramos es ${degreesText(turn, 2)}.`,
    },
  ]
  if (distance) {
    const bearing = `\\text{${bearingText(heading).replace('°', '}^{\\circ}\\text{')}}`
    steps.push({
      title: 'Dirección',
      latex: `\\theta = \\operatorname{atan2}(x, y) ${equalToAngle(heading)}\\ (${bearing})`,
    })
  }
  return {
    ok: true,
    results: {
      'Distancia al origen': distance,
      'Azimut del regreso': direction(degreesText(back, 2)),
      'Rumbo del desplazamiento': direction(bearingText(heading)),
      'Rumbo del regreso': direction(bearingText(back)),
    },
    steps,
    sketch: {
      segs: [
        { p: O, q: first, label: valueText(d1, 2) },
        { p: first, q: end, label: valueText(d2, 2) },
        { p: end, q: O, label: valueText(distance, 2), dash: true },
      ],
      pts: { Salida: O, 'P₁': first, Llegada: end },
    },
  }
}
