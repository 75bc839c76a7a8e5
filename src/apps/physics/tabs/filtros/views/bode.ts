/*
 * Draws the Bode view: a magnitude chart with optional phase and group-delay charts below it. Each
 * call to pon samples one frequency grid and passes it to the builders that the settings enable;
 * every builder returns a ChartSpec that its chart then draws. Curves cover all the filters in
 * comparedIn, while the frequency axis, markers and template belong to the main one. Readouts
 * evaluate the filter at the pointed frequency instead of searching the sampled points.
 */
import { axisScale } from '../../../../../domain/physics/electricity/electric-values.ts'
import type { Point } from '../../../kit/painters/lines.ts'
import { createFilterChart } from '../chart/chart.ts'
import {
  comparedIn,
  comparedLines,
  drawnRange,
  extentOf,
  frequencyAxis,
  mainMarker,
} from '../chart/layers.ts'
import type { ChartLayer, ChartSpec } from '../chart/spec.ts'
import { realizedLevels } from '../circuits/realisation.ts'
import { ApproximationTable } from '../designer/approximations.ts'
import { type FilterAnalysis, templateBands } from '../designer/design.ts'
import {
  decibels,
  type FilterZpk,
  type FrequencyRange,
  frequencyGrid,
  groupDelay,
  HALF_POWER_DB,
  levelAt,
  TURN,
  unwrappedPhase,
} from '../designer/transfer.ts'
import { FilterTypeTable } from '../designer/transformations.ts'
import { formatDecibels, formatDegrees, formatEdges, formatHertz, formatSeconds } from '../numbers.ts'
import type { FiltersTabState } from '../settings.ts'
import { type FilterLab, stack } from './view.ts'

export function createBodeView({ settings, showWhen, onDestroy }: FilterLab) {
  const magnitude = createFilterChart(
    'Diagrama de Bode: módulo en decibelios frente a la frecuencia',
    'tall',
    onDestroy,
  )
  const phase = createFilterChart('Diagrama de Bode: fase en grados frente a la frecuencia', 'low', onDestroy)
  const delay = createFilterChart('Retardo de grupo frente a la frecuencia', 'low', onDestroy)
  const main = magnitude.el.querySelector<HTMLElement>('.plot')!
  return {
    el: stack(
      magnitude.el,
      showWhen(() => settings.fase, phase.el),
      showWhen(() => settings.retardo, delay.el),
    ),
    main,
    pon(filter?: FilterAnalysis) {
      // An empty chart would only hide the message that says why.
      main.classList.toggle('held', filter !== undefined)
      // The grid takes in the zeros and poles of all compared filters, so the charts share the
      // same abscissas. Without a filter it stays empty and each chart receives undefined; a chart
      // switched off in the settings gets undefined too, which spares its computation.
      const grid = filter
        ? frequencyGrid(
            comparedIn(filter).map(({ f }) => f),
            drawnRange(filter),
          )
        : []
      magnitude.pon(filter && magnitudeChart(filter, grid, settings))
      phase.pon(filter && settings.fase ? phaseChart(filter, grid) : undefined)
      delay.pon(filter && settings.retardo ? delayChart(filter, grid) : undefined)
    },
  }
}

/**
 * The curves keep the order of comparedIn, which lets magnitudeChart match them to names by index.
 */
const curvesOf = (filter: FilterAnalysis, grid: number[], value: (zpk: FilterZpk, f: number) => number) =>
  comparedIn(filter).map(({ f: zpk }) => grid.map((f): Point => [f, value(zpk, f)]))

function magnitudeChart(filter: FilterAnalysis, grid: number[], options: FiltersTabState): ChartSpec {
  const { e, mk, real, tipo } = filter
  const curves = curvesOf(filter, grid, levelAt)
  // Sampled on the same grid as the ideal curves, and false or undefined when rounding is off or
  // there is no usable realisation.
  const made = options.redondeo && real && real.tipo !== 'error' && { real, pts: realizedLevels(real, grid) }
  const [lowest, highest] = extentOf(made ? [...curves, made.pts] : curves, filter.R)
  // Without a stopband requirement As is −Infinity, so −As becomes +Infinity and drops out of each
  // Math.min below.
  const As = e && tipo !== 'allpass' && ApproximationTable[e.aprox].rs ? e.rs : -Infinity
  // The floor keeps a deep notch from stretching the axis. With As = 60, g0 = 0 and a lowest level
  // of −75 dB, the bottom rounds to −80; a lowest of −200 would ask for −210 and is held at −100.
  const floor = Math.min(-100, -As - 20, mk.g0 - 60)
  const min = Math.max(floor, 10 * Math.floor((Math.min(lowest, -As - 10) - 5) / 10))
  // Leaves at least 4 dB of headroom, rounds up to a multiple of 5 and stays between 5 and 80: a
  // peak of 3 dB gives 10.
  const max = Math.min(80, Math.max(5, 5 * Math.ceil((highest + 4) / 5)))
  // Half power is measured from the passband gain g0, not from 0 dB, so a loaded or amplifying
  // filter gets its line at the right height.
  const level = mk.g0 + HALF_POWER_DB
  const names = comparedIn(filter).map(({ nombre }) => nombre)
  const capas: ChartLayer[] = [
    ...(options.plantilla ? templateLayers(filter) : []),
    { tipo: 'hline', y: level, tone: 'muted', alpha: 0.55, trazos: [1, 4] },
    ...(options.asintota ? asymptoteLayers(filter, min) : []),
    mainMarker(filter, `${mk.main.name} = ${formatHertz(mk.main.f)}`),
    ...comparedLines(curves.map((pts, at) => ({ pts, nombre: names[at] }))),
  ]
  if (made) {
    const nombre = `valores ${made.real.tipo === 'pasivo' && made.real.red.Rs ? 'E12' : options.serie}`
    capas.push({ tipo: 'linea', pts: made.pts, nombre, tone: 'plot-5', ancho: 2, trazos: [2, 3] })
  }
  for (const [at, f] of mk.f3.entries()) {
    // The condition groups as (hpf or second edge): those labels go to the right of the ring and a
    // first edge of other types goes to the left. A missing edge is skipped below, but the index
    // still matches formatEdges.
    const offset = [tipo === 'hpf' || at ? 9 : -9, 18] as const
    if (f)
      capas.push({
        tipo: 'punto',
        at: [f, level],
        forma: 'ring',
        tone: 'accent',
        rotulo: `−3 dB · ${formatEdges(mk.f3)[at]}`,
        offset,
      })
  }
  return {
    titulo: [e && FilterTypeTable[tipo].nombre, filter.nombre, `orden ${filter.f.p.length}`]
      .filter(Boolean)
      .join(' · '),
    x: frequencyAxis(filter.R),
    y: { min, max, titulo: '|H| (dB)' },
    capas,
    lectura: (f) =>
      comparedIn(filter).map(({ nombre, f: zpk }) => `${nombre}: ${formatDecibels(levelAt(zpk, f))}`),
  }
}

/** Shades where the response must not be. */
function templateLayers({ e }: FilterAnalysis): ChartLayer[] {
  // A filter without a specification has no template to violate.
  if (!e) return []
  const { paso, rechazo } = templateBands(e)
  const limit = (
    ranges: FrequencyRange[] | null,
    name: string,
    y: number,
    beyond: number,
    tone: 'warn' | 'bad',
  ): ChartLayer[] =>
    ranges
      ? [
          ...ranges.map((x): ChartLayer => ({ tipo: 'banda', x, y: [y, beyond], tone, alpha: 0.09 })),
          { tipo: 'hline', y, tone, trazos: [2, 3], rotulo: `−${name} = ${formatDecibels(y, 3)}` },
        ]
      : []
  // In the passband the shading runs from −rp downwards, in the stopband from −rs upwards. With rp
  // = 1 and rs = 40, that is below −1 dB and above −40 dB. A null range draws neither shade nor
  // line.
  return [...limit(paso, 'Ap', -e.rp, -Infinity, 'warn'), ...limit(rechazo, 'As', -e.rs, Infinity, 'bad')]
}

/** From where it meets the passband's level. Only a filter without zeros on the axis has one. */
function asymptoteLayers({ tipo, f: { z, p, k }, mk, R }: FilterAnalysis, bottom: number): ChartLayer[] {
  // Zeros at the origin are allowed, since a high-pass has them and they give its slope.
  if ((tipo !== 'lpf' && tipo !== 'hpf') || z.some((zero) => zero.abs())) return []
  const [n, isLow] = [p.length, tipo === 'lpf']
  const slope = (isLow ? -20 : 20) * n
  // Level of the straight line at ω = 1 rad/s. Far above its corner a low-pass tends to k/sⁿ, so k
  // suffices; far below it a high-pass tends to k·sⁿ divided by the product of |p|, hence the
  // subtraction. For one pole at 6283 rad/s with k = 6283 this is about 76 dB, and the line meets
  // 0 dB at 1000 Hz.
  const atUnit = decibels(k) - (isLow ? 0 : p.reduce((sum, pole) => sum + decibels(pole.abs()), 0))
  const at = (level: number): Point => [10 ** ((level - atUnit) / slope) / TURN, level]
  const edge = (f: number): Point => [f, atUnit + slope * Math.log10(TURN * f)]
  const sign = isLow ? '−' : '+'
  return [
    {
      tipo: 'linea',
      pts: isLow ? [at(mk.g0), edge(R[1])] : [edge(R[0]), at(mk.g0)],
      tone: 'ink',
      alpha: 0.55,
      ancho: 1.4,
      trazos: [7, 5],
    },
    {
      tipo: 'punto',
      at: at(0.45 * bottom),
      offset: [isLow ? -10 : 10, 12],
      tone: 'muted',
      rotulo: `${sign}20·${n} = ${sign}${20 * n} dB/década`,
    },
  ]
}

function phaseChart(filter: FilterAnalysis, grid: number[]): ChartSpec {
  // At a root on the axis there is no phase.
  const isRoot = ({ z, p }: FilterZpk, f: number) =>
    [z, p].some((roots) => roots.some(({ re, im }) => !re && im === TURN * f))
  // NaN stands in for the phase where a grid point falls exactly on a root of the imaginary axis.
  const curves = curvesOf(filter, grid, (zpk, f) => (isRoot(zpk, f) ? Number.NaN : unwrappedPhase(zpk, f)))
  const [lowest, highest] = extentOf(curves, filter.R)
  // Limits snap to multiples of 45° with at least 10° to spare: a curve from −180° to 0° gets
  // −225° to 45°.
  return {
    x: frequencyAxis(filter.R),
    y: {
      min: 45 * Math.floor((lowest - 10) / 45),
      max: 45 * Math.ceil((highest + 10) / 45),
      titulo: 'φ (°)',
      fase: true,
    },
    capas: [mainMarker(filter), ...comparedLines(curves.map((pts) => ({ pts, saltoY: 90 })))],
    lectura: (f) => [`φ = ${formatDegrees(unwrappedPhase(filter.f, f))}`],
  }
}

function delayChart(filter: FilterAnalysis, grid: number[]): ChartSpec {
  const curves = curvesOf(filter, grid, groupDelay)
  const [lowest, highest] = extentOf(curves, filter.R)
  // Adds 12 % of headroom. A highest delay of zero would give an axis of no height, so 1 replaces
  // it.
  const max = 1.12 * highest || 1
  // The scale is chosen from the top of the axis, so the unit in the title and the tick labels
  // agree.
  const { f: unit, u } = axisScale(max, 's')
  return {
    titulo: 'Retardo de grupo τ = −dφ/dω (lo que tarda cada frecuencia)',
    x: frequencyAxis(filter.R),
    y: { min: Math.min(0, lowest), max, unit, titulo: `τ (${u})` },
    capas: [mainMarker(filter), ...comparedLines(curves.map((pts) => ({ pts })))],
    lectura: (f) => [`τ = ${formatSeconds(groupDelay(filter.f, f))}`],
  }
}
