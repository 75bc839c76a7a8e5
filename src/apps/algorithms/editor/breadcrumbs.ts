/*
 * Shows the path from the program down to the selected row as a line of buttons. `breadcrumbTrail`
 * works out the crumbs from the stop alone, without touching the page, and `BlockBreadcrumbs`
 * shortens and draws them anew at each update. Each crumb carries the key of a row, which a click
 * hands to `onPick`.
 */
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { type AlgorithmBlock, type BlockPart, blockParts } from '../program/blocks.ts'
import { BLOCK_KINDS, kindLabel } from '../program/kinds.ts'
import { shortened, withSigns } from '../program/wording.ts'
import { partKey, type StopInfo } from './stops.ts'

export interface Crumb {
  label: string
  key: string
}

/** Tells where the selected row is, and leads out to what holds it. */
export function BlockBreadcrumbs(onPick: (key: string) => void) {
  const el = h('nav.alg-crumbs', { 'aria-label': 'Dónde está el bloque elegido' })
  return {
    el,
    update(stop: StopInfo) {
      const crumbs: (Crumb & { title?: string })[] = breadcrumbTrail(stop)
      if (crumbs.length > 5) {
        // Keeps the first crumb and the last three. Of 7 crumbs, those at 1 to 3 are taken out,
        // and with the «…» five remain. The «…» leads to the innermost hidden one and lists them
        // all in its title.
        const hidden = crumbs.splice(1, crumbs.length - 4)
        crumbs.splice(1, 0, {
          label: '…',
          key: hidden.at(-1)!.key,
          title: hidden.map(({ label }) => label).join(' › '),
        })
      }
      el.replaceChildren(
        ...crumbs.flatMap(({ label, key, title }, at) => [
          at ? '›' : '',
          h(
            'button',
            {
              type: 'button',
              title,
              'aria-current': at === crumbs.length - 1 && 'location',
              onclick: () => onPick(key),
            },
            label,
          ),
        ]),
      )
    },
  }
}

export function breadcrumbTrail({ key, type, node, path }: StopInfo): Crumb[] {
  const trail = [
    { label: 'programa', key: 'head' },
    ...path.flatMap(({ owner, part }) => crumbsOf(owner, part)),
  ]
  if (type === 'add') return [...trail, { label: '+ añadir', key }]
  if (!node) return trail
  if (type === 'block') return [...trail, { label: kindLabel(node.t), key }]
  // The condition that closes a «repetir» has a row of its own, apart from the block's head row.
  if (node.t === 'repetir') return [...trail, headCrumb(node), { label: `hasta que ${brief(node.txt)}`, key }]
  return [...trail, ...crumbsOf(node, blockParts(node).find((part) => partKey(node, part) === key)!)]
}

const brief = (text: string, most = 14) => shortened(withSigns(text), most)
/**
 * The trim drops the space that a blank condition would leave at the end.
 */
const headCrumb = (block: AlgorithmBlock): Crumb => ({
  label: blockRowLabel(block).trim(),
  key: `b:${block.id}`,
})

function crumbsOf(owner: AlgorithmBlock, part: BlockPart): Crumb[] {
  const head = headCrumb(owner)
  const key = partKey(owner, part)
  const label = `${PART_WORDS[part.part]} ${brief(part.arm?.txt ?? '')}`.trim()
  // A part that shares its block's row gives one crumb. One with its own row gives two, as in «si
  // a › si no, si b ≤ 1».
  return key === head.key ? [head] : [head, { label, key }]
}

const PART_WORDS = { rama: 'si no, si', sino: 'si no', caso: 'caso', otro: 'en otro caso', cuerpo: '' }

function blockRowLabel(block: AlgorithmBlock): string {
  const { nombre } = BLOCK_KINDS[block.t]
  if (block.t === 'si') return `si ${brief(block.ramas[0]!.txt)}`
  if (block.t === 'segun' || block.t === 'mientras') return `${nombre} ${brief(block.txt)}`
  if (block.t === 'para' || block.t === 'paracada') return `${nombre} ${block.var}`
  // An empty count reads «repetir n veces».
  if (block.t === 'veces') return `repetir ${brief(block.txt, 8) || 'n'} veces`
  return block.t === 'funcion' ? `función ${block.nombre}` : nombre
}
