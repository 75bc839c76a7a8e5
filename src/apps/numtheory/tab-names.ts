/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  primos: 'Primos',
  mcd: 'MCD',
  mod: 'Modular',
  clas: 'Clásicos',
  bases: 'Bases',
  cripto: 'Cripto',
}
