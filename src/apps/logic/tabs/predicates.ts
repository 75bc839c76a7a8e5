import { type FolContext, parseFolDefinitions } from '../../../domain/logic/first-order/definitions.ts'
import { type Bindings, evalFol, type FolEvaluator } from '../../../domain/logic/first-order/evaluate.ts'
import { type FolFormula, parseFolFormula } from '../../../domain/logic/first-order/syntax.ts'
import { formatSetValue as show } from '../../../domain/sets/finite-set.ts'
import {
  createKitForm,
  createKitOutput,
  formBehaviour,
  kitButton,
  kitCode,
  kitSplit,
} from '../../../kit/frames/kit/kit-form.ts'
import { kitBadge, kitCard, kitLazyFold, kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { folFormulaToText, folTermToText, negateFol, readFolSpanish } from '../first-order-text.ts'
import { type LogicTab, type LogicTabContext, someOf, truthGrid } from './parts.ts'

export function createPredicatesTab(context: LogicTabContext): LogicTab {
  const form = createKitForm(context, 'fol')
  const output = createKitOutput(() => {
    const world = form.read('folDefs', (text) => {
      const { errors, ...defined } = parseFolDefinitions(text)
      if (errors.length) throw new Error(errors.join(' · '))
      return defined
    })
    const formula = form.read('folFormula', parseFolFormula)
    const evaluator = evalFol(world)
    const { value, why } = explain(evaluator, formula, new Map())
    const [missing, { domain }] = [evaluator.undefinedTerm(), world]
    const reading = readFolSpanish(formula)
    const where = domain
      ? ` en D = {${someOf(domain.slice(0, 13).map(show), 12)}} (${domain.length} elementos)`
      : ''
    return [
      kitCard(
        'Resultado',
        kitCode(folFormulaToText(formula)),
        h('p', {}, kitBadge(value ? 'Verdadera' : 'Falsa', missing ? 'warn' : value ? 'ok' : 'bad'), where),
        h(
          'ul.lgk-list',
          {},
          why.map((sentence) => h('li', {}, sentence)),
        ),
        missing &&
          h(
            'p.warning',
            {},
            `El término ${folTermToText(missing)} no está definido para algún valor. Donde falta, lo que se afirma de él se ha tomado como falso.`,
          ),
      ),
      kitCard(
        'Negación',
        kitCode(folFormulaToText(negateFol(formula))),
        kitNote(
          `Se empuja ¬ hacia dentro: ¬∀ ≡ ∃¬, ¬∃ ≡ ∀¬, De Morgan y ¬(p → q) ≡ p ∧ ¬q.${missing ? '' : ` Su valor: ${value ? 'falsa' : 'verdadera'}.`}`,
        ),
      ),
      kitCard(
        'Lectura',
        h(
          'p',
          {},
          `«${reading.replace(/^(para|existe|si|no|ni|o)\b/, (word) => word[0]!.toUpperCase() + word.slice(1))}».`,
        ),
      ),
      instances(world, formula),
    ]
  })
  return {
    el: kitSplit(
      [
        form.field('folDefs', 'Dominio y definiciones', 'D = {1, …, 10}\nP(x) := x > 2', {
          rows: 4,
        }),
        form.field('folFormula', 'Fórmula', '∀x ∃y (y > x)'),
        form.symbols(['∀', '∃', '∃!', ...'¬∧∨→↔∈∉∣≠≤≥>{}:↵']),
        kitButton('Evaluar', output.show, 'primary'),
        kitNote(
          '«∀x P(x)» liga solo lo siguiente; con punto o dos puntos («∀x ∈ D: …») llega hasta el final. Predicados ya hechos: par, impar, primo, divide(a,b) o a ∣ b, cuadrado. Funciones: abs, mod, mcd, mcm, sqrt, min, max.',
        ),
      ],
      output.el,
    ),
    ...formBehaviour(form, output),
  }
}

/** The verdict, with the witness or counterexample of each leading quantifier. */
function explain(
  evaluator: FolEvaluator,
  node: FolFormula,
  bindings: Bindings,
): { value: boolean; why: string[] } {
  if (node.type !== 'quant') return { value: evaluator.evaluate(node, bindings), why: [] }
  const { q, v, over, body } = node
  const values = evaluator.collection(over, bindings)
  const name = !over ? 'D' : 'name' in over ? over.name : 'el conjunto'
  const at = (value: (typeof values)[number]) => new Map(bindings).set(v, value)
  const within = (value: (typeof values)[number]) => explain(evaluator, body, at(value)).why
  if (q === 'all') {
    const failing = values.find((value) => !evaluator.evaluate(body, at(value)))
    return failing === undefined
      ? { value: true, why: [`Se cumple para los ${values.length} valores de ${v} en ${name}.`] }
      : { value: false, why: [`Contraejemplo: ${v} = ${show(failing)}.`, ...within(failing)] }
  }
  const witnesses = values.filter((value) => evaluator.evaluate(body, at(value)))
  const [first, ...others] = witnesses
  if (first === undefined)
    return { value: false, why: [q === 'ex' ? `Ningún ${v} de ${name} lo cumple.` : 'Ninguno lo cumple.'] }
  if (q === 'ex')
    return {
      value: true,
      why: [
        `Testigo: ${v} = ${show(first)}${others.length ? ` (y ${others.length} más)` : ''}.`,
        ...within(first),
      ],
    }
  return others.length
    ? {
        value: false,
        why: [`Lo cumplen ${witnesses.length} valores: ${someOf(witnesses.slice(0, 9).map(show), 8)}.`],
      }
    : { value: true, why: [`Solo ${v} = ${show(first)} lo cumple.`] }
}

/** The body's value for each value of the first variable, or of the first two. */
function instances(world: FolContext, outer: FolFormula) {
  if (outer.type !== 'quant') return null
  const { collection, evaluate } = evalFol(world)
  const inner =
    outer.body.type === 'quant' && !(outer.body.over && 'items' in outer.body.over) ? outer.body : undefined
  const rows = collection(outer.over)
  const columns = inner && rows.length ? collection(inner.over) : [0]
  if (!rows.length || (inner ? rows.length * columns.length > 2500 : rows.length > 400)) return null
  const title = inner
    ? `Tabla ${outer.v} (filas) × ${inner.v} (columnas)`
    : `Instancias del cuerpo para cada ${outer.v}`
  return kitLazyFold(title, () => {
    try {
      const cells = rows.map((row) =>
        columns.map((column) => {
          const bindings = new Map([[outer.v, row]])
          return Number(
            inner ? evaluate(inner.body, bindings.set(inner.v, column)) : evaluate(outer.body, bindings),
          )
        }),
      )
      const headers = inner ? [`${outer.v} \\ ${inner.v}`, ...columns.map(show)] : [outer.v, 'valor']
      return [truthGrid(headers, rows.length, (at) => ({ cells: [show(rows[at]!), ...cells[at]!] }))]
    } catch (error) {
      return [kitNote((error as Error).message)]
    }
  })
}
