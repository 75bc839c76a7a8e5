/*
 * Describes the app to the shell: name, icon, place in its category, and how tabs that deal in
 * angles treat their unit. The app's own code is imported dynamically, when `load` is called.
 */
import type { AppPlugin } from '../../shell/apps/contract.ts'
import { FIELDS_IN_DEGREES, FUNCTIONS_IN_RADIANS, UNIT_ASKED_HERE } from '../../shell/apps/own-angles.ts'

export default {
  id: 'trig',
  name: { es: 'Trigonometría' },
  icon: 'Triangle',
  category: 'geometria',
  order: 12,
  angles: {
    tri: UNIT_ASKED_HERE,
    circ: FIELDS_IN_DEGREES,
    ang: UNIT_ASKED_HERE,
    eq: FUNCTIONS_IN_RADIANS,
    app: FIELDS_IN_DEGREES,
    wav: FUNCTIONS_IN_RADIANS,
  },
  load: () => import('./index.ts'),
} satisfies AppPlugin
