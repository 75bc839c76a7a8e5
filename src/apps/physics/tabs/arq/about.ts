/*
 * Plain texts that present the Arquímedes tab; `satisfies` checks them against `AboutTab` while
 * keeping their own narrower type.
 */
import type { AboutTab } from '../../about.ts'

export default {
  description:
    'El principio de Arquímedes: un cubo que flota o se hunde, su peso aparente en un dinamómetro y la corona de Hierón.',
  aliases: ['Arquímedes', 'empuje', 'peso aparente', 'densidad', 'corona de Hierón'],
  tip: 'arrastra el cubo hasta el fondo y suéltalo; prueba con hierro en mercurio.',
} satisfies AboutTab
