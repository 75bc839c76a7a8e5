/*
 * Builds the entries of the statistics menu: work on the lists, regression, and shortcuts that
 * open a procedure or distribution with its settings filled in. Sorting, filling and deleting go
 * through showSheet, so the data tab is open before the sheet changes, while copying uses the
 * sheet as it stands. Shortcuts write into the shared state first and switch tab afterwards.
 */
import { optionsOf } from '../../kit/frames/controls.ts'
import { type MenuItem, optionsMenu } from '../../kit/menu.ts'
import { holdsOwnData, STATS_LISTS } from './data/lists.ts'
import type { StatsSheet } from './data/sheet.ts'
import { exportListsCsv, importListsCsv, pasteFromClipboard } from './data/transfer.ts'
import { emptyLists, withExample } from './state.ts'
import { type StatsApi, UNDO_HINT } from './tab.ts'

interface MenuTargets {
  select(tab: string): void
  /** Opens the data tab and gives its sheet. */
  showSheet(): StatsSheet
  sheet: StatsSheet
  regression: { sendToGraph(): void }
}

/**
 * Each key is written to the proc setting of 'inf' when its entry is chosen, so renaming one here
 * changes what that tab receives.
 */
const PROCEDURES = optionsOf({
  t1: 'Prueba t para la media',
  'ci-mean-t': 'Intervalo de confianza para la media',
  anova1: 'ANOVA de un factor + Tukey',
  chitable: 'χ² de independencia',
  mreg: 'Regresión lineal múltiple',
})

export function statsMenuItems(
  api: StatsApi,
  { select, showSheet, sheet, regression }: MenuTargets,
): MenuItem[] {
  const { state, ctx } = api
  // Read once, while the menu is built. The labels name this list, whereas an entry acts on the
  // sheet at the time it is run.
  const list = sheet.list()
  // Returns a handler instead of acting at once. opens('dist', { id: 'binomial', mode: 'le' })
  // overwrites those two settings when run and leaves the tab's other settings alone.
  const opens =
    <Tab extends 'reg' | 'dist' | 'inf'>(tab: Tab, settings: Partial<(typeof state)[Tab]>) =>
    () => {
      Object.assign(state[tab], settings)
      select(tab)
    }
  return [
    {
      label: 'Datos',
      children: [
        { label: `Copiar ${list}`, run: () => sheet.copy() },
        { label: 'Copiar todas las listas', run: () => sheet.copy(STATS_LISTS) },
        { label: 'Pegar desde el portapapeles', run: () => pasteFromClipboard(ctx, showSheet) },
        { label: 'Importar CSV…', run: () => importListsCsv(ctx, showSheet) },
        { label: 'Exportar CSV', run: () => sheet.commit() && exportListsCsv(api) },
        { label: `Ordenar ${list} ascendente`, run: () => showSheet().sort(false) },
        { label: `Ordenar ${list} descendente`, run: () => showSheet().sort(true) },
        { label: `Rellenar ${list} con 1, 2, …, 10`, run: () => showSheet().fillSeq(1, 10, 1) },
        { label: `Insertar fila en ${list}`, run: () => showSheet().insertRow() },
        { label: `Borrar fila de ${list}`, run: () => showSheet().deleteRow() },
        { label: `Borrar la lista ${list}`, run: () => showSheet().clearList() },
        { label: 'Borrar todas las listas', run: () => showSheet().clearAll() },
        {
          label: 'Cargar los datos de ejemplo',
          run() {
            sheet.cancel()
            // Has to be asked before emptyLists, while the user's data is still there. The undo
            // hint appears only if such data was replaced.
            const isOwn = holdsOwnData(state)
            emptyLists(state)
            withExample(state)
            api.persist()
            showSheet()
            if (isOwn) ctx.toast(`Datos de ejemplo cargados. ${UNDO_HINT}`, 'info')
          },
        },
      ],
    },
    {
      label: 'Regresión',
      children: [
        { label: 'Comparar los 8 modelos', run: opens('reg', { compare: true }) },
        {
          label: 'Graficar en Gráficas 2D',
          run() {
            select('reg')
            regression.sendToGraph()
          },
        },
      ],
    },
    optionsMenu('Inferencia', PROCEDURES, (proc) => opens('inf', { proc })()),
    { label: 'Distribución normal', run: opens('dist', { id: 'normal' }) },
    { label: 'Distribución binomial', run: opens('dist', { id: 'binomial', mode: 'le' }) },
  ]
}
