export const MATRIX_CONTENTS = [
  'huecos para rellenar',
  'ceros',
  'identidad',
  'aleatoria (enteros −9…9)',
] as const

/** What a matrix is written between, and its LaTeX environment. */
export const MATRIX_BRACKETS = {
  corchetes: 'bmatrix',
  paréntesis: 'pmatrix',
  'barras (determinante)': 'vmatrix',
} as const

export const MOST_ROWS = 20

/** A matrix of the given size as LaTeX; `content` is the beginning of one of the contents above. */
export function buildMatrixLatex(rows: number, cols: number, content: string, env = 'bmatrix'): string {
  const cell = (row: number, col: number) => {
    if (content.startsWith('ceros')) return '0'
    if (content.startsWith('identidad')) return row === col ? '1' : '0'
    if (content.startsWith('aleatoria')) return String(Math.floor(Math.random() * 19) - 9)
    return '\\placeholder{}'
  }
  const written = Array.from({ length: rows }, (_, row) =>
    Array.from({ length: cols }, (_, col) => cell(row, col)).join('&'),
  )
  return `\\begin{${env}}${written.join('\\\\')}\\end{${env}}`
}

/** The first free name for a matrix: E, I and T mean something else. */
export function nextMatrixName(names: readonly string[]): string {
  const letter = [...'ABCDFGHJKLMNPQRSUVWXYZ'].find((letter) => !names.includes(letter))
  if (letter) return letter
  let index = 1
  while (names.includes(`M_${index}`)) index++
  return `M_${index}`
}

/** A typed size: whole, from 1 to 20. */
export function matrixSize(typed: string): number {
  return Math.min(MOST_ROWS, Math.max(1, Math.round(Number(typed)) || 1))
}

/** The name as LaTeX, A_12 as A_{12}; null when it cannot be one. */
export function matrixNameLatex(name: string): string | null {
  const [, base, plain, braced] = /^([A-Za-z][A-Za-z\d]*)(?:_(?:(\d+)|\{(\d+)\}))?$/.exec(name) ?? []
  const index = plain ?? braced
  if (!base) return null
  return index ? `${base}_{${index}}` : base
}
