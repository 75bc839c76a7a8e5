/*
 * Turns the typed fields of the cryptography and code operations into blocks for display: RSA
 * keys, encryption, decryption and signing, Diffie–Hellman, an FNV-1a digest and Hamming codes.
 * Each `run` parses its texts, hands the numbers to the arithmetic and codes modules, and lays out
 * result and working. No key is stored: the RSA operations rebuild theirs from p, q and e through
 * `readKeys`, so both ends of an exchange need the same three texts. Links made with `own` carry
 * values onward, from keys to encryption to decryption, and from a Hamming word to its correction.
 */
import { optionsOf } from '../../../kit/frames/options.ts'
import { modPowTable } from '../arithmetic/congruences.ts'
import { parseIntExpr, parseIntList } from '../arithmetic/expression.ts'
import { formatInFull, say } from '../arithmetic/writing.ts'
import { digitsOf } from '../codes/bases.ts'
import { fnv1a32, hammingDecode, hammingEncode, isParityPosition } from '../codes/checks.ts'
import {
  blockSize,
  blocksToText,
  diffieHellmanDemo,
  rsaDecryptCrt,
  rsaKeys,
  rsaPower,
  rsaSignDemo,
  textToBlocks,
} from '../codes/public-key.ts'
import {
  type Block,
  badge,
  bigNumberBlock,
  card,
  code,
  keyValueList,
  large,
  listed,
  note,
  own,
  paragraph,
  stepList,
  styled,
  table,
} from './blocks.ts'
import { operation, type PanelField, type Values } from './operation.ts'
import { extendedEuclidCard, squaringsCard } from './workings.ts'

/**
 * Counts UTF-16 units, as `length` does, so an emoji such as 🙂 takes two and an accented letter
 * may take more bytes than units. It bounds texts to encrypt, not numbers.
 */
const LONGEST_TEXT = 500

/**
 * The RSA operations spread these fields into their own, and `readKeys` takes them by the same
 * names. An empty e is allowed and means that `rsaKeys` picks one. The defaults give n = 61·53 =
 * 3233 and φ(n) = 60·52 = 3120.
 */
const KEY_FIELDS = {
  p: { label: 'Primo p', def: '61', said: 'p' },
  q: { label: 'Primo q', def: '53', said: 'q' },
  e: { label: 'e', def: '17', empty: 'automático' },
}
/**
 * The code compares with 't' alone, so any other value is handled as a number. As a list starts at
 * its first option, 'n' is what a new form shows.
 */
const KIND: PanelField = {
  label: 'Tipo de mensaje',
  options: optionsOf({ n: 'Número', t: 'Texto' }),
  said: 'Tipo',
}
/**
 * With n = 3233 a block has room for one byte, since 255 < 3233 but two bytes reach 65535. That
 * gives «Hola» four blocks.
 */
const SMALL = { p: '61', q: '53', e: '17' }
/**
 * Here n is about 2.1·10^18, above 256^7 and below 256^8, so several bytes fit in one block. The
 * empty e also shows the automatic choice.
 */
const LARGE = { p: '1000000007', q: '2147483647', e: '' }

/**
 * The ids are also the targets of the `op` in the links below, and the keys in a link's `values`
 * are field names of that target. Renaming an id or a field means changing its links too.
 */
export const CRYPTO_OPERATIONS = [
  operation({
    id: 'rsa',
    label: 'RSA: generar claves',
    fields: KEY_FIELDS,
    hint: 'RSA de libro, sin relleno ni azar: sirve para aprender, no para proteger nada.',
    examples: [
      ['61, 53 y e = 17', SMALL],
      ['3, 11 y e automático', { p: '3', q: '11', e: '' }],
      ['Primos de diez cifras', LARGE],
    ],
    // The link passes the typed texts on, not the computed numbers: an empty e stays empty there
    // and is chosen again by `rsaKeys`.
    run(values) {
      const { n, phi, e, d, steps, euclid } = readKeys(values)
      return [
        card(
          'Claves',
          keyValueList(
            ['Módulo n', n],
            ['φ(n)', phi],
            ['Exponente público e', e],
            ['Exponente privado d', d],
          ),
          own({ label: 'Cifrar con estas claves', op: 'cifrar', values }),
        ),
        card('Pasos', ...steps.map((step) => code(step))),
        extendedEuclidCard('Euclides extendido con e y φ(n)', euclid),
      ]
    },
  }),
  operation({
    id: 'cifrar',
    label: 'RSA: cifrar',
    fields: {
      ...KEY_FIELDS,
      m: { label: 'Mensaje', def: '65', words: true },
      kind: KIND,
    },
    hint: 'c = m^e mod n. Un texto se parte en bloques de bytes UTF-8, cada uno menor que n.',
    examples: [
      ['El número 65', { ...SMALL, m: '65', kind: 'n' }],
      ['El texto «Hola»', { ...SMALL, m: 'Hola', kind: 't' }],
      ['Un texto con primos de diez cifras', { ...LARGE, m: 'Año ñu 🙂', kind: 't' }],
    ],
    // Taking m out leaves p, q, e and kind in `values`, which is what the decryption link needs
    // beside its own field c.
    run({ m, ...values }) {
      const { n, e } = readKeys(values)
      const isText = values.kind === 't'
      // The keys are read before this check, so a bad prime is reported ahead of a missing
      // message.
      if (!m) throw new Error('Escribe un mensaje.')
      if (isText && m.length > LONGEST_TEXT)
        throw new Error(`El texto admite hasta ${LONGEST_TEXT} caracteres.`)
      // A text is cut to fit n, but typed numbers are taken as they are. One outside 0 to n − 1 is
      // refused by `rsaPower` in the next step: with n = 3233 the message 3233 is too large.
      const plain = isText ? textToBlocks(m, n) : readNumbers(m)
      // Order and length are kept, so cipher[i] belongs to plain[i], as `blocksCard` requires. For
      // the default, 65^17 mod 3233 = 2790.
      const cipher = plain.map((block) => rsaPower(block, e, n))
      // A single block is written out in the formula, as 65^17, while several share the letter m.
      // The comma in the link's c is the separator that decryption reads back. The squarings are
      // shown for one number; a text gets the table even with one block, for its bytes.
      return [
        card(
          'Mensaje cifrado',
          large(listed(cipher, formatInFull)),
          note(
            say`c = ${plain.length > 1 ? 'm' : plain[0]!}^${e} mod ${n}${isText ? `. Bytes por bloque: ${blockSize(n)}.` : ''}`,
          ),
          own({ label: 'Descifrar', op: 'descifrar', values: { ...values, c: cipher.join(', ') } }),
        ),
        isText || plain.length > 1
          ? blocksCard(plain, cipher, isText)
          : squaringsCard(modPowTable(plain[0]!, e, n)),
      ]
    },
  }),
  operation({
    id: 'descifrar',
    label: 'RSA: descifrar',
    fields: {
      ...KEY_FIELDS,
      c: { label: 'Cifrado', def: '2790' },
      kind: KIND,
    },
    hint: 'm = c^d mod n. Los bloques se separan con comas.',
    examples: [
      ['El número 2790', { ...SMALL, c: '2790', kind: 'n' }],
      ['Un texto de cuatro bloques', { ...SMALL, c: '3000, 2185, 745, 1632', kind: 't' }],
    ],
    // The blocks are decrypted one by one with d, and then joined if a text is wanted.
    // `cipher[0]!` below counts on the list holding at least one number.
    run(values) {
      const keys = readKeys(values)
      const cipher = parseIntList(values.c)
      const plain = cipher.map((block) => rsaPower(block, keys.d, keys.n))
      const isText = values.kind === 't'
      // The number of bytes in a block depends on n, hence the second argument. The result is
      // undefined if a number was asked for or if the blocks form no text: with the default keys,
      // 65 decrypts to 588, too large for one byte, and is shown as that number.
      const text = isText ? blocksToText(plain, keys.n) : undefined
      // One text block does not count as one, because its bytes belong in the table. The squarings
      // are then left out, and the CRT steps cover the first block alone.
      const isOne = !isText && plain.length === 1
      return [
        card(
          'Mensaje descifrado',
          large(text ?? listed(plain, formatInFull)),
          isText && text === undefined && note('No forma un texto: se muestra como número.'),
        ),
        !isOne && blocksCard(plain, cipher, isText),
        stepList(rsaDecryptCrt(cipher[0]!, keys).steps, isOne ? 'Pasos' : 'Pasos del primer bloque'),
        isOne && squaringsCard(modPowTable(cipher[0]!, keys.d, keys.n)),
      ]
    },
  }),
  operation({
    id: 'firma',
    label: 'RSA: firmar',
    fields: { ...KEY_FIELDS, m: { label: 'Mensaje', def: 'Hola', words: true } },
    hint: 'Se firma el resumen FNV-1a del mensaje con la clave privada, y se verifica con la pública.',
    examples: [
      ['«Hola»', { ...SMALL, m: 'Hola' }],
      ['Con primos de diez cifras', { ...LARGE, m: 'Te debo 100 euros' }],
    ],
    // The whole key set is passed on because signing takes d and verifying takes e. A digest is
    // signed, not the message, so the text needs no blocks and no length check here.
    run(values) {
      const { signature, valid, steps } = rsaSignDemo(values.m, readKeys(values))
      const verdict = valid ? badge('Firma válida', 'ok') : badge('Firma no válida', 'bad')
      return [card('Firma', bigNumberBlock(signature, 's'), paragraph(verdict)), stepList(steps)]
    },
  }),
  operation({
    id: 'dh',
    label: 'Intercambio de Diffie–Hellman',
    fields: {
      p: { label: 'Primo p', def: '23', said: 'p' },
      g: { label: 'Base g', def: '5', said: 'g' },
      a: { label: 'Secreto de Ana', def: '6', said: 'a' },
      b: { label: 'Secreto de Beto', def: '15', said: 'b' },
    },
    examples: [
      ['p = 23, g = 5', { p: '23', g: '5', a: '6', b: '15' }],
      ['g = 2 no es raíz primitiva', { p: '23', g: '2', a: '6', b: '15' }],
      ['p = 2^61 − 1', { p: '2^61-1', g: '37', a: '123456789', b: '987654321' }],
    ],
    // Traced with the defaults: A = 5^6 mod 23 = 8 and B = 5^15 mod 23 = 19. Both sides then reach
    // the same K, since 19^6 and 8^15 are both 2 mod 23.
    run({ p, g, a, b }) {
      const { A, B, KA, steps } = diffieHellmanDemo(
        parseIntExpr(p),
        parseIntExpr(g),
        parseIntExpr(a),
        parseIntExpr(b),
      )
      return [
        card(
          'Resultado',
          bigNumberBlock(KA, 'Secreto compartido K'),
          keyValueList(['Ana envía A', A], ['Beto envía B', B]),
        ),
        stepList(steps),
      ]
    },
  }),
  operation({
    id: 'fnv',
    label: 'Resumen (hash) FNV-1a',
    fields: { m: { label: 'Texto', def: 'abc', words: true } },
    hint: 'Un resumen de 32 bits: delata cambios accidentales, pero no es criptográfico.',
    examples: [
      ['«abc»', { m: 'abc' }],
      ['«abd»: cambia una letra', { m: 'abd' }],
      ['Con acentos', { m: 'Teoría de números' }],
    ],
    // `hex` comes without its prefix, so 0x is added here; `hash` is the same digest in decimal.
    // Spaces inside the text count towards it.
    run({ m }) {
      const { hash, hex, steps } = fnv1a32(m)
      return [
        card('FNV-1a de 32 bits', large(`0x${hex}`), keyValueList(['En decimal', hash])),
        stepList(steps),
      ]
    },
  }),
  operation({
    id: 'ham',
    label: 'Hamming: codificar',
    fields: { bits: { label: 'Bits de datos', def: '1011' } },
    hint: 'Los bits de paridad, en color, ocupan las posiciones 1, 2, 4, 8…',
    examples: [
      ['Hamming (7, 4)', { bits: '1011' }],
      ['Un byte', { bits: '10011010' }],
      ['Hamming (15, 11)', { bits: '10110011101' }],
    ],
    // Spaces are dropped so that bits may be typed in groups. The data length is the word length
    // minus the parity bits: 1011 becomes 0110011, with 7 − 3 = 4.
    run({ bits }) {
      const { code: word, parity } = hammingEncode(bits.replace(/\s/g, ''))
      return [
        card(
          `Código de Hamming (${word.length}, ${word.length - parity.length})`,
          markedBits(word, isParityPosition),
          own({ label: 'Comprobar esta palabra', op: 'corregir', values: { word } }),
        ),
        parityCard('Bits de paridad', parity),
      ]
    },
  }),
  operation({
    id: 'corregir',
    label: 'Hamming: corregir',
    fields: { word: { label: 'Palabra recibida', def: '0110111' } },
    hint: 'Corrige un solo bit erróneo: con dos o más, el resultado puede engañar.',
    examples: [
      ['Error en el bit 5', { word: '0110111' }],
      ['Sin errores', { word: '0110011' }],
      ['Síndrome fuera de la palabra', { word: '011110111010' }],
    ],
    // In the default 0110111 the checks of positions 1 and 4 fail and that of 2 holds, so the
    // syndrome is 1 + 4 = 5, the place of the wrong bit.
    run({ word }) {
      const { syndrome, valid, corrected, data, checks } = hammingDecode(word.replace(/\s/g, ''))
      // A syndrome of 0 means no error found, and marks nothing because positions start at 1. One
      // beyond the word's end cannot be corrected: the 12 bits 011110111010 give 13. In that case
      // `corrected` serves for its length alone.
      const result = valid
        ? [
            paragraph(
              syndrome ? badge(`Error en el bit ${syndrome}`, 'warn') : badge('Sin errores detectados', 'ok'),
            ),
            markedBits(corrected, (position) => position === syndrome),
            keyValueList(['Síndrome', syndrome], ['Datos', styled(data, 'nt-mono')]),
          ]
        : [
            paragraph(
              badge('No se puede corregir', 'bad'),
              ` El síndrome ${syndrome} no señala ninguna de las ${corrected.length} posiciones: hay más de un error.`,
            ),
          ]
      return [card('Resultado', ...result), parityCard('Comprobaciones de paridad', checks)]
    },
  }),
]

/** Who leaves the type of a text as it is, learns where to choose it. */
function readNumbers(message: string) {
  try {
    return parseIntList(message)
  } catch (error) {
    // Two letters in a row suggest a text, as in «Hola», and get the advice about the type. For
    // other input the parser's own message says more, so that error goes on unchanged.
    if (!/\p{L}{2}/u.test(message)) throw error
    throw new Error(`«${message}» no es un número. Si es un texto, elige «Texto» como tipo de mensaje.`)
  }
}

/**
 * The texts arrive trimmed, so an e of blanks is empty too and becomes undefined. An e that shares
 * a factor with φ(n) is refused, as 6 is with 3120.
 */
const readKeys = ({ p, q, e }: Values<'p' | 'q' | 'e'>) =>
  rsaKeys(parseIntExpr(p), parseIntExpr(q), e ? parseIntExpr(e) : undefined)

/**
 * Both lists must have the same length and order, because rows are paired by index.
 */
function blocksCard(plain: bigint[], cipher: bigint[], isText: boolean): Block {
  // Gives a list of one cell or none, so that spreading it adds the bytes under the same condition
  // as their heading. Otherwise the columns would shift.
  const bytes = (block: bigint) => (isText ? [styled(`0x${digitsOf(block, 16, 2)}`, 'nt-mono')] : [])
  const rows = plain.map((block, at) => [at + 1, ...bytes(block), block, cipher[at]!])
  return card('Bloques', table(['N.º', ...(isText ? ['Bytes'] : []), 'm', 'c'], rows))
}

/**
 * Positions count from 1, as the Hamming rules do, while the index counts from 0.
 */
const markedBits = (word: string, isMarked: (position: number) => boolean): Block =>
  large(...[...word].map((bit, at) => (isMarked(at + 1) ? styled(bit, 'nt-marked') : bit)))

/**
 * Serves both encoding and checking, whose entries have the same shape. For the data 1011 the row
 * of position 2 reads 1 and covers 3, 6, 7.
 */
function parityCard(title: string, checks: { pos: number; covers: number[]; value: number }[]): Block {
  const rows = checks.map(({ pos, covers, value }) => [pos, value, listed(covers)])
  return card(title, table(['Posición', 'Valor', 'Cubre'], rows, { cls: 'nt-rules' }))
}
