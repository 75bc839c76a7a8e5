type Example = readonly [label: string, equation: string]

export const GENERAL_EXAMPLES: Example[] = [
  ['Circunferencia', 'x^2 + y^2 - 4x + 6y - 12 = 0'],
  ['Elipse', 'x^2 + 4y^2 - 2x + 16y + 13 = 0'],
  ['Elipse girada', '5x^2 - 6xy + 5y^2 = 8'],
  ['Parábola', 'y^2 - 8x - 2y + 17 = 0'],
  ['Parábola girada', 'x^2 - 2xy + y^2 = 8x + 8y'],
  ['Hipérbola', '(x - 1)^2/9 - (y + 2)^2/16 = 1'],
  ['Hipérbola equilátera', 'xy = 4'],
  ['Par de rectas que se cortan', '2x^2 + xy - y^2 + x + 4y - 3 = 0'],
  ['Par de rectas paralelas', '(x + y)^2 = 4'],
  ['Punto', 'x^2 + y^2 - 2x - 4y + 5 = 0'],
]

/** With a point from which two tangents go. */
export const TANGENT_EXAMPLES: [...Example, P: [number, number]][] = [
  ['Elipse', 'x^2/9 + y^2/4 = 1', [5, 2]],
  ['Parábola', 'y^2 = 8x', [-2, 0]],
  ['Hipérbola', 'x^2/4 - y^2/5 = 1', [1, 0]],
  ['Circunferencia', 'x^2 + y^2 = 25', [7, 1]],
]

export const POLAR_EXAMPLES = [
  'r = 6/(1 + 0.5 cos θ)',
  'r = 4/(1 − cos θ)',
  'r = 6/(1 + 2 cos θ)',
  'r = 12/(3 − 2 sen θ)',
  'r = 10/(2 + 3 sen θ)',
  'r = 3',
]
