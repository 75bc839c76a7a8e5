/*
 * Describes this app for the shell's catalogue, in Spanish: what it offers and the words that go
 * with it.
 */
import { describeApp } from '../../shell/catalog/tools.ts'

export default [
  describeApp(
    'Programas hechos con bloques en español, con su traza paso a paso, sus tablas, su diagrama de flujo y su traducción a Python.',
    'pseudocódigo, bloques, diagrama de flujo, traza, prueba de escritorio, bucles, ciclos, programar',
    'all',
  ),
]
