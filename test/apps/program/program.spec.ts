/*
 * Tries the Python app from end to end: writing with the keypad, running and stopping programs,
 * talking to the CAS and the graphs, the editor's help, the flowchart, files, and the examples
 * without a connection. A shared helper writes and runs code and waits for console text, while the
 * tests check the editor's lines or selection. Within a test the runs share one session, so files
 * and definitions left by one step are used by later ones. The offline test compares every example
 * with a result worked out separately.
 */
import fs from 'node:fs'
import { PY_EXAMPLES } from '../../../src/apps/program/files/examples.ts'
import { DESKTOP, expect, PHONE, test } from '../../app.ts'
import { programOf, withCode } from './program.ts'

// Python takes long to start, and slow() triples the time limit of each test.
test.beforeEach(() => test.slow())

test.describe('on a phone', () => {
  test.use(PHONE)

  test('with the keypad alone: a loop, a completion, a datum, and the line that failed', async ({ app }) => {
    const { lines, says, selected, output } = programOf(app)
    await app.save('program', withCode(''))
    await app.open('program')
    await app.keyIn('for k in [1,0]')
    await app.press('shift var enter')
    await app.keyIn('pri')
    await expect(app.screen.getByRole('option', { name: /^print/ })).toBeVisible()
    // While more are looked up, ▼ is the editor's.
    await expect(app.screen.locator('.cm-tooltip-autocomplete-disabled')).toHaveCount(0)
    await app.press('down')
    await expect(app.screen.locator('.cm-completionInfo')).toContainText('print(')
    await app.press('enter')
    await expect(app.screen.locator('.py-signature')).toContainText('sep')
    await app.keyIn('int(input())/k)')
    // The keypad's Enter indents the new line after the colon. The completion brings its own
    // brackets, and the closing ones typed after it must not leave any doubled.
    expect(await lines()).toEqual(['for k in [1,0]:', '    print(int(input())/k)'])
    await app.press('shift enter')
    // The loop divides by 1 and then by 0. 8 gives 8.0, and 9 fails; the second wait for 8.0 is
    // met by the line still in the console.
    for (const keys of ['8 enter', '9 enter']) {
      await expect(output.getByRole('textbox')).toBeFocused()
      await app.press(keys)
      await says('8.0')
    }
    await says('No se puede dividir entre cero.')
    await app.press('enter')
    // Enter after the failure leads back to the editor, with the failing statement selected.
    await expect.poll(selected).toBe('print(int(input())/k)')
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a run asks, is stopped, floods, breaks its Python, and the next one works', async ({ app, page }) => {
    const program = programOf(app)
    const { says, output, stop } = program
    await app.open('program')
    // The file written here is read again by the last program of the test. The variable x, on the
    // other hand, must be gone in the next run.
    await program.run(
      'x = open("notas.txt", "w").write("siete")\nprint("Edad: ", end="")\nprint(input("¿Años? ") * 2, end="")',
    )
    await page.keyboard.press('F5')
    await says('Edad: ¿Años? ')
    await output.getByRole('textbox', { name: '¿Años?' }).fill('ñ')
    await page.keyboard.press('Enter')
    // The pattern is anchored at both ends, so the console must hold one run alone, though F5 came
    // after another start. The closing line begins on a line of its own even though the program
    // printed no line break.
    await says(/^▶ programa.py\nEdad: ¿Años\? ñ\nññ\n✓ Terminado en [\d.]+ m?s\n$/)

    await program.run('print("x" in dir())\nprint("calculando")\nwhile True: pass')
    await says('False\ncalculando')
    await stop.click()
    await says('■ Ejecución detenida')

    await program.run('while True: print(1234567)')
    await says('Salida truncada')
    // The cut is exact: the console holds 200 000 characters with the notice included, and the
    // notice is scrolled into view.
    expect((await output.textContent())!.length).toBe(200_000)
    await expect(output.locator('[data-kind=stderr]')).toBeInViewport()
    await stop.click()

    await program.run('import sys\nsys.setrecursionlimit(10**8)\ndef f(n): return list(map(f, [n]))\nf(0)')
    // Recursion this deep can end as an ordinary Python error or take the whole runtime down, and
    // both are accepted. What counts is that the next program runs.
    await says(/Fallo internoHay más llamadas|RecursionError/)
    await program.run(
      'import js\nprint([hasattr(js, name) for name in ("caches", "indexedDB", "Worker", "Math")], open("notas.txt").read())',
    )
    // Through js a program sees Math but not caches, indexedDB or Worker. The file from the first
    // run still reads 'siete', so it has outlived the stops and the breakdown.
    await says('[False, False, False, True] siete')
    app.errors.length = 0 // the runtime logs its own breakdown
  })

  test('a program asks the CAS and draws in the graphs', async ({ app }) => {
    const program = programOf(app)
    await app.open('program')
    await program.run('import tavelo\nprint(tavelo.cas("derivar(x^3, x)"))\ntavelo.enviar_al_cas("17*3")')
    // The power may be written with ^ or **, so both forms are accepted.
    await program.says(/3\*x(\^|\*\*)2\n↗ «17\*3» enviado al CAS/)
    await program.run(
      'import tavelo\nfor line in "1210=1000(1+i)^2", "dP/dh = -0,12P", "D(p) = 100-2p", "D(10)": print(tavelo.cas(line))\ntavelo.cas("6 L*2 a mL")',
    )
    // 1210 = 1000(1+i)² gives 1 + i = ±1.1, so i is 1/10 or −21/10. D(10) = 100 − 20 = 80 also
    // shows that a definition made in one call is known in the next.
    await program.says('{-21/10, 1/10}\nP = C*exp(-3*h/25)\nD(p) = 100 - 2*p\n80')
    await program.says('Las unidades se calculan en la app Unidades.')
    // The answer can be handed on: typed again, `log` would be decimal.
    await program.run(
      'import tavelo, sympy\nprint(tavelo.cas(sympy.Limit("log(2) + exp(1/x)", "x", 0, "-")))',
    )
    // From the left 1/x goes to −∞, so exp(1/x) vanishes and ln(2) is left.
    await program.says('\nln(2)\n')
    await program.run(
      'from sympy import *\nimport tavelo\nx = Symbol("x")\ntavelo.plot(log(x), Piecewise((1, (x > 0) & (x < 1)), (x, True)), Heaviside(x), [1, 2], [3, 1e-7])',
    )
    await expect(app.screen).toHaveAttribute('data-app', 'graph2d')
    // The graph app's storage is polled, as its state may be written a little after the switch.
    // The pattern follows the order of the arguments: logarithm, pieces, step and the two lists of
    // points.
    await expect
      .poll(() => app.page.evaluate(() => localStorage.getItem('tavelo:graph2d')))
      .toMatch(/y = ln\(x\).*x > 0 and.*x >= 0 and.*datos/)
  })

  test('the editor marks faults, completes and explains; the flowchart leads to the lines', async ({
    app,
    page,
  }) => {
    const program = programOf(app)
    await app.open('program')
    await program.write('import tavelo\nprint(nada)\n')
    await expect(app.screen.locator('.cm-lintRange-error')).toHaveText('nada)')
    await app.screen.locator('.cm-lintRange-error').hover()
    await expect(app.screen.getByText('«nada» no está definido.')).toBeVisible()
    // The program ends in a line break, so the caret is on an empty third line and typing goes on
    // from there.
    await page.keyboard.type('tavelo.')
    await expect(app.screen.getByRole('option').nth(2)).toContainText('plot')
    await page.keyboard.press('ArrowDown')
    await expect(app.screen.locator('.cm-completionInfo')).toContainText('Pide un cálculo al CAS')
    await program.write('f = f * i')
    await expect(app.screen.getByRole('option').first()).toBeVisible()
    // Although a completion is on offer, Enter has to break the line here and leave the i alone.
    // Tab, further down, is what accepts one.
    await page.keyboard.press('Enter')
    await page.keyboard.type('pri')
    await expect(app.screen.getByRole('option', { name: /^print/ })).toBeVisible()
    await page.keyboard.press('Tab')
    expect(await program.lines()).toEqual(['f = f * i', 'print()'])
    await program.write('from math import s')
    await page.keyboard.type('qr')
    await app.screen.getByRole('option', { name: /^sqrt/ }).click()
    // Within an import the function's name comes without brackets, unlike print() above.
    expect(await program.lines()).toEqual(['from math import sqrt'])
    await program.editor.locator('.cm-line').hover({ position: { x: 145, y: 8 } })
    await expect(app.screen.locator('.py-note')).toContainText('función · math')

    // Both classes have a method m, so the chart has to be chosen by its full name, B.m. The
    // return runs over two lines and shares its first with the case, and the selection has to
    // cover all of that.
    await program.write(
      'class A:\n  def m(s): pass\nclass B:\n  def m(s):\n    while s:\n      try:\n        match s:\n          case 1: return (1,\n            2)\n      finally:\n        s -= 1\n    else:\n      print(s)',
    )
    await app.tab('Diagrama')
    await app.screen.getByLabel('Qué dibujar').selectOption('B.m')
    await app.screen.locator('.flow-node', { hasText: 'return' }).click()
    await expect.poll(program.selected).toMatch(/^case 1: return \(1,\s+2\)$/)
  })

  test('a chart, inputs and a fault belong to their own file', async ({ app, page }) => {
    const program = programOf(app)
    const [code, inputs, nodes, save] = [
      'for k in range(3):\n  print(k/0)',
      app.screen.getByRole('textbox', { name: 'Entradas precargadas' }),
      app.screen.locator('.flow-node'),
      app.screen.getByRole('button', { name: 'Exportar SVG' }),
    ]
    const chooseFile = async (name: string) => {
      await app.screen.getByRole('button', { name: 'Archivos' }).click()
      await app.screen.getByRole('menuitem', { name }).click()
    }
    // a.py has the later 'updated' value and is the file that opens first.
    await app.save('program', {
      files: [
        { id: 'a', name: 'a.py', code, inputs: '3\n4', updated: 2 },
        { id: 'b', name: 'b.py', code: 'while 1\n  pass', updated: 1 },
      ],
    })
    await app.open('program')
    await app.screen.getByRole('button', { name: 'Entradas precargadas' }).click()
    await expect(inputs).toHaveValue('3\n4')
    await page.keyboard.press('F5')
    await app.screen.getByRole('button', { name: 'Ir a la línea 2' }).waitFor()
    await app.tab('Diagrama')
    await expect(nodes).toHaveCount(4)

    await chooseFile('b.py')
    await expect(app.screen.getByText('Línea 1: Faltan los dos puntos')).toBeVisible()
    // b.py lacks a colon, so it has no chart. That of a.py must not stay behind in its place, nor
    // be exported under the name of b.py.
    await expect(nodes).toHaveCount(0)
    await expect(save).toBeDisabled()
    await app.tab('Consola')
    await app.screen.getByRole('button', { name: 'Entradas precargadas' }).click()
    await expect(inputs).toHaveValue('')
    await app.screen.getByRole('button', { name: 'Ir a la línea 2' }).click()
    // The console still belongs to the run of a.py, so its link has to bring that file back before
    // it selects the line.
    await expect.poll(program.selected).toBe('print(k/0)')

    // While a line is being written, the file's own chart stays in sight.
    await app.tab('Diagrama')
    await expect(save).toBeEnabled()
    await program.editor.focus()
    // 'k k' is not valid Python, so no new chart can be drawn. The old one stays visible but
    // cannot be exported.
    await page.keyboard.type('k k')
    await expect(app.screen.getByText('El dibujo es el de antes.')).toBeVisible()
    await expect(nodes).toHaveCount(4)
    await expect(save).toBeDisabled()
  })

  test('files are kept apart, imported, exported and saved', async ({ app, page }) => {
    const program = programOf(app)
    await app.open('program')
    await program.write('uno = 1')
    const importFile = async (text: string) => {
      // The wait for the file chooser starts before the keys that open it, or the event could be
      // missed.
      const chooser = page.waitForEvent('filechooser')
      await app.press('menu 8')
      await (await chooser).setFiles({ name: 'b.py', mimeType: 'text/x-python', buffer: Buffer.from(text) })
    }
    await importFile('dos = 2\r\ntres = 3')
    await expect(page.getByText('Importado b.py')).toBeVisible()
    await page.keyboard.press('Control+z')
    // An import starts with no undo history, so Ctrl+Z must not bring back the earlier file's
    // text. The Windows line end is gone as well.
    expect(await program.lines()).toEqual(['dos = 2', 'tres = 3'])
    await importFile('\n'.repeat(600_000))
    await expect(page.getByText('No cabe')).toBeVisible()

    await app.press('menu')
    await page.keyboard.type('72otro\n')
    const download = page.waitForEvent('download')
    await app.press('menu 6')
    expect((await download).suggestedFilename()).toBe('otro.py')
    // The refused import has left the file as it was, and it is saved with plain line breaks.
    expect(fs.readFileSync(await (await download).path(), 'utf8')).toBe('dos = 2\ntres = 3')

    await app.press('menu 7 4 enter')
    // The caret stands where it was in that file.
    await page.keyboard.type('0')
    // Opening the app again shows that the last keystroke was stored: the 0 typed after 'uno = 1'
    // makes it 10.
    await app.open('program')
    expect(await program.lines()).toEqual(['uno = 10'])
  })
})

test.describe('without a connection', () => {
  // The service worker supplies the app offline, so here it has to be allowed.
  test.use({ ...DESKTOP, serviceWorkers: 'allow' })

  // Worked out apart from the programs.
  const RESULTS: Record<string, string> = {
    tabla: '5.0 |   12.00',
    biseccion: 'Raíz ≈ 1.521380\nPasos: 20',
    newton: '0.739085133215',
    taylor: '2.73e-06',
    fibonacci: '21891\nF(90) = 2880067194370816120',
    criba: 'Hay 25 primos',
    mcd: 'MCD = 21',
    matriz: 'x = [ 2.  3. -1.]',
    montecarlo: '100000 puntos: π ≈ 3.1',
    burbuja: 'Ordenada: [1, 2, 3, 4, 5, 8]',
    grafica: '[(-1, 2), (1, -2)]',
    regresion: 'y = 2.0200*x -0.0200',
    euler: '1.0  2.5937  2.7183',
    entrada: '100, 1 + … + 100 = 5050',
  }

  test('every example runs to its end, and the editor completes', async ({ app, page, context }) => {
    const program = programOf(app)
    await page.goto('/')
    // The message says that everything is stored. Cutting the connection sooner could leave Python
    // half downloaded.
    await expect(page.getByText('Listo para usarse sin conexión.')).toBeVisible()
    await context.setOffline(true)
    await app.open('program')
    for (const { id, title, code } of PY_EXAMPLES) {
      await app.screen.getByRole('button', { name: 'Ejemplos' }).click()
      await app.screen.getByRole('menuitem', { name: title }).click()
      await program.run()
      // The prompts are read from the example's source, up to the space before the closing quote:
      // input("n = ") would give 'n ='. Each question gets 100, which is why the sum expected is
      // 5050.
      for (const [, prompt] of code.matchAll(/input\("(.*?) "/g)) {
        await program.output.getByRole('textbox', { name: prompt }).fill('100')
        await page.keyboard.press('Enter')
      }
      // A plot brings the graph app to the front, so the test has to go back before it reads the
      // console.
      if (code.includes('tavelo.plot')) {
        await expect(app.screen).toHaveAttribute('data-app', 'graph2d')
        await app.switchTo('program')
      }
      await program.says('✓ Terminado')
      await program.says(RESULTS[id]!)
    }
    await program.write('import numpy as np\n')
    // Completion of numpy names has to work without a connection too.
    await page.keyboard.type('np.polyf')
    await expect(app.screen.getByRole('option', { name: /^polyfit/ })).toBeVisible()
  })
})
