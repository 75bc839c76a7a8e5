/** Double and triple integrals in six kinds of coordinates, and the body that their region holds. */

import type { Formula } from '../../../engines/numeric/formula.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { readBound } from '../../../engines/typed/numbers.ts'
import { differentiable } from './derivatives.ts'
import { nestedQuadrature, type Settled } from './quadrature.ts'
import { checkAngles, readIn, readOrName } from './reading.ts'

interface Kind {
  label: string
  /** Outermost first. */
  variables: string[]
  /** x, y and z in those variables. */
  map: string[]
  jacobian: string
}

export const KINDS = {
  cart2: { label: 'Doble: cartesianas', variables: ['x', 'y'], map: ['x', 'y'], jacobian: '1' },
  polar: {
    label: 'Doble: polares',
    variables: ['theta', 'r'],
    map: ['r*cos(theta)', 'r*sin(theta)'],
    jacobian: 'r',
  },
  change: { label: 'Doble: cambio de variable', variables: ['v', 'u'], map: [], jacobian: '' },
  cart3: { label: 'Triple: cartesianas', variables: ['x', 'y', 'z'], map: ['x', 'y', 'z'], jacobian: '1' },
  cyl: {
    label: 'Triple: cilíndricas',
    variables: ['theta', 'r', 'z'],
    map: ['r*cos(theta)', 'r*sin(theta)', 'z'],
    jacobian: 'r',
  },
  sph: {
    label: 'Triple: esféricas',
    variables: ['theta', 'phi', 'rho'],
    map: ['rho*sin(phi)*cos(theta)', 'rho*sin(phi)*sin(theta)', 'rho*cos(phi)'],
    jacobian: 'rho^2*sin(phi)',
  },
} satisfies Record<string, Kind>
export type KindId = keyof typeof KINDS

/** What is typed for one kind. */
export interface IntegralConfig {
  f: string
  /** Of the body that fills the region; empty for 1. */
  density?: string
  b: Record<string, [string, string]>
  map?: { x: string; y: string }
  order?: 'dydx' | 'dxdy'
}

export const outerFirst = (kind: KindId, { order }: IntegralConfig): string[] =>
  order === 'dxdy' ? ['y', 'x'] : KINDS[kind].variables

export type IntegralSetup = ReturnType<typeof setupIntegral>

/** Reads the limits and the integrand; throws what is wrong with them. */
export function setupIntegral(kind: KindId, config: IntegralConfig) {
  const outer = outerFirst(kind, config)
  const limits = outer.map((name, level) => {
    const allowed = outer.slice(0, level)
    const stray = (names: string) =>
      `Los límites de ${withGreekSigns(name)} solo pueden usar ${allowed.map(withGreekSigns).join(', ') || 'constantes'} (sobra ${names}).`
    const [lo, hi] = config.b[name]!.map((text) => {
      const prefix = `Límite de ${withGreekSigns(name)} «${text}»: `
      if (Math.abs(readBound(text) ?? 0) === Number.POSITIVE_INFINITY)
        throw new Error(`${prefix}la región tiene que ser acotada.`)
      return readOrName(text, allowed, prefix, stray)
    })
    return { name, lo: lo!, hi: hi! }
  })
  const map = (config.map ? [config.map.x, config.map.y] : KINDS[kind].map).map((text) =>
    readOrName(text, outer, 'Cambio de variable: ', () => 'x(u,v) e y(u,v) solo pueden usar u y v.'),
  )
  const axes = ['x', 'y', 'z'].slice(0, outer.length)
  const own = config.map ? [] : outer.filter((name) => !axes.includes(name))
  const places = own.map((name) => outer.indexOf(name))
  const read = (text: string, what: string, subject: string) =>
    readOrName(
      text,
      [...axes, ...own],
      `${what}: `,
      (names) => `${subject} usa una variable desconocida: ${names}.`,
    )
  const f = read(config.f, 'Integrando', 'El integrando')
  for (const end of [0, 1])
    checkAngles(
      [f, ...map],
      outer,
      outer.map((name) => config.b[name]![end]!),
    )
  return {
    kind,
    outer,
    axes,
    limits,
    map,
    bounds: limits.map(({ lo, hi }) => ({ lo: lo.fn, hi: hi.fn })),
    f,
    readDensity: (text: string) => read(text, 'Densidad', 'La densidad'),
    jacobian: config.map ? jacobianOf(map, outer) : readIn(KINDS[kind].jacobian, outer).fn,
    /** What an integrand takes at a point of the iterated region: x, y (and z) first. */
    argumentsAt(at: number[]) {
      const values = map.map(({ fn }) => fn(...at))
      for (const place of places) values.push(at[place]!)
      return values
    },
  }
}

/** When the limits fit only the order that is not chosen: the integral that they describe, and what to do. */
export function inOtherOrder(kind: KindId, config: IntegralConfig) {
  if (!config.order) return undefined
  try {
    const setup = setupIntegral(kind, { ...config, order: config.order === 'dydx' ? 'dxdy' : 'dydx' })
    if (!setup.limits.some(({ lo, hi }) => lo.uses.length || hi.uses.length)) return undefined
    const [outer, inner] = outerFirst(kind, config)
    const advice = `Estos límites son los del otro orden. Mira la región y descríbela de nuevo: ${outer} entre dos números, y ${inner} entre dos funciones de ${outer}.`
    return { setup, advice }
  } catch {
    return undefined
  }
}

export function* integrate(setup: IntegralSetup) {
  const radius = setup.outer.findIndex((name) => name === 'r' || name === 'rho')
  let hasNegativeRadius = false
  const g = (at: number[]) => {
    hasNegativeRadius ||= at[radius]! < -1e-12
    return [setup.f.fn(...setup.argumentsAt(at)) * Math.abs(setup.jacobian(...at))]
  }
  const [integral] = yield* nestedQuadrature(g, 1, setup.bounds)
  return { integral: integral ?? null, hasNegativeRadius }
}

/** Whether an upper limit lies below its lower one somewhere: what is there counts as negative. */
export function hasReversedLimits({ bounds }: IntegralSetup): boolean {
  const shares = Array.from({ length: 40 }, (_, k) => (k + 0.5) / 40)
  function isReversed(at: number[]): boolean {
    const [a, b] = [bounds[at.length]!.lo(...at), bounds[at.length]!.hi(...at)]
    if (b - a < -1e-9 * (Math.abs(a) + Math.abs(b))) return true
    return at.length + 1 < bounds.length && shares.some((share) => isReversed([...at, a + (b - a) * share]))
  }
  return isReversed([])
}

/** `moments` are I_x, I_y, and I_0 or I_z. A body without mass has no `center`. */
export function* massProperties(setup: IntegralSetup, density: Formula) {
  const n = setup.axes.length
  const g = (at: number[]) => {
    const values = setup.argumentsAt(at)
    const [x, y, z] = [values[0]!, values[1]!, n === 3 ? values[2]! : 0]
    const element = Math.abs(setup.jacobian(...at))
    const m = element * density.fn(...values)
    const terms = [element, m, m * (y * y + z * z), m * (x * x + z * z), m * (x * x + y * y), m * x, m * y]
    if (n === 3) terms.push(m * z)
    return terms
  }
  const [size = null, mass = null, ...rest] = yield* nestedQuadrature(g, 5 + n, setup.bounds)
  return {
    size,
    mass,
    moments: rest.slice(0, 3),
    center: mass?.value ? rest.slice(3).map((moment) => quotient(moment, mass)) : undefined,
    average: quotient(mass, size),
  }
}

/** Whether a point of the plane lies in the region, or under the solid; null where only its boundary can be drawn. */
export function regionMembership({ kind, outer, bounds }: IntegralSetup) {
  const between = (value: number, a: number, b: number) => (value - a) * (value - b) <= 0
  const holds = (first: number, second: number) =>
    between(first, bounds[0]!.lo(), bounds[0]!.hi()) &&
    between(second, bounds[1]!.lo(first), bounds[1]!.hi(first))
  if (kind === 'cart2' || kind === 'cart3')
    return (x: number, y: number) => (outer[0] === 'x' ? holds(x, y) : holds(y, x))
  if (kind !== 'polar' && kind !== 'cyl') return null
  return (x: number, y: number) =>
    [-2, -1, 0, 1, 2, 3, 4].some((k) =>
      holds(Math.atan2(y, x) + k * Math.PI, (k % 2 ? -1 : 1) * Math.hypot(x, y)),
    )
}

/** The four edges of the two outer variables, in the plane. A spherical solid gives its section at the first θ, in (r, z). */
export function mappedBoundary({ kind, bounds, argumentsAt }: IntegralSetup): [number, number][][] {
  function place(shares: number[]): [number, number] {
    const at: number[] = []
    for (const [level, { lo, hi }] of bounds.entries())
      at.push(lo(...at) + (hi(...at) - lo(...at)) * (shares[level] ?? 0))
    const [x, y, z] = argumentsAt(at)
    return kind === 'sph' ? [Math.hypot(x!, y!), z!] : [x!, y!]
  }
  const edge = (shares: (t: number) => number[]) =>
    Array.from({ length: 121 }, (_, k) => place(kind === 'sph' ? [0, ...shares(k / 120)] : shares(k / 120)))
  return [edge((t) => [0, t]), edge((t) => [1, t]), edge((t) => [t, 0]), edge((t) => [t, 1])]
}

function quotient(above: Settled, below: Settled): Settled {
  if (!above || !below?.value) return null
  const value = above.value / below.value
  return { value, error: (above.error + Math.abs(value) * below.error) / Math.abs(below.value) }
}

function jacobianOf(map: Formula[], variables: string[]) {
  const [x, y] = map.map((formula) => differentiable(formula, variables))
  return (...at: number[]) => {
    const [a, b] = [x!.gradient(at), y!.gradient(at)]
    return a[0]! * b[1]! - a[1]! * b[0]!
  }
}
