import { spokenFormula } from '../../engines/text/in-words.ts'
import { announceText } from '../ui/announce.ts'
import { type MathField, namesFor } from './caret.ts'

/** Tells a screen reader in Spanish what the caret passes and what a field holds; the editor itself speaks English. */
export function speakSpanish(field: MathField): void {
  field.addEventListener('announce', (event) => {
    const { command } = (event as CustomEvent<{ command: string }>).detail
    event.preventDefault()
    if (command === 'plonk') return
    if (command === 'line') announceText(spokenFormula(field.value, namesFor(field)) || 'Vacía')
    else if (command === 'delete') announceText('Borrado')
    else announceText(besideCaret(field))
  })
}

const PLACES: [RegExp, string][] = [
  [/^\\[dt]?frac/, 'de la fracción'],
  [/^\\sqrt/, 'de la raíz'],
  [/^\^/, 'del exponente'],
  [/^_/, 'del subíndice'],
  [/^\\left/, 'del paréntesis'],
]

function besideCaret(field: MathField): string {
  const { position, lastOffset } = field
  const said = spokenFormula(field.getElementInfo(position)?.latex ?? '', namesFor(field))
  if (position === lastOffset) return `${said}, final`
  const [here, next] = [field.getElementInfo(position), field.getElementInfo(position + 1)]
  const leaves = (next?.depth ?? 0) < (here?.depth ?? 0)
  const place = leaves && PLACES.find(([start]) => start.test(next?.latex ?? ''))?.[1]
  if (place) return `${said}, final ${place}`
  return said || 'Principio'
}
