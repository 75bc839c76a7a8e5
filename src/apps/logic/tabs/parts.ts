/** What the five tabs are built from. */
import { formulasEqual, parseFormula, withoutName, withProductSigns } from '../../../domain/logic/formula.ts'
import type { TextKey } from '../../../kit/frames/controls.ts'
import { type Block, drawing, type Parts, warning } from '../../../kit/frames/kit/blocks.ts'
import type { LoadableTab } from '../../../kit/frames/kit/example-app.ts'
import { type KitTabContext, kitButton } from '../../../kit/frames/kit/kit-form.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { LogicState } from '../state.ts'

export type LogicTabContext = KitTabContext<LogicState>

export type LogicTab = LoadableTab<LogicState>

export const CONNECTIVE_KEYS = [...'¬∧∨⊻→↔↑↓()⊤⊥']

/** In "p V q" the capital is no constant. */
const CONSTANT = /(?<![\p{L}\w])(?:F|(?<![\p{L}\w)'] )V)(?![\p{L}\w])/u

/** With the signs of its products, unless they are read without them too. */
function withSignsThatMatter(line: string): string {
  const written = withProductSigns(withoutName(line))?.trimStart()
  if (!written) return line
  try {
    return formulasEqual(parseFormula(line), parseFormula(written)) ? line : written
  } catch {
    return written
  }
}

/**
 * What may have been meant otherwise in these fields: F and V are constants, and AB is one variable. A button writes the
 * product, and `show` then computes again.
 */
export function readingNotes(
  { state, persist }: Pick<LogicTabContext, 'state' | 'persist'>,
  keys: TextKey<LogicState>[],
  show: () => void,
): Parts<Block> {
  const lines = keys.flatMap((key) => state[key].split('\n').map(withoutName))
  const constant = lines.map((line) => CONSTANT.exec(line)?.[0]).find(Boolean)
  const products = keys.flatMap((key) => {
    const written = state[key].split('\n').map(withSignsThatMatter)
    return written.join('\n') === state[key] ? [] : { key, text: written.join('\n') }
  })
  function write() {
    for (const { key, text } of products) Object.assign(state, { [key]: text })
    persist()
    show()
  }
  const product = () =>
    h(
      'p.warning',
      {},
      h(
        'span',
        {},
        'Las letras juntas nombran una sola variable. ¿Es un producto? ',
        kitButton(
          products.map(({ text }) => text.replaceAll('\n', ' ; ')).join(' ; '),
          write,
          '',
          'Escribir el producto con su signo',
        ),
      ),
    )
  return [
    constant &&
      warning(
        `«${constant}» es la constante ${constant === 'V' ? 'verdadero' : 'falso'}. Para una variable, escribe «${constant.toLowerCase()}».`,
      ),
    products.length > 0 && drawing(product),
  ]
}
