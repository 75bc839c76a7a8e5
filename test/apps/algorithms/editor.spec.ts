/*
 * Tests writing, running, undoing and storing programs in the algorithm editor, with the keypad on
 * a phone, the pointer on both devices and a real keyboard on a desktop. Most tests store a small
 * program, open the app on it, edit it, run it with shift enter, F5 or the run button, and read
 * the result from the status line. The numbers are chosen so that a block that is lost or run
 * wrongly changes the result. Where the screen is not proof enough, the stored program is read
 * back.
 */
import { readFile } from 'node:fs/promises'
import type { Locator } from '@playwright/test'
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const line = (txt: string) => ({ t: 'linea', txt })

/**
 * The programs must be saved before the app opens, since it then starts on them. The first one
 * given is the one shown; the others are there to be called or to clash with its name.
 */
async function open(app: App, ...programs: object[]) {
  await app.save('algorithms', { programs: programs.map((prog, n) => ({ id: `p${n}`, prog })) })
  await app.open('algorithms')
}

const status = (app: App) => app.screen.locator('.alg-status')
const selected = (app: App) => app.screen.getByRole('treeitem', { selected: true })
const pick = (app: App, name: string | RegExp) => app.screen.getByRole('menuitem', { name }).click()

/** The open program as it is stored, once the page has been told to save. */
const stored = (app: App) =>
  app.page.evaluate(() => {
    // The storage is read in the same task, so this relies on the app saving synchronously when it
    // hears the event.
    dispatchEvent(new Event('pagehide'))
    return JSON.parse(localStorage.getItem('tavelo:algorithms')!).programs[0]
  })

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad writes the quotation marks of a text, and the braces of a value in it', async ({
    app,
  }) => {
    await open(app, { nombre: 'saluda', params: ['n'], cuerpo: [{ t: 'devolver', txt: 'n' }] })
    await app.screen.locator('[data-stop=test] [data-field]').tap()
    await app.press('sd')
    await app.keyIn('ana')
    await app.press('sd enter')
    await app.screen.locator('[data-field]').last().tap()
    // shift del empties the field, which held n, and sd starts a text. The keys then write
    // "s={n}", and with ana as the test value the braces give s=ana.
    await app.press('shift del sd')
    await app.keyIn('s=')
    await app.screen.getByRole('button', { name: '{ }' }).tap()
    await app.keyIn('n')
    await app.press('enter shift enter')
    await expect(app.screen.locator('[data-stop=test]')).toContainText('s=ana')
  })

  test('every kind of block with the keypad alone, undo, and the path on the flowchart', async ({ app }) => {
    // Triples the time limit, as this test presses far more keys than the others.
    test.slow()
    await open(app, { nombre: 'todo', cuerpo: [line('')] })
    const block = (letter: string) => app.keyIn(letter)
    // The letter l makes a line, shift var writes the := between name and value, and esc closes
    // the field but leaves the block selected, so that the next block goes after it.
    const assign = async (name: string, value: string) => {
      await block('l')
      await app.keyIn(name)
      await app.press('shift var')
      await app.keyIn(value)
      await app.press('esc')
    }
    const write = async (letter: string, text: string) => {
      await block(letter)
      await app.keyIn(text)
      await app.press('esc')
    }
    await write('n', 'prueba')
    await assign('s', '0')
    await block('f') // función g(x): devolver 2x
    await app.press('esc right')
    await write('d', '2x')
    await app.press('left')
    // The pass with k = 2 is skipped, so s becomes 1 + 3 + 4 + 5 = 13.
    await block('p') // para k desde 1 hasta 5: si k = 2, continuar; si no, s := s + k
    await app.press('tab tab 5 ok right')
    await write('s', 'k=2')
    await app.press('right')
    await block('c')
    await app.press('left menu 6 up ok right')
    await assign('s', 's+k') // 13
    await app.press('left left')
    await write('v', '2') // repetir 2 veces
    await app.press('right')
    await assign('s', 'g(s)') // 52
    await app.press('left')
    await app.press('alpha pow') // para cada x en 1..3
    await app.press('tab 1 menu 1 3 ok right')
    await assign('s', 's+x') // 58
    await app.press('left')
    await block('m') // mientras s > 0: romper
    await app.keyIn('s')
    await app.press('menu 1 0 ok right')
    await block('r')
    await app.press('left')
    // s enters this loop as 58 and the condition is tested after the body, so it takes two passes:
    // 59, then 60.
    await block('h') // repetir … hasta que s = 60
    await app.press('right')
    await assign('s', 's+1')
    await app.press('down down ok')
    await app.keyIn('s=60')
    await app.press('ok')
    await block('g') // según s: caso 60
    await app.keyIn('s')
    await app.press('down 6 0 ok right')
    await write('o', 's')
    await app.press('left')
    await write('d', 's+1')
    await app.press('shift enter')
    await expect(status(app)).toHaveText('Resultado (radianes): 61')
    await expect(app.screen.locator('.alg-shown')).toHaveText('s = 60')
    // One program holds all 14 kinds of block, each stored under its own t; the set drops repeated
    // kinds such as the many lines.
    expect(new Set(JSON.stringify(await stored(app)).match(/"t":"\w+"/g)).size).toBe(14)

    // The selected block is the devolver just written. Without it the result is the last value
    // computed, s = 60, not s + 1.
    await app.press('del shift enter')
    await expect(status(app)).toHaveText('Resultado (radianes): 60')
    await app.press('shift esc')
    await expect(status(app)).toHaveText('Deshecho: Quitar «devolver».')
    // The program runs again with its devolver restored, so that the flowchart has a finished run
    // to show.
    await app.press('shift enter menu 2')
    await pick(app, /Diagrama/)
    // In program order: five passes of para, the si, two of veces, three of the loop over 1..3,
    // one of mientras, which breaks in its first pass, two of the repeat loop, and the case that
    // matched.
    await expect(app.screen.locator('.flow-badges text')).toHaveText(['×5', '✓', '×2', '×3', '×1', '×2', '✓'])
    await app.press('down down down down')
    await expect(app.screen.locator('.alg-flow-info')).toHaveText('para k desde 1 hasta 5 — 5 vueltas')
    await app.press('ok')
    await expect(selected(app)).toContainText('desde')
  })

  test('two lines ended with OK: the empty third is skipped, and del takes it away', async ({ app }) => {
    await open(app, { nombre: 'p', cuerpo: [line('')] })
    // Each ok ends a line and opens the next, which leaves a third line empty. The result is that
    // of the last line with something in it, 6 * 7 = 42.
    await app.press('2 + 3 ok 6 * 7 ok shift enter')
    await expect(status(app)).toHaveText('Resultado (radianes): 42')
    // del in the empty line removes it and goes back to the end of the line before, so the 0 turns
    // 6 * 7 into 6 * 70 = 420.
    await app.press('ok del 0 esc shift enter')
    await expect(status(app)).toHaveText('Resultado (radianes): 420')
    expect((await stored(app)).prog.cuerpo).toHaveLength(2)
  })
})

for (const [device, settings] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(`a first lesson with the pointer alone, on a ${device}`, () => {
    test.use(settings)

    test('a greeting, and a condition with «si no»; a tapped value gives way to what is typed', async ({
      app,
    }) => {
      await open(app, { nombre: 'p', cuerpo: [line('')] })
      const row = (text: string | RegExp) => app.screen.getByRole('treeitem').filter({ hasText: text })
      const add = async (to: Locator, kind: string) => {
        await to.getByRole('button', { name: 'Añadir un bloque al final' }).click()
        // A name given as a string matches any part of an option's name, and one as short as si
        // may fit several, so the first is taken.
        await app.screen.getByRole('option', { name: kind }).first().click()
      }
      const end = () => app.screen.locator('[data-type=add]').last()
      await add(end(), 'mostrar')
      await app.screen.getByRole('button', { name: '"abc"' }).click()
      await app.keyIn('hola')
      await app.screen.getByRole('button', { name: /^Ejecutar/ }).click()
      await expect(status(app)).toHaveText('El programa terminó.')
      await expect(app.screen.locator('.alg-output')).toContainText('✓ terminó')

      await add(end(), 'si')
      await app.keyIn('2=3')
      // The name has to be exact, because «+ si no» is also the beginning of «+ si no, si» in the
      // same row.
      await row('+ si no, si').getByRole('button', { name: '+ si no', exact: true }).click()
      // 2=3 is false, so only a block in the si no branch can give the result. The selector takes
      // the add row directly after that branch's heading, not the one at the end of the program.
      await add(app.screen.locator('[data-type=sino] + [data-type=add]'), 'devolver')
      for (const value of ['7', '8']) {
        await app.keyIn(value)
        await app.screen.getByRole('button', { name: /^Ejecutar/ }).click()
        await expect(status(app)).toHaveText(`Resultado (radianes): ${value}`)
        // Tapping the value opens it again for the next round. The 8 typed there must replace the
        // 7; added to it, the result would be 78.
        await app.screen.getByRole('button', { name: /^Valor que devuelve/ }).click()
      }
    })
  })
}

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a real keyboard: two test values, words that become blocks, texts, another program', async ({
    app,
  }) => {
    const area = { nombre: 'area', params: 'b, h = 1', cuerpo: [line('b*h')] }
    await open(app, { nombre: 'p', params: 'a, b', cuerpo: [line('')] }, area)
    const { keyboard } = app.page
    const type = async (...strokes: string[]) => {
      // A stroke that starts with a capital and another word character, such as Tab, F5 or
      // Control+z, is pressed as a key; the rest is typed as text. A text that starts that way
      // would be taken for a key name.
      for (const stroke of strokes)
        await (/^[A-Z]\w+/.test(stroke) ? keyboard.press(stroke) : keyboard.type(stroke))
    }
    // ArrowUp leads to the test values, where a becomes 2 and b becomes 5. The call passes b by
    // name as h in place of its default 1, so total is 2 * 5 = 10.
    await type('ArrowUp', '2', 'Tab', '5', 'ArrowDown', 'total:=area(a,h=b)', 'Enter')
    await type(
      'si',
      'Tab',
      'total>=10',
      'Enter',
      'ArrowRight',
      'mostrar',
      'Tab',
      '"área = {total}"',
      'Enter',
      'F5',
    )
    await expect(status(app)).toHaveText('Resultado (radianes): 10')
    await expect(app.screen.getByRole('region', { name: 'Salida del programa' })).toContainText('área = 10')
    // Enter opens the text again with the cursor before its closing quotation mark, so the new
    // signs join the text. The brackets outside braces are shown as they are.
    await type('Enter', ' m [2]!', 'Enter', 'F5')
    await expect(app.screen.locator('.alg-shown')).toHaveText('área = 10 m [2]!')
    // The block leaves the si, from level 2 to level 1, and the undo below puts it back.
    await type('Shift+ArrowLeft')
    await expect(selected(app)).toHaveAttribute('aria-level', '1')
    await type('Control+z')
    await expect(selected(app)).toHaveAttribute('aria-level', '2')
  })

  test('a program is pasted line by line, also from the keypad and into one that nobody has clicked', async ({
    app,
    page,
    context,
  }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    await open(app, { nombre: 'p', cuerpo: [line('')] })
    const copy = (text: string) => page.evaluate((text) => navigator.clipboard.writeText(text), text)
    // The line breaks of this text are CRLF. The arrows become :=, the indented line goes into the
    // loop, and FinPara closes it without leaving a block of its own.
    await copy('Para i <- 1 Hasta 3 Hacer\r\n    x <- i\r\nFinPara')
    await page.keyboard.press('Control+V')
    await copy('mostrar x\ndevolver x')
    await app.press('shift sd')
    // The loop, the line in it and the two pasted after it make four; the empty line from the
    // start is gone. Waiting for the count lets the paste finish before the stored program is
    // read.
    await expect(app.screen.locator('[data-stop^="b:"]')).toHaveCount(4)
    expect((await stored(app)).prog.cuerpo).toMatchObject([
      { t: 'para', var: 'i', cuerpo: [{ t: 'linea', txt: 'x := i' }] },
      { t: 'mostrar', txt: 'x' },
      { t: 'devolver', txt: 'x' },
    ])
  })

  test('opening every field and leaving it untouched changes nothing', async ({ app }) => {
    const cases = {
      t: 'segun',
      txt: 'v[2]',
      casos: [{ txt: '≤ 2, 5', cuerpo: [{ t: 'mostrar', txt: '"v = {v}"' }] }],
    }
    // 3e8^0 is 1, so the loop stays short although its limit is written with a large number.
    const loop = { t: 'para', hasta: '3e8^0', cuerpo: [line('d := 9.8 m/s^2 * k')] }
    await open(app, { nombre: 'p', cuerpo: [line('v := [1, 2]'), cases, loop, { t: 'nota', texto: 'fin' }] })
    // The run comes first so that there is an output to lose: an edit would enable the undo
    // button, which is checked at the end along with the output.
    await app.press('shift enter')
    await expect(status(app)).toContainText('Resultado')
    const fields = app.screen.locator('.alg-field:not([title="Tipo de retorno"])')
    // The count is read again on each round, so fields that appear meanwhile are opened too.
    for (let at = 0; at < (await fields.count()); at++) {
      await fields.nth(at).click()
      // Escape has to wait until the field has the focus, or it would not be the field that hears
      // it.
      await expect(app.screen.locator('.alg-input > *')).toBeFocused()
      await app.page.keyboard.press('Escape')
    }
    await expect(app.screen.getByRole('button', { name: /^Deshacer/ })).toBeDisabled()
    await expect(app.screen.getByRole('region', { name: 'Salida del programa' })).toBeVisible()
  })

  test('a failure unfolds its block; a refused name stays open; folds and programs are kept', async ({
    app,
  }) => {
    const loop = { t: 'veces', cuerpo: [line('1'), line('y + 1')] }
    await open(app, { nombre: 'p', cuerpo: [loop] }, { nombre: 'otro' })
    await app.press('down sd')
    await expect(selected(app)).toHaveAttribute('aria-expanded', 'false')
    // The second line of the folded loop fails because y has no value. The failing block can only
    // be selected and show its error once the loop is unfolded.
    await app.press('shift enter')
    await expect(selected(app).locator('.alg-error')).toContainText('y')
    await app.screen.getByTitle('Nombre del programa').click()
    await app.page.keyboard.press('Control+a')
    await app.page.keyboard.type('otro\n')
    await expect(status(app)).toHaveText('⚠ Ya hay otro programa que se llama «otro».')
    await app.switchTo('algorithms')
    // The refused name is still in its open field after the switch, so the 2 is added to it and
    // gives otro2, which is free.
    await app.page.keyboard.type('2\n')
    await app.press('down sd menu')
    await pick(app, /Programas/)
    await pick(app, /Duplicar/)
    await app.open('algorithms')
    // The copy of otro2 is named by adding another 2, and it is still the open program when the
    // app is opened again.
    await expect(app.screen.locator('.alg-name')).toHaveText('otro22')
    await app.press('menu up up ok 2')
    await app.screen.getByRole('option', { name: /otro2\(\)/ }).click()
    await expect(selected(app)).toHaveAttribute('aria-expanded', 'false')
  })

  test('a formula that was replaced comes back, and one step back too many loses nothing', async ({
    app,
  }) => {
    await open(app, { nombre: 'p', cuerpo: [line('7')] })
    const { keyboard } = app.page
    const formula = app.screen.locator('math-field')
    await app.press('ok')
    await keyboard.press('ControlOrMeta+a')
    // As fast as a person: the field tells of each sign a moment later.
    await keyboard.type('5+', { delay: 100 })
    // Undo first takes away the +, then the 5, which brings back the 7 it replaced. A third undo
    // has nothing left to take and must keep the 7, and redo then walks forward again.
    for (const [key, texts] of [
      ['z', ['5', '7', '7']],
      ['y', ['5', '5+']],
    ] as const)
      for (const text of texts) {
        await keyboard.press(`ControlOrMeta+${key}`)
        await expect(formula).toHaveJSProperty('value', text)
      }
  })

  test('the catalog writes into the open field', async ({ app }) => {
    await open(app, { nombre: 'p', cuerpo: [line('')] })
    await app.press('ok shift menu')
    // The search field is accepted under either role, and first settles it should both be found.
    await app.page
      .getByRole('dialog')
      .getByRole('combobox')
      .or(app.page.getByRole('searchbox'))
      .first()
      .fill('sqrt')
    await app.press('ok')
    await expect(app.screen.locator('math-field')).toHaveJSProperty('value', '\\sqrt{\\placeholder{}}')
    // The cursor is left in the placeholder of the root, so the 9 makes it √9 = 3.
    await app.press('9 shift enter')
    await expect(status(app)).toHaveText('Resultado (radianes): 3')
  })

  test('the flowchart: a click opens the card, a drag does not, and the exports carry the path', async ({
    app,
  }) => {
    // Nothing is stored beforehand, so the app opens on its own starting program, sumaCuadrados.
    await app.open('algorithms')
    await app.tab('Diagrama')
    await app.screen.locator('.alg-notice').getByRole('button').click()
    await expect(app.screen.locator('.flow-glow path')).toHaveCount(6)
    const node = app.screen.getByRole('button', { name: 'devolver S' })
    await node.dragTo(app.screen.getByRole('button', { name: 'Fin', exact: true }))
    for (const [format, sign] of [
      ['SVG', '×10'],
      ['PNG', 'PNG'],
    ] as const) {
      // The wait for the download is set up along with the click, as one begun afterwards could
      // miss the event.
      const [file] = await Promise.all([
        app.page.waitForEvent('download'),
        app.screen.getByTitle(`Exportar ${format}`).click(),
      ])
      expect(file.suggestedFilename()).toBe(`sumaCuadrados-diagrama.${format.toLowerCase()}`)
      // A PNG starts with a signature that contains the letters PNG, which survive being read as
      // text. The SVG is text itself, with the pass count ×10 in it.
      expect(await readFile(await file.path(), 'utf8')).toContain(sign)
    }
    await node.click()
    await expect(selected(app)).toContainText('devolver')
  })
})
