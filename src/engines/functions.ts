/**
 * The functions of numbers that every reader of mathematics knows, each in one place. Whoever adds one adds a row here, and its
 * name in the algebra engine's own table (`tv_names.py`); `npm run check:texts -- 'sinc(2)'` names the readers that lack it.
 *
 * Who lists functions by name nevertheless computes or writes them in a way of its own: power series (`numeric/jets.ts`), long
 * decimals (`numeric/line/calculate.ts`), exact roots (in Vectores), sizes beyond a double (in Taylor), what units allow, whole
 * numbers alone, the Spanish names of Hoja, and other languages of programs.
 */
import { type ComplexNumber, complex, INFINITE } from './complex/number.ts'

export interface NumberFunction {
  /** The fewest and the most numbers that it takes. Without it, one. */
  takes?: readonly [fewest: number, most: number]
  /** Other names, as people write them. */
  also?: string
  /** It takes an angle or gives one, in the user's angle unit. */
  angle?: 'taken' | 'given'
  /** Its value for real numbers; NaN where it has none. Without it, the expression library has its own. */
  real?: (...numbers: number[]) => number
  /** Outside its domain it leaves the real numbers: √−1 is i. */
  isPartial?: true
  complex?: (...numbers: ComplexNumber[]) => ComplexNumber
  /** Fractions give a fraction. */
  isExact?: true
  /** The derivative at u of one that takes one number, as a formula. None where it only has steps. */
  slope?: string
  /** What it is of two numbers, u and v, in terms of others that have derivatives. */
  formula?: string
  /** As it is read aloud. */
  said?: string
  /** As it is drawn, where it is written as a word. */
  latex?: string
}

const near = (a: number, b: number) => Math.abs(a - b) <= 1e-12 * Math.max(Math.abs(a), Math.abs(b))

/** A sine or cosine that is only the rounding of its angle is 0: sin π, cos π/2. */
const level = (value: number, x: number) =>
  Math.abs(value) <= 2.3e-16 * Math.abs(x) && Math.abs(x) > 1 ? 0 : value
const sine = (x: number) => level(Math.sin(x), x)
const cosine = (x: number) => level(Math.cos(x), x)
/** What is a whole number but for its last digits is that number. */
const toWhole = (round: (x: number) => number) => (x: number) =>
  near(x, Math.round(x)) ? Math.round(x) : round(x)

/** log₁₀ 1000 is 3: by the natural logarithms alone it is a little less, and its floor 2. */
function logarithm(x: number, base = Math.E): number {
  const power = Math.log(x) / Math.log(base)
  return base ** Math.round(power) === x ? Math.round(power) : power
}

/** With the decimal point so many places further to the right. */
function shifted(x: number, places: number): number {
  if (!places) return x
  const [digits, power] = x.toExponential().split('e')
  return Number(`${digits}e${Number(power) + places}`)
}

/** The inverse of a function has its names after arc; that of a hyperbolic one after ar and arg, too. */
const after = (prefixes: string, names: string) =>
  names
    .split(' ')
    .flatMap((name) => prefixes.split(' ').map((prefix) => prefix + name))
    .join(' ')

/** The value of an inverse function at 1/z, and what it tends to where z is 0. */
const ofReciprocal =
  (inverse: (z: ComplexNumber) => ComplexNumber, atZero: ComplexNumber) => (z: ComplexNumber) =>
    z.re === 0 && z.im === 0 ? atZero : inverse(z.inv())

export const NUMBER_FUNCTIONS = {
  sin: {
    also: 'sen',
    angle: 'taken',
    real: sine,
    complex: (z) => z.sin(),
    slope: 'cos(u)',
    said: 'seno',
    latex: '\\sin',
  },
  cos: {
    angle: 'taken',
    real: cosine,
    complex: (z) => z.cos(),
    slope: '-sin(u)',
    said: 'coseno',
    latex: '\\cos',
  },
  tan: {
    also: 'tg',
    angle: 'taken',
    real: (x) => (cosine(x) === 0 ? Number.NaN : level(Math.tan(x), x)),
    complex: (z) => z.tan(),
    slope: '1/cos(u)^2',
    said: 'tangente',
    latex: '\\tan',
  },
  cot: {
    also: 'ctg cotg cotan',
    angle: 'taken',
    real: (x) => cosine(x) / sine(x),
    complex: (z) => z.tan().inv(),
    slope: '-1/sin(u)^2',
    said: 'cotangente',
    latex: '\\cot',
  },
  sec: {
    angle: 'taken',
    real: (x) => 1 / cosine(x),
    complex: (z) => z.cos().inv(),
    slope: 'sin(u)/cos(u)^2',
    said: 'secante',
    latex: '\\sec',
  },
  csc: {
    also: 'cosec',
    angle: 'taken',
    real: (x) => 1 / sine(x),
    complex: (z) => z.sin().inv(),
    slope: '-cos(u)/sin(u)^2',
    said: 'cosecante',
    latex: '\\csc',
  },
  asin: {
    also: `${after('arc', 'sin sen')} asen`,
    angle: 'given',
    isPartial: true,
    real: Math.asin,
    complex: (z) => z.asin(),
    slope: '(1 - u^2)^(-1/2)',
    said: 'arcoseno',
    latex: '\\arcsin',
  },
  acos: {
    also: 'arccos',
    angle: 'given',
    isPartial: true,
    real: Math.acos,
    complex: (z) => z.acos(),
    slope: '-(1 - u^2)^(-1/2)',
    said: 'arcocoseno',
    latex: '\\arccos',
  },
  atan: {
    also: `${after('arc', 'tan tg')} atg`,
    angle: 'given',
    real: Math.atan,
    complex: (z) => z.atan(),
    slope: '1/(1 + u^2)',
    said: 'arcotangente',
    latex: '\\arctan',
  },
  acot: {
    also: after('arc', 'cot ctg cotg cotan'),
    angle: 'given',
    real: (x) => (x === 0 ? Math.PI / 2 : Math.atan(1 / x)),
    complex: ofReciprocal((z) => z.atan(), complex(Math.PI / 2)),
    slope: '-1/(1 + u^2)',
    said: 'arcocotangente',
    latex: '\\operatorname{arccot}',
  },
  asec: {
    also: 'arcsec',
    angle: 'given',
    isPartial: true,
    real: (x) => Math.acos(1 / x),
    complex: ofReciprocal((z) => z.acos(), INFINITE),
    slope: '1/(u^2*sqrt(1 - 1/u^2))',
    said: 'arcosecante',
    latex: '\\operatorname{arcsec}',
  },
  acsc: {
    also: after('arc', 'csc cosec'),
    angle: 'given',
    isPartial: true,
    real: (x) => Math.asin(1 / x),
    complex: ofReciprocal((z) => z.asin(), INFINITE),
    slope: '-1/(u^2*sqrt(1 - 1/u^2))',
    said: 'arcocosecante',
    latex: '\\operatorname{arccsc}',
  },
  sinh: {
    also: 'senh',
    real: Math.sinh,
    complex: (z) => z.sinh(),
    slope: 'cosh(u)',
    said: 'seno hiperbólico',
    latex: '\\sinh',
  },
  cosh: {
    real: Math.cosh,
    complex: (z) => z.cosh(),
    slope: 'sinh(u)',
    said: 'coseno hiperbólico',
    latex: '\\cosh',
  },
  tanh: {
    also: 'tgh',
    real: Math.tanh,
    complex: (z) => z.tanh(),
    slope: '1/cosh(u)^2',
    said: 'tangente hiperbólica',
    latex: '\\tanh',
  },
  coth: {
    also: 'cotgh cotanh',
    real: (x) => 1 / Math.tanh(x),
    complex: (z) => z.tanh().inv(),
    slope: '-1/sinh(u)^2',
    said: 'cotangente hiperbólica',
    latex: '\\coth',
  },
  sech: {
    real: (x) => 1 / Math.cosh(x),
    complex: (z) => z.cosh().inv(),
    slope: '-sinh(u)/cosh(u)^2',
    said: 'secante hiperbólica',
    latex: '\\operatorname{sech}',
  },
  csch: {
    also: 'cosech',
    real: (x) => 1 / Math.sinh(x),
    complex: (z) => z.sinh().inv(),
    slope: '-cosh(u)/sinh(u)^2',
    said: 'cosecante hiperbólica',
    latex: '\\operatorname{csch}',
  },
  asinh: {
    also: `${after('ar arc arg', 'sinh senh')} asenh argsh`,
    real: Math.asinh,
    complex: (z) => z.asinh(),
    slope: '(u^2 + 1)^(-1/2)',
    said: 'argumento seno hiperbólico',
    latex: '\\operatorname{arsinh}',
  },
  acosh: {
    also: `${after('ar arc arg', 'cosh')} argch`,
    isPartial: true,
    real: Math.acosh,
    complex: (z) => z.acosh(),
    slope: '(u^2 - 1)^(-1/2)',
    said: 'argumento coseno hiperbólico',
    latex: '\\operatorname{arcosh}',
  },
  atanh: {
    also: `${after('ar arc arg', 'tanh tgh')} argth`,
    isPartial: true,
    real: Math.atanh,
    complex: (z) => z.atanh(),
    slope: '1/(1 - u^2)',
    said: 'argumento tangente hiperbólica',
    latex: '\\operatorname{artanh}',
  },
  acoth: {
    also: after('ar arc arg', 'coth cotgh cotanh'),
    isPartial: true,
    real: (x) => Math.atanh(1 / x),
    complex: ofReciprocal((z) => z.atanh(), complex(0, Math.PI / 2)),
    slope: '1/(1 - u^2)',
    said: 'argumento cotangente hiperbólica',
    latex: '\\operatorname{arcoth}',
  },
  asech: {
    also: after('ar arc arg', 'sech'),
    isPartial: true,
    real: (x) => Math.acosh(1 / x),
    complex: ofReciprocal((z) => z.acosh(), INFINITE),
    slope: '-1/(u*sqrt(1 - u^2))',
    said: 'argumento secante hiperbólica',
    latex: '\\operatorname{arsech}',
  },
  acsch: {
    also: after('ar arc arg', 'csch cosech'),
    real: (x) => Math.asinh(1 / x),
    complex: ofReciprocal((z) => z.asinh(), INFINITE),
    slope: '-1/(u^2*sqrt(1 + 1/u^2))',
    said: 'argumento cosecante hiperbólica',
    latex: '\\operatorname{arcsch}',
  },
  sqrt: {
    also: 'raiz raíz',
    isPartial: true,
    real: Math.sqrt,
    complex: (z) => z.sqrt(),
    slope: '1/(2*sqrt(u))',
    said: 'raíz',
  },
  cbrt: {
    real: Math.cbrt,
    slope: '1/(3*cbrt(u)^2)',
    said: 'raíz cúbica',
  },
  exp: { real: Math.exp, complex: (z) => z.exp(), slope: 'exp(u)', said: 'exponencial', latex: '\\exp' },
  ln: {
    isPartial: true,
    real: Math.log,
    complex: (z) => z.log(),
    slope: '1/u',
    said: 'logaritmo neperiano',
    latex: '\\ln',
  },
  log10: {
    isPartial: true,
    real: Math.log10,
    complex: (z) => (z.im === 0 && z.re > 0 ? complex(Math.log10(z.re)) : z.log().scale(Math.LOG10E)),
    slope: '1/(u*ln(10))',
    said: 'logaritmo',
  },
  log2: {
    isPartial: true,
    real: Math.log2,
    complex: (z) => (z.im === 0 && z.re > 0 ? complex(Math.log2(z.re)) : z.log().scale(Math.LOG2E)),
    slope: '1/(u*ln(2))',
    said: 'logaritmo en base dos',
  },
  abs: {
    also: 'Abs',
    isExact: true,
    real: Math.abs,
    complex: (z) => complex(z.abs()),
    said: 'valor absoluto',
  },
  sign: {
    also: 'sgn',
    isExact: true,
    real: Math.sign,
    complex: (z) => complex(Math.sign(z.re)),
    said: 'signo',
  },
  floor: { also: 'Ent ENT', isExact: true, real: toWhole(Math.floor), said: 'parte entera' },
  ceil: { also: 'ceiling', isExact: true, real: toWhole(Math.ceil), said: 'parte entera por exceso' },
  fix: { isExact: true, real: toWhole(Math.trunc) },
  round: {
    takes: [1, 2],
    isExact: true,
    real: (x, places = 0) => Math.sign(x) * shifted(Math.round(shifted(Math.abs(x), places)), -places),
  },
  erf: { slope: '2/sqrt(pi)*exp(-u^2)', said: 'función error' },
  factorial: { isExact: true },
  /** Of one number it is natural here, as in the expression library; a reader says log10 where it is decimal. */
  log: {
    takes: [1, 2],
    isPartial: true,
    real: logarithm,
    complex: (z, base) => (base ? z.log().div(base.log()) : z.log()),
    formula: 'ln(u)/ln(v)',
    said: 'logaritmo',
    latex: '\\log',
  },
  nthRoot: { also: 'root', takes: [2, 2], complex: (z, n) => z.pow(n!.inv()), formula: 'u^(1/v)' },
  atan2: {
    takes: [2, 2],
    angle: 'given',
    real: Math.atan2,
    complex: (y, x) => complex(complex(x!.re, y.re).arg()),
  },
  hypot: { takes: [1, Infinity], real: Math.hypot, formula: 'sqrt(u^2 + v^2)' },
  max: {
    also: 'Max',
    takes: [1, Infinity],
    isExact: true,
    real: Math.max,
    complex: (...numbers) => complex(Math.max(...numbers.map(({ re }) => re))),
    formula: '(u + v + abs(u - v))/2',
    said: 'máximo',
    latex: '\\max',
  },
  min: {
    also: 'Min',
    takes: [1, Infinity],
    isExact: true,
    real: Math.min,
    complex: (...numbers) => complex(Math.min(...numbers.map(({ re }) => re))),
    formula: '(u + v - abs(u - v))/2',
    said: 'mínimo',
    latex: '\\min',
  },
  mod: {
    takes: [2, 2],
    isExact: true,
    real: (a, b) => (b === 0 ? Number.NaN : a - b * Math.floor(a / b)),
    formula: 'u - v*floor(u/v)',
  },
  gcd: { also: 'mcd', takes: [2, Infinity], isExact: true, said: 'máximo común divisor' },
  lcm: { also: 'mcm', takes: [2, Infinity], isExact: true, said: 'mínimo común múltiplo' },
  nCr: { also: 'combinations binomial', takes: [2, 2], isExact: true },
  nPr: { also: 'permutations', takes: [2, 2], isExact: true },
} satisfies Record<string, NumberFunction>

export type NumberFunctionName = keyof typeof NUMBER_FUNCTIONS

const rows: readonly (readonly [string, NumberFunction])[] = Object.entries(NUMBER_FUNCTIONS)

/** Those of which the table says this. */
export const functionsWith = (has: (row: NumberFunction) => unknown): string[] =>
  rows.filter(([, row]) => has(row)).map(([name]) => name)

/** What the table says of each function that has it. */
export const eachFunction = <Key extends keyof NumberFunction>(key: Key) =>
  new Map<string, NonNullable<NumberFunction[Key]>>(
    rows.flatMap(([name, row]) => (row[key] ? [[name, row[key]] as const] : [])),
  )

/** A function's name, and all others that people give it. */
export const spellingsOf = (name: string): string[] => [
  name,
  ...(eachFunction('also').get(name)?.split(' ') ?? []),
]

const nameOf = new Map(
  rows.flatMap(([name]) => spellingsOf(name).map((spelling) => [spelling, name] as const)),
)

/** The fewest and the most numbers that it takes, if it is a function of numbers. */
export function numbersTakenBy(name: string): readonly [fewest: number, most: number] | undefined {
  const row = functionNamed(name)
  return row && (row.takes ?? [1, 1])
}

/** The row of a function, by any of its names. */
export const functionNamed = (spelling: string): NumberFunction | undefined =>
  (NUMBER_FUNCTIONS as Readonly<Record<string, NumberFunction>>)[nameOf.get(spelling) ?? '']
