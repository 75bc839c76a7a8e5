import { Worker as Thread } from 'node:worker_threads'
import { vi } from 'vitest'

/** The algebra engine for tests without a page: all of it, with a thread of Node in the place of the browser's worker. */
export async function loadAlgebra() {
  vi.stubGlobal('Worker', AlgebraThread)
  vi.stubGlobal('document', { baseURI: 'http://test/' })
  const engine = await import('./engine.ts')
  vi.stubGlobal('document', undefined)
  return engine
}

class AlgebraThread {
  onmessage?: (event: { data: unknown }) => void
  private readonly thread = new Thread('./scripts/python/algebra-thread.mjs')

  constructor() {
    this.thread.on('message', (data) => this.onmessage?.({ data }))
    this.thread.unref()
  }
  postMessage(message: unknown) {
    this.thread.postMessage(message)
  }
  terminate() {
    this.thread.terminate()
  }
}
