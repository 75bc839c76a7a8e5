/*
 * Plays a scene in which a derivative and then an integral are typed into the notebook and
 * explained step by step. Both lines carry their keys, timing and worked steps, and those same
 * steps feed the notebook, the cards and the counts in the card titles. `draw` puts the notebook
 * stage down first, because the highlights need the rectangles it returns, and then lays cards
 * over it beat by beat. Two helpers enlarge one idea each: the product rule, and the two rounds of
 * integration by parts.
 */
import { type Ctx, layer } from '../../kit/canvas.ts'
import type { TypedLine, TypedSession } from '../../kit/device/presses.ts'
import { drawSideCard } from '../../kit/device/window.ts'
import { vtDrawTex, vtTexMorph, vtTypeTex } from '../../kit/math/draw.ts'
import { VIDEO_COLORS as V } from '../../kit/palette.ts'
import { highlight } from '../../kit/pointing.ts'
import { vtLine } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import type { SceneTime } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { DERIVATIVE, drawNotebookStage, drawSteps, drawWideCard } from './notebook.ts'

/**
 * The same derivative as in the notebook module, with this scene's keys and time written over it.
 * Here enter is part of the line, so the typing runs through to the answer.
 */
const PRODUCT = { ...DERIVATIVE, keys: 'ddx x sq sin x enter', when: [0, 0.25, 0.9] } satisfies TypedLine

/**
 * The order of the steps matters: each round takes three entries (choose, find, integrate by
 * parts), and two closing steps follow. `drawRounds` picks its formulas by that stride of three.
 */
const INTEGRAL = {
  keys: 'shift ddx x sq sin x enter',
  when: [3, 0.02, 0.36],
  input: '\\int x^2\\sin(x)\\,dx',
  result: '2x\\sin x+(2-x^2)\\cos x+C',
  steps: [
    ['Elegir u y dv (1.ª vez)', 'u=x^2,\\quad dv=\\sin x\\,dx'],
    ['Hallar du y v', 'du=2x\\,dx,\\quad v=-\\cos x'],
    ['Integración por partes', '\\int x^2\\sin x\\,dx=-x^2\\cos x+\\int 2x\\cos x\\,dx'],
    ['Elegir u y dv (2.ª vez)', 'u=2x,\\quad dv=\\cos x\\,dx'],
    ['Hallar du y v', 'du=2\\,dx,\\quad v=\\sin x'],
    ['Integración por partes', '=2x\\sin x-x^2\\cos x-\\int 2\\sin x\\,dx'],
    ['Integral inmediata', '=-x^2\\cos x+2x\\sin x+2\\cos x+C'],
    ['Simplificar', '=2x\\sin x+(2-x^2)\\cos x+C'],
  ],
} satisfies TypedLine

/**
 * This order also fixes the indices in `draw`: entry 0 is the derivative and entry 1 the integral.
 */
export const typed: TypedSession = { app: 'cas', lines: [PRODUCT, INTEGRAL] }

export default {
  ch: 'Derivadas e integrales paso a paso',
  icono: 'footprints',
  app: 'cas',
  beats: [
    {
      t: 'Pulsa d/dx, escribe x² sin x dentro del paréntesis y pulsa enter.',
      v: 'Pulsa la tecla de derivada, escribe equis al cuadrado por seno de equis dentro del paréntesis y pulsa énter.',
    },
    { t: 'La derivada sale simplificada, y la acompañan sus cuatro pasos.', atLeast: 7 },
    { t: 'La regla del producto deriva un factor cada vez; al final se saca el factor común.', atLeast: 9 },
    {
      t: 'Con shift + d/dx escribes una integral. Esta se resuelve por partes, dos veces.',
      v: 'Con shift y la misma tecla escribes una integral. Esta se resuelve por partes, dos veces.',
      atLeast: 12,
    },
    {
      t: 'Son ocho pasos, como los escribirías en el cuaderno, hasta la constante de integración.',
      atLeast: 11,
    },
  ],

  draw(ctx, t) {
    const hits = drawNotebookStage(ctx, t, typed.lines)
    // The optional chaining covers moments when the stage returns nothing or the entry is not on
    // the screen yet; `highlight` then receives `undefined` as its target.
    highlight(ctx, t, hits?.ents[0]?.resultado, t.span(1, 0.05, 0.36))
    highlight(ctx, t, hits?.ents[0]?.pasos, t.span(1, 0.42, 0.96))
    // Frames the steps button until 0.14, the moment at which the wide card with the eight steps
    // begins to come in.
    highlight(ctx, t, hits?.ents[1]?.pasos, t.span(4, 0.02, 0.14))
    drawSideCard(
      ctx,
      364,
      t.window(1, 2) * t.cue(1, 0.36),
      `Ver pasos (${PRODUCT.steps.length})`,
      (ctx, rect) => drawSteps(ctx, rect, PRODUCT.steps, t.linear(1, 0.4, 0.86), { size: 17 }),
    )
    drawWideCard(ctx, t.window(2, 3), 'Paso 3 · Regla del producto', () => drawProductRule(ctx, t))
    drawSideCard(ctx, 364, t.window(3, 4) * t.cue(3, 0.42), 'Integración por partes', () =>
      drawRounds(ctx, t),
    )
    drawWideCard(ctx, t.cue(4, 0.14, 0.04), `Ver pasos (${INTEGRAL.steps.length})`, () => {
      vtDrawTex(ctx, INTEGRAL.input, 1206, 196, { size: 26, color: V.oro, align: 'right' })
      drawSteps(ctx, [322, 176, 892, 400], INTEGRAL.steps, t.linear(4, 0.18, 0.86), { indent: 290 })
    })
  },
} satisfies Scene

function drawProductRule(ctx: Ctx, t: SceneTime) {
  const look = { size: 44, align: 'center' } as const
  const derived = (tex: string) => `\\col{oro}{${tex}}`
  // Both ends of the morph are built here, so they share the keys `f`, `g` and `h` and an
  // identical middle part. Only the gold derivatives differ: `(x^2)'` becomes `2x` and `(\sin x)'`
  // becomes `\cos x`.
  const sum = (first: string, second: string) =>
    `\\k{f}{${derived(first)}}\\,\\k{g}{\\sin x+x^2}\\,\\k{h}{${derived(second)}}`
  vtDrawTex(ctx, "(f\\cdot g)'=f'\\cdot g+f\\cdot g'", 1210, 164, { size: 24, color: V.mut, align: 'right' })
  vtDrawTex(ctx, "(x^2\\sin x)'", 766, 254, look)
  vtTexMorph(
    ctx,
    `=${sum("(x^2)'", "(\\sin x)'")}`,
    `=${sum('2x', '\\cos x')}`,
    t.linear(2, 0.36, 0.54),
    766,
    344,
    {
      ...look,
      a: t.cue(2, 0.08),
    },
  )
  // Waits until the morph has ended at 0.54. Taking `x` out of `2x\sin x+x^2\cos x` leaves `x\cos
  // x+2\sin x`, and the factor taken out is written in gold.
  layer(ctx, t.cue(2, 0.64), () => {
    vtLine(ctx, 318, 404, 1214, 404)
    vtText(ctx, 'Paso 4 · Simplificar', 318, 434, { size: 18, w: 600, color: V.acento })
    vtTypeTex(ctx, `=${derived('x')}(x\\cos x+2\\sin x)`, t.linear(2, 0.68, 0.84), 766, 516, look)
  })
}

function drawRounds(ctx: Ctx, t: SceneTime) {
  vtDrawTex(ctx, '\\int u\\,dv=u\\,v-\\int v\\,du', 1082, 212, { size: 23, align: 'center' })
  for (const round of [0, 1])
    layer(ctx, t.cue(3, 0.54 + 0.18 * round), () => {
      const y = 268 + 110 * round
      // Skips three steps per round and takes the next two: round 0 reads steps 0 and 1, round 1
      // reads 3 and 4. Index 1 of a step is its formula, index 0 its title.
      const [chosen, found] = INTEGRAL.steps.slice(3 * round)
      vtText(ctx, `${round + 1}.ª vez`, 950, y, { size: 16, color: V.mut })
      vtDrawTex(ctx, chosen![1], 950, y + 36, { size: 21 })
      // Comes 0.08 after the choice above it, at 0.62 and 0.80, so `u` and `dv` can be read before
      // `du` and `v` follow from them.
      vtDrawTex(ctx, found![1], 950, y + 70, { size: 21, color: V.oro, a: t.cue(3, 0.62 + 0.18 * round) })
    })
}
