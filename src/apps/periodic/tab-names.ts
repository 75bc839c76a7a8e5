/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  tabla: 'Tabla',
  elemento: 'Elemento',
  propiedades: 'Propiedades',
  comparar: 'Comparar',
  buscar: 'Buscar',
  quimica: 'Química',
}
