import { clamp } from '../../../../engines/numeric/clamp.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { clamped } from '../../kit/clamped.ts'
import { named, ranged, type SettingsOf } from '../../kit/fields.ts'

/** In centimetres, as all lengths here. The screen stands at its right end. */
export const TANK = { x0: 0, x1: 32, y0: -12, y1: 12 }

export const FIELDS = {
  f1: saved.tuple(5, -3.5),
  f2: saved.tuple(5, 3.5),
  lam: clamped(ranged(2, 1, 4, 0.05), 0.5, 6),
  /** The lead of F₂, in radians. */
  fase: 0,
  coh: true,
  lineas: true,
  atenua: false,
  vista: named({ inst: 'Campo instantáneo', int: 'Intensidad media' }),
  /** The source that the arrow keys move. */
  activa: saved.choice(['f2', 'f1']),
}

export const SOURCES = ['f1', 'f2'] as const

export type RippleTankState = SettingsOf<typeof FIELDS>
export type SourceKey = RippleTankState['activa']
type Sources = Pick<RippleTankState, SourceKey>
type Place = Sources['f1']

export const RipplePresets = [
  ['En fase (a = 4λ)', { lam: 2, grados: 0, a: 8 }],
  ['En oposición', { lam: 2, grados: 180, a: 7 }],
  ['En cuadratura', { lam: 2, grados: 90, a: 7 }],
  ['Muy juntas (a < λ)', { lam: 4, grados: 0, a: 1.5 }],
  ['Muchas franjas', { lam: 1, grados: 0, a: 10.2 }],
] as const

export const separation = ({ f1, f2 }: Sources): number => Math.hypot(f2[0] - f1[0], f2[1] - f1[1])
export const phaseDegrees = ({ fase }: RippleTankState): number => Math.round((fase * 180) / Math.PI)

/** Whether the sources are out of step: a whole turn is no lead. */
export const hasLead = (state: RippleTankState): boolean => Math.abs(state.fase) > 1e-9

export function sanitizeRippleState(state: RippleTankState): void {
  const sources = { f1: inSourceArea(state.f1), f2: inSourceArea(state.f2) }
  const apart =
    separation(sources) < LEAST_GAP ? { f1: FIELDS.f1.defaults(), f2: FIELDS.f2.defaults() } : sources
  Object.assign(state, apart, { fase: ((state.fase % TURN) + TURN) % TURN })
}

/** What changes when a source is taken to a place: nothing, where it would touch the other. */
export function moveSource(state: Sources, key: SourceKey, to: Place): Partial<RippleTankState> {
  const place = inSourceArea(to).map((value) => Math.round(value * 100) / 100) as Place
  return separation({ ...state, [key]: place }) < LEAST_GAP ? {} : { [key]: place, activa: key }
}

/** About the same middle and along the same line, as far apart as is wanted and as the tank allows. */
export function setSeparation(sources: Sources, wanted: number): Sources {
  const { f1, f2 } = sources
  const axes = ([0, 1] as const).map((axis) => {
    const [middle, along] = [(f1[axis] + f2[axis]) / 2, (f2[axis] - f1[axis]) / separation(sources)]
    const [low, high] = SOURCE_AREA[axis]
    return { middle, along, room: along ? Math.min(middle - low, high - middle) / Math.abs(along) : Infinity }
  })
  const half = Math.min(wanted / 2, ...axes.map(({ room }) => room))
  const end = (side: number) => axes.map(({ middle, along }) => middle + side * along * half) as Place
  return { f1: end(-1), f2: end(1) }
}

export const placeUpright = (wanted: number): Sources => setSeparation({ f1: [5, -1], f2: [5, 1] }, wanted)

const SOURCE_AREA = [
  [0.6, 30.5],
  [-11.4, 11.4],
] as const
const LEAST_GAP = 0.4 - 1e-9
const TURN = 2 * Math.PI
const inSourceArea = ([x, y]: Place): Place => [clamp(x, ...SOURCE_AREA[0]), clamp(y, ...SOURCE_AREA[1])]
