import { netSum } from '../../../domain/geometry/cancellation.ts'
import type { Refusal } from '../../../domain/geometry/lines.ts'
import { namedText } from '../../../engines/text/write-number.ts'
import { type FocalConic, plainNumber, TRIG } from './focal-conic.ts'

/** The `notes` tell what had to be done to reach the standard form. */
export type PolarReading = ({ ok: true; notes: string[] } & FocalConic) | Refusal

/** Reads r = k/(c + d·cos θ), with sen θ too, or a constant r. */
export function parsePolarConic(typed: string): PolarReading {
  const text = typed
    .toLowerCase()
    .replace(/[−–—]/g, '-')
    .replace(/[·×]/g, '*')
    .replace(/(?<=\d),(?=\d)/g, '.')
    .replace(/\s/g, '')
    .replace(/theta|ϑ/g, 'θ')
    .replaceAll('sen', 'sin')
    .replace(/^r(\([θt]\))?=/, '')
    // r(1 − cos θ) = 2
    .replace(/^r\*?(\(.+\))=([^=]+)$/, '$2/$1')
    .replace(/(cos|sin)(\([θt]\)|t(?!\p{L}))/gu, '$1θ')
    .replace(BRACKETED_COEFFICIENT, '$1')
  if (text.includes('=')) return refuse(`Usa un solo «=». ${HELP}`)
  if (CONSTANT.test(text)) {
    const radius = Number(text)
    if (!radius) return refuse(`r = 0 ${ONLY_THE_POLE}`)
    const k = plainNumber(radius)
    return conicOf(radius, 0, 'cos', [
      `r = ${k} es constante: circunferencia de radio ${k} con centro en el polo.`,
    ])
  }
  if (/θ/.test(text) && !text.includes('/')) return refuse(NO_FOCUS)
  const [, sign, top, bottom] = QUOTIENT.exec(text) ?? []
  if (!top || !bottom) {
    return refuse(
      /\/(?!\()/.test(text.replace(/\(.*\)/, '(')) ? `Pon el denominador entre paréntesis. ${HELP}` : HELP,
    )
  }
  const k = top.match(/[\d.]+/g)!.reduce((product, factor) => product * Number(factor), sign === '-' ? -1 : 1)
  const terms = bottom.match(/[+-]?[^+-]+/g) ?? []
  if (terms.join('') !== bottom) return refuse(`Revisa los signos del denominador. ${HELP}`)
  let [c, d] = [0, 0]
  let trig: FocalConic['trig'] | undefined
  for (const term of terms) {
    const [, minus, over, under = '1', name, divisor = '1'] = TERM.exec(term) ?? []
    if (!over && !name) return refuse(`No reconozco «${term.replace(/^\+/, '')}» en el denominador. ${HELP}`)
    if (name && trig && name !== trig)
      return refuse('Solo puede haber un término: cos θ o sen θ, no los dos.')
    const value = ((minus === '-' ? -1 : 1) * Number(over ?? 1)) / Number(under) / Number(divisor)
    if (name) [d, trig] = [netSum(d, value), name as FocalConic['trig']]
    else c = netSum(c, value)
  }
  return standardForm(k, c, d, trig ?? 'cos')
}

const HELP =
  'Escribe r = k/(c ± d·cos θ) o con sen θ; por ejemplo, r = 6/(1 + 0.5 cos θ). Puedes poner t en lugar de θ.'
const NO_FOCUS =
  'No es una cónica con el foco en el polo: dibújala en Gráficas 2D. Aquí va r = k/(c ± d·cos θ) o con sen θ.'
const ONLY_THE_POLE = 'es solo el polo (un punto), no una cónica.'
const NUMBER = String.raw`(?:\d+(?:\.\d*)?|\.\d+)`
const PRODUCT = String.raw`${NUMBER}(?:\*${NUMBER})*`
const CONSTANT = new RegExp(String.raw`^\+?${NUMBER}$`)
const QUOTIENT = new RegExp(String.raw`^([+-]?)(${PRODUCT}|\(${PRODUCT}\))/\((.+)\)$`)
const TERM = new RegExp(
  String.raw`^([+-]?)(?:(${NUMBER})(?:/(${NUMBER}))?)?(?:\*?(cos|sin)θ(?:/(${NUMBER}))?)?$`,
)
const BRACKETED_COEFFICIENT = new RegExp(
  String.raw`(?<=[(+-])\((${NUMBER}(?:/${NUMBER})?)\)(?=\*?(?:cos|sin))`,
  'g',
)
const refuse = (error: string): Refusal => ({ ok: false, error })

/** r = k/(c + d·trig θ), with 1 for c and a positive numerator. */
function standardForm(k: number, c: number, d: number, trig: FocalConic['trig']): PolarReading {
  if (![k, c, d].every(Number.isFinite))
    return refuse(`Hay un número que no se puede leer (¿división entre 0?). ${HELP}`)
  if (!k) return refuse(`El numerador es 0: r = 0 ${ONLY_THE_POLE}`)
  if (!c && !d) return refuse('El denominador es 0 para todo θ: la expresión no está definida.')
  if (!c) {
    return refuse(
      `Sin término constante en el denominador: r = k/(d·${TRIG[trig].name} θ) equivale a ${namedText(`${trig === 'cos' ? 'x' : 'y'} = k/d`, k / d)}, una RECTA, no una cónica.`,
    )
  }
  const ep = Math.abs(k / c)
  const notes = [
    c < 0 &&
      'Se multiplicaron numerador y denominador por −1 para que la constante del denominador sea positiva.',
    netSum(Math.abs(c), -1) &&
      `Se dividieron numerador y denominador entre ${plainNumber(Math.abs(c))}: así el denominador empieza por 1.`,
    k / c < 0 &&
      'Numerador negativo: el punto (r, θ) con r < 0 es el mismo que (|r|, θ + π), y cos(θ + π) = −cos θ (igual con sen). Por eso equivale a cambiar el signo del término trigonométrico y dejar el numerador positivo.',
    !d &&
      `d = 0: ${namedText('r', ep)} es constante. Es una circunferencia de ese radio centrada en el polo, el caso límite e = 0: NO pertenece a la familia foco-directriz (no hay directriz).`,
  ].filter((note) => typeof note === 'string')
  return conicOf(ep, (Math.sign(k / c) * d) / c, trig, notes)
}

function conicOf(ep: number, factor: number, trig: FocalConic['trig'], notes: string[]): PolarReading {
  const e = netSum(Math.abs(factor), -1) ? Math.abs(factor) : 1
  if ([ep, e || 1].some((value) => value > 1e12 || value < 1e-12))
    return refuse('Hay un número demasiado grande o demasiado pequeño.')
  return { ok: true, circle: !e, e, p: e && ep / e, ep, trig, sign: factor < 0 ? -1 : 1, notes }
}
