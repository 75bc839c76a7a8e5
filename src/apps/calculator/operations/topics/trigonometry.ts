/*
 * Defines the trigonometry forms of the catalog, from solving triangles to converting angles.
 * Fields are parsed first, and `build` then receives the values, with the LaTeX that was typed as
 * a second argument. Some forms compute here in doubles and return a finished answer with
 * `localSubmission`; the others compose a formula and pass it on with `lineSubmission`. Angles
 * travel in degrees between the helpers and become radians only around `Math` calls. Both forms
 * that start from three sides go through `solveTriangleSides`, which refuses impossible triangles.
 */
import { normalizeDegrees, quadrantOf, referenceAngle, splitDms } from '../../../../domain/geometry/angles.ts'
import { angleOpposite, formsTriangle, heronArea } from '../../../../domain/geometry/triangles.ts'
import { FormulaError } from '../../../../engines/tree/formula-error.ts'
import {
  choice,
  given,
  math,
  parseDegrees,
  parseExpression,
  parsePositiveNumber,
  parseSingleNumber,
} from '../fields.ts'
import { form, type OperationSpec } from '../operation.ts'
import {
  decimalAnswer,
  lineSubmission,
  localSubmission,
  numberLatex,
  numberText,
  rows,
  step,
} from '../submissions.ts'

const ANGLE_UNITS = { deg: 'grados (°)', rad: 'radianes', grad: 'gradianes (gon)' }
/**
 * How many degrees one unit holds, under the same keys as `ANGLE_UNITS`, since the chosen key
 * indexes both: 200 gon × 0.9 = 180°.
 */
const DEGREES = { deg: 1, rad: 180 / Math.PI, grad: 0.9 }

/** A function chosen by name: the names are those that the input line understands. */
const functionForm = (
  id: string,
  topic: string,
  title: string,
  example: string,
  functions: Record<string, string>,
): OperationSpec =>
  form({
    id,
    item: `trigonometria/funciones/${topic}`,
    title,
    fields: { f: choice('Función', functions), x: math('x', example, parseExpression, 'x') },
    // The chosen key is itself the LaTeX command, so `\arcsin` with `\frac{1}{2}` becomes
    // `\arcsin\left(\frac{1}{2}\right)`. The values of `functions` are just labels.
    build: ({ f }, tex) => lineSubmission(`${f}\\left(${tex.x}\\right)`),
  })

/**
 * `side`, `angle` and `functionForm` are constants called while the list below is being built, so
 * they have to stand above it.
 */
const side = (name: string, example: string) =>
  given(`Lado ${name}`, example, parsePositiveNumber, `el lado ${name}`)
/**
 * The range is left to each `build`, because the limit can depend on a second angle.
 */
const angle = (name: string, example: string) =>
  given(`Ángulo ${name} (°)`, example, parseDegrees, `el ángulo ${name}`)

/** The area of a triangle from its sides, each in its brackets. */
export function heronLatex(...sides: string[]): string {
  // The half sum is written out again in every factor, as the line has no variable to hold it.
  // Callers must bracket sides that may be sums: without brackets, `s-1+2` would add the 2 instead
  // of subtracting it.
  const s = `\\frac{${sides.join('+')}}{2}`
  return `\\sqrt{${s}${sides.map((side) => `\\left(${s}-${side}\\right)`).join('')}}`
}

export const trigonometry: OperationSpec[] = [
  form({
    id: 'triangle',
    item: 'trigonometria/triangulos/resolver triángulo',
    title: 'Resolver triángulo (tres lados)',
    fields: { a: side('a', '3'), b: side('b', '4'), c: side('c', '5') },
    build({ a, b, c }) {
      const { A, B, C, area } = solveTriangleSides(a, b, c)
      const n = (x: number) => numberLatex(x, 8)
      const s = (a + b + c) / 2
      // Only angle A goes through `decimalAnswer`; the other results appear in `latex`, which is
      // set after the spread so that it wins. Sides 3, 4, 5 give A≈36.87°, B≈53.13°, C=90° and
      // S=6. C is computed from the sides like A and B, although its step shows the subtraction.
      return localSubmission(`\\triangle\\ a=${n(a)},\\ b=${n(b)},\\ c=${n(c)}`, `A=${numberText(A, 8)}`, {
        ...decimalAnswer(A),
        latex: `A=${n(A)}^\\circ,\\ B=${n(B)}^\\circ,\\ C=${n(C)}^\\circ,\\ S=${n(area)}`,
        steps: [
          step(
            'Ley de cosenos',
            rows(
              '\\cos A=\\frac{b^2+c^2-a^2}{2bc}',
              `\\cos A=\\frac{${n(b)}^2+${n(c)}^2-${n(a)}^2}{2\\cdot ${n(b)}\\cdot ${n(c)}}`,
              `A=${n(A)}^\\circ,\\quad B=${n(B)}^\\circ`,
            ),
            'Relaciona los tres lados con un ángulo. Con B se hace lo mismo.',
          ),
          step('Tercer ángulo', `C=180^\\circ-A-B=${n(C)}^\\circ`),
          step(
            'Fórmula de Herón',
            rows('S=\\sqrt{s(s-a)(s-b)(s-c)},\\ s=\\frac{a+b+c}{2}', `s=${n(s)},\\quad S=${n(area)}`),
          ),
        ],
      })
    },
  }),
  form({
    id: 'sines',
    item: 'trigonometria/triangulos/ley de senos',
    title: 'Ley de senos (lado b)',
    fields: { a: side('a', '10'), A: angle('A', '30'), B: angle('B', '45') },
    build({ a, A, B }) {
      // A sum below 180° leaves room for the third angle. Together with A > 0 it also keeps
      // `sine(A)` above zero, so the division below is defined.
      if (!(A > 0 && B > 0 && A + B < 180)) {
        throw new FormulaError('Los ángulos deben ser positivos y sumar menos de 180°.')
      }
      // With a=10, A=30° and B=45° this is 10·0.7071/0.5 ≈ 14.1421.
      const b = (a * sine(B)) / sine(A)
      const n = (x: number) => numberLatex(x, 8)
      const show = `\\frac{b}{\\sin ${n(B)}^\\circ}=\\frac{${n(a)}}{\\sin ${n(A)}^\\circ}`
      return localSubmission(show, numberText(b), {
        ...decimalAnswer(b),
        latex: `b=${n(b)}`,
        steps: [
          step(
            'Ley de senos',
            '\\frac{a}{\\sin A}=\\frac{b}{\\sin B}',
            'Cada lado es proporcional al seno del ángulo opuesto.',
          ),
          step(
            'Despejar b',
            `b=\\frac{a\\sin B}{\\sin A}=\\frac{${n(a)}\\sin ${n(B)}^\\circ}{\\sin ${n(A)}^\\circ}=${n(b)}`,
          ),
        ],
      })
    },
  }),
  form({
    id: 'cosines',
    item: 'trigonometria/triangulos/ley de cosenos',
    title: 'Ley de cosenos (lado c)',
    fields: { a: side('a', '5'), b: side('b', '7'), C: angle('C', '60') },
    // C is taken as a number so that its range can be checked, but a and b as typed LaTeX, which
    // keeps a root or fraction exact in the line. The brackets make the square apply to a whole
    // sum, and `\degree` states the unit inside the line. With 5, 7 and 60° the root holds
    // 25+49−35=39.
    build({ C }, { a, b }) {
      if (!(C > 0 && C < 180)) throw new FormulaError('El ángulo C debe estar entre 0° y 180°.')
      return lineSubmission(
        `\\sqrt{\\left(${a}\\right)^{2}+\\left(${b}\\right)^{2}-2\\left(${a}\\right)\\left(${b}\\right)\\cos\\left(${numberLatex(C)}\\degree\\right)}`,
      )
    },
  }),
  form({
    id: 'heron',
    item: 'trigonometria/triangulos/área (Herón)',
    fields: { a: side('a', '13'), b: side('b', '14'), c: side('c', '15') },
    build(sides, tex) {
      // Called only for its refusal; the result is dropped, because the area is computed from the
      // line with the sides as typed. For 13, 14, 15, s=21 and the area is √(21·8·7·6)=84.
      solveTriangleSides(sides.a, sides.b, sides.c)
      return lineSubmission(heronLatex(...[tex.a, tex.b, tex.c].map((side) => `\\left(${side}\\right)`)))
    },
  }),
  form({
    id: 'angconv',
    item: 'trigonometria/angulos/conversión de ángulos',
    fields: { x: given('Ángulo', '135'), from: choice('Unidad', ANGLE_UNITS) },
    build({ x, from: unit }) {
      // The parser depends on the chosen unit, so the text is parsed here and not by the field.
      const angle = (unit === 'deg' ? parseDegrees : parseSingleNumber)(x, 'el ángulo')
      const degrees = unit === 'rad' ? (angle * 180) / Math.PI : angle * DEGREES[unit]
      const radians = unit === 'rad' ? angle : (degrees * Math.PI) / 180
      const n = numberLatex
      const show = `${n(angle)}\\ \\text{${ANGLE_UNITS[unit]}}`
      const inDegrees = `${n(degrees)}^\\circ`
      // All the forms derive from `degrees` and `radians`: 135° gives 2.356… rad, 135/180=0.75π
      // rad and 135/0.9=150 gon.
      const inOthers = `${n(radians)}\\ \\text{rad}=${n(degrees / 180)}\\pi\\ \\text{rad}=${n(degrees / 0.9)}\\ \\text{gon}`
      // What was typed is no answer.
      const [value, latex] =
        unit === 'deg' ? [radians, `${inOthers}=${inDegrees}`] : [degrees, `${inDegrees}=${inOthers}`]
      return localSubmission(show, numberText(value), {
        ...decimalAnswer(value),
        latex,
        steps: [
          step(
            'Media vuelta',
            '180^\\circ=\\pi\\ \\text{rad}=200\\ \\text{gon}',
            'Con esta igualdad se pasa de una unidad a otra por una regla de tres.',
          ),
        ],
      })
    },
  }),
  form({
    id: 'dms',
    item: 'trigonometria/angulos/grados-minutos-segundos',
    title: 'Grados → grados, minutos y segundos',
    fields: { x: given('Ángulo en grados decimales (°)', '35.4875', parseDegrees, 'el ángulo') },
    build({ x: angle }) {
      const { d: degrees, m: minutes, s: seconds, sign: direction } = splitDms(angle)
      // The sign is written apart from the degrees, so an angle between −1° and 0°, whose whole
      // degrees are 0, still shows its minus.
      const sign = direction < 0 ? '-' : ''
      const text = `${sign}${degrees}°${minutes}'${seconds}"`
      // `store` keeps the decimal degrees for `ans`, since the text with its °, ' and " marks is
      // not a plain number. 35.4875 reads 35°29'15": 0.4875·60=29.25 and 0.25·60=15.
      return localSubmission(`${numberLatex(angle)}^\\circ`, text, {
        text,
        store: String(angle),
        latex: `${sign}${degrees}^\\circ\\,${minutes}'\\,${seconds}''`,
      })
    },
  }),
  form({
    id: 'refangle',
    item: 'trigonometria/angulos/ángulo de referencia',
    fields: { x: given('Ángulo (°)', '-210', parseDegrees, 'el ángulo') },
    build({ x: angle }) {
      // For −210 one turn is added, giving 150°, which lies in quadrant II, and the reference
      // angle is 180−150=30°.
      const turned = normalizeDegrees(angle)
      const { q } = quadrantOf(angle)
      // A falsy `q` means that the angle lies on an axis; otherwise it counts from 1, hence `q -
      // 1`.
      const position = q ? `cuadrante ${['I', 'II', 'III', 'IV'][q - 1]}` : 'sobre un eje'
      const reference = referenceAngle(angle)
      const n = numberLatex
      return localSubmission(`${n(angle)}^\\circ`, numberText(reference), {
        text: numberText(reference),
        latex: `${n(reference)}^\\circ\\quad\\text{(coterminal ${numberText(turned)}°, ${position})}`,
        steps: [
          step(
            'Quitar las vueltas',
            `${n(turned)}^\\circ`,
            'Sumar o restar 360° no cambia la posición del ángulo.',
          ),
          step(
            'Medir hasta el eje x',
            `${n(reference)}^\\circ`,
            'El ángulo de referencia es el agudo que forma con el eje x.',
          ),
        ],
      })
    },
  }),
  functionForm('inverse-trig', 'inversas', 'Funciones trigonométricas inversas', '\\frac{1}{2}', {
    '\\arcsin': 'arcsen x',
    '\\arccos': 'arccos x',
    '\\arctan': 'arctan x',
    '\\operatorname{arccot}': 'arccot x',
    '\\operatorname{arcsec}': 'arcsec x',
    '\\operatorname{arccsc}': 'arccosec x',
  }),
  functionForm('hyperbolic', 'hiperbólicas', 'Funciones hiperbólicas', '0', {
    '\\cosh': 'cosh x',
    '\\sinh': 'senh x',
    '\\tanh': 'tanh x',
    '\\operatorname{arcosh}': 'argcosh x',
    '\\operatorname{arsinh}': 'argsenh x',
    '\\operatorname{artanh}': 'argtanh x',
  }),
]

/** The angles in degrees, each opposite its side, and the area. */
export function solveTriangleSides(a: number, b: number, c: number) {
  // This has to come before the law of cosines: sides such as 1, 1, 3 would give a cosine of −3.5,
  // which belongs to no angle.
  if (!formsTriangle(a, b, c)) {
    throw new FormulaError('Esos lados no forman un triángulo (desigualdad triangular).')
  }
  // The first argument is the side facing the wanted angle; the other two may be swapped. For 3,
  // 4, 5 the cosine of A is (16+25−9)/40=0.8.
  const opposite = (side: number, p: number, q: number) => (angleOpposite(side, p, q) * 180) / Math.PI
  return {
    A: opposite(a, b, c),
    B: opposite(b, a, c),
    C: opposite(c, a, b),
    area: heronArea(a, b, c),
  }
}

/**
 * It can stand below the list because it is read only when a `build` runs, after the module has
 * loaded.
 */
const sine = (degrees: number) => Math.sin((degrees * Math.PI) / 180)
