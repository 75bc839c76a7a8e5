import type { KeyEvent } from '../../../shell/keys/model.ts'
import type { Field } from '../../../shell/writing/field.ts'

/** A way of writing the line. */
export interface Writing {
  readonly el: Field
  /** All of it, or a part as it is written there. */
  read(part?: string): ReadLine
  /** Replaces what is there. */
  set(content: LineContent): void
  /** Writes at the caret. */
  insert(content: LineContent): void
  /** Where that begins and ends which a command is about: in its brackets, or behind the sign of a definition. */
  places(): [number, number]
  /** Applies a key of the device; false when it means nothing here. */
  key(key: KeyEvent): boolean
  /** Moves the caret within a formula, out of an exponent or into a fraction; false where there is no way. */
  moveCaret(direction: 'up' | 'down'): boolean
}

export interface ReadLine {
  /** Text for the algebra engine. */
  text: string
  /** The formula as it was written; absent in text mode. */
  srcLatex?: string
  /** Why the line cannot be computed, in a sentence for the user. */
  error?: string
}

export interface LineContent {
  latex?: string | null
  text?: string
}
