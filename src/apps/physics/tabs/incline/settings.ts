import type { InclineInput } from '../../../../domain/physics/mechanics/incline.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { gravityField, ranged, type SettingsOf } from '../../kit/fields.ts'

export const FIELDS = {
  th: ranged(30, 0, 80, 0.5, [0, 89.9]),
  m: ranged(2, 0.1, 20, 0.1, [0.001, 1e6]),
  mus: ranged(0.5, 0, 1.5, 0.01, [0, 10]),
  muk: ranged(0.3, 0, 1.5, 0.01, [0, 10]),
  g: gravityField,
  L: ranged(5, 1, 20, 0.5, [0.1, 1e4]),
  s0: ranged(4, 0, 20, 0.01, [0, 1e4]),
  v0: ranged(0, -10, 10, 0.1, [-200, 200]),
  fuerza: false,
  F: ranged(20, 0, 200, 0.5, [0, 1e7]),
  phi: ranged(0, -80, 80, 1),
  polea: false,
  m2: ranged(2, 0.1, 20, 0.1, [0.001, 1e6]),
  /** The free-body diagram, and in it the components of the weight. */
  dcl: true,
  comps: true,
  ejes: false,
  metal: false,
  style: planeStyleSchema,
}

export type Settings = SettingsOf<typeof FIELDS>

export const DEGREE = Math.PI / 180

export function modelInput({
  m,
  g,
  th,
  mus,
  muk,
  v0,
  s0,
  L,
  fuerza,
  F,
  phi,
  polea,
  m2,
}: Settings): InclineInput {
  return {
    m,
    g,
    th: th * DEGREE,
    mus,
    muk,
    v0,
    s0,
    L,
    F: fuerza ? F : 0,
    phi: phi * DEGREE,
    m2: polea ? m2 : 0,
  }
}

/** Each sets all that the motion depends on, so that it shows what it says whatever came before. */
export const EXAMPLES: [label: string, fields: Partial<Settings>][] = [
  example('Sin rozamiento', { mus: 0, muk: 0 }),
  example('Desliza con rozamiento', { s0: 5 }),
  example('El estático lo sostiene', { th: 20, s0: 3 }),
  example('Lanzado: sube y vuelve', { th: 35, s0: 0.5, v0: 7 }),
  example('Lanzado: sube y se queda', { th: 20, s0: 0.5, v0: 6 }),
  example('Arrastrado por una fuerza', { s0: 0.5, fuerza: true, F: 20, phi: 20 }),
  example('Polea: m₂ lo sube', { s0: 1, polea: true, m2: 2.5 }),
  example('Polea en equilibrio', { s0: 2.5, mus: 0, muk: 0, polea: true, m2: 1 }),
]

/** Clean, dry surfaces unless said otherwise; the usual values of the textbooks. */
export const FRICTION_PAIRS = [
  { name: 'Madera sobre madera', mus: 0.5, muk: 0.3 },
  { name: 'Acero sobre acero', mus: 0.74, muk: 0.57 },
  { name: 'Aluminio sobre acero', mus: 0.61, muk: 0.47 },
  { name: 'Cobre sobre acero', mus: 0.53, muk: 0.36 },
  { name: 'Caucho sobre hormigón', mus: 1, muk: 0.8 },
  { name: 'Vidrio sobre vidrio', mus: 0.94, muk: 0.4 },
  { name: 'Hielo sobre hielo', mus: 0.1, muk: 0.03 },
  { name: 'Teflón sobre teflón', mus: 0.04, muk: 0.04 },
]

function example(label: string, fields: Partial<Settings>): [string, Partial<Settings>] {
  const plain = { th: 30, m: 2, mus: 0.5, muk: 0.3, g: 9.81, L: 5, s0: 4, v0: 0, fuerza: false, polea: false }
  return [label, { ...plain, ...fields }]
}
