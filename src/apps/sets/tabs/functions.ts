import { formatSetValue, type SetValue } from '../../../domain/sets/finite-set.ts'
import {
  createKitForm,
  createKitOutput,
  formBehaviour,
  kitButton,
  kitCode,
  kitSplit,
} from '../../../kit/frames/kit/kit-form.ts'
import { kitCard, kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { readElementSet } from '../algebra/elements.ts'
import {
  type Arrow,
  classifyFunction,
  composeFunctions,
  distinct,
  functionFromRule,
  imageKey,
  judgeFunction,
} from '../algebra/functions.ts'
import type { Pair } from '../algebra/relations.ts'
import { drawSagittalDiagram } from '../drawings/diagrams.ts'
import type { SetsTab, SetsTabContext } from '../state.ts'
import { setText, verdict } from './parts.ts'

const MOST_DRAWN = 60

export function createFunctionsTab(context: SetsTabContext): SetsTab {
  const form = createKitForm(context, 'fol')
  const output = createKitOutput(() => {
    const [A, given] = [form.read('funA', readElementSet), form.read('funB', readElementSet)]
    if (!A.length) throw new Error('Escribe el dominio A.')
    const f = form.read('funRule', (text) => functionFromRule(A, given, text))
    const image = distinct(f.map(([, b]) => b))
    const B = given.length ? given : image
    const { holds, why } = judgeFunction(A, B, f)
    const { injective, surjective } = classifyFunction(B, f)
    const inverse = f.map(([a, b]): Arrow => [b, a])
    const back = judgeFunction(B, A, inverse, ['f⁻¹', 'B', 'A'])
    return [
      kitCard(
        'Clasificación',
        kitCode(`f = ${setText(f)}`),
        verdict(holds, ['Es función', 'No es función'], why),
        holds && [
          verdict(injective.holds, ['Inyectiva', 'No inyectiva'], injective.why),
          verdict(surjective.holds, ['Sobreyectiva', 'No sobreyectiva'], surjective.why),
          verdict(injective.holds && surjective.holds, ['Biyectiva', 'No biyectiva'], '', 'warn'),
        ],
        kitCode(`Imagen f(A) = ${setText(image)}`),
        !given.length && kitNote('Sin codominio, se toma B = f(A).'),
      ),
      kitCard('Diagrama sagital', diagram(A, B, image, f)),
      holds &&
        kitCard(
          'Inversa',
          kitCode(`f⁻¹ = ${setText(inverse)}`),
          verdict(back.holds, ['f⁻¹ es función', 'f⁻¹ no es función'], back.why, 'warn'),
        ),
      holds && context.state.funG.trim() && kitCard('Composición g ∘ f', composition(f)),
    ]
  })

  function composition(f: Arrow[]) {
    try {
      const { g, composed } = form.read('funG', (text) => composeFunctions(text, f))
      return [
        kitCode(`g = ${setText(g, 500)}`),
        kitCode(`(g ∘ f) = ${setText(composed)}`),
        kitNote('Primero se aplica f y luego g: (g ∘ f)(x) = g(f(x)).'),
      ]
    } catch (error) {
      return h('p.error', {}, (error as Error).message)
    }
  }
  return {
    el: kitSplit(
      [
        h(
          '.row',
          {},
          form.field('funA', 'Dominio A', '{0, 1, 2, 3, 4}'),
          form.field('funB', 'Codominio B', '{0, 1, 2, 3, 4}'),
        ),
        form.field('funRule', 'f: regla en x o pares', '2x mod 5   o   (1,a), (2,b)'),
        form.symbols([...'{}|', ' mod ']),
        h(
          '.row',
          {},
          form.field('funG', 'g (opcional, para g ∘ f)', 'x + 1'),
          kitButton('Analizar', output.show, 'primary'),
        ),
        kitNote(
          'Regla con x: 2x + 1, x^2 mod 5, abs(x − 2)… g se aplica sobre las imágenes de f (su codominio se calcula).',
        ),
      ],
      output.el,
    ),
    ...formBehaviour(form, output),
  }
}

/** Images that B lacks stand under it. */
function diagram(A: SetValue[], B: SetValue[], image: SetValue[], f: Arrow[]) {
  const inside = new Set(B.map(imageKey))
  const right = [...B, ...image.filter((b) => !inside.has(imageKey(b)))]
  if (Math.max(A.length, right.length) > MOST_DRAWN)
    return kitNote(`Con más de ${MOST_DRAWN} elementos no se dibuja el diagrama.`)
  const [from, to] = [A.map(imageKey), right.map(imageKey)]
  const pairs = f
    .map(([a, b]): Pair => [from.indexOf(imageKey(a)), to.indexOf(imageKey(b))])
    .filter(([a]) => a >= 0)
  return drawSagittalDiagram(A.map(formatSetValue), right.map(formatSetValue), pairs, B.length)
}
