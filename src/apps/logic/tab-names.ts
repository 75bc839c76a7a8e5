/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  table: 'Tabla',
  simp: 'Simplificar',
  arg: 'Argumentos',
  circ: 'Circuito',
  pred: 'Predicados',
}
