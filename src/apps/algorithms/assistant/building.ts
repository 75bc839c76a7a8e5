import { angleInUse } from '../../../engines/numeric/angle-in-use.ts'
import { translateRunError } from '../language/errors.ts'
import { parseSignature } from '../language/signature.ts'
import { type AlgorithmProgram, parameterName, type TestValues } from '../program/program.ts'
import { runWithTests } from '../run/run.ts'
import { programFromPseudocode } from '../text/pseudocode.ts'
import { Answers, type Recipe } from './recipes.ts'

export interface BuiltRecipe {
  prog: AlgorithmProgram
  prueba: TestValues
}

/** The program of a recipe; a field that is not given keeps its example. */
export function buildRecipe(
  recipe: Recipe,
  values: Record<string, string> = {},
): BuiltRecipe | { error: string } {
  let prefix = ''
  try {
    const form = new Answers(recipe, values)
    const { params, codigo } = recipe.make(form)
    const [nombre, prueba] = [form.name('nombre', 'nombre'), form.tests(params)]
    parseSignature(params)
    prefix = 'No sale un programa válido: '
    return { prog: programFromPseudocode({ nombre, params, codigo: codigo.join('\n') }), prueba }
  } catch (error) {
    return { error: prefix + translateRunError(error) }
  }
}

/** A short run, as it happens while the form is being typed in. */
export function tryRecipe({ prog, prueba }: BuiltRecipe, ms = 50): { ok: boolean; text: string } {
  const outcome = runWithTests(prog, prueba, {
    angle: angleInUse(),
    trace: false,
    limits: { pasos: 100_000, ms },
  })
  if ('missing' in outcome)
    return { ok: false, text: `Escribe en «Pruébala con» un valor para «${outcome.missing}».` }
  if ('argError' in outcome) return { ok: false, text: outcome.argError }
  const { error, valorTexto, salida } = outcome.res
  if (error) return { ok: false, text: error.msg }
  const output = salida.length
    ? ` · muestra ${salida.length} ${salida.length === 1 ? 'renglón' : 'renglones'}`
    : ''
  return {
    ok: true,
    text: `${prog.nombre}(${Object.values(prueba).join(', ')}) = ${valorTexto ?? '…'}${output}`,
  }
}

/** Puts a recipe's blocks after a program's own, with the parameters and test values that they need and it lacks. */
export function appendRecipe(target: BuiltRecipe, { prog, prueba }: BuiltRecipe): void {
  const { params, cuerpo } = target.prog
  const missing = prog.params.filter((param) => !params.map(parameterName).includes(parameterName(param)))
  for (const param of missing) {
    // Those without a default go before those with one, and all before * and **.
    const later = params.findIndex((other) => (param.includes('=') ? /^\*/ : /[*=]/).test(other))
    params.splice(later < 0 ? params.length : later, 0, param)
    const name = parameterName(param)
    if (prueba[name]) target.prueba[name] = prueba[name]
  }
  target.prog.cuerpo = [...cuerpo.filter((block) => block.t !== 'linea' || block.txt.trim()), ...prog.cuerpo]
}
