import {
  exactAndDecimalLatex as d,
  equalsLatex,
  placeLatex,
} from '../../../domain/geometry/coordinate-latex.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import { namedText, writeNumber } from '../../../engines/text/write-number.ts'
import type { Output } from '../../../kit/frames/output.ts'
import { tgLatex, tgLatexTable, tgNote, tgSection, tgSteps } from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  type FocalConic,
  type FocalElements,
  focalConicElements,
  focalConicPoint,
  focalConicSteps,
  formatPolarConic,
  plainNumber,
  TRIG,
  zeroAngles,
} from '../models/focal-conic.ts'
import { formatFixed, formatLineSlopeForm } from '../toolkit/writing.ts'

/** All that is said of a conic in polar form. */
export function polarResult(conic: FocalConic, notes: string[]): Output {
  const elements = focalConicElements(conic)
  const { type } = elements
  const equation = formatPolarConic(conic, { latex: true })
  const pattern = `r = \\dfrac{ep}{1 ${conic.sign > 0 ? '+' : '-'} e\\,${TRIG[conic.trig].latex}} \\;\\Rightarrow\\; `
  return {
    title: type,
    // Whoever sets e and p sees there which way the conic lies.
    answer: (ctx) => tgLatex(ctx, conic.circle ? equation : equation.replace('r = ', pattern), true),
    details: (ctx) => [
      conic.circle
        ? tgNote(explanation(conic))
        : tgSection(
            'Clasificación por la excentricidad',
            CLASSES.map(([name, range]) =>
              h(
                name === type ? 'p.verdict' : 'p.con-dim',
                { 'data-ok': name === type && 'true' },
                tgLatex(ctx, `${range} \\;\\Rightarrow\\; \\text{${name.toLowerCase()}}`),
              ),
            ),
            tgNote(explanation(conic)),
          ),
      tgSection('Elementos', tgLatexTable(ctx, elementRows(conic, elements))),
      tgSection(
        `Ecuación cartesiana (${conic.circle ? 'centro' : 'foco'} en el origen)`,
        tgSteps(ctx, focalConicSteps(conic)),
      ),
      notes.map(tgNote),
    ],
  }
}

/** As somebody has written them; those that the clock or a hand has turned are rounded. */
export const degreesText = (degrees: number): string =>
  plainNumber(Number(degrees.toFixed(3)) === degrees ? degrees : Math.round(degrees))

/** The definition, measured at the point of that angle. */
export function polarReadout(conic: FocalConic, degrees: number): string {
  const prefix = `θ = ${degreesText(degrees)}° (${(degrees * DEG_TO_RAD).toFixed(3)} rad)`
  const P = focalConicPoint(conic, degrees * DEG_TO_RAD)
  if (!P) {
    return `${prefix} · el denominador ${denominator(conic)} vale 0: P está en el infinito (dirección de una asíntota o del eje de la parábola).`
  }
  const [r, pf, pd] = [P.r, P.pf, P.pd].map((length) => formatFixed(length, 3))
  if (conic.circle) return `${prefix} · r = |PF| = ${pf} (constante)`
  const branch = P.r < 0 ? ' · r < 0: P está en la dirección θ + π (otra rama)' : ''
  return `${prefix} · r = ${r} · |PF| = ${pf} · |PD| = ${pd} · |PF|/|PD| = ${formatFixed(P.pf / P.pd, 4)} = e${branch}`
}

const CLASSES = [
  ['Elipse', '0 < e < 1'],
  ['Parábola', 'e = 1'],
  ['Hipérbola', 'e > 1'],
] as const

const denominator = ({ sign, trig }: FocalConic) => `1 ${sign > 0 ? '+' : '−'} e·${TRIG[trig].name} θ`

function explanation(conic: FocalConic): string {
  const e = namedText('e', conic.e, 6)
  if (conic.circle)
    return 'r es constante: todos los puntos están a la misma distancia del polo. Es el caso límite e = 0, sin directriz.'
  if (conic.e < 1) {
    return `${e} < 1: cada punto está más cerca del foco que de la directriz (|PF| < |PD|). El denominador ${denominator(conic)} nunca se anula: la curva es cerrada.`
  }
  const [from = 0, to = 0] = zeroAngles(conic)
  // A range that holds θ = 0 begins at a negative angle, so that "between" is true.
  const [first, second] = [from > to ? from - 360 : from, to].map(
    (angle) => writeNumber(angle, { atMost: 2 }).text,
  )
  return conic.e === 1
    ? `e = 1: cada punto equidista del foco y de la directriz (|PF| = |PD|). El denominador se anula en un solo ángulo (${first}°): la curva se abre hacia el infinito en esa dirección.`
    : `${e} > 1: |PF| > |PD|. El denominador se anula en θ = ${first}° y ${second}° (direcciones de las asíntotas); entre esos ángulos es negativo, r < 0 y el punto cae en la OTRA rama, la que está al otro lado de la directriz.`
}

function elementRows(
  conic: FocalConic,
  { vertices, central, asymptotes }: FocalElements,
): [string, string][] {
  const { e, p, ep } = conic
  const pole = placeLatex([0, 0])
  if (conic.circle)
    return [
      ['Radio', d(ep)],
      ['Centro (polo)', pole],
      ['Excentricidad', 'e = 0'],
    ]
  const rows: [string, string][] = [
    ['Excentricidad e', d(e)],
    ['p (foco–directriz)', d(p)],
    ['ep', d(ep)],
    ['Foco F (polo)', pole],
    ['Directriz', `${conic.trig === 'cos' ? 'x' : 'y'} ${equalsLatex(conic.sign * p)}`],
    [central ? 'Vértices V₁, V₂' : 'Vértice V', vertices.map((vertex) => placeLatex(vertex)).join(',\\ ')],
  ]
  const gap = e < 1 ? '(1 − e²)' : '(e² − 1)'
  if (central) {
    rows.push(
      ['Centro C', placeLatex(central.center)],
      [`a = ep/${gap}`, d(central.a)],
      [`b = ep/√${gap}`, d(central.b)],
      ['c = ae (centro–foco)', d(central.c)],
      ['Otro foco F′', placeLatex(central.focus2)],
    )
  } else rows.push(['Distancia foco–vértice p/2', d(p / 2)])
  rows.push(['Lado recto 2ep', d(2 * ep)])
  for (const [i, line] of asymptotes.entries())
    rows.push([`Asíntota ${i + 1}`, formatLineSlopeForm(line, 'latex')])
  return rows
}
