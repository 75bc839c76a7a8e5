import { demand, isPositive } from '../checks.ts'

/** A point source of frequency `f` that moves along the x axis at `us`, where the wave goes at `v`. SI units. */
export interface MovingSource {
  f: number
  v: number
  us: number
  /** Where it is at t = 0. */
  xs0?: number
  /** When it began to emit. */
  desde?: number
}

/** Front number `n`, emitted at `te` around (x, y). */
export interface Wavefront {
  n: number
  te: number
  x: number
  y: number
  r: number
}

export interface HeardSound {
  /** Never negative: inside the Mach cone, the earlier sound is heard backwards at this frequency. */
  f: number
  /** When it was emitted. */
  te: number
}

export const DopplerMediaTable = [
  { id: 'aire', nombre: 'Aire', v: 343 },
  { id: 'co2', nombre: 'Dióxido de carbono', v: 267 },
  { id: 'helio', nombre: 'Helio', v: 1007 },
  { id: 'agua', nombre: 'Agua', v: 1482 },
] as const

/** What is wrong with the data, or null. */
export function validateDoppler({
  f,
  v,
  vs = 0,
  vo = 0,
}: {
  f: number
  v: number
  vs?: number
  vo?: number
}): string | null {
  if (!isPositive(f)) return 'La frecuencia de la fuente tiene que ser un número positivo (en Hz).'
  if (!isPositive(v)) return 'La velocidad de la onda tiene que ser positiva (343 m/s en el aire).'
  if (!Number.isFinite(vs + vo))
    return 'Las velocidades de la fuente y del observador tienen que ser números.'
  return Math.abs(vo) < v ? null : 'En este modelo el observador va más despacio que la onda (|v_o| < v).'
}

/** The fronts at time t up to the radius `rMax`, oldest first. Of more than `max`, every `paso`-th from the newest. */
export function listWavefronts(asked: MovingSource & { t: number; rMax?: number; max?: number }) {
  const { f, v, us, xs0 = 0, desde = 0, t, rMax = Infinity, max = Infinity } = asked
  demand(Number.isFinite(desde), 'Los frentes se cuentan desde un instante finito.')
  const newest = Math.floor(t * f + 1e-9)
  const oldest = Math.ceil(Math.max(desde, t - rMax / v) * f - 1e-9)
  const paso = Math.max(1, Math.ceil((newest - oldest + 1) / max))
  const lista: Wavefront[] = []
  for (let n = newest; n >= oldest; n -= paso) {
    const te = n / f
    lista.push({ n, te, x: xs0 + us * te, y: 0, r: Math.max(0, v * (t - te)) })
  }
  return { lista: lista.reverse(), paso }
}

export const computeMachNumber = (vs: number, v: number): number => Math.abs(vs) / v

/**
 * Heard on the axis by an observer moving at `uo`, at a larger x than the source (`lado` 1) or a smaller. Infinite at the
 * sound barrier, NaN where no sound gets.
 */
export function textbookDopplerFrequency({
  f,
  v,
  us,
  uo,
  lado,
}: MovingSource & { uo: number; lado: number }) {
  const gaining = v - us * lado
  return gaining < 0 ? NaN : (f * (v - uo * lado)) / gaining
}

/** Wavelengths and frequencies ahead of the source and behind it, and the half-angle of its cone in radians. */
export function analyzeDoppler(motion: MovingSource & { uo: number }) {
  const { f, v, us } = motion
  const [speed, ahead] = [Math.abs(us), us < 0 ? -1 : 1]
  return {
    lambda0: v / f,
    lambdaDelante: speed < v ? (v - speed) / f : null,
    lambdaDetras: (v + speed) / f,
    delante: textbookDopplerFrequency({ ...motion, lado: ahead }),
    detras: textbookDopplerFrequency({ ...motion, lado: -ahead }),
    cono: speed < v ? null : Math.asin(v / speed),
    regimen: speed < v ? 'subsónico' : speed > v ? 'supersónico' : 'barrera del sonido',
  }
}

/** What reaches an observer who is at (xo0, yo) at time t, moving along x at `uo`; the earlier emission first. */
export function listHeardSounds(
  { f, v, us, xs0 = 0, desde = 0, xo0, yo, uo }: MovingSource & { xo0: number; yo: number; uo: number },
  t: number,
): HeardSound[] {
  // A sound that left a time s ago: (ahead + us·s)² + yo² = (v·s)². Solved so that nothing cancels, at M = 1 too.
  const ahead = xo0 - (xs0 + us * t)
  const a = (v - us) * (v + us)
  const discriminant = (v * ahead) ** 2 + a * yo ** 2
  const pivot = ahead * us + (ahead * us < 0 ? -1 : 1) * Math.sqrt(discriminant)
  const ages = discriminant > 0 ? [pivot / a, -(ahead ** 2 + yo ** 2) / pivot] : [pivot / a]
  return ages
    .filter((age) => age > 0 && age < Infinity && t - age >= desde)
    .map((age) => {
      const cosine = (ahead + us * age) / (v * age)
      return { f: Math.abs((f * (v - uo * cosine)) / (v - us * cosine)), te: t - age }
    })
}

/** The first and the second sound heard at rest at (xo0, d), at n + 1 instants from t0 to t1; NaN where there is none. */
export function traceLateralPass(
  pass: MovingSource & { xo0: number; d: number; t0: number; t1: number; n: number },
) {
  const { t0, t1, n, d } = pass
  const t = Array.from({ length: n + 1 }, (_, at) => t0 + ((t1 - t0) * at) / n)
  const heard = t.map((instant) => listHeardSounds({ ...pass, yo: d, uo: 0 }, instant))
  return { t, f1: heard.map(([first]) => first?.f ?? NaN), f2: heard.map(([, second]) => second?.f ?? NaN) }
}

/** When the sound from the nearest point of the path arrives: that one is heard at f itself. */
export function findUnshiftedArrival({
  v,
  us,
  xs0 = 0,
  xo0,
  d,
}: Omit<MovingSource, 'f'> & { xo0: number; d: number }): { t: number } | null {
  return us === 0 ? null : { t: (xo0 - xs0) / us + Math.abs(d) / v }
}

/** The gap between the two newest fronts on the axis, ahead of a source that is now at `x`, and behind it. */
export function measureFrontSpacing(fronts: readonly Wavefront[], x: number, us: number) {
  const [older, newer] = fronts.slice(-2)
  if (!older || !newer) return { delante: null, detras: null }
  const forwards = us < 0 ? -1 : 1
  const [moved, grown] = [forwards * (newer.x - older.x), older.r - newer.r]
  const isAhead = older.r - forwards * (x - older.x) > 1e-9 * older.r
  return { delante: isAhead ? grown - moved : null, detras: grown + moved }
}
