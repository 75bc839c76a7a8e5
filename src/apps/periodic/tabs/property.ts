/*
 * Plots a property against the atomic number, up to a chosen Z and for one group or all, with
 * tiles for the extremes and the trend. TrendOf reads the fields and throws when the group is out
 * of range or no element has a value. Compute takes its result, fits the axes, and gets the tiles
 * from tilesOf and a painter from painterOf. The selects and number fields go through refit, which
 * resets the plot before computing.
 */
import { ELEMENTS, type ElementRecord, NOBLE_GASES } from '../../../domain/chemistry/elements/elements.ts'
import {
  extremes,
  type PropertyKey,
  propertyByKey,
  withUnit,
} from '../../../domain/chemistry/elements/properties.ts'
import { formatSignificant } from '../../../domain/chemistry/numbers.ts'
import { readNumeral } from '../../../engines/typed/numerals.ts'
import { formAndFigure } from '../../../kit/frames/answer.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { tgCheckbox, tgNote } from '../../../kit/frames/tool-parts.ts'
import { cycleSelect } from '../../../kit/keys.ts'
import { createAutoFitPlotCanvas, drawPoints, drawPolyline } from '../../../kit/plot/auto-fit-canvas.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { drawGuide } from '../../../kit/plot/painters/notes.ts'
import type { PlotPainter } from '../../../kit/plot/plot-canvas.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  bindControls,
  choicesEntry,
  controlBar,
  PROPERTY_OPTIONS,
  periodicField,
  scrollByKey,
  setControl,
  verticalStep,
  walkSideways,
} from '../controls.ts'
import type { PeriodicTab, PeriodicTabContext } from '../frame.ts'
import { resultTiles, showResult, type Tile } from '../results.ts'
import type { PeriodicState } from '../state.ts'

/** A property against the atomic number. */
export function createPropertyTab({ state: { propiedades: view } }: PeriodicTabContext): PeriodicTab {
  const { select, number } = bindControls(view, refit)
  const property = unsaid(select('prop', 'Propiedad', PROPERTY_OPTIONS))
  const upTo = number('hasta', 'Hasta Z', '86')
  const group = number('grupo', 'Solo el grupo', 'todos')
  // Joining the points changes neither the data nor the range, so this calls compute and skips the
  // reset that refit makes.
  const joined = tgCheckbox('unir los puntos', view.unir, (ticked) => {
    view.unir = ticked
    compute()
  })
  const checkbox = joined.control!
  const canvas = h('canvas', { role: 'img', 'aria-label': 'Gráfica de la propiedad frente a Z' })
  const plot = createAutoFitPlotCanvas(canvas, { letters: ['Z', ''] })
  const output = h('.tg-out')

  function compute() {
    // If trendOf throws, this empty painter is the one drawn, so the curve of an earlier choice
    // does not stay beside an error.
    let painter: PlotPainter = () => {}
    showResult(output, () => {
      const trend = trendOf(view)
      const [low, high] = [trend.least[view.prop]!, trend.greatest[view.prop]!]
      // The margin is 12 % of the span: values from 1 to 4 give 0.36 and an axis from 0.64 to
      // 4.72. When the values are all equal it is 12 % of their size, and 1 if they are zero, so
      // the axis keeps some height.
      const pad = 0.12 * (high - low || Math.abs(high)) || 1
      plot.fit(0, trend.lastZ + 3, low - pad, high + 2 * pad, 0.04)
      painter = painterOf(trend, view.unir)
      // False when the limit in use is not the number typed: 200 counts as 118, 54.6 as 55 and
      // unreadable text as 86. The note then tells the reader which value was taken.
      const isTaken = !view.hasta.trim() || readNumeral(view.hasta) === trend.lastZ
      return [
        resultTiles(tilesOf(trend)),
        !isTaken && tgNote(`«Hasta Z» va del 2 al 118: cuenta como ${trend.lastZ}.`),
        tgNote(propertyByKey(view.prop)!.desc),
      ]
    })
    plot.resize()
    plot.draw(painter)
  }

  function refit() {
    plot.resetUser()
    compute()
  }

  return {
    el: formAndFigure({
      form: controlBar(
        periodicField('propiedad', property, 'wide'),
        periodicField('hasta Z', upTo, 'short'),
        periodicField('grupo', group, 'short'),
        joined,
      ),
      figure: h('figure.plot', {}, canvas),
      details: output,
    }),
    onShow: compute,
    refreshColors: plot.refreshColors,
    // Built on request, so the label for joining the points matches the present state of the
    // checkbox.
    entries: () => [
      choicesEntry('Propiedad', property),
      { label: view.unir ? 'No unir los puntos' : 'Unir los puntos', run: () => checkbox.click() },
      { label: 'Reencuadrar la gráfica', run: refit },
      { label: 'Todos los grupos', run: () => setControl(group, '') },
    ],
    mainField: () => group,
    onKey(key, pane) {
      // Keys that are not vertical walk between the controls. Vertical ones scroll the pane from
      // an input and otherwise change the property.
      const active = document.activeElement
      if (key.action === 'enter' && active === checkbox) checkbox.click()
      else if (key.action === 'enter') {
        refit()
        canvas.scrollIntoView({ block: 'nearest' })
      } else if (!verticalStep(key)) return walkSideways([property, upTo, group, checkbox], key)
      else if (active instanceof HTMLInputElement) scrollByKey(pane, key)
      else cycleSelect(property, verticalStep(key))
      return true
    },
  }
}

interface Trend {
  key: PropertyKey
  lastZ: number
  group: number | null
  /** How many elements were asked for, with a value or without. */
  asked: number
  /**
   * Those with a value, in order of Z and never empty. Least and greatest come from this list.
   */
  shown: ElementRecord[]
  least: ElementRecord
  greatest: ElementRecord
}

function trendOf({ prop: key, hasta, grupo }: PeriodicState['propiedades']): Trend {
  const lastZ = Math.min(118, Math.max(2, Math.round(readNumeral(hasta) ?? 86)))
  const typed = readNumeral(grupo)
  const group = typed === null ? null : Math.round(typed)
  // Zero has to be refused here, because the filter below treats a falsy group as all groups.
  if (group !== null && (group < 1 || group > 18)) {
    throw new Error('El grupo va del 1 al 18 (o déjalo en blanco para ver todos).')
  }
  // Slicing by lastZ relies on ELEMENTS being in order of atomic number from 1, with no gaps. Up
  // to 86, group 1 gives six elements, hydrogen to caesium.
  const asked = ELEMENTS.slice(0, lastZ).filter((element) => !group || element.grupo === group)
  const shown = asked.filter((element) => element[key] !== null)
  if (!shown.length) {
    throw new Error(
      `No hay ningún elemento con «${propertyByKey(key)!.rot}» en ese recorte. De los transactínidos apenas hay medidas: prueba con «hasta Z» = 86.`,
    )
  }
  return { key, lastZ, group, asked: asked.length, shown, ...extremes(shown, key) }
}

/**
 * The trend tile needs a group and at least two values, as one point has no direction.
 */
function tilesOf({ key, group, asked, shown, least, greatest }: Trend): (Tile | false)[] {
  const property = propertyByKey(key)!
  const named = (element: ElementRecord) =>
    `${element.simbolo} = ${withUnit(formatSignificant(element[key]), property)}`
  return [
    ['propiedad', property.rot],
    ['elementos con dato', `${shown.length} de ${asked}`],
    ['máximo', named(greatest), 'ok'],
    ['mínimo', named(least)],
    group !== null && shown.length > 1 && [`bajando por el grupo ${group}`, changeAlong(shown, key)],
  ]
}

/** What is true of every step. Hydrogen, which is no alkali metal, may differ from the others of its group. */
function changeAlong(elements: ElementRecord[], key: PropertyKey): string {
  // Differences between neighbours: the slice starts one later, so elements[at] is the one before.
  // Values 2, 5, 4 give 3 and -1, which is «sube y baja». Equal neighbours count as neither a rise
  // nor a fall.
  const steps = elements.slice(1).map((element, at) => element[key]! - elements[at]![key]!)
  const [rises, falls] = [steps.some((step) => step > 0), steps.some((step) => step < 0)]
  if (!rises || !falls) return rises ? 'aumenta' : falls ? 'disminuye' : 'no cambia'
  // A mixed trend that starts at hydrogen is tried again without it: 5, 1, 2, 3 becomes «aumenta
  // desde el litio». The second call no longer starts at Z = 1, so it goes no deeper.
  const others = elements[0]!.z === 1 ? changeAlong(elements.slice(1), key) : 'sube y baja'
  return others === 'sube y baja' ? others : `${others} desde el litio`
}

function painterOf({ key, lastZ, group, shown, least, greatest }: Trend, isJoined: boolean): PlotPainter {
  const [xs, ys] = [shown.map(({ z }) => z), shown.map((element) => element[key]!)]
  // Period limits make sense along the whole table, not within one group. A noble gas at the very
  // end is left out, since no later period follows it: up to 86 the last line stands after 54.
  const periodEnds = group ? [] : NOBLE_GASES.filter((z) => z < lastZ)
  return (ctx, vp, colors) => {
    for (const [at, z] of periodEnds.entries()) {
      drawGuide(ctx, vp, { x: z + 0.5 }, colors.muted, [5, 4])
      // The full word is written if the period is over 60 pixels wide at text scale 1. The second
      // period spans 10 - 2 = 8, so it needs more than 7.5 pixels per unit of Z. The index starts
      // at 0 with the line after helium, hence at + 2.
      const fits = (NOBLE_GASES[at + 1]! - z) * vp.sx > 60 * colors.textScale
      writeLabel(ctx, {
        text: fits ? `periodo ${at + 2}` : `${at + 2}`,
        at: [vp.toScreenX(z + 0.5), 9],
        side: [1, 0],
        gap: 3,
        reach: 0,
        size: 10,
        color: colors.muted,
      })
    }
    // The line goes first and the extremes last, so the larger coloured points lie on top.
    // Elements without a value are absent from the arrays, and the line runs straight across the
    // gap.
    if (isJoined) drawPolyline(ctx, vp, xs, ys, colors.series[0]!, 1.8)
    drawPoints(ctx, vp, xs, ys, colors.series[0]!, 3.4)
    for (const [element, name, colour] of [
      [greatest, 'máximo', colors.bad],
      [least, 'mínimo', colors.good],
    ] as const) {
      drawPoints(ctx, vp, [element.z], [element[key]!], colour, 6)
      writeLabel(ctx, {
        text: `${element.simbolo} (${name})`,
        at: [vp.toScreenX(element.z), vp.toScreenY(element[key]!)],
        gap: 9,
        size: 11,
        color: colour,
      })
    }
  }
}
