import type { Point3 } from '../../../domain/geometry/space.ts'
import { tex } from '../formulas.ts'
import { demand, demandSides, measuring, regularPolygon } from '../measures.ts'
import { convexHullFaces, latheMesh, minus, type Profile, scaled } from './meshes.ts'
import { faceted, type Solid } from './solid.ts'

const { sqrt, hypot } = Math
const PHI = (1 + sqrt(5)) / 2
const MOST_SIDES = 60

/** The point with every choice of signs, each once. */
function signed([x, y, z]: Point3): Point3[] {
  const both = (value: number) => (value ? [value, -value] : [0])
  return both(x).flatMap((sx) => both(y).flatMap((sy) => both(z).map((sz): Point3 => [sx, sy, sz])))
}
const cycled = ([x, y, z]: Point3) => [...signed([x, y, z]), ...signed([y, z, x]), ...signed([z, x, y])]
const CUBE = signed([1, 1, 1])

/** With the factors of a³ in the volume and of a² in the area. */
export const PLATONIC: {
  name: string
  corners: Point3[]
  volume: [number, string]
  area: [number, string]
}[] = [
  {
    name: 'Tetraedro',
    corners: CUBE.filter(([x, y, z]) => x * y * z > 0),
    volume: [sqrt(2) / 12, tex`\frac{\sqrt2}{12}\cdot`],
    area: [sqrt(3), tex`\sqrt3\cdot`],
  },
  { name: 'Cubo', corners: CUBE, volume: [1, ''], area: [6, tex`6\cdot`] },
  {
    name: 'Octaedro',
    corners: cycled([1, 0, 0]),
    volume: [sqrt(2) / 3, tex`\frac{\sqrt2}{3}\cdot`],
    area: [2 * sqrt(3), tex`2\sqrt3\cdot`],
  },
  {
    name: 'Dodecaedro',
    corners: [...CUBE, ...cycled([0, 1 / PHI, PHI])],
    volume: [(15 + 7 * sqrt(5)) / 4, tex`\frac{15 + 7\sqrt5}{4}\cdot`],
    area: [3 * sqrt(25 + 10 * sqrt(5)), tex`3\sqrt{25 + 10\sqrt5}\cdot`],
  },
  {
    name: 'Icosaedro',
    corners: cycled([0, 1, PHI]),
    volume: [(5 * (3 + sqrt(5))) / 12, tex`\frac{5(3 + \sqrt5)}{12}\cdot`],
    area: [5 * sqrt(3), tex`5\sqrt3\cdot`],
  },
]

/** A prism, pyramid or frustum, from one side of its half section. */
const upright = (sides: number, ...profile: Profile) => faceted(latheMesh(profile, sides))

const measured = measuring<Solid>()

export const POLYHEDRA = {
  poliedro: measured('Poliedro regular', { tipo: ['tipo', 4], a: ['arista a', 2] }, ({ tipo, a }) => {
    const kind = PLATONIC[tipo - 1]
    demand(kind, 'El tipo es un entero de 1 (tetraedro) a 5 (icosaedro).')
    const { corners, volume, area } = kind
    const edge = Math.min(...corners.slice(1).map((corner) => hypot(...minus(corner, corners[0]!))))
    const v = corners.map((corner) => scaled(corner, a / edge))
    return {
      volume: [volume[0] * a ** 3, `${volume[1]} a^3`, tex`${volume[1]} ${a}^3`],
      total: [area[0] * a * a, `${area[1]} a^2`, tex`${area[1]} ${a}^2`],
      extra: {
        'Radio de la esfera circunscrita': hypot(...v[0]!),
        'Radio de la esfera inscrita': (3 * volume[0] * a) / area[0],
      },
      ...faceted({ v, f: convexHullFaces(corners) }),
    }
  }),
  ortoedro: measured(
    'Ortoedro',
    { a: ['largo a', 4], b: ['ancho b', 3], c: ['alto c', 2] },
    ({ a, b, c }) => ({
      volume: [a * b * c, tex`a\,b\,c`, tex`${a}\cdot ${b}\cdot ${c}`],
      lateral: [2 * (a + b) * c, tex`2(a + b)\,c`, tex`2(${a} + ${b})\cdot ${c}`],
      total: [2 * (a * b + a * c + b * c), '2(ab + ac + bc)', tex`2(${a * b} + ${a * c} + ${b * c})`],
      extra: { Diagonal: hypot(a, b, c) },
      ...faceted({ v: signed([a / 2, b / 2, c / 2]), f: convexHullFaces(CUBE) }),
    }),
  ),
  prisma: measured(
    'Prisma regular',
    { n: ['lados n', 6], l: ['lado ℓ', 2], h: ['altura h', 4] },
    ({ n, l, h }) => {
      demandSides(n, MOST_SIDES)
      const { area, apothem, radius } = regularPolygon(n, l)
      return {
        volume: [area * h, tex`A_B\,h`, tex`${area}\cdot ${h}`],
        lateral: [n * l * h, tex`n\,\ell\,h`, tex`${n}\cdot ${l}\cdot ${h}`],
        total: [n * l * h + 2 * area, 'A_L + 2A_B', tex`${n * l * h} + 2\cdot ${area}`],
        extra: { 'Área de la base': area, 'Apotema de la base': apothem },
        ...upright(n, [radius, 0], [radius, h]),
      }
    },
  ),
  piramide: measured(
    'Pirámide regular',
    { n: ['lados n', 4], l: ['lado ℓ', 6], h: ['altura h', 4] },
    ({ n, l, h }) => {
      demandSides(n, MOST_SIDES)
      const { area, apothem, radius } = regularPolygon(n, l)
      const slant = hypot(h, apothem)
      const lateral = (n * l * slant) / 2
      return {
        volume: [(area * h) / 3, tex`\frac{A_B\,h}{3}`, tex`\frac{${area}\cdot ${h}}{3}`],
        lateral: [lateral, tex`\frac{n\,\ell\,a_p}{2}`, tex`\frac{${n}\cdot ${l}\cdot ${slant}}{2}`],
        total: [lateral + area, 'A_L + A_B', tex`${lateral} + ${area}`],
        extra: {
          'Área de la base': area,
          'Apotema de la pirámide': slant,
          'Arista lateral': hypot(h, radius),
        },
        ...upright(n, [radius, 0], [0, h]),
      }
    },
  ),
  troncoPiramide: measured(
    'Tronco de pirámide',
    { n: ['lados n', 4], L: ['lado mayor L', 6], l: ['lado menor ℓ', 3], h: ['altura h', 3] },
    ({ n, L, l, h }) => {
      demandSides(n, MOST_SIDES)
      demand(l < L, 'El lado menor debe ser menor que el mayor.')
      const [base, top] = [regularPolygon(n, L), regularPolygon(n, l)]
      const slant = hypot(h, base.apothem - top.apothem)
      const [lateral, middle] = [(n * (L + l) * slant) / 2, sqrt(base.area * top.area)]
      return {
        volume: [
          (h / 3) * (base.area + top.area + middle),
          tex`\frac h3\left(A_B + A_b + \sqrt{A_B A_b}\right)`,
          tex`\frac{${h}}{3}(${base.area} + ${top.area} + ${middle})`,
        ],
        lateral: [lateral, tex`\frac{n(L + \ell)\,a_p}{2}`, tex`\frac{${n}(${L} + ${l})\cdot ${slant}}{2}`],
        total: [
          lateral + base.area + top.area,
          'A_L + A_B + A_b',
          tex`${lateral} + ${base.area} + ${top.area}`,
        ],
        extra: {
          'Área de la base mayor': base.area,
          'Área de la base menor': top.area,
          'Apotema del tronco': slant,
        },
        ...upright(n, [base.radius, 0], [top.radius, h]),
      }
    },
  ),
}
