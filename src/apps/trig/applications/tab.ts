import { readNumbers } from '../../../domain/geometry/read-numbers.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'
import {
  formAndFigure,
  type TgTab,
  tgError,
  tgFieldsOf,
  tgFill,
  tgNote,
  tgSection,
  tgSelect,
  tgSteps,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { numberText } from '../numbers.ts'
import { boxAround, createPlane, fieldRow, followsLastEdit, output, planeHooks, verdict } from '../parts.ts'
import type { Pen } from '../pen.ts'
import type { TrigApi } from '../state.ts'
import {
  type ProblemSketch,
  TEMPLATE_IDS,
  type TemplateId,
  WORD_PROBLEM_TEMPLATES,
  type WordProblemResult,
} from './problems.ts'
import { compareSimilarTriangles } from './similar.ts'

const CHOICES = TEMPLATE_IDS.map((id) => [id, WORD_PROBLEM_TEMPLATES[id].name] as const)
const NO_SKETCH: ProblemSketch = { segs: [], pts: {} }

export function createApplicationsTab(api: TrigApi): TgTab {
  const { ctx, persist } = api
  const state = api.state.app
  const [form, answer, steps, similarity] = [output(), output(), output(), output(true)]
  let sketch = NO_SKETCH

  const plane = createPlane(api, {
    label: 'Esquema del problema',
    style: state.style,
    bounds: () => boxAround(sketch.segs.flatMap(({ p, q }) => [p, q])),
    draw: (pen) => drawSketch(pen, sketch),
  })
  const select = tgSelect('Problema', CHOICES, state.tpl, choose)

  function choose(id: TemplateId) {
    state.tpl = id
    persist()
    select.set(id)
    showForm()
    solve()
  }

  function showForm() {
    const { fields: wanted, note } = WORD_PROBLEM_TEMPLATES[state.tpl]
    const fields = Object.entries(wanted)
    const kept = state.vals[state.tpl]
    const texts = Object.fromEntries(fields.map(([key, [, initial]]) => [key, kept?.[key] ?? initial]))
    state.vals[state.tpl] = texts
    const field = tgFieldsOf(api, texts, solve)
    const row = fieldRow(fields.map(([key, [label]]) => field(key, label)))
    row.classList.toggle('trg-pair', fields.length === 4)
    tgFill(form, row, note && tgNote(note))
  }

  function solve() {
    const result = solveWordProblem(state.tpl, state.vals[state.tpl]!)
    sketch = result.ok ? result.sketch : NO_SKETCH
    const written = (value: number | string) => (typeof value === 'string' ? value : numberText(value))
    tgFill(
      answer,
      result.ok
        ? tgTable(
            ['Resultado', 'Valor'],
            Object.entries(result.results).map(([label, value]) => [label, written(value)]),
          )
        : tgError(result.error),
    )
    tgFill(steps, result.ok && tgSection('Pasos', tgSteps(ctx, result.steps)))
    plane.fit()
  }

  function compare() {
    const [first, second] = [readNumbers(state.s1, 3), readNumbers(state.s2, 3)]
    if (!first || !second) return tgFill(similarity, tgError('Escribe tres lados para cada triángulo.'))
    const result = compareSimilarTriangles(first, second)
    if (!result.ok) return tgFill(similarity, tgError(result.error))
    const { k } = result
    const conclusion = k === null ? 'No son semejantes' : `Semejantes con razón k = ${numberText(k, 6)}`
    tgFill(similarity, verdict(conclusion, k !== null), tgSteps(ctx, result.steps))
  }

  function compute() {
    solve()
    compare()
  }

  const sides = tgFieldsOf(api, state, compare)
  const similarSection = tgSection(
    'Semejanza de triángulos (LLL)',
    fieldRow(sides('s1', 'Lados del 1.º'), sides('s2', 'Lados del 2.º')),
    tgNote('Escribe los tres lados de cada triángulo separados por comas.'),
    similarity,
  )
  showForm()
  const el = formAndFigure({
    form: [select, form],
    answer,
    figure: plane.el,
    details: [steps, similarSection],
  })
  const askedAbout = followsLastEdit(el, answer, similarSection, similarity)

  return {
    el,
    get answer() {
      return askedAbout()
    },
    render: compute,
    compute,
    ...planeHooks(plane),
    menu: () => [optionsMenu('Plantillas', CHOICES, choose)],
  }
}

function solveWordProblem(id: TemplateId, texts: Record<string, string>): WordProblemResult {
  const { fields, solve } = WORD_PROBLEM_TEMPLATES[id]
  const values = Object.entries(fields).map(([key, [, , kind]]) =>
    readNumber(texts[key]!, kind === 'angle' ? { unit: 'degrees' } : {}),
  )
  return values.every((value) => value !== null)
    ? solve(...values)
    : { ok: false, error: 'Completa todos los datos con números.' }
}

function drawSketch(pen: Pen, { segs, pts }: ProblemSketch) {
  const { series, accent } = pen.colors
  for (const [index, { p, q, dash }] of segs.entries()) {
    pen.segment(p, q, series[dash ? 2 : index % 2]!, pen.width, dash ? [6, 4] : [])
  }
  for (const { p, q, label } of segs) {
    if (label) pen.label(label, [(p[0] + q[0]) / 2, (p[1] + q[1]) / 2], { dx: 6, dy: -6 })
  }
  for (const [label, p] of Object.entries(pts)) {
    pen.dot(p, accent, 5)
    pen.label(label, p, { dx: 7, dy: 14, color: accent })
  }
}
