/** `'alpha α beta β'` as a map of names to signs. */
const table = (pairs: string) =>
  new Map([...pairs.matchAll(/(\S+) (\S+)/g)].map(([, name, sign]) => [name!, sign!]))

export const FUNCTIONS = new Set(
  'sin sen cos tan cot sec csc arcsin arccos arctan sinh cosh tanh ln log exp det max min arg gcd Re Im'.split(
    ' ',
  ),
)

/** Slanted, like Latin variables. */
export const GREEK = table(`alpha α beta β gamma γ delta δ epsilon ϵ varepsilon ε zeta ζ eta η theta θ kappa κ
  lambda λ mu μ nu ν xi ξ pi π rho ρ sigma σ tau τ phi ϕ varphi φ chi χ psi ψ omega ω
  iota ι upsilon υ vartheta ϑ varrho ϱ varsigma ς varpi ϖ`)

export const UPRIGHT =
  table(`Gamma Γ Delta Δ Theta Θ Lambda Λ Xi Ξ Pi Π Sigma Σ Phi Φ Psi Ψ Omega Ω infty ∞ partial ∂
  nabla ∇ ldots … dots … cdots ⋯ vdots ⋮ prime ′ circ ∘ angle ∠ neg ¬ lnot ¬ emptyset ∅ forall ∀ exists ∃ hbar ℏ
  ell ℓ langle ⟨ rangle ⟩ lvert | rvert | | ∥ lfloor ⌊ rfloor ⌋ checkmark ✓ { { } } % % $ $
  ddots ⋱ Vert ∥ Upsilon Υ`)

export const OPERATORS =
  table(`times × cdot ⋅ div ÷ pm ± mp ∓ cap ∩ cup ∪ land ∧ wedge ∧ lor ∨ vee ∨ setminus ∖
  to → rightarrow → leftarrow ← leftrightarrow ↔ Rightarrow ⇒ implies ⇒ Leftrightarrow ⇔ iff ⇔ mapsto ↦ le ≤ leq ≤
  ge ≥ geq ≥ ne ≠ neq ≠ approx ≈ equiv ≡ sim ∼ propto ∝ in ∈ subset ⊂ subseteq ⊆ perp ⊥ parallel ∥ mid ∣ coloneq :=`)

/** The room on each side of an operator, in ems: a relation stands freer than a sum. */
export const operatorSpacing = (sign: string): number => ('+−×⋅÷±∓∩∪∧∨∖'.includes(sign) ? 0.22 : 0.28)

export const BIG_OPERATORS = table('int ∫ iint ∬ iiint ∭ oint ∮ sum ∑ prod ∏')

/** A bar is a rule, as long as what it covers. */
export const ACCENTS = table('vec → hat ˆ dot ˙ ddot ¨ tilde ˜ bar ‾ overline ‾')

/** Ems. */
export const SPACES = new Map(
  Object.entries({ quad: 1, qquad: 2, ';': 0.28, ' ': 0.28, ':': 0.22, ',': 0.17, '!': 0, displaystyle: 0 }),
)

/** The delimiters round each kind of matrix. */
export const ENVIRONMENTS = table('pmatrix () bmatrix [] vmatrix || Bmatrix {} cases {. matrix ..')
