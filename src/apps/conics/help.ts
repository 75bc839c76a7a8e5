/*
 * Supplies the help content of the conics app as plain data in Spanish: a summary, typing tips and
 * keyboard shortcuts. Each shortcut pairs a key with its effect. The object has no logic, and
 * `satisfies` checks it against AppHelp while it compiles.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * The tips quote input the app is said to accept, such as 1,5, 2 for the point (1.5, 2), so a
 * change in how points or equations are read has to be carried over here by hand.
 */
export default {
  summary:
    'Clasifica y dibuja una cónica a partir de su ecuación, de sus elementos o de cinco puntos, con sus tangentes y sus cortes. También la muestra como lugar geométrico, en forma polar, como sección de un cono y como órbita.',
  tips: [
    'La ecuación puede tener paréntesis, fracciones y términos a ambos lados: (x-1)^2/9 - y^2/16 = 1.',
    'Los puntos marcados se arrastran o se escriben: 3, -2. Con coma decimal, deja un espacio tras la coma que separa: 1,5, 2.',
    'En Polar puedes escribir t en lugar de θ: r = 6/(2 + cos(t)).',
    'En Puntos, la segunda ecuación puede ser una recta u otra cónica.',
    'En General y Construir, «Ver en Gráficas 2D» envía la cónica para verla junto a otras curvas.',
  ],
  shortcuts: [
    ['▲ ▼', 'Recorre los controles y el resultado.'],
    ['◀ ▶', 'Mueve un deslizador o cambia una opción.'],
    ['enter', 'Calcula. En Lugar geométrico, Polar y Órbitas inicia y detiene la animación.'],
    ['tab', 'Pasa a la pestaña siguiente.'],
    ['menu', 'Pestañas y ejemplos.'],
  ],
} satisfies AppHelp
