/*
 * Checks that each gallery example parses, prints back unchanged and gives its promised result,
 * and that searching combines words and filters.
 */
import { expect, test } from 'vitest'
import { runWithTests } from '../run/run.ts'
import { latexToAlgorithmText } from '../text/from-latex.ts'
import { forEachExpressionField, printPseudocode } from '../text/pseudocode.ts'
import { exampleToProgram, galleryExamples, searchGallery } from './gallery.ts'

test.each(galleryExamples)(
  '$id gives what it promises, also in degrees and after every field was edited',
  (example) => {
    const { prog, prueba } = exampleToProgram(example)
    const expected = { res: { error: null, avisos: [] }, shown: { text: String(example.espera) } }
    expect(printPseudocode(prog.cuerpo).join('\n')).toBe(example.codigo)
    expect(runWithTests(prog, prueba)).toMatchObject(expected)
    // Rebuilds each field's text from its LaTeX, as editing would, and changes `prog` in place.
    // The run below therefore tests the converted expressions and degree mode together.
    forEachExpressionField(prog, (field, role) => {
      field.txt = latexToAlgorithmText(field.tex, role).txt
    })
    expect(runWithTests(prog, prueba, { angle: 'deg' })).toMatchObject(expected)
  },
)

test('the search wants every word, anywhere in an example, with or without accents', () => {
  const found = (area: number, level: number, query: string) =>
    searchGallery(area, level, query).map(({ id }) => id)
  // Upper case and the missing accent must not prevent the match with "Eratóstenes".
  expect(found(-1, 0, 'ERATOSTENES cardinal')).toEqual(['criba-conjuntos'])
  expect(found(9, 1, '')).toEqual(['clasifica-conjuntos', 'mcm-conjuntos'])
})
