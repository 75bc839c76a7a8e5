/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  tri: 'Triángulo',
  circ: 'Círculo',
  ang: 'Ángulos',
  idn: 'Identidades',
  eq: 'Ecuaciones',
  app: 'Aplicaciones',
  wav: 'Sinusoide',
}
