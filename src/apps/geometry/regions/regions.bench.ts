import { type Formula, readFormula } from '../../../engines/numeric/formula.ts'
import { pappusVolume } from './measures.ts'
import { sampleRegion } from './region.ts'
import { volumeAlongU, volumeAlongW } from './volumes.ts'

const volumes = (f: string, g: string, a: number, b: number) => () => {
  const region = sampleRegion((readFormula(f) as Formula).fn, (readFormula(g) as Formula).fn, a, b)
  const axis = { par: true, k: 0 }
  return [volumeAlongU(region, axis), volumeAlongW(region, axis), pappusVolume(region, { A: 0, B: 1, C: 0 })]
}

export default {
  'the three volumes of the torus (aim: 50 ms)': volumes('3 + sqrt(1 - x^2)', '3 - sqrt(1 - x^2)', -1, 1),
  'the three volumes of 11 waves (aim: 200 ms)': volumes('x sin(x)', '0', 0, 69),
  'the three volumes of 160 waves (aim: 200 ms)': volumes('sin(50x)', '0', 0, 20),
}
