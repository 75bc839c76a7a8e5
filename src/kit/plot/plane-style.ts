import * as saved from '../frames/schema.ts'

/** How an app keeps the style that the tools of a plane change. */
export const planeStyleSchema = saved.view({
  width: saved.between(2, 1, 5),
  labels: true,
  grid: true,
})
