import type { TutorialOptions } from '../shell/panels/tutorial.ts'
import { loadFilmFonts } from './fonts.ts'
import { keepClips } from './narration/clips.ts'
import { createNarrator } from './narration/narrator.ts'
import { createPlayer, type Player } from './player/player.ts'
import { VT } from './timeline.ts'

// Before the first opening, so that the device's voices have time to arrive.
const narrator = createNarrator()
let player: Player | undefined

/** Shows the tutorial: playing from a chapter or from the first one about an app, else paused where it was left. */
export async function abrirVideo({ capitulo, app }: TutorialOptions = {}): Promise<void> {
  if (!VT.escenas.length) VT.construir()
  // Better a film in other letters than none.
  await loadFilmFonts().catch(() => {})
  if (!player) keepClips().catch(() => {}) // they can still be fetched one by one
  player ??= createPlayer(VT, narrator)
  player.open(capitulo === undefined ? chapterAbout(app) : capitulo - 1)
}

export const videoGrande = () => player?.isBig() ?? false

export const capitulos = () => VT.capitulos()

function chapterAbout(app: string | undefined): number | undefined {
  const index = app ? VT.escenas.findIndex((chapter) => [chapter.app].flat().includes(app)) : -1
  return index < 0 ? undefined : index
}
