/*
 * Builds the geometry app's catalogue entries as one array: first a description of the whole app,
 * then its seven tools. Three makers are bound once to the subject 'geometria' and to a branch of
 * it, so a tool's branch is chosen by the maker that is called. The array is built when the module
 * is loaded and depends on no state.
 */
import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

/**
 * A tool opens with the name of its tab, which its Spanish description repeats after «En la
 * pestaña». A renamed tab therefore has to be changed in both places. Two tools may share one tab,
 * as the two under 'Áreas' do.
 */
const planeTool = toolsOn('geometria', 'plana')
const spaceTool = toolsOn('geometria', 'espacio')
const analyticTool = toolsOn('geometria', 'analitica')

export default [
  describeApp(
    'Áreas, perímetros y volúmenes, teorema de Pick, sólidos de revolución, región entre curvas y plano analítico.',
    'geometría plana, geometría del espacio',
  ),
  planeTool(
    'Áreas',
    'Áreas y perímetros',
    'A, P',
    'En la pestaña Áreas: figuras planas a escala, áreas sombreadas y figuras compuestas.',
    'trapecio, rombo, sector circular, polígono regular, lúnulas',
  ),
  planeTool(
    'Áreas',
    'Fórmula del zapato',
    'A = ½·|Σ(xᵢ·yᵢ₊₁ − xᵢ₊₁·yᵢ)|',
    'En la pestaña Áreas: área, perímetro y centroide de un polígono por sus vértices.',
    'Gauss, polígono irregular',
  ),
  planeTool(
    'Pick',
    'Teorema de Pick',
    'A = I + B/2 − 1',
    'En la pestaña Pick: cuenta los puntos de red de un polígono y comprueba su área.',
    'geoplano, cuadrícula',
  ),
  spaceTool(
    'Sólidos',
    'Volúmenes de sólidos',
    'V, A',
    'En la pestaña Sólidos: poliedros y cuerpos redondos en 3D, con sus fórmulas y la relación de Euler.',
    'prisma, pirámide, cilindro, cono, esfera, poliedros regulares',
  ),
  spaceTool(
    'Revolución',
    'Discos, arandelas y capas',
    'V = π∫(R² − r²) dx',
    'En la pestaña Revolución: el volumen por los dos métodos y por Pappus, con su forma exacta.',
    'sólido de revolución, capas cilíndricas',
  ),
  planeTool(
    'Entre curvas',
    'Región entre curvas',
    'A = ∫|f − g| dx',
    'En la pestaña Entre curvas: área, longitud de arco, superficie de revolución y centroide.',
    'Pappus, centroide, longitud de arco',
  ),
  analyticTool(
    'Analítica',
    'Puntos y rectas en el plano',
    'Ax + By + C = 0',
    'En la pestaña Analítica: distancias, punto medio, formas de la recta, posición de dos rectas y cónica general.',
    'geometría analítica, punto medio de un segmento, mediatriz, distancia punto-recta',
  ),
]
