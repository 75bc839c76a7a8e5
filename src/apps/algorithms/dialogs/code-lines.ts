import './sources.css'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

const KEYWORD =
  /^(?:si no, si|si no|si|según|caso|en otro caso|para cada|para|mientras|repetir|hasta que|función|devolver|mostrar|romper|continuar)(?![\p{L}\d_])/u

/** Pseudocode to read, with its indentation guides and its keywords marked. A first line that ends in ":=" is its head. */
export const renderCode = (lines: string[], label: string): HTMLElement =>
  h(
    'pre.alg-code',
    { 'aria-label': label },
    lines.map((line, k) => {
      const text = line.trimStart()
      const keyword = (!text.includes(':=') && KEYWORD.exec(text)?.[0]) || ''
      const guides = Array.from({ length: (line.length - text.length) / 2 }, () => h('i'))
      const look = text.startsWith('#') ? 'comment' : !k && text.endsWith(' :=') && 'head'
      return h(
        'div',
        { 'data-look': look },
        guides,
        h('span', {}, keyword && h('b', {}, keyword), text.slice(keyword.length)),
      )
    }),
  )
