/*
 * Draws a scene in which the calculator changes its theme, moves into a browser window, widens to
 * the desktop layout, shrinks its keypad and finally becomes a phone that is turned. The scene's
 * draw function splits the time in two: beats 0 to 3 belong to the computer and beat 4 to the
 * phone, and both paint the device through the same routine. Tables of choices and clicks set the
 * theme, the menu row, the hints and the pointer. The device is painted before the toasts and the
 * pointer, because it reports where its screen and buttons are.
 */
import { KEYPAD_MODES } from '../../../shell/device/tools.ts'
import { THEMES } from '../../../shell/settings.ts'
import { translate } from '../../../shell/texts.ts'
import { type Ctx, clipped, layer, type Rect, vtLerpRect, vtRectCenter } from '../../kit/canvas.ts'
import { vtChip } from '../../kit/cards.ts'
import { drawBrowserWindow } from '../../kit/device/browser.ts'
import type { DeviceButton } from '../../kit/device/handheld.ts'
import { celular } from '../../kit/device/phone.ts'
import { vtIcon } from '../../kit/icons.ts'
import {
  DEVICE_COLORS as D,
  siteAddress,
  themeColors,
  VIDEO_COLORS as V,
  withDeviceColors,
} from '../../kit/palette.ts'
import { etiqueta, highlight, vtPointerTour } from '../../kit/pointing.ts'
import { vtMenu } from '../../kit/screen/controls.ts'
import { vtLine } from '../../kit/shapes.ts'
import { type SceneTime, vtEase, vtLerp, vtStepSchedule } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawThemedDevice, type Layout } from './themed-device.ts'

/**
 * The palettes keep the order of the themes, so one index serves as the palette, the menu row and
 * the pointer's stop.
 */
const PALETTES = THEMES.map(({ id }) => themeColors(id))

/** When each theme is chosen: beat, fraction and its place in the menu. */
const CHOICES = [
  [0, 0, 0],
  [0, 0.42, 1],
  [0, 0.56, 2],
  [0, 0.7, 3],
  [0, 0.84, 4],
  [1, 0.02, 0],
] as const

/** The buttons that are clicked, with their hints. */
const CLICKS = [
  { beat: 0, when: 0.16, button: 'palette', hint: translate('shell.theme') },
  { beat: 1, when: 0.42, button: 'monitor', hint: translate('shell.toDesktop') },
  { beat: 2, when: 0.3, button: 'keypad-full', hint: 'Teclado completo · tocar: compacto' },
  { beat: 2, when: 0.72, button: 'keypad-full', hint: 'Teclado compacto · tocar: oculto' },
] satisfies { beat: number; when: number; button: DeviceButton; hint: string }[]

/**
 * The upright rectangles are both twice as high as wide. The browser, the device inside it and the
 * wide device are all centred on x = 640, and the last two share top and height, so widening
 * stretches the body evenly to both sides.
 */
const ALONE: Rect = [380, 122, 236, 472]
const BROWSER: Rect = [184, 122, 912, 474]
const IN_BROWSER: Rect = [536, 173, 208, 416]
const WIDE: Rect = [200, 173, 880, 416]

export default {
  ch: 'Temas, escritorio y celular',
  icono: 'palette',
  beats: [
    {
      t: 'El botón Tema ofrece cinco aspectos: Grafito, con pantalla clara u oscura, Plata, Aurora y Nord.',
      atLeast: 10,
    },
    {
      t: 'En un computador, el modo escritorio pone una pantalla grande a la izquierda y el teclado a la derecha.',
    },
    { t: 'El botón del teclado lo pasa de completo a compacto, y de compacto a oculto.', atLeast: 8 },
    {
      t: 'Si lo ocultas, queda una tira con las teclas esenciales; en una pantalla táctil, las fórmulas abren su propio teclado.',
    },
    { t: 'En el celular basta con girarlo: la pantalla queda a la izquierda y el teclado, a la derecha.' },
  ],

  draw(ctx, t) {
    // The two halves need no state from each other, as each one rebuilds its picture from the
    // time.
    layer(ctx, t.window(0, 4), () => {
      // The browser frame fades in over the same span in which the device moves into its place,
      // and is painted first so that it lies behind.
      layer(ctx, t.ramp(1, 0.1, 0.22), () => drawBrowserWindow(ctx, BROWSER, siteAddress()))
      drawOnComputer(ctx, t)
    })
    layer(ctx, t.window(4), () => drawPhone(ctx, t))
  },
} satisfies Scene

function drawOnComputer(ctx: Ctx, t: SceneTime) {
  const widened = t.ramp(1, 0.44, 0.7)
  // The two moves are nested but never overlap: the first ends at 0.22 of beat 1 and the second
  // starts at 0.44. Before the first, the body is `ALONE`; after the second, it is `WIDE`.
  const body = vtLerpRect(vtLerpRect(ALONE, IN_BROWSER, t.ramp(1, 0.1, 0.22)), WIDE, widened)
  // Each layout starts 0.01 or 0.02 of a beat after the click that causes it, so these times must
  // follow the ones in the click table.
  const step = vtStepSchedule<Layout>(
    t.p,
    [
      [0, 'upright'],
      [t.at(1, 0.44), 'wide'],
      [t.at(2, 0.31), 'compact'],
      [t.at(2, 0.73), 'hidden'],
    ],
    0.4 / t.k.dur,
  )
  // The wide layout takes its progress from the body's own stretch, so contents and frame finish
  // together at 0.7. The other layouts use the eased step of 0.4 seconds.
  const layout = { ...step, p: step.v === 'wide' ? widened : vtEase(step.p) }
  const choices = CHOICES.map(([beat, when, theme]) => [t.at(beat, when), theme] as const)
  const theme = vtStepSchedule<number>(t.p, choices, 0.5 / t.k.dur)

  // The variable is filled inside the callback, so `withDeviceColors` has to run it at once, and
  // `paint` has to be called before `parts` is read.
  let parts!: ReturnType<typeof drawThemedDevice>
  const paint = (theme: number) =>
    withDeviceColors(PALETTES[theme]!, () => {
      parts = drawThemedDevice(ctx, body, layout, { touch: t.ramp(3, 0.52, 0.66) })
    })
  // While a theme changes, the old one is painted whole and the new one over it, up to the moving
  // edge. Both use the same body and layout, so it doesn't matter that the second paint replaces
  // `parts`.
  paint(theme.p < 1 ? theme.prev : theme.v)
  if (theme.p < 1) drawSweep(ctx, body, vtEase(theme.p), () => paint(theme.v))

  const [left, top, width] = parts.screen
  const toast = { size: 16, w: 500, center: true, fill: D.cuerpo2, stroke: D.borde }
  // The notices are picked by position: entry 1 follows the step to compact, entry 2 the step to
  // hidden.
  vtChip(ctx, KEYPAD_MODES[1]!.notice, left + width / 2, top + 62, { ...toast, a: t.span(2, 0.35, 0.56) })
  const hidden = t.cue(2, 0.78) * (1 - t.cue(3, 0.42))
  vtChip(ctx, KEYPAD_MODES[2]!.notice, left + width / 2, top + 62, { ...toast, a: hidden })
  highlight(ctx, t, parts.keys, t.span(3, 0.1, 0.46))

  const names = THEMES.map(({ name }) => name)
  const rows = vtMenu(ctx, 650, 150, 300, names, {
    size: 20,
    sel: theme.v,
    a: t.cue(0, 0.18) * (1 - t.cue(1, 0.05, 0.05)),
  })
  // Choices and clicks come from separate tables and interleave in time, so they are merged and
  // sorted. The palette click at 0.16, for example, has to come before the first menu choice at
  // 0.42.
  const stops = [
    ...choices.slice(1).map(([time, i]) => [time, [900, vtRectCenter(rows[i]!)[1]], 1] as const),
    ...CLICKS.map(
      ({ beat, when, button }) => [t.at(beat, when), vtRectCenter(parts.buttons[button]!), 1] as const,
    ),
  ].sort(([a], [b]) => a - b)
  // A hint shows for the 0.12 of a beat before its click and is over when the button is pressed:
  // the palette's runs from 0.04 to 0.16.
  for (const { beat, when, button, hint } of CLICKS) {
    const [x, y] = vtRectCenter(parts.buttons[button]!)
    vtChip(ctx, hint, x + 20, y + 54, {
      ...toast,
      center: false,
      right: true,
      a: t.span(beat, when - 0.12, when),
    })
  }
  vtPointerTour(ctx, t.p, stops, t.cue(0, 0.02) * (1 - t.cue(2, 0.84)))
}

/** Paints what lies left of a slanted edge, which crosses the body as `q` goes to 1. */
function drawSweep(ctx: Ctx, body: Rect, q: number, paint: () => void) {
  const [x, y, w, h] = body
  // The edge leans by half the height, so it has to travel that much further for its foot to clear
  // the body. For `ALONE` it goes from 380 to 852, where the foot is at 852 − 236 = 616, the
  // body's right side.
  const edge = vtLerp(x, x + w + h / 2, q)
  layer(ctx, 1, () => {
    ctx.beginPath()
    ctx.moveTo(edge, y)
    ctx.lineTo(edge - h / 2, y + h)
    // The left corners lie a full height outside the body, beyond the furthest left that the foot
    // gets, so the outline never crosses itself.
    ctx.lineTo(x - h, y + h)
    ctx.lineTo(x - h, y)
    ctx.clip()
    paint()
  })
  // The sine makes the line of light fade in and out: it is invisible at both ends and has 0.8
  // opacity halfway.
  const gleam = { color: V.blanco, w: 3, a: 0.8 * Math.sin(Math.PI * q) }
  clipped(ctx, body, () => vtLine(ctx, edge, y, edge - h / 2, y + h, gleam), 16)
}

/** The upright picture turns with the phone, and gives way to the wide one when the turn ends. */
function drawPhone(ctx: Ctx, t: SceneTime) {
  const giro = t.linear(4, 0.26, 0.5)
  const alto = vtLerp(440, 700, t.ramp(4, 0.42, 0.6))
  const paint = (rect: Rect, v: Layout) =>
    drawThemedDevice(ctx, rect, { v, prev: v, p: 1 }, { celular: true })
  // The last two numbers of the returned rectangle are its sides. Taking the smaller as width and
  // the larger as height keeps the picture upright, however the phone is turned.
  const [, , ...sides] = celular(ctx, {
    alto,
    giro,
    cy: 352,
    ...(giro === 1 && { contenido: (_, [x, y, w, h]) => paint([x + 18, y, w - 36, h], 'wide') }),
  })
  // The opacity is either 1 or 0, so the upright picture vanishes in the very frame in which the
  // wide one appears.
  layer(ctx, Number(giro < 1), () => {
    const [w, h] = [Math.min(...sides), Math.max(...sides)]
    ctx.translate(640, 352)
    // A negative angle turns anticlockwise on a canvas, up to a quarter turn. The origin was moved
    // to the phone's centre first, so the picture turns about its own middle.
    ctx.rotate((-vtEase(giro) * Math.PI) / 2)
    paint([-w / 2, -h / 2, w, h], 'upright')
  })
  vtIcon(ctx, 'rotate-ccw', 920, 352, 48, V.oro, { w: 2.5, a: t.span(4, 0.12, 0.38) })
  // The labels wait until the phone has stopped turning at 0.5 and growing at 0.6, since they
  // point at fixed places.
  etiqueta(ctx, 'pantalla', 520, 562, 520, 470, t.cue(4, 0.62), V.acento, { center: true })
  etiqueta(ctx, 'teclado', 850, 562, 850, 492, t.cue(4, 0.76), V.oro, { center: true })
}
