/*
 * Writes the formulas that explain a loan's payments and its balance, as steps the worksheet can
 * draw. One function prepares the steps of the three systems and picks those of the loan; the
 * other explains what is owed after period k. Each chain goes from letters to values and ends in
 * the computed number.
 */
import { counted } from '../../../engines/text/wording.ts'
import { type Loan, type LoanSpec, levelPayment, remainingBalance } from '../money/amortization.ts'
import { equalTo, latexNumber, latexOperand } from '../numbers/format.ts'
import { annuityFactorLatex, equation, type Step, tex } from '../parts/results.ts'

export function loanSteps({ principal, rate, n, system, grace = 0 }: LoanSpec): Step[] {
  // Grace periods pay interest alone, so the capital is spread over the rest: 12 periods with 2 of
  // grace leave 10 payments.
  const [P, i, payments] = [latexNumber(principal, 2), latexOperand(rate, 10), n - grace]
  const shared = [tex`\frac{P}{n}`, tex`\frac{${P}}{${payments}}`]
  // Without interest the annuity formula would be 0/0, so the plain quotient stands in: 1200 in 12
  // payments is 100 each.
  const level = rate.isZero()
    ? shared
    : [tex`\frac{P\,i}{1-(1+i)^{-n}}`, tex`\frac{${P}\cdot ${i}}{1-(1+${i})^{-${payments}}}`]
  const steps: Record<Loan['system'], Step[]> = {
    frances: [
      [
        'Cuota fija (valor presente de una anualidad vencida):',
        equation('A', ...level, equalTo(levelPayment(principal, rate, payments))),
      ],
      [
        'Cada periodo:',
        equation('I_k', tex`S_{k-1}\,i`),
        equation(tex`\text{abono}_k`, 'A-I_k'),
        equation('S_k', tex`S_{k-1}-\text{abono}_k`),
      ],
    ],
    aleman: [
      [
        'Abono constante a capital:',
        equation(tex`\text{abono}`, ...shared, equalTo(principal.div(payments))),
      ],
      ['Cuota decreciente:', tex`A_k=\frac{P}{n}+S_{k-1}\,i`],
    ],
    americano: [
      [
        'Solo intereses cada periodo y el capital al final:',
        equation('I', tex`P\,i`, tex`${P}\cdot ${i}`, equalTo(principal.times(rate))),
        equation('A_n', 'P+I'),
      ],
    ],
  }
  return [
    grace > 0 &&
      system !== 'americano' &&
      `${counted(grace, 'periodo')} de gracia: se pagan solo los intereses y luego se amortiza en ${payments} cuotas.`,
    ...steps[system],
  ]
}

export function balanceStep(loan: Loan, k: number): Step {
  const { principal, rate, n, system } = loan
  const balance = (...sides: string[]) => equation(`S_{${k}}`, ...sides, equalTo(remainingBalance(loan, k)))
  if (system === 'aleman') return ['Fórmula:', balance(tex`P\left(1-\frac{k}{n}\right)`)]
  // Until the last period the whole capital is owed; at k = n it has been paid back, so no formula
  // is given.
  if (system === 'americano')
    return k < n ? ['Fórmula:', balance('P')] : ['El último pago devuelve el capital:', balance()]
  // With n = 12 and k = 5, seven payments are discounted; at a zero rate the factor is just that
  // count.
  const factor = annuityFactorLatex(rate, n - k, '(n-k)')
  return [
    'Valor presente de las cuotas que faltan:',
    balance(
      tex`A\cdot ${factor.letters}`,
      tex`${latexNumber(levelPayment(principal, rate, n))}\cdot ${factor.values}`,
    ),
  ]
}
