/*
 * Supplies the Spanish help text of the app as plain data: a summary, a list of tips, and
 * shortcuts as pairs of a key and its effect. Nothing is computed here, so a change in how cells,
 * expressions or keys behave has to be carried over into these sentences by hand.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * `satisfies` checks the shape against AppHelp while the object keeps its own literal type. Some
 * sentences restate rules held elsewhere: the ≈ prefix is DECIMAL_MARK, and the range A to Z is
 * the one that librarySchema accepts as keys.
 */
export default {
  summary:
    'Guarda matrices de la A a la Z y calcula con ellas en fracciones exactas, paso a paso: determinantes, inversas, sistemas, subespacios, autovalores y descomposiciones, cada cosa con su comprobación.',
  tips: [
    'En el Editor una celda admite 3/4, 2,5, sqrt(2), cos(60°) o una letra; sin ° los ángulos van siempre en radianes. Con ≈ delante, el número cuenta como decimal aproximado.',
    'Puedes pegar en cualquier celda un bloque de una hoja de cálculo, o un texto como [[1,2],[3,4]].',
    'En Expresión cada mayúscula (alpha, shift y la letra) es una matriz: PDP^-1, A^TA, det(A), norm(A, inf). «C := A*B» guarda el resultado.',
    'En Eliminación, «Paso a paso» muestra una operación cada vez, con el pivote recuadrado.',
    'Sistemas lee las ecuaciones tal como las escribes y las resuelve por Gauss-Jordan, Cramer, sustitución, igualación o reducción.',
    'Las matrices con letras o con i, y los autovectores con raíces, los calcula el CAS. Lee sus avisos: un rango puede cambiar para algún valor de la letra.',
    'Menú → «Fracciones ⇄ decimales» cambia cómo se ven los resultados, no cómo se calculan.',
  ],
  shortcuts: [
    [
      'enter',
      'Calcula; tras una ecuación escrita empieza otra línea, y en una vacía calcula. En el Editor pasa a la celda siguiente; en «Paso a paso», al paso siguiente.',
    ],
    ['▲ ▼ ◀ ▶', 'Recorre las celdas o los campos. ◀ ▶ cambian la opción de una lista, o de paso.'],
    ['tab', 'Cambia de pestaña; dentro de una celda, de matriz.'],
    ['esc', 'Sale de la celda o del campo.'],
    ['shift + var', 'Escribe := en la línea de expresiones.'],
    ['menu', 'Abre todos los cálculos por su nombre.'],
  ],
} satisfies AppHelp
