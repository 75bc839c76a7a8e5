/*
 * Asks the algebra engine for the coefficients of the current signal and shows them as LaTeX
 * formulas. The owner reports each signal through `follow`; a request goes out by itself once the
 * user has pressed the button, since that choice is kept in the state. The variable `current` ties
 * the panel to one signal, and `pause` clears it when a request is dropped halfway.
 */
import { readFormula } from '../../../engines/numeric/formula.ts'
import {
  createCasPanel,
  runCas,
  type TgApi,
  tgButton,
  tgLatex,
  tgNote,
  tgRow,
  tgSection,
} from '../../../kit/frames/tool-frame.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Signal } from '../harmonics/signal.ts'
import type { FourierAppState } from '../state.ts'

/** The algebra engine's record of a series, all in LaTeX. */
interface FourierCoeffsInfo {
  a0: string
  an: string
  bn: string
  /**
   * This has no list of special cases; the closing note of `formulas` sends the reader to aₙ and
   * bₙ for those.
   */
  cn: string
  /** The indices at which the general formula fails, with their values. */
  anSpecial: [n: number, value: string][]
  bnSpecial: [n: number, value: string][]
  series: string
  /** The angle of the n-th harmonic. */
  w: string
}

/** The section with the coefficients as formulas. It never shows those of another signal than the current one. */
export function createClosedForm({ ctx, state: { f: state }, persist, cas }: TgApi<FourierAppState>) {
  const output = createCasPanel()
  /** Whose formulas are on show, or on their way. */
  let current: Signal | null = null
  const button = tgButton(
    'Forma cerrada (CAS)',
    () => {
      state.cas = true
      persist()
      // Before the first `follow`, or after `pause` dropped a request, there is no signal to ask
      // about; the stored choice then makes the next `follow` ask.
      if (current) ask(current, 0)
    },
    { title: 'Coeficientes en forma cerrada con SymPy' },
  )

  function ask({ source }: Signal, delayMs: number) {
    // An empty expression counts as 0, as it does in `parsePieces`, so that both calculations
    // treat the same function.
    const pieces = source.pieces.map(({ expr, a, b }) => ({
      expr: casText(expr || '0'),
      a: casText(a),
      b: casText(b),
    }))
    const request = { op: 'fourier_coeffs', pieces, L: casText(source.L), kind: source.kind }
    output.run(
      cas,
      async (engine) => {
        // The wait comes before the engine is called: none after a click, 600 ms after a change of
        // signal.
        await new Promise((resolve) => setTimeout(resolve, delayMs))
        const answer = await runCas(engine, request, 25_000)
        // Warnings go above the formulas; a failed answer is handed on to the panel unchanged.
        return answer.ok
          ? [...answer.warnings.map(tgNote), ...formulas(ctx, JSON.parse(answer.text))]
          : answer
      },
      'Integrando con el CAS…',
    )
  }

  return {
    el: tgSection('Forma cerrada', tgRow(button), output.el),
    follow(signal: Signal) {
      // Signals are compared by identity, so a redraw with the same object neither asks again nor
      // wipes the formulas.
      if (signal === current) return
      current = signal
      if (state.cas) ask(signal, 600)
      else
        output.show(
          tgNote('Pulsa el botón para obtener a₀, aₙ y bₙ en forma cerrada (integración simbólica).'),
        )
    },
    /** Gives up a request that is on its way. */
    pause() {
      // Finished formulas stay, and so does `current`, so coming back to the same signal costs
      // nothing.
      if (!output.el.querySelector('.busy')) return
      output.show()
      // Otherwise `follow` would take the same signal as already answered and leave the panel
      // empty.
      current = null
    },
  }
}

/**
 * Text that the reader rejects goes on as it was typed.
 */
function casText(typed: string): string {
  const formula = readFormula(typed)
  return formula.ok ? formula.casText : typed
}

function formulas(ctx: AppContext, { a0, an, bn, cn, anSpecial, bnSpecial, series, w }: FourierCoeffsInfo) {
  // Side by side while there is room.
  const row = (...parts: string[]) =>
    h(
      '.fou-formulas',
      {},
      parts.map((latex) => tgLatex(ctx, latex, true)),
    )
  // An entry [2, '0'] of `anSpecial` becomes `a_{2} = 0`.
  const special = [
    ...anSpecial.map(([n, value]) => `a_{${n}} = ${value}`),
    ...bnSpecial.map(([n, value]) => `b_{${n}} = ${value}`),
  ]
  return [
    row(`a_0 = ${a0}`, `a_n = ${an}`, `b_n = ${bn}`),
    special.length > 0 &&
      h(
        'p',
        {},
        'Casos especiales (la fórmula general no vale): ',
        tgLatex(ctx, special.join(',\\allowbreak\\ ')),
      ),
    tgNote('Forma trigonométrica:'),
    row(series),
    tgNote('Forma amplitud-fase:'),
    row(
      `f(x) \\sim \\frac{a_0}{2} + \\sum_{n=1}^{\\infty} A_n\\cos\\left(${w} - \\varphi_n\\right)`,
      'A_n=\\sqrt{a_n^2+b_n^2}',
      '\\varphi_n=\\operatorname{atan2}(b_n,a_n)',
    ),
    tgNote('Forma exponencial compleja:'),
    row(
      `f(x) \\sim \\sum_{n=-\\infty}^{\\infty} c_n\\, e^{i ${w}}`,
      'c_0=\\tfrac{a_0}{2}',
      `c_n = \\frac{a_n - i\\,b_n}{2} = ${cn}`,
      'c_{-n}=\\overline{c_n}',
    ),
    special.length > 0 && tgNote('En los casos especiales, cₙ se calcula con sus propios aₙ y bₙ.'),
  ]
}
