import { congruence, FormulaError } from '../../engines/tree/formula-error.ts'
import { writeText } from '../../engines/tree/write-text.ts'
import { findUnit } from '../quantities/units/unit.ts'
import { type Line, wordOf } from './line.ts'

/** What the notebook has no command for, by the words that people ask with, and how they get it. */
const WAYS: [asked: RegExp, way: string][] = [
  [/implicita/, 'La derivada implícita la da Laboratorio de cálculo, en Derivadas.'],
  [
    /tangente|recta normal/,
    'Las rectas tangente y normal a una curva las da Laboratorio de cálculo, en Derivadas.',
  ],
  [
    /dominio|recorrido|maximo|minimo|extremo|monoton|crec(?:e|i)|inflexion|critico|con[cv]a|simetr|paridad|vertice|cortes?|^estudi|^anali/,
    'El dominio, los extremos y lo demás de una función los da Laboratorio de cálculo, en Funciones.',
  ],
  [/area|volumen/, 'Las áreas y los volúmenes los da Laboratorio de cálculo, en Áreas y volúmenes.'],
  [/congruen|inverso|modulo \d/, congruence().message],
  [/divisores/, 'Los divisores de un número los da Teoría de números, en Primos.'],
  [/inversa/, 'La función inversa sale al despejar: despejar x de y=2x+1.'],
  [/valor absoluto/, 'Escribe el valor absoluto entre barras: |x|.'],
  [/combinaciones|variaciones|permutaciones/, 'Escribe C(5, 2), V(5, 2) o P(5).'],
  [
    /dividi|divide|division|cociente|resto/,
    'Escribe la división con «/». De polinomios, fracciones((x^3+1)/(x-1)) da el cociente y el resto.',
  ],
  [
    /sustitu|\b(?:en|para|cuando|si) [a-z] =/,
    'Para dar un valor a la letra, define la función, f(x)=x^2+1, y escribe después f(3).',
  ],
]

/** Says the way to what a line asks for in words that are no command. */
export function refuseElsewhere(line: Line) {
  if (!line.some(({ refused }) => refused)) return
  const words = line.map(wordOf).join(' ')
  const found = WAYS.find(([asked]) => asked.test(words))
  if (found) throw new FormulaError(found[1])
}

/** Refuses 5 km, 2 rad, 20 °C, 1h30 and 5x·min. A name such as h30 is one where it was defined, and min(…) a function. */
export function refuseUnits(line: Line) {
  const texts = line.map(({ kind, text, isOwn, isApart, tree }) => {
    const isOther = kind === 'function' || (isOwn && text !== 'h')
    // 72 km/h, drawn as a fraction
    const name = isOther
      ? '…'
      : kind === 'operand' && tree
        ? writeText(tree).replaceAll('*', ' ').replace('/', ' / ')
        : text
    return isApart ? `_ ${name}` : name
  })
  const said = ` ${texts.join(' ').replaceAll('*', '·')} `
  if (LETTERS.test(said))
    throw new FormulaError(`${UNITS_ARE_ELSEWHERE} Si son letras, escribe los signos: 5·k·m.`)
  if (UNITS.test(said.replaceAll(' _', ''))) throw new FormulaError(UNITS_ARE_ELSEWHERE)
}

/** Refuses 100 m → km. After the arrow of 5 → Px stands a name. */
export function refuseConversion(line: string) {
  const [, name = ''] = /(?:\\to|→|->)\s*([A-Za-z]\w+)\s*$/.exec(line) ?? []
  if (findUnit(name)) throw new FormulaError(UNITS_ARE_ELSEWHERE)
}

export const UNITS_ARE_ELSEWHERE = 'Las unidades se calculan en la app Unidades.'

/** Written together, behind a number and a blank, or behind « a » at the end: 5 m a cm. */
const LETTERS =
  / [\d.]+ _ (?:[kcmdh] m|[km] g|[mcd] [lL]|r a d) (?![\p{L}\d^]|· [^\d])| _ a _ [kcmdh] [mglLJNWAVs] $/u
const UNITS = / (?:\d+ (?:· )?h ?[0-5]\d|(?:h?[\d.]+|[·/]) min\d*|° [CF]) /
