/*
 * Builds the derivatives tab. `study` turns the form into a formula, its variables and, when there
 * is a usable point, a numeric summary there; the table, the flat drawing and the 3D scene are all
 * made from that one result. The same input goes to the algebra engine, whose reply is typeset
 * apart. The latest study is kept, so that a new increment only redraws the linear approximation.
 * The chain rule and Jacobian sections share the form but answer on their own.
 */
import { markFault } from '../../../kit/frames/answer.ts'
import { heading } from '../../../kit/frames/controls.ts'
import { nxBox } from '../../../kit/frames/numeric/numeric-parts.ts'
import {
  tgError,
  tgFieldsOf,
  tgFill,
  tgNote,
  tgRow,
  tgSection,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import { fire } from '../../../kit/keys.ts'
import type { FieldLayer, Place } from '../../../kit/plot/field/layers.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { derivativeSummary, differentiable, moved } from '../analysis/derivatives.ts'
import {
  checkAngles,
  exactNumbers,
  orderNotes,
  parseNumberList,
  readDrawn,
  readForm,
  splitList,
  variablesOf,
} from '../analysis/reading.ts'
import { around, FLAT, plain, plainPoint, type Scene, surfaceBox } from '../scenes.ts'
import { type Api, schema } from '../state.ts'
import { chainSection, jacobianSection } from './compositions.ts'
import { badge, createExactPanel, num, typesetters, vector } from './parts.ts'
import { type Answer, createOutput, createTab, type MultivarTab } from './tab.ts'

export function createDerivativesTab(api: Api) {
  const form = api.state.deriv
  const field = tgFieldsOf(api, form)
  const output = createOutput('Curvas de nivel, punto P, gradiente y dirección u')
  const exact = createExactPanel(api)
  const linear = h('.tg-out', { 'aria-live': 'polite' })
  const read = () => readForm(form, schema.defaults().deriv)
  // Holds the last study that succeeded, and nothing after one that failed.
  let current: Study | undefined
  // Δ is read afresh, but f and P come from the last study, so an edit of Δ neither differentiates
  // again nor asks the engine.
  const approximate = () => tgFill(linear, linearApproximation(current, read().settled.delta))

  function work(): Answer {
    const { settled } = read()
    // Cleared first: if `study` throws, the linear approximation is redrawn without a study and
    // not with that of the previous function.
    current = undefined
    try {
      current = study(settled)
    } finally {
      // Runs on failure too, and the error still goes on to the caller.
      approximate()
    }
    // A constant of its own, so that `scene`, called later, shows the study of this answer even if
    // `current` has changed since.
    const found = current
    const { formula, vars, at, misfits } = found
    // Point and direction are taken from the typed text, not from the floats in `at`, which have
    // already rounded an entry such as pi/4. The direction is left out unless there is a point and
    // the summary has a `u`.
    const request = {
      f: formula.casText,
      vars,
      point: at ? exactNumbers(settled.point) : [],
      direction: at?.summary.u && exactNumbers(settled.dir),
      spec: form.spec,
    }
    exact.ask<ExactForms>('deriv', request, (data) => exactForms(api, data, vars))
    return {
      nodes: [
        ...(at
          ? numbers(at, vars)
          : [tgNote('Con un punto P se dan también los valores y el plano tangente.')]),
        misfits.map(([misfit, name]) => {
          // A list of the wrong length is a warning, not a failure: its field is marked and the
          // rest of the answer stands.
          markFault(name === 'P' ? point : direction)
          return nxBox('warn', misfit)
        }),
      ],
      picture: vars.length === 2 ? picture(found) : undefined,
      // Left as a function because the box of the 3D surface takes 625 evaluations of f.
      scene: () => scene(found),
    }
  }

  const f = field('f', 'f =', {
    wide: true,
    title: 'Función f(x,y) o f(x,y,z)',
    // Wrapped in an arrow because `tab` is only declared further down.
    onEdit: () => tab.compute(),
  })
  const point = field('point', 'P =', { title: 'Punto P', holds: 'points', placeholder: 'sin punto' })
  const direction = field('dir', 'u =', {
    title: 'Dirección u',
    holds: 'points',
    placeholder: 'sin dirección',
  })
  const order = field('spec', 'derivada', { title: 'Orden de derivación, p. ej. xxy', placeholder: 'xxy…' })
  const increment = field('delta', 'Δ =', { title: 'Incremento Δ', holds: 'points', onEdit: approximate })
  // Made after the fields, since `work` marks `point` and `direction` when they do not fit.
  const tab: MultivarTab = createTab(api, {
    form: [tgRow(f), tgRow(point, direction, order)],
    details: [
      tgSection('Forma exacta (CAS)', exact.el),
      tgSection('Aproximación lineal', tgRow(increment), linear),
      chainSection(api),
      jacobianSection(api),
    ],
    outputs: [output],
    exact,
    work,
    notes: () => [...read().notes, ...orderNotes(variablesOf(form.f))],
  })
  // Enter in a section's field belongs to that section, which hears of it as of any edit.
  tab.handleKey = ({ action }) => {
    // The change event reaches the `run` that the section gave to its fields, so Enter acts there
    // just like an edit.
    const field = document.activeElement
    const isOwn = action === 'enter' && field?.matches('.own-answer input')
    if (isOwn) {
      api.expectAnswer()
      fire(field!, 'change')
    }
    // With nothing focused `isOwn` is undefined, hence the conversion.
    return Boolean(isOwn)
  }
  return tab
}

type Study = ReturnType<typeof study>
type AtPoint = NonNullable<Study['at']>

/**
 * A wrong number of entries only adds a remark, but a zero direction throws, even when there is no
 * point. Without a usable P, `at` stays empty and the direction has no further effect.
 */
function study(form: Api['state']['deriv']) {
  const vars = variablesOf(form.f)
  const formula = readDrawn(form.f, vars)
  /** A point of the plane says nothing of a function in space. */
  const misfits: [remark: string, name: 'P' | 'u'][] = []
  // An empty text passes without a remark, since both lists are optional. For a function of x, y,
  // z the text '1, 2' is reported as needing 3 entries, and the study goes on without it.
  function read(name: 'P' | 'u', text: string, parts: string) {
    const entries = parseNumberList(text, vars.length)
    if (text && !entries)
      misfits.push([
        `${name} = ${text} no cuenta: aquí debe tener ${vars.length} ${parts} (${vars.join(', ')}).`,
        name,
      ])
    return entries
  }
  const direction = read('u', form.dir, 'componentes')
  if (direction?.every((entry) => entry === 0))
    throw new Error('u no puede ser el vector cero: no da una dirección.')
  const p = read('P', form.point, 'coordenadas')
  if (p) checkAngles([formula], vars, splitList(form.point))
  // Nothing is differentiated numerically unless there is a point to do it at.
  const at = p && { p, summary: derivativeSummary(differentiable(formula, vars), p, direction) }
  return { vars, formula, at, misfits }
}

/** df = ∇f(P)·Δ beside what f really changes by. */
function linearApproximation(found: Study | undefined, typed: string) {
  // Covers three cases at once: no study, no point, and a gradient that cannot be relied on.
  if (!found?.at?.summary.reliable) return tgNote('Hace falta un punto P donde f sea diferenciable.')
  const { vars, formula, at } = found
  const increments = vars.map((name) => `Δ${name}`)
  if (!typed) return tgNote(`Escribe un incremento Δ = (${increments.join(', ')}).`)
  const delta = parseNumberList(typed, vars.length)
  if (!delta) return tgError(`Δ debe ser «${increments.join(', ')}».`)
  const { f, grad } = at.summary
  // With the defaults, f = x^2 y + y^2 at (1, 1) has gradient (2, 3), so Δ = (0.1, -0.05) gives
  // 0.2 - 0.15 = 0.05.
  const change = grad.reduce((sum, slope, k) => sum + slope * delta[k]!, 0)
  // In the same example f goes from 2 to 2.052: the real change is 0.052 and the error 0.002.
  const real = formula.fn(...moved(at.p, delta, 1))
  const error = Math.abs(real - f - change)
  // An error below 1e-14 of the figures involved is only rounding and is shown as 0, so a linear f
  // does not seem to miss its own tangent plane.
  const rows: [string, number][] = [
    [`df = ${vars.map((name) => `f_${name} Δ${name}`).join(' + ')}`, change],
    ['Δf real', real - f],
    ['L(P + Δ)', f + change],
    ['f(P + Δ)', real],
    ['Error |f − L|', error < 1e-14 * (Math.abs(f) + Math.abs(change)) ? 0 : error],
  ]
  return tgTable(
    ['', 'valor'],
    rows.map(([name, value]) => [name, num(value)]),
  )
}

/**
 * Figures that are not reliable are still listed, but the closing note then becomes an error that
 * points to the exact result.
 */
function numbers({ summary: { f, grad, norm, reliable, u, du, plane } }: AtPoint, vars: string[]) {
  // Stops here, as a gradient or a plane means nothing where f has no value.
  if (!Number.isFinite(f)) return [tgError('f no está definida en P.')]
  const rows = [
    ['f(P)', num(f)],
    ['∇f(P)', vector(grad)],
    ['‖∇f(P)‖', num(norm)],
  ]
  // Compared with undefined because a directional derivative of 0 is a result and needs its row.
  if (u && du !== undefined) rows.push([`D_u f(P), u = ${vector(u)}`, num(du)])
  if (plane) rows.push(['Plano tangente', `z = ${planeText(plane, vars)}`])
  // A zero gradient points nowhere, so a critical point has no direction of greatest growth.
  if (reliable && norm) rows.push(['Máx. crecimiento', `dirección ∇f, ritmo ${num(norm)}`])
  return [
    heading('Numérico en P'),
    tgTable(['', 'valor'], rows),
    reliable
      ? tgNote('∇f(P) es perpendicular a la curva de nivel que pasa por P (ver el dibujo).')
      : tgError(
          'Valores numéricos NO fiables en este punto (escalas muy distintas o una singularidad cerca): usa el resultado exacto de abajo.',
        ),
  ]
}

/** 2x − y + 3: nothing stands for a zero, nor for the 1 of x. */
function planeText({ a, b, c }: { a: number; b: number; c: number }, [x, y]: string[]): string {
  // Entries keep the order x, y, constant. The last has no letter, which is why its 1 is written
  // out while that of 1x is not.
  const terms = Object.entries({ [x!]: a, [y!]: b, '': c }).flatMap(([letter, value]) => {
    const size = num(Math.abs(value))
    // Tested on the rounded text, so a coefficient too small to be displayed is dropped as well.
    if (size === '0') return []
    return `${value < 0 ? '−' : '+'} ${letter && size === '1' ? '' : size}${letter}`
  })
  // Signs are joined with spaces and the first one is then mended: '+ 2x − y + 3' loses its plus
  // and '− x' becomes '−x'. With no terms left the plane is '0'.
  return terms.join(' ').replace(/^\+ /, '').replace(/^− /, '−') || '0'
}

/**
 * Reads P as a pair, so `work` calls it for functions of two variables only.
 */
function picture({ formula: { fn }, at }: Study) {
  const contours: FieldLayer = { type: 'contours', f: fn, count: 12, cmap: 'tema', labels: true }
  // Without a point the view runs from -3 to 3 on both axes.
  if (!at) return { view: [around(0, 3), around(0, 3)], layers: [contours] }
  const { p, summary } = at
  const { f, grad, norm, u, reliable } = summary
  const [x, y] = p as [number, number]
  // The vector is multiplied by `by`, so the arrow is as long as `by` times its norm.
  const arrow = (direction: number[], by: number, css: string, label: string): FieldLayer => {
    const to: Place = [x + by * direction[0]!, y + by * direction[1]!]
    return { type: 'arrow', from: [x, y], to, css, label }
  }
  // The level curve through P is where fn - f vanishes. The gradient is scaled to a length of 0.9
  // whatever its size: (3, 4) has norm 5 and is drawn as (0.54, 0.72). For a norm of 0 the factor
  // is 0, which avoids the division.
  const layers: FieldLayer[] = [
    contours,
    { type: 'implicit', f: (x, y) => fn(x, y) - f, css: '--plot-2', width: 2.4 },
    ...(reliable ? [arrow(grad, norm && 0.9 / norm, '--plot-1', '∇f')] : []),
    ...(u ? [arrow(u, 0.9, '--plot-5', 'u')] : []),
    { type: 'points', pts: [{ x, y, css: '--plot-2', label: 'P' }] },
  ]
  return { view: [around(x, 3), around(y, 3)], layers }
}

/**
 * The order of the cases matters: the later ones rely on a point, then on a finite value there,
 * and the last on two variables.
 */
function scene({ vars, formula, at }: Study): Scene {
  // The graph of a function of three variables would need a fourth axis, so without a point it
  // gives no items.
  if (!at) return { items: vars.length === 2 ? [{ expr: `z = ${formula.graphText}` }] : [] }
  const { p, summary } = at
  const { f, plane } = summary
  if (!Number.isFinite(f)) return { items: [] }
  // In space the level surface through P is shown: x y z + z^2 at (1, 2, 3) is 15, so the item is
  // that formula set equal to 15.
  if (p.length === 3)
    return { items: [{ expr: `${formula.graphText} = ${plain(f)}` }, { expr: `P = ${plainPoint(p)}` }] }
  const [x, y] = p as [number, number]
  // A centre of 1 gives '-0.5..2.5'.
  const span = (centre: number) => around(centre, 1.5).map(plain).join('..')
  // A patch of the tangent plane, then the normal line through (x, y, f) along (a, b, -1), which
  // is perpendicular to z = ax + by + c. Coefficients stand in brackets so that a negative one is
  // not read as a subtraction.
  const tangent = plane && [
    {
      expr: `z = (${plain(plane.a)}) x + (${plain(plane.b)}) y + (${plain(plane.c)}) ; x=${span(x)} ; y=${span(y)}`,
      opacity: 0.6,
      ...FLAT,
    },
    {
      expr: `(${plain(x)} + (${plain(plane.a)}) t, ${plain(y)} + (${plain(plane.b)}) t, ${plain(f)} - t) ; t=-1.5..1.5`,
      color: 2,
    },
  ]
  // The box reaches 3 to each side of P, twice as far as the patch of the plane. Passing f as the
  // centre makes a surface that is too tall be cut about the height of P.
  return {
    box: surfaceBox(formula.fn, around(x, 3), around(y, 3), f),
    items: [
      { expr: `z = ${formula.graphText}`, opacity: 0.85 },
      ...(tangent ?? []),
      { expr: `P = ${plainPoint([x, y, f])}`, color: 1 },
    ],
  }
}

/** Every text is LaTeX. */
interface ExactForms {
  /**
   * Conditions that all have to hold; with none, the domain is shown as the whole space.
   */
  domain: string[]
  /**
   * One for each variable, in the order of `vars`, which supplies the subscripts.
   */
  first: string[]
  hessian: string
  /**
   * `pair` is read letter by letter, so 'xy' is set against 'yx'. `singular` lists where the mixed
   * derivatives are not continuous.
   */
  schwarz: { pair: string; equal: boolean; singular: string[] }[]
  spec?: { name: string; order: number; latex: string }
  grad: string
  atP?: { f: string; norm: string }
  directional?: { u: string; value: string }
  tangent?: { plane: string; normal: string; dz?: string; linear?: string }
}

/**
 * Follows the order of a written solution, from the domain to the tangent plane. Missing optional
 * parts leave undefined entries in the list, which are passed on as they are; `flat` opens the
 * nested groups by one level.
 */
function exactForms(
  api: Api,
  { domain, first, hessian, schwarz, spec, grad, atP, directional, tangent }: ExactForms,
  vars: string[],
) {
  const { inline, display } = typesetters(api)
  // The slice in the normal line serves both cases: x, y gain a z, while x, y, z already fill the
  // three places.
  return [
    heading('Dominio'),
    display(
      `D_f = ${domain.length ? `\\{(${vars.join(',')}) : ${domain.join(',\\ ')}\\}` : `\\mathbb{R}^${vars.length}`}`,
    ),
    heading('Parciales de primer orden'),
    first.map((latex, i) => display(`f_{${vars[i]}} = ${latex}`)),
    heading('Hessiana (segundo orden)'),
    display(`H_f = ${hessian}`),
    heading('Teorema de Schwarz'),
    schwarz.flatMap(({ pair, equal, singular }) => [
      h(
        'p',
        {},
        inline(`f_{${pair}} ${equal ? '=' : '\\ne'} f_{${pair[1]}${pair[0]}}`),
        ' ',
        badge(equal, equal ? 'se cumple' : 'no coinciden'),
      ),
      singular.length
        ? h(
            'p.note',
            {},
            'Hipótesis: las mixtas son continuas salvo donde ',
            inline(singular.join('\\ \\text{o}\\ ')),
            '; allí Schwarz no está garantizado.',
          )
        : tgNote('Las derivadas mixtas son continuas en todo ℝⁿ: se cumplen las hipótesis.'),
    ]),
    spec && [heading(`Derivada de orden ${spec.order}`), display(`${spec.name} = ${spec.latex}`)],
    heading('Gradiente'),
    display(`\\nabla f = ${grad}`),
    atP && display(`f(P) = ${atP.f},\\quad \\|\\nabla f(P)\\| = ${atP.norm}`),
    directional && [display(`u = ${directional.u}`), display(`D_u f(P) = ${directional.value}`)],
    tangent && [
      heading('Plano tangente y recta normal'),
      ...[
        tangent.plane,
        `\\text{Normal: } (${[...vars, 'z'].slice(0, 3).join(',')}) = ${tangent.normal}`,
        tangent.dz,
        tangent.linear,
      ].map((latex) => latex && display(latex)),
    ],
  ].flat()
}
