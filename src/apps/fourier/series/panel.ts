/*
 * Turns a signal and its harmonic count N into readable numbers: a coefficient table, the energy
 * identity and the behaviour at the largest jump. `update` hands the signal to the closed form at
 * once and puts the rest off for 60 ms, so the plots need not wait for it. The text functions
 * below take the signal and N and return what `tgFill` puts into each of the three boxes. The
 * whole panel stays hidden until those boxes have been filled for the first time.
 */
import { piMultipleText } from '../../../engines/numeric/format.ts'
import { listed } from '../../../engines/text/values-told.ts'
import { nxFormatNumber } from '../../../kit/frames/table.ts'
import { type TgApi, tgFill, tgLatex, tgNote, tgSection, tgTable } from '../../../kit/frames/tool-frame.ts'
import { writtenMath, writtenNumbers } from '../../../kit/frames/written-math.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { amplitudePhase, gibbsOvershoot, harmonicEnergies } from '../harmonics/coefficients.ts'
import type { SeriesKind } from '../harmonics/pieces.ts'
import type { Signal } from '../harmonics/signal.ts'
import type { FourierAppState } from '../state.ts'
import { createClosedForm } from './closed-form.ts'

/** What can be said of the partial sum on show. Its numbers follow a moment after the plots. */
export function createFourierPanel(api: TgApi<FourierAppState>) {
  const closedForm = createClosedForm(api)
  const [table, parseval, gibbs] = [h('.tg-out'), h('.tg-out'), h('.tg-out')]
  const el = h(
    '.fou-panel',
    { hidden: true },
    tgSection('Coeficientes', table),
    closedForm.el,
    tgSection('Identidad de Parseval', parseval),
    tgSection('Gibbs y Dirichlet', gibbs),
  )
  let timer = 0
  return {
    el,
    update(signal: Signal, N: number) {
      closedForm.follow(signal)
      // A newer call drops the one still waiting: if N runs from 5 to 20 with gaps under 60 ms,
      // the boxes are filled once, for 20.
      clearTimeout(timer)
      el.ariaBusy = 'true'
      timer = window.setTimeout(() => {
        // All the pieces that count, also one that is left of the last function.
        const own = api.state.f.preset === 'custom' && tgNote(functionText(signal))
        tgFill(table, own, coefficientsText(signal, N))
        tgFill(parseval, parsevalText(api.ctx, signal, N))
        tgFill(gibbs, gibbsText(signal, N))
        // Setting `ariaBusy` to null removes the attribute, which ends the busy state begun when
        // the wait started.
        Object.assign(el, { hidden: false, ariaBusy: null })
      }, 60)
    },
    pause: closedForm.pause,
  }
}

/**
 * Highest harmonic in the table. The row of n = 0 comes in addition to these.
 */
const LISTED = 12

/**
 * Keyed by `SeriesKind`, so a new kind does not compile until it has its explanation.
 */
const EXPLANATIONS: Record<SeriesKind, string> = {
  full: 'Serie completa, de periodo 2L: f(x) ~ a₀/2 + Σ (aₙ cos(nπx/L) + bₙ sen(nπx/L)). Los tramos se llevan a [−L, L]; donde no hay tramo, o f no es real, vale 0.',
  cos: 'Solo cosenos: se toma f en [0, L] y se extiende de forma par, así que todos los bₙ son 0.',
  sin: 'Solo senos: se toma f en [0, L] y se extiende de forma impar, así que a₀ y todos los aₙ son 0.',
}

/**
 * Shown when the signal has no jump. Only `unbounded` is also used beside a jump, as a closing
 * remark.
 */
const REGULARITIES: Record<Signal['regularity'], string> = {
  smooth:
    'La extensión periódica es continua: no hay Gibbs y la convergencia es uniforme (los coeficientes decaen al menos como 1/n²).',
  steep:
    'La extensión periódica es continua: no hay Gibbs. Tiene alguna tangente vertical, y los coeficientes decaen más despacio que 1/n².',
  unbounded: 'La extensión periódica no está acotada: junto a sus asíntotas la convergencia no es uniforme.',
}

/**
 * Takes the pieces from the analysed source and not from the state, so the text fits the
 * coefficients printed under it.
 */
function functionText({ source: { pieces } }: Signal) {
  const parts = pieces.map(({ expr, a, b }) => `${expr} en [${a}, ${b})`)
  return writtenNumbers(`f(x) = ${listed(parts)}.`)
}

function coefficientsText({ c, source }: Signal, N: number) {
  const { A, phi } = amplitudePhase(c, Math.min(N, LISTED))
  const number = (value: number) => nxFormatNumber(value, 6)
  // Writes re + im·i without a zero part or a factor of 1. With aₙ = 2 and bₙ = 2 the caller
  // passes 1 and −1, which gives "1 − i"; with aₙ = 0 the sign joins the number, as in "−i". A bₙ
  // of 0 arrives as −0, which also counts as no imaginary part.
  const complex = (re: number, im: number) => {
    const size = `${number(Math.abs(im))}i`.replace(/^1i/, 'i')
    if (!im) return number(re)
    return re ? `${number(re)} ${im < 0 ? '−' : '+'} ${size}` : `${im < 0 ? '−' : ''}${size}`
  }
  // n = 0 has no sine term and no phase, hence its own row. A harmonic of amplitude 0 gets a dash
  // as well, since its angle would mean nothing.
  const rows = A.map((amplitude, n) =>
    n
      ? [
          n,
          number(c.a[n]!),
          number(c.b[n]!),
          number(amplitude),
          amplitude ? angle(phi[n]!) : '—',
          complex(c.a[n]! / 2, -c.b[n]! / 2),
        ]
      : [0, number(c.a0), '—', number(amplitude), '—', number(c.a0 / 2)],
  )
  return [
    tgNote(EXPLANATIONS[source.kind]),
    tgTable(['n', 'aₙ', 'bₙ', 'Aₙ', 'φₙ', 'cₙ'], rows),
    N > LISTED && tgNote(`(Se muestran los ${LISTED} primeros de ${N}.)`),
  ]
}

function parsevalText(ctx: AppContext, { c, energy, source }: Signal, N: number) {
  const energies = harmonicEnergies(c, N)
  // No start value is given, so the list must not be empty; the entry of n = 0 is there for any N.
  const partial = energies.reduce((sum, part) => sum + part)
  // The even and the odd extension both have an even f², so twice the integral over [0, L]
  // replaces the one over [−L, L].
  const integral = source.kind === 'full' ? '\\frac{1}{L}\\int_{-L}^{L}' : '\\frac{2}{L}\\int_{0}^{L}'
  const left = energy === Infinity ? '∞ (la integral de f² diverge)' : nxFormatNumber(energy, 8)
  // Left out when the energy is 0, which would divide by zero, or infinite, where any finite sum
  // would read as 0 %. A square wave of ±1 has energy 2 and, for N = 1, the sum (4/π)² ≈ 1.621, so
  // it shows 81.057 %.
  const share =
    energy > 0 && energy < Infinity ? ` → ${((100 * partial) / energy).toFixed(3)} % de la energía` : ''
  const first = energies.slice(0, 8).map((part, n) => `${n}: ${nxFormatNumber(part, 4)}`)
  return [
    tgLatex(
      ctx,
      `${integral} f^2\\,dx = \\frac{a_0^2}{2} + \\sum_{n=1}^{\\infty}\\left(a_n^2+b_n^2\\right)`,
      true,
    ),
    h('p', {}, `Lado izquierdo: ${left}. Suma hasta N = ${N}: ${nxFormatNumber(partial, 8)}${share}.`),
    tgNote(
      `Energía por armónico: ${first.join(' · ')}${energies.length > 8 ? ' …' : ''} (vista «Energía» en barras).`,
    ),
  ]
}

/**
 * Only the first jump is described, and the text calls it the largest, so the order of `jumps`
 * matters here.
 */
function gibbsText({ c, f, jumps: [jump], regularity }: Signal, N: number) {
  if (!jump) return h('p', {}, REGULARITIES[regularity])
  const number = (value: number) => nxFormatNumber(value, 5)
  const { x, left, right } = jump
  const height = Math.abs(right - left)
  // Rounding can leave a tiny remainder where the two sides cancel. From −1 to 1 + 1e-12 the sum
  // is 1e-12, below 2e-9, so the middle is shown as 0 and not as 5e-13.
  const middle = Math.abs(left + right) < 1e-9 * height ? 0 : (left + right) / 2
  return [
    h(
      'p',
      {},
      writtenMath(
        `Mayor salto en x = ${angle(x)}: de ${number(left)} a ${number(right)} (salto ${number(height)}).`,
      ),
    ),
    h(
      'p',
      {},
      'Sobrepico de S',
      h('sub', {}, 'N'),
      ` junto al salto: ${gibbsOvershoot(c, f, jump, N).toFixed(2)} % del salto. Al crecer N no desaparece: tiende a ≈ 8.95 % (fenómeno de Gibbs), solo se estrecha.`,
    ),
    h(
      'p',
      {},
      `Teorema de Dirichlet: en el salto la serie converge al punto medio ${number(middle)} (círculos huecos).`,
    ),
    regularity === 'unbounded' && h('p', {}, REGULARITIES.unbounded),
  ]
}

/** π/2, or a decimal. */
const angle = (x: number) => piMultipleText(x, 12) ?? nxFormatNumber(x, 5)
