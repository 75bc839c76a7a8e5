/*
 * Turns whatever was thrown during a calculation into a Spanish sentence and, where one is known,
 * a code. Errors raised as MathDiagnostic carry both already, so they pass through unchanged.
 * Others are recognised by message through one ordered table, which codeOf and translateMathError
 * both search from the top, so sentence and code come from the same row.
 */
import { messageOf, undefinedVariable } from '../text/wording.ts'
import { type ErrorCode, FormulaError } from '../tree/formula-error.ts'

/**
 * The keys double as the codes that MathDiagnostic accepts, 'undefined' being an ordinary string
 * here. The singular sentence also serves the table of translations.
 */
const diagnostics = {
  'log-zero':
    'El logaritmo de cero no está definido. Su límite por la derecha tiende a menos infinito, pero eso no convierte log(0) en un valor válido.',
  singular: 'La matriz es singular (determinante 0): no tiene inversa.',
  'resource-limit':
    'El factorial supera el límite de 10000. Reduce el tamaño del problema para mantener la calculadora disponible.',
  'zero-over-zero':
    '0/0 no tiene un valor definido en una evaluación directa. Si estudias un límite, el resultado depende de las funciones involucradas.',
  'division-zero':
    'No se puede dividir entre cero. Revisa el denominador; si estudias un límite, utiliza la herramienta de límites.',
  undefined:
    'Esta operación no produce un valor definido. Revisa su dominio y las condiciones de la expresión.',
  overflow:
    'El cálculo excede la precisión disponible o no produce un valor finito. Esto no demuestra que el resultado matemático sea infinito. Prueba el CAS o la precisión ampliada.',
  equation: 'Esto parece una ecuación. Para guardar usa  a := valor;  para resolverla usa el CAS.',
  'function-equation': 'Esto parece una ecuación. Para resolverla usa el CAS.',
}

type DiagnosticCode = keyof typeof diagnostics

/** An operation that has no value. */
export class MathDiagnostic extends FormulaError {
  override readonly name = 'MathDiagnostic'

  /**
   * Passing undefined as the message picks the standard sentence too, which lets a caller supply
   * its own wording only in some cases.
   */
  constructor(code: DiagnosticCode, message: string = diagnostics[code]) {
    super(message, code)
  }
}

/**
 * The first matching row wins, so a narrow pattern must stand above a broader one. A $ marks where
 * the first capture goes; a row without a third element translates the message but leaves the code
 * undefined.
 */
const translations: [RegExp, string | ((found: string) => string), ErrorCode?][] = [
  [/Undefined symbol (\S+)/, undefinedVariable('$')],
  [/Undefined function (\S+)/, 'La función «$» no está definida.'],
  [/Unexpected end of expression/, 'Expresión incompleta: falta algo al final.', 'syntax'],
  [/Parenthesis \) expected/, 'Falta cerrar un paréntesis.', 'syntax'],
  [/Parenthesis \] expected/, 'Falta cerrar un corchete.', 'syntax'],
  [/Value expected \(char (\d+)\)/, 'Falta un valor (posición $).'],
  [/Unexpected operator (\S+)/, 'Operador inesperado «$».', 'syntax'],
  [/Unexpected type of argument in function (\w+)/, 'Tipo de dato no válido para $.'],
  [/Too many arguments in function (\w+)/, 'Demasiados argumentos para $.'],
  [/Too few arguments in function (\w+)/, 'Faltan argumentos para «$».'],
  [/Dimension mismatch/, 'Las dimensiones de las matrices no son compatibles.'],
  [
    /determinant is zero|Matrix must be square|singular/i,
    (found) => (/square/i.test(found) ? 'La matriz debe ser cuadrada.' : diagnostics.singular),
  ],
  [/Division by Zero/i, 'División por cero.'],
  [/left hand side of assignment/, 'Sobra el signo «=»: aquí va una expresión, no una ecuación.'],
  [/Unexpected character/, 'Hay un carácter no reconocido en la expresión.', 'syntax'],
  [/Syntax error/i, 'Error de sintaxis.', 'syntax'],
  [/Function '(\w+)' doesn't apply to matrices/, '«$» se aplica a números, no a vectores ni matrices.'],
]

/** What an error is about; the expression library says that by its sentences alone. */
export const codeOf = (error: unknown): ErrorCode | undefined =>
  error instanceof FormulaError
    ? error.code
    : translations.find(([pattern]) => pattern.test(messageOf(error)))?.[2]

/**
 * The Spanish sentence for an error of the expression library. One of ours stays as it is: a FormulaError surely, and another
 * where a Spanish letter or its first word tells it from the library's.
 */
export function translateMathError(error: unknown): string {
  const message = messageOf(error)
  if (error instanceof FormulaError) return message
  for (const [pattern, text] of translations) {
    const found = pattern.exec(message)
    // The replacement is a function because a captured name may itself contain $, which a
    // replacement string would interpret. Function rows get the whole match instead: "determinant
    // is zero" has no "square" in it and so gives the singular sentence.
    if (found) return typeof text === 'string' ? text.replace('$', () => found[1] ?? '') : text(found[0])
  }
  // The lookahead makes the first word a whole one: "No" counts, "Not" does not. It spells out
  // letters because \b knows only ASCII ones.
  if (
    /[áéíóúñ¿«]|^(La|El|Los|Las|No|Hay|Falta|Sobra|Para|Esto|Paréntesis|Fasor)(?![\p{L}\d_])/u.test(message)
  ) {
    return message
  }
  return 'No se pudo calcular esta operación con los datos indicados. Revisa los argumentos, sus dimensiones y el dominio de la expresión.'
}
