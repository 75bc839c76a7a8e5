/*
 * Closes the open edit, runs the program with its test values, hands the outcome to the editor,
 * and from that derives the selection, the status line and the announcement.
 */
import { ANGLE_NAMES } from '../../../engines/text/wording.ts'
import { currentSettings } from '../../../shell/settings.ts'
import { type RunOutcome, runWithTests } from '../run/run.ts'
import type { BlockEditor, StatusKind } from './editor.ts'

/** Runs the program with its test values, tells how it went, and selects the block that failed. */
export function runEdited(editor: BlockEditor): void {
  // When the edit cannot be finished, nothing is run and nothing shown is replaced.
  if (!editor.finishEdit()) return
  const { id, prog, prueba } = editor.entry
  const { angle } = currentSettings()
  const outcome = runWithTests(prog, prueba, { angle, library: editor.programs.library(id) })
  editor.showOutcome(outcome)
  // `editor.result` is read only after `showOutcome` has received this run. A failing block takes
  // precedence, then the test row when there is no result, then the printed output.
  const failed = editor.result?.error?.bloque
  if (failed) editor.reveal(failed)
  else if (!editor.result) editor.select('test')
  else if (editor.result.salida.length) editor.tree.revealOutput()
  const [text, kind] = verdict(outcome, ANGLE_NAMES[angle])
  editor.status(text, kind)
  editor.ctx.announce(text)
}

/**
 * The two outcomes without `res` are told apart first, so that the last lines can read it.
 */
function verdict(outcome: RunOutcome, angleName: string): [string, StatusKind] {
  if ('missing' in outcome) return [`Escribe un valor para «${outcome.missing}» en «probar».`, 'warn']
  if ('argError' in outcome) return [`⚠ ${outcome.argError}`, 'error']
  if (!outcome.res.ok) return [`⚠ ${outcome.res.error?.msg ?? 'No se pudo ejecutar.'}`, 'error']
  return [outcome.shown ? `Resultado (${angleName}): ${outcome.shown.text}` : 'El programa terminó.', 'ok']
}
