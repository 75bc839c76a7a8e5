/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  tvm: 'TVM',
  rates: 'Tasas',
  amort: 'Amortización',
  flows: 'Flujos',
  deprec: 'Depreciación',
  bonds: 'Bonos',
  more: 'Más',
}
