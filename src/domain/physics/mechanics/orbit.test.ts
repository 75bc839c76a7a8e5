/*
 * Checks the orbit functions against laws that they must satisfy, such as Kepler's equation and
 * equal areas, with few stored figures. The later tests send the table of bodies through the same
 * functions and compare where they stand with dated events in the sky. Each test stands on its
 * own.
 */
import { expect, test } from 'vitest'
import {
  eccentricAnomaly,
  equalTimeSectors,
  KM_PER_S,
  orbitArc,
  orbitPeriod,
  orbitRadiusAt,
  orbitSemiMajorAxis,
  orbitStateAt,
  phaseTowards,
  specificAngularMomentum,
} from './orbit.ts'
import { bodyPeriod, bodyPositionAt, KeplerBodyTable } from './solar-system.ts'

test.each([0, 0.5, 0.97, 0.9999])(
  "Kepler's equation is solved for e = %d, before the perihelion and turns later",
  (e) => {
    // Multiples of 2π, 0 among them, leave by the early return; the others are bisected. Near 100
    // the answer keeps almost 16 turns.
    for (const M of [-0.7, 0, 1e-6, 0.05, Math.PI, 6.28, 2 * Math.PI, 100]) {
      const E = eccentricAnomaly(e, M)
      expect(E - e * Math.sin(E)).toBeCloseTo(M, 12)
    }
  },
)

test.each([0, 0.01, 0.5, 0.93, -0.2])('at %d of its period a body obeys the laws', (phase) => {
  // With a = 4 the period is 4·√4 = 8 years, the 8 that multiplies the phase below.
  const [a, e] = [4, 0.97]
  const { pos, vel, r, v, h, theta } = orbitStateAt(a, e, 8 * phase)
  // The other focus lies at (−2ae, 0), and the distances to both foci add up to 2a.
  expect(r + Math.hypot(pos[0] + 2 * a * e, pos[1])).toBeCloseTo(2 * a, 10)
  expect(orbitRadiusAt(a, e, theta)).toBeCloseTo(r, 10)
  expect(Math.hypot(...vel)).toBeCloseTo(v, 10)
  expect(h).toBeCloseTo(specificAngularMomentum(a, e), 10)
  // Phases come back from 0 to 1, so −0.2 is expected as 0.8.
  expect(phaseTowards(a, e, pos)).toBeCloseTo((phase + 1) % 1, 10)
})

test('the sectors, measured as polygons, are equal, and their arcs make the perimeter', () => {
  const sectors = equalTimeSectors(1, 0.97, 7)
  for (const { E1, E2, area } of sectors) {
    const arc = orbitArc(1, 0.97, E1, E2, 2000)
    // The shoelace sum about the Sun; slice(1) leaves i one point behind [x, y].
    const twice = arc.slice(1).reduce((sum, [x, y], i) => sum + arc[i]![0] * y - arc[i]![1] * x, 0)
    expect(twice / 2).toBeCloseTo(area, 6)
  }
  expect(sectors.reduce((sum, { arco }) => sum + arco, 0)).toBeCloseTo(4.276585877, 8)
})

test('the third law, both ways', () => {
  expect([orbitPeriod(4), orbitPeriod(2, 8), orbitSemiMajorAxis(1, 8)]).toEqual([8, 1, 2])
  expect(orbitStateAt(1, 0, 0).v * KM_PER_S).toBeCloseTo(29.785, 3)
  for (const body of KeplerBodyTable) {
    expect(Math.abs(bodyPeriod(body) ** 2 / body.a ** 3 - 1), body.nombre).toBeLessThan(0.002)
  }
})

const place = (id: string, year: number) =>
  bodyPositionAt(KeplerBodyTable.find((body) => body.id === id)!, year - 2000).pos

test.each([
  ['the transit of Mercury of 11 November 2019', 'mercurio', 2019.86],
  ['the transit of Venus of 8 June 2004', 'venus', 2004.435],
  ['the opposition of Mars of 28 August 2003', 'marte', 2003.656],
  ['the opposition of Jupiter of 26 September 2022', 'jupiter', 2022.735],
  ['the opposition of Saturn of 20 July 2020', 'saturno', 2020.551],
  ['the opposition of Uranus of 13 November 2023', 'urano', 2023.866],
  ['the opposition of Neptune of 19 September 2023', 'neptuno', 2023.715],
  ['the opposition of Pluto of 6 July 2015', 'pluton', 2015.51],
])('%s finds it in line with the Earth', (_, id, year) => {
  const [[x, y], [X, Y]] = [place(id, year), place('tierra', year)]
  // The angle between the two directions from the Sun, where 0.03 rad is about 1.7°.
  expect(Math.abs(Math.atan2(x * Y - y * X, x * X + y * Y))).toBeLessThan(0.03)
})

test('the comets pass their perihelia when they did, Halley clockwise', () => {
  expect(Math.hypot(...place('encke', 2003.993))).toBeCloseTo(0.34, 2)
  const [[x, y], [X, Y]] = [place('halley', 1986.108), place('halley', 1986.12)]
  expect(Math.hypot(x, y)).toBeCloseTo(0.586, 2)
  // A negative cross product of successive positions means a clockwise turn.
  expect(x * Y - y * X).toBeLessThan(0)
})
