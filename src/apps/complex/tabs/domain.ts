/*
 * Shows a function of z on one plane by its colours, or on two planes by what it does to a grid.
 * The settings live in `saved`, and the controls and menu entries that alter them go through
 * `change`, which stores, persists and then calls `compile`. That step builds the function anew,
 * brings the controls in line with the state, and feeds either the colouring layer or the grid and
 * its image. The planes read those variables whenever they draw, so a redraw is all they need
 * afterwards.
 */
import { readTogether, settleParts } from '../../../engines/tree/one-writer.ts'
import { compileZFunction } from '../../../kit/complex/compile.ts'
import { type PlanePainter, PlaneWidget } from '../../../kit/complex/plane.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { type TgTab, tgCheckbox, tgSelect } from '../../../kit/frames/tool-frame.ts'
import { ARROWS } from '../../../kit/keys.ts'
import { optionsMenu } from '../../../kit/menu.ts'
import { drawPath } from '../../../kit/plot/painters/plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { compileMobius, createGridImage, type GridLine, gridFamilies } from '../mathematics/conformal-map.ts'
import type { ComplexFunction } from '../mathematics/domain-coloring.ts'
import type { ComplexTabContext } from '../state.ts'
import { createColoringLayer } from './coloring-layer.ts'
import { complain, planeKeys, startTyping, textField } from './parts.ts'

/**
 * Stands in `saved.expr` where a formula would be. It has to be compared before anything is
 * parsed, because the function is then made from the four coefficients.
 */
const MOBIUS = 'mobius'
const EXAMPLES: [expr: string, label: string][] = [
  ['z', 'z (identidad)'],
  ['z^2', 'z²'],
  ['1/z', '1/z (inversión)'],
  ['(z^2-1)(z-2-i)^2/(z^2+2+2i)', 'Ceros y polos'],
  ['e^z', 'eᶻ'],
  ['sin(z)', 'sen z'],
  ['sqrt(z)', '√z (corte de rama)'],
  ['z+1/z', 'z + 1/z (Joukowski)'],
  [MOBIUS, 'Möbius (az+b)/(cz+d)'],
  ['e^(1/z)', 'e^(1/z) (singularidad esencial)'],
]

/** A function of z, seen by its colours or by what it makes of a grid. */
export function createDomainColoringTab(api: ComplexTabContext): TgTab {
  const { ctx } = api
  const saved = api.state.domain
  // The angle unit of the last compilation. `render` compares it with the current one and compiles
  // again only if they differ.
  let compiledIn = ''
  let grid: GridLine[] = []
  // Takes the scale of the w plane, so the image of the grid is asked for at each draw with the
  // zoom of that moment.
  let imageOfGrid = (_pixelsPerUnit: number): GridLine[] => []

  // `zPlane` is declared further down, which holds because the layer calls back only from `show`
  // and `draw`. A redraw follows only when the work is done: the other call can come from within a
  // draw, which is already painting the preview.
  const coloring = createColoringLayer((isSharp) => {
    zPlane.el.ariaBusy = String(!isSharp)
    if (isSharp) zPlane.redraw()
  })
  const zPlane: PlaneWidget = PlaneWidget({
    label: 'Plano z',
    range: 6,
    drawUnder: coloring.draw,
    draw: (...canvas) => drawLines(grid, ...canvas),
  })
  const wPlane = PlaneWidget({
    label: 'Plano w = f(z)',
    draw: (ctx, vp, colors) => drawLines(imageOfGrid(vp.sx), ctx, vp, colors),
  })

  const formula = textField('f(z) =', '', typed, { title: 'f(z)', wide: true })
  // Serves as a menu: `compile` sets it back to its heading, so the same example can be chosen
  // twice in a row. Choosing the heading itself does nothing.
  const examples = tgSelect('Funciones de ejemplo', [['', 'Ejemplos…'], ...EXAMPLES], '', (expr) => {
    if (expr) change({ expr })
  })
  const mode = tgSelect(
    'Modo',
    optionsOf({ color: 'Coloreado', map: 'Mapeo conforme' }),
    saved.mode,
    (mode) => change({ mode }),
  )
  const gridKind = tgSelect(
    'Rejilla',
    optionsOf({ cart: 'Rejilla cartesiana', polar: 'Rejilla polar' }),
    saved.grid,
    (grid) => change({ grid }),
  )
  const contours = tgCheckbox('Curvas de nivel', saved.contours, (contours) => change({ contours }))
  const coefficients = h(
    '.cx-mobius',
    { role: 'group', 'aria-label': '(az+b)/(cz+d):' },
    (['a', 'b', 'c', 'd'] as const).map((name) =>
      textField(`${name}=`, saved.mob[name], (text) => typeCoefficient(name, text), {
        title: `Coeficiente ${name}`,
      }),
    ),
  )
  const el = h(
    '.cx-domain',
    {},
    h('.cx-controls', {}, formula, examples, mode, gridKind, contours, coefficients),
    h('.cx-planes', {}, zPlane.el, wPlane.el),
  )

  function typed(expr: string) {
    // With a Möbius transformation the field is empty, and passing through it changes nothing.
    if (expr || saved.expr !== MOBIUS) change({ expr })
    // The notes tell how the text was read. They come after the change, so the new function is
    // already in place when they appear.
    for (const note of settleParts(expr).notes) ctx.toast(note)
  }

  function typeCoefficient(name: keyof typeof saved.mob, text: string) {
    change({ mob: { ...saved.mob, [name]: text } })
    // `change` has merged the new text into `saved.mob` by now, so the four coefficients are read
    // together as they stand, not as they were.
    for (const note of readTogether(saved.mob, []).notes) ctx.toast(note)
  }

  // The merge has to come first, because `compile` reads nothing but the state.
  function change(changes: Partial<typeof saved>) {
    Object.assign(saved, changes)
    api.persist()
    compile()
  }

  function compile() {
    const angle = api.getAngle()
    const [isMobius, isMap] = [saved.expr === MOBIUS, saved.mode === 'map']
    formula.set(isMobius ? '' : saved.expr)
    formula.input.placeholder = isMobius ? '(az+b)/(cz+d) — coeficientes abajo' : 'z^2'
    // Stays null if the text cannot be compiled. The colouring then paints nothing and the w plane
    // has no lines, instead of keeping those of the former function.
    let f: ComplexFunction | null = null
    try {
      // An empty field counts as z, the identity. The Möbius coefficients are settled together
      // before they are compiled.
      f = isMobius
        ? compileMobius(readTogether(saved.mob, []).settled, angle)
        : compileZFunction(saved.expr || 'z', { angle })
    } catch (error) {
      // With a Möbius transformation the fault lies in a coefficient, so the formula field is not
      // marked.
      complain(ctx, error, isMobius ? undefined : formula)
    }
    // Set after a failure too, so that showing the tab again in the same unit does not repeat the
    // complaint.
    compiledIn = angle
    examples.set('')
    mode.set(saved.mode)
    contours.set(saved.contours)
    coefficients.hidden = !isMobius
    gridKind.hidden = wPlane.el.hidden = !isMap
    contours.hidden = isMap
    // The grid belongs to the mapping mode. Emptying it in the other one keeps its lines off the
    // colours, since the z plane draws `grid` in both.
    grid = isMap ? gridFamilies(saved.grid) : []
    imageOfGrid = f ? createGridImage(grid, f) : () => []
    coloring.show(f && !isMap ? { f, contours: saved.contours } : null)
    // When there is a function to colour, `show` only marks the plane as busy. This redraw is what
    // makes the layer paint its first preview.
    zPlane.redraw()
    wPlane.redraw()
  }

  const render = () => (compiledIn === api.getAngle() ? zPlane.redraw() : compile())
  return {
    el,
    answer: zPlane.el,
    render,
    compute: render,
    onHide: coloring.stop,
    handleKey: planeKeys(el, zPlane, (action) => {
      const arrow = ARROWS[action]
      // An arrow moves the z plane and Enter starts typing in the formula. Anything else returns
      // false, which leaves the key to the caller.
      if (arrow) zPlane.pan(-40 * arrow.right, -40 * arrow.down)
      else if (action === 'enter') startTyping(formula.input)
      else return false
      return true
    }),
    // Made anew at each call, so the entry for the contours says what it would do in the present
    // state.
    menu: () => [
      optionsMenu('Modo', optionsOf({ color: 'Coloreado de dominio', map: 'Mapeo conforme' }), (mode) =>
        change({ mode }),
      ),
      optionsMenu('Funciones de ejemplo', EXAMPLES, (expr) => change({ expr })),
      {
        label: saved.contours ? 'Ocultar curvas de nivel' : 'Mostrar curvas de nivel',
        run: () => change({ contours: !saved.contours }),
      },
      {
        label: 'Vista estándar',
        run() {
          zPlane.reset()
          wPlane.reset()
        },
      },
    ],
    destroy() {
      zPlane.destroy()
      wPlane.destroy()
    },
  }
}

/**
 * The family of a line picks its colour in the series, so lines of one family share a colour.
 */
function drawLines(lines: GridLine[], ...[ctx, vp, colors]: Parameters<PlanePainter>) {
  for (const { family, pts } of lines) drawPath(ctx, vp, pts, { stroke: colors.series[family], width: 1.4 })
}
