/*
 * Exports a list with one entry for the graphing tool: a sentence on what it does, then
 * comma-separated words for related tasks.
 */
import { describeApp } from '../../shell/catalog/tools.ts'

export default [
  describeApp(
    'Dibuja funciones, curvas paramétricas, polares e implícitas, inecuaciones, datos y campos, con deslizadores. Traza, busca raíces, extremos y cortes, mide áreas y longitudes, y exporta a PNG, SVG o LaTeX.',
    'graficar, representar, dibujar, función, curva, tabla de valores, inecuación, polar, paramétrica, campo de pendientes, suma de Riemann',
  ),
]
