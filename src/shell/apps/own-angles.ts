import type { AngleUnit } from '../../engines/engine.ts'

/** Angles that do not follow the switch of the status bar. */
export interface OwnAngles {
  /** What they are always in; null where the place itself asks for the unit. */
  unit: AngleUnit | null
  /** Said to whoever touches the switch meanwhile. */
  why: string
}

/** For a whole app, or for those of its tabs, by their ids, where angles do not follow the switch. */
export type AnglesOfApp = OwnAngles | Readonly<Record<string, OwnAngles>>

export const ownAnglesIn = (angles: AnglesOfApp | undefined, tab = ''): OwnAngles | undefined =>
  angles && 'why' in angles ? (angles as OwnAngles) : angles?.[tab]

export const FUNCTIONS_IN_RADIANS: OwnAngles = {
  unit: 'rad',
  why: 'Aquí los ángulos van siempre en radianes, como pide el estudio de funciones. Para usar grados, escribe 30°.',
}

export const FIELDS_IN_DEGREES: OwnAngles = {
  unit: 'deg',
  why: 'Aquí los ángulos se escriben siempre en grados.',
}

export const UNIT_ASKED_HERE: OwnAngles = {
  unit: null,
  why: 'Aquí la unidad de los ángulos se elige en la propia pestaña.',
}
