/*
 * Measures vectors and points: length, unit vector, vector and distance between two points, angle
 * between vectors, and direction cosines. The functions are independent and keep no state; each
 * computes its values from the components and then writes the steps, notes and texts of an
 * OperationResult around them. What has to divide by a length first turns the null vector away
 * through refuseNull, which throws a VectorError. Angles go through angleBetween and then
 * formatAngle, which puts them in the unit that the caller passes in.
 */
import type { AngleUnit } from '../../../engines/engine.ts'
import { type AngleDisplay, angleBetween, formatAngle } from '../algebra/angles.ts'
import { dot, isNull, minus, norm, over, scalar, vector } from '../algebra/components.ts'
import { VectorError } from '../algebra/error.ts'
import {
  bars,
  componentsTex,
  decimalTex,
  equalTo,
  factorTex,
  fraction,
  productTex,
  resultTex,
  resultText,
  squaresTex,
  symbolTex,
  termwiseTex,
} from '../algebra/latex.ts'
import { ONE, SurdNumber, ZERO } from '../algebra/surd.ts'
import {
  bareTex,
  bySign,
  formulas,
  type NamedVector,
  normTex,
  type OperationResult,
  operandText,
  pointSymbolTex,
  requireSameDimension,
  vectorSymbolTex,
} from './result.ts'

export function vectorNorm(u: NamedVector): OperationResult {
  const s = dot(u.c, u.c)
  // Keeps the plain radical beside the computed root. For (3, 4), s is 25 and n is 5, so the last
  // step shows 5. For (1, 2), s is 5 and the root is still √5: when n reads the same as the
  // radical, the last step gives a decimal instead of repeating the line.
  const [n, root] = [s.sqrt(), `\\sqrt{${s.toLatex()}}`]
  return {
    title: 'Módulo (longitud)',
    value: scalar(n),
    steps: formulas(
      `${normTex(u)} = \\sqrt{${squaresTex(u.c)}}`,
      `= \\sqrt{${u.c.map((x) => factorTex(x.square())).join(' + ')}}`,
      `= ${root}`,
      n.toLatex() === root ? `\\approx ${decimalTex(n)}` : equalTo(n),
    ),
    notes: [
      u.c.length === 2
        ? 'Es el teorema de Pitágoras: las componentes son los catetos y el módulo la hipotenusa.'
        : 'Es Pitágoras dos veces: primero en el plano xy y luego con la altura z.',
      n.isZero()
        ? 'Solo el vector nulo tiene módulo 0.'
        : 'El módulo nunca es negativo; vale 0 solo para el vector nulo.',
    ],
    tex: `${normTex(u)} ${equalTo(n)}`,
    text: `|${u.name}| = ${n.toText()}${n.exact && !n.rational ? ` ≈ ${n.toApprox()}` : ''}`,
  }
}

export function unitVector(u: NamedVector): OperationResult {
  const a = u.name
  // Must stay ahead of the division by n, which is 0 for the null vector.
  refuseNull(
    u,
    `no tiene vector unitario, porque no tiene dirección (|${a}| = 0 y no se puede dividir entre 0).`,
  )
  const n = norm(u.c)
  // For (3, 4), n is 5 and unit is (3/5, 4/5). The closing step measures this result again instead
  // of just claiming a length of 1.
  const unit = over(u.c, n)
  // An operand that was written as an expression gets a wide hat over its TeX; a named one gets
  // the hat on its symbol.
  const hat = u.written ? `\\widehat{${u.written.tex}}` : symbolTex(a, 'hat')
  return {
    title: 'Vector unitario',
    value: vector(unit),
    steps: [
      { tex: `${hat} = ${fraction(bareTex(u), normTex(u))} = ${fraction('1', n)}${componentsTex(u.c)}` },
      { tex: `= ${componentsTex(u.c.map((x) => fraction(x, n)))}` },
      { tex: equalTo(unit) },
      { t: 'Comprobación: el unitario mide 1.' },
      { tex: `${bars(hat)} = \\sqrt{${squaresTex(unit)}} ${resultTex(norm(unit))}` },
    ],
    notes: [
      `${a} y su unitario tienen la misma dirección y sentido; el unitario mide 1.`,
      `${a} = |${a}|·û: todo vector es su módulo por su unitario.`,
    ],
    tex: `${hat} ${resultTex(unit)}`,
    text: `û ${resultText(unit)}`,
  }
}

export function vectorBetween(A: NamedVector, B: NamedVector): OperationResult {
  requireSameDimension(A, B)
  // Head minus tail: from A = (1, 2) to B = (4, 6) this is (3, 4). Swapping the operands flips the
  // sign of each component, which is what the second note says with back and there.
  const r = minus(B.c, A.c)
  const [there, back] = [segment(A, B), segment(B, A)]
  return {
    title: 'Vector entre dos puntos',
    value: vector(r),
    steps: formulas(
      `${there.tex} = ${pointSymbolTex(B)} - ${pointSymbolTex(A)} = ${componentsTex(B.c)} - ${componentsTex(A.c)}`,
      `= ${termwiseTex(B.c, '-', A.c)}`,
      equalTo(r),
    ),
    notes: [
      `Punta menos cola: las componentes dicen cuánto hay que avanzar en cada eje para ir de ${A.name} a ${B.name}.`,
      `${back.text} = −${there.text}: el sentido importa.`,
    ],
    tex: `${there.tex} ${resultTex(r)}`,
    text: `${there.text} ${resultText(r)}`,
    extra: { tail: A.c, r },
  }
}

export function distanceBetween(A: NamedVector, B: NamedVector): OperationResult {
  requireSameDimension(A, B)
  const r = minus(B.c, A.c)
  // The length is taken from the squared sum so that the steps can show it under the root: for A =
  // (1, 2) and B = (4, 6), r is (3, 4), s is 25 and d is 5.
  const s = dot(r, r)
  const d = s.sqrt()
  const head = `d\\left(${pointSymbolTex(A)}, ${pointSymbolTex(B)}\\right)`
  // The subtracted coordinate goes through factorTex because it follows a minus sign. Reading A.c
  // by the index of B.c relies on the dimension check above.
  const differences = B.c.map((x, i) => `\\left(${x.toLatex()} - ${factorTex(A.c[i]!)}\\right)^{2}`)
  return {
    title: 'Distancia entre dos puntos',
    value: scalar(d),
    steps: formulas(
      `${head} = ${bars(segment(A, B).tex)} = \\sqrt{${differences.join(' + ')}}`,
      `= \\sqrt{${squaresTex(r)}} = \\sqrt{${s.toLatex()}}`,
      equalTo(d),
    ),
    notes: ['La distancia es el módulo del vector que une los puntos.'],
    tex: `${head} ${equalTo(d)}`,
    text: `d(${A.name}, ${B.name}) ${resultText(d)}`,
    extra: { tail: A.c, r },
  }
}

export function vectorAngle(u: NamedVector, v: NamedVector, unit: AngleUnit): OperationResult {
  requireSameDimension(u, v)
  // Both operands are tested, since the cosine divides by the product of the two lengths.
  for (const w of [u, v]) refuseNull(w, 'el ángulo con él no está definido (no tiene dirección).')
  const [p, nu, nv] = [dot(u.c, v.c), norm(u.c), norm(v.c)]
  const angle = angleBetween(u.c, v.c)
  // For u = (1, 0) and v = (1, 1), p is 1, the lengths are 1 and √2, and the angle is 45°. The
  // quotient is written from p and the lengths, while cos comes from angleBetween; cos gets a step
  // of its own only if its TeX differs from the quotient.
  const { cos, notable } = angle
  const shown = formatAngle(angle, unit)
  const quotient = fraction(p, nu.mul(nv))
  const formula = fraction(
    `${vectorSymbolTex(u)}\\cdot ${vectorSymbolTex(v)}`,
    `${normTex(u)}\\,${normTex(v)}`,
  )
  // The lengths are positive here, so p has the sign of the cosine. That lets the note pair
  // isParallel with the sign of p: parallel and negative means 180°, parallel and positive means
  // 0°.
  const isParallel = notable === 0 || notable === 180
  // The value is an exact number only for a notable angle in degrees. In radians it is stored as
  // an approximation, even where the shown text is exact.
  return {
    title: 'Ángulo entre vectores',
    value: scalar(unit === 'deg' && shown.exact ? SurdNumber.from(notable!) : SurdNumber.approx(shown.value)),
    steps: formulas(
      `\\cos\\theta = ${formula} = ${fraction(p, productTex(nu, nv))}`,
      `= ${quotient}`,
      ...(cos.toLatex() === quotient ? [] : [equalTo(cos)]),
      `\\theta = \\arccos\\left(${cos.toLatex()}\\right) ${equalsTex(shown)}`,
    ),
    notes: [
      shown.exact
        ? `Es un ángulo notable: el coseno vale exactamente ${cos.toText()}.`
        : cos.exact
          ? 'El ángulo se da aproximado: su coseno no es el de un ángulo notable.'
          : 'El ángulo se da aproximado: su coseno solo se conoce con decimales.',
      bySign(
        p,
        isParallel ? 'θ = 180°: sentidos opuestos (paralelos).' : 'Ángulo obtuso.',
        'θ = 90°: son perpendiculares.',
        isParallel ? 'θ = 0°: mismo sentido (paralelos).' : 'Ángulo agudo.',
      ),
      'El ángulo entre vectores siempre está entre 0 y 180° (0 y π rad).',
    ],
    tex: `\\theta ${equalsTex(shown)}`,
    text: `θ ${equalsText(shown)}`,
    extra: { angles: [`θ ${equalsText(shown)}`] },
  }
}

export function directionCosines(u: NamedVector, unit: AngleUnit): OperationResult {
  refuseNull(u, 'no tiene ángulos directores (no tiene dirección).')
  const n = norm(u.c)
  // The cosines are the components of the unit vector: (3, 4) gives 3/5 and 4/5. Their squares add
  // up to 1, and the last step shows that sum as a check.
  const cosines = over(u.c, n)
  const axes = u.c.map((x, i) => {
    // Builds the unit vector of axis i, with as many components as u, so that the angle comes from
    // the same angleBetween as in vectorAngle. For the second axis of the plane it is (0, 1).
    const axis = u.c.map((_, j) => (i === j ? ONE : ZERO))
    const shown = formatAngle(angleBetween(u.c, axis), unit)
    return { x, shown, cos: cosines[i]!, letter: 'αβγ'[i], tex: ['\\alpha', '\\beta', '\\gamma'][i] }
  })
  const squares = axes.map(({ tex }) => `\\cos^{2}${tex}`).join(' + ')
  return {
    title: 'Cosenos directores',
    value: vector(cosines),
    steps: [
      { tex: `${normTex(u)} ${equalTo(n)}` },
      ...axes.map(({ x, shown, cos, tex }) => ({
        tex: `\\cos${tex} = ${fraction(x, n)} ${equalTo(cos)},\\quad ${tex} ${equalsTex(shown)}`,
      })),
      { t: 'Comprobación:' },
      { tex: `${squares} = ${squaresTex(cosines)} ${resultTex(dot(cosines, cosines))}` },
    ],
    notes: [
      axes.length === 2
        ? `α, β son los ángulos que forma ${operandText(u)} con los ejes x, y.`
        : `α, β y γ son los ángulos que forma ${operandText(u)} con los ejes x, y, z.`,
      'Los cosenos directores son las componentes del vector unitario.',
    ],
    tex: componentsTex(cosines),
    text: `(${axes.map(({ letter }) => `cos ${letter}`).join(', ')}) ${resultText(cosines)}`,
    extra: { angles: axes.map(({ letter }) => letter!) },
  }
}

/**
 * An exact angle gets its equals sign here. Any other is passed through unchanged, so its text has
 * to bring its own relation sign.
 */
const equalsTex = ({ exact, tex }: AngleDisplay) => (exact ? `= ${tex}` : tex)
const equalsText = ({ exact, text }: AngleDisplay) => (exact ? `= ${text}` : text)

/**
 * The consequence continues a sentence after a colon, so callers begin it in lower case and end it
 * with a full stop.
 */
function refuseNull({ name, c }: NamedVector, consequence: string) {
  if (isNull(c)) throw new VectorError(`${name} es el vector nulo: ${consequence}`)
}

/** Only names can be joined under an arrow. */
function segment(A: NamedVector, B: NamedVector) {
  // Two named points give an arrow over AB and the text AB. If either one was written out as an
  // expression, both forms change to vec(…, …), where the two stay apart.
  const [from, to] = [pointSymbolTex(A), pointSymbolTex(B)]
  return A.written || B.written
    ? { tex: `\\operatorname{vec}\\left(${from}, ${to}\\right)`, text: `vec(${A.name}, ${B.name})` }
    : { tex: `\\overrightarrow{${from}${to}}`, text: A.name + B.name }
}
