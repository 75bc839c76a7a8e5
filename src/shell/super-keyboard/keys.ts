/*
 * Holds the whole content of the super keyboard as data: tabs contain sections, and sections
 * contain keys, each with a LaTeX template and, where given, a plain text form. Small builders
 * write the entries: plain, call and grid work out a template and pass it to key, while section
 * and notation wrap finished keys. The table is built once, when the module loads, so the builders
 * and the Greek list have to stand above it. Readers either go through it in order with
 * walkSuperKeys or look up one key in SUPER_KEYS_BY_ID, which is filled from that same walk.
 */
import { withoutAccents } from '../../domain/quantities/search-text.ts'
import { eachFunction } from '../../engines/functions.ts'
import type { Meaning } from '../keys/model.ts'

/** One key of the super keyboard: a template for formulas that the keypad has no room for. */
export interface SuperKeyboardKey {
  /**
   * Must be unique over all tabs, not just within a section, and upper and lower case count as
   * different: g-pi and G-pi are two keys. Favourites and recent keys are stored under it, and a
   * stored id that matches no key is dropped, so renaming a key loses it from what a student has
   * saved. For a key made by call without an ascii of its own, the id is also the text that is
   * written: cos gives 'cos(', so there it has to stay the name of the function.
   */
  id: string
  /** What it stands for, sometimes several names separated by commas; shown and searched. */
  name: string
  /** `#0` takes the selection, `#@` what stands before the caret, `#?` is a gap. */
  latex: string
  /** The same for plain text fields. */
  ascii?: string
  /**
   * Set only where the template alone does not say enough, and left out otherwise, so readers must
   * allow for undefined. The minus key and both ÷ keys, entre and r-entre, carry 'operator'; the
   * fraction carries 'fraction'; '\times10^{#?}' carries 'ten' and '10^{#0}' carries 'value'. Keys
   * that insert the same template should agree here, as the two ÷ keys do.
   */
  means?: Meaning
  /** Further words to find it by. */
  tags?: string
  /** Covers two columns. */
  wide?: boolean
}

/**
 * A titled group of keys within a tab. The topic belongs to the section because one tab can mix
 * several: Funciones has sections of trigonometria, aritmetica and discreta, and Matrices ends
 * with one of algebra. The sections of Griego and Relaciones have no topic at all, so code that
 * follows category must cope with its absence.
 */
export interface SuperKeyboardSection {
  /**
   * Different for each section of a tab, so it can tell them apart there, but it may repeat the
   * name of the tab itself, as Matrices and Conjuntos do.
   */
  title: string
  /** The id of the topic that the section belongs to. */
  category?: string
  /** What the student should know before using them. */
  note?: string
  /**
   * Kept in the order written. Two sections may hold keys with the same template but another id
   * and plain text: '\cdot' writes '*' as punto-mult and 'dot(' as pescalar. A template therefore
   * does not identify a key.
   */
  keys: readonly SuperKeyboardKey[]
}

/**
 * One page of the keyboard. Its id, icon and name are independent of each other and of the topics
 * of its sections: the tab with id combinatoria shows the icon nCr and the name Probabilidad, and
 * its first section belongs to discreta.
 */
export interface SuperKeyboardTab {
  /**
   * The tab last used is remembered by this id across reloads, and a stored value that is no tab
   * falls back to basico. Renaming an id makes the keyboard forget that choice, and basico itself
   * has to stay in the table.
   */
  id: string
  /**
   * Short plain text such as '123', 'f(x)' or '∫', not LaTeX and not the name of an image.
   */
  icon: string
  name: string
  /**
   * Keys are reached only through their sections, so even a tab with a single group, such as
   * Complejos, wraps it in one.
   */
  sections: readonly SuperKeyboardSection[]
}

/**
 * The optional fields of a key, without id, name and latex, so that what is spread last in key is
 * not meant to replace those three. In call the extras come after the plain text made from the id
 * and do replace it: call('log', …) would write 'log(', but its extra ascii makes that 'log10('.
 * This matters because 'log(' is the text of logb, the logaritmo en base b. Extras without ascii,
 * like the tags of ln, leave 'ln(' as it is.
 */
type Extra = Pick<SuperKeyboardKey, 'ascii' | 'means' | 'tags' | 'wide'>

/**
 * The one place where a key object is made; the other builders end here. An omitted extra spreads
 * nothing, so the optional fields are missing and not set to undefined. A key without ascii can
 * still have a plain text worked out from its template: mayor-igual has only '\ge' and writes '≥',
 * while vflecha has none that fits and gives undefined. Give ascii when the text must differ from
 * the template, as with '\times', which is '*' for por and 'cross(' for pvectorial.
 */
const key = (id: string, name: string, latex: string, extra: Extra = {}): SuperKeyboardKey => ({
  id,
  name,
  latex,
  ...extra,
})

/** A key whose plain text is what it shows. */
const plain = (id: string, name: string, text: string) => key(id, name, text, { ascii: text })

/** The name of a function with its brackets. */
const call = (id: string, name: string, command = eachFunction('latex').get(id), extra: Extra = {}) =>
  key(id, name, `${command}\\left(#0\\right)`, { ascii: `${id}(`, ...extra })

/**
 * Makes a matrix, a determinant or a column vector with a gap in each cell. Rows come before
 * columns, as in the names: m23 passes 2, 3 and m32 passes 3, 2. The environment picks the
 * delimiters, round brackets for pmatrix and vertical bars for vmatrix. No key made here sets
 * ascii, so the plain text has to come from the template: m22 gives '[['.
 */
const grid = (
  id: string,
  name: string,
  environment: string,
  rows: number,
  columns: number,
  extra?: Extra,
) => {
  // Array(columns) has only empty slots, which join would turn into empty cells, so fill has to
  // come first. The & stands only between cells: three columns give '#?&#?&#?', and the single
  // column of vcol2 gives '#?' with no & at all.
  const row = Array(columns).fill('#?').join('&')
  // The four backslashes in the source are two in the string, which is the row break of LaTeX;
  // with two in the source a single one would be left and the rows would not be separated. For m22
  // the result is '\begin{pmatrix}#?&#?\\#?&#?\end{pmatrix}'. No break follows the last row, since
  // join writes only between rows.
  return key(
    id,
    name,
    `\\begin{${environment}}${Array(rows).fill(row).join('\\\\')}\\end{${environment}}`,
    extra,
  )
}

/**
 * Takes the keys as separate arguments, so lists made by map or from a string have to be spread
 * into the call, as the digits and the Greek letters are. A falsy category spreads nothing, which
 * leaves the optional field out instead of storing an empty topic. The note is not a parameter;
 * notation adds it around the result of this function.
 */
const section = (title: string, category: string, ...keys: SuperKeyboardKey[]): SuperKeyboardSection => ({
  title,
  ...(category && { category }),
  keys,
})

/** What names events and distributions; their values are found in Estadística, not in a formula. */
const notation = (title: string, ...keys: SuperKeyboardKey[]): SuperKeyboardSection => ({
  ...section(title, 'probabilidad', ...keys),
  note: 'notación de Estadística',
})

/**
 * Each row gives the Spanish name, the small letter and the capital, in the order of the Greek
 * alphabet. The Griego tab goes through the list twice, so 24 rows become 48 keys: theta gives
 * g-theta with '\theta' and G-theta with '\Theta'. Accents are taken off for the id but stay in
 * the name shown. Capitals that look like Latin letters are written as those letters, because
 * LaTeX has no command of its own for them, and the same holds for the small ómicron. The const
 * assertion keeps every row a tuple of three, so the destructuring by position stays typed.
 */
const GREEK = [
  ['alfa', '\\alpha', 'A'],
  ['beta', '\\beta', 'B'],
  ['gamma', '\\gamma', '\\Gamma'],
  ['delta', '\\delta', '\\Delta'],
  ['épsilon', '\\epsilon', 'E'],
  ['dseta', '\\zeta', 'Z'],
  ['eta', '\\eta', 'H'],
  ['theta', '\\theta', '\\Theta'],
  ['iota', '\\iota', 'I'],
  ['kappa', '\\kappa', 'K'],
  ['lambda', '\\lambda', '\\Lambda'],
  ['mu', '\\mu', 'M'],
  ['nu', '\\nu', 'N'],
  ['xi', '\\xi', '\\Xi'],
  ['ómicron', 'o', 'O'],
  ['pi', '\\pi', '\\Pi'],
  ['rho', '\\rho', 'P'],
  ['sigma', '\\sigma', '\\Sigma'],
  ['tau', '\\tau', 'T'],
  ['ípsilon', '\\upsilon', '\\Upsilon'],
  ['fi', '\\phi', '\\Phi'],
  ['ji', '\\chi', 'X'],
  ['psi', '\\psi', '\\Psi'],
  ['omega', '\\omega', '\\Omega'],
] as const

/**
 * The order here is the order of walkSuperKeys, so moving an entry moves it for everything that
 * reads the walk. The digits, for instance, are spread from '7894561230' and stand as on a keypad,
 * with ids d7, d8, d9 and so on. A template with '#@' builds on what is already written, as in
 * '#@^{2}', while '#0' sits where an argument goes, as in '\sqrt{#0}'. Most plain texts of
 * functions end in an open bracket, and 'mod' has spaces around it because it stands between two
 * numbers. A new key needs an unused id and a template that KaTeX can draw.
 */
export const SUPER_KEYBOARD: readonly SuperKeyboardTab[] = [
  {
    id: 'basico',
    icon: '123',
    name: 'Básico',
    sections: [
      section(
        'Números y operaciones',
        'aritmetica',
        ...[...'7894561230'].map((digit) => plain(`d${digit}`, `dígito ${digit}`, digit)),
        plain('punto', 'punto decimal', '.'),
        plain('coma', 'coma', ','),
        plain('mas', 'más, suma', '+'),
        key('menos', 'menos, resta', '-', { ascii: '-', means: 'operator' }),
        key('por', 'por, multiplicación', '\\times', { ascii: '*' }),
        key('punto-mult', 'punto de multiplicación', '\\cdot', { ascii: '*' }),
        key('entre', 'entre, división', '\\div', { ascii: '/', means: 'operator' }),
        plain('igual', 'igual', '='),
        key('fraccion', 'fracción', '\\frac{#0}{#?}', {
          ascii: '/',
          means: 'fraction',
          tags: 'cociente division',
        }),
        // A number beside a fraction is read as a product, so the sum is written out.
        key('fraccion-mixta', 'fracción mixta', '\\left(#?+\\frac{#?}{#?}\\right)', {
          ascii: ' ', // 2 1/2
        }),
        key('ee', 'notación científica, por diez a la', '\\times10^{#?}', {
          ascii: 'e',
          means: 'ten',
          tags: 'exponente cientifica',
        }),
        key('abs', 'valor absoluto', '\\left|#0\\right|', { ascii: 'abs(' }),
        key('factorial', 'factorial', '#@!', { ascii: '!' }),
        key('porcentaje', 'porcentaje', '\\%', { ascii: '%', tags: 'por ciento' }),
      ),
      section(
        'Potencias y raíces',
        'aritmetica',
        key('potencia', 'potencia', '#@^{#?}', { ascii: '^', tags: 'exponente elevado' }),
        key('cuadrado', 'al cuadrado', '#@^{2}', { ascii: '^2' }),
        key('cubo', 'al cubo', '#@^{3}', { ascii: '^3' }),
        key('reciproco', 'recíproco, potencia menos uno', '#@^{-1}', { ascii: '^(-1)' }),
        key('raiz', 'raíz cuadrada', '\\sqrt{#0}', { ascii: 'sqrt(' }),
        key('raiz3', 'raíz cúbica', '\\sqrt[3]{#0}', { ascii: 'cbrt(' }),
        key('raizn', 'raíz n-ésima', '\\sqrt[#?]{#0}', { ascii: 'nthRoot(' }),
        key('diez-a', 'diez a la', '10^{#0}', { ascii: '10^(', means: 'value' }),
      ),
      section(
        'Agrupación',
        'aritmetica',
        key('parentesis', 'paréntesis', '\\left(#0\\right)', { ascii: '(' }),
        key('corchetes', 'corchetes', '\\left[#0\\right]', { ascii: '[' }),
        key('llaves', 'llaves', '\\left\\{#0\\right\\}', { ascii: '{' }),
        plain('par-abre', 'abre paréntesis', '('),
        plain('par-cierra', 'cierra paréntesis', ')'),
      ),
      section(
        'Constantes',
        'aritmetica',
        key('pi', 'pi', '\\pi', { ascii: 'pi' }),
        plain('euler', 'número e de Euler', 'e'),
        key('aureo', 'número áureo fi', '\\varphi', { ascii: 'phi', tags: 'oro' }),
        key('tau', 'tau, dos pi', '\\tau', { ascii: 'tau' }),
      ),
    ],
  },
  {
    id: 'funciones',
    icon: 'f(x)',
    name: 'Funciones',
    sections: [
      section(
        'Ángulos',
        'trigonometria',
        key('grado', 'grado', '#@^{\\circ}', { ascii: '°', tags: 'sexagesimal' }),
        key('r-prima', 'minuto de ángulo, prima', '#@^{\\prime}', { tags: 'sexagesimal comilla' }),
      ),
      section(
        'Trigonométricas',
        'trigonometria',
        call('sin', 'seno', '\\sin', { tags: 'sen' }),
        call('cos', 'coseno'),
        call('tan', 'tangente'),
        call('csc', 'cosecante'),
        call('sec', 'secante'),
        call('cot', 'cotangente'),
      ),
      section(
        'Trigonométricas inversas',
        'trigonometria',
        call('asin', 'arcoseno, seno inverso'),
        call('acos', 'arcocoseno, coseno inverso'),
        call('atan', 'arcotangente, tangente inversa'),
        call('acsc', 'arcocosecante'),
        call('asec', 'arcosecante'),
        call('acot', 'arcocotangente'),
      ),
      section(
        'Hiperbólicas',
        'trigonometria',
        call('sinh', 'seno hiperbólico'),
        call('cosh', 'coseno hiperbólico'),
        call('tanh', 'tangente hiperbólica'),
        call('csch', 'cosecante hiperbólica'),
        call('sech', 'secante hiperbólica'),
        call('coth', 'cotangente hiperbólica', '\\operatorname{coth}'),
      ),
      section(
        'Hiperbólicas inversas',
        'trigonometria',
        call('asinh', 'seno hiperbólico inverso, argumento seno hiperbólico'),
        call('acosh', 'coseno hiperbólico inverso, argumento coseno hiperbólico'),
        call('atanh', 'tangente hiperbólica inversa, argumento tangente hiperbólica'),
        call('acsch', 'cosecante hiperbólica inversa'),
        call('asech', 'secante hiperbólica inversa'),
        call('acoth', 'cotangente hiperbólica inversa'),
      ),
      section(
        'Exponenciales y logaritmos',
        'aritmetica',
        key('exp', 'exponencial', 'e^{#0}', { ascii: 'e^(' }),
        call('ln', 'logaritmo natural', '\\ln', { tags: 'neperiano' }),
        call('log', 'logaritmo decimal', '\\log', { ascii: 'log10(', tags: 'base diez' }),
        key('logb', 'logaritmo en base b', '\\log_{#?}\\left(#0\\right)', { ascii: 'log(', tags: 'base' }),
      ),
      section(
        'Redondeo y signo',
        'aritmetica',
        key('piso', 'piso, parte entera por defecto', '\\left\\lfloor #0\\right\\rfloor', {
          ascii: 'floor(',
        }),
        key('techo', 'techo, parte entera por exceso', '\\left\\lceil #0\\right\\rceil', { ascii: 'ceil(' }),
        call('redondeo', 'redondeo', '\\operatorname{round}', { ascii: 'round(', tags: 'redondear' }),
        call('signo', 'signo', '\\operatorname{sign}', { ascii: 'sign(', tags: 'sgn' }),
        key('max', 'máximo', '\\max\\left(#?,#?\\right)', { ascii: 'max(' }),
        key('min', 'mínimo', '\\min\\left(#?,#?\\right)', { ascii: 'min(' }),
      ),
      section(
        'Teoría de números',
        'discreta',
        key('mod', 'módulo, resto', '\\bmod', { ascii: ' mod ', tags: 'residuo' }),
        key('mcd', 'máximo común divisor MCD', '\\gcd\\left(#?,#?\\right)', { ascii: 'gcd(' }),
        key('mcm', 'mínimo común múltiplo MCM', '\\operatorname{lcm}\\left(#?,#?\\right)', { ascii: 'lcm(' }),
      ),
    ],
  },
  {
    id: 'calculo',
    icon: '∫',
    name: 'Cálculo',
    sections: [
      section(
        'Límites',
        'calculo',
        key('lim', 'límite', '\\lim_{x\\to#?}#0', { ascii: 'limit(', wide: true }),
        key('lim-der', 'límite lateral por la derecha', '\\lim_{x\\to#?^{+}}#0', {
          ascii: 'limit(',
          wide: true,
        }),
        key('lim-izq', 'límite lateral por la izquierda', '\\lim_{x\\to#?^{-}}#0', {
          ascii: 'limit(',
          wide: true,
        }),
        key('lim-inf', 'límite al infinito', '\\lim_{x\\to\\infty}#0', { ascii: 'limit(', wide: true }),
        key('lim-minf', 'límite a menos infinito', '\\lim_{x\\to-\\infty}#0', {
          ascii: 'limit(',
          wide: true,
        }),
        key('infinito', 'infinito', '\\infty', { ascii: 'oo' }),
      ),
      section(
        'Derivadas',
        'calculo',
        key('ddx', 'derivada d/dx', '\\frac{d}{dx}\\left(#0\\right)', { ascii: 'diff(' }),
        key('parcial', 'derivada parcial ∂/∂x', '\\frac{\\partial}{\\partial x}\\left(#0\\right)', {
          ascii: 'diff(',
        }),
        key('dn', 'derivada de orden n', '\\frac{d^{#?}}{dx^{#?}}\\left(#0\\right)', { ascii: 'diff(' }),
        key('dydx', 'derivada dy/dx', '\\frac{dy}{dx}'),
        key('prima', 'prima, derivada de Lagrange', '#@^{\\prime}', { tags: 'comilla' }),
        key('biprima', 'segunda derivada, biprima', '#@^{\\prime\\prime}'),
      ),
      section(
        'Integrales',
        'calculo',
        key('int', 'integral indefinida', '\\int #0\\,dx', { ascii: 'integrate(' }),
        key('int-def', 'integral definida', '\\int_{#?}^{#?}#0\\,dx', { ascii: 'integrate(' }),
        key('int2', 'integral doble', '\\int_{#?}^{#?}\\int_{#?}^{#?}#0\\,dy\\,dx', { wide: true }),
        key('int3', 'integral triple', '\\iiint_{#?}#0\\,dV'),
        key('iint', 'integral doble sobre una región', '\\iint_{#?}#0\\,dA'),
        key('int-linea', 'integral de línea', '\\int_{C}#0\\,ds', { tags: 'curva' }),
        key('oint', 'integral de línea cerrada, circulación', '\\oint_{C}#0\\,ds', { tags: 'contorno' }),
      ),
      section(
        'Sumas y series',
        'calculo',
        key('suma', 'sumatoria', '\\sum_{n=#?}^{#?}#0', { ascii: 'sum(', tags: 'suma sigma' }),
        key('producto', 'productoria', '\\prod_{n=#?}^{#?}#0', { ascii: 'product(', tags: 'producto' }),
        key('serie', 'serie infinita', '\\sum_{n=1}^{\\infty}#0', { ascii: 'sum(', tags: 'sumatoria' }),
      ),
      section(
        'Transformadas',
        'transformadas',
        key('laplace', 'transformada de Laplace', '\\mathcal{L}\\left\\{#0\\right\\}', { ascii: 'laplace(' }),
        key('ilaplace', 'transformada inversa de Laplace', '\\mathcal{L}^{-1}\\left\\{#0\\right\\}', {
          ascii: 'ilaplace(',
        }),
        key('fourier', 'transformada de Fourier', '\\mathcal{F}\\left\\{#0\\right\\}', { ascii: 'fourier(' }),
      ),
      section(
        'Operadores vectoriales',
        'calculo',
        key('nabla', 'nabla, gradiente', '\\nabla', { tags: 'grad' }),
        key('div', 'divergencia nabla punto', '\\nabla\\cdot'),
        key('rot', 'rotacional nabla cruz', '\\nabla\\times', { tags: 'rotor curl' }),
        key('lap', 'laplaciano nabla cuadrado', '\\nabla^{2}'),
      ),
    ],
  },
  {
    id: 'lineal',
    icon: '[A]',
    name: 'Matrices',
    sections: [
      section(
        'Matrices',
        'lineal',
        grid('m22', 'matriz 2×2', 'pmatrix', 2, 2),
        grid('m33', 'matriz 3×3', 'pmatrix', 3, 3),
        grid('m23', 'matriz 2×3', 'pmatrix', 2, 3),
        grid('m32', 'matriz 3×2', 'pmatrix', 3, 2),
        grid('m44', 'matriz 4×4', 'pmatrix', 4, 4, { wide: true }),
        key(
          'mmn',
          'matriz m×n genérica',
          '\\begin{pmatrix}a_{11}&\\cdots&a_{1n}\\\\\\vdots&\\ddots&\\vdots\\\\a_{m1}&\\cdots&a_{mn}\\end{pmatrix}',
          { wide: true },
        ),
        grid('det22', 'determinante 2×2', 'vmatrix', 2, 2),
        grid('det33', 'determinante 3×3', 'vmatrix', 3, 3),
        call('det', 'determinante de A', '\\det'),
        key('detbarras', 'determinante con barras |A|', '\\left|#0\\right|'),
        key('transpuesta', 'transpuesta', '#@^{T}'),
        key('inversa', 'matriz inversa', '#@^{-1}', { ascii: 'inv(' }),
        call('traza', 'traza', '\\operatorname{tr}', { ascii: 'trace(' }),
        call('rango', 'rango', '\\operatorname{rank}', { ascii: 'rank(' }),
      ),
      section(
        'Vectores',
        'lineal',
        grid('vcol2', 'vector columna de 2', 'pmatrix', 2, 1),
        grid('vcol3', 'vector columna de 3', 'pmatrix', 3, 1),
        key('vfila', 'vector fila', '\\left(#?,#?,#?\\right)'),
        key('vflecha', 'vector con flecha', '\\vec{#0}'),
        key('pescalar', 'producto punto, escalar', '\\cdot', { ascii: 'dot(' }),
        key('pvectorial', 'producto cruz, vectorial', '\\times', { ascii: 'cross(' }),
        key('norma', 'norma', '\\left\\Vert #0\\right\\Vert', { ascii: 'norm(' }),
        key('unitario', 'vector unitario', '\\hat{#0}'),
      ),
      section(
        'Sistemas de ecuaciones',
        'algebra',
        key('sis2', 'sistema de 2 ecuaciones', '\\begin{cases}#?\\\\#?\\end{cases}', { tags: 'llave' }),
        key('sis3', 'sistema de 3 ecuaciones', '\\begin{cases}#?\\\\#?\\\\#?\\end{cases}', { tags: 'llave' }),
      ),
    ],
  },
  {
    id: 'complejos',
    icon: 'ℂ',
    name: 'Complejos',
    sections: [
      section(
        'Números complejos',
        'algebra',
        plain('i', 'unidad imaginaria i', 'i'),
        key('conjugado', 'conjugado', '\\overline{#0}', { ascii: 'conj(' }),
        key('modulo', 'módulo |z|', '\\left|#0\\right|', { ascii: 'abs(' }),
        call('arg', 'argumento', '\\arg'),
        call('re', 'parte real', '\\operatorname{Re}'),
        call('im', 'parte imaginaria', '\\operatorname{Im}'),
        key('euler-i', 'forma exponencial e a la i theta', 'e^{i#0}', { tags: 'euler' }),
        key('polar', 'forma polar r ángulo theta', '#?\\angle#?', { tags: 'fasor' }),
        call('cis', 'cis, coseno más i seno', '\\operatorname{cis}'),
        plain('z', 'variable compleja z', 'z'),
      ),
    ],
  },
  {
    id: 'griego',
    icon: 'αβ',
    name: 'Griego',
    sections: [
      section(
        'Minúsculas',
        '',
        ...GREEK.map(([name, lower]) =>
          key(`g-${withoutAccents(name)}`, `${name} minúscula`, lower, { tags: 'griega' }),
        ),
      ),
      section(
        'Variantes',
        '',
        key('g-vartheta', 'theta variante', '\\vartheta'),
        key('g-varphi', 'fi variante', '\\varphi'),
        key('g-varepsilon', 'épsilon variante', '\\varepsilon'),
        key('g-varrho', 'rho variante', '\\varrho'),
        key('g-varsigma', 'sigma final', '\\varsigma'),
        key('g-varpi', 'pi variante', '\\varpi'),
      ),
      section(
        'Mayúsculas',
        '',
        ...GREEK.map(([name, , upper]) =>
          key(`G-${withoutAccents(name)}`, `${name} mayúscula`, upper, { tags: 'griega' }),
        ),
      ),
    ],
  },
  {
    id: 'conjuntos',
    icon: '∈',
    name: 'Conjuntos',
    sections: [
      section(
        'Conjuntos',
        'discreta',
        key('pertenece', 'pertenece', '\\in', { ascii: '∈' }),
        key('no-pertenece', 'no pertenece', '\\notin'),
        key('subconjunto', 'subconjunto propio', '\\subset'),
        key('subconjunto-eq', 'subconjunto o igual', '\\subseteq'),
        key('superconjunto', 'superconjunto', '\\supset'),
        key('superconjunto-eq', 'superconjunto o igual', '\\supseteq'),
        key('union', 'unión', '\\cup', { ascii: '∪' }),
        key('interseccion', 'intersección', '\\cap', { ascii: '∩' }),
        key('diferencia', 'diferencia de conjuntos', '\\setminus'),
        key('complemento', 'complemento', '#@^{c}'),
        key('vacio', 'conjunto vacío', '\\varnothing'),
        key('cardinal', 'cardinal', '\\left|#0\\right|'),
        key('conj-llaves', 'conjunto por extensión', '\\left\\{#0\\right\\}'),
        key('conj-comprension', 'conjunto por comprensión', '\\left\\{#?\\mid#?\\right\\}', {
          tags: 'tal que',
        }),
        key('potencia-conj', 'conjunto potencia', '\\mathcal{P}\\left(#0\\right)', { tags: 'partes' }),
        key('producto-cart', 'producto cartesiano', '\\times'),
      ),
      section(
        'Conjuntos numéricos',
        'discreta',
        key('naturales', 'naturales', '\\mathbb{N}'),
        key('enteros', 'enteros', '\\mathbb{Z}'),
        key('racionales', 'racionales', '\\mathbb{Q}'),
        key('reales', 'reales', '\\mathbb{R}'),
        key('complejos-c', 'complejos', '\\mathbb{C}'),
        key('primos', 'primos', '\\mathbb{P}'),
      ),
      section(
        'Intervalos',
        'discreta',
        key('int-cerrado', 'intervalo cerrado', '\\left[#?,#?\\right]'),
        key('int-abierto', 'intervalo abierto', '\\left(#?,#?\\right)'),
        key('int-co', 'intervalo cerrado-abierto', '\\left[#?,#?\\right)'),
        key('int-oc', 'intervalo abierto-cerrado', '\\left(#?,#?\\right]'),
      ),
      section(
        'Lógica',
        'discreta',
        key('paratodo', 'para todo', '\\forall', { ascii: '∀' }),
        key('existe', 'existe', '\\exists', { ascii: '∃' }),
        key('no-existe', 'no existe', '\\nexists', { ascii: '¬∃' }),
        key('negacion', 'negación, no', '\\neg', { ascii: '¬' }),
        key('y', 'conjunción, y', '\\land', { ascii: '∧' }),
        key('o', 'disyunción, o', '\\lor', { ascii: '∨' }),
        key('xor', 'disyunción exclusiva, o exclusivo', '\\veebar', { ascii: '⊻' }),
        key('implica', 'condicional, implica', '\\rightarrow', { ascii: '→' }),
        key('bicondicional', 'bicondicional, si y solo si', '\\leftrightarrow', { ascii: '↔' }),
        key('verdadero', 'verdadero, tautología', '\\top', { ascii: '⊤' }),
        key('falso', 'falso, contradicción', '\\bot', { ascii: '⊥' }),
        key('portanto', 'por lo tanto', '\\therefore', { ascii: '∴' }),
      ),
    ],
  },
  {
    id: 'relaciones',
    icon: '≤',
    name: 'Relaciones',
    sections: [
      section(
        'Relaciones',
        '',
        key('r-igual', 'igual', '='),
        key('distinto', 'distinto', '\\ne'),
        key('aprox', 'aproximadamente igual', '\\approx'),
        key('equiv', 'equivalente, congruente módulo', '\\equiv'),
        key('menor', 'menor que', '<'),
        key('mayor', 'mayor que', '>'),
        key('menor-igual', 'menor o igual', '\\le'),
        key('mayor-igual', 'mayor o igual', '\\ge'),
        key('proporcional', 'proporcional a', '\\propto'),
        key('similar', 'similar, distribuido como', '\\sim'),
        key('congruente', 'congruente', '\\cong'),
        plain('asigna', 'se define como', ':='),
        key('mucho-menor', 'mucho menor', '\\ll'),
        key('mucho-mayor', 'mucho mayor', '\\gg'),
      ),
      section(
        'Flechas',
        '',
        key('flecha', 'flecha, tiende a', '\\to'),
        key('implica-d', 'implica (doble flecha)', '\\Rightarrow'),
        key('equivale', 'equivale, si y solo si (doble flecha)', '\\Leftrightarrow'),
        key('mapsto', 'se aplica en', '\\mapsto'),
        key('flecha-izq', 'flecha a la izquierda', '\\leftarrow'),
        key('composicion', 'composición de funciones', '\\circ'),
      ),
      section(
        'Operadores',
        '',
        key('mas-menos', 'más menos', '\\pm', { ascii: '+-' }),
        key('menos-mas', 'menos más', '\\mp'),
        key('r-punto', 'punto, producto', '\\cdot', { ascii: '*' }),
        key('r-por', 'por', '\\times', { ascii: '*' }),
        key('r-entre', 'entre', '\\div', { ascii: '/', means: 'operator' }),
      ),
    ],
  },
  {
    id: 'combinatoria',
    icon: 'nCr',
    name: 'Probabilidad',
    sections: [
      section(
        'Combinatoria',
        'discreta',
        key('comb-c', 'combinaciones C (sin repetición)', '\\operatorname{C}_{#?,#?}', {
          ascii: 'C(',
          tags: 'calcme grupos sin orden lista conjunto',
        }),
        key(
          'comb-v',
          'variaciones V (sin repetición), permutaciones de m en n',
          '\\operatorname{V}_{#?,#?}',
          {
            ascii: 'V(',
            tags: 'calcme ordenaciones k-permutaciones lista conjunto',
          },
        ),
        key('comb-p', 'permutaciones P', '\\operatorname{P}_{#?}', {
          ascii: 'P(',
          tags: 'calcme ordenar factorial lista conjunto',
        }),
        key('comb-cr', 'combinaciones con repetición CR', '\\operatorname{CR}_{#?,#?}', {
          ascii: 'CR(',
          tags: 'calcme lista conjunto',
        }),
        key('comb-vr', 'variaciones con repetición VR', '\\operatorname{VR}_{#?,#?}', {
          ascii: 'VR(',
          tags: 'calcme lista conjunto',
        }),
        key('comb-pr', 'permutaciones con repetición P', '\\operatorname{P}_{#?}^{#?,#?,#?}', {
          ascii: 'PR(',
          tags: 'calcme anagramas multinomial elementos repetidos lista',
        }),
        key('ncr', 'combinaciones nCr, coeficiente binomial', '\\binom{#?}{#?}', { ascii: 'nCr(' }),
        key('n-fact', 'factorial n!', '#@!', { ascii: '!' }),
        key('comb-pc', 'permutaciones circulares PC, mesa redonda', '\\operatorname{PC}_{#?}', {
          ascii: 'PC(',
          tags: 'calcme circular ronda girar lista',
        }),
        key('npr', 'permutaciones nPr, variaciones (función)', '\\operatorname{nPr}\\left(#?,#?\\right)', {
          ascii: 'nPr(',
        }),
        key('vr', 'variaciones con repetición VR (función)', '\\operatorname{VR}\\left(#?,#?\\right)', {
          ascii: 'VR(',
        }),
        key('cr', 'combinaciones con repetición CR (función)', '\\operatorname{CR}\\left(#?,#?\\right)', {
          ascii: 'CR(',
        }),
        key('multinomial', 'coeficiente multinomial', '\\binom{#?}{#?,#?,#?}', { ascii: 'multinomial(' }),
      ),
      notation(
        'Probabilidad',
        key('prob', 'probabilidad P(A)', 'P\\left(#0\\right)'),
        key('prob-cond', 'probabilidad condicionada P(A|B)', 'P\\left(#?\\mid#?\\right)'),
        key('esperanza', 'esperanza E[X]', 'E\\left[#0\\right]', { tags: 'valor esperado media' }),
        key('varianza', 'varianza Var(X)', '\\operatorname{Var}\\left(#0\\right)'),
        key('media-barra', 'media muestral x barra', '\\overline{#0}'),
        key('sim-dist', 'se distribuye como', '#?\\sim#?'),
      ),
      notation(
        'Distribuciones',
        key('binomial', 'distribución binomial', 'B\\left(#?,#?\\right)'),
        key('poisson', 'distribución de Poisson', '\\operatorname{Po}\\left(#0\\right)'),
        key('normal', 'distribución normal', '\\mathcal{N}\\left(#?,#?\\right)', { tags: 'gauss' }),
        key('t-student', 'distribución t de Student', 't_{#?}'),
        key('ji2', 'distribución ji cuadrado', '\\chi^{2}_{#?}', { tags: 'chi' }),
        key('f-snedecor', 'distribución F de Snedecor', 'F_{#?,#?}'),
        key('exponencial-d', 'distribución exponencial', '\\operatorname{Exp}\\left(#0\\right)'),
      ),
    ],
  },
]

/** Every key with the place where it stands, in order. */
export function* walkSuperKeys(): Generator<{
  /**
   * The very object from the table, not a copy, so it is the same one that SUPER_KEYS_BY_ID
   * returns for its id.
   */
  key: SuperKeyboardKey
  tab: SuperKeyboardTab
  /**
   * Comes along because a key does not know its own topic, title or note; they can only be read
   * from here.
   */
  section: SuperKeyboardSection
}> {
  // A generator does its work on demand: a caller may stop early, and each call starts again from
  // the first tab. The first item is d7 in basico, under Números y operaciones, and the last is
  // exponencial-d in combinatoria, under Distribuciones.
  for (const tab of SUPER_KEYBOARD) {
    // Inside these loops section and key are entries of the table and hide the builders of the
    // same names, so neither builder can be called here. A section without keys would yield
    // nothing, and its title would never appear in the walk.
    for (const section of tab.sections) for (const key of section.keys) yield { key, tab, section }
  }
}

/**
 * Turns a stored or tested id back into its key without a search, and gives undefined for an id
 * that is no key. With two equal ids the later key would win without any error, which is why
 * uniqueness is tested on the walk. It is filled once at load and has to stay below
 * SUPER_KEYBOARD, since the walk reads that constant at once. Iterating over it follows the order
 * of the table.
 */
export const SUPER_KEYS_BY_ID: ReadonlyMap<string, SuperKeyboardKey> = new Map(
  [...walkSuperKeys()].map(({ key }) => [key.id, key]),
)
