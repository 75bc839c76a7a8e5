import { ElementBuilder as h } from '../../shell/ui/dom.ts'

export type OutputKind = 'stdout' | 'stderr' | 'system' | 'ok' | 'input'

const KEPT_CHARACTERS = 200_000
/** Text stands in pages of about this size: only the last one is laid out again when more comes. */
const PAGE_CHARACTERS = 8000

/** The console's text, written once a frame, of which the newest is kept. It follows its end unless scrolled away from it. */
export class Transcript {
  readonly el: HTMLElement
  /** Whether the last text lacks its line break. */
  isInLine = false
  private readonly blocks = h('div')
  private foot: HTMLElement | null = null
  private queue: { kind: OutputKind; text: string }[] = []
  private frame = 0
  private page?: { el: HTMLElement; size: number }
  private size = 0

  constructor() {
    this.el = h(
      '.py-output',
      { role: 'log', 'aria-live': 'polite', 'aria-label': 'Salida del programa', tabindex: 0 },
      this.blocks,
    )
  }

  write(kind: OutputKind, text: string): void {
    if (!text) return
    const last = this.queue.at(-1)
    if (last?.kind === kind) last.text += text
    else this.queue.push({ kind, text })
    this.isInLine = !text.endsWith('\n')
    this.frame ||= requestAnimationFrame(() => this.flush())
  }

  /** A block after all that was written so far. */
  append(block: HTMLElement): void {
    this.flush()
    this.blocks.append(block)
    this.size += block.textContent!.length
    this.page = undefined
    this.isInLine = false
    this.showEnd()
  }

  /** What stays below the text, also when that is cleared. */
  setFoot(foot: HTMLElement | null): void {
    this.flush()
    this.foot?.remove()
    this.foot = foot
    if (foot) this.el.append(foot)
    this.showEnd()
  }

  text(): string {
    this.flush()
    const textOf = (block: Element) =>
      block.matches('.py-page')
        ? block.textContent
        : [...block.querySelectorAll('b, p, pre')].map((part) => `${part.textContent}\n`).join('')
    return [...this.blocks.children].map(textOf).join('')
  }

  clear(): void {
    this.blocks.replaceChildren()
    this.queue = []
    this.page = undefined
    this.size = 0
    this.isInLine = false
  }

  private flush(): void {
    cancelAnimationFrame(this.frame)
    this.frame = 0
    const { scrollHeight, scrollTop, clientHeight } = this.el
    const follows =
      scrollHeight - scrollTop - clientHeight <= 40 || this.queue.some(({ kind }) => kind === 'system')
    for (const { kind, text } of this.queue.splice(0)) this.add(kind, text.slice(-KEPT_CHARACTERS))
    this.dropOldest()
    if (follows || this.foot) this.showEnd()
  }

  private add(kind: OutputKind, text: string): void {
    this.size += text.length
    for (let at = 0; at < text.length; ) {
      this.page ??= { el: this.blocks.appendChild(h('.py-page')), size: 0 }
      // A full page ends with its line, unless that is as long again.
      const room = PAGE_CHARACTERS - this.page.size
      const lineEnd = text.indexOf('\n', at + Math.max(0, room)) + 1
      const piece = text.slice(at, Math.min(lineEnd || text.length, at + room + PAGE_CHARACTERS))
      const last = this.page.el.lastElementChild as HTMLElement | null
      if (last?.dataset.kind === kind) (last.firstChild as Text).appendData(piece)
      else this.page.el.append(h('span', { dataset: { kind } }, piece))
      at += piece.length
      this.page.size += piece.length
      if (this.page.size < PAGE_CHARACTERS * (piece.endsWith('\n') ? 1 : 2)) continue
      // Until it is scrolled to, a full page is only a gap of its height.
      this.page.el.style.setProperty('--lines', String(this.page.el.textContent!.split('\n').length - 1 || 1))
      this.page.el.classList.add('is-full')
      this.page = undefined
    }
  }

  private dropOldest(): void {
    while (this.size > KEPT_CHARACTERS) {
      const block = this.blocks.firstElementChild!
      const oldest = block.matches('.py-page') ? block.firstElementChild! : block
      const [length, excess] = [oldest.textContent!.length, this.size - KEPT_CHARACTERS]
      const isCut = oldest !== block && length > excess
      if (isCut) (oldest.firstChild as Text).deleteData(0, excess)
      else oldest.remove()
      if (!block.firstChild) block.remove()
      this.size -= isCut ? excess : length
    }
  }

  private showEnd(): void {
    this.el.scrollTop = this.el.scrollHeight
  }
}
