/*
 * Gives the catalog one record for the app as a whole and one for each chemistry tool inside it,
 * so that a tool can be found by its own name. The tool records share their kind and category, and
 * each names the tab that holds it. Aliases add other words for the same thing, such as «peso
 * molecular» for «Masa molar».
 */
import type { CatalogRecord } from '../../shell/catalog/sources.ts'

/**
 * `as const` keeps these values as literal types; as plain strings they would not fit a record
 * type that lists the allowed ones.
 */
const tool = { kind: 'herramienta', category: 'aplicadas', sub: 'unidades', area: 'Química' } as const

/**
 * `satisfies` checks each record without widening the type of the array. A tool's `tab` repeats a
 * tab name as text, so renaming a tab means changing it here too.
 */
export default [
  {
    kind: 'app',
    functions: '',
    description: 'Los 118 elementos, sus fichas y tendencias, y herramientas de química con pasos.',
    aliases: ['química', 'elementos', 'isótopos', 'electronegatividad'],
  },
  {
    ...tool,
    name: 'Configuración electrónica',
    tab: 'Elemento',
    signature: '[Ar] 4s² 3d⁶',
    description: 'La pestaña Elemento la deduce con la regla de Madelung y explica las excepciones.',
    aliases: ['orbitales', 'electrones de valencia', 'regla de Hund'],
  },
  {
    ...tool,
    name: 'Masa molar',
    tab: 'Química',
    signature: 'CuSO4·5H2O',
    description: 'La pestaña Química pesa una fórmula y da su composición centesimal.',
    aliases: ['peso molecular', 'composición porcentual'],
  },
  {
    ...tool,
    name: 'Balanceo de ecuaciones químicas',
    tab: 'Química',
    signature: 'H2 + O2 -> H2O',
    description: 'La pestaña Química halla los coeficientes, también con iones y electrones.',
    aliases: ['ajustar reacciones', 'redox'],
  },
  {
    ...tool,
    name: 'Estequiometría',
    tab: 'Química',
    signature: 'n = m / M',
    description:
      'La pestaña Química pasa de gramos a moles y partículas, y halla el reactivo limitante y el rendimiento.',
    aliases: ['moles', 'reactivo limitante', 'Avogadro'],
  },
  {
    ...tool,
    name: 'Disoluciones',
    tab: 'Química',
    signature: 'C₁·V₁ = C₂·V₂',
    description: 'La pestaña Química calcula concentraciones, lo que hay que pesar y diluciones.',
    aliases: ['molaridad', 'molalidad', 'ppm', 'dilución'],
  },
  {
    ...tool,
    name: 'pH de ácidos y bases',
    tab: 'Química',
    signature: 'pH = −log[H₃O⁺]',
    description: 'La pestaña Química lo calcula para ácidos y bases monopróticos, fuertes o débiles.',
    aliases: ['pOH', 'Ka', 'pKa'],
  },
  {
    ...tool,
    name: 'Gas ideal',
    tab: 'Química',
    signature: 'PV = nRT',
    description: 'La pestaña Química despeja la presión, el volumen, los moles o la temperatura.',
    aliases: ['ley de los gases'],
  },
] satisfies CatalogRecord[]
