/** A variable's name as it is written by hand: lambda_0 is λ_0, and DeltaT ΔT. */
export function prettyVariableName(name: string): string {
  const { change, base, index } = parts(name)
  return (change && 'Δ') + (letterOf.get(base) ?? base) + (index && `_${index}`)
}

/** A variable's name in LaTeX: lambda_0 is \lambda_{0}. */
export function variableNameLatex(name: string): string {
  const { change, base, index } = parts(name)
  return (
    (change && '\\Delta ') +
    (letterOf.has(base) ? `\\${base}` : base) +
    (index && `_{${index.replaceAll('_', '\\_')}}`)
  )
}

const letters =
  'alpha α beta β gamma γ delta δ epsilon ε zeta ζ eta η theta θ iota ι kappa κ lambda λ mu μ nu ν xi ξ pi π ' +
  'rho ρ sigma σ tau τ upsilon υ phi φ chi χ psi ψ omega ω varepsilon ε varphi φ hbar ħ ' +
  'Gamma Γ Delta Δ Theta Θ Lambda Λ Xi Ξ Pi Π Sigma Σ Phi Φ Psi Ψ Omega Ω'

const letterOf = new Map(
  [...letters.matchAll(/(\S+) (\S+)/g)].map(([, name = '', sign = '']) => [name, sign]),
)

function parts(name: string) {
  const [, change = '', base = name, index = ''] =
    /^(Delta(?=[A-Za-z]))?([A-Za-z]+)(?:_(\w+))?$/.exec(name) ?? []
  return { change, base, index }
}
