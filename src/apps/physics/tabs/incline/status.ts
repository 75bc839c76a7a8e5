import type {
  InclineSegment,
  InclineSolution,
  InclineState,
  TrackEnd,
} from '../../../../domain/physics/mechanics/incline.ts'
import { formatMeasure } from '../../kit/format.ts'
import type { Tone } from '../../kit/tones.ts'

/** What the block may be doing, with its short name and its colour. */
export const STATUSES = {
  reposo: { name: 'En reposo', tone: 'good' },
  sube: { name: 'Sube', tone: 'accent' },
  baja: { name: 'Baja', tone: 'warn' },
  fin: { name: 'Fin', tone: 'muted' },
} as const satisfies Record<string, { name: string; tone: Tone }>

export const ARRIVALS: Record<TrackEnd, string> = { pie: 'llega al pie', cima: 'llega a la cima' }

export function describeInclineStatus(
  state: InclineState,
  { final, tramos, datos }: InclineSolution,
): { clave: keyof typeof STATUSES; texto: string } {
  if (state.fin && final.motivo !== 'reposo') return { clave: 'fin', texto: `Fin: ${ARRIVALS[final.motivo]}` }
  if (state.tipo === 'reposo') {
    const [friction, limit] = [Math.abs(state.f), datos.fsMax].map((force) => formatMeasure(force, 'N', 3))
    const texto = `En reposo: el rozamiento estático lo sostiene (fₛ = ${friction} ≤ μₛN = ${limit})`
    return { clave: 'reposo', texto }
  }
  const texto = `${describeSegment(tramos[state.tramo]!)} · a = ${formatMeasure(state.a, 'm/s²', 3)}`
  return { clave: state.sentido > 0 ? 'sube' : 'baja', texto }
}

export function describeSegment({ tipo, sentido, a }: InclineSegment): string {
  if (tipo === 'reposo') return 'En reposo'
  if (sentido === 0) return 'Sin recorrido'
  const pace = a * sentido < 0 ? ' y se frena' : a === 0 ? ' a velocidad constante' : ''
  return `${sentido > 0 ? 'Sube' : 'Baja'} deslizando${pace}`
}
