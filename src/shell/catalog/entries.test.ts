import katex from 'katex'
import { expect, test } from 'vitest'
import NumericEngine from '../../engines/numeric/engine.ts'
import { readFormula } from '../../engines/numeric/formula.ts'
import { topicTaxonomy } from '../home/topics.ts'
import { FORMULA_ENTRIES } from './formula-entries.ts'
import { NEVER_DRAWN } from './search.ts'

const entries = FORMULA_ENTRIES.flatMap((entry) => (entry.kind === 'app' ? [] : [entry]))

test.each(entries.map((entry) => [entry.name, entry]))(
  '%s: its example is computed, its template can be drawn',
  async (_, entry) => {
    const result = await new NumericEngine().evaluate(entry.example!, { mode: 'exact' })
    expect(result).toMatchObject({ ok: true })
    if (entry.kind === 'funcion') expect(readFormula(entry.example!).ok).toBe(!NEVER_DRAWN.has(entry.name))
    const drawn = (entry.latex ?? '').replace(/#[0?@]/g, 'x')
    expect(() => katex.renderToString(drawn, { throwOnError: true })).not.toThrow()
    expect(topicTaxonomy.find(({ id }) => id === entry.category)?.sub.map(({ id }) => id)).toContain(
      entry.sub,
    )
  },
)
