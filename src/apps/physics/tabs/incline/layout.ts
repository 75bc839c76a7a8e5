import type { Viewport } from '../../../../kit/plot/viewport.ts'
import { type Point, toScreen } from '../../kit/painters/lines.ts'
import { DEGREE, type Settings } from './settings.ts'

export type InclineLayout = ReturnType<typeof layoutIncline>

/** The scene in metres. The floor is y = 0, and the slope rises from its foot A to its top C, at x = 0. */
export function layoutIncline({ th: degrees, L, polea }: Pick<Settings, 'th' | 'L' | 'polea'>) {
  const th = degrees * DEGREE
  /** Up the slope, and out of it. */
  const d: Point = [Math.cos(th), Math.sin(th)]
  const n: Point = [-d[1], d[0]]
  /** The block's width and height. */
  const bw = 0.24 * L
  const hb = 0.55 * bw
  /** The face is longer than the track, so that the whole block stands on it at both ends. */
  const pad = bw / 2 + 0.02 * L
  const Lw = L + 2 * pad
  /** The wheel's radius, and the hanging block's height. */
  const [rp, h2] = [hb / 2, 0.85 * hb]
  /** The height of the table that keeps the hanging block off the floor. */
  const mesa = polea ? Math.max(0, 1.04 * L + 1.3 * h2 + rp - (Lw + 1.1 * rp) * d[1]) : 0
  const A: Point = [-Lw * d[0], mesa]
  const C: Point = [0, mesa + Lw * d[1]]
  const O = move(C, d, 1.1 * rp)
  const xr = O[0] + rp
  /** The point of the face under the block's centre. */
  const sup = (s: number) => move(A, d, pad + s)
  return {
    ...{ th, d, n, L, bw, hb, pad, Lw, A, C, mesa, sup },
    centro: (s: number) => move(sup(s), n, hb / 2),
    polea: polea && {
      ...{ rp, O, xr, h2 },
      w2: Math.min(0.8 * bw, 1.9 * xr),
      /** The height of the hanging block's top. */
      arriba: (s: number) => O[1] - rp - 0.3 * h2 - s,
    },
  }
}

export const move = ([x, y]: Point, [dx, dy]: Point, by: number): Point => [x + dx * by, y + dy * by]

/** With room for the arrows around the block. */
export function inclineBounds({ A, C, L, polea }: InclineLayout) {
  return [A[0] - 0.2 * L, (polea ? 0.6 : 0.35) * L, -0.22 * L, C[1] + 0.4 * L] as const
}

/** The place of the track that is nearest to a point of the world. */
export function placeAlong({ A, d, pad, L }: InclineLayout, [x, y]: Point): number {
  return Math.min(L, Math.max(0, (x - A[0]) * d[0] + (y - A[1]) * d[1] - pad))
}

export type Handle = 'cima' | 'bloque'

/** Each is at least as large as a finger; where both are under it, the nearer. */
export function handleAt(vp: Viewport, layout: InclineLayout, s: number, [px, py]: Point): Handle | null {
  const distanceTo = (place: Point) => {
    const [x, y] = toScreen(vp, place)
    return Math.hypot(x - px, y - py)
  }
  const [ring, block] = [distanceTo(layout.C), distanceTo(layout.centro(s))]
  if (ring < 24 && ring < block) return 'cima'
  return block < Math.max(24, 0.57 * layout.bw * vp.sx) ? 'bloque' : null
}
