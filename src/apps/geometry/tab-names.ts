/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  area: 'Áreas',
  pick: 'Pick',
  sol: 'Sólidos',
  rev: 'Revolución',
  intg: 'Entre curvas',
  ana: 'Analítica',
}
