import { type Box, writeBox } from './geometry/box.ts'
import { buildObjectGeometry } from './geometry/objects.ts'
import type { ImplicitSurfaceWorker } from './implicit/client.ts'
import type { ImplicitJob } from './implicit/sampling.ts'
import { type ObjectDescriptor, type ParsedLine, tryParseObjectLine } from './language.ts'
import type { Drawable } from './scene/drawings.ts'
import { reaches } from './scene/reach.ts'
import type { Stage } from './scene/stage.ts'
import { type Graph3dItem, type Graph3dState, sliderValues } from './state.ts'

/** What is said under a line. */
export interface ItemStatus {
  label?: string
  busy?: boolean
  error?: string
  /** Where a line that is right shows nothing. */
  remark?: string
}

interface EngineOptions {
  /** The live record. */
  state: Graph3dState
  client: Pick<ImplicitSurfaceWorker, 'run'>
  /** What depends on a playing slider is built roughly. */
  isPlaying(name: string): boolean
  onStatus(item: Graph3dItem): void
}

interface Entry {
  src: string
  parsed: ParsedLine
  status: ItemStatus
  geo?: Drawable
  /** All that the geometry was last asked for. */
  geoKey?: string
  /** The implicit surface that is being extracted, and for which line, box and quality. */
  job?: { frame: string }
  /** The part of its turn that a solid of revolution has made. */
  progress: number
  stopSweep?(): void
}

const SWEEP_SECONDS = 2.4

export type SceneEngine = ReturnType<typeof createSceneEngine>

/** Keeps each item's geometry up to date with its line, its sliders, the box and the quality, and builds no more than that. */
export function createSceneEngine(
  stage: Pick<Stage, 'draw' | 'addTicker'>,
  { state, client, isPlaying, onStatus }: EngineOptions,
) {
  const entries = new Map<Graph3dItem, Entry>()

  /** An edited line gets a new one: whatever is still on its way for the old line finds it gone. */
  function entryOf(item: Graph3dItem): Entry {
    const known = entries.get(item)
    if (known?.src === item.src) return known
    known?.stopSweep?.()
    const entry = { src: item.src, parsed: tryParseObjectLine(item.src), status: {}, progress: 1 }
    entries.set(item, entry)
    return entry
  }

  function descriptorOf(item: Graph3dItem): ObjectDescriptor | undefined {
    const { parsed } = entryOf(item)
    return parsed.ok ? parsed.descriptor : undefined
  }

  function report(item: Graph3dItem, status: ItemStatus) {
    entryOf(item).status = { label: descriptorOf(item)?.label, ...status }
    onStatus(item)
  }

  function finish(item: Graph3dItem, geo?: Drawable, error?: string) {
    const { box } = state.settings
    Object.assign(entryOf(item), { geo, job: undefined })
    stage.draw(item, geo)
    report(item, geo && !reaches(geo, box) ? { remark: missing(geo, box) } : { error })
  }

  function update(item: Graph3dItem) {
    const entry = entryOf(item)
    if (!entry.parsed.ok) return finish(item, undefined, entry.parsed.error)
    const { descriptor } = entry.parsed
    const { box, quality: chosen } = state.settings
    const values = sliderValues(state)
    const quality = descriptor.params.some(isPlaying) ? 'baja' : chosen
    const frame = JSON.stringify([box, chosen, item.visible])
    const key = JSON.stringify([frame, quality, descriptor.params.map((name) => values[name])])
    // A moving slider waits for the surface in the making: were each step to replace it, none would ever be drawn.
    if (key === entry.geoKey || entry.job?.frame === frame) return
    entry.geoKey = key
    if (!item.visible) return finish(item)
    try {
      const geo = buildObjectGeometry(descriptor, values, box, { quality, progress: entry.progress })
      if (geo.type === 'implicit') extract(item, geo, frame)
      else finish(item, geo)
    } catch (error) {
      finish(item, undefined, (error as Error).message)
    }
  }

  async function extract(item: Graph3dItem, request: ImplicitJob, frame: string) {
    const entry = entryOf(item)
    const job = { frame }
    entry.job = job
    report(item, { ...entry.status, busy: true })
    const result = await client.run(item.id, request).catch((error: Error) => error)
    if (!result || entries.get(item)?.job !== job) return
    if (result instanceof Error) {
      entry.job = undefined
      report(item, { error: result.message })
    } else finish(item, { type: 'implicitMesh', ...result })
    update(item)
  }

  return {
    descriptorOf,
    update,
    statusOf: (item: Graph3dItem) => entryOf(item).status,
    usedParams: () => [...new Set(state.items.flatMap((item) => descriptorOf(item)?.params ?? []))].sort(),

    /** For a change of style: from the geometry at hand. */
    redraw(item: Graph3dItem) {
      const { geo } = entryOf(item)
      if (geo) stage.draw(item, geo)
    },

    /** Forgets the items that have left the list. */
    prune() {
      for (const [item, entry] of entries) {
        if (state.items.includes(item)) continue
        entry.stopSweep?.()
        entries.delete(item)
        stage.draw(item)
      }
    },

    /** False when the item is no solid of revolution. */
    animateRevolution(item: Graph3dItem): boolean {
      if (descriptorOf(item)?.kind !== 'revolution') return false
      const entry = entryOf(item)
      entry.stopSweep?.()
      entry.progress = 0
      entry.stopSweep = stage.addTicker((dt) => {
        entry.progress = Math.min(1, entry.progress + dt / SWEEP_SECONDS)
        if (entry.geo?.type === 'revolution') finish(item, entry.geo.sweptTo(entry.progress))
        return entry.progress < 1
      })
      return true
    },
  }
}

/** What was searched for may have been missed. */
const missing = ({ type }: Drawable, box: Box) =>
  `${type === 'point' ? 'está fuera de' : 'no se encontró nada en'} la caja visible: ${writeBox(box)}`
