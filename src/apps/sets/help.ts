/*
 * Holds the Spanish text of the app's help: a summary, tips on notation, and the keys with what
 * they do.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * The tips state behaviour that other modules carry out, so a change of notation there has to be
 * followed here.
 */
export default {
  summary:
    'Operaciones con conjuntos finitos y sus leyes, diagramas de Venn, intervalos de la recta real, relaciones con su diagrama de Hasse y funciones con su diagrama sagital.',
  tips: [
    'Un conjunto se escribe por extensión, {1, 2, 3} o {1..10}, o por comprensión, {x | x par}. U es el universo.',
    'Las teclas + × − y la de potencia escriben ∪ ∩ − ᶜ; entre llaves siguen siendo aritméticas.',
    'En Venn, toca regiones para obtener la expresión más corta que las describe.',
    'Con comas decimales, separa los elementos o los extremos con «;»: {0,5; 2}, [1,5; 2,5).',
    'En una relación, x ∣ y o x | y significa «x divide a y».',
  ],
  shortcuts: [
    ['enter', 'Calcula, o pulsa el botón elegido.'],
    ['▲ ▼', 'Recorre campos, símbolos, botones y regiones.'],
    ['◀ ▶', 'Elige un símbolo o una región. Fuera de los controles, cambia de pestaña.'],
    ['menu', 'Ejemplos de todas las pestañas.'],
  ],
} satisfies AppHelp
