/*
 * Builds ready-made requests for vector fields: a model for each example, and the request for an
 * action over its default domain. `defaultRequest` looks up the shape that suits the action,
 * splits it into a point and its ranges, and passes them to `buildVectorOp` under form field
 * names.
 */
import { EXAMPLES, modelOfExample } from '../../../src/apps/vector/fields/examples.ts'
import { initialModel, type VectorFieldModel } from '../../../src/apps/vector/fields/model.ts'
import { defaultShape, type Shape } from '../../../src/apps/vector/fields/parametrisations.ts'
import { buildVectorOp } from '../../../src/apps/vector/fields/request.ts'

export const EXAMPLE_MODELS = EXAMPLES.map((example) => modelOfExample(example, initialModel({})))

const SHAPES = { line: 'curve', flux: 'surface', stokes: 'cap', gauss: 'volume' } satisfies Record<
  string,
  Shape
>

/** What an untouched form asks. */
export function defaultRequest(model: VectorFieldModel, action: keyof typeof SHAPES, exact = true) {
  // The shape's first element is the parametrised point; the rest are its ranges, in the order of
  // the letters.
  const [point, ...ranges] = defaultShape(model.system, SHAPES[action])
  const letters = action === 'line' ? 't' : 'uvw'
  // Three ranges become range_u, range_v and range_w, while a curve has range_t. A Stokes cap is
  // handed over as "surface".
  return buildVectorOp(model, action, () => ({
    [action === 'stokes' ? 'surface' : SHAPES[action]]: point,
    ...Object.fromEntries(ranges.map((range, k) => [`range_${letters[k]}`, range])),
    exact,
  }))
}
