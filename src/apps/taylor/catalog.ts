/*
 * Lists what the catalogue shows for this app: first its description, then four tools, three under
 * Taylor and one under Series. The texts are Spanish, and formulas are plain Unicode rather than
 * LaTeX.
 */
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * Fixes the two arguments that the four tools share.
 */
const tool = toolsOn('calculo', 'series')

/**
 * Each tool gives its group, title, formula, a sentence and, last, other words for it, separated
 * by commas in one string.
 */
export default [
  describeApp(
    'Polinomios de Taylor con su error y su radio de convergencia, criterios de series y catálogo de Maclaurin.',
    'taylor, maclaurin, serie de potencias, aproximación',
  ),
  tool(
    'Taylor',
    'Resto de Lagrange',
    '|Rₙ| ≤ M·dⁿ⁺¹/(n + 1)!',
    'Acota el error del polinomio de Taylor en un intervalo y da el grado necesario para una precisión.',
    'cota del error, grado necesario',
  ),
  tool(
    'Taylor',
    'Radio de convergencia',
    '|x − a| < R',
    'El radio de una serie de Taylor, estimado y exacto, y lo que pasa en los extremos del intervalo.',
    'intervalo de convergencia, término general',
  ),
  tool(
    'Taylor',
    'Aproximante de Padé',
    '[L/M]',
    'El cociente de polinomios que coincide con la serie de Taylor hasta el grado L + M.',
    'aproximación racional',
  ),
  tool(
    'Series',
    'Criterios de convergencia',
    'Σ aₙ',
    'La pestaña Series aplica los criterios del término n-ésimo, razón, raíz, comparación, convergencia absoluta, integral y Leibniz.',
    'D’Alembert, Cauchy, Leibniz, sumas parciales, serie numérica',
  ),
]
