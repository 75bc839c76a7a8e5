/*
 * Ties the slider of g to a list of places through the one setting `g`, so neither control needs
 * to know of the other.
 */
import { GRAVITY_PLACES } from '../../../domain/physics/gravity.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { tgRow, tgSelect } from '../../../kit/frames/tool-parts.ts'
import type { Controls } from './controls.ts'
import type { Ranged } from './fields.ts'

/** The slider of g and the list "Lugar", each following the other. */
export function gravityControls(
  lab: Pick<Controls<{ g: Ranged }>, 'slider' | 'assign' | 'watch'> & { settings: { g: number } },
  onChange: () => void,
): HTMLElement {
  const places = GRAVITY_PLACES.map(({ name, g }) => [String(g), name] as const)
  const list = tgSelect<string>('Lugar', [...places, ['', 'Otro']], '', (g) => {
    if (!g) return
    lab.assign({ g: Number(g) })
    onChange()
  })
  // Runs after slider moves too: a g that equals no place's value shows «Otro», whose empty value
  // changes nothing when chosen.
  lab.watch(() => list.set(places.find(([g]) => Number(g) === lab.settings.g)?.[0] ?? ''))
  return tgRow(lab.slider('g', 'g (m/s²)', onChange), unsaid(list))
}
