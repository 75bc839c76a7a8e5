/*
 * Supplies the help text of the numerical methods app: a summary, tips on how input has to be
 * written, and pairs of a key and what it does. It is plain data without logic, so its advice must
 * be kept in step by hand with the tabs it describes.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * `satisfies` checks the shape without widening the type of the literal itself.
 */
export default {
  summary:
    'Los métodos de un curso de cálculo numérico, con su tabla de iteraciones y su dibujo: raíces, sistemas lineales y no lineales, interpolación, derivadas, integrales y problemas de valor inicial.',
  tips: [
    'En Raíces, el deslizador bajo la gráfica repite el método iteración a iteración.',
    '«Convergió» se dice solo cuando, además de cumplirse el criterio de parada, hay de verdad una solución junto al punto.',
    'Las filas de una matriz y las ecuaciones de un sistema se separan con «;» o con un salto de línea.',
    'Los números de una lista se separan con espacios, y así admiten coma decimal: 0 1,5 pi/2.',
    'Una ecuación diferencial de segundo orden se escribe como sistema: con las incógnitas «y, v», y″ = −y es «v; -y».',
    'Los ángulos van siempre en radianes. ln es el logaritmo natural y log, el decimal.',
  ],
  shortcuts: [
    ['enter', 'Calcula.'],
    ['▲ ▼', 'Recorre los campos.'],
    ['◀ ▶', 'Cambia de método, o mueve el deslizador.'],
    ['tab', 'Pasa a la pestaña siguiente.'],
    ['menu', 'Métodos, ejemplos y «Restablecer esta pestaña».'],
  ],
} satisfies AppHelp
