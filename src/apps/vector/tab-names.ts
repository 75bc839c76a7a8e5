/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  field: 'Campo',
  integrals: 'Integrales',
  theorems: 'Teoremas',
  plot: 'Gráfica',
  examples: 'Ejemplos',
  code: 'Código',
}
