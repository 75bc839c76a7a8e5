/** The tabs, in the order of their strip. */
export const TAB_NAMES = { convert: 'Convertir', calc: 'Calcular', const: 'Constantes', dim: 'Dimensional' }
