/*
 * Reads a function and two bounds as text and fills a table with how they were understood, the
 * integral between them and the landmarks found there. Each edit writes its text into the shared
 * `typed` object and runs `show`, which reads all three texts again and replaces the whole output.
 * Nothing computed is kept between edits, so the table always matches the fields.
 */
import { type Integral, integrate } from '../../src/engines/numeric/analysis/integral.ts'
import { findLandmarks } from '../../src/engines/numeric/analysis/landmarks.ts'
import { readFormula } from '../../src/engines/numeric/formula.ts'
import { readBound } from '../../src/engines/typed/numbers.ts'
import { tgError, tgFill, tgRow, tgTable, tgTextField } from '../../src/kit/frames/tool-frame.ts'
import type { AppModule } from '../../src/shell/apps/contract.ts'
import { ElementBuilder as h } from '../../src/shell/ui/dom.ts'

/** How a typed function is read, its integral, and where it vanishes or breaks. */
export default {
  mount(host) {
    const typed = { f: 'log(x) √(2,25 − x²)', from: '0', to: '1,5' }
    const out = h('.tg-out', { 'aria-live': 'polite' })
    const field = (label: string, key: keyof typeof typed) => {
      const store = (text: string) => {
        typed[key] = text
        show()
      }
      return tgTextField(label, typed[key], store, key === 'f' ? { wide: true } : { w: '90px' })
    }

    function show() {
      // The formula's error is told before that of the bounds, and both checks return early, so
      // `integrate` and `findLandmarks` get only a readable function and two bounds that are not
      // null.
      const [f, a, b] = [readFormula(typed.f), readBound(typed.from), readBound(typed.to)]
      if (!f.ok) return tgFill(out, tgError(f.error))
      if (a === null || b === null) return tgFill(out, tgError('Los extremos deben ser números.'))
      const found = findLandmarks(f.fn, a, b)
      const rows = [
        ['Se lee', f.casText],
        ['Integral', told(integrate(f.fn, a, b))],
        ['Raíces', found.zeroThroughout ? 'vale 0 donde está definida' : list(found.roots)],
        ['Polos', list(found.poles)],
        ['Saltos', list(found.jumps)],
        ['Huecos', list(found.holes)],
        ['Bordes', list(found.edges)],
        ['Tramos nulos', found.zeroSpans.map((span) => `[${list(span)}]`).join(' ') || '—'],
        ['Búsqueda', found.complete ? 'completa' : 'puede haber más'],
      ]
      tgFill(out, tgTable(null, rows))
    }

    const form = tgRow(field('f(x)', 'f'), field('Desde', 'from'), field('Hasta', 'to'))
    host.append(h('.tg-pane', {}, h('.tg-view', {}, form, out)))
    show()
  },
} satisfies AppModule

/**
 * Shows at most eight numbers, to nine significant digits. With twelve roots, the ninth place
 * holds '…' and the slice drops the rest; with none, a dash stands in.
 */
const list = (xs: number[]) =>
  xs
    .map((x, k) => (k < 8 ? Number(x.toPrecision(9)) : '…'))
    .slice(0, 9)
    .join('; ') || '—'

/**
 * An unreliable integral has no point to name, so it returns before the last line, which reads
 * `at`.
 */
function told(integral: Integral): string {
  if (integral.kind === 'value') return list([integral.value])
  if (integral.kind === 'unreliable') return 'sin resultado fiable'
  return `${integral.kind === 'diverges' ? 'diverge' : 'no está definida'} en ${list([integral.at])}`
}
