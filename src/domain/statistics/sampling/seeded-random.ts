/** Uniform numbers in [0, 1), the same ones for the same seed: xoshiro128** (Blackman and Vigna 2018). */
export function seededRandom(seed: number): () => number {
  // The seed is spread by a second generator: neighbouring seeds must not give neighbouring numbers.
  let spread = seed >>> 0
  const word = () => {
    spread = (spread + 0x9e3779b9) >>> 0
    let z = Math.imul(spread ^ (spread >>> 16), 0x21f0aaad)
    z = Math.imul(z ^ (z >>> 15), 0x735a2d97)
    return (z ^ (z >>> 15)) >>> 0
  }
  let [a, b, c, d] = [word(), word(), word(), word()]
  const next = () => {
    const result = Math.imul(rotate(Math.imul(b, 5), 7), 9) >>> 0
    const shifted = b << 9
    c ^= a
    d ^= b
    b ^= c
    a ^= d
    c ^= shifted
    d = rotate(d, 11)
    return result
  }
  return () => ((next() >>> 5) * 2 ** 26 + (next() >>> 6)) / 2 ** 53
}

function rotate(x: number, by: number): number {
  return (x << by) | (x >>> (32 - by))
}
