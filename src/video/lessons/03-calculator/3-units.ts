import { factorial } from '../../../engines/exact/counts.ts'
import { type Ctx, layer, type Point, type Rect } from '../../kit/canvas.ts'
import { tinted, vtCard, vtChip } from '../../kit/cards.ts'
import { type TypedSession, typedLine, typingAt } from '../../kit/device/presses.ts'
import { drawCalcStage, drawSideCard } from '../../kit/device/window.ts'
import { vtDrawTex, vtTexMorph } from '../../kit/math/draw.ts'
import { FUENTES, RAYOS, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { highlight } from '../../kit/pointing.ts'
import { drawCalcScreen } from '../../kit/screen/calculators.ts'
import { answeredLine } from '../../kit/screen/history.ts'
import { trazo, vtDot } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtClamp, vtEase, vtLerp, vtRamp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'

const MANTISSA = '1.24101807021'

const SPEED = typedLine(
  '7 2 alpha log alpha lpar / alpha cos shift var alpha lpar / alpha 7 enter',
  [0, 0.05, 0.56],
  '72\\,\\mathrm{km/h}\\to\\mathrm{m/s}',
  '20\\,\\mathrm{m/s}',
)
const FACTORIAL = typedLine(
  '1 7 1 fact enter',
  [2, 0.03, 0.24],
  '171!',
  `${MANTISSA}\\ldots\\times10^{309}\\;\\text{(310 cifras)}`,
)
const PAIRS = typedLine('shift lim 5 down 2 enter', [4, 0.03, 0.3], '\\binom{5}{2}', '10')

export const typed: TypedSession = { app: 'calculator', lines: [SPEED, FACTORIAL, PAIRS] }

export default {
  ch: 'Unidades y números grandes',
  icono: 'ruler',
  app: 'calculator',
  beats: [
    {
      t: 'Escribe las unidades con alpha y convierte con la flecha de sto→: 72 km/h son 20 m/s.',
      v: 'Escribe las unidades con alfa y convierte con la flecha de guardar: setenta y dos kilómetros por hora son veinte metros por segundo.',
      atLeast: 14,
    },
    { t: 'Debajo aparece la dimensión: una velocidad es una longitud dividida entre un tiempo.' },
    {
      t: 'Los enteros grandes no se desbordan: 171! se calcula completo, con sus 310 cifras.',
      v: 'Los enteros grandes no se desbordan: el factorial de ciento setenta y uno se calcula completo, con sus trescientas diez cifras.',
    },
    {
      t: 'En la pantalla se resume: las doce primeras cifras, la potencia de diez y cuántas tiene en total.',
    },
    {
      t: 'Con shift + lim cuentas combinaciones: de 5 elementos salen 10 parejas, y «Ver pasos» lo explica.',
      v: 'Con shift y la tecla de límite cuentas combinaciones: de cinco elementos salen diez parejas, y los pasos lo explican.',
      atLeast: 11,
    },
  ],

  draw(ctx, t) {
    const { key, entrada } = typingAt(t, typed.lines)
    const ents = [
      { ...answeredLine(t, SPEED), tag: 'unidades', linea: 'longitud · tiempo⁻¹ · L·T⁻¹' },
      { ...answeredLine(t, FACTORIAL), pr: t.cue(3, 0.42), tag: 'exacto', size: 21 },
      { ...answeredLine(t, PAIRS), tag: 'exacto', pasos: 5 },
    ]

    const { hits } = drawCalcStage(ctx, t.p, key, 'Calculadora', (ctx, rect) =>
      drawCalcScreen(ctx, rect, { ents, entrada }),
    )
    drawSideCard(ctx, 200, t.window(0, 1) * t.cue(0, 0.56, 0.04), 'Conversión', () => drawConversion(ctx, t))
    drawSideCard(ctx, 230, t.window(1, 2), 'Dimensión', () => drawDimensions(ctx, t))
    drawSideCard(ctx, 364, t.window(4) * t.cue(4, 0.3), 'Combinaciones de 5 en 2', () => drawPairs(ctx, t))
    if (!hits) return
    const [speed, big, pairs] = hits.ents
    highlight(ctx, t, speed!.linea, t.window(1, 2))
    highlight(ctx, t, big!.resultado, t.window(3, 4) * t.cue(3, 0.58))
    highlight(ctx, t, pairs!.pasos, t.cue(4, 0.84))
    if (t.after(2, 0.26) && !t.after(3, 0.55)) drawFactorialDigits(ctx, t, big!.resultado)
  },
} satisfies Scene

function drawConversion(ctx: Ctx, t: SceneTime) {
  const given = '72\\,\\frac{\\mathrm{km}}{\\mathrm{h}}'
  const inBaseUnits = '72\\cdot\\frac{1000\\,\\mathrm{m}}{3600\\,\\mathrm{s}}'
  const look = { size: 38, align: 'center', nuevo: V.oro } as const
  if (t.after(0, 0.8))
    vtTexMorph(
      ctx,
      inBaseUnits,
      '20\\,\\frac{\\mathrm{m}}{\\mathrm{s}}',
      t.linear(0, 0.8, 0.88),
      1082,
      252,
      look,
    )
  else vtTexMorph(ctx, given, inBaseUnits, t.linear(0, 0.63, 0.7), 1082, 252, look)
}

const DIMENSIONS = [
  ['km', 'longitud', 'L'],
  ['h', 'tiempo', 'T'],
  ['km/h', 'velocidad', 'L\\cdot T^{-1}'],
] as const

function drawDimensions(ctx: Ctx, t: SceneTime) {
  for (const [i, [unit, name, symbol]] of DIMENSIONS.entries())
    layer(ctx, t.cue(1, 0.15 + 0.2 * i), () => {
      const y = 204 + 54 * i
      vtDrawTex(ctx, `\\mathrm{${unit}}`, 950, y + 7, { size: 23 })
      vtText(ctx, name, 1026, y, { size: 17, color: V.mut })
      vtDrawTex(ctx, symbol, 1214, y + 7, { size: 24, color: V.oro, align: 'right' })
    })
}

const COLUMNS = 31
let digits: string | undefined

/** Every digit rains into a grid; then the first twelve fly to the answer, and the rest vanish into its exponent. */
function drawFactorialDigits(ctx: Ctx, t: SceneTime, [left, top, width, height]: Rect) {
  digits ??= String(factorial(171n))
  const rain = t.linear(2, 0.32, 0.86)
  const collapse = t.linear(3, 0.06, 0.52)
  const fallOf = (i: number) =>
    vtClamp(
      (rain - (0.3 * (((i % COLUMNS) * 12) % COLUMNS)) / COLUMNS - 0.062 * Math.floor(i / COLUMNS)) / 0.08,
    )
  const landed = [...digits].filter((_, i) => fallOf(i) === 1).length

  layer(ctx, t.cue(2, 0.26, 0.05) * (1 - t.ramp(3, 0.16, 0.36)), () => {
    vtCard(ctx, 298, 126, 936, 464, 1, { fill: V.bg2 })
    vtDrawTex(ctx, '171!=', 330, 184, { size: 34 })
    vtChip(ctx, `${landed} cifras`, 1204, 172, {
      ...tinted(landed === digits!.length ? V.oro : V.acento),
      right: true,
    })
  })
  for (const [i, digit] of [...digits].entries()) {
    const fall = fallOf(i)
    const kept = i < MANTISSA.length - 1
    const way = vtEase(kept ? collapse : 1.8 * collapse)
    const [x, y] = [340 + 28.4 * (i % COLUMNS), vtLerp(206, 232 + 36 * Math.floor(i / COLUMNS), fall)]
    const goal = kept ? left + 14 + 12.1 * i + (i ? 6.7 : 0) : left + 0.62 * width
    vtText(ctx, digit, vtLerp(x, goal, way), vtLerp(y, top + height / 2, way), {
      size: 22,
      font: FUENTES.mono,
      align: 'center',
      color: kept && collapse ? V.oro : fall < 1 ? V.p6 : V.ink,
      a: Math.min(1, 3 * fall) * (1 - (kept ? vtRamp(collapse, 0.85, 1) : vtRamp(collapse, 0.1, 0.5))),
    })
  }
}

const LETTERS = [...'abcde']
const COUPLES = LETTERS.flatMap((_, i) => LETTERS.flatMap((_, j) => (i < j ? [[i, j] as const] : [])))

function drawPairs(ctx: Ctx, t: SceneTime) {
  const count = COUPLES.length * t.linear(4, 0.38, 0.82)
  const corner = (i: number): Point => [
    1082 + 98 * Math.sin(0.4 * Math.PI * i),
    298 - 98 * Math.cos(0.4 * Math.PI * i),
  ]
  for (const [i, couple] of COUPLES.entries())
    trazo(ctx, couple.map(corner), vtClamp(count - i), { color: RAYOS[i % RAYOS.length] })
  for (const [i, letter] of LETTERS.entries()) {
    vtDot(ctx, ...corner(i), 18, { fill: RAYOS[i] })
    vtText(ctx, letter, ...corner(i), { size: 20, w: 700, color: V.bg, align: 'center' })
  }
  if (count === COUPLES.length) {
    vtDrawTex(ctx, `${PAIRS.input}=\\col{oro}{${count}}`, 1082, 452, { size: 28, align: 'center' })
    return
  }
  const [first, second] = COUPLES[Math.floor(count)]!
  vtText(ctx, `parejas: ${Math.floor(count)}`, 960, 444, { size: 20, color: V.mut })
  vtDrawTex(ctx, `\\{${LETTERS[first]},${LETTERS[second]}\\}`, 1204, 452, { size: 26, align: 'right' })
}
