import type { AngleUnit, CasDefinition } from '../engines/engine.ts'

/** A line for the 2D graphing app. */
interface ExprPlotPayload {
  expr: string
  latex?: string
  /** The view is to hold all of it, or this part of the plane. Without it the view stays, unless nothing would be seen. */
  fit?: boolean | readonly [x0: number, x1: number, y0: number, y1: number]
}

/** An object for the 3D graphing app. */
export interface ExprPlot3dPayload {
  expr: string
  clear?: boolean
  box?: unknown
  opacity?: number
  cmap?: string
  mesh?: boolean
  contours?: boolean
  fill?: boolean
  /** Which of the theme's series colours, from 0. */
  color?: number
}

export type EngineStatus = 'idle' | 'loading' | 'ready' | 'error'

/** Every event that travels between apps, or between the shell and the apps, with what it carries. */
export interface BusEvents {
  /** `tab` is the label of the tab to open it at. */
  'app:open': { id: string; tab?: string | undefined }
  /** An app has opened another of its tabs. */
  'app:tab': { tab: string }
  /** The unit that the open tab was told to take angles in, where it asks for one itself; null for another one. */
  'app:angles': { unit: AngleUnit | null }
  /** The user wants the last step in the open app taken back, or made again, as by the keys of that name. */
  'app:travel': { direction: 'undo' | 'redo' }
  /** The open app writes what it has found into its record, which is no step. `hasSteppedBack`: not asked for since the last step back. */
  'app:found': { write(hasSteppedBack: boolean): void }
  /** An animation has changed the open app's record, which is no step either: `repeat` does the same to a copy. */
  'app:played': { repeat(copy: object): void }
  'calc:insert': { latex?: string; text?: string }
  /** To `insert` an example, as a `command` around what stands in the line already. `defs` are the names that hold in the line, where those of the notebook do not. */
  'cas:input': {
    expr: string
    latex?: string
    insert?: boolean
    command?: { latex: string; text: string }
    defs?: CasDefinition[]
  }
  'expr:plot': ExprPlotPayload
  'expr:plot3d': ExprPlot3dPayload
  'program:open': { code: string; name: string }
  /** `arrived` tells how much of an engine has been downloaded, while that lasts: "6 de 15 MB". */
  'engine:status': { id: string; status: EngineStatus; message?: string; arrived?: string | undefined }
  'settings:angle': { angle: AngleUnit }
  'theme:change': { theme: string }
}

export type Listener<T> = (payload: T) => void

/** Work for another app: held while nobody listens, so that it reaches an app that is still loading. */
const HELD_EVENTS: ReadonlySet<string> = new Set([
  'cas:input',
  'expr:plot',
  'calc:insert',
  'expr:plot3d',
  'program:open',
])

/** The one channel between apps. Delivery is synchronous; a listener that throws never stops the others. */
export class EventBus<Events extends object = BusEvents> {
  private readonly listeners = new Map<keyof Events, Set<Listener<never>>>()
  private readonly held = new Map<keyof Events, unknown[]>()

  /**
   * Listens until the returned function is called.
   * With `replay`, the listener also receives, in order, the work that arrived while nobody listened.
   */
  on<E extends keyof Events>(event: E, listener: Listener<Events[E]>, { replay = false } = {}): () => void {
    const set = this.listeners.get(event) ?? new Set()
    this.listeners.set(event, set)
    set.add(listener as Listener<never>)
    const waiting = this.held.get(event)
    if (replay && waiting) {
      this.held.delete(event)
      queueMicrotask(() => {
        for (const payload of waiting) this.call(event, listener as Listener<never>, payload as never)
      })
    }
    return () => void set.delete(listener as Listener<never>)
  }

  emit<E extends keyof Events>(event: E, payload: Events[E]): void {
    const set = this.listeners.get(event)
    if (!set?.size) {
      if (!HELD_EVENTS.has(event as string)) return
      const waiting = this.held.get(event)
      if (waiting) waiting.push(payload)
      else this.held.set(event, [payload])
      return
    }
    // A copy, because a listener that leaves and joins again would otherwise be called without end.
    for (const listener of [...set]) if (set.has(listener)) this.call(event, listener, payload as never)
  }

  private call(event: keyof Events, listener: Listener<never>, payload: never) {
    try {
      listener(payload)
    } catch (error) {
      console.error(`[bus] listener de "${String(event)}" falló:`, error)
    }
  }
}

export const bus = new EventBus()
