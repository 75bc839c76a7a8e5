/** Reads the nonlinear tab's form, runs its method, and says what came of it. */

import { parseVectorText } from '../../../engines/numeric/numerical-tools.ts'
import { runInSlices } from '../../../engines/slices.ts'
import { magnitudesAmong } from '../../../engines/text/constant-as-letter.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import {
  type NxContext,
  type NxForm,
  nxBox,
  nxCompile,
  nxFormatNumber,
  nxReadInt,
  nxReadNumber,
  nxSummary,
  nxTable,
} from '../../../kit/frames/numeric/numeric-frame.ts'
import { type PathChart, pathChart } from '../nonlinear/chart.ts'
import { knownDigits, type PointKind, settledPoint } from '../nonlinear/derivatives.ts'
import { gradientDescent, newtonMethod } from '../nonlinear/descent.ts'
import { blindWidth, findBetterPoint, goldenSectionSearch } from '../nonlinear/golden-section.ts'
import type { OptimState } from '../state.ts'
import { spaced } from './parts.ts'

export type Settings = OptimState['nonlinear']
type Form = NxForm<keyof Settings>

/** What holds while these fields are empty. */
export const EMPTY = { step: '0.1', momentum: '0', tol: '1e-6', maxIter: '500' }

/**
 * What both searches return, so that the view can show either without knowing which one ran.
 */
export interface Outcome {
  verdict: Children
  table: HTMLElement
  chart: PathChart
}

/**
 * Searches an interval by golden section for a function of x alone. An unfinished search still
 * gives its last point, but then neither the precision of x nor a better point elsewhere is
 * examined.
 */
export async function searchInterval(ctx: NxContext, form: Form, { sense }: Settings): Promise<Outcome> {
  const f = await form.read('curve', (text) => nxCompile(ctx, text, ['x']))
  const a = await form.read('a', (text) => nxReadNumber(ctx, text, 'a'))
  const b = await form.read('b', (text) => nxReadNumber(ctx, text, 'b'))
  const result = goldenSectionSearch(f, a, b, { ...(await readLimits(ctx, form)), sense })
  const { rows, converged } = result
  // Without a first row there is nothing to tabulate or draw, so the reason becomes the error.
  // Past this line `rows.at(-1)` exists.
  if (!rows.length) throw new Error(result.reason)
  // Golden section relies on a single optimum in the interval. A better point found elsewhere
  // shows that this didn't hold, and it is reported as a warning while the result stays.
  const better = converged ? findBetterPoint(f, result, sense) : undefined
  const blind = converged ? blindWidth(result) : 0
  // x is known no better than the wider of the last interval and the stretch where f can't be told
  // apart: widths of 1e-6 and 1e-3 leave 1e-3 to decide the digits.
  const x = converged ? knownDigits(result.x, Math.max(rows.at(-1)!.width, blind)) : result.x
  const found = sense === 'max' ? 'Máximo local en el intervalo' : 'Mínimo local en el intervalo'
  // The path on the chart is made of the middles of the intervals, as points of one coordinate:
  // from 0 to 6 gives [3].
  const midpoints = rows.map((row) => [(row.a + row.b) / 2])
  // The first row is the given interval, so the iterations are one fewer than the rows. A single
  // row that counts as converged means that the interval was already within the tolerance, hence
  // the title "Último punto" and a warning. The shown x was adjusted to its known digits, and
  // where f isn't finite there, the value found by the search stands in.
  return {
    verdict: [
      nxSummary(
        converged && rows.length > 1 ? found : 'Último punto',
        pointLines(['x'], [x], Number.isFinite(f(x)) ? f(x) : result.fx),
        [
          ['Iteraciones', rows.length - 1],
          ['b − a', nxFormatNumber(rows.at(-1)!.width, 3)],
        ],
      ),
      verdictBox(result),
      rows.length === 1 &&
        converged &&
        nxBox('warn', 'El intervalo ya es menor que la tolerancia: no se ha buscado en él.'),
      blind > 0 &&
        nxBox(
          'warn',
          `Los valores de f no se distinguen en un tramo de anchura ${nxFormatNumber(blind, 2)}: x solo se conoce con esa precisión.`,
        ),
      better !== undefined &&
        nxBox(
          'warn',
          `f no es unimodal en el intervalo: en x = ${nxFormatNumber(better, 6)} vale ${nxFormatNumber(f(better), 6)}, que es mejor.`,
        ),
    ],
    table: nxTable(
      ['k', 'a', 'b', 'x₁', 'x₂', 'f(x₁)', 'f(x₂)', 'b − a'],
      rows.map(({ k, a, b, x1, x2, f1, f2, width }) => [k, a, b, x1, x2, f1, f2, width]),
    ),
    chart: pathChart(f, ['x'], midpoints, [a, b]),
  }
}

/**
 * Runs gradient descent or Newton from a starting point in one to four variables. The names come
 * first, because they fix the order of the function's arguments, of the starting point and of the
 * table's columns.
 */
export async function walkFromStart(
  ctx: NxContext,
  form: Form,
  settings: Settings,
  signal: AbortSignal,
): Promise<Outcome> {
  const { method, sense, search } = settings
  // Letters found in the formula pass through `readNames` too, so a formula with five of them is
  // rejected just like a typed list of five.
  const names = settings.vars.trim()
    ? await form.read('vars', readNames)
    : readNames((await lettersOf(ctx, settings.f)).join())
  const f = await form.read('f', (text) => nxCompile(ctx, text, names))
  // An empty field starts at 1 in each variable, so three of them give 1, 1, 1.
  const start = await form.read('start', (text) => {
    if (!text.trim()) return names.map(() => 1)
    // Where one number is expected, its comma is decimal.
    const isNumber = names.length === 1 && /^\S+$/.test(text.trim())
    // `String` leaves the entries as text, so that `nxReadNumber` reads them with the same context
    // as the other fields.
    const entries = isNumber ? [text] : parseVectorText(text, String)
    if (entries.length !== names.length)
      throw new Error(`El punto inicial necesita un valor para cada variable: ${names.join(', ')}.`)
    return Promise.all(entries.map((entry) => nxReadNumber(ctx, entry, 'el punto inicial')))
  })
  const limits = await readLimits(ctx, form)
  const armijo = search === 'armijo'
  // Fields are read only where the method uses them. Thus a wrong fixed step doesn't block Armijo,
  // and Newton, which looks for a stationary point, gets neither sense nor step nor momentum.
  const work =
    method === 'newton'
      ? newtonMethod(f, start, limits)
      : gradientDescent(f, start, {
          ...limits,
          sense,
          armijo,
          step: armijo
            ? undefined
            : await form.read('step', (text) => readPositive(ctx, text || EMPTY.step, 'el paso')),
          momentum: await form.read('momentum', async (text) => {
            const value = await nxReadNumber(ctx, text || EMPTY.momentum, 'el momento')
            // The value is the share of the former step that is carried on. At 1 it would never
            // fade, so 0.9 passes and 1 doesn't.
            if (value < 0 || value >= 1) throw new Error('El momento debe estar en [0, 1).')
            return value
          }),
        })
  const result = await runInSlices(work, signal)
  const { rows, kind } = result
  const last = rows.at(-1)!
  // The point is settled further only where it has been classified. Otherwise the last iterate is
  // shown as it is.
  const point = kind && kind !== 'inconclusive' ? settledPoint(f, last.x) : last.x
  // Compared with the kind found, but only for the gradient method: a maximum or a saddle reached
  // while minimizing gets a warning. Newton wasn't told a sense, so its result isn't judged by
  // one.
  const sought = sense === 'max' ? 'maximum' : 'minimum'
  return {
    verdict: [
      nxSummary(kind ? KINDS[kind] : 'Último punto', pointLines(names, point, f(...point)), [
        ['Iteraciones', last.k],
        ['‖∇f‖', nxFormatNumber(last.grad, 3)],
      ]),
      verdictBox(result),
      kind === 'inconclusive'
        ? nxBox('warn', INCONCLUSIVE)
        : kind &&
          method === 'gradient' &&
          kind !== sought &&
          nxBox(
            'warn',
            'El gradiente se anula, pero no es el óptimo buscado: prueba con otro punto inicial.',
          ),
    ],
    table: nxTable(
      ['k', ...names, 'f', '‖∇f‖', 'Paso'],
      rows.map(({ k, x, f, grad, step }) => [k, ...x, f, grad, step]),
    ),
    chart: pathChart(
      f,
      names,
      rows.map(({ x }) => x),
    ),
  }
}

const KINDS: Record<PointKind, string> = {
  minimum: 'Mínimo local',
  maximum: 'Máximo local',
  saddle: 'Punto de silla',
  inconclusive: 'Clasificación no concluyente',
}

const INCONCLUSIVE =
  'El gradiente es pequeño, pero la hessiana no confirma un óptimo: se anula, sigue cambiando o sitúa el punto estacionario más lejos. Prueba con una tolerancia menor.'

/**
 * Pairs names and coordinates by position, so both must come in the same order.
 */
const pointLines = (names: string[], x: number[], value: number) => [
  spaced(names.map((name, i) => `${name} = ${nxFormatNumber(x[i], 7)}`)),
  `f = ${nxFormatNumber(value)}`,
]

const verdictBox = ({ converged, reason }: { converged: boolean; reason: string }) =>
  converged ? nxBox('ok', `Convergió: ${reason}.`) : nxBox('warn', `No convergió. ${reason}`)

/** The variables of a function, in the order of their names. Beside x, y, z and t alone, e is the number. */
async function lettersOf({ engines, written }: NxContext, text: string): Promise<string[]> {
  const { readFormula } = await engines.get('numeric')
  // Reads the formula twice: first with no names of its own, then with the magnitudes found among
  // its letters.
  const [plain, whole] = [[], magnitudesAmong(text)].map((own) =>
    readFormula(text, own, { parameters: 'free', written }),
  )
  // A text that can't be read gets x as its variable, which leaves the error to the compilation
  // that follows.
  if (!whole?.ok) return ['x']
  // The plain reading wins when it has at least one parameter and they are all single letters from
  // t to z: x^2 + y^2 gives x and y. With any other name, or with none, the letters of the second
  // reading are taken.
  const isUsual = plain?.ok && plain.params.length && plain.params.every((name) => /^[t-z]$/.test(name))
  const letters = isUsual ? plain.params : [...whole.params, ...whole.uses].sort()
  return letters.map(withGreekSigns)
}

function readNames(text: string): string[] {
  const names = text.split(/[\s,;]+/).filter(Boolean)
  // A name starts with a letter and goes on with letters, digits or underscores. A repeated one is
  // caught at its second place: in "x, y, x" the last x has index 2 but is first found at 0.
  const bad = names.find((name, i) => !/^\p{L}[\p{L}\d_]*$/u.test(name) || names.indexOf(name) < i)
  if (bad) throw new Error(`«${bad}» está repetido o no sirve como nombre de una variable.`)
  if (!names.length || names.length > 4) throw new Error('Escribe de 1 a 4 variables.')
  return names
}

/**
 * Zero is refused as well, both as a step and as a tolerance.
 */
async function readPositive(ctx: NxContext, text: string, name: string) {
  const value = await nxReadNumber(ctx, text, name)
  if (value <= 0) throw new Error(`Escribe un número positivo para ${name}.`)
  return value
}

/**
 * Shared by both searches. An empty field takes its value from `EMPTY`, and the iterations must
 * lie between 1 and 10 000, which bounds the length of a run.
 */
const readLimits = async (ctx: NxContext, form: Form) => ({
  tol: await form.read('tol', (text) => readPositive(ctx, text || EMPTY.tol, 'la tolerancia')),
  maxIter: await form.read('maxIter', (text) =>
    nxReadInt(ctx, text || EMPTY.maxIter, 'El máximo de iteraciones', 1, 10_000),
  ),
})
