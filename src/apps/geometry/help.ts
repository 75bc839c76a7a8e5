/*
 * Holds the Spanish help text of the geometry app as plain data: a summary, tips on typing and on
 * each tab, and the keys.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * Nothing here enforces the rules that the tips promise, so a change in how input is read must be
 * carried over by hand. `satisfies` checks the object against `AppHelp` without widening its type.
 */
export default {
  summary:
    'Mide figuras y sólidos, cuenta puntos de red con el teorema de Pick, gira una región alrededor de un eje y resuelve puntos, rectas y cónicas en el plano. Todo se dibuja a escala y lleva sus fórmulas.',
  tips: [
    'Una medida puede ser una expresión: sqrt(2), pi/3 o 1,5. En una lista con comas decimales, separa con punto y coma: 1,5; 2.',
    'Los vértices se escriben «x, y; x, y; …» en el orden del contorno, o se arrastran sobre el plano.',
    'En Pick, toca un punto de la red para añadir un vértice, y un vértice para quitarlo.',
    'En Revolución, «rebanada» mueve el disco o la capa, y θ abre el sólido. Si g queda vacía, vale 0; si faltan los límites, la región va de corte a corte.',
    'Los números salen al momento; la forma exacta llega después, y solo se da si coincide con ellos.',
    'En las funciones, los ángulos van en radianes; ln es el logaritmo natural y log el decimal.',
  ],
  shortcuts: [
    ['enter', 'Calcula.'],
    ['tab', 'Pasa a la pestaña siguiente; con shift, a la anterior.'],
    ['▲ ▼', 'Recorren los campos y la respuesta.'],
    ['menu', 'Ejemplos, figuras, sólidos y herramientas de la pestaña.'],
  ],
} satisfies AppHelp
