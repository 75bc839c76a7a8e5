/*
 * Exports a one-item list that describes the calculator in Spanish: what it does, related words,
 * and 'all'.
 */
import { describeApp } from '../../shell/catalog/tools.ts'

export default [
  describeApp(
    'Calcula lo que escribas, exacto y en decimal, y guarda el historial: aritmética, funciones, matrices, integrales, unidades y las operaciones de cada tema de clase.',
    'calcular, cuentas, historial, operaciones, científica',
    'all',
  ),
]
