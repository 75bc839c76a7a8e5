/*
 * Works out what a conic is from its six coefficients, with its measures, its lines and points,
 * and the steps that explain them. Two invariants choose the path: `disc` separates conics with a
 * centre from those without, and `det` separates curves from degenerate cases. The axes are turned
 * first to lose the xy term, and both paths work with the turned coefficients. classifyConic then
 * joins their findings, adds the line equations as rows and traces the curve if there is a shape.
 */
import type { StepRecord } from '../../engines/engine.ts'
import { asOperand } from '../../engines/text/write-number.ts'
import { netSum } from './cancellation.ts'
import { type ConicShape, placeOn, traceConic } from './conic-shape.ts'
import {
  exactLatex as e,
  equalsDegreesLatex,
  exactAndDecimalLatex,
  overLatex,
  placeLatex,
  polynomialLatex,
  signLatex,
} from './coordinate-latex.ts'
import { type LineABC, lineAlong, lineLatex, type Refusal } from './lines.ts'
import type { Point } from './points.ts'

/** A·x² + B·xy + C·y² + D·x + E·y + F = 0. */
export interface GeneralConic {
  A: number
  B: number
  C: number
  D: number
  E: number
  F: number
}

export interface ClassifiedConic {
  ok: true
  q: GeneralConic
  type: ConicName
  disc: number
  /** By how much the axes turn to lose the xy term, in radians. */
  theta: number
  /** Its reduced equation, in x′ and y′ when the axes have turned. */
  canonical: string
  elements: [label: string, latex: string][]
  points: { p: Point; label: ConicPointName }[]
  lines: (LineABC & { label: ConicLineName })[]
  /** Absent when the conic is lines, a point or nothing. */
  shape?: ConicShape
  curves: Point[][]
  steps: StepRecord[]
}

export type ConicAnalysis = ClassifiedConic | Refusal

// Shown as they stand here, and told apart by them: whoever rewords one is led to every place that asks for it.
type ConicName =
  | 'Circunferencia'
  | 'Elipse'
  | 'Hipérbola'
  | 'Parábola'
  | 'Punto (elipse degenerada)'
  | 'Elipse imaginaria (sin puntos reales)'
  | 'Par de rectas que se cortan'
  | 'Par de rectas paralelas'
  | 'Recta doble'
  | 'Sin puntos reales (rectas imaginarias)'
/**
 * F, V and B are points of ellipses and hyperbolas; Foco and Vértice are those of a parabola.
 */
export type ConicPointName = 'F' | 'V' | 'B' | 'Foco' | 'Vértice' | 'Centro'
export type ConicLineName = 'Directriz' | 'Asíntota' | 'Eje' | 'Recta' | `Recta ${number}`

/** What a conic is, with its elements and the steps that show it. Its two invariants decide both, at any scale. */
export function classifyConic(q: GeneralConic): ConicAnalysis {
  const { A, B, C, D, E, F } = q
  const sizes = [A, B, C, D, E, F].map(Math.abs)
  if (!sizes.every(Number.isFinite)) return { ok: false, error: 'Los seis coeficientes deben ser números.' }
  if (!A && !B && !C)
    return { ok: false, error: 'No hay términos de segundo grado: es una recta, no una cónica.' }
  // The determinant multiplies three coefficients at a time. Within these bounds such a product
  // stays between about 1e-270 and 1e270, which a double holds without overflowing or vanishing. A
  // coefficient of 0 is allowed.
  if (sizes.some((size) => size > 1e90 || (size && size < 1e-90))) {
    return { ok: false, error: 'Hay coeficientes demasiado grandes o demasiado pequeños.' }
  }
  const { disc, det } = conicInvariants(q)
  const turned = turnAxes(q, disc)
  const { theta } = turned
  const genus =
    disc < 0 ? 'Negativo: género elipse.' : disc ? 'Positivo: género hipérbola.' : 'Cero: género parábola.'
  const steps: StepRecord[] = [
    {
      title: 'Discriminante',
      latex: `B^2 - 4AC = ${operand(B)}^2 - 4\\cdot ${operand(A)}\\cdot ${operand(C)} ${signLatex(A, B, C, disc)} ${e(disc)}`,
      why: genus,
    },
    {
      title: 'Determinante de la matriz 3×3',
      latex: `\\Delta ${signLatex(det)} ${e(det)}`,
      why: det ? 'Δ ≠ 0: cónica no degenerada.' : 'Δ = 0: cónica degenerada.',
    },
  ]
  if (B) {
    const equation = sum([turned.A, "x'^2"], [turned.C, "y'^2"], [turned.D, "x'"], [turned.E, "y'"], [F, ''])
    steps.push({
      title: 'Rotación de ejes',
      latex: `\\cot 2\\theta = \\frac{A - C}{B} ${signLatex((A - C) / B)} ${e((A - C) / B)} \\Rightarrow \\theta ${equalsDegreesLatex(theta)};\\quad\\allowbreak ${equation} ${signLatex(turned.A, turned.C, turned.D, turned.E, F)} 0`,
      why: 'Elimina el término xy.',
    })
  }
  // netSum makes disc exactly 0 when it is mere rounding, so central may divide by it and
  // centreless can count on a single square.
  const found = disc ? central(q, turned, disc, det) : centreless(q, turned, det)
  const { elements = [], points = [], lines = [], shape } = found
  const equations = lines.map((line) => [line.label, lineLatex(line)] as [string, string])
  // A double line comes as two equal lines, and one row is enough.
  elements.push(...(found.type === 'Recta doble' ? equations.slice(0, 1) : equations))
  if (B && (points.length || lines.length))
    elements.push(['Ángulo de rotación θ', equalsDegreesLatex(theta).replace(/^= /, '')])
  steps.push(...(found.steps ?? []))
  // `found` is spread first so that the completed lists replace its own, which may be absent; its
  // steps are already in `steps`.
  return {
    ...found,
    ok: true,
    q,
    disc,
    theta,
    elements,
    points,
    lines,
    curves: shape ? traceConic(shape) : [],
    steps,
  }
}

/** B² − 4AC, which tells the genus, and the determinant of the 3×3 matrix, which is 0 for a degenerate conic. */
export function conicInvariants({ A, B, C, D, E, F }: GeneralConic) {
  // Multiplying the equation by k multiplies disc by k² and det by k³, so neither the sign of disc
  // nor whether det is 0 depends on the scale. netSum in turn judges 0 against the size of the
  // terms. For x² + y² − 4 = 0, disc = −4 and det = −4.
  return {
    disc: netSum(B * B, -4 * A * C),
    det: netSum(4 * A * C * F, -A * E * E, -B * B * F, B * D * E, -C * D * D) / 4,
  }
}

type Elements = ClassifiedConic['elements']
type Found = Pick<ClassifiedConic, 'type' | 'canonical'> & Partial<ClassifiedConic>
type Turned = ReturnType<typeof turnAxes>

/** The coefficients in the axes x′ and y′, in which there is no xy term. */
function turnAxes({ A, B, C, D, E }: GeneralConic, disc: number) {
  // atan2 copes with A = C, where the quotient B/(A − C) would not exist: xy = 1 turns by 45°.
  const theta = B ? Math.atan2(B, A - C) / 2 : 0
  const [c, s] = [Math.cos(theta), Math.sin(theta)]
  // The smaller eigenvalue comes from the product of both: a difference would lose its digits.
  const larger = (A + C + (A + C < 0 ? -1 : 1) * Math.hypot(A - C, B)) / 2
  // The product of both is AC − B²/4, which is −disc/4. `larger` is 0 only if A, B and C all are,
  // and classifyConic has refused that. For xy = 1 they are ½ and −½. Adding 0 turns the −0 of a
  // parabola into 0.
  const smaller = -disc / 4 / larger + 0
  // This angle gives x′ the greater of the two with their signs, so a negative `larger` belongs to
  // y′. Without B the axes stay, and A and C with them.
  const [first, second] = !B ? [A, C] : larger > 0 ? [larger, smaller] : [smaller, larger]
  const [x, y]: [Point, Point] = [
    [c, s],
    [-s, c],
  ]
  // F is left out because a turn about the origin does not change it.
  return { theta, x, y, A: first, C: second, D: netSum(D * c, E * s), E: netSum(-D * s, E * c) }
}

function central({ A, B, C, D, E }: GeneralConic, turned: Turned, disc: number, det: number): Found {
  // The centre is where both partial derivatives are 0, a system that has one solution because
  // disc is not 0 here.
  const origin: Point = [netSum(2 * C * D, -B * E) / disc + 0, netSum(2 * A * E, -B * D) / disc + 0]
  // Measured from the centre, the conic is A′u² + C′v² = right: x² + y² − 4 = 0 gives 4·(−4)/(−4)
  // = 4.
  const right = (4 * det) / disc
  const names = axisNames(B)
  const shifts = [-turned.D / (2 * turned.A), -turned.E / (2 * turned.C)] as const
  const [x2, y2] = [squareLatex(names[0], shifts[0]), squareLatex(names[1], shifts[1])]
  const reduced = `${sum([turned.A, x2], [turned.C, y2])} ${signLatex(turned.A, turned.C, ...shifts, right)} ${e(right)}`
  const steps = D || E ? [{ title: 'Completar cuadrados', latex: reduced }] : []
  const points: ClassifiedConic['points'] = [{ p: origin, label: 'Centro' }]
  // From an origin at (0, 0), placeOn gives a direction instead of a place.
  const slanted = (axis: Point, along: number, across: number) =>
    lineAlong(origin, placeOn({ origin: [0, 0], axis }, along, across))
  if (!det) {
    const degenerate = { canonical: reduced, points, steps }
    if (disc < 0)
      return { ...degenerate, type: 'Punto (elipse degenerada)', elements: [['Punto', placeLatex(origin)]] }
    // With disc > 0, A′ and C′ have opposite signs, so the root is real: x² − 4y² = 0 has the
    // slopes ±½.
    const slope = Math.sqrt(-turned.A / turned.C)
    const lines = [slope, -slope].map((t, i) => ({
      ...slanted(turned.x, 1, t),
      label: `Recta ${i + 1}` as const,
    }))
    const elements: Elements = [['Punto de corte', placeLatex(origin)]]
    return { ...degenerate, type: 'Par de rectas que se cortan', elements, lines }
  }

  const [underX, underY] = [right / turned.A, right / turned.C]
  if (underX < 0 && underY < 0)
    return { type: 'Elipse imaginaria (sin puntos reales)', canonical: reduced, steps }
  // In a hyperbola one denominator is negative, so the greater belongs to the real axis and major
  // − minor is a² + b²: 9 and −16 give a = 3, b = 4, c = 5. In an ellipse, 25 and 9 give 5, 3 and
  // 4. `axis` must remain the very array of `turned`, as it is compared by identity below.
  const [major, minor, axis] = underX >= underY ? [underX, underY, turned.x] : [underY, underX, turned.y]
  const [a, b, c] = [Math.sqrt(major), Math.sqrt(Math.abs(minor)), Math.sqrt(netSum(major, -minor))]
  const isEllipse = disc < 0
  const shape: ConicShape = { kind: isEllipse ? 'ellipse' : 'hyperbola', origin, axis, a, b }
  const elements: Elements = [['Centro', placeLatex(origin)]]
  const reducedTo = (canonical: string) => {
    if (canonical !== reduced) steps.push({ title: 'Ecuación reducida', latex: canonical })
    return { canonical, points, shape, steps }
  }
  // netSum makes c exactly 0 for equal axes. The circle has to return here, because the
  // directrices divide by c.
  if (!c) {
    elements.push(['Radio', both(a)])
    return {
      ...reducedTo(`${x2} + ${y2} ${signLatex(...shifts, major)} ${e(major)}`),
      type: 'Circunferencia',
      elements,
    }
  }

  const equals = signLatex(...shifts, underX, underY)
  const lines: ClassifiedConic['lines'] = []
  for (const side of [1, -1]) {
    points.push({ p: placeOn(shape, side * a), label: 'V' }, { p: placeOn(shape, side * c), label: 'F' })
    if (isEllipse) points.push({ p: placeOn(shape, 0, side * b), label: 'B' })
    // The directrices cross the axis at a²/c from the centre: with a = 5 and c = 4, at 6.25.
    lines.push({ ...lineAlong(placeOn(shape, (side * major) / c), [-axis[1], axis[0]]), label: 'Directriz' })
  }
  const named = (label: ConicPointName) =>
    points.filter((point) => point.label === label).map(({ p }) => `&${placeLatex(p, origin)}`)
  const pair = (label: ConicPointName) => `\\begin{aligned}${named(label).join('\\\\ ')}\\end{aligned}`
  elements.push(['Focos', pair('F')], ['Vértices', pair('V')])
  if (isEllipse) elements.push(['Vértices del eje menor', pair('B')])
  elements.push(
    [isEllipse ? 'Semieje mayor a' : 'Semieje real a', both(a)],
    [isEllipse ? 'Semieje menor b' : 'Semieje imaginario b', both(b)],
    [isEllipse ? 'Semidistancia focal c = √(a² − b²)' : 'c = √(a² + b²)', both(c)],
    ['Excentricidad e = c/a', both(c / a)],
    ['Lado recto 2b²/a', both((2 * b * b) / a)],
  )
  if (isEllipse)
    return {
      ...reducedTo(`${overLatex(x2, underX)} + ${overLatex(y2, underY)} ${equals} 1`),
      type: 'Elipse',
      elements,
      lines,
    }
  // To the left of y′ lies −x′, so b changes its sign there. Either way the first asymptote is the
  // one that rises in x′ and y′.
  const [real, imaginary, lean] = axis === turned.x ? ([x2, y2, b] as const) : ([y2, x2, -b] as const)
  for (const across of [lean, -lean]) lines.push({ ...slanted(axis, a, across), label: 'Asíntota' })
  return {
    ...reducedTo(`${overLatex(real, major)} - ${overLatex(imaginary, -minor)} ${equals} 1`),
    type: 'Hipérbola',
    elements,
    lines,
  }
}

/** In the turned axes it is t·u² + n·u + m·v + F = 0. */
function centreless({ A, B, C, D, E, F }: GeneralConic, turned: Turned, det: number): Found {
  // With disc = 0 one square has the coefficient 0. The other gives u, and v runs along the axis.
  const isInX = Math.abs(turned.A) > Math.abs(turned.C)
  const [t, n, m] = isInX ? [turned.A, turned.D, turned.E] : [turned.C, turned.E, turned.D]
  const [across, axis] = isInX ? [turned.x, turned.y] : [turned.y, turned.x]
  const at = (u: number, v: number): Point => [
    netSum(u * across[0], v * axis[0]),
    netSum(u * across[1], v * axis[1]),
  ]
  const names = axisNames(B)
  const [squared, other] = isInX ? names : names.toReversed()
  const square = squareLatex(squared!, -n / (2 * t))
  if (!det) {
    // In the turned axes det is −t·m²/4, so here m = 0 and t·u² + n·u + F = 0 remains. Then D² +
    // E² is n² and A + C is t, which makes delta its discriminant n² − 4tF: x² − 4 = 0 gives 16
    // and the lines u = ±2.
    const delta = netSum(D * D, E * E, -4 * A * F, -4 * C * F)
    const canonical = `${square} ${signLatex(n / (2 * t), delta / (4 * t * t))} ${e(delta / (4 * t * t))}`
    if (delta < 0) return { type: 'Sin puntos reales (rectas imaginarias)', canonical }
    const lines = [1, -1].map((side) => ({
      ...lineAlong(at(netSum(-n, side * Math.sqrt(delta)) / (2 * t), 0), axis),
      label: 'Recta' as const,
    }))
    return { type: delta ? 'Par de rectas paralelas' : 'Recta doble', canonical, lines }
  }
  // Completing the square gives (u − u₀)² = 4p·(v − v₀), and m is not 0 because det is not. For x²
  // − y = 0, t = 1 and m = −1 put the vertex at the origin with p = ¼. A negative p opens the
  // curve against `axis`.
  const [u, v, p] = [-n / (2 * t), netSum((n * n) / (4 * t), -F) / m, -m / (4 * t)]
  const shape: ConicShape = { kind: 'parabola', origin: at(u, v), axis, a: p, b: 0 }
  const focus = placeOn(shape, p)
  const shifted = sum([1, other!], [-v, ''])
  const canonical = `${square} ${signLatex(u, v, 4 * p)} ${4 * p === 1 || !v ? sum([4 * p, shifted]) : sum([4 * p, `(${shifted})`])}`
  return {
    type: 'Parábola',
    canonical,
    elements: [
      ['Vértice', placeLatex(shape.origin)],
      ['Foco', placeLatex(focus)],
      ['Parámetro p', both(p)],
      ['Lado recto |4p|', both(Math.abs(4 * p))],
      ['Excentricidad', '1'],
    ],
    points: [
      { p: shape.origin, label: 'Vértice' },
      { p: focus, label: 'Foco' },
    ],
    lines: [
      { ...lineAlong(placeOn(shape, -p), across), label: 'Directriz' },
      { ...lineAlong(shape.origin, axis), label: 'Eje' },
    ],
    shape,
    steps: [{ title: 'Completar el cuadrado', latex: canonical }],
  }
}

const both = exactAndDecimalLatex
/** A root has a power of its own. */
const operand = (x: number) => asOperand(e(x).replace(/^(?=[^-]*\\)(.*)$/, '($1)'))
const sum = (...terms: [number, string][]) => polynomialLatex(terms, ' ', e)

/** "(x − 2)²", or "x²" when nothing is taken away. */
const squareLatex = (name: string, shift: number) =>
  shift ? `(${sum([1, name], [-shift, ''])})^2` : name.endsWith("'") ? `{${name}}^2` : `${name}^2`

/** Turned axes have names of their own. */
const axisNames = (B: number): [string, string] => (B ? ["x'", "y'"] : ['x', 'y'])
