/*
 * Declares two form tools for studying a function: the complete analysis of a formula and the
 * study of a function given in pieces. The first only names its request in sub, while the second
 * has its own run, because its texts hold lists. Example rows follow the order of the fields after
 * their caption.
 */
import { optionsOf } from '../../../kit/frames/controls.ts'
import { formTool } from '../tools/form-tool.ts'
import {
  asFormula,
  asList,
  asNumber,
  asPieces,
  asSide,
  optional,
  splitSemicolonList,
} from '../tools/reading.ts'
import { runCalcLab } from '../tools/requests.ts'

/**
 * Spread into both ends of the interval so that a blank reads the same in each. Examples without
 * an interval pass two blanks, since the fields default to −2 and 3.
 */
const INTERVAL_END = { empty: 'sin intervalo' } as const

export const FUNCTION_TOOLS = [
  formTool('Análisis completo de f(x)', {
    id: 'analyze',
    label: 'Análisis completo',
    sub: 'analyze',
    help: 'Dominio, rango, cortes, simetría, asíntotas, monotonía (tabla de signos), extremos, concavidad, inflexiones y bosquejo. Con [a, b] da también los extremos absolutos.',
    fields: [
      { key: 'expr', label: 'f(x) =', def: 'x^3-3x', w: 'f', read: asFormula('x') },
      { key: 'ia', label: 'a', def: '-2', w: 's', read: optional(asNumber), ...INTERVAL_END },
      { key: 'ib', label: 'b', def: '3', w: 's', read: optional(asNumber), ...INTERVAL_END },
    ],
    toggles: optionsOf({ d1: "f'", d2: "f''" }),
    examples: [
      ['x³ − 3x', 'x^3-3x', '-2', '3'],
      ['(x² + 1)/x', '(x^2+1)/x', '', ''],
      ['x·e^(−x)', 'x*exp(-x)', '0', '4'],
      ['ln(x)/x', 'ln(x)/x', '1', '5'],
      ['x^(2/3)', 'x^(2/3)', '-1', '8'],
      ['(x²−1)/(x−1)', '(x^2-1)/(x-1)', '', ''],
      ['sen x', 'sin(x)', '0', '2*pi'],
      ['x⁴ − 8x² + 3', 'x^4-8x^2+3', '-3', '3'],
      ['√(x² − 4)', 'sqrt(x^2-4)', '', ''],
      ['e^(−x²)', 'exp(-x^2)', '', ''],
    ],
  }),
  formTool('Función a trozos (continuidad y derivabilidad)', {
    id: 'piecewise',
    label: 'Función a trozos',
    help: 'Tramos separados por «;» y empalmes crecientes separados por «;». «Lado» dice a qué tramo pertenece cada empalme: izq (≤) o der (≥), separados por «;».',
    fields: [
      { key: 'pieces', label: 'tramos', def: 'x^2; 2x-1', w: 'f', read: asPieces },
      { key: 'breaks', label: 'empalmes', def: '1', w: 's', read: asList(asNumber) },
      { key: 'sides', label: 'lado', w: 's', empty: 'izq', read: asList(asSide) },
    ],
    examples: [
      ['derivable', 'x^2; 2x-1', '1'],
      ['pico', 'x^2; x', '0'],
      ['salto', 'x+1; x^2; 3', '0; 2', 'der; izq'],
      ['tangente vertical', '-x; sqrt(x)', '0', 'der'],
      ['|x − 2|', '2-x; x-2', '2'],
    ],
    // The request wants lists, so each text is split at its semicolons: x+1; x^2; 3 gives three
    // pieces, 0; 2 the two joints between them, and der; izq one side for each joint. The order
    // matters, as sides are matched to joints by position.
    run: (getCas, { pieces, breaks, sides }) =>
      runCalcLab(getCas, {
        sub: 'piecewise',
        pieces: splitSemicolonList(pieces),
        breaks: splitSemicolonList(breaks),
        sides: splitSemicolonList(sides),
      }),
  }),
]
