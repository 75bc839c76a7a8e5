import { tgButton, tgLatex, tgNote, tgSteps } from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Classification, VectorData } from '../fields/request.ts'
import type { VectorTabContext } from '../state.ts'
import { badge } from './parts.ts'

const OPERATORS: [id: string, title: string, symbol: string][] = [
  ['grad', 'Gradiente', '\\nabla f'],
  ['laplacian', 'Laplaciano', '\\nabla^2 f'],
  ['div', 'Divergencia', '\\nabla\\cdot\\mathbf F'],
  ['curl', 'Rotacional', '\\nabla\\times\\mathbf F'],
  ['vectorLaplacian', 'Laplaciano vectorial', '\\nabla^2\\mathbf F'],
]

/** A card for each operator, and one for the class of the field. */
export function analysisCards(api: VectorTabContext, { results, classify }: VectorData['analyze']) {
  const { ctx } = api
  const cards = OPERATORS.map(([id, title, symbol]) => {
    const result = results[id]
    if (!result) return null
    const { latex, note, steps, atPoint, comps: F } = result
    const plot = () => api.plot({ title, kind: 'vector', F })
    return h(
      'section.card.vc-card',
      {},
      h('h3', {}, title),
      tgLatex(ctx, `${symbol} = ${latex}`, true),
      F?.some((part) => part !== '0') && tgButton('Graficar', plot, { title: `Graficar ${title}` }),
      atPoint && tgLatex(ctx, `\\text{En el punto: }${atPoint}`, true),
      note && tgNote(note),
      steps.length > 0 && h('details.fold.tg-sec', {}, h('summary', {}, 'Pasos'), tgSteps(ctx, steps)),
    )
  })
  // The Laplacian of a vector, the last of the table, is what is asked for least.
  return cards.toSpliced(
    -1,
    0,
    h('section.card.vc-card', {}, h('h3', {}, 'Clasificación'), classes(api, classify)),
  )
}

function classes({ ctx }: VectorTabContext, found: Classification) {
  const badges = (...claims: Parameters<typeof badge>[]) => claims.map((claim) => badge(...claim))
  const fact = (name: string, latex: string) => h('.vc-fact', {}, tgNote(name), tgLatex(ctx, latex, true))
  const { harmonic, irrotational, conservative, solenoidal, potential, vectorPotential } = found
  if (irrotational === undefined)
    return badges(['armónica (∇²f = 0)', harmonic], ['∇×(∇f) = 0', found.curlGradZero])
  const where = conservative ? '' : ' solo en regiones simplemente conexas que eviten la singularidad'
  return [
    ...badges(
      ['irrotacional (∇×F = 0)', irrotational],
      [conservative === null ? 'conservativo: sin decidir' : 'conservativo', conservative],
      ['solenoidal (incompresible)', solenoidal],
      ['armónico', harmonic],
    ),
    potential && fact(`Potencial escalar (∇φ = F)${where}:`, `\\varphi = ${potential.latex} + C`),
    irrotational &&
      !potential &&
      tgNote('Irrotacional, pero no se encontró una expresión cerrada del potencial.'),
    vectorPotential && fact('Potencial vector (∇×A = F):', `\\mathbf A = ${vectorPotential.latex}`),
  ]
}
