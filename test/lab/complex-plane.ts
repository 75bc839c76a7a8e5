/*
 * Shows two draggable complex numbers, their sum and the image of that sum under a typed formula.
 * The numbers and the compiled function are the shared state: dragging replaces a number, typing
 * replaces the function, and draw derives everything else from both, including the two text
 * outputs.
 */
import { type ComplexNumber, complex } from '../../src/engines/complex/number.ts'
import { compileZFunction } from '../../src/kit/complex/compile.ts'
import { drawArrow, PlaneWidget } from '../../src/kit/complex/plane.ts'
import { createAppMenu } from '../../src/kit/menu.ts'
import { writeLabel } from '../../src/kit/plot/labels/labels.ts'
import type { AppModule } from '../../src/shell/apps/contract.ts'
import { ElementBuilder as h } from '../../src/shell/ui/dom.ts'

/** Two numbers to drag, and the image of their sum under a typed function. */
export default {
  mount(host) {
    const numbers: Record<'z1' | 'z2', ComplexNumber> = { z1: complex(2, 1), z2: complex(-1, 1.5) }
    // The identity stands in until the first compile, so draw has a function to call at any time.
    let f = (z: ComplexNumber) => z
    const formula = h('input.field', { 'aria-label': 'f(z)', value: 'conj(z)/2' })
    const result = h('output', { 'aria-label': 'Resultado' })
    const view = h('output', { 'aria-label': 'Vista' })
    const places = () => Object.entries({ ...numbers, suma: numbers.z1.add(numbers.z2) })

    const plane: PlaneWidget = PlaneWidget<'z1' | 'z2'>({
      label: 'Plano complejo',
      draw(ctx, vp, colors) {
        const w = f(numbers.z1.add(numbers.z2))
        // The order decides the look: colours go by position, and the derived arrows, from the
        // third on, are dashed. At the start the sum is 1 + 2.5i and conj(z)/2 takes it to 0.5 −
        // 1.25i.
        const arrows = [...places(), ['f(suma)', w] as const]
        for (const [i, [name, z]] of arrows.entries()) {
          const [x, y] = [vp.toScreenX(z.re), vp.toScreenY(z.im)]
          const color = [colors.p1, colors.p2, colors.p3, colors.p4][i]!
          drawArrow(ctx, vp.toScreenX(0), vp.toScreenY(0), x, y, { color, dash: i > 1 ? [6, 5] : [] })
          writeLabel(ctx, { text: name, at: [x, y], color })
        }
        result.textContent = String(w)
        view.textContent = [vp.xmin, vp.xmax].map((x) => x.toFixed(2)).join(' ')
      },
      // Grabs a tip within 16 screen pixels, whatever the zoom. Where both are in reach, z1 wins.
      hit: (px, py) =>
        (['z1', 'z2'] as const).find((name) => {
          const { re, im } = numbers[name]
          return Math.hypot(plane.vp.toScreenX(re) - px, plane.vp.toScreenY(im) - py) < 16
        }),
      onDrag(name, x, y) {
        numbers[name] = complex(x, y)
      },
    })
    function compile() {
      try {
        // A formula that does not compile throws before the assignment, so the last good function
        // stays in use and the message takes the place of the result.
        f = compileZFunction(formula.value)
        plane.redraw()
      } catch (error) {
        result.textContent = (error as Error).message
      }
    }
    formula.addEventListener('input', compile)
    compile()

    const menu = createAppMenu(() => [{ label: 'Vista estándar', run: plane.reset }])
    host.append(
      h('.tg-pane', {}, h('div', {}, plane.el, h('p.row', {}, formula, result), h('p.row', {}, view))),
      menu.el,
    )
    return {
      onKey(key) {
        // The menu gets each key first; true tells the caller that the key has been used.
        if (menu.handleKey(key)) return true
        if (key.action === 'menu') menu.open()
        return key.action === 'menu'
      },
    }
  },
} satisfies AppModule
