/*
 * Draws one video scene from the time object `t` alone: a browser in which the calculator opens,
 * its settings window, an icon flying to a phone, the first load with the loss of connection, and
 * a row of platform cards. Nothing is kept between frames, so each picture follows from the beat
 * and the share of it that has passed. Painting order is stacking order: the platform cards go
 * first because the browser later shrinks onto the Web card. The panels to the right of the
 * browser are timed by hand to match what drawPage shows inside it.
 */
import { translate } from '../../../shell/texts.ts'
import { vtAppLogo } from '../../kit/apps.ts'
import {
  type Ctx,
  layer,
  type Point,
  type Rect,
  scaled,
  vtRectCenter,
  vtScaledView,
} from '../../kit/canvas.ts'
import { tinted, vtCard, vtChip, vtTitledCard } from '../../kit/cards.ts'
import { drawBrowserWindow } from '../../kit/device/browser.ts'
import { vtDevice } from '../../kit/device/handheld.ts'
import { celular } from '../../kit/device/phone.ts'
import { pressing, type TypedSession, typedLine, typingAt } from '../../kit/device/presses.ts'
import { vtAppWindow } from '../../kit/device/window.ts'
import { conIcono, vtIcon } from '../../kit/icons.ts'
import { DEVICE_COLORS as D, FUENTES, siteAddress, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { drawPlatformCard, PLATFORMS } from '../../kit/platforms.ts'
import { vtPointerTour } from '../../kit/pointing.ts'
import { drawCalcScreen } from '../../kit/screen/calculators.ts'
import { drawCaret, vtButton } from '../../kit/screen/controls.ts'
import { vtHomeScreen } from '../../kit/screen/home.ts'
import { vtBox, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtText, vtTextBlock } from '../../kit/text.ts'
import { type SceneTime, vtLerp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'

/**
 * One source for the keys, the formula and the result: drawPage takes both its key presses and its
 * history entry from here. The typing lies in beat 2 between 0.56 and 0.78, after the connection
 * has been cut at 0.54. The result is exact because 50 = 25 × 2, so the root is 5√2.
 */
const ROOT = typedLine('sqrt 5 0 right enter', [2, 0.56, 0.78], '\\sqrt{50}', '5\\sqrt{2}')

export const typed: TypedSession = { app: 'calculator', lines: [ROOT] }

/**
 * The number is a share of beat 0. drawFeatures starts each row 0.05 before it, so the first row
 * begins to come in at 0.15.
 */
const FEATURES = [
  ['globe', 'Se abre en el navegador', 0.2],
  ['zap', 'Lista para calcular', 0.45],
  ['shield-check', 'Sin crear una cuenta', 0.62],
  ['lock', 'Tus datos quedan contigo', 0.8],
] as const

/** The browser is laid out from (0, 0), and stands here. */
const BROWSER: Rect = [80, 146, 700, 430]
/** Beside the handheld, inside the browser. */
const WINDOW: Rect = [232, 60, 448, 358]
/** Where the installed program's icon comes to lie on the phone. */
const SLOT: Point = [1025, 292]

/**
 * The beat numbers used in the drawing code are positions in `beats`, counted from 0. Inserting or
 * moving a beat means renumbering them here, in ROOT and in FLIPS.
 */
export default {
  ch: 'Instalar y usar sin conexión',
  icono: 'download',
  beats: [
    { t: 'Abre la dirección de Tavelo en el navegador y ya puedes calcular: no necesitas crear una cuenta.' },
    {
      t: 'Para tenerla como una app más, abre Ajustes y, en «Instalar app», pulsa el botón.',
      v: 'Para tenerla como una app más, abre Ajustes y, en Instalar app, pulsa el botón.',
      atLeast: 8,
    },
    {
      t: 'La primera vez, Tavelo guarda lo que necesita y te avisa. Desde entonces calcula aunque no haya internet.',
      atLeast: 10,
    },
    { t: 'Se instala igual, desde el navegador, en el computador y en el celular.', atLeast: 6.5 },
    { t: 'También en la tableta. En todos tus equipos es la misma calculadora, y funciona sin conexión.' },
  ],

  draw(ctx, t) {
    drawPlatforms(ctx, t)
    // Stays 0 until beat 3 and reaches 1 at 0.14 of it. Place and scale share this one value, so
    // the browser moves and shrinks as a single piece.
    const shrunk = t.ramp(3, 0, 0.14)
    layer(ctx, 1, () => {
      ctx.translate(vtLerp(BROWSER[0], 60, shrunk), vtLerp(BROWSER[1], 222, shrunk))
      // The final scale is 260 / 700, about 0.37, which makes the browser 260 wide and about 160
      // high. From (60, 222) it then fills x 60 to 320 and y 222 to 382, inside the Web card and
      // above the address written at y 414.
      scaled(ctx, [0, 0], vtLerp(1, 260 / BROWSER[2], shrunk), () => drawBrowser(ctx, t))
    })
    layer(ctx, t.window(0, 1), () => drawFeatures(ctx, t))
    // Painted after the browser, so that the icon passes over it on its way to the phone.
    layer(ctx, t.window(1, 2) * t.cue(1, 0.3), () => drawInstalledIcon(ctx, t))
    vtTitledCard(ctx, [830, 146, 390, 430], 'Primera carga', t.window(2, 3), () => drawFirstLoad(ctx, t))
  },
} satisfies Scene

function drawBrowser(ctx: Ctx, t: SceneTime) {
  const address = t.typed(0, 0.05, 0.3, siteAddress())
  // Returns where the address text ends, which places the caret while typing goes on. The last
  // argument changes at 0.5 of beat 2, halfway through the change of icons in drawFirstLoad (0.48
  // to 0.54); keep the two together.
  const end = drawBrowserWindow(ctx, [0, 0, BROWSER[2], BROWSER[3]], address, t.after(2, 0.5))
  if (t.during(0, 0, 0.34)) drawCaret(ctx, end + 2, 22, 20, t.lt, V.acento)
  // The loading line is full at 0.42 and disappears at 0.44, while the page is already fading in
  // from 0.36.
  if (t.during(0, 0.32, 0.44)) vtBox(ctx, 1, 44, 698 * t.ramp(0, 0.32, 0.42), 3, { r: 0, fill: V.acento })
  layer(ctx, t.ramp(0, 0.36, 0.46), () => drawPage(ctx, t))
}

function drawPage(ctx: Ctx, t: SceneTime) {
  const { key, entrada } = typingAt(t, typed.lines)
  // The result begins to show at 0.77, just before the typed line ends at 0.78.
  const ents = [{ e: ROOT.input, r: ROOT.result, size: 32, a: t.cue(2, 0.77, 0.04), tag: 'exacto' }]
  const calculator = (ctx: Ctx, rect: Rect) => drawCalcScreen(ctx, rect, { ents, entrada })
  // One switch for both the title and the screen of the handheld, so that they change in the same
  // frame.
  const calculating = t.after(2, 0.04)
  // The handheld slides from x 260 to 32 at the start of beat 1 to make room for WINDOW, which
  // begins at x 232. Both have top 60 and height 358. The button places returned here are needed
  // by the pointer below.
  const { botones } = vtDevice(ctx, {
    x: vtLerp(260, 32, t.ramp(1, 0, 0.1)),
    y: 60,
    alto: 358,
    app: calculating ? 'Calculadora' : 'Inicio',
    botonResaltado: t.during(1, 0.3, 0.42) ? 'settings' : undefined,
    pantalla: (ctx, lcd) => (calculating ? vtScaledView(ctx, lcd, 420, calculator) : vtHomeScreen(ctx, lcd)),
    ...pressing(key),
  })
  // Opens at 0.32, just after the pointer reaches the settings button at 0.3. The rectangle
  // returned by drawSettings is read back below as `settings.hits`.
  const settings = vtAppWindow(ctx, WINDOW, {
    a: t.window(1, 2) * t.cue(1, 0.32, 0.06),
    barra: 30,
    dibuja: (ctx, rect) => drawSettings(ctx, rect, t),
  })
  vtAppWindow(ctx, WINDOW, { a: t.cue(2, 0.02, 0.05), app: 'Calculadora', barra: 30, dibuja: calculator })
  // Comes after both the handheld and the window, because its stops are the centres of buttons
  // that those calls return. `settings.hits` can be absent, hence the check before its centre is
  // taken.
  vtPointerTour(
    ctx,
    t.p,
    [
      [t.at(1), [560, 300]],
      [t.at(1, 0.3), vtRectCenter(botones.settings!), 1],
      [t.at(1, 0.62), settings.hits && vtRectCenter(settings.hits), 1],
      [t.at(1, 0.8), [600, 340]],
    ],
    t.window(1, 2),
  )
}

/** Returns the button that installs. */
function drawSettings(ctx: Ctx, [x, y, w]: Rect, t: SceneTime) {
  const heading = { size: 19, w: 600, color: D.tinta }
  vtText(ctx, translate('settings.title'), x + 16, y + 28, { ...heading, size: 22 })
  vtIcon(ctx, 'x', x + w - 26, y + 27, 18, D.tinta2)
  vtLine(ctx, x, y + 54, x + w, y + 54, { color: D.linea })
  vtText(ctx, translate('settings.install'), x + 16, y + 88, heading)
  vtText(ctx, translate('settings.installed'), x + 16, y + 130, {
    size: 17,
    color: D.bueno,
    a: t.cue(1, 0.82, 0.05),
  })
  vtText(ctx, translate('settings.about'), x + 16, y + 196, heading)
  // The width of the help button depends on its translated label, so the manual button is placed
  // from the measured width, with a gap of 10.
  const [, , helpWidth] = vtButton(ctx, translate('settings.help'), x + 16, y + 220, { size: 16 })
  vtButton(ctx, translate('settings.manual'), x + 26 + helpWidth, y + 220, { size: 16 })
  // The button is pressed from 0.62 to 0.66 and starts to fade at 0.77; the message that it is
  // installed follows at 0.82, when the icon lands on the phone.
  return vtButton(ctx, translate('settings.installBtn'), x + 16, y + 112, {
    size: 16,
    a: 1 - t.cue(1, 0.77, 0.05),
    resalta: t.after(1, 0.52),
    press: t.during(1, 0.62, 0.66),
  })
}

function drawFeatures(ctx: Ctx, t: SceneTime) {
  for (const [i, [icon, label, at]] of FEATURES.entries()) {
    // Serves as opacity and as movement: at 0 the row is invisible and 30 to the right, at 1 it is
    // opaque and in place.
    const come = t.cue(0, at - 0.05)
    layer(ctx, come, () => {
      ctx.translate(850 + 30 * (1 - come), 232 + 86 * i)
      vtDot(ctx, 0, 0, 28, { fill: V.panel, stroke: V.acento, lw: 1.5 })
      vtIcon(ctx, icon, 0, 0, 28)
      vtText(ctx, label, 46, 1, { size: 26, w: 600 })
    })
  }
}

/** The program's icon flies from the button to the free place of a phone's home screen. */
function drawInstalledIcon(ctx: Ctx, t: SceneTime) {
  celular(ctx, {
    cx: SLOT[0],
    cy: 361,
    alto: 430,
    contenido(ctx, screen) {
      vtBox(ctx, ...screen, { grad: [V.linea, V.bg] })
      for (let i = 0; i < 12; i++) {
        // Three columns and four rows, arranged so that index 4 (column 1, row 1) has offset zero
        // and falls exactly on SLOT. That place is left empty for the arriving icon.
        const [x, y] = [SLOT[0] + 60 * ((i % 3) - 1), SLOT[1] + 78 * (Math.floor(i / 3) - 1)]
        if (i !== 4) vtBox(ctx, x - 20, y - 20, 40, 40, { r: 10, fill: V.blanco, a: 0.09 })
      }
    },
  })
  const q = t.ramp(1, 0.64, 0.82)
  // A straight path plus an arch that is zero at both ends. Halfway, y is 333.5 - 80 = 253.5,
  // higher than both the start at 375 and the end at 292. The start (490, 375) is in canvas
  // coordinates and does not follow BROWSER or WINDOW if they move.
  const y = vtLerp(375, SLOT[1], q) - 80 * Math.sin(Math.PI * q)
  vtAppLogo(ctx, vtLerp(490, SLOT[0], q), y, vtLerp(30, 44, q), t.cue(1, 0.63, 0.02))
  vtText(ctx, 'Tavelo', SLOT[0], SLOT[1] + 36, { size: 15, align: 'center', a: t.cue(1, 0.82) })
}

function drawFirstLoad(ctx: Ctx, t: SceneTime) {
  // Drives the crossfade of the two icons and the caption, so the opacities of the icons add up to
  // 1 throughout.
  const cut = t.ramp(2, 0.48, 0.54)
  vtBox(ctx, 850, 204, 350, 12, { fill: V.panel2 })
  vtBox(ctx, 850, 204, 350 * t.ramp(2, 0.03, 0.3), 12, { fill: V.acento })
  // Appears at 0.3, the moment the bar above it is full.
  vtText(ctx, translate('pwa.offlineReady'), 850, 244, { size: 19, color: V.bueno, a: t.cue(2, 0.3, 0.04) })
  vtIcon(ctx, 'wifi', 1025, 358, 110, V.acento, { a: 1 - cut })
  vtIcon(ctx, 'wifi-off', 1025, 358, 110 * vtLerp(0.85, 1, cut), V.malo, { a: cut })
  vtText(ctx, 'Sin conexión', 1025, 456, { size: 28, w: 600, align: 'center', a: cut })
  vtChip(ctx, 'y sigue calculando', 1025, 516, {
    ...tinted(V.bueno),
    center: true,
    dibujaIcono: conIcono('circle-check', V.bueno),
    a: t.cue(2, 0.8),
  })
}

/** When each platform's card turns over. */
const FLIPS = [
  [3, 0.42],
  [3, 0.66],
  [4, 0.02],
] as const

function drawPlatforms(ctx: Ctx, t: SceneTime) {
  layer(ctx, t.ramp(3, 0.06, 0.16), () => {
    vtCard(ctx, 50, 156, 280, 400)
    vtIcon(ctx, 'globe', 86, 190, 26, V.p1)
    vtText(ctx, 'Web', 110, 191, { w: 600 })
    vtText(ctx, siteAddress(), 190, 414, { size: 16, font: FUENTES.mono, align: 'center', max: 250 })
    vtTextBlock(ctx, 'Una sola dirección para todos tus equipos', 190, 466, 220, {
      color: V.mut,
      align: 'center',
    })
  })
  for (const [i, platform] of PLATFORMS.entries()) {
    // Pairs by position with PLATFORMS, so each platform needs an entry in FLIPS; without one,
    // this destructuring throws.
    const [beat, at] = FLIPS[i]!
    // The cards stand at x 350, 650 and 950, continuing the row begun by the Web card at 50. They
    // enter 0.04 of a beat apart, and each turn takes 0.16: the first runs from 0.42 to 0.58 of
    // beat 3.
    drawPlatformCard(ctx, [350 + 300 * i, 156, 280, 400], platform, {
      a: t.cue(3, 0.14 + 0.04 * i),
      flip: t.linear(beat, at, at + 0.16),
      offline: t.cue(4, 0.58 + 0.06 * i),
    })
  }
}
