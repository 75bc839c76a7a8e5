import type { CasPlotSpec } from '../../../../engines/engine.ts'
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { finiteRange, wholeRange } from '../../../../kit/plot/painters/data.ts'
import { drawPath } from '../../../../kit/plot/painters/plane.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { type FormResult, formTool } from '../../tools/form-tool.ts'
import {
  asFormula,
  asNumber,
  engineFunction,
  type FieldReader,
  optional,
  orElse,
  renamed,
} from '../../tools/reading.ts'
import { runCalcLab } from '../../tools/requests.ts'
import { type Axis, axisSegment, type Region, regionOutline } from './solid.ts'
import { solidOfRevolutionView } from './solid-view.ts'

/** In x = 3, a function of y, a product keeps the letter. */
const asCurve: FieldReader = (text, caption) => {
  const [, letter = '', side = text] = /^\s*([xy])\s*=(.+)$/.exec(text) ?? []
  const curve = asFormula('x', 'y')(side, caption)
  return letter === 'x' && !isOfY(curve) ? `${curve} + 0*y` : curve
}

const isOfY = (curve: string) => /\by\b/.test(curve)

/** The curves are functions of the letter in them. The engine refuses the other one. */
const withVariable = <Curves extends { expr: string; expr2: string }>(curves: Curves) => ({
  ...curves,
  var: isOfY(`${curves.expr} ${curves.expr2}`) ? 'y' : 'x',
})

/** Once, a list said of which letter the curves are functions. Without one in them, x = 3 says it. */
const withLetter = ({ var: letter, ...rest }: Record<string, unknown>) =>
  letter === 'y' && rest.expr && !/[xy]/.test(`${rest.expr}${rest.expr2}`)
    ? { ...rest, expr: `x = ${rest.expr}` }
    : rest

const asAxis: FieldReader = (text, caption) => {
  const [, letter, side] = /^([xy])\s*=(.+)$/i.exec(text) ?? []
  if (!letter || !side) throw new Error('Escribe el eje como una recta: y = 0, x = 2 o y = x + 1.')
  return `${letter.toLowerCase()}=${asFormula('x')(side, caption)}`
}

const END = { empty: 'corte' } as const

const regionFields = (f: string, g: string) =>
  [
    { key: 'expr', label: 'f =', def: f, w: 'f', read: asCurve },
    {
      key: 'expr2',
      label: 'g =',
      def: g,
      w: 'f',
      read: optional(asCurve),
      empty: 'el eje',
      when: ({ method }: Record<string, string>) => method !== 'surface',
    },
    { key: 'lower', label: 'a', w: 'xs', read: optional(asNumber), ...END },
    { key: 'upper', label: 'b', w: 'xs', read: optional(asNumber), ...END },
  ] as const

export const SOLID_TOOLS = [
  formTool('Área bajo una curva y entre curvas', {
    id: 'areaB',
    label: 'Área',
    help: 'Sin g, el área va de f al eje. Sin a ni b, se buscan los cortes de las curvas. Donde se cruzan, cada parte suma. También con x = f(y).',
    fields: regionFields('x', 'x^2'),
    renew: withLetter,
    examples: [
      ['entre x y x²', 'x', 'x^2'],
      ['bajo 4 − x²', '4-x^2', ''],
      ['x³ y x (se cruzan)', 'x^3', 'x'],
      ['sen x y cos x', 'sin(x)', 'cos(x)', '0', 'pi'],
      ['ln x en [1, e]', 'ln(x)', '', '1', 'e'],
      ['en y: y² e y + 2', 'y^2', 'y+2'],
    ],
    async run(getCas, values) {
      const answer = await runCalcLab(getCas, { sub: 'area', ...withVariable(values) })
      const region = answer.region as Region
      const { plot, paint } = regionDrawing(region)
      const points = (answer.crossings as [number, number][]).map(([s, height]) =>
        region.yv ? { x: height, y: s } : { x: s, y: height },
      )
      return { ...answer, paint, plot: { ...plot, points } }
    },
  }),
  formTool('Volúmenes: sólidos de revolución y secciones transversales', {
    id: 'volume',
    label: 'Volumen',
    help: 'La región va de f a g (o al eje); sin a ni b, entre sus cortes. El eje de giro es una recta: y = 0, x = 2, y = x.',
    renew: withLetter,
    fields: [
      ...regionFields('x', 'x^2'),
      {
        key: 'method',
        label: 'método',
        options: optionsOf({
          washers: 'Discos y arandelas',
          shells: 'Capas cilíndricas',
          sections: 'Secciones conocidas',
          surface: 'Superficie de revolución',
          oblique: 'Eje oblicuo',
        }),
      },
      {
        key: 'axis',
        label: 'eje',
        w: 's',
        read: orElse('y=0', asAxis),
        empty: 'y = 0',
        when: ({ method }) => method !== 'sections',
      },
      {
        key: 'shape',
        label: 'sección',
        when: ({ method }) => method === 'sections',
        options: optionsOf({
          square: 'Cuadrados',
          equilateral: 'Triángulos equiláteros',
          right: 'Triángulos rectángulos isósceles',
          semicircle: 'Semicírculos',
        }),
      },
    ],
    examples: [
      ['discos: √x', 'sqrt(x)', '', '0', '4', 'washers'],
      ['arandelas: x y x², eje x = 0', 'x', 'x^2', '', '', 'washers', 'x=0'],
      ['capas: x y x², eje x = 0', 'x', 'x^2', '', '', 'shells', 'x=0'],
      ['en y: y², eje x = −1', 'y^2', '1', '', '', 'washers', 'x=-1'],
      ['toro', 'sqrt(1-(x-2)^2)', '-sqrt(1-(x-2)^2)', '', '', 'shells', 'x=0'],
      ['cuadrados sobre un círculo', 'sqrt(1-x^2)', '-sqrt(1-x^2)', '', '', 'sections'],
      ['superficie de la esfera', 'sqrt(4-x^2)', '', '-2', '2', 'surface'],
      ['eje oblicuo y = x', 'x', 'x^2', '', '', 'oblique', 'y=x'],
    ],
    async run(getCas, values, { ctx }) {
      const answer = await runCalcLab(getCas, { sub: 'volume', ...withVariable(values) })
      const region = { ...(answer.region as Region), surface: values.method === 'surface' }
      const axis = answer.axis as Axis | undefined
      const figure = axis && solidOfRevolutionView(ctx, { ...region, axis })
      return { ...answer, ...regionDrawing(region, axis), figure }
    },
  }),
]

/** The curves, what they enclose, and the axis if there is one. */
function regionDrawing(
  region: Region & { surface?: boolean },
  axis?: Axis,
): Pick<FormResult, 'plot' | 'paint'> {
  const { top, bot, yv, a, b } = region
  const outline = regionOutline(region, 300)
  const seen = [...outline, ...(axis ? axisSegment(outline, axis) : [])].map(([x]) => x)
  const [x0, x1] = [Math.min(...seen), Math.max(...seen)]
  const borders = [
    { expr: top, label: 'f', role: 'f' } as const,
    ...(bot === '0' ? [] : [{ expr: bot, label: 'g', role: 'g' } as const]),
  ]
  const heights = yv
    ? [a, b]
    : borders.flatMap(({ expr }) => wholeRange(engineFunction(expr) ?? (() => Number.NaN), a, b))
  const t: [number, number] = [a - 0.15 * (b - a), b + 0.15 * (b - a)]
  const plot: CasPlotSpec = {
    ...(yv
      ? { params: borders.map(({ expr, ...named }) => ({ x: renamed(expr, 'y', 't'), y: 't', t, ...named })) }
      : { curves: borders }),
    xrange: [x0 - 0.15 * (x1 - x0), x1 + 0.15 * (x1 - x0)],
    ...(axis?.kind === 'v' && { vlines: [{ x: axis.k }] }),
    ...(axis && axis.kind !== 'v' && { lines: [{ m: axis.m, b: axis.k, role: 'normal', label: 'eje' }] }),
    yrange: finiteRange([...heights, ...(axis?.kind === 'h' ? [axis.k] : [])]),
  }
  return {
    plot,
    paint: (ctx, vp, { accent }) =>
      drawPath(ctx, vp, outline, { close: true, fill: withAlpha(accent, 0.22) }),
  }
}
