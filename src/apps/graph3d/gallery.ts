/*
 * A fixed table of ready-made scenes, grouped under Spanish headings. Each scene pairs the text of
 * its formulas with the part of space that shows them well. Two small helpers keep the entries
 * short: one turns half widths into a box centred on the origin, the other gathers the formulas
 * that follow the box into a list. Everything is built once when the module loads, and the
 * formulas stay plain text here, so a mistake in one does not show until it is parsed.
 */
import type { Box } from './geometry/box.ts'

/**
 * One scene, held as plain data. The type checks its shape but not whether the formulas parse or
 * the box suits them, so a new entry has to be tried out.
 */
export interface Example {
  /**
   * Free Spanish text; nothing here requires it to be unique, so it is a poor choice of key.
   */
  label: string
  /**
   * In the units of the formulas, with min below max on each axis. `around(3, 3, 6)` gives x and y
   * from −3 to 3 and z from −6 to 6, while `around(5)` uses 5 for all three. It should hold what
   * matters: the dipole peaks near 6.32 − 0.99 = 5.34 at (1, 0), inside its z limit of 6. Under
   * the default `cubo` aspect every axis is stretched to the same length, so a sphere looks round
   * only in a box with equal widths.
   */
  box: Box
  /**
   * One object per string, all shown in the same box, as with the paraboloid, its tangent plane
   * and the point of contact. Parameter ranges belong to the string of their object, after
   * semicolons. A formula should stay finite where it is sampled, since a grid leaves a hole at
   * other points: the sinc adds 0.0001 to the root above and below, so the origin gives about 4
   * instead of 0/0.
   */
  lines: string[]
}

/** A box by its half widths. */
const around = (x: number, y = x, z = x): Box => ({ x: [-x, x], y: [-y, y], z: [-z, z] })
/**
 * The rest parameter lets an entry list one formula or several without brackets. The box is stored
 * as it is given, not copied, and the table lives as long as the module; code that changes a box
 * in place must work on its own copy, or the example changes with it.
 */
const example = (label: string, box: Box, ...lines: string[]): Example => ({ label, box, lines })

/** Ready-made scenes by group. */
export const GALLERY: Record<string, Example[]> = {
  Cuádricas: [
    example('Silla de montar (paraboloide hiperbólico)', around(3, 3, 6), 'z = x^2 - y^2'),
    example('Silla de montar girada z = xy/2', around(4, 4, 8), 'z = x y/2'),
    example('Paraboloide elíptico', around(4, 4, 6), 'z = x^2 + y^2/2'),
    example('Elipsoide', around(5), 'x^2/16 + y^2/9 + z^2/4 = 1'),
    example('Esfera', around(4), 'x^2 + y^2 + z^2 = 9'),
    example('Hiperboloide de una hoja', around(4), 'x^2 + y^2 - z^2/2 = 2'),
    example('Hiperboloide de dos hojas', around(4), 'z^2 - x^2 - y^2 = 1'),
    example('Cono doble', around(4), 'x^2 + y^2 = z^2'),
    example('Cilindro circular', around(4), 'x^2 + y^2 = 4'),
    example('Cilindro parabólico', around(4), 'z = x^2/2'),
    example('Cuádrica con parámetros a, b', around(3, 3, 9), 'z = a x^2 + b y^2'),
  ],
  'Superficies z = f(x, y)': [
    example('Silla de mono', around(2, 2, 8), 'z = x^3 - 3x y^2'),
    example('Onda radial', around(10, 10, 4), 'z = sin(sqrt(x^2 + y^2))'),
    example(
      'Sombrero mexicano (sinc)',
      around(10, 10, 5),
      'z = 4 sin(sqrt(x^2 + y^2) + 0.0001)/(sqrt(x^2 + y^2) + 0.0001)',
    ),
    example('Campana de Gauss', around(3, 3, 4), 'z = 4 exp(-(x^2 + y^2)/2)'),
    example('Volcán', around(3, 3, 4), 'z = 8(x^2 + y^2) exp(-x^2 - y^2)'),
    example(
      'Ondas en el agua (amortiguadas)',
      around(8, 8, 4),
      'z = 3 cos(2 sqrt(x^2 + y^2)) exp(-sqrt(x^2 + y^2)/3)',
    ),
    example('Huevera', around(8, 8, 5), 'z = sin(x) sin(y)'),
    example('Ondas cruzadas', around(6.3, 6.3, 5), 'z = sin(x) + cos(y)'),
    example('Ondas sin(xy)', around(3), 'z = sin(x y)'),
    example('Dipolo', around(4, 4, 6), 'z = 2/sqrt((x - 1)^2 + y^2 + 0.1) - 2/sqrt((x + 1)^2 + y^2 + 0.1)'),
    example('Pirámide 4 − |x| − |y|', around(4), 'z = 4 - abs(x) - abs(y)'),
    example('Cono z = √(x² + y²)', around(4), 'z = sqrt(x^2 + y^2)'),
    example(
      'Picos y valles (peaks)',
      around(3, 3, 9),
      'z = 3(1 - x)^2 exp(-x^2 - (y + 1)^2) - 10(x/5 - x^3 - y^5) exp(-x^2 - y^2) - exp(-(x + 1)^2 - y^2)/3',
    ),
    example('Ondas con parámetro a', around(6.3, 6.3, 5), 'z = a sin(x) cos(y)'),
  ],
  'Superficies paramétricas': [
    example('Toro', around(5, 5, 3), '((3 + cos v) cos u, (3 + cos v) sin u, sin v)'),
    example(
      'Esfera paramétrica',
      around(4),
      '(3 sin(v) cos(u), 3 sin(v) sin(u), 3 cos(v)) ; u=0..2pi ; v=0..pi',
    ),
    example(
      'Cinta de Möbius',
      around(3.5),
      '((2 + v cos(u/2)) cos(u), (2 + v cos(u/2)) sin(u), v sin(u/2)) ; u=0..2pi ; v=-0.7..0.7',
    ),
    example(
      'Botella de Klein (figura 8)',
      around(4.5),
      '((3 + cos(u/2) sin(v) - sin(u/2) sin(2v)) cos(u), (3 + cos(u/2) sin(v) - sin(u/2) sin(2v)) sin(u), sin(u/2) sin(v) + cos(u/2) sin(2v))',
    ),
    example('Helicoide', around(4), '(v cos(u), v sin(u), u/2) ; u=-2pi..2pi ; v=-3..3'),
    example(
      'Catenoide',
      around(4),
      '(1.5 cosh(v/1.5) cos(u), 1.5 cosh(v/1.5) sin(u), v) ; u=0..2pi ; v=-2.4..2.4',
    ),
    example(
      'Superficie de Enneper',
      around(8),
      '(u - u^3/3 + u v^2, v - v^3/3 + v u^2, u^2 - v^2) ; u=-2..2 ; v=-2..2',
    ),
    example(
      'Pseudoesfera (de Beltrami)',
      around(2, 2, 3),
      '(2 cos(u)/cosh(v), 2 sin(u)/cosh(v), 2(v - tanh(v))) ; u=0..2pi ; v=-2.5..2.5',
    ),
    example(
      'Trompeta de Gabriel',
      { x: [0, 6], y: [-1.5, 1.5], z: [-1.5, 1.5] },
      '(v, cos(u)/v, sin(u)/v) ; u=0..2pi ; v=1..6',
    ),
    example(
      'Concha marina',
      around(4),
      '(2exp(u/10) (1 + cos v) cos(u), 2exp(u/10) (1 + cos v) sin(u), 4 + exp(u/10) (2 sin(v) - 6)) ; u=-8pi..0 ; v=0..2pi',
    ),
    example('Cono paramétrico', around(4), '(v cos(u), v sin(u), v) ; u=0..2pi ; v=-3..3'),
  ],
  'Curvas en el espacio': [
    example('Hélice', around(5), '(3cos(t), 3sin(t), t/2) ; t=-3pi..3pi'),
    example('Hélice cónica', around(5), '(t cos(4t)/3, t sin(4t)/3, 2t/3 - 4) ; t=0..4pi'),
    example('Nudo de trébol', around(3.5), '(sin(t) + 2sin(2t), cos(t) - 2cos(2t), -sin(3t))'),
    example('Curva de Viviani', around(4.5), '(2 + 2cos(t), 2sin(t), 4sin(t/2)) ; t=0..4pi'),
    example('Resorte toroidal', around(5), '((3 + cos(16t)) cos(t), (3 + cos(16t)) sin(t), sin(16t))'),
    example('Lissajous 3D', around(4), '(3sin(3t), 3sin(4t + 1), 3sin(5t))'),
    example(
      'Loxodromía (espiral esférica)',
      around(4),
      '(3cos(t)/cosh(t/8), 3sin(t)/cosh(t/8), 3tanh(t/8)) ; t=-30..30',
    ),
    example(
      'Hélice sobre el cilindro',
      around(4, 4, 7),
      '(2cos(t), 2sin(t), t/3) ; t=0..6pi',
      'x^2 + y^2 = 4',
    ),
  ],
  'Implícitas y famosas': [
    example('Toro implícito', around(5, 5, 3), '(sqrt(x^2 + y^2) - 3)^2 + z^2 = 1'),
    example('Corazón 3D', around(1.5), '(x^2 + 9y^2/4 + z^2 - 1)^3 - x^2 z^3 - 9y^2 z^3/80 = 0'),
    example('Giroide', around(5), 'sin(x) cos(y) + sin(y) cos(z) + sin(z) cos(x) = 0'),
    example('Cubo redondeado (superesfera)', around(3), 'x^6 + y^6 + z^6 = 64'),
    example('Cilindros de Steinmetz', around(3), 'x^2 + y^2 = 4', 'x^2 + z^2 = 4'),
    example('Esfera cortada por un plano', around(4), 'x^2 + y^2 + z^2 = 9', 'x + y + z = 2'),
  ],
  'Cálculo y campos': [
    example(
      'Plano tangente al paraboloide en (1, 1, 2)',
      around(3, 3, 8),
      'z = x^2 + y^2',
      'z = 2x + 2y - 2',
      'P = (1, 1, 2)',
    ),
    example(
      'Volumen bajo un paraboloide (región polar)',
      around(3, 3, 5),
      'z = 4 - x^2 - y^2 ; r=0..2 ; θ=0..2pi',
    ),
    example('Superficie sobre una región tipo I', around(3), 'z = x + y ; x=0..2 ; y=x^2/2..x'),
    example('Sólido de revolución √x', around(5), 'rev(sqrt(x), 0, 4)'),
    example(
      'Sólido de revolución sen x + 1.5',
      { x: [-1, 7], y: [-3, 3], z: [-3, 3] },
      'rev(sin(x) + 1.5, 0, 2pi)',
    ),
    example('Campo rotacional', around(5), '<-y, x, z/2>'),
    example('Campo radial (fuente)', around(5), '<x, y, z>'),
    example('Gradiente sobre la silla', around(3, 3, 6), 'z = x^2 - y^2', '<2x, -2y, 0>'),
  ],
}
