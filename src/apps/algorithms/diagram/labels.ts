/*
 * Writes the short texts that go inside flowchart boxes, wrapping them to the box width and
 * phrasing each case of a «según» as a question.
 */
import { splitList } from '../language/scanning.ts'
import { shortened, withSigns } from '../program/wording.ts'

const WIDTH = 26
const MAX_LINES = 4

/** Broken into a few short lines, between words where it has some. */
export function boxLabel(text: string): string {
  // The first alternative takes up to 26 characters that end before a space or at the end; the
  // second cuts a longer word at 26, so one of 30 gives 26 and 4.
  const lines = withSigns(text)
    .replace(/\s+/g, ' ')
    .match(new RegExp(`\\S.{0,${WIDTH - 1}}(?= |$)|\\S{${WIDTH}}`, 'gu')) ?? ['…']
  return lines.length > MAX_LINES ? `${lines.slice(0, MAX_LINES).join('\n')}…` : lines.join('\n')
}

/** The question that a case of a «según» asks. */
export function segunCaseLabel(looked: string, caseText: string): string {
  const subject = shortened(looked.trim(), 14) || '…'
  const parts = splitList(withSigns(caseText))
  if (!parts.length) return `${subject} = …`
  if (parts.some((part) => /^(?:_|otro|cualquiera)$/i.test(part))) return `${subject}: cualquier valor`
  if (parts.every(isPlain))
    return `${subject} = ${[parts.slice(0, -1).join(', '), parts.at(-1)].filter(Boolean).join(' o ')}`
  // «de 1 a 5» becomes «en 1..5», and «>3» stays as it is.
  const clause = (part: string) =>
    isPlain(part)
      ? `= ${part}`
      : COMPARISON.test(part)
        ? part
        : `en ${part.replace(/^de (.+?) a (.+)$/i, '$1..$2')}`
  return parts.map((part) => `${subject} ${clause(part)}`).join(' o ')
}

const COMPARISON = /^[<>≤≥≠=]/
const isPlain = (part: string) =>
  part.startsWith('"') || !(COMPARISON.test(part) || /^de |\.\.|…/i.test(part))
