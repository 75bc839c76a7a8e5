import type { AngleUnit } from '../../../engines/engine.ts'
import { angleInUse } from '../../../engines/numeric/angle-in-use.ts'
import { ANGLE_NAMES } from '../../../engines/text/wording.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import { type Children, optionsOf } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import {
  createCasPanel,
  type TgTab,
  tgButton,
  tgError,
  tgFieldsOf,
  tgFill,
  tgNote,
  tgRow,
  tgSection,
  tgSegmented,
} from '../../../kit/frames/tool-frame.ts'
import { createSolver } from '../../../kit/solver.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { numberText } from '../numbers.ts'
import { formPart, formula, output, verdict } from '../parts.ts'
import type { TrigApi } from '../state.ts'
import { type Identity, TRIG_IDENTITIES } from './catalogue.ts'
import {
  HALF_TURN,
  type IdentityCheck,
  type Judgement,
  type ReadIdentity,
  readIdentity,
  readSide,
  splitIdentity,
} from './check.ts'
import { proveIdentity, simplifyExpression, undecided } from './exact.ts'
import { lettersOf } from './letters.ts'
import type { Question } from './worker.ts'

const MODES = optionsOf({ verify: 'Verificar identidad', simplify: 'Simplificar' })

export function createIdentitiesTab(api: TrigApi): TgTab {
  const { ctx, persist } = api
  const state = api.state.idn
  const [form, numeric] = [formPart(), output()]
  const panel = createCasPanel()
  const judge = createSolver<Question, Judgement>(
    () => new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' }),
  )
  let asked = new AbortController()
  let shownIn: AngleUnit | undefined
  const modes = unsaid(
    tgSegmented('Modo', MODES, state.mode, (mode) => {
      state.mode = mode
      persist()
      showForm()
    }),
  )

  /** An answer belongs to the texts that asked for it. */
  function clear() {
    asked.abort()
    asked = new AbortController()
    tgFill(numeric)
    panel.show()
  }

  function showForm() {
    const field = tgFieldsOf(api, state, clear)
    const wide = { wide: true, live: true }
    const button = (label: string) => tgButton(label, compute, { primary: true })
    modes.set(state.mode)
    clear()
    if (state.mode === 'simplify') {
      return tgFill(form, tgRow(field('expr', 'Expresión', wide), button('Simplificar (enter)')))
    }
    tgFill(
      form,
      tgRow([field('lhs', 'Izquierda', wide), field('rhs', 'Derecha', wide)], button('Verificar (enter)')),
      tgNote('Con una o dos letras: x, α, a y b… Se admite sen, tg, cosec, π y potencias como sin(x)^2.'),
    )
  }

  /** Shows what the numbers say, and then why: a counterexample is enough, anything else may have a proof. */
  function testWithNumbers(angle: AngleUnit, { isProved }: { isProved: boolean }) {
    const { settled, notes } = readTogether({ lhs: state.lhs, rhs: state.rhs }, [])
    const sides = [settled.lhs, settled.rhs] as const
    const identity = readIdentity(sides, angle)
    if ('unreadable' in identity) {
      const field = form.querySelectorAll('input')[identity.unreadable]
      return tgFill(
        numeric,
        tgError('No entiendo alguno de los miembros (usa una o dos letras como variables).', field),
      )
    }
    const { signal } = asked
    panel.run(api.cas, async (cas) => {
      const { check, holdsIn } = await judge.solve({ sides, angle }, signal)
      tgFill(numeric, notes.map(tgNote), describeCheck(identity, check))
      if (check.verdict !== 'falsa') return isProved ? proveIdentity(ctx, cas, identity) : []
      return tgNote(
        holdsIn
          ? `No lo es con los ángulos en ${ANGLE_NAMES[angle]}, pero sí en ${ANGLE_NAMES[holdsIn]}: cambia la medida angular arriba.`
          : 'No es identidad: basta un contraejemplo.',
      )
    })
  }

  /** Begins anew, in the angle unit in use. */
  function answerAnew(isProved: boolean) {
    shownIn = angleInUse()
    clear()
    if (state.mode === 'verify') testWithNumbers(shownIn, { isProved })
  }

  function compute() {
    const sides = state.mode === 'verify' && splitIdentity(state.lhs)
    if (sides) {
      Object.assign(state, sides)
      persist()
      showForm()
    }
    answerAnew(true)
    if (state.mode === 'verify') return
    const letters = lettersOf(state.expr)
    const expression = readSide(letters.read(state.expr), shownIn)
    if (expression) {
      tgFill(numeric, readTogether({ expr: state.expr }, []).notes.map(tgNote))
      const { signal } = asked
      panel.run(api.cas, (cas) =>
        simplifyExpression(ctx, cas, expression, letters, (answer) =>
          judge.solve({ expression: expression.casText, answer, angle: expression.angle }, signal),
        ),
      )
    } else tgFill(numeric, tgError('No entiendo la expresión.', form.querySelector('input')!))
  }

  function verify(identity: Identity) {
    Object.assign(state, { mode: 'verify', ...inUnit(identity) })
    persist()
    showForm()
    api.expectAnswer()
    compute()
  }

  showForm()
  const answer = h('.tg-out', {}, numeric, panel.el)
  return {
    el: h('div', {}, modes, form, answer, catalogue(ctx, verify)),
    answer,
    render: () => shownIn === angleInUse() || answerAnew(false),
    compute,
    destroy() {
      clear()
      judge.dispose()
    },
    menu: () =>
      TRIG_IDENTITIES.map(({ name, items }) => ({
        label: name,
        children: items.map((item) => {
          const { lhs, rhs } = inUnit(item)
          return { label: `${lhs} = ${rhs}`, run: () => verify(item) }
        }),
      })),
  }
}

/** The sides as they are typed in the angle unit in use. */
const inUnit = ({ lhs, rhs }: Identity) => {
  const angle = angleInUse()
  return { lhs: angle === 'rad' ? lhs : lhs.replace('pi/2', `${HALF_TURN[angle] / 2}`), rhs }
}

function describeCheck({ letters, lhs, rhs }: ReadIdentity, check: IdentityCheck) {
  if (check.verdict === 'falsa') {
    const { L, R } = check.counter
    const at = (['x', 'y'] as const)
      .filter((variable) => [...lhs.uses, ...rhs.uses].includes(variable))
      .map((variable) => `${letters.nameOf(variable)} = ${numberText(check.counter[variable])}`)
    // Sides that differ must not be written alike.
    const decimals = Math.abs(L - R) < 2e-6 ? 10 : 6
    return verdict(
      `FALSA: ${at.length ? `en ${at.join(', ')} ` : ''}la izquierda vale ${numberText(L, decimals)} y la derecha ${numberText(R, decimals)}.`,
      false,
    )
  }
  return check.verdict === 'cierta'
    ? verdict(`Numéricamente cierta (${check.checked} puntos al azar coinciden).`, true)
    : verdict(undecided(check))
}

function catalogue(ctx: TrigApi['ctx'], verify: (identity: Identity) => void) {
  const row = (identity: Identity) =>
    h(
      '.trg-identity',
      {},
      formula(ctx, identity.latex),
      tgButton('Verificar', () => verify(identity), { title: 'Comprobar esta identidad' }),
    )
  return foldedSection('Catálogo de identidades', () =>
    TRIG_IDENTITIES.map(({ name, items }) =>
      h(
        '.trg-group',
        {},
        foldedSection(name, () => items.map(row)),
      ),
    ),
  )
}

/** A closed section, whose content is made when it is first opened. */
function foldedSection(title: string, content: () => Children) {
  const section = tgSection(title)
  section.open = false
  section.firstElementChild!.addEventListener('click', () => section.append(h('.tg-out', {}, content())), {
    once: true,
  })
  return section
}
