/** Standard gravity, m/s². */
export const G_STANDARD = 9.80665

/** The acceleration of a falling body at the surface, in m/s². */
export const GRAVITY_PLACES = [
  { name: 'Tierra', g: 9.81 },
  { name: 'Luna', g: 1.62 },
  { name: 'Mercurio', g: 3.7 },
  { name: 'Venus', g: 8.87 },
  { name: 'Marte', g: 3.71 },
  { name: 'Júpiter', g: 24.79 },
  { name: 'Saturno', g: 10.44 },
  { name: 'Neptuno', g: 11.15 },
] as const
