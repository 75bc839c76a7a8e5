/*
 * Builds the tab that studies the limit of f(x,y) at a point by approaching it along several
 * paths, and asks the CAS for an exact analysis. `work` reads f and the point, sends the exact
 * request, compares the numeric paths and returns notes, a table, a picture of some of the paths
 * and a surface. The numeric part can show that a limit does not exist, but agreement between
 * paths proves nothing, and its texts say so. The exact reply arrives separately and is laid out
 * by `exactLimit`.
 */
import { heading } from '../../../kit/frames/controls.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import { tgFieldsOf, tgNote, tgRow, tgSection, tgTable } from '../../../kit/frames/tool-frame.ts'
import type { FieldLayer } from '../../../kit/plot/field/layers.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { differentiable } from '../analysis/derivatives.ts'
import { analyzeLimitPaths, type PathEstimate } from '../analysis/limits.ts'
import {
  checkAngles,
  exactNumbers,
  parseNumberList,
  readForm,
  readIn,
  splitList,
} from '../analysis/reading.ts'
import { around, surfaceBox } from '../scenes.ts'
import { type Api, schema } from '../state.ts'
import { badge, createExactPanel, num, settledText, typesetters, verdict } from './parts.ts'
import { type Answer, createOutput, createTab, type MultivarTab } from './tab.ts'

/**
 * Stands in for a blank point, and is also the placeholder, so what the empty field shows is what
 * gets computed.
 */
const ORIGIN = '0, 0'

export function createLimitsTab(api: Api) {
  const form = api.state.lim
  const field = tgFieldsOf(api, form)
  const output = createOutput('Trayectorias de aproximación sobre las curvas de nivel')
  const exact = createExactPanel(api)

  const read = () => readForm(form, schema.defaults().lim)

  // A plain function, unlike a generator it has no pauses: the path analysis runs in one go.
  function work(): Answer {
    const { f, point } = read().settled
    const formula = readIn(f, ['x', 'y'])
    const p = parseNumberList(point.trim() || ORIGIN, 2)
    if (!p) throw new Error('El punto es «x₀, y₀».')
    checkAngles([formula], ['x', 'y'], splitList(point))
    // The CAS gets the point from the typed text and not from the parsed numbers in `p`, which may
    // already be rounded.
    exact.ask<ExactLimit>(
      'limit',
      { f: formula.casText, point: exactNumbers(point.trim() || ORIGIN) },
      (data) => exactLimit(api, data),
    )
    const [x, y] = p as [number, number]
    // For xy/(x² + y²) at the origin, the line y = mx gives m/(1 + m²): 0 for m = 0 but 1/2 for m
    // = 1, so there is no limit. `common` is the value the paths share, and is missing when there
    // is none.
    const { paths, verdict: id, common } = analyzeLimitPaths(differentiable(formula, ['x', 'y']), p)
    // Serves only for the note below and does not enter the verdict. A result such as 0/0 is NaN,
    // which counts as undefined at the point.
    const there = formula.fn(x, y)
    const otherwise =
      id === 'no-existe'
        ? 'Las trayectorias dan valores distintos: el límite no existe.'
        : 'No se pudo decidir numéricamente.'
    const nodes = [
      heading('Trayectorias (numérico)'),
      verdict(
        id,
        common
          ? `Todas las trayectorias tienden a ${settledText(common)} (no basta para demostrarlo).`
          : otherwise,
      ),
      tgNote(
        Number.isFinite(there)
          ? `f está definida en el punto: f(x₀,y₀) = ${num(there)} (si f es continua allí, ese es el límite).`
          : 'f no está definida en el punto: hay que estudiar las trayectorias.',
      ),
      tgTable(
        ['trayectoria', 'límite'],
        paths.filter(({ isHidden }) => !isHidden).map((path) => [path.name, pathText(path)]),
      ),
    ]
    // Samples t = (k − 40)/13, from about −3.08 to 3.08. At k = 40, t is exactly 0, so a curve
    // whose rise is 0 there passes through the point itself.
    const curve = (rise: (t: number) => number) =>
      Array.from({ length: 81 }, (_, k) => (k - 40) / 13).map((t) => [x + t, y + rise(t)] as const)
    const layers: FieldLayer[] = [
      { type: 'heat', f: formula.fn, cmap: 'coolwarm' },
      { type: 'contours', f: formula.fn, count: 14, css: '--plot-axis', labels: false },
      ...LINES.map(
        ([slope, css]): FieldLayer => ({ type: 'curve', pts: curve((t) => slope * t), css, width: 1.8 }),
      ),
      { type: 'curve', pts: curve((t) => t * t), css: '--plot-5', dash: [5, 3] },
      { type: 'points', pts: [{ x, y, css: '--plot-2', label: '(x₀,y₀)' }] },
    ]
    const [across, up] = [around(x, 1.5), around(y, 1.5)]
    const scene = () => ({
      box: surfaceBox(formula.fn, across, up),
      items: [{ expr: `z = ${formula.graphText}`, opacity: 0.9 }],
    })
    return { nodes, picture: { view: [across, up], layers }, scene }
  }

  const onEdit = () => tab.compute()
  const f = field('f', 'f =', { wide: true, title: 'Función f(x,y)', onEdit })
  const point = field('point', '(x₀, y₀) =', { holds: 'points', onEdit, placeholder: ORIGIN })
  saidAs(point, { empty: ORIGIN })
  const tab: MultivarTab = createTab(api, {
    form: [tgRow(f, point)],
    button: 'Analizar',
    details: [tgSection('Análisis exacto (CAS)', exact.el)],
    outputs: [output],
    exact,
    work,
    notes: () => read().notes,
  })
  return tab
}

/**
 * Slope and colour of the lines drawn through the point; with slope 2, a step of 0.5 in x rises 1.
 */
const LINES = [
  [0, '--plot-1'],
  [1, '--plot-3'],
  [-1, '--plot-4'],
  [2, '--plot-6'],
] as const

/**
 * A value that did not settle is shown with 3 digits and a warning, or as a dash when it is NaN.
 */
function pathText(path: PathEstimate) {
  if (path.stable) return settledText(path)
  return Number.isNaN(path.value) ? '—' : `${num(path.value, 3)} (inestable)`
}

/**
 * The keys are also the type of the exact verdict, so a new outcome from the CAS needs its text
 * here.
 */
const VERDICTS = {
  existe: 'El límite existe',
  'no-existe': 'El límite no existe',
  infinito: 'El límite es infinito',
  indeterminado: 'Sin decidir',
}

/**
 * The CAS reply to the `limit` request. A null `direct` means that substitution gives no value,
 * and a null `limit` that none was obtained for that path or for the polar form.
 */
interface ExactLimit {
  direct: string | null
  paths: { curve: string; limit: string | null; depends: boolean }[]
  polar: { expr: string; limit: string | null }
  verdict: keyof typeof VERDICTS
  value?: string
  why: string
}

function exactLimit(api: Api, { direct, paths, polar, verdict: id, value, why }: ExactLimit) {
  const { inline, display } = typesetters(api)
  // A limit that depends on the parameter, as m/(1 + m²) does along y = mx, already rules out a
  // single limit, hence the badge.
  const rows = paths.map(({ curve, limit, depends }) => [
    inline(curve),
    h('span', {}, limit ? inline(limit) : 'sin calcular', depends && badge(false, ' depende del parámetro')),
  ])
  // The polar limit is taken with θ fixed, so it covers only straight approaches: x²y/(x⁴ + y²)
  // tends to 0 along each ray, yet is 1/2 on y = x². The conclusion therefore comes from the
  // verdict of the reply and its `why`.
  return [
    direct
      ? display(`f(x_0, y_0) = ${direct}`)
      : tgNote('Sustitución directa: forma indeterminada o f no definida.'),
    tgTable(['trayectoria', 'límite'], rows),
    heading('En coordenadas polares'),
    display('x = x_0 + r\\cos\\theta,\\ y = y_0 + r\\sin\\theta:'),
    display(`f = ${polar.expr}`),
    polar.limit && display(`\\lim_{r\\to 0^+} f = ${polar.limit}\\quad(\\theta\\ \\text{fijo})`),
    verdict(id, `${VERDICTS[id]}. `, value && ['Valor: ', inline(value), '. '], why),
  ]
}
