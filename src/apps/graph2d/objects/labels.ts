import { fromSubscript } from '../../../engines/tree/scripts.ts'
import { type GraphKind, nameOfLine } from '../language/classify.ts'
import { normalizeGraphText } from '../language/line.ts'
import type { PlotObject } from '../state.ts'

/** What each kind is called, and the letter that its labels begin with. */
export const KINDS: Record<GraphKind, { name: string; letter: string }> = {
  function: { name: 'función', letter: 'y' },
  implicit: { name: 'curva implícita', letter: 'c' },
  parametric: { name: 'curva paramétrica', letter: 'c' },
  polar: { name: 'curva polar', letter: 'r' },
  inequality: { name: 'inecuación', letter: 'd' },
  region: { name: 'área', letter: 'A' },
  point: { name: 'punto', letter: 'P' },
  vector: { name: 'vector', letter: 'v' },
  scatter: { name: 'datos', letter: 'D' },
  slopefield: { name: 'campo de pendientes', letter: 'F' },
  vectorfield: { name: 'campo vectorial', letter: 'F' },
}

export const isLabelId = (id: string) => /^[a-z]\d+$/i.test(id)

/**
 * An object's id is its label, unless it has a name: so `area(y1, y2)` means the same curves after a deletion. For the
 * same reason a number is not given again while a line mentions it.
 */
export function freshId(kind: GraphKind, objects: readonly PlotObject[]): string {
  const taken = new Set(objects.flatMap(({ id, src }) => [id, ...mentionedLabels(src)]))
  let number = 1
  while (taken.has(KINDS[kind].letter + number)) number++
  return KINDS[kind].letter + number
}

export const mentionedLabels = (src: string): string[] =>
  fromSubscript(src).match(/(?<![a-z_])[a-z]\d+/gi) ?? []

/**
 * Each object under its label: the name that its line gives it, when no earlier one has that name and none has that id for
 * its label, or else its own id.
 */
export function byLabel(objects: readonly PlotObject[]): Map<string, PlotObject> {
  const labelled = new Map<string, PlotObject>()
  const names = objects.map(({ src }) => nameIn(src))
  for (const [k, object] of objects.entries()) {
    const name = names[k]
    const isFree =
      name && !labelled.has(name) && !objects.some(({ id }, at) => id === name && (names[at] ?? id) === id)
    labelled.set(isFree ? name : object.id, object)
  }
  return labelled
}

export function nameIn(src: string): string | undefined {
  try {
    return src.includes('=') ? nameOfLine(normalizeGraphText(src)) : undefined
  } catch {
    // A line with two readings has no name yet, and says so itself.
  }
}
