import { appRegistry } from '../../shell/apps/registry.ts'
import type { HomeAreaId } from '../../shell/areas.ts'
import { homeTiles } from '../../shell/home/tiles.ts'
import { type Ctx, clipped, layer } from './canvas.ts'
import type { Icon } from './icons.ts'
import { VIDEO_COLORS } from './palette.ts'

/** An app as the library shows it; `n` is its number there. */
export interface FilmApp {
  id: string
  n: number
  nombre: string
  icono: Icon
  /** Its area's: dark, for a light screen or under a white icon. */
  color: string
  area: HomeAreaId
  /** The names of its tabs, by their ids. */
  tabs: Record<string, string>
}

const tabNames = import.meta.glob<Record<string, string>>('../../apps/*/tab-names.ts', {
  eager: true,
  import: 'TAB_NAMES',
})

let library: FilmApp[] | undefined

/** All apps in the order of the library, those that an exam hides too. */
export function allApps(): FilmApp[] {
  library ??= homeTiles(appRegistry.list(), []).map(({ id, name, iconNode, area }, i) => ({
    id,
    n: i + 1,
    nombre: name,
    icono: iconNode,
    color: VIDEO_COLORS.area[area as HomeAreaId],
    area: area as HomeAreaId,
    tabs: tabNames[`../../apps/${id}/tab-names.ts`] ?? {},
  }))
  return library
}

export function app(id: string): FilmApp {
  const found = allApps().find((app) => app.id === id)
  if (!found) throw new Error(`No hay ninguna app «${id}».`)
  return found
}

let logo: HTMLImageElement | undefined

/** A logo that does not come is no reason to give up the film. */
export async function loadLogo(): Promise<void> {
  if (logo) return
  const image = new Image()
  image.src = `${import.meta.env.BASE_URL}icon.svg`
  logo = await image.decode().then(
    () => image,
    () => undefined,
  )
}

/** The program's icon, centred on `y`, and on `x` unless it is aligned left. */
export function vtAppLogo(
  ctx: Ctx,
  x: number,
  y: number,
  size: number,
  a = 1,
  align: 'left' | 'center' = 'center',
): void {
  const square = [align === 'left' ? x : x - size / 2, y - size / 2, size, size] as const
  layer(ctx, a, () => clipped(ctx, square, () => logo && ctx.drawImage(logo, ...square), 0.22 * size))
}
