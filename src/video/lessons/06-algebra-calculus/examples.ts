// What these lessons show as the apps' answers. A test compares it with what the apps do answer.

/** A matrix after one row operation. */
export interface MatrixStep {
  /** Rows, as `1 1/2; 0 -1`. */
  m: string
  /** The operation, which changes the row `t` by means of the row `s`, where the pivot is. */
  op: string
  s: number
  t: number
}

const steps = (rows: readonly (readonly [op: string, s: number, t: number, m: string])[]): MatrixStep[] =>
  rows.map(([op, s, t, m]) => ({ op, s, t, m }))

export const EQUATIONS = '2x + y - z = 8\n-3x - y + 2z = -11\n-2x + y + 2z = -3'

export const GAUSS_JORDAN = steps([
  ['', 0, 0, '2 1 -1 8; -3 -1 2 -11; -2 1 2 -3'],
  ['F_{1} \\leftarrow \\frac{1}{2}F_{1}', 0, 0, '1 1/2 -1/2 4; -3 -1 2 -11; -2 1 2 -3'],
  ['F_{2} \\leftarrow F_{2} + 3F_{1}', 0, 1, '1 1/2 -1/2 4; 0 1/2 1/2 1; -2 1 2 -3'],
  ['F_{3} \\leftarrow F_{3} + 2F_{1}', 0, 2, '1 1/2 -1/2 4; 0 1/2 1/2 1; 0 2 1 5'],
  ['F_{2} \\leftarrow 2F_{2}', 1, 1, '1 1/2 -1/2 4; 0 1 1 2; 0 2 1 5'],
  ['F_{1} \\leftarrow F_{1} - \\frac{1}{2}F_{2}', 1, 0, '1 0 -1 3; 0 1 1 2; 0 2 1 5'],
  ['F_{3} \\leftarrow F_{3} - 2F_{2}', 1, 2, '1 0 -1 3; 0 1 1 2; 0 0 -1 1'],
  ['F_{3} \\leftarrow -F_{3}', 2, 2, '1 0 -1 3; 0 1 1 2; 0 0 1 -1'],
  ['F_{1} \\leftarrow F_{1} + F_{3}', 2, 0, '1 0 0 2; 0 1 1 2; 0 0 1 -1'],
  ['F_{2} \\leftarrow F_{2} - F_{3}', 2, 1, '1 0 0 2; 0 1 0 3; 0 0 1 -1'],
])

export const TRIANGULATION = steps([
  ['', 0, 0, '2 1 -1; -3 -1 2; -2 1 2'],
  ['F_{2} \\leftarrow F_{2} + \\frac{3}{2}F_{1}', 0, 1, '2 1 -1; 0 1/2 1/2; -2 1 2'],
  ['F_{3} \\leftarrow F_{3} + F_{1}', 0, 2, '2 1 -1; 0 1/2 1/2; 0 2 1'],
  ['F_{3} \\leftarrow F_{3} - 4F_{2}', 1, 2, '2 1 -1; 0 1/2 1/2; 0 0 -1'],
])

export const cellsOf = ({ m }: MatrixStep): string[][] => m.split('; ').map((row) => row.split(' '))

/** What the app says of the operation that leads to step `j`. */
export function stepCaption(steps: readonly MatrixStep[], j: number): string {
  const { s, t } = steps[j]!
  return s === t
    ? `Se divide la fila ${t + 1} entre ${cellsOf(steps[j - 1]!)[s]![s]!.replace('-', '−')} para que el pivote valga 1.`
    : `Se anula la entrada (${t + 1}, ${s + 1}) por ${t < s ? 'encima' : 'debajo'} del pivote.`
}

export const RANKS = 'rango(A) = rango(A|b) = 3 = n.º de incógnitas: COMPATIBLE DETERMINADO (solución única).'

/** Of the matrix C of the library. */
export const EIGENPAIRS = [
  { value: 2, vector: ['-1', '2'] },
  { value: 5, vector: ['1', '1'] },
]

/** Of 3 + 4i, in degrees. */
export const COMPLEX_FORMS = {
  polar: ['Polar', '5\\angle 53.13010235^{\\circ}'],
  exponential: ['Exponencial', '5\\,e^{0.927295218\\,i}'],
  modulus: ['Módulo |z|', '5'],
  argPrincipal: ['Arg (principal)', '53.13010235^{\\circ}'],
  conj: ['Conjugado z̄', '3-4i'],
} as const

/** The cube roots of two numbers, each in decimals and in polar form. */
export const CUBE_ROOTS = {
  '-8': [
    ['1+1.732051i', '2\\angle 60^{\\circ}'],
    ['-2', '2\\angle 180^{\\circ}'],
    ['1-1.732051i', '2\\angle {-60^{\\circ}}'],
  ],
  '1': [
    ['1', '1\\angle 0^{\\circ}'],
    ['-0.5+0.8660254i', '1\\angle 120^{\\circ}'],
    ['-0.5-0.8660254i', '1\\angle {-120^{\\circ}}'],
  ],
} as const

/** Newton's method for x³ − 3x. */
export const NEWTON = [1.5, 1.8, 1.73571428571, 1.73206237348]

/** The coefficient of sin nx in the square wave, for odd `n`. */
export const squareWaveAmplitude = (n: number): number => 4 / (n * Math.PI)

export const oddsUpTo = (n: number): number[] => Array.from({ length: Math.ceil(n / 2) }, (_, i) => 2 * i + 1)

/** The sum of its harmonics up to `N`. */
export function squareWaveSum(N: number): (x: number) => number {
  const orders = oddsUpTo(N)
  return (x) => orders.reduce((sum, n) => sum + squareWaveAmplitude(n) * Math.sin(n * x), 0)
}

/** The first peak of that sum, and by how much of the jump it overshoots. */
export function gibbsPeak(N: number) {
  const x = Math.PI / (N + 1)
  const y = squareWaveSum(N)(x)
  return { x, y, percent: (50 * (y - 1)).toFixed(2) }
}
