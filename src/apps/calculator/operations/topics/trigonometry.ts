import { normalizeDegrees, quadrantOf, referenceAngle, splitDms } from '../../../../domain/geometry/angles.ts'
import { angleOpposite, formsTriangle, heronArea } from '../../../../domain/geometry/triangles.ts'
import { FormulaError } from '../../../../engines/text/formula-error.ts'
import {
  choice,
  math,
  parseDegrees,
  parseExpression,
  parsePositiveNumber,
  parseSingleNumber,
} from '../fields.ts'
import type { OperationSpec } from '../operation.ts'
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
const DEGREES = { deg: 1, rad: 180 / Math.PI, grad: 0.9 }

/** A function chosen by name: the names are those that the input line understands. */
const functionForm = (
  id: string,
  topic: string,
  title: string,
  example: string,
  functions: Record<string, string>,
): OperationSpec => ({
  id,
  item: `trigonometria/funciones/${topic}`,
  title,
  fields: [choice('f', 'Función', functions), math('x', 'x', example)],
  build({ f = '', x = '' }, tex) {
    parseExpression(x, 'x')
    return lineSubmission(`${f}\\left(${tex.x}\\right)`)
  },
})

export const trigonometry: OperationSpec[] = [
  {
    id: 'triangle',
    item: 'trigonometria/triangulos/resolver triángulo',
    title: 'Resolver triángulo (tres lados)',
    fields: [math('a', 'Lado a', '3'), math('b', 'Lado b', '4'), math('c', 'Lado c', '5')],
    build(values) {
      const [a, b, c] = readSides(values)
      const { A, B, C, area } = solveTriangleSides(a, b, c)
      const n = (x: number) => numberLatex(x, 8)
      const s = (a + b + c) / 2
      return localSubmission(`\\triangle\\ a=${n(a)},\\ b=${n(b)},\\ c=${n(c)}`, `A=${numberText(A, 8)}`, {
        approx: true,
        text: numberText(area),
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
  },
  {
    id: 'sines',
    item: 'trigonometria/triangulos/ley de senos',
    title: 'Ley de senos (lado b)',
    fields: [math('a', 'Lado a', '10'), math('A', 'Ángulo A (°)', '30'), math('B', 'Ángulo B (°)', '45')],
    build(values) {
      const a = parsePositiveNumber(values.a ?? '', 'el lado a')
      const A = parseDegrees(values.A ?? '', 'el ángulo A')
      const B = parseDegrees(values.B ?? '', 'el ángulo B')
      if (!(A > 0 && B > 0 && A + B < 180)) {
        throw new FormulaError('Los ángulos deben ser positivos y sumar menos de 180°.')
      }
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
  },
  {
    id: 'cosines',
    item: 'trigonometria/triangulos/ley de cosenos',
    title: 'Ley de cosenos (lado c)',
    fields: [math('a', 'Lado a', '5'), math('b', 'Lado b', '7'), math('C', 'Ángulo C (°)', '60')],
    build(values, { a, b }) {
      parsePositiveNumber(values.a ?? '', 'el lado a')
      parsePositiveNumber(values.b ?? '', 'el lado b')
      const angle = parseDegrees(values.C ?? '', 'el ángulo C')
      if (!(angle > 0 && angle < 180)) throw new FormulaError('El ángulo C debe estar entre 0° y 180°.')
      return lineSubmission(
        `\\sqrt{\\left(${a}\\right)^{2}+\\left(${b}\\right)^{2}-2\\left(${a}\\right)\\left(${b}\\right)\\cos\\left(${numberLatex(angle)}\\degree\\right)}`,
      )
    },
  },
  {
    id: 'heron',
    item: 'trigonometria/triangulos/área (Herón)',
    title: 'Área (Herón)',
    fields: [math('a', 'Lado a', '13'), math('b', 'Lado b', '14'), math('c', 'Lado c', '15')],
    build(values, tex) {
      solveTriangleSides(...readSides(values))
      const [a, b, c] = ['a', 'b', 'c'].map((side) => `\\left(${tex[side]}\\right)`)
      const s = `\\frac{${a}+${b}+${c}}{2}`
      const factors = [a, b, c].map((side) => `\\left(${s}-${side}\\right)`)
      return lineSubmission(`\\sqrt{${s}${factors.join('')}}`)
    },
  },
  {
    id: 'angconv',
    item: 'trigonometria/angulos/conversión de ángulos',
    title: 'Conversión de ángulos',
    fields: [math('x', 'Ángulo', '135'), choice('from', 'Unidad', ANGLE_UNITS)],
    build({ x = '', from = 'deg' }) {
      const unit = from as keyof typeof DEGREES
      const angle = (unit === 'deg' ? parseDegrees : parseSingleNumber)(x, 'el ángulo')
      const degrees = unit === 'rad' ? (angle * 180) / Math.PI : angle * DEGREES[unit]
      const n = numberLatex
      const show = `${n(angle)}\\ \\text{${ANGLE_UNITS[unit]}}`
      const radians = unit === 'rad' ? angle : (degrees * Math.PI) / 180
      return localSubmission(show, numberText(degrees), {
        ...decimalAnswer(degrees),
        latex: `${n(degrees)}^\\circ=${n(radians)}\\ \\text{rad}=${n(degrees / 180)}\\pi\\ \\text{rad}=${n(degrees / 0.9)}\\ \\text{gon}`,
        steps: [
          step(
            'Media vuelta',
            '180^\\circ=\\pi\\ \\text{rad}=200\\ \\text{gon}',
            'Con esta igualdad se pasa de una unidad a otra por una regla de tres.',
          ),
        ],
      })
    },
  },
  {
    id: 'dms',
    item: 'trigonometria/angulos/grados-minutos-segundos',
    title: 'Grados → grados, minutos y segundos',
    fields: [math('x', 'Ángulo en grados decimales (°)', '35.4875')],
    build({ x = '' }) {
      const angle = parseDegrees(x, 'el ángulo')
      const { d: degrees, m: minutes, s: seconds, sign: direction } = splitDms(angle)
      const sign = direction < 0 ? '-' : ''
      const text = `${sign}${degrees}°${minutes}'${seconds}"`
      return localSubmission(`${numberLatex(angle)}^\\circ`, text, {
        text,
        store: String(angle),
        latex: `${sign}${degrees}^\\circ\\,${minutes}'\\,${seconds}''`,
      })
    },
  },
  {
    id: 'refangle',
    item: 'trigonometria/angulos/ángulo de referencia',
    title: 'Ángulo de referencia',
    fields: [math('x', 'Ángulo (°)', '-210')],
    build({ x = '' }) {
      const angle = parseDegrees(x, 'el ángulo')
      const turned = normalizeDegrees(angle)
      const { q } = quadrantOf(angle)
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
  },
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
function solveTriangleSides(a: number, b: number, c: number) {
  if (!formsTriangle(a, b, c)) {
    throw new FormulaError('Esos lados no forman un triángulo (desigualdad triangular).')
  }
  const opposite = (side: number, p: number, q: number) => (angleOpposite(side, p, q) * 180) / Math.PI
  return {
    A: opposite(a, b, c),
    B: opposite(b, a, c),
    C: opposite(c, a, b),
    area: heronArea(a, b, c),
  }
}

const sine = (degrees: number) => Math.sin((degrees * Math.PI) / 180)

function readSides(values: Record<string, string>): [number, number, number] {
  const side = (name: string) => parsePositiveNumber(values[name] ?? '', `el lado ${name}`)
  return [side('a'), side('b'), side('c')]
}
