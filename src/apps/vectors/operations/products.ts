/*
 * Multiplies vectors: dot product, projection, cross product in space and in the plane, and triple
 * product. The functions keep no state; they check dimensions, compute from the components and
 * then describe the outcome in an OperationResult, with notes that bySign picks by the sign of the
 * result. A cross product of two-component vectors is passed on to the plane version, whose value
 * is a number and not a vector. The determinant expansions in space share alongFirstRow, which
 * fixes the signs and the pairing of columns.
 */
import {
  cross,
  determinantOfRows,
  dot,
  isNull,
  minor,
  minus,
  norm,
  opposite,
  scalar,
  times,
  vector,
} from '../algebra/components.ts'
import { VectorError } from '../algebra/error.ts'
import {
  BASIS_TEX,
  bars,
  componentsTex,
  det2ExpansionTex,
  det2Tex,
  determinantTex,
  dotExpansionTex,
  equalTo,
  factorTex,
  fraction,
  productTex,
  resultTex,
  resultText,
  squaresTex,
  wrap,
} from '../algebra/latex.ts'
import {
  bareTex,
  bySign,
  type NamedVector,
  normTex,
  type OperationResult,
  operandText,
  requireSameDimension,
  vectorSymbolTex,
} from './result.ts'

export function dotProduct(u: NamedVector, v: NamedVector): OperationResult {
  requireSameDimension(u, v)
  const p = dot(u.c, v.c)
  const head = joined(u, '\\cdot', v)
  // The separate products are kept for the second step: (2, 1) and (1, 3) give 2 and 3, then p =
  // 5. There the first is written bare and the later ones through factorTex, because they follow a
  // plus sign.
  const products = u.c.map((x, i) => x.mul(v.c[i]!))
  // A null operand is handled before bySign, since its p of 0 would otherwise be described as
  // perpendicular. In extra, proj is the projection of u on v and stays undefined for a null v,
  // where v·v would be a zero divisor. With u = (2, 1) and v = (1, 3) it is 5/10 of v, that is
  // (1/2, 3/2).
  return {
    title: 'Producto escalar',
    value: scalar(p),
    steps: [
      { tex: `${head} = ${dotExpansionTex(u.c, v.c)}` },
      { tex: `= ${products.map((x, i) => (i ? factorTex(x) : x.toLatex())).join(' + ')}` },
      { tex: equalTo(p) },
      { t: 'Forma geométrica:' },
      {
        tex: `${head} = ${normTex(u)}\\,${normTex(v)}\\cos\\theta = ${productTex(norm(u.c), norm(v.c))}\\cdot\\cos\\theta`,
      },
    ],
    notes: [
      'Interpretación: u·v = |u|·|v|·cos θ; mide cuánto «van en la misma dirección».',
      isNull(u.c) || isNull(v.c)
        ? 'Con el vector nulo el producto escalar es 0.'
        : bySign(
            p,
            'u·v < 0: el ángulo entre ellos es OBTUSO (mayor de 90°).',
            'u·v = 0: los vectores son PERPENDICULARES (ortogonales).',
            'u·v > 0: el ángulo entre ellos es AGUDO (menor de 90°).',
          ),
      'El resultado es un NÚMERO (escalar), no un vector.',
    ],
    tex: `${head} ${equalTo(p)}`,
    text: `${operandText(u)}·${operandText(v)} ${resultText(p)}`,
    extra: { proj: isNull(v.c) ? undefined : times(p.div(dot(v.c, v.c)), v.c) },
  }
}

export function projection(u: NamedVector, v: NamedVector): OperationResult {
  requireSameDimension(u, v)
  // Only v has to be non-null, as its length is the divisor. A null u passes and projects to the
  // null vector.
  if (isNull(v.c)) {
    throw new VectorError(
      `No se puede proyectar sobre ${v.name}: es el vector nulo (no define ninguna dirección).`,
    )
  }
  const [a, b, U, V] = [operandText(u), operandText(v), vectorSymbolTex(u), vectorSymbolTex(v)]
  const [p, length] = [dot(u.c, v.c), norm(v.c)]
  // Two different quotients: comp divides by the length of v and is a signed length, share divides
  // by its square and is the factor for v. With u = (3, 4) and v = (2, 0), p is 6, comp is 3 and
  // share is 3/2.
  const [comp, share] = [p.div(length), p.div(dot(v.c, v.c))]
  const proj = times(share, v.c)
  // What is left of u after the projection: (3, 4) − (3, 0) = (0, 4) in the same example. The last
  // step tests it by computing p − proj·v, here 6 − 6 = 0.
  const perp = minus(u.c, proj)
  // One writer for both operators, comp and proj, with v as the subscript and u as the operand, so
  // that the two are always written alike.
  const onto = (name: string) => `\\operatorname{${name}}_{${bareTex(v)}}${U}`
  const [product, across] = [joined(u, '\\cdot', v), `{${U}}_{\\perp}`]
  return {
    title: 'Proyección',
    value: vector(proj),
    steps: [
      { t: `Componente escalar de ${a} sobre ${b} (la «sombra» con signo):` },
      {
        tex: `${onto('comp')} = ${fraction(product, normTex(v))} = ${fraction(p, length)} ${equalTo(comp)}`,
      },
      { t: 'Vector proyección:' },
      {
        tex: `${onto('proj')} = ${fraction(product, `${normTex(v)}^{2}`)}\\,${V} = ${factorTex(share)}${componentsTex(v.c)}`,
      },
      { tex: equalTo(proj) },
      { t: `Parte perpendicular (lo que le falta a la proyección para ser ${a}):` },
      {
        tex: `${across} = ${U} - ${onto('proj')} = ${componentsTex(u.c)} - ${componentsTex(proj)} ${resultTex(perp)}`,
      },
      { tex: `${across}\\cdot ${V} = ${p.sub(dot(proj, v.c)).toLatex()}\\ \\ (\\text{perpendicular})` },
    ],
    notes: [
      bySign(
        comp,
        `La componente es negativa: la proyección apunta en sentido CONTRARIO a ${b}.`,
        `${a} ⟂ ${b}: la proyección es el vector nulo.`,
        `La proyección apunta en el mismo sentido que ${b}.`,
      ),
      `${a} = proj + ${a}⊥: se descompone en una parte paralela y otra perpendicular a ${b}.`,
    ],
    tex: `${onto('proj')} ${resultTex(proj)}`,
    text: `proj_${b} ${a} ${resultText(proj)}`,
    extra: { comp, proj, perp },
  }
}

export function crossProduct(u: NamedVector, v: NamedVector): OperationResult {
  requireSameDimension(u, v)
  // Two components go to the plane version, which returns a scalar. Callers therefore can't count
  // on a vector as the value of this function.
  if (u.c.length === 2) return planeCrossProduct(u, v)
  const [a, b, x] = [operandText(u), operandText(v), cross(u.c, v.c)]
  // The area is the length of the product: (1, 0, 0) × (0, 2, 0) is (0, 0, 2), so the
  // parallelogram has area 2 and the triangle 1.
  const [head, area] = [joined(u, '\\times', v), norm(x)]
  // Putting w in the first row makes the determinant equal to w·(u × v). For w = u or w = v two
  // rows are the same and the result is 0, which proves the right angle.
  const check = (w: NamedVector) =>
    `${wrap(head)}\\cdot ${vectorSymbolTex(w)} ${resultTex(determinantOfRows([w.c, u.c, v.c]))}`
  return {
    title: 'Producto vectorial',
    value: vector(x),
    steps: [
      { tex: `${head} = ${determinantTex([BASIS_TEX, u.c, v.c])}` },
      { tex: alongFirstRow((at, i, j) => det2Tex(u.c, v.c, i, j) + BASIS_TEX[at]) },
      { tex: alongFirstRow((at, i, j) => wrap(det2ExpansionTex(u.c, v.c, i, j)) + BASIS_TEX[at]) },
      { tex: equalTo(x) },
      { t: 'Área del paralelogramo que forman (y del triángulo, la mitad):' },
      { tex: `A = ${bars(head)} = \\sqrt{${squaresTex(x)}} ${equalTo(area)}` },
      { tex: `A_{\\triangle} = \\tfrac{1}{2}${bars(head)} ${equalTo(area.div(2))}` },
      { t: 'Comprobación: es perpendicular a los dos.' },
      { tex: `${check(u)},\\qquad ${check(v)}` },
    ],
    notes: [
      isNull(x)
        ? `${a} × ${b} = 0: los vectores son paralelos (o alguno es nulo) y no encierran área.`
        : `Regla de la mano derecha: los dedos van de ${a} hacia ${b}; el pulgar señala ${a} × ${b}.`,
      `Anticonmutativo: ${b} × ${a} = −(${a} × ${b}) ${resultText(opposite(x))}.`,
      '|u × v| = |u|·|v|·sen θ = área del paralelogramo.',
    ],
    tex: `${head} ${resultTex(x)}`,
    text: `${a} × ${b} ${resultText(x)}`,
    extra: { area, r: x },
  }
}

export function planeCrossProduct(u: NamedVector, v: NamedVector): OperationResult {
  requireSameDimension(u, v)
  // crossProduct sends only plane vectors here, but the function is exported and can be called
  // directly, so it refuses other sizes itself.
  if (u.c.length !== 2)
    throw new VectorError(
      'Esta forma es solo para vectores del plano. En el espacio, el producto vectorial se escribe u×v.',
    )
  // The z component that the product would have in space: (2, 1) and (1, 3) give 2·3 − 1·1 = 5,
  // and in the opposite order −5. Its sign tells the sense of the turn, and only its absolute
  // value is the area.
  const [a, b, z] = [operandText(u), operandText(v), minor(u.c, v.c, 0, 1)]
  const [head, determinant, area] = [joined(u, '\\times', v), det2Tex(u.c, v.c, 0, 1), z.abs()]
  // The value is the number z, while extra.r carries the result of cross. That call gets
  // two-component lists, so cross has to go on accepting them.
  return {
    title: 'Producto vectorial (en el plano)',
    value: scalar(z),
    steps: [
      {
        t: `En ℝ² el producto vectorial NO está definido: necesita una tercera dimensión. Si se miran como (${a}₁, ${a}₂, 0) y (${b}₁, ${b}₂, 0) en el espacio:`,
      },
      { tex: `${head} = ${componentsTex(['0', '0', determinant])}` },
      { tex: `${determinant} = ${det2ExpansionTex(u.c, v.c, 0, 1)} ${resultTex(z)}` },
      { t: 'Su valor absoluto es el área del paralelogramo:' },
      {
        tex: `A = ${bars(z.toLatex())} ${equalTo(area)},\\qquad A_{\\triangle} ${equalTo(area.div(2))}`,
      },
    ],
    notes: [
      bySign(
        z,
        `z < 0: para ir de ${a} a ${b} se gira en sentido HORARIO.`,
        `z = 0: ${a} y ${b} son paralelos (no encierran área).`,
        `z > 0: para ir de ${a} a ${b} se gira en sentido ANTIHORARIO.`,
      ),
      'Para el vector completo, cambia a 3D o escribe los vectores con tres componentes.',
    ],
    tex: `${wrap(head)}_z ${resultTex(z)}`,
    text: `(${a} × ${b})_z ${resultText(z)}`,
    extra: { area, r: cross(u.c, v.c) },
  }
}

export function tripleProduct(u: NamedVector, v: NamedVector, w: NamedVector): OperationResult {
  requireSameDimension(u, v, w)
  // Looking at u alone is enough, because the dimension check before it has compared all three.
  if (u.c.length !== 3) {
    throw new VectorError('El producto mixto necesita tres vectores de ℝ³ (en el plano no hay volumen).')
  }
  const [a, b, c] = [u, v, w].map(operandText)
  // One determinant serves for the value, the orientation and the volume. (1, 0, 0), (0, 2, 0) and
  // (0, 0, 3) give h = 6, a positive triple with volume 6; with the last two swapped h is −6 and
  // the volume is the same.
  const h = determinantOfRows([u.c, v.c, w.c])
  const head = `${vectorSymbolTex(u)}\\cdot${wrap(joined(v, '\\times', w))}`
  // The steps narrow the same expansion down: determinant, 2×2 determinants, their written-out
  // products, and at last the numbers, where minor supplies what det2Tex only writes.
  return {
    title: 'Producto mixto',
    value: scalar(h),
    steps: [
      { tex: `${head} = ${determinantTex([u.c, v.c, w.c])}` },
      { tex: alongFirstRow((at, i, j) => factorTex(u.c[at]!) + det2Tex(v.c, w.c, i, j)) },
      { tex: alongFirstRow((at, i, j) => factorTex(u.c[at]!) + wrap(det2ExpansionTex(v.c, w.c, i, j))) },
      {
        tex: `${alongFirstRow((at, i, j) => productTex(u.c[at]!, minor(v.c, w.c, i, j)))} ${equalTo(h)}`,
      },
      { t: 'Volumen del paralelepípedo que forman:' },
      { tex: `V = ${bars(head)} ${equalTo(h.abs())}` },
    ],
    notes: [
      bySign(
        h,
        `Negativo: (${a}, ${b}, ${c}) es una terna LEVÓGIRA (orientación contraria a x, y, z).`,
        'Vale 0: los tres vectores son COPLANARES (linealmente dependientes); el paralelepípedo es plano.',
        `Positivo: (${a}, ${b}, ${c}) es una terna DEXTRÓGIRA (orientada como x, y, z).`,
      ),
      'u·(v × w) = v·(w × u) = w·(u × v): se puede rotar el orden sin cambiar el valor.',
      'El tetraedro con esas aristas tiene volumen |u·(v × w)|/6.',
    ],
    tex: `${head} ${equalTo(h)}`,
    text: `${a}·(${b} × ${c}) ${resultText(h)}`,
  }
}

/**
 * The space after the sign matters: it ends a TeX command such as \times before the next symbol
 * begins. The result has no parentheses, so callers wrap it where it becomes a factor, as in the
 * triple product.
 */
export const joined = (u: NamedVector, sign: string, v: NamedVector) =>
  `${vectorSymbolTex(u)}${sign} ${vectorSymbolTex(v)}`

/** The expansion of a 3×3 determinant: a term for each column, which gets the other two. */
const alongFirstRow = (term: (at: number, i: number, j: number) => string) =>
  `= ${term(0, 1, 2)} - ${term(1, 0, 2)} + ${term(2, 0, 1)}`
