// The second problem in a form is answered as if it were the first. What is left in the fields was typed for another one.
import { DESKTOP, expect, test } from './app.ts'

test.use(DESKTOP)

type Problem = [fields: Record<string, string>, answer: string]

/** Both answers begin with the optional values that count. A tab may stand in another: Química > pH. */
const FORMS: [app: string, tab: string, first: Problem, second: Problem][] = [
  [
    'trig',
    'Triángulo',
    [{ 'lado a': '9', 'lado b': '12', 'lado c': '15' }, 'Área = 54'],
    [{ 'lado b': '8', 'lado c': '5', 'ángulo A': '120' }, 'Área ≈ 17.320508'],
  ],
  [
    'trig',
    'Ecuaciones',
    [
      { f: 'cos', 'a =': '2', 'B =': '3', 'D =': '1', '= k': '0' },
      'Con a = 2, B = 3 y D = 1.Solución general',
    ],
    [{ f: 'sin', '= k': '1/2' }, 'Solución general'],
  ],
  [
    'trig',
    'Aplicaciones',
    [{ 'Distancia d': '20', 'Altura de ojos': '1,6' }, 'Con altura de ojos 1,6.'],
    [{ 'Distancia d': '30', 'Elevación (°)': '45' }, 'ResultadoValorAltura h30'],
  ],
  [
    'periodic',
    'Química > Estequiometría',
    [
      { Ecuación: 'N2 + H2 -> NH3', 'Cantidad de N2': '28', 'Cantidad de H2': '3' },
      'Con N₂ 28 g y H₂ 3 g.N₂ + 3 H₂ → 2 NH₃',
    ],
    [
      { Ecuación: 'Zn + HCl -> ZnCl2 + H2', 'Cantidad de Zn': '13' },
      'Con Zn 13 g.Zn + 2 HCl → ZnCl₂ + H₂ZnCl₂ que se forma27.098 g',
    ],
  ],
  [
    'periodic',
    'Química > Disoluciones',
    [
      { fórmula: 'H2SO4', 'g de soluto': '49', 'mL de disolución': '89,3', 'g/mL': '1,12' },
      'Con volumen de disolución 89,3 mL y densidad 1,12 g/mL.',
    ],
    [
      { 'g de soluto': '10', 'g de disolvente': '200' },
      'Con masa de disolvente 200 g.moles de soluto0.10197 molmolalidad0.50983 m',
    ],
  ],
  [
    'periodic',
    'Química > pH',
    [{ Concentración: '0,1', Constante: '1e-5' }, 'pH3.002'],
    [{ Concentración: '0,1', pK: '4' }, 'pH2.5'],
  ],
  [
    'numerical',
    'Raíces',
    [{ 'f(x) =': 'x^2 - 2', "f'(x) =": '2x' }, "Con f'(x) = 2x.Raíz aproximada1.4142135623731"],
    [{ 'f(x) =': 'x^3 - 7' }, 'Raíz aproximada1.91293118277239'],
  ],
]

for (const [id, tab, ...problems] of FORMS) {
  test(`${id}, ${tab}`, async ({ app }) => {
    await app.open(id)
    for (const name of tab.split(' > ')) await app.tab(name)
    const answer = app.screen.locator('[aria-live], .tg-out').filter({ visible: true })
    for (const [fields, text] of problems) {
      for (const [name, value] of Object.entries(fields)) {
        const field = app.screen.getByLabel(name, { exact: true }).filter({ visible: true })
        if (await field.evaluate((el) => el.localName === 'select')) await field.selectOption(value)
        else await field.fill(value)
      }
      await app.page.keyboard.press('Enter')
      await expect
        .poll(async () => (await answer.allTextContents()).some((shown) => shown.trim().startsWith(text)))
        .toBe(true)
    }
  })
}
