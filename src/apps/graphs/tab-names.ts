/** The tabs, in the order of their strip. */
export const TAB_NAMES = { algo: 'Grafo', data: 'Datos', pert: 'PERT-CPM', iso: 'Isomorfismo' }
