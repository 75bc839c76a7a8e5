/** RSA and Diffie–Hellman as a textbook has them: nothing is padded, nothing is random, nothing is secure. */
import { modPos, modPow } from '../../../domain/whole-numbers/modular.ts'
import { gcdBig } from '../../../engines/exact/divisors.ts'
import { bezoutText, extendedEuclid, modInverse } from '../arithmetic/euclid.ts'
import { IncompleteFactorization, primePowersOf } from '../arithmetic/factors.ts'
import { bitLength, lcmBig } from '../arithmetic/integers.ts'
import { isPrime } from '../arithmetic/primality.ts'
import { say } from '../arithmetic/writing.ts'
import { digitsOf } from './bases.ts'
import { fnv1a32 } from './checks.ts'

export type RsaKeys = Record<'p' | 'q' | 'n' | 'e' | 'd', bigint>

/** Without an exponent it takes 65537, or the least one that fits. */
export function rsaKeys(p: bigint, q: bigint, exponent?: bigint) {
  demandPrime(p, 'p')
  demandPrime(q, 'q')
  if (p === q) throw new Error('p y q deben ser distintos.')
  const [n, phi, lambda] = [p * q, (p - 1n) * (q - 1n), lcmBig(p - 1n, q - 1n)]
  const e = exponent ?? usualExponent(phi)
  if (e <= 1n || e >= phi) throw new Error(say`e debe cumplir 1 < e < φ(n) = ${phi}.`)
  const euclid = extendedEuclid(e, phi)
  if (euclid.gcd !== 1n) throw new Error(say`mcd(e, φ(n)) = ${euclid.gcd} ≠ 1: elige otro e.`)
  const d = modPos(euclid.s, phi)
  const steps = [
    say`1. Primos: p = ${p}, q = ${q}`,
    say`2. n = p·q = ${n}  (${bitLength(n)} bits)`,
    say`3. φ(n) = (p−1)(q−1) = ${p - 1n}·${q - 1n} = ${phi}`,
    say`4. e = ${e}: mcd(e, φ(n)) = 1 ✓`,
    say`5. d = e⁻¹ mod φ(n) por Euclides extendido: ${bezoutText(e, phi, euclid)} ⇒ d = ${d}`,
    say`6. Comprobación: e·d = ${e * d} ≡ ${(e * d) % phi} (mod φ(n))`,
    say`Clave pública (n, e) = (${n}, ${e});  clave privada d = ${d}`,
    say`(Con λ(n) = mcm(p−1, q−1) = ${lambda} el exponente mínimo sería ${d % lambda}.)`,
  ]
  return { p, q, n, phi, e, d, steps, euclid }
}

/** Encrypts with e, decrypts with d. A number outside 0 … n − 1 would not come back. */
export function rsaPower(block: bigint, exponent: bigint, n: bigint): bigint {
  if (block < 0n || block >= n) throw new Error(say`${block} no está entre 0 y n − 1 = ${n - 1n}.`)
  return modPow(block, exponent, n)
}

/** The decryption of one number, directly and by the Chinese remainder theorem. */
export function rsaDecryptCrt(c: bigint, { p, q, n, d }: RsaKeys): { m: bigint; steps: string[] } {
  const m = rsaPower(c, d, n)
  // Only the prime 2 leaves a remainder of 0, and c⁰ = 1 would be wrong for an even c.
  const [dp, dq] = [d % (p - 1n) || p - 1n, d % (q - 1n) || q - 1n]
  const remark = p === 2n || q === 2n ? ' (con el primo 2, el resto 0 se cambia por 1)' : ''
  const [mp, mq, qInverse] = [modPow(c, dp, p), modPow(c, dq, q), modInverse(q, p)!]
  const h = modPos((mp - mq) * qInverse, p)
  const joined = mq + h * q
  const steps = [
    say`m = c^d mod n = ${c}^${d} mod ${n} = ${m}`,
    say`Con TCR: d_p = d mod (p−1) = ${dp}, d_q = d mod (q−1) = ${dq}${remark}`,
    say`m_p = c^d_p mod p = ${mp},  m_q = c^d_q mod q = ${mq}`,
    say`q⁻¹ mod p = ${qInverse};  h = q⁻¹(m_p − m_q) mod p = ${h};  m = m_q + h·q = ${joined} ${joined === m ? '✓' : '✗'}`,
  ]
  return { m, steps }
}

export function rsaSignDemo(message: string, { n, e, d }: RsaKeys) {
  const hash = BigInt(fnv1a32(message).hash)
  const h = hash % n
  const signature = modPow(h, d, n)
  const check = modPow(signature, e, n)
  const valid = check === h
  const steps = [
    say`H(mensaje) = 0x${digitsOf(hash, 16)} = ${hash};  h = H mod n = ${h}`,
    say`Firma: s = h^d mod n = ${signature}`,
    say`Verificación con la clave pública: s^e mod n = ${check} ${valid ? '= h ✓ firma válida' : '≠ h ✗'}`,
  ]
  return { signature, valid, steps }
}

/** How many bytes of a text go into one number below n. */
export function blockSize(n: bigint): number {
  if (n < 256n) throw new Error(say`Con n = ${n} no cabe un byte: para un texto hace falta n ≥ 256.`)
  return Math.floor((bitLength(n) - 1) / 8)
}

/** The UTF-8 bytes of a text in blocks, the first byte of each being its most significant. */
export function textToBlocks(text: string, n: bigint): bigint[] {
  const size = blockSize(n)
  const bytes = [...new TextEncoder().encode(text)]
  return Array.from({ length: Math.ceil(bytes.length / size) }, (_, at) =>
    bytes.slice(at * size, (at + 1) * size).reduce((block, byte) => block * 256n + BigInt(byte), 0n),
  )
}

/** Undefined where the blocks spell no text. */
export function blocksToText(blocks: readonly bigint[], n: bigint): string | undefined {
  const size = blockSize(n)
  if (blocks.some((block) => bitLength(block) > 8 * size)) return undefined
  const bytes = blocks.flatMap((block, at) => {
    const length = at < blocks.length - 1 ? size : Math.max(1, Math.ceil(bitLength(block) / 8))
    return Array.from({ length }, (_, i) => Number((block >> BigInt(8 * (length - 1 - i))) & 255n))
  })
  try {
    const text = new TextDecoder('utf-8', { fatal: true }).decode(Uint8Array.from(bytes))
    return /[^\P{Cc}\n\r\t]/u.test(text) ? undefined : text
  } catch {
    return undefined
  }
}

export function diffieHellmanDemo(p: bigint, g: bigint, a: bigint, b: bigint) {
  demandPrime(p, 'p')
  if (g <= 1n || g >= p) throw new Error('g debe cumplir 1 < g < p.')
  if (a < 1n || b < 1n) throw new Error('Los secretos deben ser positivos.')
  const [A, B] = [modPow(g, a, p), modPow(g, b, p)]
  const [KA, KB] = [modPow(B, a, p), modPow(A, b, p)]
  const steps = [
    say`Público: p = ${p}, g = ${g}${rootRemark(g, p)}`,
    say`Ana elige a = ${a} y envía A = g^a mod p = ${A}`,
    say`Beto elige b = ${b} y envía B = g^b mod p = ${B}`,
    say`Ana calcula K = B^a mod p = ${KA}`,
    say`Beto calcula K = A^b mod p = ${KB}`,
    KA === KB ? say`Secreto compartido: K = g^(ab) mod p = ${KA} ✓` : 'Error: las claves no coinciden.',
  ]
  return { A, B, KA, steps }
}

function demandPrime(n: bigint, name: string) {
  if (!isPrime(n)) throw new Error(say`${name} = ${n} no es primo.`)
}

function usualExponent(phi: bigint): bigint {
  if (phi > 65537n && phi % 65537n) return 65537n
  let e = 3n
  while (gcdBig(e, phi) !== 1n) e += 2n
  return e
}

/** Whether g generates the whole group; nothing is said without all the primes of p − 1. */
function rootRemark(g: bigint, p: bigint): string {
  if (p >= 10n ** 30n) return ''
  try {
    const isRoot = primePowersOf(p - 1n).every(([q]) => modPow(g, (p - 1n) / q, p) !== 1n)
    return isRoot ? ' (raíz primitiva ✓)' : ' (no es raíz primitiva: el grupo es más pequeño)'
  } catch (error) {
    if (error instanceof IncompleteFactorization) return ''
    throw error
  }
}
