import type { AppPlugin } from '../apps/contract.ts'

/** What an exam locks. */
export interface ExamConfig {
  /** Hides the algebra app and every app that needs its engine. */
  cas: boolean
  program: boolean
  units: boolean
  /** Refuses requests to other sites. */
  network: boolean
  /** Apps hidden by name. */
  apps: string[]
}

export type ExamLock = Exclude<keyof ExamConfig, 'apps'>

const DEFAULT_LOCKS: Record<ExamLock, boolean> = { cas: true, program: true, units: false, network: true }

/** The locks as the start dialog offers them. */
export const EXAM_LOCKS: readonly { id: ExamLock; label: string; detail: string }[] = [
  { id: 'cas', label: 'CAS (cálculo simbólico)', detail: 'Oculta el CAS y las apps que lo necesitan.' },
  { id: 'program', label: 'Programación', detail: 'Oculta la app de Python.' },
  { id: 'units', label: 'Unidades y constantes', detail: 'Oculta la app Unidades.' },
  {
    id: 'network',
    label: 'Conexión de red e IA',
    detail: 'Solo se permite la propia app y el motor CAS en caché.',
  },
]

export function normalizeExamConfig(value: unknown): ExamConfig {
  const given = value && typeof value === 'object' ? (value as Record<string, unknown>) : {}
  const lock = (id: ExamLock) => (typeof given[id] === 'boolean' ? given[id] : DEFAULT_LOCKS[id])
  const apps = Array.isArray(given.apps) ? given.apps.filter((id) => typeof id === 'string') : []
  return {
    cas: lock('cas'),
    program: lock('program'),
    units: lock('units'),
    network: lock('network'),
    apps: [...new Set(apps)],
  }
}

/** Why the exam hides this app, in the words shown to the student; null when it does not. */
export function examBlockReason(
  config: ExamConfig,
  { id, requires = [] }: Pick<AppPlugin, 'id' | 'requires'>,
): string | null {
  if (config.apps.includes(id)) return 'bloqueada por el docente'
  if (config.cas && (id === 'cas' || requires.includes('cas'))) return 'CAS'
  if (config.program && (id === 'program' || requires.includes('python'))) return 'Programación'
  if (config.units && id === 'units') return 'Unidades'
  return null
}
