/*
 * Paints one frame of the gas experiment: cylinder, piston, molecules, heat source, manometer and
 * thermometer. What moves comes from `run`, while `process` gives the law, the starting state, the
 * ranges and the units. `drawGasScene` works out the bore in pixels and hands it to the other
 * painters, so that the parts line up. Later shapes cover earlier ones, so the order of the calls
 * matters. A drag on the piston goes out through `push`, and nothing is kept here between frames.
 */
import { MOLECULE_RADIUS, setsVolume } from '../../../../domain/physics/heat/ideal-gas.ts'
import { ABSOLUTE_ZERO } from '../../../../domain/physics/heat/temperature.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { mixColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { formatCommaTick, niceStep } from '../../../../kit/plot/ticks.ts'
import { formatMeasure } from '../../kit/format.ts'
import { drawFloor, drawGauge, drawMetal, drawSceneTitle } from '../../kit/stage/apparatus.ts'
import { drawGlassWalls } from '../../kit/stage/liquids.ts'
import { type Pen, polyline, sample, squareLine, white } from '../../kit/stage/pen.ts'
import type { Hand } from '../../kit/stage/stage.ts'
import type { Process } from './process.ts'
import { CYLINDER_HEIGHT, FLASH_SECONDS, type Run } from './run.ts'
import { LAWS } from './settings.ts'

/** The inside of the cylinder, in pixels. */
type Bore = Record<'x' | 'left' | 'right' | 'width' | 'top' | 'bottom', number>

const STATES = { 1: '₁', 2: '₂' }

/** From blue at 100 K to red at 700 K. */
export const gasTemperatureColor = (T: number, alpha = 1) =>
  mixColors('#2f8fe8', '#f0502a', clamp((T - 100) / 600, 0, 1), alpha)

/** The cylinder with what each law needs around it. `push` is told the volume that the piston is dragged to. */
export function drawGasScene(
  pen: Pen,
  hand: Hand,
  process: Process,
  run: Run,
  push: (V: number) => void,
): void {
  const { law, s1, units, seen } = process
  const { shown } = run
  const { colors } = pen
  // The cylinder's height is counted in widths. Where the canvas height is the limit, the bore is
  // H − 156 pixels high and ends at H − 68, so its top lies at y = 88; a narrow canvas makes it
  // smaller.
  const width = Math.min((pen.H - 156) / CYLINDER_HEIGHT, 0.3 * pen.W)
  const [x, bottom, height] = [0.44 * pen.W, pen.H - 68, CYLINDER_HEIGHT * width]
  const bore = { x, width, left: x - width / 2, right: x + width / 2, top: bottom - height, bottom }
  // Canvas y grows downwards, so a fuller cylinder has a smaller y; a fill of 1 puts the piston at
  // `bore.top`.
  const piston = bottom - run.fill() * height
  // The change of temperature relative to the start, full at 40 %: from 300 K to 360 K gives 2.5 ·
  // 60 / 300 = 0.5.
  const heat = clamp((2.5 * (shown.T - s1.T)) / s1.T, -1, 1)

  drawFloor(pen, bottom + 61)
  for (const leg of [bore.left - 8, bore.right + 3]) drawMetal(pen, [leg, bottom + 4, 5, 57], 0)
  drawManometer(pen, bore, process, shown.P)
  // Boyle's law has a bath at constant temperature. In the other laws ice appears once the gas is
  // over 0.8 % colder than at the start, which is 2.4 K below 300 K; otherwise the burner stands
  // there.
  if (law === 'boyle' || heat < -0.02) drawBath(pen, bore, law !== 'boyle')
  else drawBurner(pen, bore, heat)
  drawGas(pen, bore, piston, run)
  drawGlassWalls(pen, [bore.left, bore.top - 6, width, height + 6])

  if (law === 'gaylussac') drawLock(pen, bore, piston - 12)
  else {
    // Three weights stand for the starting pressure, so twice the pressure shows six. The number
    // is capped by the room above: with the piston at y = 200 at most floor(142 / 11) = 12 are
    // drawn.
    const weights = clamp(Math.round((3 * shown.P) / s1.P), 1, Math.floor((piston - 58) / 11))
    for (let at = 1; at <= weights; at++) {
      const y = piston - 12 - 11 * at
      pen.box(
        [x - 0.31 * width, y, 0.62 * width, 10],
        pen.dark ? '#a8843c' : '#cfa652',
        2,
        'rgba(70,45,0,0.6)',
      )
      pen.segment([x, y, x, y + 10], 'rgba(70,45,0,0.6)', 2)
    }
  }
  drawMetal(pen, [bore.left + 1, piston - 12, width - 2, 12], 3)
  for (const y of [piston - 9, piston - 4])
    pen.segment([bore.left + 2, y, bore.right - 2, y], 'rgba(0,0,0,0.3)')
  // Read once, so that the drag adds to the volume at the time of the offer and not to one that
  // has moved since. A rise of a tenth of the height adds a tenth of `run.capacity`.
  const volume = shown.V
  const drag = (rise: number) => push(volume + (rise / height) * run.capacity)
  // The piston is offered to the hand just where the law lets the volume be set. The frame and
  // arrows appear when `offer` answers with true.
  if (
    setsVolume(law) &&
    hand.offer({ id: 'piston', zone: [bore.left - 8, piston - 26, width + 16, 36], drag })
  ) {
    pen.box([bore.left - 1, piston - 14, width + 2, 16], null, 4, colors.accent, 2)
    pen.shape(polyline(x - 5, piston - 16, x + 5, piston - 16, x, piston - 24), colors.accent)
    pen.shape(polyline(x - 5, piston + 4, x + 5, piston + 4, x, piston + 12), colors.accent)
  }
  // The label sits halfway down the gas, but at least 12 pixels below the piston when little
  // height is left.
  pen.tag(`V${STATES[seen]} = ${units.V.text(shown.V)}`, x, Math.max(piston + 12, (piston + bottom) / 2), {
    size: 12,
    align: 'center',
  })
  drawThermometer(pen, bore, process, shown.T)
  drawSceneTitle(pen, LAWS[law].name, LAWS[law].sub)
}

function drawGas(pen: Pen, { left, right, width, top, bottom }: Bore, piston: number, run: Run) {
  const { T } = run.shown
  pen.box([left, top - 6, width, bottom - top + 6], withAlpha(pen.colors.bg, 0.85))
  // The tint deepens as the gas is compressed: a fill of 1 gives an opacity of 0.13, a half 0.18,
  // and below about 0.23 it stays at 0.3.
  pen.box(
    [left, piston, width, bottom - piston],
    gasTemperatureColor(T, clamp(0.08 + 0.05 / run.fill(), 0.08, 0.3)),
  )
  // Clipped to the gas, so no molecule spills over the piston or the walls, and a flash centred on
  // the piston's face shows its lower half.
  pen.inside(polyline(left, piston, right, piston, right, bottom, left, bottom), () => {
    const [r, color] = [MOLECULE_RADIUS * width, gasTemperatureColor(T)]
    for (const molecule of run.molecules) {
      // Both coordinates are counted in bore widths, with y upwards from the bottom, which is why
      // the height is scaled by `width` too.
      const [x, y] = [left + molecule.x * width, bottom - molecule.y * width]
      pen.disc(x, y, r, color)
      pen.disc(x - 0.3 * r, y - 0.3 * r, 0.35 * r, white(0.8))
    }
    for (const { x, age } of run.flashes) {
      pen.disc(left + x * width, piston, 6, withAlpha(pen.colors.warn, 0.6 * (1 - age / FLASH_SECONDS)))
    }
  })
}

function drawBurner(pen: Pen, { x, left, width, bottom }: Bore, heat: number) {
  drawMetal(pen, [left - 12, bottom + 4, width + 24, 4])
  // Near the starting temperature the burner is drawn without flames.
  for (let flame = 0; flame < 5 && heat > 0.02; flame++) {
    // The phase of 2.1 per flame keeps them from flickering together. At a heat of 0.5 the size
    // swings between 0.56 · 13 ≈ 7.3 and 13 pixels.
    const size = (8 + 10 * heat) * (0.78 + 0.22 * Math.sin(9 * pen.time + 2.1 * flame))
    const [fx, fy] = [x + 6 * (flame - 2), bottom + 30 - size / 2]
    pen.oval(fx, fy, 0.38 * size, 0.75 * size, withAlpha('#ff7a1a', 0.3 + 0.5 * heat))
    pen.oval(fx, fy + 0.2 * size, 0.18 * size, 0.4 * size, '#ffe9a3')
  }
  drawMetal(pen, [x - 7, bottom + 30, 14, 24], 3)
  drawMetal(pen, [x - 24, bottom + 54, 48, 7], 3.5)
}

function drawBath(pen: Pen, { x, left, width, top, bottom }: Bore, isIced: boolean) {
  const [from, span, floor] = [left - 16, width + 32, bottom + 14]
  const color = isIced ? '#8fd3f4' : '#38a5e8'
  // The same points bound the fill and draw the surface line, so the two move together.
  const wave = sample(24, (s, i) => [from + s * span, top + 1.6 * Math.sin(2.2 * pen.time + 0.9 * i)])
  pen.shape([...wave, [from + span, floor], [from, floor]], withAlpha(color, 0.26))
  pen.line(wave, withAlpha(color, 0.7), 1.4)
  for (let cube = 0; cube < 4 && isIced; cube++) {
    // Cubes 0 and 1 float in the upper row, 2 and 3 one row of 12 pixels below; odd ones are at
    // the left wall, even ones at the right.
    const y = top - 3 + 12 * (cube >> 1) + 2 * Math.sin(1.5 * pen.time + cube)
    pen.box([cube % 2 ? from + 2 : from + span - 11, y, 9, 9], white(0.85), 2, color)
  }
  pen.line(squareLine(from, top - 10, floor, from + span, top - 10), pen.ink(0.35), 1.3)
  drawMetal(pen, [from - 3, floor, span + 6, 4])
  const style = { size: 10.5, color: pen.colors.muted, align: 'center', minor: true } as const
  pen.text(isIced ? 'baño de hielo' : 'baño a T constante', x, floor + 23, style)
}

/**
 * Holds the piston with a threaded rod, which runs from above the crossbar down to `pistonTop` and
 * so fits whatever volume is fixed.
 */
function drawLock(pen: Pen, { x, left, right, top }: Bore, pistonTop: number) {
  const bar = top - 24
  drawMetal(pen, [x - 4, bar - 10, 8, pistonTop - bar + 10], 0)
  for (let y = bar - 6; y < pistonTop; y += 4) pen.segment([x - 4, y + 1, x + 4, y - 1], pen.ink(0.3))
  for (const post of [left - 8, right + 2]) drawMetal(pen, [post, bar, 6, 20], 0)
  drawMetal(pen, [left - 12, bar, right - left + 24, 7])
  drawMetal(pen, [x - 16, bar - 15, 32, 7], 3)
  pen.tag('V fijo (trabado)', right + 16, bar + 3, { color: pen.colors.muted })
}

function drawManometer(
  pen: Pen,
  { right, top, bottom }: Bore,
  { law, s1, s2, ranges, units, seen }: Process,
  P: number,
) {
  // The highest pressure the dial must hold: for Boyle at the smallest volume, for Gay-Lussac at
  // the highest temperature. Charles keeps the pressure, so a quarter is added as margin, and the
  // general law adds it to the larger of the two states.
  const highest = {
    boyle: (s1.P * s1.V) / ranges.V[0],
    charles: 1.25 * s1.P,
    gaylussac: (s1.P * ranges.T[1]) / s1.T,
    general: 1.25 * Math.max(s1.P, s2.P),
  }[law]
  const { step } = niceStep(units.P.of(highest) / 6)
  // The small subtraction stops a rounding error from adding a division. A highest pressure of 4.2
  // with a step of 1 gives 5 majors and 25 ticks, and a pressure of 3 then reads 3 / 5 = 0.6 of
  // the dial.
  const majors = Math.ceil(units.P.of(highest) / step - 1e-9)
  const R = Math.min(56, (pen.W - right - 36) / 2.2)
  const [x, y] = [(right + 18 + pen.W) / 2, (top + bottom) / 2]
  // Drawn before the gauge, which then covers the end of the pipe at its centre.
  pen.line(polyline(right, bottom - 2, x, bottom - 2, x, y), pen.dark ? '#737c8f' : '#a4acba', 5)
  const name = (tick: number) => formatCommaTick((tick / 5) * step, step)
  drawGauge(pen, [x, y], R, {
    reading: units.P.of(P) / (majors * step),
    red: 0.85,
    ticks: 5 * majors,
    majorEvery: 5,
    name,
  })
  pen.text(units.P.symbol, x, y + 0.72 * R, {
    size: 9,
    color: pen.colors.muted,
    align: 'center',
    minor: true,
  })
  pen.tag(`P${STATES[seen]} = ${units.P.text(P)}`, x, y - 1.1 * R - 14, { size: 12, align: 'center' })
}

function drawThermometer(pen: Pen, { left, top, bottom }: Bore, { ranges, units }: Process, T: number) {
  const { colors } = pen
  const x = Math.max(46, left - 62)
  const [low, high] = [units.T.of(ranges.T[0]), units.T.of(ranges.T[1])]
  // Temperatures outside the range stop at the ends of the tube, and the 1 avoids a division by
  // zero when both limits are equal.
  const Y = (value: number) =>
    bottom - 15 - (bottom - top - 31) * clamp((value - low) / (high - low || 1), 0, 1)
  pen.box([x - 6, top + 8, 12, bottom - top - 12], colors.bg, 6, pen.ink(0.4))
  pen.disc(x, bottom - 4, 8.5, colors.bad, pen.ink(0.4))
  pen.segment([x, bottom - 4, x, Y(units.T.of(T))], colors.bad, 5)
  const { step } = niceStep((high - low) / 6)
  // Ticks begin at the first multiple of the step within the range: from 273 with a step of 50,
  // ceil(5.46) = 6 gives 300.
  const first = Math.ceil(low / step)
  for (let at = 0; at < 8 && (first + at) * step <= high; at++) {
    const value = (first + at) * step
    pen.segment([x - 6, Y(value), x - 10, Y(value)], pen.ink(0.5))
    pen.text(formatCommaTick(value, step), x - 12, Y(value), {
      minor: true,
      size: 9.5,
      color: colors.muted,
      align: 'right',
      max: x - 14,
    })
  }
  const centred = { color: colors.muted, align: 'center', size: 10.5, max: 74 } as const
  pen.text(units.T.symbol, x, top - 1, centred)
  pen.tag(units.T.text(T), x, bottom + 16, { align: 'center', size: 12 })
  // The second reading is in the other scale: °C beside kelvin, and kelvin beside any other unit.
  pen.text(
    units.T.symbol === 'K' ? formatMeasure(T + ABSOLUTE_ZERO, '°C') : formatMeasure(T, 'K', 5),
    x,
    bottom + 34,
    { ...centred, minor: true },
  )
}
