import { chaptersIn, type Scene } from '../scene.ts'
import { VT } from '../timeline.ts'

/** The chapters of the promotional reel, as `reel/1-opening`. The application never loads them. */
export const REEL = chaptersIn(
  import.meta.glob<Scene>(['/src/video/reel/[1-9]-*.ts', '!**/*.test.ts'], {
    eager: true,
    import: 'default',
  }),
)

/** Makes the reel the film that the timeline plays. */
export function chooseReel(): void {
  VT.partes.reel = [...REEL.values()]
  VT.bloques.reel = 'Tavelo CAS'
  VT.listas.reel = ['reel']
  VT.lista = 'reel'
  VT.construir()
}
