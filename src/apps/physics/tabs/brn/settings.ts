import { ManometerLiquids, OrificeKinds, PipeFluids } from '../../../../domain/physics/fluids/fluid-flow.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { named, ranged, type SettingsOf, withDensity } from '../../kit/fields.ts'

/** A point of the pipe: its radius in cm and its height in m. */
export const NODE = {
  r: ranged(5, 0.5, 12, 0.1, [0.01, 1000]),
  z: ranged(0, -5, 20, 0.01, [-1000, 1000]),
}

const preset = (radii: number[], heights: number[], Q: number, P1: number) => ({
  fluido: 'agua' as const,
  nodes: radii.map((r, at) => ({ r, z: heights[at] ?? 0 })),
  Q,
  P1,
})

export const PipePresets = {
  Estrechamiento: preset([6, 6, 2.5, 6, 6], [], 20, 200),
  Subida: preset([5, 5, 5, 5, 5], [0, 0, 4, 8, 8], 15, 250),
  Sifón: preset([3, 3, 3, 3, 3], [0, 3, 5, 2, -2], 10, 101),
  Cavitación: preset([6, 4, 2, 4, 6], [], 20, 127),
}

const manometers = ManometerLiquids.map((liquid) =>
  liquid.gas ? { ...liquid, name: `${liquid.name} (manómetro invertido)` } : liquid,
)

/** Flows in L/s and the pressure in kPa; D1, D2 and d in cm, other lengths in m. */
export const FIELDS = {
  modo: named({ tubo: 'Tubería', venturi: 'Venturi', torricelli: 'Torricelli' }),
  fluido: named(withDensity(PipeFluids)),
  nodes: saved.list(NODE, 8, PipePresets.Estrechamiento.nodes).where(({ length }) => length >= 2),
  Q: ranged(20, 0, 40, 0.5, [0, 1e6]),
  P1: ranged(200, 60, 500, 1, [1, 1e5]),
  mano: named(withDensity(manometers)),
  D1: ranged(10, 4, 20, 0.5, [0.1, 1000]),
  D2: ranged(5, 1, 19, 0.5, [0.05, 1000]),
  Qv: ranged(12, 0, 60, 0.5, [0, 1e6]),
  Cd: ranged(1, 0.9, 1, 0.005, [0.5, 1]),
  H: ranged(1.5, 0.1, 10, 0.05, [0.01, 1000]),
  y: ranged(1, 0, 3, 0.05, [0, 1000]),
  D: ranged(0.8, 0.1, 2, 0.05, [0.01, 1000]),
  d: ranged(4, 0.5, 10, 0.1, [0.01, 1000]),
  orif: named(OrificeKinds),
  grafT: named({ presion: 'Presión', velocidad: 'Rapidez', alturas: 'Alturas' }),
  grafK: named({ h: 'Nivel h(t)', v: 'Rapidez v(t)' }),
  gstyle: planeStyleSchema,
}

export type Settings = SettingsOf<typeof FIELDS>
/** Changes the settings from the scene or the graph. */
export type Move = (changes: Partial<Settings>) => void
