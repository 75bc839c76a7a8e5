import { messageOf } from '../../engines/text/wording.ts'
import { bus, type EngineStatus, type EventBus } from '../bus.ts'
import { DOWNLOAD_FAILED, isFailedDownload } from './downloads.ts'

/** The engines that apps can ask for. Each is a module of its own, loaded when first needed. */
const LOADERS = {
  cas: () => import('../../engines/cas/engine.ts'),
  numeric: () => import('../../engines/numeric/engine.ts'),
}

type Loaders = typeof LOADERS
export type EngineId = keyof Loaders
export type Engine<Id extends EngineId> = InstanceType<Awaited<ReturnType<Loaders[Id]>>['default']>

/** What the manager itself needs of an engine. */
interface Startable {
  init(): Promise<void>
  /** Set by the manager before `init`: the engine reports through it what happens to it later. */
  onStatus?: (status: EngineStatus, message?: string, arrived?: string) => void
}

/** Loads each engine once, on first use, and tells the bus how it goes. */
export class EngineManager {
  readonly status: Record<string, EngineStatus>
  private readonly running = new Map<string, Promise<Startable>>()
  private blocked: (id: string) => boolean = () => false

  constructor(
    private readonly events: Pick<EventBus, 'emit'> = bus,
    private readonly loaders: Record<string, () => Promise<{ default: new () => Startable }>> = LOADERS,
  ) {
    this.status = Object.fromEntries(Object.keys(loaders).map((id) => [id, 'idle' as const]))
  }

  /** The ready engine, the same for every caller. After a failure, the next call tries again. */
  get<Id extends EngineId>(id: Id): Promise<Engine<Id>> {
    const load = Object.hasOwn(this.loaders, id) ? this.loaders[id] : undefined
    if (!load) return Promise.reject(new Error(`Motor desconocido: ${id}`))
    if (this.blocked(id)) return Promise.reject(new Error('El CAS está bloqueado en modo examen.'))
    let engine = this.running.get(id)
    if (!engine) {
      engine = this.start(id, load)
      this.running.set(id, engine)
    }
    return engine as Promise<Engine<Id>>
  }

  /** Starts an engine that will soon be wanted, and resolves when that is over; a failure shows when somebody asks for it. */
  async preload(id: EngineId): Promise<void> {
    await this.get(id).catch(() => {})
  }

  /** Decides which engines are refused from now on. */
  setBlocked(blocked: (id: string) => boolean): void {
    this.blocked = blocked
  }

  private async start(id: string, load: () => Promise<{ default: new () => Startable }>) {
    this.report(id, 'loading')
    try {
      const engine = new (await load()).default()
      engine.onStatus = (...told) => this.report(id, ...told)
      await engine.init()
      this.report(id, 'ready')
      return engine
    } catch (cause) {
      const error = isFailedDownload(cause) ? new Error(DOWNLOAD_FAILED, { cause }) : cause
      this.running.delete(id)
      this.report(id, 'error', messageOf(error))
      throw error
    }
  }

  private report(id: string, status: EngineStatus, message?: string, arrived?: string) {
    // An engine that tells of its own start would repeat what the manager has just said.
    if (this.status[id] === status && message === undefined) return
    this.status[id] = status
    this.events.emit(
      'engine:status',
      message === undefined ? { id, status } : { id, status, message, arrived },
    )
  }
}

export const engineManager = new EngineManager()
