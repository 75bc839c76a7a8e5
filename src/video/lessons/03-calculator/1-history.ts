import { type Ctx, layer, scaled } from '../../kit/canvas.ts'
import { tinted, vtChip } from '../../kit/cards.ts'
import { vtKey } from '../../kit/device/keys.ts'
import {
  type KeyPress,
  type TypedLine,
  type TypedSession,
  typedLine,
  typingAt,
  vtKeyDef,
} from '../../kit/device/presses.ts'
import { drawCalcStage, drawSideCard } from '../../kit/device/window.ts'
import { vtDrawTex, vtTexMorph, vtTypeTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { highlight } from '../../kit/pointing.ts'
import { drawCalcScreen } from '../../kit/screen/calculators.ts'
import { vtArrow, vtBox } from '../../kit/shapes.ts'
import { vtMeasure, vtText, vtTextBlock } from '../../kit/text.ts'
import { type SceneTime, vtClamp, vtRamp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'

const DECIMAL = '2.82842712475'

const SUM = typedLine(
  'frac 1 down 3 right + frac 1 down 6 right enter',
  [1, 0.03, 0.4],
  '\\frac{1}{3}+\\frac{1}{6}',
  '\\frac{1}{2}',
)

const ROOT = typedLine('sqrt 8 right enter', [2, 0.03, 0.3], '\\sqrt{8}', '2\\sqrt{2}')

export const typed: TypedSession = {
  app: 'calculator',
  lines: [
    SUM,
    ROOT,
    { keys: 'sd', when: [3, 0, 0.08], result: DECIMAL },
    { keys: 'sd', when: [4, 0.2, 0.32], result: ROOT.result },
  ],
}

/** What was calculated before the lesson begins. */
const EARLIER = [
  { e: '7\\cdot8', r: '56' },
  { e: '12^2', r: '144' },
]

/** Keys that are only shown, and the earlier line that is chosen after each of them. */
const HISTORY_KEYS: TypedLine = { keys: 'up up down ans', when: [0, 0.4, 0.9] }
const CHOSEN = [-1, 1, 0, 1, -1]

export default {
  ch: 'Historial y resultados exactos',
  icono: 'calculator',
  app: 'calculator',
  beats: [
    {
      t: 'Todo lo que calculas queda en el historial: ▲ y ▼ lo recorren, y ans trae el último resultado.',
      v: 'Todo lo que calculas queda en el historial: las flechas lo recorren, y la tecla de respuesta trae el último resultado.',
    },
    {
      t: 'Escribe 1/3 + 1/6 y pulsa enter: la respuesta es exacta, 1/2, con su decimal debajo.',
      v: 'Escribe un tercio más un sexto y pulsa énter: la respuesta es exacta, un medio, con su decimal debajo.',
      atLeast: 10,
    },
    {
      t: 'Las raíces también se simplifican: √8 es 2√2.',
      v: 'Las raíces también se simplifican: la raíz de ocho es dos por la raíz de dos.',
      atLeast: 7,
    },
    {
      t: 'La tecla S⇔D pasa el resultado a decimal, redondeado a 12 cifras significativas.',
      v: 'Esta tecla pasa el resultado a decimal, redondeado a doce cifras significativas.',
    },
    { t: 'Púlsala otra vez y vuelve la forma exacta: no se pierde nada.', atLeast: 6 },
  ],

  draw(ctx, t) {
    const { key, entrada } = typingAt(t, [HISTORY_KEYS, ...typed.lines])
    const cascade = t.linear(3, 0.04, 0.32) * (1 - t.ramp(4, 0.3, 0.6))
    const flip = t.ramp(3, 0.03, 0.1) * (1 - t.ramp(4, 0.28, 0.38))
    const exact = 1 - vtClamp(3 * cascade)
    const ents = [
      ...EARLIER,
      {
        e: SUM.input,
        r: SUM.result,
        a: t.cue(1, 0.4),
        pr: t.cue(1, 0.44),
        tag: 'exacto',
        linea: '≈ 0.5',
        pl: t.cue(1, 0.58),
      },
      {
        e: ROOT.input,
        r: ROOT.result,
        dib: (ctx: Ctx, right: number, baseline: number) => drawDecimalCascade(ctx, right, baseline, cascade),
        a: t.cue(2, 0.3),
        pr: t.cue(2, 0.34),
        placa: exact,
        tag: 'exacto',
        pt: exact,
        linea: `≈ ${DECIMAL}`,
        pl: t.cue(2, 0.42) * exact,
      },
    ]

    const { hits } = drawCalcStage(ctx, t.p, key, 'Calculadora', (ctx, rect) =>
      drawCalcScreen(ctx, rect, { ents, entrada, pModo: flip }),
    )
    const presses = 4 * t.linear(0, 0.4, 0.9)
    highlight(ctx, t, hits?.ents[CHOSEN[Math.round(presses)]!]?.rect, t.window(0))
    highlight(ctx, t, hits?.ents[2]?.tag, t.window(1, 2) * t.cue(1, 0.55))
    highlight(ctx, t, hits?.ents[2]?.linea, t.window(1, 2) * t.cue(1, 0.75))
    highlight(ctx, t, hits?.modo, t.window(3) * t.cue(3, 0.06) * (1 - t.cue(4, 0.8)))

    drawSideCard(ctx, 230, t.window(0, 1) * t.cue(0, 0.1), 'Historial', () => drawHistoryKeys(ctx, key))
    drawSideCard(ctx, 230, t.window(1, 2) * t.cue(1, 0.46), 'Fracción exacta', () => {
      vtTypeTex(ctx, `${SUM.input}=\\frac{2}{6}+\\frac{1}{6}`, t.linear(1, 0.5, 0.7), 1082, 220, {
        size: 30,
        align: 'center',
      })
      vtTypeTex(ctx, `=\\frac{3}{6}=\\col{oro}{${SUM.result}}`, t.linear(1, 0.72, 0.88), 1082, 306, {
        size: 30,
        align: 'center',
      })
    })
    drawSideCard(ctx, 190, t.window(2, 3) * t.cue(2, 0.38), 'Raíz simplificada', () => drawRoot(ctx, t))
    drawSideCard(ctx, 220, t.window(3, 4) * t.cue(3, 0.3), 'Redondeo a 12 cifras', () => drawRounding(ctx, t))
    drawSideCard(ctx, 190, t.window(4) * t.cue(4, 0.04), 'S⇔D alterna', () => drawBothForms(ctx, flip))
  },
} satisfies Scene

const CAPTION = { size: 17, color: V.mut, align: 'center' } as const

/** The exact root swells and fades, and the digits of its decimal drop into its place. */
function drawDecimalCascade(ctx: Ctx, right: number, baseline: number, q: number) {
  const size = 27.6
  const gone = vtClamp(3 * q)
  scaled(ctx, [right, baseline], 1 + 0.35 * gone, () =>
    vtDrawTex(ctx, ROOT.result, right, baseline, { size, color: D.tinta, align: 'right', a: 1 - gone }),
  )
  for (const [i, digit] of [...DECIMAL].entries()) {
    const landed = vtRamp(q, 0.15 + 0.045 * i, 0.32 + 0.045 * i)
    const x = right - vtMeasure(ctx, DECIMAL.slice(i), size, 400, FUENTES.mat)
    vtDrawTex(ctx, digit, x, baseline - 24 * (1 - landed), {
      size,
      color: landed < 1 ? D.igual : D.tinta,
      a: landed,
    })
  }
}

function drawHistoryKeys(ctx: Ctx, { tecla, prensa }: KeyPress) {
  const keys = { up: [950, 188, 52, 50], down: [1008, 188, 52, 50], ans: [950, 270, 110, 58] } as const
  for (const [id, rect] of Object.entries(keys))
    vtKey(ctx, vtKeyDef(id)!, rect, { prensa: id === tecla ? prensa : 0 })
  vtTextBlock(ctx, 'recorren el historial', 1078, 202, 130)
  vtTextBlock(ctx, 'trae el último resultado', 1078, 288, 130)
}

function drawRoot(ctx: Ctx, t: SceneTime) {
  const split = '\\sqrt{4\\cdot2}'
  const look = { size: 50, align: 'center' } as const
  if (t.after(2, 0.68))
    vtTexMorph(ctx, split, '\\k{out}{2}\\sqrt{2}', t.linear(2, 0.7, 0.86), 1082, 236, {
      ...look,
      nuevo: V.oro,
    })
  else vtTexMorph(ctx, ROOT.input, split, t.linear(2, 0.48, 0.64), 1082, 236, look)
  vtText(ctx, '√4 = 2 sale de la raíz', 1082, 284, { ...CAPTION, a: t.cue(2, 0.76) })
}

function drawRounding(ctx: Ctx, t: SceneTime) {
  const digits = { size: 24, font: FUENTES.mono }
  const kept = DECIMAL.slice(0, -1)
  const step = vtMeasure(ctx, '0', digits.size, 400, digits.font)
  const x = 958 + kept.length * step
  vtText(ctx, kept, 958, 196, digits)
  vtText(ctx, '4', x, 196, { ...digits, color: V.oro })
  vtText(ctx, '619…', x + step, 196, { ...digits, color: V.mut })
  vtBox(ctx, x + step, 210, step, 3, { r: 0, fill: V.oro, a: t.cue(3, 0.45) })
  vtArrow(ctx, x + step / 2, 218, x + step / 2, 252, { p: t.ramp(3, 0.5, 0.62), color: V.oro, punta: 11 })
  layer(ctx, t.cue(3, 0.6), () => {
    vtText(ctx, kept, 958, 272, digits)
    vtText(ctx, DECIMAL.at(-1)!, x, 272, { ...digits, w: 600, color: V.oro })
    vtText(ctx, '12 cifras significativas', 1082, 316, CAPTION)
  })
}

function drawBothForms(ctx: Ctx, flip: number) {
  const pill = (on: boolean) => ({ ...tinted(on ? V.oro : V.mut), size: 16, center: true })
  vtChip(ctx, 'EXACTO', 1000, 200, pill(flip < 0.5))
  vtChip(ctx, 'APROX', 1160, 200, pill(flip >= 0.5))
  vtArrow(ctx, 1064, 193, 1100, 193, { color: V.mut, w: 2, punta: 9 })
  vtArrow(ctx, 1100, 207, 1064, 207, { color: V.mut, w: 2, punta: 9 })
  vtDrawTex(ctx, ROOT.result, 1000, 274, { size: 34, align: 'center', a: 1 - 0.6 * flip })
  vtDrawTex(ctx, DECIMAL, 1152, 270, { size: 21, align: 'center', a: 0.4 + 0.6 * flip })
}
