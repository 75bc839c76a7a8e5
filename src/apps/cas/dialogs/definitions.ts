/*
 * Turns the user's definitions into entries of the shared list overlay and leaves picking and
 * removing to the caller's callbacks.
 */
import type { CasDefinition } from '../../../engines/engine.ts'
import { headOf } from '../../../engines/text/values-told.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import type { OverlayStack } from '../../../shell/overlays.ts'
import { CasListOverlay } from './list-overlay.ts'

/** What the user has defined: picking a name writes it into the input line. */
export function openDefinitions(
  overlays: OverlayStack,
  definitions: () => readonly CasDefinition[],
  {
    onPick,
    onRemove,
  }: { onPick(definition: CasDefinition): void; onRemove(definition: CasDefinition): void },
) {
  CasListOverlay(overlays, {
    title: 'Definiciones',
    empty: 'Todavía no has definido nada. Escribe por ejemplo f(x) := x^2 + 1, o a := 3.',
    // Read anew whenever the list is drawn, which happens right after a removal, so `onRemove`
    // must have changed what `definitions` returns by the time it comes back.
    items: () =>
      definitions().map((definition) => ({
        label: headOf(definition),
        hint: withGreekSigns(`= ${definition.body}`),
        pick: () => onPick(definition),
        remove: () => onRemove(definition),
      })),
  })
}
