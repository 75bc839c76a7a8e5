import { describeApp, toolsOn } from '../../shell/catalog/tools.ts'

const tool = toolsOn('geometria', 'analitica')

export default [
  describeApp(
    'Circunferencia, elipse, parábola e hipérbola: ecuación, elementos, tangentes, cortes, forma polar y órbitas.',
    'elipse, parábola, hipérbola, circunferencia, secciones cónicas',
  ),
  tool(
    'General',
    'Clasificar una cónica',
    'Ax² + Bxy + Cy² + Dx + Ey + F = 0',
    'La pestaña General da el tipo, la ecuación canónica y los elementos, con los pasos.',
    'focos, directriz, excentricidad, asíntotas, rotación de ejes',
  ),
  tool(
    'Construir',
    'Construir una cónica',
    '|PF₁| + |PF₂| = 2a',
    'La pestaña Construir halla la ecuación a partir del centro, los focos, la directriz o tres puntos.',
    'circunferencia por tres puntos, lugar geométrico',
  ),
  tool(
    'Polar',
    'Cónica en forma polar',
    'r = ep/(1 ± e·cos θ)',
    'La pestaña Polar da sus elementos y su ecuación cartesiana.',
    'foco y directriz',
  ),
  tool(
    'Tangentes',
    'Tangentes a una cónica',
    'y = mx + n',
    'La pestaña Tangentes las halla desde un punto o con una pendiente, y muestra la reflexión en los focos.',
    'recta normal, recta polar, desdoblamiento',
  ),
  tool(
    'Puntos',
    'Cortes de cónicas',
    'Q₁ = Q₂ = 0',
    'La pestaña Puntos corta una cónica con una recta o con otra cónica, y halla la que pasa por cinco puntos.',
    'intersección, cónica por cinco puntos',
  ),
  tool(
    'Órbitas',
    'Leyes de Kepler',
    'T² = a³',
    'La pestaña Órbitas anima una órbita elíptica, con sus áreas, su periodo y su velocidad.',
    'órbita, perihelio, afelio',
  ),
]
