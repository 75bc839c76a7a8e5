import { ElementBuilder as h } from '../ui/dom.ts'

const RAISED: Record<string, string> = { ⁿ: 'n', ˣ: 'x', ᵇ: 'b', '⁻': '−', '¹': '1', '²': '2' }
const LOWERED: Record<string, string> = { ₐ: 'a' }

/**
 * What is printed on a key. Few typefaces have small letters such as ⁿ or ₐ, so they are drawn from ordinary ones;
 * arrows ask to be shown as text, because phones would make pictures of them.
 */
export function legend(text: string): (Node | string)[] {
  return (text.match(/[ⁿˣᵇ⁻¹²]+|ₐ+|ℯ|[^ⁿˣᵇ⁻¹²ₐℯ]+/g) ?? []).map((part) => {
    if (part[0]! in RAISED) return h('sup', {}, [...part].map((c) => RAISED[c]).join(''))
    if (part[0]! in LOWERED) return h('sub', {}, [...part].map((c) => LOWERED[c]).join(''))
    if (part === 'ℯ') return h('i', {}, 'e')
    return part.replace(/[◀▶]/g, '$&\uFE0E')
  })
}
