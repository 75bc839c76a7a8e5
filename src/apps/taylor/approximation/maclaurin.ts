/** A series at 0 that every course has. Formulas are LaTeX. */
export interface MaclaurinEntry {
  id: string
  /**
   * Plain text with Spanish names, not LaTeX: sen x here is sin(x) in `expr`.
   */
  label: string
  /** What the Taylor tab is given. */
  expr: string
  /**
   * The whole sum with its sign and limits, not only the general term. The first index differs:
   * tan x and ln(1 + x) start at k = 1.
   */
  term: string
  /**
   * LaTeX of the same radius as `Rnum`, so the two must change together. For (1 + x)^α it also
   * carries a condition: with a natural α the sum ends and converges everywhere.
   */
  R: string
  /**
   * The distance from 0 to the nearest singularity, complex ones included: 1 for arctan x because
   * of ±i, π/2 for tan x, Infinity where there is none.
   */
  Rnum: number
  /**
   * Tells what the radius cannot, the ends: ln(1 + x) keeps x = 1, where its series alternates,
   * and loses x = −1, where it is the harmonic series negated.
   */
  interval: string
}

/**
 * The entry for (1 + x)^α keeps α general in its LaTeX, but its `expr` needs a number and takes α
 * = 1/2.
 */
export const MACLAURIN_CATALOG: readonly MaclaurinEntry[] = [
  {
    id: 'exp',
    label: 'eˣ',
    expr: 'e^x',
    term: '\\sum_{k=0}^{\\infty}\\frac{x^{k}}{k!}',
    R: '\\infty',
    Rnum: Infinity,
    interval: '\\mathbb{R}',
  },
  {
    id: 'sin',
    label: 'sen x',
    expr: 'sin(x)',
    term: '\\sum_{k=0}^{\\infty}\\frac{(-1)^{k}x^{2k+1}}{(2k+1)!}',
    R: '\\infty',
    Rnum: Infinity,
    interval: '\\mathbb{R}',
  },
  {
    id: 'cos',
    label: 'cos x',
    expr: 'cos(x)',
    term: '\\sum_{k=0}^{\\infty}\\frac{(-1)^{k}x^{2k}}{(2k)!}',
    R: '\\infty',
    Rnum: Infinity,
    interval: '\\mathbb{R}',
  },
  {
    id: 'tan',
    label: 'tan x',
    expr: 'tan(x)',
    term: '\\sum_{k=1}^{\\infty}\\frac{(-1)^{k-1}2^{2k}(2^{2k}-1)B_{2k}}{(2k)!}x^{2k-1}',
    R: '\\tfrac{\\pi}{2}',
    Rnum: Math.PI / 2,
    interval: '\\left(-\\tfrac{\\pi}{2},\\tfrac{\\pi}{2}\\right)',
  },
  {
    id: 'atan',
    label: 'arctan x',
    expr: 'atan(x)',
    term: '\\sum_{k=0}^{\\infty}\\frac{(-1)^{k}x^{2k+1}}{2k+1}',
    R: '1',
    Rnum: 1,
    interval: '[-1,1]',
  },
  {
    id: 'sinh',
    label: 'senh x',
    expr: 'sinh(x)',
    term: '\\sum_{k=0}^{\\infty}\\frac{x^{2k+1}}{(2k+1)!}',
    R: '\\infty',
    Rnum: Infinity,
    interval: '\\mathbb{R}',
  },
  {
    id: 'cosh',
    label: 'cosh x',
    expr: 'cosh(x)',
    term: '\\sum_{k=0}^{\\infty}\\frac{x^{2k}}{(2k)!}',
    R: '\\infty',
    Rnum: Infinity,
    interval: '\\mathbb{R}',
  },
  {
    id: 'ln1p',
    label: 'ln(1+x)',
    expr: 'ln(1+x)',
    term: '\\sum_{k=1}^{\\infty}\\frac{(-1)^{k+1}x^{k}}{k}',
    R: '1',
    Rnum: 1,
    interval: '(-1,1]',
  },
  {
    id: 'binom',
    label: '(1+x)^α',
    expr: '(1+x)^(1/2)',
    term: '\\sum_{k=0}^{\\infty}\\binom{\\alpha}{k}x^{k},\\quad \\binom{\\alpha}{k}=\\frac{\\alpha(\\alpha-1)\\cdots(\\alpha-k+1)}{k!}',
    R: '1\\ (\\alpha\\notin\\mathbb{N})',
    Rnum: 1,
    interval: '(-1,1)\\text{ (extremos según }\\alpha)',
  },
  {
    id: 'geom',
    label: '1/(1−x)',
    expr: '1/(1-x)',
    term: '\\sum_{k=0}^{\\infty}x^{k}',
    R: '1',
    Rnum: 1,
    interval: '(-1,1)',
  },
  {
    id: 'asin',
    label: 'arcsen x',
    expr: 'asin(x)',
    term: '\\sum_{k=0}^{\\infty}\\frac{(2k)!}{4^{k}(k!)^{2}(2k+1)}x^{2k+1}',
    R: '1',
    Rnum: 1,
    interval: '[-1,1]',
  },
  {
    id: 'erf',
    label: 'erf x',
    expr: 'erf(x)',
    term: '\\frac{2}{\\sqrt{\\pi}}\\sum_{k=0}^{\\infty}\\frac{(-1)^{k}x^{2k+1}}{k!\\,(2k+1)}',
    R: '\\infty',
    Rnum: Infinity,
    interval: '\\mathbb{R}',
  },
]
