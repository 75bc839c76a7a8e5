import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const tool = (name: string, signature: string, description: string, ...aliases: string[]) =>
  ({
    kind: 'herramienta',
    category: 'numerico',
    sub: 'optimizacion',
    name,
    signature,
    description,
    aliases,
  }) as const

export default [
  {
    kind: 'app',
    description:
      'Programación lineal y entera, transporte, asignación y optimización no lineal, paso a paso.',
    aliases: ['investigación de operaciones', 'programación lineal'],
  },
  tool(
    'Método gráfico',
    'max z = 3x + 5y',
    'En la pestaña Gráfico: región factible, vértices y recta de nivel.',
    'región factible',
  ),
  tool(
    'Simplex',
    'zⱼ − cⱼ ≥ 0',
    'En la pestaña Simplex: todas las tablas, con fracciones exactas.',
    'gran M',
    'dos fases',
    'simplex dual',
    'Bland',
  ),
  tool(
    'Dualidad y sensibilidad',
    'z* = w*',
    'En la pestaña Dual/Sens.: el dual, los precios sombra y los rangos.',
    'precio sombra',
    'holgura complementaria',
    'costo reducido',
  ),
  tool(
    'Ramificación y acotación',
    'entera x, y',
    'En la pestaña Entera: el árbol de un programa entero o binario.',
    'programación entera',
    'mochila',
  ),
  tool(
    'Problema de transporte',
    'cᵢⱼ − uᵢ − vⱼ ≥ 0',
    'En la pestaña Transporte: solución inicial y mejora por MODI.',
    'esquina noroeste',
    'costo mínimo',
    'Vogel',
    'MODI',
  ),
  tool(
    'Método húngaro',
    'A1 → T2',
    'En la pestaña Transporte: la mejor asignación de agentes a tareas.',
    'asignación',
  ),
  tool(
    'Optimización no lineal',
    '∇f = 0',
    'En la pestaña No lineal: iteraciones y camino hacia un óptimo local.',
    'sección áurea',
    'descenso de gradiente',
    'Newton',
    'Armijo',
  ),
] satisfies CatalogRecord[]
