// The programs of the lesson: each is an example of its app's gallery.
import { PY_EXAMPLES } from '../../../apps/program/files/examples.ts'

export const PLOT_PROGRAM = PY_EXAMPLES.find(({ id }) => id === 'grafica')!
  .code.trim()
  .split('\n')

export const SUM = {
  title: 'La suma de 1 a n',
  name: 'gauss',
  n: 100,
  /** Each block's keyword, the rest of its text, and how deep it lies. */
  blocks: [
    { word: '', text: 'S := 0', depth: 0 },
    { word: 'para', text: 'k desde 1 hasta n', depth: 0 },
    { word: '', text: 'S := S + k', depth: 1 },
    { word: 'devolver', text: 'S', depth: 0 },
  ],
  /** Its translation, in which the blocks are the lines from the third on. */
  python: `def gauss(n) -> int:
    """Suma los números de 1 a n."""
    S = 0
    for k in range(1, n + 1):
        S = S + k
    return S

print(gauss(100))`.split('\n'),
}
