// Every length here is in ems of the whole formula, so that one layout serves all sizes. y grows downwards.
import type { Ctx } from '../canvas.ts'
import { FUENTES } from '../palette.ts'
import { vtMeasure } from '../text.ts'
import { type MathNode, TexSubsetParser, vtTokenizeTex } from './parse.ts'
import { operatorSpacing } from './symbols.ts'

/** A glyph with its baseline at `y`, or a rule, a highlight or a radical sign that hangs from `y`. */
export interface MathPart {
  tipo: 'glifo' | 'barra' | 'caja' | 'raiz'
  x: number
  y: number
  /**
   * The part's own em as a share of the formula's, 0.7 for a simple script. For rules and radicals
   * it also sets the thickness of the stroke.
   */
  size: number
  /** The extent of what is no glyph. */
  w: number
  h: number
  t?: string
  font?: string
  /** How much a glyph is stretched in height. */
  sy: number
  color?: string
  /** Its morph group, and the key by which it finds itself in another formula. */
  g?: string
  /**
   * Filled in only once the whole formula is laid out, because equal signs are counted across all
   * of it.
   */
  k?: string
}

/** Parts in the order in which they are written, placed from the left end of the baseline. */
export interface MathBox {
  /**
   * `asc` and `desc` are both distances from the baseline, up and down, though y itself grows
   * downwards.
   */
  w: number
  asc: number
  desc: number
  p: MathPart[]
}

/**
 * Every ordinary glyph gets this height and depth whatever its shape, so `a` and `A` take up the
 * same space in a row.
 */
const ASC = 0.72
const DESC = 0.22
/** The height of fraction bars, about which delimiters and big signs are centred. */
const AXIS = 0.25
/** From a radical sign's left to what it covers. */
export const HOOK = 0.62

/**
 * Keyed by the source alone, so the widths measured on the first call are kept: fonts must be
 * ready by then. Callers share the stored box and must not change it.
 */
const layouts = new Map<string, MathBox>()

export function vtLayoutTex(ctx: Ctx, tex: string): MathBox {
  let box = layouts.get(tex)
  if (box) return box
  box = vtLayoutMath(ctx, new TexSubsetParser(vtTokenizeTex(tex)).fila(), 1, 0)
  const seen = new Map<string, number>()
  for (const part of box.p) {
    // In `x+x` the keys become `:x:1`, `:+:1` and `:x:2`. Inside `\k{a}{x}` the count is separate
    // and gives `a:x:1`, so a named group pairs only with its namesake.
    const name = `${part.g ?? ''}:${part.t ?? part.tipo}`
    seen.set(name, (seen.get(name) ?? 0) + 1)
    part.k = `${name}:${seen.get(name)}`
  }
  // A formula with a running number in it is new in every frame.
  if (layouts.size > 2000) layouts.clear()
  layouts.set(tex, box)
  return box
}

/** The node at size `n`, inside `depth` fractions and scripts. */
function vtLayoutMath(ctx: Ctx, node: MathNode, n: number, depth: number): MathBox {
  const same = (child: MathNode) => vtLayoutMath(ctx, child, n, depth)
  // Sizes multiply: a script of a script is 0.7 × 0.7 = 0.49. The depth is raised too, which is
  // what makes fractions further in smaller.
  const inner = (child: MathNode, size: number) => vtLayoutMath(ctx, child, size * n, depth + 1)
  switch (node.kind) {
    case 'num':
    case 'sig':
    case 'txt':
      // Only a comma or semicolon that is a token of its own gets space after it; the one inside
      // `2,5` is part of the number.
      return padded(glyph(ctx, node.t, n, node.font), 0, /^[,;]$/.test(node.t) ? 0.17 * n : 0)
    case 'var':
      return padded(
        glyph(ctx, node.t, n, FUENTES.matI),
        0,
        (/[fjFHMNPTUVWXY]/.test(node.t) ? 0.11 : 0.02) * n,
      )
    case 'fn':
      return glyph(ctx, node.t, n)
    case 'op': {
      // Operators close up in small print: a script at 0.7 keeps three tenths of the usual room,
      // while a fraction inside a fraction, at 0.82, keeps all of it.
      const room = operatorSpacing(node.t) * n * (n < 0.75 ? 0.3 : 1)
      return padded(glyph(ctx, node.t, n), room, room)
    }
    case 'big': {
      // Replaces the glyph's standard height by a reach centred on the axis, so that limits clear
      // the sign. At size 1 an integral extends about 1.25 up and 0.75 down.
      const reach = (isIntegral(node) ? 1.11 : 0.7) * 0.9 * n
      const sign = glyph(ctx, node.t, 0.9 * n, FUENTES.matBig)
      return { ...sign, asc: reach + AXIS * n, desc: reach - AXIS * n }
    }
    case 'esp':
      return { w: node.em * n, asc: 0, desc: 0, p: [] }
    case 'fila':
      return row(
        node.h.flatMap((child, i) => [same(child), gap(thinSpace(child, node.h[i + 1]) * n)]),
        n,
      )
    case 'col':
      return marked(same(node.h), { color: node.color })
    case 'k':
      return marked(same(node.h), { g: node.n })
    case 'caja': {
      // The highlight comes first in the join so that it is painted beneath its contents.
      const pad = 0.12 * n
      const body = padded(same(node.h), pad, pad)
      return join(
        [shape('caja', body.w, body.asc + body.desc + 2 * pad, n), 0, -body.asc - pad],
        [body, 0, 0],
      )
    }
    case 'acento': {
      const body = same(node.h)
      // All letters share one nominal height, so short ones must be recognised by name. Over `x`
      // an accent glyph is moved by 0.45 − 0.47 = −0.02, over `A` by 0.45 − 0.72 = −0.27.
      const isLow = body.p.length === 1 && /^[acegm-su-zαμπρσω]$/.test(body.p[0]!.t ?? '')
      const top = isLow ? 0.47 * n : body.asc
      if (node.t === '‾')
        return join([body, 0, 0], [shape('barra', body.w - 0.06 * n, 0, n), 0.06 * n, -top - 0.1 * n])
      const isArrow = node.t === '→'
      const mark = glyph(ctx, node.t, isArrow ? 0.55 * n : n)
      return join(
        [body, 0, 0],
        [mark, (body.w - mark.w) / 2 + 0.06 * n, isArrow ? -top - 0.02 * n : 0.45 * n - top],
      )
    }
    case 'frac': {
      // A fraction at the outermost level keeps full size; within a fraction or script its halves
      // shrink to 0.82.
      const [over, under] = [inner(node.a, depth ? 0.82 : 1), inner(node.b, depth ? 0.82 : 1)]
      const w = Math.max(over.w, under.w) + 0.3 * n
      const bar = node.bar ? shape('barra', w - 0.14 * n, 0, n) : gap(0)
      // The numerator's lowest edge stays 0.08 above the axis and the denominator's top 0.16 below
      // it, however tall they are.
      const whole = join(
        [over, (w - over.w) / 2, -(AXIS + 0.08) * n - over.desc],
        [bar, 0.07 * n, -AXIS * n],
        [under, (w - under.w) / 2, -(AXIS - 0.16) * n + under.asc],
      )
      // The join measures only to the rightmost box, so the full width is put back to keep the
      // right margin.
      return { ...whole, w }
    }
    case 'subpot':
      return scripts(node.b, same(node.b), node.e && inner(node.e, 0.7), node.s && inner(node.s, 0.7), n)
    case 'raiz': {
      const body = same(node.r)
      const index = node.i ? inner(node.i, 0.5) : gap(0)
      // An index wider than 0.3 pushes the radical to the right: one of 0.5 shifts it by 0.2.
      const shift = Math.max(0, index.w - 0.3 * n)
      const top = body.asc + 0.14 * n
      const sign = shape('raiz', (HOOK + 0.08) * n + body.w, top + body.desc - 0.06 * n, n)
      return padded(
        join([index, 0.04 * n, -0.46 * n], [sign, shift, -top], [body, shift + HOOK * n, 0]),
        0,
        0.06 * n,
      )
    }
    case 'par':
      return vtWrapDelims(ctx, same(node.h), node.open, node.close, n)
    case 'mat':
      return matrix(
        node.f.map((cells) => cells.map(same)),
        node.flush,
        n,
      )
  }
}

function scripts(
  node: MathNode,
  base: MathBox,
  above: MathBox = gap(0),
  below: MathBox = gap(0),
  n: number,
): MathBox {
  // An integral has its limits beside it, the upper one starting 0.45 further right than the
  // lower.
  if (isIntegral(node)) {
    return join(
      [base, 0, 0],
      [below, base.w, base.desc + 0.05 * n],
      [above, base.w + 0.45 * n, 0.42 * n - base.asc],
    )
  }
  // Sums and `lim` have theirs centred above and below. A limit wider than the sign widens the
  // box, and the sign moves to its middle.
  if (node.kind === 'big' || (node.kind === 'fn' && node.t === 'lim')) {
    const w = Math.max(base.w, above.w, below.w)
    const centred = (box: MathBox, y: number): Placed => [box, (w - box.w) / 2, y]
    const lift = base.asc + 0.06 * n + above.desc
    return join(centred(base, 0), centred(below, base.desc + 0.02 * n + below.asc), centred(above, -lift))
  }
  // The raise follows a tall base, and keeps the script's lowest point at least 0.2 above the
  // baseline. A subscript drops further when a superscript shares its place.
  const up = Math.max(0.42 * n, base.asc - 0.3 * n, above.desc + 0.2 * n)
  const down = Math.max((above.w ? 0.27 : 0.18) * n, base.desc - 0.08 * n)
  // An empty script is placed at 0, since even a box without parts would stretch the height or
  // depth by its offset.
  return padded(
    join([base, 0, 0], [below, base.w, below.w && down], [above, base.w + 0.02 * n, above.w && -up]),
    0,
    0.03 * n,
  )
}

function vtWrapDelims(ctx: Ctx, body: MathBox, open: string, close: string, n: number): MathBox {
  // Delimiters reach equally far above and below the axis, so the side of the body that goes
  // further decides. With `asc` 1.2 and `desc` 0.7 both sides give 0.95, hence 1.9 ems: the middle
  // face, stretched by 1.9 / 1.8.
  const reach = Math.max(body.asc - AXIS * n, body.desc + AXIS * n, 0.5 * n)
  const ems = (2 * reach) / n
  const delimiter = (t: string): MathBox => {
    if (t === '.') return gap(0)
    // The faces have each delimiter in several heights: the nearest is stretched least.
    const [font, natural] =
      ems < 1.45 || '|∥'.includes(t)
        ? [FUENTES.mat, 1]
        : ems < 2.4
          ? [FUENTES.matBig, 1.8]
          : [FUENTES.matHuge, 3]
    const { w, p } = glyph(ctx, t, n, font)
    const sy = ems / natural
    // Stretching works from the baseline and lifts the glyph's middle, so it is moved down by the
    // surplus: at `sy` 2, by 0.25.
    return { w, asc: reach + AXIS * n, desc: reach - AXIS * n, p: [{ ...p[0]!, sy, y: (sy - 1) * AXIS * n }] }
  }
  return row([delimiter(open), body, delimiter(close)], n)
}

function matrix(rows: MathBox[][], flush: boolean, n: number): MathBox {
  const widths: number[] = []
  // Rows may differ in length; a column is as wide as the widest cell found in it.
  for (const cells of rows) for (const [j, { w }] of cells.entries()) widths[j] = Math.max(widths[j] ?? 0, w)
  let y = 0
  const placed = rows.flatMap((cells) => {
    const baseline = y + Math.max(...cells.map(({ asc }) => asc))
    y = baseline + Math.max(...cells.map(({ desc }) => desc)) + 0.32 * n
    let x = 0
    return cells.map((cell, j): Placed => {
      const left = x + (flush ? 0 : (widths[j]! - cell.w) / 2)
      x += widths[j]! + 0.9 * n
      return [cell, left, baseline]
    })
  })
  const block = join(...placed)
  // Rows were stacked downwards from 0, so the block's depth is its whole height, and half of it
  // is lifted above the axis.
  return padded(join([block, 0, -block.desc / 2 - AXIS * n]), 0.12 * n, 0.12 * n)
}

/** Ems between neighbours: a function's name and a big sign stand a little apart from what they act on. */
function thinSpace(node: MathNode, next?: MathNode): number {
  const base = (of: MathNode) => (of.kind === 'subpot' ? of.b : of)
  if (!next) return 0
  // Holds for a bare integral. One with limits is a `subpot` and gets the smaller gap of a big
  // sign below.
  if (isIntegral(node)) return 0.5
  // Operators bring their own room, signs bind to what follows, and an explicit space is not added
  // to.
  if ([node.kind, next.kind].some((kind) => ['op', 'sig', 'esp'].includes(kind))) return 0
  const isBracket = (of: MathNode) => of.kind === 'par' || (of.kind === 'num' && '()'.includes(of.t))
  if (base(node).kind === 'big') return 0.15
  if (base(node).kind === 'fn') return isBracket(next) ? 0.03 : 0.17
  return ['fn', 'big'].includes(base(next).kind) && !(node.kind === 'num' && node.t === '(') ? 0.17 : 0
}

const isIntegral = (node: MathNode) => node.kind === 'big' && '∫∬∭∮'.includes(node.t)

type Placed = [box: MathBox, x: number, y: number]

/**
 * The order of the arguments is the order of writing and painting. Parts are copied as they shift,
 * so the boxes passed in stay unchanged.
 */
function join(...placed: Placed[]): MathBox {
  const whole = gap(0)
  for (const [box, x, y] of placed) {
    whole.w = Math.max(whole.w, x + box.w)
    whole.asc = Math.max(whole.asc, box.asc - y)
    whole.desc = Math.max(whole.desc, box.desc + y)
    whole.p.push(...box.p.map((part) => ({ ...part, x: part.x + x, y: part.y + y })))
  }
  return whole
}

function row(boxes: MathBox[], n: number): MathBox {
  let x = 0
  const placed = boxes.map((box): Placed => {
    x += box.w
    return [box, x - box.w, 0]
  })
  // The invisible box in front gives even an empty row some height and depth, 0.432 and 0.132 at
  // size 1.
  return join([{ w: 0, asc: 0.6 * ASC * n, desc: 0.6 * DESC * n, p: [] }, 0, 0], ...placed)
}

function glyph(ctx: Ctx, t: string, size: number, font = FUENTES.mat): MathBox {
  // Measured at 100 and scaled down, so widths stay proportional at every size.
  const w = (vtMeasure(ctx, t, 100, 400, font) / 100) * size
  return {
    w,
    asc: ASC * size,
    desc: DESC * size,
    p: [{ tipo: 'glifo', t, font, size, x: 0, y: 0, w: 0, h: 0, sy: 1 }],
  }
}

function shape(tipo: MathPart['tipo'], w: number, h: number, size: number): MathBox {
  return { w, asc: 0.04 * size, desc: h, p: [{ tipo, size, x: 0, y: 0, w, h, sy: 1 }] }
}

const gap = (w: number): MathBox => ({ w, asc: 0, desc: 0, p: [] })

const padded = (box: MathBox, left: number, right: number): MathBox => ({
  ...join([box, left, 0]),
  w: left + box.w + right,
})

/** The innermost mark wins. */
const marked = (box: MathBox, mark: Partial<MathPart>): MathBox => ({
  ...box,
  p: box.p.map((part) => ({ ...mark, ...part })),
})
