/*
 * Builds the panel with the results for the polynomial on show and the fields that steer them. The
 * fields write straight into the tab's state and then call `onParams`. `update` takes the model
 * from the study and fills in the numeric results, while the polynomial, general term and
 * convergence go through `showForms`, with or without the algebra engine's answer. `forget`
 * cancels an answer still awaited.
 */
import { readNumber } from '../../../engines/typed/numbers.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import {
  type TgApi,
  tgButton,
  tgCheckbox,
  tgFill,
  tgRow,
  tgSection,
  tgTextField,
} from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { TaylorModel } from '../approximation/model.ts'
import type { TaylorAppState } from '../state.ts'
import { createExactForms, type ExactForms } from './exact-forms.ts'
import type { Study } from './study.ts'
import {
  convergenceText,
  degreeText,
  generalTermText,
  padeText,
  polynomialText,
  remainderText,
} from './texts.ts'

/** What can be said of the polynomial on show. `onParams` is told when interval, precision or approximant change. */
export function createTaylorPanel(
  { ctx, state: { t }, persist, cas }: TgApi<TaylorAppState>,
  study: Study,
  onParams: () => void,
) {
  const exact = createExactForms(cas)
  // Null until the first `update` and while the study has a problem; the exact button and
  // `showForms` do nothing then.
  let model: TaylorModel | null = null

  /** A number of the state, of which `note` hears the text; `nearest` gives one that will do, and `usual` holds where none is written. */
  function numberField<Key extends PropertyKey>(
    label: string,
    title: string,
    record: Record<Key, number>,
    key: Key,
    nearest = (value: number) => value,
    usual?: () => number,
    note?: (text: string) => void,
  ) {
    // Returns whether the text was accepted. Empty text takes the usual value if the field has
    // one; otherwise it is refused like any unreadable number, and the state stays as it was.
    function read(text: string) {
      const typed = text ? readNumber(text) : (usual?.() ?? null)
      if (typed === null) ctx.toast(`${title}: escribe un número.`, 'error')
      else {
        // The number and the note are stored before `onParams`, so that its listener finds both up
        // to date.
        record[key] = nearest(typed)
        note?.(text)
        onParams()
      }
      return typed !== null
    }
    const field = tgTextField(label, shortText(record[key]), read, { title, w: '5.5em' })
    // A focused field is left alone, or an update would overwrite what is being typed.
    const show = () => document.activeElement === field.control || field.set(shortText(record[key]))
    return Object.assign(field, { show })
  }
  // Degrees are rounded and then held between 0 and 12: 3.6 becomes 4, and 15 becomes 12.
  const padeDegree = (title: string, side: 'L' | 'M') =>
    saidAs(
      numberField(side, title, t.pade, side, (value) => Math.max(0, Math.min(12, Math.round(value)))),
      { value: () => (t.pade.on ? undefined : '') },
    )
  // An end left empty follows `study.usualEnd`; `typedEnds` records which ends were written by
  // hand.
  const end = (label: string, title: string, side: 0 | 1) => {
    const usual = () => study.usualEnd(side)
    return numberField(label, title, t.interval, side, undefined, usual, (text) => {
      t.typedEnds[side] = text !== ''
    })
  }
  const left = end('desde', 'Extremo izquierdo del intervalo', 0)
  const right = end('hasta', 'Extremo derecho del intervalo', 1)
  // A precision of zero or less is dropped in favour of the one already held.
  const precision = numberField('Precisión ε =', 'Precisión ε', t, 'eps', (eps) => (eps > 0 ? eps : t.eps))
  const showPade = tgCheckbox('Mostrar Padé', t.pade.on, (isOn) => {
    t.pade.on = isOn
    onParams()
  })
  const exactButton = tgButton(
    'Exacto (CAS)',
    () => {
      // The choice is saved, so later updates ask the engine by themselves; this first request
      // goes without delay.
      t.cas = true
      persist()
      if (model) exact.ask(model, t, 0, showForms)
    },
    { title: 'Calcular las formas exactas con SymPy' },
  )

  const tag = h('span.note')
  const out = {
    polynomial: answer(),
    term: part(),
    radius: part(),
    remainder: answer(),
    degree: answer(),
    pade: answer(),
  }

  const el = h(
    '.tay-panel',
    {},
    tgSection('Polinomio de Taylor', out.polynomial, tgRow(exactButton, tag)),
    tgSection('Término general', out.term),
    tgSection('Convergencia', out.radius),
    tgSection('Resto de Lagrange', tgRow(h('span.tay-lead', {}, 'Intervalo I'), left, right), out.remainder),
    tgSection('Grado necesario', tgRow(precision, h('span.tay-lead', {}, 'en I')), out.degree),
    tgSection(
      'Aproximante de Padé',
      tgRow(showPade, padeDegree('Grado del numerador L', 'L'), padeDegree('Grado del denominador M', 'M')),
      out.pade,
    ),
  )

  // Runs several times for one request: while busy, when the polynomial arrives, and again with
  // the general term. With empty forms it shows the numeric results.
  function showForms(forms: ExactForms) {
    if (!model) return
    const { info, error, isBusy } = forms
    // An error comes first, and `info` before `isBusy`, so the tag already says exact while the
    // general term is still being worked out.
    tag.textContent = error
      ? `· CAS: ${error}`
      : info
        ? '· exacto (CAS)'
        : isBusy
          ? '· calculando con el CAS…'
          : '· numérico'
    tag.ariaBusy = String(Boolean(isBusy))
    tgFill(out.polynomial, polynomialText(ctx, model, t, info))
    tgFill(out.term, generalTermText(ctx, model, t, forms))
    tgFill(out.radius, convergenceText(ctx, model, info))
  }

  return {
    el,
    /** An answer that is on its way no longer counts. `isBusy` says that an update will follow. */
    forget({ isBusy = false } = {}) {
      exact.cancel()
      el.ariaBusy = String(isBusy)
      tag.ariaBusy = null
    },
    showNumbers() {
      for (const field of [left, right, precision]) field.show()
    },
    update() {
      model = study.problem ? null : study.model
      el.ariaBusy = null
      el.hidden = !model
      if (!model) return
      // The wait of 700 ms lets a quick run of changes cancel one another, since each `ask` drops
      // the one before. Forms already held for the same request appear at once.
      if (t.cas) exact.ask(model, t, 700, showForms)
      else showForms({})
      const remainders = study.remainders()
      // The remainders are indexed by degree, so the list must reach `t.N`.
      tgFill(out.remainder, remainderText(ctx, t, remainders[t.N]!))
      tgFill(out.degree, degreeText(remainders, t))
      tgFill(out.pade, padeText(ctx, model, t))
    },
  }
}

/**
 * Ten digits hide rounding noise, so 0.1 + 0.2 reads 0.3. Sizes under 0.001 turn exponential, as
 * 0.0005 to 5e-4, but zero stays 0.
 */
function shortText(value: number): string {
  const rounded = Number(value.toPrecision(10))
  return rounded && Math.abs(rounded) < 1e-3 ? rounded.toExponential() : String(rounded)
}

const part = () => h('.tay-part')
/** What the fields of its section ask for, or those above all: Enter in them brings it into view. */
const answer = () => h('.tay-part', { 'aria-live': 'polite' })
