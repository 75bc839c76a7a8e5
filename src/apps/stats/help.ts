/*
 * Holds the Spanish help texts of the statistics app as plain data: a summary, a list of tips, and
 * shortcuts as pairs of a key and its effect. Nothing here is computed, so the figures in the
 * prose (six lists, eight regression models, 39 procedures) must be edited by hand when the app
 * changes.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * Several entries describe behaviour that lives elsewhere and must change with it. The tab entry
 * and the copy and paste entry follow the key handling of the app module, where paste outside a
 * field goes to the data sheet from whichever tab is open. The tip on fractions such as p = 1/6
 * rests on how typed parameters are read. The satisfies clause checks the shape of the object
 * against AppHelp without widening its type.
 */
export default {
  summary:
    'Seis listas de datos y todo lo que un curso de estadística hace con ellas: medidas y tablas de frecuencias, gráficos, ocho modelos de regresión, probabilidades de las distribuciones usuales y 39 procedimientos de inferencia con su conclusión en palabras.',
  tips: [
    'En Datos, escribe un número y pulsa enter. Valen la coma decimal y las fracciones: 2,5 o 3/4. Dos toques sobre una celda la corrigen.',
    'Pega columnas de una hoja de cálculo con Ctrl+V, o importa un CSV desde el menú. La primera fila puede llevar los títulos; una celda vacía no cuenta como 0.',
    'Si tienes una tabla de frecuencias, pon los valores en una lista y las frecuencias en otra, y elige las dos en Descriptiva o en Gráficos.',
    'Los libros no coinciden en los cuartiles: elige el método del tuyo. En «Caja y bigotes», «Comparar con» pone otras listas en la misma escala.',
    'En Regresión, «Editar puntos» deja arrastrarlos, añadirlos con un toque y borrarlos con dos. Los ejemplos son medidas simuladas de leyes conocidas, con un pequeño error.',
    '«Magnitud derivada» calcula una expresión de los parámetros con su incertidumbre: 2*b, o 2*pi/ω para el periodo de una sinusoide. Ahí log es el logaritmo decimal, y ln el natural.',
    'Los parámetros también admiten fracciones, como p = 1/6, y los niveles un porcentaje, como 95 %.',
    'En Inferencia, una muestra puede ser una lista o su resumen (n, x̄, s), como en los enunciados. El resultado se actualiza mientras escribes.',
    'Para el ANOVA de dos factores, cada fila es una observación: el nivel de A, el de B y la respuesta, en tres listas.',
  ],
  shortcuts: [
    ['tab', 'Pasa a la pestaña siguiente; con shift, a la anterior.'],
    ['menu', 'Importa, exporta, ordena y borra listas, y abre los procedimientos más usados.'],
    ['▲ ▼', 'Mueve el cursor en Datos; en las demás pestañas, recorre los campos y los resultados.'],
    ['◀ ▶', 'Cambia de lista en Datos, y de opción en un selector.'],
    ['enter', 'Confirma el dato y baja, o pulsa el botón elegido.'],
    ['del', 'Borra la última cifra, o vacía la celda.'],
    ['shift + del', 'Descarta lo que estás escribiendo; si no hay nada, borra la lista.'],
    ['esc', 'Descarta lo que estás escribiendo, o sale del campo.'],
    [
      'copiar, pegar',
      'Copia la lista del cursor, con coma decimal, y pega datos desde él. También Ctrl + C y Ctrl + V.',
    ],
    ['deshacer', 'Recupera las listas como estaban antes del último cambio.'],
  ],
} satisfies AppHelp
