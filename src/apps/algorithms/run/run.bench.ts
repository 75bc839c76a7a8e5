import { programFromPseudocode } from '../text/pseudocode.ts'
import { runProgram } from './run.ts'

function running(...lines: string[]) {
  const program = programFromPseudocode({ nombre: 'p', params: '', codigo: lines.join('\n') })
  return () => runProgram(program)
}

/** A loop of 100 000 simple rounds: under 500 ms. What never ends is stopped within the time limit, 2 s. */
export default {
  'a loop of 100 000 rounds, traced': running('S := 0', 'para k desde 1 hasta 100000', '  S := S + 1/k^2'),
  'a loop of 100 000 rounds that calls functions': running(
    'S := 0',
    'para k desde 1 hasta 100000',
    '  S := S + sin(k) * floor(sqrt(k))',
  ),
  'an endless loop stopped': running('x := 0', 'mientras x ≥ 0', '  x := x + 1'),
  'a recursion of a billion calls stopped': running('f(n) := n < 2 ? n : f(n-1) + f(n-2)', 'f(45)'),
}
