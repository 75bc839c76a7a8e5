import type { CasSuccess } from '../../../engines/engine.ts'
import { tgLatex, tgLatexTable, tgNote, tgSection, tgSteps } from '../../../kit/frames/tool-frame.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { displayStyleLatex } from '../../../shell/ui/latex.ts'
import { type ComplexForms, decimalLatex } from '../writing/forms.ts'
import type { ComplexStepPlan } from '../writing/steps.ts'

export function valueCard(
  ctx: AppContext,
  input: string,
  forms: ComplexForms,
  { title, steps, roots }: ComplexStepPlan,
) {
  const { binomial, binomialDec, modulus, modulusDec } = forms
  const rows: [string, string][] = [
    ['Módulo |z|', modulus === modulusDec ? modulus : `${modulus} \\approx ${modulusDec}`],
    ['Arg (principal)', forms.argPrincipal],
    ['Polar', forms.polar],
    ['Trigonométrica', forms.trig],
    ['Exponencial', forms.exponential],
    ['arg (general)', forms.argGeneral],
    ['Conjugado z̄', forms.conj],
    ['Re z, Im z', `${forms.re},\\quad ${forms.im}`],
  ]
  // Who writes 3+4i wants to know something else than 3+4i.
  const isRepeated = binomial.endsWith('i') && input.replace(/\s/g, '') === binomial.replace(/\s/g, '')
  if (binomialDec !== binomial) rows.unshift(['≈', binomialDec])
  return [
    h(
      '.result.cx-main',
      {},
      tgLatex(ctx, input),
      ' = ',
      exact(ctx, isRepeated ? forms.polar : binomial),
      !isRepeated &&
        binomial.endsWith('i') &&
        h('.cx-polar', {}, /\d\.\d/.test(forms.polar) ? '≈ ' : '= ', tgLatex(ctx, forms.polar)),
    ),
    /\\log(?!\s*[_\d])/.test(input) && tgNote('Aquí log es el logaritmo natural, ln; el decimal es log10.'),
    tgLatexTable(ctx, rows),
    roots && tgNote(`Las ${roots.length} raíces (la principal es w₀):`),
    roots &&
      tgLatexTable(
        ctx,
        roots.map((root, k) => [`w${k}`, decimalLatex(root, 8)]),
      ),
    steps.length > 0 && tgSection(title ?? 'Pasos', tgSteps(ctx, steps)),
  ]
}

export const poleCard = (ctx: AppContext) => [
  h('.result.cx-main', {}, exact(ctx, '\\tilde{\\infty}')),
  tgNote('Infinito complejo: hay una división entre cero (polo).'),
  tgNote('También sale así un número mayor que 10³⁰⁸, que aquí ya no cabe.'),
]

export const solutionCard = (ctx: AppContext, input: string, result: CasSuccess, isPolynomial: boolean) => [
  tgLatex(ctx, result.inputLatex ?? input, true),
  ...casAnswer(ctx, result),
  isPolynomial &&
    tgNote(
      'Teorema fundamental del álgebra: un polinomio de grado n tiene n raíces en ℂ (contadas con multiplicidad).',
    ),
  tgSteps(ctx, result.steps),
]

/** What the algebra engine answered, with its decimals and its reservations. */
export const casAnswer = (ctx: AppContext, { latex, numeric, warnings }: CasSuccess) => [
  h('.result.cx-main', {}, exact(ctx, latex)),
  numeric && tgNote(`≈ ${numeric}`),
  ...warnings.map((warning) => h('p.warning', {}, warning)),
]

const exact = (ctx: AppContext, latex: string) => h('.exact', {}, tgLatex(ctx, displayStyleLatex(latex)))
