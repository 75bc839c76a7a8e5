/*
 * Draws a scene about the app library: it opens, is filtered by area, launches two apps by number
 * and shows how an app's number changes under a filter. The scene's draw function derives each
 * frame from the time alone. It passes the stage a painter that draws the library and, on top of
 * it, an app that is opening; the painter's rectangles come back through the stage and guide the
 * pointer. One table of chip taps drives both the filter and the pointer, so the two can't drift
 * apart. The numbers in the text and on the keys come from the app list, not from literals.
 */
import { type HomeAreaId, homeAreas } from '../../../shell/areas.ts'
import { allApps, app, type FilmApp } from '../../kit/apps.ts'
import { type Ctx, layer, type Painter, type Rect, vtLerpRect, vtRectCenter } from '../../kit/canvas.ts'
import { vtCard, vtChip } from '../../kit/cards.ts'
import { vtKeySchedule } from '../../kit/device/presses.ts'
import { drawCalcStage } from '../../kit/device/window.ts'
import { vtGraph } from '../../kit/figures/graph.ts'
import { vtIcon } from '../../kit/icons.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { vtPointerTour } from '../../kit/pointing.ts'
import { drawCalcScreen, drawCasScreen } from '../../kit/screen/calculators.ts'
import { drawFormField, vtButton, vtTabRow } from '../../kit/screen/controls.ts'
import { trazo, vtArrow, vtBox, vtLine } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtLerp, vtRamp, vtStepSchedule } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawLibrary, WIDE_STAGE } from './stage.ts'

const ODE = app('ode')
const CAS = app('cas')
/**
 * Destructuring a string takes its characters, so 23 would give '2' and '3'. The scene presses
 * exactly these two keys, so it needs an app whose number has two digits.
 */
const [TENS = '', UNITS = ''] = String(ODE.n)

/**
 * Without an area the filter lets all apps through, which is what the "Todas" chip stands for.
 */
const appsOf = (area?: HomeAreaId) => allApps().filter((app) => !area || app.area === area)
const ODE_AREA = homeAreas.find(({ id }) => id === ODE.area)!.short
/**
 * `indexOf` compares by identity, so `app('ode')` has to be the very object that `allApps()`
 * holds; otherwise the place would come out as 0.
 */
const ODE_IN_AREA = appsOf(ODE.area).indexOf(ODE) + 1

/** The chips that are tapped: beat, fraction and area; none is "Todas". */
const CHIPS: readonly (readonly [beat: number, when: number, area?: HomeAreaId])[] = [
  [0, 0],
  [1, 0.2, 'general'],
  [1, 0.34, 'graficas'],
  [1, 0.48, 'algebra'],
  [1, 0.62, 'calculo'],
  [1, 0.76, 'discreta'],
  [1, 0.92],
  [4, 0.3, ODE.area],
]

export default {
  ch: 'La biblioteca de apps',
  icono: 'library',
  beats: [
    {
      t: `La tecla ⌂ abre la biblioteca: ${allApps().length} apps, cada una con su número.`,
      v: 'La tecla de la casa abre la biblioteca: todas las aplicaciones, cada una con su número.',
    },
    { t: 'Los botones de arriba la filtran por área: gráficas, álgebra, cálculo, discreta.', atLeast: 9 },
    {
      t: `Toca una app o escribe su número: ${TENS} y ${UNITS} abren la ${ODE.n}, ${ODE.nombre}.`,
      v: 'Toca una aplicación o escribe su número: con estas dos cifras se abre Ecuaciones diferenciales.',
      atLeast: 8,
    },
    {
      t: 'Si aún puede llegar otra cifra, la biblioteca espera un segundo; con enter, la app se abre enseguida.',
      v: 'Si aún puede llegar otra cifra, la biblioteca espera un segundo; con énter, la app se abre enseguida.',
    },
    { t: 'Con un filtro activo, los números empiezan de nuevo dentro de esa área.', atLeast: 8 },
  ],

  draw(ctx, t) {
    // Each home press comes just before the open app begins to shrink or the library begins to
    // show, and each final key just before its app begins to grow.
    const key = vtKeySchedule(t.p, [
      [t.at(0, 0.08), 'home'],
      [t.at(2, 0.4), TENS],
      [t.at(2, 0.5), UNITS],
      [t.at(3, 0.04), 'home'],
      [t.at(3, 0.66), String(CAS.n)],
      [t.at(3, 0.74), 'enter'],
      [t.at(4, 0.04), 'home'],
    ])
    // Each `q` rises when the app opens and falls back to 0 after the home key, so their product
    // is how far the app is open. The first one above 0 is drawn; at 0 for both, the library
    // stands alone.
    const opened = [
      { app: ODE, q: t.cue(2, 0.54) * (1 - t.cue(3, 0.05)), paint: drawOdeScreen },
      { app: CAS, q: t.cue(3, 0.77) * (1 - t.cue(4, 0.05)), paint: drawCasScreen },
    ].find(({ q }) => q > 0)
    // The title changes to the app's name once the tile is more than half grown, and goes back at
    // the same point when it shrinks.
    const title = opened && opened.q > 0.5 ? opened.app.nombre : t.after(0, 0.12) ? 'Inicio' : 'Calculadora'
    // The library is drawn first because the opening grows from the tile's rectangle. That tile
    // must exist, which holds as the filter is back on "Todas" from 0.92 of beat 1 until 0.3 of
    // beat 4, while the apps open and close.
    const screen = (ctx: Ctx, rect: Rect) => {
      const hits = drawHome(ctx, rect, t)
      if (opened) drawOpening(ctx, hits.tiles[opened.app.id]!, rect, opened.q, opened.app, opened.paint)
      return hits
    }

    const { hits } = drawCalcStage(ctx, t.p, key, title, screen, WIDE_STAGE)
    // This comes before the early return, so the card doesn't depend on the stage having returned
    // any hits.
    layer(ctx, t.cue(4, 0.42), () => drawRenumbering(ctx, t))
    if (!hits) return
    // The first entry of the table is the starting filter, not a tap, so the pointer skips it.
    const taps = CHIPS.slice(1).map(([beat, when, area]) => {
      const [x, y] = vtRectCenter(hits.chips[area ?? 'todas']!)
      return [t.at(beat, when), [x, y + 8], 1] as const
    })
    const tile = hits.tiles.graph2d
    const hover = [t.at(2, 0.12), tile && vtRectCenter(tile)] as const
    const seen = t.cue(1, 0.06) * (1 - t.cue(2, 0.26)) + t.span(4, 0.16, 0.42)
    // The stops must stay in order of time: six chips are tapped in beat 1, the tile is hovered in
    // beat 2, and the last chip is tapped in beat 4. Hence the hover goes in before the last tap.
    vtPointerTour(ctx, t.p, [...taps.slice(0, -1), hover, ...taps.slice(-1)], seen)
  },
} satisfies Scene

function drawHome(ctx: Ctx, rect: Rect, t: SceneTime) {
  const steps = CHIPS.map(([beat, when, area]) => [t.at(beat, when), area] as const)
  // A change of filter takes 0.55 seconds. During it `prev` and `v` hold the old and new area, and
  // `p` how far the change has come.
  const chip = vtStepSchedule(t.p, steps, 0.55 / t.k.dur)
  // The first digit alone selects the app with that number, then the second digit moves the
  // selection on: after a 2, index 1 is selected. This relies on the app list being in order of
  // number.
  const selections = [
    [0, undefined],
    [t.at(2, 0.1), 'graph2d'],
    [t.at(2, 0.4), allApps()[Number(TENS) - 1]!.id],
    [t.at(2, 0.5), ODE.id],
    [t.at(3, 0.66), CAS.id],
    [t.at(4, 0.3), ODE.id],
  ] as const
  const hits = drawLibrary(ctx, rect, {
    apps: { prev: appsOf(chip.prev), v: appsOf(chip.v), p: chip.p },
    area: chip.v,
    sel: vtStepSchedule<string | undefined>(t.p, selections).v,
    entered: t.linear(0, 0.14, 0.6),
    numbers: t.cue(0, 0.66) * (1 - t.cue(1, 0)) + t.cue(4, 0.38),
  })
  // The calculator lies over the library and fades away from 0.1 to 0.14, so the library is
  // revealed from beneath. The opaque box is needed to hide the tiles until then.
  layer(ctx, 1 - t.ramp(0, 0.1, 0.14), () => {
    vtBox(ctx, ...rect, { r: 0, fill: D.lcd })
    drawCalcScreen(ctx, rect)
  })
  // Progress times duration gives seconds: 0.01 of a scene of 60 seconds is 0.6.
  const secondsSince = (beat: number, when: number) => (t.p - t.at(beat, when)) * t.k.dur
  if (t.during(2, 0.4, 0.5)) drawWaitingDigit(ctx, rect, TENS, secondsSince(2, 0.4))
  if (t.during(3, 0.66, 0.77)) drawWaitingDigit(ctx, rect, String(CAS.n), secondsSince(3, 0.66))
  return hits
}

/** A digit that waits for another; its ring runs out in the second that it waits. */
function drawWaitingDigit(ctx: Ctx, [x, y, w, h]: Rect, digit: string, seconds: number) {
  // The badge sits at a fixed distance from the lower right corner of the screen, whatever the
  // screen's size.
  const [cx, cy] = [x + w - 62, y + h - 50]
  vtBox(ctx, cx - 30, cy - 30, 60, 60, { r: 30, fill: D.acento })
  vtText(ctx, `${digit}…`, cx, cy + 1, { size: 24, w: 700, color: D.tTinta, align: 'center' })
  // Forty-nine points make 48 steps of π/24, a full turn that closes on its start. It begins at
  // the top and runs anticlockwise, because the sine is subtracted from x.
  const ring = Array.from({ length: 49 }, (_, i) => {
    const angle = (i * Math.PI) / 24
    return [cx - 37 * Math.sin(angle), cy - 37 * Math.cos(angle)] as const
  })
  // The share left to draw falls by one per second: after 0.25 seconds, three quarters of the ring
  // remain.
  trazo(ctx, ring, 1 - seconds, { color: V.oro, w: 4 })
}

/** A tile grows until it fills the screen, and gives way to its app. */
function drawOpening(ctx: Ctx, tile: Rect, screen: Rect, q: number, app: FilmApp, paint: Painter) {
  // Every measure follows the same `q`. At 0.5 the corner radius is 5, the icon measures 70 and
  // sits 22 above the centre of the box.
  const box = vtLerpRect(tile, screen, q)
  const [x, y] = vtRectCenter(box)
  // The crossfade waits until `q` is 0.7, when the box is already large, and ends as it fills the
  // screen.
  const arrived = vtRamp(q, 0.7, 1)
  vtBox(ctx, ...box, { r: 10 * (1 - q), fill: D.lcd })
  layer(ctx, 1 - arrived, () => {
    vtBox(ctx, ...box, { r: 10 * (1 - q), stroke: D.acento })
    vtIcon(ctx, app.icono, x, y - vtLerp(14, 30, q), vtLerp(30, 110, q), app.color)
    const name = {
      size: vtLerp(13, 26, q),
      w: 600,
      color: D.tinta,
      align: 'center',
      max: box[2] - 8,
    } as const
    vtText(ctx, app.nombre, x, y + vtLerp(22, 60, q), name)
  })
  // The app is painted into the full screen rather than into the growing box, so its layout keeps
  // still while it fades in.
  layer(ctx, arrived, () => paint(ctx, screen))
}

function drawOdeScreen(ctx: Ctx, [x, y, w, h]: Rect) {
  // The screen shows the problem typed in but not yet solved, so the graph on the right has axes
  // and no curve.
  vtTabRow(ctx, x + 8, y + 21, Object.values(ODE.tabs), 0)
  vtLine(ctx, x, y + 41, x + w, y + 41, { color: D.linea })
  const label = 'EDO y condiciones (y′, y″, dy/dx o M dx + N dy = 0; y(0)=1, y′(0)=0)'
  const problem = "y'' + y' + 4y = 0, y(0)=1, y'(0)=0"
  drawFormField(ctx, x + 16, y + 68, label, problem, 0.56 * w, 1, { mono: true, act: true })
  vtButton(ctx, 'Resolver (enter)', x + 16, y + 126, { primario: true })
  // The graph spans 0.6 to 0.98 of the width. The field starts at 16 and takes 0.56 of it, so the
  // two stay apart only on screens wider than 400.
  vtGraph(ctx, [x + 0.6 * w, y + 58, 0.38 * w, h - 76], {
    xmin: -1,
    xmax: 6,
    ymin: -1.5,
    ymax: 1.5,
    letra: 15,
  })
}

function drawRenumbering(ctx: Ctx, t: SceneTime) {
  const number = { size: 44, w: 700, color: V.oro }
  vtCard(ctx, 466, 390, 600, 160)
  vtText(ctx, ODE.nombre, 766, 424, { size: 20, w: 600, align: 'center' })
  vtChip(ctx, 'Todas', 576, 490, { center: true })
  vtText(ctx, ODE.n, 630, 492, number)
  vtArrow(ctx, 710, 490, 810, 490, { p: t.cue(4, 0.5) })
  // The right half waits for the arrow, which starts at 0.5, so the number within the area reads
  // as the outcome of the filter.
  layer(ctx, t.cue(4, 0.56), () => {
    vtChip(ctx, ODE_AREA, 886, 490, { center: true })
    vtText(ctx, ODE_IN_AREA, 948, 492, number)
  })
}
