/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  calc: 'Calcular',
  argand: 'Argand',
  roots: 'Raíces',
  domain: 'Dominio',
  matrix: 'Matrices',
  ac: 'AC',
}
