import { latexToEngineText } from '../../engines/text/engine-text.ts'
import { announceText } from '../ui/announce.ts'
import type { MathField } from './caret.ts'

/** Tells a screen reader in Spanish what the caret passes and what a field holds; the editor itself speaks English. */
export function speakSpanish(field: MathField): void {
  field.addEventListener('announce', (event) => {
    const { command } = (event as CustomEvent<{ command: string }>).detail
    event.preventDefault()
    if (command === 'plonk') return
    if (command === 'line') announceText(spokenFormula(field.value) || 'Vacía')
    else if (command === 'delete') announceText('Borrado')
    else announceText(besideCaret(field))
  })
}

/** A formula in words: "x al cuadrado más 1". */
function spokenFormula(latex: string): string {
  let text: string
  try {
    text = latexToEngineText(latex.replaceAll('\\placeholder{}', '\\mathrm{hueco}'), { isDraft: true })
  } catch {
    text = latex.replace(/[\\{}]/g, ' ')
  }
  return inWords(text)
}

/** A formula of the engines' in words: "5 por raíz de 2". */
export function inWords(text: string): string {
  for (const [written, said] of SAID) text = text.replace(written, said)
  return text.replace(/\s+/g, ' ').trim()
}

const SAID: [RegExp, string][] = [
  [/\*\*/g, '^'],
  [/\bsqrt\(/g, ' raíz de ('],
  [/\bnthRoot\(/g, ' raíz enésima de ('],
  [/\babs\(/g, ' valor absoluto de ('],
  [/(?<!\w)\(([\w.]+)\)/g, '$1'],
  [/\bpi\b/g, ' pi '],
  [/\bInfinity\b/g, ' infinito '],
  [/\^\(?2\)?(?!\d)/g, ' al cuadrado '],
  [/\^\(?3\)?(?!\d)/g, ' al cubo '],
  [/\^/g, ' elevado a '],
  [/:=/g, ' se define como '],
  [/<=/g, ' menor o igual que '],
  [/>=/g, ' mayor o igual que '],
  [/!=/g, ' distinto de '],
  [/\*/g, ' por '],
  [/\//g, ' entre '],
  [/\+/g, ' más '],
  [/-/g, ' menos '],
  [/=/g, ' igual a '],
  [/</g, ' menor que '],
  [/>/g, ' mayor que '],
  [/!/g, ' factorial '],
  [/\(/g, ' abre paréntesis '],
  [/\)/g, ' cierra paréntesis '],
]

const PLACES: [RegExp, string][] = [
  [/^\\[dt]?frac/, 'de la fracción'],
  [/^\\sqrt/, 'de la raíz'],
  [/^\^/, 'del exponente'],
  [/^_/, 'del subíndice'],
  [/^\\left/, 'del paréntesis'],
]

function besideCaret(field: MathField): string {
  const { position, lastOffset } = field
  const said = spokenFormula(field.getElementInfo(position)?.latex ?? '')
  if (position === lastOffset) return `${said}, final`
  const [here, next] = [field.getElementInfo(position), field.getElementInfo(position + 1)]
  const leaves = (next?.depth ?? 0) < (here?.depth ?? 0)
  const place = leaves && PLACES.find(([start]) => start.test(next?.latex ?? ''))?.[1]
  if (place) return `${said}, final ${place}`
  return said || 'Principio'
}
