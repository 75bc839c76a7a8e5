/*
 * Computes the volume that the region between two curves sweeps about a horizontal or vertical
 * axis. The form becomes a Revolution, whose volume is integrated along the curves' own letter and
 * set beside the other method and Pappus. Only then does the figure get the model and the search
 * for an exact form begin, with the numeric volume as the expected value. The sliders for slice
 * and angle go around all this and just redraw the figure.
 */
import { exactOrDecimalLatex } from '../../../engines/numeric/format.ts'
import { valueText, writeNumber } from '../../../engines/text/write-number.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { controlOf } from '../../../kit/frames/form-field.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import type { Output } from '../../../kit/frames/output.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import {
  createCasPanel,
  type GetCas,
  type TgTab,
  tg3dButton,
  tgLatex,
  tgNote,
  tgRow,
  tgSection,
  tgSegmented,
  tgSlider,
  tgSteps,
  tgTable,
} from '../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { integratePiecesExact, invertedExactPieces, naturalExactPieces } from '../regions/exact.ts'
import { demandValue, pappusVolume } from '../regions/measures.ts'
import { endsOf, sampleRegion } from '../regions/region.ts'
import { type Revolution, toWorld } from '../regions/revolution.ts'
import { volumeAlongU, volumeAlongW } from '../regions/volumes.ts'
import {
  exactLines,
  integralText,
  readConstant,
  readCurves,
  seekExact,
  spanText,
} from '../screen/integrals.ts'
import { formUnder, verdict } from '../screen/sheet.ts'
import type { GeometryApi, GeometryState } from '../state.ts'
import { createRevolutionFigure } from './revolution-figure.ts'

type Form = Omit<GeometryState['rev'], 's' | 'theta' | 'style'>

/**
 * The slice, the angle and the style belong to the picture, so an example leaves them as they are.
 * All other fields get a value, so that nothing of the previous form mixes in.
 */
const example = (fields: Partial<Form>): Form => ({
  f: 'x',
  g: '',
  a: '0',
  b: '1',
  axis: 'ex',
  k: '0',
  method: 'disc',
  ...fields,
})

/**
 * Some curves are written in y and are read as x = f(y). The torus is a handy check of the
 * methods: area π with the centroid at distance 3 gives 2π·3·π = 6π² ≈ 59.218.
 */
const EXAMPLES = [
  ['Cono (r = 2, h = 3) por discos', example({ f: '2x/3', b: '3' })],
  ['Esfera de radio 1', example({ f: 'sqrt(1 - x^2)', a: '-1' })],
  ['Arandelas: y = x, y = x² (eje x)', example({ g: 'x^2' })],
  ['Capas: y = x, y = x² (eje y)', example({ g: 'x^2', axis: 'ey', method: 'shell' })],
  ['√x en [0, 4] alrededor de y = 2', example({ f: 'sqrt(x)', b: '4', axis: 'hk', k: '2' })],
  [
    'Toro: (x − 3)² + y² ≤ 1 sobre x = 0',
    example({ f: '3 + sqrt(1 - y^2)', g: '3 - sqrt(1 - y^2)', a: '-1', axis: 'ey' }),
  ],
  ['x = y² en [0, 2] alrededor del eje x', example({ f: 'y^2', b: '2', method: 'shell' })],
] as const

const METHOD_NAMES = { disc: 'discos/arandelas', shell: 'capas cilíndricas' }

export function createRevolutionTab(api: GeometryApi): TgTab {
  const { rev } = api.state
  const figure = createRevolutionFigure(api)
  const exact = createCasPanel()

  const sheet = createSheet(api, rev, () => {
    // Emptied before the reading, so that refused input does not leave the former solid standing
    // beside the message.
    figure.show(undefined)
    exact.show()
    const { settled, notes } = readTogether(rev, [])
    const model = readRevolution(settled)
    // Comes before the integration, so the labels name the right letter even if no volume is
    // found. It uses `curves`, declared further down, so the sheet must not compute before that
    // line has run.
    nameCurves(model)
    const volume = demandValue(volumeAlongU(model.region, model.axis))
    const output = describeVolume(model, volume)
    figure.show(model)
    seekExact(api, exact, (cas) => exactVolume(api, cas, model, rev.method, volume.value))
    return { ...output, notes }
  })

  const curves = [
    sheet.field('f', 'y = f(x)', { w: '150px' }),
    saidAs(sheet.field('g', 'y = g(x)', { w: '130px', placeholder: '0' }), { empty: '0' }),
  ] as const
  const end = (key: 'a' | 'b', label: string) => sheet.field(key, label, { w: '60px', placeholder: 'corte' })
  function nameCurves({ u, w }: Revolution) {
    for (const [i, name] of ['f', 'g'].entries()) {
      // For curves in y the label becomes x = f(y). The visible text and the accessible name
      // change together, which relies on the label being the field's first child.
      curves[i]!.firstElementChild!.textContent = controlOf(curves[i]!).ariaLabel = `${w} = ${name}(${u})`
      saidAs(curves[i]!, { name: `${name}(${u})` })
    }
  }
  const k = sheet.field('k', 'k', { w: '50px' })
  // Neither slider changes the volume, so the value is stored and persisted directly;
  // `sheet.change` would integrate and search again at every step.
  const slide = (key: 's' | 'theta') => (value: number) => {
    rev[key] = value
    api.persist()
    figure.update()
  }
  const axes = optionsOf({ ex: 'eje x', ey: 'eje y', hk: 'horizontal (y = k)', vk: 'vertical (x = k)' })
  const axis = sheet.select('axis', 'Eje', axes, () => {
    k.hidden = !rev.axis.endsWith('k')
  })
  saidAs(axis, { name: 'Giro' })

  const tab = sheet.tab({
    form: formUnder(
      'Cálculo › aplicaciones de la integral › sólidos de revolución',
      tgRow(...curves),
      tgRow(end('a', 'desde'), end('b', 'hasta'), axis, k),
      // The volume is the same by both.
      unsaid(
        tgSegmented(
          'Método',
          optionsOf({ disc: 'Discos / arandelas', shell: 'Capas cilíndricas' }),
          rev.method,
          (method) => sheet.change({ method }),
        ),
      ),
      tgRow(
        unsaid(tgSlider('rebanada', rev.s, 0, 1, 0.01, slide('s'), (s) => s.toFixed(2))),
        unsaid(
          tgSlider('θ', rev.theta, 10, 360, 5, slide('theta'), (theta) => `${writeNumber(theta).text}°`),
        ),
      ),
    ),
    views: [figure.plane, figure.viewer],
    figure: h(
      '.geo-stack.geo-pair',
      {},
      figure.plane.el,
      figure.viewer.el,
      tgRow(tg3dButton(figure.handOver, 'Ver sólido en 3D')),
    ),
    exact: [exact],
    menu: () => [sheet.choices('Ejemplos', EXAMPLES), { label: 'Ver sólido en 3D', run: figure.handOver }],
  })
  return {
    ...tab,
    // The 3D layers hold colours that were looked up when they were built, so a change of theme
    // has to build them again.
    refreshColors() {
      tab.refreshColors?.()
      figure.update()
    },
  }
}

async function exactVolume(
  api: GeometryApi,
  cas: GetCas,
  model: Revolution,
  method: Form['method'],
  expected: number,
) {
  // Inverses are needed only when the method integrates across the curves' own letter. For y = x²
  // about the x axis, discs integrate in x as it stands, while shells integrate in y and need x =
  // ±√y.
  const inverted = model.axis.par === (method === 'disc') ? undefined : await invertedExactPieces(cas, model)
  const pieces = inverted?.pieces ?? naturalExactPieces(model)
  // The variable must match the pieces: w once the curves are inverted, otherwise u.
  const result = await integratePiecesExact(cas, pieces, inverted ? model.w : model.u, expected)
  const inverses = [...(inverted?.inverses ?? [])].map(
    ([curve, branches]) => `${curve}⁻¹ ∈ {${branches.map(({ graphText }) => graphText).join(', ')}}`,
  )
  // Steps are shown only for a result that is no sum, where the first item is the whole integral;
  // for a sum they would explain just one part.
  const steps = !result.sum && tgSteps(api.ctx, result.items[0]!.steps)
  return [
    verdict(`Exacto por ${METHOD_NAMES[method]} (SymPy)`, true),
    ...exactLines(api, 'V', result),
    inverses.length > 0 && tgNote(`Inversas usadas: ${inverses.join('; ')}`),
    tgNote('Coincide con la integración numérica ✓'),
    ...result.warnings.map(tgNote),
    steps && tgSection('Pasos de la integral', steps),
  ]
}

function describeVolume({ region, axis, u, w }: Revolution, volume: ReturnType<typeof demandValue>): Output {
  // The region lives in the coordinates (u, w), so the axis has to be given there too, by `par`
  // and not by its direction on the screen. For x = y² about the x axis u is y and `par` is false,
  // so the line is u = 0, with A = 1 and B = 0.
  const { area, centroid, d, crosses, V } = pappusVolume(region, {
    A: axis.par ? 0 : 1,
    B: axis.par ? 1 : 0,
    C: -axis.k,
  })
  const { disc, shell } = METHOD_NAMES
  // Slices across u are discs when the axis runs along u, and shells when it runs across.
  const [natural, other] = axis.par ? [disc, shell] : [shell, disc]
  const form = exactOrDecimalLatex(volume.value, 8)
  // The centroid is in (u, w) as well and is turned back to (x, y) before it is shown.
  const center = centroid && toWorld(u, centroid).map((value) => writeNumber(value, { atMost: 5 }).text)
  return {
    title: `V ≈ ${integralText(volume, 8)}`,
    answer: (ctx) => [
      form.exact && tgLatex(ctx, `V \\approx ${form.latex}`, true),
      tgNote(`Región ${spanText(region, u)}.`),
      crosses &&
        verdict(
          'El eje atraviesa la región: el sólido es la unión de lo que barren las dos partes (no se suman).',
          false,
        ),
    ],
    // The second volume is integrated when the details are built, and it is not demanded as the
    // first one is: without a value its row says so and the rest of the output stays.
    details: () => [
      tgTable(
        ['Método', 'Variable', 'Volumen numérico'],
        [
          [natural, u, integralText(volume, 10)],
          [other, w, integralText(volumeAlongW(region, axis), 10)],
          [
            'Pappus 2π·d·A',
            '—',
            crosses ? 'no aplica (el eje corta la región)' : V ? integralText(V, 10) : '—',
          ],
        ],
      ),
      tgNote(
        `Natural: ${natural} en d${u} (rebanadas ${axis.par ? 'perpendiculares' : 'paralelas'} al eje). Con ${other} hay que integrar en d${w} invirtiendo las funciones.`,
      ),
      !crosses &&
        center &&
        tgNote(
          `Centroide de la región: (${center.join(', ')}), área ${integralText(area, 6)}, distancia al eje ${valueText(d, 6)}.`,
        ),
    ],
  }
}

/** The letter in the curves says of what they are functions; without one it is x. */
function readInTheirLetter(form: Form) {
  // Curves that can be read in both letters, such as two constants, count as functions of x. If
  // both readings fail, the error of the reading in x is the one thrown.
  try {
    return { u: 'x', ...readCurves(form, 'x') } as const
  } catch (error) {
    try {
      return { u: 'y', ...readCurves(form, 'y') } as const
    } catch {
      throw error
    }
  }
}

function readRevolution(form: Form): Revolution {
  const { u, F, G } = readInTheirLetter(form)
  const read = (text: string) => readConstant(text, 'a, b y k deben ser números.')
  // An empty end stays undefined, unlike '0', which is a given end; `endsOf` receives the curves
  // along with it to settle the interval.
  const [a, b] = [form.a, form.b].map((text) => (text ? read(text) : undefined))
  // k counts only for the axes whose key ends in k. A value left in the hidden field would
  // otherwise shift the coordinate axes; an empty k is 0.
  const k = read((form.axis.endsWith('k') && form.k) || '0')
  const isHorizontal = form.axis === 'ex' || form.axis === 'hk'
  // `par` says whether the axis runs along the curves' own letter: y = f(x) about the x axis gives
  // true, x = f(y) about the same axis gives false.
  const axis = { par: (u === 'x') === isHorizontal, k: k.fn() }
  return {
    F,
    G,
    a,
    b,
    k,
    u,
    w: u === 'x' ? 'y' : 'x',
    axis,
    isHorizontal,
    region: sampleRegion(F.fn, G.fn, ...endsOf(F.fn, G.fn, a?.fn(), b?.fn())),
  }
}
