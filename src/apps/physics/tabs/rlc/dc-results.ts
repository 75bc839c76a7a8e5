import {
  formatDecimal,
  formatEngineering,
  formatTexNumber as n,
  formatTexOperand as o,
  formatTexQuantity as q,
} from '../../../../domain/physics/electricity/electric-values.ts'
import type { RlcRegimeInfo } from '../../../../domain/physics/electricity/rlc.ts'
import { slowRate } from '../../../../domain/physics/mechanics/oscillator.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { alignedLatex } from '../../kit/format.ts'
import type { DcRun } from './scenario.ts'

export const dcHeadline = ({ info, pos }: DcRun): string =>
  `${pos === 'A' ? 'Carga' : 'Descarga'} · ${REGIMES[info.regime].name}`

export function dcReadouts({ info: { regime, alpha, w0, wd, Q, tau }, over, p }: DcRun) {
  const rows: [string, string][] = []
  if (p.kind === 'rlc') {
    rows.push(
      ['Frecuencia natural ω₀', `${formatDecimal(w0)} rad/s`],
      ['Amortiguamiento α', `${formatDecimal(alpha)} s⁻¹`],
      ['Factor de calidad Q', formatDecimal(Q)],
      ['Resistencia crítica 2√(L/C)', formatEngineering(2 * Math.sqrt(p.L / p.C), 'Ω')],
    )
  }
  if (regime === 'sub') rows.push(['Frecuencia amortiguada ω_d', `${formatDecimal(wd)} rad/s`])
  if (wd > 0) rows.push(['Periodo de la oscilación', formatEngineering((2 * Math.PI) / wd, 's')])
  if (regime !== 'libre') rows.push(['Constante de tiempo τ', formatEngineering(tau, 's')])
  rows.push([
    'Tiempo de establecimiento',
    regime === 'libre' ? 'no se amortigua' : formatEngineering(over, 's'),
  ])
  return rows
}

export function dcSteps(run: DcRun): StepRecord[] {
  const { p, E, info, wasFlipped } = run
  const { vC, i } = run.at(0)
  const drops = [p.kind !== 'rc' && "L\\,i'", 'R\\,i', p.kind !== 'rl' && 'v_C'].filter(Boolean)
  const start = [p.kind !== 'rl' && `v_C(0) = ${q(vC, 'V')}`, p.kind !== 'rc' && `i(0) = ${q(i, 'A')}`]
  return [
    {
      title: 'Ley de las mallas',
      latex: alignedLatex(`${drops.join(' + ')} &= ${q(E, 'V')}`, p.kind !== 'rl' && "i &= C\\,v_C'"),
      why: E ? 'Las caídas de tensión suman la de la pila.' : 'El conmutador deja la pila fuera de la malla.',
    },
    {
      title: 'Condiciones iniciales',
      latex: start.filter(Boolean).join(',\\quad '),
      why: wasFlipped
        ? 'Las que había al mover el conmutador: ni la tensión de un condensador ni la corriente de una bobina saltan.'
        : E
          ? 'El circuito parte del reposo.'
          : 'Las del régimen permanente con la pila.',
    },
    { title: 'Constantes del circuito', latex: constantsLatex(run), why: REGIMES[info.regime].why },
    {
      title: 'Solución (en s, V y A)',
      latex: alignedLatex(
        ...Object.entries(dcSolution(run)).map(([name, latex]) => `${name}(t) &= ${latex}`),
      ),
      why: 'El valor final más la respuesta natural, con los coeficientes que cumplen las condiciones iniciales.',
    },
  ]
}

/** The functions of time, under their names. */
export function dcSolution({ p, E, info, at }: DcRun): Record<string, string> {
  const { vC, vL, i } = at(0)
  const response = (final: number, start: number, slope = 0) =>
    sumLatex([[final, ''], ...naturalTerms(info, start - final, slope)])
  if (p.kind === 'rc') return { v_C: response(E, vC), i: response(0, i) }
  if (p.kind === 'rl') return { i: response(E / p.R, i), v_L: response(0, vL) }
  return { v_C: response(E, vC, i / p.C), i: response(0, i, vL / p.L) }
}

type Term = [coefficient: number, factor: string]

/** The natural response that begins at `x` with the slope `v`. */
function naturalTerms({ regime, alpha, w0, wd, beta, tau }: RlcRegimeInfo, x: number, v: number): Term[] {
  const decay = (rate: number) => (rate ? `e^{-${times(rate, 't')}}` : '')
  switch (regime) {
    case 'rc':
    case 'rl':
      return [[x, decay(1 / tau)]]
    case 'critico':
      return [
        [x, decay(alpha)],
        [v + alpha * x, `t\\,${decay(alpha)}`],
      ]
    case 'sobre': {
      const [slow, fast] = [slowRate(alpha, w0, beta), alpha + beta]
      return [
        [(v + fast * x) / (2 * beta), decay(slow)],
        [-(v + slow * x) / (2 * beta), decay(fast)],
      ]
    }
    default:
      return [
        [x, `${decay(alpha)}\\cos(${times(wd, 't')})`],
        [(v + alpha * x) / wd, `${decay(alpha)}\\operatorname{sen}(${times(wd, 't')})`],
      ]
  }
}

/** A coefficient of 1 is not written. */
const times = (coefficient: number, factor: string) =>
  factor && n(coefficient) === '1' ? factor : `${n(coefficient)}\\,${factor}`

/** A second function of time goes on a line of its own. */
function sumLatex(terms: Term[]): string {
  const written = terms
    .filter(([coefficient]) => coefficient !== 0)
    .map(([coefficient, factor], at, all) => {
      const sign = coefficient < 0 ? '-' : at ? '+' : ''
      return `${all[at - 1]?.[1] ? '\\\\&\\quad ' : ''}${sign}${times(Math.abs(coefficient), factor)}`
    })
  return written.join(' ') || '0'
}

function constantsLatex({ p: { R, L, C }, info: { regime, alpha, w0, wd, beta, tau } }: DcRun): string {
  if (regime === 'rc') return `\\tau = RC = ${o(R)}\\cdot ${o(C)} = ${q(tau, 's')}`
  if (regime === 'rl') return `\\tau = \\frac{L}{R} = \\frac{${n(L)}}{${n(R)}} = ${q(tau, 's')}`
  const [perSecond, radians] = ['\\ \\mathrm{s^{-1}}', '\\ \\mathrm{rad/s}']
  return alignedLatex(
    `\\alpha &= \\frac{R}{2L} = \\frac{${n(R)}}{2\\cdot ${o(L)}} = ${n(alpha)}${perSecond}`,
    `\\omega_0 &= \\frac{1}{\\sqrt{LC}} = ${n(w0)}${radians}`,
    regime === 'sub' && `\\omega_d &= \\sqrt{\\omega_0^2 - \\alpha^2} = ${n(wd)}${radians}`,
    regime === 'sobre' && `s_1 &= -\\alpha + \\sqrt{\\alpha^2 - \\omega_0^2} = ${n(-1 / tau)}${perSecond}`,
    regime === 'sobre' &&
      `s_2 &= -\\alpha - \\sqrt{\\alpha^2 - \\omega_0^2} = ${n(-alpha - beta)}${perSecond}`,
  )
}

const FIRST_ORDER = 'En cada τ se recorre el 63 % de lo que falta; tras 5τ queda menos del 1 %.'
const REGIMES = {
  rc: { name: 'circuito RC', why: FIRST_ORDER },
  rl: { name: 'circuito RL', why: FIRST_ORDER },
  libre: {
    name: 'sin amortiguamiento',
    why: 'α = 0: la energía va y viene entre la bobina y el condensador sin perderse.',
  },
  sub: { name: 'subamortiguado', why: 'α < ω₀: oscila, cada vez con menos amplitud.' },
  critico: {
    name: 'críticamente amortiguado',
    why: 'α = ω₀: llega al valor final lo antes posible sin oscilar.',
  },
  sobre: {
    name: 'sobreamortiguado',
    why: 'α > ω₀: no oscila, y manda la más lenta de las dos exponenciales.',
  },
}
