/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  model: 'Modelo',
  graph: 'Gráfico',
  simplex: 'Simplex',
  dual: 'Dual/Sens.',
  integer: 'Entera',
  transport: 'Transporte',
  nonlinear: 'No lineal',
}
