/*
 * Plain descriptive data for the capacitor tab; `satisfies` checks it against AboutTab while
 * keeping the type inferred from the literal.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Un condensador de placas con dieléctrico, la carga y descarga RC, las asociaciones, el cilíndrico y el esférico, y el código de los cerámicos.',
  aliases: ['capacitor', 'capacidad', 'dieléctrico', 'circuito RC', 'constante de tiempo', 'faradio'],
  tip: 'arrastra la lámina o la placa de arriba; en la figura, enter conecta y desconecta la pila.',
} satisfies AboutTab
