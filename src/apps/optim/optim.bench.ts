/*
 * Each entry builds its input and drives a generator to its end, so parsing and filling the matrix
 * belong to the run.
 */
import { ExactFraction } from '../../engines/exact/fraction.ts'
import { runAtOnce } from '../../engines/slices.ts'
import { branchAndBound } from './linear/branch-and-bound.ts'
import { parseLpModel } from './linear/model.ts'
import { hungarianAssignment } from './transport/hungarian.ts'

const lines = Array.from({ length: 16 }, (_, i) => i + 1)

/**
 * For whole x and y, 2x − 2y is even and never 1, so no integer solution exists to stop at.
 */
export default {
  'branch and bound to its limit of nodes': () =>
    runAtOnce(branchAndBound(parseLpModel('min z = x + y; 2x - 2y = 1; entera x, y'))),
  'assignment of the 16 × 16 multiplication table': () =>
    runAtOnce(
      hungarianAssignment(
        lines.map((i) => lines.map((j) => new ExactFraction(i * j))),
        'min',
      ),
    ),
}
