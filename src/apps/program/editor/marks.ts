import { type Diagnostic, linter } from '@codemirror/lint'
import { type Extension, RangeSet, StateEffect, StateField, type Text } from '@codemirror/state'
import { Decoration, EditorView, GutterMarker, gutterLineClass } from '@codemirror/view'
import type { JediClient } from '../intel/client.ts'
import type { RunError } from '../runner/client.ts'

export const setRunError = StateEffect.define<RunError | null>()
export const setFlowLines = StateEffect.define<[from: number, to: number] | null>()

/** What is marked in the text: the checker's findings, the fault of the last run, and the lines of a flowchart's node. */
export function marks(intel: JediClient): Extension {
  return [
    runError,
    flowLines,
    linter(
      async ({ state: { doc } }) => {
        const found = (await intel.request('diagnose', { code: doc.toString() })) ?? []
        return found.map((one) => ({
          ...rangeOf(doc, one),
          severity: one.severity,
          message: one.message,
          source: 'Python',
        }))
      },
      {
        delay: 400,
        hideOn: ({ docChanged }) => docChanged || null,
        needsRefresh: ({ startState, state }) => startState.field(runError) !== state.field(runError),
      },
    ),
    linter(({ state }): Diagnostic[] => {
      const error = state.field(runError)
      if (!error) return []
      const message = `${error.title || 'Error'}: ${error.message}`
      return [{ ...rangeOf(state.doc, error), severity: 'error', message, source: 'Ejecución' }]
    }),
    EditorView.decorations.compute([runError, flowLines], (state) => {
      const [error, [from, to] = [1, 0]] = [state.field(runError), state.field(flowLines) ?? undefined]
      const mark = (line: number, name: string) =>
        Decoration.line({ class: name }).range(lineAt(state.doc, line).from)
      const flow = Array.from({ length: to - from + 1 }, (_, i) => mark(from + i, 'py-flow'))
      return Decoration.set(error ? [...flow, mark(error.line!, 'py-failed')] : flow, true)
    }),
    gutterLineClass.compute([runError], (state) => {
      const error = state.field(runError)
      return RangeSet.of(error ? failedNumber.range(lineAt(state.doc, error.line!).from) : [])
    }),
  ]
}

export const lineAt = (doc: Text, line: number) => doc.line(Math.min(Math.max(1, line), doc.lines))

/** The stretch that Python names by lines and characters: to the end of the line where it names no end, never empty. */
function rangeOf(
  doc: Text,
  { line, col, endLine, endCol }: Pick<RunError, 'line' | 'col' | 'endLine' | 'endCol'>,
) {
  const first = lineAt(doc, line ?? 1)
  const last = lineAt(doc, Math.max(first.number, endLine ?? 0))
  const offset = ({ from, text }: typeof first, col: number) =>
    from + [...text].slice(0, Math.max(0, col - 1)).join('').length
  const from = offset(first, col ?? 1)
  const end = endCol ? offset(last, endCol) : from
  const to = end > from ? end : last.to
  return { from: to > from ? from : Math.max(first.from, from - 1), to }
}

const runError = StateField.define<RunError | null>({
  create: () => null,
  update: (error, { docChanged, effects }) =>
    effects.reduce((now, effect) => (effect.is(setRunError) ? effect.value : now), docChanged ? null : error),
})

const flowLines = StateField.define<[from: number, to: number] | null>({
  create: () => null,
  update: (lines, { docChanged, selection, effects }) =>
    effects.reduce(
      (now, effect) => (effect.is(setFlowLines) ? effect.value : now),
      docChanged || selection ? null : lines,
    ),
})

const failedNumber = new (class extends GutterMarker {
  override elementClass = 'py-failed'
})()
