/*
 * Turns a circuit layout into an SVG whose parts can be picked, and keeps its currents, diodes and
 * readings moving. A layout calls the methods of `sheet`, which sort what they draw into layers
 * and note the flows, diodes and probes that change later. The layers are then joined into one
 * frame, and `update` touches just the noted elements at each moment. Values and labels are read
 * while building, so a changed value needs a new drawing; the switch for the currents is read at
 * each update.
 */
import { formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import {
  activeInputs,
  OpAmpConfigTable,
  PARAMS,
  type ParamKey,
} from '../../../../domain/physics/op-amp/configurations.ts'
import { SATURATED, SLEWING } from '../../../../domain/physics/op-amp/runs.ts'
import { svgElement as s } from '../../../../shell/ui/dom.ts'
import type { Point } from '../../kit/painters/lines.ts'
import { setText } from '../../kit/readouts.ts'
import {
  applySvgSubscripts,
  drawCurrentWire,
  drawDiode,
  drawGround,
  drawOpAmpSymbol,
  drawProbe,
  drawSignalSource,
  drawTerminal,
} from '../../kit/schematic/active-parts.ts'
import {
  circuitFrame,
  drawCapacitor,
  drawJunction,
  drawResistor,
  drawWire,
  svgText,
} from '../../kit/schematic/symbols.ts'
import { channelsOf, colorOf } from './channels.ts'
import { LAYOUTS, type Sheet } from './layouts.ts'
import { choiceOf, inputUnit, readParam, type Settings } from './settings.ts'

/** One moment of the running circuit. */
export interface SchematicFrame {
  /** Each part's current, as a share of the largest; NaN hides it. */
  shareOf(part: string): number
  /** Since the frame before. */
  seconds: number
  /**
   * Compared with SLEWING and SATURATED; the drawing starts with 0.
   */
  lim: number
  /** By channel; a probe without one is hidden. */
  readings: Record<string, string>
}

/** Draws the chosen circuit, also when its values cannot be read. `onPick` gets a part's key, or an input's number. */
export function buildOpAmpSchematic(settings: Settings, onPick: (picked: ParamKey | number) => void) {
  const choice = choiceOf(settings)
  const [texts, channels, inputs] = [settings.datos[choice.id]!, channelsOf(choice), activeInputs(choice)]
  const isFullWave = choice.id === 'rectificador' && choice.other
  // Layers, painted in this order with the currents between parts and `above`. A layout can
  // therefore call the sheet in any order and its dots still cover the wires.
  const [below, parts, above]: [SVGElement[], SVGElement[], SVGElement[]] = [[], [], []]
  const flows: [part: string, wire: ReturnType<typeof drawCurrentWire>][] = []
  const diodes: [part: string, el: SVGElement][] = []
  const probes: [channel: string, probe: ReturnType<typeof drawProbe>][] = []

  // Wraps a symbol as a button for mouse and keyboard. The circle around the middle widens the
  // target to 60 across, as a thin symbol is hard to hit.
  function pickable(el: SVGElement, [x, y]: Point, picked: ParamKey | number, name: string) {
    const onkeydown = (event: Event) => {
      if (!['Enter', ' '].includes((event as KeyboardEvent).key)) return
      // Keeps the space bar from scrolling the page, and the key from reaching handlers further
      // out.
      event.preventDefault()
      event.stopPropagation()
      onPick(picked)
    }
    const attributes = {
      class: 'oa-pieza',
      role: 'button',
      tabindex: 0,
      'aria-label': `${name}: tócalo para cambiar su valor`,
    }
    parts.push(
      s(
        'g',
        { ...attributes, onclick: () => onPick(picked), onkeydown },
        s('circle', { cx: x, cy: y, r: 30 }),
        el,
      ),
    )
  }

  /** A value as it is shown; a text that cannot be used is shown as a question, in the colour of errors. */
  function labelOf(param: ParamKey, unit: string, share = 1): { value: string; color?: string } {
    try {
      const value = readParam(settings, param) * share
      return { value: Number.isFinite(value) ? formatEngineering(value, unit) : '∞' }
    } catch {
      return { value: `¿${texts.p[param]!.slice(0, 10)}?`, color: 'var(--bad)' }
    }
  }

  function part(key: string, from: Point, to: Point, isBelow: boolean) {
    const middle: Point = [(from[0] + to[0]) / 2, (from[1] + to[1]) / 2]
    // Right to left, the sides of a part are swapped, so the sign flips to keep the label where
    // the mark asks: "_" gives 1 going right and −1 going left.
    const side = (isBelow ? 1 : -1) * (to[0] < from[0] ? -1 : 1)
    if (key.startsWith('D')) {
      const name = key.replace('1', '₁').replace('2', '₂')
      // A diode shows no value as long as its texts can be read. The first of `Is` and `T` that
      // cannot be is shown beside the name, and picking the diode then opens that one instead of
      // `Is`.
      const faulty = (['Is', 'T'] as const).find((param) => param in texts.p && labelOf(param, '').color)
      const { value = '', color } = faulty ? labelOf(faulty, '') : {}
      diodes.push([key, drawDiode(...from, ...to, { name: `${name} ${value}`.trim(), side, color })])
      return pickable(diodes.at(-1)![1], middle, faulty ?? 'Is', `Diodo ${name}`)
    }
    // Several resistors can share one value. In the full-wave rectifier all but Rf edit `R1`;
    // elsewhere a final a or b is dropped, so `R3b` edits `R3`. R4 shows half: with R at 10 kΩ it
    // reads 5 kΩ.
    const param = (isFullWave && key !== 'Rf' ? 'R1' : key.replace(/[ab]$/, '')) as ParamKey
    const isHalf = isFullWave && key === 'R4'
    const role = key === 'RL' && choice.other ? ' (carga)' : ''
    const name = isFullWave && key !== 'Rf' ? (isHalf ? 'R/2' : 'R') : PARAMS[param][0] + role
    const label = labelOf(param, key === 'C' ? 'F' : 'Ω', isHalf ? 0.5 : 1)
    pickable(
      (key === 'C' ? drawCapacitor : drawResistor)(...from, ...to, { name, side, ...label }),
      middle,
      param,
      name,
    )
  }

  const sheet: Sheet = {
    wire: (path) => below.push(drawWire(`M${path}`)),
    branch(key, path) {
      const points = pointsOf(path)
      const at = path.split(' ').findIndex((point) => /^[~_]/.test(point))
      // Leaves a gap for the part, between the marked point and the one before. In "220,100 220,56
      // ~390,56 390,150" the mark is at 2: a wire joins the first two points, the part fills
      // 220,56 to 390,56 and a wire goes on from there. A run of one point needs no wire.
      const runs = at < 0 ? [points] : [points.slice(0, at), points.slice(at)]
      below.push(...runs.filter(({ length }) => length > 1).map((run) => drawWire(`M${run.join('L')}`)))
      // The current follows the whole path, through the part as well, even when no part is marked.
      flows.push([key, drawCurrentWire(points)])
      if (at > 0) part(key, points[at - 1]!, points[at]!, path.includes('_'))
    },
    junctions: (points) => above.push(...pointsOf(points).map(([x, y]) => drawJunction(x, y))),
    ground: (point) => below.push(drawGround(...pointOf(point))),
    source(input, point) {
      const [x, y] = pointOf(point)
      if (input === 'Vref') {
        const { value, color } = labelOf(input, 'V')
        const symbol = drawSignalSource(x, y, 'continua', 'V_ref', color ?? 'var(--muted)')
        symbol.append(svgText(x, y + 46, value, { size: 12, weight: 500, color }))
        return pickable(symbol, [x, y], input, 'Tensión de referencia')
      }
      const name = inputs[input]!
      // A current input has its own symbol; a voltage input shows the shape of its signal. The
      // colour is that of the channel at the same index, so the inputs have to come first among
      // the channels.
      const glyph = inputUnit(name) === 'A' ? 'current' : texts.e[name]!.forma
      pickable(
        drawSignalSource(x, y, glyph, `${name[0]}_${name[1]}`, colorOf(channels[input]!)),
        [x, y],
        input,
        `Entrada ${name}`,
      )
      sheet.probe(`u${input}`, `${x + 22},${y}`, '-26,-42')
    },
    opAmp: (point, options) => parts.push(drawOpAmpSymbol(...pointOf(point), options)),
    probe(key, point, offset = '0,-32') {
      // A layout may name just those channels that `channelsOf` gives for this choice and variant.
      const channel = channels.find((one) => one.key === key)!
      probes.push([key, drawProbe(pointOf(point), pointOf(offset), `CH${channel.n}`, colorOf(channel))])
    },
    terminal(point, label = '') {
      const [x, y] = pointOf(point)
      above.push(drawTerminal(x, y), svgText(x - 10, y, label, { anchor: 'end', color: 'var(--muted)' }))
    },
  }
  // Fills the layers and lists above as it runs, so it has to come before the frame is put
  // together.
  const [width, bottom, top = 0] = LAYOUTS[choice.id](sheet, choice.other)
  const el = circuitFrame(
    width,
    bottom - top,
    `Esquema: ${OpAmpConfigTable[choice.id].name}`,
    below,
    parts,
    flows.map(([, { g }]) => g),
    above,
    probes.map(([, { g }]) => g),
  )
  // The height is bottom minus top, so the view has to start at top: −20 and 235 show 255 units
  // from −20 down.
  el.viewBox.baseVal.y = top
  // Its labels could not be read any smaller: on a phone the widest circuit scrolls sideways.
  if (width > 600) el.style.minInlineSize = `${0.62 * width}px`
  // The drawing contains buttons, which assistive technology would not offer inside a plain image.
  el.role = 'group'
  applySvgSubscripts(el)

  function update({ shareOf, seconds, lim, readings }: SchematicFrame) {
    // NaN hides the currents while the setting is off. The diodes below still follow the real
    // share.
    for (const [key, { flow }] of flows) flow(settings.corrientes ? shareOf(key) : Number.NaN, seconds)
    // Lights up above a thousandth of the largest current in the direction of the path, so leakage
    // and reverse current leave it dark. NaN does too.
    for (const [key, diode] of diodes) diode.classList.toggle('is-on', shareOf(key) > 0.001)
    el.classList.toggle('is-slew', lim === SLEWING)
    el.classList.toggle('is-sat', lim === SATURATED)
    for (const [key, { g, reading }] of probes) {
      g.style.display = key in readings ? '' : 'none'
      setText(reading, readings[key] ?? '')
    }
  }
  // Hides the currents and empties the probes until the first real frame arrives.
  update({ shareOf: () => Number.NaN, seconds: 0, lim: 0, readings: {} })
  return { el, update }
}

/**
 * Drops the mark, so "~220,50" becomes 220 and 50. The cast checks nothing: a malformed point
 * would end up as NaN in the drawing.
 */
const pointOf = (text: string) => text.replace(/^[~_]/, '').split(',').map(Number) as unknown as Point
const pointsOf = (path: string) => path.split(' ').map(pointOf)
