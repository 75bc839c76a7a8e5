/*
 * Lays out a pipe on the stage and animates the fluid inside it. layoutPipe gives the functions
 * from metres to pixels, and createFlow joins a solved pipe with a list of particles that the
 * caller owns. step advances those particles in place at a speed relative to the fastest node, and
 * paint reads them to draw streaks over the liquid, then bubbles, glass and end rings.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import type { Fluid, PipePoint, solveBernoulliPipe } from '../../../../domain/physics/fluids/fluid-flow.ts'
import { mixColors, withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { formatMeasure } from '../../kit/format.ts'
import type { Point } from '../../kit/painters/lines.ts'
import { drawMetal } from '../../kit/stage/apparatus.ts'
import { LIQUID_TONES, strokeGlass } from '../../kit/stage/liquids.ts'
import { type Pen, sample, white } from '../../kit/stage/pen.ts'

export type Pipe = ReturnType<typeof solveBernoulliPipe<PipePoint>>
export type PipeLayout = ReturnType<typeof layoutPipe>

/** Its place along the pipe, from 0 to 1, and across it, from −1 to 1. */
export type Particle = { along: number; across: number }

/**
 * Even spacing along the pipe avoids clumps at the start, and the random offset across it hides
 * the regularity.
 */
export const seedParticles = (): Particle[] =>
  Array.from({ length: 150 }, (_, at) => ({ along: at / 150, across: 2 * Math.random() - 1 }))

/** Fits the pipe between two heights of the stage. Radii and heights have exaggerated scales of their own. */
export function layoutPipe(pen: Pen, nodes: readonly PipePoint[], top: number, bottom: number) {
  const widest = Math.min(36, 0.1 * pen.H)
  const heights = nodes.map(({ z }) => z)
  const [low, high] = [Math.min(...heights), Math.max(...heights)]
  const room = Math.max(20, bottom - top - 2 * widest)
  // Pixels per metre of height, at most 60. With 140 px of room and heights from 0 to 2 m, 70 is
  // cut to 60. A level pipe has no height difference to divide by, so it takes a fixed scale.
  const kz = high > low ? Math.min(room / (high - low), 60) : Math.min(30, room / 2)
  return {
    kz,
    kr: widest / Math.max(...nodes.map(({ r }) => r)),
    // Needs the first node at x = 0 and the last beyond it; 34 px stay free at either side.
    X: (x: number) => 34 + (x / nodes.at(-1)!.x) * (pen.W - 68),
    Y: (z: number) => (top + bottom) / 2 - (z - (low + high) / 2) * kz,
  }
}

/** The fluid that runs through a pipe which begins at x = 0. `pressureAt` says where a liquid boils. */
export function createFlow(
  pipe: Pipe,
  fluid: Fluid,
  particles: Particle[],
  pressureAt = (x: number) => pipe.at(x).P,
) {
  const length = pipe.nodes.at(-1)!.x
  const vmax = Math.max(...pipe.nodes.map(({ v }) => v))
  /** Whatever its speed, the fastest fluid is shown crossing 30 % of the pipe in a second. */
  const slowdown = vmax / (0.3 * length)
  // For a pipe of 10 m and 6 m/s at its fastest, slowdown is 6 / (0.3 · 10) = 2, shown as twice
  // slower. At 1.5 m/s it is 0.5, and the inverse says twice faster. Still fluid has no pace,
  // which also avoids dividing by zero.
  const pace =
    vmax === 0
      ? ''
      : slowdown >= 1
        ? `Cámara lenta: ${formatDecimal(slowdown, 3)} veces más despacio · `
        : `Cámara rápida: ${formatDecimal(1 / slowdown, 3)} veces más deprisa · `

  return {
    live: (isRunning: boolean) =>
      `${isRunning ? pace : 'Pulsa ▶ Iniciar para ver el flujo · '}v máx = ${formatMeasure(vmax, 'm/s', 3)}`,
    /** For the notes of a report. */
    compressibility:
      fluid.gas &&
      vmax > 100 &&
      'Con el aire a más de 100 m/s (Mach > 0,3) la densidad ya cambia: Bernoulli incompresible deja de ser buena aproximación.',
    step(dt: number) {
      if (vmax === 0) return
      for (const particle of particles) {
        // along is a fraction of the length, so where v = vmax a step of 0.1 s adds 0.03, and
        // slower stretches add less in proportion.
        particle.along += (0.3 * dt * pipe.at(particle.along * length).v) / vmax
        // The overshoot is kept, so the stream stays evenly fed, and a new offset stops a particle
        // from repeating its path. A single subtraction is enough while a step covers less than
        // the whole pipe.
        if (particle.along >= 1)
          Object.assign(particle, { along: particle.along - 1, across: 2 * Math.random() - 1 })
      }
    },
    tagSpeed(pen: Pen, v: number, x: number, y: number) {
      const color = mixColors(pen.series(1), pen.colors.bad, v / (vmax || 1))
      pen.tag(`v = ${formatMeasure(v, 'm/s', 3)}`, x, y, { color, align: 'center' })
    },
    paint(pen: Pen, { X, Y, kr }: PipeLayout) {
      // across = −1 is the upper wall and 1 the lower one. out widens the radius by that many
      // pixels, for what is drawn outside the liquid.
      function place(along: number, across: number, out = 0): Point {
        const { r, z } = pipe.at(along * length)
        return [X(along * length), Y(z) + across * (r * kr + out)]
      }
      const edge = (across: number, out = 0) => sample(64, (along) => place(along, across, out))
      const [light, deep] = LIQUID_TONES[fluid.id]
      const alpha = fluid.gas ? 0.35 : 0.8
      // The lower edge is reversed so that the outline runs out along the top and back along the
      // bottom without crossing itself.
      pen.shape([...edge(-1), ...edge(1).reverse()], withAlpha(deep, alpha))
      // Three nested lighter bands add up towards the middle. They reach less far down than up,
      // which lifts the highlight above the axis.
      for (const part of [0.8, 0.55, 0.3])
        pen.shape([...edge(-part), ...edge(0.8 * part).reverse()], withAlpha(light, 0.35 * alpha))

      // One stroke for each shade of speed, not for each particle.
      const streaks = Array.from({ length: SHADES + 1 }, () => new Path2D())
      for (const { along, across } of particles) {
        const speed = pipe.at(along * length).v / (vmax || 1)
        // The tail is 5 to 23 px long with the speed, or 2 px in still fluid, turned into a
        // fraction by the same width that X uses. It stops at the inlet.
        const tail = Math.max(0, along - (speed ? 5 + 18 * speed : 2) / (pen.W - 68))
        // Half the top speed goes to path 4 of 0 to 8. The index counts on speeds that do not
        // exceed vmax.
        const path = streaks[Math.round(speed * SHADES)]!
        path.moveTo(...place(tail, 0.9 * across))
        path.lineTo(...place(along, 0.9 * across))
      }
      pen.ctx.lineWidth = 1.6
      for (const [shade, path] of streaks.entries()) {
        pen.ctx.strokeStyle = mixColors(fluid.gas ? pen.series(1) : '#fff', '#f4511e', shade / SHADES, 0.8)
        pen.ctx.stroke(path)
      }
      for (let at = 0; at <= 160 && !fluid.gas; at++) {
        const along = at / 160
        // Bubbles appear just where a liquid's pressure is under its vapour pressure.
        if (pressureAt(along * length) >= fluid.pv) continue
        for (const side of [-1, 1]) {
          // Adding 1 keeps the phase from going negative for side −1, and side / 4 sets the two
          // sides half a cycle apart. As it grows, a bubble drifts from 0.2 to 0.8 of the radius,
          // swells from 1.5 to 3.5 px and fades out.
          const phase = (2.3 * pen.time + 0.37 * at + side / 4 + 1) % 1
          pen.disc(
            ...place(along, side * (0.2 + 0.6 * phase)),
            1.5 + 2 * phase,
            null,
            white(0.9 * (1 - phase)),
          )
        }
      }
      for (const side of [-1, 1]) strokeGlass(pen, edge(side, 2.5), 5)
      for (const end of [0, 1]) {
        const [[x, top], [, bottom]] = [place(end, -1, 9), place(end, 1, 9)]
        drawMetal(pen, [x - 3.5, top, 7, bottom - top])
      }
    },
  }
}

/**
 * Counts the intervals between shades, so there is one path more than this, and shade / SHADES
 * runs from 0 to 1.
 */
const SHADES = 8
