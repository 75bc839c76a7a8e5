/**
 * Series offered as examples, each with its label, term and first index; `n0` avoids undefined
 * terms, as in 1/(n ln n), which starts at 2 because ln 1 = 0.
 */
export const SERIES_EXAMPLES: readonly (readonly [label: string, series: { expr: string; n0: number }])[] = [
  ['p-serie Σ 1/n²', { expr: '1/n^2', n0: 1 }],
  ['Armónica Σ 1/n', { expr: '1/n', n0: 1 }],
  ['Armónica alternada', { expr: '(-1)^(n+1)/n', n0: 1 }],
  ['Geométrica Σ (1/2)ⁿ', { expr: '(1/2)^n', n0: 0 }],
  ['Telescópica 1/(n(n+1))', { expr: '1/(n*(n+1))', n0: 1 }],
  ['Σ n!/nⁿ (razón)', { expr: 'n!/n^n', n0: 1 }],
  ['Σ 1/(n ln n) (integral)', { expr: '1/(n*ln(n))', n0: 2 }],
  ['Σ n/(n+1) (término n-ésimo)', { expr: 'n/(n+1)', n0: 1 }],
  ['Σ (−1)ⁿ/√n (condicional)', { expr: '(-1)^n/sqrt(n)', n0: 1 }],
]
