/*
 * Checks, app by app, that the catalog search offers just the functions that the app can read.
 * Each function's example goes through the app's own reader, and the names that pass are compared
 * with those from `offeredIn`. A change to a parser or to a catalog record can therefore break the
 * match from either side.
 */
import { expect, test } from 'vitest'
import { compileText } from './apps/algorithms/language/compiler.ts'
import { emptyScope } from './apps/algorithms/language/scope.ts'
import { readLine } from './apps/complex/mathematics/line.ts'
import { compileFormula } from './apps/graph2d/language/formula.ts'
import { normalizeGraphText } from './apps/graph2d/language/line.ts'
import { compilePiece } from './apps/graph3d/piece.ts'
import { readCell } from './apps/matrices/library/operand.ts'
import { evaluateMatrixLine } from './apps/matrices/line/evaluate.ts'
import { parseMatrixLine } from './apps/matrices/line/parser.ts'
import { parseIntExpr } from './apps/numtheory/arithmetic/expression.ts'
import { evaluateLine } from './apps/units/line.ts'
import { runVectorCommand } from './apps/vectors/language/command.ts'
import { auditSides } from './domain/counting/audit.ts'
import { FUNCTIONS } from './domain/logic/first-order/arithmetic.ts'
import { parseFolTerm } from './domain/logic/first-order/syntax.ts'
import { readFormula } from './engines/numeric/formula.ts'
import { drawLine } from './engines/text/text-to-latex.ts'
import { FORMULA_ENTRIES } from './shell/catalog/formula-entries.ts'
import { offeredIn } from './shell/catalog/search.ts'
import type { CatalogEntry, CatalogRecord } from './shell/catalog/sources.ts'

/**
 * The glob is lazy: each path maps to a function that loads the catalog when called. Every key of
 * `READERS` must therefore be the name of a folder with a `catalog.ts`.
 */
const catalogs = import.meta.glob<CatalogRecord[]>('./apps/*/catalog.ts', { import: 'default' })
const functions = FORMULA_ENTRIES.filter(({ kind }) => kind === 'funcion') as CatalogEntry[]

/** Whether the fields of an app take a text; a reader that throws refuses it. */
const READERS: Record<string, (text: string) => unknown> = {
  // Compiling gives a function, which is run at once on an empty scope, so failures in evaluation
  // count too.
  algorithms: (text) => compileText(text, { names: { vars: [], functions: [] }, angle: 'rad' })(emptyScope()),
  ...Object.fromEntries(
    'calculus conics finance fourier geometry multivar numerical ode optim physics taylor trig vector'
      .split(' ')
      .map((app) => [app, (text: string) => readFormula(text).ok]),
  ),
  combinatorics: (text) => auditSides(text, {}),
  complex: (text) => readLine(drawLine(text).latex, new Map(), 'rad').kind === 'value',
  graph2d: (text) => compileFormula(normalizeGraphText(text), []),
  graph3d: (text) => compilePiece(text, []),
  // Parsing is not enough here: the term must be a call, and to a known function.
  logic(text) {
    const term = parseFolTerm(text)
    return term.t === 'call' && FUNCTIONS.has(term.name)
  },
  // Text that is no single cell is tried as a whole line, with no matrix defined.
  matrices: (text) => readCell(text) ?? evaluateMatrixLine(parseMatrixLine(text).tree, () => undefined),
  numtheory: parseIntExpr,
  // An error here can be a result instead of an exception, so its kind is checked.
  units: (text) => evaluateLine(text, { ans: null, sig: 15, notation: 'auto' }, 'rad')[0].kind !== 'error',
  vectors: (text) => runVectorCommand(text, { dim: 3, angle: 'rad', get: () => undefined }),
}

test.each(Object.entries(READERS))('%s offers the functions that its fields take', async (app, read) => {
  const isTaken = ({ example }: CatalogEntry) => {
    try {
      return Boolean(read(example!))
    } catch {
      return false
    }
  }
  const record = (await catalogs[`./apps/${app}/catalog.ts`]!()).find(({ kind }) => kind === 'app')
  const offered = offeredIn([...functions, { ...record, app } as CatalogEntry], app)
  // The app's own entry is dropped, and order matters as well as membership.
  expect(offered.flatMap(({ kind, name }) => (kind === 'app' ? [] : name))).toEqual(
    functions.filter(isTaken).map(({ name }) => name),
  )
})
