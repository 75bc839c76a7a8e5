/*
 * Plays a scene of four commands, the Laplace transform, its inverse, the Z transform and a
 * differential equation, and closes with a plot of the last solution. Each run holds its typed
 * fields and its answer; `RUNS` feeds both the exported key session and the notebook stage. Wide
 * cards then cover the stage when an answer needs explaining, and they read the formulas and steps
 * back from the runs. The curves are computed separately from the formula strings, so a changed
 * example has to be changed in both.
 */
import type { Ctx, Point } from '../../kit/canvas.ts'
import type { TypedSession } from '../../kit/device/presses.ts'
import { drawSideNote } from '../../kit/device/window.ts'
import { drawDarkPlot, vtPlot } from '../../kit/figures/graph.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { VIDEO_COLORS as V } from '../../kit/palette.ts'
import { trazo, vtArrow, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtEase, vtLerp, vtRamp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { commandRun, drawNotebookStage, drawSteps, drawWideCard, linesOf } from './notebook.ts'

/**
 * Used as the result of the transform, the input of the inverse and the label in their shared
 * panel, so the way there and the way back show the same formula.
 */
const IMAGE = '\\frac{2}{s^2+4}'
/**
 * Meets both conditions: at 0 it gives 4/4 = 1, and its slope there is -1/4 + 2/8 = 0.
 * `drawResonance` plots the same expression in code.
 */
const SOLUTION = 'y=\\frac{(4-x)\\cos 2x}{4}+\\frac{\\sin 2x}{8}'

/**
 * The keys and `value` describe one text: the sin key brings its own opening parenthesis, so only
 * the closing one is pressed, and shift with theta gives the `t`.
 */
const LAPLACE = commandRun(
  'laplace',
  [0, 0.03, 0.21],
  [{ keys: 'sin 2 shift theta rpar', value: 'sin(2t)', when: [0, 0.23, 0.38] }],
  {
    when: [0, 0.4, 0.44],
    input: '\\mathcal{L}\\left\\{\\sin 2t\\right\\}',
    result: IMAGE,
    steps: [
      ['Transformada del seno', '\\frac{\\omega}{s^2+\\omega^2}'],
      ['Sustituir ω = 2', IMAGE],
    ],
  },
)

const INVERSE = commandRun(
  'ilaplace',
  [1, 0.02, 0.2],
  [{ keys: '2 / lpar alpha 7 sq + 4 rpar', value: '2/(s^2+4)', when: [1, 0.22, 0.44] }],
  {
    when: [1, 0.46, 0.5],
    input: `\\mathcal{L}^{-1}\\left\\{${IMAGE}\\right\\}`,
    result: '\\sin 2t',
    steps: [
      ['Reconocer la forma', '\\omega=2'],
      ['Leer la tabla al revés', '\\sin 2t'],
    ],
  },
)

/**
 * The final `alpha rpar` types the exponent `n`; the parenthesis of the base was already closed
 * before `pow`. The steps sum a geometric series of ratio 1/(2z), giving 1/(1 - 1/(2z)) = 2z/(2z -
 * 1).
 */
const Z = commandRun(
  'ztrans',
  [2, 0.02, 0.2],
  [{ keys: 'lpar 1 / 2 rpar pow alpha rpar', value: '(1/2)^n', when: [2, 0.22, 0.42] }],
  {
    when: [2, 0.44, 0.48],
    input: '\\mathcal{Z}\\left\\{\\left(\\frac{1}{2}\\right)^n\\right\\}',
    result: '\\frac{2z}{2z-1}',
    steps: [
      ['Definición', 'X(z)=\\sum_{n=0}^{\\infty}\\left(\\frac{1}{2}\\right)^n z^{-n}'],
      ['Serie geométrica', 'X(z)=\\frac{1}{1-\\frac{1}{2z}}'],
      ['Simplificar', 'X(z)=\\frac{2z}{2z-1}'],
    ],
  },
)

/** A field that is filled from the computer's keyboard, which has the prime. */
const written = (text: string) => ({ text, value: text })

/**
 * The tab at the start of the second field moves on from the first. Putting the trial solution
 * into the equation leaves -4A = 1 and 4B = 0, hence A = -1/4; the condition on the slope, 2·C₂ -
 * 1/4 = 0, then gives C₂ = 1/8.
 */
const ODE = commandRun(
  'edo',
  [3, 0.02, 0.22],
  [
    { keys: '', ...written("y''+4y=sin(2x)"), when: [3, 0.25, 0.48] },
    { keys: 'tab', ...written("y(0)=1, y'(0)=0"), when: [3, 0.58, 0.84] },
  ],
  {
    when: [3, 0.94, 0.99],
    input: "y''+4y=\\sin 2x,\\;y(0)=1,\\;y'(0)=0",
    result: SOLUTION,
    steps: [
      ['Ecuación característica', 'r^2+4=0\\;\\Rightarrow\\;r=\\pm2i'],
      ['Solución homogénea', 'y_h=C_1\\cos 2x+C_2\\sin 2x'],
      ['Forma de la particular', 'y_p=x(A\\cos 2x+B\\sin 2x)'],
      ['Hallar A y B', 'A=-\\frac{1}{4},\\quad B=0'],
      ['Solución general', 'y=C_1\\cos 2x+C_2\\sin 2x-\\frac{x\\cos 2x}{4}'],
      ['Constantes', 'C_1=1,\\quad C_2=\\frac{1}{8}'],
      ['Solución', SOLUTION],
    ],
  },
)

const RUNS = [LAPLACE, INVERSE, Z, ODE]

export const typed: TypedSession = { app: 'cas', lines: RUNS.flatMap(linesOf) }

export default {
  ch: 'Transformadas y ecuaciones diferenciales',
  icono: 'audio-waveform',
  app: 'cas',
  beats: [
    {
      t: 'Transformadas › «Laplace» lleva una función de t a una función de s: sin 2t se convierte en 2/(s² + 4).',
      v: 'La transformada de Laplace lleva una función de te a una función de ese: el seno de dos te se convierte en dos entre la suma de ese al cuadrado y cuatro.',
      atLeast: 15,
    },
    {
      t: '«Laplace inversa» hace el camino de vuelta y recupera el seno.',
      v: 'Laplace inversa hace el camino de vuelta y recupera el seno.',
      atLeast: 12,
    },
    {
      t: 'Para sucesiones está «Transformada Z»: con (1/2)ⁿ suma una serie geométrica.',
      v: 'Para sucesiones está la transformada zeta: con las potencias de un medio, suma una serie geométrica.',
      atLeast: 13,
    },
    {
      t: 'En «Ecuación diferencial» escribe las derivadas con primas y, debajo, las condiciones iniciales.',
      v: 'En Ecuación diferencial escribe las derivadas con primas y, debajo, las condiciones iniciales.',
      atLeast: 12,
    },
    {
      t: 'Siete pasos llevan de la ecuación característica a la solución que cumple tus condiciones.',
      atLeast: 11,
    },
    { t: 'Aquí hay resonancia: tras un primer descenso, la oscilación crece sin límite.', atLeast: 8 },
  ],

  draw(ctx, t) {
    const steps = ODE.answer.steps!
    // The list of plain lines is empty because everything in this scene is entered through command
    // forms.
    drawNotebookStage(ctx, t, [], RUNS)
    // The card comes in at 0.55, after the answer at 0.44, and the curve starts to fly at 0.62,
    // once the panel can be seen.
    drawWideCard(ctx, t.window(0, 1) * t.cue(0, 0.55, 0.03), 'Transformada de Laplace', () =>
      drawLaplacePanel(ctx, t.linear(0, 0.62, 0.9), false),
    )
    drawWideCard(ctx, t.window(1, 2) * t.cue(1, 0.62, 0.03), 'Laplace inversa', () =>
      drawLaplacePanel(ctx, t.linear(1, 0.67, 0.9), true),
    )
    drawWideCard(ctx, t.window(2, 3) * t.cue(2, 0.6, 0.03), 'Transformada Z', () =>
      drawZTransformPanel(ctx, t),
    )
    // Each note sits level with its field, at 268 and 330, and appears while that field is being
    // typed. Both are gone by 0.92, just before the answer arrives at 0.94.
    drawSideNote(ctx, 'segundo orden: dos primas', 268, [880, 268], t.window(3, 4) * t.span(3, 0.4, 0.92))
    drawSideNote(ctx, 'dos condiciones', 330, [880, 330], t.span(3, 0.76, 0.92))
    drawWideCard(ctx, t.window(4, 5) * t.cue(4, 0.18, 0.04), `Ver pasos (${steps.length})`, () =>
      drawSteps(ctx, [322, 172, 892, 406], steps, t.linear(4, 0.22, 0.86), { indent: 290 }),
    )
    drawWideCard(ctx, t.window(5), 'Resonancia', () => drawResonance(ctx, t))
  },
} satisfies Scene

/** One curve flies onto the other, its left end first. */
function drawLaplacePanel(ctx: Ctx, flight: number, inverse: boolean) {
  const time = drawDarkPlot(ctx, [318, 196, 380, 250], [-0.8, 6.4, -1.35, 1.35], { ejeY: '', ejeX: 't' })
  const image = drawDarkPlot(ctx, [834, 196, 380, 250], [-0.8, 6, -0.12, 0.62], { ejeY: '', ejeX: 's' })
  // Both curves take the same parameter from 0 to 1, which pairs their points for the flight. Here
  // t = 6.4u, so sin 2t becomes sin 12.8u; below, s = 6u turns s² + 4 into 36u² + 4.
  const inTime = (u: number): Point => [time.X(6.4 * u), time.Y(Math.sin(12.8 * u))]
  const inImage = (u: number): Point => [image.X(6 * u), image.Y(2 / (36 * u * u + 4))]
  const [from, to] = inverse ? [inImage, inTime] : [inTime, inImage]
  const along = Array.from({ length: 121 }, (_, i) => i / 120)
  const flying = along.map((u): Point => {
    // Each point travels for 0.55 of the flight and starts up to 0.45 late, depending on `u`. At
    // flight 0.5 the left end is at 0.91 of its way before easing and the right end at 0.09. The
    // argument is below 0 for points still waiting and above 1 for those that have landed.
    const way = vtEase((flight - 0.45 * u) / 0.55)
    return [
      vtLerp(from(u)[0], to(u)[0], way),
      vtLerp(from(u)[1], to(u)[1], way) - 50 * Math.sin(Math.PI * way),
    ]
  })
  // The label of the target curve and the full equation wait for the last fifth of the flight, so
  // the result is not given away early.
  const landed = vtRamp(flight, 0.8, 1)
  const [tail, tip] = inverse ? [814, 718] : [718, 814]
  const { input, result } = (inverse ? INVERSE : LAPLACE).answer
  const look = { size: 26, align: 'center' } as const
  // The source curve stays in place, and a gold copy leaves it. The copy's opacity factor reaches
  // 1 at an eighth of the flight.
  trazo(ctx, along.map(from), 1, { color: V.p1 })
  trazo(ctx, flying, 1, { color: V.oro, a: 8 * flight })
  vtArrow(ctx, tail, 330, tip, 330, { color: V.oro })
  vtDrawTex(ctx, inverse ? '\\mathcal{L}^{-1}' : '\\mathcal{L}', 766, 312, { ...look, color: V.oro })
  vtDrawTex(ctx, 'f(t)=\\sin 2t', 440, 500, { ...look, a: inverse ? landed : 1 })
  vtDrawTex(ctx, `F(s)=${IMAGE}`, 1092, 500, { ...look, a: inverse ? 1 : landed })
  vtDrawTex(ctx, `${input}=${result}`, 766, 536, { ...look, size: 30, color: V.oro, a: landed })
}

function drawZTransformPanel(ctx: Ctx, t: SceneTime) {
  const plot = drawDarkPlot(ctx, [318, 178, 480, 392], [-1.2, 9.6, -0.12, 1.15], { ejeY: '', ejeX: 'n' })
  for (let n = 0; n < 10; n++) {
    // Stems rise one after another, from 0.63 for `n` = 0 to 0.765 for `n` = 9. Height and opacity
    // share `risen`, and the full height halves each time: 1, 0.5, 0.25 and so on.
    const risen = t.cue(2, 0.63 + 0.015 * n, 0.04)
    const top = plot.Y(risen / 2 ** n)
    vtLine(ctx, plot.X(n), plot.Y(0), plot.X(n), top, { color: V.p5, w: 3, a: risen })
    vtDot(ctx, plot.X(n), top, 6, { fill: V.p5, a: risen })
  }
  vtDrawTex(ctx, 'x_n=\\left(\\frac{1}{2}\\right)^n', 640, 270, { size: 30, color: V.p5, align: 'center' })
  drawSteps(ctx, [840, 178, 374, 400], Z.answer.steps!, t.linear(2, 0.66, 0.92))
}

function drawResonance(ctx: Ctx, t: SceneTime) {
  // A sum a·cos + b·sin swings with amplitude hypot(a, b); here a = 1 - x/4 and b = 1/8. It falls
  // from about 1.01 at 0 to 0.125 at x = 4 and then grows to about 5.25 at x = 25, which fits the
  // axis limit of 6.4.
  const envelope = (x: number) => Math.hypot(1 - x / 4, 1 / 8)
  const range = { desde: 0, hasta: 25 }
  vtDrawTex(ctx, SOLUTION, 766, 190, { size: 28, align: 'center' })
  const plot = drawDarkPlot(ctx, [318, 232, 896, 338], [-1.2, 26.2, -6.4, 6.4], { ejeY: '' })
  // The amplitude is drawn with both signs, above and below the axis, and before the solution so
  // that the gold curve lies on top.
  for (const sign of [1, -1])
    vtPlot(ctx, plot, (x) => sign * envelope(x), t.ramp(5, 0.05, 0.25), {
      ...range,
      color: V.mut,
      w: 1.6,
      dash: [6, 6],
    })
  vtText(ctx, 'envolvente', plot.X(19), plot.Y(envelope(19)) - 26, {
    size: 16,
    color: V.mut,
    align: 'center',
    a: t.cue(5, 0.2),
  })
  // Starts at 0.15, while the envelope is still being drawn, and shares its `range` so that both
  // end at the same x.
  vtPlot(ctx, plot, (x) => (1 - x / 4) * Math.cos(2 * x) + Math.sin(2 * x) / 8, t.ramp(5, 0.15, 0.88), {
    ...range,
    color: V.oro,
  })
}
