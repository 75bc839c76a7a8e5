export interface PagesView<Page> {
  build(id: string): Page | Promise<Page>
  /** What stands in the page's place from now on: a word that it is on its way, the page, or that it did not come. */
  wait(id: string): void
  place?(id: string, page: Page): void
  fail(id: string, error: unknown, isRepeated: boolean): void
  /** The page has come into sight, or shall be shown anew; and it has gone out of sight. */
  show(page: Page): void
  hide(page: Page): void
}

/**
 * The tabs of an app, or the apps of the device: pages of which at most one is open. Each is made when it is first asked
 * for, and asked for again after a failure; only the open one is ever in sight.
 */
export class Pages<Page extends { destroy?(): void }> {
  private readonly built = new Map<string, Page>()
  private readonly loading = new Map<string, Promise<Page>>()
  private readonly failed = new Set<string>()
  private open: string | undefined
  private shown: Page | undefined
  private isSeen = false

  constructor(private readonly view: PagesView<Page>) {}

  get = (id: string): Page | undefined => this.built.get(id)
  all = (): Iterable<Page> => this.built.values()

  /** Makes a page, unless it is there or on its way. */
  build(id: string) {
    const { built, loading, view } = this
    if (built.has(id) || loading.has(id)) return
    const fail = (error: unknown) => {
      view.fail(id, error, this.failed.has(id))
      this.failed.add(id)
    }
    let made: Page | Promise<Page>
    try {
      made = view.build(id)
    } catch (error) {
      return fail(error)
    }
    if (!(made instanceof Promise)) return this.put(id, made)
    loading.set(id, made)
    view.wait(id)
    made.then(
      (page) => {
        if (loading.get(id) !== made) return page.destroy?.()
        this.put(id, page)
        if (id === this.open) this.show()
      },
      (error) => loading.get(id) === made && loading.delete(id) && fail(error),
    )
  }

  /** It has been asked for and is not there yet. */
  isComing = (id: string): boolean => this.loading.has(id)

  select(id: string): void {
    this.open = id
    this.build(id)
    this.show()
  }

  /** Puts something off until the open page has come, if it does and is still open; false when it is not on its way. */
  defer = (act: () => void): boolean => {
    const id = this.open!
    const page = this.loading.get(id)
    page?.then(
      () => id === this.open && this.built.has(id) && act(),
      () => {},
    )
    return Boolean(page)
  }

  /** Whether anybody can see the screen. */
  see(isSeen: boolean): void {
    this.isSeen = isSeen
    if (isSeen) this.show()
    else this.leave()
  }

  /** Shows the open page, or shows it anew. */
  show(): void {
    if (!this.isSeen) return
    this.shown = this.built.get(this.open!)
    if (this.shown) this.view.show(this.shown)
  }

  /** The page in sight goes, unless it is that of the next tab. */
  leave(next?: string): void {
    const left = this.shown
    if (!left || (next && left === this.built.get(next))) return
    this.shown = undefined
    this.view.hide(left)
  }

  /** None is open any more. */
  close(): void {
    this.leave()
    this.open = undefined
  }

  /** Throws a page away; one on its way goes as soon as it comes. */
  discard(id: string): void {
    if (id === this.open) this.leave()
    this.built.get(id)?.destroy?.()
    this.built.delete(id)
    this.loading.delete(id)
  }

  private put(id: string, page: Page) {
    this.loading.delete(id)
    this.built.set(id, page)
    this.view.place?.(id, page)
  }
}
