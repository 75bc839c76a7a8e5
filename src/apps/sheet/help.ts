/*
 * Supplies the help texts of the sheet app: a summary, tips and keyboard shortcuts. The tips end
 * with a line for each entry of `FUNCTION_REFERENCE`, built when the module loads, so a function
 * added to that table appears in the help without a change here.
 */
import type { AppHelp } from '../../shell/panels/help.ts'
import { FUNCTION_REFERENCE } from './functions/reference.ts'

/**
 * A reference entry is read by position: arguments, meaning, then any number of aliases. An entry
 * X with "a; b", "Suma.", "Y" and "Z" becomes "X(a; b): Suma. También Y, Z." Nothing is added
 * after the meaning, so its full stop has to be in the table.
 */
export default {
  summary:
    'Una hoja de cálculo para el laboratorio: una celda puede llevar una medida con su unidad y su incertidumbre, como 9,81 ± 0,02 m/s^2, y las fórmulas propagan las dos. Gráfica dibuja las columnas con barras de error y un ajuste; Estadística da la media y la recta al 95 %.',
  tips: [
    'Una fórmula empieza por =. Sus argumentos se separan con ; y sus decimales llevan coma o punto: =REDONDEAR(A1*2,5; 1).',
    'A1:A9 es un rango, A:A una columna entera y Hoja2!A1 una celda de otra hoja. Con $ una referencia no se mueve al copiarla: $A$1.',
    'Bajo las celdas se lee qué medidas aportan más a la incertidumbre del resultado: son las que conviene mejorar.',
    'Las constantes se escriben por su nombre y valen un número en unidades del SI: g, c, h, N_A, k_B, pi, e.',
    'Con el dedo, toca una celda y arrastra desde ella para elegir un bloque; desde las demás, la hoja se desplaza.',
    'El menú trae ejemplos y plantillas de prácticas con sus instrucciones. Abrirlos sustituye el libro, y se puede deshacer.',
    ...Object.entries(FUNCTION_REFERENCE).map(
      ([name, [args, meaning, ...aliases]]) =>
        `${name}(${args}): ${meaning}${aliases.length ? ` También ${aliases.join(', ')}.` : ''}`,
    ),
  ],
  shortcuts: [
    ['enter', 'Edita la celda, o acepta lo escrito y baja. También F2.'],
    ['esc', 'Deja la celda como estaba.'],
    ['shift + flechas', 'Elige un bloque.'],
    ['shift + −', 'Escribe ±. En un teclado físico, una medida también se escribe 9,81 +- 0,02.'],
    ['shift + var', 'Escribe los dos puntos de un rango.'],
    ['shift + esc, shift + tab', 'Deshace y rehace. También Ctrl + Z y Ctrl + Y.'],
    ['shift + ans, shift + S⇔D', 'Copia y pega. También Ctrl + C, Ctrl + X y Ctrl + V.'],
    ['Ctrl + D', 'Rellena el bloque hacia abajo con su primera fila.'],
    ['⌫', 'Borra el bloque elegido.'],
  ],
} satisfies AppHelp
