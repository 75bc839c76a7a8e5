const INDENT = '    '
const NOTE_WIDTH = 84

/** The lines of a script as they are written. A note waits, and stands just above the next statement. */
export class Listing {
  readonly lines: string[] = []
  private readonly pending = new Set<string>()
  private depth = 0
  private statements = 0

  constructor(private readonly notes: Set<string>) {}

  note(text: string): void {
    this.pending.add(text)
  }

  flush(): void {
    for (const note of this.pending) {
      this.notes.add(note)
      this.comment(
        `OJO: ${note}`.replace(new RegExp(`(?=.{${NOTE_WIDTH + 1}})(.{1,${NOTE_WIDTH}}) `, 'g'), '$1\n'),
      )
    }
    this.pending.clear()
  }

  comment(text: string): void {
    for (const line of text.split(/[\r\n]/))
      if (line.trim()) this.lines.push(`${INDENT.repeat(this.depth)}# ${line.trim()}`)
  }

  statement(text: string): void {
    this.flush()
    this.lines.push(INDENT.repeat(this.depth) + text)
    this.statements++
  }

  /** A blank line, unless one or the head of a suite is just above. */
  separate(): void {
    if (/[^:]$/.test(this.lines.at(-1) ?? '')) this.lines.push('')
  }

  /** A head with its indented body; `filler` stands for a body that has no statement. */
  suite(head: string, body: () => void, filler = 'pass'): void {
    this.statement(`${head}:`)
    const before = this.statements
    this.depth++
    body()
    this.flush()
    if (this.statements === before) this.statement(filler)
    this.depth--
  }
}
