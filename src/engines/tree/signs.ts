import { fromSuperscript } from './scripts.ts'

/** A text with the signs of a keyboard in place of those that look like them: − × ÷ ² “ ” ′ and rare blanks. */
export function plainSigns(text: string): string {
  if (PLAIN.test(text)) return text
  return LOOK_ALIKES.reduce((result, [pattern, sign]) => result.replace(pattern, sign), text).replace(
    /[⁰¹²³⁴-⁹⁺⁻]+(?=([\d.])?)/g,
    (raised, digit) => `^${fromSuperscript(raised)}${digit ? ' ' : ''}`,
  )
}

const PLAIN = /^[ -~]*$/

const LOOK_ALIKES: [RegExp, string][] = [
  [/[\u00a0\u2000-\u200a\u202f\u205f\u3000\t\n\r]/g, ' '],
  [/[\u200b-\u200f\u2060-\u2064\ufeff]/g, ''],
  [/[−–—﹣]/g, '-'],
  [/[×·⋅∙∗•]/g, '*'],
  [/[÷∕⁄]/g, '/'],
  [/≤/g, '<='],
  [/≥/g, '>='],
  [/[∣ǀ]/g, '|'],
  [/‖/g, '||'],
  [/[“”]/g, '"'],
  [/″/g, "''"],
  [/[‘’´′]/g, "'"],
  [/[º˚]/g, '°'],
  [/µ/g, 'μ'],
]
