import type { InclineSegment, InclineSolution } from '../../../../domain/physics/mechanics/incline.ts'
import type { StepRecord } from '../../../../engines/engine.ts'
import {
  digitsApart,
  formatMeasure,
  alignedLatex as lines,
  measureLatex as num,
  operandLatex as term,
} from '../../kit/format.ts'
import { DEGREE } from './settings.ts'
import { ARRIVALS } from './status.ts'

type Data = InclineSolution['datos']

export function explainIncline(solution: InclineSolution): StepRecord[] {
  const { datos, tramos, q } = solution
  const slides = tramos.filter(({ tipo, t0, t1 }) => tipo === 'desliza' && t1 > t0)
  return [
    weightStep(datos),
    q.F > 0 && appliedForceStep(datos),
    normalStep(datos),
    frictionStep(datos),
    restStep(datos),
    isSimple(datos) && criticalAngleStep(datos),
    ...slides.flatMap((slide) => [
      newtonStep(datos, slide),
      slide !== tramos.at(-1) && stopStep(datos, slide),
    ]),
    q.m2 > 0 && tensionStep(datos, slides[0] ?? tramos[0]!),
    arrivalStep(solution),
  ].filter((step) => step !== false)
}

const SIN = '\\operatorname{sen}'
const angle = (radians: number) =>
  radians < 0 ? `(${num(radians / DEGREE, '°')})` : num(radians / DEGREE, '°')

/** Only weight, normal and friction act. */
const isSimple = ({ q }: Data) => q.F === 0 && q.m2 === 0

const weightStep = ({ q, P, Ppar, Pperp }: Data): StepRecord => ({
  title: 'Descomposición del peso',
  latex: lines(
    `P &= mg = ${num(q.m)}\\cdot ${num(q.g)} = ${num(P, 'N')}`,
    `P_\\parallel &= mg${SIN}\\theta`,
    `&= ${num(P)}${SIN}${angle(q.th)} = ${num(Ppar, 'N')}`,
    `P_\\perp &= mg\\cos\\theta = ${num(Pperp, 'N')}`,
  ),
  why: 'En los ejes del plano el peso se parte en una componente paralela, que lo hace bajar, y otra perpendicular, que lo aprieta contra el plano. El ángulo entre mg y la perpendicular al plano es el mismo θ.',
})

const appliedForceStep = ({ q, Fpar, Fperp }: Data): StepRecord => ({
  title: 'Fuerza aplicada',
  latex: lines(
    'F_\\parallel &= F\\cos\\varphi',
    `&= ${num(q.F)}\\cos ${angle(q.phi)} = ${num(Fpar, 'N')}`,
    `F_\\perp &= F${SIN}\\varphi = ${num(Fperp, 'N')}`,
  ),
  why: 'φ se mide desde el plano: positivo si F tira hacia fuera (despega un poco el bloque y BAJA la normal), negativo si lo aprieta.',
})

const normalStep = ({ q, N, Pperp, Fperp }: Data): StepRecord => ({
  title: 'Normal (ΣF⊥ = 0)',
  latex:
    q.F > 0
      ? lines(`N &= mg\\cos\\theta-F${SIN}\\varphi`, `&= ${num(Pperp)}-${term(Fperp)} = ${num(N, 'N')}`)
      : lines('&N-mg\\cos\\theta = 0', `&\\Rightarrow\\; N = mg\\cos\\theta = ${num(N, 'N')}`),
  why: `La normal NO es siempre mg: vale lo que el plano tenga que empujar para que el bloque no lo atraviese.${q.F === 0 && q.th > 0 ? ' En un plano inclinado es menor que el peso.' : ''}`,
})

const frictionStep = ({ q, N, fsMax, fk }: Data): StepRecord => ({
  title: 'Rozamiento: tope estático y dinámico',
  latex: lines(
    `f_{s,\\text{máx}} &= \\mu_s N = ${num(q.mus)}\\cdot ${num(N)}`,
    `&= ${num(fsMax, 'N')}`,
    `f_k &= \\mu_k N = ${num(q.muk)}\\cdot ${num(N)}`,
    `&= ${num(fk, 'N')}`,
  ),
  why: 'μₛN es solo el TOPE del estático: en reposo, el rozamiento vale lo justo para que no se mueva, ni un newton más.',
})

function restStep({ q, D, fsMax, holds }: Data): StepRecord {
  const pulls = [q.m2 > 0 && 'm_2g', q.F > 0 && 'F\\cos\\varphi'].filter(Boolean).join('+')
  const digits = holds ? 4 : digitsApart(Math.abs(D), fsMax)
  const later = q.v0 === 0 ? '' : ' Esto decide qué pasa cuando se detenga.'
  return {
    title: 'Condición de reposo',
    latex: lines(
      `F_m &= ${pulls}${pulls.includes('+') ? '\\\\&\\quad' : ''}-mg${SIN}\\theta`,
      `&= ${num(D, 'N')}`,
      `|F_m| &= ${num(Math.abs(D), 'N', digits)}`,
      `&${holds ? '\\le' : '>'} \\mu_s N = ${num(fsMax, 'N', digits)}`,
    ),
    why: holds
      ? `Quieto, NO arranca: el estático lo sostiene con fₛ = |Fₘ| = ${formatMeasure(Math.abs(D), 'N')} (no con μₛN).${later}`
      : `Quieto no puede quedar: |Fₘ| supera el tope del estático y arranca hacia ${D > 0 ? 'ARRIBA' : 'ABAJO'} en cuanto su velocidad sea cero.`,
  }
}

const criticalAngleStep = ({ q, thc, holds }: Data): StepRecord => ({
  title: 'Ángulo crítico',
  latex: lines(
    `&mg${SIN}\\theta_c = \\mu_s\\,mg\\cos\\theta_c`,
    '&\\Rightarrow\\; \\theta_c = \\arctan\\mu_s',
    `&= \\arctan ${num(q.mus)} = ${num(thc / DEGREE, '°', holds ? 4 : digitsApart(thc / DEGREE, q.th / DEGREE))}`,
  ),
  why: `La masa y g se cancelan: solo importa μₛ. Aquí θ = ${formatMeasure(q.th / DEGREE, '°')} ${holds ? '≤ θc: si lo sueltas, se queda quieto.' : '> θc: si lo sueltas, desliza.'}`,
})

function newtonStep(datos: Data, { sentido, a }: InclineSegment): StepRecord {
  const { q, D, fk, M } = datos
  const [against, along] = sentido > 0 ? ['-', '+'] : ['+', '-']
  const solved = isSimple(datos)
    ? [
        `&a = -g(${SIN}\\theta${along}\\mu_k\\cos\\theta)`,
        `&= -${num(q.g)}(${SIN}${angle(q.th)}`,
        `&\\qquad${along}${num(q.muk)}\\cos ${angle(q.th)})`,
        `&= ${num(a, 'm/s²')}`,
      ]
    : [`&a = \\frac{${num(M * a)}}{${num(M)}} = ${num(a, 'm/s²')}`]
  return {
    title: `ΣF = ma mientras ${sentido > 0 ? 'SUBE' : 'BAJA'}`,
    latex: lines(
      `&${q.m2 > 0 ? '(m+m_2)' : 'm'}\\,a = F_m${against}\\mu_k N`,
      `&= ${num(D)}${against}${num(fk)}`,
      ...solved,
    ),
    why:
      sentido > 0
        ? 'Subiendo, el rozamiento apunta hacia ABAJO (contra la velocidad) y se suma al peso: frena más.'
        : 'Bajando, el rozamiento apunta hacia ARRIBA, contra la velocidad.',
  }
}

const stopStep = (datos: Data, { v0, a, t1 }: InclineSegment): StepRecord => ({
  title: `Hasta detenerse (lanzado hacia ${v0 > 0 ? 'arriba' : 'abajo'})`,
  latex: lines(
    `t_d &= \\frac{|v_0|}{|a|} = \\frac{${num(Math.abs(v0))}}{${num(Math.abs(a))}} = ${num(t1, 's')}`,
    `d &= \\frac{v_0^2}{2|a|} = ${num(Math.abs((v0 * t1) / 2), 'm')}`,
  ),
  why:
    isSimple(datos) && v0 > 0
      ? 'En el caso sencillo: d = v₀² / (2g(sen θ + μₖ cos θ)). Al detenerse decide la condición de reposo: se queda o vuelve a bajar.'
      : 'Al detenerse se vuelve a mirar la condición de reposo: se queda o arranca hacia el otro lado.',
})

const tensionStep = ({ q: { m2, g } }: Data, { a }: InclineSegment): StepRecord => ({
  title: 'Tensión de la cuerda',
  latex: lines(
    '&m_2g-T = m_2a',
    '&\\Rightarrow\\; T = m_2(g-a)',
    `&= ${num(m2)}\\,(${num(g)}-${term(a)})`,
    `&= ${num(m2 * (g - a), 'N')}`,
  ),
  why: 'La cuerda y la polea son ideales: la misma T a los dos lados y la misma aceleración para los dos cuerpos. Si m₂ baja acelerando, T < m₂g; quieta, T = m₂g.',
})

function arrivalStep({ final: { motivo, t, s, v }, tramos }: InclineSolution): StepRecord | false {
  if (motivo === 'reposo' || t === 0) return false
  const { v0, a, s0, t0 } = tramos.at(-1)!
  const earlier = t0 > 0 ? ` A ese tiempo se suman los ${formatMeasure(t0, 's')} de la subida.` : ''
  return {
    title: motivo === 'pie' ? 'Llegada al pie del plano' : 'Llegada a la cima',
    latex: lines(
      'v_f^2 &= v_i^2+2a\\,\\Delta x',
      `&= ${term(v0)}^2+2\\cdot ${term(a)}\\cdot ${term(s - s0)}`,
      `|v_f| &= ${num(Math.abs(v), 'm/s')}`,
      `t &= ${num(t, 's')}`,
    ),
    why:
      v0 === 0 && motivo === 'pie'
        ? `Desde el reposo: t = √(2d/|a|) y v = √(2|a|d), con d = ${formatMeasure(s0 - s, 'm')}.${earlier}`
        : `El bloque ${ARRIVALS[motivo]}.`,
  }
}
