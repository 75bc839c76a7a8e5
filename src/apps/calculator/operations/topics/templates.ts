import type { OperationSpec } from '../operation.ts'

/** Topics that one template for the input line answers: id, place in the catalog, title, template. */
const TEMPLATES = [
  [
    'round',
    'aritmetica/basica/redondeo',
    'Redondeo a n decimales',
    '\\operatorname{round}\\left(#0;#?\\right)',
  ],
  ['floor', 'aritmetica/basica/piso', 'Piso ⌊x⌋', '\\operatorname{floor}\\left(#0\\right)'],
  ['ceil', 'aritmetica/basica/techo', 'Techo ⌈x⌉', '\\operatorname{ceil}\\left(#0\\right)'],
  ['fix', 'aritmetica/basica/parte entera', 'Parte entera (truncar)', '\\operatorname{fix}\\left(#0\\right)'],
  ['abs', 'aritmetica/basica/valor absoluto', 'Valor absoluto', '\\left|#0\\right|'],
  ['sqrt', 'aritmetica/potencias/raíz cuadrada', 'Raíz cuadrada', '\\sqrt{#0}'],
  ['root', 'aritmetica/potencias/raíz n-ésima', 'Raíz n-ésima', '\\sqrt[#?]{#0}'],
  ['exp', 'aritmetica/potencias/exponencial', 'Exponencial', 'e^{#0}'],
  ['log', 'aritmetica/potencias/logaritmo', 'Logaritmo en base b', '\\log_{#?}\\left(#0\\right)'],
  ['pi', 'aritmetica/constantes/π', 'Número π', '\\pi'],
  ['e', 'aritmetica/constantes/e', 'Número e', 'e'],
  ['phi', 'aritmetica/constantes/φ', 'Número áureo φ', '\\phi'],
  ['i', 'aritmetica/constantes/i', 'Unidad imaginaria i', 'i'],
  ['sin', 'trigonometria/funciones/seno', 'Seno', '\\sin\\left(#0\\right)'],
  ['cos', 'trigonometria/funciones/coseno', 'Coseno', '\\cos\\left(#0\\right)'],
  ['tan', 'trigonometria/funciones/tangente', 'Tangente', '\\tan\\left(#0\\right)'],
  ['limit', 'calculo/limites/límite', 'Límite', '\\lim_{x\\to #?}\\left(#0\\right)'],
  ['diff', 'calculo/derivadas/derivada', 'Derivada', '\\frac{d}{dx}\\left(#0\\right)'],
  ['int', 'calculo/integrales/integral indefinida', 'Integral indefinida', '\\int #0\\,dx'],
  ['defint', 'calculo/integrales/integral definida', 'Integral definida', '\\int_{#?}^{#?}#0\\,dx'],
  ['sum', 'calculo/series/sumatoria', 'Sumatoria', '\\sum_{n=#?}^{#?}#0'],
  ['prod', 'calculo/series/productoria', 'Productoria', '\\prod_{n=#?}^{#?}#0'],
  ['factorial', 'discreta/combinatoria/factorial', 'Factorial', '#0!'],
  ['variations', 'discreta/combinatoria/variaciones', 'Variaciones de m elementos de n en n', 'V_{#?,#?}'],
  ['permutations', 'discreta/combinatoria/permutaciones', 'Permutaciones de n elementos', 'P_{#?}'],
  [
    'combinations',
    'discreta/combinatoria/combinaciones',
    'Combinaciones de m elementos de n en n',
    'C_{#?,#?}',
  ],
  ['binomial', 'discreta/combinatoria/binomial', 'Coeficiente binomial', '\\binom{#?}{#?}'],
] as const

export const templates: OperationSpec[] = TEMPLATES.map(([id, item, title, insert]) => ({
  id,
  item,
  title,
  insert,
}))
