import { asOneValue } from '../../engines/text/one-value.ts'
import { withoutDoubt, withPlainMatrices } from '../../engines/text/own-numbers.ts'
import { isTextField, selectionOf, type TextField } from '../ui/text-field.ts'

/** A text of this program as it is written into a plain field: its numbers keep their value beside those that somebody has typed. */
export function inPlainField(text: string, field: TextField): string {
  const root = field.closest('.app-host, [role=dialog]') ?? document
  const typed = [...root.querySelectorAll('input, textarea')].filter(isTextField).map(({ value }) => value)
  const isTable = !/[()[\]{}]/.test(text)
  const pointed = isTable ? text.replace(LONE_COMMA, '$1.$2') : text
  return withoutDoubt(withPlainMatrices(pointed), typed.join(' '))
}

/** Tables that are copied from here may have decimal commas. */
const LONE_COMMA = /(?<![\w.,])(\d+),(\d{3})(?![\d.,])/g

/** An answer as it enters a field: as one value, which needs no brackets where it is alone or an item. Many take only numbers. */
export function answerFor(field: TextField, answer: string): string {
  const text = inPlainField(answer, field)
  const [start, end] = selectionOf(field)
  const isAlone =
    /(?:^|[;=\n([{]|,\s)\s*$/.test(field.value.slice(0, start)) &&
    /^\s*(?:$|[,;\n)\]}])/.test(field.value.slice(end))
  return isAlone ? text : asOneValue(text)
}
