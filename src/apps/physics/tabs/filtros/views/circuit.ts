/*
 * Shows the parts of a designed filter: a schematic with either the ideal or the rounded values,
 * and tables that give both with the error between them. The view's pon sorts the design by its
 * kind: a passive one is built in one go, an active one stage by stage in a generator that
 * runInSlices drives. Both end in a list of elements that tgFill puts into the view's one
 * container, and both take their table rows from partRow. The rounding setting changes only the
 * drawing and the opening note; the tables keep both columns whichever way it is set.
 */
import {
  formatDecimal,
  formatEngineering,
} from '../../../../../domain/physics/electricity/electric-values.ts'
import { runInSlices } from '../../../../../engines/slices.ts'
import { counted } from '../../../../../engines/text/wording.ts'
import { tgFill, tgNote, tgTable } from '../../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../../shell/ui/dom.ts'
import { formatReadings } from '../../../kit/format.ts'
import { terminated } from '../circuits/branches.ts'
import type { ActiveRealisation, PassiveRealisation } from '../circuits/realisation.ts'
import { kindOf, stageTransfer, TopologyTable } from '../circuits/stages.ts'
import { ApproximationTable } from '../designer/approximations.ts'
import { naturalFigures, SECTION_CLASS_NAMES } from '../designer/cascade.ts'
import type { FilterSpec } from '../designer/requirements.ts'
import { decibels, TURN } from '../designer/transfer.ts'
import { FilterTypeTable } from '../designer/transformations.ts'
import { formatDecibels, formatHertz, formatRelativeError, UNITS, withIndex } from '../numbers.ts'
import { drawDiagram } from '../schematics/draw.ts'
import { ladderDiagram } from '../schematics/passive-diagrams.ts'
import { stageDiagram } from '../schematics/stage-diagrams.ts'
import type { FiltersTabState } from '../settings.ts'
import { type FilterView, stack, warningNote } from './view.ts'

/** The ladder or the stages that make a design, with the ideal value of each part and the one that is made. */
export function createCircuitView(settings: FiltersTabState): FilterView {
  const el = stack()
  return {
    el,
    async pon(filter, signal) {
      const real = filter?.real
      const shown = tgNote(
        `${filter?.e ? `${requirements(filter.e)}. ` : ''}El esquema enseña los valores ${settings.redondeo ? 'normalizados' : 'ideales'}.`,
      )
      // The elements are awaited in full before tgFill gets them, so the container is not touched
      // until the last stage is ready.
      if (real?.tipo === 'activo') tgFill(el, shown, await runInSlices(activeSection(real, settings), signal))
      else if (real?.tipo === 'pasivo') tgFill(el, shown, passiveSection(real, settings))
      else tgFill(el, real && warningNote({ texto: real.error, grave: true }))
    },
  }
}

/** What the parts were computed for: on a phone, the form is far above them. */
function requirements({ tipo, aprox, n, f, B, rp, rs }: FilterSpec) {
  // In the table, rp and rs tell whether the approximation has a ripple or a stopband floor at
  // all; in the spec they are the figures. The renaming keeps the two apart, and a figure that the
  // approximation does not use is left out of the text.
  const { nombre, rp: hasRipple, rs: hasFloor } = ApproximationTable[aprox]
  const { nombre: type, banda } = FilterTypeTable[tipo]
  return formatReadings(
    `${type} ${nombre} de orden ${n}`,
    `${banda ? 'f₀' : 'fc'} = ${formatHertz(f)}`,
    ...(banda ? [`B = ${formatHertz(B)}`] : []),
    ...(hasRipple ? [`Ap = ${formatDecibels(rp)}`] : []),
    ...(hasFloor ? [`As = ${formatDecibels(rs)}`] : []),
  )
}

function partRow(name: string, ideal: number, made: number) {
  const unit = UNITS[kindOf(name)]
  return [
    withIndex(name),
    formatEngineering(ideal, unit),
    formatEngineering(made, unit),
    formatRelativeError(made, ideal),
  ]
}

function passiveSection({ red, redN }: PassiveRealisation, settings: FiltersTabState) {
  const { elementos, Rs, RL } = settings.redondeo ? redN : red
  // Ideal and rounded parts are matched by position, so red and redN must list the same parts in
  // the same order; with a shorter redN the lookup below would throw.
  const made = redN.elementos.flatMap(({ parts }) => parts)
  const rows = red.elementos
    .flatMap(({ parts }) => parts)
    .map(({ name, value }, at) => partRow(name, value, made[at]!.value))
  const diagram = ladderDiagram(terminated(elementos, Rs, RL))
  // Without Rs the network is the plain RC one, which has no load to draw; the note at the output
  // says so.
  if (!Rs) diagram.notes = [{ at: [diagram.output[0], 40], text: 'sin carga' }]
  // The heading follows the series and the network: with E12 chosen it is plain E12; otherwise a
  // ladder reads E12 (L y C) and the RC network E24 (C en E12).
  return [
    drawDiagram(diagram, Rs ? 'escalera LC doblemente terminada' : 'filtro RC pasivo de 1.er orden'),
    tgTable(
      [
        'Componente',
        'Ideal',
        settings.serie === 'E12' ? 'E12' : Rs ? 'E12 (L y C)' : 'E24 (C en E12)',
        'Error',
      ],
      rows,
    ),
    tgNote(
      Rs
        ? `Fuente y carga: Rs = ${formatEngineering(Rs, 'Ω')}, RL = ${formatEngineering(RL, 'Ω')}. Bobinas y condensadores normalizados a E12.`
        : 'Red RC sin carga: lo que se conecte a la salida cambia fc (un seguidor lo evita).',
    ),
  ]
}

/**
 * Pauses after each stage's figure, which lets runInSlices split the work between stages. The
 * elements come out as the generator's return value, not through the yields.
 */
function* activeSection(real: ActiveRealisation, settings: FiltersTabState): Generator<void, HTMLElement[]> {
  const { etapas, opamps, g } = real
  const figures = h('.fl-etapas')
  for (const at of etapas.keys()) {
    figures.append(stageFigure(real, at, settings))
    yield
  }
  // The factor that would bring the cascade's gain to 1 in magnitude: g = −2 gives 1/2, and the
  // sign is told separately as «invertida». Within 1e-6 of 1 nothing is said, or rounding dust
  // would show as a missing factor.
  const missing =
    Math.abs(Math.abs(g) - 1) > 1e-6
      ? ` · falta ×${formatDecimal(1 / Math.abs(g))} para la ganancia de H(s)`
      : ''
  return [
    h(
      'p.fl-resumen',
      {},
      `${counted(etapas.length, 'etapa')} en cascada · ${counted(opamps, 'op-amp')} · ganancia de la cascada ${formatDecimal(g)} (${formatDecibels(decibels(g), 3)})${g < 0 ? ', invertida' : ''}${missing}.`,
    ),
    figures,
    tgNote(
      'Primero se eligen los condensadores de la serie E12 y luego se calculan las resistencias. Alimentación ±Vcc sin dibujar.',
    ),
  ]
}

function stageFigure({ etapas, top }: ActiveRealisation, at: number, { redondeo, serie }: FiltersTabState) {
  const { tipo, sec, ideal, real, nota } = etapas[at]!
  // A section with no Q is labelled as an RC network whatever the topology, and its caption gives
  // fc in place of f₀ and Q.
  const title = `Etapa ${at + 1} · ${sec.Q ? TopologyTable[top].nombre : 'red RC'} · ${SECTION_CLASS_NAMES[sec.clase]}`
  // The index counts from 0 and the labels from 1: the second of three stages (at = 1) goes from
  // «de la etapa 1» to «a la etapa 3».
  const ends = [
    at ? `de la etapa ${at}` : 'entrada',
    at + 1 < etapas.length ? `a la etapa ${at + 2}` : 'salida',
  ]
  const rows = Object.entries(ideal).map(([name, value]) => partRow(name, value, real[name]!))
  // Works out the stage's transfer anew from the rounded parts, so the note below the table tells
  // the f₀ and Q that all of them give together, which the errors of the single parts do not show.
  const made = naturalFigures(stageTransfer(tipo, real).a)
  const madeQ =
    made.Q && sec.Q ? `, Q = ${formatDecimal(made.Q)} (${formatRelativeError(made.Q, sec.Q)})` : ''
  const f0 = formatHertz(sec.w0 / TURN)
  return h(
    sec.Q && TopologyTable[top].opamps > 1 ? 'figure.fl-pila.fl-etapa-ancha' : 'figure.fl-pila',
    {},
    h(
      'figcaption',
      {},
      h('b', {}, title),
      h('br'),
      sec.Q ? `f₀ = ${f0} · Q = ${formatDecimal(sec.Q)}` : `fc = ${f0}`,
    ),
    drawDiagram(stageDiagram(tipo, redondeo ? real : ideal), title, { ends }),
    h(
      'details.fold',
      { open: etapas.length <= 2 },
      h('summary', {}, `Componentes (${rows.length})`),
      tgTable(['', 'Ideal', serie === 'E12' ? 'E12' : 'E24 (C en E12)', 'Error'], rows),
      tgNote(
        `Con los valores normalizados: f₀ = ${formatHertz(made.w0 / TURN)} (${formatRelativeError(made.w0, sec.w0)})${madeQ}.`,
      ),
    ),
    nota && tgNote(nota),
  )
}
