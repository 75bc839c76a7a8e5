import type { InlineShortcutDefinitions } from 'mathlive'
import { eachFunction, spellingsOf } from '../../engines/functions.ts'

/** Between these, a run of letters is a word of its own and not the end of a name. */
const ALONE = 'nothing+digit+function+frac+surd+binop+relop+punct+array+openfence+closefence+space+text'

const named = (latex: string, ...typed: string[]) => typed.map((word) => [word, latex] as const)
const greek = (...names: string[]) => names.map((name) => [name, `\\${name}`] as const)

/**
 * What letters and signs become on the editor's own keyboard. Functions go by their Spanish and their English
 * names; a name that contains a shorter one (asin, log10) must stand here too, or the shorter one would be taken.
 */
export const TYPED_SHORTCUTS: InlineShortcutDefinitions = {
  ...Object.fromEntries([
    ...[...eachFunction('latex')].flatMap(([name, latex]) => named(latex, ...spellingsOf(name))),
    ...named('\\log\\left(#?\\right)', 'log10('),
    ...named('\\log_{2}\\left(#?\\right)', 'log2('),
    ...named('\\gcd', 'gcd'),
    ...named('\\det', 'det'),
    ...named('\\arg', 'arg'),
    ...named('\\operatorname{lcm}', 'lcm'),
    ...named('\\sqrt{#?}', 'sqrt', 'raiz', 'raíz', '√'),
    ...named('\\sqrt[3]{#?}', 'cbrt', '∛'),
    ...named('\\sqrt[#?]{#?}', 'nthroot', 'nthRoot'),
    ...named('\\int', 'int', '∫'),
    ...named('\\sum_{#?}^{#?}', 'sum', 'suma', '∑'),
    ...named('\\prod_{#?}^{#?}', 'prod'),
    ...named('\\lim_{#?\\to#?}', 'lim'),
    ...named('\\infty', 'infty', 'infinito', 'infinity', '∞'),
    ...greek(
      'alpha',
      'beta',
      'gamma',
      'delta',
      'epsilon',
      'zeta',
      'theta',
      'kappa',
      'lambda',
      'sigma',
      'omega',
    ),
    ...greek('Gamma', 'Delta', 'Theta', 'Lambda', 'Sigma', 'Omega', 'pi', 'Pi', 'nabla'),
    ...named('\\pi', 'π'),
  ]),
  ...Object.fromEntries(
    ['eta', 'mu', 'nu', 'phi', 'psi', 'rho', 'tau', 'chi', 'Phi', 'Psi'].map((name) => [
      name,
      { after: ALONE, value: `\\${name}` },
    ]),
  ),
  oo: { after: ALONE, value: '\\infty' },
  deg: { after: 'digit+space', value: '\\degree' },
  mod: '\\bmod',
  '*': '\\cdot',
  '**': '^{#?}',
  '×': '\\times',
  '÷': '\\div',
  '%': '\\%',
  '&': '\\&',
  $: '\\$',
  "''": '^{\\doubleprime}',
  '+-': '\\pm',
  '±': '\\pm',
  '≠': '\\ne',
  '<=': '\\le',
  '≤': '\\le',
  '>=': '\\ge',
  '≥': '\\ge',
  '->': '\\to',
  '...': '\\ldots',
  ':=': '\\coloneq',
}

/** The editor's own texts that it lacks in Spanish, or has with faults. */
export const MATH_FIELD_TEXTS: Record<string, string> = {
  'tooltip.cut to clipboard': 'Cortar',
  'tooltip.copy to clipboard': 'Copiar',
  'tooltip.paste from clipboard': 'Pegar',
  'tooltip.toggle virtual keyboard': 'Teclado en pantalla',
  'tooltip.menu': 'Menú',
  'menu.array.add row above': 'Añadir fila encima',
  'menu.array.add row below': 'Añadir fila debajo',
  'menu.array.add column before': 'Añadir columna antes',
  'menu.array.add column after': 'Añadir columna después',
  'menu.array.delete row': 'Quitar fila',
  'menu.array.delete rows': 'Quitar las filas elegidas',
  'menu.array.delete column': 'Quitar columna',
  'menu.array.delete columns': 'Quitar las columnas elegidas',
}
