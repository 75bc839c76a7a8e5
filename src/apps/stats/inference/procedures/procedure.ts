/*
 * Defines the contract between a statistical procedure and the tab that shows it. A procedure has
 * fields to fill in and a run that returns one of the InferenceResult shapes, at once or as a
 * promise. The procedure function wraps run so that the entered values are settled against the
 * fields first. The result's kind then decides which view and which short line present it.
 */
import type {
  OneWayResult,
  TwoWayResult,
} from '../../../../domain/statistics/inference/analysis-of-variance.ts'
import type { ContingencyTable, GoodnessTable } from '../../../../domain/statistics/inference/chi-square.ts'
import type { IntervalResult } from '../../../../domain/statistics/inference/intervals.ts'
import type { PowerAnalysis } from '../../../../domain/statistics/inference/power.ts'
import type { SampleSizeResult } from '../../../../domain/statistics/inference/sample-sizes.ts'
import type { TestResult } from '../../../../domain/statistics/inference/test-result.ts'
import type { NormalQq } from '../../../../domain/statistics/nonparametric/normality.ts'
import type { MultipleRegressionResult } from '../../../../domain/statistics/regression/multiple-regression.ts'
import type { StepwiseResult } from '../../../../domain/statistics/regression/stepwise.ts'
import type { BootstrapResult } from '../../../../domain/statistics/sampling/bootstrap.ts'
import type { SamplingResult } from '../../../../domain/statistics/sampling/sampling-of-mean.ts'
import type {
  UncertaintyPropagation,
  UncertaintySeries,
  UncertaintyTypeAB,
} from '../../../../domain/statistics/uncertainty/measurements.ts'
import type { UncertaintyRounding } from '../../../../domain/statistics/uncertainty/round-uncertainty.ts'
import type { DataLists } from '../../data/lists.ts'
import { type FieldSpec, settleValues, type Values } from './fields.ts'

/** What the user fills in, and how that becomes a result. */
export interface InferenceProcedure<Entered = Values> {
  /**
   * The tab stores the entered values under this id, so two procedures must not share one, and
   * renaming it loses sight of what was stored under the old one.
   */
  id: string
  label: string
  fields: Record<string, FieldSpec>
  /** Throws a `StatsError` for bad input. Long work ends when the signal is aborted. */
  run(values: Entered, data: DataLists, signal?: AbortSignal): InferenceResult | Promise<InferenceResult>
}

/** Lets `run` see each value with the type of its field. */
export function procedure<Fields extends Record<string, FieldSpec>>(
  id: string,
  label: string,
  fields: Fields,
  run: InferenceProcedure<{ [Key in keyof Fields]: Fields[Key]['def'] }>['run'],
): InferenceProcedure {
  // The cast drops the field-specific types, so that procedures with different fields fit in one
  // list. What ties the values to the fields at run time is that settleValues gets the same fields
  // object that the type was derived from.
  const settled: InferenceProcedure['run'] = (values, data, signal) =>
    (run as InferenceProcedure['run'])(settleValues(fields, values).values, data, signal)
  return { id, label, fields, run: settled }
}

/**
 * The kind tells the members apart. The tables of views and short answers are mapped over it, so a
 * new kind does not compile until both have an entry.
 */
export type InferenceResult =
  | DetailedTest
  | IntervalResult
  | { kind: 'cis'; name: string; items: IntervalResult[] }
  | SampleSizeResult
  | BootstrapResult
  | PowerResult
  | { kind: 'qq'; name: string; qq: NormalQq }
  | TwoWayResult
  | RegressionResult
  | UncertaintyResult
  | SamplingResult

/** A test with what only some tests have. */
export interface DetailedTest extends TestResult, Partial<Pick<OneWayResult, 'anova' | 'groups' | 'tukey'>> {
  pmf?: number[]
  /**
   * The two tables are told apart by rowTotals, which only the contingency table may have. The
   * optional cats label the rows of a goodness table.
   */
  table?: ContingencyTable | (GoodnessTable & { cats?: number[] })
  qq?: NormalQq
}

/**
 * Holds the four inputs as numbers, since the formula and the drawings calculate with them.
 */
export interface PowerResult extends PowerAnalysis, Record<'mu0' | 'mu1' | 'sigma' | 'n', number> {
  kind: 'power'
  name: string
  curve: { mu: number; power: number }[]
}

export type RegressionResult = MultipleRegressionResult & { stepwise?: StepwiseResult }

/**
 * The unit and warnings are common to every member of the union; the rest depends on which one it
 * is.
 */
export type UncertaintyResult = { unit: string; warnings?: string[] } & (
  | UncertaintySeries
  | UncertaintyTypeAB
  | UncertaintyPropagation
  | { kind: 'unc'; name: string; writeOnly: true; y: number; U: number; round: UncertaintyRounding }
)
