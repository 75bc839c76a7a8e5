import katex from 'katex'
import { expect, test } from 'vitest'
import { solveIncline } from '../../../../domain/physics/mechanics/incline.ts'
import { record } from '../../../../kit/frames/schema.ts'
import { EXAMPLES, FIELDS, modelInput } from './settings.ts'
import { explainIncline } from './steps.ts'

const ENDINGS: Record<string, string[]> = {
  'Sin rozamiento': ['Ángulo crítico', 'ΣF = ma mientras BAJA', 'Llegada al pie del plano'],
  'Desliza con rozamiento': ['Ángulo crítico', 'ΣF = ma mientras BAJA', 'Llegada al pie del plano'],
  'El estático lo sostiene': ['Condición de reposo', 'Ángulo crítico'],
  'Lanzado: sube y vuelve': [
    'Hasta detenerse (lanzado hacia arriba)',
    'ΣF = ma mientras BAJA',
    'Llegada al pie del plano',
  ],
  'Lanzado: sube y se queda': ['ΣF = ma mientras SUBE', 'Hasta detenerse (lanzado hacia arriba)'],
  'Arrastrado por una fuerza': ['Condición de reposo', 'ΣF = ma mientras SUBE', 'Llegada a la cima'],
  'Polea: m₂ lo sube': ['ΣF = ma mientras SUBE', 'Tensión de la cuerda', 'Llegada a la cima'],
  'Polea en equilibrio': ['Condición de reposo', 'Tensión de la cuerda'],
}

test.each(EXAMPLES)(
  'the example "%s" does what it says, in formulas that can be typeset',
  (label, fields) => {
    const steps = explainIncline(solveIncline(modelInput({ ...record(FIELDS).defaults(), ...fields })))
    expect(steps.map(({ title }) => title).slice(-ENDINGS[label]!.length)).toEqual(ENDINGS[label])
    for (const { latex } of steps) katex.renderToString(latex, { displayMode: true, strict: false })
  },
)

test.each([
  [35, 0.7, 'Condición de reposo', /11\{,\}254.*>.*11\{,\}25\D/],
  [13.5, 0.24, 'Ángulo crítico', /13\{,\}496/],
])('at %d° with μₛ = %d it barely slips, and "%s" has the digits to show it', (th, mus, title, shown) => {
  const steps = explainIncline(solveIncline(modelInput({ ...record(FIELDS).defaults(), th, mus, muk: 0.1 })))
  expect(steps.find((step) => step.title === title)!.latex).toMatch(shown)
})
