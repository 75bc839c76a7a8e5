/*
 * Holds the Spanish help of the algorithms app as plain data: a summary sentence, a list of tips,
 * and a list of shortcuts in which each entry pairs a key with what it does. Nothing here handles
 * a key; the entries describe behaviour that lives in the key routing and the editor.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * These texts are written by hand, so a change to a key or a limit has to be repeated here. Where
 * a key means one thing among the blocks and another inside an open field, both meanings share one
 * entry, told apart by «Al escribir»: var opens the trace from the program, but lists the
 * variables while typing. The satisfies clause checks the shape against AppHelp and keeps the
 * narrower type of the object itself.
 */
export default {
  summary:
    'Arma un programa con bloques en español (si, para, mientras…), ejecútalo con valores de prueba y míralo paso a paso, en tablas, como diagrama de flujo y traducido a Python.',
  tips: [
    'Para empezar, abre un ejemplo de la galería o dile al asistente qué quieres que haga tu programa.',
    'Un valor se guarda con := (shift + var). En una condición, = compara. Con coma decimal, separa los valores con punto y coma: max(1,5; 2).',
    'Mientras escribes, menu ofrece los signos que no están en el teclado (≥, ≠, y, o, mod, textos, conjuntos) y var, los nombres del programa.',
    'En un renglón, escribe «si», «para» o «mientras» y pulsa tab: se convierte en ese bloque. También, entero y con enter: «para i desde 1 hasta n».',
    'Con parámetros en la primera fila, el programa es una función: aparece la fila «probar» y tus otros programas pueden llamarlo por su nombre.',
    'El resultado es lo que diga «devolver» o, si no lo hay, el último renglón calculado. «mostrar» enseña valores por el camino: "x = {x}" pone el valor de x en el texto.',
    'Las fórmulas admiten unidades (9.8 m/s²), vectores (v[1] es el primer elemento) y conjuntos.',
    'Un ciclo que no termina se detiene solo. Todo se guarda al momento, y se pueden deshacer los últimos 50 cambios.',
  ],
  shortcuts: [
    ['shift + enter', 'Ejecuta (también F5 o Ctrl + Enter).'],
    ['▲ ▼', 'Recorren las filas.'],
    ['◀ ▶', 'Salen de un bloque y entran en él. Al escribir, pasan de un campo a otro.'],
    ['OK', 'Edita la fila; en un «+», elige un bloque. En un renglón, acepta y abre otro debajo.'],
    ['esc', 'Acepta el campo y vuelve a los bloques.'],
    [
      'tab',
      'Salta el bloque entero. Al escribir, va al campo siguiente. Fuera de Programa, cambia de pestaña.',
    ],
    ['alpha + letra', 'Inserta un bloque: L renglón, S si, P para, M mientras, O mostrar, D devolver…'],
    ['shift + ▲ ▼', 'Suben y bajan el bloque.'],
    ['shift + ◀ ▶', 'Lo sacan de su bloque, o lo meten en el de arriba.'],
    ['S⇔D', 'Pliega y despliega.'],
    ['⌫', 'Quita el bloque, la rama o el caso.'],
    ['shift + esc', 'Deshace (Ctrl + Z).'],
    ['shift + tab', 'Rehace (Ctrl + Y).'],
    ['var', 'Abre la Traza. Al escribir, lista las variables.'],
    ['shift + var', 'Escribe :=.'],
    ['menu', 'Opciones del bloque, programas y ejemplos. Al escribir, los botones del campo.'],
  ],
} satisfies AppHelp
