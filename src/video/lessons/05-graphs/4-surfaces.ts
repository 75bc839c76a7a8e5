/*
 * Draws a saddle that is typed, raised, turned, cut along its axes and finally turned into a torus
 * and a Möbius strip. One mesh serves the whole scene: `drawMorphSurface` computes its shape and
 * camera from the time and returns the projection, which the axes and the sections need in order
 * to lie on it. The gestures, the menu and the names are overlays that follow the same fractions
 * of a beat as the mesh, so a timing changed in one place has to be changed in the other.
 */
import { menuItems } from '../../../apps/graph3d/menu.ts'
import { type Ctx, layer, type Point } from '../../kit/canvas.ts'
import { vtCard, vtChip } from '../../kit/cards.ts'
import { sampled } from '../../kit/figures/curves.ts'
import {
  colorAlong,
  HEIGHT_COLORS,
  type Point3,
  type Projection,
  projected,
  vtMesh,
} from '../../kit/figures/space.ts'
import { conIcono, type IconName, vtIcon } from '../../kit/icons.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { etiqueta, vtPointerTour, vtTouch } from '../../kit/pointing.ts'
import { trazo, vtBox, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtNumber, vtText } from '../../kit/text.ts'
import { type SceneTime, vtLerp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { MOBIUS, MORE_SURFACES, type Surface, surfaceLine, TORUS } from './examples.ts'
import { drawGraphMenu, type MenuWalk, menuStops } from './menu.ts'
import {
  drawExpressionList,
  drawGraphToolbar,
  drawGraphWindow,
  drawTag,
  entered,
  type GraphLine,
  SPACE_TOOLS as TOOLS,
  type Typing,
  typedLine,
} from './window.ts'

/**
 * Entered at 0.24, when the mesh begins to appear, still flat; it rises from 0.3 on.
 */
const TYPED: Typing = ['z = x^2 - y^2', 0, 0.04, 0.24]
const CENTER: Point = [780, 378]

/**
 * The last pick falls at 0.95 of beat 3, just ahead of the change into the torus at the start of
 * beat 4. The labels have to match the menu's entries, as the walk looks them up.
 */
const TO_TORUS: MenuWalk = {
  beat: 3,
  opens: 0.12,
  /** As it is before anything is drawn. */
  menu: menuItems(
    ...([{ state: { settings: { proj: 'persp', mode: '3d' } } }, {}] as unknown as Parameters<
      typeof menuItems
    >),
  ),
  picks: [
    ['Galería de ejemplos (reemplaza la escena)', 0.32],
    ['Superficies paramétricas', 0.66],
    [TORUS.name, 0.95],
  ],
}

export default {
  ch: 'Superficies en el espacio',
  icono: 'box',
  app: 'graph3d',
  beats: [
    {
      t: 'En Gráficas 3D, z = x² − y² levanta una silla de montar. El color indica la altura.',
      v: 'En las gráficas del espacio, zeta igual a equis al cuadrado menos ye al cuadrado levanta una silla de montar. El color indica la altura.',
    },
    {
      t: 'Arrastra para girarla y verla por todos lados. Para acercarla o alejarla, usa la rueda del ratón o pellizca la pantalla.',
      atLeast: 10,
    },
    {
      t: 'A lo largo del eje x es una parábola que sube; a lo largo del eje y, una que baja. Se cruzan en el punto de silla.',
      v: 'A lo largo del eje equis es una parábola que sube; a lo largo del eje ye, una que baja. Se cruzan en el punto de silla.',
    },
    { t: 'En el menú hay una galería con cuádricas, superficies paramétricas, curvas y campos.', atLeast: 8 },
    {
      t: 'Prueba el toro, o la cinta de Möbius, que tiene una sola cara. Hay muchas figuras más.',
      v: 'Prueba el toro, o la cinta de Moebius, que tiene una sola cara. Hay muchas figuras más.',
      atLeast: 10,
    },
  ],

  draw(ctx, t) {
    drawGraphWindow(ctx, t, 'graph3d', () => {
      drawExpressionList(ctx, t.lt, [lineAt(t)], { typed: typedLine(t, [TYPED]), space: true })
      // Comes before the axes and sections for two reasons: they need its projection, and they are
      // painted over the surface.
      const proy = drawMorphSurface(ctx, t)
      // The axes and height scale belong to the saddle, so they fade out as it starts to become
      // the torus.
      layer(ctx, 1 - t.cue(4, 0, 0.06), () => {
        drawAxes(ctx, proy)
        layer(ctx, t.cue(0, 0.7), () => drawHeightScale(ctx))
      })
      layer(ctx, t.window(1, 2), () => drawGestures(ctx, t))
      layer(ctx, t.window(2, 3), () => drawSections(ctx, t, proy))
      layer(ctx, t.window(4), () => drawNames(ctx, t))
      drawGraphToolbar(ctx, TOOLS, [TOOLS.rotate, TOOLS.projection])
      drawGraphMenu(ctx, t, TO_TORUS)
      const stops = menuStops(t, TO_TORUS, TOOLS.menu.at)
      vtPointerTour(ctx, t.p, [[t.at(3), [1040, 420]], ...stops], t.window(3, 4))
    })
  },
} satisfies Scene

/**
 * 0.44 is halfway through the change from torus to strip, which runs from 0.34 to 0.54, so the
 * name and the typed line switch in the middle of it.
 */
const exampleAt = (t: SceneTime): Surface => (t.after(4, 0.44) ? MOBIUS : TORUS)

function lineAt(t: SceneTime): GraphLine {
  const look = { label: '1', color: D.curvas[0] }
  return t.after(4)
    ? { ...look, text: surfaceLine(exampleAt(t)), a: 1, note: 'Superficie paramétrica' }
    : { ...look, ...entered(t, TYPED), note: 'Superficie z = f(x,y)' }
}

/** The saddle rises out of the plane, and later becomes the torus, and that the strip. */
function drawMorphSurface(ctx: Ctx, t: SceneTime): Projection {
  // The strip starts at 0.34 only after the torus is complete at 0.2. If these overlapped, the
  // surface would set off for the strip from a half-made torus.
  const [risen, toTorus, toStrip] = [t.ramp(0, 0.3, 0.7), t.ramp(4, 0, 0.2), t.ramp(4, 0.34, 0.54)]
  const at = (u: number, v: number): Point3 => {
    // Spreads the parameters from 0..1 over −2..2: u = 0.75 and v = 0.5 give x = 1 and y = 0, and
    // so a height of 1 once risen.
    const [x, y] = [4 * u - 2, 4 * v - 2]
    const saddle: Point3 = [x, y, risen * (x * x - y * y)]
    return blend(blend(saddle, TORUS.at(u, v), toTorus), MOBIUS.at(u, v), toStrip)
  }
  // Grows to 1.18 with the wheel and returns to 1 with the pinch. `drawGestures` repeats these two
  // intervals for its hint and its fingers.
  const zoom = 1 + 0.18 * (t.ramp(1, 0.54, 0.7) - t.ramp(1, 0.78, 0.95))
  // The drag adds one full turn, so apart from the slow drift the saddle ends facing as it began.
  // The scale goes from 64 to 48 for the torus and 70 for the strip. Heights are flattened to 0.46
  // for the saddle, which reaches ±4, and return to true proportion for the torus.
  return vtMesh(ctx, at, {
    giro: 3.5 + 0.012 * t.lt + 2 * Math.PI * t.ramp(1, 0.05, 0.45) + Math.PI * t.ramp(4, 0.56, 1),
    elev: 0.45 + 0.25 * toTorus,
    cx: CENTER[0],
    cy: CENTER[1] - 22 * toTorus,
    escala: zoom * (64 - 16 * toTorus + 22 * toStrip),
    zEsc: vtLerp(0.46, 1, toTorus),
    n: 22,
    colores: HEIGHT_COLORS,
    a: t.cue(0, 0.24),
  }).proy
}

/**
 * Moves each point in a straight line, giving `from` at 0 and `to` at 1. The surfaces share u and
 * v, so a point keeps its place in the mesh.
 */
const blend = (from: Point3, to: Point3, by: number): Point3 => [
  vtLerp(from[0], to[0], by),
  vtLerp(from[1], to[1], by),
  vtLerp(from[2], to[2], by),
]

function drawAxes(ctx: Ctx, proy: Projection) {
  // Tips lie beyond the saddle, which spans ±2 across and ±4 in height. Each line runs from the
  // opposite point through the origin, with its letter at the positive end.
  const ends: Record<string, Point3> = { x: [3, 0, 0], y: [0, 3, 0], z: [0, 0, 5] }
  for (const [name, [x, y, z]] of Object.entries(ends)) {
    const tip = projected(proy, [x, y, z])
    vtLine(ctx, ...projected(proy, [-x, -y, -z]), ...tip, { color: D.tinta2, w: 1.5, dash: [6, 6], a: 0.8 })
    vtDrawTex(ctx, name, tip[0] + 7, tip[1] - 4, { size: 21, color: D.tinta })
  }
}

function drawHeightScale(ctx: Ctx) {
  vtCard(ctx, 392, 240, 76, 276)
  vtDrawTex(ctx, 'z', 445, 268, { size: 21, align: 'center' })
  // Strips are 6.4 high but 5.4 apart, so they overlap and leave no gaps. The first takes the top
  // colour (1) and the last the bottom one (0).
  for (let i = 0; i < 40; i++)
    vtBox(ctx, 436, 282 + 5.4 * i, 18, 6.4, { r: 0, fill: colorAlong(HEIGHT_COLORS, 1 - i / 39) })
  // Placed by hand to fit the bar, which runs from 282 to 499: 4 falls at 287, 0 at 391 and −4 at
  // 495.
  for (const z of [4, 0, -4])
    vtText(ctx, vtNumber(z), 428, 391 - 26 * z, { size: 16, font: FUENTES.mono, align: 'right' })
}

function drawGestures(ctx: Ctx, t: SceneTime) {
  // The three hints share one spot, so their times must not overlap: the first is gone by 0.5, the
  // second runs from 0.54 to 0.7, and the third starts at 0.74.
  const hint = (text: string, icon: IconName, a: number) =>
    vtChip(ctx, text, 1150, 556, { size: 16, right: true, fill: V.bg, dibujaIcono: conIcono(icon), a })
  layer(ctx, 1 - t.ramp(1, 0.46, 0.5), () => {
    // Crosses from 590 to 970 on the very ramp that turns the mesh, so the hand seems to drag it.
    const x = CENTER[0] + vtLerp(-190, 190, t.ramp(1, 0.05, 0.45))
    vtDot(ctx, x, 400, 23, { fill: V.blanco, stroke: D.tinta, a: 0.92 })
    vtIcon(ctx, 'hand', x, 400, 26, D.tinta)
    hint('arrastrar: girar', 'hand', 1)
  })
  hint('rueda del ratón: acercar', 'zoom-in', t.span(1, 0.54, 0.7))
  layer(ctx, t.cue(1, 0.74, 0.04), () => {
    for (const side of [-1, 1]) {
      // The fingers close from 110 to 36 on either side of the centre while the zoom goes back to
      // 1.
      const x = CENTER[0] + side * vtLerp(110, 36, t.ramp(1, 0.78, 0.95))
      vtDot(ctx, x, 330, 18, { fill: V.blanco, stroke: D.tinta, a: 0.8 })
      vtTouch(ctx, x, 330)
    }
    hint('en el celular: pellizcar', 'smartphone', 1)
  })
}

function drawSections(ctx: Ctx, t: SceneTime, proy: Projection) {
  // Both curves lie on the saddle z = x² − y²: with y = 0 it leaves x², with x = 0 it leaves −y².
  // They run over the same −2..2 as the mesh.
  const sections = [
    { name: 'z = x²', color: D.curvas[3], from: 0.05, at: (s: number): Point3 => [s, 0, s * s], y: 226 },
    { name: 'z = −y²', color: D.acento, from: 0.36, at: (s: number): Point3 => [0, s, -s * s], y: 270 },
  ]
  for (const { name, color, from, at, y } of sections) {
    const curve = sampled((s) => projected(proy, at(s)), -2, 2, 60)
    // A wider stroke underneath leaves a border 2 wide on each side, setting the curve off from
    // the mesh. Both strokes share one cue to grow together.
    trazo(ctx, curve, t.cue(2, from, 0.26), { color: D.lcd, w: 9 })
    trazo(ctx, curve, t.cue(2, from, 0.26), { color, w: 5 })
    drawTag(ctx, name, 1090, y, color, t.cue(2, from + 0.14), true)
  }
  layer(ctx, t.cue(2, 0.72), () => {
    etiqueta(ctx, 'punto de silla (0, 0, 0)', 950, 540, ...CENTER, 1, V.oro)
    // CENTER can stand for the origin here because the mesh is shifted from it only in beat 4. The
    // ring's radius swings between 5 and 15.
    vtDot(ctx, ...CENTER, 10 + 5 * Math.sin(6 * t.lt), { stroke: D.malo, lw: 3 })
    vtDot(ctx, ...CENTER, 6, { fill: D.malo })
  })
}

function drawNames(ctx: Ctx, t: SceneTime) {
  drawTag(ctx, exampleAt(t).name, 394, 200, D.acento, 1)
  // What each chip returns, plus a gap of 10, places the next one, so chips are called even before
  // they appear. They start 0.07 of the beat apart.
  let x = 394
  for (const [i, name] of MORE_SURFACES.entries())
    x += 10 + vtChip(ctx, name, x, 560, { size: 16, fill: V.bg, a: t.cue(4, 0.62 + 0.07 * i, 0.05) })
}
