/*
 * Draws the closing lesson in five beats: the manual, the film's player, the handheld beside the
 * shrunken player, help through F1, and a farewell. `prepare` has to run before `draw`, because it
 * fills `derivative`, which the F1 beat reads at module level. After that, a frame follows from
 * the scene time alone: `draw` paints overlapping layers whose opacity comes from windows and
 * cues, so later calls cover earlier ones. The player's rectangle and its mode are timed
 * separately and must be kept in step.
 */
import { capitalized } from '../../../engines/text/wording.ts'
import { findEntry } from '../../../shell/catalog/search.ts'
import type { CatalogEntry } from '../../../shell/catalog/sources.ts'
import { MANUAL_TEXTS } from '../../../shell/panels/manual-texts.ts'
import { translate } from '../../../shell/texts.ts'
import { VERSION } from '../../../shell/version.ts'
import { app } from '../../kit/apps.ts'
import {
  type Ctx,
  clipped,
  layer,
  type Point,
  type Rect,
  vtRectCenter,
  vtScaledView,
} from '../../kit/canvas.ts'
import { tinted, vtCard, vtChip } from '../../kit/cards.ts'
import { drawBodyStrip, vtDevice } from '../../kit/device/handheld.ts'
import { vtPcKey } from '../../kit/device/keys.ts'
import { pressing, type TypedSession, typedLine, typingAt } from '../../kit/device/presses.ts'
import { drawLogoBeam } from '../../kit/figures/prism.ts'
import { vtIcon } from '../../kit/icons.ts'
import {
  CREDITO,
  DEVICE_COLORS as D,
  FUENTES,
  RAYOS,
  siteAddress,
  VIDEO_COLORS as V,
} from '../../kit/palette.ts'
import { drawCasScreen } from '../../kit/screen/calculators.ts'
import { drawCatalogCard } from '../../kit/screen/catalog-card.ts'
import { chips, drawCaret, vtPanel } from '../../kit/screen/controls.ts'
import { vtArrow, vtBox, vtDot } from '../../kit/shapes.ts'
import { fontOf, vtMeasure, vtText, vtTextBlock } from '../../kit/text.ts'
import { type SceneTime, vtKeyframes, vtPointerPath } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawPlayerMock } from './player-mock.ts'

/**
 * The numbers place the typing in beat 2; `drawHandheld` cues the result at 0.61 of that beat,
 * just before the 0.62 here, so the two have to move together.
 */
const PRODUCT = typedLine('7 * 8 enter', [2, 0.36, 0.62], '7\\times8', '56')

export const typed: TypedSession = { app: 'cas', lines: [PRODUCT] }

/** The function that F1 is asked about. An exam that hides the CAS hides it too. */
let derivative: CatalogEntry | null = null

/**
 * Sorted by `from`, the fraction of beat 2 at which a mode starts; `playerMode` takes the last one
 * passed, so the order matters. 0.22 and 0.76 lie halfway through the two shrinking moves in
 * `drawPlayer` (0.16 to 0.28 and 0.72 to 0.8), which hides the change of contents inside the
 * motion.
 */
const MODES = [
  { mode: 'grande', icon: 'maximize', from: 0, text: 'Con los capítulos y todos los controles.' },
  {
    mode: 'mini',
    icon: 'minimize',
    from: 0.22,
    text: 'En una esquina: la calculadora responde mientras miras.',
  },
  { mode: 'barra', icon: 'panel-bottom', from: 0.76, text: 'Sin imagen: quedan la voz y los subtítulos.' },
] as const

/**
 * The drawing code refers to beats by their index here, so inserting or moving one shifts the
 * numbers in the cues below. The F1 beat has a `v` that spells the key out in words, while its `t`
 * keeps the symbol.
 */
export default {
  ch: 'Manual, video y ayuda',
  icono: 'book-open',
  beats: [
    {
      t: 'El botón del libro abre el manual: los primeros pasos, las apps, el teclado, las fórmulas y el modo examen.',
      atLeast: 10,
    },
    { t: 'El botón de al lado abre este video. Elige un capítulo de la lista o sigue donde lo dejaste.' },
    {
      t: 'Si lo minimizas, sigue en una esquina y puedes pulsar las mismas teclas. Si aún estorba, redúcelo a una barra.',
      atLeast: 11,
    },
    {
      t: 'Con un teclado físico, F1 abre la ayuda de la app o, si el cursor está en una función, explica esa función.',
      v: 'Con un teclado físico, efe uno abre la ayuda de la app o, si el cursor está en una función, explica esa función.',
    },
    { t: 'Eso es Tavelo. Gracias por llegar hasta aquí: ahora te toca a ti.', atLeast: 8 },
  ],

  // Until this has finished, or when the search finds no entry, `derivative` stays null and the F1
  // beat leaves out the call and the catalog card.
  async prepare() {
    const { loadCatalog } = await import('../../../shell/catalog/entries.ts')
    derivative = findEntry(await loadCatalog(), 'diff', 'cas')
  },

  draw(ctx, t) {
    layer(ctx, t.window(0, 2), () => drawDoors(ctx, t))
    // The second factor fades the panel out early in beat 1, so that the player, which starts from
    // this same rectangle, seems to replace it.
    vtPanel(
      ctx,
      [430, 256, 800, 334],
      'Manual de usuario',
      t.cue(0, 0.22, 0.05) * (1 - t.cue(1, 0.2, 0.05)),
      (ctx, rect) => drawManual(ctx, rect, t),
    )
    // Painted before the player, which covers it at full size and uncovers it while shrinking to
    // the corner.
    layer(ctx, t.window(2, 4), () => drawHandheld(ctx, t))
    layer(ctx, t.window(1, 3) * t.cue(1, 0.26), () => drawPlayer(ctx, t))
    layer(ctx, t.window(2, 3), () => drawModes(ctx, t))
    layer(ctx, t.window(3, 4), () => drawFunctionHelp(ctx, t))
    layer(ctx, t.window(4), () => drawClosing(ctx, t))
  },
} satisfies Scene

/** The prism's rays meet on the button that is spoken of. */
function drawDoors(ctx: Ctx, t: SceneTime) {
  // The switch at 0.1 comes just before the pointer reaches the film button at 0.12. `as const`
  // keeps `lit` a union of the two button names, which `under` needs for its parameter.
  const [lit, tip] = t.after(1, 0.1)
    ? (['film', 'Video tutorial: cómo usar Tavelo CAS'] as const)
    : (['book-open', 'Manual de usuario y derechos de autor'] as const)
  // The strip is drawn first because it returns the rectangles of its buttons, from which the
  // pointer's stops are computed. 198 is the strip's lower edge, 126 + 72.
  const { buttons } = drawBodyStrip(ctx, [430, 126, 800, 72], t.after(0, 0.14) ? lit : undefined)
  const under = (name: typeof lit): Point => [vtRectCenter(buttons[name]!)[0], 198]
  // Two successive stops under the book hold the pointer still from 0.16 of beat 0 until beat 1
  // begins to move it.
  const [x, y] = vtPointerPath(t.p, [
    [t.at(0, 0.08), 470, 198],
    [t.at(0, 0.16), ...under('book-open')],
    [t.at(1, 0.02), ...under('book-open')],
    [t.at(1, 0.12), ...under('film')],
  ])
  drawLogoBeam(ctx, 230, 246, 140, t.linear(0, -0.03, 0.1), 1, (ray) => [x, y + 2.4 * ray], 0.85)
  vtDot(ctx, x, y + 6, 8 + 1.5 * Math.sin(6 * t.lt), { fill: V.blanco, glow: 22, a: t.cue(0, 0.08, 0.03) })
  vtChip(ctx, tip, x + 130, 233, {
    size: 16,
    center: true,
    stroke: V.oro,
    fill: V.bg,
    a: t.cue(0, 0.16, 0.04),
  })
}

/**
 * The manual's own sections come first, so one index serves the chips, `MANUAL_TEXTS` and `TURNS`.
 * The last two chips have no text here and are never selected.
 */
const SECTIONS = [...MANUAL_TEXTS.map(({ label }) => label), 'Video tutorial', 'Créditos']
/** When the panel turns to each of the first sections. */
const TURNS = [0, 0.46, 0.58, 0.7, 0.82]

/** The beginning of a section, without its marks. */
function drawManual(ctx: Ctx, [x, y, w]: Rect, t: SceneTime) {
  // At 0.5 of beat 0 the turns 0 and 0.46 have passed, which gives section 1. Before the first
  // turn the search returns -1, and the maximum lifts it to 0.
  const section = Math.max(
    0,
    TURNS.findLastIndex((at) => t.after(0, at)),
  )
  // Takes what lies between the first and second '## ', so the text needs at least one such mark.
  // '## Uno\n\nHola **tú**\n- a' yields the heading 'Uno' and the lines 'Hola tú' and '- a'; runs
  // of line breaks collapse into one.
  const [heading = '', ...lines] = MANUAL_TEXTS[section]!.text.split('## ')[1]!
    .replaceAll('*', '')
    .trim()
    .split(/\n+/)
  chips(ctx, x, y + 12, SECTIONS, section, { size: 14.5 })
  // The cue belongs to the current section's own turn, so the text fades in afresh at each change.
  layer(ctx, t.cue(0, TURNS[section]!, 0.02), () => {
    vtText(ctx, heading, x, y + 58, { size: 20, w: 600, color: D.tinta })
    vtTextBlock(ctx, lines.join('\n').replace(/^- /gm, '• '), x, y + 92, w, {
      size: 17,
      w: 400,
      lh: 25,
      color: D.tinta,
    })
  })
}

function drawHandheld(ctx: Ctx, t: SceneTime) {
  const { key, entrada } = typingAt(t, typed.lines)
  const ents = [{ e: PRODUCT.input, r: PRODUCT.result, size: 34, a: t.cue(2, 0.61, 0.03) }]
  // The function call fills the screen's content in beat 3 alone; in beat 2 the screen shows the
  // typed product and its result.
  const contenido = t.beat === 3 ? (ctx: Ctx, x: number, y: number) => drawCall(ctx, x, y - 6, t) : undefined
  vtDevice(ctx, {
    x: 440,
    y: 126,
    alto: 464,
    app: app('cas').nombre,
    pantalla: (ctx, lcd) =>
      vtScaledView(ctx, lcd, 400, (ctx, rect) => drawCasScreen(ctx, rect, { ents, entrada, contenido })),
    ...pressing(key),
  })
}

/** The catalog's example, with the caret inside its bracket. */
function drawCall(ctx: Ctx, x: number, y: number, t: SceneTime) {
  if (!derivative?.example) return
  const look = { size: 22, font: FUENTES.mono, color: D.tinta }
  // The width of what precedes the bracket, 'diff' in 'diff(…)', sizes the tinted box and places
  // the caret, so both follow a name of another length.
  const name = vtMeasure(ctx, derivative.example.split('(')[0]!, look.size, 500, look.font)
  vtBox(ctx, x - 3, y - 16, name + 5, 32, { r: 5, fill: D.acentoSuave })
  vtText(ctx, derivative.example, x, y, look)
  drawCaret(ctx, x + name + 12, y, 30, t.lt)
}

/**
 * At 0.5 of beat 2 this gives 'mini'. The fallback matters in beat 1, when the player is already
 * visible but no threshold of beat 2 has passed.
 */
const playerMode = (t: SceneTime) => MODES.findLast(({ from }) => t.after(2, from)) ?? MODES[0]

function drawPlayer(ctx: Ctx, t: SceneTime) {
  // Repeated rectangles are pauses: the player grows out of the manual's place, waits, shrinks to
  // the corner, waits, and folds to a bar whose lower edge stays at 590.
  const rect = vtKeyframes<[number, number, number, number]>(t.p, [
    [t.at(2), 430, 256, 800, 334],
    [t.at(2, 0.06), 410, 126, 820, 464],
    [t.at(2, 0.16), 410, 126, 820, 464],
    [t.at(2, 0.28), 810, 300, 420, 290],
    [t.at(2, 0.72), 810, 300, 420, 290],
    [t.at(2, 0.8), 810, 506, 420, 84],
  ])
  drawPlayerMock(ctx, rect, t, playerMode(t).mode)
}

function drawModes(ctx: Ctx, t: SceneTime) {
  const current = playerMode(t)
  for (const [i, row] of MODES.entries()) {
    const y = 220 + 66 * i
    // Comparing by identity works because `playerMode` returns an element of `MODES` itself, not a
    // copy.
    const on = row === current
    vtCard(ctx, 60, y - 26, 310, 52, 1, on ? tinted(V.acento) : {})
    vtIcon(ctx, row.icon, 94, y, 24, on ? V.acento : V.mut)
    vtText(ctx, capitalized(row.mode), 124, y, { size: 22, w: 600, color: on ? V.ink : V.mut })
  }
  vtTextBlock(ctx, current.text, 62, 420, 306, { size: 20, color: V.mut })
}

function drawFunctionHelp(ctx: Ctx, t: SceneTime) {
  vtIcon(ctx, 'laptop', 220, 280, 110, V.mut, { w: 1.4 })
  vtPcKey(ctx, 'F1', 220, 376, 1, { press: t.during(3, 0.26, 0.34) })
  vtText(ctx, 'teclado de computador', 220, 432, { size: 19, color: V.mut, align: 'center' })
  // The laptop and the key are drawn before this exit, so they appear even without a catalog
  // entry.
  if (!derivative) return
  // A constant keeps the non-null type inside the callback below, where TypeScript drops the
  // narrowing of a module-level `let`.
  const entry = derivative
  const come = t.cue(3, 0.34)
  // The panel rises 20 units as it fades in, starting at 0.34, the moment the key's press ends.
  vtPanel(ctx, [740, 176 + 20 * (1 - come), 490, 350], translate('catalog.title'), come, (ctx, rect) =>
    drawCatalogCard(ctx, rect, entry, { size: 19 }),
  )
  vtArrow(ctx, 734, 323, 676, 323, { p: t.cue(3, 0.44), color: V.oro })
}

/** The rays write the address that the film came from. */
function drawClosing(ctx: Ctx, t: SceneTime) {
  const address = { size: 60, w: 700, max: 700 }
  // Capped like the `fillText` call below, which condenses longer text to 700, so the gradient,
  // the clip and the dot match the width actually drawn. A width of 500 puts `left` at 580,
  // centred on 830.
  const width = Math.min(address.max, vtMeasure(ctx, siteAddress(), address.size, address.w))
  const left = 830 - width / 2
  const written = t.linear(4, 0.16, 0.48)
  drawLogoBeam(
    ctx,
    270,
    340,
    170,
    t.linear(4, 0.02, 0.18),
    1,
    (ray) => [left - 16, 322 + 9 * (ray - 2.5)],
    1 - 0.6 * t.ramp(4, 0.46, 0.58),
  )
  vtText(ctx, 'Tavelo', 858, 222, { size: 54, w: 600, align: 'right' })
  vtText(ctx, 'CAS', 876, 222, { size: 50, font: FUENTES.mono, color: V.acento })
  // The whole address is painted each frame and the clip uncovers it from the left. The gradient
  // spans the full width, so a letter keeps its colour while the clip opens.
  clipped(ctx, [left, 270, width * written, 104], () => {
    const rainbow = ctx.createLinearGradient(left, 0, left + width, 0)
    // Spreads the colours evenly from 0 to 1, which needs at least two of them to avoid dividing
    // by zero.
    for (const [i, color] of RAYOS.entries()) rainbow.addColorStop(i / (RAYOS.length - 1), color)
    ctx.fillStyle = rainbow
    ctx.font = fontOf(address.size, address.w)
    ctx.textAlign = 'left'
    ctx.textBaseline = 'middle'
    ctx.fillText(siteAddress(), left, 324, address.max)
  })
  // The dot rides on the clip's edge; the sine makes it brightest halfway and invisible before and
  // after the writing.
  vtDot(ctx, left + width * written, 322, 9, { fill: V.blanco, glow: 26, a: Math.sin(Math.PI * written) })
  vtText(ctx, CREDITO, 830, 416, { size: 28, w: 600, color: V.oro, align: 'center', a: t.cue(4, 0.46, 0.12) })
  const rights = `Tavelo CAS v${VERSION} · Los créditos y los derechos de autor están en el manual.`
  vtText(ctx, rights, 830, 466, { size: 18, color: V.mut, align: 'center', a: t.cue(4, 0.62) })
}
