/**
 * A typed line with what people write by habit in the notation of this calculator: 5nCr2, 15 % de 80, the decimals of 3'5,
 * arc sen x, sin-1(x), log₂ 8, 1½, ³√8, 3x10^5, 45°30'15". All else stays as it is, and so do texts in quotation marks.
 */
export function withoutHabits(line: string): string {
  if (!HAS_HABIT.test(line)) return line
  return line
    .replace(SECONDS, "''")
    .split(QUOTED)
    .map((part) => (part.startsWith('"') ? part : HABITS.reduce((text, habit) => habit(text), part)))
    .join('')
}

/** Most lines have none, and are read at every key. */
const HAS_HABIT =
  /(?:^|[^\d\s])\s*,\d|\dn|n[CP]r|% *de|\d['’]|arc |Pi|-1 *\(|ra[ií]z c|[¼½¾⅐-⅞₀-₉]|[³⁴-⁹]√|\d *x *10/u

const SECONDS = /(?<=[°º˚]\s*\d+\s*['’′]\s*\d+)\s*"/g
const QUOTED = /("[^"]*")/

const rule =
  (habit: RegExp, plain: string | ((found: string, ...groups: string[]) => string)) => (text: string) =>
    text.replace(habit, plain as string)
const digits = (text: string) => text.normalize('NFKC').replace('⁄', '/')

const HABITS = [
  rule(/(?<=\d)\s*n([cp])r\s*(?=\d)/g, (_, kind) => `n${kind!.toUpperCase()}r`),
  rule(
    /(\d+|(?<![\p{L}\d_])(?:\p{L}|\([^(),;]*\)))\s*n([CP])r\s*(\d+|\p{L}(?![\p{L}\d(])|\([^(),;]*\))/gu,
    'n$2r($1; $3)',
  ),
  // ,5 is a half wherever no item can end.
  rule(/(?<=(?:^|[-−+*·×/÷^=<>;([{√]|(?<!\p{L})(?:se[nc]|sin|cos|tan|tg|ln|log)\s)\s*),(?=\d)/gu, '0.'),
  rule(/%\s*de\s+(?=[\d(])/g, '%*'),
  // 3'5 has decimals, 12'500 thousands, and 45°30'15 minutes.
  rule(/(?<![°º˚]\s*|[\d.,'’])(\d+)['’](\d+)(?![\d.,'’"′″°º])/g, (_, whole, part) =>
    /^[1-9]\d{0,2}$/.test(whole!) && part!.length === 3 ? `${whole}${part}` : `${whole}.${part}`,
  ),
  rule(/(?<![\p{L}\d_])Pi(?![\p{L}\d_])/gu, 'pi'),
  rule(/(?<!\p{L})arc\s+(?=(?:sen|sin|cos|tan|tg|ctg|cotg?|sec|cosec)(?!\p{L}))/gu, 'arc'),
  rule(/(?<!\p{L})(sen|sin|cos|tan|tg)-1(?=\s*\()/gu, '$1^-1'),
  rule(/ra[ií]z\s+cuadrada(?!\p{L})(?:\s+de(?!\p{L}))?/gu, 'raiz'),
  rule(/ra[ií]z\s+c[uú]bica(?!\p{L})(?:\s+de(?!\p{L}))?|³√/gu, '∛'),
  rule(/([⁴-⁹])√\s*(\d+|\p{L}|\([^()]*\))/gu, (_, index, inside) => `nthRoot(${inside}; ${digits(index!)})`),
  rule(/log([₀-₉]+)\s*(\(?)/g, (_, base, bracket) => `log_${digits(base!)}${bracket || ' '}`),
  rule(/(\d*)\s*([¼½¾⅐-⅞])/g, (_, whole, part) => `(${whole && `${whole}+`}${digits(part!)})`),
  rule(/(?<=\d)\s*x\s*10\s*(?=[\^⁰¹²³⁴-⁹⁻])/g, '*10'),
]
