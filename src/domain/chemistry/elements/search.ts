import { normalizeSearchText } from '../../quantities/search-text.ts'
import { ELEMENTS, type ElementRecord, elementByZ } from './elements.ts'

/** The element that a symbol in any case, a name, the start of one, or an atomic number means. Throws when none or several. */
export function findElement(typed: string): ElementRecord {
  const text = typed.trim()
  if (!text) {
    throw new Error('Escribe un elemento: su símbolo (Fe), su nombre (hierro) o su número atómico (26).')
  }
  if (/^\d+$/.test(text)) {
    const numbered = elementByZ(text)
    if (!numbered) throw new Error(`El número atómico va de 1 a 118, y has escrito ${text}.`)
    return numbered
  }
  const query = normalizeSearchText(text)
  const exact = FOLDED.find(({ symbol, names }) => symbol === query || names.includes(query))
  if (exact) return exact.element
  const begun = FOLDED.filter(({ names }) => names.some((name) => name.startsWith(query)))
  if (begun.length === 1) return begun[0]!.element
  const candidates = begun.map(({ element }) => element.nombre).join(', ')
  throw new Error(
    candidates
      ? `«${text}» puede ser ${candidates}. Escribe un poco más o usa el símbolo.`
      : `No conozco ningún elemento que sea «${text}». Prueba con el símbolo (Fe), el nombre (hierro) o el número atómico (26).`,
  )
}

/** First the element that the text names, then those that start with it, then those that contain it. */
export function searchElements(typed: string, limit = 12): ElementRecord[] {
  const query = normalizeSearchText(typed.trim())
  if (/^\d*$/.test(query)) return ELEMENTS.filter(({ z }) => z === Number(query))
  const ranked = new Set([
    ...FOLDED.filter(({ symbol, names }) => [symbol, ...names].includes(query)),
    ...FOLDED.filter(({ symbol, names }) => [symbol, ...names].some((name) => name.startsWith(query))),
    ...FOLDED.filter(({ names }) => names.some((name) => name.includes(query))),
  ])
  return [...ranked].slice(0, limit).map(({ element }) => element)
}

const OTHER_NAMES: Partial<Record<string, string[]>> = { Zn: ['cinc'], W: ['tungsteno'] }

const FOLDED = ELEMENTS.map((element) => ({
  element,
  symbol: element.simbolo.toLowerCase(),
  names: [normalizeSearchText(element.nombre), ...(OTHER_NAMES[element.simbolo] ?? [])],
}))
