import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { TAB_NAMES } from './tab-names.ts'

export type ProgramTab = keyof typeof TAB_NAMES

const TABS = Object.keys(TAB_NAMES) as ProgramTab[]
const WIDE = 760

/** The three views: one at a time or, where there is room, the code with one of the others beside it. */
export class Panes {
  readonly el: HTMLElement
  tab: ProgramTab = 'code'
  isWide = false
  /** Side by side: whether the keys are meant for the console or the flowchart. */
  isSideFocused = false
  private readonly buttons = TABS.map((tab) =>
    h('button', { type: 'button', role: 'tab', onclick: () => this.show(tab) }, TAB_NAMES[tab]),
  )
  private readonly sizes = new ResizeObserver(() => this.measure())

  /** `onShown` is called each time that a view is asked for, also when it was already seen. */
  constructor(
    bar: HTMLElement[],
    private readonly views: Record<ProgramTab, HTMLElement>,
    private readonly onShown: (tab: ProgramTab) => void,
  ) {
    const tabs = h('.app-tabrow.py-tabs', { role: 'tablist', 'aria-label': 'Vistas' }, this.buttons)
    this.el = h('.py', {}, bar, tabs, h('.py-main', {}, Object.values(views)))
    for (const tab of TABS) {
      for (const event of ['focusin', 'pointerdown']) {
        views[tab].addEventListener(event, () => {
          this.isSideFocused = tab !== 'code'
        })
      }
    }
    this.select('code')
    this.sizes.observe(this.el)
  }

  get isSideInUse(): boolean {
    return this.isWide ? this.isSideFocused : this.tab !== 'code'
  }

  show(tab: ProgramTab): void {
    if (!this.isWide || tab !== 'code') this.select(tab)
    if (tab === 'code') this.isSideFocused = false
    this.onShown(tab)
  }

  showNext(): void {
    const cycle = TABS.slice(this.isWide ? 1 : 0)
    this.isSideFocused = true
    this.show(cycle[(cycle.indexOf(this.tab) + 1) % cycle.length]!)
  }

  measure(): void {
    if (!this.el.clientWidth) return
    this.isWide = this.el.clientWidth >= WIDE
    this.el.classList.toggle('is-wide', this.isWide)
    this.select(this.isWide && this.tab === 'code' ? 'console' : this.tab)
  }

  remove(): void {
    this.sizes.disconnect()
    this.el.remove()
  }

  private select(current: ProgramTab): void {
    this.el.dataset.tab = this.tab = current
    TABS.forEach((tab, at) => {
      this.buttons[at]!.setAttribute('aria-selected', String(tab === current))
      this.views[tab].hidden = tab !== current && !(this.isWide && tab === 'code')
    })
  }
}
