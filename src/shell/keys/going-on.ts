import { insertAtCaret, isTextField } from '../ui/text-field.ts'
import type { KeyEvent } from './model.ts'

/** The last answer, as a formula. */
export const ANS = '\\mathrm{ans}'

/**
 * Lets an empty line go on from the last answer, as on any calculator: there, × 2 is written `ans × 2`, and = 0 too where a
 * line may be an equation.
 */
export function goOnFromAnswer(line: HTMLElement, hasAnswer: () => boolean, hasEquations = false): void {
  lines.set(line, ({ ascii = '' }) => (hasEquations || !/^[=<>≤≥]/.test(ascii)) && hasAnswer())
  if (!isTextField(line)) return
  line.addEventListener('beforeinput', (event) => {
    const { data } = event as InputEvent
    if (data && goesOnFromAnswer(line, { id: data, ascii: data })) insertAtCaret(line, 'ans')
  })
}

/** Whether the last answer belongs before what this key writes. */
export function goesOnFromAnswer(
  line: HTMLElement & { value: string },
  key: Pick<KeyEvent, 'id' | 'latex' | 'ascii'>,
): boolean {
  return !line.value && needsOperand(key) && Boolean(lines.get(line)?.(key))
}

const lines = new WeakMap<HTMLElement, (key: Pick<KeyEvent, 'ascii'>) => boolean>()

/** Beside the keypad's minus stands (−), the sign; on other keyboards a minus may begin a number, and a pasted ³√ a root. */
const needsOperand = ({ id, latex, ascii = '' }: Pick<KeyEvent, 'id' | 'latex' | 'ascii'>) =>
  latex === undefined
    ? /^(?:[+*×·/÷^!%=<>≤≥]|[²³](?!√))/.test(ascii)
    : TEMPLATE.test(latex) || (latex === '-' && id === '-')

/** 10ⁿ after its × is a number by itself. */
const TEMPLATE = /^(?:#@|[+!=<>]|\\(?:%|(?:times(?!10)|cdot|div|bmod|to|[lg]eq?)(?![a-z])))/
