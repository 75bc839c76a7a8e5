/*
 * Turns the elements typed or marked in the build section into the coefficients of a general
 * conic. CONSTRUCTIONS is indexed by the type of conic and then by the way it is given; each entry
 * says which inputs it needs and how to build from them. buildConicFromElements picks the entry,
 * runs it and checks that the result still is a conic of the chosen type. Refusals travel as
 * thrown errors with a Spanish message.
 */
import { netSum } from '../../../domain/geometry/cancellation.ts'
import { TOO_FINE } from '../../../domain/geometry/conic-coefficients.ts'
import { conicInvariants, type GeneralConic } from '../../../domain/geometry/conics.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import { readDegrees, readNumber } from '../../../engines/typed/numbers.ts'
import type { ConicsState } from '../state.ts'
import {
  type ConicType,
  circleThrough3Points,
  conicFromElements,
  conicFromFocusDirectrix,
  lineThroughPoints,
  parabolaThrough3Points,
} from '../toolkit/constructors.ts'
import { formatFixed } from '../toolkit/writing.ts'

type Section = ConicsState['build']
type NumberKey = 'r' | 'a' | 'b' | 'th' | 's' | 'd'

/** One way to give a conic. */
export interface Construction {
  label: string
  points: (keyof Section['P'])[]
  /** `empty` is what counts where an optional one is left out. */
  numbers?: [key: NumberKey, label: string, empty?: string][]
  /**
   * Throws on input it refuses. The check for a degenerate result comes later, in
   * buildConicFromElements, so callers should go through that function.
   */
  build(section: Section): GeneralConic
}

export const CONSTRUCTIONS: Record<ConicType, Record<string, Construction>> = {
  circle: {
    cr: {
      label: 'Centro y radio',
      points: ['C'],
      numbers: [['r', 'radio r']],
      build({ P: { C }, r }) {
        const a = numberIn(r, 'El radio')
        if (a <= 0) throw new Error('El radio debe ser positivo.')
        return conicFromElements({ type: 'circle', h: C[0], k: C[1], a })
      },
    },
    '3p': {
      label: '3 puntos',
      points: ['P1', 'P2', 'P3'],
      build: ({ P }) => circleThrough3Points(P.P1, P.P2, P.P3),
    },
    dia: {
      label: 'Diámetro',
      points: ['A', 'B'],
      // The midpoint is the centre and half the length is the radius, so the order of A and B
      // makes no difference.
      build({ P }) {
        const { h, k, length } = segment(P.A, P.B)
        if (!length) throw new Error('A y B coinciden.')
        return conicFromElements({ type: 'circle', h, k, a: length / 2 })
      },
    },
  },
  parabola: {
    vf: {
      label: 'Vértice y foco',
      points: ['V', 'F'],
      // The direction from V to F is the one in which the parabola opens, and the length is its
      // focal distance. V = (0, 0) and F = (1, 1) give p = √2 and θ = 45°.
      build({ P: { V, F } }) {
        const { length, theta } = segment(V, F)
        if (!length) throw new Error('El foco no puede coincidir con el vértice.')
        return conicFromElements({ type: 'parabola', h: V[0], k: V[1], p: length, theta })
      },
    },
    fd: {
      label: 'Foco y directriz',
      points: ['F', 'D1', 'D2'],
      // The final 1 is the eccentricity, which makes the conic a parabola.
      build: ({ P }) => conicFromFocusDirectrix(P.F, lineThroughPoints(P.D1, P.D2), 1),
    },
    '3p': {
      label: '3 puntos',
      points: ['P1', 'P2', 'P3'],
      build: ({ P }) => parabolaThrough3Points(P.P1, P.P2, P.P3),
    },
  },
  ellipse: { cab: fromSemiAxes('ellipse'), foci: fromFoci('ellipse', 's', 'suma') },
  hyperbola: { cab: fromSemiAxes('hyperbola'), foci: fromFoci('hyperbola', 'd', 'diferencia') },
}

/** The schema of the state admits only constructions that exist. */
export const constructionOf = ({ type, mode }: Section): Construction => CONSTRUCTIONS[type][mode[type]]!

/** Throws a Spanish sentence when the elements give no conic. */
export function buildConicFromElements(section: Section): GeneralConic {
  const q = constructionOf(section).build(section)
  const { disc, det } = conicInvariants(q)
  // Rounding can spoil elements that passed their own checks. A zero `det` means a degenerate
  // conic, and `disc` must be zero for a parabola and for no other type, so an ellipse whose
  // `disc` comes out as 0 is refused here.
  if (!det || !disc !== (section.type === 'parabola')) throw new Error(TOO_FINE)
  return q
}

/** Its midpoint, length and direction. */
export function segment([x1, y1]: Point, [x2, y2]: Point) {
  // For two equal points the length is 0 and atan2(0, 0) gives the direction 0, so callers that
  // need two distinct points have to test the length.
  const [dx, dy] = [x2 - x1, y2 - y1]
  return {
    h: netSum(x1, x2) / 2,
    k: netSum(y1, y2) / 2,
    length: Math.hypot(dx, dy),
    theta: Math.atan2(dy, dx),
  }
}

function fromSemiAxes(type: ConicType): Construction {
  return {
    label: 'Centro y semiejes',
    points: ['C'],
    numbers: [
      ['a', 'a'],
      ['b', 'b'],
      ['th', 'giro θ (°)', '0'],
    ],
    build(section) {
      const [a, b] = [numberIn(section.a, 'a'), numberIn(section.b, 'b')]
      if (a <= 0 || b <= 0) throw new Error('a y b deben ser positivos.')
      // An empty turn counts as 0, as its entry in `numbers` announces. The remainder is taken
      // while still in degrees, so whole laps drop out before the factor π/180 brings in rounding:
      // 720090° becomes 90°.
      const theta = (numberIn(section.th || '0', 'El giro θ', readDegrees) % 360) * DEG_TO_RAD
      const [h, k] = section.P.C
      return conicFromElements({ type, h, k, a, b, theta })
    },
  }
}

function fromFoci(type: 'ellipse' | 'hyperbola', key: 's' | 'd', meaning: string): Construction {
  return {
    label: 'Focos y 2a',
    points: ['F1', 'F2'],
    numbers: [[key, `2a (${meaning})`]],
    build({ P, [key]: text }) {
      const { h, k, length, theta } = segment(P.F1, P.F2)
      const a = numberIn(text, '2a') / 2
      // With c as half the distance between the foci, this is a² − c²: b² for an ellipse and −b²
      // for a hyperbola. A sum of 10 with foci 6 apart gives 25 − 9 = 16, so b = 4; a difference
      // of 4 gives 4 − 9 = −5, so b = √5.
      const excess = netSum(a * a, (-length * length) / 4)
      const apart = `distancia entre focos (${formatFixed(length, 3)}).`
      // The sign of `a` is tested apart because squaring hides it: 2a = −10 would also give an
      // excess of 16. Coinciding foci are accepted here and give a circle.
      if (type === 'ellipse' && !(a > 0 && excess > 0))
        throw new Error(`Para una elipse, 2a debe ser mayor que la ${apart}`)
      if (type === 'hyperbola' && !(a > 0 && excess < 0))
        throw new Error(`Para una hipérbola, 0 < 2a < ${apart}`)
      return conicFromElements({ type, h, k, a, b: Math.sqrt(Math.abs(excess)), theta })
    },
  }
}

function numberIn(text: string, name: string, read = readNumber): number {
  // The test is against null, so 0 passes as a number; callers check the range themselves.
  const value = read(text)
  if (value === null) throw new Error(`${name} debe ser un número.`)
  return value
}
