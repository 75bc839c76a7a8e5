import type { Option } from '../../../kit/frames/controls.ts'
import type { Block, Parts } from './blocks.ts'

export interface PanelField {
  label: string
  /** The text at the first start; a list starts at its first option. */
  def?: string
  /** It may stay empty: then this holds. */
  empty?: string
  /** It is hidden otherwise. */
  when?(values: Values): boolean
  /** Makes it a list to choose from. */
  options?: readonly Option[]
  /** It takes a row of its own. */
  wide?: true
  /** How the answer begins with it; not, where it shows it anyway: then only a refusal does. */
  said?: string | false
  /** It takes digits of any base, and no expression. */
  isValue?: true
  /** It holds a message. */
  words?: true
}

/** The texts of an operation's fields, by their keys. */
export type Values<Key extends string = string> = Record<Key, string>

/** One thing that a tab computes. It touches no screen, for `run` is called in a worker. */
export interface PanelOperation<Key extends string = string> {
  /** Unique in the whole app. */
  id: string
  label: string
  fields: Record<Key, PanelField>
  hint?: string
  examples?: readonly (readonly [label: string, values: Values<NoInfer<Key>>])[]
  /** Takes the trimmed texts. What it refuses, it throws as a sentence for the user. */
  run(values: Values<Key>): Parts<Block>
}

/** Has the compiler check an operation's examples and its `run` against its fields. */
export const operation = <Key extends string>(spec: PanelOperation<Key>) => spec as PanelOperation

export const initialText = ({ def, options }: PanelField): string => def ?? options?.[0]?.[0] ?? ''
