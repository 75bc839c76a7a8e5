/** What an answer is of, in words of the forms: whoever has written over only some of their fields sees there what the others hold. */
import { componentsOf, systemOf, type VectorFieldModel } from '../fields/model.ts'
import { type OwnFields, settleOwn } from '../fields/request.ts'
import { previewLatex } from './latex.ts'

/** The field with its name. */
export function fieldLatex(model: VectorFieldModel): string {
  const texts = model.kind === 'scalar' ? [model.f] : componentsOf(model).slice(0, systemOf(model).dims)
  return `${model.kind === 'scalar' ? 'f' : '\\mathbf F'} = ${listLatex(texts, model)}`
}

/** The field, and the direction, the curve, the surface or the region that is asked about. */
export function questionLatex(model: VectorFieldModel, own?: OwnFields): string[] {
  const { texts } = settleOwn(model, own)
  const asked = (own?.(() => texts.shift()!) ?? {}) as Asked
  const range = (name: string, ends: string[]) =>
    `${name} \\in \\left[${ends.map((text) => previewLatex(text, model)).join(',\\; ')}\\right]`
  const { region } = asked
  return [
    ...('P' in asked || 'F' in asked ? [] : [fieldLatex(model)]),
    ...Object.entries(NAMES).flatMap(([key, name]) => {
      const given = asked[key as keyof typeof NAMES]
      return given ? `${name} = ${listLatex([given].flat(), model)}` : []
    }),
    ...['t', 'u', 'v', 'w'].flatMap((name) => {
      const ends = asked[`range_${name}`]
      return ends ? range(name, ends) : []
    }),
    ...(region
      ? REGIONS[region.type as keyof typeof REGIONS].map(([name, from, to]) =>
          range(name, [region[from]!, region[to]!]),
        )
      : []),
  ]
}

type Asked = Partial<Record<keyof typeof NAMES | `range_${string}`, string[]>> & {
  region?: Record<string, string>
}

const NAMES = {
  P: 'P',
  Q: 'Q',
  u: '\\mathbf u',
  curve: '\\mathbf r(t)',
  surface: '\\mathbf r(u, v)',
  volume: '\\mathbf r(u, v, w)',
}

const REGIONS = {
  polar: [
    ['r', 'r0', 'r1'],
    ['\\theta', 't0', 't1'],
  ],
  x: [
    ['x', 'a', 'b'],
    ['y', 'g1', 'g2'],
  ],
} as const

const listLatex = (texts: readonly string[], model: VectorFieldModel) => {
  const parts = texts.map((text) => previewLatex(text, model)).join(',\\; ')
  return texts.length > 1 ? `\\left(${parts}\\right)` : parts
}
