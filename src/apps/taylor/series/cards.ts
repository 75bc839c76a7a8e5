/*
 * Turns the results of the convergence tests into a summary line and one card per test. Both look
 * up their wording by the test's id in `TESTS` and by its verdict in `VERDICT_WORDS`. No test is
 * computed here: verdict and measured number come ready in each result, and NaN stands for no
 * number.
 */
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { overallVerdict, type SeriesTestResult, type TestId, type Verdict } from '../convergence/tests.ts'
import { writeSeriesValue } from '../numbers.ts'

/** What the tests say together. */
export function verdictLine(results: SeriesTestResult[]): HTMLElement {
  const { verdict, by } = overallVerdict(results)
  // With no deciding test there are no names to give, so the line points to the exact sum instead.
  if (verdict === 'none')
    return h('p.verdict', {}, h('b', {}, 'Ningún criterio decide.'), ' Prueba «Suma exacta (CAS)».')
  const result = h('b', {}, `La serie ${VERDICT_WORDS[verdict]}.`)
  const names = by.map((id) => TESTS[id].name).join(', ')
  // The sum is marked as good only for convergence; divergence gets "false", although it is
  // decided as well.
  return h('p.verdict', { dataset: { ok: String(verdict === 'conv') } }, result, ` Según: ${names}.`)
}

/**
 * The explanation normally follows the verdict. Only an undecided test without a number uses
 * `unsettled`, if it has one, because the usual text for "none" may speak of a value that is not
 * there.
 */
export function testCard({ id, verdict, measured }: SeriesTestResult): HTMLElement {
  const { name, rule, value, why, unsettled } = TESTS[id]
  const hasValue = !Number.isNaN(measured)
  const kind = { conv: 'ok', div: 'error', none: '' }[verdict]
  return h(
    '.card.tay-test',
    {},
    h('h3', {}, name, h('span.badge', { dataset: { kind } }, VERDICT_WORDS[verdict])),
    h('p.note', {}, rule),
    hasValue && h('p', {}, value(writeSeriesValue(measured, 6).text)),
    h('p', {}, (verdict === 'none' && !hasValue && unsettled) || why[verdict]),
  )
}

const VERDICT_WORDS: Record<Verdict, string> = { conv: 'converge', div: 'diverge', none: 'no decide' }

/**
 * `why` is partial because some tests cannot give every verdict: absolute convergence and Leibniz
 * have no text for divergence, as failing them does not prove it.
 */
interface TestTexts {
  name: string
  rule: string
  value(measured: string): string
  why: Partial<Record<Verdict, string>>
  /** When there is no value to show. */
  unsettled?: string
}

/**
 * Shared by ratio and root, which read L the same way. Each adds its own text for L ≈ 1.
 */
const BY_LIMIT = { conv: 'L < 1: converge absolutamente.', div: 'L > 1: diverge.' }

/**
 * Typed by `TestId`, so a new test does not compile until it has its texts here.
 */
const TESTS: Record<TestId, TestTexts> = {
  nth: {
    name: 'Término n-ésimo',
    rule: 'Si lím aₙ ≠ 0 la serie diverge; si es 0, no decide.',
    // The measured number is the term at n = 10⁶, not a limit.
    value: (term) => `a(10⁶) ≈ ${term}`,
    why: {
      div: 'Los términos no tienden a 0: la serie diverge (condición necesaria).',
      none: 'Los términos parecen tender a 0: es necesario pero no suficiente; hay que aplicar otro criterio.',
    },
    unsettled: 'Los términos calculados no dejan ver si tienden a 0.',
  },
  ratio: {
    name: 'Razón (D’Alembert)',
    rule: 'L = lím |aₙ₊₁/aₙ|: L < 1 converge, L > 1 diverge, L = 1 no decide.',
    // For (1/2)ⁿ the quotient is 1/2 at each n, so L = 0.5 and the series converges.
    value: (L) => `|aₙ₊₁/aₙ| ≈ ${L} (extrapolado)`,
    why: { ...BY_LIMIT, none: 'L ≈ 1: el criterio no decide.' },
    unsettled: 'El cociente no se estabiliza: el criterio no decide.',
  },
  root: {
    name: 'Raíz (Cauchy)',
    rule: 'L = lím ⁿ√|aₙ|: L < 1 converge, L > 1 diverge, L = 1 no decide.',
    value: (L) => `ⁿ√|aₙ| ≈ ${L} (extrapolado)`,
    why: { ...BY_LIMIT, none: 'L ≈ 1: no decide (converge lento hacia el límite).' },
    unsettled: 'La raíz no se estabiliza: el criterio no decide.',
  },
  compare: {
    name: 'Comparación con p-serie',
    rule: 'Σ 1/nᵖ converge si p > 1 y diverge si p ≤ 1.',
    // The measured number is the exponent: 1/(n(n+1)) behaves like 1/n², so p is about 2.
    value: (p) => `aₙ ~ C/nᵖ con p ≈ ${p}`,
    why: {
      conv: 'Se comporta como Σ1/nᵖ con p > 1, que converge: converge.',
      div: 'Se comporta como Σ1/nᵖ con p ≤ 1, que diverge: diverge.',
      none: 'p ≈ 1 (caso frontera): compara con 1/(n ln n) o usa el criterio de la integral.',
    },
    unsettled: 'Los términos no siguen a una potencia de n: el criterio no decide.',
  },
  absolute: {
    name: 'Convergencia absoluta',
    rule: 'Si Σ |aₙ| converge, Σ aₙ también.',
    value: (p) => `|aₙ| ≲ C/nᵖ con p ≈ ${p}`,
    why: {
      conv: 'Σ |aₙ| queda por debajo de una p-serie con p > 1: converge absolutamente.',
      none: 'No se ve que Σ |aₙ| converja: el criterio no decide.',
    },
  },
  integral: {
    name: 'Integral',
    rule: 'f positiva y decreciente: Σ f(n) y ∫ f(x) dx convergen o divergen juntas.',
    // The exponent belongs to u = ln x, not to x. For 1/(x ln x), f(x) dx is du/u, so the exponent
    // is 1 and the integral grows without limit; 1/(x ln² x) has 2 and a finite one.
    value: (q) => `Con u = ln x, f(x) dx ~ C·du/uᵖ con p ≈ ${q}`,
    why: {
      conv: 'La integral de f hasta ∞ es finita: converge.',
      div: 'La integral de f hasta ∞ es infinita: diverge.',
      none: 'No se ve si la integral de f hasta ∞ es finita.',
    },
  },
  leibniz: {
    name: 'Leibniz (alternada)',
    rule: 'Alternada con |aₙ| decreciente y → 0: converge.',
    value: (size) => `|a(10⁶)| ≈ ${size}`,
    why: {
      conv: 'Signos alternos, |aₙ| decreciente y → 0: converge (el error de truncamiento es ≤ |aₙ₊₁| desde que decrece).',
      none: 'No se cumplen todas las hipótesis de Leibniz.',
    },
  },
}
