// What every form holds to: what was typed stays, the answer begins with all that it was computed with, and what can't hold is said.
import { DESKTOP, expect, test } from './app.ts'

test.use(DESKTOP)

/**
 * Each round has the fields to fill, by label, and a piece of the answer expected after them. The
 * text of neighbouring elements runs together without a space: `Máximo 1205 primos` is `Máximo
 * 120` followed by `5 primos`. A round with `{}` types nothing and looks for one more piece after
 * another Enter.
 */
type Sitting = [fields: Record<string, string>, said: string][]

/** One sitting after the other in a form, without a reset, and what stands in its answer. */
const FORMS: [rule: string, app: string, tab: string, ...Sitting][] = [
  [
    'what was typed stays',
    'complex',
    'AC',
    [{ R: '150', L: '0,2', C: '20u', f: '50', V: '220' }, 'R 150 Ω · L 0,2 H · C 20 uF · f 50 Hz · V 220 V'],
    [{ L: '0,3' }, 'R 150 Ω · L 0,3 H · C 20 uF · f 50 Hz · V 220 V'],
    [{ V: '110' }, 'R 150 Ω · L 0,3 H · C 20 uF · f 50 Hz · V 110 V'],
  ],
  [
    'what was typed stays',
    'numtheory',
    'Primos',
    [{ Operación: 'rango', Mínimo: '100', Máximo: '120' }, 'Mínimo 100 · Máximo 1205 primos'],
    [{ Máximo: '130' }, 'Mínimo 100 · Máximo 1306 primos'],
  ],
  [
    'what was typed stays',
    'geometry',
    'Sólidos',
    [{ Sólido: 'cono', 'radio r': '5', 'altura h': '12' }, '≈ 314.159265'],
    [{ 'radio r': '3' }, 'radio r 3 · altura h 12MagnitudValorVolumen≈ 113.097336'],
  ],
  [
    'what was typed stays in a matrix that was smaller for a while',
    'complex',
    'Matrices',
    [{ 'b fila 3': '4' }, 'A 3×3 · b 3×1'],
    [{ 'Tamaño n': '2' }, 'A 2×2 · b 2×1'],
    [{ 'Tamaño n': '3' }, 'A\\mathbf{x} = \\begin{bmatrix}1 \\\\ i \\\\ 4\\end{bmatrix}'],
  ],
  [
    'what was typed stays in other coordinates',
    'vector',
    'Campo',
    [{ 'Sistema de coordenadas': 'cartesian', Punto: '1, 2, 3' }, 'Coordenadas Cartesianas · Punto 1, 2, 3'],
    [{ 'Sistema de coordenadas': 'cylindrical' }, 'Coordenadas Cilíndricas · Punto 1, 2, 3'],
  ],
  [
    'what was chosen stays',
    'numtheory',
    'Bases',
    [{ Número: '2F', 'Base origen': '16', 'Base destino': '10' }, 'Resultado47'],
    [{ Número: '35' }, 'Base origen 16 · Base destino 10Resultado53'],
  ],
  [
    'what was chosen stays',
    'trig',
    'Ángulos',
    [{ Unidad: 'rad', Ángulo: '2' }, '≈ 114.59155903°'],
    [{ Ángulo: '10' }, 'Unidad radianesUnidadValorGrados≈ 572.95779513°'],
  ],
  [
    'what was typed counts, also past the end of its slider',
    'trig',
    'Sinusoide',
    [{ 'Valor de A (amplitud)': '220', 'Valor de B (frecuencia)': '100π' }, '220\\,\\sin'],
    [{ 'Valor de D (vertical)': '7' }, 'A 220.00 · B 100π · C 0.00 · D 7.00'],
  ],
  [
    'an angle has the unit that it says itself',
    'trig',
    'Aplicaciones',
    [{ 'Elevación (°)': "40°30'" }, "Elevación 40°30'Resultado"],
    [{ 'Elevación (°)': 'pi/6' }, 'Elevación pi/6 radResultado'],
  ],
  [
    'a refusal names them, too',
    'numerical',
    'Raíces',
    [{ Método: 'bisection', 'f(x) =': 'x^2 - 2', a: '1', b: '2' }, 'Raíz aproximada1.414'],
    [{ 'f(x) =': 'x^2 - 10' }, 'f(x) x^2 - 10 · a 1 · b 2'],
    [{ 'f(x) =': 'x^2 - k' }, 'f(x) x^2 - k · a 1 · b 2'],
  ],
  [
    'a difference is no ratio',
    'calculus',
    'Sucesiones',
    [{ d: '5' }, 'a₁ 3 · d 5 · n 10'],
    [{ 'Tipo de progresión': 'geom' }, 'tipo Geométrica · a₁ 3 · n 10Indica'],
    [{ r: '2' }, 'a₁ 3 · r 2 · n 10'],
    [{ 'Tipo de progresión': 'arit' }, 'a₁ 3 · d 5 · n 10'],
  ],
  [
    'a choice that shows a field again makes no datum too many',
    'calculus',
    'Sucesiones',
    [{ 'Tipo de progresión': 'geom', aₙ: '1536' }, 'a₁ 3 · n 10 · aₙ 1536'],
    [{ 'Tipo de progresión': 'arit' }, 'a₁ 3 · n 10 · aₙ 1536. Ya no cuenta: d 2.'],
  ],
  [
    'a choice that the numbers depend on is named, and so is its formula',
    'stats',
    'Inferencia',
    [{ Procedimiento: 'chitable' }, 'Contribuciones (O − E)²/E'],
    [{ 'Corrección de Yates (solo 2×2)': 'si' }, 'Tabla 2×2 · Corrección de Yates sí'],
    [{}, 'Contribuciones (|O − E| − 0.5)²/E'],
  ],
  [
    'only so many count, and those typed last',
    'trig',
    'Triángulo',
    [{ 'lado a': '9', 'lado b': '12', 'lado c': '15' }, 'Área = 54'],
    [{ 'ángulo C': '60' }, 'lado b 12 · lado c 15 · ángulo C 60°. Ya no cuenta: lado a 9.'],
    [{ 'lado c': '14' }, 'lado b 12 · lado c 14 · ángulo C 60°'],
    [
      { 'lado a': '5', 'ángulo A': '30', 'ángulo B': '70' },
      'lado a 5 · ángulo A 30° · ángulo B 70°. Ya no cuenta: lado b 12, lado c 14, ángulo C 60°.',
    ],
  ],
  [
    'what contradicts another field is said',
    'numerical',
    'Raíces',
    [{ 'f(x) =': 'x^2 - 2', "f'(x) =": '2x', 'x₀': '2' }, 'Raíz aproximada1.4142135'],
    [{ 'f(x) =': 'x^3 - 7' }, "La f'(x) escrita no es la derivada de f"],
  ],
]

// The rounds stand in the row itself, after its three names, and the rest pattern gathers them.
for (const [rule, id, tab, ...sitting] of FORMS) {
  // Playwright refuses two tests of one title in a file; the last expected text tells apart rows
  // that share app, tab and rule. It also means that a row needs at least one round, or reading
  // `[1]` would throw while the file loads.
  test(`${id}, ${tab}: ${rule}: ${sitting.at(-1)![1]}`, async ({ app }) => {
    await app.open(id)
    await app.tab(tab)
    // A locator looks again at each use, so this one also finds an answer that the app has drawn
    // anew. The filter drops the live regions of tabs that are not in view.
    const answer = app.screen.locator('[aria-live], .tg-out').filter({ visible: true })
    // Nothing is reset between the rounds, which is the point: after `L` 0,3 the round that fills
    // only `V` must still find 0,3 in the answer.
    for (const [fields, said] of sitting) {
      // Fields are filled in the order in which they are written. That matters where a choice
      // brings up the fields after it, as `Operación` does before `Mínimo`, and where only those
      // typed last count. A label that is a whole number, such as `1`, would jump to the front, as
      // such keys do in any object.
      for (const [name, value] of Object.entries(fields)) {
        // The label must match as a whole, since `a` is also a part of `lado a`.
        const field = app.screen
          .getByLabel(name, { exact: true })
          // The label around a list has its choices in it.
          .or(app.screen.getByRole('combobox', { name, exact: true }))
          .filter({ visible: true })
        // `fill` throws on a list, so the element found decides how it gets its value.
        if (await field.evaluate((el) => el.localName === 'select')) await field.selectOption(value)
        else await field.fill(value)
      }
      // Enter goes to whatever has the focus; after `fill` that is the field just filled.
      await app.page.keyboard.press('Enter')
      // The answer may come late, so it is read again until the piece is there. The regions are
      // joined by a line break, so a piece can't be pieced together from the end of one and the
      // start of the next.
      await expect.poll(async () => (await answer.allTextContents()).join('\n')).toContain(said)
    }
  })
}

/** Where a choice shows other fields, or gives a field other values: an app with its record, the list, two choices, a field and its text. */
const CHOICES: [string, object, string, [string, string], string, string][] = [
  [
    'periodic',
    { tab: 'quimica', quimica: { tool: 'ph' } },
    'Tipo',
    ['acido-debil', 'base-debil'],
    'Constante',
    '6,3e-5',
  ],
  ['vector', {}, 'Sistema de coordenadas', ['cartesian', 'cylindrical'], 'Componente x', 'x*y'],
  [
    'geometry',
    { area: { mode: 'compuesta', comp: [{ fig: 'rectangulo', p: '6, 4' }] } },
    'Figura',
    ['rectangulo', 'circulo'],
    'b, h',
    '7, 5',
  ],
  ['units', {}, 'Magnitud', ['longitud', 'masa'], 'Unidad de origen', 'km'],
]
// `one` is the choice under which the text is typed; `other` is the one that hides the field or
// gives it another meaning.
for (const [id, record, list, [one, other], name, text] of CHOICES) {
  // The title names only the app, so a second row for the same app would clash with the first.
  test(`${id}: what stood under one choice is back with it, also when the page was loaded anew`, async ({
    app,
    page,
  }) => {
    // Both locators are looked up at each use, so they also serve after the app has been opened
    // for the second time.
    const choice = app.screen.getByLabel(list, { exact: true })
    const field = app.screen.getByLabel(name, { exact: true })
    // The record must be there before the app opens, because it is what brings up the tab and the
    // tool with the list.
    await app.save(id, record)
    await app.open(id)
    // Chosen even where it may stand already, so that the test doesn't depend on what the app
    // begins with.
    await choice.selectOption(one)
    // In the row of `units` the field is a list itself, with `km` among its choices; in the other
    // rows it takes text.
    if (await field.evaluate((el) => el.localName === 'select')) await field.selectOption(text)
    else await field.fill(text)
    // Takes the focus off the field before the choice changes, as happens when a person goes on to
    // the list.
    await choice.focus()
    await choice.selectOption(other)
    // The app is opened while `other` is chosen, so the text has to have been kept although its
    // field was not in use. Going back to `one` must bring it up.
    await app.open(id)
    await choice.selectOption(one)
    await expect(field).toHaveValue(text)
    // The focus has to be on the list for the undo below: in a text field the browser has an undo
    // of its own for Control+z.
    await choice.focus()
    await choice.selectOption(other)
    // This time no choice is made to get back. A single undo must return to `one` together with
    // its text: after `longitud` with `km` and then `masa`, it is `km` again.
    await page.keyboard.press('Control+z')
    await expect(field).toHaveValue(text)
  })
}

// Such a record has one place for a number whose meaning hangs on a choice beside it. The number
// must turn up under the choice that was saved, and the other choice must not inherit it. Three
// apps are tried one after the other in the same page.
test('a record with one field for several meanings is read by the one that it had', async ({ app }) => {
  // Exact, because labels such as `r` and `d` are parts of many others.
  const field = (name: string) => app.screen.getByLabel(name, { exact: true })
  // `tipo` says what `K` means here: the constant of a weak base.
  await app.save('periodic', {
    tab: 'quimica',
    quimica: {
      tool: 'ph',
      ph: { tipo: 'base-debil', C: '0.1', K: '6.3e-5', pK: '' },
      estequiometria: { eq: 'N2 + H2 -> NH3', pedido: { datos: {}, prod: 'H2O', real: '17' } },
    },
    buscar: { prop: 'masa', bmin: '10', bmax: '50' },
  })
  // `step` serves both kinds of progression; with `geom` it is the ratio, so 3 belongs in `r`.
  await app.save('calculus', {
    tab: 'seq',
    prog: { kind: 'geom', vals: { know: { a1: '5', step: '3', n: '4', an: '', Sn: '' } } },
  })
  await app.open('periodic')
  await expect(field('Constante')).toHaveValue('6.3e-5')
  // The constant was that of the base, so under the weak acid the field has to be empty and not
  // 6.3e-5.
  await field('Tipo').selectOption('acido-debil')
  await expect(field('Constante')).toHaveValue('')
  await app.tab('Estequiometría')
  await expect(field('Masa real de producto')).toHaveValue('17')
  await app.tab('Buscar')
  await expect(field('Desde')).toHaveValue('10')
  await expect(field('Hasta')).toHaveValue('50')
  await app.open('calculus')
  await app.tab('Sucesiones')
  await expect(field('r')).toHaveValue('3')
  // The same for the progression: a ratio of 3 must not come back as a difference of 3.
  await field('Tipo de progresión').selectOption('arit')
  await expect(field('d')).toHaveValue('')
  // Saved only now, but still before `physics` is opened for the first time. With the mode
  // `circular` the 5000 under `a` is a diameter.
  await app.save('physics', { tab: 'dif', dif: { mode: 'circular', a: 5000 } })
  await app.open('physics')
  await expect(field('Valor de D, diámetro (µm)')).toHaveValue('5000')
  await app.screen.getByRole('button', { name: 'Una rendija' }).click()
  // The record has no 40 in it: the slit shows a width of its own, not the 5000 of the diameter.
  await expect(field('Valor de a, ancho (µm)')).toHaveValue('40')
})

/** By app: what an earlier version has saved, and where it stands now, in the fields or in an answer. */
const EARLIER: Record<string, [record: object, shown: Record<string, Record<string, string>>]> = {
  periodic: [
    {
      tab: 'quimica',
      quimica: {
        tool: 'estequiometria',
        estequiometria: {
          eq: 'N2 + H2 -> NH3',
          datos: { 0: { v: '28', u: 'g' }, 1: { v: '3', u: 'mol' } },
          ...{ prod: '0', real: '30' },
        },
      },
    },
    {
      Estequiometría: {
        'Cantidad de N2': '28',
        'Cantidad de H2': '3',
        'Unidad de H2': 'mol',
        'Masa real de producto': '30',
      },
    },
  ],
  conics: [
    {
      build: { type: 'hyperbola', mode: { hyperbola: 'foci' }, s: '5' },
      locus: { mode: 'parab', F: [2, 1], d: -3 },
    },
    { Construir: { '2a (diferencia)': '5' }, 'Lugar geométrico': { D: '2, -3' } },
  ],
  matrices: [
    {
      mats: {
        A: { cells: [['2'], ['1']] },
        B: { cells: [['8'], ['3']] },
        V: { cells: [['1'], ['4']] },
        W: { cells: [['1'], ['5']] },
      },
      cur: 'A',
      spaces: { op: 'ls', A: 'A', B: 'V' },
      expr: { line: 'A*V' },
    },
    { Espacios: { answer: 'b V (2×1)' } },
  ],
  multivar: [{ int: { kind: 'polar', rho: 'r' } }, { Integrales: { densidad: 'r' } }],
  numerical: [{ interp: { mode: 'function', xe: '0.3' } }, { Interpolación: { answer: 'x 0.3' } }],
  sheet: [
    {
      book: {
        sheets: [{ name: 'Hoja1', cells: { A1: '1', A2: '2', B1: '3', B2: '5', C1: '2', C2: '7' } }],
        active: 0,
      },
      chart: { x: 1, ys: [2], style: 'both', fit: 'cuadratica', plane: {} },
      stats: { col: 2, x: 2, y: 0, fit: 'cubica' },
    },
    {
      Gráfica: { 'Eje x': '1', 'Ajuste (1.ª serie)': 'cuadratica' },
      Estadística: { Columna: '2', x: '2', y: '0', Modelo: 'cubica' },
    },
  ],
  stats: [
    {
      lists: { L1: [1, 2, 3, 4], L2: [2, 4, 7, 8], L3: [], L4: [], L5: [], L6: [] },
      desc: { list: 'L2', width: '3', grouped: 'yes' },
      charts: { kind: 'box', beside: 'L1' },
      reg: { x: 'L1', y: 'L2', x0: '5', expr: 'a/b' },
    },
    {
      Descriptiva: { 'Ancho de clase': '3' },
      Gráficos: { answer: 'Con L1, 4 datos' },
      'Regresión › Predicción': { 'Valor de x para predecir': '5' },
    },
  ],
  vector: [
    {
      model: { system: 'cartesian', kind: 'vector', F: ['y', 'x', '0'] },
      forms: {
        texts: {
          'curve cartesian x(t)': { text: 'cos(t)', proposed: 't' },
          ' cartesian P': { text: 'x*y', proposed: 'y' },
        },
      },
    },
    { Integrales: { 'x(t)': 'cos(t)' }, Teoremas: { P: 'x*y' } },
  ],
  geometry: [{ rev: { v: 'y', f: '2', g: '', a: '0', b: '3' } }, { Revolución: { answer: 'f(y) x = 2' } }],
  finance: [
    { tvm: { N: '12', IY: '6', PV: '1000', PMT: '-86', FV: '0', PY: '12', CY: '12', target: 'PMT' } },
    // Sought again, and not one of five that were typed.
    { TVM: { answer: '−86.07' } },
  ],
  program: [
    { files: [{ id: 'a', name: 'a.py', code: 'print(input())', updated: 1 }], currentId: 'a', inputs: '7' },
    { Consola: { 'Entradas precargadas para input()': '7' } },
  ],
  units: [{ calc: { line: '3 km/h' } }, { Calcular: { 'Expresión con unidades': '3 km/h' } }],
  physics: [
    { proj: { drag: 'quad', k: 0.03 }, spring: { m: 10, k: 40, forced: true, wr: 1.5 } },
    { 'Tiro parabólico': { 'Valor de c/m (m⁻¹)': '0,03' }, 'Masa-resorte': { 'Valor de ω (rad/s)': '3' } },
  ],
}

// The keys of the table are ids of apps, so each app has one test, and all its tabs are read after
// a single opening.
for (const [id, [record, tabs]] of Object.entries(EARLIER)) {
  test(`${id} shows what an earlier version has saved`, async ({ app }) => {
    // Saved first, so that the app meets the old record as it starts.
    await app.save(id, record)
    await app.open(id)
    // Only the tab panel in view counts, as hidden ones can have fields with the same labels. The
    // console of `program` is accepted by its class.
    const pane = app.screen.locator('[role=tabpanel]:visible, .py-console')
    // `answer` is a word set apart: it is taken out and sought in the text of the pane, while all
    // other keys are labels of fields.
    for (const [place, { answer, ...fields }] of Object.entries(tabs)) {
      // `Regresión › Predicción` is a tab and a section inside it; without the sign `section` is
      // undefined and the click falls away.
      const [tab, section] = place.split(' › ')
      await app.tab(tab!)
      if (section) await pane.getByText(section, { exact: true }).click()
      if (answer) {
        // Enter has the answer computed from the record. For `finance` that is 1000 · 0.005 / (1 −
        // 1.005^−12) = 86.07, where the record has only −86.
        await app.press('enter')
        await expect(pane).toContainText(answer)
      }
      // A label can also name something that has no value, on which `toHaveValue` would throw,
      // hence the restriction to form fields. Some values are converted on the way: in `physics`
      // the mass 10 and the constant 40 give √(40/10) = 2, and the saved ratio of 1.5 becomes ω =
      // 3.
      for (const [label, value] of Object.entries(fields))
        await expect(
          pane.getByLabel(label, { exact: true }).and(app.screen.locator('input, select, textarea')),
        ).toHaveValue(value)
    }
  })
}
