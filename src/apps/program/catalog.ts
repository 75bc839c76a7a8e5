/*
 * Describes the Python editor and three things to do with it: plotting, asking the CAS and drawing
 * a program's flow. The texts are in Spanish for the user, and a tool may end with extra words,
 * such as `organigrama` for the flow diagram.
 */
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * Fixes the two ids that the three tools share.
 */
const tool = toolsOn('numerico', 'aproximacion')

export default [
  describeApp(
    'Editor y consola de Python, con autocompletado, diagrama de flujo, SymPy y ejemplos.',
    'python, programar, código, script, sympy, numpy',
    'all',
  ),
  tool(
    'Código',
    'Dibujar desde Python',
    'tavelo.plot(expresión, …)',
    'Envía a Gráficas 2D expresiones de SymPy, textos o dos listas de números.',
    'plot, matplotlib',
  ),
  tool(
    'Código',
    'Usar el CAS desde Python',
    'tavelo.cas("orden")',
    'Devuelve como texto la respuesta del CAS; tavelo.enviar_al_cas deja la orden en su cuaderno.',
  ),
  tool(
    'Diagrama',
    'Diagrama de flujo de un programa',
    'Programación › Diagrama',
    'Dibuja el flujo del programa de Python o de una de sus funciones, y lo exporta como SVG o PNG.',
    'organigrama, ordinograma',
  ),
]
