import { expect, type Page, test } from '@playwright/test'
import { topicTaxonomy } from '../../../src/shell/home/topics.ts'

/** The app that does the topic, the answer of the form's example, or the answer after filling a template's gaps. */
type Expected = `→ ${string}` | string | [answer: string | RegExp, ...gaps: string[]]

// Closed forms and textbook values; for statistics and probability, SciPy.
const ANSWERS: Record<string, Record<string, Expected>> = {
  aritmetica: {
    redondeo: ['2.35', '2.346', '2'],
    piso: ['-3', '-2.5'],
    techo: ['-2', '-2.5'],
    'parte entera': ['-2', '-2.5'],
    'valor absoluto': ['7', '-7'],
    porcentajes: '36',
    'raíz cuadrada': ['5*sqrt(2)', '50'],
    'raíz n-ésima': ['2', '5', '32'],
    exponencial: ['1', '0'],
    logaritmo: ['3', '2', '8'],
    π: ['pi'],
    e: ['e'],
    φ: ['(1+sqrt(5))/2'],
    i: ['i'],
    'fracción ↔ decimal': '3/8',
    'decimal periódico': '1/6',
    'fracción continua': '[4; 2, 6, 7]',
    'conversión de bases': '11111111',
    'operaciones bit a bit': '8',
  },
  algebra: {
    simplificar: 'x + 1',
    expandir: 'x^3 + 3*x^2 + 3*x + 1',
    factorizar: 'x*(x - 1)*(x + 1)',
    'MCD y MCM de polinomios': 'x - 1',
    'fracciones parciales': '3/(x + 1) + 2/(x - 2)',
    racionalizar: '1 + sqrt(3)',
    'resolver ecuación': '{2, 3}',
    'resolver en ℂ': '{-1 + 2*I, -1 - 2*I}',
    'sistema de ecuaciones': '{x = 2, y = 1}',
    inecuación: '-2 < x < 2',
    'forma polar': '→ Complejos',
    'forma binómica': '→ Complejos',
    'raíces n-ésimas': '→ Complejos',
  },
  lineal: {
    determinante: '10',
    inversa: 'Matrix([[1, -3/2], [-1, 2]])',
    transpuesta: 'Matrix([[4, 2], [1, 3]])',
    traza: '7',
    rango: '2',
    potencia: 'Matrix([[89, 55], [55, 34]])', // Fibonacci numbers
    'producto escalar': '32',
    'producto vectorial': 'Matrix([[-3, 6, -3]])',
    norma: '7',
    'eliminación gaussiana': '→ Matrices',
    'Gauss-Jordan (rref)': 'Matrix([[1, 0, 2], [0, 1, 1]])',
    'sistema Ax=b': '{x = 2, y = 1}',
    'regla de Cramer': '2, 1',
    'polinomio característico': '(lamda - 5)*(lamda - 2)',
    'valores propios': '{2, 5}',
    'vectores propios': '{2: (-1, 2); 5: (1, 1)}',
    diagonalizar: 'P = [[-1,1],[2,1]], D = [[2,0],[0,5]]',
    LU: '→ Métodos numéricos',
    QR: '→ Matrices',
    Cholesky: '→ Métodos numéricos',
    SVD: '→ Matrices',
  },
  trigonometria: {
    seno: ['1/2', '\\frac{\\pi}{6}'],
    coseno: ['-1', '\\pi'],
    tangente: ['1', '\\frac{\\pi}{4}'],
    inversas: 'pi/6',
    hiperbólicas: '1',
    'resolver triángulo': '6',
    'ley de senos': '14.1421356237',
    'ley de cosenos': 'sqrt(39)',
    'área (Herón)': '84',
    'conversión de ángulos': '135',
    'grados-minutos-segundos': '35°29\'15"',
    'ángulo de referencia': '30',
    'simplificar trigonométrica': 'sin(x)',
    'ecuación trigonométrica': '{pi/6 + 2*pi*n, 5*pi/6 + 2*pi*n}',
  },
  geometria: {
    áreas: '9*pi',
    perímetros: '6*pi',
    polígonos: '10.3923048454', // 6√3
    volúmenes: '32*pi/3',
    'áreas de sólidos': '16*pi',
    distancia: '5',
    'punto medio': '(2.5, 4.5)',
    recta: '3*x - 1',
    cónicas: '→ Gráficas 2D',
  },
  calculo: {
    límite: ['1', '0', '\\frac{\\sin\\left(x\\right)}{x}'],
    'límites laterales': '-1, 1',
    derivada: ['3*x^2', 'x^3'],
    'derivada de orden n': '60*x^2',
    'derivada implícita': '-x/y',
    'integral indefinida': ['x^3/3', 'x^2'],
    'integral definida': ['1/3', '0', '1', 'x^2'],
    'área entre curvas': '1/6',
    'sólidos de revolución': 'pi/5',
    'longitud de arco': '14/3',
    sumatoria: ['55', '1', '10', 'n'],
    productoria: ['120', '1', '5', 'n'],
    'serie de Taylor': 'x - x^3/6',
    'resolver EDO': 'y = C*exp(x^2)',
    'problema de valor inicial': 'y = 2*exp(x)',
    Laurent: '-z^3 - z^2 - z - 1 - 1/z',
    singularidades: '{0: polo de orden 2, 1: polo simple}',
    residuos: '-1',
    'integral de contorno': '2*I*pi',
    'Cauchy-Riemann': '2*z',
    Gamma: 'sqrt(pi)',
  },
  transformadas: {
    Laplace: '(s + 2)^(-2)',
    'Laplace inversa': 'sin(2*t)',
    Fourier: 'sqrt(pi)*exp(-omega^2/4)',
    'transformada Z': '2*z/(2*z - 1)',
    'DFT / FFT': '→ Fourier',
  },
  discreta: {
    factorial: ['120', '5'],
    variaciones: ['20', '5', '2'],
    permutaciones: ['24', '4'],
    combinaciones: ['10', '5', '2'],
    'con repetición': '10000',
    binomial: ['2598960', '52', '5'],
    '¿es primo?': '97 es primo',
    'factorizar entero': '2^3*3^2*5',
    divisores: '{1, 2, 3, 4, 6, 9, 12, 18, 36}',
    'MCD y MCM de enteros': '12',
    'aritmética modular': '2',
    'resolver recurrencia': '-2^n + 3^n',
    'función generatriz': '1/(1 - 2*x)',
    'tabla de verdad': '→ Lógica',
    'operaciones con conjuntos': '→ Conjuntos',
  },
  estadistica: {
    media: '5.85714285714',
    mediana: '5.85714285714',
    moda: '5.85714285714',
    varianza: '5.85714285714',
    desviación: '5.85714285714',
    cuartiles: '5.85714285714',
    'regresión lineal': '-0.02 + 2.02*x',
    'regresión polinómica': '0.02678571429*x^2 + 1.8325*x + 0.23',
    'regresión exponencial': '2.413671283*exp(0.2771847749*x)',
    correlación: '0.999104932481',
    'intervalo de confianza': '→ Estadística',
    'contraste de hipótesis': '→ Estadística',
  },
  probabilidad: {
    binomial: '0.171875',
    Poisson: '0.647231888782',
    geométrica: '0.657',
    hipergeométrica: '0.969298245614',
    normal: '0.975002104852',
    't de Student': '0.960781879876',
    'χ²': '0.145348333949',
    F: '0.829176637339',
    exponencial: '0.859141579079',
  },
  numerico: {
    bisección: '→ Métodos numéricos',
    'Newton-Raphson': '→ Métodos numéricos',
    interpolación: '→ Métodos numéricos',
    Simpson: '→ Métodos numéricos',
    'programación lineal': '→ Optimización',
    simplex: '→ Optimización',
    transporte: '→ Optimización',
  },
  aplicadas: {
    'convertir unidades': '25 m/s',
    'constantes físicas': '→ Unidades',
    'interés compuesto': '1628.89462678',
    'cuota de préstamo': '443.206102528',
    'VPN y TIR': '→ Finanzas',
  },
}

const menu = (page: Page) => page.getByRole('dialog').filter({ visible: true })
const rows = (page: Page) => page.locator('.calc-entry')
const lastAnswer = (page: Page) => rows(page).last().locator('.calc-res')
const field = (page: Page) => page.locator('.calc-input math-field')

/** Presses keys of the emulated keypad by their ids. */
async function press(page: Page, keys: string) {
  for (const id of keys.split(' ')) {
    await page.locator(`.keypad :is([data-id="${id}"], [data-dir="${id}"])`).click()
  }
}

/** Goes down to an entry of the open menu and picks it. */
async function pick(page: Page, index: number) {
  for (let i = 0; i < index; i++) await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
}

test.beforeEach(async ({ page }) => {
  await page.goto('/')
  await page.getByRole('option', { name: '. Calculadora ·' }).click()
  await expect(field(page)).toBeFocused()
})

for (const [at, category] of topicTaxonomy.entries()) {
  test(`every topic of ${category.name} has its answer`, async ({ page }) => {
    for (const [place, topic] of category.sub.entries()) {
      for (const [index, word] of topic.items.entries()) {
        await test.step(`${topic.name}: ${word}`, async () => {
          const expected = ANSWERS[category.id]?.[word] ?? 'an answer in the table'
          const count = await rows(page).count()
          await press(page, 'menu 1')
          await pick(page, at)
          await pick(page, place)
          const entry = menu(page).getByRole('menuitem').nth(index)
          await expect(entry).toContainText(word, { ignoreCase: true })
          if (typeof expected === 'string' && expected.startsWith('→')) {
            await expect(entry).toContainText(expected)
            await menu(page).getByRole('button', { name: 'Cerrar menú' }).click()
            return
          }
          await pick(page, index)
          if (Array.isArray(expected)) await fillGaps(page, expected.slice(1) as string[])
          else await expect(menu(page).locator('math-field, select').first()).toBeFocused()
          await page.keyboard.press('Enter')
          await expect(rows(page)).toHaveCount(count + 1)
          const answer = Array.isArray(expected) ? expected[0] : expected
          await expect(lastAnswer(page)).toHaveAttribute('title', answer)
        })
      }
    }
  })
}

test('a form is filled in with the keypad alone', async ({ page }) => {
  const control = (key: string) => page.locator(`#calc-op-bases-${key}`)
  await press(page, 'menu 1 1 5 1') // Aritmética → Bases y bits → Conversión de bases
  await expect(control('n')).toBeFocused()
  await press(page, 'del del del alpha lpar enter') // M is no digit
  await expect(page.getByRole('alert')).toHaveText('«m» no es una cifra válida en base 10.')
  await press(page, 'del 3 1 tab')
  await expect(control('from')).toBeFocused()
  await press(page, 'left right right right right down') // stops at both ends
  await expect(control('to')).toBeFocused()
  await press(page, 'left up up up down down right enter')
  await expect(lastAnswer(page)).toHaveAttribute('title', '110001')

  // What was typed is there again, until the example is wanted back.
  await press(page, 'menu 1 1 5 1')
  await expect(control('from')).toHaveValue('16')
  await menu(page).getByRole('button', { name: 'Restablecer el ejemplo' }).click()
  await expect(control('from')).toHaveValue('10')
  await press(page, 'esc')
  await expect(field(page)).toBeFocused()
})

test('a form can write its template into the input line instead', async ({ page }) => {
  await press(page, 'menu 1 5 1 1') // Geometría plana → Áreas
  await expect(menu(page).locator('math-field, select').first()).toBeFocused()
  await press(page, 'tab shift del 5')
  await menu(page).getByRole('button', { name: 'A la línea' }).click()
  await expect(field(page)).toHaveJSProperty('value', '\\pi\\left(5\\right)^{2}')
  await expect(rows(page)).toHaveCount(0)
})

test('operations of several requests, with other data than their examples', async ({ page }) => {
  let count = 0
  for (const [id, path, data, answer, note] of [
    ['cramer', [2, 2, 3], { A: '[[0.1,0.2],[0.3,0.4]]', b: '0.5;0.6' }, '-4, 9/2'],
    ['cramer', [2, 2, 3], { A: '[[1,2],[2,4]]' }, null, 'det(A) = 0: la regla de Cramer no se aplica'],
    ['implicit', [5, 1, 2], { eq: 'x=1' }, null, '∂F/∂y = 0: no se puede despejar dy/dx.'],
    ['areacurves', [5, 3, 0], { f: 'x^2+1', g: '0', a: '1', b: '0' }, '4/3'], // from right to left
    ['areacurves', [5, 3, 0], { f: 'x', g: '-x', a: '-1', b: '1' }, '2', 'el área se calcula numéricamente'],
    ['charpoly', [2, 3, 0], { A: '[[1,0],[0,1]]' }, '(lamda - 1)^2'],
  ] as [string, number[], Record<string, string>, string | null, string?][]) {
    await test.step(`${id} of ${JSON.stringify(data)}`, async () => {
      await press(page, 'menu 1')
      for (const index of path) await pick(page, index)
      for (const [key, latex] of Object.entries(data)) {
        await page.locator(`#calc-op-${id}-${key}`).evaluate((element: HTMLInputElement, text) => {
          element.value = text
        }, latex)
      }
      await page.keyboard.press('Enter')
      if (answer) await expect(lastAnswer(page)).toHaveAttribute('title', answer)
      if (note) await expect(page.locator('.calc')).toContainText(note)
      if (answer) count++
      await expect(rows(page)).toHaveCount(count)
    })
  }
})

test('the variables of an operation are letters, whatever values they have', async ({ page }) => {
  await press(page, '5 shift var x enter') // 5 → x
  await press(page, 'menu 1 6 5 3 enter') // Sumas y series → Serie de Taylor
  await expect(lastAnswer(page)).toHaveAttribute('title', 'x - x^3/6')
})

/** Writes into the gaps of the template that stands in the input line, in their order. */
async function fillGaps(page: Page, gaps: string[]) {
  await expect(field(page)).toBeFocused()
  await field(page).evaluate((element: HTMLInputElement, texts) => {
    element.value = element.value.replace(/\\placeholder\{\}/g, () => `{${texts.shift()}}`)
  }, gaps)
}
