/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  gen: 'General',
  build: 'Construir',
  locus: 'Lugar geométrico',
  polar: 'Polar',
  cone: 'Cono',
  tan: 'Tangentes',
  pts: 'Puntos',
  orbit: 'Órbitas',
}
