import type { AppHelp } from '../../shell/panels/help.ts'

export default {
  summary:
    'Investigación de operaciones paso a paso: programación lineal (método gráfico, simplex, dualidad y sensibilidad), programación entera, transporte, asignación y optimización no lineal.',
  tips: [
    'El modelo se escribe una vez, en Modelo; lo usan Gráfico, Simplex, Dual/Sens. y Entera.',
    'Las restricciones van una por línea o separadas por «;». Las variables son ≥ 0, salvo con «libre x» o «x <= 0».',
    'El teclado de la calculadora tiene < y =: «x + y ≥ 4» se escribe también 4 <= x + y.',
    'Solo la pestaña Entera atiende a «entera» y «binaria»: las demás resuelven la relajación lineal.',
    'Los cálculos lineales son exactos. «Números», en Simplex, los muestra con decimales, también en Dual/Sens.',
    'En Transporte, una ruta prohibida se escribe con un costo muy grande, como 1e9.',
    'Los métodos no lineales encuentran óptimos locales: prueba con varios puntos iniciales.',
  ],
  shortcuts: [
    [
      'enter',
      'Calcula. En Modelo empieza la línea siguiente y, en una vacía, abre Simplex; paso a paso muestra la tabla siguiente.',
    ],
    ['▲ ▼', 'Recorre los campos y los resultados.'],
    ['◀ ▶', 'Cambia una opción, mueve la recta de nivel o desplaza las tablas anchas.'],
    ['tab', 'Pasa a la pestaña siguiente.'],
    ['menu', 'Ejemplos, métodos y «Restablecer esta pestaña».'],
  ],
} satisfies AppHelp
