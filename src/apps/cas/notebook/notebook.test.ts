import { expect, test } from 'vitest'
import { COMMANDS } from '../../../domain/cas-commands/catalog.ts'
import type { CasRunOptions } from '../../../engines/cas/engine.ts'
import type { CasRequest, CasResult, CasSuccess } from '../../../engines/engine.ts'
import type { KeyAction } from '../../../shell/keys/model.ts'
import { StateStore } from '../../../shell/records/store.ts'
import { createNotebook, type NotebookScreen } from './notebook.ts'
import { loadNotebook } from './state.ts'

const success = (text: string): CasResult => ({ ok: true, text, latex: text, steps: [], warnings: [] })
const failure = (error: string): CasResult => ({ ok: false, error, steps: [], warnings: [] })
const settled = () => new Promise<void>((resolve) => setImmediate(resolve))

/** A notebook with a line of plain text, whose engine answers when the test says so. */
function open({ store = new StateStore(), loading = Promise.resolve() } = {}) {
  const jobs: { request: CasRequest; options: CasRunOptions; answer(result: CasResult): Promise<void> }[] = []
  const engine = {
    submit(request: CasRequest, options: CasRunOptions) {
      let resolve: (result: CasResult) => void
      const promise = new Promise<CasResult>((settle) => {
        resolve = settle
      })
      const answer = (result: CasResult) => {
        resolve(result)
        return settled()
      }
      return { id: jobs.push({ request, options, answer }), promise }
    },
    cancel: (id: number) => void jobs[id - 1]!.answer(failure('late')),
  }
  const shown = { text: '', problem: '', mode: '', toast: '' }
  const line: NotebookScreen['line'] = {
    textMode: true,
    read: () => ({ text: shown.text }),
    set: ({ text = '' }) => void Object.assign(shown, { text }),
    insert: ({ text = '' }) => void Object.assign(shown, { text: shown.text + text }),
    takeIn: () => false,
    clear: () => void Object.assign(shown, { text: '' }),
    showProblem: (problem) => void Object.assign(shown, { problem }),
    focus() {},
    key: () => false,
    moveCaret: () => false,
  }
  const view = {
    render() {},
    update() {},
    reveal() {},
    revealSteps() {},
    select() {},
    readOn: () => false,
  }
  store.freeze()
  const state = loadNotebook(store, 'exact')
  const engines = { get: () => loading.then(() => engine) } as unknown as Parameters<
    typeof createNotebook
  >[1]['engines']
  const bar = { showMode: (mode: string) => void Object.assign(shown, { mode }) }
  const toast = (text: string) => void Object.assign(shown, { toast: text })
  const notebook = createNotebook(state, { store, engines, toast }, { bar, view, line })
  return {
    ...{ store, state, notebook, jobs, shown },
    press(...actions: KeyAction[]) {
      for (const action of actions) notebook.onKey({ id: action, action, shift: false, alpha: false })
    },
    /** Enters a line, and gives its answer unless the test keeps it waiting. */
    async enter(text: string, result?: CasResult) {
      shown.text = text
      notebook.submitLine()
      await settled()
      if (result) await jobs.at(-1)!.answer(result)
    },
    answers: () => state.entries.map(({ result }) => (result?.ok ? result.text : result?.error)),
  }
}

test.each<[KeyAction[], string]>([
  [['up', 'enter'], 'f(t):=t^2'], // to be changed
  [['up', 'up', 'up', 'enter'], '3+(x + 1)'],
  [['up', 'up', 'up', 'up', 'enter'], 'x+1'], // an input takes the line's place
  [['up', 'down', 'ans'], '3+(x + 1)'], // a definition is no answer
  [['up', 'esc'], '3+'],
  [['up', 'esc', 'esc'], ''],
])('%o leaves %s in the line', async (keys, written) => {
  const { enter, press, shown } = open()
  await enter('x+1', success('x + 1'))
  await enter('f(t):=t^2', success('f(t) = t^2'))
  shown.text = '3+'
  press(...keys)
  expect(shown.text).toBe(written)
})

test('the n of an answer that is used again is none that has a value', async () => {
  const { enter, press, shown } = open()
  const answer = { ...success('{pi/2 + pi*n}'), letters: 'n' }
  await enter('cos(x)=0', answer)
  press('ans')
  expect(shown.text).toBe('(pi/2 + pi*n)')
  await enter('n:=5', success('n = 5'))
  await enter('cos(x)=0', answer)
  press('ans')
  expect(shown.text).toBe('(pi/2 + pi*n_1)')
})

test('a line may use the answers and the definitions that are still on their way', async () => {
  const { enter, press, shown, jobs, answers } = open()
  await enter('ans+1')
  expect(answers()).toEqual(['Todavía no hay una respuesta anterior a la que llamar «ans».'])
  await enter('2+3')
  for (const keys of [['up', 'enter'], ['ans']] as const) {
    shown.text = ''
    press(...keys)
    expect(shown.text).toBe('ans')
  }
  await enter('a:=7')
  await enter('ans*a')
  expect(jobs).toHaveLength(2)
  await jobs[0]!.answer(success('5'))
  // It could still be refused, as sin := 3 is.
  expect(jobs).toHaveLength(2)
  await jobs[1]!.answer(success('a = 7'))
  expect(jobs[2]!.request.expr).toBe('(5)*a')
  expect(jobs[2]!.options.defs).toEqual([{ name: 'a', params: [], body: '7' }])
  await enter('ans*a')
  await enter('a:=9', success('a = 9'))
  await jobs[2]!.answer(success('35'))
  expect(jobs[4]!.request.expr).toBe('(35)*a')
  expect(jobs[4]!.options.defs).toEqual([{ name: 'a', params: [], body: '7' }])
})

test('a step back leaves the lines that define a name, and says what it holds now', async () => {
  const { enter, store, notebook, shown } = open()
  await enter('a:=7', success('a = 7'))
  await enter('a:=1', success('a = 1'))
  const seven = { name: 'a', params: [], body: '7' }
  for (const [definitions, said] of [
    [[seven], 'Ahora a = 7.'],
    [[], 'Ya sin a = 7.'],
  ] as const) {
    store.set('cas', { ...store.get<object>('cas', {}), definitions })
    notebook.takeOver()
    expect(shown.toast).toBe(said)
  }
})

test.each<[string, Partial<CasSuccess>, string, string]>([
  ['2x=10', { text: '{5}' }, 'ans+1', '(5)+1'],
  ['cos(x)=x', { text: '{0.739}', precise: '{0.7390851332151606}' }, '2ans', '2*(0.7390851332151606)'],
  ['x^2=9', { text: '{3, -3}' }, 'ans', '({3, -3})'],
  ["y'=2y", { text: 'y = C*exp(2*x)', letters: 'C, x' }, 'f(x):=ans', '(C_1*exp(2*x))'],
  ['cos(x)=1', { text: '{2*pi*n}', letters: 'n' }, 'a:=ans', '(2*pi*n_1)'],
  [
    'x+y=3, x-y=1',
    { text: '{x = 2, y = 1}' },
    'ans',
    'La última respuesta no es un valor al que llamar «ans».',
  ],
  ['x^2=-1', { text: '{}' }, 'ans', 'La última respuesta no es un valor al que llamar «ans».'],
])('after %s, which gives %o, %s is %s', async (asked, answer, line, meant) => {
  const { enter, jobs, answers } = open()
  await enter(asked, { ...(success('') as CasSuccess), ...answer })
  await enter(line)
  expect(jobs[1]?.request.expr ?? jobs[1]?.request.body ?? answers()[1]).toBe(meant)
})

test('a definition that takes the place of another one says so, unless that was a number', async () => {
  const { enter, state } = open()
  for (const line of ['a:=-1/2', 'a:=3', 'f(x):=x^2', 'f(t)=2t+1', 'f(t)=2t+1'])
    await enter(line, success(''))
  const said = state.entries.map(({ result }) => result?.warnings)
  expect(said).toEqual([[], [], [], ['Antes: f(x) = x^2.'], []])
})

test('what was cancelled or deleted stays so, whatever the engine or its loading still brings', async () => {
  const { enter, notebook, state, jobs, answers } = open()
  await enter('a:=1')
  await enter('b:=2')
  const [first, second] = state.entries
  notebook.cancel(first!)
  notebook.remove(second!)
  for (const job of jobs) await job.answer(success('late'))
  expect(answers()).toEqual(['Cálculo cancelado.'])
  expect(state.definitions).toEqual([])

  const broken = open({ loading: settled().then(() => Promise.reject(new Error('Sin conexión'))) })
  broken.notebook.ask('1+1')
  broken.notebook.ask('2+2')
  broken.notebook.cancel(broken.state.entries[0]!)
  await settled()
  await settled()
  expect(broken.answers()).toEqual([
    'Cálculo cancelado.',
    'No se pudo cargar SymPy: Sin conexión. Revisa la conexión y reintenta.',
  ])
})

test('the newest value has the form that was chosen last, also when it was chosen while it was computed', async () => {
  const { enter, press, jobs, answers, shown } = open()
  await enter('1/3')
  press('toggle-sd')
  await jobs[0]!.answer(success('1/3'))
  expect([shown.mode, jobs[1]!.options.mode]).toEqual(['decimal', 'decimal'])
  await jobs[1]!.answer(success('0.333'))
  press('toggle-sd', 'toggle-sd')
  await settled()
  expect(jobs.slice(2).map(({ options }) => options.mode)).toEqual(['decimal'])
  await jobs[2]!.answer(success('0.333'))
  expect(answers()).toEqual(['0.333'])
})

test.each([
  [{ expr: ' nthRoot(8, 3) ' }, 'root(8, 3)', ''],
  [{ expr: 'x+1', insert: true }, undefined, 'x+1'],
  [{ expr: '5 km' }, undefined, '5 km'], // no line of the notebook: to be mended by the user
  [{ expr: '  ' }, undefined, ''],
  [{ expr: 7 }, undefined, ''],
])('another app sends %o', (sent, computed, written) => {
  const { notebook, state, shown } = open()
  notebook.receive(sent)
  expect([state.entries[0]?.input, shown.text]).toEqual([computed, written])
})

test('the notebook comes back as it was left; a line without an answer says that it has none', async () => {
  const { enter, press, store } = open()
  await enter('a:=2', success('a = 2'))
  await enter('b:=c', failure('c no está definida'))
  await enter('a+1', success('3'))
  press('toggle-sd')
  await settled()
  const { state, answers } = open({ store })
  expect(state).toMatchObject({ mode: 'decimal', definitions: [{ name: 'a', params: [], body: '2' }] })
  expect(answers()).toEqual([
    'a = 2',
    'c no está definida',
    'Este cálculo no terminó: se cerró la página, o sigue en otra ventana.',
  ])
})

test.each(COMMANDS.map((command) => [command.label, command] as const))(
  'the form of %s says what is missing',
  (_, command) => {
    const { notebook, jobs } = open()
    const presets = command.fields.map(({ key, value = '' }) => [key, value])
    const { key, label } = command.fields.find(({ options }) => !options)!
    expect(notebook.askForm(command, { ...Object.fromEntries(presets), [key]: ' ' })).toBe(
      `Falta rellenar «${label}».`,
    )
    expect(jobs).toEqual([])
  },
)
