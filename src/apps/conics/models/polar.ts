import type { Point } from '../../../domain/geometry/points.ts'
import { DEG_TO_RAD, RAD_TO_DEG } from '../../../engines/numeric/format.ts'
import { guessTexts, settleText } from '../../../engines/tree/number-marks.ts'
import type { ConicsState } from '../state.ts'
import { type FocalConic, focalConicPoint, formatPolarConic } from './focal-conic.ts'
import { parsePolarConic } from './polar-equation.ts'

type Section = ConicsState['polar']

/** A conic with a focus at the pole, typed or set by its numbers. It writes the live section. */
export function createPolarConic(section: Section) {
  let error = ''
  let notes: string[] = []

  function read() {
    const { text, guesses } = settleText(section.text)
    const reading = parsePolarConic(text)
    error = reading.ok ? '' : reading.error
    notes = reading.ok ? [...guessTexts(guesses), ...reading.notes] : []
    return reading
  }
  const current = () => (error ? null : conicIn(section))
  const pointAt = (degrees: number) => {
    const conic = current()
    return conic && focalConicPoint(conic, degrees * DEG_TO_RAD)?.point
  }
  function set(changes: Partial<Section>) {
    Object.assign(section, changes)
    error = ''
    notes = []
    const conic = current()
    if (conic) section.text = formatPolarConic(conic)
  }

  read()
  if (!conicIn(section)) error = ''
  return {
    current,
    pointAt,
    set,
    notes: () => notes,
    /** Why there is no conic. */
    refusal: () => error || NO_CURVE,
    type(text: string) {
      section.text = text
      const reading = read()
      if (!reading.ok) return
      const { circle, trig, sign, e, p, ep } = reading
      Object.assign(section, { trig, sign, e }, circle ? { circle: ep } : { circle: 0, p })
    },
    /** Near 1 it is 1, unless it is written. A circle that gets one keeps its size. */
    setEccentricity(value: number, isWritten = false) {
      const e = !isWritten && Math.abs(value - 1) < 0.025 ? 1 : value
      set(section.circle && e ? { e, p: section.circle / e, circle: 0 } : { e })
    },
    /** The angle in degrees, of the two on its line, at which the curve passes nearest to a place. */
    angleTowards([x, y]: Point): number {
      const towards = Math.atan2(y, x) * RAD_TO_DEG
      const miss = (degrees: number) => {
        const P = pointAt(degrees)
        return P ? Math.hypot(P[0] - x, P[1] - y) : Infinity
      }
      return miss(towards) <= miss(towards + 180) ? towards : towards + 180
    },
  }
}

function conicIn({ circle, e, p, trig, sign }: Section): FocalConic | null {
  if (circle) return { circle: true, e: 0, p: 0, ep: circle, trig, sign }
  return e ? { circle: false, e, p, ep: e * p, trig, sign } : null
}

const NO_CURVE =
  'Con e = 0 y p fijo, r = ep/(1 ± 0) = 0: la curva se reduce al foco (un punto). La circunferencia es el límite e → 0 con ep = R fijo (p → ∞): escribe «r = 3» en la ecuación.'
