/*
 * Supplies the counting app's help as plain data: a summary, tips and pairs of key and effect,
 * checked against AppHelp by `satisfies`. The figures in the prose are typed by hand, so the 2000
 * and 50 000 cases of the listing have to follow the default limit and the largest of LIMITS in
 * state.ts.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

export default {
  summary:
    'Cuenta de veintidós maneras, con el número exacto, la fórmula, los pasos y la lista de los casos. Pascal muestra el triángulo y sus patrones; ¿Cuál uso? lleva al tipo de conteo con preguntas de sí o no.',
  tips: [
    'Con elementos elegidos, n es su número. Toca n para escribir otro, como 52.',
    'En las permutaciones con repetición puedes escribir una palabra: sus letras dan las repeticiones.',
    '«Verificar mi fórmula» evalúa de forma exacta lo que harías a mano y lo compara con el resultado.',
    'El listado se corta en 2000 casos; el menú lo sube hasta 50 000.',
  ],
  shortcuts: [
    ['enter', 'Calcula.'],
    ['▲ ▼', 'Cambia el tipo de conteo. Desde un campo, recorre los controles. En Pascal, mueve la celda.'],
    ['tab', 'Va al campo siguiente.'],
    ['◀ ▶', 'Fuera de los controles, cambia de pestaña. En Pascal, mueve la celda.'],
    ['1 2', 'Responde Sí o No en el asistente.'],
    ['esc', 'Sale del campo, o vuelve a Calcular.'],
  ],
} satisfies AppHelp
