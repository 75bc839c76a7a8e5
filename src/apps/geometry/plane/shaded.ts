/*
 * Works out the shaded region of seven classic figures, giving for each its area, the worked steps
 * in LaTeX and the outlines to draw. `SHADED` pairs each figure's labelled inputs and starting
 * values with the function that solves it. Those functions share no state and take the area from a
 * closed formula, never from the outlines, whose arcs are only chains of points. A change to a
 * figure therefore has to be made in the formula, the steps and the shapes alike.
 */
import { equalsLatex, exactLatex } from '../../../domain/geometry/coordinate-latex.ts'
import type { StepRecord } from '../../../engines/engine.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import { tex } from '../formulas.ts'
import { demand, measuring } from '../measures.ts'
import { arcPath, circle, polygon, rectangle, type ShapeItem, sector, translated } from './shapes.ts'

const { PI, SQRT2 } = Math

/**
 * The area equals the '+' shapes less the '-' ones; an 'o' shape is drawn for reference and does
 * not count.
 */
export interface ShadedArea {
  area: number
  steps: StepRecord[]
  shapes: ShapeItem[]
}

/**
 * Shared by the entry in `SHADED` and the `demand` in the function, so that both give the same
 * message.
 */
const BAD_SECTOR = 'Radio positivo y ángulo entre 0° y 180°.'
const BAD_RING = 'Radios positivos con r < R.'

/**
 * Must stand above `SHADED`, which calls it while the module loads. The solvers can stand below
 * only because function declarations are hoisted; as arrow constants they would not exist yet.
 */
const measured = measuring<ShadedArea>()

/** The classic problems of a shaded region. */
export const SHADED = {
  cuadradoCirculo: measured(
    'Cuadrado menos círculo',
    { l: ['lado ℓ', 4] },
    squareLessCircle,
    'Lado positivo.',
  ),
  circuloCuadrado: measured(
    'Círculo menos cuadrado',
    { r: ['radio r', 3] },
    circleLessSquare,
    'Radio positivo.',
  ),
  sectorTriangulo: measured(
    'Sector menos triángulo',
    { r: ['radio r', 2], ang: ['ángulo θ (°)', 90] },
    sectorLessTriangle,
    BAD_SECTOR,
  ),
  corona: measured('Corona circular', { R: ['radio R', 4], r: ['radio r', 2] }, ring, BAD_RING),
  hoja: measured('Hoja en un cuadrado', { l: ['lado ℓ', 4] }, leaf, 'Lado positivo.'),
  lunulas: measured('Lúnulas de Hipócrates', { a: ['cateto a', 4] }, lunes, 'Cateto positivo.'),
  ventana: measured(
    'Ventana normanda',
    { b: ['base b', 2], h: ['altura h', 3] },
    archedWindow,
    'Medidas positivas.',
  ),
}

/**
 * For ℓ = 4 the square has 16 and the circle 4π ≈ 12.566, which leaves 3.434. The square is moved
 * by −ℓ/2 both ways because `circle` is centred on the origin.
 */
function squareLessCircle({ l }: { l: number }): ShadedArea {
  const area = l * l * (1 - PI / 4)
  return {
    area,
    steps: [
      { title: 'Área del cuadrado', latex: tex`\ell^2 ${equalsLatex(l * l)}` },
      {
        title: 'Círculo inscrito (r = ℓ/2)',
        latex: tex`\pi\left(\tfrac{\ell}{2}\right)^2 ${equalsLatex((PI * l * l) / 4)}`,
      },
      { title: 'Sombreada', latex: tex`A = \ell^2\left(1-\tfrac{\pi}{4}\right) ${equalsLatex(area)}` },
    ],
    shapes: [
      { shape: translated(rectangle(l, l), -l / 2, -l / 2), fill: '+' },
      { shape: circle(l / 2), fill: '-' },
    ],
  }
}

function circleLessSquare({ r }: { r: number }): ShadedArea {
  // The inscribed square has its corners on the axes, so its diagonal is 2r and its area 2r²: for
  // r = 3, 28.274 − 18 = 10.274.
  const area = r * r * (PI - 2)
  return {
    area,
    steps: [
      { title: 'Círculo', latex: tex`\pi r^2 ${equalsLatex(PI * r * r)}` },
      {
        title: 'Cuadrado inscrito (diagonal = 2r)',
        latex: tex`\ell = r\sqrt2 ${equalsLatex(r * SQRT2)},\ \ell^2 = 2r^2 ${equalsLatex(2 * r * r)}`,
      },
      { title: 'Sombreada', latex: tex`A = r^2(\pi - 2) ${equalsLatex(area)}` },
    ],
    shapes: [
      { shape: circle(r), fill: '+' },
      { shape: polygon([r, 0], [0, r], [-r, 0], [0, -r]), fill: '-' },
    ],
  }
}

function sectorLessTriangle({ r, ang }: { r: number; ang: number }): ShadedArea {
  // At 180° the triangle is flat, and beyond it the sine is negative, so that the subtraction
  // would add area.
  demand(ang < 180, BAD_SECTOR)
  const theta = ang * DEG_TO_RAD
  // For r = 2 and 90° the sector is π ≈ 3.142 and the triangle 2, which leaves 1.142. The formulas
  // need θ in radians.
  const [whole, triangle] = [(r * r * theta) / 2, (r * r * Math.sin(theta)) / 2]
  return {
    area: whole - triangle,
    steps: [
      {
        title: 'Sector',
        latex: tex`\tfrac12 r^2\theta = \tfrac12\cdot ${r}^2\cdot ${exactLatex(theta)} ${equalsLatex(whole)}`,
      },
      { title: 'Triángulo', latex: tex`\tfrac12 r^2\sin\theta ${equalsLatex(triangle)}` },
      {
        title: 'Sombreada',
        latex: tex`A = ${exactLatex(whole)} - ${exactLatex(triangle)} ${equalsLatex(whole - triangle)}`,
      },
    ],
    shapes: [
      { shape: sector({ c: [0, 0], r, a0: 0, a1: theta }), fill: '+' },
      { shape: polygon([0, 0], [r, 0], [r * Math.cos(theta), r * Math.sin(theta)]), fill: '-' },
    ],
  }
}

function ring({ R, r }: { R: number; r: number }): ShadedArea {
  demand(r < R, BAD_RING)
  // As a product, it loses no digits when the radii are nearly equal, as the difference of two
  // squares would. For 4 and 2: π·2·6 ≈ 37.699.
  const area = PI * (R - r) * (R + r)
  return {
    area,
    steps: [
      {
        title: 'Diferencia de círculos',
        latex: tex`\pi R^2 - \pi r^2 = ${exactLatex(PI * R * R)} - ${exactLatex(PI * r * r)} ${equalsLatex(area)}`,
      },
    ],
    shapes: [
      { shape: circle(R), fill: '+' },
      { shape: circle(r), fill: '-' },
    ],
  }
}

/**
 * The two quarter circles have opposite corners as centres. The first arc runs from (ℓ, 0) to (0,
 * ℓ) and the second back again, so the outline closes. For ℓ = 4 the leaf has 16·0.5708 ≈ 9.133.
 */
function leaf({ l }: { l: number }): ShadedArea {
  const area = l * l * (PI / 2 - 1)
  return {
    area,
    steps: [
      { title: 'Cuarto de círculo', latex: tex`\tfrac{\pi\ell^2}{4} ${equalsLatex((PI * l * l) / 4)}` },
      {
        title: 'Dos cuartos se solapan en la hoja',
        latex: tex`2\cdot\tfrac{\pi\ell^2}{4} = \ell^2 + A_{\text{hoja}}`,
        why: 'Los dos cuartos cubren el cuadrado y la hoja queda contada dos veces.',
      },
      { title: 'Hoja', latex: tex`A = \ell^2\left(\tfrac{\pi}{2}-1\right) ${equalsLatex(area)}` },
    ],
    shapes: [
      { shape: rectangle(l, l), fill: 'o' },
      {
        shape: arcPath({ c: [0, 0], r: l, a0: 0, a1: PI / 2 }, { c: [l, l], r: l, a0: PI, a1: 1.5 * PI }),
        fill: '+',
      },
    ],
  }
}

function lunes({ a }: { a: number }): ShadedArea {
  // Half the hypotenuse, which is the diameter of the large circle; the right angle is at (0, R).
  const R = a / SQRT2
  // For a = 4, R² is 8, the semicircle 6.283 and the segment 2.283, so one lune has 4 and both
  // have 8, the area of the triangle.
  const [semicircle, segment, area] = [(PI * a * a) / 8, ((R * R) / 2) * (PI / 2 - 1), (a * a) / 2]
  /** The lune over the quarter of the large circle that begins at this angle. */
  const lune = (side: number, from: number): ShapeItem => ({
    shape: arcPath(
      { c: [(side * R) / 2, R / 2], r: a / 2, a0: from - PI / 4, a1: from + 0.75 * PI },
      { c: [0, 0], r: R, a0: from + PI / 2, a1: from },
    ),
    fill: '+',
  })
  return {
    area,
    steps: [
      {
        title: 'Semicírculo sobre cada cateto',
        latex: tex`\tfrac12\pi\left(\tfrac a2\right)^2 = \tfrac{\pi a^2}{8} ${equalsLatex(semicircle)}`,
      },
      {
        title: 'Segmento del círculo grande (R = a/√2, 90°)',
        latex: tex`\tfrac{R^2}{2}\left(\tfrac\pi2 - 1\right) ${equalsLatex(segment)}`,
      },
      {
        title: 'Una lúnula',
        latex: tex`${semicircle} - ${segment} = \tfrac{a^2}{4} ${equalsLatex(area / 2)}`,
      },
      {
        title: 'Dos lúnulas = área del triángulo',
        latex: tex`2\cdot\tfrac{a^2}{4} = \tfrac{a^2}{2} ${equalsLatex(area)}`,
        why: 'Hipócrates de Quíos lo halló en el siglo V a. C.: fue la primera cuadratura de una figura curva.',
      },
    ],
    shapes: [{ shape: polygon([-R, 0], [R, 0], [0, R]), fill: 'o' }, lune(1, 0), lune(-1, PI / 2)],
  }
}

function archedWindow({ b, h }: { b: number; h: number }): ShadedArea {
  // The semicircle stands on the rectangle's top side, with its centre at (b/2, h). For b = 2 and
  // h = 3 it adds 1.571 to 6.
  const arch = (PI * b * b) / 8
  return {
    area: b * h + arch,
    steps: [
      { title: 'Rectángulo', latex: tex`b\,h ${equalsLatex(b * h)}` },
      {
        title: 'Semicírculo de diámetro b',
        latex: tex`\tfrac12\pi\left(\tfrac b2\right)^2 ${equalsLatex(arch)}`,
      },
      { title: 'Total', latex: tex`A = ${b * h} + ${exactLatex(arch)} ${equalsLatex(b * h + arch)}` },
    ],
    shapes: [
      { shape: rectangle(b, h), fill: '+' },
      { shape: sector({ c: [b / 2, h], r: b / 2, a0: 0, a1: PI }), fill: '+' },
    ],
  }
}
