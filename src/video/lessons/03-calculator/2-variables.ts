import { type Ctx, layer, type Point, type Rect, vtRectCenter } from '../../kit/canvas.ts'
import { vtKey } from '../../kit/device/keys.ts'
import { type KeyPress, type TypedSession, typedLine, typingAt, vtKeyDef } from '../../kit/device/presses.ts'
import { drawCalcStage, drawSideCard, drawSideNote } from '../../kit/device/window.ts'
import { drawDarkPlot, vtGraphPoint, vtPlot } from '../../kit/figures/graph.ts'
import { vtDrawTex, vtTexMorph, vtTypeTex } from '../../kit/math/draw.ts'
import { VIDEO_COLORS as V } from '../../kit/palette.ts'
import { highlight } from '../../kit/pointing.ts'
import { drawCalcScreen } from '../../kit/screen/calculators.ts'
import { vtMenu } from '../../kit/screen/controls.ts'
import { answeredLine } from '../../kit/screen/history.ts'
import { vtArrow, vtBox, vtDot } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtEase, vtLerp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'

const VALUE = typedLine('alpha ddx pc 5 enter', [0, 0.08, 0.45], 'a:=5', '5')
const FUNCTION = typedLine(
  'alpha sqrt lpar x rpar pc x sq + 1 enter',
  [1, 0.03, 0.5],
  'f(x):=x^2+1',
  '\\text{Hecho}',
)
const CALL = typedLine('alpha sqrt lpar alpha ddx rpar enter', [2, 0.03, 0.36], 'f(a)', '26')
const STORE = typedLine('5 shift var alpha ddx enter', [4, 0.04, 0.45], '5\\to a', '5')

export const typed: TypedSession = {
  app: 'calculator',
  lines: [
    VALUE,
    FUNCTION,
    CALL,
    { keys: 'var', when: [3, 0.04, 0.12] },
    { keys: 'esc', when: [3, 0.52, 0.6] },
    STORE,
  ],
}

const ENTRIES = [
  [VALUE, 'a guardada'],
  [FUNCTION, 'f(x) definida'],
  [CALL, 'exacto'],
  [STORE, 'a guardada'],
] as const

const [A, F] = ['a = 5', 'f(x) = x^2+1']
const CAPTION = { size: 17, color: V.mut, align: 'center' } as const

export default {
  ch: 'Variables y funciones',
  icono: 'variable',
  app: 'calculator',
  beats: [
    {
      t: 'Para guardar un valor escribe a := 5. Las letras salen con alpha; el signo :=, del súper teclado o del teclado del computador.',
      v: 'Para guardar un valor escribe a, dos puntos, igual, cinco. Las letras salen con alfa; el signo, del súper teclado o del teclado del computador.',
      atLeast: 9,
    },
    {
      t: 'Una función se define igual: f(x) := x² + 1.',
      v: 'Una función se define igual: efe de equis es equis al cuadrado más uno.',
      atLeast: 10,
    },
    {
      t: 'Ya puedes combinarlas: f(a) pone el 5 en lugar de x y da 26.',
      v: 'Ya puedes combinarlas: efe de a pone el cinco en lugar de equis y da veintiséis.',
      atLeast: 9,
    },
    {
      t: 'La tecla var abre tus variables. También las ves sobre la línea de entrada o, si la pantalla es ancha, a la derecha.',
      v: 'La tecla de variables abre su lista. También las ves sobre la línea de entrada o, si la pantalla es ancha, a la derecha.',
    },
    {
      t: 'Con el teclado de la calculadora: escribe el valor, pulsa shift + var (sto→) y luego la letra.',
      v: 'Con el teclado de la calculadora: escribe el valor, pulsa shift, la tecla de variables y luego la letra.',
      atLeast: 9,
    },
  ],

  draw(ctx, t) {
    const { key, entrada } = typingAt(t, typed.lines)
    const ents = ENTRIES.map(([line, tag]) => ({ ...answeredLine(t, line), tag }))
    const chips = [
      [A, t.cue(0, 0.86)],
      [F, t.cue(1, 0.54)],
    ] as const
    // A variable that is stored anew goes to the end of the strip.
    const vars = t.after(4, 0.45) ? chips.toReversed() : chips

    const { hits } = drawCalcStage(ctx, t.p, key, 'Calculadora', (ctx, rect) => {
      const screen = drawCalcScreen(ctx, rect, { ents, entrada, vars })
      const rows = [A, F, 'Borrar una variable'].map((label, i) => `${i + 1}   ${label}`)
      const look = { size: 17, titulo: 'Variables', sel: 0, a: t.span(3, 0.14, 0.56) }
      return { ...screen, menu: vtMenu(ctx, rect[0] + rect[2] - 270, rect[1] + 46, 260, rows, look) }
    })
    drawSideCard(ctx, 250, t.window(0, 1) * t.cue(0, 0.4), 'Variable guardada', () => drawStoring(ctx, t))
    drawSideCard(ctx, 364, t.window(1, 3) * t.cue(1, 0.52), 'Función definida', () => drawFunction(ctx, t))
    drawSideCard(ctx, 290, t.window(4), 'Guardar con sto→', () => drawStoreKey(ctx, t, key))
    if (!hits) return
    const chip = vtRectCenter(hits.variables[0]!)
    drawFlyingFive(ctx, [1082, 250], chip, t.linear(0, 0.72, 0.88))
    drawFlyingFive(ctx, chip, [992, 455], t.linear(2, 0.44, 0.6))
    drawSideNote(ctx, 'Menú «Variables» (var)', 250, [892, 250], t.span(3, 0.22, 0.54))
    layer(ctx, t.window(3, 4) * t.cue(3, 0.6), () => {
      const [[x, y, , h], [last, , w]] = hits.variables as [Rect, Rect]
      highlight(ctx, t, [x, y, last + w - x, h], 1)
      drawSideNote(ctx, 'Tira de variables', 420, [last + w + 4, y + h / 2], 1)
    })
  },
} satisfies Scene

function drawMemoryBox(ctx: Ctx, x: number, y: number) {
  vtBox(ctx, x - 48, y - 48, 96, 96, { fill: V.panel2, stroke: V.oro })
  vtDrawTex(ctx, 'a', x - 38, y - 24, { size: 24, color: V.mut })
}

function drawFive(ctx: Ctx, x: number, y: number, size: number, a = 1) {
  vtDrawTex(ctx, '5', x, y + 0.33 * size, { size, color: V.oro, align: 'center', a })
}

/** On a dark disc, as it crosses the light screen. */
function drawFlyingFive(ctx: Ctx, from: Point, to: Point, flight: number) {
  const way = vtEase(flight)
  const [x, y] = [vtLerp(from[0], to[0], way), vtLerp(from[1], to[1], way) - 60 * Math.sin(Math.PI * way)]
  layer(ctx, 10 * Math.min(flight, 1 - flight), () => {
    vtDot(ctx, x, y, 20, { fill: V.bg, stroke: V.oro })
    drawFive(ctx, x, y, 28)
  })
}

function drawStoring(ctx: Ctx, t: SceneTime) {
  const drop = t.ramp(0, 0.48, 0.62)
  drawMemoryBox(ctx, 1082, 256)
  drawFive(ctx, 1082, vtLerp(176, 258, drop), 60, 3 * drop)
  vtText(ctx, 'a guardada', 1082, 338, { ...CAPTION, a: t.cue(0, 0.6) })
}

function drawFunction(ctx: Ctx, t: SceneTime) {
  vtDrawTex(ctx, 'f(x)=x^2+1', 1082, 208, { size: 28, align: 'center' })
  const plot = drawDarkPlot(ctx, [950, 228, 264, 190], [-6, 6, -5, 36], { targetPx: 48, letra: 13 })
  vtPlot(ctx, plot, (x) => x * x + 1, t.ramp(1, 0.6, 0.9))
  vtGraphPoint(ctx, plot, 5, 26, { texto: '(5, 26)', dx: -66, dy: -8, a: t.cue(2, 0.8) })
  const look = { size: 28 }
  layer(ctx, t.cue(2, 0.38), () => {
    vtTexMorph(ctx, 'f(a)', 'f(\\col{oro}{5})', t.linear(2, 0.54, 0.62), 958, 464, { ...look, arco: 0 })
    vtTypeTex(ctx, '=5^2+1=\\col{oro}{26}', t.linear(2, 0.64, 0.8), 1020, 464, look)
  })
}

function drawStoreKey(ctx: Ctx, t: SceneTime, { tecla, prensa }: KeyPress) {
  const flight = t.ramp(4, 0.56, 0.76)
  vtKey(ctx, vtKeyDef('var')!, [966, 184, 96, 60], { shift: 1, prensa: tecla === 'var' ? prensa : 0 })
  vtText(ctx, 'shift + var', 1084, 214, { size: 19, color: V.shift })
  drawMemoryBox(ctx, 1156, 320)
  drawFive(ctx, 984, 322, 56, 0.35)
  vtArrow(ctx, 1018, 320, 1094, 320, { p: t.ramp(4, 0.46, 0.56), color: V.oro })
  drawFive(ctx, vtLerp(984, 1156, flight), 322 - 40 * Math.sin(Math.PI * flight), 56)
  vtText(ctx, A, 1156, 390, { ...CAPTION, a: t.cue(4, 0.76) })
}
