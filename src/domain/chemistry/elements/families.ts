/**
 * Sets the fixed vocabulary for classing elements: families with their Spanish texts and style
 * property, states of matter and blocks. The keys of the family table are the source of the key
 * type, which in turn limits what the metal test accepts. A family added to the table therefore
 * reaches both at once, and counts as a metal until the test's own list says otherwise.
 */
export interface ElementFamily {
  nombre: string
  /** The style property that holds its colour. */
  token: string
  desc: string
}

/**
 * `satisfies` checks the shape of each entry but keeps the literal keys. Annotated as a
 * Record<string, ElementFamily>, the table would lose them and FamilyKey would accept any string.
 */
export const ELEMENT_FAMILIES = {
  alcalino: {
    nombre: 'Metal alcalino',
    token: '--pt-alcalino',
    desc: 'Grupo 1 (sin el hidrógeno). Un solo electrón de valencia: lo sueltan con una facilidad enorme, así que son los metales más reactivos. Se guardan bajo aceite y con el agua reaccionan violentamente.',
  },
  alcalinoterreo: {
    nombre: 'Metal alcalinotérreo',
    token: '--pt-alcalinoterreo',
    desc: 'Grupo 2. Dos electrones de valencia; reactivos, pero menos que los alcalinos. El calcio de los huesos y el magnesio de la clorofila están aquí.',
  },
  transicion: {
    nombre: 'Metal de transición',
    token: '--pt-transicion',
    desc: 'Bloque d, grupos 3 a 12. Varios estados de oxidación, compuestos de colores y casi todos los metales de siempre: hierro, cobre, oro, plata.',
  },
  postransicion: {
    nombre: 'Metal del bloque p',
    token: '--pt-postransicion',
    desc: 'Metales a la derecha del bloque d: blandos, con puntos de fusión bajos. Aluminio, estaño, plomo.',
  },
  metaloide: {
    nombre: 'Metaloide',
    token: '--pt-metaloide',
    desc: 'La frontera en escalera entre metales y no metales. Semiconductores: de aquí sale el silicio de los chips.',
  },
  nometal: {
    nombre: 'No metal',
    token: '--pt-nometal',
    desc: 'Ganan electrones en vez de soltarlos. Con ellos está hecha casi toda la materia viva: C, H, O, N, P, S.',
  },
  halogeno: {
    nombre: 'Halógeno',
    token: '--pt-halogeno',
    desc: 'Grupo 17. Les falta UN electrón para completar la capa, así que son los no metales más reactivos. «Halógeno» quiere decir «formador de sales».',
  },
  noble: {
    nombre: 'Gas noble',
    token: '--pt-noble',
    desc: 'Grupo 18. La capa de valencia completa: por eso casi no reaccionan con nada. Son el modelo de estabilidad al que apunta la regla del octeto.',
  },
  lantanido: {
    nombre: 'Lantánido',
    token: '--pt-lantanido',
    desc: 'Bloque f del periodo 6, las «tierras raras». Muy parecidos entre sí porque el electrón que entra va a una capa interior. Imanes, láseres y pantallas.',
  },
  actinido: {
    nombre: 'Actínido',
    token: '--pt-actinido',
    desc: 'Bloque f del periodo 7. Todos radiactivos; del uranio en adelante, casi todos artificiales.',
  },
} satisfies Record<string, ElementFamily>

export type FamilyKey = keyof typeof ELEMENT_FAMILIES

/**
 * Decides by exclusion: 'lantanido' gives true, 'metaloide' false. The list is typed as plain
 * strings, so the compiler does not catch a misspelt or renamed key here.
 */
export const isMetal = (family: FamilyKey) => !['metaloide', 'nometal', 'halogeno', 'noble'].includes(family)

/**
 * The keys carry their accents, so a lookup must spell them the same way: 'solido' finds nothing.
 */
export const STATES_OF_MATTER = { sólido: 'Sólido', líquido: 'Líquido', gas: 'Gas', sintético: 'Sintético' }

export const ELEMENT_BLOCKS = { s: 'Bloque s', p: 'Bloque p', d: 'Bloque d', f: 'Bloque f' }
