import { readFormula } from '../numeric/formula.ts'
import { drawLine } from '../text/text-to-latex.ts'
import { readLine } from '../tree/grammar.ts'
import { readNumber } from './numbers.ts'

const LINES = [
  '3,5+2,25',
  'sen 30°30′ + log₂ 8 − 10 000/3',
  '2xsenxcosx + ln(x²+1,5)/√(x+2,25)',
  'max(1,5; 2,5) + nthRoot(8; 3)·(−1,5)^2',
]

/** A typed line is read in under 1 ms, so each of these takes less than 4. */
export default Object.fromEntries(
  Object.entries({
    'a tree': readLine,
    'a formula': (line: string) => readFormula(line, ['x']),
    'a number': (line: string) => readNumber(line),
    'a drawn line': drawLine,
  }).map(([name, read]) => [`four typed lines: ${name}`, () => LINES.forEach((line) => void read(line))]),
)
