import { ElementBuilder as h } from '../ui/dom.ts'

const RAISED: Record<string, string> = { ⁿ: 'n', ˣ: 'x', ᵇ: 'b', '⁻': '−', '¹': '1', '²': '2' }
const LOWERED: Record<string, string> = { ₐ: 'a' }
/** In the typeface of the formulas. Taking Σ from there too spares the start a whole Greek typeface. */
const MATHEMATICAL: Record<string, string> = { ℯ: 'e', Σ: 'Σ' }

/**
 * What is printed on a key. Few typefaces have small letters such as ⁿ or ₐ, so they are drawn from ordinary ones;
 * arrows ask to be shown as text, because phones would make pictures of them.
 */
export function legend(text: string): (Node | string)[] {
  return (text.match(/[ⁿˣᵇ⁻¹²]+|ₐ+|[ℯΣ]|[^ⁿˣᵇ⁻¹²ₐℯΣ]+/g) ?? []).map((part) => {
    if (part[0]! in RAISED) return h('sup', {}, [...part].map((c) => RAISED[c]).join(''))
    if (part[0]! in LOWERED) return h('sub', {}, [...part].map((c) => LOWERED[c]).join(''))
    if (part in MATHEMATICAL) return h('i', {}, MATHEMATICAL[part])
    return part.replace(/[◀▶]/g, '$&\uFE0E')
  })
}
