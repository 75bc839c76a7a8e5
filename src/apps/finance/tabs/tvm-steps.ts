import type { TvmKey, TvmResult } from '../money/tvm.ts'
import { equalTo, latexNumber, latexOperand } from '../numbers/format.ts'
import { equation, type Step, tex } from '../parts/results.ts'

export function tvmSteps(target: TvmKey, result: TvmResult): Step[] {
  const { i, mode, root } = result
  const values: Terms = {
    N: latexOperand(result.N),
    i: latexOperand(i, 10),
    PV: latexOperand(result.PV),
    PMT: latexOperand(result.PMT),
    FV: latexOperand(result.FV),
  }
  const answer = equalTo(result[target])
  const formula = (terms: Terms, key: Exclude<TvmKey, 'IY'>) =>
    i.isZero() ? withoutInterest(terms)[key] : withInterest(terms, mode)[key]
  const auxiliary = (terms: Terms) =>
    target === 'N' && !i.isZero()
      ? [equation('A', tex`\frac{${terms.PMT}${advance(terms, mode)}}{${terms.i}}`)]
      : []

  return [
    ['Tasa por periodo de pago:', periodicRate(result)],
    [
      `Ecuación de flujo de caja (modo ${mode}, S = ${mode === 'BEGIN' ? 1 : 0}):`,
      cashFlowEquation('(1+iS)'),
    ],
    i.isZero()
      ? ['Con i = 0 la ecuación se reduce a:', tex`PV+N\cdot PMT+FV=0`]
      : target === 'IY'
        ? ['Se despeja I/Y:', tex`&\text{Se resuelve para } i`, cashFlowEquation(advance(LETTERS, mode))]
        : [`Se despeja ${target}:`, equation(target, formula(LETTERS, target)), ...auxiliary(LETTERS)],
    target === 'IY'
      ? [
          'Sustitución:',
          equation('i', equalTo(i, 10)),
          equation('I/Y', tex`100\cdot C/Y\left[(1+i)^{\frac{P/Y}{C/Y}}-1\right]`, tex`${answer}\,\%`),
        ]
      : ['Sustitución:', ...auxiliary(values), equation(target, formula(values, target), answer)],
    root &&
      `Método numérico: ${root.method === 'newton' ? 'Newton-Raphson' : 'bisección (respaldo)'} en ${root.iterations} iteraciones, con 40 dígitos.`,
  ]
}

/** A formula is written twice: with letters, and with their values. */
type Terms = Record<'N' | 'i' | 'PV' | 'PMT' | 'FV', string>

const LETTERS: Terms = { N: 'N', i: 'i', PV: 'PV', PMT: 'PMT', FV: 'FV' }

const advance = ({ i }: Terms, mode: TvmResult['mode']) => (mode === 'BEGIN' ? `(1+${i})` : '')

const cashFlowEquation = (advance: string) => tex`&PV(1+i)^{N}\\&+PMT${advance}\frac{(1+i)^{N}-1}{i}\\&+FV=0`

function withInterest(terms: Terms, mode: TvmResult['mode']) {
  const { N, i, PV, PMT, FV } = terms
  const growth = `(1+${i})^{${N}}`
  const payments = tex`${PMT}${advance(terms, mode)}\cdot\frac{${growth}-1}{${i}}`
  return {
    FV: tex`-\Big[${PV}${growth}\\&\quad+${payments}\Big]`,
    PV: tex`-\frac{${FV}+${payments}}{${growth}}`,
    PMT: tex`-\frac{\left[${PV}${growth}+${FV}\right]\cdot ${i}}{${advance(terms, mode)}\left[${growth}-1\right]}`,
    N: tex`\frac{\ln\!\left(\dfrac{A-${FV}}{${PV}+A}\right)}{\ln(1+${i})}`,
  }
}

const withoutInterest = ({ N, PV, PMT, FV }: Terms) => ({
  FV: tex`-(${PV}+${PMT}\cdot ${N})`,
  PV: tex`-(${FV}+${PMT}\cdot ${N})`,
  PMT: tex`-\frac{${PV}+${FV}}{${N}}`,
  N: tex`-\frac{${PV}+${FV}}{${PMT}}`,
})

function periodicRate({ IY, PY, CY, i }: TvmResult) {
  const formula = (rate: string, payments: string, compoundings: string) => {
    const quotient = tex`\frac{${rate}}{100\cdot ${compoundings}}`
    return PY.eq(CY) ? quotient : tex`\left(1+${quotient}\right)^{\frac{${compoundings}}{${payments}}}-1`
  }
  const values = formula(latexNumber(IY), latexNumber(PY), latexNumber(CY))
  return equation('i', formula('I/Y', 'P/Y', 'C/Y'), values, equalTo(i, 10))
}
