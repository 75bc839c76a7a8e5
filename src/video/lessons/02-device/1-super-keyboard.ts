/*
 * Draws one scene of a lesson film, in which the extended keyboard is opened, browsed by tab,
 * searched for cosh and used to evaluate cosh(1). The exported object pairs the text of each beat
 * with a draw function that works out the whole frame from the scene time and keeps nothing
 * between frames. Drawing comes first because it yields rectangles: the stage and the sliding
 * panel return where their parts landed, and the highlights and the pointer then aim at those.
 * Keys, panel, cards and pointer share only the clock, so their fractions of a beat have to agree.
 */
import { SUPER_KEYS_BY_ID } from '../../../shell/super-keyboard/keys.ts'
import { type Ctx, type Rect, vtRectCenter } from '../../kit/canvas.ts'
import { vtTitledCard } from '../../kit/cards.ts'
import { vtBigKey } from '../../kit/device/keys.ts'
import { vtKeySchedule } from '../../kit/device/presses.ts'
import { capOf, drawSuperKeyboard } from '../../kit/device/super-keyboard.ts'
import { drawCalcStage } from '../../kit/device/window.ts'
import { vtGraph, vtGraphPoint, vtPlot } from '../../kit/figures/graph.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { VIDEO_COLORS as V } from '../../kit/palette.ts'
import { highlight, vtPointerTour } from '../../kit/pointing.ts'
import { drawCalcScreen } from '../../kit/screen/calculators.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtStepSchedule } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { WIDE_STAGE } from './stage.ts'

/**
 * The assertion holds only while the key table has an entry with the id 'cosh'.
 */
const COSH = SUPER_KEYS_BY_ID.get('cosh')!
const INPUT = '\\cosh(1)'
/**
 * Twelve significant digits give 1.54308063482, which the last beat's text, the result on the
 * screen and the formula all share.
 */
const RESULT = Math.cosh(1).toPrecision(12)

/** The tabs that are visited, each at its fraction of the second beat. */
const VISITS = [
  [0, 'basico'],
  [0.26, 'funciones'],
  [0.4, 'calculo'],
  [0.54, 'lineal'],
  [0.68, 'complejos'],
  [0.82, 'griego'],
] as const

/**
 * The window ends at x = 738 and the panel starts at 754, so both stand side by side with a gap of
 * 16 and equal heights.
 */
const WINDOW: Rect = [298, 126, 440, 464]
const PANEL: Rect = [754, 126, 480, 464]
const HANDHELD_KEYPAD: Rect = [50, 344, 224, 232]

export default {
  ch: 'El súper teclado',
  icono: 'keyboard',
  beats: [
    {
      t: 'Lo que no cabe en las teclas está en el súper teclado: pulsa shift y luego alpha, o toca su icono en la barra de estado.',
      v: 'Lo que no cabe en las teclas está en el súper teclado: pulsa shift y luego alfa, o toca su icono en la barra de estado.',
    },
    {
      t: 'Sus pestañas ordenan los símbolos por tema: Básico, Funciones, Cálculo, Matrices, Complejos, Griego y más.',
      atLeast: 10,
    },
    {
      t: 'Si no sabes dónde está una tecla, búscala: «cosh» encuentra el coseno hiperbólico.',
      v: 'Si no sabes dónde está una tecla, búscala: su abreviatura encuentra el coseno hiperbólico.',
    },
    {
      t: 'Tócala, cierra el panel con esc, escribe 1 y pulsa enter.',
      v: 'Tócala, cierra el panel con la tecla de escape, escribe uno y pulsa énter.',
      atLeast: 7,
    },
    {
      t: `Ahí está: cosh(1) ≈ ${RESULT}.`,
      v: 'Ahí está: el coseno hiperbólico de uno es, aproximadamente, uno coma cincuenta y cuatro.',
    },
  ],

  draw(ctx, t) {
    // The key presses slightly precede their effects: '1' goes down at 0.62 and the line changes
    // at 0.64, enter goes down at 0.82 and the result comes at 0.84.
    const key = vtKeySchedule(t.p, [
      [t.at(0, 0.48), 'shift'],
      [t.at(0, 0.58), 'alpha'],
      [t.at(3, 0.62), '1'],
      [t.at(3, 0.82), 'enter'],
    ])
    // Until the 1 is typed, the entry line shows just the cap of the cosh key, as it stands after
    // the key is tapped.
    const line = t.after(3, 0.64) ? INPUT : capOf(COSH)
    // The entry line ends at 0.84 of beat 3, the moment at which the finished entry begins to
    // appear, so the line seems to move up into the history. Outside that span the spread adds no
    // `entrada` at all.
    const screen = {
      ents: [{ e: INPUT, r: `\\approx${RESULT}`, a: t.cue(3, 0.84), placa: 0 }],
      ...(t.during(3, 0.12, 0.84) && { entrada: [line, 1] as const }),
    }

    const stage = drawCalcStage(
      ctx,
      t.p,
      key,
      'Calculadora',
      (ctx, rect) => drawCalcScreen(ctx, rect, screen),
      {
        ventana: WINDOW,
        lupa: WIDE_STAGE.lupa,
      },
    )
    // The product fades the card in at 0.06 and out at 0.88, just as the panel starts to rise over
    // the same rectangle at 0.87.
    vtTitledCard(ctx, PANEL, 'Para abrirlo', t.cue(0, 0.06) * (1 - t.cue(0, 0.88)), () =>
      drawShortcut(ctx, t),
    )
    // The panel has to be drawn before the highlights and the pointer, since they need the
    // rectangles that it returns.
    const panel = drawSlidingPanel(ctx, t)
    vtTitledCard(ctx, PANEL, 'Coseno hiperbólico de 1', t.cue(3, 0.88), () => drawCosh(ctx, t))

    // The optional chaining lets a frame without a status bar, panel or hits pass undefined as the
    // target.
    highlight(ctx, t, stage.estado?.skb, t.span(0, 0.7, 0.9))
    highlight(ctx, t, onPanel(panel?.found), t.cue(2, 0.6) * (1 - t.cue(3, 0.12)))
    highlight(ctx, t, stage.hits?.ents[0]?.resultado, t.span(4, 0.05, 0.55))
    const centre = (rect?: Rect) => rect && vtRectCenter(rect)
    vtPointerTour(
      ctx,
      t.p,
      [
        [t.at(0, 0.84), centre(stage.estado?.skb), 1],
        ...VISITS.slice(1).map(([when, id]) => [t.at(1, when), centre(onPanel(panel?.tabs(id))), 1] as const),
        [t.at(2, 0.08), centre(onPanel(panel?.search)), 1],
        [t.at(3, 0.1), centre(onPanel(panel?.found)), 1],
        [t.at(3, 0.34), centre(onPanel(panel?.close)), 1],
      ],
      t.cue(0, 0.72) * (1 - t.ramp(3, 0.36, 0.4)),
    )
  },
} satisfies Scene

function drawShortcut(ctx: Ctx, t: SceneTime) {
  // Shift stays lit until 0.66 though its press ends at 0.54, so that it is still active during
  // the whole press of alpha.
  const shift = Number(t.during(0, 0.48, 0.66))
  vtBigKey(ctx, 'shift', 804, 260, 140, { prensa: Number(t.during(0, 0.48, 0.54)), shift })
  vtText(ctx, 'y luego', 994, 304, { size: 18, color: V.mut, align: 'center' })
  vtBigKey(ctx, 'alpha', 1044, 260, 140, { prensa: Number(t.during(0, 0.58, 0.66)), shift })
  vtText(ctx, 'o su icono en la barra de estado', 994, 430, {
    size: 20,
    align: 'center',
    a: t.cue(0, 0.68),
  })
}

/** The panel rises beside the window, and over the handheld's keys. */
function drawSlidingPanel(ctx: Ctx, t: SceneTime) {
  // The rise times the complement of the fall gives 0 before the opening, 1 while the panel is in
  // use and 0 again from 0.52 of beat 3. The fall starts at 0.4, after the tap on close at 0.34.
  const open = t.ramp(0, 0.87, 0.98) * (1 - t.ramp(3, 0.4, 0.52))
  const steps = VISITS.map(([when, id]) => [t.at(1, when), id] as const)
  // Dividing by the scene's duration turns 0.45 seconds into a share of the scene: in a scene of
  // 45 seconds it is 0.01.
  const state = {
    tab: vtStepSchedule(t.p, steps, 0.45 / t.k.dur),
    query: t.typed(2, 0.2, 0.5, 'cosh'),
    caret: t.during(2, 0.08, 1) ? t.lt : undefined,
  }
  // Both keyboards get the same state and stay in step, but only the rectangles of the large one
  // are returned for pointing.
  drawSuperKeyboard(ctx, HANDHELD_KEYPAD, open, state)
  return drawSuperKeyboard(ctx, PANEL, open, state)
}

/**
 * The panel's rectangles are relative to its own corner: [10, 20, 30, 40] becomes [764, 146, 30,
 * 40] on the canvas. A missing rectangle stays undefined.
 */
const onPanel = (rect?: Rect): Rect | undefined =>
  rect && [PANEL[0] + rect[0], PANEL[1] + rect[1], rect[2], rect[3]]

function drawCosh(ctx: Ctx, t: SceneTime) {
  vtDrawTex(ctx, `${INPUT}=\\frac{e+e^{-1}}{2}\\approx\\col{oro}{${RESULT}}`, 994, 226, {
    size: 24,
    align: 'center',
  })
  // The curve passes y = 4 near x = ±2.06, so it reaches the top of this view before its sides.
  const view = { oscuro: true, xmin: -2.4, xmax: 2.4, ymin: -0.6, ymax: 4, letra: 15 }
  const graph = vtGraph(ctx, [774, 272, 440, 298], view)
  // The curve is complete at 0.6 of beat 4, and the point at x = 1 appears on it from that moment.
  vtPlot(ctx, graph, Math.cosh, t.ramp(4, 0.1, 0.6), { color: V.acento })
  vtGraphPoint(ctx, graph, 1, Math.cosh(1), { texto: '(1, 1.543…)', dx: 14, dy: 12, a: t.cue(4, 0.6) })
}
