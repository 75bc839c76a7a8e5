/*
 * Supplies the description, alternative names and usage tip of the reference tables, with
 * `satisfies` checking their shape against `AboutTab`.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'Las constantes físicas con su incertidumbre, doce propiedades de 62 materiales y otras tablas de consulta.',
  aliases: ['CODATA', 'densidad', 'calor específico', 'índice de refracción', 'viscosidad', 'materiales'],
  tip: 'toca un valor para copiarlo con todas sus cifras; «→ Calc» escribe la constante en la Calculadora.',
} satisfies AboutTab
