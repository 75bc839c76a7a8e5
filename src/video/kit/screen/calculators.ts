// The screens of the calculator and of the CAS, for a window 400 wide or more. Both return where their pieces are.
import { LINES_TO_TRY } from '../../../apps/calculator/history/entry.ts'
import { translate } from '../../../shell/texts.ts'
import { type Ctx, type Rect, scaled, vtRectCenter } from '../canvas.ts'
import { vtIcon } from '../icons.ts'
import { DEVICE_COLORS as D } from '../palette.ts'
import { vtBox, vtLine } from '../shapes.ts'
import { vtText } from '../text.ts'
import { rowOf } from './controls.ts'
import { type CalcEntry, drawHistory, type InputLineOptions, vtInputLine } from './history.ts'

export interface NotebookState extends Pick<InputLineOptions, 'entrada' | 'contenido'> {
  ents?: readonly CalcEntry[]
  /** The mode turns over from exact to approximate as this goes to 1. */
  pModo?: number
}

export interface CalcScreenState extends NotebookState {
  angulo?: string
  /** The strip of variables: each one's text and opacity. */
  vars?: readonly (readonly [label: string, a: number])[]
}

export function drawCalcScreen(ctx: Ctx, rect: Rect, state: CalcScreenState = {}) {
  const [x, y, w, h] = rect
  const { ents = [], pModo = 0, angulo = 'RAD', vars = [] } = state
  const [angle, modo, digits] = rowOf(ctx, x + 6, y + 21, [angulo, 'EXACTO', 'NORM 12'], 15, 1.1, 8) as [
    Rect,
    Rect,
    Rect,
  ]
  barLabel(ctx, angulo, angle, D.tinta2)
  turning(ctx, modo, pModo, () =>
    barLabel(ctx, pModo < 0.5 ? 'EXACTO' : 'APROX', modo, pModo < 0.5 ? D.acento : D.tinta2),
  )
  barLabel(ctx, 'NORM 12', digits, D.tinta2)
  const botones = (['shapes', 'function-square', 'menu'] as const).map((icon, i): Rect => {
    vtIcon(ctx, icon, x + w - 106 + 40 * i, y + 21, 20, D.tinta)
    return [x + w - 122 + 40 * i, y + 5, 32, 32]
  })

  const strip = 42 * Math.max(0, ...vars.map(([, a]) => a))
  const tira: Rect = [x, y + h - FOOT - strip, w, strip]
  const variables = rowOf(
    ctx,
    x + 10,
    y + h - FOOT - 21,
    vars.map(([label]) => label),
    16,
    2.8,
    8,
  )
  for (const [i, [left, top, width, height]] of variables.entries()) {
    const [label, a] = vars[i]!
    vtBox(ctx, left, top, width, height, { r: 15, fill: D.lcd2, stroke: D.linea, lw: 1.2, a })
    vtText(ctx, label, left + 12, top + height / 2 + 1, { size: 16, color: D.tinta, a })
    vtIcon(ctx, 'x', left + width - 16, top + height / 2, 13, D.tinta2, { a })
  }
  const hits = drawNotebook(ctx, rect, strip, state, { placeholder: 'Escribe una expresión', boton: '=' })
  const hint = {
    color: D.tinta2,
    align: 'center',
    max: w - 24,
    a: 1 - 3 * Math.max(0, ...ents.map(({ a = 1 }) => a)),
  } as const
  vtText(ctx, 'Escribe una expresión y pulsa enter.', x + w / 2, y + h / 2 - 26, { ...hint, size: 18 })
  vtText(ctx, `Ejemplos: ${LINES_TO_TRY.join(' · ')}`, x + w / 2, y + h / 2 + 4, {
    ...hint,
    size: 15,
    w: 400,
  })
  return { ...hits, angulo: angle, modo, botones, tira, variables }
}

export interface CasScreenState extends NotebookState {
  /** The input line holds plain text. */
  texto?: boolean
}

export function drawCasScreen(ctx: Ctx, rect: Rect, state: CasScreenState = {}) {
  const [x, y, w] = rect
  const { pModo = 0, texto } = state
  const labels = ['Comandos', 'Definiciones', pModo < 0.5 ? 'Exacto' : 'Decimal']
  const [comandos, definiciones, modo] = rowOf(ctx, x + 6, y + 21, labels, 15, 1.4, 0) as [Rect, Rect, Rect]
  barLabel(ctx, labels[0]!, comandos, D.acento)
  barLabel(ctx, labels[1]!, definiciones, D.acento)
  turning(ctx, modo, pModo, () => barLabel(ctx, labels[2]!, modo, D.acento))
  vtText(ctx, translate('shell.cas.ready'), x + w - 14, y + 22, {
    size: 14,
    color: D.tinta2,
    align: 'right',
  })
  return {
    ...drawNotebook(ctx, rect, 0, state, {
      placeholder: 'Escribe y pulsa Enter',
      escritura: texto ? '√x' : 'abc',
    }),
    comandos,
    definiciones,
    modo,
  }
}

/** The heights of the bar at the top and of the input line's band. */
const HEAD = 42
const FOOT = 66

function drawNotebook(
  ctx: Ctx,
  [x, y, w, h]: Rect,
  strip: number,
  { ents = [], entrada, contenido }: NotebookState,
  line: InputLineOptions,
) {
  const historial: Rect = [x, y + HEAD, w, h - HEAD - FOOT - strip]
  const entries = drawHistory(ctx, historial, ents)
  for (const rule of [y + HEAD, y + h - FOOT - strip]) vtLine(ctx, x, rule, x + w, rule, { color: D.linea })
  return {
    historial,
    ents: entries,
    ...vtInputLine(ctx, x + 8, y + h - FOOT + 7, w - 16, 52, { ...line, entrada, contenido }),
  }
}

function barLabel(ctx: Ctx, text: string, rect: Rect, color: string) {
  const [x, y] = vtRectCenter(rect)
  vtText(ctx, text, x, y + 1, { size: 15, w: 600, color, align: 'center' })
}

/** Turns over like a card while `p` goes from 0 to 1. */
function turning(ctx: Ctx, rect: Rect, p: number, paint: () => void) {
  scaled(ctx, vtRectCenter(rect), [1, Math.max(0.05, Math.abs(Math.cos(Math.PI * p)))], paint)
}
