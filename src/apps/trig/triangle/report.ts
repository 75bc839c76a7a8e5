/** What is said of a solved triangle. */

import { formatDms } from '../../../domain/geometry/angles.ts'
import {
  equalsLatex,
  equalToPoint,
  operandLatex as operand,
  placeLatex,
} from '../../../domain/geometry/coordinate-latex.ts'
import { RAD_TO_DEG } from '../../../engines/numeric/format.ts'
import { namedText } from '../../../engines/text/write-number.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { failure, type Output, type Typesetter } from '../../../kit/frames/output.ts'
import { tgLatex, tgNote, tgSection, tgSegmented, tgSteps, tgTable } from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { equalTo, numberLatex as n, piLatex, withoutNoise } from '../numbers.ts'
import { formulaTable, verdict } from '../parts.ts'
import type { Figure, figureOf } from './figure.ts'
import { ANGLES, inDegrees, SIDES, type TriangleRecord, type Vertex } from './solver.ts'

type Rows = [label: string, latex: string][]

/** `choose` is told of the solution that the user wants of the ambiguous case. */
export function describeTriangle(
  result: ReturnType<typeof figureOf>,
  choose: (index: number) => void,
): Output {
  // `solveTriangle` attaches `common` to a failure when two sides and an opposite angle admit no
  // triangle, so the details can still show the height that rules it out.
  if (!result.ok) return { ...failure(result.error), details: (ctx) => tgSteps(ctx, result.common) }
  const { ambiguousAngle, discussion, caseName, index, notes } = result
  // The labels rely on the solver's order: solution 0 has the acute value of this angle and
  // solution 1 the obtuse one. The control works with strings, so the index goes in as '0' or '1'
  // and returns to `choose` as a number.
  const chooser = (angle: Vertex) => [
    verdict(`Caso ambiguo: ${discussion}`, false),
    unsaid(
      tgSegmented(
        'Solución',
        [
          ['0', `Solución 1 (${angle} agudo)`],
          ['1', `Solución 2 (${angle} obtuso)`],
        ],
        index ? '1' : '0',
        (chosen) => choose(Number(chosen)),
      ),
    ),
  ]
  return {
    title: namedText('Área', result.measures.area, 6) + result.units.area,
    // The discussion appears once: as the verdict over the chooser when there are two triangles,
    // or as a plain note after the case name when there is one. Conditions that fail leave a falsy
    // entry in the list in place of a node.
    answer: (ctx) => [
      ambiguousAngle && chooser(ambiguousAngle),
      sidesAndAngles(ctx, result),
      verdict(caseName),
      !ambiguousAngle && discussion && tgNote(discussion),
      notes.map((note) => tgNote(note)),
    ],
    details: (ctx) => stepsAndMeasures(ctx, result),
  }
}

/** Each side beside the angle that it faces: whichever was asked for is seen at once, on a phone too. */
function sidesAndAngles(ctx: Typesetter, { triangle: t, units }: Figure) {
  // Radians are written as a fraction of π when `piLatex` finds one; otherwise `??` falls back to
  // a decimal marked as approximate.
  const row = (side: (typeof SIDES)[number], name: (typeof ANGLES)[number]) => {
    const degrees = t[name] * RAD_TO_DEG
    return [
      namedText(side, t[side], 6) + units.length,
      `${namedText(name, degrees)}°`,
      formatDms(degrees),
      tgLatex(ctx, piLatex(t[name], 36) ?? `\\approx ${n(t[name], 5)}`),
    ]
  }
  // Pairing by position works because `SIDES` and `ANGLES` share one order, a facing A and so on.
  const table = tgTable(
    ['Lado', 'Ángulo', 'DMS', 'Radianes'],
    SIDES.map((side, at) => row(side, ANGLES[at]!)),
  )
  table.classList.add('trg-sides')
  return table
}

function stepsAndMeasures(ctx: Typesetter, figure: Figure) {
  const { common, steps, triangle, measures } = figure
  const { bySides, byAngles } = measures.type
  // The discussion comes before the steps because it decides how many lists follow. Step headings
  // are numbered when there are two solutions, and both lists are shown whichever one is chosen;
  // the sections after them describe the chosen triangle.
  return [
    common && tgSection('Discusión del caso', tgSteps(ctx, common)),
    ...steps.map((list, index) =>
      tgSection(steps.length > 1 ? `Pasos — solución ${index + 1}` : 'Pasos', tgSteps(ctx, list)),
    ),
    figure.isRight && tgSection('Razones de α (SOH-CAH-TOA)', formulaTable(ctx, ratioRows(triangle))),
    tgSection('Área (cuatro fórmulas)', h('.trg-stacked', {}, formulaTable(ctx, areaRows(figure)))),
    tgSection(
      'Elementos',
      formulaTable(ctx, elementRows(figure)),
      tgNote(`Clasificación: ${bySides} y ${byAngles}.`),
    ),
    tgSection(
      'Puntos notables',
      formulaTable(ctx, pointRows(figure)),
      tgNote(
        bySides === 'equilátero'
          ? 'En un triángulo equilátero O, G y H coinciden.'
          : 'O, G y H están alineados (recta de Euler) con HG = 2·GO.',
      ),
    ),
  ]
}

/** Between the equalities of one row, where its line may break. */
const AND = ',\\ \\allowbreak '

/**
 * The letters are fixed: a is the opposite leg, b the adjacent one and c the hypotenuse. The table
 * therefore holds for a right angle at C. With a = 3, b = 4 and c = 5 the sine is 3/5 = 0.6 and
 * the secant 5/4 = 1.25.
 */
function ratioRows(t: TriangleRecord): Rows {
  const ratios = [
    ['sen α = opuesto/hipotenusa', 'a', 'c'],
    ['cos α = adyacente/hipotenusa', 'b', 'c'],
    ['tan α = opuesto/adyacente', 'a', 'b'],
    ['cot α', 'b', 'a'],
    ['sec α', 'c', 'b'],
    ['csc α', 'c', 'a'],
  ] as const
  return ratios.map(([label, top, bottom]) => [
    label,
    `\\frac{${top}}{${bottom}} ${equalsLatex(t[top] / t[bottom])}`,
  ])
}

/**
 * The results come from `measures.areas`, where every formula was worked out on its own, so the
 * rows can differ in their last digits for a very flat triangle. Only the numbers put into the
 * formulas are computed here.
 */
function areaRows({ triangle: { a, b, c, A, C }, measures: { areas, perimeter } }: Figure): Rows {
  const s = perimeter / 2
  // In a flat triangle s minus a side can be little more than rounding, so the factors are cleaned
  // on the scale of s. For sides 3, 4 and 5, s is 6 and the factors are 6·3·2·1 = 36, whose root
  // is 6.
  const factors = [s, s - a, s - b, s - c].map((factor) => operand(withoutNoise(factor, s))).join('\\cdot ')
  return [
    [
      'Base por altura',
      `\\frac{c\\cdot h_c}{2} = \\frac{${operand(c)}\\cdot ${operand(b * Math.sin(A))}}{2} ${equalTo(areas.byHeight)}`,
    ],
    [
      'Dos lados y el ángulo',
      `\\tfrac12\\,ab\\sin C = \\tfrac12\\cdot ${operand(a)}\\cdot ${operand(b)}\\cdot\\sin ${inDegrees(C)} ${equalTo(areas.byAngle)}`,
    ],
    [
      'Herón',
      `\\sqrt{s(s-a)(s-b)(s-c)}${AND}s ${equalTo(s)} \\Rightarrow \\sqrt{${factors}} ${equalTo(areas.byHeron)}`,
    ],
    [
      'Coordenadas (determinante)',
      `\\tfrac12\\lvert x_A(y_B-y_C)+x_B(y_C-y_A)+x_C(y_A-y_B)\\rvert ${equalTo(areas.byCoordinates)}`,
    ],
  ]
}

function elementRows({ triangle: { a, b, c, A }, measures, units }: Figure): Rows {
  // `units.length` is the label of the unit of length, not a count. When it is empty, `&&` passes
  // the empty string on and no `\text` is written.
  const length = (value: number) => `${equalTo(value)}${units.length && `\\text{${units.length}}`}`
  const { perimeter, area, heights, medians, bisectors, inradius, circumradius } = measures
  // The values must come in the order a, b, c, since the position picks the subscript. The formula
  // is spelled out for the first one alone; braces around the others keep a line from breaking
  // inside an equality, which leaves the breaks to `AND`.
  const three = (letter: string, first: string, values: number[]) =>
    values
      .map((value, at) =>
        at ? `{${letter}_${SIDES[at]} ${length(value)}}` : `${letter}_a = ${first} ${length(value)}`,
      )
      .join(AND)
  // The radii are shown by formulas other than those that computed them, but equal to them. For
  // sides 3, 4 and 5, abc/(4·area) = 60/24 = 2.5, and a/(2 sin A) = 3/1.2 = 2.5.
  return [
    ['Perímetro', `P = a+b+c = ${n(a)}+${n(b)}+${n(c)} ${length(perimeter)}`],
    ['Alturas', three('h', '\\frac{2\\,\\text{Área}}{a}', heights)],
    ['Medianas', three('m', '\\tfrac12\\sqrt{2b^2+2c^2-a^2}', medians)],
    ['Bisectrices', three('t', '\\frac{2bc\\cos\\frac{A}{2}}{b+c}', bisectors)],
    [
      'Radio inscrito',
      `r = \\frac{\\text{Área}}{s} = \\frac{${n(area)}}{${n(perimeter / 2)}} ${length(inradius)}`,
    ],
    [
      'Radio circunscrito',
      `R = \\frac{a}{2\\sin A} = \\frac{${n(a)}}{2\\sin ${inDegrees(A)}} ${length(circumradius)}`,
    ],
  ]
}

function pointRows({ measures: { notable } }: Figure): Rows {
  // OH = 3·OG holds for every triangle, the equilateral one included, where both lengths are zero.
  const euler = (['G', 'O', 'H'] as const).map((name) => `{${name} ${equalToPoint(notable[name])}}`)
  return [
    ['Baricentro G (medianas)', placeLatex(notable.G)],
    ['Incentro I (bisectrices)', placeLatex(notable.I)],
    ['Circuncentro O (mediatrices)', placeLatex(notable.O)],
    ['Ortocentro H (alturas)', placeLatex(notable.H)],
    ['Centro de los nueve puntos N', placeLatex(notable.N)],
    ['Recta de Euler', [...euler, '{\\overline{OH} = 3\\,\\overline{OG}}'].join(AND)],
  ]
}
