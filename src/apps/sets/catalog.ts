/*
 * Lists the app and its five tools for the shell's catalogue, as Spanish texts passed to two
 * helpers of the shell.
 */
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * Binds both arguments once, so that the five calls below need not repeat them.
 */
const tool = toolsOn('discreta', 'logica')

/**
 * The first text of the five tool calls equals a label in tab-names.ts, in the same order, so the
 * two lists have to change together.
 */
export default [
  describeApp(
    'Operaciones con conjuntos, diagramas de Venn, intervalos, relaciones y funciones.',
    'teoría de conjuntos',
  ),
  tool(
    'Operaciones',
    'Operaciones con conjuntos',
    '(A ∪ B)ᶜ ∩ C',
    'Calcula un conjunto, comprueba una ley o aplica inclusión-exclusión.',
    'unión, intersección, complemento, conjunto potencia, producto cartesiano',
  ),
  tool(
    'Venn',
    'Diagrama de Venn',
    '(A ∪ B) ∩ Cᶜ',
    'Sombrea una expresión de hasta cuatro conjuntos, o la lee de las regiones elegidas.',
  ),
  tool(
    'Intervalos',
    'Intervalos',
    '[−2, 3) ∩ (1, ∞)',
    'Une, corta y complementa intervalos y desigualdades, en la recta real.',
    'recta numérica',
  ),
  tool(
    'Relaciones',
    'Relaciones',
    'x ∣ y',
    'Propiedades, clausuras, clases de equivalencia y diagrama de Hasse de una relación.',
    'orden parcial, retículo, Hasse',
  ),
  tool(
    'Funciones',
    'Funciones entre conjuntos',
    'f: A → B',
    'Dice si una correspondencia es función y de qué clase, con su inversa y su composición.',
    'inyectiva, sobreyectiva, biyectiva, sagital',
  ),
]
