/*
 * Writes a call from the calculator's language as a Python expression, given arguments that are
 * already fragments of Python. `translateCall` tries the functions known to the context, then the
 * set signs, then lists entry by entry, and then the table `RULES`; what is left becomes a plain
 * call with a note. Each fragment carries a kind, which picks the Python form, and a level, which
 * decides on brackets. Modules and helper functions are requested through `context.use` and
 * `supported` along the way, so building a fragment also changes what the context has gathered.
 */
import { functionAliases } from '../../../engines/tree/names.ts'
import { SET_SIGNS } from '../language/set-notation.ts'
import { normalizeText } from '../language/values.ts'
import {
  atLevel,
  binary,
  called,
  type Fragment,
  fragment,
  isList,
  type Kind,
  Level,
  mergeKinds,
  numberFragment,
  pythonName,
  supported,
  type Translation,
  whole,
} from './fragment.ts'
import { entries, forEachEntry, listOperation } from './lists.ts'
import type { Need } from './support.ts'

/** A call whose arguments are translated already. */
export function translateCall(typed: string, args: Fragment[], context: Translation): Fragment {
  // Asked first, so a name that the context has a result for is called as typed, even if a rule
  // below has the same name.
  const own = context.resultOf(typed, args)
  if (own) return called(pythonName(typed), args, own)
  // `log` with one argument is the decimal logarithm. With two it keeps its name and reaches the
  // rule that passes the base to `math.log`.
  const name = typed === 'log' && args.length === 1 ? 'log10' : (functionAliases.get(typed) ?? typed)
  let [a, b] = args as [Fragment, Fragment]
  const sign = SET_SIGNS.get(name)
  if (sign && b) {
    if (name === 'tvIn' || name === 'tvNotin') [a, b] = comparableTexts(a, b, context)
    // The operands get brackets as in a product, but the result is marked `Level.sets`, so the
    // expression around it decides on brackets by that level.
    if (sign.precedence > 1) return { ...binary(a, sign.python, b, Level.product, 'set'), level: Level.sets }
    // Python has no sign for «not a subset», so that relation is written as the positive one with
    // `not` before it.
    const relation = binary(a, sign.python, entries(b), Level.comparison, 'bool')
    return name === 'tvNsubset' ? fragment(`not ${relation.text}`, 'bool', Level.not) : relation
  }
  // The other arguments go along to each entry, so rounding a list to 2 digits rounds every entry
  // to 2. `abs` is not in this pattern, because on a list it means the norm or the determinant.
  if (a && isList(a) && /^(?:floor|ceil|fix|round|factorial|sign|re|im|conj)$/.test(name))
    return forEachEntry(a, (entry) => translateCall(name, [entry, ...args.slice(1)], context))
  // `hasOwn` keeps a name such as `constructor` from finding what every object inherits.
  const rule = Object.hasOwn(RULES, name) ? RULES[name]! : null
  // The parameters of a rule after the first are the arguments that it cannot do without.
  const translated = rule && args.length >= rule.length - 1 && rule(context, ...args)
  // Too few arguments give false and a rule that declines gives null; both go on to the note and
  // the plain call.
  if (translated) return translated
  context.note(
    `«${typed}» no es una función de Python: escríbela también (def ${pythonName(typed)}(…): …) o búscala en un módulo.`,
  )
  return called(pythonName(typed), args)
}

/** A text as the calculator compares it. */
export function normalized(text: Fragment, context: Translation): Fragment {
  // A plain literal is normalized here and now. Other texts are known only when the program runs,
  // so they are wrapped in `normaliza`, which has to be requested.
  if (isPlainText(text)) return fragment(normalizeText(text.text), 'text')
  context.use('normaliza')
  return called('normaliza', [text], 'text')
}

/**
 * No inner quote and no backslash, so the source text can be normalized as it stands without
 * touching an escape. An f-string does not match, as it starts with `f`.
 */
export const isPlainText = ({ text }: Fragment) => /^"[^"\\]*"$/.test(text)

/** A text and the set or list that it may be in. */
function comparableTexts(a: Fragment, b: Fragment, context: Translation): [Fragment, Fragment] {
  // For `{"a", "b"}` the whole source is normalized in one go. Otherwise a text is looked up in a
  // set built at run time, `{normaliza(t) for t in v}`.
  const isOfTexts = /^[{[]"[^"\\]*"(?:, "[^"\\]*")*[}\]]$/.test(b.text)
  if (isOfTexts) return [normalized(a, context), { ...b, text: normalizeText(b.text) }]
  if (a.kind !== 'text') return [a, b]
  const each = normalized(fragment('t'), context).text
  return [normalized(a, context), fragment(`{${each} for t in ${b.text}}`, 'set')]
}

/** An angle in degrees, in the program's unit. */
export function fromDegrees(angle: Fragment, context: Translation): Fragment {
  if (context.angle === 'rad') return fromModule(context, 'math.radians', [angle])
  // The remaining unit has ten parts to nine degrees: 90 becomes 90 * 10 / 9 = 100.
  return context.angle === 'deg' ? angle : scaled(angle, 10, 9)
}

function remainder(a: Fragment, b: Fragment, context: Translation): Fragment {
  // Looks for a decimal written out in the divisor; a variable that holds one gives no note.
  if (/\d\.\d/.test(b.text))
    context.note(
      'En un resto, la calculadora perdona el error de redondeo (0.3 mod 0.1 = 0); Python no (da 0.0999…).',
    )
  return binary(a, '%', b, Level.product, numericKind(a, b))
}

/** The kind of a sum or product. */
export function numericKind(a: Fragment, b: Fragment): Kind {
  // Complex wins over `num`, and `num` over an unknown kind. The result is `int` only if both
  // sides are, so `int` with `?` stays `?`.
  const kinds = [a.kind, b.kind]
  return kinds.includes('complex')
    ? 'complex'
    : kinds.includes('num')
      ? 'num'
      : a.kind === 'int' && b.kind === 'int'
        ? 'int'
        : '?'
}

/**
 * Null means that the rule does not fit these arguments. `translateCall` reads the number of
 * declared parameters, so optional arguments must be taken as a rest parameter to stay out of that
 * count.
 */
type Rule = (context: Translation, ...args: Fragment[]) => Fragment | null

function fromModule(context: Translation, name: string, args: Fragment[], kind: Kind = 'num'): Fragment {
  // The part before the dot is the module to import: `cmath.rect` requests `cmath`.
  context.use(name.split('.')[0]! as Need)
  return called(name, args, kind)
}

/** Only `det` and `inv`: the stand-in for NumPy, which some installations have in its place, lacks the rest. */
function fromLinalg(context: Translation, name: 'det' | 'inv', m: Fragment): string {
  context.use('numpy')
  return called(`np.linalg.${name}`, [m]).text
}

const ONE = numberFragment(1)
const atom = (x: Fragment) => atLevel(x, Level.atom)
const inverse = (x: Fragment) => binary(ONE, '/', x, Level.product, 'num')
/**
 * Multiplies before dividing, so 100 * 9 / 10 gives exactly 90.
 */
const scaled = (x: Fragment, by: number, over: number) =>
  binary(
    binary(x, '*', numberFragment(by), Level.product, 'num'),
    '/',
    numberFragment(over),
    Level.product,
    'num',
  )

const toRadians = (context: Translation, x: Fragment) =>
  context.angle === 'rad'
    ? x
    : fromModule(context, 'math.radians', [context.angle === 'deg' ? x : scaled(x, 9, 10)])

function fromRadians(context: Translation, x: Fragment): Fragment {
  // Radians return at once and request no module. Past this point `fromDegrees` can only pass the
  // degrees on or scale them.
  if (context.angle === 'rad') return x
  return fromDegrees(fromModule(context, 'math.degrees', [x]), context)
}

/** A function of the math module, or of cmath for a complex number. */
const analytic = (context: Translation, name: string, x: Fragment) =>
  x.kind === 'complex'
    ? fromModule(context, `cmath.${name}`, [x], 'complex')
    : fromModule(context, `math.${name}`, [x])

/** The data of a function that takes one list or several values. */
const data = (args: Fragment[]) =>
  args.length === 1 && !/^(?:int|num)$/.test(args[0]!.kind)
    ? entries(args[0]!)
    : fragment(
        `[${args.map((arg) => (isList(arg) ? `*${atom(entries(arg))}` : arg.text)).join(', ')}]`,
        'list',
      )

/**
 * `math.hypot` takes separate coordinates, so a single list is unpacked with an asterisk.
 */
const hypot: Rule = (context, ...args) =>
  fromModule(context, 'math.hypot', args.length === 1 ? [fragment(`*${atom(data(args))}`)] : args)

/**
 * Makes one rule for each word. `ln:log` files the rule under `ln` and hands `log` to `make`; a
 * word without a colon serves as both.
 */
const rulesFor = (names: string, make: (name: string, python: string) => Rule) =>
  Object.fromEntries(
    names.split(' ').map((pair) => {
      const [name = '', python = name] = pair.split(':')
      return [name, make(name, python)]
    }),
  )

/**
 * The keys are names after aliases are resolved. Rules look up other rules only when they are
 * called, so the order of the entries does not matter for that. `csc` inverts the result of `sin`,
 * while `acsc` inverts the argument before `asin`.
 */
const RULES: Record<string, Rule> = {
  ...rulesFor('sin cos tan', (name) => (context, x) => analytic(context, name, toRadians(context, x))),
  ...rulesFor(
    'csc:sin sec:cos cot:tan csch:sinh sech:cosh coth:tanh',
    (_, of) => (context, x) => inverse(RULES[of]!(context, x)!),
  ),
  ...rulesFor('asin acos atan', (name) => (context, x) => fromRadians(context, analytic(context, name, x))),
  ...rulesFor(
    'acsc:asin asec:acos acot:atan acsch:asinh asech:acosh acoth:atanh',
    (_, of) => (context, x) => RULES[of]!(context, inverse(x)),
  ),
  ...rulesFor(
    'sinh cosh tanh asinh acosh atanh cbrt exp ln:log log10 log2 erf gamma',
    (_, python) => (context, x) => analytic(context, python, x),
  ),
  ...rulesFor('floor ceil fix:trunc', (_, python) => (context, x) => {
    // Only a decimal visible in the source brings the note.
    if (/\d\.\d/.test(x.text))
      context.note(
        'Al quitar decimales, la calculadora perdona el error de redondeo (floor(0.3/0.1) = 3); Python no (da 2).',
      )
    return fromModule(context, `math.${python}`, [x], 'int')
  }),
  ...rulesFor(
    'gcd lcm nCr:comb nPr:perm',
    (_, python) =>
      (context, ...args) =>
        fromModule(
          context,
          `math.${python}`,
          args.some(isList) ? [fragment(`*${atom(data(args))}`)] : args.map(whole),
          'int',
        ),
  ),
  ...rulesFor(
    'mean median std:stdev variance',
    (_, python) =>
      (context, ...args) =>
        fromModule(context, `statistics.${python}`, [data(args)]),
  ),
  ...rulesFor(
    'max min',
    (name) =>
      (_, ...args) =>
        args.length === 1 || args.some(isList)
          ? called(name, [data(args)])
          : called(name, args, args.map(({ kind }) => kind).reduce(mergeKinds, '?')),
  ),
  ...rulesFor('cardinal filas rows', () => (_, x) => called('len', [x], 'int')),
  ...rulesFor(
    'columnas cols',
    () => (_, m) => (m.kind === 'list' ? ONE : fragment(`len(${atom(m)}[0])`, 'int')),
  ),
  ...rulesFor(
    'longitud length',
    () => (_, x) =>
      x.kind === 'matrix'
        ? fragment(`len(${x.text}) * len(${atom(x)}[0])`, 'int', Level.product)
        : called('len', [x], 'int'),
  ),
  ...rulesFor(
    're:real im:imag',
    (_, part) => (_context, z) =>
      fragment(`${/^\d+$/.test(z.text) ? `(${z.text})` : atom(z)}.${part}`, 'num'),
  ),
  ...rulesFor('zeros:0 ones:1', (_, value) => (_context, rows, ...[columns]) => {
    const row = (length: Fragment) =>
      binary(fragment(`[${value}]`), '*', whole(length), Level.product, 'list')
    // The comprehension builds a new list for each row. Multiplying the outer list would repeat
    // one and the same row, and a change in one would show in all. `columns` comes from a rest
    // parameter, so `zeros(3)` is accepted as well.
    return columns
      ? fragment(`[${row(columns).text} for _ in range(${whole(rows).text})]`, 'matrix')
      : row(rows)
  }),
  sqrt(context, x) {
    // For a written number the sign is visible: −4 goes to `cmath.sqrt` and 4 to `math.sqrt`.
    const isNumeral = /^-?[\d.]+$/.test(x.text)
    if (isNumeral || x.kind === 'complex')
      return analytic(context, 'sqrt', x.text.startsWith('-') ? { ...x, kind: 'complex' } : x)
    if (context.isComplex) return supported(context, 'raiz2', [x], 'num')
    // Any minus sign in the text brings the note, as in `n - 1`, since the value is not known
    // here.
    if (x.text.includes('-'))
      context.note(
        'La raíz de un número negativo es imaginaria en la calculadora; en Python, math.sqrt() da un error.',
      )
    return analytic(context, 'sqrt', x)
  },
  // In Python `{}` is an empty dictionary, so the empty set has to be `set()`.
  tvSet: (_, ...items) =>
    fragment(items.length ? `{${items.map(({ text }) => text).join(', ')}}` : 'set()', 'set'),
  // `range` leaves out its end, hence the + 1: from 2 to 5 is `set(range(2, 5 + 1))`.
  tvSetRange: (_, a, b) =>
    fragment(`set(range(${whole(a).text}, ${atLevel(whole(b), Level.sum)} + 1))`, 'set'),
  tvPolar: (context, r, angle) =>
    fromModule(context, 'cmath.rect', [r, toRadians(context, angle)], 'complex'),
  cis: (context, angle) => RULES.tvPolar!(context, ONE, angle),
  atan2: (context, y, x) => fromRadians(context, fromModule(context, 'math.atan2', [y, x])),
  arg: (context, z) => fromRadians(context, fromModule(context, 'cmath.phase', [z])),
  log: (context, x, base) => fromModule(context, 'math.log', [x, base]),
  // `math.factorial` refuses fractions. For a written decimal, n! is gamma(n + 1), so 0.5 becomes
  // `math.gamma(0.5 + 1)`.
  factorial: (context, n) =>
    /^\d*\.\d+$/.test(n.text)
      ? fromModule(context, 'math.gamma', [binary(n, '+', ONE, Level.sum, 'num')])
      : fromModule(context, 'math.factorial', [whole(n)], 'int'),
  // `listOperation` has the first say; its null leaves the plain remainder of two numbers.
  mod: (context, a, b) => listOperation('mod', [a, b], context) ?? remainder(a, b, context),
  size: (_, m) => fragment(`[len(${m.text})${m.kind === 'matrix' ? `, len(${atom(m)}[0])` : ''}]`, 'list'),
  // The meaning follows the kind: the number of elements for a set, the norm for a list, the
  // determinant for a matrix. The absolute value of a complex number is real, hence `num`.
  abs(context, x) {
    if (x.kind === 'set') return called('len', [x], 'int')
    if (isList(x)) return RULES[x.kind === 'list' ? 'norm' : 'det']!(context, x)
    return called('abs', [x], x.kind === 'complex' ? 'num' : x.kind)
  },
  // Goes through a helper and not Python's `round`, which takes ties to the even side:
  // `round(2.5)` is 2.
  round: (context, x, ...digits) =>
    supported(context, 'redondea', [x, ...digits.map(whole)], digits.length ? 'num' : 'int'),
  sum: (_, ...args) => called('sum', [data(args)]),
  prod: (context, ...args) => fromModule(context, 'math.prod', [data(args)], '?'),
  // `multimode` gives all the values that tie, in order of appearance; sorting makes 2, 2, 1, 1
  // come out as `[1, 2]`.
  mode: (context, ...args) =>
    called('sorted', [fromModule(context, 'statistics.multimode', [data(args)])], 'list'),
  texto: (_, x) => called('str', [x], 'text'),
  complex: (_, re, im) => called('complex', [re, im], 'complex'),
  nthRoot: (context, ...args) => supported(context, 'raizn', args, 'num'),
  // Python subtracts truth values as 1 and 0: for −3 it is 0 − 1 = −1, and for 0 it is 0.
  sign: (_, x) =>
    fragment(`(${atLevel(x, Level.sum)} > 0) - (${atLevel(x, Level.sum)} < 0)`, 'int', Level.sum),
  // Python reads `5.` as the start of a decimal, so `5.conjugate()` would not parse; bare digits
  // get brackets.
  conj: (_, z) => fragment(`${/^\d+$/.test(z.text) ? `(${z.text})` : atom(z)}.conjugate()`, 'complex'),
  // `zip` yields tuples, and `list` turns them back into rows that can be changed.
  transpose: (_, m) =>
    m.kind === 'list' ? m : fragment(`[list(fila) for fila in zip(*${atom(m)})]`, 'matrix'),
  dot: (_, u, v) => fragment(`sum(a * b for a, b in zip(${entries(u).text}, ${entries(v).text}))`),
  // With several arguments it declines, and `translateCall` writes the plain call with its note.
  norm: (context, ...args) => (args.length === 1 ? hypot(context, ...args) : null),
  hypot,
  det: (context, m) => fragment(`float(${fromLinalg(context, 'det', m)})`, 'num'),
  // `tolist` brings the NumPy array back to nested lists, the form that the other rules index and
  // walk.
  inv: (context, m) => fragment(`${fromLinalg(context, 'inv', m)}.tolist()`, 'matrix'),
  trace: (_, m) => fragment(`sum(fila[k] for k, fila in enumerate(${m.text}))`),
  // A flat list is wrapped so that the helper gets a matrix of one row.
  rank: (context, m) =>
    supported(context, 'rango_matriz', [m.kind === 'list' ? fragment(`[${m.text}]`) : m], 'int'),
  cross: (context, u, v) => supported(context, 'vectorial', [entries(u), entries(v)], 'list'),
  identity: (context, n) => supported(context, 'identidad', [whole(n)], 'matrix'),
  // No argument draws from 0 to 1, one draws from 0 to it, and two draw between them.
  random: (context, ...args) =>
    fromModule(
      context,
      args.length ? 'random.uniform' : 'random.random',
      args.length === 1 ? [numberFragment(0), ...args] : args,
    ),
  randomInt: (context, ...args) => fromModule(context, 'random.randrange', args.map(whole), 'int'),
}
