/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  fn: 'Funciones',
  lm: 'Límites',
  dv: 'Derivadas',
  in: 'Integrales',
  av: 'Áreas y volúmenes',
  sr: 'Series',
  tr: 'Transformadas',
  sq: 'Sucesiones',
}
