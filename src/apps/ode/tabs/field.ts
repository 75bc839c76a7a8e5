/*
 * Builds the slope-field tab for y′ = f(x, y). Typed text goes through compile, which reads the
 * formula and the isocline slopes, keeps them in `compiled`, and has redraw make a figure of them
 * for the plane. The answer adds a phase line when the formula does not use x. Controls, examples
 * and the sketching plane share one `state` section, so changes to seeds and ticks need only a
 * redraw, while new text has to be compiled.
 */
import { listItems } from '../../../engines/text/items.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import { heading } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { formAndFigure, type TgTab, tgButton, tgNote, tgRow } from '../../../kit/frames/tool-frame.ts'
import { writtenMath } from '../../../kit/frames/written-math.ts'
import { choicesMenu } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { contoursOf } from '../analysis/levels.ts'
import { type PlaneFunction, widenBox } from '../analysis/tracers.ts'
import { controlsFor, examplesSelect, focusMenu, pointField } from '../parts/controls.ts'
import { colorOf, drawDirections, drawRing, type Figure, solutionThrough } from '../parts/figure.ts'
import { answerBelow, createOutput, odeFormat } from '../parts/output.ts'
import { createOdePlane } from '../parts/plane.ts'
import { readerOf } from '../parts/reading.ts'
import { firstSeeds, type OdeApi, type OdeState, odeSchema } from '../state.ts'
import { phaseLine } from './phase-line.ts'

/**
 * Pairs of label and formula. compile also passes these formulas to readTogether as given texts,
 * so an edit here touches more than the menu.
 */
const FIELD_EXAMPLES = [
  ['Lineal: x − y', 'x - y'],
  ['Logística', 'y(1 - y/3)'],
  ['Enfriamiento de Newton', '-(y - 2)/2'],
  ['Circunferencias', '-x/y'],
  ['Riccati', 'y^2 - x'],
  ['Equilibrios semiestables', '1 - sin(y)'],
] as const

export function createFieldTab(api: OdeApi): TgTab {
  const state = api.state.field
  const controls = controlsFor(state, api.persist)
  const plane = createOdePlane('Campo de pendientes', {
    sketch: { section: state, persist: api.persist, onSeeds: redraw },
  })
  const output = createOutput(controls, [plane])
  const slope = unsaid(controls.text('y′ = f(x, y) =', 'f', { onChange: compile }))
  const isoclines = unsaid(
    controls.text('Isoclinas: pendientes c', 'iso', {
      size: 'half',
      placeholder: ISOCLINES,
      onChange: compile,
    }),
  )
  // Emptying `iso` brings back the slopes −1, 0, 1, and the seeds are replaced as well, so curves
  // from the previous equation do not carry over. compile comes after the load because it reads
  // `state`.
  const examples = choicesMenu('Ejemplos (Pendientes)', FIELD_EXAMPLES, (f) => {
    controls.load({ f, iso: '', seeds: firstSeeds() })
    compile()
  })
  // Null until the current text has been read without a refusal. redraw does nothing in that time,
  // so a new seed or tick cannot bring back the figure of an earlier formula.
  let compiled: { f: PlaneFunction; slopes: number[] } | null = null
  // A slope of NaN everywhere gives the plane its bounds and axes before any formula has been
  // read.
  plane.show(fieldFigure(state, () => Number.NaN, []))

  function compile() {
    compiled = null
    const given = [odeSchema.defaults().field, ...FIELD_EXAMPLES.map(([, f]) => ({ f }))]
    // Both texts are taken as written by one hand: a decimal comma in one field helps to settle
    // how a point in the other is read. `iso` is split into items, since its commas may part
    // values.
    const { written, notes } = readTogether({ f: state.f, iso: state.iso }, given, { iso: listItems })
    const read = readerOf(state, written)
    output.run(
      () => {
        // Slopes are read and counted before the formula, so with both fields wrong it is the
        // isoclines that are refused. Twenty slopes pass, twenty-one do not.
        const slopes = read.numbers('iso', 'pendiente', ISOCLINES)
        if (slopes.length > MOST_ISOCLINES)
          read.refuse('iso', `Caben ${MOST_ISOCLINES} isoclinas como mucho.`)
        return { formula: read.slope('f', ['x', 'y'], ['x', 'y']), slopes }
      },
      ({ formula: { fn: f, uses }, slopes }) => {
        // Set only once both fields have been read, and before redraw, which depends on it.
        compiled = { f, slopes }
        redraw()
        // Without x in the formula the slope is the same at every x, so f(0, y) describes the
        // whole plane. y(1 - y/3) gets a phase line, x - y does not.
        return [
          notes.map(tgNote),
          !uses.includes('x') && [
            heading('EDO autónoma: línea de fase'),
            ...phaseLine((y) => f(0, y)).map((line) => h('p', {}, writtenMath(line))),
            tgNote(
              'Las soluciones constantes y = y* (f(y*) = 0) separan regiones donde y crece (f > 0) o decrece (f < 0). Si f′(y*) < 0 el equilibrio atrae; si f′(y*) > 0 repele.',
            ),
          ],
        ]
      },
    )
  }

  // Makes a new figure because fieldFigure works out the isoclines and the legend when it is
  // called, from `showIso` and the seeds. The ticks for the field and its arrows are read while
  // painting, so plane.redraw is enough for those.
  function redraw() {
    if (compiled) plane.update(fieldFigure(state, compiled.f, compiled.slopes))
  }

  return {
    ...output.lifecycle(compile),
    answer: plane.drawing,
    el: formAndFigure({
      form: [tgRow(slope, examplesSelect(examples))],
      answer: output.answer,
      figure: plane.el,
      details: [
        tgRow(
          isoclines,
          pointField((point) => plane.setSeeds([...state.seeds, point])),
        ),
        tgRow(
          controls.check('Isoclinas', 'showIso', redraw),
          controls.check('Campo', 'showField', plane.redraw),
          controls.check('Flechas', 'arrows', plane.redraw),
        ),
        tgRow(
          tgButton('Borrar curvas', () => plane.setSeeds([])),
          tgButton('Deshacer', () => plane.setSeeds(state.seeds.slice(0, -1))),
        ),
        tgNote(
          'Toca el plano para trazar la solución que pasa por ese punto. Las isoclinas son las curvas donde todas las pendientes valen c; cruzan las soluciones siempre con esa inclinación.',
        ),
        answerBelow(output.details, { 'y′': () => state.f }),
      ],
    }),
    menu: () => [examples, ...focusMenu(() => slope, plane)],
  }
}

const MOST_ISOCLINES = 20

/** Where nobody writes others. */
const ISOCLINES = '-1, 0, 1'

/**
 * The isoclines and the legend are fixed at the call, whereas the callbacks read the seeds and the
 * other ticks from `state` each time they run.
 */
function fieldFigure(state: OdeState['field'], f: PlaneFunction, slopes: number[]): Figure {
  // Ink 1 belongs to the solutions, so isoclines count from 2: slopes −1, 0, 1 get inks 2, 3 and
  // 4.
  const isoclines = (state.showIso ? slopes : []).map((m, k) => ({
    m,
    ink: k + 2,
    label: `m = ${odeFormat(m, 3)}`,
  }))
  return {
    bounds: [-5, 5, -4, 4],
    legend: [
      ...isoclines.map(({ ink, label }) => [ink, `isoclina ${label}`] as const),
      ...(state.seeds.length ? [[1, 'Soluciones trazadas (RK4)'] as const] : []),
    ],
    under(ctx, vp, colors) {
      if (!state.showField) return
      // A slope is the rise for one unit of x, hence the direction [1, f(x, y)]. At (1, 3) the
      // formula x - y gives [1, −2].
      drawDirections(ctx, vp, colorOf(colors, 'muted', 0.6), (x, y) => [1, f(x, y)], state.arrows ? 1 : 0)
    },
    *curves(window) {
      // The contour finder is prepared once for f and then asked for each slope. Its box is wider
      // than the window, so the lines run on past the edges; with no isoclines that work is
      // skipped.
      if (isoclines.length) {
        const contour = contoursOf(f, widenBox(window, 0.2))
        for (const { m, ink, label } of isoclines)
          yield { lines: contour(m), ink, label, alpha: 0.9, width: 1.6, dash: [6, 4] }
      }
      for (const seed of state.seeds) yield { lines: solutionThrough(f, seed, window), ink: 1, width: 2.2 }
    },
    over(ctx, vp, colors) {
      for (const seed of state.seeds) drawRing(ctx, vp, seed, colors.bg, 4.5, colorOf(colors, 1))
    },
  }
}
