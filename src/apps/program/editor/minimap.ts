import { Compartment, type Extension } from '@codemirror/state'
import { ViewPlugin } from '@codemirror/view'
import { showMinimap } from '@replit/codemirror-minimap'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

/** In pixels: a narrower editor needs all its room for the text. */
const WIDE = 520

const shown = new Compartment()
const none: Extension = []
const picture = showMinimap.of({
  create: () => ({ dom: h('div', { 'aria-hidden': true }) }),
  displayText: 'blocks',
})

/** A small picture of the whole text beside it, wherever there is room for one. */
export const minimap: Extension = [
  shown.of(none),
  ViewPlugin.define((view) => {
    const observer = new ResizeObserver(() => {
      const { clientWidth } = view.dom
      const fitting = clientWidth >= WIDE ? picture : none
      if (!clientWidth || shown.get(view.state) === fitting) return
      view.dispatch({ effects: shown.reconfigure(fitting) })
      view.dispatch({}) // a new picture takes its width, and is drawn, at the next update only
    })
    observer.observe(view.dom)
    return { destroy: () => observer.disconnect() }
  }),
]
