import { Ban } from 'lucide'
import { allApps, app } from '../../kit/apps.ts'
import { type Ctx, layer, type Point, type Rect, vtLerpRect } from '../../kit/canvas.ts'
import { tinted, vtCard, vtChip, vtIconBadge } from '../../kit/cards.ts'
import { vtDevice, vtDeviceAssembly } from '../../kit/device/handheld.ts'
import { vtAppWindow } from '../../kit/device/window.ts'
import { drawLogoBeam } from '../../kit/figures/prism.ts'
import { vtIcon } from '../../kit/icons.ts'
import { CREDITO, DEVICE_COLORS as D, FUENTES, RAYOS, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { vtAppTile, vtHomeScreen } from '../../kit/screen/home.ts'
import { vtBox, vtDot } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtLerp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'

/** The app at the end of each ray. */
const FEATURED = ['calculator', 'graph2d', 'matrices', 'calculus', 'stats', 'physics']
const rayEnd = (i: number): Point => [1010 + 70 * Math.sin((Math.PI * i) / 5), 165 + 70 * i]

/** The tiles that swell as they are named, and when. */
const POPS: Record<string, number> = { matrices: 0.27, calculus: 0.39, stats: 0.51, physics: 0.63 }

const TRAITS = [
  ['calculadora científica programable', 250, 0.3, RAYOS[0]],
  ['graficadora', 502, 0.6, RAYOS[2]],
  ['cálculo simbólico', 678, 0.78, RAYOS[4]],
] as const

const PROMISES = [
  ['Español', 'globe', V.acento, 0.06],
  ['Sin anuncios', Ban, V.oro, 0.2],
  ['Sin conexión', 'wifi-off', V.p1, 0.4],
] as const

const HANDHELD = { x: 96, y: 124, alto: 466 }
const LIBRARY: Rect = [384, 130, 856, 454]

export default {
  ch: 'Esto es Tavelo',
  icono: 'sparkles',
  beats: [
    {
      t: 'Te presentamos Tavelo: una calculadora científica programable, graficadora y con cálculo simbólico.',
    },
    {
      t: 'Tiene pantalla y teclado, como una de bolsillo, y cada tema se trabaja en su propia app.',
      atLeast: 8,
    },
    { t: 'La biblioteca las reúne todas: matrices, cálculo, estadística, física y muchas más.', atLeast: 8 },
    { t: 'Está en español, no tiene anuncios y, tras la primera carga, funciona sin conexión.', atLeast: 8 },
  ],

  draw(ctx, t) {
    layer(ctx, 1 - t.ramp(1, 0, 0.12), () => drawTitle(ctx, t))
    const pantalla = (ctx: Ctx, lcd: Rect) => vtHomeScreen(ctx, lcd, t.ramp(1, 0.3, 0.4))
    vtDeviceAssembly(ctx, { ...HANDHELD, cas: 'idle', pantalla }, t.linear(1, 0.06, 0.42))
    drawFlyingIcons(ctx, t, t.after(1, 0.34) ? drawLibraryWindow(ctx, t) : undefined)
    drawPromises(ctx, t)
  },
} satisfies Scene

function drawTitle(ctx: Ctx, t: SceneTime) {
  drawLogoBeam(ctx, 430, 320, 210, t.linear(0, 0.02, 0.5), t.ramp(0, -0.04, 0.08), rayEnd)
  layer(ctx, t.ramp(0, 0.1, 0.25), () => {
    vtText(ctx, 'Tavelo', 430, 452, { size: 64, w: 600, align: 'center' })
    vtText(ctx, 'CAS · Ω‑7', 430, 502, { size: 22, font: FUENTES.mono, color: V.mut, align: 'center' })
  })
  for (const [text, x, at, color] of TRAITS)
    vtChip(ctx, text, x, 562, { ...tinted(color), color: V.ink, center: true, a: t.cue(0, at, 0.06) })
}

/** The handheld's screen grows into a window. Returns its tiles. */
function drawLibraryWindow(ctx: Ctx, t: SceneTime) {
  const morph = t.ramp(1, 0.36, 0.56)
  const rect = vtLerpRect(vtDevice(ctx, { ...HANDHELD, a: 0 }).lcd, LIBRARY, morph)
  const { hits } = vtAppWindow(ctx, rect, {
    a: t.ramp(1, 0.34, 0.4),
    barra: vtLerp(9, 34, morph),
    cas: 'idle',
    dibuja: (ctx, inside) => drawLibrary(ctx, inside, t),
  })
  vtBox(ctx, ...rect, { r: 18, fill: V.bg, a: 0.88 * t.ramp(3, 0, 0.1) })
  return hits
}

function drawLibrary(ctx: Ctx, inside: Rect, t: SceneTime) {
  const { tiles } = vtHomeScreen(ctx, inside, t.ramp(1, 0.5, 0.58), { columnas: 8, p: 0 })
  const popped = (id: string) => (POPS[id] ? t.cue(2, POPS[id], 0.04) - t.cue(2, POPS[id] + 0.09, 0.04) : 0)
  for (const tile of allApps().toSorted((a, b) => popped(a.id) - popped(b.id))) {
    const [x, y, w, h] = tiles[tile.id]!
    const featured = FEATURED.indexOf(tile.id)
    const a = featured < 0 ? t.cue(2, 0.007 * tile.n, 0.05) : t.cue(1, 0.76 + 0.035 * featured, 0.04)
    const wave = 0.84 + 0.012 * ((tile.n - 1) % 8)
    const pop = POPS[tile.id]
    vtBox(ctx, x, y, w, h, { r: 8, fill: D.lcd2, a: 1 - a })
    vtAppTile(ctx, x, y, w, tile, {
      a,
      escala: 1 + 0.28 * popped(tile.id) + 0.1 * t.bump(2, wave, wave + 0.07),
      sel: pop !== undefined && t.after(2, pop),
    })
  }
  return tiles
}

/** Each icon waits at the end of its ray, and then flies to its tile. */
function drawFlyingIcons(ctx: Ctx, t: SceneTime, tiles?: Record<string, Rect>) {
  for (const [i, id] of FEATURED.entries()) {
    const come = t.cue(0, 0.42 + 0.03 * i)
    const q = t.cue(1, 0.56 + 0.035 * i, 0.2)
    const [fromX, fromY] = rayEnd(i)
    const [left, top, w] = tiles?.[id] ?? LIBRARY
    const x = vtLerp(fromX, left + w / 2, q)
    const y = vtLerp(fromY, top + 0.27 * w, q) - 50 * Math.sin(Math.PI * q)
    const a = come * (1 - t.cue(1, 0.76 + 0.035 * i, 0.05))
    vtIconBadge(ctx, app(id).icono, x, y, vtLerp(54 * come, 0.42 * w, q), RAYOS[i]!, a)
  }
}

function drawPromises(ctx: Ctx, t: SceneTime) {
  for (const [i, [label, icon, color, at]] of PROMISES.entries()) {
    const come = t.cue(3, at)
    layer(ctx, come, () => {
      ctx.translate(415 + 272 * i, 216 + 30 * (1 - come))
      vtCard(ctx, 0, 0, 250, 220)
      vtDot(ctx, 125, 84, 50, { fill: V.panel2, stroke: color })
      vtIcon(ctx, icon, 125, 84, 54, color)
      vtText(ctx, label, 125, 174, { size: 28, w: 600, align: 'center' })
    })
  }
  vtChip(ctx, CREDITO, 812, 492, { w: 500, stroke: V.linea, fill: V.panel2, center: true, a: t.cue(3, 0.72) })
}
