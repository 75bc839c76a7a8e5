/*
 * Works out sums, differences, multiples and weighted sums of vectors and writes each up as a
 * Spanish worked answer. The functions keep no state: the numbers are computed first from the
 * components, and the title, steps, notes, TeX and plain text of the OperationResult are then
 * written from them. Where two vectors come in, their dimensions are compared before any
 * arithmetic on components. Scaling and the weighted sum also hand on their scaled vectors, with
 * the factors, in extra.multiples.
 */
import { minus, opposite, plus, times, vector } from '../algebra/components.ts'
import {
  componentsTex,
  equalTo,
  factorTex,
  productTex,
  resultTex,
  resultText,
  termwiseTex,
} from '../algebra/latex.ts'
import type { SurdNumber } from '../algebra/surd.ts'
import {
  formulas,
  type NamedVector,
  type OperationResult,
  requireSameDimension,
  vectorSymbolTex,
} from './result.ts'

/**
 * For u = (2, 1) and v = (1, 3), w is (3, 4). The value, the last step, tex and text are all
 * written from that one w, so they agree.
 */
export function vectorSum(u: NamedVector, v: NamedVector): OperationResult {
  // Has to come before plus, which pairs components by position.
  requireSameDimension(u, v)
  const [a, b, w] = [u.name, v.name, plus(u.c, v.c)]
  const head = `${vectorSymbolTex(u)} + ${vectorSymbolTex(v)}`
  return {
    title: 'Suma',
    value: vector(w),
    steps: formulas(
      `${head} = ${componentsTex(u.c)} + ${componentsTex(v.c)}`,
      `= ${termwiseTex(u.c, '+', v.c)}`,
      equalTo(w),
    ),
    notes: [
      `Regla del triángulo: se pone la cola de ${b} en la punta de ${a}; la suma va de la cola de ${a} a la punta de ${b}.`,
      `Regla del paralelogramo: con ${a} y ${b} desde el mismo origen, ${a} + ${b} es la diagonal del paralelogramo.`,
      'La suma es conmutativa: u + v = v + u (los dos caminos del paralelogramo llegan al mismo punto).',
    ],
    tex: `${head} ${resultTex(w)}`,
    text: `${a} + ${b} ${resultText(w)}`,
  }
}

export function vectorDifference(u: NamedVector, v: NamedVector): OperationResult {
  requireSameDimension(u, v)
  // For u = (3, 1) and v = (1, 2), w is (2, −1) and negated is (−1, −2). The steps reach w a
  // second time as u plus negated, and the last note gets v − u by turning w into (−2, 1).
  const [a, b, w, negated] = [u.name, v.name, minus(u.c, v.c), opposite(v.c)]
  const [U, V] = [vectorSymbolTex(u), vectorSymbolTex(v)]
  return {
    title: 'Resta',
    value: vector(w),
    steps: [
      { tex: `${U} - ${V} = ${componentsTex(u.c)} - ${componentsTex(v.c)}` },
      { tex: `= ${termwiseTex(u.c, '-', v.c)}` },
      { tex: equalTo(w) },
      { t: `Como suma del opuesto: −${b} ${resultText(negated)}, y ${a} + (−${b}) da lo mismo.` },
      {
        tex: `${U} + \\left(-${V}\\right) = ${componentsTex(u.c)} + ${componentsTex(negated)} ${resultTex(w)}`,
      },
    ],
    notes: [
      `${a} − ${b} es el vector que va de la PUNTA de ${b} a la PUNTA de ${a} (con las dos colas juntas).`,
      `La resta no es conmutativa: ${b} − ${a} = −(${a} − ${b}) ${resultText(opposite(w))}.`,
    ],
    tex: `${U} - ${V} ${resultTex(w)}`,
    text: `${a} − ${b} ${resultText(w)}`,
  }
}

export function scaleVector(k: SurdNumber, u: NamedVector): OperationResult {
  const [w, size] = [times(k, u.c), k.abs()]
  const head = multipleTex(k, u)
  // Compares |k| with 1, so k = −2 counts as a stretch by 2; the reversed direction has its own
  // note. For k = 0 this text is worked out too, but the notes leave it out.
  const lengthNote = size.eq(1)
    ? '|k| = 1: conserva la longitud.'
    : size.sub(1).sign() > 0
      ? `|k| > 1: el vector se ALARGA ${size.toText()} veces.`
      : `|k| < 1: el vector se ACORTA (se multiplica su longitud por ${size.toText()}).`
  return {
    title: 'Producto por un escalar',
    value: vector(w),
    steps: formulas(
      `${head} = ${factorTex(k)}${componentsTex(u.c)}`,
      `= ${componentsTex(u.c.map((x) => productTex(k, x)))}`,
      equalTo(w),
    ),
    notes: k.isZero()
      ? ['k = 0: el resultado es el vector nulo.']
      : [
          lengthNote,
          k.sign() < 0
            ? 'k < 0: el vector INVIERTE su sentido (misma dirección, sentido contrario).'
            : 'k > 0: conserva el sentido.',
          `|k·${u.name}| = |k|·|${u.name}|: el módulo queda multiplicado por ${size.toText()}.`,
        ],
    tex: `${head} ${resultTex(w)}`,
    text: `${k.toText()}·${u.name} ${resultText(w)}`,
    extra: { multiples: [{ k, c: w }] },
  }
}

export function linearCombination(
  alpha: SurdNumber,
  u: NamedVector,
  beta: SurdNumber,
  v: NamedVector,
): OperationResult {
  requireSameDimension(u, v)
  // Here P and Q are the scaled vectors, not points. With alpha = 2, u = (1, 0), beta = −3 and v =
  // (0, 1) they are (2, 0) and (0, −3), which gives w = (2, −3).
  const [P, Q] = [times(alpha, u.c), times(beta, v.c)]
  const w = plus(P, Q)
  const head = `${multipleTex(alpha, u)} + ${multipleTex(beta, v)}`
  const first = `${alpha.toText()}·${u.name}`
  // A negative beta follows a plus sign, so it gets parentheses; alpha opens the expression and
  // needs none.
  const second = `${beta.sign() < 0 ? `(${beta.toText()})` : beta.toText()}·${v.name}`
  return {
    title: 'Combinación lineal',
    value: vector(w),
    steps: formulas(
      `${head} = ${factorTex(alpha)}${componentsTex(u.c)} + ${factorTex(beta)}${componentsTex(v.c)}`,
      `= ${componentsTex(P)} + ${componentsTex(Q)}`,
      `= ${termwiseTex(P, '+', Q)}`,
      equalTo(w),
    ),
    notes: [
      `Primero se escala cada vector (${first} y ${second}) y luego se suman con la regla del paralelogramo.`,
      `Si ${u.name} y ${v.name} no son paralelos, TODO vector del plano que generan se escribe de una única forma así.`,
    ],
    tex: `${head} ${resultTex(w)}`,
    text: `${first} + ${second} ${resultText(w)}`,
    extra: {
      multiples: [
        { k: alpha, c: P },
        { k: beta, c: Q },
      ],
    },
  }
}

const multipleTex = (k: SurdNumber, u: NamedVector) => `${factorTex(k)}\\,${vectorSymbolTex(u)}`
