/*
 * Paints the tank with its cube, liquid, ruler and force arrows, plus a dynamometer when the cube
 * hangs from one. Heights in metres are turned into pixels by one scale chosen to fit the stage,
 * and dragging the cube turns pixels back into metres for putAt. The order of painting matters:
 * the cube and its string come before the liquid, which tints what it covers, and the glass, marks
 * and arrows go on top. The dynamometer is drawn first of the hanging parts because the string
 * starts at the hook height it returns.
 */
import { type CubeTank, tankHeight } from '../../../../domain/physics/fluids/flotation.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { drawFloor, drawForceArrow, drawMetal, drawRuler, drawSceneTitle } from '../../kit/stage/apparatus.ts'
import { drawGlassWalls, fillLiquid, type LiquidId } from '../../kit/stage/liquids.ts'
import { type Box, type Pen, polyline, sample, squareLine, white } from '../../kit/stage/pen.ts'
import { inCentimetres, inNewtons } from '../../kit/stage/readings.ts'
import type { Hand } from '../../kit/stage/stage.ts'

/**
 * Lengths are in metres and forces in newtons. y is the height of the cube's bottom above the
 * floor, s the depth of it under the liquid, and H the present level, as against H0 at the start.
 */
interface FlotationScene extends CubeTank, Record<'y' | 's' | 'H' | 'W' | 'E' | 'N', number> {
  /** What its dynamometer says. */
  hanging?: { T: number; flojo: boolean }
  /**
   * Matched against the patterns of CUBE_LOOKS, so its wording decides the colours.
   */
  mat: string
  liq: LiquidId
  title: string
  sub: string
  putAt(y: number): void
  release?(): void
}

export function drawFlotationScene(pen: Pen, hand: Hand, scene: FlotationScene): void {
  const { a, L, H0, y, s, liq, hanging, putAt, release } = scene
  const { colors } = pen
  const Ht = tankHeight(scene)
  const ground = pen.H - 20
  // Pixels per metre, the smaller of what width and height allow. The free cube needs room for its
  // top at Ht + a, with its bottom at the rim. The hanging one starts half an edge above the
  // water, so its top is at H0 + 1.5a; the 140 px kept above it clear the hook, which ends at 54 +
  // 15 + 48 + 18 = 135.
  const k = Math.min((pen.W - 70) / L, hanging ? (ground - 140) / (H0 + 1.5 * a) : (ground - 46) / (Ht + a))
  // Screen coordinates grow downwards, so heights are subtracted from the ground.
  const Y = (height: number) => ground - height * k
  const [x, edge, width] = [pen.W / 2 - 12, a * k, L * k]
  const [left, right, level] = [x - width / 2, x + width / 2, Y(scene.H)]
  const inside: Box = [left, Y(Ht), width, Ht * k]
  const cube: Box = [x - edge / 2, Y(y + a), edge, edge]

  drawFloor(pen, ground + 4)
  pen.box(inside, pen.ink(0.03))
  drawCube(pen, cube, scene.mat)
  if (hanging) {
    const hook = drawDynamometer(pen, x, 54, hanging.T, scene.W, `T = ${inNewtons(hanging.T)}`)
    // A slack string bows sideways: 4t(1 − t) is 0 at both ends and 1 halfway, so it stands 14 px
    // out in the middle. When taut, the bulge is 0 and the line straight.
    const bulge = hanging.flojo ? 14 : 0
    const string = sample(12, (t) => [x + 4 * bulge * t * (1 - t), hook + t * (cube[1] - hook)])
    pen.line(string, pen.ink(hanging.flojo ? 0.4 : 0.8), 1.3)
  }
  if (scene.H > 0) {
    // The ripple is 0.9 px high, and the fill below starts 1 px above the level so that the crests
    // are covered too. The two floor corners close the wave into a clipping outline.
    const wave = sample(24, (t, i) => [left + width * t, level + 0.9 * Math.sin(2.4 * pen.time + 0.75 * i)])
    pen.inside([...wave, [right, ground], [left, ground]], () =>
      fillLiquid(pen, liq, [left, level - 1, width, ground - level + 1], {
        alpha: pen.dark ? 0.5 : 0.42,
        lying: true,
      }),
    )
    pen.line(wave, white(0.9), 1.4)
  }
  // Mercury hides what it covers.
  if (liq === 'hg' && s > 0) {
    pen.line(squareLine(cube[0], Y(y), Y(y + s), cube[0] + edge, Y(y), cube[0]), '#1f2430', 1.2, [4, 3])
  }
  drawGlassWalls(pen, inside)

  // Below 2.5 px per centimetre the marks are 2 cm apart. Each fifth mark has a number, so the
  // labels go by 10 cm or by 5.
  const markCm = k < 250 ? 2 : 1
  const ruler = { x: right + 8, zero: ground, top: Y(Ht), gap: (markCm * k) / 100, side: 1 } as const
  drawRuler(pen, ruler, (mark) => mark % 5 === 0 && String(mark * markCm))
  const levelColor = liq === 'hg' ? colors.ink : pen.series(1)
  // The dashed line stays at the initial level, so the gap to the solid mark shows how far the
  // cube has raised the liquid.
  pen.segment([right - 14, Y(H0), right + 8, Y(H0)], colors.muted, 1, [3, 2])
  pen.segment([right, level, right + 14, level], levelColor, 2)
  pen.tag(`H = ${inCentimetres(scene.H)}`, left - 6, level - 11, { color: levelColor, align: 'right' })
  const zone: Box = [cube[0] - 8, cube[1] - 8, edge + 16, edge + 16]
  // The rise arrives in pixels; dividing by k makes it metres to add to the height of the bottom.
  if (hand.offer({ id: 'cube', zone, drag: (rise) => putAt(y + rise / k), release })) {
    pen.box([cube[0] - 4, cube[1] - 4, edge + 8, edge + 8], null, 5, colors.accent, 2)
  }

  const centre = Y(y + a / 2)
  // One scale for the three arrows, so their lengths can be compared. The first limit sizes the
  // larger of W and E by the cube, the second keeps W from running into the ground. With W = E =
  // 10 N and a 60 px cube on the floor they give 6.6 and 2.8 px/N; the smaller wins, and W is 28
  // px long.
  const perNewton = Math.min(
    clamp(1.1 * edge, 34, 74) / Math.max(scene.W, scene.E),
    Math.max(ground - 4 - centre, 28) / scene.W,
  )
  const aside = Math.min(8, edge / 4)
  // The sign gives the direction, negative being down. The weight acts at the cube's centre, the
  // buoyancy at the middle of the submerged part and the normal force at the ground; the sideways
  // shifts keep the arrows apart.
  const forces = [
    ['W', -scene.W, x - aside, centre, pen.series(2)],
    ['E', scene.E, x + aside, Y(y + s / 2), pen.series(1)],
    ['N', scene.N, x + aside + 14, ground, pen.series(3)],
  ] as const
  for (const [name, force, fromX, fromY, color] of forces) {
    const tip = fromY - force * perNewton
    // Leaves out arrows under 3 px together with their labels, which also covers forces that are
    // zero.
    if (Math.abs(tip - fromY) < 3) continue
    pen.disc(fromX, fromY, 3, color)
    drawForceArrow(pen, [fromX, fromY], [fromX, tip], color)
    const style = { color, size: 11, align: force < 0 ? 'right' : 'left' } as const
    pen.tag(`${name} = ${inNewtons(Math.abs(force))}`, fromX + 9 * Math.sign(force), tip, style)
  }
  drawSceneTitle(pen, scene.title, scene.sub)
}

/** A spring balance whose full scale is a little over the weight. Gives the y of its hook. */
export function drawDynamometer(
  pen: Pen,
  x: number,
  top: number,
  reading: number,
  weight: number,
  label: string,
): number {
  const { colors } = pen
  const [zero, travel] = [top + 15, 48]
  // The scale ends at 1.05 times the weight, so the full weight puts the pointer at 48 / 1.05 ≈
  // 45.7 px of its 48. The clamp keeps it inside the window.
  const pointer = zero + travel * clamp(reading / (1.05 * weight), 0, 1)
  drawMetal(pen, [x - 44, top, 88, 4])
  pen.disc(x, top + 6, 3, null, pen.ink(0.6), 1.5)
  drawMetal(pen, [x - 13, top + 9, 26, travel + 12], 5)
  pen.box([x - 9, zero - 2, 18, travel + 4], colors.bg, 2)
  for (let mark = 0; mark <= 10; mark++) {
    const y = zero + (travel * mark) / 10
    pen.segment([x - 9, y, x - (mark % 5 ? 6 : 4), y], pen.ink(0.6), 0.8)
  }
  pen.line(
    sample(16, (t, i) => [x + (i % 2 ? 3 : -3), zero + t * (pointer - zero)]),
    pen.ink(0.7),
  )
  // Does not depend on the reading: the pointer moves and the rod below it changes length, while
  // the string's upper end stays put.
  const hook = zero + travel + 18
  pen.segment([x, pointer, x, hook - 6], colors.muted, 1.6)
  pen.disc(x, hook - 3, 3, null, colors.muted, 1.6)
  pen.segment([x - 9, pointer, x + 9, pointer], colors.bad, 2.6)
  pen.reserve([x - 13, top, 26, hook - top])
  pen.tag(label, x + 19, top + 26, { color: colors.bad, size: 11.5 })
  return hook
}

function drawCube(pen: Pen, box: Box, material: string) {
  const [x, y, edge] = box
  // The order of the table counts: "Madera de roble" matches /roble/ before /Madera/ and gets the
  // oak colours. The last pattern accepts any character, so a name that isn't empty finds a row.
  const [, light, dark, texture] = CUBE_LOOKS.find(([word]) => word.test(material))!
  const [right, bottom, corner] = [x + edge, y + edge, Math.min(3, 0.05 * edge)]
  const fill = pen.gradient(x, y, right, bottom, [
    [0, light],
    [1, dark],
  ])
  pen.shadowed(() => pen.box(box, fill, corner))
  pen.inside(polyline(x, y, right, y, right, bottom, x, bottom), () => {
    for (let n = 1; n < 7 && texture === 'grain'; n++) {
      pen.line(
        sample(10, (t) => [x + t * edge, y + edge * (n / 7 + 0.02 * Math.sin(7 * t + 2 * n))]),
        'rgba(70,40,10,0.3)',
      )
    }
    for (let n = 1; n < 12 && texture === 'streaks'; n++) {
      pen.segment([x + (edge * n) / 12, y, x + (edge * (n - 2)) / 12, bottom], white(0.16))
    }
    // The clip cuts off the outer half of a line drawn on the edge, so the width is doubled to
    // leave the wanted bevel inside.
    const bevel = 2 * Math.max(2, 0.06 * edge)
    pen.line(polyline(x, bottom, x, y, right, y), white(0.3), bevel)
    pen.line(polyline(x, bottom, right, bottom, right, y), 'rgba(0,0,0,0.18)', bevel)
  })
  pen.box(box, null, corner, 'rgba(0,0,0,0.45)')
}

/** The first that fits the name of the material. */
const CUBE_LOOKS: [word: RegExp, light: string, dark: string, texture?: 'grain' | 'streaks'][] = [
  [/Corcho/, '#d2aa74', '#8a6236', 'grain'],
  [/roble/, '#b07a48', '#6b4423', 'grain'],
  [/Madera/, '#e6be84', '#a3743d', 'grain'],
  [/Hielo/, 'rgba(232,246,255,0.88)', 'rgba(150,200,235,0.92)'],
  [/Oro/, '#ffe27a', '#b8860b', 'streaks'],
  [/Cobre/, '#f2a678', '#a0522d', 'streaks'],
  [/Plomo|Hierro/, '#a2aab5', '#4b5260', 'streaks'],
  [/Aluminio/, '#eef1f5', '#9ba3ae', 'streaks'],
  [/Vidrio/, 'rgba(214,244,234,0.75)', 'rgba(120,170,160,0.85)'],
  [/Poliestireno/, '#fafaf5', '#c9c9bd'],
  [/./, '#ecdcf4', '#9b7bb0'],
]
