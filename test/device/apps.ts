// Thirty-one apps for trying the device with: most only tell what the shell asks of them, some go wrong.
import type { AppHandle, AppModule, AppPlugin } from '../../src/shell/apps/contract.ts'
import { appRegistry } from '../../src/shell/apps/registry.ts'
import { ElementBuilder as h } from '../../src/shell/ui/dom.ts'

/**
 * The place of a row in the table is a datum as well: the loop at the end passes its index on as
 * `order`.
 */
type Row = [id: string, name: string, icon: AppPlugin['icon'], category: AppPlugin['category']]

const ROWS: Row[] = [
  ['calculator', 'Calculadora', 'Calculator', 'general'],
  ['cas', 'CAS', 'Sigma', 'general'],
  ['program', 'Programación', 'Code', 'general'],
  ['algorithms', 'Algoritmos', 'Workflow', 'general'],
  ['sheet', 'Hoja de cálculo', 'Sheet', 'general'],
  ['graph2d', 'Gráficas 2D', 'ChartSpline', 'graficas'],
  ['graph3d', 'Gráficas 3D', 'Box', 'graficas'],
  ['matrices', 'Matrices', 'Grid3x3', 'algebra'],
  ['vectors', 'Vectores', 'MoveUpRight', 'algebra'],
  ['complex', 'Complejos', 'Orbit', 'algebra'],
  ['geometry', 'Geometría', 'Shapes', 'geometria'],
  ['trig', 'Trigonometría', 'Triangle', 'geometria'],
  ['conics', 'Cónicas', 'Cone', 'geometria'],
  ['calculus', 'Laboratorio de cálculo', 'FunctionSquare', 'calculo'],
  ['ode', 'Ecuaciones diferenciales', 'Waves', 'calculo'],
  ['taylor', 'Series de Taylor', 'Spline', 'calculo'],
  ['fourier', 'Fourier', 'AudioWaveform', 'calculo'],
  ['multivar', 'Varias variables', 'Mountain', 'calculo'],
  ['vector', 'Cálculo vectorial', 'Atom', 'calculo'],
  ['logic', 'Lógica', 'Binary', 'discreta'],
  ['sets', 'Conjuntos', 'Blend', 'discreta'],
  ['combinatorics', 'Combinatoria', 'Shuffle', 'discreta'],
  ['graphs', 'Grafos', 'Network', 'discreta'],
  ['numtheory', 'Teoría de números', 'Hash', 'discreta'],
  ['stats', 'Estadística', 'ChartColumn', 'estadistica'],
  ['numerical', 'Métodos numéricos', 'Target', 'numerico'],
  ['optim', 'Optimización', 'TrendingUp', 'numerico'],
  ['units', 'Unidades', 'Ruler', 'aplicadas'],
  ['finance', 'Finanzas', 'Landmark', 'aplicadas'],
  ['periodic', 'Tabla periódica', 'FlaskConical', 'aplicadas'],
  ['physics', 'Física', 'Rocket', 'aplicadas'],
]

/** Writes down what the shell calls, for the tests to read. */
const diary: AppModule = {
  // The heading takes its words from the label of `host`, so that must be set before mounting.
  // `Device.diary` finds the list by its name `Diario` and passes over the hidden ones, so the
  // diary of another app in the page is not read by mistake.
  mount(host) {
    const lines = h('ol', { 'aria-label': 'Diario' })
    const note = (text: string) => lines.append(h('li', {}, text))
    host.append(h('h2', {}, host.ariaLabel), lines)
    return {
      onShow: () => note('visible'),
      onHide: () => note('oculta'),
      onKey({ id, action, ascii, shift }) {
        // What is false, undefined or empty falls out of the line: a shifted key with id `x`, no
        // action and ascii `X` is noted as `shift x X`.
        note([shift && 'shift', id, action, ascii].filter(Boolean).join(' '))
        // Gives false for `redo` and true for any other action, also for a key without one, so a
        // test can get either answer from the same app.
        return action !== 'redo'
      },
    }
  },
}

/**
 * Lives as long as the page: loading it anew starts the count at zero, and the first opening of
 * `physics` fails again.
 */
let attempts = 0

/**
 * By id of a row. An id that is missing here gets the diary in the loop below.
 */
const modules: Partial<Record<string, () => Promise<{ default: AppModule }>>> = {
  /** A formula field and nothing else, so that the shell edits it. */
  async calculator() {
    const { createMathField } = await import('../../src/shell/formula/math-field.ts')
    return {
      default: {
        mount(host) {
          const field = createMathField()
          field.setAttribute('aria-label', 'Fórmula')
          host.append(field)
        },
      },
    }
  },
  /** Opens only when the test says so. */
  async graph2d() {
    // The listener is there only once loading has begun; an event sent earlier is lost and the app
    // goes on waiting.
    await new Promise((open) => addEventListener('open-graph2d', open, { once: true }))
    return { default: diary }
  },
  /** Goes wrong at every call. */
  async cas() {
    // Mounting itself goes well and the text appears; only the later calls of the shell throw.
    const fail = () => {
      throw new Error('tropiezo')
    }
    const handle: AppHandle = { onKey: fail, onShow: fail, onHide: fail }
    return {
      default: {
        mount(host) {
          host.append(h('p', {}, 'Frágil'))
          return handle
        },
      },
    }
  },
  /** Cannot be fetched the first time. */
  async physics() {
    // The count rises after the comparison: the first call sees 0 and rejects, the second sees 1
    // and gets the diary.
    if (attempts++ === 0) throw new TypeError('Failed to fetch dynamically imported module: /fisica.js')
    return { default: diary }
  },
  // Loads well and fails in `mount`, whereas `physics` fails before there is a module.
  async finance() {
    return {
      default: {
        mount() {
          throw new Error('sin capital')
        },
      },
    }
  },
  /** Wants the physical keyboard for itself. */
  async sheet() {
    return {
      default: {
        mount(host) {
          // Without `tabindex` an `output` can't take the focus, and no `keydown` would reach it.
          const heard = h('output', { 'aria-label': 'Oído', tabindex: 0 })
          heard.addEventListener('keydown', ({ key }) => heard.append(`${key} `))
          host.append(heard)
          // The focus is asked for at showing and not at mounting, because an element that is not
          // displayed can't take it.
          return { handlesPhysicalKeys: true, onShow: () => heard.focus() }
        },
      },
    }
  },
}

/** `?apps=calculator,sets` leaves out all others. */
const wanted = new URLSearchParams(location.search).get('apps')?.split(',')

for (const [order, [id, name, icon, category]] of ROWS.entries()) {
  // Without `apps` in the address `wanted` is undefined and every row stays; an empty `?apps=`
  // gives `['']`, which leaves out all of them.
  if (wanted && !wanted.includes(id)) continue
  const load = modules[id] ?? (async () => ({ default: diary }))
  // `order` counts in the whole table, so with `?apps=calculator,sets` the two keep 0 and 20.
  appRegistry.register({ id, name: { es: name }, icon, category, order, load })
}
// The real apps stay out: the tests know how many tiles there are, and what each does.
appRegistry.register = () => {}
