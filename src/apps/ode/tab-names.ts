/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  solve: 'Resolver',
  field: 'Pendientes',
  phase: 'Fase',
  num: 'Numérico',
  lap: 'Laplace',
  special: 'Especiales',
}
