/*
 * Turns a typed list of activities and an optional deadline into a project schedule, shown as a
 * result card, a table of times, a network and a Gantt chart. Both fields go through one parse,
 * whose activities feed the scheduler; the resulting schedule is then handed to every card. The
 * deadline travels in two forms, the typed text and the parsed number, because the result card
 * needs both to tell a blank field from an unreadable one.
 */
import { writeNumber } from '../../../engines/text/write-number.ts'
import { textButton } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import {
  type Block,
  badge,
  card,
  drawing,
  note,
  paragraph,
  paragraphOf,
  strong,
  table,
  warning,
} from '../../../kit/frames/kit/blocks.ts'
import { createKitForm, formBehaviour } from '../../../kit/frames/kit/kit-form.ts'
import type { KitTab } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { PERT_EXAMPLES } from '../examples.ts'
import { formatGraphNumber } from '../graph/naming.ts'
import { parsePertActivities } from '../pert/activities.ts'
import { drawGantt, drawNetwork, formatTime } from '../pert/drawings.ts'
import { chanceInTime, deadlineMargin, type PertSchedule, schedulePert } from '../pert/schedule.ts'
import type { TabContext } from '../state.ts'
import { listSymbols, withExamples } from './parts.ts'

export function createPertTab(context: TabContext): KitTab {
  const form = createKitForm(context, 'plain')
  const output = form.output((_, read) => {
    const typedDeadline = context.state.pertT.trim()
    const { schedule, deadline, notes } = read('pertText', (text) => {
      // `rest` carries the parsed deadline and the notes on, while the activities are replaced by
      // their schedule.
      const { activities, ...rest } = parsePertActivities(text, typedDeadline)
      return { schedule: schedulePert(activities), ...rest }
    })
    return [
      notes.map((text) => note(text)),
      resultCard(schedule, typedDeadline, deadline),
      card('Tiempos (ES, EF: más temprano; LS, LF: más tardío)', timesTable(schedule)),
      card(
        'Red (actividad en el nodo: ES | duración | EF)',
        drawing(() => h('.gr-scroll.scrolls.is-tall', {}, drawNetwork(schedule))),
      ),
      card(
        'Diagrama de Gantt (barra: actividad; línea fina: holgura)',
        drawing(() => h('.gr-scroll.scrolls', {}, drawGantt(schedule))),
      ),
    ]
  })
  const examples = PERT_EXAMPLES.map(({ label, text, deadline }) => ({
    label,
    pertText: text,
    pertT: deadline,
  }))
  // In the sample, A runs 0–3, B 3–7, C 3–5 and D 7–12, as D waits for both B and C. The project
  // takes 12, its critical path is A → B → D, and C has a slack of 2.
  const activities = form.field(
    'pertText',
    'Actividades: «id duración predecesoras» o «id o m p predecesoras» (− = ninguna)',
    'A 3 -\nB 4 A\nC 2 A\nD 5 B,C',
    { rows: 7, words: true },
  )
  const deadline = form.field('pertT', 'Plazo T', 'ninguno')
  // The answer has a row for each activity, and judges the deadline.
  for (const given of [activities, deadline]) unsaid(given)
  return {
    el: h(
      '.lgk-stack',
      {},
      activities,
      listSymbols(context.symbolTarget, '"'),
      h('.gr-deadline', {}, deadline, textButton('Calcular', output.show, { primary: true })),
      output.el,
    ),
    ...withExamples(context, formBehaviour(form, output), examples),
  }
}

/**
 * The mean, variance and σ appear when the schedule has a `riskiest` path; the note naming that
 * path is added when several critical paths compete. A finite deadline gets a verdict, a non-blank
 * text that gave no finite number gets a warning, and a blank field gets neither.
 */
function resultCard(schedule: PertSchedule, typedDeadline: string, deadline: number): Block {
  const { duration, criticalPaths, hasMorePaths, riskiest } = schedule
  return card(
    'Resultado',
    paragraphOf('row')(
      badge(`Duración del proyecto: ${formatTime(duration)}`, 'ok'),
      criticalPaths.map((path) => badge(`Ruta crítica: ${path.join(' → ')}`, 'bad')),
    ),
    hasMorePaths && note(`Hay más rutas críticas: se muestran las ${criticalPaths.length} primeras.`),
    riskiest &&
      paragraph(
        `PERT: media ${formatTime(duration)}, varianza de la ruta crítica σ² = ${formatGraphNumber(riskiest.variance)}, σ = ${formatGraphNumber(Math.sqrt(riskiest.variance))}.`,
      ),
    riskiest &&
      criticalPaths.length > 1 &&
      note(`Se toma la ruta crítica de mayor varianza: ${riskiest.path.join(' → ')}.`),
    Number.isFinite(deadline)
      ? paragraph(deadlineVerdict(schedule, deadline))
      : typedDeadline !== '' && warning(`El plazo «${typedDeadline}» no es un número.`),
  )
}

/**
 * Without a `riskiest` path the answer is a plain yes or no by the sign of the margin: 0 still
 * meets the deadline, and −2 is reported as exceeding it by 2. With one, the answer is a
 * probability.
 */
function deadlineVerdict(schedule: PertSchedule, deadline: number): string {
  const margin = deadlineMargin(schedule, deadline)
  const T = formatTime(deadline)
  if (!schedule.riskiest) {
    return margin >= 0
      ? `Se cumple el plazo ${T} (margen ${formatTime(margin)}).`
      : `No se cumple el plazo ${T}: lo supera en ${formatTime(-margin)}.`
  }
  const { variance } = schedule.riskiest
  const chance = `${(100 * chanceInTime(margin, variance)).toFixed(2)} %`
  // With no variance σ is 0, and the quotient written below would divide by zero, so the sentence
  // gives that as the reason instead.
  if (!variance) return `P(terminar en ≤ ${T}) ≈ ${chance}, porque σ = 0.`
  // The divisor is σ, not the variance: a variance of 4 is written as 2. It is rounded for
  // display, while `chance` was computed from the unrounded variance.
  return `P(terminar en ≤ ${T}) ≈ Φ((${T} − ${formatTime(schedule.duration)})/${writeNumber(Math.sqrt(variance), { decimals: 3, full: [-3, 21] }).text}) = ${chance}`
}

/**
 * `rowClasses` runs parallel to `rows`, so both must come from the same array in the same order.
 * `formatTime` is handed straight to `map`, which also passes the index: a second parameter added
 * to it would receive that.
 */
const timesTable = ({ rows }: PertSchedule) =>
  table(
    ['Act.', 'Nombre', 'Dur.', 'Pred.', 'ES', 'EF', 'LS', 'LF', 'Holgura', 'Crítica'],
    rows.map(({ id, name, dur, preds, ES, EF, LS, LF, slack, critical }) => [
      strong(id),
      name || '—',
      formatTime(dur),
      preds.join(',') || '—',
      ...[ES, EF, LS, LF, slack].map(formatTime),
      critical ? badge('sí', 'bad') : 'no',
    ]),
    { rowClasses: rows.map(({ critical }) => critical && 'is-hl') },
  )
