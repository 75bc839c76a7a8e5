/*
 * Draws a scene that opens the settings, moves the angle switch, compares sin(90) in radians and
 * in degrees, and turns on the exam mode. A single calculator stage carries beats 0 and 4, while
 * beats 1 to 3 hide its window and put the calculator and the CAS side by side. One animated
 * switch position feeds the status bars, the switch above the windows and the calculator's angle
 * unit, so they change together. In the last beat the screen painter returns the buttons to tap
 * until the exam starts, and then gives way to the filtered library.
 */
import { appRegistry } from '../../../shell/apps/registry.ts'
import { examBlockReason } from '../../../shell/exam/config.ts'
import { formatElapsed } from '../../../shell/exam/controller.ts'
import { translate } from '../../../shell/texts.ts'
import { allApps, app } from '../../kit/apps.ts'
import { type Ctx, layer, type Point, type Rect, vtRectCenter } from '../../kit/canvas.ts'
import { vtCard, vtChip } from '../../kit/cards.ts'
import { type TypedLine, type TypedSession, typedLine, typingAt } from '../../kit/device/presses.ts'
import type { StatusBarOptions } from '../../kit/device/status-bar.ts'
import { drawCalcStage, vtAppWindow } from '../../kit/device/window.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { etiqueta, highlight, vtPointerTour } from '../../kit/pointing.ts'
import { drawCalcScreen, drawCasScreen } from '../../kit/screen/calculators.ts'
import { trazo, vtArrow, vtBox, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtEase, vtLerp, vtStepSchedule } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawExamDialog, drawSettings, USUAL_EXAM } from './settings-panels.ts'
import { drawLibrary, WIDE_STAGE } from './stage.ts'

/**
 * JavaScript takes the angle in radians, so this is 0.893996663601, the value that the text and
 * the first entry show.
 */
const IN_RADIANS = typedLine('sin 9 0 enter', [2, 0.04, 0.3], '\\sin(90)', Math.sin(90).toPrecision(12))

export const typed: TypedSession = { app: 'calculator', lines: [IN_RADIANS] }

/**
 * The later `when` overrides the one that was spread, so the same keys are typed again in beat 3
 * without a second copy of the line.
 */
const LINES: TypedLine[] = [
  { keys: 'shift home', when: [0, 0.06, 0.26] },
  IN_RADIANS,
  { ...IN_RADIANS, when: [3, 0.14, 0.38] },
]

/**
 * The order matters: the index is the unit's place on the switch, and the moves refer to it by
 * number.
 */
const ANGLES = ['RAD', 'DEG', 'GRA'] as const

/** The moves of the switch: beat, fraction and the unit's place. */
const MOVES = [
  [0, 0, 0],
  [1, 0.28, 1],
  [1, 0.42, 2],
  [1, 0.56, 1],
  [1, 0.88, 0],
  [3, 0.04, 1],
] as const

/**
 * The two windows are 16 apart, and the middle of the gap, x = 766, is also the centre of the
 * switch above them.
 */
const CALCULATOR: Rect = [298, 182, 460, 414]
const CAS: Rect = [774, 182, 460, 414]

export default {
  ch: 'Ajustes, ángulo y modo examen',
  icono: 'settings',
  beats: [
    {
      t: 'Con shift y ⌂ abres los Ajustes: el tema y el diseño, el cálculo, el teclado y el modo examen.',
      v: 'Con shift y la tecla de la casa abres los ajustes: el tema y el diseño, el cálculo, el teclado y el modo examen.',
    },
    {
      t: 'RAD · DEG · GRA, en la barra de estado, elige la unidad de ángulo de la Calculadora y del CAS. Las gráficas van siempre en radianes.',
      v: 'La barra de estado elige radianes, grados o gradianes para la calculadora y el cálculo simbólico. Las gráficas van siempre en radianes.',
    },
    {
      t: `En RAD, sin(90) ≈ ${IN_RADIANS.result}: son noventa radianes, más de catorce vueltas.`,
      v: 'En radianes, el seno de noventa es cerca de cero coma ochenta y nueve: son noventa radianes, más de catorce vueltas.',
      atLeast: 11,
    },
    {
      t: 'En DEG, sin(90) es exactamente 1, en la calculadora y en el CAS.',
      v: 'En grados, el seno de noventa es exactamente uno, en la calculadora y en el cálculo simbólico.',
    },
    {
      t: '«Activar modo examen…» oculta Programación, el CAS y las apps que lo necesitan; admite un PIN y enciende una luz roja.',
      v: 'El modo examen oculta la programación, el cálculo simbólico y las aplicaciones que lo necesitan; admite una clave y enciende una luz roja.',
      atLeast: 14,
    },
  ],

  draw(ctx, t) {
    const { key, entrada } = typingAt(t, LINES)
    const moves = MOVES.map(([beat, when, unit]) => [t.at(beat, when), unit] as const)
    const move = vtStepSchedule<number>(t.p, moves, 0.35 / t.k.dur)
    // The position is fractional while the switch slides, and the name is that of the nearest
    // place: from RAD to DEG it changes when the position reaches 0.5. The index stays within 0 to
    // 2 because the places do.
    const anguloP = vtLerp(move.prev, move.v, vtEase(move.p))
    const angle = { anguloP, angulo: ANGLES[Math.round(anguloP)]! }
    // Each result appears when the typing of its line ends, at 0.3 of beat 2 and 0.38 of beat 3.
    // The expression is the same in both; only the unit differs.
    const ents = [
      { e: IN_RADIANS.input, r: `\\approx${IN_RADIANS.result}`, a: t.cue(2, 0.3, 0.05), placa: 0 },
      { e: IN_RADIANS.input, r: '1', tag: 'exacto', a: t.cue(3, 0.38) },
    ]
    const calculator = (ctx: Ctx, rect: Rect) =>
      drawCalcScreen(ctx, rect, { ents, entrada, angulo: angle.angulo })
    // The exam starts at 0.66 of beat 4, shortly after the tap on the dialog at 0.62, and changes
    // the screen, the title and the CAS status in the same frame.
    const inExam = t.after(4, 0.66)
    const screen = (ctx: Ctx, rect: Rect) => {
      // `void` makes the painter return undefined, so in the exam there are no buttons for the
      // pointer to visit.
      if (inExam) return void drawExamLibrary(ctx, rect, t)
      calculator(ctx, rect)
      // The settings show from 0.24 of beat 0 until beat 1 begins, and again in beat 4, where they
      // serve as the way to the exam dialog.
      const settings = t.cue(0, 0.24, 0.06) * (1 - t.cue(1, 0)) + t.window(4)
      // The dialog is drawn after the settings so that it lies on top. The order of the pair also
      // counts, since the pointer takes the button's index to find its time.
      return [
        drawSettings(ctx, rect, t, settings),
        drawExamDialog(ctx, rect, t, t.cue(4, 0.12, 0.04)),
      ] as const
    }

    // The stage's own window shows in beats 0 and 4, just when the pair of windows doesn't, so one
    // replaces the other.
    const apart = t.window(1, 4)
    const stage = drawCalcStage(ctx, t.p, key, inExam ? 'Inicio' : 'Calculadora', screen, {
      ...WIDE_STAGE,
      ...angle,
      cas: inExam ? 'idle' : 'listo',
      miniatura: apart ? 440 : WIDE_STAGE.miniatura,
      ventanaA: t.window(0, 1) + t.window(4),
    })
    layer(ctx, apart, () => drawBothApps(ctx, t, angle, calculator))
    if (inExam && stage.estado) drawExamSigns(ctx, t, stage.estado.pestana, stage.device.marca)
    // The settings button is tapped at 0.1, right before the dialog appears at 0.12, and the
    // dialog's button at 0.62.
    const taps = stage.hits?.map((button, i) => [t.at(4, [0.1, 0.62][i]), vtRectCenter(button), 1] as const)
    vtPointerTour(ctx, t.p, taps ?? [], t.window(4))
  },
} satisfies Scene

/** The calculator and the CAS side by side, under the one switch that both obey. */
function drawBothApps(
  ctx: Ctx,
  t: SceneTime,
  angle: StatusBarOptions & { anguloP: number },
  calculator: (ctx: Ctx, rect: Rect) => ReturnType<typeof drawCalcScreen>,
) {
  const ents = [{ e: IN_RADIANS.input, r: '1', a: t.cue(3, 0.55), pr: t.cue(3, 0.62) }]
  const windows = [
    vtAppWindow(ctx, CALCULATOR, { ...angle, app: app('calculator').nombre, dibuja: calculator }),
    vtAppWindow(ctx, CAS, {
      ...angle,
      app: app('cas').nombre,
      dibuja: (ctx, rect) => drawCasScreen(ctx, rect, { ents }),
    }),
  ]
  for (const { estado, hits } of windows) {
    // A window that reports no status bar or no hits is skipped, because the line and the
    // highlights would have nothing to aim at.
    if (!estado || !hits) continue
    vtLine(ctx, 766, 164, vtRectCenter(estado.angulo)[0], 196, { color: V.acento, w: 1.5, dash: [4, 5] })
    highlight(ctx, t, estado.angulo, t.span(1, 0.16, 0.8))
    // The last entry is the one worth 1 in both windows: the calculator holds two entries by then,
    // the CAS a single one.
    highlight(ctx, t, hits.ents.at(-1)!.resultado, t.cue(3, 0.72))
  }
  vtCard(ctx, 628, 118, 276, 46, 1, { r: 13 })
  // The marker is 90 wide and moves 90 per place, so its centre falls at 676, 766 or 856, exactly
  // where the names are written.
  vtBox(ctx, 631 + 90 * angle.anguloP, 121, 90, 40, { r: 10, fill: V.acento })
  for (const [i, name] of ANGLES.entries()) {
    const color = name === angle.angulo ? V.bg : V.mut
    vtText(ctx, name, 676 + 90 * i, 142, { size: 21, w: 700, color, align: 'center' })
  }
  layer(ctx, t.window(2, 3) * t.cue(2, 0.36, 0.05), () => drawNinetyRadians(ctx, t))
}

/** Ninety radians wind round the unit circle, and the sine is the height at which they end. */
function drawNinetyRadians(ctx: Ctx, t: SceneTime) {
  const [x, y, w, h] = CAS
  const [cx, cy, radius] = [x + w / 2, y + h / 2 + 4, 130]
  // The angle grows from 0 to 90 radians, and the arrow, the spiral and both readings follow from
  // it.
  const angle = 90 * t.ramp(2, 0.42, 0.76)
  // The sine is subtracted because y grows downwards on a canvas; positive angles therefore turn
  // anticlockwise, as in mathematics.
  const at = (angle: number, r: number): Point => [cx + r * Math.cos(angle), cy - r * Math.sin(angle)]
  // The radius depends on the angle alone: it is 18 at the start and gains 100 over 90 radians, so
  // the turns already drawn stay in place while the spiral grows. It ends at 118, inside the
  // circle of 130. At full length a step is 0.125 radians, about 50 points per turn.
  const spiral = Array.from({ length: 721 }, (_, i) =>
    at((angle * i) / 720, 18 + (100 * angle * i) / (720 * 90)),
  )
  const tip = at(angle, radius)
  vtCard(ctx, ...CAS)
  vtLine(ctx, cx - 150, cy, cx + 150, cy, { color: V.linea })
  vtLine(ctx, cx, cy - 150, cx, cy + 150, { color: V.linea })
  vtDot(ctx, cx, cy, radius, { stroke: V.mut, lw: 1.5 })
  trazo(ctx, spiral, 1, { w: 1.4, a: 0.5 })
  vtArrow(ctx, cx, cy, ...tip, { color: V.oro, w: 3 })
  // Only whole turns count: 90 / 2π ≈ 14.32 gives 14, and 90 − 28π leaves the 2.035 radians named
  // below.
  vtText(ctx, `vueltas: ${Math.floor(angle / (2 * Math.PI))}`, x + 20, y + 28, { size: 18, w: 600 })
  const figure = { size: 18, font: FUENTES.mono, color: V.oro, align: 'right' } as const
  vtText(ctx, `${angle.toFixed(1)} rad`, x + w - 20, y + 28, figure)
  const shown = t.cue(2, 0.78)
  layer(ctx, shown, () => {
    // At 90 radians the tip is about 58 left of the centre and 116 above it, and 116 / 130 ≈ 0.894
    // is the sine. The arrow starts on the horizontal axis, so its length shows that height.
    vtArrow(ctx, tip[0], cy, ...tip, { p: shown, color: V.p3, w: 3, dash: [5, 5] })
    const sine = `sin(90) ≈ ${Math.sin(90).toFixed(3)}`
    vtText(ctx, sine, tip[0] - 16, tip[1] - 14, { size: 18, w: 600, color: V.p3, align: 'right' })
    vtText(ctx, '90 rad = 14 vueltas + 2.035… rad', cx, y + h - 26, {
      size: 17,
      color: V.mut,
      align: 'center',
    })
  })
}

function drawExamLibrary(ctx: Ctx, rect: Rect, t: SceneTime) {
  // An app is hidden when the exam rules give a reason to block it, so the film follows the same
  // check as the shell instead of a list of its own.
  const hidden = appRegistry.list().filter((plugin) => examBlockReason(USUAL_EXAM, plugin))
  // The registry's plugins and the film's apps are matched by id, and an app that no blocked
  // plugin matches stays in the library.
  const left = allApps().filter((app) => !hidden.some(({ id }) => id === app.id))
  drawLibrary(ctx, rect, { apps: { prev: allApps(), v: left, p: t.linear(4, 0.72, 0.82) } })
}

/** The light beside the logo, and the badge with the time that the exam has run. */
function drawExamSigns(ctx: Ctx, t: SceneTime, [x, y, w, h]: Rect, brand: Rect) {
  // The count starts at the moment the exam does. The caller draws these signs only after that,
  // which keeps the seconds from being negative.
  const seconds = (t.p - t.at(4, 0.66)) * t.k.dur
  // `formatElapsed` is given milliseconds, hence the factor of 1000.
  const badge = `${translate('exam.badge')} ${formatElapsed(1000 * seconds)}`
  vtChip(ctx, badge, x + w + 4, y + h / 2, { size: 15, fill: D.malo, stroke: D.malo, color: V.blanco })
  const light: Point = [brand[0] + 57, brand[1] + 0.54 * brand[3]]
  // The fraction of the current second repeats the pulse each second. At 2.25 seconds it is 0.25:
  // the light is at full strength, and the ring has a radius of 11.5 and an opacity of 0.75.
  const ripple = seconds % 1
  vtDot(ctx, ...light, 4, { fill: V.malo, a: ripple < 0.5 ? 1 : 0.45 })
  vtDot(ctx, ...light, 6 + 22 * ripple, { stroke: V.malo, a: 1 - ripple })
  etiqueta(ctx, translate('exam.led'), 162, 300, light[0], light[1] + 14, t.cue(4, 0.8, 0.04), V.malo, {
    center: true,
  })
}
