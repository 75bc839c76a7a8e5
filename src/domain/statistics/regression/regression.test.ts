/*
 * Tests the regression code as a whole: single curves, comparison of models, derived quantities,
 * several predictors and stepwise selection. Reference figures from R fix the numbers, while
 * points made from known curves check that fitting, and reading the written formula back, return
 * to the start. Further cases cover shifted and rescaled data, refused input and how many digits
 * an equation shows. The data lists at the top are shared, and those of one data set are paired by
 * index.
 */
import { expect, test } from 'vitest'
import { readFormula } from '../../../engines/numeric/formula.ts'
import { expectDigits } from '../expect-digits.ts'
import { compareModels } from './compare-models.ts'
import { propagateToDerived } from './derived.ts'
import { type FitResult, fitModel } from './fit-model.ts'
import { qrLeastSquares } from './least-squares.ts'
import { multipleRegression } from './multiple-regression.ts'
import { stepwiseAic } from './stepwise.ts'

// Stopping distances (Ezekiel 1930), an assay (Davidian and Giltinan 1995) and cars (Henderson and Velleman 1981).
const speed = [
  4, 4, 7, 7, 8, 9, 10, 10, 10, 11, 11, 12, 12, 12, 12, 13, 13, 13, 13, 14, 14, 14, 14, 15, 15, 15, 16, 16,
  17, 17, 17, 18, 18, 18, 18, 19, 19, 19, 20, 20, 20, 20, 20, 22, 23, 24, 24, 24, 24, 25,
]
/**
 * Entry i belongs to entry i of `speed`, so neither list can be sorted or shortened alone.
 */
const distance = [
  2, 10, 4, 22, 16, 10, 18, 26, 34, 17, 28, 14, 20, 24, 28, 26, 34, 34, 46, 26, 36, 60, 80, 20, 26, 54, 32,
  40, 32, 40, 50, 42, 56, 76, 84, 36, 46, 68, 32, 48, 52, 56, 64, 66, 54, 70, 92, 93, 120, 85,
]
/**
 * Each dose was measured twice, so `flatMap` turns the eight values into sixteen that match
 * `density`.
 */
const logDose = [
  -3.01944890257131, -1.63315443905142, -0.940007258491471, -0.246860077931526, 0.44628710262842,
  1.13943428318836, 1.83258146374831, 2.52572864430826,
].flatMap((dose) => [dose, dose])
const density = [
  0.017, 0.018, 0.121, 0.124, 0.206, 0.215, 0.377, 0.374, 0.614, 0.609, 1.019, 1.001, 1.334, 1.364, 1.73,
  1.71,
]
/**
 * The four lists from here on describe the same 32 cars in the same order.
 */
const mpg = [
  21, 21, 22.8, 21.4, 18.7, 18.1, 14.3, 24.4, 22.8, 19.2, 17.8, 16.4, 17.3, 15.2, 10.4, 10.4, 14.7, 32.4,
  30.4, 33.9, 21.5, 15.5, 15.2, 13.3, 19.2, 27.3, 26, 30.4, 15.8, 19.7, 15, 21.4,
]
const weight = [
  2.62, 2.875, 2.32, 3.215, 3.44, 3.46, 3.57, 3.19, 3.15, 3.44, 3.44, 4.07, 3.73, 3.78, 5.25, 5.424, 5.345,
  2.2, 1.615, 1.835, 2.465, 3.52, 3.435, 3.84, 3.845, 1.935, 2.14, 1.513, 3.17, 2.77, 3.57, 2.78,
]
const power = [
  110, 110, 93, 110, 175, 105, 245, 62, 95, 123, 123, 180, 180, 180, 205, 215, 230, 66, 52, 65, 97, 150, 150,
  245, 175, 66, 91, 113, 264, 175, 335, 109,
]
const quarterMile = [
  16.46, 17.02, 18.61, 19.44, 17.02, 20.22, 15.84, 20, 22.9, 18.3, 18.9, 17.4, 17.6, 18, 17.98, 17.82, 17.42,
  19.47, 18.52, 19.9, 20.01, 16.87, 17.3, 15.41, 17.05, 18.9, 16.7, 16.9, 14.5, 15.5, 14.6, 18.6,
]
/**
 * Twelve points with a strong upward bend, so that a straight line visibly misses them.
 */
const x = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]
const y = [1.2, 2.9, 7.1, 13, 19.8, 31, 42.7, 55, 71.5, 88, 109, 130]

/**
 * Groups by column, not by parameter: all values first, then all standard errors, then t, then p.
 * The expected lists below follow this order.
 */
const table = ({ params }: Pick<FitResult, 'params'>) =>
  (['value', 'se', 't', 'p'] as const).flatMap((key) => params.map((param) => param[key]))

// From R: estimates, standard errors, t and p of each parameter.
test.each([
  [
    'linear',
    speed,
    distance,
    [-17.5790948905109, 3.93240875912409, 6.75844016937923, 0.415512776657122],
    [-2.60105800302225, 9.46398999029837, 0.0123188161538088, 1.48983649629509e-12],
  ],
  [
    'polynomial',
    speed,
    distance,
    [
      2.47013778506624, 0.91328761424259, 0.0999593020698438, 14.8171647250237, 2.03422044231195,
      0.0659682106823392,
    ],
    [
      0.166707857468481, 0.448961968548804, 1.5152647166858, 0.868315075848581, 0.655522449402813,
      0.136402432803739,
    ],
  ],
  [
    'logarithmic',
    x,
    y,
    [-33.3583427466228, 48.6060783092277, 17.7920844671252, 9.7973247873344],
    [-1.87489795297789, 4.96115821046004, 0.090278151430209, 0.000569055703625538],
  ],
  [
    'hyperbolic',
    x,
    y,
    [74.6841934580092, -104.733566360217, 14.6306137210679, 40.5134509162431],
    [5.10465212750884, -2.58515539880177, 0.000460887428109506, 0.0271748932414504],
  ],
])('%s: the coefficients of R', (id, xs, ys, estimates, tests) => {
  // No degree is passed, and the polynomial case expects three coefficients, so this also fixes a
  // default degree of 2.
  expectDigits(table(fitModel(id, xs, ys)), [...estimates, ...tests])
})

test.each([
  ['power', x, y, [0.707458890264, 2.09853117638, 0.02297898767, 0.01388899118]],
  ['logistic', logDose, density, [2.34517931, 0.96019539, 1.48308933, 0.07815384, 0.02975286, 0.08135313]],
])('%s: the iterated parameters and errors of R', (id, xs, ys, expected) => {
  // The slice keeps the values and standard errors, four numbers for two parameters and six for
  // three. These fits are iterated, so fewer digits are compared than for the linear ones.
  expectDigits(table(fitModel(id, xs, ys)).slice(0, expected.length), expected, 6)
})

test('what a course says about a fit', () => {
  const fit = fitModel('linear', speed, distance)
  // The prediction is −17.5791 + 21 · 3.93241 = 65.0015. The interval for a new observation must
  // be wider than the one for the mean, as the expected bounds show.
  const at21 = fit.predict(21)
  expectDigits(
    [fit.r2, fit.s, fit.F, fit.r!, at21.y, ...at21.ciMean, ...at21.ciPred],
    [
      0.651079380758251, 15.3795867488199, 89.5671065364678, 0.806894900689214, 65.0014890510949,
      58.5973837846972, 71.4055943174926, 33.4225736404645, 96.5804044617253,
    ],
  )
  const line = fitModel('linear', x, y)
  // Index 11 is the last point, x = 12. Its leverage is 1/12 + 5.5²/143 = 0.29487, the largest on
  // this line together with that of x = 1.
  expectDigits(
    [line.dw, line.stdResiduals[11]!, line.leverage[11]!, line.aic, line.bic],
    [0.337480043114264, 1.893202318018, 0.294871794871795, 60.0807247011487, 61.0505380007247],
  )
  expect(line.warnings.join()).toContain('Durbin–Watson = 0.34')
})

test('residuals that alternate are no missing curvature, and few of them say nothing', () => {
  const warningsOf = (n: number) => {
    const x = Array.from({ length: n }, (_, i) => i)
    // The data are a line plus an error that switches between +1 and −1, so neighbouring residuals
    // have opposite signs and the statistic lies well above 2.
    const { dw, warnings } = fitModel(
      'linear',
      x,
      x.map((x) => 2 * x + (-1) ** x),
    )
    expect(dw).toBeGreaterThan(3)
    return warnings.join()
  }
  // The statistic exceeds 3 for both sizes, yet five points must raise no warning; with twenty
  // there is one, and it must not blame curvature.
  expect(warningsOf(5)).not.toContain('Durbin')
  expect(warningsOf(20)).toContain('no es falta de curvatura')
})

test('least squares and the calculators’ shortcut differ for an exponential', () => {
  // The shortcut fits a line through ln y = 0, 1.0986, 2.0794, 2.9957, whose slope is 4.984/5 =
  // 0.9968. Direct least squares weighs the errors in y itself and gives more weight to the large
  // values, hence 0.9373.
  const slope = (method: 'lm' | 'linearized') =>
    fitModel('exponential', [0, 1, 2, 3], [1, 3, 8, 20], { method })
  expect(slope('lm').values[1]).toBeCloseTo(0.9373, 4)
  expect(slope('linearized').values[1]).toBeCloseTo(0.9968, 4)
  expect(slope('linearized').method).toBe('linealizado')
})

test.each([
  ['linear', [-4.5, 2], (t: number) => -4.5 + 2 * t],
  ['polynomial', [1, 0, -0.25, 0.125], (t: number) => 1 - t ** 2 / 4 + t ** 3 / 8],
  ['exponential', [-3, -0.5], (t: number) => -3 * Math.exp(-t / 2)],
  ['power', [2, 1.5], (t: number) => 2 * t ** 1.5],
  ['logistic', [9, -1.4, 3], (t: number) => 9 / (1 + Math.exp(1.4 * (t - 3)))],
  ['sinusoidal', [2, 2.9, -1, -7], (t: number) => 2 * Math.sin(2.9 * t - 1) - 7],
])('%s finds the curve that made the points, and its text draws it', (id, values, f) => {
  // Among the models' own functions only those of the polynomial read the degree; it is passed to
  // every case to keep one call.
  const fit = fitModel(id, x, x.map(f), { degree: 3 })
  expect(fit.values).toEqual(values.map((value) => expect.closeTo(value, 7)))
  // Reading the text back tests the written equation apart from the numeric fit: a lost sign or
  // parenthesis would show only here.
  const compiled = readFormula(fit.expr, ['x'])
  if (!compiled.ok) throw new Error(compiled.error)
  const drawn = compiled.fn
  // 1.5 and 6.3 lie between the fitted points, so agreement there is about the curve and not just
  // the data.
  expect([1.5, 6.3, 12].map((t) => drawn(t))).toEqual([1.5, 6.3, 12].map((t) => expect.closeTo(f(t), 6)))
})

test.each([
  ['exponential', 1950, 5, 1],
  ['exponential', 0, 1e-9, 1.6e-19],
  ['power', 0, 1e-9, 1e12],
  ['logistic', 1950, 5, 1e-12],
  ['sinusoidal', 0, 1e-9, 1e12],
])(
  '%s: the same points from %d on, in steps of %d and %d times as high, have the same curve',
  (id, origin, unit, height) => {
    // Takes one measurement of each pair, which leaves eight rising values for the places 1 to 8.
    const bent = density.filter((_, i) => i % 2 === 0)
    const places = bent.map((_, i) => i + 1)
    const [plain, fit] = [
      fitModel(id, places, bent),
      fitModel(
        id,
        places.map((u) => origin + unit * u),
        bent.map((v) => height * v),
      ),
    ]
    // The share of variation explained has no unit, so it must not change with the scale of x or
    // y.
    expect(fit.r2).toBeCloseTo(plain.r2, 9)
    // The same place on both curves: 2.5 steps from the origin, with the height divided out again.
    expect(fit.f(origin + 2.5 * unit) / height).toBeCloseTo(plain.f(2.5), 7)
    // Steps of 1e-9 or heights of 1e-19 bring very small and very large numbers into the
    // covariance; the errors must still come out finite.
    expect(fit.params.every(({ se }) => Number.isFinite(se))).toBe(true)
  },
)

test('a polynomial far from 0 is drawn as it was fitted', () => {
  const xs = [2018, 2019, 2020, 2021, 2022, 2023]
  // In plain powers of x the terms are huge and nearly cancel: 2021.5² alone is 4086462.25. The
  // text must carry enough digits to agree with the fit to 0.00005.
  const fit = fitModel('polynomial', xs, [3, 5, 4, 8, 9, 15])
  const compiled = readFormula(fit.expr, ['x'])
  if (!compiled.ok) throw new Error(compiled.error)
  expect(compiled.fn(2021.5)).toBeCloseTo(fit.f(2021.5), 4)
})

test('a sinusoid never goes faster than the points can tell', () => {
  // Points one apart cannot tell sin(5t) from −sin((2π − 5)t), a frequency of about 1.283, so the
  // search has to stay at or below π.
  const ticks = Array.from({ length: 20 }, (_, i) => i)
  const { values } = fitModel(
    'sinusoidal',
    ticks,
    ticks.map((t) => Math.sin(5 * t) + (t % 3) / 10),
  )
  expect(values[1]).toBeLessThanOrEqual(Math.PI * 1.0001)
})

test('many points: the search finds a high frequency, and does not take long', () => {
  // A spacing of 0.01 allows frequencies up to 100π, about 314, so 171 is within reach although it
  // turns more than a thousand times over the data.
  const ticks = Array.from({ length: 5000 }, (_, i) => i / 100)
  const { values } = fitModel(
    'sinusoidal',
    ticks,
    ticks.map((t, i) => 3 * Math.sin(171 * t + 1) + (i % 7) / 7),
  )
  // The added pattern repeats every seven points and acts as a disturbance; the frequency must
  // still be right to 0.0005.
  expect(values[1]).toBeCloseTo(171, 3)
})

test('a dragged point starts from the fit before', () => {
  const before = fitModel('logistic', logDose, density)
  // Only the second reading of the fifth dose moves, from 0.609 to 0.8.
  const moved = density.map((value, i) => (i === 9 ? 0.8 : value))
  const quick = fitModel('logistic', logDose, moved, { from: [before] })
  // Starting from the earlier fit may change the path of the search but not where it ends, so a
  // fresh fit of the moved points is the reference.
  expectDigits(quick.values, fitModel('logistic', logDose, moved).values, 7)
})

test.each([
  ['Modelo desconocido: cubic', 'cubic', [1, 2], [1, 2]],
  ['hay 1', 'linear', [1, null], [1, 2]],
  ['Todas las x son iguales', 'linear', [1, 1], [1, 2]],
  ['necesita todas las y del mismo signo', 'exponential', [1, 2, 3], [1, -2, 3]],
  ['La hiperbólica no admite x = 0.', 'hyperbolic', [0, 2, 3], [1, 2, 3]],
  ['al menos 3 valores distintos de x (hay 2)', 'polynomial', [1, 1, 2], [1, 2, 3]],
  ['no se encontró ningún ajuste con valores finitos', 'exponential', [2000, 2001, 2002], [1, 3, 9]],
])('refused: %s', (message, id, xs, ys) => {
  // `toThrow` with a string asks only that the message contain it. In the second case the null
  // removes a row, which leaves one point.
  expect(() => fitModel(id, xs, ys)).toThrow(message)
})

test('exact, constant, tiny and too few data are told apart', () => {
  const exact = fitModel('linear', [1, 2, 3], [2, 4, 6])
  // The zero intercept must also vanish from both texts, instead of leaving a term such as + 0.
  expect(exact).toMatchObject({ r: 1, r2: 1, df: 1, latex: 'y = 2x', expr: '2*x' })
  // `toBe` compares exactly, so a remainder of rounding such as 1e-16 would fail.
  expect(exact.values[0]).toBe(0)
  expect(exact.warnings).toEqual(['Solo quedan 1 grado(s) de libertad: los intervalos son muy anchos.'])
  // Two points leave a line no degrees of freedom, so the standard error is NaN instead of a
  // misleading 0.
  expect(fitModel('linear', [1, 2], [2, 4]).params[1]!.se).toBeNaN()
  // A constant response has no variation to explain; it counts as a perfect fit and comes with one
  // warning.
  const level = fitModel('linear', [1, 2, 3, 4, 5], [0.1, 0.1, 0.1, 0.1, 0.1])
  expect([level.r2, level.warnings.length]).toEqual([1, 1])
  // Charges in coulombs vary, however small they are.
  expect(fitModel('linear', [1, 2, 3, 4], [1.6e-19, 3.2e-19, 4.9e-19, 6.3e-19]).r2).toBeCloseTo(0.99856, 5)
})

test('among exact curves the simplest wins, and one without freedom comes last', () => {
  // x is cut to the length of ys, so short cases need only their responses.
  const ranks = (ys: number[]) => compareModels(x.slice(0, ys.length), ys).ranked.map(({ id }) => id)
  // These points lie on y = 2x + 1, which a polynomial fits exactly too, so the order depends on
  // simplicity.
  expect(ranks([3, 5, 7, 9, 11, 13])[0]).toBe('linear')
  // A parabola has three coefficients and passes through any three points with distinct x. That
  // perfect fit proves nothing and must rank last.
  expect(ranks([3, 5, 8]).at(-1)).toBe('polynomial')
  // x = 0 rules out 1/x; the comparison lists that model as failed and goes on with the others.
  expect(compareModels([0, 1, 2, 3], [1, 2, 3, 5]).failed.map(({ name }) => name)).toContain('Hiperbólica')
})

test('a derived quantity counts the correlation of the parameters', () => {
  const fit = fitModel('linear', speed, distance)
  // Doubling the slope doubles its standard error, the simplest case, in which no correlation
  // enters.
  expectDigits([propagateToDerived(fit, (p) => 2 * p[1]!).sigma], [2 * fit.params[1]!.se], 9)
  // a + 21·b is the prediction at 21.
  const { value, sigma } = propagateToDerived(fit, (p) => p[0]! + 21 * p[1]!)
  const { y: predicted, ciMean } = fit.predict(21)
  // Half the interval for the mean, divided by the t value for 48 degrees of freedom, is the
  // standard error of the prediction. Intercept and slope are correlated, so adding their
  // variances alone would miss it.
  expectDigits([value, sigma], [predicted, (ciMean[1] - predicted) / 2.01063475762423], 8)
})

test('least squares refuse what they cannot determine', () => {
  // Three coefficients from two rows are refused before any column is touched.
  expect(() =>
    qrLeastSquares(
      [
        [1, 1],
        [1, 2],
        [1, 4],
      ],
      [1, 2],
    ),
  ).toThrow('al menos 3 puntos para ajustar 3')
  // The second column repeats the first, so the first reflection leaves nothing of it below its
  // top entry.
  expect(() =>
    qrLeastSquares(
      [
        [1, 2, 3],
        [1, 2, 3],
      ],
      [1, 2, 4],
    ),
  ).toThrow('columnas dependientes')
  expect(() => qrLeastSquares([[0, 0, 0]], [1, 2, 4])).toThrow('es nula o no finita')
})

test('several predictors agree with R', () => {
  const names = ['wt', 'hp', 'qsec']
  // The added row has a response of 20 but no weight, so it must be dropped from all lists;
  // otherwise the figures of R would not be met.
  const result = multipleRegression([...mpg, 20], [[...weight, null], power, quarterMile], { names })
  expect(result.coefs.map(({ name }) => name)).toEqual(['(intercepto)', ...names])
  // Here the numbers run parameter by parameter, as value, standard error and p, unlike in
  // `table`.
  expectDigits(
    result.coefs.flatMap(({ value, se, p }) => [value, se, p]),
    [
      27.6105268582049, 8.4199284765393, 0.00278455566110205, -4.35879720016269, 0.752700392234739,
      3.21722152963985e-6, -0.0178222716055425, 0.0149811688489363, 0.244176240903366, 0.510833694245058,
      0.439221532037553, 0.254628381026501,
    ],
  )
  expectDigits(
    [result.r2, result.F, result.aic, result.bic, ...result.vif.map(({ vif }) => vif)],
    [
      0.83476776170583, 47.1528187014578, 157.142610839998, 164.471290353997, 2.53044275012898,
      4.92195574807948, 2.87380375438739,
    ],
  )
  const { steps, vars } = stepwiseAic(mpg, [weight, power, quarterMile], { names })
  // Leaving out qsec lowers the criterion from 157.14 to 156.65, and the selection then stops with
  // two predictors.
  expect(steps.map(({ action }) => action)).toEqual(['Modelo inicial (completo)', '− qsec'])
  expect(vars).toEqual(['wt', 'hp'])
  expectDigits([steps[1]!.aic], [156.652338825641])
})

test('predictors that say the same', () => {
  // Without names the predictors are X1 and X2. Equal columns cannot be fitted together, yet the
  // selection must not throw but drop one of them.
  const { steps } = stepwiseAic(mpg, [weight, weight])
  expect(steps.map(({ action }) => action)).toEqual(['Modelo inicial (completo)', '− X1'])
  // The means are 3 and 5.4 and the slope is 1.8, so the intercept is 5.4 − 1.8 · 3 = 0. It must
  // be exactly 0 and not a remainder of rounding.
  expect(multipleRegression([2, 4, 4, 8, 9], [[1, 2, 3, 4, 5]]).coefs[0]!.value).toBe(0)
  expect(() => multipleRegression(mpg, [weight, mpg.map(() => 3)])).toThrow('El predictor X2 es constante.')
  expect(() =>
    multipleRegression(
      [1, 2, 3, 5],
      [
        [1, 2, 3, 4],
        [2, 1, 4, 3],
        [1, 1, 2, 9],
      ],
    ),
  ).toThrow('Con 3 predictores hacen falta al menos 5 filas completas; hay 4.')
})

test('an equation is shown with the digits that it takes to give the fitted values', () => {
  // All points lie on y = 16.25 − (x − 2021.5)².
  const years = [2019, 2020, 2021, 2022, 2023]
  // Expanded, the constant is 16.25 − 2021.5² = −4086446. It takes all seven digits, since a
  // rounded one would shift the whole curve.
  const { latex } = fitModel('polynomial', years, [10, 14, 16, 16, 14], { degree: 2 })
  expect(latex).toBe('y = -x^{2} + 4043x - 4086446')
  // Here the slope is 1.11111 and the intercept 1.23456 − 1.11111 = 0.12345, so the equation shows
  // no more digits than these.
  expect(fitModel('linear', [1, 2, 3], [1.23456, 2.34567, 3.45678]).latex).toBe('y = 0.12345 + 1.11111x')
  const { coefs, digits, fitted } = multipleRegression([10, 14, 16, 16, 15], [years, [1, 0, 2, 1, 1]])
  // Rounds the coefficients as a reader of the shown equation would have them.
  const [b0, b1, b2] = coefs.map(({ value }) => Number(value.toPrecision(digits))) as [number, number, number]
  // Row 1 holds the year 2020 and a second predictor of 0, so the rounded equation has to give its
  // fitted value to within 0.005.
  expect(b0 + 2020 * b1 + 0 * b2).toBeCloseTo(fitted[1]!, 2)
})
