export type Triple = [string, string, string]

/** An orthogonal, right-handed system. The algebra engine knows the same ones by the same ids. */
export interface CoordinateSystem {
  label: string
  coords: Triple
  /** The scale factors. */
  h: Triple
  /** The plane lists a third coordinate too, for the general formulas. */
  dims: 2 | 3
  /** Whether it has the parameter a. */
  param?: true
}

const ELLIPTIC = 'a*sqrt(sinh(mu)^2+sin(nu)^2)'
const TORUS = '(cosh(tau)-cos(sigma))'

const TABLE = {
  cartesian: { label: 'Cartesianas', coords: ['x', 'y', 'z'], h: ['1', '1', '1'], dims: 3 },
  polar: { label: 'Polares (plano)', coords: ['r', 'theta', 'z'], h: ['1', 'r', '1'], dims: 2 },
  cylindrical: { label: 'Cilíndricas', coords: ['rho', 'phi', 'z'], h: ['1', 'rho', '1'], dims: 3 },
  spherical: { label: 'Esféricas', coords: ['r', 'theta', 'phi'], h: ['1', 'r', 'r*sin(theta)'], dims: 3 },
  elliptic: {
    label: 'Cilíndricas elípticas',
    coords: ['mu', 'nu', 'z'],
    h: [ELLIPTIC, ELLIPTIC, '1'],
    dims: 3,
    param: true,
  },
  toroidal: {
    label: 'Toroidales',
    coords: ['tau', 'sigma', 'phi'],
    h: [`a/${TORUS}`, `a/${TORUS}`, `a*sinh(tau)/${TORUS}`],
    dims: 3,
    param: true,
  },
  custom: { label: 'Personalizado', coords: ['u', 'v', 'w'], h: ['1', 'u', '1'], dims: 3 },
} satisfies Record<string, CoordinateSystem>

export type SystemId = keyof typeof TABLE
export const SYSTEMS: Record<SystemId, CoordinateSystem> = TABLE
export const SYSTEM_IDS = Object.keys(TABLE) as SystemId[]
