import { expect, test } from '@playwright/test'
import { newtonIterate } from '../../src/apps/calculus/tabs/derivatives/methods.ts'
import { complexForms, decimalLatex, polarLatex } from '../../src/apps/complex/writing/forms.ts'
import { gibbsOvershoot } from '../../src/apps/fourier/harmonics/coefficients.ts'
import { presetPieces } from '../../src/apps/fourier/harmonics/presets.ts'
import { analyseSignal } from '../../src/apps/fourier/harmonics/signal.ts'
import { determinantByReduction } from '../../src/apps/matrices/algebra/determinants.ts'
import { exactEigen } from '../../src/apps/matrices/eigen/spectrum.ts'
import { librarySchema } from '../../src/apps/matrices/library/library.ts'
import { requireNumericMatrix } from '../../src/apps/matrices/library/operand.ts'
import { parseLinearSystem } from '../../src/apps/matrices/systems/equations.ts'
import { solveLinearSystem } from '../../src/apps/matrices/systems/solve.ts'
import { evalComplexExpr } from '../../src/kit/complex/compile.ts'
import { nthRoots } from '../../src/kit/complex/functions.ts'
import * as shown from '../../src/video/lessons/06-algebra-calculus/examples.ts'

const matrix = (letter: string) => requireNumericMatrix(librarySchema.defaults(), letter)

test('the row reductions are those of the app, step by step', () => {
  const { A, b, vars } = parseLinearSystem(shown.EQUATIONS)
  const system = solveLinearSystem(A, b, vars)
  expect(shown.RANKS).toBe(system.rouche)
  for (const [film, { steps }] of [
    [shown.GAUSS_JORDAN, system],
    [shown.TRIANGULATION, determinantByReduction(matrix('A'))],
  ] as const) {
    expect(film.map((step, j) => [step.op, shown.cellsOf(step), j && shown.stepCaption(film, j)])).toEqual(
      steps.map(({ opLatex, matrix, text }, j) => [
        opLatex,
        matrix.a.map((row) => row.map(String)),
        j && text,
      ]),
    )
  }
})

test('the eigenvectors are those of the app', () => {
  const { eigen } = exactEigen(matrix('C'))
  expect(shown.EIGENPAIRS).toEqual(
    eigen.map(({ text, vectors }) => ({ value: Number(text), vector: vectors![0]!.map(String) })),
  )
})

test('complex numbers are written as the app writes them', () => {
  const forms = Object.entries(shown.COMPLEX_FORMS).map(([form, [, latex]]) => [form, latex])
  expect(complexForms(evalComplexExpr('3+4i'), 'deg')).toMatchObject(Object.fromEntries(forms))
  for (const [z, roots] of Object.entries(shown.CUBE_ROOTS))
    expect(roots).toEqual(
      nthRoots(evalComplexExpr(z), 3).map((w) => [decimalLatex(w, 7), polarLatex(w, 'deg')]),
    )
})

test('the iterates and the overshoots are those of the apps', () => {
  const { rows } = newtonIterate((x) => [x ** 3 - 3 * x, 3 * x * x - 3], 1.5, shown.NEWTON.length)
  expect(shown.NEWTON).toEqual(rows.map(({ x }) => Number(x.toPrecision(12))))
  const { c, jumps } = analyseSignal({ pieces: presetPieces('square', 'pi'), L: 'pi', kind: 'full' })
  for (const N of [9, 19]) expect(shown.gibbsPeak(N).percent).toBe(gibbsOvershoot(c, jumps[0]!, N).toFixed(2))
})
