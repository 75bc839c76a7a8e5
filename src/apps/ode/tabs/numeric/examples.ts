/*
 * Ready-made problems for the numeric tab, each a partial set of fields to be laid over a blank
 * one. problem.ts also uses them as given texts when it settles how numbers are written.
 */
import type { OdeState } from '../../state.ts'

/** What every example starts from. */
export const BLANK_PROBLEM = { f: '', g: '', fs: '', y0: '', y0s: '', n: '', exact: '', t0: '0' }

/**
 * Fields left out become blank, so the oscillator, without `n`, falls back to order 2. The ticked
 * methods, the main method and the tolerance appear in neither object and stay as the user has
 * them.
 */
export const NUMERIC_EXAMPLES: [label: string, Partial<OdeState['num']>][] = [
  [
    'Lineal, con su exacta',
    { kind: 'scalar', f: 'y - t^2 + 1', y0: '0.5', tf: '2', h: '0.2', exact: '(t+1)^2 - e^t/2' },
  ],
  ['Logística', { kind: 'scalar', f: 'y(1 - y)', y0: '0.1', tf: '8', h: '0.5', exact: '1/(1 + 9e^(-t))' }],
  ['Rígida: Euler oscila', { kind: 'scalar', f: '-22y', y0: '1', tf: '1', h: '0.1', exact: 'e^(-22t)' }],
  ['Oscilador armónico', { kind: 'order', g: '-y0', y0s: '1, 0', tf: '10', h: '0.2', exact: 'cos(t)' }],
  ['Presa y depredador', { kind: 'system', fs: 'y1(1 - y2); y2(y1 - 1)', y0s: '2, 1', tf: '15', h: '0.1' }],
  [
    'Epidemia SIR',
    { kind: 'system', fs: '-y1 y2/2; y1 y2/2 - y2/10; y2/10', y0s: '0.99, 0.01, 0', tf: '60', h: '1' },
  ],
]
