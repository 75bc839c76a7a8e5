/** a(n + 1): a letter, and what stands in brackets after it. */
const CALL = /(?<![A-Za-z_])([A-Za-z])\s*\(([^()=;]*)\)/g
const WORDS = /\\?[A-Za-z]\w*/g

interface Sequence {
  name: string
  /** How the line was read, where it could mean something else. */
  notes: string[]
}

/**
 * The sequence whose recurrence a line is, typed or as LaTeX: its terms are no products. Nobody multiplies by (n): beside
 * a(n), a(n + 1) is a term, too. a(n + 1) = a(n − 1) + 6 may be about products, and m(x + 1) = m(x − 1) + 6 is.
 */
export function sequenceIn(line: string): Sequence | undefined {
  const plain = line.replace(/\\(?:left|right)/g, '')
  for (const equation of plain.split(/;|,(?!\d)/)) {
    const calls = equation.includes('=') ? [...equation.matchAll(CALL)] : []
    for (const name of new Set(calls.map(([, name]) => name!))) {
      const inside = calls.flatMap((call) => (call[1] === name ? call[2]!.replace(/\s/g, '') : []))
      const places = [...new Set(inside)]
      const alone = places.find((place) => /^[a-z]$/.test(place))
      const index = alone ?? /^([nk])[-−+]\d+(?: \1[-−+]\d+)+$/.exec(places.join(' '))?.[1]
      const other = places.find((place) => place !== index && place.match(WORDS)?.includes(index!))
      // In 12P(x) + 5P(x + 1) = P(x + 2) they are permutations.
      if (!index || !other || index === name || /P[xyz]/.test(name + index)) continue
      const isClear = alone && /[ijkmnt]/.test(alone) && !/P[^t]/.test(name + index)
      const meant =
        name === 'P'
          ? `Las permutaciones se escriben (${other})!`
          : `Un producto se escribe ${name}·(${other})`
      const note = `${name} se lee como una sucesión, con ${index} entero. ${meant}.`
      return { name, notes: isClear ? [] : [note] }
    }
  }
  return undefined
}
