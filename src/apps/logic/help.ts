/*
 * Holds the Spanish help of the logic app as plain data: a summary, tips on notation, and what the
 * keys do. `satisfies` checks the shape without widening the object's own type.
 */
import type { AppHelp } from '../../shell/panels/help.ts'

/**
 * The texts restate rules that are coded elsewhere, such as V and F being constants in
 * `readingNotes` or esc leaving the map in `onKey`, so a change there has to be repeated here.
 */
export default {
  summary:
    'Tablas de verdad y equivalencias, formas mínimas con mapas de Karnaugh, validez de argumentos y deducción natural, circuitos con interruptores y fórmulas con cuantificadores sobre un dominio finito.',
  tips: [
    "V y F, como 1 y 0, son constantes: no sirven como variables. AB es una sola variable; la conjunción se escribe A ∧ B. En álgebra de Boole, como en AB + A'C, AB es un producto y F una variable. En Simplificar, AB es siempre un producto.",
    'En una fórmula, las teclas × + − ÷ = escriben ∧ ∨ ¬ → ↔. Con un teclado físico valen & | ~ -> <-> and or not xor nand nor.',
    'Toca una celda del mapa de Karnaugh para cambiarla de 0 a 1 y a X.',
    'Una derivación lleva un paso por línea: número, fórmula, regla y líneas citadas. El botón ↵ empieza otra línea, y «PC 3, 5» vale por «PC 3-5».',
    'En Predicados, el dominio se llama D. Las definiciones se separan con «;» o con ↵.',
  ],
  shortcuts: [
    ['enter', 'Calcula, o pulsa el botón elegido.'],
    ['▲ ▼', 'Recorre campos, símbolos y botones.'],
    ['◀ ▶', 'Fuera de los controles, cambia de pestaña.'],
    ['esc', 'Sale del campo o del mapa.'],
    ['menu', 'Ejemplos de todas las pestañas.'],
  ],
} satisfies AppHelp
