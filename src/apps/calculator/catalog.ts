import type { CatalogRecord } from '../../shell/catalog/sources.ts'

export default [
  {
    kind: 'app',
    description:
      'Calcula lo que escribas, exacto y en decimal, y guarda el historial: aritmética, funciones, matrices, integrales, unidades y las operaciones de cada tema de clase.',
    aliases: ['calcular', 'cuentas', 'historial', 'operaciones', 'científica'],
  },
] satisfies CatalogRecord[]
