// npm run check:equations -- --seed 7 --count 5000: solves equations and inequations whose solutions are known, and lists
// the wrong answers, the shortest equation first. For whoever has changed how equations are solved.
//
// They are made from their solutions, as textbooks do: sen²x = sen x from sen x = 0 and sen x = 1.
import { installPackages, readCall, root } from './setup.mjs'
import { openSources } from './sources.mjs'

const { seed, count } = readCall({ seed: 1, count: 3000 })

const { PI, SQRT1_2, abs, acos, asin, atan, cos, exp, log, log2, sin, sqrt, tan } = Math

const EXACT = { 'sqrt(2)/2': SQRT1_2, 'sqrt(3)/2': sqrt(3) / 2, 'sqrt(3)': sqrt(3), '1/3': 1 / 3 }
const SINES = [0, 1, -1, 0.5, -0.5, 'sqrt(2)/2', 'sqrt(3)/2']

/** A function u, where it has the value r, and the values for which textbooks ask that. */
const FUNCTIONS = {
  'sen(…)': [sin, (r) => turned(asin(r), PI - asin(r)), SINES],
  'cos(…)': [cos, (r) => turned(acos(r), -acos(r)), SINES],
  'tan(…)': [tan, (r) => turned(atan(r), PI + atan(r)), [0, 1, -1, 2, 'sqrt(3)']],
  '(…)': [(x) => x, (r) => [r], [0, 1, -1, 2, -2, 3, 0.5, -1.5, 4, 0.2, '1/3']],
  '(…)^2': [(x) => x * x, (r) => [sqrt(r), -sqrt(r)], [0, 1, 4, 2, 9, 0.25, -1, 3]],
  'e^(…)': [exp, (r) => [log(r)], [1, 2, 3, 0.5, -1, 5]],
  '2^(…)': [(x) => 2 ** x, (r) => [log2(r)], [1, 2, 4, 8, 0.5, -1, 3]],
  'ln(…)': [log, (r) => [exp(r)], [0, 1, 2, -1, 0.5]],
  'sqrt(…)': [sqrt, (r) => (r < 0 ? [] : [r * r]), [0, 1, 2, 3, 0.5, -1]],
  'abs(…)': [abs, (r) => (r < 0 ? [] : [r, -r]), [0, 1, 2, 3, -1]],
}
const ARGUMENTS = { x: 1, '2x': 2, '3x': 3, 'x/2': 0.5 }

installPackages()
const { load, close } = await openSources(root)
const { readRelation, solveRelation } = await load('src/apps/trig/equations/free.ts')
const { seededRandom } = await load('src/domain/statistics/sampling/seeded-random.ts')
const random = seededRandom(seed)
const pick = (list) => list[Math.floor(random() * list.length)]

const wrong = []
let undecided = 0
for (let made = 0; made < count; made++) {
  const { text, sign, lo, hi, solutions, difference } = makeRelation()
  const relation = readRelation(text)
  const { pieces, complete } = relation.ok ? solveRelation(relation, lo, hi) : { pieces: [], complete: true }
  const ends = [lo, ...solutions, hi]
  const between = ends.slice(1).map((to, at) => to - 0.4142 * (to - ends[at]))
  const isTrue = (x) => (sign[0] === '<' ? difference(x) < 0 : sign[0] === '>' && difference(x) > 0)
  const isRight =
    (sign !== '=' || pieces.length === solutions.length) &&
    solutions.every((x) => holds(pieces, x) === sign.includes('=')) &&
    between.every((x) => solutions.some((end) => isNear(end, x)) || holds(pieces, x) === isTrue(x))
  if (isRight) continue
  if (complete) wrong.push({ text, lo, hi, solutions, said: relation.error ?? pieces.map(show).join('  ') })
  else undecided++
}
await close()

console.log(
  `${count} equations: ${wrong.length} solved wrongly, ${undecided} left undecided, as the answer says`,
)
wrong.sort((a, b) => a.text.length - b.text.length)
for (const { text, lo, hi, solutions, said } of wrong.slice(0, 40)) {
  console.log(`\n${text}   from ${short(lo)} to ${short(hi)}\n  says ${said || 'none'}`)
  console.log(`  the sides are equal at ${solutions.map(short).join('  ') || 'no place'}`)
}
process.exit(wrong.length ? 1 : 0)

/** On an interval, with those of its solutions that lie there. */
function makeRelation() {
  const sign = pick(['=', '=', '<', '<=', '>', '>='])
  const [lo, hi] = [pick([-10, -5, -PI, 0, 0, 0]), pick([PI, 5, 2 * PI, 10, 4 * PI])]
  const { text, roots, difference } = random() < 0.3 ? makeProduct(sign) : makePolynomial(sign)
  const solutions = roots
    .filter((x) => x > lo - 1e-9 && x < hi + 1e-9)
    .sort((a, b) => a - b)
    .filter((x, at, all) => !(x - all[at - 1] < 1e-6))
  return { text, sign, lo, hi, solutions, difference }
}

/** Factors of different functions, some of them squared: cos x·(1 − sen x) = 0 has a threefold root. */
function makeProduct(sign) {
  const factors = Array.from({ length: pick([2, 2, 3]) }, () => {
    const [pattern, [u, solve, values]] = pick(Object.entries(FUNCTIONS))
    const [argument, factor] = pick(Object.entries(ARGUMENTS))
    const [written, power] = [pick(values), pick([1, 1, 1, 2])]
    const r = EXACT[written] ?? written
    return {
      text: `(${pattern.replace('…', argument)}-(${written}))^${power}`,
      roots: solve(r).map((x) => x / factor),
      // No double is π/2, where the tangent has no value.
      hasValue: (x) => Number.isFinite(u(factor * x)) && (u !== tan || abs(tan(factor * x)) < 1e9),
      difference: (x) => (u(factor * x) - r) ** power,
    }
  })
  return {
    text: `${factors.map(({ text }) => text).join('*')} ${sign} 0`,
    roots: factors.flatMap(({ roots }) => roots).filter((x) => factors.every(({ hasValue }) => hasValue(x))),
    difference: (x) => factors.reduce((product, factor) => product * factor.difference(x), 1),
  }
}

/** A polynomial in u with some chosen roots, written in factors or expanded, with terms on one side or on both. */
function makePolynomial(sign) {
  const [pattern, [u, solve, values]] = pick(Object.entries(FUNCTIONS))
  const [argument, factor] = pick(Object.entries(ARGUMENTS))
  const written = Array.from({ length: pick([1, 2, 2, 2, 3]) }, () => pick(values))
  if (random() < 0.25) written[1] &&= written[0]
  // A triple root can't be told to more than five digits from values of the function.
  if (written.length === 3 && new Set(written).size === 1) return makePolynomial(sign)
  const roots = written.map((r) => EXACT[r] ?? r)
  const lead = pick([1, 1, 1, 2, 3, -1, 5])
  const inner = pattern.replace('…', argument)
  // Rounded coefficients would have other solutions, or none.
  const isExact = written.some((r) => r in EXACT)
  const factors = `${lead}${written.map((r) => `*(${inner}-(${r}))`).join('')} ${sign} 0`
  return {
    text: isExact || random() < 0.3 ? factors : expanded(inner, lead, roots).join(` ${sign} `),
    roots: roots.flatMap(solve).map((x) => x / factor),
    difference: (x) => roots.reduce((product, r) => product * (u(factor * x) - r), lead),
  }
}

/** Both sides, in powers of the inner function. */
function expanded(inner, lead, roots) {
  let coefficients = [lead]
  for (const r of roots)
    coefficients = [...coefficients, 0].map((c, at) => c - r * (coefficients[at - 1] ?? 0))
  const powers = ['', `*${inner}`, `*(${inner})^2`, `*(${inner})^3`]
  const terms = coefficients.map((c, at) => [Number(c.toPrecision(12)), powers[roots.length - at]])
  const cut = 1 + Math.floor(random() * roots.length)
  const sum = (terms) => terms.flatMap(([c, power]) => (c ? `(${c})${power}` : [])).join('+') || '0'
  return [sum(terms.slice(0, cut)), sum(terms.slice(cut).map(([c, power]) => [-c, power]))]
}

function turned(...angles) {
  return Array.from({ length: 41 }, (_, at) => angles.map((angle) => angle + (at - 20) * 2 * PI)).flat()
}

function isNear(end, x) {
  return abs(end - x) < 1e-5 * Math.max(1, abs(x))
}

/** A number that an end can't be told from is that end. */
function holds(pieces, x) {
  return pieces.some(({ from, to, hasFrom, hasTo }) =>
    isNear(from, x) ? hasFrom : isNear(to, x) ? hasTo : from < x && x < to,
  )
}

function short(x) {
  return String(Number(x.toPrecision(7)))
}

function show({ from, to, hasFrom, hasTo }) {
  return from === to ? short(from) : `${hasFrom ? '[' : '('}${short(from)}; ${short(to)}${hasTo ? ']' : ')'}`
}
