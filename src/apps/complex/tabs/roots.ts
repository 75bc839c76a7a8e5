/*
 * Finds the n-th roots of a number and shows them as lines, as a drawing and, on request, step by
 * step. The field, the box, the slider, the keys and the menu alter `saved` through `change`, and
 * `recompute` then brings the controls back in line with it. `solveRoots` does the mathematics
 * without touching the page, and its result is kept in `found` for the plane and the steps to
 * read. If it throws, the former result stays in view, marked as stale.
 */
import { type ComplexNumber, ONE } from '../../../engines/complex/number.ts'
import type { AngleUnit } from '../../../engines/engine.ts'
import { evalComplexExpr } from '../../../kit/complex/compile.ts'
import { cleanComplex, nthRoots } from '../../../kit/complex/functions.ts'
import { type PlanePainter, PlaneWidget } from '../../../kit/complex/plane.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import {
  type TgTab,
  tgCheckbox,
  tgFill,
  tgLatex,
  tgNote,
  tgNumerals,
  tgRow,
  tgSection,
  tgSteps,
} from '../../../kit/frames/tool-frame.ts'
import { ARROWS } from '../../../kit/keys.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { drawDot, drawPath } from '../../../kit/plot/painters/plane.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { remarksOnAngles } from '../mathematics/line.ts'
import type { ComplexState, ComplexTabContext } from '../state.ts'
import { formatAngleLatex, formatExactReal, isWholeReal } from '../writing/exact-real.ts'
import { binomialLatex, binomialSign, equals, polarLatex, polarSign } from '../writing/forms.ts'
import { MAX_ROOT_INDEX, rootSteps } from '../writing/steps.ts'
import {
  complain,
  drawNumber,
  planeAndPanel,
  planeKeys,
  pointOf,
  startTyping,
  textField,
  wholeField,
} from './parts.ts'

/** The n-th roots of a number, as the corners of a regular polygon. */
export function createComplexRootsTab(api: ComplexTabContext): TgTab {
  const { ctx } = api
  const saved = api.state.roots
  // The last result that succeeded, undefined before the first one. A failure does not clear it.
  let found: Roots | undefined

  const plane = PlaneWidget({
    label: 'Raíces en el plano complejo',
    range: 6,
    draw: (...canvas) => found && drawRoots(found, ...canvas),
  })
  const unity = tgCheckbox('Raíces de la unidad', saved.unity, (unity) => change({ unity }))
  // The text that the field should hold: 1 while the box is ticked, without losing the expression
  // saved underneath.
  const shownRadicand = () => (saved.unity ? '1' : saved.expr)
  const radicand = textField('z =', shownRadicand(), setRadicand, { title: 'Número z', wide: true })
  const index = wholeField('n =', 'Índice n', saved.n, [1, MAX_ROOT_INDEX], setIndex)
  const slider = unsaid(
    h('input', { type: 'range', min: 1, max: MAX_ROOT_INDEX, 'aria-label': 'Índice n (deslizador)' }),
  )
  slider.addEventListener('input', () => setIndex(slider.valueAsNumber))
  const out = h('.tg-out')
  const stepList = h('div')
  const steps = tgSection('Pasos (De Moivre)', stepList)
  steps.open = false
  // The steps are made only while their section is open, so opening it has to fill the list.
  steps.addEventListener('toggle', showSteps)
  const el = planeAndPanel(plane, tgRow(radicand, index), h('.cx-pair', {}, unity, slider), out, steps)

  function change(changes: Partial<typeof saved>) {
    // Returns false after an error and nothing otherwise, which is what `setRadicand` hands back
    // to the field.
    Object.assign(saved, changes)
    api.persist()
    return recompute()
  }
  /** While the box is ticked, its 1 stands in the field: another number unticks it. */
  function setRadicand(text: string) {
    // With the box ticked, entering 1 changes nothing and only solves again. Entering 2 saves it
    // as the expression and unticks the box.
    return text === shownRadicand() ? recompute() : change({ expr: text, unity: false })
  }
  function setIndex(n: number) {
    // The bounds are needed here because the keys and the menu step by one from wherever n stands,
    // even at either end.
    change({ n: Math.min(MAX_ROOT_INDEX, Math.max(1, n)) })
  }

  function recompute() {
    const { n } = saved
    // The controls are set before solving, so they show the state even if the number turns out to
    // be unreadable.
    unity.set(saved.unity)
    radicand.set(shownRadicand())
    index.set(String(n))
    slider.valueAsNumber = n
    try {
      found = solveRoots(saved, api.getAngle())
    } catch (error) {
      el.setAttribute('data-stale', '')
      complain(ctx, error, radicand)
      return false
    }
    el.removeAttribute('data-stale')
    const { size, lines } = found
    tgFill(
      out,
      lines.map((latex) => h('.math', {}, tgLatex(ctx, latex))),
      found.remarks.map(tgNote),
      !saved.unity && tgNumerals(saved.expr),
    )
    // An open list of steps has to follow the new result; a closed one stays empty.
    showSteps()
    plane.resize()
    // The shorter side of the plane in units of z. The view is fitted anew only if the circle
    // hardly fits or looks tiny: with room for 12 units, a radius of 6 (14.4 > 12) or 0.5 (6 < 12)
    // does so, while 1 to 5 leave the zoom of the user alone. Radius 0 gives nothing to fit.
    const room = Math.min(plane.vp.width, plane.vp.height) / plane.vp.sx
    if (size > 0 && (2.4 * size > room || 12 * size < room)) plane.fit(-size, size, -size, size, 0.3)
  }

  function showSteps() {
    tgFill(
      stepList,
      steps.open && found && tgSteps(ctx, rootSteps(found.z, found.roots.length, api.getAngle())),
    )
  }

  function typeRadicand() {
    // Unticked first, so that the field holds the saved expression when typing begins.
    if (saved.unity) change({ unity: false })
    startTyping(radicand.input)
  }

  return {
    el,
    render: recompute,
    compute: recompute,
    handleKey: planeKeys(el, plane, (action) => {
      const arrow = ARROWS[action]
      // `right` adds to n and `down` takes away from it; `setIndex` keeps the result within
      // bounds.
      if (arrow) setIndex(saved.n + arrow.right - arrow.down)
      return Boolean(arrow)
    }),
    menu: () => [
      { label: 'Raíces de la unidad', run: () => change({ unity: true }) },
      { label: 'Raíces de z', run: typeRadicand },
      { label: 'n + 1', run: () => setIndex(saved.n + 1) },
      { label: 'n − 1', run: () => setIndex(saved.n - 1) },
      { label: 'Vista estándar', run: plane.reset },
    ],
    destroy() {
      plane.destroy()
    },
  }
}

/**
 * Taken from the function, so the drawing and the solver cannot drift apart in their types.
 */
type Roots = ReturnType<typeof solveRoots>

/** The roots that the form asks for, and the lines that tell them. Throws the sentence to show. */
export function solveRoots({ expr, n, unity }: ComplexState['roots'], angle: AngleUnit) {
  // The box overrides the expression, and an empty one counts as 0.
  const text = unity ? '1' : expr || '0'
  const value = evalComplexExpr(text, undefined, { angle })
  if (!value.isFinite()) throw new Error('z debe ser finito.')
  const z = cleanComplex(value)
  const roots = nthRoots(z, n)
  // The roots all have the same modulus, so the first speaks for the rest. For z = 8 and n = 3 it
  // is 2, with 120° between neighbours. For z = 0 it is 0, and the spacing and the polar forms are
  // left out because there is no angle to tell.
  const size = roots[0]!.abs()
  const spacing = size ? `,\\ \\Delta\\theta = ${formatAngleLatex((2 * Math.PI) / n, angle)}` : ''
  const line = (w: ComplexNumber, k: number) =>
    `w_{${k}} ${binomialSign(cleanComplex(w), 7)} ${binomialLatex(cleanComplex(w), 7)}${size ? ` ${polarSign(w, angle)} ${polarLatex(w, angle)}` : ''}`
  // A square root is written without its index; n = 3 gives `\sqrt[3]{…}`.
  const root = `\\sqrt${n === 2 ? '' : `[${n}]`}{${binomialLatex(z, 6)}}`
  return {
    z,
    unity,
    remarks: remarksOnAngles(text, angle),
    roots,
    size,
    lines: [
      `${root}:\\ \\rho ${equals(isWholeReal(size))} ${formatExactReal(size)}${spacing}`,
      ...roots.map(line),
    ],
  }
}

function drawRoots({ roots, size, unity, z }: Roots, ...[ctx, vp, colors]: Parameters<PlanePainter>) {
  // The circle is itself made of roots: the 180 of unity lie 2° apart, and scaling them by the
  // modulus puts them on the circle of the answers.
  const circle = nthRoots(ONE, 180).map((w) => pointOf(w.scale(size)))
  drawPath(ctx, vp, circle, { close: true, stroke: colors.muted, width: 1.2, dash: [4, 4] })
  // One or two roots enclose no area, so the polygon begins at three.
  if (roots.length > 2) {
    const corners = roots.map(pointOf)
    ctx.globalAlpha = 0.12
    drawPath(ctx, vp, corners, { fill: colors.accent })
    // Restored at once, or the outline, the arrows and the labels would be almost transparent too.
    ctx.globalAlpha = 1
    drawPath(ctx, vp, corners, { close: true, stroke: colors.accent, width: 1.6 })
  }
  // For the roots of unity z is 1, which is also w0, and its arrow would lie under that one.
  if (!unity) {
    const color = colors.muted
    const at = drawNumber(ctx, vp, z, { color, width: 1.6, dash: [6, 4] })
    writeLabel(ctx, { text: 'z', at, side: [z.re, -z.im], color, minor: true })
  }
  for (const [k, w] of roots.entries()) {
    // The first root, w0, has a colour of its own to stand out from the others.
    const color = k ? colors.p1 : colors.p2
    const at = drawNumber(ctx, vp, w, { color, width: 1.8, head: 8 })
    drawDot(ctx, vp, pointOf(w), color, 4.5)
    writeLabel(ctx, { text: `w${k}`, at, side: [w.re, -w.im], gap: 8, color })
  }
}
