/*
 * Checks hydrostatics and ideal flow with round inputs, often g = 10, so that the expected figures
 * can be worked by hand. Several tests compare two results of the same solver instead, such as a
 * work with a force or a loss of level with a flow.
 */
import { expect, test } from 'vitest'
import { solveBernoulliPipe, solveTorricelliTank, solveVenturi } from './fluid-flow.ts'
import { solveBarometer, solvePascalPress, solveUTube, solveVessel } from './hydrostatics.ts'

test('a cylinder weighs what it presses, in layers too; a cone does not', () => {
  const vessel = {
    h: 3.1,
    R: 1,
    capas: [
      { rho: 1000, h: 3 },
      { rho: 13534, h: 0.1 },
    ],
    g: 10,
  }
  const [cylinder, wide] = [
    solveVessel({ ...vessel, forma: 'cilindro' }),
    solveVessel({ ...vessel, forma: 'ancho' }),
  ]
  // Both bottoms bear 30000 + 13534 = 43534 Pa on an area of π, though the wide vessel holds more;
  // its weight is therefore left out.
  expect([cylinder.peso, cylinder.Ffondo, wide.Ffondo]).toEqual(
    Array(3).fill(expect.closeTo(43534 * Math.PI, 6)),
  )
  expect(wide.V).toBeCloseTo((Math.PI * 3.1 * (1 + 1.7 + 1.7 ** 2)) / 3, 4)
})

test('the work on a press is the integral of its force', () => {
  const press = (d1: number) => solvePascalPress({ D1: 0.1, D2: 0.4, M: 800, d1, dz0: 0.2, rho: 900, g: 10 })
  expect(press(0)).toMatchObject({
    F1sinDesnivel: expect.closeTo(500),
    F1: expect.closeTo(500 + 4.5 * Math.PI),
  })
  // The force grows linearly with d1, so the work over 0.32 is that distance times the force
  // halfway, at 0.16.
  expect(press(0.32)).toMatchObject({ W1: expect.closeTo(0.32 * press(0.16).F1, 9), W2: expect.closeTo(160) })
})

test('a U-tube balances, or says why not', () => {
  const tube = { rhoA: 1000, rhoB: 800, hB: 10, L0: 4 }
  // hA is 800 · 10 / 1000 = 8, and half of it uses up L0: the interface just reaches the bend,
  // which is still allowed.
  expect(solveUTube(tube)).toEqual({ hA: 8, desnivel: 2, interfaz: 0, topeB: 10, topeA: 8 })
  expect(() => solveUTube({ ...tube, hB: 11 })).toThrow('Demasiado líquido')
  expect(() => solveUTube({ ...tube, rhoB: 1000 })).toThrow('menos denso')
})

test('the barometer reads the standard atmosphere', () => {
  const mercury = { rho: 13595.1, pv: 0, z: 0, theta: 60, Lt: 1 }
  expect(solveBarometer(mercury)).toMatchObject({
    h: expect.closeTo(0.76, 5),
    Lcol: expect.closeTo(1.52),
    lleno: true,
  })
  // A precision of −1 accepts a difference below 5 Pa.
  expect(solveBarometer({ ...mercury, z: 5000 }).Patm).toBeCloseTo(54020, -1)
})

test('the lowest pressure of a pipe is that of its throat, wherever that lies', () => {
  const nodes = [
    { x: 0, r: 1, z: 0 },
    { x: 0.3337, r: 0.5, z: 2 },
    { x: 1, r: 1, z: 0 },
  ]
  const pipe = solveBernoulliPipe({ nodes, Q: Math.PI, rho: 1000, P1: 29_000, g: 10, pv: 2339 })
  // The speed rises from 1 to 4, so P is 29500 − 8000 − 20000 = 1500: under the vapour pressure,
  // yet above zero. The throat falls between the even samples.
  expect(pipe).toMatchObject({ Pmin: expect.closeTo(1500, 6), xPmin: 0.3337, cavita: true, imposible: false })
  expect(pipe.nodes.map(({ cav }) => cav)).toEqual([false, true, false])
  expect(pipe.at(0.3337 / 2).r).toBeCloseTo(0.75, 12)
})

test('a Venturi meter gives back the flow that it was given', () => {
  const meter = { D1: 2, D2: 1, rho: 1000, rhom: 500, Q: Math.PI, g: 10 }
  expect(solveVenturi(meter)).toMatchObject({
    dP: expect.closeTo(7500),
    dh: expect.closeTo(1.5),
    invertido: true,
  })
  const real = solveVenturi({ ...meter, Cd: 0.9 })
  // Cd enters both dP and K, and must cancel on the way back.
  expect(real.Qde(real.dh)).toBeCloseTo(Math.PI, 12)
})

test('a tank loses what its jet carries', () => {
  const tank = solveTorricelliTank({ H: 2, D: 2, d: 0.8, y: 1, Cc: 0.62, Cv: 0.97 })
  // The level is quadratic in time, so this central difference is its exact rate; the tank's area
  // is π.
  expect((Math.PI * (tank.at(0.9).h - tank.at(1.1).h)) / 0.2).toBeCloseTo(tank.at(1).Q, 9)
  expect(tank.at(tank.tVacio + 1)).toMatchObject({ h: 0, R: 0 })
  // With so small an orifice the range is practically 2√(H · y) = 4.
  expect(solveTorricelliTank({ H: 4, D: 1, d: 0.001, y: 1 }).at(0).R).toBeCloseTo(4, 9)
})
