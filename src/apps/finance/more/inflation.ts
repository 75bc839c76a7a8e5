/*
 * Answers four questions about inflation from one record: the real rate, the nominal rate needed,
 * the future price of an amount, and the mean over several periods. The mode decides both which
 * fields are shown, through their `when`, and which entry of COMPUTATIONS runs. That entry awaits
 * its values from the reader, which gives rates as fractions, and hands them to the money
 * functions. It returns an answer for reading, together with steps that repeat the same
 * calculation in LaTeX.
 */
import { optionsOf, valuesOf } from '../../../kit/frames/options.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { inflationAdjust, meanInflation, nominalRateNeeded, realRate } from '../money/inflation.ts'
import {
  equalTo,
  formatAmount,
  formatPlain,
  formatRate,
  latexNumber,
  latexOperand,
} from '../numbers/format.ts'
import type { Reader } from '../parts/reader.ts'
import { equation, remark, summary, tex } from '../parts/results.ts'
import type { Computation, Field, Outcome } from '../parts/worksheet.ts'

/**
 * These keys are the saved values of `mode`, the options of its select and the names of the
 * computations, so renaming one means changing all three.
 */
const MODES = {
  real: 'Tasa real (Fisher)',
  nominal: 'Tasa nominal necesaria',
  ajuste: 'Precio futuro y poder adquisitivo',
  media: 'Inflación media de varios periodos',
}

export const schema = saved.record({
  mode: saved.choice(valuesOf(MODES)),
  i: '10',
  infl: '5',
  r: '3',
  amount: '100',
  n: '10',
  series: '10 20 5',
})
type State = saved.StateOf<typeof schema>

/**
 * Builds the `when` of a field that belongs to a single mode.
 */
const only = (mode: State['mode']) => (record: State) => record.mode === mode

export const fields: Field<State>[] = [
  { key: 'mode', label: 'Calcular', type: 'select', options: optionsOf(MODES), size: 'wide', said: false },
  { key: 'i', label: 'Tasa de interés i (%)', type: 'number', said: 'i', when: only('real') },
  { key: 'infl', label: 'Inflación π (%)', type: 'number', said: 'π', when: ({ mode }) => mode !== 'media' },
  { key: 'r', label: 'Tasa real r (%)', type: 'number', said: 'r', when: only('nominal') },
  { key: 'amount', label: 'Monto', type: 'number', when: only('ajuste') },
  { key: 'n', label: 'Periodos', type: 'number', size: 'narrow', when: only('ajuste') },
  {
    key: 'series',
    label: 'Inflación de cada periodo (%, separadas por espacios)',
    size: 'wide',
    when: only('media'),
    said: 'Inflación',
  },
]

/**
 * Only the mode comes from the record itself; the other values go through `read`, which is given
 * the Spanish name to use for each.
 */
export const compute: Computation<State> = ({ mode }, read) => COMPUTATIONS[mode](read)

/**
 * The Record type requires an entry for each mode, so a mode added to MODES without its
 * computation does not compile.
 */
const COMPUTATIONS: Record<State['mode'], (read: Reader<keyof State>) => Promise<Outcome<State>>> = {
  async real(read) {
    const [inflation, i] = [await read.rate('infl', 'la inflación'), await read.rate('i', 'la tasa')]
    // With i = 10 % and π = 5 %, 1.10 / 1.05 − 1 gives 4.7619 %, while the approximation i − π
    // gives 5 %.
    const real = realRate(i, inflation)
    // Operands are rounded to six decimals for display only; `real` comes from the full values. A
    // negative rate gets parentheses, as in 1+(-0.02).
    const values = tex`\frac{1+${latexOperand(i)}}{1+${latexOperand(inflation)}}-1`
    return {
      answer: [
        summary('Tasa real', formatRate(real, 4), [
          ['Aproximación i − π', formatRate(i.minus(inflation), 4)],
        ]),
        real.lt(0)
          ? remark('warn', 'Tasa real negativa: la inversión pierde poder adquisitivo.')
          : remark('help', 'La aproximación r ≈ i − π solo sirve con tasas pequeñas.'),
      ],
      steps: [
        [
          'Ecuación de Fisher:',
          equation('1+i', tex`(1+r)(1+\pi)`),
          equation('r', tex`\frac{1+i}{1+\pi}-1`, values, equalTo(real, 8)),
        ],
      ],
    }
  },
  async nominal(read) {
    const [inflation, real] = [await read.rate('infl', 'la inflación'), await read.rate('r', 'la tasa real')]
    // A real rate of 3 % under 5 % inflation needs 1.03 · 1.05 − 1 = 8.15 %.
    const i = nominalRateNeeded(real, inflation)
    const values = `(1+${latexOperand(real)})(1+${latexOperand(inflation)})-1`
    return {
      answer: [summary('Tasa nominal necesaria', formatRate(i, 4))],
      steps: [['', equation('i', tex`(1+r)(1+\pi)-1`, values, equalTo(i, 8))]],
    }
  },
  async ajuste(read) {
    const [inflation, amount] = [
      await read.rate('infl', 'la inflación'),
      await read.amount('amount', 'el monto'),
    ]
    const n = await read.number('n', 'los periodos', { sign: 'not negative', rate: 'infl' })
    // 100 at 5 % over 10 periods will cost 162.89, and 100 received then is worth 61.39 today.
    const { futurePrice, realValue, purchasingLoss } = inflationAdjust(amount, inflation, n)
    // `growth` is shared by both steps: the first multiplies today's amount by it, the second
    // divides by it.
    const [today, growth] = [latexNumber(amount, 2), `(1+${latexOperand(inflation)})^{${latexNumber(n, 4)}}`]
    return {
      answer: [
        summary(`Lo que hoy cuesta ${formatAmount(amount)} costará`, formatAmount(futurePrice), [
          [
            `${formatAmount(amount)} dentro de ${formatPlain(n, 4)} periodos valen hoy`,
            formatAmount(realValue),
          ],
          ['Pérdida de poder adquisitivo', formatRate(purchasingLoss, 4)],
        ]),
      ],
      steps: [
        ['', equation('P_n', tex`P_0(1+\pi)^{n}`, today + growth, equalTo(futurePrice, 4))],
        ['En dinero de hoy (pesos constantes):', tex`\frac{${today}}{${growth}}${equalTo(realValue, 4)}`],
      ],
    }
  },
  async media(read) {
    const inflations = await read.rates('series', 'la inflación')
    // For 10, 20 and 5 % the factors multiply to 1.386, so 38.6 % accumulates, and the cube root
    // gives a mean of about 11.49 %. The plain average, 11.67 %, would overstate it.
    const { average, cumulative } = meanInflation(inflations)
    return {
      answer: [
        summary('Inflación media geométrica por periodo', formatRate(average, 4), [
          ['Acumulada', formatRate(cumulative, 4)],
          ['Periodos', inflations.length],
        ]),
      ],
      steps: [
        [
          'La media se toma sobre los factores, no sobre los porcentajes:',
          equation(tex`\bar\pi`, tex`\left[\prod(1+\pi_k)\right]^{1/n}-1`, equalTo(average, 8)),
        ],
      ],
    }
  },
}
