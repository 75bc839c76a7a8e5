import type { CatalogRecord } from '../../shell/catalog/sources.ts'

const tool = (sub: string) => ({ kind: 'herramienta', category: 'trigonometria', sub }) as const

export default [
  {
    kind: 'app',
    description: 'Triángulos, círculo unitario, ángulos, identidades, ecuaciones, problemas y sinusoides.',
    aliases: ['seno', 'coseno', 'tangente', 'razones trigonométricas'],
  },
  {
    ...tool('triangulos'),
    name: 'Resolución de triángulos',
    tab: 'Triángulo',
    signature: 'LLL, LAL, LLA, ALA',
    description: 'La pestaña Triángulo lo resuelve con tres datos, paso a paso y con el caso ambiguo.',
    aliases: ['ley de senos', 'ley de cosenos', 'caso ambiguo', 'triángulo rectángulo'],
  },
  {
    ...tool('triangulos'),
    name: 'Puntos notables del triángulo',
    tab: 'Triángulo',
    signature: 'G, I, O, H, N',
    description: 'Medianas, alturas, mediatrices y bisectrices, sus circunferencias y la recta de Euler.',
    aliases: ['baricentro', 'incentro', 'circuncentro', 'ortocentro', 'nueve puntos'],
  },
  {
    ...tool('triangulos'),
    name: 'Problemas de alturas y rumbos',
    tab: 'Aplicaciones',
    signature: 'h = d·tan α',
    description:
      'La pestaña Aplicaciones plantea el problema, lo dibuja y comprueba la semejanza de triángulos.',
    aliases: ['elevación', 'depresión', 'azimut', 'punto inaccesible', 'semejanza'],
  },
  {
    ...tool('angulos'),
    name: 'Círculo unitario',
    tab: 'Círculo',
    signature: 'P = (cos θ, sen θ)',
    description: 'Las seis razones como segmentos, con sus valores exactos en los múltiplos de 15° y de 18°.',
    aliases: ['circunferencia goniométrica', 'ángulos notables'],
  },
  {
    ...tool('angulos'),
    name: 'Reducción al primer cuadrante',
    tab: 'Ángulos',
    signature: 'sen 210° = −sen 30°',
    description: 'La pestaña Ángulos da un ángulo en todas las unidades, sus coterminales y su reducción.',
    aliases: ['coterminales', 'gradianes', 'DMS'],
  },
  {
    ...tool('funciones'),
    name: 'Verificar una identidad',
    tab: 'Identidades',
    signature: 'sen²x + cos²x = 1',
    description:
      'La pestaña Identidades busca un contraejemplo y, si no lo hay, pide la demostración al CAS.',
    aliases: ['identidades trigonométricas', 'ángulo doble', 'suma a producto'],
  },
  {
    ...tool('funciones'),
    name: 'Ecuaciones trigonométricas',
    tab: 'Ecuaciones',
    signature: 'a·f(B·x + C) + D = k',
    description: 'La solución general y las de un intervalo, también de ecuaciones e inecuaciones libres.',
    aliases: ['inecuación trigonométrica'],
  },
  {
    ...tool('funciones'),
    name: 'Sinusoide',
    tab: 'Sinusoide',
    signature: 'y = A·f(B(x − C)) + D',
    description:
      'Amplitud, periodo, desfase, rango, asíntotas y puntos clave, con un deslizador por coeficiente.',
    aliases: ['amplitud', 'periodo', 'desfase', 'onda'],
  },
] satisfies CatalogRecord[]
