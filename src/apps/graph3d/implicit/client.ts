import type { ImplicitMesh } from './marching-cubes.ts'
import { extractSurface, type ImplicitJob } from './sampling.ts'

export type ImplicitSurfaceRequest = { id: number } & ImplicitJob
export type ImplicitSurfaceReply = { id: number } & (ImplicitMesh | { error: string })

/** The finest lattice that the page samples by itself without being felt. */
const PAGE_LATTICE = 36

/** Extracts implicit surfaces in a worker, or in the page when there is none or it has failed. */
export class ImplicitSurfaceWorker {
  private worker?: Worker
  private lastId = 0
  private readonly latest = new Map<string, number>()
  private readonly pending = new Map<number, (reply: ImplicitSurfaceReply) => void>()

  constructor() {
    try {
      this.worker = new Worker(new URL('./mc-worker.ts', import.meta.url), { type: 'module' })
    } catch {
      return
    }
    this.worker.onmessage = ({ data }: MessageEvent<ImplicitSurfaceReply>) => this.settle(data)
    this.worker.onerror = (event) => {
      event.preventDefault()
      for (const id of this.pending.keys())
        this.settle({ id, error: 'El cálculo de la superficie implícita falló.' })
      this.dispose()
    }
  }

  /** Null when a newer job with the same key has begun meanwhile. Rejects with a sentence that can be shown. */
  async run(key: string, { src, pv, bounds, n }: ImplicitJob): Promise<ImplicitMesh | null> {
    const { worker } = this
    if (!worker) return extractSurface({ src, pv, bounds, n: Math.min(n, PAGE_LATTICE) })
    const id = ++this.lastId
    this.latest.set(key, id)
    const reply = await new Promise<ImplicitSurfaceReply>((resolve) => {
      this.pending.set(id, resolve)
      worker.postMessage({ id, src, pv, bounds, n } satisfies ImplicitSurfaceRequest)
    })
    if (this.latest.get(key) !== id) return null
    if ('error' in reply) throw new Error(reply.error)
    return { positions: reply.positions, indices: reply.indices }
  }

  dispose() {
    this.worker?.terminate()
    this.worker = undefined
    this.pending.clear()
  }

  private settle(reply: ImplicitSurfaceReply) {
    this.pending.get(reply.id)?.(reply)
    this.pending.delete(reply.id)
  }
}
