/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  ops: 'Operaciones',
  venn: 'Venn',
  iv: 'Intervalos',
  rel: 'Relaciones',
  fun: 'Funciones',
}
