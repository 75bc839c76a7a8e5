/*
 * Plays a short session in a Python editor: the program is typed, run with a key combination,
 * reported in the console, and its plot opens in a second window. `drawProgrammingStage` arranges
 * the windows, and the steps are linked through matching fractions of beats 0 and 1 alone, so
 * moving one means moving its neighbours. The typed text is `PLOT_PROGRAM`, while the console
 * lines and the curves are written out by hand and have to agree with it. `drawPythonLine` is also
 * used by the algorithms stage.
 */
import { FolderOpen, Square } from 'lucide'
import { app } from '../../kit/apps.ts'
import { type Ctx, layer, type Rect, scaled } from '../../kit/canvas.ts'
import { tinted, vtChip, vtTitledCard } from '../../kit/cards.ts'
import { vtPcKey } from '../../kit/device/keys.ts'
import { vtAppWindow } from '../../kit/device/window.ts'
import { vtGraph, vtGraphPoint, vtPlot } from '../../kit/figures/graph.ts'
import { vtIcon } from '../../kit/icons.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { highlight } from '../../kit/pointing.ts'
import { drawCaret, vtMenu, vtTabRow } from '../../kit/screen/controls.ts'
import { vtArrow, vtBox, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtMeasure, vtText } from '../../kit/text.ts'
import type { SceneTime } from '../../kit/timing.ts'
import { PLOT_PROGRAM } from './programs.ts'

/** Each line of the console, and the fraction of the second beat at which it is written. */
const CONSOLE = [
  ['▶ programa.py', D.tinta2, 0],
  ['↗ 2 objeto(s) enviado(s) a Gráficas 2D', D.tinta2, 0.05],
  ['Puntos críticos: [(-1, 2), (1, -2)]', D.tinta, 0.09],
  ['↗ 1 objeto(s) enviado(s) a Gráficas 2D', D.tinta2, 0.13],
  ['✓ Terminado', D.bueno, 0.17],
] as const

const MODULE = 'tavelo.'
/**
 * The first line that begins with the module's name; the suggestion menu and the highlight are
 * both placed by it.
 */
const PLOT_LINE = PLOT_PROGRAM.findIndex((line) => line.startsWith(MODULE))
/**
 * Joined into one string so that typing can be measured in characters, line breaks included.
 */
const SOURCE = PLOT_PROGRAM.join('\n')

/** A program is typed and run, and its plot opens beside it. */
export function drawProgrammingStage(ctx: Ctx, t: SceneTime): void {
  vtAppWindow(ctx, [40, 126, 800, 464], {
    app: app('program').nombre,
    dibuja(ctx, [x, y, w, h]) {
      drawTopBar(ctx, [x, y, w, 44], t)
      vtLine(ctx, x, y + 44, x + w, y + 44, { color: D.linea })
      vtLine(ctx, x + 484, y + 44, x + 484, y + h, { color: D.linea })
      drawEditor(ctx, x, y + 66, t)
      for (const [i, [text, color, when]] of CONSOLE.entries())
        vtText(ctx, text, x + 496, y + 66 + 28 * i, {
          size: 15,
          color,
          max: w - 504,
          a: t.cue(1, when, 0.03),
        })
    },
  })
  vtTitledCard(ctx, [870, 250, 364, 200], 'Ejecutar', t.cue(0, 0.7) * (1 - t.cue(1, 0.1)), () => {
    // Both keys share this value and go down together; the top bar switches to running at 0.9,
    // during the press.
    const press = t.during(0, 0.88, 0.95)
    vtPcKey(ctx, 'Ctrl', 990, 340, 1, { press })
    vtText(ctx, '+', 1047, 340, { size: 26, color: V.mut, align: 'center' })
    vtPcKey(ctx, 'Enter', 1110, 340, 1, { press })
    vtText(ctx, 'o F5, o shift + enter en el teclado', 1052, 408, { size: 17, color: V.mut, align: 'center' })
  })
  // Drives the opacity and the scale, so the window grows from 82% as it appears. It starts at
  // 0.26 of beat 1, after the console's last line at 0.17 and the arrow's start at 0.2.
  const opened = t.ramp(1, 0.26, 0.38)
  layer(ctx, opened, () => scaled(ctx, [1046, 376], 0.82 + 0.18 * opened, () => drawPlot(ctx, t)))
  vtArrow(ctx, 814, 270, 880, 296, { p: t.ramp(1, 0.2, 0.32), color: V.oro, a: 1 - t.cue(1, 0.55) })
}

/**
 * The capturing group makes `split` keep the matches, which land at the odd indices: 'for k in x'
 * gives '', 'for', ' k ', 'in', ' x'. Triple quotes are tried before single ones, and the closing
 * quote of a plain string is optional, so a half-typed string is coloured already.
 */
const PYTHON_PIECES = /(#.*|"""[^"]*"""|"[^"]*"?|\b(?:def|for|in|range|return|print|import|as)\b)/

/** A line of Python in an editor's colours. Returns its width. */
export function drawPythonLine(
  ctx: Ctx,
  line: string,
  x: number,
  y: number,
  { size = 15, a = 1 } = {},
): number {
  // The font is monospaced, so one measured space is enough to place the pieces by column.
  const step = vtMeasure(ctx, ' ', size, 400, FUENTES.mono)
  let column = 0
  for (const [i, piece] of line.split(PYTHON_PIECES).entries()) {
    // The first character tells comments and strings apart; keywords match neither key and take
    // the fallback.
    const marked = { '#': D.tinta2, '"': D.curvas[2] }[piece.charAt(0)] ?? D.curvas[3]
    vtText(ctx, piece, x + column * step, y, {
      size,
      w: 400,
      font: FUENTES.mono,
      color: i % 2 ? marked : D.tinta,
      a,
    })
    column += piece.length
  }
  return column * step
}

function drawTopBar(ctx: Ctx, [x, y, w, h]: Rect, t: SceneTime) {
  const middle = y + h / 2
  // Ends at 0.17 of beat 1, together with the console's closing line.
  const running = t.after(0, 0.9) && !t.after(1, 0.17)
  vtDot(ctx, x + 16, middle, 5, { fill: running ? D.aviso : D.bueno })
  vtText(ctx, running ? 'Ejecutando…' : 'Python listo', x + 28, middle + 1, { size: 15, color: D.tinta2 })
  vtText(ctx, 'Jedi', x + 130, middle + 1, { size: 15, color: D.bueno })
  vtText(ctx, 'programa.py', x + 174, middle + 1, { size: 16, w: 600, color: D.tinta })
  vtBox(ctx, x + 330, y + 5, 34, 34, { r: 10, fill: D.acento })
  for (const [i, icon] of (['play', Square, FolderOpen, 'lightbulb', 'menu'] as const).entries())
    vtIcon(ctx, icon, x + 347 + 38 * i, middle, 19, i ? D.tinta : D.tTinta)
  vtTabRow(ctx, x + w - 244, middle, Object.values(app('program').tabs), 1)
}

/** The typing pauses after the module's name, while the editor suggests what may follow. */
function drawEditor(ctx: Ctx, x: number, top: number, t: SceneTime) {
  const pause = SOURCE.indexOf(MODULE) + MODULE.length
  // Two ramps with a rest between them. With the pause at 100 of 160 characters, 50 are typed at
  // 0.23, 100 stay from 0.42 to 0.6, and 130 are there at 0.7.
  const count = pause * t.linear(0, 0.04, 0.42) + (SOURCE.length - pause) * t.linear(0, 0.6, 0.8)
  const lines = SOURCE.slice(0, Math.round(count)).split('\n')
  const rowAt = (line: number) => top + 24 * line
  let end = 0
  for (const [i, line] of lines.entries()) {
    vtText(ctx, i + 1, x + 28, rowAt(i), {
      size: 15,
      w: 400,
      font: FUENTES.mono,
      color: D.tinta2,
      align: 'right',
    })
    // After the loop this holds the right end of the last typed line, where the caret goes.
    end = x + 42 + drawPythonLine(ctx, line, x + 42, rowAt(i))
  }
  // The caret disappears at 0.86, shortly before the keys are pressed at 0.88.
  if (!t.after(0, 0.86)) drawCaret(ctx, end + 1, rowAt(lines.length - 1), 20, t.lt)
  // The menu lives within the pause: it comes at 0.43 and starts to leave at 0.57, before typing
  // resumes at 0.6.
  const suggested = t.cue(0, 0.43, 0.03) * (1 - t.cue(0, 0.57, 0.03))
  vtMenu(ctx, x + 104, rowAt(PLOT_LINE) + 14, 160, ['cas', 'enviar_al_cas', 'plot'], { sel: 2, a: suggested })
  highlight(ctx, t, [x + 40, rowAt(PLOT_LINE) - 11, 168, 22], t.span(1, 0.04, 0.55))
}

function drawPlot(ctx: Ctx, t: SceneTime) {
  const { nombre } = app('graph2d')
  vtChip(ctx, `${nombre} se abre sola`, 1046, 142, { ...tinted(V.oro), size: 16, center: true })
  vtAppWindow(ctx, [856, 168, 380, 422], {
    app: nombre,
    barra: 32,
    dibuja(ctx, rect) {
      const graph = vtGraph(ctx, rect, { xmin: -3, xmax: 3, ymin: -4.6, ymax: 4.6, letra: 15 })
      // Its turning points, (-1, 2) and (1, -2), are those printed in the console. At ±2.3 the
      // value is about ±5.3, beyond the ±4.6 of the axes, so the curve runs out of view.
      vtPlot(ctx, graph, (x) => x ** 3 - 3 * x, t.ramp(1, 0.34, 0.6), {
        color: D.curvas[0],
        desde: -2.3,
        hasta: 2.3,
      })
      // The derivative of the cubic above, zero at -1 and 1, right where the marked points lie. It
      // starts while the cubic is still being drawn.
      vtPlot(ctx, graph, (x) => 3 * x * x - 3, t.ramp(1, 0.44, 0.7), {
        color: D.curvas[1],
        desde: -1.7,
        hasta: 1.7,
      })
      const point = { color: D.curvas[2], colorTxt: D.curvas[2], a: t.cue(1, 0.72) }
      // The label sits above the maximum, and the next one below the minimum, to keep clear of the
      // curve.
      vtGraphPoint(ctx, graph, -1, 2, { ...point, texto: '(−1, 2)', dx: -14, dy: -20 })
      vtGraphPoint(ctx, graph, 1, -2, { ...point, texto: '(1, −2)', dx: -14, dy: 22 })
    },
  })
}
