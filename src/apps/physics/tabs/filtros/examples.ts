/*
 * Ready-made designs, each a label and the settings that set it apart.
 */
import type { FiltersTabState } from './settings.ts'

/**
 * Values stay as text, suffixes included, since they fill the same fields the user types in.
 * Fields left out here are not reset by the example itself.
 */
export const EXAMPLES: [label: string, settings: Partial<FiltersTabState>][] = [
  ['Butterworth con Sallen-Key', { tipo: 'lpf', aprox: 'butter', n: 4, fc: '1k', tec: 'activo', top: 'sk' }],
  [
    'Chebyshev frente a Bessel',
    { tipo: 'lpf', aprox: 'cheby1', n: 5, fc: '1k', rp: '1', comparar: true, aproxB: 'bessel' },
  ],
  [
    'Elíptico: el corte más brusco',
    { tipo: 'lpf', aprox: 'ellip', n: 4, fc: '1k', rp: '1', rs: '40', tec: 'activo', top: 'tt' },
  ],
  [
    'Pasa banda LC de radio',
    { tipo: 'bpf', aprox: 'butter', n: 3, f0: '1M', ancho: 'B', B: '200k', tec: 'pasivo', R0: '50' },
  ],
  ['Muesca de 50 Hz', { tipo: 'notch', aprox: 'butter', n: 1, f0: '50', Q: '5', tec: 'activo', top: 'tt' }],
]
