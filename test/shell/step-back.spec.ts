// After a step back one is where one was: what is typed next stands where the correction stood.
import type { Locator } from '@playwright/test'
import { type App, DESKTOP, expect, PHONE, test } from '../app.ts'

/**
 * Both key tables have the same three functions, so correct() can run one sequence on either.
 * ControlOrMeta is Meta on macOS and Control elsewhere.
 */
const KEYBOARD = {
  press: ({ page }: App, key: string) => page.keyboard.press(key),
  undo: ({ page }: App) => page.keyboard.press('ControlOrMeta+z'),
  redo: ({ page }: App) => page.keyboard.press('ControlOrMeta+y'),
}
/**
 * Takes the same key names as KEYBOARD and turns them into the names that app.press is given:
 * ArrowLeft becomes left, Enter becomes enter, and a digit stays as it is.
 */
const KEYPAD: typeof KEYBOARD = {
  press: (app, key) => app.press(key === 'ArrowLeft' ? 'left' : key.toLowerCase()),
  undo: (app) => app.press('shift esc'),
  redo: (app) => app.press('shift tab'),
}

for (const [id, keys, options] of [
  ['finance', KEYBOARD, DESKTOP],
  ['logic', KEYBOARD, DESKTOP],
  ['trig', KEYPAD, PHONE],
] as const) {
  // The describe block confines test.use to one app, so the phone options of trig do not reach the
  // desktop rows.
  test.describe(id, () => {
    test.use(options)

    test('in every tab, a step back leads to the place of the correction, and the answer comes back', async ({
      app,
    }) => {
      // Triples the time limit, since one test goes through every tab of the app.
      test.slow()
      await app.open(id)
      for (const tab of await app.screen.getByRole('tab').all()) {
        await tab.click()
        // count() below does not wait, so the visible notes must be gone before the fields are
        // counted.
        await expect(app.screen.locator('.app-note').filter({ visible: true })).toHaveCount(0)
        const fields = app.screen.locator('input[type=text]').filter({ visible: true })
        // Tries the first and the last field. With a single field both positions are 0, and the
        // Set keeps one of them, so the field is not corrected twice.
        for (const at of new Set([0, (await fields.count()) - 1])) {
          await test.step(`${await tab.innerText()}, field ${at + 1}`, () =>
            correct(app, fields.nth(at), keys))
        }
      }
    })
  })
}

test.describe('in a graph', () => {
  test.use(DESKTOP)

  // The last item is what the entry field holds after Escape: graph2d keeps x+, graph3d empties
  // the field. One undo then turns each into the opposite, '' and x+.
  for (const [id, entry, line, dropped] of [
    ['graph2d', 'Nueva expresión', 'x^2+3', 'x+'],
    ['graph3d', 'Nuevo objeto 3D', 'z=x^2+3', ''],
  ] as const) {
    test(`${id}: an edit is taken back while it is made, a held slider in one step, and Escape adds nothing`, async ({
      app,
      page,
    }) => {
      await app.open(id)
      const { keyboard } = page
      const lines = app.screen.locator('.graph-source')
      const own = lines.last()
      const field = app.screen.getByLabel(entry)
      // The letter a at the end of the line is what the slider below belongs to, and it also
      // serves as the last sign before which the corrections are typed.
      await field.fill(`${line}a`)
      await keyboard.press('Enter')
      await expect(own).toHaveText(`${line}a`)
      const count = await lines.count()

      await app.screen.getByRole('slider').focus()
      // Repeated down calls without an up act like a key that is held. Nine steps of 0.1 lead from
      // 1 to 1.9, and a single undo has to take back all nine.
      for (let at = 0; at < 9; at++) await keyboard.down('ArrowRight')
      await keyboard.up('ArrowRight')
      await expect(app.screen.getByRole('slider')).toHaveValue('1.9')
      await keyboard.press('ControlOrMeta+z')
      await expect(app.screen.getByRole('slider')).toHaveValue('1')

      const edited = app.screen.getByLabel(/^Editar/)
      await own.click()
      // Clicks again only if the first click has not opened the edit field. count() answers at
      // once, so this does not wait for a field that opens late.
      if (!(await edited.count())) await own.click()
      await edited.press('End')
      // Puts the caret before the a. In graph2d, 12 makes x^2+312a, the undo gives x^2+3a, and the
      // 4 makes x^2+34a. A caret thrown to the end by the undo would give x^2+3a4 instead.
      await keyboard.press('ArrowLeft')
      await keyboard.type('12')
      await keyboard.press('ControlOrMeta+z')
      await expect(edited).toHaveValue(`${line}a`)
      await keyboard.press('ControlOrMeta+y')
      await expect(edited).toHaveValue(`${line}12a`)
      await keyboard.press('ControlOrMeta+z')
      await keyboard.type('4')
      await keyboard.press('Enter')
      await expect(own).toHaveText(`${line}4a`)

      await field.click()
      await keyboard.type('x+')
      await keyboard.press('Escape')
      await expect(field).toHaveValue(dropped)
      // The count was taken after the first line had been entered, so an extra line from the
      // dropped text would show here.
      await expect(lines).toHaveCount(count)
      await keyboard.press('ControlOrMeta+z')
      await expect(field).toHaveValue(dropped ? '' : 'x+')
    })
  }
})

test.describe(() => {
  test.use(DESKTOP)

  for (const [id, entry, lines, shown] of [
    ['graph2d', 'Nueva expresión', ['x^2', 'x^3', 'sen(x)'], '.graph-source'],
    ['graph3d', 'Nuevo objeto 3D', ['x^2', 'x*y', 'x+y'], '.graph-source'],
    ['vectors', 'Línea de comandos de vectores', ['a=(1;2)', 'b=(3;4)', 'c=(5;6)'], '.vx-row'],
  ] as const) {
    test(`${id}: each line that was entered is taken back by itself`, async ({ app, page }) => {
      await app.open(id)
      const rows = app.screen.locator(shown)
      await app.screen.getByLabel(entry).click()
      const texts = () => rows.allInnerTexts()
      // Holds the rows as they stood ahead of each entry. The first list is whatever the app shows
      // on opening, so the last undo has to bring that back too.
      const before: string[][] = []
      for (const line of lines) {
        before.push(await texts())
        await page.keyboard.type(`${line}\n`)
        // Waits until the line has changed the rows; otherwise the next round could record a list
        // that is still old.
        await expect.poll(texts).not.toEqual(before.at(-1))
      }
      for (const list of before.reverse()) {
        await page.keyboard.press('ControlOrMeta+z')
        await expect.poll(texts).toEqual(list)
      }
    })
  }

  for (const id of ['calculator', 'cas']) {
    test(`${id}: one step back too many loses nothing of the first line that is written`, async ({
      app,
      page,
    }) => {
      await app.open(id)
      const line = app.screen.locator('math-field').filter({ visible: true })
      await line.focus()
      // As fast as a person: the line tells of each sign a moment later.
      await page.keyboard.type('11+22', { delay: 100 })
      // From 11+22 the undos lead to 11+, 11 and the empty line; a run of digits goes as one step.
      // The second empty text is the step too many. It must not use up a redo, so the first y has
      // to bring 11.
      for (const [key, texts] of [
        ['z', ['11+', '11', '', '']],
        ['y', ['11', '11+', '11+22']],
      ] as const)
        for (const text of texts) {
          await page.keyboard.press(`ControlOrMeta+${key}`)
          await expect(line).toHaveJSProperty('value', text)
        }
    })
  }

  test('a tick, a choice from a list and a pressed button are taken back, and the animation stays', async ({
    app,
    page,
  }) => {
    await app.open('physics')
    await app.tab('Péndulos')
    const tick = app.screen.getByLabel('Velocidad, peso y tensión')
    const place = app.screen.getByLabel('Lugar')
    const double = app.screen.getByRole('button', { name: 'Doble (caos)' })
    await app.screen.getByRole('button', { name: 'Iniciar', exact: true }).click()
    // An element handle stays bound to this one node, while a locator would also find a button
    // built anew. The text and isConnected checks on it therefore show that the undo left the
    // running button in place.
    const running = await app.screen.getByRole('button', { name: 'Pausa' }).elementHandle()
    await tick.click()
    await page.keyboard.press('ControlOrMeta+z')
    await expect(tick).not.toBeChecked()
    expect(await running!.textContent()).toBe('Pausa')
    await place.focus()
    await place.selectOption('1.62')
    await page.keyboard.press('ControlOrMeta+z')
    await expect(place).toHaveValue('9.81')
    await double.click()
    await page.keyboard.press('ControlOrMeta+z')
    await expect(double).toHaveAttribute('aria-pressed', 'false')
    expect(await running!.evaluate((button) => button.isConnected)).toBe(true)

    await app.tab('Leyes de Kepler')
    const body = app.screen.getByLabel('Cuerpo')
    const axis = app.screen.getByLabel('Valor de a (UA)')
    await expect(axis).toHaveValue('1,5')
    const orbiting = await app.screen.getByRole('button', { name: 'Iniciar', exact: true }).elementHandle()
    await orbiting!.click()
    await body.focus()
    await body.selectOption('marte')
    // Choosing the body also writes the axis, 1,5 to 1,52371. Both belong to one step, so a single
    // undo must restore otro and 1,5 together, while the button still reads Pausa.
    await expect(axis).toHaveValue('1,52371')
    await page.keyboard.press('ControlOrMeta+z')
    await expect(body).toHaveValue('otro')
    await expect(axis).toHaveValue('1,5')
    expect(await orbiting!.textContent()).toBe('Pausa')
    expect(await orbiting!.evaluate((button) => button.isConnected)).toBe(true)

    await app.tab('Lissajous')
    // The handle is of the canvas that is visible now; if an undo rebuilt the tab, this node would
    // be disconnected.
    const screen = await app.screen.locator('canvas').filter({ visible: true }).elementHandle()
    const phase = app.screen.getByLabel('Valor de δ')
    // The button sets the phase to 45°, and the undo returns it to 0°. For the second control the
    // phase is 0° before and after, so there the check rests on the ratio 3:2 and on the canvas.
    for (const [control, set] of [
      [app.screen.getByRole('button', { name: 'Parábola 1:2' }), '45°'],
      [app.screen.getByLabel('Desfase que deriva'), '0°'],
    ] as const) {
      await control.click()
      await expect(phase).toHaveValue(set)
      await page.keyboard.press('ControlOrMeta+z')
      await expect(phase).toHaveValue('0°')
      await expect(app.screen.getByLabel(/^Razón a:b/)).toHaveValue('3:2')
      expect(await screen!.evaluate((canvas) => canvas.isConnected)).toBe(true)
    }
  })

  // The row for Órbitas has no slider name and no choice. The empty choice skips the block about
  // them, and only the value field and the pause button are checked.
  for (const [id, tab, name, choice, button] of [
    ['conics', 'Polar', 'θ (°)', 'Signo', 'Animar'],
    ['conics', 'Órbitas', '', '', 'Animar'],
    ['taylor', 'Taylor', 'Grado N (▲▼)', 'Mostrar Padé', 'Animar: aumentar N (Enter)'],
  ] as const) {
    test(`${tab}: what plays goes on from where it is when something else is taken back`, async ({
      app,
      page,
    }) => {
      await app.open(id)
      await app.tab(tab)
      await app.screen.getByRole('button', { name: button, exact: true }).click()
      const pause = app.screen.getByRole('button', { name: /^Pausa/ })
      const playing = await pause.elementHandle()
      if (choice) {
        const slider = app.screen.getByLabel(name, { exact: true })
        const at = async () => Number(await slider.inputValue())
        const start = await at()
        // A value more than 1 past the start shows that the animation is moving before anything is
        // changed and taken back.
        await expect.poll(at).toBeGreaterThan(start + 1)
        const control = app.screen.getByLabel(choice)
        const state = () =>
          control.evaluate((el: HTMLInputElement) => (el.type === 'checkbox' ? el.checked : el.value))
        const before = await state()
        await control.focus()
        // A checkbox that is off reports false and is clicked; a list reports its value as text
        // and is set to -1. A checkbox that starts ticked would wrongly go to selectOption, so a
        // new row needs one that starts off.
        await (before === false ? control.click() : control.selectOption('-1'))
        // Read after the change and before the undo. If the undo also set the animation back to
        // its start, the later value would fall below this one.
        const reached = await at()
        await page.keyboard.press('ControlOrMeta+z', { delay: 100 })
        await expect.poll(state).toBe(before)
        expect(await at()).toBeGreaterThanOrEqual(reached)
      }
      // The word boundary after e or a keeps out labels that merely begin with that letter.
      const field = app.screen.getByLabel(/^Valor de (e|a)\b/).first()
      const text = await field.inputValue()
      await field.fill('0,7')
      // The delay is the time between key down and key up, so it gives the app a moment before the
      // next key.
      await page.keyboard.press('Enter', { delay: 100 })
      await page.keyboard.press('ControlOrMeta+z', { delay: 100 })
      await expect(field).toHaveValue(text)
      expect(await playing!.evaluate((button) => button.isConnected)).toBe(true)
      await expect(pause).toBeVisible()
    })
  }

  test('what is deleted after a step back comes back, and nothing else goes', async ({ app, page }) => {
    await app.open('graph2d')
    const lines = app.screen.locator('.graph-source')
    await app.screen.getByLabel('Nueva expresión').click()
    // Each \n in typed text is sent as Enter, so this enters three lines one after the other.
    await page.keyboard.type('y=x^2\ny=2x+3\ny=7\n')
    await expect(lines).toHaveText(['y=x^2', 'y=2x+3', 'y=7'])
    await page.keyboard.press('ControlOrMeta+z')
    await expect(lines).toHaveText(['y=x^2', 'y=2x+3'])
    // Deleting after an undo starts a new step. The next undo must bring back y=2x+3 and nothing
    // more: y=7, taken back earlier, stays away, and y=x^2 stays in place.
    await app.screen.getByRole('button', { name: 'Borrar y2' }).click()
    await expect(lines).toHaveText(['y=x^2'])
    await page.keyboard.press('ControlOrMeta+z')
    await expect(lines).toHaveText(['y=x^2', 'y=2x+3'])
  })

  // The title text also steers the test: a title with app adds work in the calculator, and one
  // with panel closes the panel before the undos.
  for (const meanwhile of ['at once', 'also after work in another app', 'also where its panel is closed'])
    test(`an example that was opened beside an unfinished line goes before it ${meanwhile}`, async ({
      app,
      page,
    }) => {
      await app.open('graph2d')
      const lines = app.screen.locator('.graph-source')
      const unfinished = app.screen.getByLabel('Nueva expresión')
      await unfinished.click()
      // x^2 is entered, while 2x+1 stays in the entry field without Enter. The example that is
      // opened next therefore meets one finished line and one unfinished text.
      await page.keyboard.type('x^2\n2x+1')
      if (meanwhile.includes('app')) {
        await app.switchTo('calculator')
        await app.press('2 + 3 enter')
        await app.switchTo('graph2d')
      }
      await app.press('menu')
      for (const entry of ['Galería de ejemplos', 'Rosas polares', 'Rosa de 3 pétalos'])
        await page.getByRole('menuitem').filter({ hasText: entry, visible: true }).click()
      await expect(lines).toHaveText(['r = 2cos(3θ)'])
      if (meanwhile.includes('panel'))
        await app.screen.getByRole('button', { name: 'Ocultar panel', exact: true }).click()
      // Each row is a key, the text left in the entry field and the lines shown. The first undo
      // takes only the example and leaves 2x+1; the second empties the entry field; the third
      // takes x^2. The redos go the same way back, and the example returns last, beside the
      // unfinished 2x+1.
      for (const [key, text, shown] of [
        ['z', '2x+1', ['x^2']],
        ['z', '', ['x^2']],
        ['z', '', []],
        ['y', '', ['x^2']],
        ['y', '2x+1', ['x^2']],
        ['y', '2x+1', ['r = 2cos(3θ)']],
      ] as const) {
        await page.keyboard.press(`ControlOrMeta+${key}`)
        await expect(lines).toHaveText([...shown])
        await expect(unfinished).toHaveValue(text)
      }
    })

  test('a field that was corrected or written anew is taken back in one step, with its answer', async ({
    app,
    page,
  }) => {
    await app.open('finance')
    const field = app.screen.getByLabel(/^N/).first()
    // The shown answer has a real minus sign, not the hyphen that stands in the input fields, so
    // the two texts are not interchangeable in a check.
    const answer = app.screen.getByText('−1199.10', { exact: true })
    await expect(answer).toBeVisible()
    // Three deletions empty 360 before 240 is typed; two leave the 3, and 00 makes 300. Several
    // deletions, the typing and Enter must count as one step in both cases.
    for (const [deleted, typed] of [
      [3, '240'],
      [2, '00'],
    ] as const) {
      await field.click()
      await field.press('End')
      for (let at = 0; at < deleted; at++) await page.keyboard.press('Backspace')
      await page.keyboard.type(`${typed}\n`)
      await expect(answer).toHaveCount(0)
      await page.keyboard.press('ControlOrMeta+z')
      await expect(field).toHaveValue('360')
      await expect(answer).toBeVisible()
    }
  })

  test('fields that were emptied come back one by one, whatever could be computed from the others', async ({
    app,
    page,
  }) => {
    await app.open('finance')
    const fields = app.screen.getByRole('group', { name: 'Variables TVM' }).locator('input')
    // Reads all the fields in one call, so a comparison covers values that changed without being
    // typed.
    const texts = () => fields.evaluateAll((all) => all.map((field) => (field as HTMLInputElement).value))
    const write = async (at: number, text: string, key: string) => {
      await fields.nth(at).click()
      await page.keyboard.press('ControlOrMeta+a')
      await page.keyboard.press('Delete')
      await page.keyboard.type(text)
      await page.keyboard.press(key, { delay: 100 })
    }
    // Positions of the fields within the group; position 3 holds the payment that is computed from
    // them.
    const [N, PV] = [0, 2]
    // Half the present value, 100000 instead of 200000, gives half the payment: −1199.10 becomes
    // −599.55. Waiting for it makes the first recorded state a finished one.
    await write(PV, '100000', 'Enter')
    await expect.poll(async () => (await texts())[3]).toMatch(/^-599\.55/)
    // Each state is recorded before the next change, and the last change is not recorded. Three
    // states thus stand for three undos, and a fourth undo has to go behind the first state to
    // 200000.
    const states = [await texts()]
    await write(N, '', 'Tab')
    states.push(await texts())
    await write(PV, '5000', 'Tab')
    states.push(await texts())
    await write(N, '240', 'Tab')
    // toReversed makes a copy, because the redo loop below needs the states in their first order.
    for (const state of states.toReversed()) {
      await page.keyboard.press('ControlOrMeta+z', { delay: 100 })
      await expect.poll(texts).toEqual(state)
    }
    await page.keyboard.press('ControlOrMeta+z', { delay: 100 })
    await expect(fields.nth(PV)).toHaveValue('200000')
    for (const state of states) {
      await page.keyboard.press('ControlOrMeta+y', { delay: 100 })
      await expect.poll(texts).toEqual(state)
    }
    await page.keyboard.press('ControlOrMeta+y', { delay: 100 })
    await expect(fields.nth(N)).toHaveValue('240')
  })

  test('a typed value that «Calcular» has written over comes back', async ({ app, page }) => {
    await app.open('finance')
    const field = app.screen.getByRole('group', { name: 'Variables TVM' }).locator('input').nth(3)
    await expect(field).toHaveValue(/^-1199/)
    // The typed -900 is overwritten by the button with -1199. One undo has to stop at -900 and not
    // run on to the equal -1199 that stood there before the typing.
    await field.fill('-900')
    await app.screen.getByTitle('Calcular PMT con').click()
    await expect(field).toHaveValue(/^-1199/)
    await page.keyboard.press('ControlOrMeta+z', { delay: 60 })
    await expect(field).toHaveValue('-900')
  })

  test('what a step back brings to Finanzas was there before: no value that nobody asked for, and no old fault', async ({
    app,
    page,
  }) => {
    await app.open('finance')
    const fields = app.screen.locator('input[type=text]').filter({ visible: true })
    const texts = () => fields.evaluateAll((all) => all.map((field) => (field as HTMLInputElement).value))
    const answer = app.screen.locator('.beside-answer').filter({ visible: true })
    // Runs the acts in order and notes all visible fields before each one, then undoes once for
    // each act and expects the noted states backwards. It needs acts that make exactly one step
    // each, and it leaves the tab as it found it, so calls can follow one another.
    async function takeBack(...acts: (() => Promise<void>)[]) {
      const states: string[][] = []
      for (const act of acts) {
        states.push(await texts())
        await act()
      }
      for (const state of states.reverse()) {
        await page.keyboard.press('ControlOrMeta+z', { delay: 100 })
        await expect.poll(texts).toEqual(state)
      }
    }
    // Returns a function instead of writing at once, so that takeBack can read the fields before
    // the act runs. choose works in the same way.
    const write = (at: number, text: string, key: string) => async () => {
      await fields.nth(at).fill(text)
      await page.keyboard.press(key, { delay: 100 })
    }
    const [N, PV, PMT] = [0, 2, 3]
    await expect(fields.nth(PMT)).toHaveValue(/^-1199/)
    const choose = (name: string) => () => answer.getByRole('button', { name }).click()
    await takeBack(write(PMT, '-500', 'Enter'), choose('FV'))
    // Equal fields are not enough: the answer beside them has to be the first one again, not one
    // left over from FV.
    await expect(answer).toContainText('−1199.10')
    await takeBack(write(N, '240', 'Tab'), () => app.screen.getByTitle('Calcular FV con').click())
    await takeBack(write(N, '240', 'Tab'), write(PV, '5000', 'Enter'))
    await expect(answer).toContainText('−1199.10')

    await app.tab('Más')
    // The positions differ from those above because the locator is evaluated at each use and finds
    // the visible fields of the tab that is open now.
    const [P, i, t] = [0, 2, 3]
    await expect(answer).toContainText('1628.89')
    await takeBack(write(i, '', 'Tab'), write(t, '', 'Tab'), write(P, '2000', 'Enter'))
    await expect(answer).toContainText('1628.89')
  })

  test('what goes from other fields while one is written comes back with it, in one step', async ({
    app,
    page,
  }) => {
    await app.open('trig')
    const names = ['lado a', 'lado b', 'lado c', 'ángulo A']
    const fields = names.map((name) => app.screen.getByLabel(name).filter({ visible: true }).first())
    const texts = () => Promise.all(fields.map((field) => field.inputValue()))
    const states = [await texts()]
    for (const [at, text] of ['6', '7', '9', '40'].entries()) {
      await fields[at]!.click()
      await page.keyboard.press('ControlOrMeta+a')
      await page.keyboard.type(text, { delay: 20 })
      states.push(await texts())
    }
    // Four fields were written and three are filled, so one value went while another was typed.
    // Without this the test could pass with nothing to bring back.
    expect(states.at(-1)!.filter(Boolean)).toHaveLength(3)
    // There are five states, the first one and one after each field. The undos expect the fourth
    // down to the first, the redos the second up to the fifth. slice copies the list, so reverse
    // leaves states in order for the second row.
    for (const [key, way] of [
      ['z', states.slice(0, -1).reverse()],
      ['y', states.slice(1)],
    ] as const)
      for (const state of way) {
        await page.keyboard.press(`ControlOrMeta+${key}`, { delay: 100 })
        await expect.poll(texts).toEqual(state)
      }
  })

  // The keys are the labels of the fields and the values are what is typed; both are read in the
  // order written here, so swapping entries changes the order of the steps.
  for (const [id, typed] of [
    ['taylor', { 'Centro a': '2', 'Valor de N': '7' }],
    ['multivar', { 'Punto P': '2,2', 'Dirección u': '1,0' }],
  ] as const) {
    test(`${id}: what was taken back while the last value was still being written comes again in its order`, async ({
      app,
      page,
    }) => {
      await app.open(id)
      const fields = Object.keys(typed).map((name) => app.screen.getByLabel(name, { exact: true }))
      const [first, last] = await Promise.all(fields.map((field) => field.inputValue()))
      const [one, two] = Object.values(typed)
      for (const [at, text] of [one, two].entries()) {
        await fields[at]!.click()
        // No finger is so quick that the field before has not been heard of yet.
        await page.evaluate(() => new Promise((resume) => setTimeout(resume)))
        await page.keyboard.press('ControlOrMeta+a')
        await page.keyboard.type(text!)
      }
      // For taylor the centre goes to 2 and then N to 7, with no Enter or Tab after the 7. The
      // first undo takes back N alone, the second the centre. The redos bring the centre first and
      // N second.
      for (const [key, ...texts] of [
        ['z', one, last],
        ['z', first, last],
        ['y', one, last],
        ['y', one, two],
      ] as const) {
        await page.keyboard.press(`ControlOrMeta+${key}`, { delay: 100 })
        for (const [at, text] of texts.entries()) await expect(fields[at]!).toHaveValue(text!)
      }
    })
  }

  for (const [id, tab] of [
    ['conics', 'Construir'],
    ['geometry', 'Analítica'],
  ] as const) {
    test(`${id}: a text that was refused is taken back after what was changed later`, async ({
      app,
      page,
    }) => {
      await app.open(id)
      await app.tab(tab)
      const fields = app.screen.locator('input[type=text]').filter({ visible: true })
      const texts = () => fields.evaluateAll((all) => all.map((field) => (field as HTMLInputElement).value))
      const [one, two, ...others] = await texts()
      await fields.nth(0).fill('7+2+')
      // As long as a finger takes: what a field tells of has been heard by then.
      await page.keyboard.press('Tab', { delay: 100 })
      await fields.nth(1).fill('1, 2')
      await page.keyboard.press('Enter', { delay: 100 })
      // The refused 7+2+ is the older change, so the first undo restores only the second field and
      // leaves that text standing. The second undo brings back the first field's own text.
      for (const first of ['7+2+', one]) {
        await page.keyboard.press('ControlOrMeta+z', { delay: 100 })
        await expect.poll(texts).toEqual([first, two, ...others])
      }
    })
  }

  test('the answer that a button has brought goes with it', async ({ app, page }) => {
    await app.open('sets')
    for (const name of ['A ∪ B', 'A Δ B']) {
      await app.screen.getByRole('button', { name, exact: true }).click()
    }
    // This set of 6 elements is the answer for A Δ B. After one undo the union, with its 9
    // elements, must be shown again, not an empty place.
    const answer = app.screen.getByText('{1, 3, 5, 8, 10, 12}')
    await expect(answer).toBeVisible()
    await page.keyboard.press('ControlOrMeta+z')
    await expect(answer).toHaveCount(0)
    await expect(app.screen.getByText('cardinal 9')).toBeVisible()
  })

  test('what a tab shows when it is opened is no step', async ({ app, page }) => {
    await app.open('graphs')
    await app.tab('Datos')
    const list = app.screen.getByLabel(/^Lista de aristas/)
    const text = await list.inputValue()
    await list.press('ControlOrMeta+End')
    await page.keyboard.type(' 5')
    // One text was typed but two undos are sent. If filling the list on opening the tab were a
    // step, the second undo would take it away; the single redo then has to bring back the 5.
    for (let at = 0; at < 2; at++) await page.keyboard.press('ControlOrMeta+z')
    await expect(list).toHaveValue(text)
    await page.keyboard.press('ControlOrMeta+y')
    await expect(list).toHaveValue(`${text} 5`)
  })

  test('a matrix that was computed goes back to the typed one, and «Duplicar» and «Nueva» are steps', async ({
    app,
    page,
  }) => {
    await app.open('matrices')
    const state = () =>
      page.evaluate(() => {
        // The check reads what is saved, so a blur is sent to the window before the storage is
        // read. The result joins the sorted matrix letters and the cells of C into one text that
        // is easy to compare.
        dispatchEvent(new Event('blur'))
        const { mats } = JSON.parse(localStorage.getItem('tavelo:matrices')!)
        return `${Object.keys(mats).sort().join('')} ${mats.C.cells}`
      })
    const states = ['ABCHJS 4,1,2,3']
    await app.tab('Expresión')
    await app.screen.getByRole('textbox').filter({ visible: true }).first().fill('C := C^2')
    await page.keyboard.press('Enter')
    // C is 4,1 over 2,3. Its square has 4·4 + 1·2 = 18, 4·1 + 1·3 = 7, 2·4 + 3·2 = 14 and 2·1 +
    // 3·3 = 11. The letters do not change, since C is overwritten.
    states.push('ABCHJS 18,7,14,11')
    await expect.poll(state).toBe(states.at(-1))
    await app.tab('Editor')
    // The two commands add D and then E, the first letters not yet taken, and leave C as it was
    // computed.
    for (const [name, letters] of [
      ['Duplicar', 'ABCDHJS'],
      ['Nueva', 'ABCDEHJS'],
    ] as const) {
      // Accepts the command as a button or as plain text; first() keeps the click from failing
      // when both match.
      await app.screen
        .getByRole('button', { name, exact: true })
        .or(app.screen.getByText(name, { exact: true }))
        .first()
        .click()
      states.push(`${letters} 18,7,14,11`)
      await expect.poll(state).toBe(states.at(-1))
    }
    // With four states, three undos walk from the third back to the first, and three redos from
    // the second to the last.
    for (const [key, expected] of [
      ['z', states.slice(0, -1).reverse()],
      ['y', states.slice(1)],
    ] as const)
      for (const one of expected) {
        await page.keyboard.press(`ControlOrMeta+${key}`, { delay: 60 })
        await expect.poll(state).toBe(one)
      }
  })

  test('letters and equations that were given after a step back come again, each by itself', async ({
    app,
    page,
  }) => {
    await app.open('calculator')
    // Compares the letters as saved, so a value that only looks right in the line would not pass.
    const letters = () =>
      page.evaluate(() => {
        dispatchEvent(new Event('blur'))
        return JSON.stringify(JSON.parse(localStorage.getItem('tavelo:calculator')!).vars)
      })
    const line = app.screen.locator('math-field').filter({ visible: true })
    await line.focus()
    for (const value of ['7', '99']) {
      await page.keyboard.type(`b:=${value}`, { delay: 60 })
      await page.keyboard.press('Enter')
      await expect.poll(letters).toBe(`{"b":"${value}"}`)
    }
    // What has only been computed since comes back in the line, and no line before it.
    await page.keyboard.type('1+1', { delay: 60 })
    await page.keyboard.press('Enter')
    await expect(app.screen.locator('.calc-entry')).toHaveCount(3)
    // The first undo puts the computed 1+1 back in the line, and the next three take its signs one
    // by one. Only after that do the undos reach the letters.
    for (const text of ['1+1', '1+', '1', '']) {
      await page.keyboard.press('ControlOrMeta+z', { delay: 60 })
      await expect(line).toHaveJSProperty('value', text)
    }
    // b was given 7 and then 99. The undos lead to 7 and to no letter at all, and the redos bring
    // the two values back singly, not straight to 99.
    for (const [key, expected] of [
      ['z', '{"b":"7"}'],
      ['z', '{}'],
      ['y', '{"b":"7"}'],
      ['y', '{"b":"99"}'],
    ] as const) {
      await page.keyboard.press(`ControlOrMeta+${key}`, { delay: 60 })
      await expect.poll(letters).toBe(expected)
    }
  })

  test('a scene from another app is taken back, and nothing that was there before it', async ({
    app,
    page,
  }) => {
    await app.open('graph3d')
    const lines = app.screen.locator('.graph-source')
    await app.screen.getByLabel('Nuevo objeto 3D').click()
    await page.keyboard.type('x^2\nx+1\n')
    // The example makes way for one's own.
    await expect(lines).toHaveText(['x^2', 'x+1'])
    // Taken once the example has gone, so it holds the two typed lines alone. A second step in the
    // undo would bring the example back or drop x+1, and the comparison would fail.
    const texts = await lines.allInnerTexts()
    await app.switchTo('geometry')
    await app.tab('Sólidos')
    await app.screen.getByRole('button', { name: 'Ver en Gráficas 3D' }).click()
    await expect(lines).toHaveCount(1)
    await page.keyboard.press('ControlOrMeta+z', { delay: 60 })
    await expect(lines).toHaveText(texts)
  })

  test('several lines that were computed with are one step, though each was saved as it was typed', async ({
    app,
    page,
  }) => {
    await app.open('numerical')
    await app.tab('Sistemas')
    const lines = app.screen.locator('textarea').filter({ visible: true }).first()
    const text = await lines.inputValue()
    await lines.click()
    await page.keyboard.press('ControlOrMeta+a')
    // In the text area each \n starts a new line. All three lines and the computation that follows
    // must go with one undo, back to the text read above.
    await page.keyboard.type('2 0 0\n0 2 0\n0 0 4')
    await app.screen.getByRole('button', { name: 'Resolver' }).filter({ visible: true }).first().click()
    await page.keyboard.press('ControlOrMeta+z')
    await expect(lines).toHaveValue(text)
    await expect(app.screen.getByRole('alert').filter({ visible: true })).toHaveCount(0)
  })

  // Each row names an app, then a tab with a field to write in first, then a second tab with the
  // field that is written last.
  for (const [id, [tab, first], [next, last]] of [
    ['numerical', ['Raíces', 'x₀'], ['Sistemas', /^Matriz A/]],
    ['physics', ['Péndulos', 'Valor de m (kg)'], ['Masa-resorte', 'Valor de k (N/m)']],
  ] as const) {
    test(`${id}: what was typed last comes again in its tab, after a step in another one`, async ({
      app,
      page,
    }) => {
      const field = (label: string | RegExp) => app.screen.getByLabel(label).filter({ visible: true }).first()
      const write = async (label: string | RegExp, text: string) => {
        await field(label).click()
        await page.keyboard.press('ControlOrMeta+a')
        await page.keyboard.type(text)
      }
      await app.open(id)
      await app.tab(tab)
      await write(first, '5')
      await page.keyboard.press('Tab', { delay: 100 })
      await app.tab(next)
      await write(last, '7')
      // The first undo takes the 7 from the second tab, the next one the 5 from the first tab, and
      // the redo brings the 5 again. The first tab must therefore be selected afterwards.
      for (const key of ['z', 'z', 'y']) await page.keyboard.press(`ControlOrMeta+${key}`, { delay: 100 })
      await expect(app.screen.getByRole('tab', { name: tab, exact: true })).toHaveAttribute(
        'aria-selected',
        'true',
      )
      await page.keyboard.press('ControlOrMeta+y', { delay: 100 })
      // The field is looked up among visible ones, so this passes only if the redo has also gone
      // back to the second tab.
      await expect(field(last)).toHaveValue('7')
    })
  }

  test('a list that comes back is not applied by itself', async ({ app, page }) => {
    await app.open('graphs')
    await app.tab('Datos')
    const list = app.screen.getByLabel(/^Lista de aristas/)
    const size = (edges: number) => app.screen.getByText(`Tamaño |E|${edges}`, { exact: true })
    // Empties the list first, so that the typed lines are all it holds. The last line has no Enter
    // after it, and the table below expects it to be taken back separately from the two before.
    await list.fill('')
    await page.keyboard.type('A-B 3\nB-C 2\nC-D 5')
    await app.screen.getByRole('button', { name: 'Aplicar lista' }).click()
    await expect(size(3)).toBeVisible()
    // Applying makes the count 3. The first undo takes back only that, to 9 edges, and the second
    // the last typed line. The first redo returns the text while the count stays 9; it takes
    // another redo to apply the list.
    for (const [key, text, edges] of [
      ['z', 'A-B 3\nB-C 2\nC-D 5', 9],
      ['z', 'A-B 3\nB-C 2\n', 9],
      ['y', 'A-B 3\nB-C 2\nC-D 5', 9],
      ['y', 'A-B 3\nB-C 2\nC-D 5', 3],
    ] as const) {
      await page.keyboard.press(`ControlOrMeta+${key}`)
      await expect(list).toHaveValue(text)
      await expect(size(edges)).toBeVisible()
    }
  })

  test('beside a slider, a limit comes back as a value, and no text that was refused and mended', async ({
    app,
    page,
  }) => {
    await app.open('conics')
    // The last item is the value expected after undoing the second text. In Cono 9 was typed, yet
    // 2.00 comes back; in Órbitas the refused 2+ does not return, but a plain 2 does.
    for (const [tab, name, first, second, back] of [
      ['Cono', 'Valor de c altura', '9', '1', '2.00'],
      ['Órbitas', 'Valor de a (UA)', '2+', '3,5', '2'],
    ] as const) {
      await app.tab(tab)
      const field = app.screen.getByLabel(name)
      for (const text of [first, second]) {
        await field.click()
        await field.fill(text)
        await page.keyboard.press('Enter')
      }
      await page.keyboard.press('ControlOrMeta+z')
      await expect(field).toHaveValue(back)
      await expect(field).not.toHaveAttribute('aria-invalid', 'true')
    }
    // What plays there goes on: the tab is not built anew, however often the limit comes and goes.
    const field = app.screen.getByLabel('Valor de e', { exact: true })
    // Bound to this one input node, so a tab that was built anew during the three keys would be
    // noticed even though its field looked the same.
    const shown = await field.elementHandle()
    await field.fill('1')
    await page.keyboard.press('Enter')
    for (const key of ['z', 'y', 'z']) await page.keyboard.press(`ControlOrMeta+${key}`, { delay: 100 })
    await expect(field).toHaveValue('0.6')
    expect(await shown!.evaluate((el) => el.isConnected)).toBe(true)
  })

  test('a section that was opened stays open when its text is taken back', async ({ app, page }) => {
    await app.open('fourier')
    await app.screen.getByText('Función a trozos en un periodo').click()
    const field = app.screen.getByLabel('f(x) del tramo').first()
    await field.fill('2x')
    await page.keyboard.press('Enter')
    // Writing in a piece also switches the signal to custom. Both changes are one step, and a
    // single undo has to restore the former signal as well as the -1.
    await expect(app.screen.getByLabel('Señal', { exact: true })).toHaveValue('custom')
    await page.keyboard.press('ControlOrMeta+z')
    await expect(app.screen.getByLabel('Señal', { exact: true })).not.toHaveValue('custom')
    // A field in a closed section cannot hold the focus, so this also shows that the section is
    // still open.
    await expect(field).toBeFocused()
    await expect(field).toHaveValue('-1')
  })
})

/** Writes a 5 before the last sign of a field and takes it back, and writes a 3. */
async function correct(app: App, field: Locator, { press, undo, redo }: typeof KEYBOARD) {
  // Gathers the texts of all visible live regions, whatever the app, so the comparison needs no
  // knowledge of how a tab shows its answer.
  const answers = () => app.screen.locator('[aria-live]').filter({ visible: true }).allInnerTexts()
  await field.click()
  await field.press('End')
  // Adds a sign and computes first, so that the field has a last sign of its own to type before.
  // With 360 the text becomes 3601, and the caret ends up before the 1.
  await press(app, '1')
  await press(app, 'Enter')
  await field.click()
  await field.press('End')
  await press(app, 'ArrowLeft')
  // The text and answers read next are what the undo is measured against, so they are taken after
  // finishWork and before the 5 is typed.
  await app.finishWork()
  const [text, answer] = [await field.inputValue(), await answers()]
  const withDigit = (digit: string) => text.slice(0, -1) + digit + text.slice(-1)
  await press(app, '5')
  await press(app, 'Enter')
  // The digit and the Enter after it must go together: 36051 returns to 3601 with one undo, and
  // the answer with it.
  await undo(app)
  await expect(field).toHaveValue(text)
  await expect.poll(answers).toEqual(answer)
  await redo(app)
  await expect(field).toHaveValue(withDigit('5'))
  await undo(app)
  // Typed without a click or an arrow key. 36031 comes out only if the undo has put the caret back
  // before the last sign; at the end it would be 36013.
  await press(app, '3')
  await expect(field).toHaveValue(withDigit('3'))
}
