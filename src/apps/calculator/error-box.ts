/*
 * Turns a refusal of the calculator into a visible message with a title, an explanation, a
 * suggestion and sometimes a button to another app. The refusal's code picks an entry from a fixed
 * table, and one without a code gets a general text. What the entry leaves out is filled from the
 * refusal's own message. Where the entry leads to the CAS and an exam blocks that engine, the
 * wording changes and the button is left out. The box remembers the refusal it drew last, both to
 * skip repeated draws and to tell whether an equation is on show.
 */
import type { ErrorCode } from '../../engines/tree/formula-error.ts'
import { examController } from '../../shell/exam/controller.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import type { Calculator } from './calculator.ts'

/** Says above the input line why a line has no answer, and what to try; `takeTo` opens the app that has one. */
export function createErrorBox(takeTo: (way: Way) => void) {
  // Hidden at first, in step with `shown` being null: a first render(null) returns early and still
  // leaves the right state.
  const el = h('.error.calc-error', { role: 'alert', hidden: true })
  let shown: Calculator['refusal'] = null

  // Compares the error object, not its text, so a new error with the same message is drawn again.
  // On null the box is only hidden; its old content stays until the next refusal replaces it.
  function render(refusal: Calculator['refusal']) {
    if (refusal === shown) return
    shown = refusal
    el.hidden = !refusal
    if (!refusal) return
    const { message, code } = refusal
    const {
      title,
      description = message,
      suggestion,
      way,
      withoutCas = description,
    } = code ? HELP[code] : GENERAL
    // Ways to other apps are never blocked here. When blocked, the description falls back from
    // `withoutCas` to `description` to the error's message: 'no-value' has neither of the first
    // two, so its message is shown.
    const isBlocked = way?.app === 'cas' && examController.isEngineBlocked('cas')
    el.replaceChildren(
      h(
        '.calc-error-text',
        {},
        h('strong', {}, title),
        h('p', {}, isBlocked ? withoutCas : description),
        h('p.note', {}, isBlocked ? NO_CAS : suggestion),
      ),
    )
    // Nothing is wrong with such a line: it only is another app's to answer.
    el.classList.toggle('calc-elsewhere', way === SOLVE || way === DISTRIBUTIONS || way === CONGRUENCES)
    // The button of an earlier refusal went with replaceChildren, so there is at most one.
    if (way && !isBlocked) {
      el.append(h('button.btn.primary', { type: 'button', onclick: () => takeTo(way) }, way.label))
    }
  }

  // False with no refusal or one without a code; true for 'equation', 'function-equation' and
  // 'inequality', even while the CAS is blocked.
  return { el, render, showsEquation: () => shown?.code !== undefined && HELP[shown.code].way === SOLVE }
}

interface Way {
  app: 'cas' | 'stats' | 'numtheory'
  tab?: string
  /** What its button says. */
  label: string
}

/**
 * Compared by identity in the code above, so entries must share this very object: a copy with the
 * same fields would count as a different way.
 */
const SOLVE: Way = { app: 'cas', label: 'Resolver' }
const DISTRIBUTIONS: Way = { app: 'stats', tab: 'Distrib.', label: 'Abrir Estadística' }
const CONGRUENCES: Way = { app: 'numtheory', tab: 'Modular', label: 'Abrir Teoría de números' }

interface Help {
  title: string
  /** Else the error's own sentence stands there. */
  description?: string
  /**
   * Gives way to NO_CAS when the entry leads to a blocked CAS.
   */
  suggestion: string
  way?: Way
  /** The description where the CAS that `way` leads to is blocked. */
  withoutCas?: string
}

/**
 * Has no description, so the error's own sentence stands under this title.
 */
const GENERAL: Help = {
  title: 'No se pudo completar la operación',
  suggestion: 'Revisa los datos y las condiciones de la operación.',
}
const NO_CAS =
  'En este examen no hay CAS. Para probar un valor, guárdalo con x := 2 y calcula después cada expresión.'

/**
 * The Record type demands an entry for each code. The key `undefined` is a real code: looking up a
 * missing code would find that entry, so callers test for a code first.
 */
const HELP: Record<ErrorCode, Help> = {
  syntax: {
    title: 'Revisemos la expresión',
    suggestion: 'Comprueba los paréntesis, los signos y que no falte ningún valor.',
  },
  'no-value': {
    title: 'Falta un valor',
    suggestion: 'Para operar con letras (factorizar, derivar, resolver…) está el CAS.',
    way: { app: 'cas', label: 'Abrir en el CAS' },
  },
  'no-definition': {
    title: 'Falta una definición',
    suggestion: 'Revisa el nombre o define primero la variable o función.',
  },
  equation: {
    title: 'Es una ecuación',
    suggestion: 'Pulsa «Resolver» para ver sus soluciones.',
    way: SOLVE,
    withoutCas: 'Esto parece una ecuación. Para guardar usa  a := valor.',
  },
  'function-equation': {
    title: 'Es una ecuación',
    suggestion: 'Pulsa «Resolver» para ver sus soluciones.',
    way: SOLVE,
    withoutCas: 'Esto parece una ecuación.',
  },
  inequality: {
    title: 'Es una inecuación',
    suggestion: 'Pulsa «Resolver» para ver sus soluciones.',
    way: SOLVE,
    withoutCas: 'Esto parece una inecuación.',
  },
  probability: {
    title: 'Es notación de probabilidad',
    suggestion: 'Para combinatoria escribe C(5, 2), V(5, 2) o P(5).',
    way: DISTRIBUTIONS,
  },
  congruence: {
    title: 'Es un cálculo con restos',
    suggestion: 'El resto de una división se escribe 17 mod 5.',
    way: CONGRUENCES,
  },
  exam: {
    title: 'No disponible en este examen',
    suggestion: 'Las cuentas con números, las matrices y las funciones siguen funcionando.',
  },
  'log-zero': {
    title: 'El logaritmo de 0 no existe',
    description: 'Ninguna potencia de la base da 0.',
    suggestion: 'Revisa el argumento. Para ver qué pasa cerca de 0, calcula el límite.',
  },
  singular: {
    title: 'La matriz no tiene inversa',
    description: 'Su determinante es 0: sus filas dependen unas de otras.',
    suggestion: 'Revisa los datos. Un sistema con esta matriz no tiene solución única.',
  },
  'resource-limit': {
    title: 'El número es demasiado grande',
    description: 'Los factoriales se calculan hasta 10000!',
    suggestion: 'Prueba con un número menor.',
  },
  'zero-over-zero': {
    title: '0/0 no está definido',
    description: 'El numerador y el denominador valen 0 a la vez.',
    suggestion: 'Si buscas un límite, escríbelo con la tecla lim.',
  },
  'division-zero': {
    title: 'No se puede dividir entre 0',
    description: 'El denominador vale 0.',
    suggestion: 'Revisa el denominador. Si buscas un límite, escríbelo con la tecla lim.',
  },
  undefined: {
    title: 'El resultado no está definido',
    description: 'Algún valor queda fuera del dominio de la función.',
    suggestion: 'Comprueba los valores de raíces, logaritmos y funciones inversas.',
  },
  overflow: {
    title: 'El resultado es demasiado grande',
    description: 'No cabe en los números con los que trabaja la calculadora.',
    suggestion: 'Prueba con valores menores o pídelo en el CAS.',
  },
}
