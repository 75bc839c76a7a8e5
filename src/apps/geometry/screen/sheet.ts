import type { Children } from '../../../kit/frames/controls.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

export const verdict = (text: string, isGood?: boolean) =>
  h('p.verdict', { 'data-ok': isGood?.toString() }, text)
export const stack = (...children: Children[]) => h('.geo-stack', {}, ...children)

/** The controls of a tab, under the words that say where they belong. */
export const formUnder = (crumb: string, ...controls: Children[]) =>
  stack(h('p.tg-crumb', {}, crumb), ...controls)
