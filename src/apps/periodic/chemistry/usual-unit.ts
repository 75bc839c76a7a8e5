import { optional } from '../../../kit/frames/optional.ts'
import { follow, isFollower, isTravelling } from '../../../shell/undo/typing.ts'
import { isWrittenOver } from '../../../shell/writing/field.ts'
import { setControl } from '../controls.ts'

/**
 * A unit that was chosen stays beside other amounts as long as `isUsual` says that exercises give them in it: behind 25 °C, 298 are
 * kelvins. Whoever chooses it beside an amount that it doesn't suit means the next one.
 */
export function keepWhileUsual(
  unit: HTMLSelectElement,
  amount: HTMLInputElement,
  isUsual: (unit: string) => boolean,
): void {
  const first = unit.options[0]!.value
  let chosen = unit.value
  let isForNext = false
  unit.addEventListener('change', () => {
    if (isFollower) return
    chosen = unit.value
    isForNext = !amount.value || !isUsual(chosen)
  })
  amount.addEventListener('beforeinput', () => {
    if (amount.value && isWrittenOver(amount) && isUsual(chosen)) isForNext = false
  })
  amount.addEventListener(
    'input',
    () => {
      const meant = isForNext || isUsual(chosen) ? chosen : first
      if (isTravelling || unit.value === meant) return
      // Some do mean the other one: from now on the first is said, too.
      optional(unit, ' ')
      follow(amount, unit as Element as HTMLInputElement, () => setControl(unit, meant))
    },
    true,
  )
}
