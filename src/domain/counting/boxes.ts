/*
 * Counts the ways to put n objects into k boxes and explains the result. The three choices
 * (objects, boxes, rule) are checked and normalised first, then they index a nested table whose
 * entry supplies the counting function, the formula, its version with numbers and the reason. The
 * counting itself is left to the exact engine; the table only maps each case to the right call and
 * guards the edge cases with no objects or no boxes.
 */
import {
  CombinatoricsError,
  combinations,
  factorial,
  integerPartitions,
  setPartitions,
  setPartitionsUpTo,
  variations,
} from '../../engines/exact/counts.ts'
import { COUNT_LIMITS, readCountInteger, type WholeInput } from './inputs.ts'
import { bigIntLatex } from './numbers.ts'
import { resultStep, step, type WholeCount } from './result.ts'

type BoxRule = 'any' | 'atLeastOne' | 'atMostOne'

/**
 * Plain strings, because `readBoxKinds` does the narrowing to the known kinds and rules.
 */
export interface BoxFields {
  /** Anything but `identical` means that they can be told apart. */
  objects?: string
  boxes?: string
  /**
   * Left out, it means `any`; a value that is not a key of `RULES` is refused.
   */
  rule?: string
}

/**
 * Serves twice: its keys decide which rules are accepted, and its texts go into the description of
 * the case.
 */
const RULES: Record<BoxRule, string> = {
  any: 'sin restricción',
  atLeastOne: 'ninguna caja vacía',
  atMostOne: 'como mucho 1 por caja',
}

type Kind = 'distinct' | 'identical'

/**
 * One cell of the table. `formula` and `substituted` must describe the same expression that
 * `count` evaluates, since the steps show them side by side with the value.
 */
interface BoxCase {
  count(n: bigint, k: bigint): bigint
  formula: string
  substituted(n: bigint, k: bigint): string
  why: string
}

/**
 * Takes letters as well as numbers, so the same helper writes the general formula and the
 * substituted one.
 */
const group = (above: unknown, below: unknown) => `\\left\\{{${above} \\atop ${below}}\\right\\}`
/**
 * With identical boxes and at most one object in each, there is one way if the objects fit and
 * none otherwise: 2 objects in 3 boxes give 1, 3 in 2 give 0.
 */
const fits = (n: bigint, k: bigint) => (n <= k ? 1n : 0n)

/** The twelve ways to put n objects into k boxes: objects, then boxes, then the rule. */
const CASES: Record<Kind, Record<Kind, Record<BoxRule, BoxCase>>> = {
  distinct: {
    distinct: {
      any: {
        // No objects give 1 even without boxes, as 0n ** 0n is 1n; objects without boxes give 0.
        count: (n, k) => k ** n,
        formula: 'k^n',
        substituted: (n, k) => `${k}^{${n}}`,
        why: 'Cada objeto elige su caja libremente: k opciones para cada uno de los n objetos (es VR(k, n)).',
      },
      atMostOne: {
        // The arguments swap places: boxes are chosen for the objects, so k is the supply and n
        // the length of the selection.
        count: (n, k) => variations(k, n),
        formula: 'V_{k,n} = \\frac{k!}{(k-n)!}',
        substituted: (n, k) => `V_{${k},${n}}`,
        why: 'Cada objeto va a una caja distinta: es ordenar n de las k cajas (funciones inyectivas).',
      },
      atLeastOne: {
        // For 5 objects in 3 boxes this is 3! · 25 = 150.
        count: (n, k) => factorial(k) * setPartitions(n, k),
        formula: `k!${group('n', 'k')}`,
        substituted: (n, k) => `${k}!\\cdot${group(n, k)}`,
        why: 'Se forman k bloques no vacíos (Stirling de 2.ª especie) y se asignan a las k cajas distintas de k! maneras (funciones sobreyectivas).',
      },
    },
    identical: {
      any: {
        count: setPartitionsUpTo,
        formula: `\\sum_{j=0}^{k}${group('n', 'j')}`,
        substituted: (n, k) => `\\sum_{j=0}^{${k}}${group(n, 'j')}`,
        why: 'Particiones del conjunto de objetos en, como mucho, k bloques (las cajas vacías no se distinguen).',
      },
      atMostOne: {
        count: fits,
        formula: '[\\,n \\le k\\,]',
        substituted: (n, k) => `[\\,${n} \\le ${k}\\,]`,
        why: 'Si caben, solo hay una forma: cada objeto solo en una caja (las cajas son iguales).',
      },
      atLeastOne: {
        count: setPartitions,
        formula: group('n', 'k'),
        substituted: group,
        why: 'Exactamente k bloques no vacíos: número de Stirling de 2.ª especie.',
      },
    },
  },
  identical: {
    distinct: {
      any: {
        // Without boxes the upper number would be n − 1, which is −1 for n = 0, so that case is
        // decided apart: 1 way for no objects, 0 otherwise. With n = 4 and k = 2 it is C(5, 4) =
        // 5.
        count: (n, k) => (k === 0n ? fits(n, 0n) : combinations(n + k - 1n, n)),
        formula: 'CR_{k,n} = \\binom{n+k-1}{n}',
        substituted: (n, k) => `\\binom{${n + k - 1n}}{${n}}`,
        why: 'Barras y estrellas: n estrellas (objetos) y k − 1 barras (separadores de cajas).',
      },
      atMostOne: {
        count: (n, k) => combinations(k, n),
        formula: '\\binom{k}{n}',
        substituted: (n, k) => `\\binom{${k}}{${n}}`,
        why: 'Solo importa qué n cajas quedan ocupadas.',
      },
      atLeastOne: {
        // Handles no boxes and too few objects before the formula, whose lower number would be −1
        // for k = 0. Both empty gives 1; 5 objects in 3 boxes give C(4, 2) = 6.
        count: (n, k) => (k === 0n || n < k ? (n === k ? 1n : 0n) : combinations(n - 1n, k - 1n)),
        formula: '\\binom{n-1}{k-1}',
        substituted: (n, k) => `\\binom{${n - 1n}}{${k - 1n}}`,
        why: 'Se pone un objeto en cada caja y se reparten los n − k restantes libremente; equivale a elegir k − 1 de los n − 1 huecos entre objetos.',
      },
    },
    identical: {
      any: {
        // Adding 1 to each of the k parts, empty ones included, turns "at most k parts of n" into
        // "exactly k parts of n + k". For n = 4 and k = 2, the sums 4+0, 3+1 and 2+2 become 5+1,
        // 4+2 and 3+3, so the count is 3.
        count: (n, k) => integerPartitions(n + k, k),
        formula: '\\sum_{j=0}^{k} p(n, j)',
        substituted: (n, k) => `\\sum_{j=0}^{${k}} p(${n}, j)`,
        why: 'Particiones del entero n en, como mucho, k partes.',
      },
      atMostOne: {
        count: fits,
        formula: '[\\,n \\le k\\,]',
        substituted: (n, k) => `[\\,${n} \\le ${k}\\,]`,
        why: 'Objetos y cajas iguales: si caben, una sola forma.',
      },
      atLeastOne: {
        count: (n, k) => integerPartitions(n, k),
        formula: 'p(n, k)',
        substituted: (n, k) => `p(${n}, ${k})`,
        why: 'Particiones del entero n en exactamente k partes positivas.',
      },
    },
  },
}

/** How the objects, the boxes and the rule are meant, for counting and for listing alike. */
export function readBoxKinds({ objects, boxes, rule = 'any' }: BoxFields) {
  // Checks own keys only, so an inherited name such as `constructor` is not taken for a rule. The
  // cast to `BoxRule` below depends on this check.
  if (!Object.hasOwn(RULES, rule)) throw new CombinatoricsError('Regla de reparto desconocida.')
  const kind = (value?: string): Kind => (value === 'identical' ? 'identical' : 'distinct')
  return { objects: kind(objects), boxes: kind(boxes), rule: rule as BoxRule }
}

export function countBoxes(nInput: WholeInput, kInput: WholeInput, fields: BoxFields): WholeCount {
  // One limit holds for both numbers.
  const max = COUNT_LIMITS.table
  const n = readCountInteger(nInput, 'n (objetos)', { max })
  const k = readCountInteger(kInput, 'k (cajas)', { max })
  const { objects, boxes, rule } = readBoxKinds(fields)
  const { count, formula, substituted, why } = CASES[objects][boxes][rule]
  const value = count(n, k)
  const label = substituted(n, k)
  // Stems that take a Spanish ending by gender: "objetos distintos" but "cajas distintas", and
  // "iguales" for both.
  const described = { distinct: 'distint', identical: 'igual' }
  const meaning = [
    `objetos ${described[objects]}${objects === 'distinct' ? 'os' : 'es'}`,
    `cajas ${described[boxes]}${boxes === 'distinct' ? 'as' : 'es'}`,
    RULES[rule],
  ].join(', ')
  return {
    value,
    latexFormula: formula,
    latexSubstituted: `${label} = ${bigIntLatex(value)}`,
    steps: [
      step(
        'Caso',
        `\\text{${meaning}}`,
        'Hay 12 casos según si se distinguen los objetos, las cajas y la restricción por caja.',
      ),
      step('Fórmula', formula, why),
      step('Sustitución', label),
      resultStep(label, value),
    ],
  }
}
