/**
 * Gives the focus to the next field, or to the previous one, past the ends too; without one that has it, to the first
 * or the last. Fields that are hidden or disabled are passed over; false when there is none.
 */
export function cycleFocus(fields: readonly HTMLElement[], direction: 1 | -1): boolean {
  const reachable = fields.filter((field) => field.getClientRects().length && !field.matches(':disabled'))
  const at = reachable.indexOf(document.activeElement as HTMLElement)
  const next = at < 0 && direction < 0 ? reachable.at(-1) : reachable.at((at + direction) % reachable.length)
  if (!next) return false
  next.focus()
  next.scrollIntoView({ block: 'nearest' })
  return true
}
