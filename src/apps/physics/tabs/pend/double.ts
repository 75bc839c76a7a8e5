/*
 * Simulates a double pendulum together with a nearly identical twin, to show how fast two close
 * starts drift apart. releaseDouble builds both through release and wraps them as a Swing, whose
 * closures read the current state at each call. The main pendulum supplies the energies, angles
 * and draggable bobs, while the twin serves for the separation and a fainter drawing. The swing
 * begins at rest, and a new start means a new swing.
 */
import {
  type DoublePendulum,
  doublePendulumEnergy,
  makeDoublePendulumField,
} from '../../../../domain/physics/mechanics/pendulum.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { snapTo } from '../../kit/fields.ts'
import { formatFixed, formatMeasure, alignedLatex as lines, measureLatex as num } from '../../kit/format.ts'
import { drawBob } from '../../kit/painters/bodies.ts'
import { drawTrail, type Point, type Sheet } from '../../kit/painters/lines.ts'
import { drawRod } from '../../kit/painters/supports.ts'
import { type Tone, toneColor } from '../../kit/tones.ts'
import { FIELDS, type Settings } from './settings.ts'
import { advance, angleBetween, bobRadius, DEGREE, hangFrom, PIVOT, type Swing } from './swing.ts'

/** The pendulum and its twin, which starts a hundredth of a degree further in θ₂. */
export function releaseDouble(settings: Settings): Swing {
  const { m1, m2, L1, L2, g, th1, th2 } = settings
  const pendulum = { m1, m2, L1, L2, g }
  const [main, twin] = [release(pendulum, th1, th2), release(pendulum, th1, th2 + 0.01)]
  const energy = () => doublePendulumEnergy(pendulum, main.state)
  // Both rods are released at rest, so there is no kinetic energy yet and the potential part is
  // the whole total. The drift is measured against this value.
  const E0 = energy().U
  let t = 0

  // Angles in the state keep growing when a rod goes over the top, so they are wrapped before they
  // are shown.
  const degrees = (rod: number) => wrap(main.state[rod]!) / DEGREE
  // The difference is wrapped, not each angle: rods at 179° and −179° are 2° apart, not 358°.
  // Speeds do not count.
  const separation = () => Math.hypot(...[0, 1].map((rod) => wrap(main.state[rod]! - twin.state[rod]!)))

  function drawOne({ ctx, vp, colors }: Sheet, { bobs, trail }: typeof main, tone: Tone, opacity: number) {
    const [[upper, lower], color] = [bobs(), toneColor(colors, tone)]
    const rod = { color: withAlpha(colors.ink, opacity) }
    drawTrail(ctx, vp, trail, color)
    drawRod(ctx, vp, PIVOT, upper, colors, rod)
    drawRod(ctx, vp, upper, lower, colors, rod)
    drawBob(ctx, vp, upper, bobRadius(m1), color, { opacity })
    drawBob(ctx, vp, lower, bobRadius(m2), color, { opacity })
  }

  // The bounds in top come from putting all the energy into the height of one bob. For two equal 1
  // m pendulums released at 120°, E₀ is 4.5·m·g: the upper bob could reach 1.25 but its rod stops
  // it at 1, the lower 2.5 but stopped at 2, so top is 2.
  return {
    // The twin moves even while it is hidden, so that ticking its box in mid-run shows it at the
    // right moment.
    step(dt) {
      main.step(dt)
      twin.step(dt)
      t += dt
    },
    time: () => t,
    reach: L1 + L2,
    // As high as each bob would get with all the energy.
    top: Math.max(Math.min(L1, E0 / ((m1 + m2) * g) - L1), Math.min(L1 + L2, E0 / (m2 * g) - L1 - L2)),
    bobs: main.bobs,
    // The dragged rod takes the angle to the pointer, measured from the point it hangs from, and
    // the other rod keeps its present angle.
    pulled: (bob, to) => ({
      th1: snapTo(FIELDS.th1, bob === 0 ? angleBetween(PIVOT, to) : degrees(0)),
      th2: snapTo(FIELDS.th2, bob === 1 ? angleBetween(main.bobs()[0], to) : degrees(1)),
    }),
    draw(sheet) {
      if (settings.twin) drawOne(sheet, twin, 'plot-2', 0.55)
      drawOne(sheet, main, 'plot-1', 1)
    },
    // A hundredth of a degree is 1.75e-4 rad, so the curve starts near −3.76 and reaches 0 at one
    // radian.
    charted: () => [Math.log10(separation())],
    energies: () => [energy().K, energy().U],
    // A pendulum released hanging straight down has E₀ = 0; the guard in the drift row then gives
    // 0 instead of 0/0.
    readouts() {
      const { K, U } = energy()
      return [
        ['Tiempo t', `${formatFixed(t, 2)} s`],
        ['Ángulo θ₁', `${formatFixed(degrees(0), 2)}°`],
        ['Ángulo θ₂', `${formatFixed(degrees(1), 2)}°`],
        settings.twin && ['Separación del gemelo', formatMeasure(separation(), 'rad', 3)],
        ['Energía E₀', formatMeasure(E0, 'J')],
        ['Deriva de la energía', formatMeasure(E0 && (100 * (K + U - E0)) / E0, '%', 2)],
      ]
    },
    workedSteps: () => explain(E0),
  }
}

function release(pendulum: DoublePendulum, th1: number, th2: number) {
  const { m1, m2, L1, L2, g } = pendulum
  const field = makeDoublePendulumField(pendulum)
  // A rate in 1/s that rises with a heavy lower bob or a short rod: about 4.4 for equal 1 m
  // pendulums on Earth, about 30 for m₂/m₁ = 10, rods of 0.3 m and g = 25.
  const pace = Math.sqrt(((1 + m2 / m1) * g) / Math.min(L1, L2))
  const moving = {
    state: [th1 * DEGREE, th2 * DEGREE, 0, 0],
    /** Where the lower bob has been. */
    trail: [] as Point[],
    bobs(): [Point, Point] {
      const upper = hangFrom(PIVOT, pendulum.L1, moving.state[0]!)
      return [upper, hangFrom(upper, pendulum.L2, moving.state[1]!)]
    },
    // The state array is replaced, not modified, so bobs() has to read it from moving. push
    // returns the new length, and dropping the oldest point keeps the trail at 720, which is three
    // seconds at 240 steps a second.
    step(dt: number) {
      moving.state = advance(field, moving.state, dt, pace)
      if (moving.trail.push(moving.bobs()[1]) > TRAIL_STEPS) moving.trail.shift()
    },
  }
  return moving
}

const explain = (E0: number): StepRecord[] => [
  {
    title: 'Ecuación de la bola superior',
    latex: lines(
      '&(m_1+m_2)(L_1\\ddot\\theta_1+g\\operatorname{sen}\\theta_1)',
      '&\\quad+m_2L_2\\,\\ddot\\theta_2\\cos(\\theta_1-\\theta_2)',
      '&\\quad+m_2L_2\\,\\dot\\theta_2^2\\operatorname{sen}(\\theta_1-\\theta_2) = 0',
    ),
    why: 'Es la ecuación de Lagrange para θ₁, sin suponer ángulos pequeños.',
  },
  {
    title: 'Ecuación de la bola inferior',
    latex: lines(
      '&L_2\\ddot\\theta_2+g\\operatorname{sen}\\theta_2',
      '&\\quad+L_1\\,\\ddot\\theta_1\\cos(\\theta_1-\\theta_2)',
      '&\\quad-L_1\\,\\dot\\theta_1^2\\operatorname{sen}(\\theta_1-\\theta_2) = 0',
    ),
    why: 'El sistema no tiene solución con fórmulas: se integra numéricamente, con Runge-Kutta de orden 4.',
  },
  {
    title: 'Energía',
    latex: lines(
      'E_0 &= (m_1+m_2)gL_1(1-\\cos\\theta_1)',
      '&\\quad+m_2gL_2(1-\\cos\\theta_2)',
      `&= ${num(E0, 'J')}`,
    ),
    why: 'Se conserva aunque haya caos. Su deriva mide el error del cálculo.',
  },
]

/** To between −π and π. */
const wrap = (angle: number) => Math.atan2(Math.sin(angle), Math.cos(angle))
/** Three seconds. */
const TRAIL_STEPS = 720
