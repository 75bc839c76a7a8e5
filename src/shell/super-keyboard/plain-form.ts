import { greekNames } from '../../engines/tree/names.ts'
import type { SuperKeyboardKey } from './keys.ts'

/** What a key writes into a field of plain text; undefined for what only a formula can show, as ∬ or an arrow over a letter. */
export function plainFormOf({ ascii, latex }: SuperKeyboardKey): string | undefined {
  if (ascii) return ascii
  const text = latex
    .replace(/^#[@?]/, '')
    .replace(/\^\{((?:\\prime)+)\}/, (_, primes: string) => "'".repeat(primes.length / 6))
    .replace(/\^\{(\w)\}/g, '^$1')
    .replace(/\\frac\{(\w+)\}\{(\w+)\}/, '$1/$2')
    .replace(/\\begin\{([pv])matrix\}/, (_, kind: string) => (kind === 'v' ? 'det([[' : '[['))
    .replace(/\\mathbb\{(\w)\}/, (_, letter: string) => SETS[letter] ?? letter)
    .replace(/\\(?:mathcal|operatorname)\{(\w+)\}/, '$1')
    .replace(/\\(?:left|right)(?![a-z])/g, '')
    .replace(/\\([{}])/g, '$1')
    .replace(/#.*/s, '') // from the first gap on, people write
    .replace(/\^\{/, '^(')
    .replace(/_\{$/, '_')
    .replace(/\\([a-zA-Z]+) ?/g, (command, name: string) => SIGNS.get(name) ?? command)
  return text && !text.includes('\\') ? text : undefined
}

const SETS: Record<string, string> = { N: 'ℕ', Z: 'ℤ', Q: 'ℚ', R: 'ℝ', C: 'ℂ', P: 'ℙ' }

const SIGNS: ReadonlyMap<string, string> = new Map([
  // θ comes before ϑ, which has the same name.
  ...[...greekNames].reverse().map(([letter, name]) => [name, letter] as const),
  ...(
    'notin ∉ subset ⊂ subseteq ⊆ supset ⊃ supseteq ⊇ setminus ∖ varnothing ∅ times × mid | ne ≠ approx ≈ equiv ≡ le ≤ ge ≥ ' +
    'propto ∝ sim ~ cong ≅ ll ≪ gg ≫ to → Rightarrow ⇒ Leftrightarrow ⇔ mapsto ↦ leftarrow ← circ ∘ mp ∓ angle ∠ ' +
    'nabla ∇ cdot · vartheta ϑ varphi φ varepsilon ε varrho ρ varsigma ς varpi ϖ'
  )
    .match(/\S+ \S+/g)!
    .map((pair) => pair.split(' ') as [string, string]),
])
