/*
 * Supplies the Spanish help texts of the Python app: a summary, tips, and pairs of a key and what
 * it does.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * The texts repeat facts that the code decides, so they have to change together with it. The
 * number of examples is written out as a word and does not follow `PY_EXAMPLES`; running with
 * shift + enter, Ctrl + Enter and F5 is decided in `onDeviceKey` and `onPhysicalKey`, and the
 * order of the views that tab walks through in `Panes.showNext`.
 */
export default {
  summary:
    'Escribe y ejecuta programas de Python, también sin conexión. El editor completa los nombres y explica los errores; la Consola muestra la salida y pide los datos de input(); el Diagrama dibuja el flujo del programa o de una función.',
  tips: [
    'El menú trae catorce ejemplos. Tus programas se guardan solos, y se pueden exportar e importar como archivos .py.',
    'Con import tavelo: tavelo.plot(…) dibuja en Gráficas 2D expresiones de SymPy, textos o dos listas de números; tavelo.cas("derivar(x^3, x)") devuelve la respuesta del CAS; tavelo.enviar_al_cas(…) deja la orden en su cuaderno.',
    'Están la biblioteca estándar, SymPy y mpmath. Si la instalación no incluye NumPy, la consola lo avisa y se usa un sustituto reducido.',
    'En Python la potencia es ** y los decimales llevan punto. Las teclas sin, ln o √ escriben funciones de math: empieza con import math.',
    'Pulsa un bloque del diagrama para ir a sus líneas. Un programa que no termina se para con Detener.',
  ],
  shortcuts: [
    ['shift + enter', 'Ejecuta el programa. También Ctrl + Enter y F5.'],
    ['tab', 'Pasa a la vista siguiente. En un teclado físico, Tab sangra la línea.'],
    ['esc', 'Cierra las sugerencias y vuelve al código.'],
    ['var', 'Muestra las sugerencias; enter acepta la elegida. También Ctrl + Espacio.'],
    ['enter', 'En la consola, tras un error, va a su línea.'],
    ['shift + var', 'Escribe los dos puntos.'],
    ['S⇔D', 'Escribe las comillas.'],
    ['ans', 'Escribe el guion bajo.'],
    ['shift + .', 'Escribe el signo mayor que.'],
    ['shift + −', 'Escribe la almohadilla de un comentario.'],
    ['shift + ⌫', 'Borra la línea.'],
  ],
} satisfies AppHelp
