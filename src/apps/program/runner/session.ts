/*
 * Runs one program through the runner and shows its course in the console, from a heading line to
 * a closing one. What the program emits goes out on the app's bus, as plots or as input for the
 * CAS. What it requests is answered with a value that the runner sends back: a CAS answer or text
 * typed in the console.
 */
import { withDefinition } from '../../../domain/cas-line/definitions.ts'
import { requestFromText } from '../../../domain/cas-line/request.ts'
import type { CasDefinition } from '../../../engines/engine.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { examController } from '../../../shell/exam/controller.ts'
import type { ProgramConsole } from '../console.ts'
import type { PythonRunner, PythonRunResult } from './client.ts'

interface Parts {
  context: AppContext
  runner: PythonRunner
  output: ProgramConsole
  showConsole(): void
}

const OPEN_GRAPHS_MS = 400

/** One run, from its first line in the console to its last, with all that the program asks of the other apps. */
export async function runInConsole(
  { context, runner, output, showConsole }: Parts,
  { name, code }: { name: string; code: string },
): Promise<PythonRunResult> {
  const { bus } = context
  const say = (text: string) => output.writeLine('system', text)
  const inputs = output.presetInputs()
  const askCas = createCasOfRun(context)
  let plots = 0

  say(`▶ ${name}`)
  // start() gives the same promise that run() waits for below, so this boots no second worker.
  runner.start().then(
    ({ canSuspend }) => {
      // The text alone is searched: `input (` counts even inside a comment, while `my_input(` does
      // not, as no word begins at its `input`.
      if (canSuspend || !/\binput\s*\(/.test(code)) return
      say(inputs.length ? `Con las entradas precargadas: ${inputs.join(' · ')}` : CANNOT_ASK)
    },
    () => {}, // the run tells it
  )
  const result = await runner.run(
    code,
    { inputs },
    {
      stdout: (text) => output.write('stdout', text),
      stderr: (text) => output.write('stderr', text),
      loading: say,
      event(kind, { exprs, expr }) {
        if (kind === 'plot' && Array.isArray(exprs)) {
          for (const expr of exprs)
            bus.emit('expr:plot', expr.startsWith('datos(') ? { expr, fit: true } : { expr })
          plots += exprs.length
          say(`↗ ${exprs.length} objeto(s) enviado(s) a Gráficas 2D`)
        } else if (kind === 'cas' && expr) {
          if (examController.isEngineBlocked('cas')) return say('El CAS está bloqueado en modo examen.')
          bus.emit('cas:input', { expr })
          say(`↗ «${expr}» enviado al CAS`)
        }
      },
      request(kind, { prompt = '', expr = '' }) {
        // A failure of the CAS comes back as an answer too, with `ok: false`, because askCas
        // catches what is thrown.
        if (kind === 'cas') return askCas(expr).then((answer) => JSON.stringify(answer))
        if (kind !== 'input') return null
        showConsole()
        return output.requestInput(prompt)
      },
    },
  )

  // A run that was stopped may leave its question standing in the console.
  output.cancelInput()
  if (result.stopped) say('■ Ejecución detenida')
  else if (result.ok) output.writeLine('ok', `✓ Terminado${duration(result.ms)}`)
  // One opening for the whole run, however many plot events came, and after its last line is
  // written.
  if (plots) setTimeout(() => bus.emit('app:open', { id: 'graph2d' }), OPEN_GRAPHS_MS)
  return result
}

const CANNOT_ASK =
  'Aviso: este navegador no permite pedir datos durante la ejecución. Escribe las entradas precargadas (botón de la consola).'

function duration(ms?: number): string {
  // 999 gives ` en 999 ms` and 1500 gives ` en 1.50 s`; without a time the closing line just
  // leaves it out.
  if (ms === undefined) return ''
  return ms < 1000 ? ` en ${ms} ms` : ` en ${(ms / 1000).toFixed(2)} s`
}

/** What one run asks of the CAS. What it defines there holds until its end. */
function createCasOfRun({ engines }: AppContext) {
  // Kept in the closure, so each run begins with none, and later questions are read and computed
  // with those gathered so far.
  let definitions: CasDefinition[] = []
  return async (expr: string) => {
    try {
      const { invalid, ...request } = requestFromText(expr, definitions)
      if (invalid) return { ok: false, error: invalid }
      const cas = await engines.get('cas')
      const result = await cas.run({ ...request, typed: true }, { defs: definitions })
      if (!result.ok) return { ok: false, error: result.error }
      // Added only once the CAS has accepted it, so that a failed definition does not affect the
      // questions that follow.
      if (request.op === 'define') definitions = withDefinition(definitions, request)
      // An answer by cases is given whole, and with its conditions: its first case alone would be false.
      return { ok: true, text: result.whole ?? result.text, warnings: result.warnings }
    } catch (error) {
      return { ok: false, error: (error as Error).message }
    }
  }
}
