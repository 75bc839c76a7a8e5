/*
 * Holds the help shown to the user, in Spanish: a summary, tips on what the fields accept, and
 * pairs of a key and its effect.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * These texts describe behaviour that lives elsewhere, so a change to the input syntax, the keys
 * or the cancelling of calculations has to be repeated here by hand. The satisfies clause checks
 * only the shape.
 */
export default {
  summary:
    'Enteros de cualquier tamaño, con pasos: primos y factores, Euclides, congruencias, problemas clásicos, bases y números en coma flotante, RSA y códigos.',
  tips: [
    'Donde se pide un entero vale una expresión: 2^89−1, 10!+1, 1e6, 100 mod 7, 0xFF o 0b1100. Las divisiones deben ser exactas.',
    'Aquí 3!! es (3!)! = 720, no el doble factorial.',
    'Un cálculo largo no bloquea la calculadora: se detiene con «Cancelar», al pedir otro o al salir de la pestaña.',
    'Los divisores, φ(n), los órdenes y las raíces primitivas necesitan todos los factores primos. Si alguno no se encuentra, se dice.',
    'En Cripto, los botones del resultado llevan las claves al cifrado, y el mensaje cifrado al descifrado.',
  ],
  shortcuts: [
    ['enter', 'Calcula, o pulsa el botón elegido.'],
    ['▲ ▼', 'Recorre los campos y el resultado.'],
    ['◀ ▶', 'En una lista, cambia de opción; fuera de los controles, de pestaña.'],
    ['esc', 'Cancela el cálculo, o sale del campo.'],
    ['+ − ×', 'En la criba, fuera del campo: avanza, retrocede y reproduce.'],
    ['menu', 'Operaciones y ejemplos de la pestaña.'],
  ],
} satisfies AppHelp
