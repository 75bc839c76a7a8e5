export interface Identity {
  /** As it is shown; it may say more than the two sides that are verified. */
  latex: string
  lhs: string
  rhs: string
}

const group = (name: string, ...rows: [latex: string, lhs: string, rhs: string][]) => ({
  name,
  items: rows.map(([latex, lhs, rhs]): Identity => ({ latex, lhs, rhs })),
})

export const TRIG_IDENTITIES = [
  group(
    'Fundamentales (recíprocas y cociente)',
    ['\\tan x = \\frac{\\sin x}{\\cos x}', 'tan(x)', 'sin(x)/cos(x)'],
    ['\\cot x = \\frac{\\cos x}{\\sin x}', 'cot(x)', 'cos(x)/sin(x)'],
    ['\\sec x = \\frac{1}{\\cos x}', 'sec(x)', '1/cos(x)'],
    ['\\csc x = \\frac{1}{\\sin x}', 'csc(x)', '1/sin(x)'],
  ),
  group(
    'Pitagóricas',
    ['\\sin^2 x + \\cos^2 x = 1', 'sin(x)^2 + cos(x)^2', '1'],
    ['1 + \\tan^2 x = \\sec^2 x', '1 + tan(x)^2', 'sec(x)^2'],
    ['1 + \\cot^2 x = \\csc^2 x', '1 + cot(x)^2', 'csc(x)^2'],
  ),
  group(
    'Cofunción y paridad',
    ['\\sin\\left(\\tfrac{\\pi}{2}-x\\right) = \\cos x', 'sin(pi/2 - x)', 'cos(x)'],
    ['\\tan\\left(\\tfrac{\\pi}{2}-x\\right) = \\cot x', 'tan(pi/2 - x)', 'cot(x)'],
    ['\\sin(-x) = -\\sin x', 'sin(-x)', '-sin(x)'],
    ['\\cos(-x) = \\cos x', 'cos(-x)', 'cos(x)'],
    ['\\tan(-x) = -\\tan x', 'tan(-x)', '-tan(x)'],
  ),
  group(
    'Suma y diferencia',
    ['\\sin(x\\pm y) = \\sin x\\cos y \\pm \\cos x\\sin y', 'sin(x + y)', 'sin(x) cos(y) + cos(x) sin(y)'],
    ['\\cos(x\\pm y) = \\cos x\\cos y \\mp \\sin x\\sin y', 'cos(x + y)', 'cos(x) cos(y) - sin(x) sin(y)'],
    [
      '\\tan(x\\pm y) = \\frac{\\tan x \\pm \\tan y}{1 \\mp \\tan x\\tan y}',
      'tan(x + y)',
      '(tan(x) + tan(y))/(1 - tan(x) tan(y))',
    ],
  ),
  group(
    'Ángulo doble y triple',
    ['\\sin 2x = 2\\sin x\\cos x', 'sin(2x)', '2 sin(x) cos(x)'],
    ['\\cos 2x = \\cos^2 x - \\sin^2 x = 1 - 2\\sin^2 x = 2\\cos^2 x - 1', 'cos(2x)', '1 - 2 sin(x)^2'],
    ['\\tan 2x = \\frac{2\\tan x}{1-\\tan^2 x}', 'tan(2x)', '2 tan(x)/(1 - tan(x)^2)'],
    ['\\sin 3x = 3\\sin x - 4\\sin^3 x', 'sin(3x)', '3 sin(x) - 4 sin(x)^3'],
    ['\\cos 3x = 4\\cos^3 x - 3\\cos x', 'cos(3x)', '4 cos(x)^3 - 3 cos(x)'],
  ),
  group(
    'Ángulo mitad y potencia reducida',
    ['\\sin^2 x = \\frac{1-\\cos 2x}{2}', 'sin(x)^2', '(1 - cos(2x))/2'],
    ['\\cos^2 x = \\frac{1+\\cos 2x}{2}', 'cos(x)^2', '(1 + cos(2x))/2'],
    [
      '\\tan\\frac{x}{2} = \\frac{1-\\cos x}{\\sin x} = \\frac{\\sin x}{1+\\cos x}',
      'tan(x/2)',
      '(1 - cos(x))/sin(x)',
    ],
    [
      '\\left|\\sin\\frac{x}{2}\\right| = \\sqrt{\\frac{1-\\cos x}{2}}',
      'abs(sin(x/2))',
      'sqrt((1 - cos(x))/2)',
    ],
  ),
  group(
    'Producto a suma',
    ['\\sin x\\cos y = \\tfrac12[\\sin(x+y)+\\sin(x-y)]', 'sin(x) cos(y)', '(sin(x + y) + sin(x - y))/2'],
    ['\\cos x\\cos y = \\tfrac12[\\cos(x-y)+\\cos(x+y)]', 'cos(x) cos(y)', '(cos(x - y) + cos(x + y))/2'],
    ['\\sin x\\sin y = \\tfrac12[\\cos(x-y)-\\cos(x+y)]', 'sin(x) sin(y)', '(cos(x - y) - cos(x + y))/2'],
  ),
  group(
    'Suma a producto',
    [
      '\\sin x+\\sin y = 2\\sin\\frac{x+y}{2}\\cos\\frac{x-y}{2}',
      'sin(x) + sin(y)',
      '2 sin((x + y)/2) cos((x - y)/2)',
    ],
    [
      '\\cos x+\\cos y = 2\\cos\\frac{x+y}{2}\\cos\\frac{x-y}{2}',
      'cos(x) + cos(y)',
      '2 cos((x + y)/2) cos((x - y)/2)',
    ],
    [
      '\\cos x-\\cos y = -2\\sin\\frac{x+y}{2}\\sin\\frac{x-y}{2}',
      'cos(x) - cos(y)',
      '-2 sin((x + y)/2) sin((x - y)/2)',
    ],
  ),
  group(
    'Hiperbólicas',
    ['\\cosh^2 x - \\sinh^2 x = 1', 'cosh(x)^2 - sinh(x)^2', '1'],
    ['\\sinh 2x = 2\\sinh x\\cosh x', 'sinh(2x)', '2 sinh(x) cosh(x)'],
  ),
  group(
    'Ejercicios típicos',
    ['\\tan x + \\cot x = \\sec x\\csc x', 'tan(x) + cot(x)', 'sec(x) csc(x)'],
    ['\\frac{1-\\cos^2 x}{\\sin x} = \\sin x', '(1 - cos(x)^2)/sin(x)', 'sin(x)'],
    ['\\sin^4 x - \\cos^4 x = \\sin^2 x - \\cos^2 x', 'sin(x)^4 - cos(x)^4', 'sin(x)^2 - cos(x)^2'],
    [
      '\\frac{\\sin x}{1+\\cos x} + \\frac{1+\\cos x}{\\sin x} = 2\\csc x',
      'sin(x)/(1 + cos(x)) + (1 + cos(x))/sin(x)',
      '2 csc(x)',
    ],
    ['(\\sin x + \\cos x)^2 = 1 + \\sin 2x', '(sin(x) + cos(x))^2', '1 + sin(2x)'],
  ),
]
