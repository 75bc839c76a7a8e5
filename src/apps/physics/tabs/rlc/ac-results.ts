import {
  formatDecimal,
  formatEngineering,
  formatTexNumber as n,
  formatTexOperand as o,
  formatTexQuantity as q,
} from '../../../../domain/physics/electricity/electric-values.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import { alignedLatex, formatReadings } from '../../kit/format.ts'
import { type AcRun, partsOf } from './scenario.ts'

export const acHeadline = ({ st }: AcRun): string =>
  formatReadings(
    `I₀ = ${formatEngineering(st.I0, 'A')}`,
    `φ = ${formatDecimal(degrees(st.phi))}°`,
    st.caracter,
  )

export function acReadouts(run: AcRun) {
  const { st, res, p } = run
  const row = (name: string, value: number, unit: string): [string, string] => [
    name,
    formatEngineering(value, unit),
  ]
  const impedances = { R: p.R, L: st.XL, C: st.XC }
  return [
    row('Impedancia |Z|', st.Z, 'Ω'),
    row('Reactancia X', st.X, 'Ω'),
    ...partsOf(run).map(({ part }) => row(`Amplitud V_${part}`, st.I0 * impedances[part], 'V')),
    row('Tensión eficaz V_rms', st.Vrms, 'V'),
    row('Corriente eficaz I_rms', st.Irms, 'A'),
    row('Potencia activa P', st.P, 'W'),
    row('Potencia reactiva', st.Qr, 'var'),
    row('Potencia aparente S', st.S, 'VA'),
    ['Factor de potencia cos φ', formatDecimal(st.fp)] as const,
    row(res ? 'Frecuencia de resonancia f₀' : 'Frecuencia de corte', run.corner, 'Hz'),
    !!res && (['Factor de calidad Q', formatDecimal(res.Q)] as const),
    !!res && row('Ancho de banda f₂ − f₁', res.f0 / res.Q, 'Hz'),
    run.hasTransient && row('Tiempo de establecimiento', run.over, 's'),
  ]
}

export function acSteps({ st, res, p: { R, L, C, kind }, V0, f }: AcRun): StepRecord[] {
  const { w, XL, XC, X, Z, phi, I0 } = st
  const angle = (radians: number) => `${n(degrees(radians))}^{\\circ}`
  const steps: StepRecord[] = [
    {
      title: 'Reactancias',
      latex: alignedLatex(
        `\\omega &= 2\\pi f = 2\\pi\\cdot ${o(f)} = ${n(w)}\\ \\mathrm{rad/s}`,
        kind !== 'rc' && `X_L &= \\omega L = ${o(w)}\\cdot ${o(L)} = ${q(XL, 'Ω')}`,
        kind !== 'rl' && `X_C &= \\frac{1}{\\omega C} = \\frac{1}{${o(w)}\\cdot ${o(C)}} = ${q(XC, 'Ω')}`,
        `X &= ${{ rc: '-X_C', rl: 'X_L', rlc: 'X_L - X_C' }[kind]} = ${q(X, 'Ω')}`,
      ),
    },
    {
      title: 'Impedancia y desfase',
      latex: alignedLatex(
        `|Z| &= \\sqrt{R^2 + X^2}`,
        `&= \\sqrt{${o(R)}^2 + ${o(X)}^2} = ${q(Z, 'Ω')}`,
        `\\varphi &= \\arctan\\frac{X}{R} = ${angle(phi)}`,
      ),
      why: CHARACTERS[st.caracter],
    },
    {
      title: 'Corriente en régimen permanente',
      latex: alignedLatex(
        `I_0 &= \\frac{V_0}{|Z|} = \\frac{${n(V0)}}{${n(Z)}} = ${q(I0, 'A')}`,
        `i(t) &= ${n(I0)}\\operatorname{sen}(${n(w)}\\,t${phi ? `${phi > 0 ? '-' : '+'}${angle(Math.abs(phi))}` : ''})\\ \\mathrm{A}`,
      ),
    },
    {
      title: 'Potencias',
      latex: alignedLatex(
        `S &= \\tfrac12 V_0I_0 = \\tfrac12\\cdot ${o(V0)}\\cdot ${o(I0)} = ${q(st.S, 'VA')}`,
        `P &= S\\cos\\varphi = ${q(st.P, 'W')}`,
        `Q_r &= S\\operatorname{sen}\\varphi = ${q(st.Qr, 'var')}`,
      ),
      why: 'Solo la activa se gasta, toda en la resistencia; la reactiva va y vuelve a la fuente.',
    },
  ]
  if (res) {
    steps.push({
      title: 'Resonancia',
      latex: alignedLatex(
        `f_0 &= \\frac{1}{2\\pi\\sqrt{LC}} = ${q(res.f0, 'Hz')}`,
        `Q &= \\frac{2\\pi f_0L}{R} = ${n(res.Q)}`,
        `f_1 &= ${q(res.f1, 'Hz')},\\quad f_2 = ${q(res.f2, 'Hz')}`,
      ),
      why: 'En f₀ la corriente es máxima, V₀/R, y V_L = V_C = Q·V₀. En f₁ y f₂ la potencia cae a la mitad.',
    })
  }
  return steps
}

const degrees = (radians: number) => (radians * 180) / Math.PI

const CHARACTERS = {
  inductivo: 'X > 0: el circuito es inductivo y la corriente va retrasada respecto a la tensión.',
  capacitivo: 'X < 0: el circuito es capacitivo y la corriente va adelantada respecto a la tensión.',
  resistivo: 'X = 0: el circuito es resistivo y la corriente va en fase con la tensión.',
}
