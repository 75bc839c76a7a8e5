import { MOST_ROWS, offeredIn, searchCatalog } from '../../../shell/catalog/search.ts'
import type { CatalogEntry } from '../../../shell/catalog/sources.ts'
import { topicTaxonomy } from '../../../shell/home/topics.ts'
import type { AppHelp } from '../../../shell/panels/help.ts'
import { translate } from '../../../shell/texts.ts'
import { type Ctx, layer, type Point, type Rect, vtRectCenter } from '../../kit/canvas.ts'
import { vtPcKey } from '../../kit/device/keys.ts'
import { type TypedLine, typingAt } from '../../kit/device/presses.ts'
import { drawCalcStage, drawSideCard, drawSideNote } from '../../kit/device/window.ts'
import { vtDrawTex, vtMeasureTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, FUENTES, RAYOS, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { vtPointerTour } from '../../kit/pointing.ts'
import { drawCalcScreen } from '../../kit/screen/calculators.ts'
import { drawCatalogCard } from '../../kit/screen/catalog-card.ts'
import { drawCaret, drawFormField, vtPanel } from '../../kit/screen/controls.ts'
import { vtBox, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtText, vtTextBlock, wrapLines } from '../../kit/text.ts'
import { type SceneTime, vtSpan } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'

const KEYS: TypedLine[] = [
  { keys: 'shift menu', when: [0, 0.06, 0.24] },
  { keys: 'esc esc', when: [4, 0, 0.1] },
]

/** What the real catalog and the calculator's help hold. */
let entries: readonly CatalogEntry[] = []
let help: AppHelp | undefined
let everywhere: AppHelp['shortcuts']
const searches = new Map<string, CatalogEntry[]>()

function found(query: string): CatalogEntry[] {
  if (!searches.has(query)) searches.set(query, searchCatalog(entries, query, { app: 'calculator' }))
  return searches.get(query)!
}

export default {
  ch: 'El catálogo y la ayuda',
  icono: 'library',
  app: 'calculator',
  beats: [
    {
      t: 'Con shift + menu abres el catálogo: funciones, comandos, constantes y herramientas, por categorías.',
      v: 'Con shift y menú abres el catálogo: funciones, comandos, constantes y herramientas, por categorías.',
    },
    {
      t: 'Busca con tus palabras: «seno» encuentra la función «sin», y su ficha dice qué hace, con un ejemplo.',
      v: 'Busca con tus palabras: al escribir seno aparece la función, y su ficha dice qué hace, con un ejemplo.',
    },
    {
      t: '«Insertar» la escribe en la línea de entrada y deja el cursor entre los paréntesis.',
      v: 'Insertar la escribe en la línea de entrada y deja el cursor entre los paréntesis.',
    },
    {
      t: 'En un computador, F1 con el cursor dentro de una función abre su ficha.',
      v: 'En un computador, la tecla efe uno, con el cursor dentro de una función, abre su ficha.',
    },
    {
      t: 'Fuera de una función, F1 abre la ayuda de la app, con sus consejos y sus atajos.',
      v: 'Fuera de una función, efe uno abre la ayuda de la aplicación, con sus consejos y sus atajos.',
      atLeast: 13,
    },
  ],

  async prepare() {
    const [{ loadCatalog }, { loadAppHelp }, { GLOBAL_SHORTCUTS }] = await Promise.all([
      import('../../../shell/catalog/entries.ts'),
      import('../../../shell/panels/openers.ts'),
      import('../../../shell/panels/help.ts'),
    ])
    const [all, calculatorHelp] = await Promise.all([loadCatalog(), loadAppHelp('calculator')])
    entries = offeredIn(all, 'calculator')
    help = calculatorHelp
    everywhere = GLOBAL_SHORTCUTS
    searches.clear()
  },

  draw(ctx, t) {
    const { hits } = drawCalcStage(
      ctx,
      t.p,
      typingAt(t, KEYS).key,
      'Calculadora',
      (ctx, rect) => drawScreen(ctx, rect, t),
      { miniatura: 594 },
    )
    drawSideCard(ctx, 364, t.window(0, 2) * t.cue(0, 0.3), 'Categorías', () => drawCategories(ctx, t))
    drawSideCard(ctx, 200, t.window(3), 'Teclado del computador', () => drawComputerKeys(ctx, t))
    if (!hits) return
    const insert = hits.insert && vtRectCenter(hits.insert)
    vtPointerTour(
      ctx,
      t.p,
      [
        [t.at(2), [860, 400]],
        [t.at(2, 0.16), insert],
        [t.at(2, 0.2), insert, 1],
      ],
      t.span(2, 0.02, 0.23),
    )
    drawSideNote(ctx, 'cursor dentro de sin( )', 420, hits.caret, vtSpan(t.p, t.at(2, 0.6), t.at(3, 0.4)))
    drawSideNote(ctx, 'cursor fuera de una función', 420, hits.caret, t.span(4, 0.13, 0.24))
  },
} satisfies Scene

function drawScreen(ctx: Ctx, rect: Rect, t: SceneTime) {
  const inserted = t.after(2, 0.24) && !t.after(4, 0.09)
  const { campo } = drawCalcScreen(ctx, rect, {
    contenido: inserted
      ? (ctx, x, baseline) => vtDrawTex(ctx, '\\sin(\\;\\;)', x, baseline, { size: 26, color: D.tinta })
      : undefined,
  })
  const caret: Point = [campo[0] + (inserted ? 19 + vtMeasureTex(ctx, '\\sin(', 26).w : 10), campo[1] + 8]
  drawCaret(ctx, caret[0] - 1, caret[1] + 18, 28, t.lt)
  const open = vtSpan(t.p, t.at(0, 0.26), t.at(2, 0.24)) + vtSpan(t.p, t.at(3, 0.46), t.at(4, 0.02))
  const insert = drawCatalogPanel(ctx, rect, t, open)
  drawHelpPanel(ctx, rect, t)
  return { caret, insert }
}

const LIST_WIDTH = 268
const ROW = 33
const TEXT = { size: 15, w: 400, color: D.tinta }

/** Returns where «Insertar» is, while it is open. */
function drawCatalogPanel(ctx: Ctx, rect: Rect, t: SceneTime, a: number) {
  const [x, y, w, h] = rect
  const query = t.after(3) ? 'sin' : t.typed(1, 0.08, 0.36, 'seno')
  const results = found(query)
  const detail = x + LIST_WIDTH + 32
  let insert: Rect | undefined
  vtPanel(ctx, rect, translate('catalog.title'), a, () => {
    const count = { n: Math.min(MOST_ROWS, results.length), total: results.length }
    vtText(ctx, translate('catalog.count', count), x + 18, y + 62, { ...TEXT, color: D.tinta2 })
    for (const [i, entry] of results.slice(0, Math.ceil((h - 78) / ROW)).entries()) {
      const come = t.cue(0, 0.28 + 0.03 * i)
      layer(ctx, come, () => drawRow(ctx, x + 10, y + 78 + ROW * i - 24 * (1 - come), entry, i === 0))
    }
    vtLine(ctx, detail - 14, y + 46, detail - 14, y + h, { color: D.linea })
    const card: Rect = [detail, y + 58, x + w - 14 - detail, h - 72]
    if (results[0]) insert = drawCatalogCard(ctx, card, results[0], { resalta: t.during(2, 0.04, 0.3) })
  })
  layer(ctx, a, () => {
    vtBox(ctx, x + 110, y + 7, w - 344, 32, { r: 7, stroke: D.acento })
    vtText(ctx, query || translate('catalog.search'), x + 122, y + 24, {
      ...TEXT,
      max: w - 364,
      color: query ? D.tinta : D.tinta2,
    })
    drawFormField(ctx, x + w - 226, y - 5, '', translate('catalog.all'), 180)
  })
  return insert
}

function drawRow(ctx: Ctx, x: number, y: number, { name, kind }: CatalogEntry, selected: boolean) {
  if (selected) vtBox(ctx, x, y, LIST_WIDTH, ROW - 2, { r: 7, fill: D.acentoSuave })
  const badge = vtText(ctx, translate(`catalog.kinds.${kind}`), x + LIST_WIDTH - 8, y + 16, {
    ...TEXT,
    size: 14,
    color: D.tinta2,
    align: 'right',
  })
  const [first, ...rest] = wrapLines(ctx, name, LIST_WIDTH - badge - 40, 16, 600)
  vtText(ctx, rest.length ? `${first}…` : first!, x + 8, y + 16, {
    size: 16,
    w: 600,
    color: selected ? D.acento : D.tinta,
  })
}

/** The calculator's own help, scrolling from its summary to the keys that hold everywhere. */
function drawHelpPanel(ctx: Ctx, rect: Rect, t: SceneTime) {
  vtPanel(
    ctx,
    rect,
    translate('help.title', { app: 'Calculadora' }),
    t.cue(4, 0.27, 0.03),
    (ctx, [x, top, w]) => {
      const { summary = '', tips = [], shortcuts = [] } = help ?? {}
      let y = top + 8 - 370 * t.ramp(4, 0.5, 0.66) - 300 * t.ramp(4, 0.78, 0.92)
      const heading = (title: string) => {
        vtText(ctx, title, x, y + 10, { size: 17, w: 700, color: D.acento })
        y += 38
      }
      y += vtTextBlock(ctx, summary, x, y, w, TEXT)
      heading(translate('help.tips'))
      for (const tip of tips) {
        vtDot(ctx, x + 4, y, 2.5, { fill: D.tinta })
        y += 5 + vtTextBlock(ctx, tip, x + 16, y, w - 16, TEXT)
      }
      const tables = { [translate('help.shortcuts')]: shortcuts, 'En toda la calculadora': everywhere ?? [] }
      for (const [title, rows] of Object.entries(tables)) {
        heading(title)
        for (const [keys, effect] of rows) {
          vtText(ctx, keys, x, y, { ...TEXT, w: 600, font: FUENTES.mono })
          y += 7 + vtTextBlock(ctx, effect, x + 132, y, w - 132, TEXT)
        }
      }
    },
  )
}

/** Each category drops into its place, with how many entries it has. */
function drawCategories(ctx: Ctx, t: SceneTime) {
  const counted = topicTaxonomy
    .map(({ id, name }) => [name, entries.filter(({ category }) => category === id).length] as const)
    .filter(([, count]) => count)
  for (const [i, [name, count]] of counted.entries()) {
    const come = t.cue(0, 0.36 + 0.04 * i)
    const y = 186 + (300 / counted.length) * i - 20 * (1 - come)
    layer(ctx, come, () => {
      vtDot(ctx, 956, y, 5, { fill: RAYOS[i % RAYOS.length] })
      vtText(ctx, name, 972, y, { size: 16 })
      vtText(ctx, count, 1214, y, { size: 16, font: FUENTES.mono, color: V.mut, align: 'right' })
    })
  }
}

function drawComputerKeys(ctx: Ctx, t: SceneTime) {
  const helping = t.during(3, 0.36, 0.48) || t.during(4, 0.21, 0.29)
  for (const [i, label] of ['Esc', 'F1', 'F2', 'F3'].entries())
    vtPcKey(ctx, label, 982 + 68 * i, 214, label === 'F1' ? 1 : 0.45, { press: helping && label === 'F1' })
  const caption = t.after(4) ? 'cursor fuera → ayuda de la app' : 'cursor en sin( ) → su ficha'
  vtText(ctx, caption, 1082, 288, { size: 17, color: V.oro, align: 'center' })
}
