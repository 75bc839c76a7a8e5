import katex from 'katex'
import { expect, test } from 'vitest'
import NumericEngine from '../../engines/numeric/engine.ts'
import { topicTaxonomy } from '../home/topics.ts'
import { FORMULA_ENTRIES } from './formula-entries.ts'

const entries = FORMULA_ENTRIES.flatMap((entry) => (entry.kind === 'app' ? [] : [entry]))

test.each(entries.map((entry) => [entry.name, entry]))(
  '%s: its example is computed, its template can be drawn',
  async (_, entry) => {
    const result = await new NumericEngine().evaluate(entry.example!, { mode: 'exact' })
    expect(result).toMatchObject({ ok: true })
    const drawn = (entry.latex ?? '').replace(/#[0?@]/g, 'x')
    expect(() => katex.renderToString(drawn, { throwOnError: true })).not.toThrow()
    expect(topicTaxonomy.find(({ id }) => id === entry.category)?.sub.map(({ id }) => id)).toContain(
      entry.sub,
    )
  },
)
