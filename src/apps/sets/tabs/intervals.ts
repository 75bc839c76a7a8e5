import {
  createKitForm,
  createKitOutput,
  formBehaviour,
  kitButton,
  kitCode,
  kitSplit,
} from '../../../kit/frames/kit/kit-form.ts'
import { kitBadge, kitCard, kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { parseIntervalDefinitions, parseIntervalExpr } from '../algebra/interval-expression.ts'
import { formatRealSet, formatRealSetAsInequalities, realSetLength } from '../algebra/real-sets.ts'
import { drawNumberLine } from '../drawings/number-line.ts'
import type { SetsTab, SetsTabContext } from '../state.ts'
import { large } from './parts.ts'

export function createIntervalsTab(context: SetsTabContext): SetsTab {
  const form = createKitForm(context, 'interval')
  const output = createKitOutput(() => {
    const names = form.read('ivDefs', (text) => {
      const { names, errors } = parseIntervalDefinitions(text)
      if (errors.length) throw new Error(errors.join(' · '))
      return names
    })
    const set = form.read('ivExpr', (text) => parseIntervalExpr(text, names))
    const words: string[] = context.state.ivExpr.match(/\w+/g) ?? []
    const rows = [...names]
      .filter(([name]) => words.includes(name))
      .map(([name, pieces]) => ({ name, pieces }))
    const length = realSetLength(set)
    const rounded = Number(length < 1 ? length.toPrecision(6) : length.toFixed(6))
    return [
      kitCard(
        'Resultado',
        large(formatRealSet(set)),
        kitCode(formatRealSetAsInequalities(set)),
        h(
          'p',
          {},
          kitBadge(`longitud ${Number.isFinite(length) ? rounded : 'infinita'}`),
          ' ',
          kitBadge(`${set.length} componente${set.length === 1 ? '' : 's'}`),
        ),
        drawNumberLine([...rows, { name: '=', pieces: set }]),
      ),
    ]
  })
  return {
    el: kitSplit(
      [
        form.field('ivDefs', 'Intervalos con nombre (opcional)', 'A = [-2, 3)\nB = (1, ∞)', { rows: 3 }),
        form.field('ivExpr', 'Expresión', 'A ∩ B ∪ {−5}'),
        form.symbols([...'∪∩−ᶜ∞ℝ∅[]{}≤≥>≠↵']),
        kitButton('Calcular', output.show, 'primary'),
        kitNote(
          "Escribe [a, b], (a, b), [a, b), {a, b} (puntos), ℝ, ∅ o desigualdades (−1 < x ≤ 3, x ≠ 0). Operaciones ∪ ∩ − ᶜ (alias u n - '). Los extremos admiten √2, π, 1/3.",
        ),
      ],
      output.el,
    ),
    ...formBehaviour(form, output),
  }
}
