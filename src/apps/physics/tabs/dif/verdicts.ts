/*
 * Turns a computed number into a short verdict and a colour tone, by fixed thresholds.
 */
import { type DiffractionSetup, youngPathDifference } from '../../../../domain/physics/diffraction/setup.ts'

export function youngVerdict(state: DiffractionSetup & { yP: number }) {
  const m = youngPathDifference(state, state.yP)
  // Distance to the nearest whole number, from 0 to 0.5: 2.95 gives 0.05, a maximum, while 2.5
  // gives 0.5, a minimum.
  const off = Math.abs(m - Math.round(m))
  if (off < 0.08) return { text: '✓ máximo · constructiva', tone: 'camino' } as const
  if (off > 0.42) return { text: '✗ mínimo · destructiva', tone: 'rayo-2' } as const
  return { text: 'intermedia', tone: 'maximo' } as const
}

export function rayleighVerdict({ sep }: DiffractionSetup) {
  if (sep < 0.98) return { text: 'no resueltas: se ve una sola mancha', tone: 'ausente' } as const
  if (sep <= 1.02) return { text: 'justo en el límite de Rayleigh', tone: 'maximo' } as const
  return { text: 'resueltas: se ven dos', tone: 'camino' } as const
}
