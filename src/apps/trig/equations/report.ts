/** How the solutions of an equation or an inequation are written. */

import type { CasSuccess } from '../../../engines/engine.ts'
import { RAD_TO_DEG } from '../../../engines/numeric/format.ts'
import { valueText } from '../../../engines/text/write-number.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { failure, type Output, type Typesetter } from '../../../kit/frames/output.ts'
import { tgNote, tgSection, tgSteps, tgTable } from '../../../kit/frames/tool-frame.ts'
import { numberText, radiansLatex, radiansText, radiansValueLatex } from '../numbers.ts'
import { formula, verdict } from '../parts.ts'
import { MOST_SOLUTIONS } from './basic.ts'
import type { Piece, SolutionSet } from './free.ts'
import type { Interval, Solution } from './solution.ts'

const UNFINISHED =
  'No se pudo examinar todo el intervalo: puede haber más soluciones. Prueba con un intervalo más corto.'

/**
 * The keys of the answer decide the layout, and what remains after `error` and `set` is the basic
 * form with its families. A refused equation keeps its steps as details, so the reader can see why
 * it has no solution. A set gets no details.
 */
export function describeSolution({ answer, plot: { interval }, steps }: Solution): Output {
  // Testing the first step rather than the array keeps an empty list from producing a section with
  // nothing in it.
  const details: Output['details'] = (ctx) => steps?.[0] && tgSection('Pasos', tgSteps(ctx, steps))
  if ('error' in answer) return { ...failure(answer.error), details }
  if ('set' in answer) {
    const { set, isEquation, variable } = answer
    return { answer: (ctx) => (isEquation ? describeRoots : describePieces)(ctx, interval, set, variable) }
  }
  const { families, smallest, count } = answer
  return {
    answer: (ctx) => [
      verdict('Solución general', true),
      ...families.map(({ latex, inDegrees }) =>
        formula(ctx, `${latex}\\quad\\allowbreak {(${inDegrees})},\\quad k\\in\\mathbb{Z}`),
      ),
      listSolutions(ctx, interval, smallest, count),
    ],
    details,
  }
}

const intervalText = ([lo, hi]: Interval) => `[${numberText(lo)}, ${numberText(hi)}]`

/** The smallest solutions, of `count` that were found; when the search was not `complete`, there may be others. */
function listSolutions(
  ctx: Typesetter,
  interval: Interval,
  smallest: number[],
  count: number,
  complete = true,
  variable = 'x',
) {
  // After an unfinished search the count is only a lower bound, so 12 becomes «al menos 12», and 0
  // becomes undecided rather than none.
  const total = complete ? numberText(count) : count ? `al menos ${count}` : 'sin decidir'
  const row = (x: number) => [radiansText(x), valueText(x, 8), `${valueText(x * RAD_TO_DEG)}°`]
  // Each number is a braced group with a permitted break after its comma, so a long list wraps
  // between numbers and not inside one.
  const list = smallest.map((x) => `{${radiansValueLatex(x)}}`).join(',\\ \\allowbreak ')
  // «Ninguna» needs a finished search; otherwise an empty list leaves the warning to speak for
  // itself.
  return tgSection(
    `Soluciones en ${intervalText(interval)} (${total})`,
    !complete && verdict(UNFINISHED, false),
    count > smallest.length && tgNote(`Hay más: se muestran las ${smallest.length} menores.`),
    list ? formula(ctx, list) : complete && tgNote('Ninguna en el intervalo.'),
    list && tgTable([withGreekSigns(variable), 'decimal', 'en grados'], smallest.map(row)),
  )
}

function describeRoots(ctx: Typesetter, interval: Interval, set: SolutionSet, variable: string) {
  // Must come before the look at the pieces: those of an identity are stretches cut at the
  // undefined places, and would be written as a long union.
  if (set.isIdentity) {
    return verdict(
      'Es una identidad: se cumple en todo punto del intervalo donde ambos miembros están definidos.',
      true,
    )
  }
  // An equation can hold on a whole stretch, as abs(sin(x)) = sin(x) does on [0, π], which a table
  // of points cannot show.
  if (set.pieces.some(({ from, to }) => from < to)) return describePieces(ctx, interval, set)
  // Every piece is a single point from here on, so `from` is the root. The uncut number of pieces
  // is passed along, which lets the list say that there are more.
  const roots = set.pieces.slice(0, MOST_SOLUTIONS).map(({ from }) => from)
  return listSolutions(ctx, interval, roots, set.pieces.length, set.complete, variable)
}

function describePieces(ctx: Typesetter, interval: Interval, { pieces, complete }: SolutionSet) {
  const union = pieces.slice(0, MOST_SOLUTIONS).map(pieceLatex).join('\\ \\cup\\ ')
  return tgSection(
    `Solución en el intervalo ${intervalText(interval)}`,
    !complete && verdict(UNFINISHED, false),
    pieces.length > MOST_SOLUTIONS && tgNote(`Hay más: se muestran los ${MOST_SOLUTIONS} primeros tramos.`),
    union ? formula(ctx, union) : complete && tgNote('No se cumple en ningún punto del intervalo.'),
    tgNote('Se resuelve la ecuación asociada y se prueba el signo en cada tramo.'),
  )
}

/** The engine calls its whole number n; the rest of this tab calls it k, unless one of them is the unknown. */
export function describeGeneralSolution(
  ctx: Typesetter,
  { latex, warnings, steps }: CasSuccess,
  variable: string,
) {
  // Only an n standing alone is replaced: in `2 \pi n` it becomes k, while the n in `\sin` or
  // `\ne` has a letter or a backslash beside it and stays.
  const withK = (text: string) =>
    /^[kn]$/.test(variable) ? text : text.replace(/(?<![\\\p{L}])n(?!\p{L})/gu, 'k')
  // A list of decimals, as for sen(1/x) = 0, may hold only some of the solutions.
  const isGeneral = !latex.includes('\\approx') || latex.includes('\\mathbb{Z}')
  return [
    verdict(`${isGeneral ? 'Solución general' : 'Soluciones aproximadas'} (SymPy)`, true),
    formula(ctx, withK(latex)),
    ...warnings.map((warning) => tgNote(withK(warning))),
    tgSteps(
      ctx,
      steps.map(({ title, latex, why }) => ({ title, latex: withK(latex), why: why && withK(why) })),
    ),
  ]
}

/**
 * A single point is written as a set in braces so that it can join intervals in a union, as in [0,
 * π] ∪ {2π}.
 */
function pieceLatex({ from, to, hasFrom, hasTo }: Piece): string {
  if (from === to) return `\\left\\{${radiansLatex(from)}\\right\\}`
  return `\\left${hasFrom ? '[' : '('}${radiansLatex(from)},\\ ${radiansLatex(to)}\\right${hasTo ? ']' : ')'}`
}
