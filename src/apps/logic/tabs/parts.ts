/** What the five tabs are built from. */
import { isBooleanAlgebra, isInCapitals, otherReading, withoutName } from '../../../domain/logic/formula.ts'
import type { TextKey } from '../../../kit/frames/controls.ts'
import { type Block, drawing, note, type Parts, warning } from '../../../kit/frames/kit/blocks.ts'
import type { LoadableTab } from '../../../kit/frames/kit/example-app.ts'
import { type KitTabContext, kitButton } from '../../../kit/frames/kit/kit-form.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { LogicState } from '../state.ts'

export type LogicTabContext = KitTabContext<LogicState>

export type LogicTab = LoadableTab<LogicState>

export const CONNECTIVE_KEYS = [...'¬∧∨⊻→↔↑↓()⊤⊥']

/** In "p V q" the capital is no constant. */
const CONSTANT = /(?<![\p{L}\w])(?:F|(?<![\p{L}\w)'] )V)(?![\p{L}\w])/u

/**
 * What may have been meant otherwise in these fields: F and V are constants, AB is one variable or a product, and in
 * x y w the y may be a word. A button writes the product, and `show` then computes again; without it, words are names.
 */
export function readingNotes(
  { state, persist }: Pick<LogicTabContext, 'state' | 'persist'>,
  keys: TextKey<LogicState>[],
  show?: () => void,
): Parts<Block> {
  const lines = keys.flatMap((key) => state[key].split('\n'))
  const constant = lines
    .map(withoutName)
    .map((line) => (isInCapitals(line) ? undefined : CONSTANT.exec(line)?.[0]))
    .find(Boolean)
  const isSwitching = keys.includes('simpFormula')
  const other = show && otherReading(lines, isSwitching)
  const written = other?.filter(Boolean).join(' ; ') ?? ''
  function write() {
    const left = [...other!]
    for (const key of keys)
      Object.assign(state, { [key]: left.splice(0, state[key].split('\n').length).join('\n') })
    persist()
    show!()
  }
  const product = () =>
    h(
      'p.warning',
      {},
      h(
        'span',
        {},
        'Las letras juntas no se leen aquí como un producto. ¿Lo son? ',
        kitButton(written, write, '', 'Escribir el producto con su signo'),
      ),
    )
  return [
    constant &&
      warning(
        `«${constant}» es la constante ${constant === 'V' ? 'verdadero' : 'falso'}. Para una variable, escribe «${constant.toLowerCase()}».`,
      ),
    other &&
      (isBooleanAlgebra(lines, isSwitching)
        ? note(`Las letras juntas son un producto. Si no lo son, escribe ${written}.`)
        : drawing(product)),
  ]
}
