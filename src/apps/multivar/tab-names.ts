/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  deriv: 'Derivadas',
  ext: 'Extremos',
  lag: 'Lagrange',
  int: 'Integrales',
  lim: 'Límites',
}
