/** The tabs, in the order of their strip. */
export const TAB_NAMES = {
  roots: 'Raíces',
  systems: 'Sistemas',
  interp: 'Interpolación',
  calc: 'Deriv./Integ.',
  ode: 'EDO',
}
