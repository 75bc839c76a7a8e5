/*
 * Turns the outcome of a run into what the rows and the panel under them show. `runMarks` closes
 * over one result and answers for a block or an arm by its id, so the rows need not know how a
 * result is stored. An outcome that is stale, or that never got as far as running, has no result,
 * and then the lookups by id give nothing. The strip is different: it always has something to say,
 * if only what is needed before the next run.
 */
import { counted } from '../../../../engines/text/wording.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { iconElement, iconEyeOpen } from '../../../../shell/ui/icons.ts'
import { type AlgorithmBlock, type Arm, findBlock } from '../../program/blocks.ts'
import type { AlgorithmProgram } from '../../program/program.ts'
import type { RunOutcome, RunResult } from '../../run/run.ts'
import type { Piece } from './pieces.ts'

/** What the last run leaves on the rows. A stale one leaves nothing: its result belongs to other blocks or values. */
export interface RunMarks {
  strip: Piece[]
  arm(block: AlgorithmBlock, arm: number | 'sino' | 'otro'): Piece | undefined
  laps(loop: AlgorithmBlock): Piece | undefined
  /** What a block or an arm showed, its warnings and its error. */
  lines(node: AlgorithmBlock | Arm): Piece[]
}

const MAX_SHOWN = 6
const MAX_OUTPUT = 200

export function runMarks(outcome: RunOutcome | undefined, stale: boolean): RunMarks {
  const result = outcome && !stale && 'res' in outcome ? outcome.res : undefined
  // Warnings are matched by id. Those whose id is null belong to no row and are asked for with
  // null, to go into the strip.
  const warningsAt = (place: string | null): Piece[] =>
    (result?.avisos ?? []).flatMap(({ id, msg }) => (id === place ? { is: 'warning', text: msg } : []))
  return {
    strip: [stale ? toRun('cambió: ejecuta otra vez') : resultStrip(outcome), ...warningsAt(null)],
    arm({ id }, arm) {
      // No entry and a count of 0 both leave the arm unmarked. One time gives «✓», three give
      // «✓3».
      const times = result?.ramas[id]?.[arm]
      return times
        ? {
            is: 'mark',
            text: times > 1 ? `✓${times}` : '✓',
            title: `se cumplió ${counted(times, 'vez', 'veces')}`,
          }
        : undefined
    },
    // A loop that was reached but made no lap still gets a mark with 0, unlike one that was never
    // reached.
    laps: ({ id }) =>
      result?.visitas[id] ? { is: 'mark', text: counted(result.vueltas[id] ?? 0, 'vuelta') } : undefined,
    lines(node) {
      const { id } = node
      // Only «mostrar» blocks repeat their output on the row. Eight lines become the first six and
      // «… (2 más)», joined by dots.
      const shown = (node.t === 'mostrar' && result ? result.salida : [])
        .filter((line) => line.id === id)
        .map(({ texto }) => texto)
      const pieces: Piece[] = shown.length
        ? [{ is: 'shown', text: capped(shown, MAX_SHOWN).join(' · ') }]
        : []
      pieces.push(...warningsAt(id))
      // The message stands on the row of its block. The output panel repeats it only if the
      // program has no block with that id.
      if (result?.error?.bloque === id) pieces.push({ is: 'error', text: `⚠ ${result.error.msg}` })
      return pieces
    },
  }
}

/** Under the program: all that it showed, an error that belongs to no row, and how long it ran. */
export function RunOutputPanel(
  { salida, error, ok, pasos, ms }: RunResult,
  prog: AlgorithmProgram,
): HTMLElement {
  // 640.4 gives «640 ms» and 1530 gives «1.53 s».
  const time = ms < 1000 ? `${Math.round(ms)} ms` : `${(ms / 1000).toFixed(2)} s`
  return h(
    'section.alg-output',
    { 'aria-label': 'Salida del programa' },
    salida.length > 0 && [
      h('h3', {}, iconElement(iconEyeOpen, { size: 14 }), ` Salida (${salida.length})`),
      h(
        'pre',
        {},
        capped(
          salida.map(({ texto }) => texto),
          MAX_OUTPUT,
        ).join('\n'),
      ),
    ],
    error &&
      !(error.bloque && findBlock(prog, error.bloque)) &&
      h('p.alg-problem', { role: 'alert' }, `⚠ ${error.msg}`),
    h('p.note', {}, `${ok ? '✓ terminó' : '■ se detuvo'} · ${counted(pasos, 'paso')} · ${time}`),
  )
}

/**
 * The note on what was left out is an extra entry: 206 lines with a limit of 200 give 201. A list
 * exactly at the limit is returned as it is.
 */
const capped = (lines: string[], most: number) =>
  lines.length > most ? [...lines.slice(0, most), `… (${lines.length - most} más)`] : lines

const toRun = (text: string): Piece => ({
  is: 'idle',
  icon: 'play',
  text: ` ${text}`,
  title: 'Pulsa ▶ (o shift + enter) para ejecutar',
})

/**
 * Asked only when the outcome is not stale. The outcomes without `res` leave first, and a failed
 * run shows its message before any value is considered.
 */
function resultStrip(outcome?: RunOutcome): Piece {
  if (!outcome) return toRun('ejecuta para ver el resultado')
  if ('missing' in outcome)
    return { is: 'idle', text: `escribe un valor para «${outcome.missing}» y ejecuta` }
  if ('argError' in outcome) return { is: 'failure', text: `⚠ ${outcome.argError}` }
  const { res, shown } = outcome
  const message = res.error?.msg ?? 'No se pudo ejecutar.'
  if (!res.ok) return { is: 'failure', icon: 'alert', text: message, title: message }
  if (shown) return { is: 'value', text: shown.text, latex: shown.latex }
  // With no returned value, the strip tells how many lines were printed, or that nothing was
  // returned.
  const lines = res.salida.length
  return {
    is: 'idle',
    text: lines ? `mostró ${counted(lines, 'renglón', 'renglones')}` : 'terminó sin devolver nada',
  }
}
