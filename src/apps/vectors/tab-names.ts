/** The tabs, in the order of their strip. */
export const TAB_NAMES = { list: 'Vectores', ops: 'Operar', examples: 'Ejemplos' }
