/*
 * Closes the reel with a phone that goes on calculating without a network, beside a column with
 * the name, the places where the program runs, its address and how to install it. The first beat
 * cuts the network and then types a limit, whose answer appears; the second fills in the rest of
 * the column. One typed line serves the exported session, the phone's input and its history, so
 * that they agree.
 */
import { app, vtAppLogo } from '../kit/apps.ts'
import { type Ctx, grown, layer, type Rect, scaled, vtScaledView } from '../kit/canvas.ts'
import { tinted, vtChip } from '../kit/cards.ts'
import { vtDeviceFace } from '../kit/device/handheld.ts'
import { celular } from '../kit/device/phone.ts'
import { type TypedSession, typedLine, typingAt } from '../kit/device/presses.ts'
import { conIcono, vtIcon } from '../kit/icons.ts'
import { CREDITO, DEVICE_COLORS as D, siteAddress, VIDEO_COLORS as V } from '../kit/palette.ts'
import { PLATFORMS } from '../kit/platforms.ts'
import { vtPulseFrame } from '../kit/pointing.ts'
import { drawCasScreen } from '../kit/screen/calculators.ts'
import { vtBox } from '../kit/shapes.ts'
import { vtMeasure, vtText } from '../kit/text.ts'
import { type SceneTime, vtRamp } from '../kit/timing.ts'
import { DERIVATIVE } from '../lessons/04-cas/notebook.ts'
import type { Scene } from '../scene.ts'

/** Asked once the network is gone. */
const LIMIT = typedLine(
  'lim 0 right frac sin x right down x enter',
  [0, 0.55, 0.72],
  '\\lim_{x\\to0}\\frac{\\sin\\left(x\\right)}{x}',
  '1',
)

export const typed: TypedSession = { app: 'cas', lines: [LIMIT] }

const PLACES = [...PLATFORMS, { name: 'sin conexión', icon: 'wifi-off', color: V.bueno } as const]

/** Of the column of texts. */
const LEFT = 540

export default {
  ch: 'Llévala contigo',
  icono: 'smartphone',
  app: 'cas',
  sinPie: true,
  arcoiris: true,
  beats: [
    {
      t: 'En el computador, el celular o la tableta: después de la primera carga, funciona sin conexión.',
      atLeast: 9,
    },
    {
      t: 'Es gratis y no tiene anuncios. Ábrela en tu navegador y, en Ajustes, elige «Instalar app».',
      v: 'Es gratis y no tiene anuncios. Ábrela en tu navegador y, en Ajustes, elige Instalar app.',
    },
  ],

  draw(ctx, t) {
    const contenido = (ctx: Ctx, screen: Rect) => offlinePhoneScreen(ctx, screen, t, t.lt)
    layer(ctx, vtRamp(t.p, 0, 0.05), () => celular(ctx, { cx: 290, cy: 320, alto: 550, contenido }))
    // After the phone, as the badge lies across its screen.
    drawOfflineBadge(ctx, t.ramp(0, 0.42, 0.52))
    layer(ctx, vtRamp(t.p, 0.02, 0.08), () => {
      vtAppLogo(ctx, LEFT, 120, 72, 1, 'left')
      vtText(ctx, 'Tavelo CAS', LEFT + 92, 122, { size: 48, w: 700 })
    })
    drawPlaces(ctx, t)
    vtText(ctx, 'Gratis · sin anuncios', LEFT, 300, { size: 44, w: 700, a: t.ramp(1, 0, 0.1) })
    vtText(ctx, siteAddress(), LEFT, 366, {
      size: 48,
      w: 700,
      color: V.acento,
      max: 700,
      a: t.ramp(1, 0.3, 0.42),
    })
    layer(ctx, t.ramp(1, 0.55, 0.68), () => drawInstallPill(ctx))
    vtText(ctx, CREDITO, LEFT, 544, { size: 19, a: t.ramp(1, 0.7, 0.85) })
  },
} satisfies Scene

function offlinePhoneScreen(ctx: Ctx, [x, y, w, h]: Rect, t: SceneTime, lt: number) {
  // The network is gone by 0.48 and the typing starts at 0.55, so the whole question is asked
  // offline.
  const offline = t.ramp(0, 0.4, 0.48)
  vtText(ctx, '17:51', x + 20, y + 17, { size: 15, w: 600 })
  vtIcon(ctx, 'wifi', x + w - 28, y + 16, 18, V.ink, { a: 1 - offline })
  vtIcon(ctx, 'wifi-off', x + w - 28, y + 16, 18, V.malo, { w: 2.4, a: offline })

  const answered = t.cue(0, 0.72, 0.04)
  // The order matters: the pulse below looks for the limit at index 1. The derivative is there
  // from the start, already answered.
  const ents = [
    { e: DERIVATIVE.input, r: DERIVATIVE.result, size: 28 },
    { e: LIMIT.input, r: LIMIT.result, size: 28, a: answered, pr: t.cue(0, 0.76, 0.05) },
  ]
  const drawCas = (ctx: Ctx, rect: Rect) => {
    const hits = drawCasScreen(ctx, rect, { ents, entrada: typingAt(t, [LIMIT]).entrada })
    // Comes after the screen, which reports where each entry lies. The frame lasts from the answer
    // until early in the second beat.
    vtPulseFrame(ctx, ...grown(hits.ents[1]!.rect, -8), answered * (1 - t.cue(1, 0.1)), D.bueno, lt)
  }
  // Leaves 24 units above for the hour and the network icon, and 8 below.
  vtDeviceFace(ctx, [x, y + 24, w, h - 32], {
    app: app('cas').nombre,
    celular: true,
    kp: 'off',
    sinCredito: true,
    // The screen is laid out 360 units wide and scaled to the display that it gets.
    pantalla: (ctx, lcd) => vtScaledView(ctx, lcd, 360, drawCas),
  })
}

function drawOfflineBadge(ctx: Ctx, come: number) {
  const look = { size: 28, w: 700, color: V.blanco, stroke: V.malo, lw: 3, fill: D.malo, center: true }
  // The badge grows out of its own centre, (290, 420), while it fades in.
  layer(ctx, come, () =>
    scaled(ctx, [290, 420], come, () =>
      vtChip(ctx, 'SIN RED', 290, 420, { ...look, dibujaIcono: conIcono('wifi-off', V.blanco) }),
    ),
  )
}

function drawPlaces(ctx: Ctx, t: SceneTime) {
  let left = LEFT
  for (const [i, { name, icon, color }] of PLACES.entries()) {
    const look = { ...tinted(color), color: V.ink, size: 21, dibujaIcono: conIcono(icon, color) }
    // A chip returns its width, and the next starts 14 units after it. Each is drawn even while
    // its cue has not come, or those to its right would shift later.
    left += 14 + vtChip(ctx, name, left, 212, { ...look, a: t.cue(0, 0.06 + 0.12 * i) })
  }
}

function drawInstallPill(ctx: Ctx) {
  const text = 'Ajustes › Instalar app'
  const outline = { r: 32, stroke: V.oro, lw: 2.5, dash: [8, 6], fill: 'rgba(242,165,65,.10)' }
  // The 92 are 64 units before the text, for the icon, and 28 after it. Size and weight must be
  // those that the text is drawn with below. The radius, half the height, makes the ends round.
  vtBox(ctx, LEFT, 425, vtMeasure(ctx, text, 32, 700) + 92, 64, outline)
  vtIcon(ctx, 'download', LEFT + 38, 457, 28, V.oro)
  vtText(ctx, text, LEFT + 64, 458, { size: 32, w: 700, color: V.oro })
}
