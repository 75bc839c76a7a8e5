import type { AppPlugin } from '../apps/contract.ts'
import { type HomeAreaId, homeAreas } from '../areas.ts'
import { HOME_ICONS, type HomeIcon, type IconNode } from '../ui/icons.ts'

/** One app on the home screen. */
export interface HomeTile {
  id: string
  name: string
  iconNode: IconNode
  /** False for an app that is announced but not there yet. */
  ready: boolean
  area: string
}

/** Apps that are announced; an entry gives way as soon as an app with its id exists. */
const UPCOMING_APPS: readonly { id: string; name: string; icon: HomeIcon; area: HomeAreaId }[] = [
  { id: 'stats', name: 'Estadística', icon: 'ChartColumn', area: 'estadistica' },
  { id: 'matrices', name: 'Matrices', icon: 'Grid3x3', area: 'algebra' },
  { id: 'complex', name: 'Complejos', icon: 'Orbit', area: 'algebra' },
  { id: 'vector', name: 'Cálculo vectorial', icon: 'Atom', area: 'calculo' },
  { id: 'program', name: 'Programación', icon: 'Code', area: 'general' },
  { id: 'combinatorics', name: 'Combinatoria', icon: 'Shuffle', area: 'discreta' },
  { id: 'graphs', name: 'Grafos', icon: 'Network', area: 'discreta' },
  { id: 'numtheory', name: 'Teoría de números', icon: 'Hash', area: 'discreta' },
  { id: 'trig', name: 'Trigonometría', icon: 'Triangle', area: 'geometria' },
  { id: 'geometry', name: 'Geometría', icon: 'Shapes', area: 'geometria' },
  { id: 'graph3d', name: 'Gráficas 3D', icon: 'Box', area: 'graficas' },
  { id: 'units', name: 'Unidades', icon: 'Ruler', area: 'aplicadas' },
  { id: 'finance', name: 'Finanzas', icon: 'Landmark', area: 'aplicadas' },
]

/** Every tile in the order of the home screen. A blocked app has none, not even as an announcement. */
export function homeTiles(available: readonly AppPlugin[], blockedIds: readonly string[]): HomeTile[] {
  const taken = new Set([...available.map(({ id }) => id), ...blockedIds])
  const ready = available.map(({ id, name, icon, category }) => ({
    id,
    name: name.es,
    icon,
    area: category,
    ready: true,
  }))
  const announced = UPCOMING_APPS.filter(({ id }) => !taken.has(id)).map((app) => ({ ...app, ready: false }))
  return sortHomeTiles(
    [...ready, ...announced].map(({ icon, ...tile }) => ({
      ...tile,
      iconNode: HOME_ICONS[icon] ?? HOME_ICONS.Calculator,
    })),
  )
}

/** Apps that work come first; within each half, area by area; within an area, as given. */
function sortHomeTiles<T extends { ready: boolean; area: string }>(tiles: readonly T[]): T[] {
  return tiles.toSorted((a, b) => Number(b.ready) - Number(a.ready) || areaRank(a.area) - areaRank(b.area))
}

/** The area's place on the home screen; an unknown area comes after all others. */
function areaRank(id: string): number {
  const index = homeAreas.findIndex((area) => area.id === id)
  return index < 0 ? homeAreas.length : index
}
