import type { AlgorithmsTab, TabContext } from './tab.ts'

/** The tabs that follow «Programa»; each is loaded when it is first opened. */
export const VIEWS: Record<string, (context: TabContext) => Promise<AlgorithmsTab>> = {
  trace: async (context) => (await import('./trace.ts')).createTraceTab(context),
  tables: async (context) => (await import('./tables.ts')).createTablesTab(context),
  flow: async (context) => (await import('./flow.ts')).createFlowTab(context),
  python: async (context) => (await import('./python.ts')).createPythonTab(context),
}
