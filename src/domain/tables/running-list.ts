/**
 * The data of one line, or of several that run on after a comma: `Notas: 7, 8, 5 y 6` or `{7, 8, 5, 6}`. The signs between
 * them stay as they are. Undefined for any other text.
 */
export function runningList(text: string): { title: string; data: string } | undefined {
  const lines = text.trim().split('\n')
  // Rows of a table may end with an empty field, but have as many as the others.
  const widths = new Set(lines.map((line) => line.split(text.includes(';') ? ';' : ',').length))
  const isTable = lines.length > 1 && widths.size === 1
  const runsOn = !isTable && lines.every((line, i) => /[,;]\s*$/.test(line) === i < lines.length - 1)
  const [written = '', title, ...more] = lines.join(' ').split(/[:=]/, 3).reverse()
  const isTitled = title === undefined || (/\p{L}/u.test(title) && !/[;,]/.test(title))
  const data = written.replace(/^\s*[{[(]([^()[\]{}]*)[}\])]\s*\.?$/, '$1')
  const numbers = data.split(/[\s,;]+/).filter((part) => /\d/.test(part))
  if (!runsOn || more.length || !isTitled || numbers.length < 2) return undefined
  return {
    title: title?.trim() ?? '',
    data: data
      .replace(/(?<!\s)\s+y\s+(?=[-+−]?\d)/, data.includes(';') ? '; ' : ', ')
      .replace(/(?<=\d)\.\s*$/, ''),
  }
}
