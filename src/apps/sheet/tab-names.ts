/** The tabs, in the order of their strip. */
export const TAB_NAMES = { hoja: 'Hoja', graf: 'Gráfica', est: 'Estadística' }
