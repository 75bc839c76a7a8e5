import { countTypeById } from '../../domain/counting/count-types.ts'
import { kitButton } from '../../kit/frames/kit/kit-form.ts'
import { type KitTab, kitCard, kitFold, kitNote, kitTable } from '../../kit/frames/kit/kit-frame.ts'
import type { AppContext } from '../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'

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
type Outcome = keyof typeof WIZARD_FORMULAS

interface Question {
  q: string
  help: string
  yes: Question | Outcome
  no: Question | Outcome
}

const WIZARD_TREE: Question = {
  q: '¿Importa el orden en que se colocan los elementos?',
  help: 'Ejemplo: en «presidente y secretario» sí importa (Ana-Luis ≠ Luis-Ana); en «un comité de 2» no.',
  yes: {
    q: '¿Se pueden repetir elementos?',
    help: 'Una clave 1-1-2 repite el 1; en una fila de personas nadie aparece dos veces.',
    yes: {
      q: '¿Cada elemento aparece un número FIJO de veces y se usan todos (como las letras de una palabra)?',
      help: 'Anagramas de MISSISSIPPI: la S aparece exactamente 4 veces. En una clave cada cifra puede aparecer las veces que quiera.',
      yes: {
        q: '¿Se colocan en círculo (girar no cambia la disposición)?',
        help: 'Collares y pulseras de cuentas de colores.',
        yes: 'PCR',
        no: 'PR',
      },
      no: 'VR',
    },
    no: {
      q: '¿Se colocan TODOS los elementos?',
      help: 'Ordenar los 5 libros de un estante usa todos; elegir 3 cargos entre 10 personas, no.',
      yes: {
        q: '¿En círculo (mesa redonda: girar no cambia nada)?',
        help: 'Sentar 6 personas alrededor de una mesa redonda.',
        yes: 'PC',
        no: 'P',
      },
      no: 'V',
    },
  },
  no: {
    q: '¿Se pueden repetir elementos?',
    help: '3 bolas de helado de 5 sabores pueden ser 2 de fresa y 1 de limón (repite). En una mano de cartas no hay dos iguales.',
    yes: 'CR',
    no: 'C',
  },
}

export function createCountWizard(
  ctx: AppContext,
  onUse: (type: Outcome) => void,
): KitTab & { reset(): void } {
  let trail: [question: Question, answer: 'yes' | 'no'][] = []
  const [crumbs, body] = [h('ol.note'), h('div', { 'aria-live': 'polite' })]
  const current = () => (trail.length ? trail.at(-1)![0][trail.at(-1)![1]] : WIZARD_TREE)
  const nameOf = (type: Outcome) => countTypeById(type)!.name

  function formula(el: HTMLElement, type: Outcome) {
    ctx.renderLatex(el, `\\displaystyle ${WIZARD_FORMULAS[type]}`)
    return el
  }
  function go(next: typeof trail) {
    trail = next
    const node = current()
    crumbs.replaceChildren(
      ...trail.map(([{ q }, answer]) => h('li', {}, `${q} → `, h('b', {}, answer === 'yes' ? 'Sí' : 'No'))),
    )
    body.replaceChildren(typeof node === 'string' ? outcomeView(node) : questionView(node))
    if (trail.length) body.scrollIntoView({ block: 'nearest' })
  }
  function questionView(question: Question) {
    const reply = (key: string, word: string, answer: 'yes' | 'no') =>
      h(
        'button.btn',
        { type: 'button', onclick: () => go([...trail, [question, answer]]) },
        h('kbd', {}, key),
        ` ${word}`,
      )
    const back = trail.length > 0 && kitButton('← Volver', () => go(trail.slice(0, -1)), 'ghost')
    return kitCard(
      question.q,
      kitNote(question.help),
      h('.row', {}, reply('1', 'Sí', 'yes'), reply('2', 'No', 'no'), back),
    )
  }
  function outcomeView(type: Outcome) {
    const actions = [
      kitButton(`Usar ${nameOf(type)}`, () => onUse(type), 'primary'),
      kitButton('Empezar de nuevo', () => go([])),
    ]
    return kitCard(
      nameOf(type),
      formula(h('p'), type),
      kitNote(`Ejemplo: ${countTypeById(type)!.hint}`),
      h('.row', {}, actions),
    )
  }
  const cell = (type: Outcome) =>
    formula(
      kitButton('', () => onUse(type), 'ghost', `Usar ${nameOf(type)}`),
      type,
    )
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
  go([])

  return {
    el: h('div', {}, h('.lgk-stack.cmb-wizard', {}, crumbs, body, summary)),
    fields: () => [],
    reset: () => go([]),
    run() {
      const node = current()
      if (typeof node === 'string') onUse(node)
    },
    onKey({ id, action }) {
      const node = current()
      if (typeof node !== 'string' && (id === '1' || id === '2'))
        go([...trail, [node, id === '1' ? 'yes' : 'no']])
      else if (trail.length && (action === 'del' || action === 'esc')) go(trail.slice(0, -1))
      else return false
      return true
    },
  }
}
