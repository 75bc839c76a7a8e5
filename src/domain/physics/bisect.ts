/** Where a condition that fails at `before` and holds at `after` begins to hold, to the last digit. */
export function bisect(holds: (x: number) => boolean, before: number, after: number): number {
  for (let halving = 0; halving < 200; halving++) {
    const middle = (before + after) / 2
    if (middle === before || middle === after) break
    if (holds(middle)) after = middle
    else before = middle
  }
  return after
}
