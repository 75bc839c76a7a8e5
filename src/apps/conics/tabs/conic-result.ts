import type { ConicAnalysis } from '../../../domain/geometry/conics.ts'
import { failure, type Output, type Typesetter } from '../../../kit/frames/output.ts'
import { tgLatex, tgLatexTable, tgSection, tgSteps } from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { conicLatex } from '../toolkit/writing.ts'

/** The type of a conic, its equations, its elements and how they are found. */
export function conicResult(analysis: ConicAnalysis): Output {
  if (!analysis.ok) return failure(analysis.error)
  const { q, type, canonical, elements, steps } = analysis
  const formula = (ctx: Typesetter, latex: string) =>
    h('.con-formula', {}, tgLatex(ctx, `\\displaystyle ${latex}`))
  return {
    title: type,
    answer: (ctx) => formula(ctx, `\\text{General: } \\allowbreak ${conicLatex(q)}`),
    details: (ctx) => [
      formula(ctx, `\\text{Reducida${q.B ? ' (ejes girados)' : ''}: } \\allowbreak ${canonical}`),
      elements.length > 0 && tgSection('Elementos', tgLatexTable(ctx, elements)),
      tgSection('Cómo se identifica', tgSteps(ctx, steps)),
    ],
  }
}
