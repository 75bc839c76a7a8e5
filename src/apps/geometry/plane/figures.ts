/*
 * Computes the area, perimeter and further measures of plane figures, each with its LaTeX working
 * and an outline to draw, and adds or subtracts such figures in a composite. An entry made by
 * `measured` checks its measures first and runs its formulas afterwards, so those can count on
 * positive, finite numbers. `compositeArea` looks entries up by id, builds them, moves their
 * outlines and totals their areas. Refusals travel as thrown errors whose message is the sentence
 * for the user.
 */
import { netSum } from '../../../domain/geometry/cancellation.ts'
import { equalsLatex, exactLatex } from '../../../domain/geometry/coordinate-latex.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import { formsTriangle, heronArea } from '../../../domain/geometry/triangles.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import { tex, type Worked } from '../formulas.ts'
import { demand, demandSides, type Measures, measuring, regularPolygon } from '../measures.ts'
import {
  arcPath,
  circle,
  ellipse,
  type PlaneShape,
  polygon,
  rectangle,
  type ShapeItem,
  sector,
  translated,
} from './shapes.ts'

const { PI, hypot, sin, cos, sqrt } = Math

/**
 * What a figure's `build` returns. Lengths and areas carry no unit, and derived angles are in
 * degrees or radians as their labels say.
 */
export interface Figure {
  /**
   * Value, letters, numbers: the value stays unrounded, and it is the one part that
   * `compositeArea` uses.
   */
  area: Worked
  perimeter: Worked
  /** The perimeter's formula is an approximation. */
  approx?: boolean
  extra: Record<string, number>
  /**
   * A list of outlines. The first is the outer edge and a later one is a hole, as in `corona`.
   */
  shape: PlaneShape
}

/**
 * The result type is fixed in a call of its own because TypeScript cannot infer the measure names
 * from the labels when another type argument is given by hand in the same call.
 */
const measured = measuring<Figure>()

export const FIGURES = {
  cuadrado: measured('Cuadrado', { l: ['lado ℓ', 4] }, ({ l }) => ({
    area: [l * l, tex`\ell^2`, tex`${l}^2`],
    perimeter: [4 * l, tex`4\ell`, tex`4\cdot ${l}`],
    extra: { Diagonal: l * Math.SQRT2 },
    shape: rectangle(l, l),
  })),
  rectangulo: measured('Rectángulo', { b: ['base b', 6], h: ['altura h', 4] }, ({ b, h }) => ({
    area: [b * h, tex`b\,h`, tex`${b}\cdot ${h}`],
    perimeter: [2 * (b + h), '2(b + h)', tex`2(${b} + ${h})`],
    extra: { Diagonal: hypot(b, h) },
    shape: rectangle(b, h),
  })),
  triangulo: measured(
    'Triángulo (tres lados)',
    { a: ['lado a', 5], b: ['lado b', 6], c: ['lado c', 7] },
    ({ a, b, c }) => {
      // Comes before the working because a flat triangle has area 0, and the circumscribed radius
      // divides by the area.
      demand(formsTriangle(a, b, c), 'Cada lado debe ser menor que la suma de los otros dos.')
      // Sides 5, 6 and 7 give s = 9 and area √216 ≈ 14.70, hence a height of 4.20 on c and an
      // inscribed radius of 1.63. The outline lays c on the x axis and puts the apex at distance b
      // from the origin, here at x = 60/14 ≈ 4.29.
      const [s, area] = [(a + b + c) / 2, heronArea(a, b, c)]
      return {
        area: [
          area,
          tex`\sqrt{s(s-a)(s-b)(s-c)}`,
          tex`\sqrt{${s}\cdot ${s - a}\cdot ${s - b}\cdot ${s - c}}`,
        ],
        perimeter: [2 * s, 'a + b + c', tex`${a} + ${b} + ${c}`],
        extra: {
          'Semiperímetro s': s,
          'Altura sobre c': (2 * area) / c,
          'Radio inscrito': area / s,
          'Radio circunscrito': (a * b * c) / (4 * area),
        },
        shape: polygon([0, 0], [c, 0], [(b * b + c * c - a * a) / (2 * c), (2 * area) / c]),
      }
    },
  ),
  trianguloRectangulo: measured(
    'Triángulo rectángulo',
    { a: ['cateto a', 4], b: ['cateto b', 3] },
    ({ a, b }) => ({
      area: [(a * b) / 2, tex`\frac{a\,b}{2}`, tex`\frac{${a}\cdot ${b}}{2}`],
      perimeter: [a + b + hypot(a, b), tex`a + b + \sqrt{a^2 + b^2}`, tex`${a} + ${b} + ${hypot(a, b)}`],
      extra: { Hipotenusa: hypot(a, b), 'Altura sobre la hipotenusa': (a * b) / hypot(a, b) },
      shape: polygon([0, 0], [a, 0], [0, b]),
    }),
  ),
  paralelogramo: measured(
    'Paralelogramo',
    { b: ['base b', 6], a: ['lado a', 3], ang: ['ángulo α (°)', 60] },
    ({ a, b, ang }) => {
      // Only the upper end needs a check here, since a measure that is not positive has been
      // refused already.
      demand(ang < 180, 'El ángulo debe estar entre 0° y 180°.')
      // x is how far the upper base is shifted, and it is negative for an obtuse angle. The
      // diagonals use |x| so that the major one stays the longer: b = 6, a = 3 and 60° give √63 ≈
      // 7.94 and √27 ≈ 5.20, and so does 120°.
      const [x, h] = [a * cos(ang * DEG_TO_RAD), a * sin(ang * DEG_TO_RAD)]
      return {
        area: [b * h, tex`b\,a\sin\alpha`, tex`${b}\cdot ${a}\cdot\sin ${ang}^\circ`],
        perimeter: [2 * (a + b), '2(a + b)', tex`2(${a} + ${b})`],
        extra: {
          Altura: h,
          'Diagonal mayor': hypot(b + Math.abs(x), h),
          'Diagonal menor': hypot(b - Math.abs(x), h),
        },
        shape: polygon([0, 0], [b, 0], [b + x, h], [x, h]),
      }
    },
  ),
  rombo: measured('Rombo', { D: ['diagonal D', 8], d: ['diagonal d', 6] }, ({ D, d }) => ({
    area: [(D * d) / 2, tex`\frac{D\,d}{2}`, tex`\frac{${D}\cdot ${d}}{2}`],
    perimeter: [2 * hypot(D, d), tex`2\sqrt{D^2 + d^2}`, tex`2\sqrt{${D}^2 + ${d}^2}`],
    extra: { Lado: hypot(D, d) / 2 },
    shape: polygon([D / 2, 0], [0, d / 2], [-D / 2, 0], [0, -d / 2]),
  })),
  trapecio: measured(
    'Trapecio isósceles',
    { B: ['base B', 10], b: ['base b', 4], h: ['altura h', 4] },
    ({ B, b, h }) => {
      // Half the difference of the bases is the horizontal leg: 10, 4 and 4 give hypot(3, 4) = 5.
      // Its sign does not matter, so b may be the longer base.
      const side = hypot((B - b) / 2, h)
      return {
        area: [((B + b) * h) / 2, tex`\frac{(B + b)\,h}{2}`, tex`\frac{(${B} + ${b})\cdot ${h}}{2}`],
        perimeter: [B + b + 2 * side, tex`B + b + 2\ell`, tex`${B} + ${b} + 2\cdot ${side}`],
        extra: { 'Lado oblicuo ℓ': side, 'Base media': (B + b) / 2, Diagonal: hypot((B + b) / 2, h) },
        shape: polygon([0, 0], [B, 0], [(B + b) / 2, h], [(B - b) / 2, h]),
      }
    },
  ),
  poligono: measured('Polígono regular', { n: ['lados n', 6], l: ['lado ℓ', 2] }, ({ n, l }) => {
    // Must precede the outline, which allocates one point per side.
    demandSides(n, 1000)
    const { apothem, radius, area } = regularPolygon(n, l)
    // The half step in the angle makes the polygon rest on a flat side. For n = 4 and ℓ = 2 the
    // radius is √2 and the first vertex is (1, −1); the others follow counter-clockwise.
    const vertex = (i: number): Point => [
      radius * sin((PI * (2 * i + 1)) / n),
      -radius * cos((PI * (2 * i + 1)) / n),
    ]
    return {
      area: [area, tex`\frac{P\cdot a_p}{2}`, tex`\frac{${n * l}\cdot ${apothem}}{2}`],
      perimeter: [n * l, tex`n\,\ell`, tex`${n}\cdot ${l}`],
      extra: {
        Apotema: apothem,
        Radio: radius,
        'Ángulo interior (°)': 180 - 360 / n,
        Diagonales: (n * (n - 3)) / 2,
      },
      shape: [Array.from({ length: n }, (_, i) => vertex(i))],
    }
  }),
  circulo: measured('Círculo', { r: ['radio r', 3] }, ({ r }) => ({
    area: [PI * r * r, tex`\pi r^2`, tex`\pi\cdot ${r}^2`],
    perimeter: [2 * PI * r, tex`2\pi r`, tex`2\pi\cdot ${r}`],
    extra: { Diámetro: 2 * r },
    shape: circle(r),
  })),
  sector: measured('Sector circular', { r: ['radio r', 3], ang: ['ángulo θ (°)', 60] }, ({ r, ang }) => {
    const { theta, arc, extra } = circularArc(r, ang)
    return {
      area: [(r * r * theta) / 2, tex`\tfrac12 r^2\theta`, tex`\tfrac12\cdot ${r}^2\cdot ${theta}`],
      perimeter: [r * (2 + theta), tex`2r + r\theta`, tex`2\cdot ${r} + ${r}\cdot ${theta}`],
      extra,
      shape: sector(arc),
    }
  }),
  segmento: measured('Segmento circular', { r: ['radio r', 3], ang: ['ángulo θ (°)', 120] }, ({ r, ang }) => {
    // The sagitta r(1 − cos(θ/2)) is computed below as 2r·sin²(θ/4), which loses no digits to
    // cancellation at small angles. For r = 3 and 120° both give 1.5.
    const { theta, chord, arc, extra } = circularArc(r, ang)
    return {
      area: [
        (r * r * (theta - sin(theta))) / 2,
        tex`\tfrac12 r^2(\theta - \sin\theta)`,
        tex`\tfrac12\cdot ${r}^2\,(${theta} - ${sin(theta)})`,
      ],
      perimeter: [r * theta + chord, tex`r\theta + 2r\sin\tfrac\theta2`, tex`${r * theta} + ${chord}`],
      extra: { ...extra, Flecha: 2 * r * sin(theta / 4) ** 2 },
      shape: arcPath(arc),
    }
  }),
  corona: measured('Corona circular', { R: ['radio R', 4], r: ['radio r', 2] }, ({ R, r }) => {
    // Equal radii are refused too. The area below multiplies R − r by R + r instead of subtracting
    // squares, which keeps its digits when the ring is thin.
    demand(r < R, 'Radios positivos con r < R.')
    return {
      area: [PI * (R - r) * (R + r), tex`\pi(R^2 - r^2)`, tex`\pi(${R}^2 - ${r}^2)`],
      perimeter: [2 * PI * (R + r), tex`2\pi(R + r)`, tex`2\pi(${R} + ${r})`],
      extra: { Anchura: R - r },
      shape: [...circle(R), ...circle(r)],
    }
  }),
  elipse: measured('Elipse', { a: ['semieje a', 5], b: ['semieje b', 3] }, ({ a, b }) => {
    // Ramanujan's second formula: wrong by 0.04 % at most, for the flattest ellipses.
    const k = ((a - b) / (a + b)) ** 2
    // Semi-axes 5 and 3 give k = 0.0625 and a factor of about 1.0157, so a perimeter near 25.53.
    // Equal ones give k = 0 and factor 1, the exact circle, which is why `approx` is then false.
    const factor = 1 + (3 * k) / (10 + sqrt(4 - 3 * k))
    // Either semi-axis may be the longer, hence the absolute value here and the maximum in the
    // eccentricity: 5 and 3 give c = 4 and 0.8.
    const c = sqrt(Math.abs((a - b) * (a + b)))
    return {
      area: [PI * a * b, tex`\pi\,a\,b`, tex`\pi\cdot ${a}\cdot ${b}`],
      perimeter: [
        PI * (a + b) * factor,
        tex`\pi(a + b)\left(1 + \tfrac{3k}{10 + \sqrt{4 - 3k}}\right)`,
        tex`\pi\cdot ${a + b}\cdot ${factor}`,
      ],
      approx: a !== b,
      extra: { 'k = (a − b)²/(a + b)²': k, 'Semidistancia focal': c, Excentricidad: c / Math.max(a, b) },
      shape: ellipse(a, b),
    }
  }),
}

export type FigureId = keyof typeof FIGURES

/**
 * One figure of a composite. The shift dx, dy moves its drawing and has no effect on the total.
 */
export interface CompositeEntry {
  sign: 1 | -1
  fig: FigureId
  params: Measures
  dx: number
  dy: number
}

/** Figures added and taken away. Nobody checks that they fit together. */
export function compositeArea(entries: readonly CompositeEntry[]) {
  demand(entries.length, 'Añade al menos una figura.')
  const parts = entries.map(({ sign, fig, params, dx, dy }) => {
    try {
      const { area, shape } = FIGURES[fig].build(params)
      const item: ShapeItem = { shape: translated(shape, dx, dy), fill: sign < 0 ? '-' : '+' }
      return { sign, area: area[0], item }
    } catch (error) {
      // A refusal such as the one for measures that are not positive does not say which figure it
      // means, so the name is put in front.
      throw new Error(`${FIGURES[fig].name}: ${(error as Error).message}`)
    }
  })
  // Plain addition would leave 0.3 − 0.1 − 0.2 at about −2.8e-17, and the next check would refuse
  // a total that is really 0.
  const area = netSum(...parts.map((part) => part.sign * part.area))
  demand(area >= 0, 'El área total sale negativa: se resta más de lo que hay.')
  // A leading plus sign is left out. The area goes in as a string, so `tex` adds no brackets
  // around it.
  const terms = parts.map((part, i) => tex`${part.sign < 0 ? '-' : i ? '+' : ''} ${exactLatex(part.area)}`)
  return {
    area,
    latex: tex`A = ${terms.join(' ')} ${equalsLatex(area)}`,
    shapes: parts.map(({ item }) => item),
  }
}

/**
 * Gives the sector and the segment their common angle, chord and arc, with the centre at the
 * origin and the arc starting on the positive x axis.
 */
function circularArc(r: number, degrees: number) {
  demand(degrees < 360, 'El ángulo debe estar entre 0° y 360°.')
  const theta = degrees * DEG_TO_RAD
  // Half of an angle below 360° stays below 180°, so the chord is positive even for a reflex
  // angle. For r = 3 and 60° it is 3.
  const chord = 2 * r * sin(theta / 2)
  const extra = { 'θ en radianes': theta, Arco: r * theta, Cuerda: chord }
  return { theta, chord, extra, arc: { c: [0, 0] as Point, r, a0: 0, a1: theta } }
}
