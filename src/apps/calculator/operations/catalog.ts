/*
 * Gathers the operations of all topic modules in one list and links each word of the topic
 * taxonomy to whatever answers it. A word is looked up by its path, category/subtopic/word, first
 * among the operations and then in a table of apps; the menu turns the result into an entry that
 * runs or is disabled. Submenus are functions, so exam locks are read when a submenu is opened and
 * not when the menu is made. The paths in the taxonomy, in each operation's `item` and in the app
 * table must agree to the letter, accents included, or the word is left without an answer.
 */
import { calculusPattern } from '../../../engines/text/calculus-lines.ts'
import { appRegistry } from '../../../shell/apps/registry.ts'
import { examController } from '../../../shell/exam/controller.ts'
import { topicTaxonomy } from '../../../shell/home/topics.ts'
import type { CalcMenuItem } from '../menus/menu-stack.ts'
import type { OperationField } from './fields.ts'
import { type OperationSpec, submissionOf, topicLabel } from './operation.ts'
import { algebra } from './topics/algebra.ts'
import { arithmetic } from './topics/arithmetic.ts'
import { calculus } from './topics/calculus.ts'
import { discrete } from './topics/discrete.ts'
import { distributions } from './topics/distributions.ts'
import { geometry } from './topics/geometry.ts'
import { matrices } from './topics/matrices.ts'
import { sciences } from './topics/sciences.ts'
import { statistics } from './topics/statistics.ts'
import { templates } from './topics/templates.ts'
import { trigonometry } from './topics/trigonometry.ts'

/** Every operation that the calculator does itself. */
export const operations: readonly OperationSpec[] = [
  ...templates,
  ...arithmetic,
  ...trigonometry,
  ...geometry,
  ...algebra,
  ...matrices,
  ...calculus,
  ...discrete,
  ...sciences,
  ...statistics,
  ...distributions,
]

/** What answers a topic: an operation, or the app that does it. */
export type TopicAnswer = { op: OperationSpec } | { app: AppPlace }

/**
 * The name is what the menu hint shows. Without a tab, as for `graph2d`, `openApp` receives
 * undefined in its place.
 */
type AppPlace = readonly [id: string, name: string, tab?: string]

/** Looks up a topic word by its path in the catalog of topics. */
export function lookupOperation(category: string, subtopic: string, word: string): TopicAnswer | undefined {
  const path = `${category}/${subtopic}/${word}`
  // An operation goes before an app, so it also takes its word out of a `*` entry that covers the
  // rest of the subtopic.
  const op = byItem.get(path)
  if (op) return { op }
  // The exact path is tried before the wildcard: `algebra/complejos/raíces n-ésimas` opens the tab
  // Raíces, while other words of that subtopic fall through to Calcular.
  const app = APPS[path] ?? APPS[`${category}/${subtopic}/*`]
  return app && { app }
}

/** The Operaciones menu: categories, their subtopics, and one entry for each topic word. */
export function catalogMenu(actions: {
  openOp(spec: OperationSpec): void
  openApp(id: string, tab?: string): void
}): CalcMenuItem[] {
  return topicTaxonomy.map((category) => ({
    label: category.name,
    submenu: () =>
      category.sub.map((topic) => ({
        label: topic.name,
        submenu: () =>
          topic.items.map((word) => {
            const label = topicLabel(word)
            const answer = lookupOperation(category.id, topic.id, word)
            // The word stays visible but gets no `run`, which is how the tests recognise a topic
            // without an answer.
            if (!answer) return { label, hint: 'pronto', disabled: true }
            // This has to come before the two branches below, because both apps and operations can
            // be locked.
            if (isLocked(answer)) return { label, hint: 'no en este examen', disabled: true }
            if ('app' in answer) {
              const [id, name, tab] = answer.app
              return { label, hint: `→ ${name}`, run: () => actions.openApp(id, tab) }
            }
            const { op } = answer
            // The hint is spread in only for operations that insert a template; for the others the
            // entry has no `hint` property at all.
            return { label, ...(op.insert && { hint: 'plantilla' }), run: () => actions.openOp(op) }
          }),
      })),
  }))
}

/** Whether an exam has locked the app or the engine that answers the topic; an operation is judged by its example. */
function isLocked(answer: TopicAnswer): boolean {
  // Any reason other than null counts as a lock.
  if ('app' in answer) return appRegistry.blockReason(answer.app[0]) !== null
  const { op } = answer
  // Leaving early here avoids building a submission for each menu entry when the algebra engine is
  // available.
  if (!examController.isEngineBlocked('cas')) return false
  // A template has no form to try out, so its text decides: it is locked if it contains calculus
  // notation.
  if (!op.fields) return calculusPattern.test(op.insert)
  const examples = Object.entries<OperationField>(op.fields).map(([key, { value }]) => [key, value])
  // The form is submitted with its own examples, and only the kind `cas` is locked. `submissionOf`
  // throws on data it refuses and nothing catches that here, so an invalid example would break the
  // submenu during an exam.
  return submissionOf(op, Object.fromEntries(examples)).kind === 'cas'
}

/**
 * Built once when the module loads. If two operations share an `item`, the later one in
 * `operations` takes the path.
 */
const byItem = new Map(operations.map((operation) => [operation.item, operation]))

/** Topics that have an app of their own; `*` stands for every word below. */
const APPS: Readonly<Record<string, AppPlace>> = {
  'algebra/complejos/raíces n-ésimas': ['complex', 'Complejos', 'Raíces'],
  'algebra/complejos/*': ['complex', 'Complejos', 'Calcular'],
  'lineal/sistemas/eliminación gaussiana': ['matrices', 'Matrices', 'Eliminación'],
  'lineal/descomposiciones/LU': ['numerical', 'Métodos numéricos', 'Sistemas'],
  'lineal/descomposiciones/Cholesky': ['numerical', 'Métodos numéricos', 'Sistemas'],
  'lineal/descomposiciones/QR': ['matrices', 'Matrices', 'Descomposiciones'],
  'lineal/descomposiciones/SVD': ['matrices', 'Matrices', 'Descomposiciones'],
  'geometria/analitica/cónicas': ['graph2d', 'Gráficas 2D'],
  'transformadas/discretas/DFT / FFT': ['fourier', 'Fourier', 'DFT/FFT'],
  'discreta/logica/tabla de verdad': ['logic', 'Lógica', 'Tabla'],
  'discreta/logica/operaciones con conjuntos': ['sets', 'Conjuntos', 'Operaciones'],
  'estadistica/inferencia/*': ['stats', 'Estadística', 'Inferencia'],
  'numerico/raices/*': ['numerical', 'Métodos numéricos', 'Raíces'],
  'numerico/aproximacion/interpolación': ['numerical', 'Métodos numéricos', 'Interpolación'],
  'numerico/aproximacion/Simpson': ['numerical', 'Métodos numéricos', 'Deriv./Integ.'],
  'numerico/optimizacion/programación lineal': ['optim', 'Optimización', 'Modelo'],
  'numerico/optimizacion/simplex': ['optim', 'Optimización', 'Simplex'],
  'numerico/optimizacion/transporte': ['optim', 'Optimización', 'Transporte'],
  'aplicadas/unidades/constantes físicas': ['units', 'Unidades', 'Constantes'],
  'aplicadas/finanzas/VPN y TIR': ['finance', 'Finanzas', 'Flujos'],
}
