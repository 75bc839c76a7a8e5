import { complex } from '../../engines/complex/number.ts'
import { compileZFunction } from './compile.ts'

const colouring = (text: string) => {
  const f = compileZFunction(text)
  return () => {
    for (let row = 0; row < 200; row++) for (let k = 0; k < 300; k++) f(complex(k / 50 - 3, row / 50 - 2))
  }
}

export default {
  'a quotient of polynomials at 60 000 points': colouring('(z^2-1)(z-2-i)^2/(z^2+2+2i)'),
  'Γ(z) at 60 000 points': colouring('gamma(z)'),
}
