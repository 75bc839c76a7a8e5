/*
 * Lists the app and its four tools for the shell's catalogue, each with the texts that describe
 * it.
 */
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * Fixes the subject once for the tools below. Two of them share "Calcular" as their first text and
 * differ in the second, so the first alone doesn't tell the tools apart.
 */
const tool = toolsOn('discreta', 'combinatoria')

export default [
  describeApp(
    'Conteos exactos con pasos y con la lista de sus casos, triángulo de Pascal y un asistente.',
    'conteo, contar',
    '^ / ! nCr nPr CR VR PR multinomial catalan',
  ),
  tool(
    'Calcular',
    'Contar y listar los casos',
    'V, VR, P, PC, PR, C, CR',
    'Variaciones, permutaciones y combinaciones, con tus propios elementos.',
    'anagramas, collares, principio del producto',
  ),
  tool(
    'Calcular',
    'Números especiales',
    'Dₙ, Bₙ, Cₙ, p(n)',
    'Desarreglos, números de Stirling, de Bell y de Catalan, particiones y objetos en cajas.',
    'Stirling, Bell, Catalan',
  ),
  tool(
    'Pascal',
    'Triángulo de Pascal',
    'C(n, k)',
    'El triángulo con la regla de Stifel, el palo de hockey, Fibonacci y Sierpinski.',
    'Tartaglia',
  ),
  tool(
    '¿Cuál uso?',
    '¿Cuál uso?',
    '¿Importa el orden? ¿Se repite?',
    'Unas preguntas de sí o no que llevan al tipo de conteo de un problema.',
    'asistente',
  ),
]
