/*
 * Builds the cards that answer in the complex number tabs: a value with its table of forms, a
 * pole, and what the algebra engine answered. Each builder returns an array of nodes in which a
 * part that does not apply is left as a falsy entry. The main answer passes through `exact`, so it
 * looks alike on all the cards. No state is kept here; the signs that come with the forms decide
 * whether a writing is told with = or with ≈.
 */
import { formatComplex } from '../../../engines/complex/format.ts'
import type { CasSuccess } from '../../../engines/engine.ts'
import { decimalBeside } from '../../../engines/text/cas-text.ts'
import { withGiven } from '../../../engines/text/values-told.ts'
import { numeralsRead } from '../../../engines/typed/readings.ts'
import { tgLatex, tgLatexTable, tgNote, tgSection, tgSteps } from '../../../kit/frames/tool-frame.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { displayStyleLatex } from '../../../shell/ui/latex.ts'
import type { Line } from '../mathematics/line.ts'
import { type ComplexForms, decimalLatex, decimalSign } from '../writing/forms.ts'
import type { ComplexStepPlan } from '../writing/steps.ts'

/** «Con z1 = 2+i.»: they stand in the Argand tab. «Son 45 rad, no 45°.» */
export const takenAs = ({ named, angles }: Line) => [
  named.length > 0 &&
    tgNote(
      withGiven(
        named.map(
          ([name, z]) =>
            `${name} ${decimalSign(z, 6) === '=' ? '=' : '≈'} ${formatComplex(z, { digits: 6 }).text}`,
        ),
      ),
    ),
  ...angles.map(tgNote),
]

export function valueCard(
  ctx: AppContext,
  input: string,
  forms: ComplexForms,
  { title, steps, roots }: ComplexStepPlan,
) {
  const { binomial, binomialDec, modulus, modulusDec, signs } = forms
  // An equals sign is dropped because the label of the row already says as much. With another
  // sign, 1.41 becomes `\approx 1.41`.
  const after = (sign: string, latex: string) => (sign === '=' ? latex : `\\approx ${latex}`)
  // The modulus is the one row that can hold two writings. Where the exact and the decimal text
  // differ, as √5 and 2.236 would, it shows both with ≈ between them; where they are the same, one
  // is enough.
  const rows: [string, string][] = [
    [
      'Módulo |z|',
      modulus === modulusDec ? after(signs.modulus, modulus) : `${modulus} \\approx ${modulusDec}`,
    ],
    ['Arg (principal)', after(signs.angle, forms.argPrincipal)],
    ['Polar', after(signs.polar, forms.polar)],
    ['Trigonométrica', after(signs.polar, forms.trig)],
    ['Exponencial', after(signs.exponential, forms.exponential)],
    ['arg (general)', after(signs.angle, forms.argGeneral)],
    ['Conjugado z̄', after(signs.binomial, forms.conj)],
    ['Re z, Im z', after(signs.binomial, `${forms.re},\\quad ${forms.im}`)],
  ]
  // Who writes 3+4i wants to know something else than 3+4i.
  const isRepeated = binomial.endsWith('i') && input.replace(/\s/g, '') === binomial.replace(/\s/g, '')
  // Only a decimal that differs from the exact writing gets a row, and it goes above all the
  // others.
  if (binomialDec !== binomial) rows.unshift(['≈', binomialDec])
  // Typing `3 + 4i` matches `3+4i` once the spaces are gone, so the polar form takes the main
  // place. Typing `(1+i)^2` gives 2i there, with the polar form below it. A real value does not
  // end in i and gets no polar line.
  return [
    h(
      '.result.cx-main',
      {},
      tgLatex(ctx, input),
      isRepeated ? said(signs.polar) : said(signs.binomial),
      exact(ctx, isRepeated ? forms.polar : binomial),
      !isRepeated &&
        binomial.endsWith('i') &&
        h('.cx-polar', {}, said(signs.polar), tgLatex(ctx, forms.polar)),
    ),
    ...numeralsRead(input).map(tgNote),
    /\\log(?!\s*[_\d])/.test(input) && tgNote('Aquí log es el logaritmo natural, ln; el decimal es log10.'),
    tgLatexTable(ctx, rows),
    roots && tgNote(`Las ${roots.length} raíces (la principal es w₀):`),
    roots &&
      tgLatexTable(
        ctx,
        roots.map((root, k) => [`w${k}`, after(decimalSign(root, 8), decimalLatex(root, 8))]),
      ),
    steps.length > 0 && tgSection(title ?? 'Pasos', tgSteps(ctx, steps)),
  ]
}

/**
 * The plain text counterpart of `after`: it stands between the input and its answer, so here the
 * equals sign has to be written out.
 */
const said = (sign: string) => (sign === '=' ? ' = ' : ' ≈ ')

export const poleCard = (ctx: AppContext) => [
  h('.result.cx-main', {}, exact(ctx, '\\tilde{\\infty}')),
  tgNote('Infinito complejo: hay una división entre cero (polo).'),
  tgNote('También sale así un número mayor que 10³⁰⁸, que aquí ya no cabe.'),
]

/**
 * The input as the engine wrote it is preferred; the typed text stands in when the engine gives
 * none. The answer comes before the notes, and the steps close the card.
 */
export const solutionCard = (ctx: AppContext, input: string, result: CasSuccess, isPolynomial: boolean) => [
  tgLatex(ctx, result.inputLatex ?? input, true),
  ...casAnswer(ctx, result),
  ...numeralsRead(input).map(tgNote),
  isPolynomial &&
    tgNote(
      'Teorema fundamental del álgebra: un polinomio de grado n tiene n raíces en ℂ (contadas con multiplicidad).',
    ),
  tgSteps(ctx, result.steps),
]

/** What the algebra engine answered, with its decimals and its reservations. */
export function casAnswer(ctx: AppContext, answer: CasSuccess) {
  const decimals = decimalBeside(answer)
  return [
    h('.result.cx-main', {}, exact(ctx, answer.latex)),
    decimals && tgNote(decimals),
    ...answer.warnings.map((warning) => h('p.warning', {}, warning)),
  ]
}

/**
 * Declared below its callers, which works because they call it only once the whole module has been
 * evaluated.
 */
const exact = (ctx: AppContext, latex: string) => h('.exact', {}, tgLatex(ctx, displayStyleLatex(latex)))
