/*
 * Defines the tab for derivatives and integrals: its fields, what it saves, and how typed values
 * become an Outcome. The chosen method decides which fields are visible and which setting is read.
 * `compute` reads and checks its fields first, then calls `differentiate` directly or runs
 * `approximateIntegral` in slices.
 */
import { runInSlices } from '../../../engines/slices.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { idsOf, type MethodTab } from '../method-view.ts'
import { differentiate } from './derivative.ts'
import { approximateIntegral, RULES } from './integral.ts'

/**
 * Each key except `diff` must also name a rule in RULES, where `compute` looks it up.
 */
const METHODS = {
  diff: { label: 'Derivada (Richardson)', fields: ['order', 'x', 'h', 'levels'] },
  trap: { label: 'Trapecio', fields: ['a', 'b', 'n'] },
  simp13: { label: 'Simpson 1/3', fields: ['a', 'b', 'n'] },
  simp38: { label: 'Simpson 3/8', fields: ['a', 'b', 'n'] },
  gauss: { label: 'Gauss-Legendre', fields: ['a', 'b', 'points'] },
  romberg: { label: 'Romberg', fields: ['a', 'b', 'tol'] },
  adapt: { label: 'Simpson adaptativo', fields: ['a', 'b', 'tol'] },
}

/**
 * Numbers are kept as typed text, so an entry such as `pi` survives. The default n = 6 splits
 * evenly into twos and threes, which suits both Simpson rules.
 */
const schema = saved.record({
  method: saved.choice(idsOf(METHODS), 'simp13'),
  f: 'e^(-x^2)',
  order: saved.choice(['1', '2']),
  x: '1',
  h: '0.1',
  levels: '4',
  a: '0',
  b: '2',
  n: '6',
  points: '4',
  tol: '',
})

export const calculusTab: MethodTab<saved.StateOf<typeof schema>> = {
  schema,
  name: 'Deriv./Integ.',
  button: 'Calcular (enter)',
  chartLabel: 'Gráfica de la derivada o de la integral',
  fields: [
    { key: 'method', label: 'Método', type: 'select', options: optionsOf(METHODS), size: 'wide' },
    { key: 'f', label: 'f(x) =', size: 'wide' },
    {
      key: 'order',
      label: 'Derivada',
      // The answer is named f″(1).
      said: false,
      type: 'select',
      options: optionsOf({ 1: 'Primera', 2: 'Segunda' }),
    },
    { key: 'x', label: 'En x =', said: 'x' },
    { key: 'h', label: 'Paso h', said: 'h', empty: '0.1' },
    { key: 'levels', label: 'Niveles', type: 'number', empty: '4' },
    { key: 'a', label: 'a' },
    { key: 'b', label: 'b' },
    { key: 'n', label: 'Subintervalos', type: 'number' },
    { key: 'points', label: 'Nº de nodos', said: 'nodos', type: 'number' },
    { key: 'tol', label: 'Tolerancia', empty: '1e-8' },
  ],
  // For `romberg` this gives method, f, a, b, tol.
  visible: ({ method }) => ['method', 'f', ...METHODS[method].fields],
  examples: [
    ['Derivada de x·eˣ en 2 (Richardson)', { method: 'diff', f: 'x*e^x', x: '2', h: '0.2', levels: '3' }],
    ['∫ 4/(1 + x²) = π (trapecio)', { method: 'trap', f: '4/(1 + x^2)', b: '1', n: '8' }],
    ['∫ sen x en [0, π] (Romberg)', { method: 'romberg', f: 'sin(x)', b: 'pi' }],
    ['∫ √x en [0, 1] (adaptativo)', { method: 'adapt', f: 'sqrt(x)', b: '1', tol: '1e-6' }],
  ],
  async compute({ method, order }, read, signal) {
    const formula = await read.formula('f')
    if (method === 'diff') {
      const x = await read.number('x', 'x')
      // Zero must be refused, as the differences are divided by h.
      const h = await read.positive('h', 'h', 'El paso h debe ser positivo.')
      const levels = await read.whole('levels', 'el número de niveles', 1, 10)
      // The saved order is text, while `differentiate` compares it strictly with the numbers 1 and
      // 2.
      return differentiate(formula, x, { order: Number(order), h, levels })
    }
    const [a, b] = [await read.number('a', 'a'), await read.number('b', 'b')]
    // One number with three readings. Gauss is singled out first because its fields hold neither
    // `tol` nor `n`, and it would otherwise fall through to `n`.
    const setting = await (method === 'gauss'
      ? read.whole('points', 'el número de nodos', 1, 64)
      : METHODS[method].fields.includes('tol')
        ? read.positive('tol', 'la tolerancia')
        : read.whole('n', 'el número de subintervalos', 1, 100_000))
    // The signal lets a long rule or reference be abandoned between slices.
    return runInSlices(approximateIntegral(RULES[method], formula, a, b, setting), signal)
  },
}
