/*
 * Shows one summing program in three forms: flowchart nodes fly into the editor as blocks, a trace
 * runs over the blocks while a table fills, and the blocks then dissolve into Python.
 * `drawAlgorithmsStage` derives two progress values from the time, `run` for the trace and
 * `translated` for the change to Python, and passes the latter on to the blocks. Block indices tie
 * the parts together: `SUM.blocks`, `COLORS`, the trace, the nodes and the Python lines all count
 * from the same block 0. Nothing is executed; the figures come from a formula.
 */
import { WandSparkles } from 'lucide'
import { app } from '../../kit/apps.ts'
import { type Ctx, layer, type Point, type Rect, scaled } from '../../kit/canvas.ts'
import { vtCard, vtIconBadge, vtTitledCard } from '../../kit/cards.ts'
import { vtAppWindow } from '../../kit/device/window.ts'
import { vtTable } from '../../kit/figures/tables.ts'
import { type Icon, vtIcon } from '../../kit/icons.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V, withAlpha } from '../../kit/palette.ts'
import { vtButton, vtTabRow } from '../../kit/screen/controls.ts'
import { trazo, vtArrow, vtBox, vtLine, vtPolygon } from '../../kit/shapes.ts'
import { vtMeasure, vtText } from '../../kit/text.ts'
import { type SceneTime, vtLerp, vtRamp } from '../../kit/timing.ts'
import { SUM } from './programs.ts'
import { drawPythonLine } from './python-stage.ts'

/**
 * Shared by the flowchart, the table and the column of cards, which take turns in this area.
 */
const SIDE: Rect = [730, 126, 504, 464]
/**
 * Indices into `SUM.blocks`; block 0, the initial assignment, goes without a name. Reordering the
 * blocks means changing these too.
 */
const [LOOP, BODY, RETURN] = [1, 2, 3]
/**
 * One colour per block, by index, so a further block needs a further entry.
 */
const COLORS = [D.acento, D.curvas[3], D.acento, D.malo]
const CODE = { size: 18, w: 400, font: FUENTES.mono, color: D.tinta }

/**
 * The closed form gives 10 for 4 and 5050 for 100, and serves both the table's S column and the
 * final result.
 */
const sumTo = (k: number) => (k * (k + 1)) / 2

/** The turns that are traced; `null` stands for all those between. */
const TURNS = [1, 2, 3, 4, null, SUM.n - 1, SUM.n]
/**
 * The null turn becomes a row of dots; the two rows after it read 99, 4950 and 100, 5050.
 */
const ROWS = TURNS.map((k) => (k ? [String(k), String(sumTo(k))] : ['…', '…']))
/** The blocks in the order in which they run. */
const TRACE = [0, ...TURNS.flatMap(() => [LOOP, BODY]), RETURN]

/**
 * The position in this list sets a card's height on the screen and its moment of entry.
 */
const CARDS: readonly (readonly [Icon, title: string, text: string])[] = [
  ['code', 'Python', 'El mismo algoritmo, listo para copiar o abrir.'],
  [WandSparkles, 'Asistente', 'Arma el programa a partir de lo que le pides.'],
  ['lightbulb', 'Ejemplos', `Una galería para aprender, como «${SUM.title}».`],
  ['footprints', 'Traza', 'Sigue la ejecución paso a paso.'],
]

/** A flowchart becomes blocks, the blocks run, and then they become Python. */
export function drawAlgorithmsStage(ctx: Ctx, t: SceneTime): void {
  const translated = t.ramp(4, 0.06, 0.3)
  const run = t.linear(3, 0.08, 0.76)
  // The trace has 16 steps: the assignment, seven pairs of loop and body, and the return. At `run`
  // 0.5 the step is 8, the body of the fourth turn; at 1 the product is 16, and the minimum holds
  // it at the last index, 15.
  const step = Math.min(TRACE.length - 1, Math.floor(run * TRACE.length))
  vtAppWindow(ctx, [40, 126, 670, 464], {
    app: app('algorithms').nombre,
    dibuja: (ctx, rect) => drawBars(ctx, rect, t),
  })
  vtTitledCard(ctx, SIDE, 'Diagrama', t.window(2, 3), () => drawFlowchart(ctx, t))
  vtTitledCard(ctx, SIDE, 'Tablas · una fila por vuelta del ciclo', t.window(3, 4), () => {
    // Counting the bodies reached so far gives the rows to show: at step 8 there are four, and the
    // fourth is highlighted. A row thus appears when its body runs, not when the loop's head does.
    const turns = TRACE.slice(0, step + 1).filter((block) => block === BODY).length
    vtTable(ctx, ['k', 'S'], ROWS, 842, 196, {
      size: 25,
      anchos: [140, 140],
      filasVisibles: turns,
      resalta: turns - 1,
    })
  })

  layer(ctx, 1 - vtRamp(translated, 0, 0.4), () => drawHead(ctx, t))
  for (const i of SUM.blocks.keys()) drawBlock(ctx, i, t.cue(2, 0.42 + 0.12 * i, 0.11), translated)
  // Hides the outline outside the run, when `step` still points at the first or the last block.
  const running = Number(run > 0 && run < 1)
  // Drawn after the blocks so that the outline lies on top of them.
  vtBox(ctx, ...blockAt(TRACE[step]!), {
    r: 10,
    fill: withAlpha(V.oro, 0.14),
    stroke: V.oro,
    lw: 3,
    a: running,
  })
  layer(ctx, vtRamp(translated, 0.5, 1), () => drawRestOfPython(ctx))
  for (const [i, card] of CARDS.entries()) drawInfoCard(ctx, i, ...card, t.cue(4, 0.2 + 0.17 * i))
}

function drawBars(ctx: Ctx, [x, y, w]: Rect, t: SceneTime) {
  vtIcon(ctx, 'workflow', x + 24, y + 24, 18, D.acento)
  vtText(ctx, `${SUM.name}(n)`, x + 42, y + 25, { ...CODE, w: 600 })
  vtButton(ctx, 'Asistente', x + w - 372, y + 8, { icono: WandSparkles })
  vtButton(ctx, 'Ejemplos', x + w - 246, y + 8, { icono: 'lightbulb' })
  // The press ends at 0.08 of beat 3, exactly where `run` starts.
  const look = {
    icono: 'play',
    primario: true,
    press: t.during(3, 0.05, 0.08),
    resalta: t.during(3, 0, 0.14),
  } as const
  vtButton(ctx, 'Ejecutar', x + w - 120, y + 8, look)
  // The tab changes at 0.04 of beat 4, just ahead of the translation, which begins at 0.06.
  vtTabRow(ctx, x + 8, y + 64, Object.values(app('algorithms').tabs), t.after(4, 0.04) ? 4 : 0)
  vtLine(ctx, x, y + 84, x + w, y + 84, { color: D.linea })
}

/** The program's name, and the call that tries it. */
function drawHead(ctx: Ctx, t: SceneTime) {
  const word = { size: 17, w: 600, color: D.tinta2 }
  vtText(ctx, 'programa', 70, 286, word)
  vtText(ctx, `${SUM.name}(n) → entero`, 160, 286, CODE)
  vtText(ctx, 'probar:', 70, 320, word)
  vtText(ctx, `${SUM.name}(${SUM.n})`, 160, 320, CODE)
  // Held back until 0.78, after the trace has ended at 0.76, so the answer doesn't precede the
  // run.
  layer(ctx, t.cue(3, 0.78), () => {
    vtBox(ctx, 282, 302, 116, 36, { r: 9, fill: withAlpha(V.oro, 0.16), stroke: V.oro })
    vtText(ctx, `= ${sumTo(SUM.n)}`, 340, 321, { ...CODE, size: 24, w: 600, color: D.igual, align: 'center' })
  })
}

function blockAt(i: number): Rect {
  // Indenting takes from the width what it adds on the left, so the right edges line up at 680.
  // Block 2, of depth 1, gets [106, 462, 574, 44].
  const indent = 36 * SUM.blocks[i]!.depth
  return [70 + indent, 354 + 54 * i, 610 - indent, 44]
}

/**
 * Accepts -1 for the title node, which sits at 200; the block nodes follow 84 apart.
 */
const nodeAt = (i: number): Point => [982, 200 + 84 * (i + 1)]
const lineAt = (line: number): Point => [70, 292 + 32 * line]

/** A block flies in from its node of the flowchart; later its text slides into its line of Python. */
function drawBlock(ctx: Ctx, i: number, landed: number, translated: number) {
  const { word, text } = SUM.blocks[i]!
  const color = COLORS[i]!
  const [left, top, w, h] = blockAt(i)
  // `landed` moves the block from its node at 0 to its place in the editor at 1.
  const [x, y] = [vtLerp(nodeAt(i)[0] - 110, left, landed), vtLerp(nodeAt(i)[1] - h / 2, top, landed)]
  // The -10 for a block without a keyword cancels part of the 26 added below, so its text starts
  // 16 from the edge instead of leaving a gap for the pill.
  const pill = word ? vtMeasure(ctx, word, 16, 700) + 20 : -10
  layer(ctx, Math.min(1, 3 * landed) * (1 - vtRamp(translated, 0, 0.4)), () => {
    vtBox(ctx, x, y, vtLerp(280, w, landed), h, { r: 10, fill: D.lcd2, stroke: color, lw: 1.5 })
    // The loop's bar grows down by one block pitch, 54, and so ends level with the bottom of the
    // indented body.
    if (i === LOOP) vtLine(ctx, x + 18, y + h, x + 18, y + h + 54 * landed, { color, w: 3 })
    if (word) vtBox(ctx, x + 14, y + 9, pill, 26, { r: 8, fill: withAlpha(color, 0.16) })
    vtText(ctx, word, x + 24, y + 23, { size: 16, w: 700, color })
  })
  // Two lines, the signature and the docstring, precede the blocks in the Python text, hence the
  // 2.
  const python = SUM.python[i + 2]!
  const [margin, row] = lineAt(i + 2)
  // The line is drawn trimmed, so its leading spaces, eight for the body, are turned into a
  // distance here.
  const indent = vtMeasure(ctx, ' '.repeat(python.search(/\S/)), CODE.size, CODE.w, CODE.font)
  // Both texts share this position: the block's wording fades out while the Python fades in, and
  // they overlap between 0.45 and 0.55 as they travel together.
  const at = [vtLerp(x + 26 + pill, margin + indent, translated), vtLerp(y + 23, row, translated)] as const
  vtText(ctx, text, ...at, { ...CODE, a: Math.min(1, 3 * landed) * (1 - vtRamp(translated, 0.2, 0.55)) })
  drawPythonLine(ctx, python.trim(), ...at, { size: CODE.size, a: vtRamp(translated, 0.45, 0.8) })
}

function drawRestOfPython(ctx: Ctx) {
  for (const line of [0, 1, SUM.python.length - 1])
    drawPythonLine(ctx, SUM.python[line]!, ...lineAt(line), { size: CODE.size })
  // The first button returns its rectangle, and its width places the second 8 units further right.
  const [, , width] = vtButton(ctx, 'Copiar', 372, 538, { icono: 'copy' })
  vtButton(ctx, 'Abrir en Programación', 380 + width, 538, { icono: 'code', primario: true })
}

function drawFlowchart(ctx: Ctx, t: SceneTime) {
  const [x] = nodeAt(0)
  const row = (i: number) => nodeAt(i)[1]
  const shown = (i: number) => t.cue(2, 0.12 + 0.05 * i, 0.06)
  const look = { color: V.mut, w: 2, punta: 10 }
  drawFlowNode(ctx, -1, `${SUM.name}(n)`, shown(-1))
  for (const [i, { word, text }] of SUM.blocks.entries()) {
    drawFlowNode(ctx, i, `${word} ${text}`.trim(), shown(i))
    // The return gets no arrow from the body above it, because control reaches it from the loop's
    // head, by the detour below.
    if (i !== RETURN) vtArrow(ctx, x, row(i - 1) + 23, x, row(i) - 24, { ...look, p: shown(i) })
  }
  // The body returns to the loop's head on the left; the loop ends on the right.
  layer(ctx, shown(RETURN), () => {
    // Goes sideways to the column `side`, then vertically to the target's height, and finishes
    // with an arrow into the target.
    const detour = (from: Point, side: number, to: Point) => {
      trazo(ctx, [from, [side, from[1]], [side, to[1]]], 1, look)
      vtArrow(ctx, side, to[1], ...to, look)
    }
    detour([x - 100, row(BODY)], x - 196, [x - 152, row(LOOP)])
    detour([x + 150, row(LOOP)], x + 196, [x + 102, row(RETURN)])
  })
}

function drawFlowNode(ctx: Ctx, i: number, text: string, a: number) {
  const [x, y] = nodeAt(i)
  // The title, at index -1, and the return share the rounded shape and colour of terminals.
  const isEnd = i < 0 || i === RETURN
  const color = i === LOOP ? V.p4 : isEnd ? V.acento : V.p1
  const look = { fill: withAlpha(color, 0.14), stroke: color }
  // Offsets from the node's centre; the side tips at 150 are where the detours meet the loop's
  // head.
  const hexagon = [
    [-150, 0],
    [-130, -22],
    [130, -22],
    [150, 0],
    [130, 22],
    [-130, 22],
  ] as const
  layer(ctx, a, () =>
    scaled(ctx, [x, y], 0.6 + 0.4 * a, () => {
      if (i === LOOP)
        vtPolygon(
          ctx,
          hexagon.map(([dx, dy]) => [x + dx, y + dy]),
          look,
        )
      else vtBox(ctx, x - 100, y - 22, 200, 44, { ...look, r: isEnd ? 22 : 5 })
      vtText(ctx, text, x, y + 1, { ...CODE, color: V.ink, align: 'center' })
    }),
  )
}

function drawInfoCard(ctx: Ctx, place: number, icon: Icon, title: string, text: string, a: number) {
  const [x, top, w] = SIDE
  // The cards are 104 high and 120 apart, so the fourth ends at 590, the bottom of `SIDE`. They
  // rise 20 units while fading in.
  const y = top + 120 * place + 20 * (1 - a)
  layer(ctx, a, () => {
    vtCard(ctx, x, y, w, 104)
    vtIconBadge(ctx, icon, x + 48, y + 52, 52, D.igual)
    vtText(ctx, title, x + 92, y + 38, { size: 21, w: 600 })
    vtText(ctx, text, x + 92, y + 68, { size: 16, color: V.mut, max: w - 104 })
  })
}
