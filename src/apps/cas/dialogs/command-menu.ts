import { COMMAND_SECTIONS, COMMANDS, otherNames } from '../../../domain/cas-commands/catalog.ts'
import type { CasCommandSpec } from '../../../domain/cas-commands/spec.ts'
import { normalizeSearchText } from '../../../domain/quantities/search-text.ts'
import type { OverlayStack } from '../../../shell/overlays.ts'
import { CasListOverlay, type ListItem } from './list-overlay.ts'

/** The catalog as numbered lists; a word finds a command in all of them, by its Spanish or its English name. */
export function openCommandMenu(
  overlays: OverlayStack,
  onCommand: (command: CasCommandSpec) => void,
  start = 0,
) {
  const commandItem = (command: CasCommandSpec): ListItem => ({
    label: command.label,
    hint: command.name,
    pick: () => onCommand(command),
  })
  const sections = COMMAND_SECTIONS.map(
    ({ label, commands }, index): ListItem => ({
      label,
      more: true,
      pick: () =>
        CasListOverlay(overlays, {
          title: label,
          items: () => commands.map(commandItem),
          onBack: () => openCommandMenu(overlays, onCommand, index),
        }),
    }),
  )
  CasListOverlay(overlays, {
    title: 'Comandos',
    search: 'Buscar: derivar, limit, matriz…',
    empty: 'Ningún comando se llama así.',
    start,
    items: (search) => (search ? findCommands(search).map(commandItem) : sections),
  })
}

/** The commands that have every word of the search in their names; those that begin with it come first. */
function findCommands(search: string): CasCommandSpec[] {
  const words = normalizeSearchText(search).split(/\s+/)
  return COMMANDS.map((command) => ({ command, names: namesOf(command) }))
    .filter(({ names }) => words.every((word) => names.some((name) => name.includes(word))))
    .sort((a, b) => rank(a.names, words[0]!) - rank(b.names, words[0]!))
    .map(({ command }) => command)
}

const namesOf = (command: CasCommandSpec) =>
  [command.name, command.label, ...otherNames(command), command.english ?? ''].map(normalizeSearchText)

function rank(names: string[], word: string) {
  return names.includes(word) ? 0 : names.some((name) => name.startsWith(word)) ? 1 : 2
}
