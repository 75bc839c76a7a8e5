/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  data: 'Datos',
  desc: 'Descriptiva',
  charts: 'Gráficos',
  reg: 'Regresión',
  dist: 'Distrib.',
  inf: 'Inferencia',
}
