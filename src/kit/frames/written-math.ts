import { toSuperscript } from '../../engines/tree/scripts.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'

/**
 * A result in plain text, as it is shown: "v_C = -1.5e-7" gets a lowered C, a true minus sign and "×10⁻⁷".
 * Not for a text that says what to type.
 */
export function writtenMath(text: string): (string | HTMLElement)[] {
  const parts = writtenNumbers(text).split(INDEX)
  // The underscore stays for whoever copies the text or listens to it.
  return parts.map((part, at) => (at % 2 ? h('sub', {}, h('span.underscore', {}, '_'), part) : part))
}

/** The numbers of such a text alone, where no element can stand. */
export const writtenNumbers = (text: string): string =>
  text
    .replace(POWER_OF_TEN, (_, digits, power) => `${digits}×10${toSuperscript(Number(power))}`)
    .replace(SIGN, '−')

const POWER_OF_TEN = /(?<![\p{L}\d_.])(\d+(?:[.,]\d+)?)e([-+]\d+)\b/gu
/** Not the hyphen of a range or a name, nor the dashes of a pattern such as -0-1. */
const SIGN = /(?<=^|[\s([{=;<>≈])-(?=∞|\d+(?![\d-]))/g
/** A short index of a single letter; `tasa_anual` is somebody's name for a thing. */
const INDEX = /(?<=(?<![\p{L}_])\p{L})_([\p{L}\d]{1,3})(?![\p{L}\d_])/u
