import type { VideoScene } from '../chapter.ts'
import { VT } from '../timeline.ts'

const files = import.meta.glob<VideoScene>(['./[1-9]-*.ts', '!**/*.test.ts'], {
  eager: true,
  import: 'default',
})

/** The chapters of the promotional reel by their files, as `reel/1-opening`. The application never loads them. */
export const REEL = new Map(
  Object.keys(files)
    .sort()
    .map((path) => [`reel/${path.slice(2, -3)}`, files[path]!]),
)

/** Makes the reel the film that the timeline plays. */
export function chooseReel(): void {
  VT.partes.reel = [...REEL.values()]
  VT.bloques.reel = 'Tavelo CAS'
  VT.listas.reel = ['reel']
  VT.lista = 'reel'
  VT.construir()
}
