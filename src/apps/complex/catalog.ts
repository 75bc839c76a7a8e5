import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const TOOLS: [name: string, tab: string, topic: string, description: string, aliases: string][] = [
  [
    'Formas de un complejo',
    'Calcular',
    'algebra/complejos',
    'Binómica, polar, trigonométrica y exponencial, con los pasos de cocientes, potencias y raíces.',
    'forma polar, forma binómica, módulo, argumento, De Moivre',
  ],
  [
    'Plano de Argand',
    'Argand',
    'algebra/complejos',
    'Arrastra números y mira cómo se construyen su suma, su producto o su potencia.',
    'plano complejo, afijo',
  ],
  [
    'Raíces n-ésimas',
    'Raíces',
    'algebra/complejos',
    'Las n raíces de un complejo, vértices de un polígono regular.',
    'raíces de la unidad, De Moivre',
  ],
  [
    'Coloreado de dominio',
    'Dominio',
    'calculo/complejo',
    'Pinta una función compleja para ver sus ceros, polos y cortes, o transforma una rejilla con ella.',
    'mapeo conforme, transformación de Möbius',
  ],
  [
    'Matrices complejas',
    'Matrices',
    'algebra/complejos',
    'Determinante, inversa, sistemas y autovalores con entradas complejas.',
    'sistema complejo, matriz hermítica',
  ],
  [
    'Circuito RLC',
    'AC',
    'algebra/complejos',
    'Impedancia, corriente, factor de potencia y diagrama fasorial, en serie o en paralelo.',
    'fasores, corriente alterna, impedancia, admitancia, resonancia',
  ],
]

export default [
  {
    kind: 'app',
    description:
      'Números complejos: formas, plano de Argand, raíces, funciones, matrices y corriente alterna.',
    aliases: ['imaginarios', 'números complejos', 'Argand', 'fasores'],
  },
  ...TOOLS.map(([name, tab, topic, description, aliases]): CatalogRecord => {
    const [category = '', sub = ''] = topic.split('/')
    const signature = `Complejos › ${tab}`
    return {
      name,
      kind: 'herramienta',
      tab,
      category,
      sub,
      signature,
      description,
      aliases: aliases.split(', '),
    }
  }),
] satisfies CatalogRecord[]
