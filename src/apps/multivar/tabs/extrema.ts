/*
 * Builds the tab that looks for the critical points of f(x,y) or f(x,y,z) in a search box, and for
 * the absolute extrema of f on a closed region of the plane. Both analyses read the same form but
 * report to separate outputs: `work` starts the region run first, then asks the CAS panel for
 * exact points and carries out the numeric search. Its result is a table, a contour picture for
 * two variables, and a 3D scene made on demand. The region run can also be started alone, by its
 * button, by editing the region data or by choosing another kind of region.
 */
import type { Formula } from '../../../engines/numeric/formula.ts'
import { heading, optionsOf } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import {
  tgButton,
  tgError,
  tgFieldsOf,
  tgNote,
  tgRow,
  tgSection,
  tgSelect,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import { writtenMath } from '../../../kit/frames/written-math.ts'
import type { FieldLayer } from '../../../kit/plot/field/layers.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { differentiable } from '../analysis/derivatives.ts'
import {
  boxesFor,
  orderNotes,
  type Range,
  readDrawn,
  readForm,
  readIn,
  variablesOf,
} from '../analysis/reading.ts'
import { absoluteExtrema, REGION_KINDS, readRegion } from '../analysis/regions.ts'
import {
  findCriticalPoints,
  type PointType,
  type StationaryPoint,
  searchBoxes,
} from '../analysis/stationary.ts'
import { plainPoint, type Scene, surfaceBox } from '../scenes.ts'
import { type Api, schema } from '../state.ts'
import {
  colorOf,
  createExactPanel,
  curveNotes,
  noExactPoints,
  num,
  searchNote,
  typeLabel,
  typesetters,
  vector,
  verdict,
} from './parts.ts'
import { type Answer, createOutput, createTab, type MultivarTab, widened } from './tab.ts'

type Form = Api['state']['ext']

export function createExtremaTab(api: Api) {
  const form = api.state.ext
  const field = tgFieldsOf(api, form)
  const output = createOutput('Mapa de contorno con los puntos críticos')
  const closed = createOutput('Región cerrada y candidatos')
  const exact = createExactPanel(api)
  const read = () => readForm(form, schema.defaults().ext)
  // The form is read before the run starts, so the generator works on the texts of this moment
  // even if the form changes while it is going on.
  function analyze() {
    const { settled, notes } = read()
    closed.run(() => onRegion(settled), notes)
  }

  // The region analysis is started first, so an error thrown further down, for instance by an f
  // that cannot be read, does not keep it from starting. The yields of the box search pass through
  // to whoever runs this generator; only the returned answer is composed here.
  function* work(): Generator<void, Answer> {
    analyze()
    const { f: typed, box } = read().settled
    const vars = variablesOf(typed)
    const formula = readDrawn(typed, vars)
    const boxes = boxesFor(box, vars, 3)
    exact.ask<ExactPoints>('critical', { f: formula.casText, vars }, (data) => exactPoints(api, data))
    const isPlane = vars.length === 2
    const f = differentiable(formula, vars)
    const { found: points, searched } = yield* searchBoxes(boxes, (box) => findCriticalPoints(f, box))
    // With points, the view is the box the search reports; without them, it is the first box of
    // the list. The cast keeps two ranges: with three variables neither the picture nor the scene
    // uses x and y.
    const [x, y] = (points.length ? searched : boxes[0]) as [Range, Range]
    return {
      nodes: [...numbers(points, isPlane), searchNote(box, searched, vars)],
      picture: isPlane ? { view: [x, y], layers: layers(formula, points) } : undefined,
      // In the plane the points are lifted to their height f over the surface. With three
      // variables there is no height left to draw, so the points stand alone, each coloured by its
      // index.
      scene: () =>
        isPlane
          ? heights(formula, [x, y], points)
          : { items: points.map(({ p }, color) => ({ expr: plainPoint(p), color })) },
    }
  }

  const selector = unsaid(
    tgSelect('región', optionsOf(REGION_KINDS), form.region, (region) => {
      // The order matters: `dataField` and `analyze` both read `form.region`, so it must change
      // first. `data` must then be reassigned, or the next change would call `replaceWith` on an
      // element that is no longer in the page.
      form.region = region
      api.persist()
      const next = dataField()
      data.replaceWith(next)
      data = next
      analyze()
    }),
  )
  // Each kind of region keeps its text under its own key of the form, the one `onRegion` reads as
  // `form[form.region]`, so changing the kind does not overwrite the data typed for another.
  function dataField() {
    const { name, data: title } = REGION_KINDS[form.region]
    const label = form.region === 'disk' ? 'c, r' : 'datos'
    return saidAs(field(form.region, label, { title, placeholder: title, onEdit: analyze }), { name })
  }
  let data = dataField()

  const f = field('f', 'f =', {
    wide: true,
    title: 'Función f(x,y) o f(x,y,z)',
    onEdit: () => tab.compute(),
  })
  const box = field('box', 'caja', { title: 'Caja de búsqueda xmin, xmax, ymin, ymax' })
  const tab: MultivarTab = createTab(api, {
    form: [tgRow(f, box)],
    details: [
      tgSection('Forma exacta (CAS)', exact.el),
      tgSection(
        'Extremos absolutos en una región cerrada',
        tgRow(selector, data, tgButton('Analizar', analyze)),
        closed.el,
        closed.figure,
      ),
    ],
    outputs: [output, closed],
    exact,
    work,
    notes: () => [...read().notes, ...orderNotes(variablesOf(form.f))],
  })
  return tab
}

/**
 * D is shown under the heading D for two variables and under det H for three.
 */
type Found = StationaryPoint & { D: number }

function numbers(points: Found[], isPlane: boolean) {
  // For f = x² + 3y², f_xx = 2, f_yy = 6 and f_xy = 0, so D = 12 and f_xx > 0: a minimum. For x² −
  // y², D = −4: a saddle.
  const about = isPlane
    ? 'D = f_xx·f_yy − f_xy². D > 0: mínimo si f_xx > 0, máximo si f_xx < 0; D < 0: silla; D = 0: el criterio no decide.'
    : 'Menores principales de la hessiana (criterio de Sylvester).'
  return [
    heading(`Puntos críticos (numérico, ${points.length})`),
    points.length
      ? tgTable(
          ['punto', 'f', isPlane ? 'D' : 'det H', 'tipo'],
          points.map(({ p, f, D, type }) => [vector(p), num(f), num(D), typeLabel(type)]),
        )
      : tgNote('No se encontraron puntos de la caja con ∇f = 0.'),
    curveNotes(points),
    h('p.note', {}, writtenMath(about)),
  ]
}

/**
 * Called only with two variables, which is what makes `p[0]` and `p[1]` certain to exist.
 */
function layers({ fn }: Formula, points: Found[]): FieldLayer[] {
  const mark = ({ p, type }: Found) => ({ x: p[0]!, y: p[1]!, css: colorOf(type), label: type })
  return [
    { type: 'heat', f: fn, cmap: 'tema' },
    { type: 'contours', f: fn, count: 14, css: '--plot-axis', labels: false },
    { type: 'points', pts: points.map(mark) },
  ]
}

/** The surface z = f, with its points. */
function heights({ fn, graphText }: Formula, [x, y]: [Range, Range], points: Found[]): Scene {
  // Mean height of the points, on which the box of the scene is centred: heights 1 and 5 give 3.
  // With no points this is 0 / 0, so `surfaceBox` receives NaN.
  const centre = points.reduce((sum, { f }) => sum + f, 0) / points.length
  const color = (type: PointType) => (type === 'mínimo' ? 2 : type === 'máximo' ? 1 : 4)
  return {
    box: surfaceBox(fn, x, y, centre),
    items: [
      { expr: `z = ${graphText}`, opacity: 0.8, contours: true },
      ...points.map(({ p, f, type }) => ({ expr: plainPoint([...p, f]), color: color(type) })),
    ],
  }
}

/**
 * More than two variables end in a plain note, since the regions are plane; region data that
 * cannot be read, or an f without a value in the region, end in an error.
 */
function* onRegion(form: Form): Generator<void, Answer> {
  const vars = variablesOf(form.f)
  if (vars.length > 2) return { nodes: [tgNote('Disponible para f(x,y).')] }
  const formula = readIn(form.f, vars)
  const region = readRegion(form.region, form[form.region])
  if (!region) throw new Error('Datos de la región no válidos.')
  const { candidates, fault, isOnLine } = yield* absoluteExtrema(differentiable(formula, vars), region)
  // Relies on the candidates coming in descending order of f, so the first is the maximum and the
  // last the minimum. An empty list leaves both undefined.
  const [max, min] = [candidates[0], candidates.at(-1)]
  if (!max || !min) throw new Error('f no está definida en la región.')
  // Rounding alone may part the values of (x + 1)² − x² − 2x.
  if (!fault && max.f - min.f <= 1e-13 * Math.abs(max.f)) {
    // The tolerance is relative to the maximum: values 1 and 1 − 4·10⁻¹⁴ count as equal, but when
    // the maximum is 0 the two must match exactly.
    const everywhere = `f vale ${num(max.f)} en toda la región: cada punto es máximo absoluto y mínimo absoluto.`
    return { nodes: [verdict('extremos', everywhere)] }
  }
  // Gathers the candidates that tie with an extreme, within a billionth of the spread. With
  // maximum 5 and minimum 1, those from 5 − 4·10⁻⁹ up share the maximum.
  const reaching = (f: number) =>
    candidates.filter((other) => Math.abs(other.f - f) <= 1e-9 * (max.f - min.f)).map(({ p }) => p)
  const [highest, lowest] = [reaching(max.f), reaching(min.f)]
  // `sign` is 1 for the maximum and −1 for the minimum. One point on a line of equal values among
  // the first ten is enough to word the whole list as examples of infinitely many.
  const places = (points: number[][], sign: number) => {
    const hasLine = points.slice(0, 10).some((p) => isOnLine(p, sign))
    const list = new Intl.ListFormat('es').format(points.map(vector))
    return hasLine ? `infinitos puntos (curvas o segmentos enteros), como ${list}` : list
  }
  const mark = (p: number[], css: string, label?: string) => ({ x: p[0]!, y: p[1]!, css, label })
  // Near a fault the largest candidate need not be a maximum, so nothing is marked as an extreme
  // and the conclusion becomes an error; the table of candidates is still shown.
  const extremes = fault
    ? []
    : [...highest.map((p) => mark(p, '--plot-2', 'máx')), ...lowest.map((p) => mark(p, '--plot-3', 'mín'))]
  // An extreme is also a candidate, so its point appears twice, with the labelled mark later in
  // the list. Depth 0 counts as inside, which keeps the boundary in the shaded region.
  const layers: FieldLayer[] = [
    { type: 'contours', f: formula.fn, count: 12, cmap: 'tema', labels: false },
    { type: 'region', inside: (x, y) => region.depth([x, y]) >= 0, css: '--plot-1', alpha: 0.18 },
    { type: 'points', pts: [...candidates.map(({ p }) => mark(p, '--plot-axis')), ...extremes] },
  ]
  const pieces = region.pieces.map(({ name }) => name).join(', ')
  const conclusion = fault
    ? tgError(
        `f no está definida, no está acotada o salta cerca de ${vector(fault)}: puede no tener máximo o mínimo absolutos en la región.`,
      )
    : [
        verdict(
          'extremos',
          `Máximo absoluto ${num(max.f)} en ${places(highest, 1)}; mínimo absoluto ${num(min.f)} en ${places(lowest, -1)}.`,
        ),
        tgNote(
          `Interior: puntos críticos dentro de la región. Frontera parametrizada (${pieces}): extremos de f restringida a cada tramo${region.hasCorners ? ' y vértices' : ''}. Teorema de Weierstrass: f continua en un compacto alcanza máximo y mínimo.`,
        ),
      ]
  const table = tgTable(
    ['candidato', 'f', 'origen'],
    candidates.map(({ p, f, where }) => [vector(p), num(f), where]),
  )
  return { nodes: [conclusion, table], picture: { view: widened(region.box), layers } }
}

/**
 * The CAS reply to the `critical` request. The texts are already in the notation the typesetters
 * take. For two variables `minors` holds f_xx first and D second; `complete` matters only when
 * `points` is empty.
 */
interface ExactPoints {
  grad: string[]
  H: string
  complete: boolean
  points: { point: string; f: string; minors: string[]; type: PointType }[]
}

function exactPoints(api: Api, { grad, H, points, complete }: ExactPoints) {
  const { inline, display } = typesetters(api)
  // The reply does not name its variables, but the gradient has one component for each, so its
  // length tells the plane case.
  const isPlane = grad.length === 2
  const rows = points.map(({ point, f, minors, type }) => [
    inline(point),
    inline(f),
    inline(isPlane ? `D = ${minors[1]},\\; f_{xx} = ${minors[0]}` : minors.join(',\\; ')),
    typeLabel(type),
  ])
  // A gradient of 2x and 2y is set as the system 2x = 0, 2y = 0, one equation to a line.
  return [
    display(`\\nabla f = 0:\\ \\begin{cases}${grad.map((part) => `${part} = 0`).join('\\\\')}\\end{cases}`),
    display(`H = ${H}`),
    rows.length
      ? tgTable(['punto', 'f', isPlane ? 'D, f_xx' : 'menores', 'tipo'], rows)
      : noExactPoints(complete),
  ]
}
