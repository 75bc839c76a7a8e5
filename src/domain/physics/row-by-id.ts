/** The row of a table with this id, or else its first. */
export const rowById = <Row extends { id: string }>(rows: readonly Row[], id: string): Row =>
  rows.find((row) => row.id === id) ?? rows[0]!
