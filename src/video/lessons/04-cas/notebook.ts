// What the lessons of the CAS share: its notebook with the menus and forms over it, and the card of worked steps.
import { COMMAND_SECTIONS } from '../../../domain/cas-commands/catalog.ts'
import type { CasCommandSpec } from '../../../domain/cas-commands/spec.ts'
import { type Ctx, layer, type Rect } from '../../kit/canvas.ts'
import { vtTitledCard } from '../../kit/cards.ts'
import { type TypedLine, typingAt, type WorkedStep } from '../../kit/device/presses.ts'
import { drawCalcStage } from '../../kit/device/window.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { drawCasScreen } from '../../kit/screen/calculators.ts'
import { drawFormField, vtButton, vtPanel } from '../../kit/screen/controls.ts'
import { answeredLine } from '../../kit/screen/history.ts'
import { vtBox, vtDot } from '../../kit/shapes.ts'
import { vtText, vtTextBlock } from '../../kit/text.ts'
import { type SceneTime, vtRamp } from '../../kit/timing.ts'

export const DERIVATIVE = {
  input: '\\frac{d}{dx}\\left(x^2\\sin(x)\\right)',
  result: 'x(x\\cos x+2\\sin x)',
  steps: [
    ['Regla de la potencia', "(x^2)'=2x"],
    ['Derivada del seno', "(\\sin x)'=\\cos x"],
    ['Regla del producto', "(x^2\\sin x)'=2x\\sin x+x^2\\cos x"],
    ['Simplificar', '=x(x\\cos x+2\\sin x)'],
  ],
} as const

/** A command that is chosen from the menu by its numbers, filled in and accepted. */
export interface CommandRun {
  command: CasCommandSpec
  section: number
  /** The keys that open its form, what goes into its first fields, and the enter that gives the answer. */
  opening: TypedLine
  fields: readonly (TypedLine & { value: string })[]
  answer: TypedLine
}

export function commandRun(
  name: string,
  opens: TypedLine['when'],
  fields: CommandRun['fields'],
  answer: Omit<TypedLine, 'keys'>,
): CommandRun {
  const isIt = (command: CasCommandSpec) => command.name === name
  const section = COMMAND_SECTIONS.findIndex(({ commands }) => commands.some(isIt))
  const { commands } = COMMAND_SECTIONS[section]!
  const opening = { keys: `menu ${section + 1} ${commands.findIndex(isIt) + 1}`, when: opens }
  return { command: commands.find(isIt)!, section, opening, fields, answer: { ...answer, keys: 'enter' } }
}

export const linesOf = ({ opening, fields, answer }: CommandRun): TypedLine[] => [opening, ...fields, answer]

/** The handheld and the window of a lesson: the lines typed into the notebook, and after them the commands run. */
export function drawNotebookStage(
  ctx: Ctx,
  t: SceneTime,
  lines: readonly TypedLine[],
  runs: readonly CommandRun[] = [],
) {
  const { key } = typingAt(t, [...lines, ...runs.flatMap(linesOf)])
  const { entrada } = typingAt(t, lines)
  const ents = [...lines, ...runs.map(({ answer }) => answer)].map((line) => answeredLine(t, line))
  return drawCalcStage(ctx, t.p, key, 'CAS', (ctx, rect) => {
    const hits = drawCasScreen(ctx, rect, { ents, entrada })
    for (const run of runs) drawRun(ctx, rect, t, run)
    return hits
  }).hits
}

/** Each of the three opening keys shows its effect as it is let go; a number marks its row while it is down. */
function drawRun(ctx: Ctx, rect: Rect, t: SceneTime, run: CommandRun) {
  const [beat, from, to] = run.opening.when
  const [lastBeat, , end] = run.answer.when
  const pressed = 3 * t.linear(beat, from, to)
  if (pressed < 0.4 || t.after(lastBeat, end)) return
  const { label, commands } = COMMAND_SECTIONS[run.section]!
  const labels = commands.map(({ label }) => label)
  if (pressed < 1.8) drawSectionMenu(ctx, rect, pressed < 1 ? 0 : run.section)
  else if (pressed < 3) drawList(ctx, rect, label, labels, pressed < 2.2 ? 0 : commands.indexOf(run.command))
  else drawCommandForm(ctx, rect, t, run)
}

export function drawSectionMenu(ctx: Ctx, rect: Rect, selected: number, a = 1) {
  const [x, y, w] = rect
  layer(ctx, a, () => {
    drawList(
      ctx,
      rect,
      'Comandos',
      COMMAND_SECTIONS.map(({ label }) => label),
      selected,
    )
    vtBox(ctx, x + 124, y + 7, w - 172, 32, { r: 7, stroke: D.rejMayor, lw: 1.4 })
    vtText(ctx, 'Buscar: derivar, limit, matriz…', x + 136, y + 24, { size: 16, w: 400, color: D.tinta2 })
  })
}

function drawList(ctx: Ctx, rect: Rect, title: string, labels: string[], selected: number) {
  vtPanel(ctx, rect, title, 1, (ctx, [x, top, w]) => {
    for (const [i, label] of labels.entries()) {
      const y = top + 12 + 34 * i
      if (i === selected) vtBox(ctx, x - 4, y - 17, w + 8, 34, { r: 7, fill: D.acentoSuave })
      vtBox(ctx, x + 2, y - 12, 28, 24, { r: 6, fill: D.lcd2, stroke: D.linea, lw: 1.2 })
      vtText(ctx, i + 1, x + 16, y + 1, { size: 15, w: 600, color: D.tinta, align: 'center' })
      vtText(ctx, label, x + 44, y + 1, { size: 17, color: i === selected ? D.acento : D.tinta })
    }
  })
}

function drawCommandForm(ctx: Ctx, rect: Rect, t: SceneTime, { command, fields, answer }: CommandRun) {
  const active = Math.max(
    0,
    fields.findLastIndex(({ when: [beat, from] }) => t.after(beat, from)),
  )
  vtPanel(ctx, rect, command.label, 1, (ctx, [x, y, w]) => {
    // The expression has the first row to itself; the other fields share the second.
    const narrow = command.fields.length > 2 || fields.length < 2
    for (const [i, { label, value = '', options }] of command.fields.entries()) {
      const filled = fields[i]
      const text = filled ? t.typed(...filled.when, filled.value) : options ? 'ambos' : value
      const [left, top] = i ? [x + 132 * (i - 1), y + 68] : [x, y + 6]
      drawFormField(ctx, left, top, label, text, i && narrow ? 120 : w, 1, {
        mono: !options,
        act: i === active,
      })
    }
    vtTextBlock(ctx, command.hint ?? '', x, y + 134, w, { size: 15, w: 400, color: D.tinta2 })
    vtButton(ctx, 'Cancelar', x + w - 180, y + 168)
    vtButton(ctx, 'Aceptar', x + w - 82, y + 168, { primario: true, resalta: t.during(...answer.when) })
    vtText(ctx, 'Ejemplos', x, y + 220, { size: 15, w: 600, color: D.tinta2 })
    let [left, top] = [x, y + 238]
    for (const { label } of command.examples) {
      const [, , width] = vtButton(ctx, label, left, top, { a: 0 })
      if (left + width > x + w) [left, top] = [x, top + 40]
      vtButton(ctx, label, left, top)
      left += width + 8
    }
  })
}

/** A card over the window and the column beside it; its content runs from (318, 174) to (1214, 572). */
export function drawWideCard(ctx: Ctx, a: number, title: string, paint: () => void) {
  vtTitledCard(ctx, [298, 126, 936, 464], title, a, paint)
}

/** Numbered steps that come one by one as `p` goes to 1; each formula stands `indent` right of its title, or under it. */
export function drawSteps(
  ctx: Ctx,
  [x, top, , h]: Rect,
  steps: readonly WorkedStep[],
  p: number,
  { indent = 0, size = 22 } = {},
) {
  const pitch = h / steps.length
  for (const [i, [title, tex]] of steps.entries()) {
    const come = vtRamp(p * steps.length - i, 0, 0.5)
    const y = top + pitch * i + (indent ? pitch / 2 : 14) + 10 * (1 - come)
    layer(ctx, come, () => {
      vtDot(ctx, x + 13, y, 13, { stroke: V.acento, lw: 1.5 })
      vtText(ctx, i + 1, x + 13, y + 1, { size: 15, w: 600, color: V.acento, align: 'center' })
      vtText(ctx, title, x + 38, y + 1, { size: 17, color: V.mut })
      if (indent) vtDrawTex(ctx, tex, x + indent, y + 7, { size })
      else vtDrawTex(ctx, tex, x + 38, y + 0.46 * pitch, { size })
    })
  }
}
