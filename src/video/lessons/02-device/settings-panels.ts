import { KEYPAD_MODES } from '../../../shell/device/tools.ts'
import { EXAM_LOCKS, normalizeExamConfig } from '../../../shell/exam/config.ts'
import { THEMES } from '../../../shell/settings.ts'
import { translate } from '../../../shell/texts.ts'
import { type Ctx, layer, type Rect } from '../../kit/canvas.ts'
import { DEVICE_COLORS as D } from '../../kit/palette.ts'
import { highlight } from '../../kit/pointing.ts'
import { drawFormField, vtButton, vtCheckbox, vtPanel } from '../../kit/screen/controls.ts'
import { vtBox } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import type { SceneTime } from '../../kit/timing.ts'

const text = (key: string) => translate(`settings.${key}`)

/** Each section's title, its lists with their values, and the fraction of the first beat at which it is spoken of. */
const SECTIONS = [
  { title: 'appearance', spoken: 0.5, lists: { theme: THEMES[0]!.name, layout: text('layoutHandheld') } },
  { title: 'calc', spoken: 0.62, lists: { angle: text('angleRad'), mode: text('modeExact') } },
  { title: 'keys', spoken: 0.74, lists: { keypad: KEYPAD_MODES[0]!.name } },
  { title: 'exam', spoken: 0.86, lists: {} },
] as const

/** Returns the button that leads to the exam, also at opacity 0. */
export function drawSettings(ctx: Ctx, rect: Rect, t: SceneTime, a: number): Rect {
  const [x, y, w] = rect
  const width = (w - 48) / 2
  const cardAt = (i: number): Rect => [
    x + 16 + (i % 2) * (width + 16),
    y + 60 + (i < 2 ? 0 : 202),
    width,
    i < 2 ? 186 : 124,
  ]
  const [left, top] = cardAt(SECTIONS.length - 1)
  const examButton = (a: number) =>
    vtButton(ctx, text('examStart'), left + 16, top + 54, { size: 17, a, press: t.during(4, 0.1, 0.13) })
  vtPanel(ctx, rect, text('title'), a, () => {
    for (const [i, { title, lists, spoken }] of SECTIONS.entries()) {
      const card = cardAt(i)
      layer(ctx, t.cue(0, 0.3 + 0.04 * i), () => {
        vtBox(ctx, ...card, { r: 10, fill: D.lcd2, stroke: D.linea, lw: 1 })
        vtText(ctx, text(title), card[0] + 16, card[1] + 26, { size: 17, w: 600, color: D.tinta })
        for (const [row, [label, value]] of Object.entries<string>(lists).entries())
          drawFormField(ctx, card[0] + 16, card[1] + 58 + 64 * row, text(label), value, width - 32)
        if (title === 'exam') examButton(1)
      })
      highlight(ctx, t, card, t.span(0, spoken + 0.02, spoken + 0.08))
    }
  })
  return examButton(0)
}

/** What an exam locks unless the teacher chooses otherwise. */
export const USUAL_EXAM = normalizeExamConfig({})

/** The dialog in which the PIN is typed during the last beat. Returns its button, also at opacity 0. */
export function drawExamDialog(ctx: Ctx, rect: Rect, t: SceneTime, a: number): Rect {
  const [x, y, w] = rect
  const right = x + 0.6 * w
  const start = (a: number) =>
    vtButton(ctx, translate('exam.start'), right, y + 270, {
      size: 17,
      primario: true,
      a,
      press: t.during(4, 0.62, 0.65),
    })
  vtPanel(ctx, rect, translate('exam.title'), a, () => {
    vtText(ctx, translate('exam.locks'), x + 24, y + 80, { size: 17, w: 600, color: D.tinta })
    for (const [i, { id, label, detail }] of EXAM_LOCKS.entries())
      layer(ctx, t.cue(4, 0.16 + 0.04 * i, 0.04), () => {
        vtCheckbox(ctx, x + 24, y + 124 + 66 * i, label, USUAL_EXAM[id], { size: 18 })
        vtText(ctx, detail, x + 51, y + 149 + 66 * i, { size: 15, color: D.tinta2 })
      })
    for (const [i, label] of ['exam.pin', 'exam.pinRepeat'].entries()) {
      const from = 0.42 + 0.08 * i
      const look = { mono: true, act: t.during(4, from, from + 0.08) }
      const dots = t.typed(4, from, from + 0.06, '••••')
      drawFormField(ctx, right, y + 116 + 72 * i, translate(label), dots, 0.4 * w - 24, 1, look)
    }
    start(1)
  })
  return start(0)
}
