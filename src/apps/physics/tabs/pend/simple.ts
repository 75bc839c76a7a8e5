/*
 * Simulates a simple pendulum at any amplitude and sets it beside its small-angle approximation.
 * releaseSimple works out the periods, top speed and top tension once, then step advances the
 * angle and speed numerically while the approximation follows from the time by formula. The other
 * methods read those shared variables, so they describe the latest step. A period is also timed
 * from the motion itself, as a check on the elliptic-integral result.
 */
import { computeEllipticK } from '../../../../domain/physics/elliptic.ts'
import {
  computePendulumPeriod,
  makePendulumField,
  riseOf,
} from '../../../../domain/physics/mechanics/pendulum.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawPath } from '../../../../kit/plot/tool-plane.ts'
import { snapTo } from '../../kit/fields.ts'
import { formatFixed, formatMeasure, alignedLatex as lines, measureLatex as num } from '../../kit/format.ts'
import { drawAngleArc, drawVectorArrow } from '../../kit/painters/arrows.ts'
import { drawBob } from '../../kit/painters/bodies.ts'
import type { Sheet } from '../../kit/painters/lines.ts'
import { drawRod } from '../../kit/painters/supports.ts'
import { toneColor } from '../../kit/tones.ts'
import { FIELDS, type Settings } from './settings.ts'
import { advance, angleBetween, bobRadius, DEGREE, hangFrom, PIVOT, type Swing } from './swing.ts'

export function releaseSimple(settings: Settings): Swing {
  const { L, m, g, th0 } = settings
  const theta0 = th0 * DEGREE
  const field = makePendulumField(g, L)
  const { T0, T } = computePendulumPeriod(L, g, theta0)
  // All the initial height turns into speed at the lowest point. With 1 m, 1 kg and 90° this gives
  // 4.43 m/s, and a top tension of 9.81 + 19.62 = 29.43 N.
  const topSpeed = Math.sqrt(2 * g * riseOf(L, theta0))
  const topTension = m * (g + topSpeed ** 2 / L)
  let [t, theta, omega] = [0, theta0, 0]
  let swings = 0
  let measured: number | undefined

  const smallAngle = () => theta0 * Math.cos((2 * Math.PI * t) / T0)
  // Turns negative when the bob is high and slow: 1 kg just released from near 180° gives about
  // −9.8 N, and the rod pushes.
  const tension = () => m * (g * Math.cos(theta) + L * omega ** 2)
  const bob = () => hangFrom(PIVOT, L, theta)

  function drawVectors({ ctx, vp, colors, labels }: Sheet) {
    // The strongest tension gets an arrow of 0.6·L. The floor of 1.5·m·g keeps a bob that barely
    // moves from filling that length: at rest its tension arrow is 0.4·L.
    const perNewton = (0.6 * L) / Math.max(topTension, 1.5 * m * g)
    // Angles count from straight down, so θ + π points back to the pivot and θ + π/2 along the
    // path. A negative ω gives a negative length, which turns the arrow round, and the guard on
    // topSpeed avoids 0/0 for a release at 0°.
    const arrows = [
      ['mg', 'ink', m * g * perNewton, 0],
      ['Fₜ', 'bad', tension() * perNewton, theta + Math.PI],
      ['v', 'plot-3', topSpeed && (0.5 * L * L * omega) / topSpeed, theta + Math.PI / 2],
    ] as const
    for (const [label, tone, length, angle] of arrows) {
      const options = { width: 2.6, label: labels && label }
      drawVectorArrow(
        ctx,
        vp,
        bob(),
        hangFrom(PIVOT, length, angle),
        toneColor(colors, tone),
        colors,
        options,
      )
    }
  }

  return {
    step(dt) {
      // The speed before the step is kept to find the turn. Released from the right, ω is first
      // negative, then positive on the way back, and drops through zero at the start side. If it
      // goes from 0.03 to −0.01, the turn was a quarter of a step ago, so dt/4 is taken off t.
      // Dividing by the count of swings gives the mean period. At θ₀ = 0 no turn is ever counted.
      const before = omega
      ;[theta = 0, omega = 0] = advance(field, [theta, omega], dt)
      t += dt
      // A swing is complete when it turns round on the side where it began.
      if (before * theta0 > 0 && omega * theta0 <= 0)
        measured = (t - (dt * omega) / (omega - before)) / ++swings
    },
    time: () => t,
    reach: L,
    top: -L * Math.cos(theta0),
    bobs: () => [bob()],
    pulled: (_bob, to) => ({ th0: snapTo(FIELDS.th0, angleBetween(PIVOT, to)) }),
    draw(sheet) {
      const { ctx, vp, colors, labels } = sheet
      // Sweeps from −θ₀ to θ₀ in 91 points, the arc that the bob covers without friction.
      const path = Array.from({ length: 91 }, (_, i) => hangFrom(PIVOT, L, theta0 * (i / 45 - 1)))
      drawPath(ctx, vp, path, { stroke: withAlpha(colors.muted, 0.45), width: 1.2 })
      if (settings.small) {
        const [ghost, color] = [hangFrom(PIVOT, L, smallAngle()), toneColor(colors, 'plot-2')]
        drawRod(ctx, vp, PIVOT, ghost, colors, { width: 1.4, color: withAlpha(color, 0.5), dash: [5, 5] })
        drawBob(ctx, vp, ghost, bobRadius(m), color, { opacity: 0.4 })
      }
      drawRod(ctx, vp, PIVOT, bob(), colors)
      drawAngleArc(ctx, vp, PIVOT, theta, colors, labels ? 'θ' : '')
      if (settings.vecs) drawVectors(sheet)
      drawBob(ctx, vp, bob(), bobRadius(m), toneColor(colors, 'plot-1'))
    },
    // In the order of the chart's series: exact angle first, approximation second.
    charted: () => [theta / DEGREE, smallAngle() / DEGREE],
    energies: () => [(m * (L * omega) ** 2) / 2, m * g * riseOf(L, theta)],
    // The difference is set to 0 for a release at 0°, and until a swing is complete the measured
    // period is passed on as NaN. At 90° T/T₀ is 2.3678/2.0061, a difference of 18 %.
    readouts: () => [
      ['Tiempo t', `${formatFixed(t, 2)} s`],
      ['Ángulo θ', `${formatFixed(theta / DEGREE, 1)}°`],
      ['Periodo T₀ (ángulo pequeño)', formatMeasure(T0, 's', 5)],
      ['Periodo exacto T', formatMeasure(T, 's', 5)],
      ['Diferencia (T − T₀)/T₀', formatMeasure(th0 ? 100 * (T / T0 - 1) : 0, '%')],
      ['Periodo medido', formatMeasure(measured ?? NaN, 's', 5)],
      ['Rapidez máxima', formatMeasure(topSpeed, 'm/s')],
      ['Tensión Fₜ (negativa: la varilla empuja)', `${formatFixed(tension(), 2)} N`],
      ['Tensión máxima', formatMeasure(topTension, 'N')],
    ],
    workedSteps: () => explain({ L, g, th0, T0, T, topSpeed }),
  }
}

function explain({
  L,
  g,
  th0,
  T0,
  T,
  topSpeed,
}: Record<'L' | 'g' | 'th0' | 'T0' | 'T' | 'topSpeed', number>) {
  // The absolute value makes a start on the left give the same modulus as one on the right. For
  // 90°, k = 0.7071 and K(k) = 1.8541, so with L = 1 and g = 9.81 the period is 4·0.3193·1.8541 ≈
  // 2.368 s.
  const k = Math.sin((Math.abs(th0) * DEGREE) / 2)
  return [
    {
      title: 'Ecuación del movimiento',
      latex: lines(
        '\\ddot\\theta &= -\\frac{g}{L}\\operatorname{sen}\\theta',
        `&= -${num(g / L)}\\operatorname{sen}\\theta`,
      ),
      why: 'Solo acelera la bola la componente tangente del peso, −mg·sen θ. La masa se cancela.',
    },
    {
      title: 'Periodo con ángulo pequeño',
      latex: lines(
        `T_0 &= 2\\pi\\sqrt{\\frac{L}{g}} = 2\\pi\\sqrt{\\frac{${num(L)}}{${num(g)}}}`,
        `&= ${num(T0, 's', 5)}`,
      ),
      why: 'Si sen θ ≈ θ, el movimiento es armónico simple y el periodo no depende de la amplitud.',
    },
    {
      title: 'Periodo exacto',
      latex: lines(
        `k &= \\operatorname{sen}\\frac{|\\theta_0|}{2} = ${num(k, '', 6)}`,
        `K(k) &= ${num(computeEllipticK(k), '', 5)}`,
        'T &= 4\\sqrt{\\frac{L}{g}}\\,K(k)',
        `&= ${num(T, 's', 5)}`,
      ),
      why: 'K es la integral elíptica completa de primera especie. Vale π/2 en k = 0 y crece con la amplitud.',
    },
    {
      title: 'Rapidez máxima',
      latex: lines(
        '\\tfrac12mv^2 &= mgL(1-\\cos\\theta_0)',
        'v &= \\sqrt{2gL(1-\\cos\\theta_0)}',
        `&= ${num(topSpeed, 'm/s')}`,
      ),
      why: 'La tensión no trabaja: en el punto más bajo, toda la energía potencial inicial es cinética.',
    },
  ] satisfies StepRecord[]
}
