import { modPos, modPow } from '../../../domain/whole-numbers/modular.ts'
import { divideOut } from './integers.ts'
import { say, Trace } from './writing.ts'

/** (a/n) by quadratic reciprocity: 1, −1 or 0. */
export function jacobiSymbol(a: bigint, modulus: bigint): { value: number; steps: string[] } {
  if (modulus <= 0n || modulus % 2n === 0n) throw new Error('El símbolo de Jacobi requiere n impar positivo.')
  const trace = new Trace()
  let [r, n] = [modPos(a, modulus), modulus]
  let negative = false
  const sign = () => (negative ? '−' : '+')
  if (r !== a) trace.add(() => say`(${a}/${n}) = (${r}/${n}) reduciendo a mod n`)
  while (r) {
    const { rest, times } = divideOut(r, 2n)
    if (times) {
      const t = n % 8n
      const two = t === 1n || t === 7n ? '+1' : '−1'
      if (times % 2 && two === '−1') negative = !negative
      trace.add(
        () =>
          say`Sacar 2^${times}: (2/${n}) = ${two} (n ≡ ${t} mod 8) ⇒ signo ${sign()}, queda (${rest}/${n})`,
      )
    }
    const flips = rest % 4n === 3n && n % 4n === 3n
    if (flips) negative = !negative
    const remark = flips ? ' cambia el signo (ambos ≡ 3 mod 4)' : ''
    trace.add(() => say`Reciprocidad: (${rest}/${n}) → (${n}/${rest})${remark} ⇒ signo ${sign()}`)
    ;[r, n] = [n % rest, rest]
    if (r) trace.add(() => say`Reducir: (${r}/${n})`)
  }
  if (n !== 1n) return { value: 0, steps: [...trace.lines, 'mcd ≠ 1 ⇒ 0'] }
  return { value: negative ? -1 : 1, steps: [...trace.lines, `Resultado: ${sign()}1`] }
}

/** For an odd prime p: 1 when a is a square, p − 1 when it is none, 0 when p divides it. */
export const eulerCriterion = (a: bigint, p: bigint): bigint => modPow(a, (p - 1n) / 2n, p)

/** The smaller square root of a modulo an odd prime; null when there is none. */
export function tonelliShanks(a: bigint, p: bigint): bigint | null {
  if (a % p === 0n) return 0n
  if (eulerCriterion(a, p) !== 1n) return null
  const { rest: q, times: s } = divideOut(p - 1n, 2n)
  let z = 2n
  while (eulerCriterion(z, p) === 1n) z++
  let [M, c, t, root] = [s, modPow(z, q, p), modPow(a, q, p), modPow(a, (q + 1n) / 2n, p)]
  while (t !== 1n) {
    let i = 0
    for (let square = t; square !== 1n; i++) square = (square * square) % p
    const b = modPow(c, 1n << BigInt(M - i - 1), p)
    ;[M, c, t, root] = [i, (b * b) % p, (t * b * b) % p, (root * b) % p]
  }
  return 2n * root < p ? root : p - root
}

/** The squares other than 0 modulo a small odd prime, in rising order. */
export const quadraticResidues = (p: number): number[] =>
  Array.from({ length: (p - 1) / 2 }, (_, i) => (i + 1) ** 2 % p).sort((a, b) => a - b)
