/*
 * Draws the free-body diagram of the block, and of the hanging mass if there is a pulley, and
 * gives the same forces as text. Forces that stay constant come from the solution's data, and
 * those that change come from the state at one moment. Forces are signed along a given direction,
 * so a negative one turns its arrow round, while the texts show sizes only. The scale comes from
 * the whole solution and not from the moment, which keeps arrow lengths comparable throughout a
 * run.
 */
import type { InclineSolution, InclineState } from '../../../../domain/physics/mechanics/incline.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { formatMeasure } from '../../kit/format.ts'
import { drawName } from '../../kit/painters/captions.ts'
import { drawSegment, type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { type Tone, toneColor } from '../../kit/tones.ts'
import { type InclineLayout, move } from './layout.ts'
import { drawAngleSector, drawScreenArrow } from './marks.ts'

/** For the diagram and its legend. */
export const FORCES = {
  weight: { name: 'peso mg', tone: 'ink' },
  component: { name: 'componentes', tone: 'ink' },
  normal: { name: 'normal N', tone: 'plot-3' },
  friction: { name: 'rozamiento f', tone: 'bad' },
  applied: { name: 'fuerza F', tone: 'plot-5' },
  tension: { name: 'tensión T', tone: 'plot-4' },
  net: { name: 'neta ΣF = ma', tone: 'accent' },
} as const satisfies Record<string, { name: string; tone: Tone }>

/** Draws the free-body diagram, all its arrows to one scale. */
export function drawFreeBodyDiagram(
  sheet: Sheet,
  layout: InclineLayout,
  solution: InclineSolution,
  state: InclineState,
  withComponents: boolean,
): void {
  const { ctx, vp, colors } = sheet
  const { q, P, Ppar, Pperp, P2, N } = solution.datos
  const { th, polea } = layout
  const [width, height] = [layout.bw * vp.sx, layout.hb * vp.sx]
  // The largest force gets 55 px, or 22 % of the view's height if that is less, but at least 3.2
  // times the block's height so that it shows outside the block, and never over 100 px. With a
  // view 300 px high, a block of 20 px and a largest force of 20 N, that is 64 px, or 3.2 px per
  // newton.
  const perNewton =
    Math.min(100, Math.max(Math.min(55, 0.22 * vp.height), 3.2 * height)) / largestForce(solution)
  const centre = toScreen(vp, layout.centro(state.s))
  /** On the canvas: at an angle above the slope's upward direction. */
  const towards = (angle: number): Point => [Math.cos(th + angle), -Math.sin(th + angle)]
  // At θ = 0 `along` is [1, 0] and `out` is [0, −1], which is up on the canvas, where y grows
  // downwards. `down` is vertical whatever the slope.
  const [along, out, down] = [towards(0), towards(Math.PI / 2), [0, 1] as const]

  // Returns the tip. A force of zero draws neither arrow nor name, and its tip is the starting
  // point.
  function arrow(kind: keyof typeof FORCES, name: string, from: Point, direction: Point, force: number) {
    const color = toneColor(colors, FORCES[kind].tone)
    const tip = move(from, direction, force * perNewton)
    if (force === 0) return tip
    if (kind === 'component') drawScreenArrow(sheet, from, tip, withAlpha(color, 0.7), 2, [6, 4])
    else drawScreenArrow(sheet, from, tip, color, kind === 'net' ? 3.4 : 2.6)
    // Follows the arrow as drawn, so the name of a negative force also lies beyond its tip.
    const side = move([0, 0], direction, Math.sign(force))
    // Where there is no room for the values of so many forces, they are left to the panel.
    const text = Math.min(vp.width, vp.height) < 150 ? name : reading(name, force)
    drawName(sheet, { text, short: name, at: tip, side, gap: 6, color, minor: kind === 'component' })
    return tip
  }

  const showsComponents = withComponents && th > 0
  if (showsComponents) {
    // Both components are negative, since one points down the slope and the other into it.
    // Together they add up to the weight, so the dotted lines from their tips meet at the tip of
    // the weight and close the rectangle.
    const weightTip = move(centre, down, P * perNewton)
    const tips = [
      arrow('component', 'mg sen θ', centre, along, -Ppar),
      arrow('component', 'mg cos θ', centre, out, -Pperp),
    ]
    for (const tip of tips) drawSegment(ctx, tip, weightTip, withAlpha(colors.ink, 0.6), 1, [2, 4])
  }
  // The longest name chooses first.
  const above = move(centre, out, height / 2 + 16)
  // Drawn above the block, away from the forces that it sums.
  if (state.a !== 0) arrow('net', 'ΣF = ma', above, along, q.m * state.a)
  // A block that is pushed against an end of the track is held by a force that is not drawn.
  else if (solution.tFin > 0) {
    drawName(sheet, { text: 'ΣF = 0', at: above, side: [0, -1], color: colors.accent })
  }

  // The weight, the normal and the applied force start at the centre, the friction at the face
  // that touches the slope, and the tension at the block's upper end.
  arrow('weight', 'mg', centre, down, P)
  arrow('normal', 'N', centre, out, N)
  arrow('friction', frictionName(state), move(centre, out, -height / 2), along, state.f)
  arrow('applied', 'F', centre, towards(q.phi), q.F)
  if (polea) {
    const top = toScreen(vp, [polea.xr, polea.arriba(state.s)])
    arrow('tension', 'T', move(centre, along, width / 2), along, state.T)
    arrow('weight', 'm₂g', move(top, down, polea.h2 * vp.sy), down, P2)
    // The rope pulls the hanging mass up with the same T as the block, so the force is negative
    // along `down`. Its name goes without a value, which the block's arrow already gives.
    const [color, tip] = [toneColor(colors, FORCES.tension.tone), move(top, down, -state.T * perNewton)]
    drawScreenArrow(sheet, top, tip, color)
    drawName(sheet, { text: 'T', at: tip, side: [1, 1], color })
  }

  // Below 0.035 rad, about 2°, the sector would be too thin to read.
  if (showsComponents && th > 0.035) {
    const radius = Math.max(30, 0.75 * height)
    // The angle between the vertical and the perpendicular to the slope equals θ. At 30° the
    // sector runs from 60° to 90° on the canvas, and the name lies on its bisector.
    drawAngleSector(sheet, centre, radius, Math.PI / 2 - th, Math.PI / 2, colors.ink, 1.4)
    const side = [Math.sin(th / 2), Math.cos(th / 2)] as const
    drawName(sheet, { text: 'θ', at: centre, side, gap: radius + 4, reach: 5, minor: true })
  }
}

/** The sizes of the forces that act: "mg = 19.6 N". */
export function forceReadings(
  { datos: { q, P, Ppar, Pperp, P2 } }: InclineSolution,
  state: InclineState,
): string[] {
  // The names serve as keys and fix the order of the texts. Forces that are zero at this moment
  // are left out.
  const forces = {
    mg: P,
    'mg sen θ': Ppar,
    'mg cos θ': Pperp,
    [frictionName(state)]: state.f,
    F: q.F,
    T: state.T,
    'm₂g': P2,
    'ΣF = ma': q.m * state.a,
  }
  return Object.entries(forces).flatMap(([name, force]) => (force === 0 ? [] : reading(name, force)))
}

const reading = (name: string, force: number) => `${name} = ${formatMeasure(Math.abs(force), 'N', 3)}`
/**
 * At rest the friction is static; in any other state it is kinetic.
 */
const frictionName = ({ tipo }: InclineState) => (tipo === 'reposo' ? 'fₛ' : 'fₖ')

function largestForce({ datos: { q, P, N, fsMax, P2 }, tramos }: InclineSolution): number {
  // The tension of each stretch is what the hanging mass needs, m₂(g − a): with 2 kg, g = 9.8 and
  // a = 1 it is 17.6 N. Taking every stretch and the greatest static friction keeps the scale
  // fixed while the state changes.
  return Math.max(P, N, fsMax, q.F, P2, ...tramos.map(({ a }) => q.m2 * (q.g - a)))
}
