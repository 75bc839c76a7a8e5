import * as saved from './frames/schema.ts'

/** A formula or an answer: exact numbers run to many thousands of digits. */
export const longText = saved.text('', 1_000_000)

/** Worked steps as a history keeps them. */
export const savedSteps = saved.list(
  { title: saved.required(longText), latex: longText, why: saved.optional(longText) },
  2000,
)
