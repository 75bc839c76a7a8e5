/**
 * Text pushed for a stream is held until it passes 4096 characters or more than 40 ms have gone
 * since the last flush, then posted through the callback. Both streams share one clock and one
 * limit for the run, which reset() starts anew.
 */
export type Stream = 'stdout' | 'stderr'

const BATCH_CHARACTERS = 4096
const BATCH_MS = 40
const RUN_CHARACTERS = 2_000_000

/** Gathers a run's output into few messages, and cuts it off when it is more than anybody could read. */
export class OutputBatcher {
  private readonly held = { stdout: '', stderr: '' }
  private flushedAt = 0
  private written = 0

  constructor(private readonly post: (stream: Stream, text: string) => void) {}

  reset(): void {
    this.held.stdout = this.held.stderr = ''
    this.written = 0
  }

  push(stream: Stream, text: string): void {
    if (this.written > RUN_CHARACTERS) return
    this.written += text.length
    if (this.written > RUN_CHARACTERS) {
      // What is held goes out first, so that the notice comes last. The text that crossed the
      // limit is dropped, and the raised count makes later pushes return at once until reset().
      this.flush()
      this.post('stderr', '\n[Salida truncada: el programa escribió demasiado texto]\n')
      return
    }
    this.held[stream] += text
    if (this.held[stream].length > BATCH_CHARACTERS) this.flush()
    else this.flushIfDue()
  }

  flushIfDue(): void {
    if ((this.held.stdout || this.held.stderr) && performance.now() - this.flushedAt > BATCH_MS) this.flush()
  }

  flush(): void {
    this.flushedAt = performance.now()
    for (const stream of ['stdout', 'stderr'] as const) {
      if (this.held[stream]) this.post(stream, this.held[stream])
      this.held[stream] = ''
    }
  }
}
