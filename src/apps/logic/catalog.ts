/*
 * Builds the logic app's catalogue entries as one exported array. The first entry comes from
 * describeApp with texts for the app as a whole; those after it come from `tool`, each with a tab
 * or section name, a title, a sample input, a description and search words.
 */
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * Both arguments are given once here, so the entries made with `tool` below cannot differ in them.
 */
const tool = toolsOn('discreta', 'logica')

/**
 * The first text of an entry is not a unique key: 'Argumentos' stands in two of them, told apart
 * by their titles.
 */
export default [
  describeApp(
    'Tablas de verdad, mapas de Karnaugh, deducción natural, circuitos y cuantificadores.',
    'proposiciones, álgebra de Boole',
    'abs floor ceil max min sqrt gcd lcm',
  ),
  tool(
    'Tabla',
    'Tabla de verdad',
    '(p → q) ∧ p → q',
    'Clasifica una fórmula, da sus formas canónicas y la compara con otra.',
    'tautología, equivalencia lógica, FND, FNC',
  ),
  tool(
    'Simplificar',
    'Mapa de Karnaugh',
    'Σm(0, 2, 5-7)',
    'En la pestaña Simplificar: la suma de productos y el producto de sumas mínimos.',
    'Quine-McCluskey, mintérminos',
  ),
  tool(
    'Argumentos',
    'Validez de un argumento',
    'p → q, ¬q ⊢ ¬p',
    'En la pestaña Argumentos: decide si es válido, o da un contraejemplo.',
    'falacia',
  ),
  tool(
    'Argumentos',
    'Deducción natural',
    '3. ¬p   MT 1, 2',
    'En la pestaña Argumentos: juzga una derivación línea por línea.',
    'modus ponens, reglas de inferencia',
  ),
  tool(
    'Circuito',
    'Circuito lógico',
    '(A ∧ B) ∨ ¬C',
    'Dibuja las compuertas de una fórmula, con un interruptor para cada entrada.',
    'compuertas, puertas lógicas',
  ),
  tool(
    'Predicados',
    'Cuantificadores',
    '∀x ∃y (y > x)',
    'En la pestaña Predicados: el valor de una fórmula, con su testigo o su contraejemplo.',
    'predicados, primer orden',
  ),
]
