import { expect, test } from 'vitest'
import { StatsError } from '../../../../domain/statistics/stats-error.ts'
import type { DataLists } from '../../data/lists.ts'
import { statsSchema } from '../../state.ts'
import { findProcedure, InferenceCatalog } from './catalog.ts'
import { completeValues, type Values } from './fields.ts'

async function run(id: string, values: Values = {}, lists?: Partial<DataLists['lists']>) {
  const { fields, run } = findProcedure(id)
  return run(completeValues(fields, values), lists ? statsSchema.restore({ lists }) : statsSchema.defaults())
}

const near = (x: number) => expect.closeTo(x, 5)

// Expected values: SciPy, on the example data unless the row has its own.
test.each<[string, Values, object, Partial<DataLists['lists']>?]>([
  ['t1', {}, { p: near(0.07185049) }],
  ['t1', { src: 'sum', mu0: '9,5', tail: 'greater' }, { p: near(0.09070772) }],
  ['t2', { mode: 'pooled' }, { p: near(0.106129) }],
  ['t2', { src2: 'sum', m2: '4' }, { p: near(0.293968) }],
  ['z2', {}, { p: near(0.04679715) }],
  ['ci-paired', {}, { lo: near(0.2323657) }],
  ['corr', {}, { stat: near(24.29674) }],
  ['gof', { mode: 'freq' }, { p: near(0.03478778) }, { L4: [12, 12, 12, 12, 12, 0] }],
  ['chitable', { yates: 'si' }, { p: near(0.5040359) }],
  ['anova1', {}, { p: near(0.106129) }],
  ['kw', {}, { p: near(0.2038271) }],
  ['sign', { x: 'L1', y: 'L2' }, { p: near(0.2265625) }],
  // In binary, the differences of 0.2 are three different numbers.
  [
    'wilcoxon',
    { x: 'L1', y: 'L2' },
    { V: 26, p: near(0.05024292) },
    { L1: [2.3, 3.4, 10.1, 5.5, 7.9, 1.8, 6.4], L2: [2.1, 3.2, 10.3, 5, 7.1, 1.1, 6.1] },
  ],
  ['ci-mean-t', { conf: '99 %' }, { conf: 0.99 }],
  ['ks1', { dist: 'normal', mu: '165', sigma: '8' }, { p: near(0.3452238) }],
  ['shapiro', {}, { stat: near(0.9949806) }],
  ['power', {}, { power: near(0.705418) }],
  [
    'gof',
    {},
    {
      table: { cats: [1, 2, 3, 4, 5, 6] },
      warnings: expect.arrayContaining([expect.stringContaining('con sus ceros')]),
    },
  ],
  ['tpaired', {}, { stat: near(-4) }, { L1: [1, null, 2, 3], L2: [2, 50, 3, 5] }],
  ['size-prop', {}, { n: 1068 }],
  ['gum-write', { u: '0,0234' }, { round: { compact: '9.791(23)' } }],
  ['gum-prop', {}, { y: near((4 * Math.PI ** 2 * 1.25) / 2.243 ** 2), dominant: { name: 'T' } }],
  [
    'gum-prop',
    { vars: '# datos\ng = 9,81 ± 1 % [m/s²]\nλ := 100 +/- 0', expr: 'g log(λ)' },
    { y: near(19.62), uc: near(0.1962) },
  ],
  ['gum-prop', { vars: 'e = 2 +- 0.1\nE = 0,3e1\nm_0 = 4', expr: 'e E m_0' }, { y: 24, uc: near(1.2) }],
  ['gum-prop', { vars: 'x̄ = 7 ± 0,1\ns = 2', expr: 'z = (x̄ − 3)/s' }, { y: 2, uc: near(0.05) }],
  [
    'gum-prop',
    { vars: 'G = 6,674(15)·10^-11\nm = 25(2)', expr: 'G m' },
    { y: near(1.6685e-9), uc: near(1.3353e-10) },
  ],
  ['gum-prop', { vars: 'h = 5\nθ = 30 ± 1', expr: 'h sen θ' }, { warnings: ['Son 30 rad, no 30°.'] }],
  ['gum-prop', { vars: 'h = 5\nθ = 30°', expr: 'h sen θ' }, { y: near(2.5), warnings: [] }],
  ['clt', { dist: 'uniform', p_uniform_b: '6', m: '0' }, { mu: 3, means: [] }],
])('%s with %j', async (id, values, expected, lists) => {
  expect(await run(id, values, lists)).toMatchObject(expected)
})

test.each<[string, Values, string]>([
  ['z2', { sigma1: '' }, 'σ₁: escribe un número.'],
  ['ci-mean-z', { sigma: '' }, 'σ: escribe un número.'],
  ['mreg', { xs: 'L2' }, 'Elige predictores distintos de la respuesta Y.'],
  ['anova1', { groups: 'L1,L5' }, 'Marca al menos 2 listas con datos.'],
  ['gum-prop', { expr: 'L k/T' }, 'La fórmula usa k, que no están'],
  ['gum-prop', { vars: 'L = ± 2' }, 'El valor de «L» no es un número.'],
  ['gum-prop', { vars: 'm = 25,3 ± 0,1 g' }, '(o cero), sin unidades'],
  ['gum-prop', { vars: 'L = 1\nL = 2' }, '«L» está dos veces.'],
  ['gum-write', { v: '' }, 'Escribe un valor y una incertidumbre positiva.'],
])('%s refuses %j', async (id, values, message) => {
  await expect(run(id, values)).rejects.toThrow(message)
})

test('empty lists, one value and equal values give a result or a sentence, never a fault', async () => {
  const ids = Object.values(InferenceCatalog).flatMap((group) => group.map(({ id }) => id))
  expect(new Set(ids).size).toBe(39)
  for (const list of [[], [5], [5, 5, 5, 5]]) {
    for (const id of ids) {
      const lists = { L1: list, L2: list, L3: list, L4: list }
      await run(id, {}, lists).catch((error) => expect(error, id).toBeInstanceOf(StatsError))
    }
  }
})

test('damaged saved values give way to the defaults', async () => {
  expect(await run('chitable', { tbl: [['1'], []], kind: [['x']], alpha: [] })).toEqual(await run('chitable'))
  expect(await run('t1', { L: 'constructor' })).toEqual(await run('t1'))
})

test('two factors whose every row is a level of its own are refused at once', async () => {
  const codes = Array.from({ length: 20_000 }, (_, i) => i)
  await expect(run('anova2', {}, { L1: codes, L2: codes, L3: codes })).rejects.toThrow('no está balanceado')
})
