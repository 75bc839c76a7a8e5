import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

const tool = toolsOn('numerico', 'optimizacion')

export default [
  describeApp(
    'Programación lineal y entera, transporte, asignación y optimización no lineal, paso a paso.',
    'investigación de operaciones, programación lineal',
  ),
  tool(
    'Gráfico',
    'Método gráfico',
    'max z = 3x + 5y',
    'En la pestaña Gráfico: región factible, vértices y recta de nivel.',
    'región factible',
  ),
  tool(
    'Simplex',
    'Simplex',
    'zⱼ − cⱼ ≥ 0',
    'En la pestaña Simplex: todas las tablas, con fracciones exactas.',
    'gran M, dos fases, simplex dual, Bland',
  ),
  tool(
    'Dual/Sens.',
    'Dualidad y sensibilidad',
    'z* = w*',
    'En la pestaña Dual/Sens.: el dual, los precios sombra y los rangos.',
    'precio sombra, holgura complementaria, costo reducido',
  ),
  tool(
    'Entera',
    'Ramificación y acotación',
    'entera x, y',
    'En la pestaña Entera: el árbol de un programa entero o binario.',
    'programación entera, mochila',
  ),
  tool(
    'Transporte',
    'Problema de transporte',
    'cᵢⱼ − uᵢ − vⱼ ≥ 0',
    'En la pestaña Transporte: solución inicial y mejora por MODI.',
    'esquina noroeste, costo mínimo, Vogel, MODI',
  ),
  tool(
    'Transporte',
    'Método húngaro',
    'A1 → T2',
    'En la pestaña Transporte: la mejor asignación de agentes a tareas.',
    'asignación',
  ),
  tool(
    'No lineal',
    'Optimización no lineal',
    '∇f = 0',
    'En la pestaña No lineal: iteraciones y camino hacia un óptimo local.',
    'sección áurea, descenso de gradiente, Newton, Armijo',
  ),
]
