import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const topic = { kind: 'herramienta', category: 'numerico', sub: 'aproximacion' } as const

export default [
  {
    kind: 'app',
    description: 'Editor y consola de Python, con autocompletado, diagrama de flujo, SymPy y ejemplos.',
    aliases: ['python', 'programar', 'código', 'script', 'sympy', 'numpy'],
  },
  {
    ...topic,
    name: 'Dibujar desde Python',
    tab: 'Código',
    signature: 'tavelo.plot(expresión, …)',
    description: 'Envía a Gráficas 2D expresiones de SymPy, textos o dos listas de números.',
    aliases: ['plot', 'matplotlib'],
  },
  {
    ...topic,
    name: 'Usar el CAS desde Python',
    tab: 'Código',
    signature: 'tavelo.cas("orden")',
    description:
      'Devuelve como texto la respuesta del CAS; tavelo.enviar_al_cas deja la orden en su cuaderno.',
  },
  {
    ...topic,
    name: 'Diagrama de flujo de un programa',
    tab: 'Diagrama',
    signature: 'Programación › Diagrama',
    description:
      'Dibuja el flujo del programa de Python o de una de sus funciones, y lo exporta como SVG o PNG.',
    aliases: ['organigrama', 'ordinograma'],
  },
] satisfies CatalogRecord[]
