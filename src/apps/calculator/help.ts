/*
 * Holds the calculator's Spanish help text as plain data: a summary, tips, and shortcuts as pairs
 * of a key and what it does. `satisfies` checks its shape against AppHelp while keeping the
 * literal's own type.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * The texts follow how the calculator behaves and must change with it. Moving up from the input
 * line chooses the last row's result, not its expression, which is why repeating a calculation
 * takes ▲, then ◀, then enter.
 */
export default {
  summary:
    'Escribe una expresión como en el cuaderno y pulsa enter: la respuesta aparece en forma exacta, con su valor decimal debajo. Integrales, límites, sumas, ecuaciones, matrices, recuentos y cantidades con unidades se calculan en la misma línea, con sus pasos.',
  tips: [
    'Con ▲ eliges una línea anterior; con ◀ y ▶, su expresión o su resultado. Enter lo escribe en la línea de entrada.',
    'Guarda un valor con a := 5, o con 5, shift y var. Una función se define con f(x) := x² + 1.',
    'Después de una respuesta, + 2 sigue con ella; para empezar por un número negativo está la tecla (−). Para repetir una cuenta, pulsa ▲, ◀ y enter.',
    'Operaciones (menu, 1) reúne por temas lo que se estudia en clase: cada tema abre una plantilla, un formulario o su app.',
    'Convierte unidades con la flecha: 3 m + 20 cm → cm.',
    'Debajo de muchas respuestas, «Ver pasos» explica cómo se llega a ellas.',
  ],
  shortcuts: [
    ['enter', 'Calcula la línea, o escribe en ella lo que está elegido.'],
    ['▲ ▼', 'Recorre el historial.'],
    ['▲, tab', 'Va a «Ver pasos» de la línea elegida: enter los abre y ▲ ▼ los recorren.'],
    ['S⇔D', 'Pasa el resultado de exacto a decimal y al revés.'],
    ['ans', 'Escribe el último resultado.'],
    ['var', 'Muestra las variables guardadas.'],
    ['shift + var', 'Guarda el resultado en una variable.'],
    ['shift + ans', 'Copia el resultado elegido, o el último.'],
    ['esc', 'Quita la elección o borra la línea.'],
  ],
} satisfies AppHelp
