/*
 * Gathers the integration tools in one list of entries. Most are declared as forms: fields with
 * readers, examples, and a sub that names the request. Riemann sums and the numerical comparison
 * bring their own view instead, through make. The tools with a single integrand and two ends share
 * integralFields, and linksTo adds buttons that lead on to areas and volumes in another tab.
 * Example rows list their values in the order of the fields, after the caption.
 */
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { tgButton } from '../../../../kit/frames/tool-frame.ts'
import { formTool } from '../../tools/form-tool.ts'
import { asBound, asIntegrand, asNumber, type FieldReader } from '../../tools/reading.ts'
import { runCalcLab } from '../../tools/requests.ts'
import type { CalcTabContext, CalcToolEntry } from '../../tools/tool.ts'
import { createComparisonTool } from './comparison.ts'
import { createRiemannTool } from './riemann.ts'

/**
 * The three fields of an integral over [a, b], with their defaults. The reader of the ends is a
 * parameter because the tools differ: the definite and improper integrals pass asBound, which goes
 * with ends such as oo, while the applications pass asNumber. Examples rely on this order of
 * integrand, a and b. In the applications the fields are spread after kind, so their rows begin
 * with the kind, as in mean, sin(x), 0, pi.
 */
const integralFields = (expr: string, a: string, b: string, read: FieldReader) =>
  [
    { key: 'expr', label: 'f(x) =', def: expr, w: 'f', read: asIntegrand },
    { key: 'lower', label: 'a', def: a, w: 'xs', read },
    { key: 'upper', label: 'b', def: b, w: 'xs', read },
  ] as const

/**
 * Works in two stages. The links are fixed when the tool is declared, but the buttons can only be
 * made once a tab context supplies goTool. The type limits the targets to areaB and volume, both
 * opened in the tab av, so a link to a tool elsewhere would need that tab to become a parameter
 * too.
 */
const linksTo =
  (...links: [caption: string, tool: 'areaB' | 'volume'][]) =>
  ({ goTool }: CalcTabContext) =>
    links.map(([caption, tool]) =>
      tgButton(caption, () => goTool('av', tool), { title: `${caption} (pestaña Áreas y volúmenes)` }),
    )

/**
 * Holds two shapes of entry. Those from formTool are described by data, and those written out here
 * hand over a function that builds the view. The function is passed without being called, so
 * declaring the list builds neither of those two views.
 */
export const INTEGRAL_TOOLS: CalcToolEntry[] = [
  formTool('Integral indefinida (técnica con pasos)', {
    id: 'tech',
    label: 'Técnica',
    sub: 'int_tech',
    help: 'Detecta la técnica (sustitución, partes tabular/LIATE/cíclica, fracciones parciales en sus 4 casos, sustitución trigonométrica, Weierstrass, potencias trigonométricas) y la explica.',
    fields: [{ key: 'expr', label: '∫', def: '(5x-4)/(x^2-x-2)', w: 'f', read: asIntegrand }],
    examples: [
      ['sustitución', '2x*(x^2+1)^5'],
      ['partes tabular', 'x^2*exp(x)'],
      ['partes LIATE', 'x^2*ln(x)'],
      ['partes cíclica', 'exp(x)*sin(x)'],
      ['F.P. caso 1', '(5x-4)/(x^2-x-2)'],
      ['F.P. caso 2', '(x^2+7)/(x*(x-1)^2)'],
      ['F.P. caso 3', '1/(x^3-1)'],
      ['F.P. caso 4', '(x^3+1)/(x^2+1)^2'],
      ['impropia (división)', '(x^3+2)/(x^2+1)'],
      ['√(9 − x²)', 'sqrt(9-x^2)'],
      ['1/(x²√(x²−9))', '1/(x^2*sqrt(x^2-9))'],
      ['1/(x²+4)^(3/2)', '1/(x^2+4)^(3/2)'],
      ['Weierstrass', '1/(2+cos(x))'],
      ['sen³x cos²x', 'sin(x)^3*cos(x)^2'],
      ['sen²x', 'sin(x)^2'],
      ['e^(−x²)', 'exp(-x^2)'],
    ],
  }),
  formTool('Integral definida (TFC y área)', {
    id: 'definite',
    label: 'Definida',
    sub: 'int_definite',
    fields: integralFields('x^2-1', '0', '2', asBound),
    links: linksTo(['Área entre curvas', 'areaB'], ['Sólidos de revolución', 'volume']),
    examples: [
      ['x² − 1 en [0, 2]', 'x^2-1', '0', '2'],
      ['sen x en [0, π]', 'sin(x)', '0', 'pi'],
      ['x³ en [−2, 2]', 'x^3', '-2', '2'],
      ['e^(−x²) en [0, 1]', 'exp(-x^2)', '0', '1'],
    ],
  }),
  formTool('Fracciones parciales (descomponer e integrar)', {
    id: 'partial',
    label: 'Fracciones parciales',
    help: 'Divide si la fracción es impropia, factoriza el denominador, plantea A/(x−a)ʲ y (Bx+C)/(x²+px+q)ʲ, resuelve el sistema de coeficientes y, si quieres, integra término a término.',
    fields: [
      { key: 'expr', label: 'P(x)/Q(x) =', def: '(5x-4)/(x^2-x-2)', w: 'f', read: asIntegrand },
      {
        key: 'mode',
        label: 'hacer',
        said: false,
        options: optionsOf({ dec: 'Solo descomponer', int: 'Descomponer e integrar' }),
      },
    ],
    examples: [
      ['lineales distintos', '(5x-4)/(x^2-x-2)', 'dec'],
      ['lineal repetido', '(x^2+7)/(x*(x-1)^2)', 'dec'],
      ['cuadrático', '1/(x^3-1)', 'int'],
      ['cuadrático repetido', '(x^3+1)/(x^2+1)^2', 'int'],
      ['impropia', '(x^3+2)/(x^2-1)', 'int'],
      ['tres factores', '(2x^2+3)/((x-1)*(x+2)*(x-3))', 'dec'],
    ],
    // Needs its own run because the request expects a yes or no rather than the key of the option:
    // int sends integrate as true, and dec sends it as false. So 1/(x^3-1) with int is decomposed
    // and integrated, while (5x-4)/(x^2-x-2) with dec is only decomposed. Renaming the option int
    // would silently turn integration off.
    run: (getCas, { expr, mode }) => runCalcLab(getCas, { sub: 'partial', expr, integrate: mode === 'int' }),
  }),
  {
    id: 'riemann',
    label: 'Sumas: izquierda, derecha, punto medio, trapecios y Simpson',
    make: createRiemannTool,
  },
  formTool('Integrales impropias (1.ª y 2.ª especie)', {
    id: 'improper',
    label: 'Impropia',
    sub: 'improper',
    help: 'Usa oo para ∞. Se detectan las asíntotas verticales dentro del intervalo.',
    fields: integralFields('1/x^2', '1', 'oo', asBound),
    examples: [
      ['∫₁^∞ 1/x²', '1/x^2', '1', 'oo'],
      ['∫₁^∞ 1/x', '1/x', '1', 'oo'],
      ['∫₀¹ 1/√x', '1/sqrt(x)', '0', '1'],
      ['∫₋₁¹ 1/x²', '1/x^2', '-1', '1'],
      ['∫ℝ 1/(1+x²)', '1/(1+x^2)', '-oo', 'oo'],
      ['∫₀^∞ e^(−x)', 'exp(-x)', '0', 'oo'],
    ],
  }),
  {
    id: 'numint',
    label: 'Integración numérica comparada (trapecio, Simpson 1/3 y 3/8, Gauss, Romberg)',
    make: createComparisonTool,
  },
  formTool('Aplicaciones (valor medio, trabajo, centroide, arco)', {
    id: 'apply',
    label: 'Aplicaciones',
    sub: 'int_apply',
    fields: [
      {
        key: 'kind',
        label: 'aplicación',
        options: optionsOf({
          mean: 'Valor medio',
          work: 'Trabajo W = ∫F dx',
          centroid: 'Centroide de la región',
          arc: 'Longitud de arco',
        }),
      },
      ...integralFields('x^2', '0', '1', asNumber),
    ],
    links: linksTo(['Volumen (discos, arandelas, capas)', 'volume'], ['Área entre curvas', 'areaB']),
    examples: [
      ['valor medio de sen x', 'mean', 'sin(x)', '0', 'pi'],
      ['resorte F = 5x', 'work', '5x', '0', '0.3'],
      ['centroide √x', 'centroid', 'sqrt(x)', '0', '4'],
      ['arco de x^(3/2)', 'arc', 'x^(3/2)', '0', '4'],
    ],
  }),
]
