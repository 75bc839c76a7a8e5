import { demand, positive } from '../checks.ts'
import { G_STANDARD } from '../gravity.ts'
import { rowById } from '../row-by-id.ts'

/** One standard atmosphere, in Pa. Everything here is in SI units. */
export const P_ATM = 101_325

/** Density and vapour pressure at 20 °C. */
export const HydroLiquids = [
  { id: 'agua', name: 'Agua', withArticle: 'el agua', feminine: true, rho: 998, pv: 2339 },
  { id: 'mar', name: 'Agua de mar', withArticle: 'el agua de mar', feminine: true, rho: 1025, pv: 2295 },
  {
    id: 'aceite',
    name: 'Aceite de oliva',
    withArticle: 'el aceite de oliva',
    feminine: false,
    rho: 915,
    pv: 0,
  },
  { id: 'alcohol', name: 'Etanol', withArticle: 'el etanol', feminine: false, rho: 789, pv: 5870 },
  { id: 'glicerina', name: 'Glicerina', withArticle: 'la glicerina', feminine: true, rho: 1261, pv: 0.01 },
  { id: 'hg', name: 'Mercurio', withArticle: 'el mercurio', feminine: false, rho: 13534, pv: 0.17 },
] as const

export type Liquid = (typeof HydroLiquids)[number]

/** Four vessels with the same bottom: `r` is the radius in bottom radii, from s = 0 there to s = 1 at the surface. */
export const VesselShapes: readonly { id: string; name: string; r(s: number): number }[] = [
  { id: 'cilindro', name: 'Cilindro', r: () => 1 },
  { id: 'ancho', name: 'Ancho', r: (s) => 1 + 0.7 * s },
  { id: 'estrecho', name: 'Estrecho', r: (s) => 1 - 0.65 * s },
  { id: 'jarron', name: 'Jarrón', r: (s) => 1 + 0.4 * Math.sin(1.6 * Math.PI * s) },
]

/** Lists of layers run from the free surface down. */
export interface Layer {
  rho: number
  h: number
}

/** With `P0` 0, the gauge pressure. */
export function pressureAtDepth(
  layers: readonly Layer[],
  depth: number,
  { P0 = P_ATM, g = G_STANDARD }: { P0?: number; g?: number } = {},
): number {
  let pressure = P0
  let left = depth
  for (const { rho, h } of layers) {
    pressure += rho * g * Math.min(h, Math.max(0, left))
    left -= h
  }
  return pressure
}

/** What a vessel holds, one liquid or `capas`, against what presses on its bottom without the atmosphere. */
export function solveVessel(vessel: {
  forma: string
  h: number
  R: number
  rho?: number
  capas?: readonly Layer[]
  g?: number
}) {
  const { forma, capas, g = G_STANDARD } = vessel
  const { r } = rowById(VesselShapes, forma)
  const h = positive(vessel.h, 'La altura del líquido')
  const A = Math.PI * positive(vessel.R, 'El radio del fondo') ** 2
  const layers = capas ?? [{ rho: positive(vessel.rho, 'La densidad'), h }]

  // Layer by layer: a slice that straddled two would take one density for both.
  let [V, mass, top] = [0, 0, h]
  for (const layer of layers) {
    const thickness = Math.min(layer.h, top) / SLICES
    for (let slice = 0; slice < SLICES; slice++) {
      const volume = A * r((top - (slice + 0.5) * thickness) / h) ** 2 * thickness
      V += volume
      mass += layer.rho * volume
    }
    top = Math.max(0, top - layer.h)
  }
  const Pfondo = pressureAtDepth(layers, h, { P0: 0, g })
  return { V, peso: mass * g, Pfondo, A, Ffondo: Pfondo * A }
}

/** A load M on the large piston, whose face began `dz0` above the small one's, when that has been pushed down by `d1`. */
export function solvePascalPress(press: {
  D1: number
  D2: number
  M: number
  d1: number
  dz0: number
  rho: number
  g?: number
}) {
  const { M, dz0, rho, g = G_STANDARD } = press
  const A1 = circleArea(positive(press.D1, 'El diámetro del émbolo pequeño'))
  const A2 = circleArea(positive(press.D2, 'El diámetro del émbolo grande'))
  demand(M >= 0, 'La masa de la carga no puede ser negativa.')
  const d1 = Math.max(0, press.d1)
  const d2 = (d1 * A1) / A2
  const dz = dz0 + d1 + d2
  const F2 = M * g
  const P2 = F2 / A2
  const P1 = P2 + rho * g * dz
  const W2 = F2 * d2
  // The volume that was pushed over has risen by the mean difference of the levels.
  const Wliquido = (rho * g * A1 * d1 * (dz0 + dz)) / 2
  const forces = { F1: P1 * A1, F1sinDesnivel: P2 * A1, F2 }
  return { A1, A2, ventaja: A2 / A1, d1, d2, dz, P1, P2, ...forces, W1: W2 + Wliquido, W2, Wliquido }
}

/** Liquid A stood `L0` above the bend in both arms; a column `hB` of the lighter B is poured into one. */
export function solveUTube({ rhoA, rhoB, hB, L0 }: { rhoA: number; rhoB: number; hB: number; L0: number }) {
  positive(rhoA, 'La densidad del líquido del tubo')
  positive(rhoB, 'La densidad del líquido añadido')
  demand(
    rhoB < rhoA,
    'El líquido añadido debe ser menos denso que el del tubo: si no, se iría al fondo y pasaría a la otra rama.',
  )
  demand(hB >= 0, 'La columna añadida no puede ser negativa.')
  const hA = (rhoB * hB) / rhoA
  demand(hA / 2 <= L0, 'Demasiado líquido añadido: la interfaz llegaría a la curva del tubo.')
  const interfaz = L0 - hA / 2
  return { hA, desnivel: hB - hA, interfaz, topeB: interfaz + hB, topeA: L0 + hA / 2 }
}

/** A tube of length `Lt`, `theta` degrees off the vertical, at the altitude z. `Lcol` and `vacio` are measured along it. */
export function solveBarometer(tube: { rho: number; pv: number; z: number; theta: number; Lt: number }) {
  const Patm = isaPressure(tube.z)
  const h = Math.max(0, Patm - tube.pv) / (tube.rho * G_STANDARD)
  const Lcol = h / Math.cos((tube.theta * Math.PI) / 180)
  return { h, Patm, mmHg: Patm / 133.322, Lcol, vacio: Math.max(0, tube.Lt - Lcol), lleno: Lcol > tube.Lt }
}

/** The International Standard Atmosphere, up to 11 km. */
const isaPressure = (z: number): number => P_ATM * (1 - (0.0065 * z) / 288.15) ** 5.25588

export const circleArea = (diameter: number): number => (Math.PI * diameter ** 2) / 4

const SLICES = 400
