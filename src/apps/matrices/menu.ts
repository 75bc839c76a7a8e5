/*
 * Builds the menu of the matrices app as groups of entries, each a label with a function to run.
 * Choosing an entry writes its preset fields into the state of a tab and then opens that tab, so
 * the tab already finds the choice when it is shown. The last entry instead switches how numbers
 * are displayed.
 */
import type { MenuItem } from '../../kit/menu.ts'
import type { MatricesApi, MatricesState, MatricesTab } from './state.ts'

/** Every computation by its name, each opening its tab. */
export function matricesMenu(api: MatricesApi): MenuItem[] {
  const { state } = api
  // The type parameter ties `fields` to the state of the chosen tab, so a preset for another tab
  // does not compile.
  function item<Tab extends Exclude<MatricesTab, 'editor'>>(
    label: string,
    tab: Tab,
    fields?: Partial<MatricesState[Tab]>,
  ) {
    function run() {
      Object.assign(state[tab], fields)
      api.setTab(tab)
      // An entry without presets, such as the expression line, just opens its tab and announces no
      // answer.
      if (fields) api.expectAnswer()
    }
    return { label, run }
  }
  function toggleDisplay() {
    state.display = state.display === 'dec' ? 'frac' : 'dec'
    // Setting the current tab again shows it anew with the changed display.
    api.setTab(state.tab as MatricesTab)
  }
  // The elimination entries also set `step` to 0, so that a newly chosen method does not open at
  // the step reached in the previous one.
  return [
    {
      label: 'Operaciones con matrices',
      children: [
        item('Determinante', 'ops', { op: 'det' }),
        item('Inversa', 'ops', { op: 'inv' }),
        item('Traspuesta', 'ops', { op: 'transpose' }),
        item('Traza', 'ops', { op: 'trace' }),
        item('Rango', 'ops', { op: 'rank' }),
        item('Potencia', 'ops', { op: 'power' }),
        item('Normas y condición', 'ops', { op: 'norms' }),
        item('Línea de expresiones', 'expr'),
      ],
    },
    {
      label: 'Sistemas y eliminación',
      children: [
        item('Eliminación gaussiana', 'elim', { mode: 'gauss', step: 0 }),
        item('Gauss-Jordan (rref)', 'elim', { mode: 'gj', step: 0 }),
        item('Sistema Ax = b', 'sys', { method: 'gj' }),
        item('Regla de Cramer', 'sys', { method: 'cramer' }),
        item('Núcleo, imagen y bases', 'spaces', { op: 'fund' }),
        item('Gram-Schmidt', 'spaces', { op: 'gs' }),
        item('Mínimos cuadrados', 'spaces', { op: 'ls' }),
      ],
    },
    {
      label: 'Valores propios',
      children: [
        item('Polinomio característico', 'eigen', { op: 'eigen' }),
        item('Valores y vectores propios', 'eigen', { op: 'eigen' }),
        item('Diagonalizar', 'eigen', { op: 'diag' }),
        item('Forma de Jordan', 'eigen', { op: 'jordan' }),
        item('Cayley-Hamilton', 'eigen', { op: 'ch' }),
        item('Exponencial de matriz', 'eigen', { op: 'exp' }),
      ],
    },
    {
      label: 'Descomposiciones',
      children: [
        item('LU', 'decomp', { op: 'lu' }),
        item('QR', 'decomp', { op: 'qr' }),
        item('Cholesky', 'decomp', { op: 'chol' }),
        item('SVD', 'decomp', { op: 'svd' }),
        item('Schur', 'decomp', { op: 'schur' }),
        item('Forma cuadrática', 'decomp', { op: 'quad' }),
      ],
    },
    { label: 'Fracciones ⇄ decimales', run: toggleDisplay },
  ]
}
