/*
 * Judges whether a typed rule or list of arrows is a function from A to B, and lays the result out
 * as cards. Domain, codomain and arrows are read first; image, classification, inverse and diagram
 * are all derived from the arrows. The finer verdicts, the inverse and the composition appear once
 * the arrows are found to be a function. A blank domain or codomain is filled in from the arrows,
 * and a note says so.
 */
import { formatSetValue, type SetValue } from '../../../domain/sets/finite-set.ts'
import type { ReadField } from '../../../kit/frames/controls.ts'
import {
  type Block,
  card,
  code,
  drawing,
  note,
  type Parts,
  paragraphOf,
  verdict,
} from '../../../kit/frames/kit/blocks.ts'
import { type Arrow, elementsOfArrows, readElementSet } from '../algebra/elements.ts'
import {
  classifyFunction,
  composeFunctions,
  distinct,
  functionFromRule,
  imageKey,
  judgeFunction,
} from '../algebra/functions.ts'
import type { Pair } from '../algebra/relations.ts'
import { drawSagittalDiagram } from '../drawings/diagrams.ts'
import type { SetsState } from '../state.ts'
import { numeralsOf, type SetsAnswer, setText } from './parts.ts'

/**
 * Applies to the longer of the two columns; exactly 60 is still drawn.
 */
const MOST_DRAWN = 60

export const functionAnswer: SetsAnswer = ({ funA, funB, funRule, funG }, read) => {
  // The rule is searched for elements just when A is blank. If that finds none, A is read from its
  // own field and the check below refuses an empty result.
  const listed = funA.trim() ? [] : read('funRule', (text) => elementsOfArrows(text, 'first'))
  const [A, given] = [listed.length ? listed : read('funA', readElementSet), read('funB', readElementSet)]
  if (!A.length) throw new Error('Escribe el dominio A.')
  const f = read('funRule', (text) => functionFromRule(A, given, text))
  const image = distinct(f.map(([, b]) => b))
  // The arrows must be read before B is settled, since a blank codomain becomes their image.
  const B = given.length ? given : image
  const { holds, why } = judgeFunction(A, B, f)
  const { injective, surjective } = classifyFunction(B, f)
  const inverse = f.map(([a, b]): Arrow => [b, a])
  // The reversed arrows go through the same judge, with B as the domain. From 1→a and 2→a come a→1
  // and a→2, two images for a, so the inverse is no function.
  const back = judgeFunction(B, A, inverse, ['f⁻¹', 'B', 'A'])
  return [
    card(
      'Clasificación',
      code(`f = ${setText(f)}`),
      verdict(holds, ['Es función', 'No es función'], why),
      holds && [
        verdict(injective.holds, ['Inyectiva', 'No inyectiva'], injective.why),
        verdict(surjective.holds, ['Sobreyectiva', 'No sobreyectiva'], surjective.why),
        verdict(injective.holds && surjective.holds, ['Biyectiva', 'No biyectiva'], '', 'warn'),
      ],
      code(`Imagen f(A) = ${setText(image)}`),
      numeralsOf(funA, funB, funRule, funG),
      listed.length > 0 && note('Sin dominio, se toman los primeros elementos de los pares.'),
      !given.length && note('Sin codominio, se toma B = f(A).'),
    ),
    card('Diagrama sagital', diagram(A, B, image, f)),
    holds &&
      card(
        'Inversa',
        code(`f⁻¹ = ${setText(inverse)}`),
        verdict(back.holds, ['f⁻¹ es función', 'f⁻¹ no es función'], back.why, 'warn'),
      ),
    holds && funG.trim() && card('Composición g ∘ f', composition(f, read)),
  ]
}

/**
 * A g that cannot be read or composed becomes a message inside its own card, so the cards about f
 * remain.
 */
function composition(f: Arrow[], read: ReadField<SetsState>): Parts<Block> {
  try {
    const { g, composed } = read('funG', (text) => composeFunctions(text, f))
    return [
      code(`g = ${setText(g, 500)}`),
      code(`(g ∘ f) = ${setText(composed)}`),
      note('Primero se aplica f y luego g: (g ∘ f)(x) = g(f(x)).'),
    ]
  } catch (error) {
    return [paragraphOf('error')((error as Error).message)]
  }
}

/** Images that B lacks stand under it. */
function diagram(A: SetValue[], B: SetValue[], image: SetValue[], f: Arrow[]) {
  const inside = new Set(B.map(imageKey))
  // Strays go after the elements of B, so `B.length`, passed to the drawing, marks where they
  // begin.
  const right = [...B, ...image.filter((b) => !inside.has(imageKey(b)))]
  if (Math.max(A.length, right.length) > MOST_DRAWN)
    return note(`Con más de ${MOST_DRAWN} elementos no se dibuja el diagrama.`)
  const [from, to] = [A.map(imageKey), right.map(imageKey)]
  // An arrow that starts outside A gets index −1 and is left out of the drawing.
  const pairs = f
    .map(([a, b]): Pair => [from.indexOf(imageKey(a)), to.indexOf(imageKey(b))])
    .filter(([a]) => a >= 0)
  return drawing(() => drawSagittalDiagram(A.map(formatSetValue), right.map(formatSetValue), pairs, B.length))
}
