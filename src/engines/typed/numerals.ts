import { settleText } from '../tree/number-marks.ts'
import { plainNumeral } from '../tree/plain-numeral.ts'
import { sexagesimalDegrees } from './degrees.ts'
import { prefixedValue } from './prefixes.ts'

export interface NumberOptions {
  /** `degrees`: also `40°30′` and `12:30`, and `30°` is 30. `prefix`: also `4,7k` and `4k7`. */
  unit?: 'degrees' | 'prefix'
}

/**
 * A number as it is written, also as a fraction or a percentage: `3,5`, `10 000`, `1.234,50`, `−2·10⁻³`, `3/4`, `95 %`. A lone
 * comma or point is the decimal mark. Null when it is no number, or no finite one. Without arithmetic, for cells, long lists
 * and apps that have no formulas; elsewhere `readNumber` reads the same and more.
 */
export function readNumeral(text: string, { unit }: NumberOptions = {}): number | null {
  const value =
    unit === 'prefix'
      ? prefixedValue(text)
      : unit === 'degrees' && /['’]/.test(text)
        ? sexagesimalDegrees(text)
        : (quotient(text) ?? (unit && sexagesimalDegrees(text)))
  return Number.isFinite(value) ? value! : null
}

function quotient(text: string): number | null {
  const numeral = plainNumeral(text)
  if (numeral !== null) return Number(numeral)
  const [above = '', below = '', ...others] = settleText(text).text.replace(PERCENT, '/100').split(/[/÷]/)
  const [top, bottom] = [above, below].map(plainNumeral)
  // 3/3·10² is 100: of a product, only the first factor divides.
  return others.length || !top || !bottom || /[*·×x]/i.test(below) ? null : Number(top) / Number(bottom)
}

/** That of 3/4% and 10^2% may belong to the last number alone. */
const PERCENT = /(?<=^[^/÷^]+)%\s*$/
