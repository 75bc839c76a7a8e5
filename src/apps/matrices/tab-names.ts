/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  editor: 'Editor',
  expr: 'Expresión',
  ops: 'Operaciones',
  elim: 'Eliminación',
  sys: 'Sistemas',
  spaces: 'Espacios',
  eigen: 'Autovalores',
  decomp: 'Descomposiciones',
}
