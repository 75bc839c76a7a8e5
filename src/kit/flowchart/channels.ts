/** The part of an arrow that runs sideways between two rows: down at `from`, across, and down again at `to`. */
export interface Crossing {
  /** The row that it runs under; −1 is above all. */
  gap: number
  from: number
  to: number
  /** Arrows to one target may run together; others would seem to join. */
  target: object
  /** Counted from the top of the gap. */
  track: number
}

/** Gives each crossing a track that it shares with none that it could be taken for. Tells how many each gap has. */
export function assignTracks(crossings: Crossing[]): Map<number, number> {
  const counts = new Map<number, number>()
  const sideways = crossings.filter(({ from, to }) => Math.abs(from - to) > 1)
  for (const gap of new Set(sideways.map((crossing) => crossing.gap))) {
    const placed: Crossing[] = []
    for (const crossing of fromTop(sideways.filter((other) => other.gap === gap))) {
      const above = placed.filter((other) => mayBeConfused(crossing, other))
      crossing.track = Math.max(0, ...above.map(({ track }) => track + 1))
      placed.push(crossing)
    }
    counts.set(gap, 1 + Math.max(...placed.map(({ track }) => track)))
  }
  return counts
}

/** Two lines nearer than this look like one. */
const NEAR = 6

const mayBeConfused = (a: Crossing, b: Crossing) =>
  a.target !== b.target &&
  Math.min(a.from, a.to) < Math.max(b.from, b.to) + NEAR &&
  Math.min(b.from, b.to) < Math.max(a.from, a.to) + NEAR &&
  // The two ways out of one box part at once.
  !(a.from === b.from && (a.to - a.from) * (b.to - b.from) < 0)

/** In an order in which few of them cut through each other, and no end of one lies on the beginning of another. */
function fromTop(crossings: Crossing[]): Crossing[] {
  const waiting = new Set(crossings)
  const order: Crossing[] = []
  while (waiting.size) {
    const all = [...waiting]
    const isFree = (one: Crossing) =>
      all.every(
        (other) => other === one || !mayBeConfused(one, other) || cuts(one, other) <= cuts(other, one),
      )
    const next = all.find(isFree) ?? all[0]!
    waiting.delete(next)
    order.push(next)
  }
  return order
}

/** What it costs to have one crossing above the other. */
function cuts(above: Crossing, below: Crossing): number {
  const isInside = (x: number, { from, to }: Crossing) => x > Math.min(from, to) && x < Math.max(from, to)
  return (
    Number(isInside(below.from, above)) +
    Number(isInside(above.to, below)) +
    10 * Number(Math.abs(above.to - below.from) < NEAR)
  )
}
