export const SERIES_EXAMPLES: readonly (readonly [label: string, expr: string, n0: number])[] = [
  ['p-serie Σ 1/n²', '1/n^2', 1],
  ['Armónica Σ 1/n', '1/n', 1],
  ['Armónica alternada', '(-1)^(n+1)/n', 1],
  ['Geométrica Σ (1/2)ⁿ', '(1/2)^n', 0],
  ['Telescópica 1/(n(n+1))', '1/(n*(n+1))', 1],
  ['Σ n!/nⁿ (razón)', 'n!/n^n', 1],
  ['Σ 1/(n ln n) (integral)', '1/(n*ln(n))', 2],
  ['Σ n/(n+1) (término n-ésimo)', 'n/(n+1)', 1],
  ['Σ (−1)ⁿ/√n (condicional)', '(-1)^n/sqrt(n)', 1],
]
