import { app } from '../kit/apps.ts'
import { type Ctx, layer } from '../kit/canvas.ts'
import { tinted, vtChip, vtTitledCard } from '../kit/cards.ts'
import { type TypedSession, typingAt } from '../kit/device/presses.ts'
import { drawCalcStage } from '../kit/device/window.ts'
import { vtDrawTex, vtTexMorph } from '../kit/math/draw.ts'
import { VIDEO_COLORS as V } from '../kit/palette.ts'
import { highlight } from '../kit/pointing.ts'
import { drawCasScreen } from '../kit/screen/calculators.ts'
import { vtText } from '../kit/text.ts'
import type { SceneTime } from '../kit/timing.ts'
import { DERIVATIVE } from '../lessons/04-cas/notebook.ts'
import type { Scene } from '../scene.ts'
import { reelTitle } from './title.ts'

const { input, result, steps } = DERIVATIVE

export const typed: TypedSession = {
  app: 'cas',
  lines: [{ keys: 'ddx x sq sin x enter', when: [0, 0.02, 0.42], input, result }],
}

/** The derivative on its way to the result; the terms of the sum change places as x is taken out. */
const PRODUCT = '\\frac{d}{dx}\\left(\\k{even}{x^2}\\,\\k{odd}{\\sin x}\\right)'
const SUM = '\\k{odd}{2}\\k{out}{x}\\,\\k{odd}{\\sin x}+\\k{even}{x^2\\cos x}'
const FACTORED = '\\k{out}{x}\\left(\\k{even}{x\\cos x}+\\k{odd}{2\\sin x}\\right)'

export default {
  ch: 'Cálculo simbólico exacto',
  icono: 'sigma',
  app: 'cas',
  beats: [
    {
      t: 'Escribe una derivada como en tu cuaderno y recibe la respuesta exacta, ya simplificada.',
      atLeast: 12,
    },
    { t: 'Y no solo el resultado: ves cada paso, con la regla que se usó.', atLeast: 6 },
  ],

  draw(ctx, t) {
    const { key, entrada } = typingAt(t, typed.lines)
    const ents = [
      {
        e: input,
        r: result,
        a: t.cue(0, 0.42, 0.05),
        pr: t.cue(0, 0.47),
        pasos: steps.length,
        acciones: true,
      },
    ]

    reelTitle(ctx, t)
    const { hits } = drawCalcStage(
      ctx,
      t.p,
      key,
      app('cas').nombre,
      (ctx, rect) => drawCasScreen(ctx, rect, { ents, entrada }),
      { x: 120, ventana: [388, 126, 772, 464], lupa: [726, 330] },
    )
    if (hits) highlight(ctx, t, hits.ents[0]!.pasos, t.window(1) * (1 - t.cue(1, 0.7)))
    drawRuleCard(ctx, t)
    drawStepsCard(ctx, t)
  },
} satisfies Scene

function drawRuleCard(ctx: Ctx, t: SceneTime) {
  const [title, rule, from, to, progress] = t.after(0, 0.78)
    ? (['Simplificar', '\\text{factor común }x', SUM, FACTORED, t.linear(0, 0.8, 0.9)] as const)
    : ([
        'Regla del producto',
        "(f\\cdot g)'=f'\\cdot g+f\\cdot g'",
        PRODUCT,
        SUM,
        t.linear(0, 0.62, 0.71),
      ] as const)
  vtTitledCard(ctx, [416, 332, 716, 172], title, t.cue(0, 0.55, 0.05) * (1 - t.cue(1, 0, 0.05)), () => {
    vtDrawTex(ctx, rule, 1112, 367, { size: 22, color: V.mut, align: 'right' })
    vtTexMorph(ctx, from, to, progress, 774, 452, { size: 46, align: 'center' })
  })
}

function drawStepsCard(ctx: Ctx, t: SceneTime) {
  vtTitledCard(ctx, [404, 326, 740, 249], 'Pasos', t.cue(1, 0.04), () => {
    vtChip(ctx, 'Exacto', 1124, 354, { ...tinted(V.oro), size: 16, right: true })
    for (const [i, [rule, formula]] of steps.entries()) {
      const y = 396 + 48 * i
      layer(ctx, t.cue(1, 0.1 + 0.16 * i, 0.12), () => {
        vtText(ctx, `${i + 1}. ${rule}`, 424, y, { size: 20, color: V.mut })
        vtDrawTex(ctx, formula, 680, y + 8, { size: 28, color: i === steps.length - 1 ? V.oro : V.ink })
      })
    }
  })
}
