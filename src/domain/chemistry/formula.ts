import { subscriptDigits, toSuperscript } from '../../engines/tree/scripts.ts'
import { elementBySymbol } from './elements/elements.ts'

export interface ChemFormula {
  /** Atoms by symbol, in the order in which they first appear. */
  cuenta: Map<string, number>
  carga: number
  /** The normalised text. */
  texto: string
}

/** Reads H2SO4, K4[Fe(CN)6], CuSO4·5H2O, SO4^2- and the electron. Throws a Spanish sentence for anything else. */
export function parseChemFormula(typed: string): ChemFormula {
  refuseLongText(typed)
  const texto = normalizeFormulaText(typed)
  if (!texto) throw new Error('Escribe una fórmula, por ejemplo H2SO4 o CuSO4·5H2O.')
  // C9H20 is nonane.
  if (/(?:^|·)\d*H20(?:$|·)/.test(texto))
    throw new Error('«H20» acaba en cero: el agua es H2O, con la letra O.')
  const [, body = texto, digits, sign] = /^(.*)\^(\d*)([+-])$/.exec(texto) ?? []
  const carga = sign ? (sign === '+' ? 1 : -1) * readCount(digits!, typed) : 0
  const cuenta = new Map<string, number>()
  if (body === 'e') return { cuenta, carga, texto }
  for (const part of body.split('·')) {
    if (!part) throw new Error(`Falta algo junto al punto del hidrato en «${typed}».`)
    const multiplier = /^\d+(?=[A-Z([{])/.exec(part)?.[0] ?? ''
    const times = readCount(multiplier, typed)
    addAtoms(cuenta, countFormulaAtoms(part.slice(multiplier.length), typed), times)
  }
  if (![carga, ...cuenta.values()].every(Number.isSafeInteger)) {
    throw new Error(`Hay un número demasiado grande en «${typed}».`)
  }
  return { cuenta, carga, texto }
}

/**
 * Plain digits, "·" for the dot of a hydrate, the charge after "^" and no state of matter. What `prettyFormula` writes
 * is read back. A blank between two digits stays, to be refused.
 */
function normalizeFormulaText(typed: string): string {
  return (
    typed
      .replace(/((\((s|l|g|ac|aq)\)|[↑↓])\s*)+(?=$|\^)/, '')
      .replace(/[⁰¹²³⁴-⁹]*[⁺⁻]/, '^$&')
      .replace(/[₀-₉]|(?<=\^.*)[⁰¹²³⁴-⁹⁺⁻]/g, (sign) => sign.normalize('NFKC'))
      .replace(/[−–]/g, '-')
      .replace(/\s+/g, ' ')
      // CuSO4 5H2O; in 2 H2O the number is a coefficient.
      .replace(/(?<=[A-Za-z)\]]\d*)(?: ?[x.] ?| )(?=\d* ?H2[O0](?!\d))/g, '·')
      .replace(/(?<!\d) | (?!\d)/g, '')
      // The bonds of CH3-CH2-OH.
      .replace(/(?<=[A-Za-z\d)\]])[-=≡](?=[A-Z([])/g, '')
      .replace(BARE_CHARGE, '^$&')
      .replace(/ (?=\^)/, '')
      // Many write Cu⁺² for Cu²⁺, and Cl⁻¹ for Cl⁻.
      .replace(/\^([-+])(?:1|(\d+))$/, '^$2$1')
      .replace(/[*×•∙⋅]/g, '·')
      .replace(/^e-?$/, 'e^-')
  )
}

/**
 * A charge without its ^, where it can be nothing else: SO4 2- and SO42-, Fe3+ and [Fe(CN)6]4-, Na+ and NH4+. O2- may be an
 * oxide or a superoxide, and VO2+ has two charges or two oxygens.
 */
const BARE_CHARGE =
  /(?<=^[^^]*)(?:(?<= |O\d|\])\d[+-]|(?<=^(?![HNO]\d)[A-Z][a-z]?)\d\+|(?<!^[A-Z][a-z]?\d+|\d\d|\)\d|[23](?=\+)|[- +])[+-])$/

/** With its counts lowered and its charge raised: CuSO₄·5H₂O, Fe³⁺. */
export function prettyFormula(typed: string): string {
  const [body = '', charge = ''] = normalizeFormulaText(typed).split('^')
  const lowered = body.replace(/(?<=[A-Za-z)\]}]\d*)\d/g, subscriptDigits)
  return lowered + toSuperscript(charge.replace(/[^-+\d]/g, ''))
}

export function refuseLongText(typed: string): void {
  if (typed.length > 500) throw new Error('El texto es demasiado largo: caben hasta 500 caracteres.')
}

const CLOSERS: Partial<Record<string, string>> = { '(': ')', '[': ']', '{': '}' }

/** The atoms of one part of a hydrate; `typed` is the whole formula, for the messages. */
function countFormulaAtoms(part: string, typed: string): Map<string, number> {
  let at = 0

  function count(): number {
    const digits = /^\d*/.exec(part.slice(at))![0]
    at += digits.length
    return readCount(digits, typed)
  }

  function symbol(): string {
    const found = [part.slice(at, at + 2), part[at]!].find(elementBySymbol)
    if (!found) throw new Error(`«${part[at]}» no es el símbolo de ningún elemento (en «${typed}»).`)
    at += found.length
    return found
  }

  function group(closer?: string): Map<string, number> {
    const atoms = new Map<string, number>()
    while (at < part.length && part[at] !== closer) {
      const sign = String.fromCodePoint(part.codePointAt(at)!)
      if (CLOSERS[sign]) {
        at++
        addAtoms(atoms, group(CLOSERS[sign]), count())
      } else if (/[A-Z]/.test(sign)) addAtoms(atoms, new Map([[symbol(), 1]]), count())
      else throw strayError(sign, typed)
    }
    if (closer && part[at++] !== closer) {
      throw new Error(`Falta cerrar un paréntesis con «${closer}» en «${typed}».`)
    }
    return atoms
  }

  const atoms = group()
  if (!atoms.size) throw new Error(`«${typed}» no tiene ningún elemento.`)
  return atoms
}

function addAtoms(total: Map<string, number>, atoms: Map<string, number>, times: number) {
  for (const [symbol, n] of atoms) total.set(symbol, (total.get(symbol) ?? 0) + n * times)
}

function readCount(digits: string, typed: string): number {
  if (digits.startsWith('0')) throw strayError('0', typed)
  return Number(digits || 1)
}

function strayError(sign: string, typed: string): Error {
  if (sign === '0')
    return new Error(`En «${typed}» hay un número que empieza por cero. ¿Querías escribir la letra O?`)
  if ('+-^'.includes(sign) || /\d [-+\d]*[-+]$/.test(typed)) {
    return new Error(
      `No entiendo el carácter «${sign}» en «${typed}». Las cargas se escriben con ^: OH^-, Fe^3+.`,
    )
  }
  if (/[a-z]/.test(sign)) {
    return new Error(`Los símbolos de los elementos empiezan por mayúscula: «${sign}» en «${typed}».`)
  }
  return new Error(
    ')]}'.includes(sign)
      ? `Sobra un «${sign}» en «${typed}».`
      : `No entiendo el carácter «${sign}» en «${typed}».`,
  )
}
