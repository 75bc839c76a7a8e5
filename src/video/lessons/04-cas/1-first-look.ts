/*
 * Plays a five-beat scene that opens the CAS notebook, walks along its bar, leafs through the
 * command sections, writes a derivative and shows its answer with the steps. `draw` turns the time
 * `t` into a few progress values and hands a screen callback to `drawCalcStage`; the rectangles
 * that come back from the notebook then steer the frames and the pointer. Keystrokes, screen
 * changes and clicks are tied together only by equal beat numbers and fractions, so a time changed
 * in one place has to be changed in its partners too.
 */
import { CAS_EXAMPLES } from '../../../apps/cas/notebook/examples.ts'
import { COMMAND_SECTIONS } from '../../../domain/cas-commands/catalog.ts'
import { app } from '../../kit/apps.ts'
import { type Ctx, layer, type Point, type Rect, vtRectCenter } from '../../kit/canvas.ts'
import { type TypedLine, type TypedSession, typingAt } from '../../kit/device/presses.ts'
import { drawCalcStage, drawSideCard, drawSideNote } from '../../kit/device/window.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { highlight, vtPointerTour } from '../../kit/pointing.ts'
import { drawCasScreen } from '../../kit/screen/calculators.ts'
import { answeredLine } from '../../kit/screen/history.ts'
import { vtHomeScreen } from '../../kit/screen/home.ts'
import { vtBox } from '../../kit/shapes.ts'
import { vtText, vtTextBlock } from '../../kit/text.ts'
import { type SceneTime, vtLerp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { DERIVATIVE, drawSectionMenu, drawSteps } from './notebook.ts'

/**
 * `drawNotebook` spreads this same `when` into `t.linear`, so the formula grows on the screen over
 * exactly the interval in which its keys are pressed.
 */
const WRITING = { keys: 'ddx x sq sin x', when: [3, 0.03, 0.33] } satisfies TypedLine
/**
 * `keys` and `when` come after the spread so that they win over any values in `DERIVATIVE`. The
 * end, 0.16 of beat 4, is also where `drawNotebook` stops showing the entry being written.
 */
const ANSWER = { ...DERIVATIVE, keys: 'enter', when: [4, 0.06, 0.16] } satisfies TypedLine
const AS_TEXT = 'diff((x^2*sin(x)), x)'

/**
 * The menu and esc presses bracket the section menu, which `drawNotebook` shows from 0.04 to 0.97
 * of beat 2. The press that opens the app is not listed here; `draw` puts it in front.
 */
export const typed: TypedSession = {
  app: 'cas',
  lines: [{ keys: 'menu', when: [2, 0, 0.05] }, { keys: 'esc', when: [2, 0.95, 1] }, WRITING, ANSWER],
}

export default {
  ch: 'Un primer vistazo al CAS',
  icono: 'sigma',
  app: 'cas',
  beats: [
    {
      t: 'Abre el CAS desde el inicio, con su número. Es un cuaderno de álgebra: trabaja con letras y da respuestas exactas.',
      v: 'Abre el cas desde el inicio, con su número. Es un cuaderno de álgebra: trabaja con letras y da respuestas exactas.',
      atLeast: 10,
    },
    {
      t: 'Arriba ves si el CAS está listo, y tus definiciones. El botón «Exacto» cambia a «Decimal», y al revés.',
      v: 'Arriba ves si el cas está listo, y tus definiciones. El botón Exacto cambia a Decimal, y al revés.',
      atLeast: 10,
    },
    {
      t: 'La tecla menu abre «Comandos»: álgebra, ecuaciones, cálculo, matrices, transformadas y más, por secciones.',
      v: 'La tecla menú abre los comandos: álgebra, ecuaciones, cálculo, matrices, transformadas y más, por secciones.',
      atLeast: 14,
    },
    {
      t: 'Escribe como en el libro, o pulsa «abc» para escribir lo mismo en una línea de texto.',
      v: 'Escribe como en el libro, o pulsa el botón de las letras para escribir lo mismo en una línea de texto.',
      atLeast: 10,
    },
    {
      t: 'Pulsa enter y llega la respuesta. «Ver pasos» muestra el camino hasta ella.',
      v: 'Pulsa énter y llega la respuesta. Ver pasos muestra el camino hasta ella.',
      atLeast: 8,
    },
  ],

  draw(ctx, t) {
    // The app's number is split into digits because keys are separated by spaces: 12 would become
    // "1 2", two presses.
    const opening: TypedLine = { keys: [...String(app('cas').n)].join(' '), when: [0, 0.24, 0.32] }
    const { key } = typingAt(t, [opening, ...typed.lines])
    // One value carries the whole change of screen: the home screen gets `1 - open`, the notebook
    // gets `open`, and the title switches at the halfway point.
    const open = t.ramp(0, 0.33, 0.42)
    // Splits the beat evenly among the sections. At progress 1 the floor equals the length, one
    // past the end, so the minimum holds it on the last one: with 8 sections, 0.5 gives index 4
    // and 1 gives 8, cut to 7.
    const section = Math.min(
      COMMAND_SECTIONS.length - 1,
      Math.floor(COMMAND_SECTIONS.length * t.linear(2, 0.05, 0.95)),
    )
    // Rises at 0.48 and falls again at 0.84, the same fractions at which `drawClicks` presses the
    // writing switch below. The side card uses the gradual value, while the screen flips once it
    // passes 0.5.
    const asText = t.ramp(3, 0.48, 0.52) * (1 - t.ramp(3, 0.84, 0.88))
    const screen = (ctx: Ctx, rect: Rect) => {
      vtHomeScreen(ctx, rect, 1 - open, { columnas: 5, sel: t.after(0, 0.24) ? 'cas' : undefined })
      return drawNotebook(ctx, rect, t, open, section, asText > 0.5)
    }

    const { hits, estado } = drawCalcStage(ctx, t.p, key, open < 0.5 ? 'Inicio' : 'CAS', screen, {
      miniatura: 594,
      cas: t.after(0, 0.2) ? 'listo' : 'cargando',
    })
    drawSideCard(ctx, 270, t.window(0, 1) * t.cue(0, 0.5), 'Exactas, no decimales', () =>
      drawExactValues(ctx, t),
    )
    // The product is zero as soon as either factor is, so the cue brings the card in and the
    // window bounds it. The `!` relies on the clamp above and on a catalogue with at least one
    // section.
    drawSideCard(ctx, 364, t.window(2, 3) * t.cue(2, 0.03, 0.03), COMMAND_SECTIONS[section]!.label, () =>
      drawCommands(ctx, section),
    )
    drawSideCard(ctx, 270, t.window(3, 4) * t.cue(3, 0.3), 'Dos maneras de escribir', () =>
      drawBothWays(ctx, asText),
    )
    drawSideCard(ctx, 364, t.cue(4, 0.36), `Ver pasos (${ANSWER.steps.length})`, (ctx, rect) =>
      drawSteps(ctx, rect, ANSWER.steps, t.linear(4, 0.42, 0.9), { size: 17 }),
    )
    // The cards above need no screen positions, so they are drawn before these early returns; what
    // follows points at places that exist only once the stage has reported them.
    if (!estado) return
    drawSideNote(ctx, 'el CAS despierta al arrancar', 220, [estado.cas[0] + 24, 172], t.span(0, 0.07, 0.22))
    if (!hits) return
    // The first piece has a fixed x and width but borrows its y and height from the mode button,
    // which keeps its frame level with the bar. The order has to match `BAR`, since the two lists
    // are paired by index.
    drawBarGuide(ctx, t, [[818, hits.modo[1], 76, hits.modo[3]], hits.definiciones, hits.modo])
    // The clicks at 0.62 and 0.9 are the moments when `pModo` in `drawNotebook` starts to move
    // there and back.
    drawClicks(ctx, t, 1, [0.62, 0.9], hits.modo)
    drawClicks(ctx, t, 3, [0.48, 0.84], hits.escritura)
    highlight(ctx, t, hits.ents[0]!.pasos, t.cue(4, 0.3))
  },
} satisfies Scene

/**
 * The result is assigned inside the `layer` callback, hence the variable outside it and the
 * `undefined` in its type, which `draw` checks for.
 */
function drawNotebook(ctx: Ctx, rect: Rect, t: SceneTime, a: number, section: number, texto: boolean) {
  let hits: ReturnType<typeof drawCasScreen> | undefined
  layer(ctx, a, () => {
    const entry = answeredLine(t, ANSWER)
    // Lasts from the first key of `WRITING` to the end of the enter press, across the border
    // between beats 3 and 4.
    const writing = t.after(3, 0.03) && !t.after(4, 0.16)
    hits = drawCasScreen(ctx, rect, {
      ents: [entry],
      pModo: t.ramp(1, 0.62, 0.68) * (1 - t.ramp(1, 0.9, 0.96)),
      texto,
      entrada: writing ? [ANSWER.input, t.linear(...WRITING.when)] : undefined,
      contenido: texto
        ? (ctx, x, y) => vtText(ctx, AS_TEXT, x, y - 5, { size: 19, font: FUENTES.mono, color: D.tinta })
        : undefined,
    })
    // Fades out as the answered entry fades in, so the two share the history area. It has to
    // follow `drawCasScreen`, which supplies that area's rectangle.
    layer(ctx, 1 - entry.a!, () => drawExamples(ctx, hits!.historial))
    drawSectionMenu(ctx, rect, section, t.span(2, 0.04, 0.97))
  })
  return hits
}

function drawExamples(ctx: Ctx, [x, y, w]: Rect) {
  const middle = x + w / 2
  const note = { size: 16, color: D.tinta2, align: 'center' } as const
  vtText(ctx, 'Escribe una expresión y pulsa Enter, o prueba un ejemplo:', middle, y + 44, note)
  // Boxes are 34 high in steps of 42, and the closing line sits at `y + 256`. The fourth box ends
  // at `y + 228`; a fifth would end at `y + 270` and run into that line.
  for (const [i, [example]] of CAS_EXAMPLES.entries()) {
    vtBox(ctx, middle - 130, y + 68 + 42 * i, 260, 34, { r: 8, fill: D.lcd2, stroke: D.linea, lw: 1.2 })
    vtText(ctx, example, middle, y + 86 + 42 * i, { ...note, font: FUENTES.mono, color: D.tinta })
  }
  vtText(ctx, 'Usa los menús (o la tecla menu) para más comandos.', middle, y + 256, note)
}

const EXACT_VALUES = [
  ['\\sqrt{2}', '1.4142'],
  ['\\frac{1}{3}', '0.3333'],
  ['\\pi', '3.1416'],
] as const

function drawExactValues(ctx: Ctx, t: SceneTime) {
  for (const [i, [exact, decimal]] of EXACT_VALUES.entries())
    layer(ctx, t.cue(0, 0.56 + 0.11 * i), () => {
      vtDrawTex(ctx, exact, 1000, 218 + 72 * i, { size: 32, color: V.oro, align: 'center' })
      vtDrawTex(ctx, `\\ne\\;${decimal}`, 1056, 217 + 72 * i, { size: 28, color: V.mut })
    })
}

function drawCommands(ctx: Ctx, section: number) {
  const labels = COMMAND_SECTIONS[section]!.commands.map(({ label }) => label)
  // Keeps the card to eight lines: 8 labels are shown as they are, while 12 become 7 labels and "…
  // y 5 más". The last line therefore stands for at least two commands.
  const shown = labels.length > 8 ? [...labels.slice(0, 7), `… y ${labels.length - 7} más`] : labels
  let y = 192
  // The return value of `vtTextBlock` is added to `y`, so a label that takes more room pushes the
  // next ones down, with a gap of 8.
  for (const label of shown) y += 8 + vtTextBlock(ctx, label, 950, y, 264, { size: 17, lh: 22 })
}

function drawBothWays(ctx: Ctx, asText: number) {
  // The frame slides from the 2D formula (174 to 284) to the text line (290 to 374), while the
  // opacities below trade places between 1 and 0.5.
  vtBox(ctx, 942, vtLerp(174, 290, asText), 280, vtLerp(110, 84, asText), { stroke: V.oro })
  vtText(ctx, 'Editor 2D', 958, 194, { size: 16, color: V.mut })
  vtDrawTex(ctx, ANSWER.input, 958, 250, { size: 26, a: 1 - 0.5 * asText })
  vtText(ctx, 'Texto lineal', 958, 310, { size: 16, color: V.mut })
  vtText(ctx, AS_TEXT, 958, 346, { size: 19, font: FUENTES.mono, a: 0.5 + 0.5 * asText })
}

const BAR = [
  ['CAS listo', 'Ya puede calcular.'],
  ['Definiciones', 'Tus variables y funciones.'],
  ['Exacto o Decimal', 'La forma de las respuestas.'],
] as const

/** A card names the pieces of the notebook's bar, each as it is framed. */
function drawBarGuide(ctx: Ctx, t: SceneTime, pieces: readonly Rect[]) {
  // Starts fall at 0.04, 0.26 and 0.48. The first two frames last 0.16, but the last stays until
  // 0.96 because the mode button is still to be clicked twice in that time.
  const startOf = (i: number) => 0.04 + 0.22 * i
  for (const [i, piece] of pieces.entries())
    highlight(ctx, t, piece, t.span(1, startOf(i), i + 1 < pieces.length ? startOf(i) + 0.16 : 0.96))
  drawSideCard(ctx, 270, t.window(1, 2), 'La barra del cuaderno', () => {
    for (const [i, [name, meaning]] of BAR.entries())
      layer(ctx, t.cue(1, startOf(i)), () => {
        vtText(ctx, name, 950, 198 + 68 * i, { size: 19, w: 600, color: V.oro })
        vtText(ctx, meaning, 950, 224 + 68 * i, { size: 17, color: V.mut })
      })
  })
}

/** The pointer comes to a switch and clicks it on and off. */
function drawClicks(ctx: Ctx, t: SceneTime, beat: number, [on, off]: [number, number], target: Rect) {
  const [x, y] = vtRectCenter(target)
  const at: Point = [x + 10, y + 8]
  // The pointer arrives 0.02 before the first click and then stays put; the trailing 1 marks the
  // clicks. With `on` at 0.62 and `off` at 0.9 it is there by 0.60 and shown from 0.50 to 0.96.
  const stops = [
    [t.at(beat), [700, 400]],
    [t.at(beat, on - 0.02), at],
    [t.at(beat, on), at, 1],
    [t.at(beat, off), at, 1],
  ] as const
  vtPointerTour(ctx, t.p, stops, t.span(beat, on - 0.12, off + 0.06))
}
