/*
 * Holds the Spanish help of the graphs app as plain data: a summary, tips, and pairs of a key with
 * its effect. Nothing here runs; `satisfies` checks the shape against AppHelp at compile time
 * without widening the value to that type.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * Limits and formats are typed out by hand, so they must follow the parsers: the 200 activities
 * repeat MAX_ACTIVITIES, and B 3 5 9 A is what countTimes takes as three estimates.
 */
export default {
  summary:
    'En Grafo se dibuja un grafo y se siguen sobre él dieciocho algoritmos, paso a paso. Datos lo lee de una lista o de una matriz y da sus propiedades. PERT-CPM planifica un proyecto. Isomorfismo compara dos grafos.',
  tips: [
    'Un doble toque en un hueco añade un vértice; sobre una arista, edita su peso. Los ejemplos están en el menú.',
    'Una arista se escribe A B, A-B o A B 4, y con dirección, A->B 4. Se separan con ↵ o con «;». Los decimales llevan punto.',
    'Los vecinos se visitan por orden alfabético, con A2 antes que A10. En el flujo máximo, los pesos son las capacidades.',
    'Una actividad se escribe B "Compras" 4 A, o con tres estimaciones, B 3 5 9 A. Si los nombres son números, las predecesoras van con comas: 4 1 2,3.',
    'Caben 100 vértices, 1000 aristas y 200 actividades; en Isomorfismo, 12 vértices, y los pesos no cuentan.',
  ],
  shortcuts: [
    ['enter', 'Ejecuta el algoritmo, aplica la lista o la matriz, o calcula.'],
    ['◀ ▶', 'Paso anterior o siguiente. Sin un resultado en Grafo, cambia de pestaña.'],
    ['− +', 'Paso anterior o siguiente.'],
    ['×', 'Reproduce o pausa (* en el teclado).'],
    ['▲ ▼', 'Recorre los controles.'],
    ['esc', 'Sale del campo, o quita el resultado.'],
    ['del', 'Borra el vértice o la arista que se ha tocado.'],
    ['shift esc', 'Deshace el último cambio del grafo (Ctrl+Z en el teclado).'],
  ],
} satisfies AppHelp
