/*
 * Checks the solvers against each other and the equation reader against fixed answers. Random
 * systems go through Gauss-Jordan, the by-hand methods and Cramer's rule, which must agree, and
 * the formulas they produce must typeset in KaTeX. The tables after that pin down how typed text
 * becomes A, b and the names of the unknowns, which texts are refused and with what words, and
 * which systems are passed on as requests with letters.
 */
import katex from 'katex'
import { expect, test } from 'vitest'
import { dice, matrix } from '../algebra/samples.ts'
import { solveByEqualisation, solveByReduction, solveBySubstitution } from './by-hand.ts'
import { parseLinearSystem, requestWithLetters } from './equations.ts'
import { cramerSolve, isSolution, leastSquares, solveLinearSystem } from './solve.ts'

const BY_HAND = [solveBySubstitution, solveByEqualisation, solveByReduction]

test('on random systems every method agrees with Gauss-Jordan, and every step typesets', {
  timeout: 60_000,
}, () => {
  const random = dice()
  // Tallies how often each type turns up, so that the test can tell at the end whether the draws
  // covered all three.
  const seen = { SCD: 0, SCI: 0, SI: 0 }
  // A set, because many rounds give the same formula and typesetting is needed once for each
  // distinct one.
  const formulas = new Set<string>()
  for (let round = 0; round < 400; round++) {
    // Rows and columns are drawn separately, so the systems need not be square.
    const rows = random.upTo(4)
    const [A, b] = [random.matrix(rows, random.upTo(4)), random.matrix(rows, 1)]
    const { type, particular, latex, perVar, steps } = solveLinearSystem(A, b)
    seen[type]++
    // The expected type is worked out from ranks: SI when b raises the rank of A, SCI when the
    // rank falls short of the number of unknowns, SCD otherwise.
    expect(type).toBe(A.rank() < A.augment(b).rank() ? 'SI' : A.rank() < A.c ? 'SCI' : 'SCD')
    if (particular) expect(isSolution(A, b, particular)).toBe(true)
    // With infinitely many solutions the particular one is just a choice, so the other methods are
    // compared only where the solution is unique and must otherwise give undefined.
    const unique = type === 'SCD' ? particular : undefined
    const worked = BY_HAND.map((solve) => solve(A, b))
    for (const found of worked) expect([found.type, found.solution]).toEqual([type, unique])
    const cramer = cramerSolve(A, b)
    // A singular square system also has `unique` undefined, which is what Cramer's rule must
    // return there.
    expect(cramer.solution).toEqual(A.square ? unique : undefined)
    const told = [...worked, cramer].flatMap((found) => found.steps.map((step) => step.latex))
    for (const formula of [latex, ...perVar, ...steps.map((step) => step.opLatex), ...told])
      formulas.add(formula)
  }
  // Without this floor the agreement could pass while one type was hardly met in the 400 rounds.
  expect(Math.min(...Object.values(seen))).toBeGreaterThan(50)
  for (const formula of formulas) {
    katex.renderToString(formula, { output: 'mathml' })
    // Catches badly joined signs, such as a plus followed by a minus or a bare negative factor
    // after a dot, and values that were missing when the text was built. KaTeX would accept these.
    expect(formula).not.toMatch(/[-+] -|\\cdot -|undefined/)
  }
})

// Covers more equations than unknowns (x = y = 1 makes the third 3, not 5), two rows that clash,
// and an unknown that cancels out to leave 0 = 1.
test.each(['x+y=2; x-y=0; x+2y=5', 'x+y+z+w=1; y+z+w=1; y+z+w=2', 'x-x=1; y=2'])(
  '%s has no solution',
  (text) => {
    const { A, b, vars } = parseLinearSystem(text)
    for (const solve of BY_HAND) expect(solve(A, b, vars).steps.at(-1)!.title).toBe('Contradicción')
  },
)

// The comma has two roles here: a decimal mark in 2,5 and a separator in x+y=5,2x-y=1, where a
// decimal reading would leave two equals signs in one equation. In a text with decimal commas,
// 1.234 is read as 1234. The letter y can also be the Spanish "and" between equations.
test.each([
  ['2,5x + y = 3,5; x−y=10 000', '[[5/2,1],[1,-1]]', '[[7/2],[10000]]'],
  ['x+y=2,5, x-2⁻¹y=0,5', '[[1,1],[1,-1/2]]', '[[5/2],[1/2]]'],
  ['{x + y = 5 y 2x - y = 1}', '[[1,1],[2,-1]]', '[[5],[1]]'],
  ['x = 2y + 1; y = 3 - x', '[[1,-2],[1,1]]', '[[1],[3]]'],
  ['2,5x1 + x2 = 1\nx1 − x2 = 1.234', '[[5/2,1],[1,-1]]', '[[1],[1234]]'],
  ['x+y=5,2x-y=1', '[[1,1],[2,-1]]', '[[5],[1]]'],
])('%s is read', (text, left, right) => {
  const { A, b } = parseLinearSystem(text)
  expect([A.toText(), b.toText()]).toEqual([left, right])
})

test.each([
  ['RAx = 5; RAy + RBy = 100; 4RBy = 200', 'R_{Ax} R_{Ay} R_{By}'],
  ['TAB + TBC = 20; TAB − TBC = 4', 'T_{AB} T_{BC}'],
  ['nCO + nCO2 = 1; nCO = 3nCO2', 'n_{CO} n_{CO2}'],
])('the unknowns of %s', (text, names) => {
  expect(parseLinearSystem(text).vars.join(' ')).toBe(names)
})

test('what the steps say', () => {
  const { A, b, vars } = parseLinearSystem('2x + 5y = 19; 3x + 7y = 27')
  const { steps } = solveByReduction(A, b, vars)
  // Doubling 3x + 7y = 27 gives 14y = 54 beside 6x, and tripling 2x + 5y = 19 gives 15y = 57, so
  // the difference is -y = -3.
  expect(steps[1]!.latex).toContain('2E_{2} - 3E_{1}:\\quad -y &= -3')
  expect(steps.at(-2)!.latex).toContain(
    '\\frac{19}{2} - \\frac{5}{2}y = \\frac{19}{2} - \\frac{5}{2} \\cdot 3 = 2',
  )
  expect(solveLinearSystem(matrix('1 1; 2 2'), matrix('1; 2')).perVar).toEqual([
    'x = 1 - \\lambda',
    'y = \\lambda',
  ])
  // The normal equations are 3x + 3y = 6 and 3x + 5y = 0, hence y = -3 and x = 5.
  expect(leastSquares(matrix('1 0; 1 1; 1 2'), matrix('6; 0; 0')).x).toEqual(matrix('5; -3'))
  expect(isSolution(A, b, matrix('2 ~3.001').a[0]!)).toBe(false)
})

// The third equation is the sum of the first two, so the rank is 2 and z stays free.
test.each(BY_HAND)('endless solutions end in the free unknowns alone', (solve) => {
  const { A, b, vars } = parseLinearSystem('x + 2y - z = 4; 2x - y + 3z = 1; 3x + y + 2z = 5')
  const last = solve(A, b, vars).steps.at(-1)!.latex
  expect(last).toContain('x = \\frac{6}{5} - z')
  expect(last).toContain('y = \\frac{7}{5} + z')
})

// Terms on both sides are gathered: 6x + 2y = -x + 1/2 becomes 7x + 2y = 1/2. Numbered unknowns
// sort by number, so x2 precedes x10. In 2e-3x the e belongs to the number, but once e = 2 makes
// it an unknown, 2e-3f is 2e - 3f.
test.each([
  ['x/2 - 3/4y = 1', 'x y', '[[1/2,-3/4,1]]'],
  ['2*3x + y*2 = x*-1 + 2^-1', 'x y', '[[7,2,1/2]]'],
  ['1,5x_1 + x10 − x2 = (1-3)x1', 'x_{1} x_{2} x_{10}', '[[7/2,-1,1,0]]'],
  ['w + z + x = 1\n\n -x + -2w = 0;', 'x z w', '[[1,1,1,1],[-1,0,-2,0]]'],
  ['2(x+y) - (x - 3(y+1))/2 = (1/2)(4-x)', 'x y', '[[2,7/2,1/2]]'],
  ['2e-3x = 1e3', 'x', '[[1/500,1000]]'],
  ['2e-3f = 1; e = 2', 'e f', '[[2,-3,1],[1,0,2]]'],
  ['Fx = 3; Fx + Fy = 5', 'F_{x} F_{y}', '[[1,0,3],[1,1,5]]'],
  ['RAy + RBy = 20; 4RBy = 30', 'R_{Ay} R_{By}', '[[1,1,20],[0,4,30]]'],
  ['vx + vy = 5\nvx − vy = 1', 'v_{x} v_{y}', '[[1,1,5],[1,-1,1]]'],
  ['RA + RB = 100; 3RB = 200', 'R_{A} R_{B}', '[[1,1,100],[0,3,200]]'],
  ['CF + 10CV = 150; CF + 20CV = 200', 'CF CV', '[[1,10,150],[1,20,200]]'],
  ['λ + ΔT = 5; λ − ΔT = 1', '\\Delta T \\lambda', '[[1,1,5],[-1,1,1]]'],
  ['2x + 3Fy = 5; x − Fy = 1', 'x F_{y}', '[[2,3,5],[1,-1,1]]'],
])('%s is read', (text, names, augmented) => {
  const { A, b, vars } = parseLinearSystem(text)
  expect([vars.join(' '), A.augment(b).toText()]).toEqual([names, augmented])
})

// Vitest's toThrow looks for the text inside the message, so a fragment is enough here.
test.each([
  ['x = 1; 2xy = 1', 'Ecuación 2: tiene x·y, y el sistema debe ser lineal'],
  ['x^2 = 1', 'tiene x², y el sistema debe ser lineal'],
  ['(x+1)(y-1) = 1', 'debe ser lineal'],
  ['2/(x+1) = 1', 'No entiendo «2/(x+1)»'],
  ['2/x = 1', 'No entiendo «2/x»'],
  ['x/0 = 1', 'División por cero'],
  ['1 1/2x = 1', 'dos números separados'],
  ['x + y', 'exactamente un signo'],
  ['x+y=1 x-y=2', 'exactamente un signo'],
  ['x + = 1', 'Falta un valor antes de «=»'],
  ['a+b+c+d+f+g+h+j+k+l+m = 1', 'Máximo 10 incógnitas'],
  ['x = 1;'.repeat(31), 'Máximo 30 ecuaciones'],
])('%s is refused', (text, message) => {
  expect(() => parseLinearSystem(text)).toThrow(message)
})

// Letters beside the unknowns, such as k or m, become parameters, and roots as coefficients also
// lead here even when no such letter occurs.
test.each([
  ['x + ky = 1; kx + y = k²', 'x+k*y=1, k*x+y=k^2', 'x, y'],
  ['x+y=1; x+y=k', 'x+y=1, x+y=k', 'x, y'],
  ['y = kx\nx + y = 3', 'y=k*x, x+y=3', 'x, y'],
  ['(m+1)x_1 + λx₂ = 2,5', '(m+1)*x_1+lambda*x_2=2.5', 'x_1, x_2'],
  ['√2x + y = 1', 'sqrt(2)*x+y=1', 'x, y'],
  ['√3TA = √2TB; TA + √2TB = 200', 'sqrt(3)*T_A=sqrt(2)*T_B, T_A+sqrt(2)*T_B=200', 'T_A, T_B'],
  ['√3TAB = TBC; TAB + TBC = 2', 'sqrt(3)*T_AB=T_BC, T_AB+T_BC=2', 'T_AB, T_BC'],
])('%s is a question for the algebra engine', (text, expr, unknowns) => {
  expect(requestWithLetters(text)).toEqual({ op: 'solve', expr, var: unknowns })
})

// The 30° in the first equation makes the bare 45 in the second doubtful, so the reader asks
// instead of choosing a unit.
test('an angle that may have lost its ° is asked about', () => {
  const text = 'TAB cos 30° = TBC; TAB + TBC cos 45 = 2'
  expect(() => requestWithLetters(text)).toThrow('Ecuación 2: ¿45° o 45 radianes?')
})

test.each(['2x + 3y = 5; x − y = 1', 'x_1 + x_2 = 1', '2a + 3b = 5; a = b', 'xy = 1', '2e-3x = 1'])(
  '%s has no letters but its unknowns',
  (text) => expect(requestWithLetters(text)).toBeNull(),
)
