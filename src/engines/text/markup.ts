import { readBraceGroup } from './brackets.ts'

/** LaTeX without links, classes, colours and styles: what they held stays, and what was invisible goes. */
export function withoutMarkup(latex: string): string {
  // Both ^^68 and \csname spell a command without writing its name.
  const source = latex
    .replace(/\^{2,}/g, '^')
    // The editor would take \toString for one of its macros, and fail.
    .replace(/\\([A-Za-z]+)/g, (command, name) => (name in Object.prototype ? `\\mathrm{${name}}` : command))
  let clean = ''
  let from = 0
  for (const { 0: command, 1: name = '', index } of source.matchAll(/\\(?:([A-Za-z]+)\*?|[^A-Za-z])/g)) {
    const settings = SETTINGS.get(name)
    if (index < from || settings === undefined) continue
    clean += `${source.slice(from, index)} `
    from = index + command.length
    for (let left = settings; ; left--) {
      if (TAKES_OPTION.has(name)) from += /^\s*\[[^\]]*\]/.exec(source.slice(from))?.[0].length ?? 0
      if (!left) break
      from = readBraceGroup(source, from)?.[1] ?? from
    }
  }
  return (clean + source.slice(from)).trim()
}

const commands = (settings: number, names: string) =>
  names.split(' ').map((name) => [name, settings] as const)

/** How many groups after each command are no content. */
const SETTINGS = new Map([
  ...commands(0, 'csname endcsname bbox mathtip texttip rlap llap mathrlap mathllap smash tiny Huge huge'),
  ...commands(1, 'href url class htmlClass cssId htmlId htmlData style htmlStyle enclose includegraphics'),
  ...commands(1, 'color textcolor colorbox fontfamily phantom hphantom vphantom raisebox'),
  ...commands(2, 'fcolorbox rule'),
])
const TAKES_OPTION = new Set(['bbox', 'enclose', 'smash', 'rule', 'includegraphics'])
