import type { OperationField } from './fields.ts'
import type { OperationSubmission } from './submissions.ts'

/** An operation of the Operaciones catalog: a template for the input line, or a form that computes. */
export type OperationSpec = {
  id: string
  /** Its place in the catalog of topics: category/subtopic/topic word. */
  item: string
  title: string
} & (
  | { insert: string; fields?: undefined }
  | {
      insert?: undefined
      fields: OperationField[]
      /**
       * `values` holds the engine text of each formula field and the choice of each list, `tex` the fields' LaTeX.
       * What is wrong with them is thrown, in a sentence for the user.
       */
      build(values: Record<string, string>, tex: Record<string, string>): OperationSubmission
    }
)
