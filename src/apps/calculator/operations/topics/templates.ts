/*
 * Turns a table of LaTeX templates into catalog operations that write into the input line instead
 * of opening a form. Each key is the operation's place in the catalog and its value the LaTeX to
 * insert, where `#0` and `#?` mark the slots still to be filled. A constant such as `\pi` has no
 * slot, and `\binom{#?}{#?}` has two.
 */
import type { OperationSpec } from '../operation.ts'

/** Topics that one template for the input line answers, by their place in the catalog. */
const TEMPLATES = {
  'aritmetica/basica/redondeo': '\\operatorname{round}\\left(#0;#?\\right)',
  'aritmetica/basica/piso': '\\operatorname{floor}\\left(#0\\right)',
  'aritmetica/basica/techo': '\\operatorname{ceil}\\left(#0\\right)',
  'aritmetica/basica/parte entera': '\\operatorname{fix}\\left(#0\\right)',
  'aritmetica/basica/valor absoluto': '\\left|#0\\right|',
  'aritmetica/potencias/raíz cuadrada': '\\sqrt{#0}',
  'aritmetica/potencias/raíz n-ésima': '\\sqrt[#?]{#0}',
  'aritmetica/potencias/exponencial': 'e^{#0}',
  'aritmetica/potencias/logaritmo': '\\log_{#?}\\left(#0\\right)',
  'aritmetica/constantes/π': '\\pi',
  'aritmetica/constantes/e': 'e',
  'aritmetica/constantes/φ': '\\phi',
  'aritmetica/constantes/i': 'i',
  'trigonometria/funciones/seno': '\\sin\\left(#0\\right)',
  'trigonometria/funciones/coseno': '\\cos\\left(#0\\right)',
  'trigonometria/funciones/tangente': '\\tan\\left(#0\\right)',
  'calculo/limites/límite': '\\lim_{x\\to #?}\\left(#0\\right)',
  'calculo/derivadas/derivada': '\\frac{d}{dx}\\left(#0\\right)',
  'calculo/integrales/integral indefinida': '\\int #0\\,dx',
  'calculo/integrales/integral definida': '\\int_{#?}^{#?}#0\\,dx',
  'calculo/series/sumatoria': '\\sum_{n=#?}^{#?}#0',
  'calculo/series/productoria': '\\prod_{n=#?}^{#?}#0',
  'discreta/combinatoria/factorial': '#0!',
  'discreta/combinatoria/variaciones': 'V_{#?,#?}',
  'discreta/combinatoria/permutaciones': 'P_{#?}',
  'discreta/combinatoria/combinaciones': 'C_{#?,#?}',
  'discreta/combinatoria/binomial': '\\binom{#?}{#?}',
}

/**
 * The list keeps the order of the table, because `Object.entries` returns such keys as they were
 * written. The entries carry no `fields` or `build`, so nothing is parsed or checked before the
 * template is inserted.
 */
export const templates: OperationSpec[] = Object.entries(TEMPLATES).map(([item, insert]) => ({
  item,
  insert,
}))
