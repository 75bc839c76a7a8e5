/*
 * Turns a graph scene into the text of a standalone pgfplots document. buildTikz makes one axis
 * object per direction from the viewport, and plotsOf uses the pair to write each object's
 * geometry, in the order of the scene. Coordinates stay in the plot's own scale until an axis
 * writes them; there they are held in reach, turned into real values and rounded. Each object
 * refers to its colour by position, as tv1, tv2 and so on.
 */
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { logAxes } from '../geometry/log-axes.ts'
import type { Polyline } from '../geometry/polylines.ts'
import type { GraphScene, SceneObject } from './frame.ts'

/** A LaTeX document that draws the scene's objects with pgfplots. */
export function buildTikz({ settings, objects }: GraphScene, vp: Viewport): string {
  const { ix, iy, lx, ly } = logAxes(settings)
  const across = createAxis(vp.xmin, vp.xmax, ix, lx)
  const up = createAxis(vp.ymin, vp.ymax, iy, ly)
  const modes = `${lx ? ' xmode=log,' : ''}${ly ? ' ymode=log,' : ''}`
  // These objects still go through plotsOf, which writes whatever else they have; the closing
  // comment names them because their cells, fields and arrows are left out.
  const omitted = objects.filter(({ geometry }) => geometry.rects || geometry.field || geometry.arrows)
  return [
    '% Gráfica exportada desde Tavelo CAS — compila con pdflatex',
    '\\documentclass[border=6pt]{standalone}',
    '\\usepackage{pgfplots}',
    '\\pgfplotsset{compat=1.18}',
    ...objects.map(({ color }, k) => `\\definecolor{tv${k + 1}}{HTML}{${hexForTikz(color)}}`),
    '\\begin{document}',
    '\\begin{tikzpicture}',
    `\\begin{axis}[width=13cm, height=9cm, axis lines=${settings.axes ? 'middle' : 'box'}, grid=${settings.grid ? 'both' : 'none'}, minor tick num=4,`,
    '  grid style={line width=.1pt, draw=gray!20}, major grid style={line width=.2pt, draw=gray!45},',
    `  xmin=${across.write(vp.xmin)}, xmax=${across.write(vp.xmax)}, ymin=${up.write(vp.ymin)}, ymax=${up.write(vp.ymax)}, xlabel=$x$, ylabel=$y$,${modes}`,
    '  legend pos=outer north east, legend cell align=left, clip=true]',
    ...objects.flatMap((object, k) => plotsOf(object, `tv${k + 1}`, across, up)),
    '\\end{axis}',
    '\\end{tikzpicture}',
    '\\end{document}',
    omitted.length
      ? `% Sin exportar (sombreado por celdas o campos): ${omitted.map(({ label }) => label).join(', ')}`
      : '',
  ].join('\n')
}

type Axis = ReturnType<typeof createAxis>

/** TeX cannot count further than some metres: nothing may lie more than one view outside the window. */
function createAxis(min: number, max: number, real: (value: number) => number, isLog: boolean) {
  const [lo, hi] = [2 * min - max, 2 * max - min]
  // A window that is narrow against its values needs more digits to tell neighbours apart. From
  // 1000 to 1001 the ratio is 1001, its logarithm rounds up to 4, and 9 digits are written; from
  // -5 to 5 the 5 digits suffice.
  const digits = 5 + Math.max(0, Math.ceil(Math.log10((isLog ? 1 : Math.max(-min, max)) / (max - min))))
  return {
    lo,
    hi,
    holds: (value: number) => value >= lo && value <= hi,
    write(value: number) {
      const held = Math.min(hi, Math.max(lo, value))
      // Rounding residue counts as zero: in a window 10 wide, anything below 1e-6 in size.
      return Math.abs(held) < 1e-7 * (max - min)
        ? real(0)
        : Number(real(held).toPrecision(Math.min(17, digits)))
    },
  }
}

function plotsOf(
  { label, kind, geometry, style }: SceneObject,
  color: string,
  across: Axis,
  up: Axis,
): string[] {
  const {
    polys = [],
    points = [],
    bars = [],
    vector = [],
    segs = [],
    dashed = [],
    dots = [],
    fill,
  } = geometry
  // The label is set in math mode, where a bare underscore would start a subscript.
  const name = `$${label.replaceAll('_', '\\_')}$`
  const pen = (isDashed: boolean) => `${color}, line width=${style.width / 2}pt${isDashed ? ', dashed' : ''}`
  const pair = ([x = 0, y = 0]: number[]) => `${across.write(x)},${up.write(y)}`
  // Markers and dots out of reach are left out, since write would move them to a false place.
  const isNear = ([x = 0, y = 0]: number[]) => across.holds(x) && up.holds(y)
  // TeX takes no line of 200 000 characters, and nobody reads one of a thousand.
  const coordinates = (places: number[][]) => {
    // Points beyond reach are written at the limit, so runs of them can become equal texts; only
    // the first of each run is kept.
    const texts = places.map((place) => `(${pair(place)})`).filter((text, k, all) => text !== all[k - 1])
    return `coordinates {${chunks(texts, 8)
      .map((row) => row.join(' '))
      .join('\n  ')}}`
  }
  const segments = (ends: number[]) =>
    chunks(ends, 4)
      .filter((segment) => segment.every(Number.isFinite))
      .map((segment) =>
        chunks(shortened(segment, across, up), 2)
          .map((end) => `(axis cs:${pair(end)})`)
          .join(' -- '),
      )

  const edge = fill === 'above' ? up.hi : up.lo
  // Follows the line, then returns along the far edge from the last x to the first, for '-- cycle'
  // to close.
  const shades = fill ? [...segs, ...dashed].map((line) => [...line, line.at(-2)!, edge, line[0]!, edge]) : []
  const curves = [
    ...segs.map((line) => ({ line, isDashed: style.dash !== 'solid' })),
    ...dashed.map((line) => ({ line, isDashed: true })),
  ]
  const markers = chunks(points, 2).filter(isNear)
  // The order is the painting order: areas lie under the curves, end dots on top. Every plot but
  // the first curve is marked 'forget plot', so the single legend entry belongs to that curve.
  return [
    `% ${label} (${kind})`,
    ...[...polys.map(({ pts }) => pts), ...shades].map(
      (outline) =>
        `\\addplot[fill=${color}, fill opacity=0.22, draw=none, forget plot] ${coordinates(chunks(outline, 2))} -- cycle;`,
    ),
    ...(markers.length
      ? [
          `\\addplot[only marks, mark=*, mark size=${kind === 'point' ? 2 : 1.8}pt, ${color}, forget plot] ${coordinates(markers)};`,
        ]
      : []),
    ...(kind === 'point' ? markers : []).map(
      (place) => `\\node[${color}, above right] at (axis cs:${pair(place)}) {${name}};`,
    ),
    ...segments(bars).map((bar) => `\\draw[${color}] ${bar};`),
    ...segments(vector).map((arrow) => `\\draw[-stealth, ${pen(style.dash !== 'solid')}] ${arrow};`),
    ...curves.flatMap(({ line, isDashed }, k) => [
      `\\addplot[${pen(isDashed)}, no marks${k ? ', forget plot' : ''}] ${coordinates(chunks(line, 2))};`,
      ...(k ? [] : [`\\addlegendentry{${name}}`]),
    ]),
    ...dots
      .filter(({ x, y }) => isNear([x, y]))
      .map(
        ({ x, y, open }) =>
          `\\addplot[only marks, mark=*, mark size=2pt, ${color}, fill=${open ? 'white' : color}, forget plot] ${coordinates([[x, y]])};`,
      ),
  ]
}

/** A segment with each end drawn back along it into reach, so that it keeps its direction. */
function shortened([x0 = 0, y0 = 0, x1 = 0, y1 = 0]: Polyline, across: Axis, up: Axis): Polyline {
  const towards = (x: number, y: number, toX: number, toY: number) => {
    // The share of the way to the other end that brings this one into reach. From 20 towards 0
    // with hi = 15 it is -5 / -20 = 0.25; '|| 0' turns the NaN of equal coordinates into no move.
    const excess = (value: number, to: number, { lo, hi }: Axis) =>
      (Math.min(hi, Math.max(lo, value)) - value) / (to - value) || 0
    // The axis that needs the larger move decides for both coordinates, which keeps the end on the
    // line.
    const part = Math.min(1, Math.max(0, excess(x, toX, across), excess(y, toY, up)))
    return [x + (toX - x) * part, y + (toY - y) * part]
  }
  return [...towards(x0, y0, x1, y1), ...towards(x1, y1, x0, y0)]
}

/**
 * The last piece may be shorter, and an empty list gives none.
 */
const chunks = <Value>(values: readonly Value[], size: number) =>
  Array.from({ length: Math.ceil(values.length / size) }, (_, k) => values.slice(k * size, (k + 1) * size))

/** The themes and the colour picker both write six digits. */
const hexForTikz = (color: string) => /^#([\da-f]{6})$/i.exec(color)?.[1]?.toUpperCase() ?? '1565C0'
