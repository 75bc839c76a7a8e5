/*
 * Edits one pipe point at a time through sliders. The point slider only selects; the other two
 * write a new node list to the settings and then refresh. A watcher on the lab runs `show`, which
 * puts the settings back into the sliders.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import { saidAs, unsaid } from '../../../../kit/frames/given.ts'
import { tgSlider } from '../../../../kit/frames/tool-parts.ts'
import type { Lab } from '../../kit/lab.ts'
import { withUnit } from '../../kit/stage/readings.ts'
import { along } from './pipe.ts'
import { type FIELDS, NODE } from './settings.ts'

/** Shapes the pipe without a pointer: the choice of a point, and its radius and height. */
export function pointControls(lab: Lab<typeof FIELDS>, refresh: () => void): HTMLElement[] {
  const { settings } = lab
  // Counts from 0, while the slider shows places from 1. It is held here and not in the settings.
  let chosen = 0
  function slider(key: 'r' | 'z', label: string, unit: string) {
    function reshape(value: number) {
      lab.assign({
        nodes: settings.nodes.map((node, at) => (at === chosen ? { ...node, [key]: value } : node)),
      })
      refresh()
    }
    const { min, max, reach } = NODE[key]
    return saidAs(tgSlider(label, 0, min, max, 0.1, reshape, withUnit(unit), undefined, reach), {
      name: key,
      // Reads out the value at every point, not just the chosen one.
      value: () => along(settings.nodes, (node) => formatDecimal(node[key]), unit),
    })
  }
  const [radius, height] = [slider('r', 'Radio r', 'cm'), slider('z', 'Altura z', 'm')]
  const point = tgSlider('Punto', 1, 1, settings.nodes.length, 1, (place) => {
    chosen = place - 1
    show()
  })
  function show() {
    const { nodes } = settings
    // The list may have shrunk: with the eighth point chosen and five left, index 7 becomes 4.
    // This must precede the reads of `nodes[chosen]` below.
    chosen = Math.min(chosen, nodes.length - 1)
    point.querySelector('input')!.max = String(nodes.length)
    point.set(chosen + 1)
    radius.set(nodes[chosen]!.r)
    height.set(nodes[chosen]!.z)
  }
  lab.watch(show)
  return [unsaid(point), radius, height]
}
