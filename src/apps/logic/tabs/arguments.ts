import { readPart } from '../../../domain/logic/connectives.ts'
import { type Formula, formulaToText, parseFormula } from '../../../domain/logic/formula.ts'
import { bitOf, checkArgument } from '../../../domain/logic/truth.ts'
import { placesOf } from '../../../engines/typed/items.ts'
import { heading } from '../../../kit/frames/controls.ts'
import {
  createKitForm,
  createKitOutput,
  kitButton,
  kitCode,
  kitSplit,
} from '../../../kit/frames/kit/kit-form.ts'
import { kitBadge, kitCard, kitFold, kitNote, kitTable } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { checkDerivation, type LineVerdict } from '../deduction/derivation.ts'
import { deductionRules } from '../deduction/rules.ts'
import {
  assignmentText,
  CONNECTIVE_KEYS,
  type LogicTab,
  type LogicTabContext,
  readingNotes,
  truthGrid,
} from './parts.ts'

export function createArgumentsTab(context: LogicTabContext): LogicTab {
  const form = createKitForm(context, 'logic')

  const notes = () =>
    readingNotes(context, ['premises', 'conclusion'], () => {
      form.sync()
      validity.show()
    })
  const validity = createKitOutput(() => {
    const premises = form.read('premises', readPremises)
    const conclusion = form.read('conclusion', parseFormula)
    const { vars, valid, consistent, counterexamples, assumed, valuesOf } = checkArgument(
      premises,
      conclusion,
    )
    const reason = !valid
      ? `Hay ${counterexamples.length} fila(s) con premisas verdaderas y conclusión falsa.`
      : consistent
        ? 'En toda fila en que las premisas son verdaderas, la conclusión también lo es.'
        : 'Las premisas son inconsistentes (nunca son verdaderas a la vez): el argumento es válido de forma trivial.'
    const [texts, concluded] = [premises.map(formulaToText), formulaToText(conclusion)]
    const row = (at: number) => {
      const m = assumed.length - 1 - at
      const cells = [
        ...vars.map((_, k) => bitOf(m, k, vars.length)),
        ...[...premises, conclusion].map((formula) => valuesOf(formula)[m]),
      ]
      return { cells, cls: assumed[m] === 1 && (cells.at(-1) ? 'is-hl' : 'is-refuting') }
    }
    return [
      kitCard(
        'Resultado',
        kitCode(`${texts.join(', ') || '∅'} ⊢ ${concluded}`),
        h('p', {}, kitBadge(valid ? 'Válido' : 'No válido', valid ? 'ok' : 'bad'), ` ${reason}`),
      ),
      !valid && kitCard('Contraejemplo', kitCode(assignmentText(vars, counterexamples[0]!))),
      vars.length <= 8 &&
        kitFold(
          'Tabla de verdad del argumento',
          !valid,
          truthGrid(
            [...vars, ...texts.map((text, at) => `P${at + 1}: ${text}`), `C: ${concluded}`],
            assumed.length,
            row,
          ),
          kitNote(
            'Resaltadas: filas con todas las premisas verdaderas (en rojo, las que refutan el argumento).',
          ),
        ),
    ]
  }, notes)

  const derivationNotes = () => readingNotes(context, ['derivation'], () => derivation.show())
  const derivation = createKitOutput(() => {
    const { ok, summary, lines } = form.read('derivation', checkDerivation)
    const verdict = h('p', {}, kitBadge(ok ? 'Correcta' : 'Revisar', ok ? 'ok' : 'bad'), ` ${summary}`)
    return [kitCard('Verificación', verdict, h('ol.lg-proof', {}, lines.map(lineView)))]
  }, derivationNotes)

  /** What Enter does outside the fields, and what comes into view. */
  let last = validity
  function show(output: typeof last) {
    last = output
    output.show()
  }
  const argumentSection = kitSplit(
    [
      heading('Validez de un argumento'),
      form.field('premises', 'Premisas (una por línea)', 'p → q\n¬q', { rows: 3 }),
      form.field('conclusion', 'Conclusión', '¬p'),
      form.symbols([...CONNECTIVE_KEYS, '↵']),
      kitButton('¿Es válido?', () => show(validity), 'primary'),
    ],
    validity.el,
  )
  const derivationSection = kitSplit(
    [
      heading('Deducción natural'),
      form.field(
        'derivation',
        'Derivación (n. fórmula   Regla refs)',
        '1. p → q   Premisa\n2. ¬q   Premisa\n3. ¬p   MT 1, 2',
        { rows: 7 },
      ),
      form.symbols([...CONNECTIVE_KEYS, '↵']),
      kitButton('Verificar derivación', () => show(derivation), 'primary'),
      kitFold(
        'Reglas disponibles',
        false,
        kitTable(
          ['Regla', 'Nombre', 'Forma'],
          deductionRules.map(({ id, title, form }) => [id, title, form]),
        ),
        kitNote(
          'Sup abre una subprueba; PC i-j y RAA i-j la cierran. Las reglas de reemplazo (DN, DM, Conm, …) se verifican por equivalencia lógica con la línea citada.',
        ),
      ),
    ],
    derivation.el,
  )
  for (const [section, output] of [
    [argumentSection, validity],
    [derivationSection, derivation],
  ] as const) {
    for (const type of ['focusin', 'pointerdown']) {
      section.addEventListener(type, () => {
        last = output
      })
    }
  }

  return {
    el: h('div', {}, argumentSection, derivationSection),
    get answer() {
      return last.el
    },
    fields: form.fields,
    run: () => last.show(),
    onShow() {
      validity.showOnce()
      derivation.showOnce()
    },
    load(fields) {
      form.sync()
      show(fields.derivation ? derivation : validity)
    },
  }
}

function readPremises(text: string): Formula[] {
  const rows = text.split('\n')
  const premises = rows.flatMap((row, at) => {
    const parts = row.split(';')
    const read = (part: string, start: number) => {
      try {
        return readPart(start, () => parseFormula(part))
      } catch (error) {
        throw rows.length > 1 ? new Error(`Línea ${at + 1}: ${(error as Error).message}`) : error
      }
    }
    return placesOf(row, parts).flatMap((start, k) => (parts[k]!.trim() ? read(parts[k]!, start) : []))
  })
  if (premises.length > 50) throw new Error('Máximo 50 premisas.')
  return premises
}

function lineView({ n, formula, rule, refs, ok, msg, depth }: LineVerdict) {
  return h(
    'li',
    { style: `--depth: ${Math.min(depth, 8)}` },
    h('span', {}, `${n}.`),
    h('b', {}, formula),
    h('span', {}, `${rule} ${refs.join(',')}`.trim()),
    h('small', { class: ok ? 'is-true' : 'is-false' }, ok ? `✓ ${msg.replace(' ✓', '')}` : `✗ ${msg}`),
  )
}
