/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  program: 'Programa',
  trace: 'Traza',
  tables: 'Tablas',
  flow: 'Diagrama',
  python: 'Python',
}
