import { loadTypesetter } from '../shell/ui/latex.ts'
import { loadLogo } from './kit/apps.ts'
import { FUENTES } from './kit/palette.ts'
import { VT } from './timeline.ts'

const FACES = [
  `500 20px ${FUENTES.ui}`,
  `400 20px ${FUENTES.mono}`,
  `600 20px ${FUENTES.mono}`,
  `400 20px ${FUENTES.mat}`,
  `italic 400 20px ${FUENTES.matI}`,
  `400 20px ${FUENTES.matBig}`,
  `400 20px ${FUENTES.matHuge}`,
  `400 20px ${FUENTES.matScript}`,
  `400 20px ${FUENTES.matDouble}`,
]

/** A face comes in several files, by alphabets: a letter of each brings them all. */
const LETTERS = 'Aāα'

/**
 * Fetches every face that the film writes in, and what else its chapters need. Nothing may be painted before: a canvas
 * measures with a stand-in for a face that has not come, and formulas keep their measures. Rejects when a download fails.
 */
export async function loadFilmFonts(): Promise<void> {
  const chapters = Object.values(VT.partes).flat()
  await Promise.all([loadFaces(), loadLogo(), ...chapters.map((chapter) => chapter.prepare?.())])
}

async function loadFaces() {
  // The formula faces are declared by the typesetter's style sheet.
  await loadTypesetter()
  await Promise.all(FACES.map((face) => document.fonts.load(face, LETTERS)))
}
