import { type Children, ElementBuilder as h } from '../../shell/ui/dom.ts'
import { resumeField } from '../../shell/writing/field.ts'
import { drawnInQuestion } from './given.ts'

/**
 * The usual tab. On a wide screen the figure stands beside the rest, as high as the room, and stays while that scrolls. On
 * a narrow one its drawing stays in sight above the form, whose changes it follows, and the answer comes after both.
 */
export function formAndFigure({
  form,
  answer,
  figure,
  isResult = false,
  details,
}: {
  form: Children
  /** The result in short, or the error: what comes into view after a computation. */
  answer?: Children
  figure: Children
  /** The figure changes with the answer only: on a narrow screen it follows that. */
  isResult?: boolean
  /** Tables and steps. */
  details?: Children
}): HTMLElement {
  const fields = h('.beside-form', {}, form)
  const result = answer && h('.beside-answer', { 'aria-live': 'polite' }, answer)
  const drawing = h('.beside-figure', {}, figure)
  if (result && isResult) beginWithQuestion(result, fields)
  // A scene with texts of its own needs the whole width.
  const shares =
    !isResult &&
    drawing.querySelector('.plot, .tg-plane, .nx-canvas-box, .tg-3dview') &&
    !drawing.querySelector('.drawing')
  return h(
    shares ? '.beside.is-shared' : '.beside',
    {},
    h(
      '.beside-grid',
      {},
      ...(isResult ? [fields, result, drawing] : [h('.beside-live', {}, fields, drawing), result]),
      details && h('.beside-details', {}, details),
    ),
  )
}

/** Where formulas are not drawn while they are typed, their answer begins with what could be read otherwise: 1/2x is half of x. */
function beginWithQuestion(answer: HTMLElement, form: HTMLElement) {
  const question = h('p.asked')
  const answered = new Map<HTMLInputElement, string>()
  let shown = '[]'
  new MutationObserver(async () => {
    const fields = [...form.querySelectorAll<HTMLInputElement>('input[type="text"]')]
    // What is being written now is the next question.
    for (const field of fields) if (!field.closest('[data-edited]')) answered.set(field, field.value)
    const isError = !answer.textContent || answer.querySelector('[role="alert"]') !== null
    const seen = fields.filter((field) => field.clientHeight)
    const typed = seen
      .filter((field) => !isError && field.ariaInvalid !== 'true' && /\p{L}/u.test(answered.get(field) ?? ''))
      .map((field) => {
        const name = (field.labels?.[0]?.textContent ?? '').replace(/ \(.*/, '')
        // The first field is the question itself and needs no name, but f(x) = belongs to its formula.
        return [field === seen[0] && !name.endsWith('=') ? '' : name, answered.get(field)!, field] as const
      })
    const asked = JSON.stringify(typed.map(([name, text]) => [name, text]))
    if (shown === asked) return
    shown = asked
    question.remove()
    for (const field of fields) drawnInQuestion.delete(field)
    if (!typed.length) return
    const { drawQuestion } = await import('./question.ts')
    if (shown !== asked) return
    const drawn = drawQuestion(question, typed)
    for (const [, , field] of drawn) drawnInQuestion.add(field)
    if (drawn.length) answer.lastElementChild!.before(question)
  }).observe(answer, { childList: true, subtree: true })
}

/**
 * Lets an answer stand back while the fields ask something else than what it answers, or the next one is on its way.
 * `question` gives what they ask now; `forms` are marked.
 */
export function followQuestion(question: () => unknown, forms: () => readonly HTMLElement[]) {
  let answered = ''
  const asked = () => JSON.stringify(question())
  function compare() {
    for (const form of forms()) form.toggleAttribute('data-edited', asked() !== answered)
  }
  return {
    asked,
    compare,
    /** From now on, the answer in sight is one to that. */
    answer(to = asked()): void {
      answered = to
      compare()
    },
  }
}

/**
 * Brings the answers of a screen into view when they are asked for: by Enter, a primary button or `expect`. They are
 * followed until the user does something else, or `leave` says so. `declared` is the open page's own answer.
 */
export function watchAnswers(
  root: HTMLElement,
  pane: () => HTMLElement,
  declared: () => HTMLElement | undefined,
) {
  let leave = () => {}
  const tabName = () => `${root.closest<HTMLElement>('.app-host')?.dataset.app} ${pane().dataset.tab}`

  /** A form further down, or in a section, may have an answer of its own. */
  function ownAnswer() {
    const form = document.activeElement?.closest<HTMLElement>('.own-answer, details, .tg-out')
    const answer = form?.querySelector<HTMLElement>('[aria-live]')
    return form && answer ? { form, answer } : undefined
  }

  function expect() {
    leave()
    asked.add(tabName())
    awaited = tabName()
    clearFaults(pane())
    const own = ownAnswer()
    const answer = own?.answer ?? declared()
    leave = followAnswer(pane(), answer, own?.form)
  }

  /** The user does something else. */
  function forget() {
    leave()
    awaited = undefined
  }

  const before = (type: string, listener: (target: Element) => unknown) =>
    root.addEventListener(type, ({ target }) => listener(target as Element), { capture: true, passive: true })
  for (const type of ['pointerdown', 'wheel', 'keydown']) before(type, forget)
  before('click', (target) => {
    if (target.closest('[role="tabpanel"] .btn.primary')) expect()
  })
  before('input', (target) => {
    clearFaults(pane())
    // The browser does this for a real keyboard, but not for the keypad.
    if (target.matches(':is(input[type="text"], textarea):focus')) target.scrollIntoView({ block: 'nearest' })
  })
  return {
    expect,
    forget,
    leave: () => leave(),
    /** Whether the open pane has been asked for an answer. */
    isAsked: () => asked.has(tabName()),
    /** Whether that is the last thing that its user has done. */
    isAwaited: () => awaited === tabName(),
  }
}

/**
 * The tabs that have been asked for an answer: one that is built anew, after a step back or with what another window has saved,
 * goes on answering.
 */
const asked = new Set<string>()
let awaited: string | undefined

/**
 * Brings the error in a pane into view, or else the answer, and again whenever they change size, for they may come
 * late. That goes on until the returned function is called: when the user does something else. Of several forms in a
 * pane, only the errors of the one in use count.
 */
function followAnswer(pane: HTMLElement, declared?: HTMLElement, form = pane): () => void {
  const seen = (selector: string) => [...form.querySelectorAll(selector)].find((el) => el.clientHeight)
  const answer = () => declared ?? seen('.tg-out, [aria-live]')
  /** The answer of a section may begin with a drawing. */
  const result = () =>
    form === pane ? undefined : answer()?.querySelector('.summary, .tg-big, .verdict, .table-scroll, table')
  const observer = new ResizeObserver(() => {
    // When only the exact form has failed, the numbers above it are the answer.
    const target = seen(`${REFUSED}, [role="alert"]:not(.tg-cas *)`) ?? result() ?? answer()
    if (target?.clientHeight) bringIntoView(pane, target)
  })
  for (const el of [pane.firstElementChild, answer()]) if (el) observer.observe(el)
  return () => observer.disconnect()
}

/** A field whose text was not taken: it keeps its mark until it is mended. */
const REFUSED = '[data-fault][data-edited]'

/** Marks a field, or the one in a label, as the cause of an error, until the user writes or computes again. */
export function markFault(field: Element): void {
  const control = field instanceof HTMLLabelElement ? field.control : field
  control?.setAttribute('aria-invalid', 'true')
  control?.setAttribute('data-fault', '')
  resumeField(control)
}

/** An error message; the field that caused it, if one did, is marked. */
export function errorMessage(text: string, field?: Element): HTMLElement {
  if (field) markFault(field)
  return h('p.error', { role: 'alert' }, text)
}

export function clearFaults(root: Element): void {
  for (const field of root.querySelectorAll(`[data-fault]:not(${REFUSED})`)) {
    field.removeAttribute('aria-invalid')
    field.removeAttribute('data-fault')
  }
}

const MARGIN_PX = 8
/** So much of a long answer, or its drawing, is enough to see that it has come; the form then stays where it is. */
const BEGINNING_PX = 200

/**
 * An answer that is not seen whole comes to the top of the pane, so that what follows it is seen as well; under what is
 * held there, if it has a scroll margin.
 */
export function bringIntoView(pane: HTMLElement, target: Element) {
  const room = pane.getBoundingClientRect()
  const start = room.top + Number.parseFloat(getComputedStyle(target).scrollMarginBlockStart)
  const { bottom } = target.getBoundingClientRect()
  // What begins a frame is seen with that, and an answer with what it was computed with.
  let first = target
  while (!first.previousElementSibling && first.parentElement !== pane) first = first.parentElement!
  while (first.previousElementSibling?.matches('.asked, .given')) first = first.previousElementSibling
  const { top } = first.getBoundingClientRect()
  const drawn = target.querySelector('canvas')?.getBoundingClientRect().bottom
  const hasBegun = room.bottom >= (drawn ?? top + BEGINNING_PX)
  if (top < start || (bottom > room.bottom && !hasBegun)) pane.scrollTop += top - MARGIN_PX - start
}
