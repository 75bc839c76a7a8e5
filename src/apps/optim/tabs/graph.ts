/*
 * Draws the feasible region of a model in two variables with a level line that a slider moves, and
 * lists the vertices beside it. A run parses and solves the model, writes the answer and passes
 * the solution to showFigure, which keeps it in shown for later redraws. The slider works in
 * positions from 0 to 1000, and range, renewed with each solution, ties them to values of Z.
 * Dragging saves the position; moving to the optimum only redraws.
 */
import { runInSlices } from '../../../engines/slices.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { heading, textButton } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { type NxView, nxBox, nxCanvasPlot, nxSummary } from '../../../kit/frames/numeric/numeric-frame.ts'
import { tgFill } from '../../../kit/frames/tool-parts.ts'
import { finiteRange } from '../../../kit/plot/auto-fit-canvas.ts'
import { createSliderValue } from '../../../kit/slider-value.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type GraphicalResult, graphicalMethod } from '../linear/graphical.ts'
import { type LpModel, parseLpModel } from '../linear/model.ts'
import { formatLpValue } from '../linear/values.ts'
import type { OptimApi } from '../state.ts'
import { answering, caveats, cell, createAnswer, givenModel, row, STATUS_LABELS, table } from './parts.ts'
import { paintRegion, regionBox, regionLegend, vertexLetter } from './region.ts'

export function createGraphView({ state, persist }: OptimApi): NxView {
  const answer = createAnswer()
  const { el: canvas, plot } = nxCanvasPlot('Región factible y recta de nivel')
  const [caption, legend] = [h('p.note'), h('div')]
  const slider = h('input.tg-range', {
    type: 'range',
    min: 0,
    max: 1000,
    // With whole steps, a level that is written would be moved to one.
    step: 0.5,
    'aria-label': 'Z de la recta de nivel',
  })
  /** The lowest and the highest level that the slider reaches. */
  let range: [number, number] = [0, 1]
  // With a range from −5 to 25, position 500 is Z = 10.
  const levelAt = (position: number) => range[0] + ((range[1] - range[0]) * position) / 1000
  // The inverse of levelAt. It divides by the width of the range, which levelRange keeps above 0
  // by widening a range of a single value.
  const positionOf = (level: number) => ((level - range[0]) / (range[1] - range[0])) * 1000
  unsaid(slider)
  const value = createSliderValue(slider, {
    format: (position) => writeNumber(levelAt(position), 6).text,
    meant: positionOf,
  })
  const button = textButton('Llevar al óptimo', toOptimum)
  /** Kept only when somebody moves the line: what follows from the model is no step to take back. */
  let level = state.graph.level
  // The last model solved, or undefined while there is no figure to draw. The slider and the
  // button redraw from it without solving again.
  let shown: { model: LpModel; result: GraphicalResult } | undefined

  function draw() {
    value.put(level)
    value.show(level)
    if (!shown) return
    const { model, result } = shown
    const sum = model.vars.map((name, j) => `${model.c[j]}·${name}`).join(' + ')
    caption.textContent = `Recta de nivel: ${sum} = ${writeNumber(levelAt(level), 6).text}`
    plot.draw(paintRegion(model, result, levelAt(level)), { letters: [model.vars[0]!, model.vars[1]!] })
  }
  // The local level and the saved one change together here, before persist, so that what is stored
  // matches what is drawn.
  slider.addEventListener('input', () => {
    level = state.graph.level = slider.valueAsNumber
    persist()
    draw()
  })

  // Without an optimum the line stays at its present position and is just drawn again.
  function toOptimum() {
    if (shown?.result.optimum) level = positionOf(shown.result.optimum.z.toNumber())
    draw()
  }
  function showFigure(solved?: typeof shown) {
    shown = solved
    // On a phone, an empty plane would stand where it is said why it is empty.
    figure.hidden = !solved
    if (!solved) return
    // Must precede toOptimum, whose positionOf reads the range: with the previous model's range
    // the optimum would land at a wrong position.
    range = levelRange(solved.result)
    button.disabled = !solved.result.optimum
    tgFill(legend, regionLegend(solved.model))
    // The view is fitted before toOptimum draws, so the first picture of a new model already has
    // its own box.
    plot.resetUser()
    plot.fit(...regionBox(solved.result), 0.04)
    toOptimum()
  }
  const run = () =>
    answer.compute(
      async (signal) => {
        const model = parseLpModel(state.model.text)
        // With any other number of variables, && leaves result false and the graphical method is
        // not run. The next callback then writes the refusal and hides the figure.
        return {
          model,
          result: model.vars.length === 2 && (await runInSlices(graphicalMethod(model), signal)),
        }
      },
      ({ model, result }) => {
        const refusal = `El método gráfico necesita 2 variables; el modelo tiene ${model.vars.length}. Usa la pestaña Simplex.`
        tgFill(answer.el, result ? [...caveats(model), ...describe(model, result)] : nxBox('warn', refusal))
        showFigure(result ? { model, result } : undefined)
      },
      showFigure,
    )

  const figure = h(
    '.op-out.op-region',
    {},
    canvas,
    h('.op-level', {}, slider, value.el, button),
    caption,
    legend,
  )
  const el = h('.op-columns', {}, figure, givenModel(state), answer.el)
  const menu = () => [{ label: 'Llevar la recta al óptimo', run: toOptimum }]
  const view = answering(el, answer, run)
  /** Enter in the level's field moves the line, and asks for nothing else. */
  function handleKey(key: KeyEvent) {
    if (key.action !== 'enter' || document.activeElement !== value.el) return view.handleKey(key)
    value.el.blur()
    return true
  }
  // The spread comes first so that this handleKey replaces the one from answering, to which it
  // passes on the other keys.
  return { ...view, menu, handleKey }
}

/**
 * The levels that the slider covers: 0 and the z of the vertices and the optimum, with a quarter
 * of the width added at each end. Values from 0 to 20 give −5 to 25. If they are all 0, the range
 * becomes −1 to 1 and then −1.5 to 1.5. The optimum is added separately because a region without
 * vertices can still have one.
 */
function levelRange({ vertices, optimum }: GraphicalResult): [number, number] {
  const values = [...vertices, ...(optimum ? [optimum] : [])].map(({ z }) => z.toNumber())
  let [lo, hi] = finiteRange([0, ...values])
  if (lo === hi) [lo, hi] = [lo - 1, hi + 1]
  return [lo - (hi - lo) / 4, hi + (hi - lo) / 4]
}

/**
 * Turns the solution into a summary, a remark and a table of vertices. Coordinates are written as
 * fractions, since formatLpValue gets no display here.
 */
function describe({ vars, objName, c }: LpModel, { status, message, optimum, vertices }: GraphicalResult) {
  const names = `(${vars.join(', ')})`
  const point = (...values: Parameters<typeof formatLpValue>[0][]) =>
    `(${values.map((value) => formatLpValue(value)).join(', ')})`
  const optimal = vertices.filter((vertex) => vertex.optimal).length
  // A zero objective is tested first: it makes every vertex optimal, and a region with two of them
  // would pass for a segment. Otherwise two optimal vertices bound an optimal side, and fewer mean
  // that the side runs on without end. Without an optimum the kind goes unused and the remark is
  // the solver's message.
  const [kind, remark] = !optimum?.multiple
    ? ['único', message]
    : MULTIPLE[c.every((value) => value.isZero()) ? 'region' : optimal === 2 ? 'segment' : 'endless']
  // vertexLetter names a vertex by its place in the list, so this order decides which letter each
  // row carries.
  const rows = vertices.map(({ x, y, z, on, optimal }, at) =>
    row(
      vertexLetter(at),
      [cell(point(x, y)), cell(formatLpValue(z)), cell(on.join(' ∩ '))],
      optimal && 'is-hl',
    ),
  )
  return [
    nxSummary(
      `Estado: ${STATUS_LABELS[status]}`,
      optimum ? [`${objName}* = ${formatLpValue(optimum.z)} en ${names} = ${point(...optimum.x)}`] : [],
      optimum && [
        ['Vértices', vertices.length],
        ['Óptimo', kind],
      ],
    ),
    nxBox(optimum && !optimum.multiple ? 'ok' : 'warn', remark),
    ...(rows.length
      ? [
          heading('Vértices de la región factible'),
          table(['', names, objName, 'Restricciones activas'], rows),
        ]
      : [nxBox('help', status === 'infeasible' ? NO_VERTICES.empty : NO_VERTICES.endless)]),
    status === 'unbounded' &&
      nxBox(
        'help',
        'La región es no acotada en la dirección en que mejora Z: la recta de nivel puede desplazarse sin salir nunca de la región.',
      ),
  ]
}

/**
 * as const keeps each entry a pair of kind and remark, which describe takes apart by position.
 */
const MULTIPLE = {
  segment: [
    'múltiple (segmento)',
    'Óptimos múltiples: la recta de nivel coincide con un lado de la región; todo el segmento entre los vértices marcados es óptimo.',
  ],
  endless: [
    'múltiple',
    'Óptimos múltiples: la recta de nivel coincide con un lado no acotado de la región; todo ese lado es óptimo.',
  ],
  region: ['múltiple', 'Óptimos múltiples: el objetivo es constante, y toda la región factible es óptima.'],
} as const

/**
 * Used only when the list of vertices is empty, which happens both for an empty region and for one
 * such as a half-plane or a strip, so the status has to tell them apart.
 */
const NO_VERTICES = {
  empty: 'La región factible es vacía: no hay vértices.',
  endless: 'La región factible contiene rectas enteras: no tiene vértices.',
}
