/*
 * Joins the example lists into one gallery sorted by area and level, searches it, and turns a
 * chosen example into a program with its test values. The dialog depends on the sorted order for
 * its area headings.
 */
import { hasWords } from '../../../domain/quantities/search-text.ts'
import { normalizeText } from '../language/values.ts'
import type { AlgorithmProgram, TestValues } from '../program/program.ts'
import { RETURN_TYPES } from '../program/return-types.ts'
import { programFromPseudocode } from '../text/pseudocode.ts'
import { basics } from './basics.ts'
import { GALLERY_AREAS, type GalleryExample } from './example.ts'
import { loops } from './loops.ts'
import { numbersAndLists } from './numbers-and-lists.ts'
import { science } from './science.ts'

/** By area, then by level. */
export const galleryExamples: readonly GalleryExample[] = [
  ...basics,
  ...loops,
  ...numbersAndLists,
  ...science,
].sort((a, b) => GALLERY_AREAS.indexOf(a.area) - GALLERY_AREAS.indexOf(b.area) || a.nivel - b.nivel)

/**
 * Normalized text of each example, built on the first search and then reused. Position k belongs
 * to `galleryExamples[k]`, so the gallery's order must not change afterwards.
 */
let searchTexts: string[] | undefined

/** The examples of an area (−1 for all) and a level (0 for all) that hold every word of the query. */
export function searchGallery(area: number, level: number, query: string): GalleryExample[] {
  searchTexts ??= galleryExamples.map(({ titulo, d, aprende, area, nombre, params, codigo, tipo }) =>
    normalizeText(
      [titulo, d, aprende, area, nombre, ...params, codigo, tipo && RETURN_TYPES[tipo].label].join(' '),
    ),
  )
  const wanted = normalizeText(query)
  return galleryExamples.filter(
    (example, k) =>
      (area < 0 || example.area === GALLERY_AREAS[area]) &&
      (!level || example.nivel === level) &&
      hasWords(searchTexts![k]!, wanted),
  )
}

export function exampleToProgram(example: GalleryExample): { prog: AlgorithmProgram; prueba: TestValues } {
  // The test values are copied so that editing them in the new program leaves the shared example
  // untouched.
  return { prog: programFromPseudocode({ ...example, doc: example.d }), prueba: { ...example.prueba } }
}

export const exampleSignature = ({ nombre, params, tipo }: GalleryExample) =>
  nombre + (params.length ? `(${params.join(', ')})` : '') + (tipo && ` → ${RETURN_TYPES[tipo].label}`)
