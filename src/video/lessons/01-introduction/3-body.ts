/*
 * Draws a scene that shows the handheld on the left throughout and, on the right, an enlarged part
 * of it that changes with the beat: the strip of buttons, the status bar, then the keypad. `draw`
 * first settles one set of device options and one algebra state, and hands the same values to the
 * handheld, to the magnifier and to the enlarged status bar, so that they agree in each frame. The
 * handheld must be drawn before the magnifier, whose path is built from the places that vtDevice
 * returns. Labels likewise point at rectangles returned by the drawing calls.
 */
import { translate } from '../../../shell/texts.ts'
import { type Ctx, clipped, grown, layer, type Rect, scaled, vtRectCenter } from '../../kit/canvas.ts'
import { vtTitledCard } from '../../kit/cards.ts'
import {
  DEVICE_BUTTONS,
  type DeviceHitMap,
  type DeviceOptions,
  drawBodyStrip,
  vtDevice,
  vtDeviceFace,
} from '../../kit/device/handheld.ts'
import { vtKeypad } from '../../kit/device/keys.ts'
import { vtStatusBar } from '../../kit/device/status-bar.ts'
import { vtIcon } from '../../kit/icons.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { CREDITO, DEVICE_COLORS as D, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { etiqueta } from '../../kit/pointing.ts'
import { vtHomeScreen } from '../../kit/screen/home.ts'
import { vtArrow, vtBox, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtText, vtTextBlock } from '../../kit/text.ts'
import { type SceneTime, vtPointerPath, vtRamp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'

/** What each button of the body does, and when it is named. */
const BUTTONS = {
  palette: [translate('shell.theme'), 0.08],
  'book-open': ['Manual de usuario', 0.2],
  film: ['Video tutorial', 0.3],
  settings: [translate('shell.settings'), 0.4],
  'keypad-full': ['Teclado completo, compacto u oculto', 0.5],
  monitor: ['Modo escritorio o modo calculadora', 0.64],
  maximize: [translate('shell.fullscreen'), 0.78],
} as const satisfies Record<(typeof DEVICE_BUTTONS.desktop)[number], unknown>

/**
 * Must stay in order of `at`, since `draw` takes the last entry whose time has come. The times are
 * shares of beat 3: idle up to 0.46, loading up to 0.7, then ready. The texts are looked up once,
 * when the module loads.
 */
const CAS_STATES = [
  {
    cas: 'idle',
    text: translate('shell.cas.idle'),
    note: 'aún no se ha cargado',
    color: V.mut,
    at: 0,
  },
  {
    cas: 'cargando',
    text: translate('shell.cas.loading'),
    note: 'tarda unos segundos',
    color: V.oro,
    at: 0.46,
  },
  {
    cas: 'listo',
    text: translate('shell.cas.ready'),
    note: 'ya puedes calcular con letras',
    color: V.bueno,
    at: 0.7,
  },
] as const

export default {
  ch: 'El cuerpo de la calculadora',
  icono: 'scan',
  beats: [
    { t: 'Mirémosla de cerca. Arriba están el nombre, el modelo y una fila de botones.' },
    {
      t: 'Son el tema, el manual, este video, los ajustes, el tamaño del teclado, el diseño y la pantalla completa.',
      atLeast: 9,
    },
    {
      t: 'La barra de estado dice en qué app estás y en qué unidad van los ángulos; después vienen el súper teclado y la hora.',
      atLeast: 10,
    },
    {
      t: 'La luz CAS es la del motor de álgebra: gris en espera, parpadea mientras carga y queda verde cuando está listo.',
      v: 'Esta luz es la del motor de álgebra: gris en espera, parpadea mientras carga y queda verde cuando está listo.',
    },
    {
      t: 'El teclado tiene tres zonas: las teclas de control con la cruceta, las funciones y los números.',
      atLeast: 9,
    },
  ],

  draw(ctx, t) {
    // Before beat 3 no entry has begun, and the fallback gives the idle state. The result is an
    // element of CAS_STATES itself, not a copy, which drawStatusBar relies on when it compares
    // rows with `===`.
    const state = CAS_STATES.findLast(({ at }) => t.after(3, at)) ?? CAS_STATES[0]
    // Kept as one object because the magnifier draws the device a second time from it; different
    // options would show another state under the glass.
    const device: DeviceOptions = {
      x: 96,
      y: 142,
      alto: 448,
      anguloP: t.cue(2, 0.36, 0.05) + t.cue(2, 0.46, 0.05) - 2 * t.cue(2, 0.56, 0.06),
      cas: state.cas === 'cargando' && Math.sin(10 * t.lt) < 0 ? 'idle' : state.cas,
      pantalla: (ctx, lcd) => vtHomeScreen(ctx, lcd),
    }
    const hits = vtDevice(ctx, { ...device, a: vtRamp(t.p, 0, 0.02) })
    layer(ctx, t.cue(0, 0.02), () => drawMagnifier(ctx, t, device, hits))
    layer(ctx, t.window(0, 2), () => drawButtons(ctx, t))
    layer(ctx, t.window(2, 4), () => drawStatusBar(ctx, t, device, state))
    layer(ctx, t.window(4), () => drawKeypadZones(ctx, t))
  },
} satisfies Scene

/** A glass that travels over the handheld to whatever is spoken of. */
function drawMagnifier(
  ctx: Ctx,
  t: SceneTime,
  device: DeviceOptions,
  { cuerpo, marca, botones, estado, teclas }: DeviceHitMap,
) {
  // Turns a moment and a rectangle into a stop: the time, then the centre x and y.
  const stop = (beat: number, at: number, rect: Rect) => [t.at(beat, at), ...vtRectCenter(rect)] as const
  // The stops are listed in time order and follow the times of the labels: those of beat 1 are
  // read from BUTTONS, while the others are repeated by hand and must be changed together with the
  // callouts and ZONES. The first stop narrows the brand's rectangle to 56, so the glass settles
  // 28 from its left edge. `teclas[5]` is the key named 5, not the sixth key.
  const [x, y] = vtPointerPath(
    t.p,
    [
      stop(0, 0.55, [marca[0], marca[1], 56, marca[3]]),
      ...DEVICE_BUTTONS.desktop.map((name) => stop(1, BUTTONS[name][1], botones[name]!)),
      stop(2, 0.08, estado.pestana),
      stop(2, 0.34, estado.angulo),
      stop(2, 0.72, estado.skb),
      stop(3, 0.06, estado.cas),
      stop(4, 0.3, teclas.ok!),
      stop(4, 0.56, teclas.tan!),
      stop(4, 0.72, teclas[5]!),
    ],
    0.015,
  )
  const r = 38
  // A rectangle of no size grown by 38 on each side gives a 76 square, and clipping it with corner
  // radius 38 makes it a circle.
  const lens = grown([x, y, 0, 0], r)
  clipped(
    ctx,
    lens,
    () => {
      // Fills the glass first, because near the edge of the body the enlarged face may not cover
      // it all.
      vtBox(ctx, ...lens, { fill: D.cuerpo })
      // Scaling about the centre of the glass keeps that point fixed and doubles distances from
      // it, so the circle of radius 38 shows what lies within 19 of the centre.
      scaled(ctx, [x, y], 2, () => vtDeviceFace(ctx, cuerpo, device))
    },
    r,
  )
  // The handle starts at 0.76 r on both axes, about 1.07 r from the centre, just outside the
  // glass. The rings are painted afterwards and cover the joint.
  vtLine(ctx, x + 0.76 * r, y + 0.76 * r, x + 1.3 * r, y + 1.3 * r, { color: V.mut, w: 8 })
  vtDot(ctx, x, y, r, { stroke: V.ink, lw: 4 })
  vtDot(ctx, x, y, r + 4, { stroke: V.acento, lw: 1.5 })
}

function drawButtons(ctx: Ctx, t: SceneTime) {
  // The latest button whose time has come, or undefined before the first. This needs the times in
  // BUTTONS to rise in the order of DEVICE_BUTTONS.desktop.
  const named = DEVICE_BUTTONS.desktop.findLast((name) => t.after(1, BUTTONS[name][1]))
  // In beat 0 the strip stands 110 lower, at y 260, with its labels beneath. Early in beat 1 it
  // rises to 150 and ends at 234, which frees the space for the list that starts at 280.
  const lowered = 110 * (1 - t.ramp(1, 0, 0.07))
  const { name, model, buttons } = drawBodyStrip(ctx, [420, 150 + lowered, 800, 84], named)
  const callouts = [
    ['el nombre', name, V.acento, 0.42],
    ['el modelo', model, V.acento, 0.56],
    ['botones del cuerpo', buttons.settings!, V.oro, 0.72],
  ] as const
  for (const [text, rect, color, at] of callouts) {
    const [x] = vtRectCenter(rect)
    // The fixed heights 430 and 332 suit the lowered strip, so these labels are limited to beat 0.
    etiqueta(ctx, text, x, 430, x, 332, t.window(0, 1) * t.cue(0, at), color, { size: 19, center: true })
  }
  for (const [i, icon] of DEVICE_BUTTONS.desktop.entries()) {
    const [label, at] = BUTTONS[icon]
    const a = t.cue(1, at, 0.05)
    const [x, y] = [620 + 20 * (1 - a), 280 + 46 * i]
    vtIcon(ctx, icon, x, y, 26, icon === named ? V.oro : V.acento, { a })
    vtText(ctx, label, x + 34, y + 1, { size: 22, a })
  }
}

function drawStatusBar(ctx: Ctx, t: SceneTime, device: DeviceOptions, state: (typeof CAS_STATES)[number]) {
  const bar: Rect = [420, 170, 800, 54]
  // The returned places locate the labels below; the fixed 224 where their lines end is the lower
  // edge of the bar, 170 + 54.
  const hits = vtStatusBar(ctx, ...bar, device)
  const callouts = [
    ['la app abierta', hits.pestana, 290, V.mut, 0.1],
    ['radianes · grados · gradianes', hits.angulo, 290, V.acento, 0.32],
    ['Súper teclado (shift + alpha)', hits.skb, 370, V.shift, 0.7],
    ['la hora', hits.hora, 290, V.oro, 0.84],
  ] as const
  for (const [text, rect, y, color, at] of callouts) {
    const [x] = vtRectCenter(rect)
    // Compares by identity, which works because `callouts` holds the very array found in `hits`.
    // The long label of the three units is moved 36 to the left together with its line.
    const shift = rect === hits.angulo ? -36 : 0
    etiqueta(ctx, text, x + shift, y, x + shift, 224, t.window(2, 3) * t.cue(2, at), color, {
      size: 18,
      center: true,
    })
  }
  // Comes in at 0.34, just before the unit first changes at 0.36.
  layer(ctx, t.window(2, 3) * t.cue(2, 0.34), () => drawRightAngle(ctx, device.anguloP!))
  layer(ctx, t.window(3, 4), () => {
    const [x, y] = [hits.cas[0] + 7, 197]
    // A sawtooth from 0 to 1: the ring grows from radius 10 to 30 while fading out, then starts
    // again. At `t.lt` = 1 the pulse is 0.2, giving radius 14 and opacity 0.8.
    const pulse = (1.2 * t.lt) % 1
    etiqueta(ctx, state.text, x, 300, x, 224, 1, state.color, { size: 20, center: true })
    if (state.cas === 'listo') vtDot(ctx, x, y, 10 + 20 * pulse, { stroke: V.bueno, lw: 3, a: 1 - pulse })
    for (const [i, row] of CAS_STATES.entries())
      layer(ctx, t.cue(3, row.at, 0.06), () => {
        const top = 390 + 60 * i
        vtDot(ctx, 470, top, 10, { fill: row.color })
        vtText(ctx, row.text, 496, top + 1, { w: 600, color: row === state ? V.ink : V.mut })
        vtText(ctx, row.note, 710, top + 2, { size: 20, color: V.mut })
      })
  })
}

/** One angle in the three units; the chosen one stands out. */
function drawRightAngle(ctx: Ctx, chosen: number) {
  vtTitledCard(ctx, [420, 424, 800, 150], 'Un ángulo recto mide', 1, () => {
    for (const [i, measure] of [
      '\\pi/2\\;\\text{radianes}',
      '90\\;\\text{grados}',
      '100\\;\\text{gradianes}',
    ].entries()) {
      // The unit is a moving number, so the nearest index within half a step is lit: 0.8 lights
      // degrees, index 1.
      const color = Math.abs(chosen - i) < 0.5 ? V.oro : V.mut
      vtDrawTex(ctx, measure, 560 + 255 * i, 526, { size: 32, color, align: 'center' })
    }
  })
}

/** Each zone by its first and its last key. */
const ZONES = [
  ['control y cruceta', 'home', 'theta', V.acento, 0.26],
  ['funciones', 'ddx', 'eq', V.shift, 0.54],
  ['números', '7', 'enter', V.alpha, 0.68],
] as const

function drawKeypadZones(ctx: Ctx, t: SceneTime) {
  vtBox(ctx, 420, 124, 450, 466, { r: 18, grad: [D.cuerpo, D.cuerpo2], stroke: D.borde, lw: 1.5 })
  // Returns the rectangles of the keys by name. The zones are measured from them, so their frames
  // follow the keypad if it is moved.
  const keys = vtKeypad(ctx, [438, 138, 414, 424])
  vtText(ctx, CREDITO, 645, 575, { size: 13, color: D.tintaCuerpo, align: 'center' })
  for (const [text, first, last, color, at] of ZONES) {
    const [x, y] = keys[first]!
    const [, top, , height] = keys[last]!
    const a = t.cue(4, at, 0.06)
    // Follows the middle of the zone but goes no lower than 410, which keeps the label of the last
    // zone above the credit card at 466.
    const middle = Math.min((y + top + height) / 2, 410)
    // Reaches from 2 above the first key to 4 below the last one. The width of 424 leaves 5 on
    // each side of the 414 wide keypad, provided the first key of the zone is in its leftmost
    // column.
    vtBox(ctx, x - 5, y - 2, 424, top + height - y + 6, { r: 10, stroke: color, lw: 2.5, a })
    etiqueta(ctx, text, 910, middle, x + 419, middle, a, color, { size: 20 })
  }
  const credit = t.cue(4, 0.84)
  vtTitledCard(ctx, [910, 466, 320, 124], 'Crédito', credit, (ctx, [x, y, w]) =>
    vtTextBlock(ctx, CREDITO, x, y + 14, w, { size: 19, w: 600 }),
  )
  vtArrow(ctx, 906, 566, 800, 575, { p: credit, color: V.oro })
}
