import { numberTexts, readNumbers } from '../../../domain/geometry/read-numbers.ts'
import { namedText, valueText } from '../../../engines/text/write-number.ts'
import { numeralNotes, settleFields } from '../../../engines/tree/number-marks.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { failure, type Output } from '../../../kit/frames/output.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  type TgTab,
  tgError,
  tgFieldsOf,
  tgFill,
  tgNote,
  tgSection,
  tgSteps,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import { noteAmountField } from '../../../shell/writing/field.ts'
import { boxAround, createPlane, fieldRow, followsLastEdit, formPart, output, verdict } from '../parts.ts'
import type { Pen } from '../pen.ts'
import type { TrigApi, TrigAppState } from '../state.ts'
import {
  lengthEnding,
  type ProblemSketch,
  solveWordProblem,
  TEMPLATE_IDS,
  WORD_PROBLEM_TEMPLATES,
  type WordProblemResult,
} from './problems.ts'
import { compareSimilarTriangles } from './similar.ts'

const CHOICES = TEMPLATE_IDS.map((id) => [id, WORD_PROBLEM_TEMPLATES[id].name] as const)
const NO_SKETCH: ProblemSketch = { segs: [], pts: {} }

export function createApplicationsTab(api: TrigApi): TgTab {
  const state = api.state.app
  const [form, similarity] = [formPart(), output()]
  let sketch = NO_SKETCH
  const sheet = createSheet(api, state, () => {
    const { fields, notes } = settleFields(state.vals[state.tpl]!)
    const result = solveWordProblem(state.tpl, fields)
    sketch = result.ok ? result.sketch : NO_SKETCH
    return { ...describeProblem(result, lengthEnding(state.tpl, fields)), notes }
  })
  const plane = createPlane(api, {
    label: 'Esquema del problema',
    style: state.style,
    bounds: () => boxAround(sketch.segs.flatMap(({ p, q }) => [p, q])),
    draw: (pen) => drawSketch(pen, sketch),
  })

  function showForm() {
    const { fields: wanted, note } = WORD_PROBLEM_TEMPLATES[state.tpl]
    const fields = Object.entries(wanted)
    const kept = state.vals[state.tpl]
    const texts = Object.fromEntries(
      fields.map(([key, [, initial, kind]]) => [key, kept?.[key] ?? (kind === 'optional' ? '' : initial)]),
    )
    state.vals[state.tpl] = texts
    const field = tgFieldsOf(api, texts, () => sheet.compute())
    const els = fields.map(([key, [label, initial, kind]]) =>
      field(key, label, { placeholder: kind === 'optional' ? initial : '' }),
    )
    for (const el of els) noteAmountField(el.querySelector('input')!)
    const row = fieldRow(els)
    row.classList.toggle('trg-pair', fields.length === 4)
    tgFill(form, row, note && tgNote(note))
  }

  const compare = () => tgFill(similarity, describeSimilarity(api.ctx, state))
  const sides = tgFieldsOf(api, state, compare)
  const similarSection = tgSection(
    'Semejanza de triángulos (LLL)',
    fieldRow([sides('s1', 'Lados del 1.º'), sides('s2', 'Lados del 2.º')]),
    tgNote('Escribe los tres lados de cada triángulo separados por comas.'),
    similarity,
  )
  compare()
  const tab = sheet.tab({
    form: [unsaid(sheet.select('tpl', 'Problema', CHOICES, showForm)), form],
    views: [plane],
    more: [similarSection],
    menu: () => [sheet.options('Plantillas', CHOICES, (tpl) => ({ tpl }))],
  })
  const askedAbout = followsLastEdit(tab.el, tab.answer, similarSection, similarity)
  return {
    ...tab,
    get answer() {
      return askedAbout()
    },
  }
}

function describeProblem(result: WordProblemResult, unit: string): Output {
  if (!result.ok) return failure(result.error)
  const written = (value: number | string) => (typeof value === 'string' ? value : valueText(value) + unit)
  const rows = Object.entries(result.results).map(([label, value]) => [label, written(value)])
  return {
    answer: () => tgTable(['Resultado', 'Valor'], rows),
    details: (ctx) => tgSection('Pasos', tgSteps(ctx, result.steps)),
  }
}

function describeSimilarity(ctx: TrigApi['ctx'], { s1, s2 }: TrigAppState['app']) {
  const written = [s1, s2].flatMap((text) => numberTexts(text, 3))
  const [first, second] = [s1, s2].map((text) => readNumbers(text, 3, undefined, written))
  if (!first || !second) return tgError('Escribe tres lados para cada triángulo.')
  const result = compareSimilarTriangles(first, second)
  if (!result.ok) return tgError(result.error)
  const { k } = result
  const conclusion = k === null ? 'No son semejantes' : `Semejantes con razón ${namedText('k', k, 6)}`
  return [...numeralNotes(written).map(tgNote), verdict(conclusion, k !== null), tgSteps(ctx, result.steps)]
}

function drawSketch(pen: Pen, { segs, pts }: ProblemSketch) {
  const { series, accent } = pen.colors
  for (const [index, { p, q, dash }] of segs.entries()) {
    pen.segment(p, q, series[dash ? 2 : index % 2]!, pen.width, dash ? [6, 4] : [])
  }
  for (const { p, q, label } of segs) {
    if (label) pen.label(label, [(p[0] + q[0]) / 2, (p[1] + q[1]) / 2])
  }
  for (const [label, p] of Object.entries(pts)) {
    pen.dot(p, accent, 5)
    pen.label(label, p, { side: [1, 1], gap: 8, color: accent })
  }
}
