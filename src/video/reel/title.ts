import { type Ctx, layer } from '../kit/canvas.ts'
import { tinted, vtChip } from '../kit/cards.ts'
import { vtIcon } from '../kit/icons.ts'
import { VIDEO_COLORS as V } from '../kit/palette.ts'
import { vtMeasure, vtText } from '../kit/text.ts'
import { type SceneTime, vtRamp } from '../kit/timing.ts'

/** The chapter's icon and title, centred above y = 108: the reel has no lesson's heading. */
export function reelTitle(ctx: Ctx, { p, k }: SceneTime): void {
  const size = 44
  const come = vtRamp(p, 0, 0.05)
  const left = 640 - (vtMeasure(ctx, k.ch, size, 700) + 62) / 2
  layer(ctx, come, () => {
    ctx.translate(0, 14 * (1 - come))
    vtIcon(ctx, k.icono, left + 22, 66, size, V.acento)
    vtText(ctx, k.ch, left + 62, 68, { size, w: 700 })
  })
}

/** A pulsing chip that ends at `right`. */
export function drawLiveChip(ctx: Ctx, right: number, y: number, a: number, lt: number): void {
  vtChip(ctx, '● en vivo', right, y, {
    ...tinted(V.malo),
    right: true,
    a: a * (0.75 + 0.25 * Math.sin(5 * lt)),
  })
}
