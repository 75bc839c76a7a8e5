/** The low-pass prototypes, with their edge at Ω = 1. */
import { bisect } from '../../../../../domain/physics/bisect.ts'
import { demand } from '../../../../../domain/physics/checks.ts'
import {
  complementOf,
  computeEllipticK,
  ellipticDegree,
  inverseSc,
  jacobiElliptic,
  modulusOf,
} from '../../../../../domain/physics/elliptic.ts'
import { complex } from '../../../../../engines/complex/number.ts'
import { evaluate, findPolynomialRoots, type Polynomial, type Roots, withConjugates } from './polynomials.ts'
import { type FilterZpk, responseAt } from './transfer.ts'

/** The order, the ripple Ap and the attenuation As, both in dB. */
export type PrototypeSpec = Record<'n' | 'rp' | 'rs', number>

interface Approximation {
  nombre: string
  /** Whether it is given Ap, and As. */
  rp: boolean
  rs: boolean
  /** Completes "fc es …". */
  corte: string
  prototype(spec: PrototypeSpec): FilterZpk
}

export type ApproximationId = 'butter' | 'cheby1' | 'cheby2' | 'ellip' | 'bessel'

export const ApproximationTable: Record<ApproximationId, Approximation> = {
  butter: {
    nombre: 'Butterworth',
    rp: false,
    rs: false,
    corte: 'donde la ganancia cae a −3 dB',
    prototype: ({ n }) => withGain([], polesOnEllipse(n, 1, 1)),
  },
  cheby1: {
    nombre: 'Chebyshev I',
    rp: true,
    rs: false,
    corte: 'el final del rizado de la banda de paso (−Ap)',
    prototype: (spec) =>
      withGain(
        [],
        polesOnEllipse(spec.n, ...chebyshevAxes(spec.n, rippleFactor(spec.rp))),
        rippleStart(spec),
      ),
  },
  cheby2: {
    nombre: 'Chebyshev II',
    rp: false,
    rs: true,
    corte: 'el principio de la banda de rechazo (−As)',
    prototype: chebyshev2Prototype,
  },
  ellip: {
    nombre: 'Elíptico',
    rp: true,
    rs: true,
    corte: 'el final del rizado de la banda de paso (−Ap)',
    prototype: ellipticPrototype,
  },
  bessel: {
    nombre: 'Bessel',
    rp: false,
    rs: false,
    corte: 'donde la ganancia cae a −3 dB',
    prototype: ({ n }) => withGain([], findPolynomialRoots(halfPowerBessel(n))),
  },
}

export const APPROXIMATION_IDS = Object.keys(ApproximationTable) as ApproximationId[]

/** ε = √(10^(A/10) − 1) of a level A in dB. */
export const rippleFactor = (level: number) => Math.sqrt(Math.expm1((level * Math.LN10) / 10))

/** The real and the imaginary semi-axis of the ellipse that holds the poles. */
export function chebyshevAxes(n: number, epsilon: number): [number, number] {
  const mu = Math.asinh(1 / epsilon) / n
  return [Math.sinh(mu), Math.cosh(mu)]
}

/** Ωs of the elliptic prototype: from there on it stays below −As. */
export const ellipticStopEdge = (spec: PrototypeSpec) => 1 / ellipticDegree(spec.n, discrimination(spec))[0]

/** The reverse Bessel polynomial θₙ. */
export function besselPolynomial(n: number): Polynomial {
  const coefficients = [1]
  for (let k = n; k > 0; k--)
    coefficients.unshift((coefficients[0]! * k * (2 * n - k + 1)) / (2 * (n - k + 1)))
  return coefficients
}

/** θₙ scaled to fall 3 dB at Ω = 1, and monic. */
export function halfPowerBessel(n: number): Polynomial {
  const theta = besselPolynomial(n)
  const w3 = bisect((w) => evaluate(theta, complex(0, w)).abs() >= Math.SQRT2 * theta[0]!, 0.1, 10)
  return theta.map((coefficient, k) => coefficient / w3 ** (n - k))
}

/** n − 1, n − 3, … down to 1 or 0: one for each pair of poles, and 0 for the real one. */
const placesOf = (n: number) => Array.from({ length: Math.ceil(n / 2) }, (_, at) => n - 1 - 2 * at)
const anglesOf = (n: number) => placesOf(n).map((t) => (Math.PI * t) / (2 * n))

const polesOnEllipse = (n: number, across: number, up: number) =>
  withConjugates(anglesOf(n).map((angle) => complex(-across * Math.cos(angle), up * Math.sin(angle))))

/** An even order starts at the bottom of its ripple. */
const rippleStart = ({ n, rp }: PrototypeSpec) => (n % 2 ? 1 : 10 ** (-rp / 20))

const withGain = (z: Roots, p: Roots, atRest = 1): FilterZpk => ({
  z,
  p,
  k: atRest / responseAt({ z, p, k: 1 }, 0).re,
})

function chebyshev2Prototype({ n, rs }: PrototypeSpec): FilterZpk {
  const zeros = anglesOf(n)
    .filter(Boolean)
    .map((angle) => complex(0, 1 / Math.sin(angle)))
  const poles = polesOnEllipse(n, ...chebyshevAxes(n, 1 / rippleFactor(rs))).map((pole) => pole.inv())
  return withGain(withConjugates(zeros), poles)
}

const discrimination = ({ rp, rs }: PrototypeSpec) => modulusOf(rippleFactor(rp) / rippleFactor(rs))

function ellipticPrototype(spec: PrototypeSpec): FilterZpk {
  const { n, rp } = spec
  const k1 = discrimination(spec)
  demand(k1[0] > 0, 'La atenuación no se puede alcanzar con esos valores.')
  const k = ellipticDegree(n, k1)
  demand(
    k[1] > 1e-8,
    'Con ese orden y As tan cerca de Ap, la transición del elíptico es demasiado estrecha para calcularla: sube As o baja el orden.',
  )
  const K = computeEllipticK(...k)
  const v0 = (K * inverseSc(1 / rippleFactor(rp), complementOf(k1))) / (n * computeEllipticK(...k1))
  const { sn: sv, cn: cv, dn: dv } = jacobiElliptic(v0, complementOf(k))
  const points = placesOf(n).map((i) => jacobiElliptic((i * K) / n, k))
  const zeros = points.filter(({ sn }) => sn).map(({ sn }) => complex(0, 1 / (k[0] * sn)))
  // The divisor is 1 − (dn·sv)², without its cancellation.
  const poles = points.map(({ sn, cn, dn }) =>
    complex(-cn * dn * sv * cv, sn * dv).scale(1 / (cv ** 2 + (k[0] * sn * sv) ** 2)),
  )
  return withGain(withConjugates(zeros), withConjugates(poles), rippleStart(spec))
}
