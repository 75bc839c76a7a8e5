// It declares the formula faces.
import 'katex/dist/katex.min.css'
import { loadLogo } from './kit/apps.ts'
import { FUENTES } from './kit/palette.ts'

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
 * Fetches every face that the film writes in, and its logo. Nothing may be painted before: a canvas
 * measures with a stand-in for a face that has not come, and formulas keep their measures. Rejects when a download fails.
 */
export async function loadFilmFonts(): Promise<void> {
  await Promise.all([loadLogo(), ...FACES.map((face) => document.fonts.load(face, LETTERS))])
}
