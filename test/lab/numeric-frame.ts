/*
 * Builds a numeric app of two tabs, one that iterates towards a root and one that shows a typed
 * matrix. Both views get the same `api`, and their forms write into the part of the saved state
 * handed to them. In the roots view, `run` passes `iterate` to `latest`, whose outcome goes to
 * `show` or to `fail`. The matrix view is simpler: `render` parses the text and replaces the table
 * at once.
 */
import {
  createNxApp,
  formAndFigure,
  type NxApi,
  type NxView,
  nxBox,
  nxCanvasPlot,
  nxCompile,
  nxForm,
  nxKpis,
  nxLegend,
  nxMatrixTable,
  nxReadInt,
  nxReadNumber,
  nxSegmented,
  nxTable,
} from '../../src/kit/frames/numeric/numeric-frame.ts'
import * as saved from '../../src/kit/frames/schema.ts'
import { createLatest } from '../../src/kit/latest.ts'
import { drawFunction, robustRange } from '../../src/kit/plot/auto-fit-canvas.ts'
import type { AppModule } from '../../src/shell/apps/contract.ts'
import { ElementBuilder as h } from '../../src/shell/ui/dom.ts'

/**
 * The defaults here are also the example that the menu of the roots view restores.
 */
const schema = saved.record({
  tab: 'roots',
  roots: { f: 'x^3 - 2x - 5', method: saved.choice(['newton', 'secant']), x0: '2', steps: '60' },
  matrix: { rows: '1 2\n3 4' },
})
type State = saved.StateOf<typeof schema>
type Api = NxApi<State>

/** A form, a table of iterations and a chart. */
function rootsView({ ctx, state: { roots }, persist }: Api): NxView {
  const form = nxForm(
    [
      { key: 'f', label: 'Función f(x)', size: 'wide' },
      {
        key: 'method',
        label: 'Método',
        type: 'select',
        options: [
          ['newton', 'Newton-Raphson'],
          ['secant', 'Secante'],
        ],
        size: 'mid',
      },
      { key: 'x0', label: 'Valor inicial x₀', type: 'number' },
      { key: 'steps', label: 'Pasos', type: 'number' },
    ],
    roots,
    persist,
  )
  const [out, table] = [h('div', {}), h('div', {})]
  const { el, plot } = nxCanvasPlot('Gráfica de f')
  // Reading the form is asynchronous, so a second run can start before the first ends. All runs go
  // through this one object, which is also what `onHide` cancels.
  const latest = createLatest()

  // Reads the fields one after another, so a field that is refused stops the run before the later
  // ones are read. The row for k = 0 holds the starting value, hence 60 steps give 61 rows and
  // `show` subtracts one. The root is the x of the last row.
  async function iterate() {
    const f = await form.read('f', (text) => nxCompile(ctx, text, ['x']))
    const x0 = await form.read('x0', (text) => nxReadNumber(ctx, text, 'x₀'))
    const steps = await form.read('steps', (text) => nxReadInt(ctx, text, 'El número de pasos', 1, 5000))
    const rows = [[0, x0, f(x0)]]
    for (let k = 1, x = x0; k <= steps; k++) {
      // The slope is a central difference: f is taken 1e-6 to each side and the change divided by
      // the 2e-6 between them. With the default function and x = 2, f is −1 and the slope about
      // 10, so the next x is about 2.1.
      const slope = (f(x + 1e-6) - f(x - 1e-6)) / 2e-6
      x -= f(x) / slope
      rows.push([k, x, f(x)])
    }
    return { f, rows, root: rows.at(-1)![1]! }
  }
  function show({ f, rows, root }: Awaited<ReturnType<typeof iterate>>) {
    out.replaceChildren(
      nxKpis([
        ['Raíz', root],
        ['Pasos', rows.length - 1],
        ['Estado', 'converge'],
      ]),
    )
    table.replaceChildren(nxTable(['k', 'xₖ', 'f(xₖ)'], rows, { caption: 'Iteraciones' }))
    // The window reaches three units to each side of the root, and its height comes from the
    // values of f there. It must be fitted before drawing, as the painter works with that
    // viewport.
    const [low, high] = robustRange(f, root - 3, root + 3)
    plot.fit(root - 3, root + 3, low, high)
    plot.draw((ctx, vp, colors) => drawFunction(ctx, vp, f, colors.series[0]!))
  }
  // Clears the table as well, so that iterations of an earlier run don't stay under an error.
  function fail({ message }: Error) {
    out.replaceChildren(nxBox('error', message))
    table.replaceChildren()
  }
  const run = () => latest.run(iterate, show, fail)

  return {
    el: formAndFigure({
      form: [
        form.el,
        h('p.row', {}, h('button.btn.primary', { type: 'button', onclick: run }, 'Calcular (enter)')),
      ],
      answer: out,
      figure: [el, nxLegend([['var(--plot-1)', 'f(x)']])],
      details: table,
    }),
    onHide: latest.cancel,
    render: run,
    run,
    menu: () => [
      { label: 'Calcular la raíz', run },
      {
        label: 'Restablecer el ejemplo',
        run() {
          // Copies the defaults into the same object instead of replacing it, since the form was
          // built on that object. The form is synchronised before the run, which reads its values
          // from the form.
          Object.assign(roots, schema.defaults().roots)
          form.sync()
          persist()
          run()
        },
      },
    ],
  }
}

/** A text area, a matrix and every kind of box. */
function matrixView({ state: { matrix }, persist, setTab }: Api): NxView {
  const form = nxForm(
    [{ key: 'rows', label: 'Matriz (una fila por línea)', type: 'textarea', size: 'wide' }],
    matrix,
    persist,
  )
  const out = h('div', {})
  const render = () => {
    // Trimming first avoids an empty cell at either end, which `Number` would turn into 0. The
    // default text gives [[1, 2], [3, 4]]. The first row sets the column heads and the place of
    // `aug`, here 1.
    const rows = matrix.rows.split('\n').map((line) => line.trim().split(/\s+/).map(Number))
    out.replaceChildren(
      nxMatrixTable(rows, {
        colHead: rows[0]!.map((_, i) => `x${i + 1}`),
        rowHead: rows.map((_, i) => `F${i + 1}`),
        aug: rows[0]!.length - 1,
        // Marks the diagonal; other cells get false instead of a class.
        mark: (r, c) => r === c && 'is-last',
      }),
    )
  }
  return {
    el: h(
      'div',
      {},
      form.el,
      nxSegmented(
        [
          ['roots', 'Raíces'],
          ['matrix', 'Matriz'],
        ],
        'matrix',
        setTab,
        'Ir a',
      ),
      out,
      nxBox('help', 'Los números se separan con espacios.'),
      nxBox('ok', 'El sistema tiene solución única.'),
      nxBox('warn', 'La matriz está mal condicionada.'),
      nxBox('error', 'La matriz es singular.'),
    ),
    render,
    run: render,
  }
}

export default {
  mount: (host, ctx) =>
    createNxApp(host, ctx, {
      id: 'numeric-frame',
      label: 'Métodos numéricos',
      tabs: { roots: 'Raíces', matrix: 'Matriz' },
      schema,
      views: (api) => ({ roots: rootsView(api), matrix: matrixView(api) }),
      menu: ({ setTab }) => [{ label: 'Ir a la matriz', run: () => setTab('matrix') }],
    }),
} satisfies AppModule
