/** The counting notations of school: what each counts, how it is written, and in which order its groupings are listed. */
export const COUNT_DEFINITIONS = {
  C: {
    name: 'Combinaciones (sin repetición)',
    formula: 'C_{m,n} = \\binom{m}{n} = \\frac{m!}{(m-n)!\\cdot n!}',
    why: 'Grupos de n elementos distintos elegidos entre m: no importa el orden y no se repite.',
    order: 'Cada grupo con sus elementos en el orden del conjunto; los grupos en orden lexicográfico.',
    // An array inside a template string is joined with commas, so the numbers 5 and 2 come out as
    // C_{5,2}.
    tex: (args) => `C_{${args}}`,
  },
  binom: {
    name: 'Coeficiente binomial',
    formula: '\\binom{m}{n} = \\frac{m!}{(m-n)!\\cdot n!}',
    why: 'Número de grupos de n elementos que se pueden elegir entre m (es C_{m,n}); también es el coeficiente de a^{m−n}b^{n} en (a + b)^{m}.',
    order: 'Igual que las combinaciones: grupos en orden lexicográfico.',
    // Here the two numbers go into separate braces, so they are taken apart instead of being
    // joined.
    tex: ([m, n]) => `\\binom{${m}}{${n}}`,
  },
  V: {
    name: 'Variaciones (sin repetición)',
    formula: 'V_{m,n} = \\frac{m!}{(m-n)!}',
    why: 'Listas ordenadas de n elementos distintos tomados de m: importa el orden y no se repite.',
    order: 'Cada combinación, en orden, seguida de todas sus ordenaciones.',
    tex: (args) => `V_{${args}}`,
  },
  P: {
    name: 'Permutaciones',
    formula: 'P_{n} = n!',
    why: 'Todas las formas de ordenar n elementos distintos (es V_{n,n}).',
    order: 'En orden lexicográfico según el orden del conjunto.',
    // With a single argument there is no comma to join: 4 gives P_{4}.
    tex: (args) => `P_{${args}}`,
  },
  CR: {
    name: 'Combinaciones con repetición',
    formula: 'CR_{m,n} = \\binom{m+n-1}{n} = \\frac{(m+n-1)!}{(m-1)!\\cdot n!}',
    why: 'Grupos de n elementos de m tipos: no importa el orden y cada tipo se puede repetir.',
    order: 'Grupos no decrecientes (según el orden del conjunto), en orden lexicográfico.',
    tex: (args) => `CR_{${args}}`,
  },
  VR: {
    name: 'Variaciones con repetición',
    formula: 'VR_{m,n} = m^{n}',
    why: 'Listas ordenadas de n elementos de m tipos: importa el orden y se puede repetir.',
    order: 'Como un contador: la última posición cambia primero.',
    tex: (args) => `VR_{${args}}`,
  },
  PR: {
    name: 'Permutaciones con repetición',
    formula: 'P_{n}^{a,b,c,\\ldots} = \\frac{n!}{a!\\cdot b!\\cdot c!\\cdots},\\quad a+b+c+\\cdots = n',
    why: 'Ordenaciones de n elementos en las que uno se repite a veces, otro b veces…: intercambiar elementos iguales no da una ordenación nueva.',
    order: 'Sin repetir ordenaciones (los elementos iguales no se distinguen), en orden lexicográfico.',
    // The one notation that uses the superscript: 4 with 2, 1, 1 gives P_{4}^{2,1,1}.
    tex: (args, sup) => `P_{${args}}^{${sup}}`,
  },
  PC: {
    name: 'Permutaciones circulares',
    formula: 'PC_{n} = \\frac{P_{n}}{n} = (n-1)!',
    why: 'Ordenaciones alrededor de una mesa redonda: girar a todos no cambia la disposición. La imagen en el espejo sí cuenta como distinta.',
    order: 'Se fija el primer elemento y se ordenan los demás: cada disposición sale una sola vez.',
    tex: (args) => `PC_{${args}}`,
  },
} satisfies Record<string, CountDefinition>

/**
 * Taken from the keys of the table, so a new entry here makes `COUNTS` in count.ts fail to
 * type-check until it has a counter. The `default` branch of `substituted` gives no such warning.
 */
export type CountKind = keyof typeof COUNT_DEFINITIONS

/**
 * The table is checked against this with `satisfies` and not with an annotation, which would widen
 * the keys to string and leave `CountKind` useless.
 */
interface CountDefinition {
  /**
   * Serves as the title of the definition step and also as the start of the messages about
   * negative numbers.
   */
  name: string
  /**
   * LaTeX, as are the strings that `tex` returns, because both end up in the formula of a step.
   */
  formula: string
  why: string
  order: string
  /**
   * The superscript is optional because just one kind has it; `notation` passes a list in any
   * case, empty by default.
   */
  tex(args: readonly string[], sup?: readonly string[]): string
}

/**
 * The cast gives all entries one common signature; without it each `tex` keeps its own type, and
 * that of PR insists on the superscript. Everything goes through `String`, so the exact counts can
 * pass bigints and the formulas in letters can pass LaTeX.
 */
export const notation = (kind: CountKind, args: readonly unknown[], sup: readonly unknown[] = []): string =>
  (COUNT_DEFINITIONS[kind] as CountDefinition).tex(args.map(String), sup.map(String))
