/*
 * Finds the right kind of count through yes-or-no questions and passes it to `onUse`. The whole
 * position is `trail`, a string of 1s and 2s that `after` follows down the tree, so going back
 * drops its last character and starting over empties it. Buttons and keys alike go through `go`,
 * which stores the new trail and redraws the answers given and the question or outcome reached.
 * The trail lives in this closure and is not saved.
 */
import { countTypeById } from '../../domain/counting/count-types.ts'
import { textButton } from '../../kit/frames/controls.ts'
import { kitButton } from '../../kit/frames/kit/kit-form.ts'
import { type KitTab, kitCard, kitFold, kitNote, kitTable } from '../../kit/frames/kit/kit-frame.ts'
import type { AppContext } from '../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'

/**
 * The keys are also the ids given to `countTypeById`, whose result is used with `!`, so each has
 * to be a known count type.
 */
const WIZARD_FORMULAS = {
  V: 'V_{n,r} = \\frac{n!}{(n-r)!}',
  VR: 'VR_{n,r} = n^r',
  P: 'P_n = n!',
  PC: 'PC_n = (n-1)!',
  PR: 'P_n^{a,b,\\ldots} = \\frac{n!}{a!\\,b!\\cdots}',
  PCR: 'PCR_n^{a,b,\\ldots}\\ \\text{(Burnside)}',
  C: 'C_{n,r} = \\binom{n}{r} = \\frac{n!}{r!\\,(n-r)!}',
  CR: 'CR_{n,r} = \\binom{n+r-1}{r}',
}
/**
 * Outcomes are strings and questions are objects, so `typeof node === 'string'` is enough to tell
 * whether the tree has ended.
 */
type Outcome = keyof typeof WIZARD_FORMULAS

/** 1 is yes, 2 is no. */
interface Question {
  q: string
  help: string
  1: Question | Outcome
  2: Question | Outcome
}

/**
 * Each of the eight outcomes ends exactly one path of two to four answers: 2, 2 leads to C, and 1,
 * 2, 1, 1 to PC.
 */
const WIZARD_TREE: Question = {
  q: '¿Importa el orden en que se colocan los elementos?',
  help: 'Ejemplo: en «presidente y secretario» sí importa (Ana-Luis ≠ Luis-Ana); en «un comité de 2» no.',
  1: {
    q: '¿Se pueden repetir elementos?',
    help: 'Una clave 1-1-2 repite el 1; en una fila de personas nadie aparece dos veces.',
    1: {
      q: '¿Cada elemento aparece un número FIJO de veces y se usan todos (como las letras de una palabra)?',
      help: 'Anagramas de MISSISSIPPI: la S aparece exactamente 4 veces. En una clave cada cifra puede aparecer las veces que quiera.',
      1: {
        q: '¿Se colocan en círculo (girar no cambia la disposición)?',
        help: 'Collares y pulseras de cuentas de colores.',
        1: 'PCR',
        2: 'PR',
      },
      2: 'VR',
    },
    2: {
      q: '¿Se colocan TODOS los elementos?',
      help: 'Ordenar los 5 libros de un estante usa todos; elegir 3 cargos entre 10 personas, no.',
      1: {
        q: '¿En círculo (mesa redonda: girar no cambia nada)?',
        help: 'Sentar 6 personas alrededor de una mesa redonda.',
        1: 'PC',
        2: 'P',
      },
      2: 'V',
    },
  },
  2: {
    q: '¿Se pueden repetir elementos?',
    help: '3 bolas de helado de 5 sabores pueden ser 2 de fresa y 1 de limón (repite). En una mano de cartas no hay dos iguales.',
    1: 'CR',
    2: 'C',
  },
}

/** What follows such answers: the next question, or what to use. */
export const after = (answers: string) =>
  [...answers].reduce<Question | Outcome>(
    (node, answer) => (node as Question)[answer as '1' | '2'],
    WIZARD_TREE,
  )

/**
 * The path is written by hand: when the texts or the tree change, it has to point to the longest
 * question again. The cast holds as long as '11' stops at a question.
 */
const LONGEST_QUESTION = (after('11') as Question).q

export function createCountWizard(
  ctx: AppContext,
  onUse: (type: Outcome) => void,
): KitTab & { reset(): void } {
  // The answers so far, oldest first: '12' is yes, then no. Nothing may follow an outcome, because
  // `after` would then index into its string. `onKey` checks for this, and the outcome view offers
  // no replies.
  let trail = ''
  const [crumbs, body] = [h('ol.note'), h('div', { 'aria-live': 'polite' })]
  const nameOf = (type: Outcome) => countTypeById(type)!.name

  function formula(el: HTMLElement, type: Outcome) {
    ctx.renderLatex(el, `\\displaystyle ${WIZARD_FORMULAS[type]}`)
    return el
  }
  /** Whoever comes back asks for another count. */
  function use(type: Outcome) {
    go('')
    onUse(type)
  }
  // The one place that changes `trail`, so what is on the page can't fall behind it.
  function go(next: string) {
    trail = next
    const node = after(trail)
    // Each answer is paired with the question reached by the answers before it: for '12' these are
    // the nodes after '' and after '1'. A shorter part of a trail always stops at a question,
    // hence the cast.
    const answered = [...trail].map((answer, at) => {
      const { q } = after(trail.slice(0, at)) as Question
      return h('li', {}, `${q} → `, h('b', {}, answer === '1' ? 'Sí' : 'No'))
    })
    crumbs.replaceChildren(...answered)
    body.replaceChildren(typeof node === 'string' ? outcomeView(node) : questionView(node))
    // Both views must contain an h3, or the `!` fails at run time. The question view makes its
    // own; the outcome view depends on `kitCard` for it.
    body.querySelector('h3')!.scrollIntoView({ block: 'nearest' })
  }
  function questionView(question: Question) {
    // `key` is both the sign shown and the character added to the trail, so it has to be 1 or 2,
    // as in `onKey`.
    const reply = (key: string, word: string) =>
      textButton([h('kbd', {}, key), ` ${word}`], () => go(trail + key))
    // On the first question `trail` is falsy and no button is made, as there is no step to take
    // back.
    const back = trail && kitButton('← Volver', () => go(trail.slice(0, -1)), 'ghost')
    return kitCard(
      null,
      h('h3.cmb-question', { 'data-longest': LONGEST_QUESTION }, h('span', {}, question.q)),
      h('.row', {}, reply('1', 'Sí'), reply('2', 'No'), back),
      kitNote(question.help),
    )
  }
  // Usar hands the type on and clears the trail, while the second button only clears it.
  function outcomeView(type: Outcome) {
    const actions = [
      kitButton(`Usar ${nameOf(type)}`, () => use(type), 'primary'),
      kitButton('Empezar de nuevo', () => go('')),
    ]
    return kitCard(
      nameOf(type),
      formula(h('p'), type),
      kitNote(`Ejemplo: ${countTypeById(type)!.hint}`),
      h('.row', {}, actions),
    )
  }
  // The button starts without text because the formula is rendered into it; the last argument says
  // in words what it does.
  const cell = (type: Outcome) =>
    formula(
      kitButton('', () => use(type), 'ghost', `Usar ${nameOf(type)}`),
      type,
    )
  // Built once and kept outside `body`, so redrawing a question leaves it alone. Its cells choose
  // a type directly, whatever has been answered.
  const summary = kitFold(
    'Tabla resumen',
    false,
    kitTable(
      ['', 'Sin repetición', 'Con repetición'],
      [
        ['Importa el orden', cell('V'), cell('VR')],
        ['No importa', cell('C'), cell('CR')],
      ],
    ),
    kitNote(
      'Si se usan todos los elementos y el orden importa: permutaciones P(n) (en círculo, PC(n)). Con elementos repetidos un número fijo de veces: P con repetición.',
    ),
  )
  // Puts the first question in place before the view is handed out. `body` is not yet on the page,
  // so the scroll in `go` does nothing this time.
  go('')

  return {
    // The answers grow below the buttons, which stay under the finger.
    el: h('div', {}, h('.lgk-stack.cmb-wizard', {}, body, crumbs, summary)),
    fields: () => [],
    reset: () => go(''),
    // Acts only when an outcome has been reached; on a question it changes nothing.
    run() {
      const node = after(trail)
      if (typeof node === 'string') use(node)
    },
    onKey({ id, action }) {
      const node = after(trail)
      // On an outcome 1 and 2 are declined, which keeps the trail inside the tree. With no answers
      // yet, del and esc are declined too, so esc can still be used by whoever handles the key
      // next.
      if (typeof node !== 'string' && (id === '1' || id === '2')) go(trail + id)
      else if (trail && (action === 'del' || action === 'esc')) go(trail.slice(0, -1))
      else return false
      return true
    },
  }
}
