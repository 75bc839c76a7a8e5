/*
 * Defines the operations on bases and bits: base conversion, bitwise operations, two's complement
 * and IEEE 754 fields. Each run receives the field values as strings, parses them, leaves the
 * arithmetic to the codes modules and lays out the result as cards and step lists. Optional parts
 * are written as conditions, so the lists returned can hold false or undefined in place of a
 * block. Input that cannot be used surfaces as an error thrown by the parsers or the arithmetic.
 */
import { optionsOf } from '../../../kit/frames/options.ts'
import { parseIntExpr } from '../arithmetic/expression.ts'
import { say } from '../arithmetic/writing.ts'
import {
  convertBase,
  digitsOf,
  FRACTION_DIGITS,
  ownBase,
  parseInBase,
  readBase,
  writeInBase,
} from '../codes/bases.ts'
import { ieeeFields } from '../codes/floats.ts'
import {
  BIT_OPERATIONS,
  bitwiseOp,
  takesTwoWords,
  twosComplement,
  WORD_WIDTHS,
  wordBits,
  wordFor,
} from '../codes/words.ts'
import { card, code, keyValueList, large, note, stepList, styled, table } from './blocks.ts'
import { operation, type PanelField } from './operation.ts'

/**
 * Option values are strings, so each run turns the width back into a number.
 */
const WORD: PanelField = {
  label: 'Palabra',
  options: WORD_WIDTHS.map((w) => [String(w), `${w} bits`]),
  said: false,
}

/** Who means bits by 1100 sees other ones. */
function binaryNote(...texts: string[]) {
  // Three digits at least, all 0 or 1: «1100» gets the note, while «10» and «0b1100» do not. Only
  // the first such text is mentioned.
  const text = texts.find((text) => /^[01]{3,}$/.test(text))
  return text && note(`«${text}» se lee en base 10. Si ya es binario, escribe 0b${text}.`)
}

export const BASE_OPERATIONS = [
  operation({
    id: 'conv',
    label: 'Cambio de base (2–36)',
    fields: {
      x: { label: 'Número', def: '255.625', wide: true, isValue: true },
      from: { label: 'Base origen', def: '10', empty: '10' },
      to: { label: 'Base destino', def: '2' },
    },
    examples: [
      ['255,625 a binario', { x: '255.625', from: '10', to: '2' }],
      ['0,1 a binario (periódico)', { x: '0.1', from: '10', to: '2' }],
      ['FF a base 10', { x: 'FF', from: '16', to: '10' }],
    ],
    run(values) {
      const chosen = readBase(values.from || '10')
      // A base that the number itself carries wins over the chosen one, and the card then says so.
      const from = ownBase(values.x, chosen) ?? chosen
      const to = readBase(values.to)
      const number = parseInBase(values.x, from)
      const { result, exact, intSteps, fracSteps } = convertBase(number, to)
      // The target base is left out because it is already the main result: going to 2 leaves 8, 10
      // and 16, going to 7 leaves all four.
      const others = [2, 8, 10, 16]
        .filter((base) => base !== to)
        .map((base): [string, string] => [`Base ${base}`, writeInBase(number, base).result])
      return [
        card(
          'Resultado',
          large(result, styled(`₍${to}₎`, 'nt-base')),
          chosen !== from && note(`${values.x} está en base ${from}, y no en base ${chosen}.`),
          !exact &&
            note(`La parte fraccionaria no termina en esta base: se muestran ${FRACTION_DIGITS} cifras.`),
          keyValueList(['Valor decimal', writeInBase(number, 10, 30).result], ...others),
        ),
        stepList(intSteps, 'Parte entera: divisiones sucesivas (restos de abajo arriba)'),
        stepList(fracSteps, 'Parte fraccionaria: multiplicaciones sucesivas'),
      ]
    },
  }),
  operation({
    id: 'bits',
    label: 'Operaciones bit a bit',
    fields: {
      a: { label: 'a', def: '0b1100' },
      b: { label: 'b (o desplazamiento)', def: '10', when: ({ op }) => op !== 'not' },
      op: {
        label: 'Operación',
        options: optionsOf(BIT_OPERATIONS),
        said: false,
      },
      w: WORD,
    },
    run(values) {
      // b may be blank, as when NOT hides its field, and then counts as 0.
      const [a, b, asked] = [parseIntExpr(values.a), parseIntExpr(values.b || '0'), Number(values.w)]
      const isBinary = takesTwoWords(values.op)
      // A shift count is no word, so it neither has to fit nor widens the result. The width can
      // exceed the one asked for, and everything below must use width.
      const { width, surplus } = wordFor(isBinary ? [a, b] : [a], asked)
      // Both readings come from the same bits: NOT 12 in 8 bits is 243 without a sign and −13 with
      // one.
      const { unsigned, signed } = bitwiseOp(values.op, a, b, width)
      // The result has to stay last, since the table highlights the final row. Spreading false
      // adds nothing, so b gets a row only when it is a word.
      const rows = Object.entries({ a, ...(isBinary && { b }), resultado: unsigned }).map(([name, word]) => [
        name,
        styled(wordBits(word, width), 'nt-mono'),
      ])
      return [
        surplus !== undefined && note(say`${surplus} no cabe en ${asked} bits: se toman ${width}.`),
        card(
          `${values.op.toUpperCase()} con ${width} bits`,
          table(['', 'Bits'], rows, { highlighted: rows.length - 1 }),
          keyValueList(
            ['Sin signo', unsigned],
            ['Con signo (C2)', signed],
            ['Hexadecimal', `0x${digitsOf(unsigned, 16)}`],
          ),
          binaryNote(values.a, ...(isBinary ? [values.b] : [])),
        ),
      ]
    },
  }),
  operation({
    id: 'c2',
    label: 'Complemento a dos',
    fields: { n: { label: 'n (entero con signo)', def: '-5', said: false }, w: WORD },
    run({ n, w }) {
      // Unlike the bitwise operation, this one never widens the word: a number outside the signed
      // range of w bits throws.
      const { bits, hex, unsigned, min, max, steps } = twosComplement(parseIntExpr(n), Number(w))
      return [
        card(
          `${n} en ${w} bits`,
          large(bits),
          keyValueList(
            ['Hexadecimal', `0x${hex}`],
            ['Como entero sin signo', unsigned],
            ['Rango representable', say`[${min}, ${max}]`],
          ),
          binaryNote(n),
        ),
        stepList(steps),
      ]
    },
  }),
  operation({
    id: 'ieee',
    label: 'IEEE 754 de un número real',
    fields: {
      x: { label: 'x', def: '0.1', wide: true },
      size: {
        label: 'Formato',
        options: optionsOf({ 32: 'binary32 (simple)', 64: 'binary64 (doble)' }),
        said: false,
      },
    },
    examples: [
      ['0,1 en simple', { x: '0.1', size: '32' }],
      ['−2,5', { x: '-2.5', size: '32' }],
      ['1e−310 (subnormal)', { x: '1e-310', size: '64' }],
    ],
    run({ x, size }) {
      // exponent is null for infinities and NaN, which are labelled special. Otherwise the card
      // writes the subtraction out, as 123 − 127 = −4 for 0.1 in 32 bits; a field of 0 is shown as
      // 1, because subnormals and zero use that exponent, so 1e−310 in 64 bits gives 1 − 1023 =
      // −1022.
      const { sign, biased, bias, exponent, ...float } = ieeeFields(x, size === '64' ? 64 : 32)
      return [
        card(
          `binary${size}: ${float.kind}`,
          code(
            { text: String(sign), cls: 'nt-sign', title: 'signo' },
            ' ',
            { text: float.expBits, cls: 'nt-exponent', title: 'exponente' },
            ' ',
            { text: float.mantBits, cls: 'nt-fraction', title: 'mantisa' },
          ),
          keyValueList(
            ['Hexadecimal', `0x${float.hex}`],
            ['Signo', sign ? '− (1)' : '+ (0)'],
            [
              'Exponente',
              exponent === null
                ? `${biased} (especial)`
                : `${biased || 1} − ${bias} = ${exponent}`.replace('-', '−'),
            ],
            ['Valor almacenado exacto', styled(float.exact, 'nt-mono')],
            ['Error de redondeo', float.error],
          ),
        ),
      ]
    },
  }),
]
