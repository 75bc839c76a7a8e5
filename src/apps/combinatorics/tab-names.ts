/** The tabs, in the order of their strip. */
export const TAB_NAMES = { calc: 'Calcular', pascal: 'Pascal', wizard: '¿Cuál uso?' }
