import { KEYPAD_MODES } from '../../../shell/device/tools.ts'
import { translate } from '../../../shell/texts.ts'
import { type Ctx, clipped, grown, layer, type Rect, vtRectCenter, vtScaledView } from '../../kit/canvas.ts'
import { tinted, vtCard, vtChip } from '../../kit/cards.ts'
import { type DeviceHitMap, vtBrandStrip, vtDeviceFace } from '../../kit/device/handheld.ts'
import { vtKeypad } from '../../kit/device/keys.ts'
import { celular } from '../../kit/device/phone.ts'
import { pressing, type TypedSession, typedLine, typingAt } from '../../kit/device/presses.ts'
import { vtStatusBar } from '../../kit/device/status-bar.ts'
import { conIcono, vtIcon } from '../../kit/icons.ts'
import { DEVICE_COLORS as D, FUENTES, siteAddress, VIDEO_COLORS as V, withAlpha } from '../../kit/palette.ts'
import { PLATFORMS } from '../../kit/platforms.ts'
import { etiqueta, vtGesture } from '../../kit/pointing.ts'
import { drawCalcScreen } from '../../kit/screen/calculators.ts'
import { vtMenu } from '../../kit/screen/controls.ts'
import { vtBox, vtDot } from '../../kit/shapes.ts'
import { vtText, vtTextBlock } from '../../kit/text.ts'
import { type SceneTime, vtKeyframes, vtLerp, vtRamp, vtStepSchedule } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'

const ROOT = typedLine('sqrt 1 2 right enter', [0, 0, 0], '\\sqrt{12}', '2\\sqrt{3}')
const POWER = typedLine('2 pow 1 0 right enter', [4, 0.34, 0.62], '2^{10}', '1024')

export const typed: TypedSession = { app: 'calculator', lines: [ROOT, POWER] }

/** When the keypad's button is tapped, in the first beat. */
const SWITCHES = [0.42, 0.62, 0.86]
/** The screen's share of the height with each keypad. */
const SHARES = { full: 0.42, compact: 0.52, off: 0.89 }
/** In the second beat: the phone's keyboard is allowed, and a formula is touched. */
const ALLOWED = 0.55
const TOUCHED = 0.76

export default {
  ch: 'En el celular',
  icono: 'smartphone',
  beats: [
    {
      t: 'En el celular, gana sitio para la pantalla con el botón del teclado: lo deja compacto, oculto o de nuevo completo.',
      atLeast: 10,
    },
    {
      t: 'El teclado del celular no se abre en las fórmulas, para no taparlas. Si lo prefieres, actívalo con el botón de al lado.',
      atLeast: 10,
    },
    { t: 'Gira el celular: la pantalla queda a la izquierda, y el teclado, a la derecha.', atLeast: 7 },
    {
      t: 'Instala Tavelo desde Ajustes o desde el menú del navegador. En la tableta y en el computador se hace igual.',
    },
    {
      t: 'Si te quedas sin internet aparece SIN RED, y sigues calculando: todo quedó guardado en la primera carga.',
      v: 'Si te quedas sin internet aparece el aviso sin red, y sigues calculando: todo quedó guardado en la primera carga.',
      atLeast: 10,
    },
  ],

  draw(ctx, t) {
    // It turns in the middle of the frame, and then makes room for the cards.
    const [cx, alto] = vtKeyframes<[number, number]>(t.p, [
      [t.at(2), 330, 468],
      [t.at(2, 0.22), 640, 468],
      [t.at(2, 0.42), 640, 740],
      [t.at(3), 640, 740],
      [t.at(3, 0.1), 330, 570],
    ])
    celular(ctx, {
      cx,
      cy: 356,
      alto,
      giro: t.linear(2, 0.08, 0.36),
      a: vtRamp(t.p, 0, 0.02),
      contenido(ctx, screen, landscape) {
        const page = drawBrowserBar(ctx, screen, t, landscape)
        if (landscape) drawLandscapePhone(ctx, page, t)
        else drawUprightPhone(ctx, page, t)
      },
    })
    vtIcon(ctx, 'rotate-ccw', cx, 356, 90, V.acento, { a: t.bump(2, 0.06, 0.38) })
    layer(ctx, t.window(0, 1), () => drawKeypadModes(ctx, t))
    layer(ctx, t.window(1, 2), () => drawKeyboardChoice(ctx, t))
    layer(ctx, t.window(2, 3), () => {
      etiqueta(ctx, 'pantalla a la izquierda', 500, 146, 500, 186, t.cue(2, 0.46), V.p1, {
        size: 22,
        center: true,
      })
      etiqueta(ctx, 'teclado a la derecha', 830, 568, 830, 526, t.cue(2, 0.66), V.acento, {
        size: 22,
        center: true,
      })
    })
    layer(ctx, t.window(3, 4), () => drawInstallation(ctx, t))
    layer(ctx, t.window(4), () => drawOffline(ctx, t))
  },
} satisfies Scene

const keypadMode = (t: SceneTime) =>
  vtStepSchedule(
    t.p,
    [0, ...SWITCHES].map((at, i) => [t.at(0, at), KEYPAD_MODES[i % 3]!] as const),
    0.006,
  )

function drawCalculator(ctx: Ctx, rect: Rect, t: SceneTime) {
  const ents = [
    { e: ROOT.input, r: ROOT.result },
    { e: POWER.input, r: POWER.result, a: t.cue(4, 0.61, 0.04) },
  ]
  vtScaledView(ctx, rect, 400, (ctx, rect) =>
    drawCalcScreen(ctx, rect, { ents, entrada: typingAt(t, [POWER]).entrada }),
  )
}

/** Returns the page under it. */
function drawBrowserBar(ctx: Ctx, [x, y, w, h]: Rect, t: SceneTime, landscape: boolean): Rect {
  const top = landscape ? 4 : 18
  const offline = t.after(4, 0.12)
  vtBox(ctx, x, y, w, top + 24, { r: 0, fill: V.bg })
  vtBox(ctx, x + 44, y + top, w - 80, 20, { fill: V.panel2 })
  vtText(ctx, siteAddress(), x + 54, y + top + 11, {
    size: 11,
    font: FUENTES.mono,
    color: V.mut,
    max: w - 100,
  })
  vtIcon(ctx, offline ? 'wifi-off' : 'wifi', x + 28, y + top + 10, 15, offline ? V.malo : V.mut)
  for (const dy of [5, 10, 15]) vtDot(ctx, x + w - 22, y + top + dy, 1.6, { fill: V.ink })
  return [x, y + top + 24, w, h - top - 32]
}

function drawUprightPhone(ctx: Ctx, page: Rect, t: SceneTime) {
  const mode = keypadMode(t)
  const pantalla = (ctx: Ctx, lcd: Rect) => drawCalculator(ctx, lcd, t)
  const botonResaltado = t.beat ? 'keyboard-off' : 'keypad-full'
  const face = (kp: keyof typeof SHARES) =>
    vtDeviceFace(ctx, page, {
      celular: true,
      sinCredito: true,
      app: 'Calculadora',
      kp,
      botonResaltado,
      pantalla,
    })
  const hits = face(mode.v.id)
  layer(ctx, 1 - mode.p, () => {
    vtBox(ctx, ...page, { r: 0, fill: D.cuerpo2 })
    face(mode.prev.id)
  })
  if (t.after(1, ALLOWED)) {
    const button = hits.botones['keyboard-off']!
    vtBox(ctx, ...grown(button, -1.5), { r: 4, fill: D.cuerpo })
    vtIcon(ctx, 'keyboard', ...vtRectCenter(button), 13, V.oro)
  }
  drawPhoneKeyboard(ctx, page, t.cue(1, TOUCHED + 0.02, 0.05) * (1 - t.ramp(2, 0, 0.06)))
  drawTaps(ctx, t, hits)
}

function drawTaps(ctx: Ctx, t: SceneTime, { botones, lcd: [x, y, w, h] }: DeviceHitMap) {
  const tap = (beat: number, at: number, on: Rect) =>
    vtGesture(ctx, 'toque', t.linear(beat, at - 0.03, at + 0.04), vtRectCenter(on))
  for (const at of SWITCHES) tap(0, at, botones['keypad-full']!)
  tap(1, ALLOWED, botones['keyboard-off']!)
  tap(1, TOUCHED, [x, y + h - 34, w, 34])
}

function drawPhoneKeyboard(ctx: Ctx, [x, y, w, h]: Rect, up: number) {
  if (up <= 0) return
  const height = 0.38 * h
  const top = y + h - height * up + 8
  const pitch = w / 10.4
  const cap = { r: 3, fill: D.tinta2 }
  vtBox(ctx, x, top, w, height, { r: 0, fill: V.linea })
  vtBox(ctx, x + w / 4, top + 8 + 0.66 * height, w / 2, 0.17 * height, cap)
  for (const [row, letters] of ['qwertyuiop', 'asdfghjklñ', 'zxcvbnm'].entries())
    for (const [i, letter] of [...letters].entries()) {
      const [cx, cy] = [x + w / 2 + (i - (letters.length - 1) / 2) * pitch, top + 8 + 0.22 * height * row]
      vtBox(ctx, cx - pitch / 2 + 1.5, cy, pitch - 3, 0.18 * height, cap)
      vtText(ctx, letter, cx, cy + 0.09 * height, { size: 13, color: V.blanco, align: 'center' })
    }
}

function drawLandscapePhone(ctx: Ctx, [x, y, w, h]: Rect, t: SceneTime) {
  const split = x + 0.58 * w
  const screen: Rect = [x + 0.036 * w, y + 4, 0.544 * w - 4, h - 6]
  const [left, top, width, height] = screen
  clipped(
    ctx,
    screen,
    () => {
      vtBox(ctx, ...screen, { fill: D.lcd })
      const { cas } = vtStatusBar(ctx, left, top, width, 24, { app: 'Calculadora' })
      drawCalculator(ctx, [left, top + 24, width, height - 24], t)
      layer(ctx, t.cue(4, 0.14, 0.04), () => {
        vtBox(ctx, cas[0] - 3, top + 3, cas[2] + 9, 18, { r: 4, fill: D.aviso })
        vtText(ctx, translate('shell.offlineShort'), cas[0] + cas[2] / 2 + 1.5, top + 13, {
          size: 10,
          w: 700,
          color: V.blanco,
          align: 'center',
          max: cas[2] + 5,
        })
      })
    },
    6,
  )
  vtBrandStrip(ctx, [split, y, x + w - split - 6, 24], { celular: true })
  vtKeypad(ctx, [split + 4, y + 25, 0.39 * w - 4, h - 25], pressing(typingAt(t, [POWER]).key))

  const items = ['Nueva pestaña', 'Compartir', translate('settings.install')]
  const [, , install] = vtMenu(ctx, x + w - 176, y, 164, items, {
    a: t.span(3, 0.34, 0.62),
    sel: t.after(3, 0.46) ? 2 : -1,
  })
  vtGesture(ctx, 'toque', t.linear(3, 0.26, 0.34), [x + w - 22, y - 14])
  vtGesture(ctx, 'toque', t.linear(3, 0.46, 0.56), vtRectCenter(install!))
}

function drawKeypadModes(ctx: Ctx, t: SceneTime) {
  const { v: current, prev, p } = keypadMode(t)
  for (const [i, mode] of KEYPAD_MODES.entries())
    layer(ctx, t.cue(0, 0.04 + 0.05 * i), () => {
      const y = 230 + 78 * i
      const on = mode === current
      vtCard(ctx, 540, y - 30, 480, 60, 1, on ? tinted(V.oro) : {})
      vtIcon(ctx, mode.icon, 576, y, 28, on ? V.oro : V.mut)
      vtText(ctx, mode.name, 608, y + 1, { w: 600, color: on ? V.ink : V.mut })
    })
  vtChip(ctx, current.notice, 540, 470, { size: 17, w: 500, a: t.cue(0, SWITCHES[0]!, 0.02) * p })

  const share = 330 * vtLerp(SHARES[prev.id], SHARES[current.id], p)
  const band = (label: string, y: number, h: number, color: string) => {
    vtBox(ctx, 1090, y, 130, h, { r: 8, fill: withAlpha(color, 0.2), stroke: color })
    vtText(ctx, label, 1155, y + h / 2, { size: 18, w: 600, color, align: 'center' })
  }
  band('pantalla', 180, share - 3, V.p1)
  band('teclado', 183 + share, 330 - share, V.mut)
}

function drawKeyboardChoice(ctx: Ctx, t: SceneTime) {
  const on = t.after(1, ALLOWED)
  const color = on ? V.acento : V.oro
  vtCard(ctx, 540, 230, 680, 140, 1, { stroke: color })
  vtIcon(ctx, on ? 'keyboard' : 'keyboard-off', 600, 300, 52, color)
  vtText(ctx, `El teclado del celular ${on ? 'se abre' : 'no se abre'} en las fórmulas`, 654, 282, {
    size: 23,
    w: 600,
  })
  vtText(ctx, `tocar: ${on ? 'no abrirlo' : 'abrirlo'}`, 654, 320, { size: 20, color: V.mut })
  const note = on
    ? 'El teclado del celular vuelve a abrirse al tocar una fórmula.'
    : 'Viene desactivado: escribe con el teclado de Tavelo'
  vtChip(ctx, note, 880, 424, { ...tinted(color), size: 19, center: true })
}

function drawInstallation(ctx: Ctx, t: SceneTime) {
  const [computer, phone, tablet] = PLATFORMS
  for (const [i, platform] of [phone!, tablet!, computer!].entries()) {
    const come = t.cue(3, [0.1, 0.56, 0.7][i]!)
    layer(ctx, come, () => {
      ctx.translate(660, 180 + 124 * i + 24 * (1 - come))
      vtCard(ctx, 0, 0, 570, 104, 1, { stroke: platform.color, lw: 2 })
      vtIcon(ctx, platform.icon, 54, 52, 46, platform.color)
      vtText(ctx, platform.name, 104, 36, { w: 600 })
      vtText(ctx, `«${translate('settings.install')}», en Ajustes o en el navegador`, 104, 72, {
        size: 19,
        color: V.mut,
      })
    })
  }
}

function drawOffline(ctx: Ctx, t: SceneTime) {
  const cut = t.ramp(4, 0.06, 0.14)
  vtIcon(ctx, 'wifi', 710, 240, 76, V.ink, { a: 1 - cut })
  vtIcon(ctx, 'wifi-off', 710, 240, 76, V.malo, { a: cut })
  layer(ctx, t.cue(4, 0.14), () => {
    etiqueta(ctx, translate('shell.offlineShort'), 346, 166, 346, 258, 1, V.oro, { size: 22, center: true })
    vtTextBlock(ctx, translate('shell.offline'), 776, 224, 450, { size: 23 })
  })
  const facts = [
    ['download', 'Los motores se descargan la primera vez', V.p1, 0.64],
    ['circle-check', 'También el álgebra y Python van sin red', V.bueno, 0.78],
  ] as const
  for (const [i, [icon, text, color, at]] of facts.entries())
    layer(ctx, t.cue(4, at), () => {
      vtIcon(ctx, icon, 710, 370 + 70 * i, 32, color)
      vtText(ctx, text, 776, 371 + 70 * i, { size: 23 })
    })
  vtChip(ctx, 'sigue calculando', 330, 540, {
    ...tinted(V.bueno),
    center: true,
    dibujaIcono: conIcono('check', V.bueno),
    a: t.cue(4, 0.5),
  })
}
