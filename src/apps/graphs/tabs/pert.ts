import { writeNumber } from '../../../engines/text/write-number.ts'
import { textButton } from '../../../kit/frames/controls.ts'
import { createKitForm, createKitOutput, formBehaviour } from '../../../kit/frames/kit/kit-form.ts'
import { type KitTab, kitBadge, kitCard, kitNote, kitTable } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { PERT_EXAMPLES } from '../examples.ts'
import { formatGraphNumber } from '../graph/naming.ts'
import { readDecimal } from '../graph/text.ts'
import { parsePertActivities } from '../pert/activities.ts'
import { drawGantt, drawNetwork, formatTime } from '../pert/drawings.ts'
import { chanceInTime, deadlineMargin, type PertSchedule, schedulePert } from '../pert/schedule.ts'
import type { TabContext } from '../state.ts'
import { listSymbols, withExamples } from './parts.ts'

export function createPertTab(context: TabContext): KitTab {
  const form = createKitForm(context, 'plain')
  const output = createKitOutput(() => {
    const schedule = form.read('pertText', (text) => schedulePert(parsePertActivities(text)))
    return [
      resultCard(schedule, context.state.pertT.trim()),
      kitCard('Tiempos (ES, EF: más temprano; LS, LF: más tardío)', timesTable(schedule)),
      kitCard(
        'Red (actividad en el nodo: ES | duración | EF)',
        h('.gr-scroll.scrolls.is-tall', {}, drawNetwork(schedule)),
      ),
      kitCard(
        'Diagrama de Gantt (barra: actividad; línea fina: holgura)',
        h('.gr-scroll.scrolls', {}, drawGantt(schedule)),
      ),
    ]
  })
  const examples = PERT_EXAMPLES.map(({ label, text, deadline }) => ({
    label,
    pertText: text,
    pertT: deadline,
  }))
  return {
    el: h(
      '.lgk-stack',
      {},
      form.field(
        'pertText',
        'Actividades: «id duración predecesoras» o «id o m p predecesoras» (− = ninguna)',
        'A 3 -\nB 4 A\nC 2 A\nD 5 B,C',
        { rows: 7, words: true },
      ),
      listSymbols(context.symbolTarget, '"'),
      h(
        '.gr-deadline',
        {},
        form.field('pertT', 'Plazo T (opcional)', '15'),
        textButton('Calcular', output.show, { primary: true }),
      ),
      output.el,
    ),
    ...withExamples(context, formBehaviour(form, output), examples),
  }
}

function resultCard(schedule: PertSchedule, typedDeadline: string): HTMLElement {
  const deadline = readDecimal(typedDeadline.replace(',', '.'))
  const { duration, criticalPaths, hasMorePaths, riskiest } = schedule
  return kitCard(
    'Resultado',
    h(
      'p.row',
      {},
      kitBadge(`Duración del proyecto: ${formatTime(duration)}`, 'ok'),
      criticalPaths.map((path) => kitBadge(`Ruta crítica: ${path.join(' → ')}`, 'bad')),
    ),
    hasMorePaths && kitNote(`Hay más rutas críticas: se muestran las ${criticalPaths.length} primeras.`),
    riskiest &&
      h(
        'p',
        {},
        `PERT: media ${formatTime(duration)}, varianza de la ruta crítica σ² = ${formatGraphNumber(riskiest.variance)}, σ = ${formatGraphNumber(Math.sqrt(riskiest.variance))}.`,
      ),
    riskiest &&
      criticalPaths.length > 1 &&
      kitNote(`Se toma la ruta crítica de mayor varianza: ${riskiest.path.join(' → ')}.`),
    Number.isFinite(deadline)
      ? h('p', {}, deadlineVerdict(schedule, deadline))
      : typedDeadline !== '' && h('p.warning', {}, `El plazo «${typedDeadline}» no es un número.`),
  )
}

function deadlineVerdict(schedule: PertSchedule, deadline: number): string {
  const margin = deadlineMargin(schedule, deadline)
  const T = formatTime(deadline)
  if (!schedule.riskiest) {
    return margin >= 0
      ? `Se cumple el plazo ${T} (margen ${formatTime(margin)}).`
      : `No se cumple el plazo ${T}: faltan ${formatTime(-margin)} unidades.`
  }
  const { variance } = schedule.riskiest
  const chance = `${(100 * chanceInTime(margin, variance)).toFixed(2)} %`
  if (!variance) return `P(terminar en ≤ ${T}) ≈ ${chance}, porque σ = 0.`
  return `P(terminar en ≤ ${T}) ≈ Φ((${T} − ${formatTime(schedule.duration)})/${writeNumber(Math.sqrt(variance), { decimals: 3, full: [-3, 21] }).text}) = ${chance}`
}

const timesTable = ({ rows }: PertSchedule) =>
  kitTable(
    ['Act.', 'Nombre', 'Dur.', 'Pred.', 'ES', 'EF', 'LS', 'LF', 'Holgura', 'Crítica'],
    rows.map(({ id, name, dur, preds, ES, EF, LS, LF, slack, critical }) => [
      h('b', {}, id),
      name || '—',
      formatTime(dur),
      preds.join(',') || '—',
      ...[ES, EF, LS, LF, slack].map(formatTime),
      critical ? kitBadge('sí', 'bad') : 'no',
    ]),
    { rowClass: (at) => rows[at]!.critical && 'is-hl' },
  )
