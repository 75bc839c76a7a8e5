/*
 * Draws a scene of five beats: three on a Taylor screen for the sine and two on a Fourier screen
 * for the square wave. `draw` picks the screen from the beat and, in the last one, adds a card on
 * the Gibbs overshoot. The code here keeps no state between frames: positions, opacities and the
 * current degree are worked out from the scene time on each call. The harmonics and their partial
 * sum are module constants that the bars, the plotted curves and the turning circles share, so
 * these agree with one another.
 */
import { presetName } from '../../../apps/fourier/harmonics/presets.ts'
import { subscriptDigits } from '../../../engines/tree/scripts.ts'
import { type Ctx, layer, type Point, type Rect } from '../../kit/canvas.ts'
import { vtBigKey } from '../../kit/device/keys.ts'
import { vtKeySchedule } from '../../kit/device/presses.ts'
import { polarPoint, sampled } from '../../kit/figures/curves.ts'
import {
  drawDarkPlot,
  drawSegment,
  vtGraph,
  vtGraphPoint,
  vtPlot,
  vtPlotPath,
} from '../../kit/figures/graph.ts'
import { vtTable } from '../../kit/figures/tables.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V, withAlpha } from '../../kit/palette.ts'
import { highlight, vtPointer, vtPointerTour } from '../../kit/pointing.ts'
import { chips, drawFormField, vtButton, vtCheckbox, vtSlider } from '../../kit/screen/controls.ts'
import { trazo, vtArrow, vtBox, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtText, vtTextBlock } from '../../kit/text.ts'
import { type SceneTime, vtClamp, vtEase, vtLerp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawTextFields, NOTE } from '../stage/forms.ts'
import {
  CARD,
  drawAside,
  drawCardTex,
  drawPartWindow,
  drawScreenTex,
  drawSection,
  LEFT,
} from '../stage/wide-window.ts'
import { gibbsPeak, oddsUpTo, squareWaveAmplitude, squareWaveSum } from './examples.ts'

/**
 * The first argument of calls such as `t.cue(4, …)` is a position in `beats`, and the numbers
 * after it are fractions of that beat, so inserting or moving a beat means renumbering the drawing
 * code too. `v` repeats `t` with symbols and foreign names written as they sound.
 */
export default {
  ch: 'Series de Taylor y de Fourier',
  icono: 'audio-waveform',
  app: ['taylor', 'fourier'],
  beats: [
    {
      t: 'El polinomio de Taylor imita a sen x cerca del centro. Cada pulsación de ▲ sube un grado: de 5 a 7.',
      v: 'El polinomio de Téilor imita al seno cerca del centro. Cada pulsación de la flecha arriba sube un grado: de cinco a siete.',
    },
    {
      t: '«Exacto (CAS)» da sus coeficientes exactos. En el seno solo hay potencias impares, con signos alternos.',
      v: 'El botón Exacto da sus coeficientes sin redondear. En el seno solo hay potencias impares, con signos alternos.',
    },
    {
      t: 'Pulsa ▶ y el grado va subiendo hasta 20: el polinomio se pega a la curva en un tramo cada vez más largo.',
      v: 'Pulsa el botón de animar y el grado va subiendo hasta veinte: el polinomio se pega a la curva en un tramo cada vez más largo.',
      atLeast: 11,
    },
    {
      t: 'Fourier descompone una onda cuadrada en senos: suma los armónicos impares hasta N = 9 y ya se le parece.',
      v: 'Furié descompone una onda cuadrada en senos: suma los armónicos impares hasta el noveno, y ya se le parece.',
      atLeast: 10,
    },
    {
      t: 'Con ▶, cada armónico gira en un círculo. Con más armónicos, el pico junto al salto se estrecha, pero no desaparece: es el fenómeno de Gibbs.',
      v: 'Al animarla, cada armónico gira en un círculo. Con más armónicos, el pico junto al salto se estrecha, pero no desaparece: es el fenómeno de Gibbs.',
      atLeast: 13,
    },
  ],

  draw(ctx, t) {
    const shown = t.beat < 3 ? { id: 'taylor', tab: 'taylor' } : { id: 'fourier', tab: 'serie' }
    // The aside grows from nothing to the card's width between 0.32 and 0.38 of the last beat; its
    // contents start to come in at 0.38, once there is room for them.
    const stage = { ...shown, aside: CARD.w * t.cue(4, 0.32, 0.06) }

    // The right edge, x + w, goes to the Fourier screen, whose graphs take their width from it and
    // so end where the window does.
    drawPartWindow(ctx, t, stage, (ctx, [x, , w]) => {
      layer(ctx, t.window(0, 3), () => drawTaylorScreen(ctx, t))
      layer(ctx, t.window(3), () => drawFourierScreen(ctx, t, x + w))
    })
    drawAside(ctx, 'El fenómeno de Gibbs', t.cue(4, 0.38, 0.05), () => drawGibbs(ctx, t))
  },
} satisfies Scene

/** The button that plays, and the slider of N. */
function drawPlayer(ctx: Ctx, y: number, w: number, N: number, most: number, isPlaying: boolean) {
  vtButton(ctx, '', LEFT, y - 2, { icono: isPlaying ? 'pause' : 'play', resalta: isPlaying })
  // The slider runs from 1 to `most`, not from 0: N = 5 of 30 puts the knob at 4/29, about 0.14.
  vtSlider(ctx, LEFT + 60, y, w - 60, 'N', (N - 1) / (most - 1), String(N))
}

/** The Maclaurin polynomial of the sine. Between two odd degrees, the next term comes in by degrees. */
const sinePolynomial = (degree: number) => (x: number) => {
  // Each term is made from the one before, without factorials: for n = 1 the divisor is 2 · 3, and
  // x becomes −x³/6.
  let sum = 0
  // The term has to be multiplied before n moves on, since the divisor uses the old n. The weight
  // is 1 up to n = degree and falls to 0 at n = degree + 1: degree 6.4 gives x⁷ a weight of 0.4,
  // and degree 6 gives it 0, the same curve as degree 5.
  for (let n = 1, term = x; n < degree + 2; term *= (-x * x) / ((n + 1) * (n + 2)), n += 2)
    sum += term * vtClamp(degree - n + 1)
  return sum
}

function polynomialTex(N: number, isExact: boolean): string {
  const term = (n: number, divisor: number) =>
    isExact ? `\\frac{x^${n}}{${divisor}}` : `\\frac{1}{${divisor}}x^${n}`
  // The slice takes ⌈N/2⌉ entries, the count of odd powers up to N: three for N = 5 and four for N
  // = 7. From N = 9 on it reaches the dots, and a larger N adds nothing more.
  const terms = ['x', `-${term(3, 6)}`, `+${term(5, 120)}`, `-${term(7, 5040)}`, '+\\cdots']
  return `T_{${N}}(x)${isExact ? '=' : '\\approx '}${terms.slice(0, Math.ceil(N / 2)).join('')}`
}

function drawTaylorScreen(ctx: Ctx, t: SceneTime) {
  const key = vtKeySchedule(t.p, [
    [t.at(0, 0.6), 'up'],
    [t.at(0, 0.76), 'up'],
  ])
  // The degree as a continuous value: 5, plus 1 for each of the two key presses, plus 13 in the
  // animation, which makes 20. The two short ramps start at the same moments as the presses above
  // and must move with them.
  const climb = 5 + t.linear(0, 0.6, 0.68) + t.linear(0, 0.76, 0.84) + 13 * t.linear(2, 0.16, 0.92)
  // Rounding up shows the new degree as soon as the climb towards it begins: 5.01 already reads 6.
  const N = Math.ceil(climb)
  const isExact = t.after(1, 0.2)

  drawTextFields(ctx, LEFT, 230, [
    ['f(x) =', 'sin(x)', 330],
    ['a =', '0', 80],
  ])
  drawPlayer(ctx, 298, 420, N, 30, t.during(2, 0.12, 0.92))
  vtCheckbox(ctx, LEFT, 354, 'T₁…Tɴ', true)
  vtCheckbox(ctx, 180, 354, 'Error log', true)
  drawSection(ctx, 'Polinomio de Taylor', LEFT, 392)
  // The numeric formula stands complete; the exact one is written out from its start, beginning at
  // the moment `isExact` turns true.
  drawScreenTex(ctx, polynomialTex(N, isExact), LEFT, 442, 20, isExact ? t.linear(1, 0.2, 0.5) : 1)
  highlight(ctx, t, [LEFT - 2, 410, 300, 53], t.span(1, 0.5, 0.96))
  vtButton(ctx, 'Exacto (CAS)', LEFT, 474, { press: t.during(1, 0.16, 0.2) })
  vtText(ctx, isExact ? '· exacto (CAS)' : '· numérico', 196, 490, NOTE)
  drawSection(ctx, 'Convergencia', LEFT, 532)
  drawScreenTex(ctx, isExact ? 'R=\\infty' : 'R=\\infty,\\quad I=\\mathbb{R}', LEFT, 568, 20)

  // The degree passed on moves from N − 1 to N with easing. At climb = 6.5, N is 7 and the degree
  // is 6 + vtEase(0.5), so x⁷ is partly in while the label already says 7.
  drawPolynomials(ctx, t, N, sinePolynomial(N - 1 + vtEase(climb - N + 1)))
  vtBigKey(ctx, 'up', 1120, 240, 76, { prensa: key.prensa, a: t.span(0, 0.5, 0.92) })
  const stops = [
    [0, [330, 530]],
    [t.at(1, 0.16), [160, 494], 1],
    [t.at(2, 0.12), [90, 316], 1],
  ] as const
  // The two spans lie in different beats, so they can be added without overlapping.
  vtPointerTour(ctx, t.p, stops, t.span(1, 0.06, 0.26) + t.span(2, 0.03, 0.2))
}

function drawPolynomials(ctx: Ctx, t: SceneTime, N: number, polynomial: (x: number) => number) {
  const [sine, highest] = D.curvas
  const lower = withAlpha(highest, 0.25)
  // Both graphs take this x range and have the same left edge and width, so that an error stands
  // directly below the point it belongs to.
  const range = { xmin: -10, xmax: 10, letra: 15 }
  const g = vtGraph(ctx, [510, 224, 704, 262], { ...range, ymin: -2.6, ymax: 2.6 })
  const traced = t.ramp(0, 0.12, 0.4)
  // Odd degrees are enough, as T₈ is the same polynomial as T₇. Stopping at N − 2 leaves the
  // highest curve to the stronger plot below: N = 7 gives 1, 3 and 5 here.
  for (const n of oddsUpTo(N - 2))
    vtPlot(ctx, g, sinePolynomial(n), 1, { color: lower, w: 1.6, n: 160, a: traced })
  vtPlot(ctx, g, Math.sin, t.ramp(0, 0, 0.16), { color: sine, w: 3.5, n: 200 })
  vtPlot(ctx, g, polynomial, 1, { color: highest, n: 300, a: traced })

  vtBox(ctx, 516, 230, 128, 76, { r: 8, fill: D.lcd, stroke: D.linea, lw: 1 })
  const legend = [
    ['f(x)', sine],
    [`T${subscriptDigits(N)}(x)`, highest],
    [`T₁ … T${subscriptDigits(N - 1)}`, lower],
  ] as const
  for (const [i, [name, color]] of legend.entries()) {
    vtBox(ctx, 526, 244 + 22 * i, 24, 4, { r: 2, fill: color })
    vtText(ctx, name, 560, 246 + 22 * i, { size: 15, color: D.tinta })
  }

  const errors = vtGraph(ctx, [510, 494, 704, 80], { ...range, ymin: -15, ymax: 5, sinNumeros: true })
  // The floor of 1e-14 keeps log10 away from 0, where it is −Infinity. At x = 0 both functions are
  // 0, and the curve bottoms out at −14, just inside the graph's lower bound of −15.
  const error = (x: number) => Math.log10(Math.max(1e-14, Math.abs(Math.sin(x) - polynomial(x))))
  vtPlot(ctx, errors, error, traced, { color: highest, w: 2, n: 200 })
  vtText(ctx, `|f − T${subscriptDigits(N)}| (escala log)`, 1208, 562, { ...NOTE, align: 'right' })
}

const N_HARMONICS = 9
/**
 * The list of colour indexes has five entries, for the orders 1, 3, 5, 7 and 9; an N above 10
 * would need more. It passes over index 1, which the partial sum takes.
 */
const HARMONICS = oddsUpTo(N_HARMONICS).map((n, i) => ({
  n,
  amplitude: squareWaveAmplitude(n),
  color: D.curvas[[2, 3, 4, 5, 0][i]!]!,
}))
const partialSum = squareWaveSum(N_HARMONICS)
/** When the epicycles are set going, in the last beat. */
const PLAYED = 0.06

function drawFourierScreen(ctx: Ctx, t: SceneTime, right: number) {
  const isPlaying = t.after(4, PLAYED)
  // `isPlaying` flips at once for the button and the chips, while `turned` moves gradually from 0
  // to 1 and drives the change of layout.
  const turned = t.cue(4, PLAYED, 0.05)
  const come = (i: number) => t.cue(3, 0.14 + 0.08 * i, 0.16)
  drawFormField(ctx, LEFT, 230, 'Señal', presetName('square'), 240)
  drawTextFields(ctx, 316, 230, [['L =', 'pi', 74]])
  chips(ctx, LEFT, 302, ['Amplitud', 'Fase', 'Energía', 'Epiciclos'], isPlaying ? 'Epiciclos' : 'Amplitud')
  drawPlayer(ctx, 340, 324, N_HARMONICS, 100, isPlaying)
  layer(ctx, t.window(3, 4), () => {
    // Number() drops any trailing zeros that toPrecision leaves; 4/(3π) shows as 0.424413. The
    // middle column is 0 because the wave is odd and has no cosine terms.
    const rows = HARMONICS.map(({ n, amplitude }) => [
      String(n),
      '0',
      String(Number(amplitude.toPrecision(6))),
    ])
    vtTable(ctx, ['n', 'aₙ', 'bₙ'], rows, LEFT, 398, {
      claro: true,
      anchos: [70, 94, 160],
      filasVisibles: 5 * t.linear(3, 0.14, 0.54),
    })
  })
  layer(ctx, t.window(4), () => {
    drawSection(ctx, 'Gibbs y Dirichlet', LEFT, 412)
    const text = `Sobrepico de Sɴ junto al salto: ${gibbsPeak(N_HARMONICS).percent} % del salto. Al crecer N no desaparece: tiende a ≈ 8.95 % (fenómeno de Gibbs), solo se estrecha.`
    vtTextBlock(ctx, text, LEFT, 446, 324, { size: 17, lh: 25, w: 400, color: D.tinta })
  })

  const [left, height] = [410, vtLerp(220, 126, turned)]
  const g = vtGraph(ctx, [left, 224, right - left, height], {
    xmin: -7,
    xmax: 7,
    ymin: -1.6,
    ymax: 1.6,
    pi: true,
    letra: 15,
    targetPx: 110,
    sinNumeros: isPlaying,
  })
  for (const [i, { n, amplitude, color }] of HARMONICS.entries())
    vtPlot(ctx, g, (x) => amplitude * Math.sin(n * x), come(i), {
      color,
      w: 1.6,
      n: 300,
      a: 0.6 * (1 - turned),
    })
  // Each k gives one flat stretch, +1 for even k and −1 for odd k. Neighbouring stretches share an
  // x, which draws the vertical jumps. From −3π to 3π they run past both ends of the graph's
  // range, −7 to 7.
  const corners = [-3, -2, -1, 0, 1, 2].flatMap((k): Point[] => [
    [k * Math.PI, (-1) ** k],
    [(k + 1) * Math.PI, (-1) ** k],
  ])
  vtPlotPath(ctx, g, corners, 1, { color: D.tinta, w: 2 })
  vtPlot(ctx, g, partialSum, t.ramp(3, 0.6, 0.88), { color: D.curvas[1], n: 400 })

  // The bottom edge stays at 574 for any height, since 232 + height and 342 − height add up to it.
  // The frame grows from 122 to 216 as the graph above shrinks from 220 to 126.
  const lower: Rect = [left, 232 + height, right - left, 342 - height]
  vtBox(ctx, ...lower, { r: 8, stroke: D.linea, lw: 1.2 })
  // The bars are gone at `turned` = 0.5, where the circles begin to appear, so the two never show
  // together.
  layer(ctx, 1 - 2 * turned, () => drawAmplitudes(ctx, lower, come))
  // The phase is in radians and counts from the moment of play, so the circles start with all
  // arrows pointing right.
  layer(ctx, 2 * turned - 1, () => drawEpicycles(ctx, lower, (t.p - t.at(4, PLAYED)) * t.k.dur * 1.15))
  vtPointer(ctx, 90, 358, t.tap(4, PLAYED), t.span(4, 0.02, 0.12))
}

function drawAmplitudes(ctx: Ctx, [x, y, w, h]: Rect, come: (i: number) => number) {
  const floor = y + h - 26
  const place = (n: number) => x + (w * (n - 0.4)) / 12
  for (let n = 1; n <= N_HARMONICS; n++) vtText(ctx, n, place(n), floor + 14, { ...NOTE, align: 'center' })
  vtLine(ctx, x + 10, floor, x + w - 10, floor, { color: D.ejes })
  for (const [i, { n, amplitude, color }] of HARMONICS.entries()) {
    // The tallest bar is 66 · 4/π ≈ 84, which fits in the 96 between the floor and the top of the
    // frame at its starting height of 122.
    const height = 66 * amplitude * come(i)
    vtBox(ctx, place(n) - 19, floor - height, 38, height, { r: 3, fill: color })
  }
  vtDrawTex(ctx, 'b_n=\\frac{4}{n\\pi}\\quad(n\\text{ impar})', x + w - 20, y + 46, {
    size: 22,
    color: D.tinta,
    align: 'right',
    a: come(4),
  })
}

/** Each harmonic turns at the tip of the one before; the height of the last tip writes the wave. */
function drawEpicycles(ctx: Ctx, [x, y, w, h]: Rect, phase: number) {
  // The five radii add up to about 105, so from a centre at x + 114 the tip reaches x + 219 at
  // most and stays left of the pen. A larger unit or more harmonics would need a new layout.
  const [unit, middle, pen] = [46, y + h / 2 + 8, x + 226]
  vtText(ctx, `${HARMONICS.length} fasores (N = ${N_HARMONICS})`, x + w - 12, y + 18, {
    ...NOTE,
    align: 'right',
  })
  for (const level of [-1, 0, 1])
    vtLine(ctx, pen, middle + unit * level, x + w, middle + unit * level, { color: D.linea })
  let tip: Point = [x + 114, middle]
  for (const { n, amplitude, color } of HARMONICS) {
    // Canvas y grows downwards, so dy is subtracted below. The vertical parts add up to unit ·
    // partialSum(phase), which is why the last tip is level with the start of the wave.
    const [dx, dy] = polarPoint(unit * amplitude, n * phase)
    const next: Point = [tip[0] + dx, tip[1] - dy]
    vtDot(ctx, ...tip, unit * amplitude, { stroke: color, lw: 1.5, a: 0.7 })
    vtArrow(ctx, ...tip, ...next, { color, w: 2, punta: 6 })
    tip = next
  }
  vtLine(ctx, ...tip, pen, tip[1], { color: D.tinta2, w: 1.4, dash: [4, 4] })
  const pace = 26
  // The newest value is at the pen and older ones lie to its right, 26 pixels per radian. The
  // upper limit keeps the wave from reaching back before phase 0 or running past the frame.
  const wave = sampled(
    (ago): Point => [pen + pace * ago, middle - unit * partialSum(phase - ago)],
    0,
    Math.min(phase, (x + w - pen - 4) / pace),
    240,
  )
  trazo(ctx, wave, 1, { color: D.curvas[1] })
  vtDot(ctx, pen, tip[1], 4.5, { fill: D.curvas[1] })
}

function drawGibbs(ctx: Ctx, t: SceneTime) {
  const g = drawDarkPlot(ctx, [898, 166, 322, 300], [-0.16, 1, 0.6, 1.34])
  drawSegment(ctx, g, [0, 1], [1, 1], 1, { color: V.ink, w: 1.5 })
  for (const [i, N] of [9, 19].entries()) {
    const color = [V.p2, V.p4][i]!
    // The peaks are at π/10 and π/20, both about 1.18 high, so the captions read 9.12 and 8.99:
    // the peak nears the jump but hardly drops.
    const { x, y, percent } = gibbsPeak(N)
    const a = t.cue(4, 0.5 + 0.14 * i, 0.05)
    vtPlot(ctx, g, squareWaveSum(N), t.cue(4, 0.4 + 0.15 * i, 0.14), { color, desde: 0, n: 120 })
    vtGraphPoint(ctx, g, x, y, {
      color,
      r: 5,
      texto: `S${subscriptDigits(N)}`,
      colorTxt: color,
      size: 18,
      dx: -10,
      a,
    })
    vtText(ctx, `N = ${N}:  ${percent} % del salto`, CARD.x, 494 + 28 * i, {
      size: 18,
      color,
      align: 'center',
      a,
    })
  }
  drawCardTex(ctx, 'N\\to\\infty:\\quad\\approx\\col{oro}{8.95\\,\\%}', 566, 24, t.linear(4, 0.76, 0.86))
}
