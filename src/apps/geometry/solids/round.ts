/*
 * Builds the catalogue of solids of revolution: from its measures, each builder works out formulas
 * and a drawing of the same solid. Straight-edged solids pass a profile, pairs of distance from
 * the z axis and height, to `turned`; spherical ones go through `dome`; the torus makes its own
 * closed section. The profiles run counterclockwise in the distance-height plane, and the test
 * relies on the order of the faces, since it adds up signed volumes.
 */
import { tex } from '../formulas.ts'
import { demand, measuring } from '../measures.ts'
import { latheMesh, type Profile } from './meshes.ts'
import { lineNumber as n, type Solid } from './solid.ts'

const { PI, hypot, sin, cos } = Math

/**
 * Called while the catalogue is being evaluated, so it has to come first; `steps` and `turned` can
 * stand below because they are needed only once a solid is built.
 */
const measured = measuring<Solid>()

export const ROUND_SOLIDS = {
  cilindro: measured('Cilindro', { r: ['radio r', 2], h: ['altura h', 4] }, ({ r, h }) => ({
    volume: [PI * r * r * h, tex`\pi r^2 h`, tex`\pi\cdot ${r}^2\cdot ${h}`],
    lateral: [2 * PI * r * h, tex`2\pi r h`, tex`2\pi\cdot ${r}\cdot ${h}`],
    total: [2 * PI * r * (h + r), tex`2\pi r(h + r)`, tex`2\pi\cdot ${r}\,(${h} + ${r})`],
    extra: { 'Área de la base': PI * r * r },
    ...turned([0, 0], [r, 0], [r, h], [0, h]),
  })),
  tubo: measured(
    'Cilindro hueco',
    { R: ['radio exterior R', 3], r: ['radio interior r', 2], h: ['altura h', 4] },
    ({ R, r, h }) => {
      demand(r < R, 'Radios positivos con r < R.')
      // The lateral area counts the outer and the inner wall. With R = 3, r = 2, h = 4 the base is
      // 5π and the walls 40π, so the total is 50π.
      const [base, lateral] = [PI * (R - r) * (R + r), 2 * PI * (R + r) * h]
      return {
        volume: [base * h, tex`\pi(R^2 - r^2)\,h`, tex`\pi(${R}^2 - ${r}^2)\cdot ${h}`],
        lateral: [lateral, tex`2\pi(R + r)\,h`, tex`2\pi(${R} + ${r})\cdot ${h}`],
        total: [lateral + 2 * base, 'A_L + 2A_B', tex`${lateral} + 2\cdot ${base}`],
        extra: { 'Área de la base': base, Espesor: R - r },
        ...turned([r, 0], [R, 0], [R, h], [r, h], [r, 0]),
      }
    },
  ),
  cono: measured('Cono', { r: ['radio r', 3], h: ['altura h', 4] }, ({ r, h }) => {
    // With r = 3 and h = 4 the slant is 5, and the side unrolls to a sector of 360 · 3 / 5 = 216°.
    const g = hypot(r, h)
    return {
      volume: [(PI * r * r * h) / 3, tex`\frac{\pi r^2 h}{3}`, tex`\frac{\pi\cdot ${r}^2\cdot ${h}}{3}`],
      lateral: [PI * r * g, tex`\pi r g`, tex`\pi\cdot ${r}\cdot ${g}`],
      total: [PI * r * (g + r), tex`\pi r(g + r)`, tex`\pi\cdot ${r}\,(${g} + ${r})`],
      extra: { 'Generatriz g': g, 'Ángulo del desarrollo (°)': (360 * r) / g },
      ...turned([0, 0], [r, 0], [0, h]),
    }
  }),
  troncoCono: measured(
    'Tronco de cono',
    { R: ['radio mayor R', 4], r: ['radio menor r', 1], h: ['altura h', 4] },
    ({ R, r, h }) => {
      demand(r < R, 'Radios positivos con r < R.')
      // The slant spans only the difference of the radii: 3 across and 4 up give 5, hence 25π of
      // side and 42π in total.
      const g = hypot(R - r, h)
      const lateral = PI * (R + r) * g
      return {
        volume: [
          (PI * h * (R * R + r * r + R * r)) / 3,
          tex`\frac{\pi h}{3}(R^2 + r^2 + Rr)`,
          tex`\frac{\pi\cdot ${h}}{3}(${R * R} + ${r * r} + ${R * r})`,
        ],
        lateral: [lateral, tex`\pi(R + r)\,g`, tex`\pi(${R} + ${r})\cdot ${g}`],
        total: [
          lateral + PI * (R * R + r * r),
          tex`A_L + \pi(R^2 + r^2)`,
          tex`${lateral} + \pi(${R}^2 + ${r}^2)`,
        ],
        extra: { 'Generatriz g': g },
        ...turned([0, 0], [R, 0], [r, h], [0, h]),
      }
    },
  ),
  esfera: measured('Esfera', { r: ['radio r', 3] }, ({ r }) => ({
    volume: [(4 / 3) * PI * r ** 3, tex`\tfrac43\pi r^3`, tex`\tfrac43\pi\cdot ${r}^3`],
    total: [4 * PI * r * r, tex`4\pi r^2`, tex`4\pi\cdot ${r}^2`],
    extra: { 'Circunferencia máxima': 2 * PI * r },
    ...dome(r, 2 * r),
  })),
  semiesfera: measured('Semiesfera', { r: ['radio r', 3] }, ({ r }) => ({
    volume: [(2 / 3) * PI * r ** 3, tex`\tfrac23\pi r^3`, tex`\tfrac23\pi\cdot ${r}^3`],
    lateral: [2 * PI * r * r, tex`2\pi r^2`, tex`2\pi\cdot ${r}^2`],
    total: [3 * PI * r * r, tex`3\pi r^2`, tex`3\pi\cdot ${r}^2`],
    extra: { 'Área de la base': PI * r * r },
    ...dome(r, r),
  })),
  casquete: measured(
    'Casquete esférico',
    { R: ['radio de la esfera R', 5], h: ['altura h', 2] },
    ({ R, h }) => {
      // Keeps 2R − h from going negative under the root. At h = 2R the cap is the whole sphere and
      // a = 0.
      demand(h <= 2 * R, 'La altura no puede superar el diámetro de la esfera.')
      const [a, lateral] = [Math.sqrt(h * (2 * R - h)), 2 * PI * R * h]
      return {
        volume: [
          (PI * h * h * (3 * R - h)) / 3,
          tex`\frac{\pi h^2}{3}(3R - h)`,
          tex`\frac{\pi\cdot ${h}^2}{3}(3\cdot ${R} - ${h})`,
        ],
        lateral: [lateral, tex`2\pi R h`, tex`2\pi\cdot ${R}\cdot ${h}`],
        total: [lateral + PI * a * a, tex`A_L + \pi a^2`, tex`${lateral} + \pi\cdot ${a}^2`],
        extra: { 'Radio de la base a': a },
        ...dome(R, h),
      }
    },
  ),
  toro: measured('Toro', { R: ['radio mayor R', 3], r: ['radio del tubo r', 1] }, ({ R, r }) => {
    demand(r < R, 'Radios positivos con r < R.')
    // The last step repeats the first save for rounding, as sin(2π) is not exactly 0 in floating
    // point. It is dropped, and the first point itself closes the section.
    const section = steps(2 * PI)
      .slice(0, -1)
      .map((u) => [R + r * cos(u), r * sin(u)] as const)
    return {
      volume: [2 * PI * PI * R * r * r, tex`2\pi^2 R r^2`, tex`2\pi^2\cdot ${R}\cdot ${r}^2`],
      total: [4 * PI * PI * R * r, tex`4\pi^2 R r`, tex`4\pi^2\cdot ${R}\cdot ${r}`],
      extra: { 'Radio exterior': R + r, 'Radio del hueco': R - r },
      mesh: latheMesh([...section, section[0]!]),
      look: 'round',
      plot3d: [surfaceLine(`(${n(R)} + ${n(r)}*cos(u))`, `${n(r)}*sin(u)`, '2pi')],
    }
  }),
}

/**
 * Both 0 and `end` are among the 25 values, which makes 24 equal intervals.
 */
const steps = (end: number) => Array.from({ length: 25 }, (_, i) => (end * i) / 24)

/** What a curve sweeps about the z axis, its distance and height given in u from 0 to `end`. */
const surfaceLine = (r: string, z: string, end: string) =>
  `(${r}*cos(v), ${r}*sin(v), ${z}) ; u=0..${end} ; v=0..2pi`

/**
 * One graph line for each segment of the profile: after the slice, index i points at the start of
 * the segment that ends in [r, z].
 */
function bandLines(profile: Profile): string[] {
  // A segment from 3 to 0 reads `(3 - 3*u)`; one that starts at 0 has no first term, and a
  // constant one is the bare number.
  const straight = (from: number, to: number) =>
    from === to ? n(from) : `(${from ? `${n(from)} + ` : ''}${n(to - from)}*u)`.replace('+ -', '- ')
  return profile
    .slice(1)
    .map(([r, z], i) => surfaceLine(straight(profile[i]![0], r), straight(profile[i]![1], z), '1'))
}

const turned = (...profile: Profile) => ({
  mesh: latheMesh(profile),
  look: 'round' as const,
  plot3d: bandLines(profile),
})

/** The top of a sphere about the origin, down to the depth h. */
function dome(R: number, h: number) {
  // Solves h = R(1 − cos u) = 2R·sin²(u/2) for the angle at the rim: π/2 for h = R, π for h = 2R.
  const opening = 2 * Math.asin(Math.sqrt(h / (2 * R)))
  // Reversed, it runs from the rim up to the pole. For a whole sphere sin(π) leaves a tiny
  // remainder, so that point is set on the axis exactly.
  const profile = steps(opening)
    .reverse()
    .map((u) => [u > PI - 1e-9 ? 0 : R * sin(u), R * cos(u)] as const)
  const rim = profile[0]!
  // A flat disc closes the graph of a cut sphere. A whole one has its rim at distance 0 and needs
  // none.
  const base = rim[0] ? bandLines([[0, rim[1]], rim]) : []
  return {
    mesh: latheMesh(profile),
    look: 'smooth' as const,
    plot3d: [surfaceLine(`${n(R)}*sin(u)`, `${n(R)}*cos(u)`, n(opening)), ...base],
  }
}
