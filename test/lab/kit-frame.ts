/*
 * Mounts a frame of two tabs, one with fields for each kind of symbols and one that draws a cycle
 * of nodes with its cards and tables. Both tabs share the saved `state`: the fields are given it
 * with `persist`, and `draw` reads the number of nodes from it. The frame takes the tabs as
 * objects with an element and callbacks, and its handle is what `mount` returns.
 */
import type { SymbolKind } from '../../src/kit/frames/kit/key-symbols.ts'
import {
  createKitFrame,
  type KitFrame,
  type KitTab,
  kitBadge,
  kitCard,
  kitField,
  kitFold,
  kitTable,
  showKitError,
  svgElement,
  symbolBar,
} from '../../src/kit/frames/kit/kit-frame.ts'
import { createSavedState } from '../../src/kit/frames/saved-state.ts'
import * as saved from '../../src/kit/frames/schema.ts'
import type { AppModule } from '../../src/shell/apps/contract.ts'
import { ElementBuilder as h } from '../../src/shell/ui/dom.ts'

/** Fields of every kind of symbols, and the parts that show results. */
export default {
  mount(host, ctx) {
    const { state, persist } = createSavedState(
      ctx.store,
      'kit-frame',
      saved.record({
        tab: 'campos',
        logic: 'p → (q ∨ r)',
        sets: 'A ∪ B',
        interval: '(−∞, 3]',
        fol: '',
        notas: '',
        nodos: '4',
      }),
    )

    function fields(): KitTab {
      // The count has no variable of its own: `run` reads it back from this output and writes one
      // more, so 0 becomes 1.
      const runs = h('output', { 'aria-label': 'Veces' }, 0)
      // Each key serves both as the name in the saved state and as the kind of symbols.
      // `satisfies` makes the type check fail if a key is added here that is no `SymbolKind`.
      const field = (key: 'logic' | 'sets' | 'interval' | 'fol', label: string) =>
        kitField({ label, key, state, persist, sym: key satisfies SymbolKind })
      const all = [
        field('logic', 'Fórmula'),
        field('sets', 'Conjunto'),
        field('interval', 'Intervalo'),
        field('fol', 'Predicados'),
        kitField({ label: 'Notas', key: 'notas', state, persist, rows: 2 }),
      ]
      return {
        el: h(
          'div',
          {},
          ...all.map(({ wrap }) => wrap),
          symbolBar([...'∧∨¬→↔∀∃∪∩'], () => frame.target()),
          h('p.row', {}, runs, 'veces'),
        ),
        fields: () => all.map(({ input }) => input),
        run: () => runs.replaceChildren(String(Number(runs.value) + 1)),
        menu: () => [{ label: 'Poner un ejemplo', run: () => all[0]!.input.focus() }],
      }
    }

    function results(): KitTab {
      // The arrow puts off `draw` until enter is pressed and discards what it returns.
      const nodes = kitField({ label: 'Nodos', key: 'nodos', state, persist, onEnter: () => void draw() })
      const out = h('div', {})
      function draw() {
        const n = Number(state.nodos)
        // The test is written as a negation so that text which is no number is refused too: 'abc'
        // gives NaN, which fails both comparisons. On refusal the drawing below is not reached.
        if (!(n >= 2 && n <= 12))
          return showKitError(out, 'Escribe un número de nodos entre 2 y 12.', nodes.input)
        // Spreads the points evenly on the unit circle: with n = 4 they are (1,0), (0,1), (−1,0)
        // and (0,−1), save for rounding. `at(n)` falls on `at(0)` again, so the last edge closes
        // the cycle without a special case.
        const at = (i: number) => [Math.cos((2 * Math.PI * i) / n), Math.sin((2 * Math.PI * i) / n)] as const
        const svg = svgElement('svg', { class: 'lgk-svg', viewBox: '-1.2 -1.2 2.4 2.4', width: 200 })
        for (let i = 0; i < n; i++) {
          const [x1, y1] = at(i)
          const [x2, y2] = at(i + 1)
          // Lines go to the front of the SVG and circles to the end, because later elements are
          // painted on top; otherwise an edge would cross the dots.
          svg.prepend(svgElement('line', { x1, y1, x2, y2, stroke: 'var(--plot-1)', 'stroke-width': 0.03 }))
          svg.append(svgElement('circle', { cx: x1, cy: y1, r: 0.1, fill: 'var(--accent)' }))
        }
        const rows = Array.from({ length: n }, (_, i) => [
          `v${i + 1}`,
          2,
          i % 2 ? kitBadge('sí', 'ok') : 'no',
        ])
        out.replaceChildren(
          kitCard(
            'Ciclo',
            kitBadge(`${n} aristas`),
            ' ',
            kitBadge('crítico', 'bad'),
            ' ',
            kitBadge('par', 'warn'),
            svg,
          ),
          kitTable(['Vértice', 'Grado', 'Impar'], rows, {
            caption: 'Tabla de estados',
            // Only the second row gets the class; for the others the callback gives false.
            rowClass: (i) => i === 1 && 'is-hl',
          }),
          kitFold('Cómo se dibuja', false, h('p', {}, 'Los vértices se reparten en una circunferencia.')),
        )
      }
      return {
        el: h('div', {}, nodes.wrap, out),
        answer: out,
        fields: () => [nodes.input],
        run: draw,
        onShow: draw,
      }
    }

    // `fields()` runs while this call's arguments are still being built, before `frame` has a
    // value. That is why the symbol bar and the menu reach it through arrow functions, called
    // later; reading `frame.target()` straight away would throw.
    const frame: KitFrame = createKitFrame(host, {
      ctx,
      state,
      persist,
      cls: 'lab',
      tabs: { campos: 'Campos', result: 'Resultados' },
      views: { campos: fields(), result: results() },
      menu: () => [
        {
          label: 'Ejemplos',
          children: [{ label: 'Otra pestaña', run: () => frame.setTab('result') }],
        },
      ],
    })
    return frame.handle
  },
} satisfies AppModule
