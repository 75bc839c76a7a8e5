import type { VideoScene } from './chapter.ts'
import type { Ctx } from './kit/canvas.ts'
import { type SceneTime, sceneTime } from './kit/timing.ts'

/**
 * A chapter as it is written. Its picture is told in the beats of `t`, and shows nothing that depends on an earlier
 * frame. Lengths are units of the frame of 1280 × 720; a lesson's room, under its heading and over a subtitle of two
 * lines, is x 40–1240, y 120–598.
 */
export interface Scene extends Omit<VideoScene, 'draw'> {
  draw(ctx: Ctx, t: SceneTime): void
}

/** The chapters that the build has found, by their folders and files, as `03-calculator/1-history`, in order. */
export function chaptersIn(
  files: Record<string, Scene>,
  drawHeading: VideoScene['draw'] = () => {},
): Map<string, VideoScene> {
  const playable = ({ draw, ...record }: Scene): VideoScene => ({
    ...record,
    draw(ctx, p, k, lt) {
      drawHeading(ctx, p, k, lt)
      draw(ctx, sceneTime(p, k))
    },
  })
  const paths = Object.keys(files).sort()
  return new Map(
    paths.map((path) => [path.split('/').slice(-2).join('/').slice(0, -3), playable(files[path]!)]),
  )
}
