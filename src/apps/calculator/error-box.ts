import type { DiagnosticCode } from '../../engines/numeric/errors.ts'
import { examController } from '../../shell/exam/controller.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import type { Calculator } from './calculator.ts'

/** Says above the input line why a line has no answer, and what to try; `takeTo` opens the app that has one. */
export function createErrorBox(takeTo: (app: Way['app']) => void) {
  const el = h('.error.calc-error', { role: 'alert', hidden: true })
  let shown: Calculator['refusal'] = null

  function render(refusal: Calculator['refusal']) {
    if (refusal === shown) return
    shown = refusal
    el.hidden = !refusal
    if (!refusal) return
    const { message, code } = refusal
    const [title, description, suggestion, way] = code ? DIAGNOSTICS[code] : explain(message)
    el.replaceChildren(
      h('.calc-error-text', {}, h('strong', {}, title), h('p', {}, description), h('p.note', {}, suggestion)),
    )
    // Nothing is wrong with such a line: it only is another app's to answer.
    el.classList.toggle('calc-elsewhere', EQUATION.test(message) || way?.app === 'stats')
    if (way) el.append(h('button.btn.primary', { type: 'button', onclick: () => takeTo(way.app) }, way.label))
  }

  return { el, render, showsEquation: () => EQUATION.test(shown?.message ?? '') }
}

interface Way {
  app: 'cas' | 'stats'
  /** What its button says. */
  label: string
}

type Diagnostic = [title: string, description: string, suggestion: string, way?: Way | undefined]

const DIAGNOSTICS: Record<DiagnosticCode, Diagnostic> = {
  'log-zero': [
    'El logaritmo de 0 no existe',
    'Ninguna potencia de la base da 0.',
    'Revisa el argumento. Para ver qué pasa cerca de 0, calcula el límite.',
  ],
  singular: [
    'La matriz no tiene inversa',
    'Su determinante es 0: sus filas dependen unas de otras.',
    'Revisa los datos. Un sistema con esta matriz no tiene solución única.',
  ],
  'resource-limit': [
    'El número es demasiado grande',
    'Los factoriales se calculan hasta 10000!',
    'Prueba con un número menor.',
  ],
  'zero-over-zero': [
    '0/0 no está definido',
    'El numerador y el denominador valen 0 a la vez.',
    'Si buscas un límite, escríbelo con la tecla lim.',
  ],
  'division-zero': [
    'No se puede dividir entre 0',
    'El denominador vale 0.',
    'Revisa el denominador. Si buscas un límite, escríbelo con la tecla lim.',
  ],
  undefined: [
    'El resultado no está definido',
    'Algún valor queda fuera del dominio de la función.',
    'Comprueba los valores de raíces, logaritmos y funciones inversas.',
  ],
  overflow: [
    'El resultado es demasiado grande',
    'No cabe en los números con los que trabaja la calculadora.',
    'Prueba con valores menores o pídelo en el CAS.',
  ],
}

function explain(message: string): Diagnostic {
  const [, title, suggestion, way] = EXPLANATIONS.find(([pattern]) => pattern.test(message))!
  if (way?.app !== 'cas' || !examController.isEngineBlocked('cas')) return [title, message, suggestion, way]
  return [title, message.replace(/[;.]\s+para resolverla usa el CAS/i, ''), NO_CAS]
}

const EQUATION = /resolverla usa el CAS/
const SOLVE: Way = { app: 'cas', label: 'Resolver' }
const NO_CAS =
  'En este examen no hay CAS. Para probar un valor, guárdalo con x := 2 y calcula después cada expresión.'

const EXPLANATIONS: [message: RegExp, title: string, suggestion: string, way?: Way][] = [
  [
    /modo examen/,
    'No disponible en este examen',
    'Las cuentas con números, las matrices y las funciones siguen funcionando.',
  ],
  [
    /^La variable «[A-Za-z](?:_?\d+)?»/,
    'Falta un valor',
    'Para operar con letras (factorizar, derivar, resolver…) está el CAS.',
    { app: 'cas', label: 'Abrir en el CAS' },
  ],
  [
    /^Esta notación nombra/,
    'Es notación de probabilidad',
    'Para combinatoria escribe C(5, 2), V(5, 2) o P(5).',
    { app: 'stats', label: 'Abrir Estadística' },
  ],
  [
    /paréntesis|corchete|incompleta|sintaxis|operador|carácter/i,
    'Revisemos la expresión',
    'Comprueba los paréntesis, los signos y que no falte ningún valor.',
  ],
  [
    /variable «|^La función «[^»]*» no está definida\.$/i,
    'Falta una definición',
    'Revisa el nombre o define primero la variable o función.',
  ],
  [/una inecuación/, 'Es una inecuación', 'Pulsa «Resolver» para ver sus soluciones.', SOLVE],
  [EQUATION, 'Es una ecuación', 'Pulsa «Resolver» para ver sus soluciones.', SOLVE],
  [/^/, 'No se pudo completar la operación', 'Revisa los datos y las condiciones de la operación.'],
]
